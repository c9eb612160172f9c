/*
 * Checks which action a report offers, as decided by deedOf() from the report's code and the state
 * of the trade, gift or friendship it is about. Both tests are tables: each row sets up a subject,
 * and the resulting Deed is turned into a word for comparison. No game or server is started.
 */
#include "social/report_deeds.h"

#include <gtest/gtest.h>

#include <string>

namespace {

constexpr int kToPlayer = 0, kByPlayer = 1;

std::string name(Deed deed)
{
    // Indexed by the numeric value of Deed, so the words must stay in the order of its
    // enumerators.
    constexpr const char* kNames[] = {"none", "read", "answer", "approve", "withdraw", "receive"};
    return kNames[int(deed)];
}

StNotificationData report(const char* code)
{
    StNotificationData report;
    report.notice_code = code;
    return report;
}

// A report that has stayed longer than its step of the trade offers nothing, least of all the other's part.
TEST(ReportDeeds, FollowATradeOnEitherSide)
{
    // The columns after the direction are the trade's status at the time of reading. A
    // "trade_confirm" report offers "approve" only to the side that made the offer, and only while
    // the trade stands at "confirm".
    const struct
    {
        const char* code;
        int direction;
        std::string offer, confirm, done, cancel, fail, stop;
    } cases[] = {
        {"trade_request", kToPlayer, "answer", "none", "none", "none", "none", "none"},
        {"trade_offer", kByPlayer, "withdraw", "none", "none", "none", "none", "none"},
        {"trade_confirm", kByPlayer, "none", "approve", "none", "none", "none", "none"},
        {"trade_confirm", kToPlayer, "none", "none", "none", "none", "none", "none"},
        {"trade_done", kToPlayer, "none", "none", "read", "read", "none", "none"},
    };
    for (const auto& one : cases) {
        StTradeData trade;
        trade.direction = one.direction;
        // The same trade is moved from status to status, and deedOf() sees it through a pointer.
        const auto deed = [&](const char* status) {
            trade.trade_status = status;
            return name(deedOf(report(one.code), {.trade = &trade}));
        };
        // Names the failing row by code and direction, such as "trade_confirm1" for the player's
        // own offer.
        SCOPED_TRACE(one.code + std::to_string(one.direction));
        EXPECT_EQ(deed("offer"), one.offer);
        EXPECT_EQ(deed("confirm"), one.confirm);
        EXPECT_EQ(deed("done"), one.done);
        EXPECT_EQ(deed("cancel"), one.cancel);
        EXPECT_EQ(deed("fail"), one.fail);
        EXPECT_EQ(deed("stop"), one.stop);
        EXPECT_EQ(name(deedOf(report(one.code), {})), "none") << "expired";
    }
}

TEST(ReportDeeds, FollowAGiftOrAFriendship)
{
    // The closed gift relies on the default of flg_unsealed; the two others differ only in
    // gift_type.
    StGiftData closed, opened, openedOfEvent;
    opened.flg_unsealed = openedOfEvent.flg_unsealed = 1;
    openedOfEvent.gift_type = 1;
    // The same gift means different things under different codes: opened, it gives "read" for
    // "gift" but "none" for "gift_trade". A missing gift also depends on the code, with "none" for
    // "gift" and "read" for "trade_fail".
    const struct
    {
        const char* code;
        ReportSubject subject;
        std::string deed;
    } cases[] = {
        {"gift", {.gift = &closed}, "receive"},
        {"gift", {.gift = &opened}, "read"}, // and something given in return
        {"gift", {.gift = &openedOfEvent}, "none"},
        {"gift", {}, "none"},
        {"gift_trade", {.gift = &closed}, "receive"},
        {"gift_trade", {.gift = &opened}, "none"},
        {"trade_cancel", {.gift = &opened}, "none"},
        {"trade_fail", {.gift = &closed}, "receive"},
        {"trade_fail", {}, "read"},
        {"gift_send", {.gift = &closed}, "withdraw"},
        {"gift_send", {.gift = &opened}, "none"},
        {"friend", {.friendship = "Receive"}, "answer"},
        {"friend", {.friendship = "Request"}, "withdraw"},
        {"friend", {.friendship = "Agree"}, "none"},
        {"friend_accept", {.friendship = "Agree"}, "none"},
        {"clean_help", {}, "read"},
    };
    for (const auto& [code, subject, deed] : cases) {
        EXPECT_EQ(name(deedOf(report(code), subject)), deed) << code;
    }
}

} // namespace
