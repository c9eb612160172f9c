#pragma once

#include "records/list_records.h"

#include <string_view>

// What can still be done about a report. What a row says and offers, whether it can be ticked and what a tap
// opens all follow from it.
enum class Deed {
    None,     // withdrawn, expired or settled: the report goes
    Read,     // it only tells something, and can be ticked away
    Answer,   // a friend's offer, or his wish to become one
    Approve,  // what he gives for the player's offer
    Withdraw, // what the player has offered, sent or asked, and nobody has answered yet
    Receive,  // a gift, or what a trade has brought or brought back
};

// What the lists say about the thing that a report is about; null = it isn't there any more.
struct ReportSubject
{
    const StTradeData* trade = nullptr;
    const StGiftData* gift = nullptr; // received or sent
    std::string_view friendship;      // friend_request_status of the other player
};

enum class ReportKind { Plain, Friendship, Trade, Gift, SentGift };
ReportKind kindOf(const StNotificationData& report);

Deed deedOf(const StNotificationData& report, const ReportSubject& subject);
