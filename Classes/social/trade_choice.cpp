/*
 * Lets the player pick an item and a number from a list, either to offer to a friend or to give in
 * return for an offer. The chosen row opens a trade popup on top, and only when that one reports
 * success does this list close, with true as its own result.
 */
#include "social/trades.h"

namespace {

constexpr engine::Vec2 kListPlace{400, 263};
constexpr engine::Size kListSize{660, 240};
constexpr int kTradeZ = 2;
constexpr const char* kItemSprites[] = {"Sprite_12", "Sprite_12_1", "Sprite_12_2", "Sprite_12_3",
                                        "Sprite_12_4"};

} // namespace

friendTradePopup::friendTradePopup(const StFriendData& other, int mode, int offerItemId, int offerVolume,
                                   const std::string& message, int tradeId)
    : itemChoicePopup("friendTradeSelectPopup.csd", mode >= kEventTrade), m_friend(other),
      m_step(mode % kEventTrade), m_event(mode >= kEventTrade), m_offerItemId(offerItemId),
      m_offerVolume(offerVolume), m_offerMessage(message), m_tradeId(tradeId)
{
    if (m_step == TRADE_PROPOSE) {
        setText("Title_text", "ls00413", "交換申請する");
    } else {
        setText("Title_text", "ls00431", "交換アイテム選択");
    }
    setHeading("Text_8", "ls03006", "現在の所持数");
    setHeading("Text_8_Copy", "ls03089", "フレンドの所持数");
    showCounts("_Copy", m_event ? m_friend.event_production_volume : m_friend.item_volume);
    if (m_event) {
        showPictures(kItemSprites);
    }
    // Comes after showCounts(), which has filled the line from the friend's record even when his
    // stock is not known.
    if (!m_friend.items_known) {
        hideLine("_Copy");
    }
    addRows(kListPlace, kListSize, "res/friend/btn_exchange.png");
    fadeIn();
}

void friendTradePopup::rowChosen(int row)
{
    // The event flag was split off mode in the constructor and is added back here: mode 10 is step
    // 1 with event products, and its row opens TRADE_ANSWER + 9 = 11.
    const int event = m_event ? kEventTrade : 0, id = m_items[row].id, volume = m_chosen[row];
    const auto sent = [this](bool through) {
        if (through) {
            m_result = true;
            close_scene();
        }
    };
    if (m_step == TRADE_PROPOSE) {
        // A new offer has no trade id, partner message or return item yet, hence the empty and
        // zero arguments.
        auto popup =
            friendTrade2Popup::create(m_friend, TRADE_PROPOSE + event, id, volume, std::string(), 0, 0, 0);
        popup->pop_end = sent;
        add(popup, kTradeZ);
    } else {
        auto popup = friendTrade3Popup::create(m_friend, TRADE_ANSWER + event, m_offerItemId, m_offerVolume,
                                               m_offerMessage, m_tradeId, id, volume);
        popup->pop_end = sent;
        add(popup, kTradeZ);
    }
}
