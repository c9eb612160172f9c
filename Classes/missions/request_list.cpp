/*
 * Builds the rows for the running requests and puts them into a list window. latestFirst picks and
 * orders the entries of master_mission, makeRow turns each into a node with a detail button, and
 * listRequests appends them between begin and end of the RowList. A click hands the request's
 * mission_id to the caller's function, so the rows keep no pointers into the table.
 */
#include "missions/request_list.h"

#include "engine/button.h"
#include "missions/request_progress.h"
#include "records/localized_string.h"
#include "records/mission_records.h"
#include "records/session.h"
#include "records/text.h"
#include "widgets/button_anm.h"
#include "widgets/layout_helpers.h"

#include <algorithm>

namespace {

// Places are relative to the row. The 29 of icon, background and button is half the row's height
// of 58, which centres them.
constexpr engine::Size kRowSize{650, 58};
constexpr engine::Vec2 kIcon{52, 29}, kBackground{353, 29}, kCitizen{100, 40}, kName{105, 15},
    kProgress{540, 15}, kDetail{585, 29};
constexpr float kFont = 14;
constexpr engine::Color kCitizenColor{245, 255, 139, 255}, kTextColor{114, 90, 64, 255};

std::string outOf(int part, int whole)
{
    return formatNumber(part) + " / " + formatNumber(whole);
}

// The horizontal anchor decides which end of the text sits at the place: 0 for the left end, 1 for
// the right end, as the progress needs to stay aligned while its digits grow.
void addLabel(engine::Node& row, const std::string& text, engine::Vec2 place, engine::Color color,
              float anchor = 0)
{
    addText(row, text, place, {.size = kFont, .color = color, .anchor = {anchor, 0.5f}});
}

// The pointers are borrowed from master_mission and serve only while the rows are built.
std::vector<const MASTER_MISSION*> latestFirst()
{
    std::vector<const MASTER_MISSION*> missions;
    for (const auto& mission : master_mission) {
        if (isListed(*mission)) {
            missions.push_back(mission.get());
        }
    }
    // Reversing also flips entries that compare equal: A before B in the table comes out as B
    // before A.
    std::stable_sort(missions.begin(), missions.end(), MASTER_MISSION::timed);
    std::reverse(missions.begin(), missions.end());
    return missions;
}

engine::Ref<engine::Node> makeRow(const MASTER_MISSION& mission, const std::function<void(int)>& open)
{
    auto row = engine::make<engine::Node>();
    row->setSize(kRowSize);
    addSprite(*row, "res/mission/mission_icon" + std::to_string(mission.mission_citizen_id) + ".png", kIcon);
    addSprite(*row, "res/mission/mission_list_bg_blue.png", kBackground);
    addLabel(*row, mission.citizen_name, kCitizen, kCitizenColor);
    addLabel(*row, mission.mission_name, kName, kTextColor);
    // Progress can be negative until startMission lifts it to 0, so -1 of 10 is shown as "0 / 10".
    addLabel(*row, outOf(std::max(mission.sent_progress_value, 0), mission.clear_action_value), kProgress,
             kTextColor, 1);
    auto* detail = row->add(
        engine::make<engine::Button>("res/friend/btn_detail_mini.png", "res/friend/btn_detail_mini_on.png"));
    detail->setName("Button_detail_" + std::to_string(mission.mission_id));
    detail->setPosition(kDetail);
    detail->onTouch(ButtonAnm::normal_anm);
    // The button outlives this call, so it takes copies of the function and the id, not
    // references.
    detail->onClick([open, id = mission.mission_id](engine::Widget&) { open(id); });
    return row;
}

} // namespace

void listRequests(RowList& rows, engine::Node& window, const RowList::Frame& frame,
                  const std::function<void(int mission_id)>& open)
{
    setChildText(&window, "Title_text", localText("ls02191", "リクエスト"));
    // These two numbers come from mynetdata and not from the rows. clearMission raises the first
    // one.
    setChildText(window.child("Panel_normal"), "Text_comp_count",
                 outOf(mynetdata->mission_count, mynetdata->mission_list_index));
    engine::ListView& list = rows.begin(window, frame);
    for (const MASTER_MISSION* mission : latestFirst()) {
        list.append(makeRow(*mission, open));
    }
    rows.end();
    if (auto* empty =
            setChildText(&window, "Text_empty", localText("ls00241", "発生中のリクエストはありません。"))) {
        // Asked after the rows are in, as the count is what decides whether the text shows.
        empty->setVisible(list.itemCount() == 0);
    }
}
