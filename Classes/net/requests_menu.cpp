/*
 * Queues the requests of windows and popups in menu_picoobj, apart from those of the game. Each
 * method lists its members and hands them to send, which adds the session keys by way of
 * queueMenuRequest and then calls menu_update. No price is kept for these requests, so nothing
 * taken for them waits beside them. Several api names also occur in the line of the game, and what
 * differs is the line and at times the members.
 */
#include "net/connection.h"

#include "net/game.h"
#include "net/requests.h"
#include "records/session.h"
#include "records/town.h"

// Requests of windows and popups. Each one sets off at once, or as soon as the line is free.

namespace {
// A text, because numbers would be turned into text by Member anyway.
constexpr const char* kRankingRows = "100";

void send(connection& window, const char* api, Members members = {})
{
    // Queued before menu_update is called, so that the update already finds the request in the
    // line.
    queueMenuRequest(api, members);
    window.menu_update();
}
} // namespace

// --- friends ---

void connection::friend_offer(const std::string& id)
{
    send(*this, "friend_offer", {{"disp_user_id", id}});
}

void connection::friend_reply(const std::string& id)
{
    send(*this, "friend_reply", {{"disp_user_id", id}});
}

void connection::friend_list()
{
    send(*this, "friend_list");
}

void connection::friend_visit(const std::string& id)
{
    send(*this, "friend_get", {{"disp_user_id", id}});
    // Called once the request is in the line and menu_update has run; the answer isn't waited for.
    visitBegins();
}

void connection::friend_del(const std::string& id)
{
    send(*this, "friend_del", {{"disp_user_id", id}});
}

void connection::friend_refuse(const std::string& id)
{
    send(*this, "friend_refuse", {{"disp_user_id", id}});
}

void connection::friend_cancel(const std::string& id)
{
    send(*this, "friend_cancel", {{"disp_user_id", id}});
}

void connection::friend_detail(const std::string& id)
{
    send(*this, "friend_detail", {{"disp_user_id", id}});
}

void connection::friend_search_id(const std::string& id)
{
    send(*this, "friend_search_id", {{"disp_user_id", id}});
}

void connection::friend_search_condition(int level, const std::string& lang, const std::string& level_text)
{
    constexpr int kLevelAsText = -1;
    // A level of -1 means that level_text is to be sent instead. It goes out unencoded through
    // picojson::value, whereas a level of 12 becomes the text 12. Both use the name level_type, so
    // the request has one member either way.
    const Member level_type = level == kLevelAsText ? Member("level_type", picojson::value(level_text))
                                                    : Member("level_type", level);
    // lang is left unencoded here too, unlike in user_option, where it passes through percentEnc.
    send(*this, "friend_search_condition", {level_type, {"lang", picojson::value(lang)}});
}

void connection::friend_search_name(const std::string& name)
{
    // The typed name is percent-encoded by Member, so callers must pass it as it is; encoding it
    // beforehand would encode it twice.
    send(*this, "friend_search_name", {{"user_name", name}});
}

void connection::get_nglist()
{
    send(*this, "nglist");
}

void connection::nglist_set(const std::string& id)
{
    send(*this, "nglist_set", {{"disp_user_id", id}});
}

void connection::nglist_del(const std::string& id)
{
    send(*this, "nglist_del", {{"disp_user_id", id}});
}

// --- message board ---

void connection::bbs_getlist()
{
    send(*this, "bbs_getlist");
}

void connection::bbs_getlistother(const std::string& id)
{
    send(*this, "bbs_getlistother", {{"target_disp_user_id", id}});
}

void connection::bbs_get(long bbs_id)
{
    // Turned into text first, since the number constructor of Member takes an int: where long is
    // wider, a long inside the braces would be a narrowing conversion and wouldn't compile.
    send(*this, "bbs_get", {{"bbs_id", std::to_string(bbs_id)}});
}

void connection::bbs_write(const std::string& message)
{
    send(*this, "bbs_write", {{"message", message}});
}

void connection::bbs_del(long bbs_id)
{
    send(*this, "bbs_del", {{"bbs_id", std::to_string(bbs_id)}});
}

void connection::bbs_rply(const std::string& id, const std::string& message)
{
    // The person written to is target_disp_user_id on the board, as in bbs_getlistother, not
    // disp_user_id as among friends.
    send(*this, "bbs_rply", {{"target_disp_user_id", id}, {"message", message}});
}

// --- reports, gifts, trades ---

void connection::notification_get()
{
    // Sends no latest_notification_id, which sets it apart from notification_get_check.
    send(*this, "notification_get");
}

void connection::notification_delete(const std::vector<long>& notification_ids)
{
    // The ids stay numbers in a JSON array; an empty list is sent as an empty array.
    send(*this, "notification_delete", {{"notification_ids", numbers(notification_ids)}});
}

void connection::mng_notification(const std::string& id, const std::string& type, int external_id)
{
    send(*this, "mng_notification",
         {{"disp_user_id", id}, {"notification_type", type}, {"external_id", external_id}});
}

void connection::gift_unseal(int user_gift_num)
{
    send(*this, "gift_unseal", {{"user_gift_num", user_gift_num}});
}

void connection::gift_stop(int user_gift_num)
{
    send(*this, "gift_stop", {{"user_gift_num", user_gift_num}});
}

void connection::gift_list()
{
    send(*this, "gift_list");
}

void connection::trade_list()
{
    send(*this, "trade_list");
}

void connection::item_gift(const std::string& id, int gift_type, const std::string& comment, int item_id,
                           int volume)
{
    // A gift calls its text gift_comment, while the trade offer below calls it message, though
    // both are built alike.
    send(*this, "item_gift",
         {{"disp_user_id", id},
          {"gift_type", gift_type},
          {"gift_comment", comment},
          {"item_id", item_id},
          {"item_volume", volume}});
}

void connection::item_exchange(const std::string& id, int gift_type, const std::string& message, int item_id,
                               int volume)
{
    // The api is item_exchange_offer; the answer to an offer goes through item_exchange_reply and
    // names the trade by trade_id instead of the person.
    send(*this, "item_exchange_offer",
         {{"disp_user_id", id},
          {"gift_type", gift_type},
          {"message", message},
          {"item_id", item_id},
          {"item_volume", volume}});
}

void connection::item_exchange_reply(int trade_id, const std::string& status, int item_id, int volume,
                                     const std::string& message)
{
    send(*this, "item_exchange_reply",
         {{"trade_id", trade_id},
          {"trade_status", status},
          {"item_id", item_id},
          {"item_volume", volume},
          {"message", message}});
}

// --- rankings, events, awards, gacha ---

void connection::ranking_list(int page)
{
    // page is passed on unchanged, so the caller has to count pages the way the server does. The
    // same holds for the other rankings.
    send(*this, "ranking_list", {{"page", page}, {"count", kRankingRows}});
}

void connection::good_ranking(int page)
{
    send(*this, "good_ranking", {{"page", page}, {"count", kRankingRows}});
}

void connection::friend_ranking(int page)
{
    send(*this, "friendship_ranking", {{"page", page}, {"count", kRankingRows}});
}

void connection::event_ranking(int event_id, int page)
{
    send(*this, "event_ranking", {{"event_id", event_id}, {"page", page}, {"count", kRankingRows}});
}

void connection::event_friend_list(int event_id)
{
    send(*this, "event_friend_list", {{"event_id", event_id}});
}

void connection::event_get_ranking_reward(int event_id)
{
    send(*this, "event_get_ranking_reward", {{"event_id", event_id}});
}

void connection::award_get()
{
    // Asks for the whole user with user_get, as the game does, but from the line of the windows.
    // The map is that of the player's own town, even while another town is shown.
    send(*this, "user_get", {{"map_id", ownTown().map_id}});
}

void connection::exec_gasha(int gasha_id, int count, int use_type)
{
    // use_type and the count go out as given; nothing is deducted or noted here.
    send(*this, "exec_gasha", {{"gasha_id", gasha_id}, {"gasha_count", count}, {"use_type", use_type}});
}
