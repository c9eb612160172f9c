#pragma once

#include "records/list_records.h"
#include "social/item_choice.h"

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
class friendTradePopup : public itemChoicePopup, public LiveInstance<friendTradePopup>
{
public:
    friendTradePopup(const StFriendData& other, int mode, int offerItemId, int offerVolume,
                     const std::string& message, int tradeId);
    static engine::Ref<friendTradePopup> create(const auto&... arguments)
    {
        return engine::make<friendTradePopup>(arguments...);
    }
    static friendTradePopup* sharedInstance() { return liveInstance(); }

private:
    void rowChosen(int row) override;

    StFriendData m_friend;
    int m_step;
    bool m_event;
    int m_offerItemId, m_offerVolume; // of the offer that is answered
    std::string m_offerMessage;
    int m_tradeId;
};

// One step of a trade. pop_end tells whether anything has come of it: it was answered, read or refused.
class friendTrade : public gamePopup<bool>
{
public:
    friendTrade(const StFriendData& other, int mode, int itemId, int volume, const std::string& message,
                int tradeId, int otherItemId, int otherVolume);
    void setServerEnd(ServerEnd kind);

    void update(float seconds) override;

private:
    void setStep(int step);
    void showSlots();
    void showSlot(int slot, const TradeItem& item, int volume);
    void showComment();
    void button_ok(engine::Widget*);
    void button_ok2(engine::Widget*);
    void button_cancel(engine::Widget*);
    void button_comment(engine::Widget*);
    void button_close(engine::Widget*);
    void answer(const char* status, ReplyKind reply, int itemId = 0, int volume = 0);
    void countTrade();
    void bookResult();
    void gain(const TradeItem& item, int volume);
    void lose(const TradeItem& item, int volume);
    void close_scene() { finish(m_result); }

    StFriendData m_friend;
    int m_step;
    bool m_event; // event products, else fragments
    TradeItem m_item, m_otherItem;
    int m_volume, m_otherVolume, m_tradeId;
    std::string m_partnerMessage;
    std::string m_comment; // typed, for the partner
    bool m_result = false;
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

// The answer to an offer: a class of its own, for it stands above the offer and hears its own reply.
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
