#include "social_test.h"

#include "records/player_state.h"
#include "records/reply_kinds.h"
#include "social/friend_window.h"

namespace {

class FriendWindow : public SocialTest
{
protected:
    FriendWindow() : SocialTest(Quiet) {}
    void SetUp() override
    {
        enter();
        gameScene::sharedGameScene()->button_friend_Action();
        settle();
        ASSERT_TRUE(window());
    }
    gameFriend* window() { return gameFriend::sharedInstance(); }
    // As if these had come with the last reply.
    void show(const std::vector<StNotificationData>& reports)
    {
        window()->setNotificationList(reports);
        window()->setServerEnd(SERVER_END_REPORTS);
        settle();
    }
};

TEST_F(FriendWindow, OpensOnNewReportsThenOnFriends)
{
    EXPECT_EQ(text("Title_text"), "報告");
    EXPECT_EQ(mynetdata->dialog_count, 0);
    game.server()->clearReceived();
    tap("Tab_list");
    EXPECT_EQ(text("Title_text"), "フレンドリスト");
    std::vector<std::string> order;
    for (const auto& request : game.server()->received()) {
        order.push_back(request.api);
    }
    order.resize(4); // the town goes on asking
    EXPECT_EQ(order,
              (std::vector<std::string>{"gift_list", "trade_list", "notification_get", "friend_list"}));
    ++mydata->open_window_count; // as a trade does
    tap("Button_dialog_close");
    EXPECT_FALSE(window());
    EXPECT_TRUE(gameScene::sharedGameScene()->takesMenuTap());
    EXPECT_EQ(mydata->open_window_count, 0) << "no citizen would ask for anything any more";
}

// A gift is credited once, whatever happens on the way.
TEST_F(FriendWindow, GiftIsReceivedOnce)
{
    game.server()->clearReceived();
    tap("btn_gift_mini");
    game.server()->failNext("gift_unseal", {standin::Fault::LoseReply});
    const engine::Vec2 ok = game.find("Button_dialog_ok")->toStage({40, 20});
    game.tap(ok.x, ok.y);
    game.tap(ok.x, ok.y);
    settle();
    EXPECT_TRUE(game.find("btn_report_gift")); // one may be given back now
    EXPECT_TRUE(game.server()->violations().empty());
    for (const auto& [id, volume] : held("item", "item_id")) {
        EXPECT_EQ(searchItemVolume(id), volume) << id;
    }
}

TEST_F(FriendWindow, WithdrawnThingsComeBackOnce)
{
    constexpr int kRed = 1;
    const int before = searchItemVolume(kRed);
    const std::string to = somebody("Agree");
    connection line(0, window());
    line.item_gift(to, 0, "", kRed, 2);
    settle();
    line.item_exchange(to, 0, "", kRed, 1);
    settle();
    searchItemVolumeSub(kRed, 3); // as the popups do
    tap("Tab_list");
    for (const char* api : {"item_exchange_reply", "gift_stop"}) { // the trade was offered last
        tap("btn_quit_mini");
        tap("Button_dialog_cancel");
        EXPECT_EQ(sent(api), 0);
        tap("btn_quit_mini");
        game.server()->failNext(api, {standin::Fault::LoseReply});
        tap("Button_dialog_ok"); // sure
        tap("Button_dialog_ok"); // told
        EXPECT_EQ(sent(api), 2); // the second time without an effect
    }
    EXPECT_EQ(searchItemVolume(kRed), before);
    EXPECT_EQ(held("item", "item_id")[kRed], before);
    EXPECT_FALSE(game.find("btn_quit_mini"));
}

TEST_F(FriendWindow, WhatReportsOffer)
{
    StGiftData gift, opened, ofEvent;
    gift.gift_id = 1;
    opened.gift_id = 2;
    opened.flg_unsealed = 1;
    ofEvent.gift_id = 3;
    ofEvent.gift_type = 1;
    StTradeData trade, eventTrade;
    trade.trade_id = 1;
    eventTrade.trade_id = 2;
    eventTrade.trade_type = 1;

    const struct
    {
        const char* code;
        int id;
        std::vector<std::string> buttons; // none: not listed
    } cases[] = {
        {"clean_help", 0, {"btn_visit_mini", "btn_reply_mini", "icon_checkframe"}},
        {"unlock_call", 0, {"btn_visit_mini", "btn_detail_mini"}},
        {"gift", 1, {"btn_gift_mini"}},
        {"gift", 2, {"btn_report_gift", "btn_reply_mini", "icon_checkframe"}},
        {"gift", 3, {}},
        {"gift", 9, {}},
        {"gift_trade", 2, {}},
        {"trade_request", 1, {"btn_confirmation_mini"}},
        {"trade_request", 2, {}},
        {"trade_fail", 9, {"btn_confirmation_mini"}},
        {"trade_offer", 1, {"btn_visit_mini", "btn_quit_mini"}},
        {"friend_accept", 0, {}},
        {"bbs", 0, {}},
        {"something new", 0, {}},
    };
    for (const auto& [code, id, buttons] : cases) {
        SCOPED_TRACE(code + std::to_string(id));
        window()->setGiftList({gift, opened, ofEvent});
        window()->setTradeList({trade, eventTrade});
        show({report(code, id)});
        EXPECT_EQ(game.find("Text_alert")->visible(), buttons.empty());
        for (const std::string& button : buttons) {
            EXPECT_EQ(rowsWith(button), 1) << button;
        }
    }
}

TEST_F(FriendWindow, PagesOfReports)
{
    std::vector<StNotificationData> reports;
    for (int i = 0; i < 45; ++i) {
        reports.push_back(report("clean_help"));
    }
    show(reports);
    EXPECT_EQ(text("Text_num"), "1 / 3");
    EXPECT_EQ(rowsWith("btn_reply_mini"), 20);
    EXPECT_EQ(mynetdata->repo_id, reports[44].notification_id);
    tap("Turn_right");
    tap("Turn_right");
    EXPECT_EQ(text("Text_num"), "3 / 3");
    EXPECT_EQ(rowsWith("btn_reply_mini"), 5);
    EXPECT_FALSE(game.find("Button_right")->visible());

    game.server()->clearReceived();
    tap("Button_all_select");
    tap("icon_checkframe[2]");
    tap("Button_del");
    tap("Button_dialog_ok"); // sure
    ASSERT_EQ(sent("notification_delete"), 1);
    EXPECT_EQ(game.server()->received().front().members.at("notification_ids"),
              "[1000005,1000003,1000002,1000001]");
    tap("Button_dialog_ok"); // told
    EXPECT_EQ(sent("gift_list"), 1);
}

TEST_F(FriendWindow, FriendsInPagesOrNone)
{
    tap("Tab_list");
    for (int i = 4; i < 201; ++i) {
        StFriendData other;
        other.list_index = i;
        other.disp_user_id = "p" + std::to_string(i);
        window()->setFriendList(other);
    }
    window()->setServerEnd(SERVER_END_LIST);
    game.frames(1);
    EXPECT_EQ(text("Text_num"), "1 / 9");
    EXPECT_EQ(rowsWith("btn_visit_mini"), 20);
}

TEST_F(FriendWindow, LastFriendLeaves)
{
    tap("Tab_list");
    for (int friends = rowsWith("btn_visit_mini"); friends > 0; --friends) {
        EXPECT_NE(text("uname").find("  " + std::to_string(friends) + " / "), std::string::npos);
        for (const char* button : {"btn_detail_mini", "Button_del", "Button_dialog_ok", "Button_dialog_ok"}) {
            tap(button);
        }
    }
    EXPECT_TRUE(game.find("list_bg/Text_alert")->visible());
    EXPECT_NE(text("uname").find("  0 / "), std::string::npos);
}

TEST_F(FriendWindow, SearchFindsSomebodyOrNobody)
{
    tap("Tab_search");
    tap("search_free");
    EXPECT_EQ(text("Title_text"), "検索結果");
    EXPECT_GT(rowsWith("btn_visit_mini"), 0);
    tap("Tab_search");
    tap("search_id"); // nothing typed
    EXPECT_EQ(text("Title_text"), "検索結果");
    EXPECT_EQ(rowsWith("btn_visit_mini"), 0);
    game.server()->clearReceived();
    tap("Button_resarch");
    EXPECT_EQ(sent("friend_search_id"), 1);
}

TEST_F(FriendWindow, StaysUsableWhenTheServerRefuses)
{
    game.server()->failNext("trade_list", {standin::Fault::ErrorCode, 1010});
    tap("Tab_list");
    tap("Button_dialog_ok");
    tap("Tab_report");
    EXPECT_GT(rowsWith("btn_gift_mini"), 0);
}

TEST_F(FriendWindow, VisitFromTheList)
{
    tap("Tab_list");
    mynetdata->visit_friend.nickname = "before";
    game.server()->failNext("friend_get", {standin::Fault::ErrorCode, 1010});
    tap("btn_visit_mini");
    tap("Button_dialog_ok"); // refused
    EXPECT_EQ(mynetdata->visit_friend.nickname, "before");
    EXPECT_TRUE(game.tap("btn_visit_mini"));
    EXPECT_TRUE(
        game.until([] { return gameScene::sharedGameScene()->isVisit() && mydata->frame_step > 110; }));
    game.frames(30);
    EXPECT_FALSE(window());
}

} // namespace
