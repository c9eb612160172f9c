#pragma once

#include "shell/owned.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

// Rows of the master tables as the town keeps them. Members are named like their columns, odd spelling
// included.

enum MissionStatus : int {
    MISSION_LOCKED = 0,
    MISSION_AVAILABLE = 1,
    MISSION_OFFERED = 2,
    MISSION_RUNNING = 3,
    MISSION_REACHED = 4,
    MISSION_CLEARED = 5,
};

enum SiteStatus : int {
    SITE_LOCKED = 0,
    SITE_ANNOUNCED = 1,
    SITE_OPEN = 2,
};

// A citizen's request, or in master_site_mission the condition that opens a site.
struct MASTER_MISSION
{
    int mission_id = -1;
    int mission_rarity = 0;
    int mission_city_lv = 0;
    int mission_citizen_id = 0;
    int mission_type_id = 0;
    std::string citizen_name;
    std::string mission_name;
    std::string mission_clear_condition_text;
    std::string citizen_start_message;
    std::string citizen_end_message;
    int status = 0;            // MissionStatus; SiteStatus of a site
    int citizen_tag = -1;      // node of the citizen with the balloon
    int offer_ticks = 0;       // checks since the offer
    int occur_provability = 0; // per 10,000
    int recur_probability = 0; // per 10,000
    int clear_action_id = -1;
    int clear_action_key = -1;
    int sent_progress_value = -1;
    int progress_value = -1;
    int clear_action_value = 0;
    int cleared_mission_id = -1; // must be cleared first
    std::string mission_reward_type;
    int mission_reward_item_id = 0;
    int mission_reward_volume = 0;
    int start_condition_type = 0;
    std::string start_condition_method;
    int start_condition_value = 0;
    int fixed_mission = 0;
    int mission_at = 0; // server time of the start

    // Sites only
    int site_unlock_id = 0; // mission_id too
    int step_count = -1;    // done; -1 none
    int step_num = 0;       // needed
    int consume_stamina = 0;
    int cooperate_stamina = 0; // while visiting
    int map_id = 0, area_id = 0, site_id = 0;
    int base_map_id = 0, base_area_id = 0, base_site_id = 0; // must be open first
    int scout_character_rate = 0;
    int scout_character_friend_rate = 0;
    int scout_character_my_rate_on_friend_city = 0;
    int scout_character_my_rate_on_other_city = 0;
    int scout_rare_character_rate = 0;

    // Orders of a list.
    static constexpr auto based = [](const auto& a, const auto& b) { return a->mission_id < b->mission_id; };
    static constexpr auto timed = [](const auto& a, const auto& b) { return a->mission_at < b->mission_at; };
};

// A trouble character of a raid.
struct RaidCharacter
{
    int raid_character_id = 0;
    std::string citizen_name;
    int raid_character_rate = 0;
    int raid_character_probability = 0;
    int others_raid_character_probability = 0;
    int friend_raid_character_probability = 0;
};

struct RaidObject
{
    int raid_object_id = 0;
    std::string object_name;
};

enum RaidStatus : int {
    RAID_IDLE = 0,
    RAID_RUNNING = 1,
    RAID_OVER = 2,
};

struct MASTER_RAID
{
    int raid_id = -1;
    int raid_type_id = 0;
    int raid_status = 0; // RaidStatus
    int raid_explain_character_id = 0;
    int field_character_id = -1; // walking in the town; -1 not placed, 0 the raid has none
    int raid_generator_id = 0;   // its character id
    std::string raid_name;
    std::string raid_detail;
    std::string raid_start_message;
    std::string raid_success_end_message;
    std::string raid_failed_end_message;
    std::string raid_caption_01;
    std::string raid_caption_02;
    std::string raid_caption_03;
    std::string raid_character_detail;
    std::string clear_reward_type;
    int clear_reward_id = 0;
    int clear_reward_volume = 0;
    int open_panel_count = 0;
    int flg_rare = 0;
    std::string raid_sp_effect_message;
    std::array<RaidCharacter, 2> raid_character; // normal, rare
    std::array<RaidObject, 2> raid_object;       // normal, rare
    bool rare_object_present = false;            // the rare one stands in the town
    int raid_called = 0;                         // 1 = friends were called
    int raid_step = 0;                           // call: 0 not begun, 1 under way, 2 done
    int raid_stamina_self = 0;
    int raid_stamina_help = 0;
    int raid_point = 0;
    int raid_point_rare = 0;
    int clear_condition_count = 0;
    int clear_condition_count_rare = 0;
    int unlock_level = 9999;
    int unlock_level_limit = 100;
    int raid_group_id = 0;    // of the last lottery
    int raid_probability = 0; // of the last lottery
    int clear_cityhall_point = 10;
};

enum EventState : int {
    EVENT_WAITING = 0,
    EVENT_RUNNING = 5, // by way of 1, 99, 100, 2, 3 and 4
};

struct EVENT_DATA
{
    int event_id = 0;
    std::string event_name;
    std::string event_detail;
    std::string event_start_at;
    std::string event_end_at;
    int event_start_time = 0;
    int event_end_time = 0;
    int sp_object_id = 0;
    int clear_reward_object_id = 0;
    int event_state = 0;             // EventState
    std::array<int, 7> event_work{}; // [0..4] first text of the item rows, [5] arrivals
    int event_character_probability = 100;
    int event_character_probability_friend = 0;
    int sp_event_point_rate = 100;
    int sp_count_rate = 100;
    int sp_event_character_rate = 100;
    int event_character_id = 0;
    int event_friend_character_id = 0;
    std::string event_reward_message;
};

// All texts, ids too; compare them as numbers.
struct M_EVENT_PRODUCTIN
{
    std::string event_production_id;
    std::string event_id;
    std::string color_id;
    std::string event_production_name;
    std::string create_at;
    std::string update_at;
};

struct M_EVENT_CHARACTER
{
    int event_id = 0, event_character_id = 0, event_character_effect = 0;
};

struct M_EVENT_COLOR_PROBABILITY
{
    int event_id = 0, user_color_id = 0, event_production_id = 0, probability = 0;
};

struct M_EVENT_FACTORY_GRADE
{
    int event_id = 0, object_id = 0, object_lv = 0;
    int unlock_hour_count = 0, condition_count = 0, condition_crystal_volume = 0;
    int min_volume = 0, max_volume = 0;
    int min_time = 0, max_time = 0;
    int drop_rate = 0;
    std::string drop_type;
    int drop_key = 0, drop_volume = 0;
};

struct M_EVENT_MANUAL
{
    int event_id = 0, page_index = 0;
    std::string resource_name;
    std::string detail_text;
};

struct M_EVENT_OBJECT_GRADE
{
    int event_id = 0, event_object_lv = 0, event_object_id = 0;
    int event_production_id = 0, event_production_volume = 0;
};

struct M_EVENT_RANKING_BONUS
{
    int event_id = 0, event_ranking_bonus_no = 0;
    int event_ranking_bonus_rank_start = 0, event_ranking_bonus_rank_end = 0;
    std::string event_ranking_bonus_type;
    int event_ranking_bonus_id = 0, event_ranking_bonus_volume = 0;
};

struct M_EVENT_LAYOUT
{
    std::string layout_type;
    int layout_index = 0, map_id = 0, x = 0, y = 0;
};

struct M_EVENT_EVENT_POINT_REWARD
{
    int event_id = 0, achieve_step = 0, achieve_point = 0;
    std::string reward_type;
    int reward_key = 0, reward_volume = 0;
};

struct StMasterAward
{
    int award_id = 0;
    std::string award_name;
    std::string award_detail;
    int condition_action_type = 0;
    int award_step = 0; // times done
    int award_rank = 0; // reached, 0 to 3
};

struct StMasterAwardCondition
{
    int award_id = 0;
    std::string award_condition_rank;
    int award_condition_id = 0;
    int award_condition_times = 0;
    std::string award_condition_text;
};

struct StMasterAwardConditionName
{
    int award_condition_id = 0;
    std::string award_condition_name;
};

struct StMasterAwardReward
{
    int award_id = 0;
    std::string award_condition_rank;
    int award_reward_num = 0;
    std::string award_reward_type;
    int award_reward_key = 0, award_reward_volume = 0;
};

struct MASTER_AWARD
{
    OwnedList<StMasterAward> awards;
    OwnedList<StMasterAwardCondition> conditions;
    OwnedList<StMasterAwardConditionName> condition_names;
    OwnedList<StMasterAwardReward> rewards;
};

struct ShopData
{
    int object_shop_display_id = 0;
    int object_id = 0;
    std::string shop_type; // "coin", "cristal" or "citymedal"
    int flg_special_tab = 0;
    int object_price = 0;
    int object_lvlimit = 0;
    int flg_object_display = 0;
    int object_purchaselimit = 0; // city level from which it is sold
    int rarity = 0;
    std::string sell_start_at;
    std::string sell_end_at;

    // The rarest first.
    static constexpr auto rared_up = [](const auto& a, const auto& b) { return a->rarity > b->rarity; };
};

// An entry of the shop's recommended tab, copied from its ShopData.
struct RecommendShopList
{
    RecommendShopList(int display_id, int object, std::string start, std::string end, int purchaselimit)
        : object_shop_display_id(display_id), object_id(object), object_purchaselimit(purchaselimit),
          sell_start_at(std::move(start)), sell_end_at(std::move(end))
    {
    }

    int object_shop_display_id;
    int object_id;
    int object_purchaselimit;
    std::string sell_start_at;
    std::string sell_end_at;

    // By the level from which they are sold.
    static constexpr auto lvl = [](const auto& a, const auto& b) {
        return a->object_purchaselimit < b->object_purchaselimit;
    };
};

struct PRESENT_LIST
{
    int present_id = 0;
    std::string
        present_type;    // "object", "item", "coin", "crystal", "cristal", "citymedal", "cityhall_point", …
    int present_key = 0; // object or item id
    int present_volume = 0;
    std::string name;
    std::string name_en;
    std::string present_title;
    std::string present_title_en;
    std::string present_message;
    std::string present_message_en;
    std::string present_start_date; // year/month/day
    int flg_present_receive = 0;
    int reason_id = 0;
    int reason_param = 0;
};

enum LevelUpEntry : int {
    LEVELUP_OBJECT = 0, // now on sale
    LEVELUP_ACTION = 1, // entry_value is the action id
    LEVELUP_POPULATION = 2,
    LEVELUP_PANEL = 10, // the second mission panel
};

// A notice that follows a rise of the city level.
struct SHOP_LV
{
    int object_id = 0;
    std::string name;
    int entry_kind = 0; // LevelUpEntry
    int entry_value = 0;
};

struct ACTION_DATA
{
    int action_id = 0;
    int action_type = 0;
    std::string action_name;
    int consume_stamina = 0;
    int unlock_level = 0;
    int cityhall_point = 0;
};

struct M_REWARD
{
    int reward_id = 0;
    std::string type;
    int key = 0;
    int volume = 0;
};

// An extension of the storage that can still be bought.
struct STORAGE_LV
{
    int storage_lv = 0;
    int max_storage = 0;
    int consume_cristal = 0;
    int add_storage_volume = 0;
};

struct MASTER_NG_WORD
{
    int id = 0;
    std::string word;
};

struct StMasterFriend
{
    int city_lv = 0;
    int max_friend_num = 0;
};

// A recipe, once for each order of its materials.
struct MASTERCOMBINE_DATA
{
    std::vector<int> object_ids;
    int result_object_id = 0;
    int object_combine_id = 0;
    int object_grade = 0;
};

struct Item_Object
{
    int item_id = 0;
    int item_type_id = 0;
    std::string item_name;
    std::string item_name_en;
    std::string item_detail;
    std::string item_detail_en;
    int volume = 0; // held
};

// An open site; (map, 0, 0) is a whole map.
struct AREA_DATA
{
    int map_id = 0;
    int area_id = 0;
    int site_id = 0;
};

struct SITE_UNLOCK
{
    int site_unlock_id = 0;
    int step_count = 0;
};

// How many of an object the player has built.
struct MISSION_LV
{
    int user_id = 0;
    int object_id = 0;
    int build_count = 0;
};

struct EVENT_PRODUCTS
{
    int id = 0;
    int volume = 0;
};

struct EVENT_RESULT
{
    int event_id = 0;
    std::string event_name;
    int flg_clear = 0;
    int ranking = 0;
};
