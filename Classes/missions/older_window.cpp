/*
 * Fills the tabs of the older mission window with requests, the running raid and its panel board,
 * and adds to the raid pages how many helpers have been called. The tables give each mode its page
 * and each tab its button, panel and step; modes not found here are left to RaidWindow. Opening a
 * request switches the same window to the detail page, and its OK button leads back to the tabs.
 * All tab changes pass through showTab(), which removes the list of requests first.
 */
#include "missions/older_window.h"

#include "missions/raid_figures.h"
#include "missions/request_list.h"
#include "missions/request_progress.h"
#include "net/connection.h"
#include "records/actions.h"
#include "records/event_records.h"
#include "records/localized_string.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/server_time.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/nodes.h"
#include "town/raids.h"
#include "widgets/layout_helpers.h"

#include <algorithm>

namespace {

constexpr RowList::Frame kRequestFrame{.place = {400, 209}, .size = {660, 248}, .gap = 10, .z = 10};
constexpr engine::Color kAbsent{127, 127, 127, 255};

// One event that check_difftime doesn't answer with -1 is enough; with no events at all the result
// is false.
bool isEventOn()
{
    return std::ranges::any_of(event_data, [](const auto& event) {
        return ServerTime::check_difftime(event->event_start_time, event->event_end_time) != -1;
    });
}

void showCount(engine::Node& page, const MASTER_RAID& raid, const char* label, bool visible)
{
    // The count shown stops at the goal: 120 points with a goal of 100 read 100/100.
    const int goal = raid.clear_condition_count;
    showNodes({setChildText(&page, label, localText("ls03069", "召集状況：")),
               setChildText(&page, "Text_Convened",
                            formatNumber(std::min(raid.raid_point, goal)) + "/" + formatNumber(goal))},
              visible);
}

// In a friend's town only one of the two can be called: the rare one when his building stands at home.
void showCallable(engine::Node& page, const MASTER_RAID& raid, bool friends)
{
    // An index into raid_character: 1 when the rare building stands at home and the page is for a
    // friend's town, otherwise 0. The rate of that character becomes raid_entry_point.
    const int here = friends && rare_object_present(raid) ? 1 : 0;
    mydata->raid_entry_point = raid.raid_character[std::size_t(here)].raid_character_rate;
    // The last argument is the index of the character that can't be called, 1 when here is 0 and 0
    // when here is 1. Outside a friend's town it is -1, as neither is left out.
    showSpecialCharacters(page, raid, kFigureDrop, friends ? 1 - here : -1);
    if (engine::Node* star = page.child("Sprite_effect_lv2"); star && friends && here == 0) {
        star->setColor(kAbsent);
    }
    setChildText(&page, "Text_effect", localText("ls03107", "招集キャラクター"));
    showNodes({page.child("Text_effect_lv1"), page.child("Text_effect_type_lv1"),
               page.child("Text_effect_type_lv2")},
              false);
    const RaidCharacter& helper = raid.raid_character[1];
    // The English text is used without the rate in front, other languages get the number first.
    // Without a second character the label is hidden.
    showNodes({setChildText(&page, "Text_effect_lv2",
                            (inEnglish() ? "" : formatNumber(helper.raid_character_rate)) +
                                localText("ls00242", "倍！"))},
              helper.raid_character_id > 0);
}

} // namespace

using Mission = gameMission;

const MissionTab gameMission::kTabs[] = {
    {RequestTab, "Button_normal", "Panel_normal", step<Mission, &Mission::showRequests>},
    {RaidTab, "Button_raid", "Panel_raid_empty", step<Mission, &Mission::showRaid>},
    {FirstBoard, "Button_panel", "Panel_raid_Copy", step<Mission, &Mission::showOnlyBoard>},
};

// The same layout serves the tabs in kPages, which reads it from here; kLook must therefore be
// defined ahead of that table.
const MissionLook gameMission::kLook{
    .layout = "missionList.csd", .tabs = kTabs, .card = "xxnot_Sprite_", .cards = 16, .rareFrom = 2};

const MissionPage gameMission::kPages[] = {
    {.mode = MISSION_LIST, .layout = kLook.layout, .fill = step<Mission, &Mission::openTabs>},
    {.mode = MISSION_REQUEST_DETAIL,
     .layout = kSceneLayout,
     .panel = "Mission_normal",
     .titleKey = "ls00240",
     .title = "リクエスト詳細",
     .fill = step<Mission, &Mission::showTabsBehind>,
     .ok = step<Mission, &Mission::backToRequests>},
};

const MissionPage* gameMission::pageOf(MissionMode mode) const
{
    // MISSION_LIST and MISSION_REQUEST_DETAIL are answered here; for the other modes pageIn finds
    // nothing and RaidWindow is asked.
    const MissionPage* page = pageIn(kPages, mode);
    return page ? page : RaidWindow::pageOf(mode);
}

gameMission::gameMission(MissionMode mode) : RaidWindow(kLook)
{
    setMissionScene(mode);
}

void gameMission::close()
{
    endLive();
    RaidWindow::close();
}

// --- tabs ------------------------------------------------------------------------------------------

void gameMission::openTabs()
{
    wireTabs();
    setButton("raid_present", [this](engine::Widget*) { showEventInformation(); });
    // The shortcut is used up by setting it to -1, so the next window opens on the requests again.
    if (mynetdata->shortcut_index == kOpenRaids) {
        mynetdata->shortcut_index = -1;
        showRaid();
    } else {
        showRequests();
    }
}

void gameMission::showTab(Tab tab)
{
    // The rows lie in the root and not in the panel of the tab, so they would stay visible over
    // the raid or the board. showRequests() relies on this too: it calls showTab() first and then
    // lists anew.
    m_requests.remove();
    RaidWindow::showTab(tab);
    show("raid_present", tab == FirstBoard && raidPeriod());
}

void gameMission::showRequests()
{
    showTab(RequestTab);
    listRequests(m_requests, *m_root, kRequestFrame, [this](int mission_id) { openRequest(mission_id); });
    playSound(SE_POP);
}

void gameMission::showOnlyBoard()
{
    showBoard();
}

void gameMission::openRequest(int mission_id)
{
    const int place = placeOfMission(mission_id);
    // The mode check ignores a second tap once the detail page is up. The scene is set before
    // setMissionDetail(), which fills the page that the scene has brought.
    if (place >= 0 && m_mode == MISSION_LIST && isOpen()) {
        setMissionScene(MISSION_REQUEST_DETAIL);
        setMissionDetail(place);
    }
}

int gameMission::backToRequests()
{
    backToTabs();
    return SE_CANCEL;
}

void gameMission::showEventInformation()
{
    showWebNotice("WV_EVENT_URL", isEventOn() ? localText("ls00247", "月次イベント開催中！")
                                              : localText("ls01096", "レイドミッション発生中！"));
}

// --- raids: all helpers are counted as one, and the rare ones for more ---------------------------------

void gameMission::showHelpers(engine::Node& page, const MASTER_RAID& raid)
{
    // The page decides which labels exist: the tab, the notice of an outbreak and the remaining
    // raid pages each have their own branch.
    if (m_mode == MISSION_LIST) {
        showCount(page, raid, "Text_condition_Copy_Copy", true);
        setChildText(&page, "Text_effect", raid.raid_caption_02);
        showNodes({setChildText(&page, "Text_123", raid.raid_caption_01)}, true);
        showTroublemaker(page, raid);
    } else if (page.name() == "Mission_raid_outbreak") {
        const bool own = m_mode == MISSION_RAID_OUTBREAK || m_mode == MISSION_RAID_RESULT;
        // For a raid that isn't one's own the count is always shown. For one's own it is hidden at
        // the outbreak, and in the result it appears once raid_step is no longer 0.
        showCount(page, raid, "Text_norma_Copy_Copy",
                  !own || (m_mode != MISSION_RAID_OUTBREAK && raid.raid_step != 0));
    } else {
        const bool friends = m_mode == MISSION_RAID_FRIEND;
        showCount(page, raid, "Text_norma_Copy_Copy", !friends && raid.raid_step != 0);
        // The detail page of an outbreak is treated like a friend's town here, although the count
        // above depends on MISSION_RAID_FRIEND alone.
        showCallable(page, raid, friends || m_mode == MISSION_RAID_OUTBREAKDETAIL);
    }
}

// --- a friend was helped ---------------------------------------------------------------------------

void gameMission::button_cooperation_Action(engine::Widget*)
{
    // Closing first makes isOpen() false, so a second tap can't add the award twice.
    if (isOpen()) {
        close();
        game_cont->award_add(AWARD_REWARDS, 1);
        playSound(SE_DECIDE);
    }
}
