#pragma once

#include "shell/catalogue.h"
#include "shell/master_records.h"
#include "shell/order_records.h"
#include "shell/owned.h"
#include "shell/scene_data.h"
#include "shell/session.h"
#include "shell/town_records.h"

#include <array>
#include <map>
#include <string>
#include <vector>

// The lists that the whole game shares. mynetdata and mydata stand with their records.

class connection;

// --- shell ---
extern float g_windowWidhRate;                               // visible width / 800
extern float g_windowHeightRate;                             // visible height / 480
extern bool m_Base64_picload;                                // profile pictures travel as Base64 text
extern SharedList<People_Object> people_objects_login;       // behind the title
extern SharedList<People_Object> people_objects_login_temae; // in front of it

// --- requests: name and members of each, the head first ---
extern connection* cont;                                            // the login scene's
extern connection* game_cont;                                       // the town's
extern std::vector<std::map<std::string, picojson::value>> picoobj; // game queue
extern std::vector<std::string> api_title;
extern std::vector<std::map<std::string, picojson::value>> menu_picoobj; // menu queue
extern std::vector<std::string> menu_title;

// --- the town on show ---
extern SharedList<Build_Object> build_objects;        // all that stands
extern SharedList<Build_Object> building_objects;     // pending; the last one is in hand
extern SharedList<Build_Object> building_objects_sub; // ghosts of a road line
extern SharedList<Build_Object> strage_objects;       // storage
extern SharedList<Build_Object> tmpstock_objects;     // temporary stock, newest last
extern SharedList<Build_Object> view_grid_objects;    // tiles
extern SharedList<People_Object> people_objects;
extern SharedList<AREA_DATA> area_check;               // open sites
extern SharedList<MASTER_MISSION> master_site_mission; // conditions of the sites
extern OwnedList<SITE_UNLOCK> site_unlock_check;       // steps done

// The player's own, kept while a friend's town is shown. The records are shared with the lists above.
extern SharedList<Build_Object> my_build_objects;
extern SharedList<People_Object> my_people_objects;
extern SharedList<AREA_DATA> my_area_check;
extern SharedList<MASTER_MISSION> my_master_site_mission;
extern MASTER_RAID my_master_raid;

inline constexpr int kGridCells = 200;                              // a side, from -100 to 99
extern std::array<GridCell, kGridCells * kGridCells> view_grid_obj; // (x + 100) * 200 + (y + 100)

extern std::vector<Build_Object_Dummy> docking_data; // chain under search
extern std::vector<COMBINE_DATA> combine_data;       // chains found

// --- effects ---
extern OwnedList<effect_Object> effect_Objects;
extern OwnedList<effect_Object> effect_Objects2;
extern OwnedList<effect_Object> effect_Objects_c; // point texts
extern OwnedList<effect_Object> effect_Objects_stamina_recover;
extern OwnedList<effect_Object> effect_Objects_s; // over the screen
extern OwnedList<cloud_Object> effect_Objects_croud;
extern OwnedList<item_effect_Object> item_effect_objects; // drops
extern AllHarvest all_harvest;

// --- touch ---
extern bool _noTouch;                                  // ignore the rest of the gesture
extern std::array<engine::Vec2, 10> trackedVectors;    // by touch id
extern std::array<engine::Vec2, 10> trackedPreVectors; // the position before
extern bool popup_flg;                                 // award popups are following each other

// --- windows' lists ---
inline constexpr int kListRows = 999;
inline constexpr int kListTabs = 20;
// [row][tab]: object id, in the storage object id * 100 + colour * 10 + grade; 0 or less ends a list.
extern std::array<std::array<int, kListTabs>, kListRows> build_list_objects;
extern OwnedList<PRESENT_LIST> present_list;
extern OwnedList<ShopData> shopdata;
extern OwnedList<RecommendShopList> recommend_shop_list;
extern OwnedList<SHOP_LV> lvup_object_list;
extern std::vector<int> lvup_mission_list; // mission ids to announce
extern OwnedList<STORAGE_LV> storage_lv;

// --- the player's things ---
extern OwnedList<Item_Object> item_objects;
extern std::vector<int> unlock_build_id;
extern std::vector<int> unlock_product_id;
extern OwnedList<MISSION_LV> build_counts;
extern OwnedList<EVENT_PRODUCTS> event_products;
extern OwnedList<EVENT_RESULT> event_results;

// --- city: rows as received, and satisfaction by map and by id - 1 ---
inline constexpr int kMaps = 2;
inline constexpr int kSatisfactionIds = 499;
using SatisfactionTable = std::array<std::array<int, kSatisfactionIds>, kMaps>;
extern std::vector<picojson::value> city_all_data;
extern std::vector<picojson::value> cityhall_data;
extern std::vector<picojson::value> array_subb; // "master_satisfaction_subcategory"
extern SatisfactionTable category_limit;
extern SatisfactionTable subcategory_limit;
extern SatisfactionTable subcategory_level;          // of the other maps
extern SatisfactionTable subcategory_level_overflow; // its part above the caps

// --- master rows; the town's loading steps fill them ---
extern OwnedList<ACTION_DATA> action_data;
extern OwnedList<MASTER_MISSION> master_mission;
extern OwnedList<MASTER_RAID> master_raid;
extern OwnedList<MASTER_ORDER_MISSION> master_order_mission;
extern OwnedList<MASTERCOMBINE_DATA> master_combine_data;
extern OwnedList<M_REWARD> master_reward;
extern OwnedList<StMasterFriend> master_friend;
extern OwnedList<MASTER_NG_WORD> master_ng_word;
extern MASTER_AWARD master_award;

// --- events ---
extern OwnedList<EVENT_DATA> event_data;
extern int event_no; // in event_data, started last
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
