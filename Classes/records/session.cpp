/*
 * Holds the session's and the town scene's state and works out which panel board is in play.
 * takeNewBoards picks the boards by id and ends in countPanels, which may step on to the second
 * board and then rebuilds the open panels from the board's order.
 */
#include "records/session.h"

#include "engine/platform.h"
#include "engine/settings.h"
#include "records/localized_string.h"
#include "records/order_records.h"
#include "records/scene_data.h"

#include <algorithm>
#include <picojson.h>

MyNetData* mynetdata = nullptr;

namespace {
// A default MyData would start in SCENE_PLAY.
MyData townData = [] {
    MyData data;
    data.scene_mode = SCENE_NONE;
    return data;
}();
} // namespace

MyData* mydata = &townData;

MyNetData::MyNetData() : last_reply_time(static_cast<int>(engine::now()))
{
    constexpr std::array motions{"motion_dl/speak", "motion_dl/sleep", "motion_dl/surprised"};
    chara_motion = motions[engine::random31() % motions.size()];
}

// Defined here because the unique_ptr members need the complete order mission types to delete
// them.
MyNetData::~MyNetData() = default;

// Pointers from getChallengingPanelData dangle after this; the board ids and panel flags keep
// their values.
void MyNetData::clear()
{
    user_panel_data.clear();
    user_order_mission.reset();
    friend_order_mission.reset();
}

UserPanelData* MyNetData::getChallengingPanelData() const
{
    for (const auto& board : user_panel_data) {
        if (board->board_id == raid_board_0) {
            return board.get();
        }
    }
    return user_panel_data.empty() ? nullptr : user_panel_data.front().get();
}

// When both boards are complete the next two come with some reply.
void MyNetData::takeNewBoards()
{
    const auto& boards = user_panel_data;
    // As long as the board in play is still listed, the ids stay as they are.
    if (boards.empty() || std::ranges::find(boards, raid_board_0, &UserPanelData::board_id) != boards.end()) {
        return;
    }
    raid_board_0 = boards.front()->board_id;
    raid_board_1 = boards.size() > 1 ? boards[1]->board_id : 0;
    countPanels();
}

void MyNetData::countPanels()
{
    const UserPanelData* board = getChallengingPanelData();
    const auto next = std::ranges::find_if(
        user_panel_data, [this](const auto& other) { return other->board_id == raid_board_1; });
    // A board counted past kMostPanels gives way to the next one, but only if that one is in the
    // list.
    if (board && board->panel_count > kMostPanels && next != user_panel_data.end()) {
        raid_board_0 = raid_board_1;
        board = next->get();
    }
    if (!board) {
        return;
    }
    // The flags are rebuilt from nothing, so repeated calls do not add up. A count of 2 with the
    // order 3, 1 sets flags 2 and 0 and the index to 2; panel numbers outside the array are
    // skipped.
    raid_panel_flags = {};
    raid_panel_index = std::clamp(board->panel_count, 0, int(board->panel_order.size()));
    for (int i = 0; i < std::min<int>(board->panel_count, std::ssize(board->panel_order)); ++i) {
        const int panel = board->panel_order[std::size_t(i)];
        if (panel >= 1 && panel <= std::ssize(raid_panel_flags)) {
            raid_panel_flags[std::size_t(panel - 1)] = 1;
        }
    }
}

void MyNetData::readSettings()
{
    const engine::Settings& settings = engine::settings();
    sound_use = settings.getBool("sound_use", true);
    lang_type = gLocalizedString.initLocalizedString(-1);
    event_help_kakunin = settings.getInt("event_help_kakunin", -1);
    server_url = settings.getString("server_url");
    server_url_res = settings.getString("server_url_res");
}

bool visitsFriend()
{
    // Needs a session, as mynetdata is read unchecked.
    return mynetdata->visit_friend.friend_request_status == kIsFriend;
}
