/*
 * Covers the window of a running town event: its explanation, the items needed for the next step,
 * gifts, rankings and reports. The fixture enters the town on a fixed date and lets the player
 * hear of the event, which opens the window on its explanation. Tests then tap through the tabs or
 * play the server's part, by filling lists and calling setServerEnd, which makes the window take
 * them in. The player's items are kept in event_products and must agree with the server's books
 * after trades.
 */
#include "net/connection.h"
#include "social_test.h"

#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/event_records.h"
#include "records/reply_kinds.h"
#include "records/request_queues.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "social/event_window.h"

namespace {

class EventWindow : public SocialTest
{
protected:
    // The date is fixed because remaining times are checked: from noon on 1 December to noon on 29
    // December 2016 are 28 days, shown as 27d 23:59 shortly after the start.
    EventWindow() : SocialTest({.date = "2016-12-01 12:00:00"}) {}
    void SetUp() override
    {
        enter();
        hearOfEvent();
        ASSERT_TRUE(window());
    }
    gameEvent* window() { return gameEvent::sharedInstance(); }
};

TEST_F(EventWindow, ExplainsTheEventFirst)
{
    EXPECT_EQ(text("howtoplay_bg/page_num"), "1 / 3");
    EXPECT_EQ(mynetdata->shortcut_index, -1);
    tap("howtoplay_bg/Turn_right");
    tap("howtoplay_bg/Turn_right");
    EXPECT_EQ(text("howtoplay_bg/page_num"), "3 / 3");
    EXPECT_FALSE(game.find("howtoplay_bg/Button_right")->visible());
    tap("Button_dialog_close");
    EXPECT_FALSE(window());
}

TEST_F(EventWindow, TheLastStepEndsWithAPrize)
{
    tap("Button_dialog_close");
    // The tree is found by its object id and given grade 6 before the notice is made, so that
    // answering the notice finds the last step reached and brings the prize dialog.
    const auto tree = std::ranges::find(build_objects, mynetdata->event_object,
                                        [](const auto& object) { return object->object_id; });
    ASSERT_NE(tree, build_objects.end());
    (*tree)->grade = 6;
    auto notice = gameDialog::create(DIALOG_STEPUP_DONE, "", "");
    notice->buildObjectID(mynetdata->event_object); // nothing is selected
    notice->showOn(gameScene::sharedGameScene(), Z_CARD);
    game.frames(20);
    tap("Button_dialog_ok");
    EXPECT_EQ(text("Title_text"), "イベントクリア！");
}

TEST_F(EventWindow, ItemsOfTheNextStep)
{
    const int green = 3; // the fourth in the list
    event_products.clear();
    // Item ids start at 0 and the labels at 1, so id 3 appears in item_num4. Its 12345 pieces are
    // shown as 9999, the most the label gives.
    event_products.push_back(std::make_unique<EVENT_PRODUCTS>(EVENT_PRODUCTS{green, 12345}));
    tap("Tab_item");
    EXPECT_EQ(text("item_num4"), "9999/5");
    EXPECT_EQ(text("item_num1"), "0/5");
    EXPECT_EQ(text("Build_lv"), "0 / 5");
    EXPECT_EQ(text("event_time_num"), "27d 23:59");
    // At level 6 no further step needs items: the label drops the "/5" and shows the plain amount
    // with a separator. Leaving the tab and coming back makes the window draw it anew.
    ownTown().event_level = 6;
    tap("Tab_howtoplay");
    tap("Tab_item");
    EXPECT_EQ(text("item_num4"), "9,999");
    EXPECT_TRUE(game.find("event_item_clear5")->visible());
}

TEST_F(EventWindow, ListsAndRankings)
{
    tap("Tab_gift");
    EXPECT_EQ(rowsWith("btn_gift_mini"), 4);
    tap("Tab_ranking");
    EXPECT_TRUE(game.find("visit0"));
    tap("Button_friend");
    EXPECT_EQ(text("ranking_bg/page_num"), "1 / 1");
    // Only hour and minute are taken from the time. From the bare "2016" both come out empty,
    // which leaves just the label and the colon between them, and must not crash.
    window()->setTime("2016-05-31 09:05:00");
    EXPECT_EQ(text("Text_des"), "集計時間:09:05");
    EXPECT_EQ(text("Text_des_Copy"), "2016/12/29 12:00:00まで");
    window()->setTime("2016");
    EXPECT_EQ(text("Text_des"), "集計時間::");
    EXPECT_TRUE(game.tap("visit0"));
    arrive(true);
    game.frames(30);
    EXPECT_FALSE(window());
}

TEST_F(EventWindow, ARefusedRankingLeavesTheOneBefore)
{
    tap("Tab_ranking");
    tap("Tab_howtoplay");
    // The first visit to the tab has loaded a ranking; only the second request fails. After the
    // notice the earlier rows must still be there to tap.
    game.server()->failNext("event_ranking", {standin::Fault::ErrorCode, 1010});
    tap("Tab_ranking");
    tap("Button_dialog_ok");
    EXPECT_TRUE(game.find("visit0"));
}

TEST_F(EventWindow, AStepReachedDuringAVisitIsCelebratedAtHome)
{
    tap("Tab_ranking");
    tap("visit0");
    arrive(true);
    const int level = ownTown().event_level;
    // Collects the four items in turn, 1 + i % 4 giving 1, 2, 3, 4, 1 and so on, until the level
    // rises. The limit of 60 ends the loop if it never does, and the check below then fails.
    for (int i = 0; i < 60 && ownTown().event_level == level; ++i) {
        game_cont->event_collect(mynetdata->event_id, 1 + i % 4, 1, 99, 0, 0, {});
        settle();
    }
    ASSERT_EQ(ownTown().event_level, level + 1);
    // The step has been reached, but no notice may appear in the other player's town; it has to
    // wait for the return.
    ASSERT_EQ(mynetdata->dialog_count, 0);
    tap("Button_Fri_return");
    EXPECT_TRUE(game.until(
        [] { return gameDialog::inFront() && gameDialog::inFront()->m_type == DIALOG_STEPUP_DONE; }));
}

TEST_F(EventWindow, TheFirstPointsBringCoins)
{
    game_cont->event_collect(mynetdata->event_id, 1, 100, 0, 0, 0, {});
    settle();
    // The window is closed first, as the notice about the coins comes to the front only
    // afterwards.
    tap("Button_dialog_close");
    ASSERT_TRUE(game.until([] { return gameDialog::inFront() != nullptr; }));
    const gameDialog* notice = gameDialog::inFront();
    EXPECT_TRUE(notice->m_message.ends_with("コインを獲得しました！")) << notice->m_message;
    tap("Button_dialog_ok");
    town().button_event_Action();
    EXPECT_EQ(text("event_repoint_text1"), "あと300");
}

// Only what belongs to the event is told here, and its gifts fill the event's store.
TEST_F(EventWindow, GiftsOfTheEvent)
{
    tap("Tab_report");
    StGiftData gift;
    gift.gift_id = 1;
    gift.gift_type = 1;
    gift.gift_key = 2;
    gift.gift_volume = 7;
    window()->setGiftList({gift});
    // The reports that belong to the event carry 1 as their last argument. The one for clean_help
    // does not and must not be listed, so one reply button and one gift button remain.
    window()->setNotificationList({report("event_scount", 0, 1), report("clean_help"), report("gift", 1, 1)});
    window()->setServerEnd(SERVER_END_TRADES);
    settle();
    EXPECT_EQ(rowsWith("btn_reply_mini"), 1);
    EXPECT_EQ(rowsWith("btn_gift_mini"), 1);
    event_products.clear();
    tap("btn_gift_mini");
    EXPECT_TRUE(game.find("Button_dialog_ok"));
    window()->setServerEnd(SERVER_END_GIFT); // as its reply does
    ASSERT_EQ(event_products.size(), 1u);
    EXPECT_EQ(event_products[0]->volume, 7);
    // The same end of reply again must not credit the gift twice: the volume stays 7 instead of
    // becoming 14.
    window()->setServerEnd(SERVER_END_GIFT);
    EXPECT_EQ(event_products[0]->volume, 7);
    settle();
}

// The player offers what he has, and thinks better of it.
TEST_F(EventWindow, WithdrawnTradeComesBackOnce)
{
    constexpr int kRed = 1;
    game_cont->event_collect(mynetdata->event_id, kRed, 1, 3, 0, 0, {});
    settle();
    tap("Tab_gift");
    // Two taps on more0 offer two of the three pieces, so one is left on both sides until the
    // trade is withdrawn.
    for (const char* button : {"btn_gift_mini", "more0", "more0", "choose0", "Button_dialog_ok_L"}) {
        tap(button);
    }
    tap("Button_dialog_ok"); // told
    EXPECT_EQ(booked().event.products.front().volume, 1);
    EXPECT_EQ(event_products[0]->volume, 1);
    tap("Tab_report");
    tap("btn_quit_mini");
    // Set after the question is open, so it hits the withdrawal itself. The server has booked it
    // though its reply is lost, and asking again must give back two pieces once: 3 in the end, not
    // 5.
    game.server()->failNext("item_exchange_reply", {standin::Fault::LoseReply});
    tap("Button_dialog_ok"); // sure
    tap("Button_dialog_ok"); // told
    EXPECT_EQ(booked().event.products.front().volume, 3);
    EXPECT_EQ(event_products[0]->volume, 3);
    EXPECT_FALSE(game.find("btn_quit_mini"));
}

} // namespace
