#pragma once

#include "engine/geometry.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct Build_Object;

// What touches and menus of the town mean at the moment.
enum SceneMode : int {
    SCENE_NONE = 0, // until the first town
    SCENE_PLAY = 5,
    SCENE_DESIGN = 6,          // nothing selected
    SCENE_DESIGN_SELECTED = 7, // something selected
    SCENE_BUILD_LIST = 9,
    SCENE_BUILD_CONFIRM = 10,
    SCENE_BUILD_PLACE = 11, // a new object or road line
    SCENE_STORAGE_LIST = 12,
    SCENE_STORAGE_CONFIRM = 13,
    SCENE_STORAGE_PLACE = 14,
    SCENE_STORAGE_ROAD = 15,
    SCENE_PRESENTS = 16,
    SCENE_PARKING = 17, // dragging objects into the temporary stock
    SCENE_STOCK_LIST = 18,
    SCENE_STOCK_PLACE = 19,
    SCENE_RAID_START = 21, // a show, like the next two and the last one: scene/shows.h
    SCENE_RAID_LEAVE = 22,
    SCENE_SITE_EFFECT = 23,
    SCENE_OPTION_BOARD = 24,
    SCENE_OPTION_SEARCH = 25,
    SCENE_ORDER_START = 26,
};

inline constexpr int kRefusedWord = 10002; // error code of the server

enum PlaceKind : int {
    PLACE_OBJECT = 0,
    PLACE_ROAD_LINE = 4,
};

// The tabs of the list window, as its layout numbers them.
enum ListTab : int {
    TAB_PRESENTS = 0,
    TAB_STORED_BUILDINGS = 1,
    TAB_STORED_DECORATIONS = 2,
    TAB_STORED_ROADS = 3,
    TAB_CUSTOM_PARTS = 4,
    TAB_ITEMS = 5,
    TAB_BACKGROUNDS = 6,
    TAB_RECOMMENDED = 7, // the first one of the shop
    TAB_HOUSES = 8,
    TAB_SHOPS = 9,
    TAB_PUBLIC = 10,
    TAB_FACTORIES = 11,
    TAB_PLANTS = 12,
    TAB_DECORATIONS = 13,
    TAB_ROADS = 14,
    TAB_COUNT = 15,
};

// The ends of a road line.
enum RoadFlag : int {
    FLAG_NONE = 0,
    FLAG_START = 1,
    FLAG_END = 2,
};

// Whether a new event of orders has begun.
enum OrderStart : int {
    ORDER_START_IDLE = 0,
    ORDER_START_ASKED = 1,
    ORDER_START_READY = 2,
};

// The notice that leads to the title.
enum TitleReturn : int {
    TITLE_RETURN_NONE = 0,
    TITLE_RETURN_RAISED = 1,
    TITLE_RETURN_SEEN = 2, // the profile has put its input away
};

// The part of the town scene's state that a visit starts afresh.
struct TownState
{
    // Frame, mode, guards
    SceneMode scene_mode = SCENE_PLAY;
    int mission_counter = 0; // frames that the show under way has played; scene/shows.h keeps it

    // Camera and touch
    float camera_x = -320.0f, camera_y = -680.0f;       // field point at the screen centre, negated
    float zoom = 0.75f;                                 // of the field layer
    float camera_start_x = 0.0f, camera_start_y = 0.0f; // at the start of the gesture
    float pulled_x = 0.0f, pulled_y = 0.0f;             // by the finger; at its limits the camera stays
    int touch_start_x = 0, touch_start_y = 0;           // screen
    int touch_last_x = 0, touch_last_y = 0;             // screen
    int touch_grid_x = 0, touch_grid_y = 0;             // cell that the gesture works from
    int field_touched = 0;                              // frames that the finger is down, for long presses
    bool drag_active = false;                           // the gesture holds an object or a flag
    int drag_origin_x = 0, drag_origin_y = 0;           // its first cell
    RoadFlag drag_flag = FLAG_NONE;                     // the one in hand
    SceneMode view_mode = SCENE_NONE;                   // of the last view refresh
    bool grid_visible = false;

    // Placing
    PlaceKind place_kind = PLACE_OBJECT;
    int flag_start_x = 0, flag_start_y = 0; // cell
    int flag_end_x = 0, flag_end_y = 0;     // cell
    int flag_end_set = 0;                   // 1 = it stands
    bool no_free_cell = false;              // the last search found no room
    // exchanged objects without a server id yet; 0 = free slot
    std::array<int, 255> pending_storage_objects{};

    // Lists and selection
    int list_index = -1;                 // the chosen row of build_list_objects
    int placing_code = 0;                // StoredKind being placed
    int list_tab = TAB_STORED_BUILDINGS; // ListTab
    int list_page = 1;                   // from 1
    int list_page_count = 1;
    bool list_big = false;            // large list, not the strip
    bool list_lock = false;           // opened to use a stamina item
    std::int64_t storage_seen_by = 0; // handler that opened the storage last: what came before is no news

    // What is being edited; editor/edit.h begins and ends it
    SceneMode list_mode = SCENE_NONE;    // that it leads back to
    std::weak_ptr<Build_Object> lead;    // selected last, or held for parking
    bool design_moved = false;           // since the last save
    bool design_rotated = false;         // since the last save
    bool design_buttons_pending = false; // the tool buttons come back with the finger up
    bool object_menu_full = false;       // second page of the tool bar

    // Menu panels and present box
    int present_receive_index = 0;    // in present_list
    bool present_receive_all = false; // all presents are being taken
    bool present_left_behind = false; // one of them found no room
    bool presents_refused = false;    // their list; it is empty therefore
    int last_present_id = 0;          // highest one shown

    // Missions, raids, orders
    int raid_monster_shown = 0; // above 0 while it sits on the city hall

    // Sites
    bool site_complete_pending = false; // its last step was just done
};

// The town scene's state.
struct MyData : TownState
{
    // Frame, mode, guards
    int frame_step = 0;                                      // loading step up to 110, then frames
    bool townStands() const { return frame_step > 109; }     // the loading is over
    bool townIsAwake() const { return frame_step > 119; }    // people, notices and the back key
    bool townHasSettled() const { return frame_step > 149; } // raids and events show themselves
    bool back_key_latch = false;                             // somebody has taken this frame's back key
    bool text_input_active = false;                          // holds off the idle notice
    TitleReturn title_return_pending = TITLE_RETURN_NONE;
    int login_bonus_open = 0;             // above 0 = yes
    bool news_open_important = false;     // the news window starts on its important notices
    int tag_counter = 1000;               // node tags are this + 1000; never reset
    std::vector<SceneMode> shows_to_come; // in this order

    // Menu panels and present box
    bool menu_slide = false, social_slide = false;
    int menu_slide_frames = 0, social_slide_frames = 0; // 0 to 4

    // Missions, raids, orders
    int mission_clear_on = 0;     // above 0 while a cleared request is handed over
    int mission_window_level = 0; // -1 a friend's raid was asked for, 0 closed, else a page is up
    bool result_effect = false;   // a result or stamp is playing
    int mission_wait = 0;         // frames until the next show may begin
    bool event_talk_due = false;  // the guide has yet to speak of the event that has begun
    OrderStart order_start_state = ORDER_START_IDLE;
    int coop_production_id = 0; // of the last tap that helped a friend
    std::weak_ptr<Build_Object> coop_building;
    int raid_standby_id = -1;   // index in master_raid; 100000 once asked for
    int raid_start_id = -1;     // 100000 while being asked for
    bool raid_starting = false; // asked for, or its animation runs
    int raid_call_index = -1;   // in master_raid
    int raid_entry_point = 0;   // points that the call under way adds
    int raid_entry_point_rare = 0;
    int raid_entry_rarity = 0; // not 0 = a rare call
    int sp_bonus_type = 0;     // 0 none, 1 character, 2 drop, 3 event point rate
    std::string sp_raid_name;

    // Visits
    bool friend_worker_chance = false; // one may still appear on this visit
    bool friend_worker_sent = false;
    int friend_worker_count = 0; // calls sent on this visit

    int gacha_use_type = 0; // 2 tickets, else crystals

    void resetForVisit() { static_cast<TownState&>(*this) = {}; }
    void reset()
    {
        const int tag = tag_counter;
        *this = {};
        tag_counter = tag;
    }
};

extern MyData* mydata; // never null

// --- touch ---
extern bool _noTouch;                                  // ignore the rest of the gesture
extern std::array<engine::Vec2, 10> trackedVectors;    // by touch id
extern std::array<engine::Vec2, 10> trackedPreVectors; // the position before

// --- the list window ---
inline constexpr int kListRows = 999;
inline constexpr int kListTabs = 20;
// [row][tab]: object id, in the storage the code of a StoredKind; 0 or less ends a list.
extern std::array<std::array<int, kListTabs>, kListRows> build_list_objects;

// Equal objects of the storage share an entry. Items and backgrounds have an id alone.
struct StoredKind
{
    int id, color = 0, grade = 0;

    constexpr int code() const { return id * 100 + color * 10 + grade; }
};
constexpr StoredKind storedKind(int code)
{
    return {code / 100, code / 10 % 10, code % 10};
}
