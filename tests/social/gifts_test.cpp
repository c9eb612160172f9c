/*
 * Sends gifts and trades items through the popups and compares the count the game shows its player
 * with the one the server has booked. The gift tests disturb the request or its reply and expect
 * an item to be paid for once or not at all. The trade tests build on the same row helper and
 * follow an offer through the other player's answer to its end. Items leave with the offer or the
 * answer and come back if the trade is refused.
 */
#include "net/connection.h"
#include "popups_test.h"
#include "social/friend_popups.h"
#include "social/trades.h"

namespace {

class Gifts : public PopupTest
{
protected:
    // The number of a row as the popup shows it after some taps on its arrows.
    void choose(int row, int steps)
    {
        // The sign picks the arrow and the size gives the number of taps: choose(0, -1) taps
        // "less0" once, and zero steps tap nothing.
        for (int i = 0; i < std::abs(steps); ++i) {
            tap((steps > 0 ? "more" : "less") + std::to_string(row));
        }
    }
};

TEST_F(Gifts, AreSentAndPaidForOnceWhateverTheLineDoes)
{
    // The three faults differ in what the server has seen when the game gets no answer in time,
    // but the outcome must be the same for all.
    const Fault faults[] = {{Fault::Delay, 10}, {Fault::LoseRequest}, {Fault::LoseReply}};
    for (const Fault& fault : faults) {
        // Row 1 of the popup holds item 4 and row 0 holds item 1. The counts are read anew in each
        // round because the round before has already spent one.
        const int before = searchItemVolume(4), requests = sent("item_gift");
        open(friendGiftPopup::create(other, 0));
        choose(1, 1);
        tap("choose1");
        game.server()->failNext("item_gift", fault);
        tapTwice("Button_dialog_ok");
        EXPECT_EQ(sent("item_gift"), requests + 1) << fault.kind;
        EXPECT_EQ(searchItemVolume(4), before - 1) << fault.kind;
        EXPECT_EQ(bookedItem(4), before - 1) << fault.kind;
        // This asks whether the optional is empty, not whether it holds false: the popup must not
        // report before its notice is acknowledged.
        EXPECT_FALSE(result);
        tap("Button_dialog_ok");
        EXPECT_EQ(result, true);
    }
}

TEST_F(Gifts, AChoiceEndsAtWhatIsThere)
{
    // The number runs in a ring from 0 to what is held. With 3 held, three taps up give 3 and a
    // fourth returns to 0, while one tap down from 0 gives 3. The top is 999 even if 5000 are
    // held, and a negative stock counts as nothing.
    const struct
    {
        int held, steps, chosen;
    } cases[] = {{0, 1, 0}, {0, -1, 0}, {3, 3, 3}, {3, 4, 0}, {3, -1, 3}, {5000, -1, 999}, {-1, 2, 0}};
    for (const auto& [held, steps, chosen] : cases) {
        const auto red = std::ranges::find(item_objects, 1, [](const auto& item) { return item->item_id; });
        (*red)->volume = held;
        const auto popup = open(friendGiftPopup::create(other, 0));
        choose(0, steps);
        EXPECT_EQ(game.text("count0").text, formatNumber(chosen)) << held << ' ' << steps;
        tap("choose0");
        // With nothing chosen the row's button leads nowhere, so the next step with its comment
        // button must not exist.
        EXPECT_EQ(game.find("Button_comment") != nullptr, chosen > 0);
        popup->removeFromParent();
    }
}

TEST_F(Gifts, ARefusedOneStaysToBeSentAgain)
{
    const int before = searchItemVolume(1);
    open(friendGiftPopup::create(other, 0));
    choose(0, 2);
    tap("choose0");
    tap("Button_comment");
    game.type("Hello!\n");
    settle();
    EXPECT_EQ(game.text("Message_comment").text, "Hello!");
    // The error refuses the gift outright, so nothing is deducted and no award request goes out.
    // The chosen 2 stays in the row, which lets the second attempt go on without choosing again.
    game.server()->failNext("item_gift", {Fault::ErrorCode, 1010});
    tap("Button_dialog_ok");
    EXPECT_EQ(searchItemVolume(1), before);
    EXPECT_EQ(sent("award_clear"), 0);
    tap("Button_dialog_ok"); // the notice
    EXPECT_EQ(game.text("count0").text, "2");
    tap("choose0");
    tap("Button_dialog_ok");
    EXPECT_EQ(sent("award_clear"), 1);
    EXPECT_EQ(searchItemVolume(1), before - 2);
    EXPECT_EQ(bookedItem(1), before - 2);
}

TEST_F(Gifts, AClosedWindowMissesItsReplyAndTheNextOneWorks)
{
    const int before = bookedItem(1);
    for (int round = 1; round <= 2; ++round) {
        const auto popup = open(friendGiftPopup::create(other, 0));
        choose(0, 1);
        tap("choose0");
        game.delayAnswer("item_gift", 2);
        EXPECT_TRUE(game.tap("Button_dialog_ok"));
        // At 30 frames a second this is 0.4 seconds, long enough for the request to arrive but
        // well short of the delayed answer. The popup is thus removed while its reply is still
        // under way.
        game.frames(12);
        EXPECT_EQ(sent("item_gift"), round);
        popup->removeFromParent();
        game.settle();
        game.frames(30);
        EXPECT_EQ(bookedItem(1), before - round);
        // The connection has to be idle again although nobody was left to take the reply; the
        // second round depends on it to send its own gift.
        EXPECT_EQ(mynetdata->menu_state, CONNECT_IDLE);
    }
}

// --- trades ---

class Trades : public Gifts
{
protected:
    // The newest trade is the last in the list, so this must be called before another one is
    // added.
    standin::Trade last() { return booked().trades.back(); }
    // The other players have looked in.
    void later()
    {
        game.wait(90);
        game_cont->notification_get_check();
        settle();
    }
};

TEST_F(Trades, AnOfferIsAnsweredThenApprovedOrRefused)
{
    // With 10 red items, the offer leaves 8. Approval keeps it at 8 and adds 2 blue ones; refusal
    // brings the red ones back to 10 and leaves the blue ones alone.
    for (const bool approves : {true, false}) {
        const int red = searchItemVolume(1), blue = searchItemVolume(2);
        open(friendTradePopup::create(other, TRADE_PROPOSE, 0, 0, std::string(), 0));
        choose(0, 2);
        tap("choose0");
        tapTwice("Button_dialog_ok_L");
        EXPECT_EQ(searchItemVolume(1), red - 2);
        tap("Button_dialog_ok");
        EXPECT_EQ(result, true);
        later();
        const standin::Trade trade = last();
        ASSERT_EQ(trade.trade_status, "confirm");

        open(friendTrade2Popup::create(other, TRADE_CONFIRMED, 1, 2, std::string(), trade.trade_id, 2, 2));
        tap(approves ? "Button_dialog_ok2" : "Button_dialog_cancel");
        EXPECT_EQ(searchItemVolume(2), blue); // nothing is sent before it is confirmed
        // Taken as a baseline because earlier steps may have sent some already; a refused reply
        // must add none.
        const int awards = sent("award_clear");
        game.server()->failNext("item_exchange_reply", {Fault::ErrorCode, 1010});
        tap("Button_dialog_ok");
        tap("Button_dialog_ok"); // the notice
        EXPECT_EQ(sent("award_clear"), awards);
        tapTwice("Button_dialog_ok");
        EXPECT_EQ(searchItemVolume(1), approves ? red - 2 : red);
        EXPECT_EQ(searchItemVolume(2), approves ? blue + 2 : blue);
        EXPECT_EQ(bookedItem(1), searchItemVolume(1));
        EXPECT_EQ(bookedItem(2), searchItemVolume(2));
        tap("Button_dialog_ok");
        EXPECT_EQ(result, true);
        EXPECT_EQ(last().trade_status, approves ? "done" : "cancel");
    }
    EXPECT_EQ(sent("item_exchange_offer"), 2);
    EXPECT_EQ(sent("item_exchange_reply"), 4); // each was refused once
}

// A finished trade was booked by the answers; telling of it changes nothing.
TEST_F(Trades, ReadingTheOutcomeCostsNothing)
{
    const int red = searchItemVolume(1);
    for (const int step : {TRADE_DONE, TRADE_CANCELLED, TRADE_FAILED}) {
        open(friendTrade2Popup::create(other, step, 1, 2, std::string(), 1, 2, 2));
        tap("Button_dialog_ok");
        EXPECT_EQ(result, true);
    }
    EXPECT_EQ(searchItemVolume(1), red);
    EXPECT_EQ(sent("award_clear"), 0);
}

TEST_F(Trades, AFriendsItemsAreShownWhereTheyAreKnown)
{
    for (const bool known : {true, false}) {
        other.items_known = known;
        const auto choice = open(friendTradePopup::create(other, TRADE_PROPOSE, 0, 0, std::string(), 0));
        EXPECT_EQ(game.find("Text_red_Copy")->visible(), known);
        choice->removeFromParent();
    }
}

TEST_F(Trades, AFriendsOfferIsAnsweredOrDeclined)
{
    // Each round takes an offer that is still open. The list is read again because the one
    // declined in the first round no longer has the status "offer".
    for (const bool answers : {false, true}) {
        const std::vector<standin::Trade> trades = booked().trades;
        const auto offered = std::ranges::find_if(
            trades, [](const auto& trade) { return !trade.sent && trade.trade_status == "offer"; });
        ASSERT_NE(offered, trades.end());
        const int id = offered->trade_id, yellow = searchItemVolume(4);
        open(friendTrade2Popup::create(other, TRADE_OFFERED, 1, 1, std::string(), id, 0, 0));
        if (answers) {
            tap("Button_dialog_ok2");
            choose(1, 2);
            tap("choose1");
            tap("Button_dialog_cancel_R"); // thinks again
            // Going back keeps the two chosen items, so the row is confirmed again without new
            // taps on its arrows.
            tap("choose1");
            tap("Button_dialog_ok_L");
            EXPECT_EQ(searchItemVolume(4), yellow - 2);
            EXPECT_EQ(told("item_exchange_reply", "trade_status"), "confirm");
        } else {
            tap("Button_dialog_cancel");
            EXPECT_EQ(searchItemVolume(4), yellow);
            EXPECT_EQ(told("item_exchange_reply", "trade_status"), "fail");
        }
        EXPECT_EQ(bookedItem(4), searchItemVolume(4));
        tap("Button_dialog_ok");
        settle();
        EXPECT_EQ(result, true);
    }
}

} // namespace
