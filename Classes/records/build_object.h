#pragma once

#include "engine/geometry.h"
#include "engine/object.h"
#include "records/grid.h"
#include "records/owned.h"
#include "records/people_object.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// Buildings, roads and decorations of the town, the storage and the temporary stock.

namespace engine {
class Sprite;
}

inline constexpr int kTileWidth = 72;
inline constexpr int kTileHeight = 36;
inline constexpr engine::Vec2 kFieldOffset{788, 788}; // field position of cell (0, 0)
inline constexpr int kGhostTag = 1000;                // node tag of records without icon and sparkle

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

inline constexpr int kFoundation = 10002; // object id of what a site is built on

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
        : object_id(object_id), instance_id(instance_id), grid_x(grid_x), grid_y(grid_y), grid_w(grid_w),
          grid_h(grid_h), node_tag(node_tag), build_type(build_type), work_frames(work_frames),
          saved_grid_x(grid_x), saved_grid_y(grid_y), drag_grid_x(grid_x), drag_grid_y(grid_y), color(color),
          grade(grade)
    {
        (void)x;
        (void)y;
    }

    // What every frame looks at stands together: it comes from memory at once.
    int object_id = 0;
    IconState icon_state = ICON_NONE;
    int anim_pattern = 0;  // 0 none
    int dock_mark = 0;     // place in a combination, from 1
    int rebuild_mark = 0;  // 1 = factory that can be rebuilt
    int clean_count = 0;   // since the last collection
    int effect_frame = 0;  // of the sparkle
    bool sparkles = false; // or has not yet faded

    int instance_id = 0;            // the server's; in docking_data the index in build_objects
    int screen_x = 0, screen_y = 0; // field position without kFieldOffset
    int grid_x = 0, grid_y = 0;
    int grid_w = 0, grid_h = 0;
    int direction = 0; // 1 = mirrored
    int node_tag = kGhostTag;
    int build_type = 0;                                          // BuildType
    int work_frames = 0;                                         // progress of coins or product
    int dirt_frames = 0;                                         // since the last dirt check
    int dirt_interval = 0;                                       // between dirt checks; 0 never
    int boost_frames = 0;                                        // of doubled progress left
    int production_type = 0;                                     // from 1; 0 none chosen
    bool moved = false;                                          // selected; of a grid tile: unlocked
    int saved_grid_x = 0, saved_grid_y = 0, saved_direction = 0; // before the design move
    int drag_grid_x = 0, drag_grid_y = 0;                        // when the drag began
    int color = 0;                                               // from 1; of a grid tile its area
    int grade = 0;                                               // from 1; of a grid tile its site
    int site_mission_id = -1;                                    // site of a key object
    int effect_index = -1;                                       // in effect_Objects
    int break_count = 0;                                         // repairs, up to 10
    int clean_help_index = 0;                                    // slot in a visited town
    int event_factory_no = 0;                                    // factory id from 1, so slot + 1; 0 none
    int product_icon = 1;                                        // number in the icon's file name
};

// A building, road or decoration of the town, the storage or the temporary stock.
struct Build_Object : Build_Object_Dummy, std::enable_shared_from_this<Build_Object>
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
    void setTexture_coinIcon(IconState state, bool show);
    void updateEffect(bool visible, bool highlight);
    void updateCombineEffect(bool visible);
    void updateFactoryEffect(bool visible);
    static std::string to_stringEX_(int value);

    engine::Ref<engine::Sprite> sprite;
    engine::Ref<engine::Sprite> icon_sprite;   // null with kGhostTag
    engine::Ref<engine::Sprite> effect_sprite; // null with kGhostTag
};

extern SharedList<Build_Object>& build_objects;       // all that stands
extern SharedList<Build_Object> building_objects;     // pending; the last one is in hand
extern SharedList<Build_Object> building_objects_sub; // ghosts of a road line
extern SharedList<Build_Object> strage_objects;       // storage
extern SharedList<Build_Object> tmpstock_objects;     // temporary stock, newest last
extern SharedList<Build_Object> view_grid_objects;    // tiles

// A cell of the field.
struct GridCell
{
    std::int8_t on_field = 0;
    std::int8_t area_id = -1;
    std::int8_t site_id = -1;
};

extern std::array<GridCell, kGridCells * kGridCells> view_grid_obj; // by cellIndex
