/*
 * Turns friend replies into StFriendData rows for the friend, board and event windows and follows
 * up what is done about friendships. readFriend is the one row reader; a FriendRow kind tells it
 * which fields to read, and readStock adds what the player holds. Friend lists and searches reach
 * their windows as whole lists, followed by a signal. Replies to offers, answers and cancellations
 * signal a popup or window, while friendshipClosed keeps the visit bar in step.
 */
#include "net/connection.h"
#include "net/reply_handlers.h"
#include "social/reply_rows.h"

#include "records/event_records.h"
#include "records/limits.h"
#include "records/list_records.h"
#include "records/reply_kinds.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "social/board.h"
#include "social/event_window.h"
#include "social/friend_popups.h"
#include "social/friend_window.h"

#include <algorithm>
#include <array>

// Friends in the windows: lists, searches, requests.

namespace {
using Slots = std::array<int, 5>;

// What a player holds of the things that each slot stands for.
void fill(Slots& held, const Slots& ids, int id, int volume)
{
    // ids and held run in parallel: with ids {7, 9, 0, 0, 0}, id 9 and volume 4 set held[1] to 4.
    // An id without a slot is ignored. If an id comes twice, the later volume replaces the earlier
    // one and isn't added to it.
    const auto slot = std::ranges::find(ids, id);
    if (slot != ids.end()) {
        held[slot - ids.begin()] = volume;
    }
}

// The running event's products, in table order; 0 = no more.
Slots eventProducts()
{
    Slots ids{};
    std::size_t count = 0;
    for (const auto& product : mevent_production) {
        // The table keeps its ids as texts, hence stoiEX. There are five slots, so a sixth product
        // of the same event is left out.
        if (stoiEX(product->event_id) == mynetdata->event_id && count < ids.size()) {
            ids[count++] = stoiEX(product->event_production_id);
        }
    }
    return ids;
}

void readStock(StFriendData& other, const ReplyObject& row)
{
    // Set before the lists are read, so a friend who holds nothing still differs from a search
    // hit, for whom this method isn't run.
    other.items_known = true;
    readEach(row.objects("item"), "friend's items", [&](const ReplyObject& item) {
        fill(other.item_volume, kItemIdOfSlot, item.number("item_id"), item.number("volume"));
    });
    // Depends on the event now in mynetdata, so it is worked out per friend, once for all his
    // items.
    const Slots products = eventProducts();
    readEach(row.objects("event_item"), "friend's items", [&](const ReplyObject& item) {
        const int id = stoiEX(item.text("event_production_id"));
        // Free slots of products hold 0, so an id of 0 would match the first of them: with
        // products {31, 32, 0, 0, 0} its volume would land in slot 2.
        if (id != 0) {
            fill(other.event_production_volume, products, id, stoiEX(item.text("event_production_volume")));
        }
    });
}

std::vector<StFriendData> readFriends(const std::vector<ReplyObject>& rows, FriendRow kind)
{
    return readRows(rows, "players",
                    [kind](const ReplyObject& row, int place) { return readFriend(row, place, kind); });
}

// The lists are whole before a window sees any of them.
template <class Window> void showLists(Window* window, const ReplyObject& data, FriendRow kind, ServerEnd end)
{
    const std::vector<StFriendData> friends = readFriends(data.table("FriendList"), kind);
    const std::vector<StFriendData> requests = readFriends(data.table("RequestList"), FriendRow::Request);
    // Stands before the check of the window, so the count is kept even when that is closed. The
    // board's list doesn't touch it, though it reads the same table.
    if (kind == FriendRow::Friend) {
        ownTown().friend_count = static_cast<int>(friends.size());
        if (!gameScene::isVisiting()) { // else it is that of the town on show
            shown_town.friend_count = ownTown().friend_count;
        }
    }
    if (!window) {
        return;
    }
    window->setFriendLists(friends, requests);
    window->setServerEnd(end);
}

void showFound(const std::vector<ReplyObject>& rows)
{
    // An empty result is passed on as well, so the window also hears of a search that found
    // nobody.
    const std::vector<StFriendData> found = readFriends(rows, FriendRow::Found);
    if (gameFriend* window = gameFriend::sharedInstance()) {
        window->setSearchList(found);
        window->setServerEnd(SERVER_END_LIST);
    }
}
} // namespace

std::string pictureVersion(const ReplyObject& row, const char* name)
{
    return Replace(row.text(name), "###plus###", "+"); // a "+" doesn't survive the way here
}

StFriendData readFriend(const ReplyObject& row, int index, FriendRow kind)
{
    StFriendData other;
    other.list_index = index;
    other.disp_user_id = row.text("disp_user_id");
    other.nickname = row.text("nickname", kLongestName);
    other.city_lv = row.number("city_lv");
    other.login_at = row.text("login_at");
    other.profile_avatar_id = row.number("profile_avatar_id");
    other.profile_image = pictureVersion(row, "profile_image");
    other.friendship_point = row.number("friendship_point");
    other.gold_count = row.number("gold_count");
    other.silver_count = row.number("silver_count");
    other.bronze_count = row.number("bronze_count");
    other.event_bronze_count = row.number("event_bronze_count");
    other.event_silver_count = row.number("event_silver_count");
    other.event_gold_count = row.number("event_gold_count");
    other.raid_mission = row.number("raid_mission");
    other.profile_comment = row.text("profile_comment", kLongestProfile);
    other.profile_comment_long = row.text("profile_comment_long", kLongestProfile);
    other.profile_color = row.text("profile_color");
    other.friend_count = row.number("friend_count");
    other.population = row.number("population");
    other.friend_request_status = row.text("friend_request_status");
    other.award_rate = row.number("award_rate");
    // From here on the kinds part ways, and a field that isn't read keeps the default of
    // StFriendData. A found player stops before the stock; a request has friend_num_id in place of
    // the two order mission ids. A new FriendRow has to be checked against each of these branches.
    if (kind == FriendRow::Found) {
        return other;
    }
    if (kind == FriendRow::Request) {
        other.friend_num_id = row.number("friend_num_id");
    } else {
        other.order_mission_event_id = row.number("order_mission_event_id");
        other.order_mission_id = row.number("order_mission_id");
    }
    if (kind == FriendRow::Friend || kind == FriendRow::BoardFriend) {
        other.unlock_called = row.number("unlock_called");
    }
    if (kind == FriendRow::Friend) {
        other.clean_help_flg = row.number("clean_help_flg");
    }
    readStock(other, row);
    return other;
}

void friendListReply(MenuReply& reply)
{
    // A list that comes under a gift or withdrawal kind still belongs to the friend window. Kinds
    // not named here are dropped without a signal.
    switch (reply.reply_kind) {
    case REPLY_FRIEND_WINDOW:
    case REPLY_GIFT_POPUP:
    case REPLY_GIFT_RETURNED:
    case REPLY_GIFT_WITHDRAW:
    case REPLY_TRADE_WITHDRAW:
        showLists(gameFriend::sharedInstance(), reply.data(), FriendRow::Friend, SERVER_END_LIST);
        break;
    case REPLY_BOARD:
        showLists(gameBoard::sharedInstance(), reply.data(), FriendRow::BoardFriend, SERVER_END_RELOAD);
        break;
    default:
        break;
    }
}

void friendSearchIdReply(MenuReply& reply)
{
    // Differs from the other search just by the table's name; the rows and the way to the window
    // are the same.
    showFound(reply.data().objects("FriendData"));
}

void friendSearchReply(MenuReply& reply)
{
    showFound(reply.data().objects("SearchList"));
}

// The visit bar follows what the windows do about the town's mayor.
void friendshipClosed(MenuReply& reply)
{
    gameScene* town = gameScene::sharedGameScene();
    // Acts only during a visit and only if the reply is about the mayor of the town on show; for
    // any other player the bar stays as it is.
    if (town && town->isVisit() && reply.disp_user_id == shown_town.disp_user_id) {
        // An offer makes him asked, a reply makes him a friend, and any other api, such as a
        // cancellation, clears the status. showRelation comes after this, so that it can draw the
        // new one.
        mynetdata->visit_friend.friend_request_status = reply.api == "friend_offer"   ? kIsAsked
                                                        : reply.api == "friend_reply" ? kIsFriend
                                                                                      : "";
        town->showRelation();
    }
}

void friendDoneReply(MenuReply& reply)
{
    friendshipClosed(reply);
    tellWindow<friendDetailPopup>(SERVER_END_SENT);
}

void friendReplyReply(MenuReply& reply)
{
    // Another kind tells no window here, yet friendReplyClosed still runs, so the new friend
    // counts wherever the answer was given.
    if (reply.reply_kind == REPLY_FRIEND_DETAIL) {
        tellWindow<friendDetailPopup>(SERVER_END_SENT);
    } else if (reply.reply_kind == REPLY_FRIEND_WINDOW) {
        tellWindow<gameFriend>(SERVER_END_ANSWERED);
    }
    friendReplyClosed(reply);
}

void friendReplyClosed(MenuReply& reply)
{
    // The part of an answered request that needs no window, which is why it stands apart from
    // friendReplyReply.
    friendshipClosed(reply);
    friendMade();
}

void friendCancelReply(MenuReply& reply)
{
    // Puts the connection back to the friend window as source. The branches below read the reply's
    // own cancel_source, which says where this cancellation came from.
    reply.from->cancel_source = CANCEL_FRIEND_WINDOW;
    if (reply.cancel_source == CANCEL_FRIEND_WINDOW) {
        tellWindow<gameFriend>(SERVER_END_ANSWERED);
    } else if (reply.cancel_source == CANCEL_FRIEND_DETAIL) {
        tellWindow<friendDetailPopup>(SERVER_END_SENT);
    }
    friendshipClosed(reply);
}

void eventFriendListReply(MenuReply& reply)
{
    const std::vector<StFriendData> friends =
        readFriends(reply.data().table("FriendList"), FriendRow::EventFriend);
    if (gameEvent* window = gameEvent::sharedInstance()) {
        // The event's list brings no requests, so an empty list goes in their place. The town's
        // friend_count isn't set from it either.
        window->setFriendLists(friends, {});
        window->setServerEnd(SERVER_END_LIST);
    }
}
