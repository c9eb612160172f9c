/*
 * Turns taps in the editing modes into a set of selected objects, marked by their moved flag, and
 * drags that set over the grid. A tap stores its cell and then selects or deselects the object
 * found there; a later drag measures the finger's way from that stored cell. Selecting keeps the
 * object's old cell and direction, and deselecting gives them back while others stay selected. All
 * of this shares the scene mode, list_index and the moved flags in build_objects, so a change to
 * one must keep the others in step.
 */
#include "engine/director.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/grid.h"
#include "records/lessons.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "scene/tutorial.h"
#include "town/objects.h"
#include "town/placing.h"
#include "town/taps.h"
#include "town/town_index.h"

#include <algorithm>
#include <functional>

// Selecting placed objects, and moving what is selected.

namespace {

constexpr int kSelectedOpacity = 128;
constexpr int kDraggedRoadZ = 2000;
constexpr engine::Color kFits{255, 255, 255}, kBlocked{255, 0, 0};

// Custom parts keep to themselves, and the lesson is about one house.
bool joinsSelection(const Build_Object& object)
{
    const bool custom = isCustomPart(object);
    // With nothing selected this finds nothing, so the first tap may start either kind of
    // selection; from then on the other kind is refused until no object is marked.
    if (std::ranges::any_of(build_objects, [custom](const auto& other) {
            return other->moved && isCustomPart(*other) != custom;
        })) {
        return false;
    }
    return lesson().waits != FOR_PICKED_HOUSE || &object == lessonHouse();
}

bool isTap()
{
    // A set design_flag lets the call through even when the camera does not rest, so tapSelection
    // must ask here before it clears the flag.
    return mynetdata->design_flag || cameraRests();
}

// Must run only on an object that isn't selected yet: a second call after a drag would overwrite
// the place that deselect goes back to. Hence both callers test moved first.
void remember(Build_Object& object)
{
    object.moved = true;
    object.saved_grid_x = object.grid_x;
    object.saved_grid_y = object.grid_y;
    object.saved_direction = object.direction;
}

// The tools stand beside the object that was tapped last.
void showSelection(gameScene& town, Build_Object& object)
{
    const engine::Vec2 point = fieldPointOf({object.grid_x, object.grid_y});
    town.setButtonPos_All(int(point.x), int(point.y));
    town.text_road_build_up_set(int(point.x), int(point.y), object.grid_x, object.grid_y, object.grid_w, true,
                                object.object_id);
    // The former mode is kept only on the way in; a second selected object would otherwise store
    // SCENE_DESIGN_SELECTED over it.
    if (mydata->scene_mode != SCENE_DESIGN_SELECTED) {
        mydata->sale_return_mode = mydata->scene_mode;
        mydata->scene_mode = SCENE_DESIGN_SELECTED;
    }
    ignoreGesture(true);
    bounce(object);
}

void select(gameScene& town, int index)
{
    TownWidgets& widgets = *town.widgets;
    Build_Object& object = *build_objects[std::size_t(index)];
    if (!object.moved) {
        remember(object);
    }
    object.sprite->setOpacity(kSelectedOpacity);
    mydata->list_index = index;
    // Goes back to the first set of buttons, so the nodes shown and hidden below must match
    // object_menu_full being false.
    mydata->design_moved = mydata->object_menu_full = false;
    showNodes({widgets.Button_design_strage, widgets.Button_design_end, widgets.Button_design_delete,
               widgets.Button_design_add},
              true);
    const int kind = searchImageBuildType(object.object_id);
    showNodes({widgets.Button_design_rotate}, kind != BUILD_ROAD && kind != BUILD_OTHER);
    showNodes({widgets.Button_design_sell, widgets.Button_design_coin, widgets.Button_design_color}, false);
    town.setAllFieldGrid(true, false, index);
    if (isCustomPart(object)) {
        showNodes({town.fieldLayer->child(TAG_CITYHALL_FRAME)}, true);
    }
    town.tutorial_check(lesson().waits == FOR_PICKED_HOUSE);
    showSelection(town, object);
    town.check_combine_all(index);
}

void deselect(gameScene& town, int index)
{
    Build_Object& object = *build_objects[std::size_t(index)];
    const auto isSelected = [](const auto& other) { return other->moved; };
    const bool editing = mydata->scene_mode == SCENE_DESIGN_SELECTED;       // else a mark was left over
    // The last object goes to build_save still marked and at its present cell; the return to the
    // saved cell below is not for it.
    if (editing && std::ranges::count_if(build_objects, isSelected) == 1) { // the last one ends it
        mydata->list_tab = std::max(mydata->list_tab, 1);
        town.build_save(false);
        return;
    }
    moveObject(object, {object.saved_grid_x, object.saved_grid_y});
    turnObject(object, object.saved_direction);
    object.moved = false;
    object.sprite->setOpacity(255);
    object.sprite->setColor(kFits);
    if (!editing) {
        mydata->list_index = -1;
        town.setAllFieldGrid(false, false, 0);
        return;
    }
    // tapSelection passes only marked objects, so the count above was at least two here. With this
    // one's flag cleared another is still set, and the search can't reach the end of the list.
    mydata->list_index = int(std::ranges::find_if(build_objects, isSelected) - build_objects.begin());
    town.setAllFieldGrid(false, false, 0);
    showSelection(town, object);
    town.check_combine_all(mydata->list_index);
}

// What is selected, those in front first, so that nobody stands in the way of the next one.
std::vector<int> inOrderOfWay(int dx, int dy)
{
    std::vector<int> selected;
    Cell way;
    for (int i = 0; i < int(build_objects.size()); ++i) {
        const Build_Object& object = *build_objects[std::size_t(i)];
        if (object.moved) {
            selected.push_back(i);
            // The way is the step still to go for the first object that isn't at its target yet;
            // one that has arrived gives (0, 0) and is passed over.
            if (way.x == 0 && way.y == 0) {
                way = {object.drag_grid_x + dx - object.grid_x, object.drag_grid_y + dy - object.grid_y};
            }
        }
    }
    // Sorts by how far each object lies along the way, farthest first. For a way of (1, 0) and
    // objects at x = 3, 4 and 5 the order is 5, 4, 3, so each one enters cells that the one before
    // has just left. Equal ones keep their list order.
    std::ranges::stable_sort(selected, std::greater{}, [way](int i) {
        const Build_Object& object = *build_objects[std::size_t(i)];
        return object.grid_x * way.x + object.grid_y * way.y;
    });
    return selected;
}

} // namespace

void tapSelection(gameScene& town, int x, int y)
{
    if (!isTap()) {
        return;
    }
    // Reading the flag also clears it, so it counts for one tap. With it set, a selected object
    // goes through select again instead of being let go, and its saved place stays as it was.
    const bool chain = std::exchange(mynetdata->design_flag, false);
    const Cell cell = cellAt({float(x), float(y)});
    // Stored even when nothing is found below, as move_object counts from this cell.
    mydata->touch_grid_x = cell.x;
    mydata->touch_grid_y = cell.y;
    int found = -1;
    townIndex().eachAt(cell, [&](int index) {
        const Build_Object& object = *build_objects[std::size_t(index)];
        // The first match wins. A selected object skips joinsSelection, so it can be tapped again
        // to let it go.
        if (found < 0 && isMovable(object) && (object.moved || joinsSelection(object))) {
            found = index;
        }
    });
    if (found < 0) {
        return;
    }
    const Build_Object& object = *build_objects[std::size_t(found)];
    // Objects with such an id are neither selected nor let go; setAllRoadSelected leaves them out
    // by the same limit.
    if (object.instance_id < kIdClientMade) {
        if (connection::get_picoobjSize() > 0) { // the indicator goes with the reply that names it
            town.setIndicator(10);
        }
    } else if (object.moved && !chain) {
        deselect(town, found);
    } else {
        select(town, found);
    }
}

// All roads that hang together with the cell, by shared edges.
void gameScene::setAllRoadSelected(int gx, int gy)
{
    std::vector<Cell> open{{gx, gy}};
    while (!open.empty()) {
        const Cell cell = open.back();
        open.pop_back();
        for (const Cell next :
             {Cell{cell.x + 1, cell.y}, {cell.x - 1, cell.y}, {cell.x, cell.y + 1}, {cell.x, cell.y - 1}}) {
            const int road = townIndex().roadAt(next);
            if (road < 0) {
                continue;
            }
            Build_Object& object = *build_objects[std::size_t(road)];
            // Marking before pushing lets each road enter the stack once at most, which ends the
            // loop even on a ring of roads. The starting cell is marked only when a newly marked
            // neighbour looks back at it: from (5, 5) the road at (6, 5) is taken first, then (5,
            // 5) from there.
            if (!object.moved && object.instance_id >= kIdClientMade) {
                remember(object);
                open.push_back(next);
            }
        }
    }
}

void gameScene::move_object(int x, int y, int, int)
{
    if (mydata->scene_mode != SCENE_DESIGN_SELECTED || mynetdata->touch_count > 0) {
        return;
    }
    mydata->design_moved = mydata->design_buttons_pending = true;
    const Cell finger = cellAt({float(x), float(y)});
    const int dx = finger.x - mydata->touch_grid_x, dy = finger.y - mydata->touch_grid_y;
    for (const int i : inOrderOfWay(dx, dy)) {
        Build_Object& object = *build_objects[std::size_t(i)];
        // The target counts from drag_grid, not from the present cell, so an object held back now
        // can catch up on a later call. Tapped at (10, 10) with the finger at (12, 9), an object
        // with drag_grid (4, 4) aims for (6, 3).
        const Cell cell{object.drag_grid_x + dx, object.drag_grid_y + dy};
        const int category = searchImageBuildCategory(object.object_id), w = object.grid_w, h = object.grid_h;
        // The selected objects never lie on each other, but may pass over the others.
        if (checkBuildGridSize_selected(cell.x, cell.y, w, h, -1, i, -1, category, true)) {
            moveObject(object, cell);
            if (object.build_type == BUILD_ROAD) {
                object.setZOrder(kDraggedRoadZ);
            }
            // This second check only picks the colour: an object may be dragged over others and
            // shows red there. One refused by the first check keeps both its cell and its colour.
            object.sprite->setColor(
                checkBuildGridSize(cell.x, cell.y, w, h, -1, i, -1, category, false) ? kFits : kBlocked);
        }
    }
    scrollAtEdges(x, y);
    hideTools(*this);
    showNodes({widgets->Button_design_combine}, false);
}

void gameScene::button_design_add_Action(engine::Widget*)
{
    if (!tutorialDone() || !isUncovered()) {
        return;
    }
    // Flips the flag and takes the new value, so the two calls below always show one set of
    // buttons and hide the other.
    const bool second = mydata->object_menu_full = !mydata->object_menu_full;
    showNodes({widgets->Button_design_end, widgets->Button_design_rotate, widgets->Button_design_strage},
              !second);
    showNodes({widgets->Button_design_sell, widgets->Button_design_coin, widgets->Button_design_color},
              second);
    // The first selected object speaks for the whole set; with none selected the category is 0,
    // which leaves the colour button alone.
    const auto first = std::ranges::find_if(build_objects, [](const auto& object) { return object->moved; });
    const int category = first == build_objects.end() ? 0 : searchImageBuildCategoryType((*first)->object_id);
    if (category == 4 || category == 5 || category == 8 || category == 9) { // these have one colour
        // Has to follow the call that shows the second set, which would bring the button back.
        showNodes({widgets->Button_design_color}, false);
    }
}
