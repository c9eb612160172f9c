#pragma once

#include "records/list_records.h"
#include "widgets/window.h"

#include <string>

// The steps of a trade, as a trade popup shows them. With kEventTrade added: of event products.
enum TradeStep : int {
    TRADE_PROPOSE = 0,   // before an offer is sent
    TRADE_OFFERED = 1,   // a friend offers something ("offer")
    TRADE_ANSWER = 2,    // before the answer to it is sent
    TRADE_CONFIRMED = 3, // the friend has answered ("confirm")
    TRADE_CANCEL = 4,    // refuse his answer?
    TRADE_APPROVE = 5,   // approve it?
    TRADE_DONE = 6,      // the friend has approved ("done")
    TRADE_CANCELLED = 7, // he has refused ("cancel")
    TRADE_FAILED = 8,    // he wanted no trade ("fail")
};
inline constexpr int kEventTrade = 9;

// The choice of what to offer (TRADE_PROPOSE), or of what to give for an offer (TRADE_OFFERED).
// pop_end tells whether it was sent.
class friendTradePopup : public gamePopup<bool>, public LiveInstance<friendTradePopup>
{
public:
    friendTradePopup(const StFriendData& other, int mode, int offerItemId, int offerVolume,
                     const std::string& message, int tradeId);
    static engine::Ref<friendTradePopup> create(const auto&... arguments)
    {
        return engine::make<friendTradePopup>(arguments...);
    }
    static friendTradePopup* sharedInstance() { return liveInstance(); }
};

// One step of a trade. pop_end tells whether it is through: sent and answered, or read.
class friendTrade : public gamePopup<bool>
{
public:
    friendTrade(const StFriendData& other, int mode, int itemId, int volume, const std::string& message,
                int tradeId, int otherItemId, int otherVolume);
    void setServerEnd(int kind); // ServerEnd
};

class friendTrade2Popup : public friendTrade, public LiveInstance<friendTrade2Popup>
{
public:
    using friendTrade::friendTrade;
    static engine::Ref<friendTrade2Popup> create(const auto&... arguments)
    {
        return engine::make<friendTrade2Popup>(arguments...);
    }
    static friendTrade2Popup* sharedInstance() { return liveInstance(); }
};

// The answer to an offer; a popup of its own, since it stands above the offer.
class friendTrade3Popup : public friendTrade, public LiveInstance<friendTrade3Popup>
{
public:
    using friendTrade::friendTrade;
    static engine::Ref<friendTrade3Popup> create(const auto&... arguments)
    {
        return engine::make<friendTrade3Popup>(arguments...);
    }
    static friendTrade3Popup* sharedInstance() { return liveInstance(); }
};
