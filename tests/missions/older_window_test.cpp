/*
 * Takes the older mission window, gameMission, through its request list, raid pages, panel board
 * and raid result. The helper open brings it up by way of a dialog, and leave checks that a button
 * has closed it for good. Two shared values tell what is open: dialog_count, and
 * sharedGameMission, which is null without the window. The raid tests prepare the record of raid 1
 * and the player's state by hand, then follow what the window makes of them.
 */
#include "mission_test.h"
#include "missions/older_window.h"
#include "missions/raids_and_orders.h"
#include "missions/request_progress.h"
#include "net/connection.h"
#include "records/actions.h"
#include "records/dialog_kinds.h"
#include "records/mission_records.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "town/raids.h"

#include <algorithm>

namespace {

class OlderWindow : public MissionTest
{
protected:
    OlderWindow() : MissionTest("2016-12-30 12:00:00") {} // raids, but no event
    // As a server sends players there.
    void open(int mode)
    {
        // The mode travels as the dialog's object ID, and OK swaps the dialog for the window. The
        // count of 1 below shows that the dialog hasn't stayed behind it.
        auto dialog = gameDialog::create(DIALOG_RAID_WINDOW, "", "");
        dialog->buildObjectID(mode);
        dialog->showOn(&town(), Z_TALK);
        dialog->button_dialog_ok_Action();
        game.settle();
        game.frames(20);
        ASSERT_NE(gameMission::sharedGameMission(), nullptr);
        EXPECT_EQ(mynetdata->dialog_count, 1);
    }
    void takeReward(const char* name)
    {
        // The button comes only when the reward has been brought on, so the tap is tried again
        // until it hits or the time is up.
        ASSERT_TRUE(game.until([this] { return game.tap("Button_decide").ok; }, 5)) << name;
        game.frames(20);
    }
    void leave(const char* button)
    {
        press(button);
        EXPECT_EQ(mynetdata->dialog_count, 0);
        EXPECT_EQ(gameMission::sharedGameMission(), nullptr);
    }
};

TEST_F(OlderWindow, ARequestIsReadAndTheListIsThereAgain)
{
    // A running request gives the list a row, whose detail button carries the ID 113.
    missionWithId(113)->status = MISSION_RUNNING;
    open(MISSION_LIST);
    shot("requests");
    // The second round shows that the list still works after a request has been closed, not only
    // that it is visible.
    for (int again = 0; again < 2; ++again) {
        press("Button_detail_113");
        shot("request_" + std::to_string(again));
        EXPECT_TRUE(shows("Mission_normal"));
        press("Button_ok");
        EXPECT_FALSE(shows("Mission_normal"));
        EXPECT_EQ(mynetdata->dialog_count, 1);
    }
    // The raid tab must replace the rows of the requests; as no raid runs, it shows its empty
    // text.
    press("Button_raid");
    EXPECT_TRUE(shows("Text_empty"));
    EXPECT_FALSE(game.find("Button_detail_113"));
    leave("Button_close");
}

// No button of the layout does this; a server's may.
TEST_F(OlderWindow, CooperationEndsWithTheWindowAndCountsOnce)
{
    open(MISSION_RAID_COOPERATION);
    const auto rewards = [this] {
        // Requests may still be on their way, so the count waits until they have arrived.
        game.settle();
        const auto received = game.server()->received();
        return std::ranges::count_if(received, [](const auto& one) {
            return one.api == "award_clear" && one.members.at("award_id") == std::to_string(AWARD_REWARDS);
        });
    };
    const auto before = rewards();
    // Keeps the window alive beyond its own closing, since the second call below is made on a
    // window that the first has closed.
    const engine::Ref<gameMission> window(gameMission::sharedGameMission());
    window->button_cooperation_Action();
    // As when a player presses twice: the award must be reported once, so the count grows by 1 and
    // not by 2.
    window->button_cooperation_Action();
    EXPECT_EQ(mynetdata->dialog_count, 0);
    EXPECT_EQ(rewards(), before + 1);
}

TEST_F(OlderWindow, FriendsAreCalledToARaidAndItsTroublemakerLeaves)
{
    MASTER_RAID& raid = *raidById(1);
    game_cont->raid_start(raid.raid_id, shown_town.map_id);
    ASSERT_TRUE(game.until([] { return gameMissionDialog::sharedGameMissionDialog() != nullptr; }));
    press("Button_ok");
    game_cont->raid("0", "0"); // the player has entered it
    ASSERT_TRUE(game.until([] { return gameMissionDialog::sharedGameMissionDialog() != nullptr; }));
    press("Button_decide");

    open(MISSION_LIST);
    press("Button_raid");
    game.settle();
    shot("raid");
    EXPECT_TRUE(shows("Panel_raid"));
    // Nobody has been called yet, so the count starts at 0 of the number that clears the raid.
    EXPECT_EQ(game.text("Panel_raid/Text_Convened").text, "0/" + std::to_string(raid.clear_condition_count));
    leave("Button_close");

    open(MISSION_RAID_DETAIL);
    shot("raid_detail");
    press("Button_ok");
    game.settle();
    // The call is noted in the raid's record once the server has answered.
    EXPECT_EQ(raid.raid_called, 1);
    press("Button_decide");

    // The rate of the first character decides the points: 2 here must come back as raid_point 2
    // when it has left.
    raid.raid_character[0].raid_character_rate = 2;
    open(MISSION_RAID_DETAIL);
    press("Button_decide");
    press("Button_dialog_ok");
    ASSERT_TRUE(game.until([] { return mydata->scene_mode == SCENE_RAID_LEAVE; }));
    // The window has to be gone while the leaving is played, and the newer gameMissionDialog
    // follows it.
    EXPECT_EQ(gameMission::sharedGameMission(), nullptr);
    game.frames(10);
    shot("leaving");
    ASSERT_TRUE(game.until([] { return gameMissionDialog::sharedGameMissionDialog() != nullptr; }));
    EXPECT_EQ(raid.raid_point, 2);
}

TEST_F(OlderWindow, ARaidsPanelsFillTheBoardAndGoOnWithTheNext)
{
    open(MISSION_LIST);
    press("Button_panel");
    shot("board");
    press("raid_present");
    shot("event_information");
    // The information lies over the board as a second window, and closing it leaves the board.
    EXPECT_EQ(mynetdata->dialog_count, 2);
    press("Button_dialog_ok");
    leave("Button_close");

    MASTER_RAID& raid = *raidById(1);
    // Puts the player at the end of a raid without playing it.
    mynetdata->active_raid_id = mynetdata->raid_id = raid.raid_id;
    mynetdata->raid_reward_flg = 1;
    raid.raid_status = RAID_RUNNING;
    // Eight panels are more than a board holds: six fill the first, and 8 - 6 = 2 open on the
    // next. That is why the index ends at 2 and raid_board_0 at 2.
    raid.open_panel_count = 8;
    open(MISSION_RAID_RESULT);
    shot("result");
    press("Button_ok");
    // The index climbs while the cards turn, so 3 is a moment halfway through the first board.
    ASSERT_TRUE(game.until([] { return mynetdata->raid_panel_index == 3; }));
    shot("cards_turn");
    for (int panel = 1; panel <= 6; ++panel) {
        shot("reward_" + std::to_string(panel));
        takeReward("panel");
    }
    ASSERT_TRUE(game.until([&] { return shows("Mission_reward"); }));
    shot("complete");
    // The full board has a reward of its own, which comes between its sixth panel and the first of
    // the next board.
    takeReward("board");
    EXPECT_EQ(mynetdata->raid_board_0, 2);
    takeReward("first of the next board");
    takeReward("second of the next board");
    game.frames(40);
    shot("next_board");
    EXPECT_EQ(mynetdata->raid_panel_index, 2);
    // The tap may hit or miss, but it must not bring a second window up over the board.
    EXPECT_FALSE(game.tap("xxnot_Sprite_1").ok && mynetdata->dialog_count > 1); // no card for crystals
    leave("Button_close");
}

} // namespace
