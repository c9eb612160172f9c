#pragma once

#include <array>
#include <string>

// Rows of the lists that the server sends: friends, rankings, reports, gifts, trades, posts, awards, draws.
// list_index is always the row's place in the reply.

// Friends' items and gifts come in slots; this is the item id of each slot.
inline constexpr std::array<int, 5> kItemIdOfSlot{1, 4, 3, 2, 5};

// friend_request_status in the server's words; empty: strangers.
inline constexpr const char* kIsFriend = "Agree";
inline constexpr const char* kIsAsked = "Request"; // by the player
inline constexpr const char* kIsAsking = "Receive";

struct StFriendData
{
    int list_index = 0;
    std::string disp_user_id;
    std::string nickname;
    std::string profile_image;
    std::string profile_comment;
    std::string profile_comment_long;
    std::string profile_color;
    std::string login_at;
    std::string friend_request_status;
    int city_lv = 0;
    int profile_avatar_id = 0;
    int friendship_point = 0;
    int gold_count = 0;
    int silver_count = 0;
    int bronze_count = 0;
    int event_bronze_count = 0;
    int event_gold_count = 0;
    int event_silver_count = 0;
    int friend_count = 0;
    int population = 0;
    int friend_num_id = 0;
    int raid_mission = 0;
    int unlock_called = 0;
    int clean_help_flg = 0;
    bool items_known = false;                     // only lists of friends tell them
    std::array<int, 5> item_volume{};             // by slot, see kItemIdOfSlot
    std::array<int, 5> event_production_volume{}; // the running event's products in table order
    int award_rate = 0;
    int order_mission_event_id = 0;
    int order_mission_id = 0;
};

struct StRankingInfo
{
    int list_index = 0;
    int rank = 0;
    std::string profile_avatar_image;
    std::string user_name;
    std::string disp_user_id;
    std::string list_index_text;
    std::string profile_color;
    int ranking_point = 0;
    int gold_count = 0;
    int silver_count = 0;
    int bronze_count = 0;
    int odd_row = 0;
    std::string friend_request_status;
};

struct StNotificationData
{
    int list_index = 0;
    int notification_id = 0; // "noification_id" on the wire
    std::string notice_code;
    int notice_place = 0;
    std::string disp_user_id;
    std::string user_name;
    int external_id = 0;
    std::string notification_date;
    int notification_at = 0;
    bool selected = false;
};

struct StGiftData
{
    int list_index = 0;
    int gift_id = 0;
    int gift_type = 0;
    int gift_key = 0;
    int gift_volume = 0;
    std::string gift_comment;
    std::string from_disp_user_id; // of received gifts
    std::string gift_retention;
    int flg_unsealed = 0;
    std::string gift_date;
};

struct StTradeData
{
    int list_index = 0;
    int direction = 0; // 0 offered to the player, 1 by the player
    int trade_id = 0;
    int trade_type = 0;
    int send_item_id = 0;
    int send_volume = 0;
    std::string send_retention_at;
    std::string send_message;
    std::string target_disp_user_id;
    int exchange_item_id = 0;
    int exchange_volume = 0;
    std::string exchange_retention_at;
    std::string trade_status;
    std::string exchange_message;
};

struct StBoardInfo
{
    int list_index = 0;
    int bbs_id = 0;
    std::string disp_user_id;
    std::string user_name;
    std::string message;
    int profile_avatar_id = 0;
    std::string profile_image;
    int friend_num = 0;
    int city_lv = 0;
    int population = 0;
    std::string write_datetime;
    std::string profile_color;
    std::string friend_status;
    bool new_flag = false;
    int friend_only = 0;
};

struct StNgInfo
{
    int list_index = 0;
    std::string disp_user_id;
    std::string user_name;
    int city_lv = 0;
};

struct StAwardInfo
{
    std::string award_name;
    std::string award_detail;
    int award_id = 0;
    int award_rank = 0; // 0 none to 3
    int award_step = 0; // times done
    int next_condition_times = 0;
};

struct StGachaInfo
{
    int object_id = 0;
    int rarity_id = 0;
    int position = 0; // in the draw
};
