/*
 * Shows the running requests in a scrolling list and opens the details of one on a tap. The
 * constructor loads the layout, hides the parts of it that serve the mission window, and builds
 * the list once from master_mission and the counters in mynetdata. A row keeps just the id of its
 * request, which is turned into a place again when its button is tapped. The details are a
 * gameMissionDialog laid over the list, so the list stays open below it.
 */
#include "missions/mission_list.h"

#include "missions/mission_dialog.h"
#include "missions/missions.h"
#include "net/notices.h"
#include "records/mission_modes.h"
#include "records/mission_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "widgets/layout_helpers.h"
#include "widgets/rows.h"
#include "widgets/scroll_bar.h"

#include <algorithm>

namespace {

// The list shares missionList.csd with the older mission window, so the tabs and raid panels have
// to be hidden by name.
constexpr const char* kNotHere[] = {
    "Panel_raid",    "Panel_raid_Copy", "Panel_raid_empty", "raid_present",
    "Button_normal", "Button_raid",     "Button_panel"}; // of the mission window

constexpr int kListZ = 160, kListTag = 100, kDetailZ = 200;
constexpr engine::Vec2 kListPlace{400, 230};
constexpr engine::Size kListSize{660, 280}, kRowSize{650, 58};
constexpr float kRowGap = 10, kScrollBarInset = 10;

constexpr engine::Vec2 kIcon{52, 29}, kBackground{353, 29}, kCitizen{100, 40}, kName{105, 15},
    kProgress{540, 15}, kDetail{585, 29};
constexpr float kFont = 14;
constexpr engine::Color kCitizenColor{245, 255, 139, 255}, kTextColor{114, 90, 64, 255};

std::string outOf(int part, int whole)
{
    return formatNumber(part) + " / " + formatNumber(whole);
}

void addLabel(engine::Node& row, const std::string& text, engine::Vec2 place, engine::Color color,
              float anchor = 0)
{
    addText(row, text, place, {.size = kFont, .color = color, .anchor = {anchor, 0.5f}});
}

std::vector<const MASTER_MISSION*> latestFirst()
{
    std::vector<const MASTER_MISSION*> missions;
    for (const auto& mission : master_mission) {
        if (isListed(*mission)) {
            missions.push_back(mission.get());
        }
    }
    // Sorting and then reversing also turns round requests that compare as equal: if A stands
    // before B in master_mission with the same time, the list shows B before A.
    std::stable_sort(missions.begin(), missions.end(), MASTER_MISSION::timed);
    std::reverse(missions.begin(), missions.end());
    return missions;
}

} // namespace

gameMissionList::gameMissionList()
{
    load("missionList.csd");
    setButton("Button_close", &gameMissionList::button_close_Action);
    for (const char* name : kNotHere) {
        show(name, false);
    }
    // Raised here and set back to 0 by MissionWindow::close().
    ++mydata->mission_window_level;
    setMissionList();
}

void gameMissionList::setMissionList()
{
    setText("Title_text", "ls02191", "リクエスト");
    setChildText(part<engine::Node>("Panel_normal"), "Text_comp_count",
                 outOf(mynetdata->mission_count, mynetdata->mission_list_index));

    auto list = engine::make<engine::ListView>();
    list->setAnchor(0.5f, 0.5f);
    list->setPosition(kListPlace);
    list->setSize(kListSize);
    list->setItemMargin(kRowGap);
    // The scroll bar is created after the rows, so m_scrollBar is still null if the list scrolls
    // while it is being filled; hence the check.
    list->onScroll([this](engine::ScrollView&, engine::ScrollEvent event) {
        if (event == engine::ScrollEvent::Scrolling && m_scrollBar) {
            m_scrollBar->refresh();
        }
    });
    m_listView = m_root->add(list, kListZ, kListTag);
    // The rows must be in the list before the item count below decides whether the text for an
    // empty list is shown.
    for (const MASTER_MISSION* mission : latestFirst()) {
        m_listView->append(makeRow(*mission));
    }
    m_scrollBar = ScrollBarView::create(m_listView, kListZ, kListTag);
    m_scrollBar->setPosition(m_scrollBar->x() - kScrollBarInset, m_scrollBar->y());

    setText("Text_empty", "ls00241", "発生中のリクエストはありません。");
    show("Text_empty", m_listView->itemCount() == 0);
}

engine::Ref<engine::Node> gameMissionList::makeRow(const MASTER_MISSION& mission)
{
    auto row = engine::make<engine::Node>();
    row->setSize(kRowSize);
    addSprite(*row, "res/mission/mission_icon" + std::to_string(mission.mission_citizen_id) + ".png", kIcon);
    addSprite(*row, "res/mission/mission_list_bg_blue.png", kBackground);
    addLabel(*row, mission.citizen_name, kCitizen, kCitizenColor);
    addLabel(*row, mission.mission_name, kName, kTextColor);
    // A negative progress counts as none: -1 of 5 is shown as 0 of 5.
    addLabel(*row, outOf(std::max(mission.sent_progress_value, 0), mission.clear_action_value), kProgress,
             kTextColor, 1);
    auto* detail = row->add(
        engine::make<engine::Button>("res/friend/btn_detail_mini.png", "res/friend/btn_detail_mini_on.png"));
    detail->setName("Button_detail_" + std::to_string(mission.mission_id));
    detail->setPosition(kDetail);
    // The id is captured by value, as the tap comes long after makeRow has returned.
    wire(*detail, [this, id = mission.mission_id](engine::Widget*) { openDetail(id); });
    return row;
}

void gameMissionList::openDetail(int mission_id)
{
    const int place = placeOfMission(mission_id);
    // The request may have gone since the row was built, which gives a negative place and opens
    // nothing. acceptTap() comes last, so it is asked only once the other two checks have passed.
    if (place < 0 || !isOpen() || !acceptTap()) {
        return;
    }
    auto detail = gameMissionDialog::create(MISSION_REQUEST_DETAIL);
    add(detail, kDetailZ);
    detail->setMissionDetail(place);
}

void gameMissionList::closeForShortcut()
{
    close();
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->removeChildLayer();
    }
}
