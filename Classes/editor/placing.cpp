/*
 * Puts new, stored or parked objects in hand and moves them until they are confirmed. takeInHand
 * finds a cell and hands the object to addPending, which appends it to building_objects; the last
 * entry there is the object in hand, and dragObject and pendingFits rely on that. Drags are
 * counted in cells from the start of the touch. The tools around the object are placed from the
 * camera and zoom, then kept inside the screen.
 */
#include "editor/placing.h"

#include "editor/edit.h"
#include "engine/actions.h"
#include "engine/director.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/lessons.h"
#include "records/mission_records.h"
#include "records/scene_data.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/steps.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "town/objects.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

constexpr int kPendingOpacity = 128;
constexpr engine::Color kFits{255, 255, 255}, kBlocked{255, 0, 0};
constexpr float kMostHidden = 0.4f; // of a picture that is still in sight

// Where the tools stand around the object's cell, in pixels of the screen.
struct ToolPlace
{
    // A pointer to a member, so one table serves any TownWidgets; the button it leads to may be
    // null.
    engine::Button* TownWidgets::*tool;
    float dx, dy;
};
constexpr ToolPlace kTools[] = {
    {&TownWidgets::Button_design_end, -100, -40},    {&TownWidgets::Button_design_rotate, 35, -40},
    {&TownWidgets::Button_design_delete, -35, -40},  {&TownWidgets::Button_design_strage, -35, -40},
    {&TownWidgets::Button_design_add, 100, -40},     {&TownWidgets::Button_design_sell, -100, -40},
    {&TownWidgets::Button_design_color, 35, -40},    {&TownWidgets::Button_design_coin, -35, -40},
    {&TownWidgets::Button_design_color1, -100, 120}, {&TownWidgets::Button_design_color2, -35, 140},
    {&TownWidgets::Button_design_color3, 35, 140},   {&TownWidgets::Button_design_color4, 100, 120},
    {&TownWidgets::Button_design_combine, -165, -40}};
constexpr float kLabelHeight = 120, kToolRadius = 32, kStatusBar = 64, kHomeButton = 76;

// In front of everything that stands.
int placingDepth(Cell cell)
{
    // A step in y weighs 48 and a step in x weighs 1, so nearer cells are drawn later. Cell 10, 20
    // gives 28 * 48 + 2048 - 10 = 3382, and cell 10, 19 gives 3430.
    return (48 - cell.y) * 48 + 2048 - cell.x;
}

void moveTo(Build_Object& object, Cell cell)
{
    object.grid_x = cell.x;
    object.grid_y = cell.y;
    object.setPosition(cell.x, cell.y);
    object.setZOrder(placingDepth(cell));
}

// The farthest that the shown tools reach from the object's cell.
engine::Rect reachOfTools(const TownWidgets& widgets)
{
    // Starting from zero keeps the object's own cell inside the rectangle. With only the end,
    // delete and rotate tools shown, it reaches from -132 to 67 across and from -72 to 0 in
    // height.
    float left = 0, right = 0, bottom = 0, top = 0;
    for (const ToolPlace& place : kTools) {
        if (const engine::Button* tool = widgets.*place.tool; tool && tool->visible()) {
            left = std::min(left, place.dx - kToolRadius);
            right = std::max(right, place.dx + kToolRadius);
            bottom = std::min(bottom, place.dy - kToolRadius);
            top = std::max(top, place.dy + kToolRadius);
        }
    }
    return {left, bottom, right - left, top - bottom};
}

// They stay on the screen and clear of its bars, wherever the object is.
engine::Vec2 withinReach(const TownWidgets& widgets, engine::Vec2 place)
{
    const engine::Size screen = engine::director().visibleSize();
    const engine::Rect tools = reachOfTools(widgets);
    // The offsets of the rectangle are negative or zero, so subtracting them leaves room on the
    // left and below. With the three tools above and a screen 640 wide, x stays between 132 and
    // 497. The screen must be larger than tools and bars together, since clamp needs its lower
    // bound not to exceed the upper one.
    return {std::clamp(place.x, -tools.x, screen.width - kHomeButton - tools.width - tools.x),
            std::clamp(place.y, -tools.y, screen.height - kStatusBar - tools.height - tools.y)};
}

// Whether it would vanish there behind something taller.
bool isHidden(const Build_Object& object, Cell cell)
{
    // The picture is only imagined at the cell, centred on its foot point; the sprite itself
    // doesn't move.
    engine::Rect picture = object.sprite->box();
    const engine::Vec2 foot = fieldPointOf(cell) + kFieldOffset;
    picture.x = foot.x - picture.width / 2;
    picture.y = foot.y;
    return std::ranges::any_of(build_objects, [&](const auto& other) {
        // Only objects with smaller coordinates than the far edges of this one can cover it. Each
        // is judged alone, so two that cover 30 percent each don't count as hiding it.
        const bool inFront = other->grid_x < cell.x + object.grid_w && other->grid_y < cell.y + object.grid_h;
        const engine::Rect over = inFront ? common(picture, other->sprite->box()) : engine::Rect{};
        return over.width * over.height > kMostHidden * picture.width * picture.height;
    });
}

// The nearest one; where something would hide it, rather one close by in sight. The lessons have places of
// their own.
bool findPlace(Cell& cell, const Build_Object& object, std::span<const Cell> offsets)
{
    const int w = object.grid_w, h = object.grid_h, subcategory = searchImageBuildCategory(object.object_id);
    if (!findFreeCell(cell.x, cell.y, w, h, subcategory, offsets)) {
        return false;
    }
    // The second search starts from the free cell just found and uses offset_grid_xy, whatever
    // offsets the caller gave. Its result isn't needed, because a hidden cell is still a place.
    if (tutorialDone() && isHidden(object, cell)) {
        findFreeCell(cell.x, cell.y, w, h, subcategory, offset_grid_xy,
                     [&](Cell place) { return !isHidden(object, place); });
    }
    return true;
}

} // namespace

Cell middleCell()
{
    const engine::Size screen = engine::director().visibleSize();
    return cellAt({screen.width / 2, screen.height / 2});
}

bool canTurn(const Build_Object& object)
{
    return object.build_type != BUILD_ROAD && object.build_type != BUILD_OTHER;
}

std::shared_ptr<Build_Object> newObject(int object_id, int instance_id, int color, int grade)
{
    const engine::Size size = searchImageGridSize(object_id);
    // The counter gives each new object its own tag, counted from kGhostTag. The cell is 0, 0
    // until the object is placed.
    auto object = std::make_shared<Build_Object>(instance_id, object_id, 0, 0, 0, 0, int(size.width),
                                                 int(size.height), mydata->tag_counter++ + kGhostTag,
                                                 searchImageBuildType(object_id), 0, color, grade);
    std::string picture;
    searchImageName(picture, object_id, 0, grade, color);
    object->setTexture(picture);
    return object;
}

void addPending(gameScene& town, const std::shared_ptr<Build_Object>& object, Cell cell)
{
    building_objects.push_back(object);
    addToField(*town.fieldLayer, *object);
    object->sprite->setOpacity(kPendingOpacity);
    moveTo(*object, cell);
}

void takeInHand(gameScene& town, const std::shared_ptr<Build_Object>& object, Cell nearest,
                std::span<const Cell> offsets)
{
    TownWidgets& widgets = *town.widgets;
    Cell cell = nearest;
    // The flag is only set here, never cleared; a caller that allows a start without room has to
    // clear it afterwards.
    if (!findPlace(cell, *object, offsets)) {
        mydata->no_free_cell = true;
    }
    // Makes the object's own cell the reference from which dragObject counts the finger's way.
    mydata->touch_grid_x = cell.x;
    mydata->touch_grid_y = cell.y;
    addPending(town, object, cell);
    town.build_view_adjust(cell.x, cell.y);

    mydata->design_moved = mydata->object_menu_full = false;
    showNodes({widgets.Button_design_strage, widgets.text_road_build_up}, false);
    showNodes({widgets.Button_design_end, widgets.Button_design_delete}, true);
    showNodes({widgets.Button_design_rotate}, canTurn(*object));
}

bool pendingFits()
{
    if (building_objects.empty()) {
        return false;
    }
    const Build_Object& object = *building_objects.back();
    // The object's own index in building_objects is passed along, where returnParked passes -1 for
    // an object that is in no list.
    return checkBuildGridSize(object.grid_x, object.grid_y, object.grid_w, object.grid_h,
                              int(building_objects.size()) - 1, -1, -1,
                              searchImageBuildCategory(object.object_id), false);
}

void dragObject(gameScene& town, int x, int y, bool fromStock)
{
    if (building_objects.empty()) {
        return;
    }
    Build_Object& object = *building_objects.back();
    const Cell finger = cellAt({float(x), float(y)});
    // Keeps the distance between finger and object. With the origin at 10, the touch at 12 and the
    // finger now at 15, the object goes to 13 and doesn't jump under the finger.
    const Cell cell{mydata->drag_origin_x + finger.x - mydata->touch_grid_x,
                    mydata->drag_origin_y + finger.y - mydata->touch_grid_y};
    // Outside the stock, a cell that check_grid_space refuses leaves the object where it was,
    // while the map may still scroll.
    if (fromStock || check_grid_space(cell.x, cell.y, object.grid_w, object.grid_h,
                                      searchImageBuildCategory(object.object_id))) {
        moveTo(object, cell);
        // Has to come after moveTo, because pendingFits tests the cell that the object has now.
        object.sprite->setColor(pendingFits() ? kFits : kBlocked);
    }
    if (fromStock) {
        scrollAtEdges(x, y, 1);
        return;
    }
    scrollAtEdges(x, y);
    // The tools would trail behind the finger, so they are hidden during the drag and marked as
    // pending.
    mydata->design_buttons_pending = true;
    hideTools(town);
    showNodes({town.widgets->Button_design_combine}, false);
}

void bounce(Build_Object& object)
{
    // Stretched in height to 1.2 and then back to 1, so the sprite ends at its normal scale.
    object.sprite->run(engine::easeBounceOut(
        engine::sequence({engine::scaleTo(0.2f, 1.0f, 1.2f), engine::scaleTo(0.4f, 1.0f, 1.0f)})));
}

// From the confirmation of the list's entry to the object in hand.
void gameScene::select_buildObject(int, int)
{
    if (!isFreeOf(BLOCK_START)) {
        return;
    }
    const int object_id = chosenEntry();
    if (mydata->scene_mode == SCENE_BUILD_CONFIRM && object_id > 0) {
        const int kind = searchImageBuildType(object_id);
        mydata->place_kind = kind == BUILD_ROAD || kind == BUILD_OTHER ? PLACE_ROAD_LINE : PLACE_OBJECT;
        if (mydata->place_kind == PLACE_ROAD_LINE) {
            setOneMissionTenma(GUIDE_ROADS);
            startRoadLine(*this);
        } else {
            // With only the object id given, newObject fills in instance id 0, colour 1 and grade
            // 1.
            takeInHand(*this, newObject(object_id), middleCell());
            check_combine_all(0);
        }
        beginEdit(SCENE_BUILD_PLACE);
    }
    check_build_cancel();
}

void gameScene::move_building_object(int x, int y, int, int)
{
    if (mydata->scene_mode == SCENE_BUILD_PLACE && lesson().allows(MAY_DRAG)) {
        dragObject(*this, x, y);
    }
}

void gameScene::setButtonPos_All(int ax, int ay)
{
    const engine::Size screen = engine::director().visibleSize();
    // From the field to the screen: add the camera, scale by the zoom, then count from the middle.
    // At field x 200, camera -150, zoom 2 and width 640 this gives 50 * 2 + 320 = 420.
    const engine::Vec2 base = withinReach(
        *widgets, (engine::Vec2{float(ax), float(ay)} + engine::Vec2{mydata->camera_x, mydata->camera_y}) *
                          mydata->zoom +
                      engine::Vec2{screen.width / 2, screen.height / 2});
    // Hidden tools are moved too, but only the shown ones decide how far the base is pushed
    // inwards. After a tool is shown or hidden the positions have to be set again.
    for (const ToolPlace& place : kTools) {
        if (engine::Button* tool = (*widgets).*place.tool) {
            tool->setPosition(base + engine::Vec2{place.dx, place.dy});
        }
    }
    if (widgets->text_road_build_up) {
        widgets->text_road_build_up->setPosition(base.x,
                                                 std::min(base.y + kLabelHeight, screen.height - kStatusBar));
    }
}

void gameScene::build_view_adjust(int gx, int gy)
{
    // The camera is the negative of the point that should be in the middle, here one tile height
    // above the cell. limitCamera may then pull it back at the edge of the map.
    const engine::Vec2 point = fieldPointOf({gx, gy});
    mydata->camera_x = -point.x;
    mydata->camera_y = -(point.y + kTileHeight);
    limitCamera();
}
