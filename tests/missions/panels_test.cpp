/*
 * Checks gameMissionDialog: its raid pages, the two panel boards and the result of a raid. Cards
 * are opened one at a time for crystals or several at once by a raid, and takeReward then accepts
 * the rewards in the order in which they come. Six cards fill a board, which gives a prize of its
 * own, and cards left over go to the next board. The tests follow this through raid_panel_index,
 * raid_board_0 and dialog_count in mynetdata, and through the records in master_raid.
 */
#include "mission_test.h"
#include "missions/raids_and_orders.h"
#include "net/connection.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/items.h"
#include "records/player_state.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/shop_records.h"
#include "records/town.h"
#include "widgets/heights.h"

namespace {

class Panels : public MissionTest
{
protected:
    Panels() : MissionTest("2016-12-30 12:00:00") {} // raids and orders, but no event
    // Opens a page for the raid at this index of master_raid and returns once it has had time to
    // appear.
    engine::Ref<gameMissionDialog> open(MissionMode mode, int raid)
    {
        // The town's number is one higher than the index: raid 1 is kept here as 2.
        shown_town.raid_mission = raid + 1;
        auto window = gameMissionDialog::create(mode);
        window->setMissionRaidInfo(raid);
        town().add(window, 200);
        game.frames(20);
        return window;
    }
    // The next reward comes by itself.
    void takeReward(const char* name, const std::string& reward = "")
    {
        // The text is read right before each tap, since a tap that hits takes this reward away.
        // What stays in told is the text of the reward that was accepted.
        std::string told;
        const auto taken = [&] {
            told = text("Text_body");
            return game.tap("Button_decide").ok;
        };
        ASSERT_TRUE(game.until(taken, 5)) << name;
        // An empty text is found in any other, so calls that name no reward check nothing here.
        EXPECT_NE(told.find(reward), std::string::npos) << told;
        game.frames(11);
    }
};

TEST_F(Panels, EachRaidPageShowsItsOwnPanelAndLeavesNothingOpen)
{
    // The numbers in the table below are indexes into this list: 0 for the outbreak, 1 for the
    // detail and 2 for the request panel.
    const char* panels[] = {"Mission_raid_outbreak", "Mission_raid_detail", "Mission_request"};
    // The pages tell of a raid that runs, so the record and the town's end date are set as if one
    // did.
    master_raid[1]->raid_status = RAID_RUNNING;
    master_raid[1]->raid_step = 1;
    shown_town.raid_end_date = "2016-12-30 18:00:00";
    for (const auto& [mode, panel, leaves] : {std::tuple{MISSION_RAID_OUTBREAK, 0, "Button_ok"},
                                              {MISSION_RAID_DETAIL, 1, "Button_cancel"},
                                              {MISSION_RAID_FRIEND, 1, "Button_cancel"},
                                              {MISSION_RAID_FRIENDOUTBREAK, 0, "Button_ok"},
                                              {MISSION_RAID_FRIENDOUTBREAKDETAIL, 0, "Button_close"},
                                              {MISSION_RAID_COOPERATION, 1, "Button_decide"},
                                              {MISSION_RAID_CONTINUE, 1, "Button_decide"},
                                              {MISSION_RAID_OUTBREAKDETAIL, 1, "Button_close"},
                                              {MISSION_RAID_CALLED, 2, "Button_decide"}}) {
        open(mode, 1);
        shot("page_" + std::to_string(mode));
        EXPECT_EQ(mynetdata->dialog_count, 1);
        // Looks at all three panels, because a panel left visible from another page is as wrong as
        // a missing one.
        for (int i = 0; i < 3; ++i) {
            EXPECT_EQ(shows(panels[i]), i == panel) << mode << panels[i];
        }
        // The pages close by different buttons, and each must leave neither a counted window nor
        // the shared one.
        press(leaves);
        EXPECT_EQ(mynetdata->dialog_count, 0) << mode;
        EXPECT_EQ(gameMissionDialog::sharedGameMissionDialog(), nullptr);
    }
}

TEST_F(Panels, ABoardFillsUpAndTheRestOpensOnTheNext)
{
    press("Button_Raid");
    EXPECT_TRUE(shows("Text_empty")); // no raid runs
    press("Button_panel2");
    shot("locked");
    press("Button_panel");
    shot("board");
    const int crystals = crystalAll();
    for (int bought = 1; bought <= 5; ++bought) {
        // The cards have to be opened in the board's own order, so the next one is looked up: the
        // first purchase takes entry 0, the fifth entry 4.
        const int next = mynetdata->getChallengingPanelData()->panel_order[std::size_t(bought - 1)];
        press("xxnot_Button_" + std::to_string(next));
        press("Button_dialog_ok");
        game.settle();
        shot("reward_" + std::to_string(bought));
        takeReward("panel");
        EXPECT_EQ(mynetdata->raid_panel_index, bought);
        // A card costs 5 crystals, so after the third one 15 are gone.
        EXPECT_EQ(crystalAll(), crystals - 5 * bought);
    }
    // A raid opens three: one here, two on the second board.
    master_raid[0]->open_panel_count = 3;
    // Five cards are open already. The first of the three completes the board at 6, and the other
    // two start the second.
    gameMissionDialog::sharedGameMissionDialog()->setRaidClearPanel(0);
    // While rewards are waiting, the back key may be refused or do something else, but it must not
    // close the window and lose them.
    EXPECT_FALSE(game.key("back").ok && mynetdata->dialog_count == 0);
    takeReward("last panel");
    shot("complete");
    takeReward("board");
    EXPECT_EQ(mynetdata->raid_board_0, 2);
    shot("second");
    press("Button_dialog_ok");
    // From here the rewards are told apart by their text, which shows that the second board gives
    // its own and not those of the first again.
    takeReward("first of the second board", "3,000");
    takeReward("second of the second board", nameOf(itemOf(102)));
    game.frames(40);
    EXPECT_EQ(mynetdata->raid_panel_index, 2);
    shot("goes_on");
    press("Button_panel");
    shot("first_done");
    // The first board stays open to view after it is done, with its stamps.
    EXPECT_TRUE(shows("xxnot_icon_stamp_1"));
    EXPECT_EQ(mynetdata->dialog_count, 1);

    // Two cards are open there and four more make six. The four rewards and the board's prize are
    // the five that the loop takes.
    master_raid[0]->open_panel_count = 4; // the rest of the second board
    gameMissionDialog::sharedGameMissionDialog()->setRaidClearPanel(0);
    for (int i = 0; i < 5; ++i) {
        takeReward("second board");
    }
    shot("both_done");
    press("Button_close");
    EXPECT_EQ(mynetdata->dialog_count, 0);
    // With both boards done, closing must leave nothing hanging in the town.
    EXPECT_FALSE(town().isChildLayer());
}

TEST_F(Panels, TheTownsNoticeLeadsToTheSecondBoard)
{
    // The town takes its notices from this list one after another, so an entry is enough to bring
    // up the window.
    lvup_object_list.push_back(std::make_unique<SHOP_LV>(SHOP_LV{.entry_kind = LEVELUP_PANEL}));
    ASSERT_TRUE(game.until([] { return mynetdata->dialog_count == 1; }, 5));
    game.frames(20);
    press("Button_dialog_ok_sub");
    shot("second_board_from_the_town");
    EXPECT_TRUE(shows("Panel_raid_Copy"));
    // The button of the second board isn't bright while that board is the one shown.
    EXPECT_FALSE(game.find<engine::Button>("Button_panel2")->bright());
    press("Button_close");
    EXPECT_EQ(mynetdata->dialog_count, 0);

    lvup_object_list.push_back(
        std::make_unique<SHOP_LV>(SHOP_LV{.entry_kind = LEVELUP_ACTION, .entry_value = ACTION_EVENTS}));
    ASSERT_TRUE(game.until([] { return mynetdata->dialog_count == 1; }, 5));
    EXPECT_NE(text("Title_text").find("100"), std::string::npos) << text("Title_text");
    game.frames(20);
    press("Button_dialog_ok");
}

TEST_F(Panels, TheBoardsPrizeLiesInTheStorageAtOnce)
{
    // Five cards are opened by plain requests, without window or rewards, so that just the sixth,
    // entry 5, is left for the player.
    for (int i = 0; i < 5; ++i) {
        game_cont->raid_panel_open("1", "0", "0");
        game.settle();
    }
    press("Button_Raid");
    press("Button_panel");
    // Counted before the last card, as the prize must add exactly one building to the storage.
    const std::size_t stored = strage_objects.size();
    press("xxnot_Button_" + std::to_string(mynetdata->getChallengingPanelData()->panel_order[5]));
    press("Button_dialog_ok");
    game.settle();
    takeReward("last panel");
    takeReward("board");
    ASSERT_TRUE(game.until([=] { return strage_objects.size() == stored + 1; }, 5));
    EXPECT_GT(strage_objects.back()->instance_id, 0);
}

TEST_F(Panels, TheNextBoardsComeWhileThePlayerIsThere)
{
    // Twelve cards fill both boards: requests 0 to 5 go to board 1 and 6 to 11 to board 2.
    for (int i = 0; i < 12; ++i) {
        game_cont->raid_panel_open(std::to_string(i < 6 ? 1 : 2), "0", "0");
        game.settle();
    }
    // New boards can only be expected once the last one is complete, so the test stops here
    // otherwise.
    ASSERT_EQ(mynetdata->user_panel_data.back()->is_complete, "true");
    game.wait(61);
    // The new boards arrive with this answer, without a new login.
    game_cont->notification_get_check();
    game.settle();
    const UserPanelData* board = mynetdata->getChallengingPanelData();
    EXPECT_EQ(board->panel_count, 0);
    // The board's record and the player's own fields are kept apart, so both must have moved to
    // the new, empty board.
    EXPECT_EQ(board->board_id, mynetdata->raid_board_0);
    EXPECT_EQ(mynetdata->raid_panel_index, 0);
}

TEST_F(Panels, ALostAnswerOpensACardOnceAndARefusedOneNone)
{
    const int crystals = crystalAll();
    press("Button_Raid");
    press("Button_panel");
    press("xxnot_Button_2");
    // The server refuses the first try, which must cost nothing and open nothing.
    game.server()->failNext("raid_panel_open", {standin::Fault::ErrorCode, 2218});
    press("Button_dialog_ok");
    game.settle();
    shot("refused");
    press("Button_dialog_ok");
    EXPECT_EQ(mynetdata->raid_panel_index, 0);
    EXPECT_EQ(crystalAll(), crystals);

    press("xxnot_Button_2");
    // This time only the answer is lost, so the server may have opened the card already. Sending
    // the request again must not open or charge another: one card and 5 crystals in the end.
    game.server()->failNext("raid_panel_open", {standin::Fault::LoseReply});
    press("Button_dialog_ok");
    game.settle();
    // The reward may come by itself or after the player has agreed to a new try, and both ways are
    // accepted.
    if (!game.find("Mission_reward") || !shows("Mission_reward")) { // asked whether to send it again
        shot("lost");
        game.tap("Button_dialog_ok");
        game.settle();
    }
    takeReward("panel");
    EXPECT_EQ(mynetdata->raid_panel_index, 1);
    EXPECT_FALSE(shows("xxnot_Button_2")) << "another card than the one paid for";
    EXPECT_EQ(crystalAll(), crystals - 5);
    game.frames(20);
    EXPECT_TRUE(game.key("back")); // closes the window, and nothing else
    game.frames(5);
    EXPECT_EQ(mynetdata->dialog_count, 0);
}

TEST_F(Panels, TheWayToCrystalsLeadsBackToTheBoard)
{
    town().add(gameMissionDialog::create(MISSION_LIST), Z_TALK); // as after a raid
    game.frames(20);
    press("Button_panel");
    // Free and bought crystals are both taken away, as either could pay for the card.
    mynetdata->cristal = mynetdata->free_cristal = 0;
    press("xxnot_Button_" + std::to_string(mynetdata->getChallengingPanelData()->panel_order.front()));
    press("Button_dialog_ok");
    press("Button_crystal");
    press("Button_buy");
    // Two pages lie over the board after the way to the shop. The back key closes one at a time,
    // and the third window, the board's, must stay.
    for (int page = 0; page < 2; ++page) {
        game.key("back");
        game.frames(2);
    }
    EXPECT_EQ(mynetdata->dialog_count, 1);
    // A press on the board shows that it takes input again and isn't merely visible.
    press("Button_panel2");
}

TEST_F(Panels, ACardTurnsAlsoWhereAnotherPageHasClosedOverTheBoard)
{
    press("Button_Raid");
    press("Button_panel");
    // The page over the board is of the same class, which knows one shared window. Its closing
    // must not leave the board below without its answers.
    open(MISSION_RAID_OUTBREAK, 1);
    press("Button_ok");
    press("xxnot_Button_2");
    press("Button_dialog_ok");
    game.settle();
    takeReward("panel");
}

TEST_F(Panels, ACardDuringARaidClearsItWithAllItsPoints)
{
    const MASTER_RAID& raid = *master_raid[0];
    game_cont->raid_start(raid.raid_id, 0);
    ASSERT_TRUE(game.until([] { return gameMissionDialog::sharedGameMissionDialog() != nullptr; }));
    game.frames(20);
    press("Button_ok");
    // Taken after the raid has begun, so that the difference below is the raid's reward alone.
    const auto points = mynetdata->cityhall_point;
    press("Button_Raid");
    press("Button_panel");
    // The card is bought while the raid runs, and that clears the raid: its points are added and
    // no raid is active afterwards.
    press("xxnot_Button_4");
    press("Button_dialog_ok");
    game.settle();
    takeReward("panel");
    EXPECT_EQ(mynetdata->cityhall_point, points + raid.clear_cityhall_point);
    EXPECT_EQ(booked().cityhall_point, mynetdata->cityhall_point);
    EXPECT_EQ(mynetdata->active_raid_id, 0);
}

TEST_F(Panels, ARaidsResultIsStampedAndOpensItsPanels)
{
    // The state of a raid that has been won but not yet closed with the server.
    mynetdata->active_raid_id = mynetdata->raid_id = master_raid[0]->raid_id;
    mynetdata->raid_reward_flg = 1;
    master_raid[0]->raid_status = RAID_RUNNING;
    master_raid[0]->open_panel_count = 1;
    const int points = mynetdata->cityhall_point;
    game.delayAnswer("raid_end", 0.93); // right after a look for it
    town().add(gameMissionDialog::create(MISSION_RAID_RESULT), 200);
    game.frames(20);
    shot("result");
    // Presses OK on each of 60 frames, before, during and after the answer. The reward must still
    // be given once, which the sum of points below shows.
    for (int i = 0; i < 60; ++i) { // the player doesn't wait for the next look
        game.frames(1);
        game.tap("Button_ok");
    }
    shot("stamped");
    takeReward("panel");
    EXPECT_EQ(mynetdata->cityhall_point, points + master_raid[0]->clear_cityhall_point);
    EXPECT_EQ(master_raid[0]->raid_status, RAID_OVER);
    EXPECT_EQ(mynetdata->active_raid_id, 0);
    // One window remains, since the result has turned into the board's page instead of closing.
    EXPECT_EQ(mynetdata->dialog_count, 1);
    game.frames(20);
    press("Button_raid"); // the board's window can be used like any other
    EXPECT_TRUE(shows("Text_empty"));
    press("Button_close");

    // A failed raid is told on the same page, but OK then ends it without rewards or panels.
    mynetdata->raid_failed_id = master_raid[1]->raid_id;
    town().add(gameMissionDialog::create(MISSION_RAID_RESULT), 200);
    game.frames(20);
    shot("failed");
    press("Button_ok");
    game.frames(50);
    EXPECT_EQ(mynetdata->dialog_count, 0);
    // The flag must not stay set, or the stamp would still count as running for the next result.
    EXPECT_FALSE(mydata->result_effect);
}

// The player is faster than the refusal.
TEST_F(Panels, ARaidWhoseEndIsRefusedGoesOnWithoutAPrize)
{
    mynetdata->active_raid_id = master_raid[0]->raid_id;
    master_raid[0]->raid_status = RAID_RUNNING;
    const int points = mynetdata->cityhall_point;
    // The delay lets the player press OK before the refusal is known.
    game.delayAnswer("raid_end", 2);
    game.server()->failNext("raid_end", {standin::Fault::ErrorCode, 1010});
    town().add(gameMissionDialog::create(MISSION_RAID_RESULT), 200);
    game.frames(20);
    press("Button_ok");
    // The stamp has to wait for the server's word, as here it would celebrate an end that is then
    // refused.
    EXPECT_FALSE(mydata->result_effect) << "stamped already";
    game.settle();
    press("Button_dialog_ok"); // the server's reason
    EXPECT_EQ(gameMissionDialog::sharedGameMissionDialog(), nullptr);
    EXPECT_EQ(mynetdata->dialog_count, 0);
    // The raid is still the active one and the points are unchanged, so its end can be asked for
    // again later.
    EXPECT_EQ(mynetdata->active_raid_id, master_raid[0]->raid_id);
    EXPECT_EQ(mynetdata->cityhall_point, points);
}

} // namespace
