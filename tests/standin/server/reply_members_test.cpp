/*
 * Sends one example request per row of a table to a running server and checks that the reply
 * succeeds and holds, with the right types, the members its readers use. The test walks the rows
 * with a single logged-in client: members() turns the request text into JSON, and expectMember()
 * follows each dotted path into "data" and asks hasType() about what it finds there. The rows
 * share one server and one player, so a row meets whatever the rows above it changed. At the end
 * the server must have noted no violation.
 */
#include "client.h"
#include "folders.h"
#include "standin/server/server.h"

#include <gtest/gtest.h>
#include <sstream>

using namespace standin;

namespace {

// What the readers of the replies rely on. `sends` is "member=value …" (a value in brackets is a list);
// `reads` names members of "data" with their type: n number, s text, a list, o object, and t(columns) a
// table.
struct Exchange
{
    // White space alone divides the words of `sends` and `reads`, so a value, a path or a column
    // list must not contain a blank. A dot in `reads` goes one object deeper: "UserRank.rank:n"
    // wants a number "rank" inside the object "UserRank".
    const char *api, *sends, *reads;
};

// Keep the order when adding rows: raid_start, for one, stands above raid and raid_count. A text
// split over several literals needs a blank at the end of each but the last, unless the break is
// inside a column list, or two words would run together.
const Exchange kExchanges[] = {
    {"user_get", "map_id=0",
     "UserStatusData.city_all:a UserStatusData.cityhall:a UserStatusData.storage:a UserStatusData.money:n "
     "UserStatusData.central_object_storage:a UserStatusData.display_list:a UserStatusData.city_site:a "
     "UserStatusData.mission:a UserStatusData.item:a UserStatusData.award:a UserStatusData.build_history:a "
     "UserStatusData.event_factory.EventFactoryData:a UserStatusData.option.flg_push:s "
     "UserStatusData.profile_color:s UserStatusData.raid_end:s UserStatusData.next_raid_step_at:s "
     "UserStatusData.last_levelup_at:s UserStatusData.poke_count:n UserStatusData.user_raid_id:n "
     "UserPanelData:a"},
    {"user_resume", "", "UserResumeData.ResumeStamina.consume_stamina_at:s"},
    {"notification_get", "latest_notification_id=0",
     "NotificationData:t(noification_id,notice_code,notice_place,disp_user_id,user_name,external_id,"
     "notification_date,notification_at)"},
    {"satisfaction_update", "satisfaction=10 main= sub= satisfaction_overflow=0",
     "city_lv:n population:n last_levelup_at:s display_list:a"},
    {"user_build_object2",
     "map_id=0 object_shop_display_id=1 object_design_id=1 object_direction=0 "
     "locations=[{\"x\":\"30\",\"y\":\"20\",\"object_direction\":\"0\"}] flg_energy=1 shop_type=1",
     "user_object_id:a"},
    {"exchange_object", "object_shop_display_id=64 object_volume=1", "user_object_id:a"},
    {"exchange_cristal", "exchange_num=1", "add_count:n"},
    {"cityhall_upgrade", "user_cityhall_id=1 cityhall_lv=3", "max_storage:n"},
    {"cristal_prebuy", "cristal_id=10", "charge_log_id:n"},
    {"exec_gasha", "gasha_id=1 gasha_count=11 use_type=1", "use_type:s gasha_result:a"},
    {"present_list", "", "PresentList:a"},
    {"admin_present_list", "", "AdminPresentList:a"},
    {"friend_get", "disp_user_id=20000002",
     "FriendStatusData.city_all:a FriendStatusData.CleanHelpData:a FriendStatusData.cityhall:a "
     "FriendStatusData.profile_comment:s FriendStatusData.friend_request_status:s "
     "FriendStatusData.raid_mission:n "
     "FriendStatusData.raid_help_count:n FriendStatusData.event_factory.EventFactoryData:a "
     "FriendOrderMissionData.friend_order_mission_production_data:a"},
    {"friend_good", "log_id=0 disp_user_id=20000002", "good_quantity:n"},
    {"friend_list", "",
     "FriendList:t(disp_user_id,nickname,friend_request_status,unlock_called,clean_help_flg,item,event_item,"
     "order_mission_event_id,order_mission_id) RequestList:t(disp_user_id,friend_num_id,item,event_item)"},
    {"friend_search_id", "disp_user_id=20000007", "FriendData:a"},
    {"friend_search_name", "user_name=Maple", "SearchList:a"},
    {"friend_search_condition", "level_type=near lang=*", "SearchList:a"},
    {"nglist", "", "NgList.ToList:a NgList.FromList:a"},
    {"bbs_getlist", "",
     "BbsData:t(bbs_id,disp_user_id,user_name,message,write_datetime,friend_status,friend_only)"},
    {"bbs_getlistother", "target_disp_user_id=20000001", "BbsData:t(bbs_id,message)"},
    {"gift_list", "", "GiftList.FromList:a GiftList.ToList:a"},
    {"trade_list", "", "TradeList.FromList:a TradeList.ToList:a"},
    {"ranking_list", "page=0 count=100",
     "RankingList:t(rank,ranking_point) FriendRankingList:t(rank) UserRank.rank:n "
     "RankingStatus.ranking_at:s"},
    {"good_ranking", "page=0 count=100", "RankingSetting.ranking_term_at:s"},
    {"friendship_ranking", "page=0 count=100", "RankingSetting.ranking_term_at:s"},
    {"event_ranking", "event_id=1 page=0 count=100", "RankingList:t(rank) UserRank.ranking_point:n"},
    {"event_get_ranking_reward", "event_id=1", "message:s"},
    {"event_init", "", "EventInit.ActiveEventId:n"},
    {"event_factory_info", "event_id=1", "0.product_at:s 1.factory_id:n 2.product1_id:n 3.product2_time:n"},
    {"event_count", "disp_user_id=", "current_level:n factory_level:n event_products:a"},
    {"event_character", "event_id=1 disp_user_id=",
     "user_id:n target_id:n overflow_point_self:n stepup:n stepup_rewards:a scout_count:n upgrade:n "
     "new_lv:n"},
    {"event_collect", "event_id=1 factory_id=1 event_point=100 product_volume=2 item_id=0 item_volume=0",
     "factory_id:n event_point_add:n org_lv:n new_lv:n stepup:n crnt_production:o wrk_production:o "
     "event_point_new:n next_product1_id:n next_product2_id:n production_id_list:a stepup_rewards:a"},
    {"event_factory_upgrade", "event_id=1", "new_lv:n"},
    {"event_result", "disp_user_id=", "EVENT_RESULT:a"},
    {"event_friend_list", "event_id=1", "FriendList:t(disp_user_id,order_mission_id,event_item)"},
    {"raid_start", "raid_id=1 map_id=0",
     "RaidData.raid_id:n RaidData.raid_end_time:s RaidData.next_raid_step_at:s"},
    {"raid", "point=0 rarity=0", "raid_failed:n next_raid_step_at:s RaidComplete:n"},
    {"raid_count", "disp_user_id=",
     "RaidCountData.user_raid_id:n RaidCountData.current_point:n RaidCountData.raid_step:n "
     "RaidCountData.friend_count:n RaidCountData.next_raid_step_at:s"},
    {"unlock_site_step", "site_unlock_id=1", "step_count:n next_step_at:s"},
    {"unlock_site_step_friend", "site_unlock_id=1 disp_user_id=20000002", "step_count:n next_step_at:s"},
    {"unlock_site_step_count", "site_unlock_id=1 disp_user_id=", "CitySiteUnlockStepData:a"},
    {"unlock_site_step_crystal", "site_unlock_id=1", "consume_cristal:n"},
    {"order/mission/get", "",
     "UserOrderMissionData.order_mission_data:a UserOrderMissionData.friend_coop_data:a"},
    {"order/mission/call", "order_mission_id=1", "UserOrderMissionData.active_order_mission_id:n"},
    {"order/mission/force/clear", "order_mission_id=1", "UserOrderMissionData.active_order_mission_id:n"},
};

// Builds the request from "name=value" words. "map_id=0" becomes the member "map_id" with the text
// "0", and "main=" one with an empty text; each word needs its '='.
Object members(const std::string& sends)
{
    Object members;
    std::istringstream words(sends);
    for (std::string word; words >> word;) {
        auto split = word.find('=');
        std::string value = word.substr(split + 1);
        Json json(value);
        // Numbers stay text, and only a value in brackets is parsed, so `locations` goes out as a
        // real list of objects and not as a string.
        if (value.starts_with('[')) {
            picojson::parse(json, value);
        }
        members[word.substr(0, split)] = json;
    }
    return members;
}

bool hasType(const Json& value, char type)
{
    switch (type) {
    case 'n':
        return value.is<double>();
    case 's':
        return value.is<std::string>();
    case 'o':
        return value.is<Object>();
    // Both 'a' and 't' end here, since a table is a list whose first row names the columns. A
    // mistyped letter would end here too and be checked as a list.
    default:
        return value.is<Array>();
    }
}

// The ASSERT macros leave only this function, so after a missing member the caller still checks
// the remaining ones of the same reply.
void expectMember(const Json& data, const std::string& path, const std::string& type)
{
    Json value = data;
    std::istringstream steps(path);
    for (std::string step; std::getline(steps, step, '.');) {
        // contains() works on objects only, hence the type test before it. A step such as "0" in
        // "0.product_at" is a key too, not an index into a list.
        ASSERT_TRUE(value.is<Object>() && value.contains(step)) << path;
        // get() returns a reference into `value`, so the child is copied out before `value` is
        // replaced.
        value = Json(value.get(step));
    }
    ASSERT_TRUE(hasType(value, type[0])) << path;
    if (type[0] == 't') {
        // An empty table has no first row; get(0) then yields null, and each expected column is
        // reported as lacking.
        std::string header = value.get(0).serialize();
        // Cuts off "t(" and ")": for "t(rank)", 7 characters long, it takes 4 from position 2,
        // which leaves "rank".
        std::istringstream columns(type.substr(2, type.size() - 3));
        for (std::string column; std::getline(columns, column, ',');) {
            // With the quotes in the search, "item" is not taken as found inside "event_item".
            EXPECT_NE(header.find('"' + column + '"'), std::string::npos) << path << " lacks " << column;
        }
    }
}

TEST(Replies, CarryWhatTheGameReads)
{
    ServerOptions options;
    options.masterDir = BRICKHAVEN_MASTER;
    options.now = [] { return int64_t{1'481'000'000}; }; // event, raids and orders are under way
    GameServer server(options);
    ASSERT_TRUE(server.start());
    TestClient client(server.baseUrl());
    client.registerAndLogin();
    for (const Exchange& exchange : kExchanges) {
        // Puts the name of the request into the failure messages of this round, also those from
        // expectMember().
        SCOPED_TRACE(exchange.api);
        Json reply = client.send(exchange.api, members(exchange.sends));
        ASSERT_TRUE(reply.is<Object>());
        EXPECT_EQ(reply.get("result").to_str(), "true") << reply.get("error").to_str();
        std::istringstream reads(exchange.reads);
        for (std::string read; reads >> read;) {
            auto split = read.find(':');
            // A reply without "data" gives null here, which fails at the first step of the path.
            expectMember(reply.get("data"), read.substr(0, split), read.substr(split + 1));
        }
    }
    // Comparing with an empty list, instead of calling empty(), prints the violations when it
    // fails.
    EXPECT_EQ(server.violations(), std::vector<std::string>{});
}

} // namespace
