/*
 * Covers the friend window with its tabs for reports, friends and search, and what can be done
 * from their rows: receiving gifts, answering or withdrawing trades, visiting, asking and removing
 * friends. The fixture enters the town and opens the window; tests then tap the rows or place
 * reports in it as if a reply had brought them. Many let one request fail through failNext, either
 * refused or with its reply lost. What counts then is that things are credited once, that older
 * lists stay usable, and that client and server agree.
 */
#include "net/connection.h"
#include "social_test.h"

#include "records/player_state.h"
#include "records/reply_kinds.h"
#include "social/friend_window.h"

namespace {

class FriendWindow : public SocialTest
{
protected:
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
        window()->setServerEnd(SERVER_END_TRADES);
        settle();
    }
    // A friend's, as the server tells it; without an id when there is none.
    StNotificationData offer()
    {
        // The report starts out with an id of its own, which is set to 0 so that 0 can mean that
        // no such offer is in the books.
        StNotificationData offer = report("trade_request");
        offer.notification_id = 0;
        for (const standin::Notification& one : booked().notifications) {
            // The first call remembers the id of the first trade request found. Later calls look
            // for that id alone, so they tell whether this very offer is still there, even if the
            // server holds others.
            if (one.notice_code == "trade_request" && m_offer == 0) {
                m_offer = one.noification_id;
            }
            if (one.noification_id == m_offer) {
                offer.notification_id = m_offer;
                offer.external_id = one.external_id;
            }
        }
        return offer;
    }
    void showOffer()
    {
        show({offer()});
        ASSERT_EQ(rowsWith("btn_confirmation_mini"), 1);
    }

private:
    // Id of the offer the test is about, 0 until offer has found one.
    int m_offer = 0;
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
    // Cuts off later requests. With fewer than four, resize fills up with empty strings, so the
    // comparison fails instead of reading past the end.
    order.resize(4); // the town goes on asking
    EXPECT_EQ(order,
              (std::vector<std::string>{"notification_get", "gift_list", "trade_list", "friend_list"}));
    tap("Button_dialog_close");
    EXPECT_FALSE(window());
    EXPECT_TRUE(gameScene::sharedGameScene()->takesMenuTap());
}

// A gift is credited once, whatever happens on the way.
TEST_F(FriendWindow, GiftIsReceivedOnce)
{
    game.server()->clearReceived();
    tap("btn_gift_mini");
    EXPECT_NE(text("Message_text").find("×"), std::string::npos) << "how many";
    // The server has unsealed the gift, but the client never hears so and has to ask again.
    // Together with the double tap below this gives two chances to credit it twice.
    game.server()->failNext("gift_unseal", {standin::Fault::LoseReply});
    // The place is worked out once and tapped twice without settling in between, so the second tap
    // lands there even if the button has gone.
    const engine::Vec2 ok = game.find("Button_dialog_ok")->toStage({40, 20});
    game.tap(ok.x, ok.y);
    game.tap(ok.x, ok.y);
    settle();
    EXPECT_TRUE(game.find("btn_report_gift")); // one may be given back now
    // Compares every item in the server's books, not just the gift, so a credit to the wrong item
    // shows too.
    for (const standin::Item& item : booked().item) {
        EXPECT_EQ(searchItemVolume(item.item_id), item.volume) << item.item_id;
    }
    // Gives something back for the gift: choose how many and what, confirm, and read the notice.
    // The report may offer this once only.
    for (const char* button :
         {"btn_report_gift", "more0", "choose0", "Button_dialog_ok", "Button_dialog_ok"}) {
        tap(button);
    }
    EXPECT_FALSE(game.find("btn_report_gift")) << "that has settled it";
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
    // The requests are sent directly, past the popups that would take the pieces from the player's
    // stock. So the 2 given and the 1 offered are taken off here by hand, or the stock would end
    // up 3 too high.
    searchItemVolumeSub(kRed, 3); // as the popups do
    tap("Tab_list");
    // The newest row comes first, so the first quit button belongs to the trade and, once that is
    // gone, the next one to the gift. Swapping the two names would make the checks look at the
    // wrong request.
    for (const char* api : {"item_exchange_reply", "gift_stop"}) { // the trade was offered last
        tap("btn_quit_mini");
        tap("Button_dialog_cancel");
        EXPECT_EQ(sent(api), 0);
        tap("btn_quit_mini");
        game.server()->failNext(api, {standin::Fault::LoseReply});
        tap("Button_dialog_ok"); // sure
        tap("Button_dialog_ok"); // told
        EXPECT_EQ(sent(api), 1);
    }
    EXPECT_EQ(searchItemVolume(kRed), before);
    EXPECT_EQ(bookedItem(kRed), before);
    EXPECT_FALSE(game.find("btn_quit_mini"));
}

// The ids below refer to these lists: gift 1 is sealed, 2 opened and 3 of the event; trade 1 comes
// from a friend, 2 belongs to the event and 3 is the player's own. What belongs to the event has
// type 1 and is not listed here.
TEST_F(FriendWindow, WhatReportsOffer)
{
    StGiftData gift, opened, ofEvent;
    gift.gift_id = 1;
    gift.gift_volume = 7;
    opened.gift_id = 2;
    opened.flg_unsealed = 1;
    ofEvent.gift_id = 3;
    ofEvent.gift_type = 1;
    StTradeData offered, ofEventToo, own;
    offered.trade_id = 1;
    ofEventToo.trade_id = 2;
    ofEventToo.trade_type = 1;
    own.trade_id = 3;
    own.direction = 1;
    offered.trade_status = ofEventToo.trade_status = own.trade_status = "offer";

    // Rows that still wait for an answer have no check box and so cannot be ticked for deletion. A
    // gift report whose gift is unknown, such as id 9, is left out, while a failed trade is listed
    // even when its trade is unknown.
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
        {"trade_fail", 9, {"btn_confirmation_mini", "icon_checkframe"}},
        {"trade_offer", 3, {"btn_visit_mini", "btn_quit_mini"}},
        {"friend_accept", 0, {}},
        {"bbs", 0, {}},
        {"something new", 0, {}},
    };
    for (const auto& [code, id, buttons] : cases) {
        SCOPED_TRACE(code + std::to_string(id));
        // Both lists are set anew for each case, before show builds the rows, so no case depends
        // on what the one before left behind.
        window()->setGiftList({gift, opened, ofEvent});
        window()->setTradeList({offered, ofEventToo, own});
        show({report(code, id)});
        EXPECT_EQ(game.find("Text_alert")->visible(), buttons.empty());
        for (const std::string& button : buttons) {
            EXPECT_EQ(rowsWith(button), 1) << button;
        }
    }
    show({report("gift", 1)});
    EXPECT_NE(screen().find("7個を贈られました。"), std::string::npos);
}

// Ticking all and deleting them takes away nothing that waits for somebody.
TEST_F(FriendWindow, FriendRequestsCantBeTickedAway)
{
    // The request can be agreed to, but it has no check box, so selecting all passes it by.
    show({report("friend", 0, 0, somebody("Receive"))});
    EXPECT_EQ(rowsWith("btn_consent_mini"), 1);
    EXPECT_EQ(rowsWith("icon_checkframe"), 0);
}

TEST_F(FriendWindow, OfTwoRequestsOfOnePlayerTheNewestIsListed)
{
    const std::string asking = somebody("Receive");
    show({report("friend", 0, 0, asking), report("friend", 0, 0, asking)});
    ASSERT_EQ(rowsWith("btn_consent_mini"), 1);
    // The tag is the place in the list of reports: 1 is the second, which was made last and has
    // the higher id.
    EXPECT_EQ(game.find("btn_consent_mini")->tag(), 1);
}

TEST_F(FriendWindow, ThingsOfSomebodyWhoIsNoFriendAnyMore)
{
    StGiftData gift;
    gift.gift_id = 1;
    window()->setGiftList({gift});
    // The sender is no friend, so the window cannot find him in its list. A failed trade must
    // still be confirmed to get the things back, but nobody is there to reply to.
    StNotificationData back = report("trade_fail", 1, 0, somebody(""));
    back.user_name = "Zinnia";
    show({back, report("clean_help", 0, 0, somebody(""))});
    EXPECT_EQ(rowsWith("btn_confirmation_mini"), 1);
    EXPECT_EQ(rowsWith("btn_reply_mini"), 0);
}

// The game may end at the notice: the report must not offer the same again, or the friend's part of it.
TEST_F(FriendWindow, AnAnsweredOfferIsGoneBeforeThePlayerIsTold)
{
    showOffer();
    for (const char* button : {"btn_confirmation_mini", "Button_dialog_ok2", "more0", "choose0"}) {
        tap(button);
    }
    tap("Button_dialog_ok_L");
    // Asked of the server's books while the notice is still open: the request must have been
    // removed together with the answer, not when the notice is closed.
    EXPECT_EQ(offer().notification_id, 0);
    EXPECT_TRUE(game.find("Button_dialog_ok")); // still to be read
}

// What the list still offers may be over by now.
TEST_F(FriendWindow, ARefusedAnswerLooksAgain)
{
    showOffer();
    tap("btn_confirmation_mini");
    game.server()->failNext("item_exchange_reply", {standin::Fault::ErrorCode, 1250});
    // Declining is an answer as well and uses the same request as accepting, so the refusal set
    // above meets it.
    tap("Button_dialog_cancel");
    tap("Button_dialog_ok"); // refused
    // Cleared after the refusal has been read, so the single trade_list counted below was sent on
    // closing.
    game.server()->clearReceived();
    tap("Button_close");
    EXPECT_EQ(sent("trade_list"), 1);
}

TEST_F(FriendWindow, AGiftThatHasExpiredIsNotReceived)
{
    // A copy of the books from before the attempt. A refused gift must leave the client with
    // exactly these amounts.
    const std::vector<standin::Item> before = booked().item;
    tap("btn_gift_mini");
    game.server()->failNext("gift_unseal", {standin::Fault::ErrorCode, 1250});
    game.server()->clearReceived();
    tap("Button_dialog_ok");
    tap("Button_dialog_ok"); // refused
    EXPECT_EQ(sent("gift_list"), 1) << "the list is asked for again";
    for (const standin::Item& item : before) {
        EXPECT_EQ(searchItemVolume(item.item_id), item.volume) << item.item_id;
    }
}

TEST_F(FriendWindow, PagesOfReports)
{
    std::vector<StNotificationData> reports;
    // 45 reports at 20 a page give three pages with 20, 20 and 5 rows. The newest come first, so
    // the last page holds the first five made, ids 1000005 down to 1000001.
    for (int i = 0; i < 45; ++i) {
        reports.push_back(report("clean_help"));
    }
    show(reports);
    EXPECT_EQ(text("Text_num"), "1 / 3");
    EXPECT_EQ(rowsWith("btn_reply_mini"), 20);
    // The newest report is remembered as read as soon as the list is shown, without paging through
    // it.
    EXPECT_EQ(mynetdata->repo_id, reports[44].notification_id);
    tap("Turn_right");
    tap("Turn_right");
    EXPECT_EQ(text("Text_num"), "3 / 3");
    EXPECT_EQ(rowsWith("btn_reply_mini"), 5);
    EXPECT_FALSE(game.find("Button_right")->visible());

    game.server()->clearReceived();
    tap("Button_all_select");
    // Rows in brackets count from 1, so this unticks the second one, 1000004. Selecting all has
    // ticked only the page on show: four ids are sent, not 44.
    tap("icon_checkframe[2]");
    tap("Button_del");
    tap("Button_dialog_ok"); // sure
    ASSERT_EQ(sent("notification_delete"), 1);
    // The deletion must be the first request since the clearing, or front would be another one
    // without these ids.
    EXPECT_EQ(game.server()->received().front().members.at("notification_ids"),
              "[1000005,1000003,1000002,1000001]");
    tap("Button_dialog_ok"); // told
    EXPECT_EQ(sent("gift_list"), 1);
}

TEST_F(FriendWindow, FriendsInPagesOrNone)
{
    tap("Tab_list");
    // 201 friends would need 11 pages of 20, but the window stops at 9.
    std::vector<StFriendData> friends(201);
    for (int i = 0; i < 201; ++i) {
        friends[std::size_t(i)].list_index = i;
        friends[std::size_t(i)].disp_user_id = "p" + std::to_string(i);
    }
    // The heading takes its numbers from the first entry: 7 is its friend_count, not the 201 rows,
    // and 68 is the limit that belongs to level 30.
    friends[0].friend_count = 7;
    friends[0].city_lv = 30;
    window()->setFriendLists(friends, {});
    window()->setServerEnd(SERVER_END_LIST);
    game.frames(1);
    EXPECT_NE(screen().find("フレンド7 / 68"), std::string::npos) << "by his level";
    EXPECT_EQ(text("Text_num"), "1 / 9");
    EXPECT_EQ(rowsWith("btn_visit_mini"), 20);
}

TEST_F(FriendWindow, LastFriendLeaves)
{
    tap("Tab_list");
    // Each round removes the first friend: open the details, delete, confirm, read the notice. The
    // number in the heading has to follow down to 0, where the empty list shows its alert.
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
    // Repeats the last search, here the one by id, although it found nobody and nothing had been
    // typed.
    tap("Button_resarch");
    EXPECT_EQ(sent("friend_search_id"), 1);
}

TEST_F(FriendWindow, AFriendRequestLeavesThePageOfTheSearchOnShow)
{
    // Turns to the second page of results, sends a request from there and closes the details
    // again. The page must be kept; only a new search goes back to the first.
    for (const char* button : {"Tab_search", "search_free", "result_bg/Turn_right", "btn_detail_mini",
                               "Button_req", "Button_dialog_ok", "Button_dialog_ok", "Button_close"}) {
        tap(button);
    }
    EXPECT_EQ(sent("friend_offer"), 1);
    EXPECT_EQ(text("result_bg/Text_num").substr(0, 1), "2");
    // The first character of the text is the page on show, enough as long as there are fewer than
    // ten pages.
    tap("Button_resarch");
    EXPECT_EQ(text("result_bg/Text_num").substr(0, 1), "1");
}

TEST_F(FriendWindow, AFriendWhoIsFoundIsNotAskedToBecomeOne)
{
    tap("Tab_search");
    tap("Button_input_id");
    // Somebody who is already a friend is searched for by id. His details must offer to remove
    // him, not to ask him.
    game.type(somebody("Agree") + "\n");
    settle();
    tap("search_id");
    tap("btn_detail_mini");
    EXPECT_FALSE(game.find("Button_req")->visible());
    EXPECT_TRUE(game.find("Button_del")->visible());
}

TEST_F(FriendWindow, StaysUsableWhenTheServerRefuses)
{
    // Opening the list asks for reports, gifts, trades and friends in turn, and here the third is
    // refused. The gifts that came before it must still be there under the reports.
    game.server()->failNext("trade_list", {standin::Fault::ErrorCode, 1010});
    tap("Tab_list");
    tap("Button_dialog_ok");
    tap("Tab_report");
    EXPECT_GT(rowsWith("btn_gift_mini"), 0);
}

TEST_F(FriendWindow, ARefusedListLeavesTheOneBefore)
{
    tap("Tab_list");
    const int friends = rowsWith("btn_visit_mini");
    ASSERT_GT(friends, 0);
    tap("Tab_report");
    game.server()->failNext("friend_list", {standin::Fault::ErrorCode, 1010});
    tap("Tab_list");
    tap("Button_dialog_ok");
    EXPECT_EQ(rowsWith("btn_visit_mini"), friends);
    tap("btn_detail_mini");
    tap("Button_del");
    tap("Button_dialog_ok");
    // Set between the confirmation and the notice, so the removal succeeds and the list asked for
    // after it is refused. The window then has to take the friend out of the list it already has.
    game.server()->failNext("friend_list", {standin::Fault::ErrorCode, 1010});
    tap("Button_dialog_ok");
    tap("Button_dialog_ok");
    EXPECT_EQ(rowsWith("btn_visit_mini"), friends - 1) << "who was removed stays away";
    // Row names count from 1 and tags from 0. With three friends before, rows 1 and 2 must carry
    // tags 0 and 1; a gap left by the removed friend would send a visit to the wrong town.
    for (int row = 1; row < friends; ++row) {
        EXPECT_EQ(game.find("btn_visit_mini[" + std::to_string(row) + "]")->tag(), row - 1)
            << "the place of the friend whom it visits";
    }
}

TEST_F(FriendWindow, ATabAsksAgainForTheListThatWasRefused)
{
    // Emptied first, so there is no earlier list to fall back on and the alert has to say that
    // loading failed.
    window()->setFriendLists({}, {});
    game.server()->failNext("friend_list", {standin::Fault::ErrorCode, 1010});
    tap("Tab_list");
    tap("Button_dialog_ok");
    EXPECT_EQ(text("Text_alert"), "取得に失敗しました。");
    // The tab is already the one on show; tapping it again must still send the request once more.
    tap("Tab_list");
    EXPECT_GT(rowsWith("btn_visit_mini"), 0);
}

// A report that calls to another town is done with once the player has got there.
TEST_F(FriendWindow, ACallStaysUntilItIsFollowed)
{
    show({report("unlock_call")});
    game.server()->clearReceived();
    // The visit fails, so the report has to stay: deleting it on the tap would lose the call
    // although the player never got there.
    game.server()->failNext("friend_get", {standin::Fault::ErrorCode, 1010});
    tap("btn_visit_mini");
    tap("Button_dialog_ok"); // refused
    EXPECT_EQ(sent("notification_delete"), 0);
    show({report("unlock_call")});
    // From here the visit succeeds, and the report is deleted once, after the arrival.
    EXPECT_TRUE(game.tap("btn_visit_mini"));
    arrive(true);
    settle();
    EXPECT_EQ(sent("notification_delete"), 1);
}

TEST_F(FriendWindow, VisitFromTheList)
{
    tap("Tab_list");
    // A marker: the name of the visited friend may only be replaced by a visit that succeeds, so
    // after the refusal it must still read the same.
    mynetdata->visit_friend.nickname = "before";
    game.server()->clearReceived();
    game.server()->failNext("friend_get", {standin::Fault::ErrorCode, 1010});
    tap("btn_visit_mini");
    tap("Button_dialog_ok"); // refused
    EXPECT_EQ(sent("award_clear"), 0) << "he has seen no town";
    EXPECT_EQ(mynetdata->visit_friend.nickname, "before");
    EXPECT_TRUE(game.tap("btn_visit_mini"));
    arrive(true);
    game.frames(30);
    EXPECT_FALSE(window());
}

} // namespace
