/*
 * Queues the requests for raids, missions, orders, awards and friends in the line of the game.
 * Except for awards, each method passes its arguments on under the names the api expects. Awards
 * go through master_award first: the row found there holds the value reached so far, and it
 * decides whether a request is needed and which value it carries. The row is changed in place, so
 * the next call builds on the result of the last.
 */
#include "net/connection.h"

#include "net/requests.h"
#include "records/award_records.h"
#include "records/kept_counts.h"
#include "records/master_data.h"
#include "records/town.h"

#include <algorithm>
#include <limits>

// Raids, missions, orders, awards, and friends from the town's own buttons.

void connection::raid_call()
{
    queueGameRequest("raid_call");
}

void connection::raid_help(const std::string& disp_user_id, const std::string& point,
                           const std::string& rarity)
{
    queueGameRequest("raid_help", {{"disp_user_id", disp_user_id}, {"point", point}, {"rarity", rarity}});
}

void connection::raid(const std::string& point, const std::string& rarity)
{
    queueGameRequest("raid", {{"point", point}, {"rarity", rarity}});
}

void connection::raid_start(int raid_id, int map_id)
{
    queueGameRequest("raid_start", {{"raid_id", raid_id}, {"map_id", map_id}});
}

void connection::raid_count(const std::string& disp_user_id)
{
    queueGameRequest("raid_count", {{"disp_user_id", disp_user_id}});
}

void connection::raid_end()
{
    queueGameRequest("raid_end");
}

void connection::raid_panel_open(const std::string& board_id, const std::string& panel_index,
                                 const std::string& user_raid_id)
{
    queueGameRequest("raid_panel_open",
                     {{"board_id", board_id}, {"panel_index", panel_index}, {"user_raid_id", user_raid_id}});
}

void connection::mission_progress(int mission_id, int progress_value, int clear)
{
    // progress_value travels as mission_value_progress and clear as flg_clear; neither is checked
    // against the mission here.
    queueGameRequest(
        "mission_progress",
        {{"mission_id", mission_id}, {"mission_value_progress", progress_value}, {"flg_clear", clear}});
}

void connection::order_mission_get()
{
    queueGameRequest("order/mission/get");
}

void connection::order_mission_clear(const std::string& order_mission_id)
{
    queueGameRequest("order/mission/clear", {{"order_mission_id", order_mission_id}});
}

void connection::order_mission_force_clear(const std::string& order_mission_id, const Price& price)
{
    // Unlike the ordinary clear, this one has a price, which waits beside the request.
    queueGameRequest("order/mission/force/clear", {{"order_mission_id", order_mission_id}}, price);
}

void connection::order_mission_call(const std::string& order_mission_id)
{
    queueGameRequest("order/mission/call", {{"order_mission_id", order_mission_id}});
}

void connection::friend_order_mission_coop(const std::string& disp_user_id,
                                           const std::string& order_mission_id,
                                           const std::string& production_id)
{
    queueGameRequest("friend/order/mission/coop", {{"disp_user_id", disp_user_id},
                                                   {"order_mission_id", order_mission_id},
                                                   {"production_id", production_id}});
}

namespace {

// The first row of the award that stands below the value.
StMasterAward* awardBelow(int value, int award_id)
{
    // The comparison is strict, so a row that stands exactly at the value isn't found. The pointer
    // belongs to master_award and is null if no row fits.
    const auto found = std::ranges::find_if(master_award.awards, [&](const auto& row) {
        return row->award_id == award_id && row->award_step < value;
    });
    return found == master_award.awards.end() ? nullptr : found->get();
}

} // namespace

void connection::award_add(int award_id, int times)
{
    // With the largest int as the bound, practically the award id alone decides.
    if (StMasterAward* award = awardBelow(std::numeric_limits<int>::max(), award_id)) {
        // times turns from an increase into the new total: a step of 7 and 3 more times make 10 in
        // both the row and the request. The sum is made in double, so it can't overflow an int
        // before toInt takes it.
        times = award->award_step = toInt(double(award->award_step) + times);
        keepCount(Counter::Award, award_id, times);
        // For an unread row the new total is kept, but no request is queued.
        if (award->unread) {
            return;
        }
    }
    // Without a row for the award, times goes out just as it was passed in.
    queueGameRequest("award_clear", {{"award_id", award_id}, {"achievement_value", times}});
}

void connection::award_best(int award_id, int value)
{
    // Only a better value counts: with a step of 5, a value of 8 is stored and sent, while another
    // 5 or a 4 changes nothing. An unread row is left as it is too.
    if (StMasterAward* award = awardBelow(value, award_id); award && !award->unread) {
        award->award_step = value;
        queueGameRequest("award_clear", {{"award_id", award_id}, {"achievement_value", value}});
    }
}

// --- friends ---

void connection::friend_good(int log_id, const std::string& disp_user_id)
{
    queueGameRequest("friend_good", {{"log_id", log_id}, {"disp_user_id", disp_user_id}});
}

void connection::friend_get(const std::string& disp_user_id)
{
    // The map asked for is that of the town on the screen. The friend_visit of the windows sends
    // the same api without a map.
    queueGameRequest("friend_get", {{"disp_user_id", disp_user_id}, {"map_id", shown_town.map_id}});
}

void connection::game_friend_offer(const std::string& disp_user_id)
{
    // This and the other game_ methods use the same api names as the window methods friend_offer,
    // friend_cancel and so on, but wait in the line of the game and don't call menu_update.
    queueGameRequest("friend_offer", {{"disp_user_id", disp_user_id}});
}

void connection::game_friend_cancel(const std::string& disp_user_id)
{
    queueGameRequest("friend_cancel", {{"disp_user_id", disp_user_id}});
}

void connection::game_friend_refuse(const std::string& disp_user_id)
{
    queueGameRequest("friend_refuse", {{"disp_user_id", disp_user_id}});
}

void connection::game_friend_del(const std::string& disp_user_id)
{
    queueGameRequest("friend_del", {{"disp_user_id", disp_user_id}});
}

void connection::game_friend_reply(const std::string& disp_user_id)
{
    queueGameRequest("friend_reply", {{"disp_user_id", disp_user_id}});
}
