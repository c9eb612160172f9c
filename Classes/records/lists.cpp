/*
 * Holds the lists that the rest of the game shares, and swaps the town on show. Five of the names,
 * build_objects and people_objects among them, are references into shown_town, so whoever uses
 * them works on whichever town stands there now. While kept_town is empty, shown_town is the
 * player's own; keepOwnTown moves it aside, and comeHome drops both and leaves an empty town that
 * knows just its map. The two functions at the end look through picoobj, the queue of requests.
 */
#include "records/award_records.h"
#include "records/build_object.h"
#include "records/city_records.h"
#include "records/combine_records.h"
#include "records/effect_records.h"
#include "records/event_records.h"
#include "records/mission_records.h"
#include "records/order_records.h"
#include "records/people_object.h"
#include "records/player_records.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/screen.h"
#include "records/shop_records.h"
#include "records/town.h"

#include <algorithm>
#include <picojson.h>

float g_windowWidhRate = 1;
float g_windowHeightRate = 1;
SharedList<People_Object> people_objects_login;
SharedList<People_Object> people_objects_login_temae;

connection* cont = nullptr;
connection* game_cont = nullptr;
std::vector<QueuedRequest> picoobj;
std::vector<QueuedRequest> menu_picoobj;

Town shown_town;
// Has a value only between keepOwnTown and comeHome; ownTown tells by this which town is the
// player's.
std::optional<Town> kept_town;
// Bound once to the member of shown_town. Assigning a whole Town replaces the contents and leaves
// the reference good, but pointers to the old elements do not outlive the assignment.
SharedList<Build_Object>& build_objects = shown_town.objects;
SharedList<Build_Object> building_objects;
SharedList<Build_Object> building_objects_sub;
SharedList<Build_Object> strage_objects;
SharedList<Build_Object> tmpstock_objects;
SharedList<Build_Object> view_grid_objects;
SharedList<People_Object>& people_objects = shown_town.people;
SharedList<AREA_DATA>& area_check = shown_town.open_sites;
SharedList<MASTER_MISSION>& master_site_mission = shown_town.sites;
OwnedList<SITE_UNLOCK>& site_unlock_check = shown_town.site_steps;
MASTER_RAID my_master_raid;
// One flat array, not rows of columns: whoever uses it has to combine both coordinates into a
// single index below kGridCells * kGridCells.
std::array<GridCell, kGridCells * kGridCells> view_grid_obj;
std::vector<Build_Object_Dummy> docking_data;
std::vector<COMBINE_DATA> combine_data;

OwnedList<effect_Object> effect_Objects;
OwnedList<effect_Object> effect_Objects2;
OwnedList<effect_Object> effect_Objects_c;
OwnedList<effect_Object> effect_Objects_stamina_recover;
OwnedList<effect_Object> effect_Objects_s;
OwnedList<cloud_Object> effect_Objects_croud;
OwnedList<item_effect_Object> item_effect_objects;
AllHarvest all_harvest;

bool _noTouch = false;
std::array<engine::Vec2, 10> trackedVectors;
std::array<engine::Vec2, 10> trackedPreVectors;
bool popup_flg = false;

std::array<std::array<int, kListTabs>, kListRows> build_list_objects;
OwnedList<PRESENT_LIST> present_list;
std::vector<PRESENT_LIST> asked_presents;
OwnedList<ShopData> shopdata;
OwnedList<RecommendShopList> recommend_shop_list;
OwnedList<SHOP_LV> lvup_object_list;
std::vector<int> lvup_mission_list;
OwnedList<STORAGE_LV> storage_lv;

OwnedList<Item_Object> item_objects;
std::vector<int> unlock_build_id;
std::vector<int> unlock_product_id;
OwnedList<MISSION_LV> build_counts;
OwnedList<EVENT_PRODUCTS> event_products;
OwnedList<EVENT_RESULT> event_results;

std::vector<picojson::value> array_subb;
SatisfactionTable category_limit;
SatisfactionTable subcategory_limit;
SatisfactionTable subcategory_level;
SatisfactionTable subcategory_level_overflow;

OwnedList<ACTION_DATA> action_data;
OwnedList<MASTER_MISSION> master_mission;
OwnedList<MASTER_RAID> master_raid;
OwnedList<MASTER_ORDER_MISSION> master_order_mission;
OwnedList<MASTERCOMBINE_DATA> master_combine_data;
OwnedList<M_REWARD> master_reward;
OwnedList<StMasterFriend> master_friend;
OwnedList<MASTER_NG_WORD> master_ng_word;
MASTER_AWARD master_award;

OwnedList<EVENT_DATA> event_data;
int event_no = 0;
std::vector<EVENT_DATA> master_event_sp_object;
OwnedList<M_EVENT_PRODUCTIN> mevent_production;
OwnedList<M_EVENT_FACTORY_GRADE> mevent_factory_grade;
OwnedList<M_EVENT_OBJECT_GRADE> mevent_object_grade;
OwnedList<M_EVENT_EVENT_POINT_REWARD> mevent_reward;
OwnedList<M_EVENT_RANKING_BONUS> mevent_ranking_bonus;
OwnedList<M_EVENT_LAYOUT> mevent_layout;
OwnedList<M_EVENT_MANUAL> mevent_manual;
OwnedList<M_EVENT_CHARACTER> mevent_character;
OwnedList<M_EVENT_COLOR_PROBABILITY> mevent_color_probability;

// Gives a copy, so a change to it does not reach the town; setCityHallLevel writes to the list
// itself. If no hall has the id, a default CityHall comes back.
CityHall Town::cityHallInUse() const
{
    const auto hall = std::ranges::find(cityhall_data, user_city_hall_id, &CityHall::user_city_hall_id);
    return hall == cityhall_data.end() ? CityHall{} : *hall;
}

void Town::setCityHallLevel(int user_city_hall_id, int level)
{
    // The parameter hides the town's member of the same name, so the hall that is passed in
    // changes, not the one in use. An unknown id changes nothing.
    for (CityHall& hall : cityhall_data) {
        if (hall.user_city_hall_id == user_city_hall_id) {
            hall.cityhall_lv = level;
        }
    }
}

Town& ownTown()
{
    // The reference leads to one of two places, so fetch it anew after keepOwnTown or comeHome.
    return kept_town ? *kept_town : shown_town;
}

void keepOwnTown()
{
    // Going from one visited town straight to the next calls for no second copy: it would
    // overwrite the player's own town with the visited one.
    if (!kept_town) {
        // The exchange leaves a default Town behind, so the lists bound to shown_town are empty
        // from here on.
        kept_town = std::exchange(shown_town, {});
    }
}

void comeHome()
{
    // Read before both towns are cleared. During a visit this is the map of the player's own town,
    // not that of the visited one.
    const int map = ownTown().map_id;
    kept_town.reset();
    // The kept town is not put back: its buildings and people are gone and have to be filled in
    // again.
    shown_town = {};
    shown_town.map_id = map;
    mydata->friend_worker_chance = true;
    mydata->friend_worker_sent = false;
    mydata->friend_worker_count = 0;
}

bool isQueued(const std::string& api)
{
    // Looks at the entire queue, its front entry included, and compares the full name.
    return std::ranges::find(picoobj, api, &QueuedRequest::api) != picoobj.end();
}

// The caller picks by member pointer which figure of the price is added up.
int onItsWay(int Price::*figure)
{
    int sum = 0;
    // Starts at 1, so the request at the front does not count. With figures of 5, 10 and 20 in the
    // queue the sum is 30; with one request or none it is 0.
    for (std::size_t i = 1; i < picoobj.size(); ++i) {
        sum += picoobj[i].price.*figure;
    }
    return sum;
}
