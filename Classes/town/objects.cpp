/*
 * Creates the town's objects, puts their sprites on the field and keeps cell, screen position and
 * depth in step. makeObject builds an object from the catalogue's size and type;
 * set_buildObject_init goes on to give it a picture, sprites on the field and a depth, while
 * set_strageObject_init stops there, as stored objects aren't drawn. build_objects owns what
 * stands in the town, and other code names an object by its place in that list, which shifts when
 * an earlier one is taken out. Whatever changes the list or a cell has to call
 * townIndex().changed() afterwards, or lookups by cell go by the old state.
 */
#include "town/objects.h"

#include "engine/director.h"
#include "engine/sprite.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/grid.h"
#include "records/scene_data.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "town/town_changes.h"
#include "town/town_index.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

constexpr int kNearest = 2000;        // depth of cell (0, 0)
constexpr int kFoundationRaise = 200; // the foundation of a site stands out
constexpr int kFirstGround = 10003, kLastGround = 10005;
// Added to the object's own depth, so an icon covers every picture whose depth is less than 5000
// above that of its owner.
constexpr int kIconRaise = 5000;
constexpr int kGhostZ = 2000;
constexpr int kEdge = 100; // pixels

// Applies on arrival only: moveObject sets plain depthOf again. The ground objects from
// kFirstGround to kLastGround go to 0, level with the roads.
int depthOfArrival(const Build_Object& object)
{
    if (object.object_id >= kFirstGround && object.object_id <= kLastGround) {
        return 0;
    }
    return depthOf(object) + (object.object_id == kFoundation ? kFoundationRaise : 0);
}

// The cell goes in twice, as position and as grid cell. Colour and grade count from 1, so a 0 from
// the caller becomes 1.
std::shared_ptr<Build_Object> makeObject(int instance_id, int object_id, int gx, int gy, int tag, int grade,
                                         int color)
{
    const engine::Size size = searchImageGridSize(object_id);
    return std::make_shared<Build_Object>(instance_id, object_id, gx, gy, gx, gy, int(size.width),
                                          int(size.height), tag, searchImageBuildType(object_id), 0,
                                          std::max(color, 1), std::max(grade, 1));
}

// The object that the list window's choice stands for; 0 none.
int chosenObject()
{
    switch (mydata->scene_mode) {
    case SCENE_BUILD_CONFIRM:
    case SCENE_BUILD_PLACE:
        return chosenEntry();
    case SCENE_STORAGE_LIST:
    case SCENE_STORAGE_ROAD:
        // In the storage the list entry isn't enough, since the code also holds colour and grade;
        // just the id is needed here.
        return storedKind(mydata->placing_code).id;
    default:
        return 0;
    }
}

} // namespace

// An index or tab outside the table, such as the -1 that stands for no choice, gives 0 instead of
// reading past the end.
int chosenEntry()
{
    const int row = mydata->list_index, tab = mydata->list_tab;
    return row >= 0 && row < kListRows && tab >= 0 && tab < kListTabs
               ? build_list_objects[std::size_t(row)][std::size_t(tab)]
               : 0;
}

void addToField(engine::Node& field, Build_Object& object)
{
    for (engine::Sprite* sprite :
         {object.sprite.get(), object.icon_sprite.get(), object.effect_sprite.get()}) {
        // A ghost has neither icon nor effect. The sprites go in at depth 0 and under one shared
        // tag, so setZOrder has to follow.
        if (sprite) {
            field.add(engine::Ref<engine::Sprite>(sprite), 0, object.node_tag);
        }
    }
}

// Cells further from (0, 0) get less, half a tile height per step, and so does a deeper footprint.
// A building at (3, 4) with grid_h 2 lies 9 half tile heights below kNearest.
int depthOf(const Build_Object& object)
{
    return object.build_type == BUILD_ROAD
               ? 0
               : kNearest - (object.grid_x + object.grid_y + object.grid_h) * (kTileHeight / 2);
}

void moveObject(Build_Object& object, Cell cell)
{
    object.grid_x = cell.x;
    object.grid_y = cell.y;
    object.setPosition(cell.x, cell.y);
    // depthOf reads the cell, so this must come after grid_x and grid_y are set.
    object.setZOrder(depthOf(object));
    townIndex().changed();
}

// Any direction but 0 mirrors the picture. saved_direction stays as it was; set_buildObject_init
// sets it itself.
void turnObject(Build_Object& object, int direction)
{
    object.direction = direction;
    object.sprite->setFlipY(false);
    object.sprite->setFlipX(direction != 0);
}

void scrollAtEdges(int x, int y, int slowness)
{
    const engine::Size screen = engine::director().visibleSize();
    // The speed grows towards the edge and changes sign on the far side. With slowness 10 and a
    // screen 960 wide, x = 30 gives (100 - 30) / 10 = 7 and x = 930 gives -7. Whole-number
    // division leaves the first few pixels of the margin, such as x = 95, at 0. slowness must not
    // be 0.
    const auto speed = [slowness](int place, int length) {
        return place < kEdge            ? (kEdge - place) / slowness
               : place > length - kEdge ? -(place - (length - kEdge)) / slowness
                                        : 0;
    };
    mydata->camera_x += float(speed(x, int(screen.width)));
    mydata->camera_y += float(speed(y, int(screen.height)));
}

bool isCustomPart(const Build_Object& object)
{
    return searchImageBuildCategory(object.object_id) == SUBCATEGORY_CUSTOM_ZONE;
}

// The first match in the list. The pointer owns nothing and holds only as long as the object stays
// in build_objects.
Build_Object* cityHall()
{
    const auto found = std::ranges::find_if(build_objects, [](const auto& object) {
        return searchImageBuildCategory(object->object_id) == SUBCATEGORY_CITYHALL;
    });
    return found == build_objects.end() ? nullptr : found->get();
}

bool isMovable(const Build_Object& object)
{
    constexpr int kFixed[] = {SUBCATEGORY_LAND, SUBCATEGORY_CITYHALL, SUBCATEGORY_EVENT,
                              SUBCATEGORY_PRODUCER};
    const int category = searchImageBuildCategory(object.object_id);
    // A site that belongs to a mission stays where it is, and so does an object whose category is
    // negative.
    return object.site_mission_id < 0 && category >= 0 &&
           std::ranges::find(kFixed, category) == std::end(kFixed);
}

Build_Object::Build_Object(int instance_id, int object_id, int x, int y, int grid_x, int grid_y, int grid_w,
                           int grid_h, int node_tag, int build_type, int work_frames, int color, int grade)
    : Build_Object_Dummy(instance_id, object_id, x, y, grid_x, grid_y, grid_w, grid_h, node_tag, build_type,
                         work_frames, color, grade),
      sprite(engine::make<engine::Sprite>("res/road/road_dummy.png"))
{
    sprite->setAnchor(0.5f, 0);
    // Ghosts carry kGhostTag and get the one sprite; everywhere else a null icon_sprite or
    // effect_sprite is expected and checked for.
    if (node_tag != kGhostTag) {
        icon_sprite = engine::make<engine::Sprite>("res/mainmenu/status_money_a.png");
        icon_sprite->setVisible(false);
        effect_sprite = engine::make<engine::Sprite>("res/effect/qz_ef_17_st_up/qz_ef_17_st_up_000.png");
        effect_sprite->setAnchor(0.5f, 0.18f);
        effect_sprite->setVisible(false);
        effect_sprite->setOpacity(0);
        effect_sprite->setAdditive(true);
    }
    // Comes last because it places the sprites made above.
    setPosition(x, y);
}

void Build_Object::setPosition(int gx, int gy)
{
    const engine::Vec2 point = fieldPointOf({gx, gy});
    // Without kFieldOffset and cut to whole pixels; the sprites get the exact point with the
    // offset.
    screen_x = int(point.x);
    screen_y = int(point.y);
    setPosition_st(point + kFieldOffset);
}

void Build_Object::setPosition_st(engine::Vec2 point)
{
    sprite->setPosition(point);
    // One check serves both, as icon and effect are made together. The icon's height grows with
    // grid_h, which keeps it above larger buildings.
    if (icon_sprite) {
        icon_sprite->setPosition(point.x, point.y + float(kTileHeight * (grid_h + 2) - 22));
        effect_sprite->setPosition(point);
    }
}

void Build_Object::setZOrder(int z)
{
    const auto put = [](engine::Sprite* picture, int depth) {
        if (picture && picture->z() != depth) { // else it would only change places with its equals
            picture->setZ(depth);
        }
    };
    put(sprite, z);
    put(icon_sprite, z + kIconRaise);
    put(effect_sprite, z + 1);
}

Build_Object& gameScene::set_buildObject_init(int instance_id, int object_id, int gx, int gy, int direction,
                                              int grade, int color)
{
    Build_Object& object = *build_objects.emplace_back(
        makeObject(instance_id, object_id, gx, gy, mydata->tag_counter++ + kGhostTag, grade, color));
    std::string picture;
    // Asks with the object's own grade and colour, which makeObject has raised to at least 1, not
    // with the parameters.
    searchImageName(picture, object_id, direction, object.grade, object.color);
    object.setTexture(picture);
    addToField(*fieldLayer, object);
    object.setZOrder(depthOfArrival(object));
    turnObject(object, direction);
    object.saved_direction = direction;
    townIndex().changed();
    return object;
}

// It waits at cell (0, 0) with no picture and isn't added to the field. The last parameter is
// ignored.
Build_Object& gameScene::set_strageObject_init(int instance_id, int object_id, int grade, int color, int)
{
    return *strage_objects.emplace_back(
        makeObject(instance_id, object_id, 0, 0, mydata->tag_counter++ + kGhostTag, grade, color));
}

bool gameScene::set_buildObject_grid_sub(int gx, int gy)
{
    const SceneMode mode = mydata->scene_mode;
    if (mode != SCENE_BUILD_CONFIRM && mode != SCENE_BUILD_PLACE && mode != SCENE_STORAGE_LIST &&
        mode != SCENE_STORAGE_ROAD) {
        return false;
    }
    // Ghosts go into a list of their own, so placeOf and the town index don't meet them.
    Build_Object& ghost =
        *building_objects_sub.emplace_back(makeObject(0, chosenObject(), gx, gy, kGhostTag, 1, 1));
    ghost.setTexture("res/road/road_ghost.png");
    addToField(*fieldLayer, ghost);
    ghost.setZOrder(kGhostZ);
    return true;
}

// Does nothing for an object that isn't in the town. If build_objects was its last owner, the
// reference is dead after the erase, so whoever still needs the object must hold a share of it
// first.
void gameScene::takeObjectOut(const Build_Object& object)
{
    const int place = placeOf(&object);
    if (place < 0) {
        return;
    }
    leaveField(object);
    if (mydata->lead.lock().get() == &object) {
        mydata->lead.reset();
    }
    build_objects.erase(build_objects.begin() + place);
    townIndex().changed();
}

std::array<const SharedList<Build_Object>*, 3> objectsOfTown()
{
    // Stands in for the list in hand in other modes, so that callers can go through three valid
    // pointers without a check. What is in hand then isn't counted as part of the town.
    static const SharedList<Build_Object> none;
    const bool comesBack = mydata->scene_mode == SCENE_STOCK_PLACE;
    return {&build_objects, &tmpstock_objects, comesBack ? &building_objects : &none};
}

int placeOf(const Build_Object* object)
{
    const auto found = std::ranges::find(build_objects, object, &std::shared_ptr<Build_Object>::get);
    return found == build_objects.end() ? -1 : int(found - build_objects.begin());
}

Build_Object* objectAt(int place)
{
    return place >= 0 && place < std::ssize(build_objects) ? build_objects[std::size_t(place)].get()
                                                           : nullptr;
}

void refreshPicture(gameScene& town, const Build_Object& object)
{
    const int type = object.build_type;
    town.setAllFieldGrid(true, mydata->grid_visible && type != BUILD_ROAD && type != BUILD_OTHER,
                         placeOf(&object));
}
