/*
 * The records that make up the player's state, from a single building to Player, which holds all
 * the others by value. They have no logic, only defaults that describe a fresh start, and refer to
 * each other and to the master tables by id, never by pointer. Each names its members a second
 * time in STANDIN_FIELDS, so a new member has to be added in both places. Times come in two forms,
 * as text or as an int64_t, and members with like names in two records may differ in this.
 */
#pragma once

#include "standin/server/json.h"
#include <cstdint>

// What the server keeps about the player. Member names are those of the protocol, so that a record is its
// own reply row.
namespace standin {

struct Building
{
    int instance_id = 0, object_id = 0, x = 0, y = 0, direction = 0, grade = 1, color = 1;
    int production_type = 1;
    // Having no value differs from an empty text here, so test for a value before reading.
    std::optional<std::string> product_time, collection_time; // when it is ready; none = counts from buiid_at
    // The spelling belongs to the protocol, as the other names do, so it can't be corrected on
    // this side alone.
    std::string buiid_at;
    // No value means that the building is clean.
    std::optional<std::string> clean_at; // dirty since
    int clean_count = 0, flg_repair = 0;

    STANDIN_FIELDS(instance_id, object_id, x, y, direction, grade, color, production_type, product_time,
                   collection_time, buiid_at, clean_at, clean_count, flg_repair)
};

struct CentralObject // object_id: a row of master_central_object
{
    int instance_id = 0, object_id = 0, x = 0, y = 0, direction = 0;

    STANDIN_FIELDS(instance_id, object_id, x, y, direction)
};

struct City
{
    // map_id has to stay first: townOf makes a city from the map's number alone and leaves the
    // rest at the defaults. The neighbours' towns are kept in this record too.
    int map_id = 0, background_id = 1, user_cityhall_id = 1;
    std::vector<Building> buildings;
    std::vector<CentralObject> central_object;

    STANDIN_FIELDS(map_id, background_id, user_cityhall_id, buildings, central_object)
};

struct CityHall
{
    // The first id starts at 1 like City::user_cityhall_id, so a new city and a new hall already
    // carry the same number, though the two names are spelled differently.
    int user_city_hall_id = 1, cityhall_id = 1, cityhall_lv = 1, cityhall_direction = 0, map_id = 0;

    STANDIN_FIELDS(user_city_hall_id, cityhall_id, cityhall_lv, cityhall_direction, map_id)
};

// A building without its place: x and y are gone, while grade, color and direction are kept.
// Player uses it both for the common storage and for that of the central objects.
struct Stored
{
    int instance_id = 0, object_id = 0, grade = 1, color = 1, direction = 0;

    STANDIN_FIELDS(instance_id, object_id, grade, color, direction)
};

struct Site
{
    int map_id = 0, area_id = 0, site_id = 0;
    // Compares all three numbers, so map 0, area 1, site 2 isn't map 0, area 2, site 1. A member
    // added later would be compared as well.
    bool operator==(const Site&) const = default;

    STANDIN_FIELDS(map_id, area_id, site_id)
};

struct SiteStep
{
    int site_unlock_id = 0, step_count = 0;
    // A date as text, unlike the member of the same name in Raid, which is a number.
    std::string next_step_at;
    bool bought = false; // the steps that were missing, for crystals

    STANDIN_FIELDS(site_unlock_id, step_count, next_step_at, bought)
};

struct Mission
{
    int mission_id = 0, progress_value = 0, flg_clear = 0;
    int64_t mission_at = 0;

    STANDIN_FIELDS(mission_id, progress_value, flg_clear, mission_at)
};

struct Item
{
    int item_id = 0, volume = 0;

    STANDIN_FIELDS(item_id, volume)
};

struct Award
{
    int award_id = 0, award_step = 0;

    STANDIN_FIELDS(award_id, award_step)
};

struct Built
{
    int user_id = 1, object_id = 0, build_count = 0;

    STANDIN_FIELDS(user_id, object_id, build_count)
};

struct Present
{
    int present_id = 0;
    std::string present_type;
    // The key says which one within the type, and the volume how many; a present is one piece
    // unless told otherwise.
    int present_key = 0, present_volume = 1;
    // The meaning of the parameter hangs on the reason: for a panel's reward openPanels passes the
    // id of the board.
    int reason_id = -1, reason_param = 0; // why it came: the client has the texts; -1 = the message here
    std::string present_message, present_message_en;

    STANDIN_FIELDS(present_id, present_type, present_key, present_volume, reason_id, reason_param,
                   present_message, present_message_en)
};

// Unlike Present it has no reason to look a text up by, so it brings title and message itself, in
// both languages.
struct AdminPresent
{
    int present_id = 0;
    std::string present_type;
    int present_key = 0, present_volume = 1;
    std::string present_title, present_message, present_title_en, present_message_en, present_start_at;
    int flg_present_receive = 0;

    STANDIN_FIELDS(present_id, present_type, present_key, present_volume, present_title, present_message,
                   present_title_en, present_message_en, present_start_at, flg_present_receive)
};

struct Notification
{
    // Another spelling of the protocol that has to stay.
    int noification_id = 0;
    std::string notice_code, disp_user_id, user_name;
    int external_id = 0;
    // The moment is held twice, here as a number and below as text, so both have to be set
    // together.
    int64_t notification_at = 0;
    std::string notification_date;
    int notice_place = 0; // 0 friend window, 1 event window

    STANDIN_FIELDS(noification_id, notice_code, disp_user_id, user_name, external_id, notification_at,
                   notification_date, notice_place)
};

struct Panel // one board of mission panels
{
    // panel_count is how many panels are open and at the same time the place of the next one in
    // panel_order. The board is full when it equals the size of that list.
    int user_panel_id = 0, board_id = 0, panel_count = 0;
    // A number kept as text; buyPanel turns it into an int before it charges the crystals.
    std::string consume_cristal = "5";
    // Panels are numbered from 1 here, while the game's panel_index counts from 0. A bought panel
    // is swapped to the place panel_count: with 3 1 5 2 6 4, two of them open and index 5 chosen,
    // the list becomes 3 1 6 2 5 4. What is already open never moves.
    std::vector<int> panel_order;
    // Text, not a bool: isComplete compares it with exactly "true", so any other value counts as
    // open.
    std::string is_complete = "false";

    STANDIN_FIELDS(user_panel_id, board_id, panel_count, consume_cristal, panel_order, is_complete)
};

struct Raid
{
    int raid_id = 0; // running; 0 = none
    int user_raid_id = 0, map_id = 0, step = 0, called = 0, point = 0, point_rare = 0;
    int64_t end_at = 0, next_step_at = 0;
    // Kept apart from raid_id, so a raid that failed can still be told of when none runs any more.
    int failed_id = 0; // still to be shown to the player
    int next_rarity = 0;
    int64_t called_at = 0;
    int followed = 0; // friends, so far

    STANDIN_FIELDS(raid_id, user_raid_id, map_id, step, called, point, point_rare, end_at, next_step_at,
                   failed_id, next_rarity, called_at, followed)
};

// An amount of one product, used for the player's own part of an order and for what friends add.
struct Production
{
    int production_id = 0, production_quantity = 0;

    STANDIN_FIELDS(production_id, production_quantity)
};

struct Order
{
    int order_mission_id = 0, flg_call = 0, flg_clear = 0;
    std::vector<Production> production_data;
    int helpers = 0; // friends who have followed the call
    int64_t helped_at = 0;

    STANDIN_FIELDS(order_mission_id, flg_call, flg_clear, production_data, helpers, helped_at)
};

struct Orders
{
    // The event page compares the first id with the event of orders that runs now, and shows the
    // orders only if they agree. So an old record needn't be cleared for the page to leave it out.
    int active_order_mission_event_id = 0, active_order_mission_id = 0;
    std::vector<Order> order_mission_data;
    std::vector<Production> friend_coop_data;

    STANDIN_FIELDS(active_order_mission_event_id, active_order_mission_id, order_mission_data,
                   friend_coop_data)
};

struct FactorySlot
{
    int factory_id = 0, event_production_volume = 0, event_production_type = 1;
    std::string product_at;
    // Two products side by side, each with its own id, volume and time; the numbers in the names
    // pair them up.
    int product1_id = 0, product2_id = 0, product1_volume = 0, product2_volume = 0;
    int product1_time = 0, product2_time = 0;

    STANDIN_FIELDS(factory_id, event_production_volume, event_production_type, product_at, product1_id,
                   product2_id, product1_volume, product2_volume, product1_time, product2_time)
};

struct EventProduct
{
    int id = 0, volume = 0;

    STANDIN_FIELDS(id, volume)
};

struct Event
{
    int event_id = 0; // 0 = none yet
    int level = 1, factory_lv = 1, scout_count = 0, event_point = 0, scout_point = 0, reward_step = 0;
    std::vector<FactorySlot> factory;
    std::vector<EventProduct> products;
    int64_t ends = 0;

    STANDIN_FIELDS(event_id, level, factory_lv, scout_count, event_point, scout_point, reward_step, factory,
                   products, ends)
};

struct EventResult // of one that is over
{
    int event_id = 0;
    // The names are copied in, so the result page can be written without the event's row.
    std::string event_name, event_name_en;
    int flg_clear = 0, ranking = 0, event_point = 0;
    // In seconds, as now() gives them: the web pages show the result until two days after this.
    int64_t told_at = 0;

    STANDIN_FIELDS(event_id, event_name, event_name_en, flg_clear, ranking, event_point, told_at)
};

struct Gift
{
    int gift_id = 0, gift_type = 0, gift_key = 0, gift_volume = 0;
    std::string gift_comment, from_disp_user_id, gift_retention;
    int flg_unsealed = 0;
    std::string gift_date;
    // Gifts given and gifts received share one list, and this flag tells them apart.
    bool sent = false; // by the player
    bool owed = false; // what a trade brings or brings back

    STANDIN_FIELDS(gift_id, gift_type, gift_key, gift_volume, gift_comment, from_disp_user_id, gift_retention,
                   flg_unsealed, gift_date, sent, owed)
};

struct Trade
{
    int trade_id = 0, trade_type = 0, send_item_id = 0, send_volume = 0;
    // The item in exchange is text, while send_item_id is a number, so the two can't be compared
    // without converting one.
    std::string send_retention_at, send_message, target_disp_user_id, exchange_item_id = "0";
    int exchange_volume = 0;
    std::string exchange_retention_at, trade_status = "offer", exchange_message;
    // Offers of both sides share one list as well; this says whose it is.
    bool sent = false;       // offered by the player
    int64_t answered_at = 0; // by him, or offered

    STANDIN_FIELDS(trade_id, trade_type, send_item_id, send_volume, send_retention_at, send_message,
                   target_disp_user_id, exchange_item_id, exchange_volume, exchange_retention_at,
                   trade_status, exchange_message, sent, answered_at)
};

struct Post // on a message board; `board` is the display id of its owner
{
    int bbs_id = 0;
    // As each post names its board, a single list in Player can hold the posts of many boards.
    std::string board, disp_user_id, message, write_datetime;

    STANDIN_FIELDS(bbs_id, board, disp_user_id, message, write_datetime)
};

struct Relation // status: "Agree" friends, "Request" asked by the player, "Receive" asking, "" neither
{
    std::string disp_user_id, status;
    int friendship_point = 0;
    // Separate from status, so blocking someone doesn't overwrite what he was before.
    bool blocked = false;
    int64_t asked_at = 0; // by the player
    int clean_object = 0; // what the player may clean there next, and from when on
    int64_t clean_at = 0;
    int site_helped = 0;
    // Holds an id, not a yes or no: once another event of orders runs, the number no longer fits
    // and he can be helped again without a reset.
    int order_helped = 0; // the event of orders in which the player did
    int64_t raid_helped_at = 0;

    STANDIN_FIELDS(disp_user_id, status, friendship_point, blocked, asked_at, clean_object, clean_at,
                   site_helped, order_helped, raid_helped_at)
};

struct Option
{
    // Switches as text: "0" isn't empty, so they have to be compared with "0" or "1". Only the
    // last is on from the start.
    std::string flg_bbs_write_friend_only = "0", flg_free_search = "0", flg_push = "1";

    STANDIN_FIELDS(flg_bbs_write_friend_only, flg_free_search, flg_push)
};

struct Charge
{
    int charge_log_id = 0, cristal_id = 0;

    STANDIN_FIELDS(charge_log_id, cristal_id)
};

// The root of all that is kept; a Player made from the defaults alone is one at level 1 with
// neither towns nor money.
struct Player
{
    std::string login_id, salt, application_hash, password_hash, private_user_id, disp_user_id;
    std::vector<std::string> moved_ids; // login ids of the phones that he has left
    std::string nickname, profile_comment, profile_color = "blue", profile_image, picture;
    int64_t money = 0;
    int cristal = 0, free_cristal = 0, citymedal = 0, cityhall_point = 0;
    // The upper limit is a member, not a constant, so it is kept for each player along with the
    // points.
    int stamina = 0, max_stamina = 30;
    int64_t stamina_at = 0; // when the last point came back
    int city_lv = 1, population = 0, satisfaction = 0;
    std::string last_levelup_at;
    int tutorial_progress = 0, max_storage = 50, storage_lv = 0, map_id = 0, user_color_id = 1;
    int good_used = 0;
    // Day numbers, not seconds: two moments fall on the same day when these are equal.
    int64_t good_day = 0, bonus_day = 0; // days since 1970, the player's time
    int bonus_count = 0;
    std::string bonus_month;
    Option option;
    std::vector<City> cities;
    std::vector<CityHall> cityhall;
    std::vector<Stored> storage, central_object_storage;
    std::vector<Site> city_site;
    std::vector<SiteStep> site_steps;
    int unlock_called = 0;
    std::vector<int> unlocked_productions, unlocked_buildings;
    std::vector<Mission> mission;
    std::vector<Item> item;
    std::vector<Award> award;
    std::vector<Built> build_history;
    std::vector<Present> presents;
    std::vector<AdminPresent> admin_presents;
    std::vector<Notification> notifications;
    // At most two boards, dealt together by dealBoards once all here are complete. An empty list
    // counts as complete, so a new player gets his first boards the same way.
    std::vector<Panel> panels;
    // Set by openPanels whenever a board fills up; dealBoardsLater waits 60 seconds from here
    // before it deals new ones, so that the full board can still be seen.
    int64_t panels_full_at = 0;
    // There is room for one raid at a time; its raid_id tells whether it runs.
    Raid raid;
    Orders orders;
    Event event;
    // The web pages read only the last entry, so a new result has to go to the end.
    std::vector<EventResult> event_results;
    std::vector<Gift> gifts;
    std::vector<Trade> trades;
    std::vector<Post> posts;
    std::vector<Relation> relations;
    std::vector<Charge> charges; // purchases that were begun
    int64_t company_at = 0;      // when the other players were last looked after
    int last_id = 1000;
    int64_t saved_at = 0;

    // The names have to match the members above, and one that is only declared there isn't part of
    // this list.
    STANDIN_FIELDS(login_id, salt, application_hash, password_hash, private_user_id, disp_user_id, moved_ids,
                   nickname, profile_comment, profile_color, profile_image, picture, money, cristal,
                   free_cristal, citymedal, cityhall_point, stamina, max_stamina, stamina_at, city_lv,
                   population, satisfaction, last_levelup_at, tutorial_progress, max_storage, storage_lv,
                   map_id, user_color_id, good_used, good_day, bonus_day, bonus_count, bonus_month, option,
                   cities, cityhall, storage, central_object_storage, city_site, site_steps, unlock_called,
                   unlocked_productions, unlocked_buildings, mission, item, award, build_history, presents,
                   admin_presents, notifications, panels, panels_full_at, raid, orders, event, event_results,
                   gifts, trades, posts, relations, charges, company_at, last_id, saved_at)
};

} // namespace standin
