/*
 * Applies the server's raid replies to the raid records and picks the page or dialog that follows.
 * A start resets the raid, and a count overwrites its points and goals and then branches on whose
 * raid it is and on raid_view_kind. Replies to the player's own actions add the points held in
 * mydata's raid_entry_point fields instead, so these must still hold what was sent. A failure goes
 * through raidFailed, whether an action or a count reports it.
 */
#include "net/connection.h"
#include "net/reply_handlers.h"
#include "town/reply_town.h"

#include "missions/raids_and_orders.h"
#include "records/actions.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/mission_modes.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/raid_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "scene/shows.h"
#include "town/raids.h"

#include <algorithm>

// Raids: one breaks out, friends are called, points come together, it is cleared or fails.

namespace {

// The raid that the player acts on.
MASTER_RAID* calledRaid()
{
    // An index outside the list, such as -1, gives null, which the callers have to test for.
    const int index = mydata->raid_call_index;
    return index >= 0 && index < std::ssize(master_raid) ? master_raid[index].get() : nullptr;
}

void showPage(gameScene& town, MissionMode mode)
{
    town.add(gameMissionDialog::create(mode), Z_TALK);
}

void raidFailed(gameScene& town)
{
    // Noted before the result page is made, so that the page can already find it. A window with
    // tabs loses its raid first and stays beneath the result.
    mynetdata->raid_failed_id = mynetdata->active_raid_id;
    if (RaidWindow* window = RaidWindow::withTabsOpen()) {
        window->showNoRaid();
    }
    showPage(town, MISSION_RAID_RESULT);
    ownTown().raid_time = 0;
    for (const auto& person : people_objects) {
        // Relies on the order of the enum: a state inserted between these two would be sent
        // walking as well.
        if (person->state >= PEOPLE_RAID_TAPPED && person->state <= PEOPLE_RAID_FLY) {
            person->walkOn();
        }
    }
}

void addCalledPoints(MASTER_RAID& raid)
{
    const auto add = [](int& points, int more, int goal) {
        // Added in 64 bits, so that a large sum can't overflow before it is capped. With 80
        // points, 30 more and a goal of 100, the result is 100.
        points = static_cast<int>(std::min<std::int64_t>(std::int64_t{points} + more, goal));
    };
    add(raid.raid_point, mydata->raid_entry_point, raid.clear_condition_count);
    add(raid.raid_point_rare, mydata->raid_entry_point_rare, raid.clear_condition_count_rare);
}

// The counts of one reply, read before any raid is touched. In the rare goal, the rare points and
// the friend count, -1 means that the reply left them out.
struct RaidCount
{
    explicit RaidCount(const ReplyObject& data)
        : user_raid_id(data.number("user_raid_id")), goal(data.number("clear_condition_count")),
          goal_rare(data.number("clear_condition_count_rare", -1)), point(data.number("current_point")),
          point_rare(data.number("current_point_rare", -1)), step(data.number("raid_step")),
          failed(data.number("raid_failed") != 0), friend_count(data.number("friend_count", -1)),
          next_step_at(data.text("next_raid_step_at"))
    {
    }
    void applyTo(MASTER_RAID& raid) const
    {
        raid.clear_condition_count = goal;
        raid.raid_point = point;
        raid.raid_step = step;
        // A missing rare value keeps the old one: with point_rare at -1, a raid that has 4 rare
        // points still has 4.
        if (goal_rare >= 0) {
            raid.clear_condition_count_rare = goal_rare;
        }
        if (point_rare >= 0) {
            raid.raid_point_rare = point_rare;
        }
        // Copied from the raid and not from the reply, so that a rare value that was kept arrives
        // here too.
        mynetdata->raid_current_point = raid.raid_point;
        mynetdata->current_point_rare = raid.raid_point_rare;
    }

    int user_raid_id, goal, goal_rare, point, point_rare, step;
    bool failed;
    int friend_count; // −1 a friend's raid comes without
    std::string next_step_at;
};

void showCallDialog(gameScene& town, const connection& from, const MASTER_RAID& raid, DialogKind kind,
                    const std::string& title, const std::string& message)
{
    // A %d in the message becomes the raid's stamina: with 5, the player is asked about spending
    // 5. The request's mode and the raid's index travel in the dialog's object fields.
    auto dialog = gameDialog::create(kind, title, formatText(message, raid.raid_stamina_self));
    dialog->buildObjectID(from.mode);
    dialog->buildObjectX(indexOf(raid));
    dialog->showOn(&town, Z_OUTCOME);
}

void confirmCall(gameScene& town, const connection& from, const MASTER_RAID& raid)
{
    showCallDialog(town, from, raid, DIALOG_RAID_CALL, localText("ls06037", "ミッション招集実行"),
                   localText("ls03111", "スタミナを%d消費して召集を行います。\nよろしいですか？"));
}

void ownRaidCounted(gameScene& town, const connection& from, const MASTER_RAID& raid)
{
    // A reference, so setting page below changes the stored level. At -1 the cooperation page
    // comes up and the level becomes 0; at the next count, a raid at step 0 or with its goals
    // reached gets the detail page instead. Above 0, an open window is refreshed in place.
    int& page = mydata->mission_window_level;
    if (mynetdata->raid_view_kind == RAID_VIEW_CALL) {
        confirmCall(town, from, raid);
    } else if (mynetdata->raid_view_kind != RAID_VIEW_OWN) {
        return;
    } else if (page > 0) {
        if (RaidWindow* window = RaidWindow::withTabsOpen()) {
            window->setMissionRaidInfo(indexOf(raid));
        }
    } else if (page == 0 && (goalsReached(raid) || raid.raid_step == 0)) {
        showPage(town, MISSION_RAID_DETAIL);
    } else {
        page = 0;
        showPage(town, MISSION_RAID_COOPERATION);
    }
}

// Why the player can't help a friend's raid any more; empty when he can.
std::string whyNoHelp(const MASTER_RAID& raid, const RaidCount& count)
{
    if (mynetdata->raid_help_count > 0) {
        return localText("ls03117", "既に協力を行っています。\nこれ以上の協力はできません。");
    }
    if (count.failed) {
        return localText("ls03128", "このレイドは終了しています。");
    }
    // A full kind blocks only a player who brings points of that kind. With 100 of 100 normal and
    // 2 of 5 rare points, bringing 0 and 1 is allowed, but 10 and 1 is refused. The raid must
    // already hold the counts of this reply.
    const bool full =
        (raid.raid_point >= raid.clear_condition_count && mydata->raid_entry_point > 0) ||
        (raid.raid_point_rare >= raid.clear_condition_count_rare && mydata->raid_entry_point_rare > 0);
    return full ? localText("ls03112", "他のプレイヤーの行動により\n召集が完了しています。") : "";
}

void friendRaidCounted(gameScene& town, const connection& from, const MASTER_RAID& raid,
                       const RaidCount& count)
{
    const std::string refusal = mynetdata->raid_view_kind == RAID_VIEW_FRIEND ? whyNoHelp(raid, count) : "";
    if (!refusal.empty()) {
        showCallDialog(town, from, raid, DIALOG_RAID_COMPLETE, localText("ls03110", "召集実行エラー"),
                       refusal);
        return;
    }
    // Remembered before the level changes, since the choice of page below depends on it. Later
    // looks skip the outbreak page.
    const bool first_look = mydata->mission_window_level == -1;
    if (first_look) {
        mydata->mission_window_level = 0;
    }
    showPage(town, first_look ? MISSION_RAID_FRIENDOUTBREAK : MISSION_RAID_FRIEND);
}
} // namespace

void raidStartReply(GameReply& reply)
{
    MyNetData& net = *mynetdata;
    const ReplyObject data = reply.data().object("RaidData");
    const int id = data.number("raid_id");
    const int goal = data.number("clear_condition_count");
    const std::string& next_at = data.text("next_raid_step_at");
    ownTown().raid_end_date = data.text("raid_end_time");
    // A rarity or user raid id that the reply leaves out keeps its earlier value.
    net.hit_raid_rarity = data.number("hit_raid_rarity", net.hit_raid_rarity);
    if (data.has("user_raid_id")) {
        net.user_raid_id = std::to_string(data.number("user_raid_id"));
    }
    ownTown().raid_time = 1;
    // With an unknown id no raid is reset and no start show begins, though the town's end date and
    // raid_time are already set.
    if (MASTER_RAID* raid = raidById(id)) {
        raid->raid_status = RAID_RUNNING;
        raid->raid_point = raid->raid_point_rare = raid->raid_step = raid->raid_called = 0;
        raid->clear_condition_count = goal;
        raid->field_character_id = -1;
        net.active_raid_id = id;
        ownTown().raid_map = ownTown().map_id;
        beginShow(SCENE_RAID_START);
    }
    readDate(next_at, net.raid_next_time);
}

void raidPanelOpenReply(GameReply&)
{
    MyNetData& net = *mynetdata;
    crystalSub(net.raid_panel_cost);
    gameMissionDialog* window = gameMissionDialog::sharedGameMissionDialog();
    // A raid that runs meanwhile counts as cleared, unless its time was over: the server tells.
    const bool cleared =
        !net.panel_open_results.empty() && net.panel_open_results.back().finish_user_raid_id != 0;
    MASTER_RAID* raid = cleared ? raidById(net.active_raid_id) : nullptr;
    // The window gets the raid's index, or -1 when none was cleared, and opens the panels itself.
    // Without a window they are counted at once.
    if (window) {
        window->setRaidClearPanel(raid ? indexOf(*raid) : -1);
    } else {
        net.countPanels();
    }
    // Ends the raid last, after its index has been looked up through active_raid_id and handed to
    // the window.
    if (cleared) {
        endRaid(net.active_raid_id, true);
    }
}

void raidReply(GameReply& reply)
{
    MyNetData& net = *mynetdata;
    const ReplyObject data = reply.data();
    gameScene* town = gameScene::sharedGameScene();
    if (!town) {
        return;
    }
    // Comes before any points are added, so a failed raid gains none.
    if (data.number("raid_failed") != 0) {
        raidFailed(*town);
        return;
    }
    MASTER_RAID* raid = calledRaid();
    // A call ends here, without the leaving show or new dates. The copy is made after adding, so
    // that it holds the new points.
    if (net.raid_view_kind == RAID_VIEW_CALL) {
        if (raid) {
            addCalledPoints(*raid);
        }
        if (raid && town->isVisit()) {
            my_master_raid = *raid; // its helpers walk in friends' towns too
        }
        return;
    }
    const std::string& next_at = data.text("next_raid_step_at");
    const bool complete = data.number("RaidComplete") != 0;
    beginShow(SCENE_RAID_LEAVE);
    if (town->isVisit()) {
        reply.from.award_add(AWARD_RAIDS, 1);
    }
    if (raid) {
        addCalledPoints(*raid);
        // Nothing was entered and nothing was there before, yet the step still leaves 0. The next
        // count replaces it with the server's value.
        if (mydata->raid_entry_point == 0 && mydata->raid_entry_point_rare == 0 && raid->raid_point == 0 &&
            raid->raid_point_rare == 0) {
            raid->raid_step = 1;
        }
    }
    readDate(next_at, shown_town.raid_time);
    // Must follow the reading of the date, which could otherwise put a time back on a completed
    // raid.
    if (complete) {
        shown_town.raid_time = 0;
    }
}

void raidCallReply(GameReply&)
{
    // The page is built while raid_called still has its old value. The mark is set even without a
    // town.
    if (gameScene* town = gameScene::sharedGameScene()) {
        showPage(*town, MISSION_RAID_CALLED);
    }
    if (MASTER_RAID* raid = calledRaid()) {
        raid->raid_called = 1;
    }
}

void raidCountReply(GameReply& reply)
{
    MyNetData& net = *mynetdata;
    const RaidCount count(reply.data().object("RaidCountData"));
    gameScene* town = gameScene::sharedGameScene();
    if (!town) {
        return;
    }
    net.user_raid_id = std::to_string(count.user_raid_id);
    // Calling helpers counts as the player's own raid even in a friend's town: with raid_mission 7
    // there and active raid 3, a call works on 3.
    const bool own = shown_town.raid_mission == 0 || net.raid_view_kind == RAID_VIEW_CALL;
    if (MASTER_RAID* raid = raidById(own ? net.active_raid_id : shown_town.raid_mission)) {
        // Applied before branching, so that the pages and the check for a full raid see the new
        // counts.
        count.applyTo(*raid);
        if (!own) {
            friendRaidCounted(*town, reply.from, *raid, count);
        } else if (count.failed) {
            raidFailed(*town);
        } else {
            ownRaidCounted(*town, reply.from, *raid);
        }
        if (own && count.friend_count >= 0) {
            ownTown().friend_count = count.friend_count;
        }
    }
    // Runs even when the raid isn't found, and writes to the town that the count belongs to.
    readDate(count.next_step_at, (own ? ownTown() : shown_town).raid_time);
}

// The troublemaker's balloon goes by itself.
void raidHelpReply(GameReply&)
{
    MyNetData& net = *mynetdata;
    if (MASTER_RAID* raid = raidById(shown_town.raid_mission)) {
        raid->raid_point_rare += mydata->raid_entry_point_rare;
    }
    // From now on whyNoHelp refuses further help, as it tests this count first.
    ++net.raid_help_count;
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->checkMissionAction(ACTION_HELP, 0, 1);
        showNotice(town, Z_OUTCOME,
                   {.kind = DIALOG_NOTICE,
                    .title = localText("ls03118", "召集完了"),
                    .message = localText(
                        "ls03119", "協力を行いました。\n協力の報酬はプレゼントBOXへ\n格納されました。")});
    }
}
