// Notifications, gifts and trades with friends.
#include "standin/server/api.h"
#include "standin/server/company.h"

#include <algorithm>

namespace standin {

namespace {

// Client-facing refusals: the first for a gift or trade that is missing or not in a state that
// allows the request, the second for a volume that the stock can't cover.
constexpr int kErrorOver = 1250, kErrorTooFew = 1251;
// 604800 seconds, added to the current time for the retention dates: what is sent on 1 March at
// 10:00 shows 8 March at 10:00.
constexpr int64_t kKept = 7 * 86400;

// Takes goods out of the player's stock, or sets the error and leaves the stock as it was. Callers
// go on only when it returns true, so no gift or trade is recorded without its goods being taken.
bool spend(Call& call, int type, int itemId, int volume)
{
    // A reference, so the subtraction below writes straight into the player's stock.
    int& count = held(call.player, type, itemId);
    // The lower bound matters as much as the upper: with 5 in stock, a volume of -3 would pass the
    // second test and raise the count to 8.
    if (volume < 1 || volume > count) {
        call.error = kErrorTooFew;
        return false;
    }
    count -= volume;
    return true;
}

// The pointer goes into player.gifts and holds only until that vector grows or shrinks; null when
// no gift has this id.
Gift* gift(Player& player, int id)
{
    auto it = std::find_if(player.gifts.begin(), player.gifts.end(),
                           [&](const Gift& gift) { return gift.gift_id == id; });
    return it == player.gifts.end() ? nullptr : &*it;
}

void giftList(Call& call)
{
    std::vector<Gift> from, to;
    // The player's list holds both directions in one vector; the sent flag alone decides which
    // half of the answer an entry joins.
    for (const Gift& gift : call.player.gifts) {
        (gift.sent ? to : from).push_back(gift);
    }
    call.data["GiftList"] = object({{"FromList", toJson(from)}, {"ToList", toJson(to)}});
}

void sendGift(Call& call)
{
    int type = call.number("gift_type"), item = call.number("item_id"), volume = call.number("item_volume");
    // The goods leave the stock here and live on in the gift record, from which stopGift can
    // return them.
    if (spend(call, type, item, volume)) {
        Gift gift;
        gift.gift_id = call.world.newId();
        gift.gift_type = type;
        gift.gift_key = item;
        gift.gift_volume = volume;
        gift.gift_comment = call.text("gift_comment");
        gift.gift_date = call.world.date(call.world.now());
        gift.gift_retention = call.world.date(call.world.now() + kKept);
        gift.sent = true;
        call.player.gifts.push_back(gift);
        // relation() adds an entry for an id it doesn't know yet, so the point has a place to go
        // even at first contact.
        ++call.world.relation(call.text("disp_user_id")).friendship_point;
        call.world.notify("gift_send", call.text("disp_user_id"), gift.gift_id, type);
    }
}

void unsealGift(Call& call)
{
    // The qualified name is needed: the local variable hides the function of the same name.
    Gift* gift = standin::gift(call.player, call.number("user_gift_num"));
    if (!gift || gift->sent) {
        // A sent gift is refused too, since its goods are meant for the other side; the sender
        // gets them back through stopGift.
        call.error = kErrorOver;
    } else if (gift->flg_unsealed == 0) {
        // The flag makes the request repeatable: a second call for the same gift finds 1, adds
        // nothing and reports no error.
        gift->flg_unsealed = 1;
        held(call.player, gift->gift_type, gift->gift_key) += gift->gift_volume;
    }
}

void stopGift(Call& call)
{
    Gift* gift = standin::gift(call.player, call.number("user_gift_num"));
    // Withdrawing works only for one's own gift that is still sealed; otherwise the goods could
    // exist on both sides.
    if (!gift || !gift->sent || gift->flg_unsealed != 0) {
        call.error = kErrorOver;
        return;
    }
    // The goods go back before the record is erased, because the pointer is of no use afterwards.
    held(call.player, gift->gift_type, gift->gift_key) += gift->gift_volume;
    // The id is captured by value: erase_if moves elements within the vector while the predicate
    // runs, so reading it through the pointer could give another gift's id.
    std::erase_if(call.player.gifts, [id = gift->gift_id](const Gift& gift) { return gift.gift_id == id; });
}

void tradeList(Call& call)
{
    std::vector<Trade> from, to;
    for (const Trade& trade : call.player.trades) {
        (trade.sent ? to : from).push_back(trade);
    }
    call.data["TradeList"] = object({{"FromList", toJson(from)}, {"ToList", toJson(to)}});
}

void offerTrade(Call& call)
{
    // The type is stored once for the whole trade, so the goods that answer an offer come from the
    // same type of stock; only item and volume can differ.
    int type = call.number("gift_type"), item = call.number("item_id"), volume = call.number("item_volume");
    if (spend(call, type, item, volume)) {
        Trade trade;
        trade.trade_id = call.world.newId();
        trade.trade_type = type;
        trade.send_item_id = item;
        trade.send_volume = volume;
        trade.send_message = call.text("message");
        // Both sides get the same deadline, written as date text.
        trade.send_retention_at = trade.exchange_retention_at = call.world.date(call.world.now() + kKept);
        trade.target_disp_user_id = call.text("disp_user_id");
        trade.sent = true;
        trade.answered_at = call.world.now();
        call.player.trades.push_back(trade);
        call.world.notify("trade_offer", trade.target_disp_user_id, trade.trade_id, type);
    }
}

// Whose turn it is: a friend's offer is answered, one's own is withdrawn, and then closed.
struct Turn
{
    // The status asked for, and the one the trade must have now for that step to be allowed.
    const char *status, *before;
    // Compared with Trade::sent: true for steps on a trade the player offered, false for steps on
    // one received.
    bool own;
};
constexpr Turn kTurns[] = {{"confirm", "offer", false},
                           {"fail", "offer", false},
                           {"stop", "offer", true},
                           {"done", "confirm", true},
                           {"cancel", "confirm", true}};

// Moves a trade one step along kTurns and books the goods that go with the step. An own trade in
// "confirm" accepts "done" or "cancel", for example, but not "stop", which needs "offer".
void answerTrade(Call& call)
{
    Player& player = call.player;
    int id = call.number("trade_id");
    auto it = std::find_if(player.trades.begin(), player.trades.end(),
                           [&](const Trade& trade) { return trade.trade_id == id; });
    std::string status = call.text("trade_status");
    // Checked before any goods move. As the status changes at the end, a repeated "done" no longer
    // finds "confirm" and can't credit the goods twice.
    if (it == player.trades.end() || std::ranges::none_of(kTurns, [&](const Turn& turn) {
            return turn.status == status && turn.before == it->trade_status && turn.own == it->sent;
        })) {
        call.error = kErrorOver;
        return;
    }
    Trade& trade = *it;
    if (status == "confirm") {
        // The status stays as it was when the stock is too small, so the player can answer again
        // with something else.
        if (!spend(call, trade.trade_type, call.number("item_id"), call.number("item_volume"))) {
            return;
        }
        trade.exchange_item_id = call.text("item_id");
        trade.exchange_volume = call.number("item_volume");
        trade.exchange_message = call.text("message");
    } else if (status == "done") {
        // The item id is kept as text in the trade, hence the conversion back to a number for the
        // stock.
        held(player, trade.trade_type, std::atoi(trade.exchange_item_id.c_str())) += trade.exchange_volume;
        // In this function friendship grows only when a trade is completed, not when it is
        // confirmed or withdrawn.
        ++call.world.relation(trade.target_disp_user_id).friendship_point;
    } else if (trade.sent) {
        // Reached by "stop" and "cancel", which return the goods that offerTrade took. "fail"
        // concerns a received trade, so it passes by and changes only the status and time.
        held(player, trade.trade_type, trade.send_item_id) += trade.send_volume;
    }
    trade.trade_status = status;
    trade.answered_at = call.world.now();
}

void notifications(Call& call)
{
    // A copy, so that filtering for the answer leaves the player's own list complete.
    std::vector<Notification> news = call.player.notifications;
    // The town asks for what is new since its last look; the windows want the whole list.
    if (call.in.count("latest_notification_id") != 0) {
        letPlayersAct(call.world);
        dealBoardsLater(call);
        // Copied again because the two calls above may have added entries since the first copy.
        news = call.player.notifications;
        // Ids come from one rising counter, so a comparison is enough: with a last id of 40,
        // entries up to 40 drop out and 41 stays.
        std::erase_if(news, [last = call.number("latest_notification_id")](const Notification& notice) {
            return notice.noification_id <= last;
        });
    }
    call.data["NotificationData"] = toTable(news);
}

void deleteNotifications(Call& call)
{
    // Ids that match no entry are simply without effect.
    auto ids = call.numbers("notification_ids");
    std::erase_if(call.player.notifications, [&](const Notification& notice) {
        return std::find(ids.begin(), ids.end(), notice.noification_id) != ids.end();
    });
}

// Request name, its parameters and its handler. The reply entry lists the item and message fields
// for every status, though answerTrade reads them only for "confirm".
constexpr Api kApis[] = {
    {"notification_get", "latest_notification_id?", notifications},
    {"notification_delete", "notification_ids[]", deleteNotifications},
    {"mng_notification", "disp_user_id notification_type external_id",
     [](Call& call) {
         call.world.notify(call.text("notification_type"), call.text("disp_user_id"),
                           call.number("external_id"));
     }},
    {"gift_list", "", giftList},
    {"item_gift", "disp_user_id gift_type gift_comment item_id item_volume", sendGift},
    {"gift_unseal", "user_gift_num", unsealGift},
    {"gift_stop", "user_gift_num", stopGift},
    {"trade_list", "", tradeList},
    {"item_exchange_offer", "disp_user_id gift_type message item_id item_volume", offerTrade},
    {"item_exchange_reply", "trade_id trade_status item_id item_volume message", answerTrade},
};

} // namespace

std::span<const Api> tradeApis()
{
    return kApis;
}

} // namespace standin
