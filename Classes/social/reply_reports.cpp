/*
 * Turns replies about reports, gifts and trades into lists and signals for the friend window or
 * the event window. A list reply reads its rows first; then show picks the window by reply_kind,
 * and the window gets the list before setServerEnd says what has come. Replies to an action bring
 * no list: their kind decides which window or popup hears of the outcome through tellWindow.
 */
#include "net/connection.h"
#include "net/reply_handlers.h"
#include "social/reply_rows.h"

#include "engine/settings.h"
#include "records/limits.h"
#include "records/list_records.h"
#include "records/reply_kinds.h"
#include "records/text.h"
#include "social/event_window.h"
#include "social/friend_popups.h"
#include "social/friend_window.h"
#include "social/trades.h"

// Reports, gifts and trades, of the friend window and of the event window.

namespace {
StGiftData readGift(const ReplyObject& row, int index, bool received)
{
    StGiftData gift;
    gift.list_index = index;
    gift.gift_id = row.number("gift_id");
    gift.gift_type = row.number("gift_type");
    gift.gift_key = row.number("gift_key");
    gift.gift_volume = row.number("gift_volume");
    gift.gift_comment = row.text("gift_comment", kLongestMessage);
    // Only a received gift has its sender read; for a sent one the field is left empty.
    gift.from_disp_user_id = received ? row.text("from_disp_user_id") : "";
    gift.gift_retention = row.text("gift_retention");
    gift.flg_unsealed = row.number("flg_unsealed");
    gift.gift_date = row.text("gift_date");
    return gift;
}

std::vector<StGiftData> readGifts(const ReplyObject& lists, const char* name, bool received)
{
    return readRows(lists.objects(name), "gifts",
                    [received](const ReplyObject& row, int place) { return readGift(row, place, received); });
}

StTradeData readTrade(const ReplyObject& row, int index, int direction)
{
    StTradeData trade;
    trade.list_index = index;
    trade.direction = direction;
    trade.trade_id = row.number("trade_id");
    trade.trade_type = row.number("trade_type");
    trade.send_item_id = row.number("send_item_id");
    trade.send_volume = row.number("send_volume");
    trade.send_retention_at = row.text("send_retention_at");
    trade.send_message = row.text("send_message", kLongestMessage);
    trade.target_disp_user_id = row.text("target_disp_user_id");
    // Unlike the other ids of a trade, this one may come as a text, which number alone is not
    // relied on to read.
    trade.exchange_item_id = looseNumber(row, "exchange_item_id");
    trade.exchange_volume = row.number("exchange_volume");
    trade.exchange_retention_at = row.text("exchange_retention_at");
    trade.trade_status = row.text("trade_status");
    trade.exchange_message = row.text("exchange_message", kLongestMessage);
    return trade;
}

// Hands a list to the window that asked for it.
template <class Show> void show(const MenuReply& reply, Show&& show)
{
    // Any kind but REPLY_EVENT_WINDOW goes to the friend window. If the chosen window is closed,
    // the callback doesn't run and the list is dropped. Callers pass a generic lambda, since it is
    // compiled for both window classes.
    if (reply.reply_kind == REPLY_EVENT_WINDOW) {
        if (gameEvent* window = gameEvent::sharedInstance()) {
            show(*window);
        }
    } else if (gameFriend* window = gameFriend::sharedInstance()) {
        show(*window);
    }
}
} // namespace

int looseNumber(const ReplyObject& row, const char* name)
{
    const picojson::value& value = row.value(name);
    // A text such as "12" goes through stoiEX, a bare 12 through number. A value that is neither
    // is left to number too.
    return value.is<std::string>() ? stoiEX(value.get<std::string>()) : row.number(name);
}

void reportListReply(MenuReply& reply)
{
    const std::vector<StNotificationData> reports =
        readRows(reply.data().table("NotificationData"), "notifications", readNotification);
    // Counted even if no window is open. countFriendship compares with the id it stored, so the
    // report the poll has just counted doesn't count again here.
    for (const StNotificationData& report : reports) {
        countFriendship(report);
    }
    // A list for the event window leaves the stored id alone. Otherwise the last row gives it, as
    // in the poll.
    if (!reports.empty() && reply.reply_kind != REPLY_EVENT_WINDOW) {
        engine::settings().setInt("last_notification_id", reports.back().notification_id);
    }
    show(reply, [&](auto& window) {
        window.setNotificationList(reports);
        window.setServerEnd(SERVER_END_REPORTS);
    });
}

void giftListReply(MenuReply& reply)
{
    const ReplyObject lists = reply.data().object("GiftList");
    // Both lists are read before the window gets either, so it changes from the old pair to the
    // new one in a single step.
    const std::vector<StGiftData> received = readGifts(lists, "FromList", true);
    const std::vector<StGiftData> sent = readGifts(lists, "ToList", false);
    show(reply, [&](auto& window) {
        window.setGiftList(received);
        window.setGiftToList(sent);
        window.setServerEnd(SERVER_END_GIFTS);
    });
}

void tradeListReply(MenuReply& reply)
{
    const ReplyObject lists = reply.data().object("TradeList");
    std::vector<StTradeData> trades;
    int direction = 0;
    // Both lists end in one, with places running on: after three trades of "FromList", the first
    // of "ToList" gets list_index 3 and direction 1. This is why readEach is used with the size as
    // index; readRows would count anew for each list.
    for (const char* name : {"FromList", "ToList"}) {
        readEach(lists.objects(name), "trades", [&](const ReplyObject& row) {
            trades.push_back(readTrade(row, static_cast<int>(trades.size()), direction));
        });
        ++direction;
    }
    show(reply, [&](auto& window) {
        window.setTradeList(trades);
        window.setServerEnd(SERVER_END_TRADES);
    });
}

void giftUnsealReply(MenuReply& reply)
{
    // The default is the event window's plain gift. A further kind for the friend window therefore
    // needs its own case, or the event window would be told instead.
    switch (reply.reply_kind) {
    case REPLY_GIFT_POPUP:
        tellWindow<gameFriend>(SERVER_END_GIFT);
        break;
    case REPLY_GIFT_RETURNED:
        tellWindow<gameFriend>(SERVER_END_GIFT_RETURNED);
        break;
    case REPLY_GIFT_OPENED:
    case REPLY_EVENT_GIFT_RETURNED:
        tellWindow<gameEvent>(SERVER_END_GIFT_RETURNED);
        break;
    default:
        tellWindow<gameEvent>(SERVER_END_GIFT);
        break;
    }
}

void friendWindowAnswered(MenuReply&)
{
    tellWindow<gameFriend>(SERVER_END_ANSWERED);
}

void giftSentReply(MenuReply& reply)
{
    // Under any other kind the reply ends here without a signal, as no gift popup waits for it.
    if (reply.reply_kind == REPLY_GIFT_POPUP) {
        tellWindow<friendGiftPopup>(SERVER_END_SENT);
    }
}

void tradeOfferReply(MenuReply&)
{
    tellWindow<friendTrade2Popup>(SERVER_END_SENT);
}

// Only a report leads to the answer, and it has done its duty before the player reads what came of it.
void tradeAnswerReply(MenuReply& reply)
{
    // Relies on the order of the reply kinds: those below REPLY_EVENT_WINDOW belong to the friend
    // window, that one and those above to the event window. A new kind must be placed on the right
    // side. The cast gives both branches the common type socialWindow*.
    if (socialWindow* window = reply.reply_kind < REPLY_EVENT_WINDOW
                                   ? static_cast<socialWindow*>(gameFriend::sharedInstance())
                                   : gameEvent::sharedInstance()) {
        window->reportSettled();
    }
    // A confirmation is told to friendTrade3Popup, a withdrawal to the window whose list it was
    // made from, and other answers to friendTrade2Popup.
    switch (reply.reply_kind) {
    case REPLY_TRADE_CONFIRM:
    case REPLY_EVENT_TRADE_CONFIRM:
        tellWindow<friendTrade3Popup>(SERVER_END_ANSWERED);
        break;
    case REPLY_TRADE_WITHDRAW:
        tellWindow<gameFriend>(SERVER_END_ANSWERED);
        break;
    case REPLY_EVENT_TRADE_WITHDRAW:
        tellWindow<gameEvent>(SERVER_END_ANSWERED);
        break;
    default:
        tellWindow<friendTrade2Popup>(SERVER_END_ANSWERED);
        break;
    }
}

void reportsDeletedReply(MenuReply& reply)
{
    if (reply.reply_kind == REPLY_EVENT_REPORT_DELETE) {
        tellWindow<gameEvent>(SERVER_END_REPORT_DELETED);
        return;
    }
    if (reply.reply_kind == REPLY_REPORT_DELETE) {
        // Set back before the window is told, because friendListReply has no case for
        // REPLY_REPORT_DELETE: a friend list coming under that kind would never reach the window.
        reply.from->reply_kind = REPLY_FRIEND_WINDOW;
    }
    tellWindow<gameFriend>(SERVER_END_REPORT_DELETED);
}
