#pragma once

#include "engine/geometry.h"
#include "engine/object.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace engine {
class Node;
class Sprite;
class Text;
} // namespace engine
namespace ss {
class Player;
}

// What stands, walks and flies in the town.

inline constexpr int kTileWidth = 72;
inline constexpr int kTileHeight = 36;
inline constexpr int kFieldOffset = 788; // field position of cell (0, 0), both axes
inline constexpr int kGhostTag = 1000;   // node tag of records without icon and sparkle

enum BuildType : int {
    BUILD_TILE = 0,
    BUILD_ROAD = 1,
    BUILD_OTHER = 2, // left alone by the grid view and by upgrades
    BUILD_BUILDING = 3,
    BUILD_ITEM = 4,
};

enum IconState : int {
    ICON_NONE = -1,
    ICON_COIN = 1,
    ICON_DIRTY = 2,
    ICON_BROKEN = 3,
    ICON_PRODUCT = 4,
    ICON_EVENT_PRODUCT = 5,
    ICON_ORDER = 6, // wanted by the friend's order
};

// Ids of objects that the server has not named yet, or never does.
inline constexpr int kIdClientMade = -1; // city hall, key objects, event buildings
inline constexpr int kIdBuilt = -100;
inline constexpr int kIdCombined = -123;

// An object's data without its sprites.
struct Build_Object_Dummy
{
    Build_Object_Dummy() = default;
    // x and y are of no account here.
    Build_Object_Dummy(int instance_id, int object_id, int x, int y, int grid_x, int grid_y, int grid_w,
                       int grid_h, int node_tag, int build_type, int work_frames, int color, int grade)
        : instance_id(instance_id), object_id(object_id), grid_x(grid_x), grid_y(grid_y), grid_w(grid_w),
          grid_h(grid_h), node_tag(node_tag), build_type(build_type), work_frames(work_frames),
          saved_grid_x(grid_x), saved_grid_y(grid_y), drag_grid_x(grid_x), drag_grid_y(grid_y), color(color),
          grade(grade)
    {
        (void)x;
        (void)y;
    }

    int instance_id = 0; // the server's; in docking_data the index in build_objects
    int object_id = 0;
    int screen_x = 0, screen_y = 0; // field position without kFieldOffset
    int grid_x = 0, grid_y = 0;
    int grid_w = 0, grid_h = 0;
    int direction = 0; // 1 = mirrored
    int node_tag = kGhostTag;
    int build_type = 0;      // BuildType
    int work_frames = 0;     // progress of coins or product
    int dirt_frames = 0;     // since the last dirt check
    int dirt_interval = 0;   // between dirt checks; 0 never
    int boost_frames = 0;    // of doubled progress left
    int production_type = 0; // from 1; 0 none chosen
    int icon_state = ICON_NONE;
    bool moved = false;                                          // selected; of a grid tile: unlocked
    int saved_grid_x = 0, saved_grid_y = 0, saved_direction = 0; // before the design move
    int drag_grid_x = 0, drag_grid_y = 0;                        // when the drag began
    int color = 0;                                               // from 1; of a grid tile its area
    int grade = 0;                                               // from 1; of a grid tile its site
    int site_mission_id = -1;                                    // site of a key object
    int clean_count = 0;                                         // since the last collection
    int effect_index = -1;                                       // in effect_Objects
    int break_count = 0;                                         // repairs, up to 10
    int clean_help_index = 0;                                    // slot in a visited town
    int event_factory_no = 0;                                    // factory id from 1, so slot + 1; 0 none
    int product_icon = 1;                                        // number in the icon's file name
    int effect_frame = 0;                                        // of the sparkle
    int anim_pattern = 0;                                        // 0 none
    int dock_mark = 0;                                           // place in a combination, from 1
    int rebuild_mark = 0;                                        // 1 = factory that can be rebuilt
};

// A building, road or decoration of the town, the storage or the temporary stock.
struct Build_Object : Build_Object_Dummy
{
    Build_Object(); // without sprites
    Build_Object(int instance_id, int object_id, int x, int y, int grid_x, int grid_y, int grid_w, int grid_h,
                 int node_tag, int build_type, int work_frames, int color, int grade);
    ~Build_Object();
    Build_Object(const Build_Object&) = delete;
    Build_Object& operator=(const Build_Object&) = delete;

    void setPosition(int gx, int gy);
    void setPosition_st(engine::Vec2 point);
    void setZOrder(int z);

    void setTexture(const std::string& name);
    void initTextureAnime();
    void setTextureAnime(int frame);
    static void _setTextureAnime(engine::Sprite* sprite, int pattern, int frame);
    void setTexture_coinIcon(int state, bool show);
    void updateEffect(bool visible, bool highlight);
    void updateCombineEffect(bool visible);
    void updateFactoryEffect(bool visible);
    static std::string to_stringEX_(int value);

    engine::Ref<engine::Sprite> sprite;
    engine::Ref<engine::Sprite> icon_sprite;   // null with kGhostTag
    engine::Ref<engine::Sprite> effect_sprite; // null with kGhostTag
};

enum PeopleKind : int {
    PEOPLE_WALKER = 0, // guide, raid, event and site characters too
    PEOPLE_CITIZEN = 1,
    PEOPLE_VISITOR = 2,
};

enum PeopleState : int {
    PEOPLE_CHOOSE = 0, // looks for the next tile
    PEOPLE_PAUSE = 1,
    PEOPLE_WALK = 2,
    PEOPLE_REACT = 4,
    PEOPLE_RAID_TAPPED = 7,
    PEOPLE_RAID_DIALOG = 8,
    PEOPLE_RAID_FLY = 9, // to the city hall
    PEOPLE_EVENT_TAPPED = 10,
    PEOPLE_EVENT_REPLY = 11,
    PEOPLE_EVENT_FLY = 12, // to the event building
    PEOPLE_WORKER_TAPPED = 13,
    PEOPLE_WORKER_DIALOG = 14,
    PEOPLE_WORKER_FLY = 15, // to the site
    PEOPLE_HELPER_TAPPED = 16,
    PEOPLE_HELPER_DIALOG = 17,
    PEOPLE_HELPER_SENT = 18,
};

enum TalkType : int {
    TALK_NONE = -1,
    TALK_ADVICE = 0,
    TALK_CHAT = 1,
    TALK_ANNOUNCEMENT = 2,
    TALK_MISSION = 3,
    TALK_WORKER = 4,
    TALK_FRIEND_WORKER = 5,
};

struct People_Object
{
    People_Object(int x, int y, int kind, int charaId);
    ~People_Object();
    People_Object(const People_Object&) = delete;
    People_Object& operator=(const People_Object&) = delete;

    void setSprAnimation(int unused, int direction);
    static std::string to_stringEX_(int value);

    static int idCnt;

    int id;
    int tag = 100; // of its node
    int chara_id;
    int anim_counter = 0; // frames in the present behaviour
    int stay_frames = 90; // may leave at 0
    int fade_in = 0, fade_out = 0;
    int direction = 0;
    int step_progress = 0; // above 35 = the next tile is reached
    int speed = 1;         // 0: 4 pixels a frame, 1: 2, n: 1 every n - 1 frames
    int sub_step = 0;
    int move_frames = 0;
    int state = PEOPLE_CHOOSE;
    int kind;               // PeopleKind
    int button_tag = 0;     // on the title screen
    int screen_x, screen_y; // field position without kFieldOffset
    int grid_x, grid_y;
    double velocity_x = 0, velocity_y = 0; // in flight
    double carry_x = 0, carry_y = 0;
    int talk_type = TALK_NONE;
    int talk_mission_index = 0; // the mission_id
    int talk_tag = 0;
    int talk_clear = 0;
    int talk_value = 0;
    int talk_chara = 0;
    int talk_subcategory = 0;
    engine::Ref<ss::Player> player;
    engine::Ref<engine::Node> node; // carries the player and the balloons
};

// A pooled animation; free while its sprite is hidden.
struct effect_Object
{
    effect_Object(int type, int x, int y);
    ~effect_Object();
    effect_Object(const effect_Object&) = delete;
    effect_Object& operator=(const effect_Object&) = delete;

    void updateAnimetion();

    int end_mark = -1;
    int x, y;
    int type; // 0 to 36
    int frame = 1;
    int life = 15;        // last frame; -1 endless
    int flight_mode = 0;  // target of a flight over the screen
    int delay = 0;        // frames before it starts
    int scale_factor = 1; // types 11 to 16
    int image_id = 1;     // number in the file name, types 30 and 36
    engine::Ref<engine::Sprite> sprite;
    std::array<engine::Ref<engine::Text>, 4> labels; // of point effects
    int carried_amount = 0;                          // coins
};

enum DropType : int {
    DROP_CRYSTAL = 0, // 1 to 5 are fragments, 101 to 105 items
};

// A drop that waits on the map.
struct item_effect_Object
{
    item_effect_Object(int type, int gx, int gy, int tag);
    ~item_effect_Object();
    item_effect_Object(const item_effect_Object&) = delete;
    item_effect_Object& operator=(const item_effect_Object&) = delete;

    void updateAnimetion();

    int tag;
    int x, y;
    int type; // DropType
    int age = 0;
    int volume = 1; // what picking it up adds
    engine::Ref<engine::Sprite> sprite;
};

struct cloud_Object
{
    cloud_Object();
    ~cloud_Object();
    cloud_Object(const cloud_Object&) = delete;
    cloud_Object& operator=(const cloud_Object&) = delete;

    float x = 0, y = 0;
    float vx = 4.0f, vy = 4.0f;
    engine::Ref<engine::Sprite> sprite;
};

// What a collect-all brought. Items in the order 1, 2, 4, 3, 5, 101 to 105.
struct AllHarvest
{
    std::int64_t coins_before = 0;
    std::array<int, 10> items_before{};
    std::int64_t coins_after = 0;
    std::array<int, 10> items_after{};
    int wait = 0;
    int settle = 0;
    bool active = false;
};

// A chain of objects that can be combined.
struct COMBINE_DATA
{
    std::vector<Build_Object_Dummy> objects;
};

// A cell of the field.
struct GridCell
{
    std::int8_t on_field = 0;
    std::int8_t area_id = -1;
    std::int8_t site_id = -1;
};
