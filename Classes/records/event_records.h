/*
 * Holds what the game knows of timed events: a record per event with its state, rows of the event
 * tables, and the player's own products and results. EVENT_DATA moves along EventState as requests
 * go out and replies come in, while the table rows are plain data. Each number has an initial
 * value, so a record filled only in part reads as defaults and not as garbage. The lists at the
 * end are globals that all including code shares.
 */
#pragma once

#include "records/owned.h"

#include <array>
#include <string>
#include <vector>

// The timed events, their products, factories, rewards and characters.

// The way from waiting to running; requests and their replies lead from one to the next.
enum EventState : int {
    EVENT_WAITING = 0,
    EVENT_ASKED = 1,
    // The numbers don't rise along the way: after 99 and 100 comes EVENT_FACTORY_KNOWN with 2.
    // Test a state for equality, since state >= EVENT_READY would also take in 99 and 100.
    EVENT_KNOWN = 99,
    EVENT_FACTORY_ASKED = 100,
    EVENT_FACTORY_KNOWN = 2,
    EVENT_COUNT_ASKED = 3,
    EVENT_READY = 4,
    EVENT_RUNNING = 5,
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
    EventState event_state = EVENT_WAITING;
    bool end_untold = false;         // it was on, here or in the town before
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
    // As text "10" sorts before "9", and "07" differs from "7". The other tables hold event_id as
    // int, so convert this one before matching them.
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
    // goodsOf turns "cristal" here into "item", and event_ranking_bonus_id then counts as an item
    // id.
    std::string event_ranking_bonus_type;
    int event_ranking_bonus_id = 0, event_ranking_bonus_volume = 0;
};

struct M_EVENT_LAYOUT
{
    // Unlike the other M_EVENT rows this one has no event_id, so by itself it leads only to a map,
    // not to an event.
    std::string layout_type;
    int layout_index = 0, map_id = 0, x = 0, y = 0;
};

struct M_EVENT_EVENT_POINT_REWARD
{
    int event_id = 0, achieve_step = 0, achieve_point = 0;
    // goodsOf turns "crystal" here into "item", with reward_key as the item id.
    std::string reward_type;
    int reward_key = 0, reward_volume = 0;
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

extern OwnedList<EVENT_DATA> event_data;
extern int event_no; // in event_data, started last
// These are whole EVENT_DATA entries, held by value: the fields not named below stay at their
// defaults, so event_state tells nothing here.
extern std::vector<EVENT_DATA>
    master_event_sp_object; // event_id, sp_object_id and sp_event_character_rate only
extern OwnedList<M_EVENT_PRODUCTIN> mevent_production;
extern OwnedList<M_EVENT_FACTORY_GRADE> mevent_factory_grade;
extern OwnedList<M_EVENT_OBJECT_GRADE> mevent_object_grade;
extern OwnedList<M_EVENT_EVENT_POINT_REWARD> mevent_reward;
extern OwnedList<M_EVENT_RANKING_BONUS> mevent_ranking_bonus;
extern OwnedList<M_EVENT_LAYOUT> mevent_layout;
extern OwnedList<M_EVENT_MANUAL> mevent_manual;
extern OwnedList<M_EVENT_CHARACTER> mevent_character;
extern OwnedList<M_EVENT_COLOR_PROBABILITY> mevent_color_probability;

// The player's.
extern OwnedList<EVENT_PRODUCTS> event_products;
extern OwnedList<EVENT_RESULT> event_results;
