/*
 * Works out what can still be done about a report, from its notice_code and the present state of
 * the friendship, trade or gift behind it. kindOf sorts the code into a kind, and deedOf uses that
 * kind to choose which part of the subject counts. Trades are looked up in a table of steps, gifts
 * are judged by their seal flag and code. Nothing is kept between calls, so the answer follows the
 * lists that the caller passes in.
 */
#include "social/report_deeds.h"

#include <algorithm>

namespace {

constexpr int kToPlayer = 0, kByPlayer = 1; // direction of a trade
constexpr int kFragments = 0;               // gift_type

struct Kind
{
    std::string_view code;
    ReportKind kind;
};
// trade_cancel and trade_fail count as gifts: giftOf then looks for their external_id among the
// received gifts, not among the trades. A code that isn't listed is Plain.
constexpr Kind kKinds[] = {
    {"friend", ReportKind::Friendship},   {"trade_offer", ReportKind::Trade},
    {"trade_request", ReportKind::Trade}, {"trade_confirm", ReportKind::Trade},
    {"trade_done", ReportKind::Trade},    {"trade_cancel", ReportKind::Gift},
    {"trade_fail", ReportKind::Gift},     {"gift_trade", ReportKind::Gift},
    {"gift", ReportKind::Gift},           {"gift_send", ReportKind::SentGift},
};

// Each report belongs to one step of a trade, on one side. Is the trade further on, another report tells it.
struct TradeStep
{
    std::string_view code;
    int direction;
    std::string_view status;
    Deed deed;
};
constexpr TradeStep kTradeSteps[] = {
    {"trade_request", kToPlayer, "offer", Deed::Answer},
    {"trade_offer", kByPlayer, "offer", Deed::Withdraw},
    {"trade_confirm", kByPlayer, "confirm", Deed::Approve},
    {"trade_done", kToPlayer, "done", Deed::Read},
    {"trade_done", kToPlayer, "cancel", Deed::Read},
    {"trade_done", kByPlayer, "fail", Deed::Read},
};

Deed deedOfTrade(std::string_view code, const StTradeData& trade)
{
    // All three must match. A trade_confirm whose trade has moved on to "done" finds no step and
    // gives None.
    const auto step = std::ranges::find_if(kTradeSteps, [&](const TradeStep& one) {
        return one.code == code && one.direction == trade.direction && one.status == trade.trade_status;
    });
    return step == std::end(kTradeSteps) ? Deed::None : step->deed;
}

Deed deedOfGift(std::string_view code, const StGiftData* gift)
{
    if (!gift) { // a refusal is worth telling also when the thing that came back has expired
        return code == "trade_fail" ? Deed::Read : Deed::None;
    }
    // The seal comes before the code: a sealed thing is there to be received, whichever report
    // brought it.
    if (gift->flg_unsealed == 0) {
        return Deed::Receive;
    }
    return code == "gift" && gift->gift_type == kFragments ? Deed::Read : Deed::None; // something in return?
}

} // namespace

ReportKind kindOf(const StNotificationData& report)
{
    const auto found = std::ranges::find(kKinds, report.notice_code, &Kind::code);
    return found == std::end(kKinds) ? ReportKind::Plain : found->kind;
}

Deed deedOf(const StNotificationData& report, const ReportSubject& subject)
{
    switch (kindOf(report)) {
    case ReportKind::Friendship:
        return subject.friendship == kIsAsking  ? Deed::Answer
               : subject.friendship == kIsAsked ? Deed::Withdraw
                                                : Deed::None;
    case ReportKind::Trade:
        return subject.trade ? deedOfTrade(report.notice_code, *subject.trade) : Deed::None;
    case ReportKind::Gift:
        return deedOfGift(report.notice_code, subject.gift);
    case ReportKind::SentGift:
        return subject.gift && subject.gift->flg_unsealed == 0 ? Deed::Withdraw : Deed::None;
    default:
        // None matches no look, so a friend_accept gets no row and dropSettledReports has it
        // deleted.
        return report.notice_code == "friend_accept" ? Deed::None : Deed::Read;
    }
}
