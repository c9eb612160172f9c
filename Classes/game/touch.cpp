/*
 * Turns finger events into taps, drags, scrolling and zooming. A first finger goes through grab()
 * and beginGesture(), which store where object and camera started; moves go to drag() for one
 * finger or pinch() for two; lift() ends the gesture when the last finger is gone. touchCount and
 * trackedVectors carry the fingers from event to event. A second finger calls ignoreGesture(true),
 * and lift() takes that back when no finger is left.
 */
#include "editor/edit.h"
#include "editor/list_window.h"
#include "editor/placing.h"
#include "records/build_object.h"
#include "records/grid.h"
#include "records/lessons.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "town/harvest.h"
#include "town/objects.h"
#include "widgets/layout_helpers.h"

#include <cmath>
#include <cstdlib>

namespace {

constexpr int kHoldFrames = 5;        // before a drag may move objects
// Spreading the fingers by 150 adds 0.5.
constexpr float kPinchPerZoom = 300;  // finger travel that changes the zoom by 1
// The lower limit is fitted to the screen by calcScreenScaleHeight(); the upper one is used as it
// is.
constexpr float kLowestZoom = 0.312f; // on the screen of the design
constexpr float kHighestZoom = 1.5f;

struct Point
{
    int x, y;
};

Point whole(engine::Vec2 point)
{
    return {int(point.x), int(point.y)};
}

bool isTracked(int id)
{
    return id >= 0 && id < int(trackedVectors.size());
}

Point tracked(int id)
{
    return isTracked(id) ? whole(trackedVectors[std::size_t(id)]) : Point{0, 0};
}

// Looks at slots 0 and 1 whether or not both fingers are down, so the result means something only
// with two.
float fingerDistance()
{
    const engine::Vec2 apart = trackedVectors[0] - trackedVectors[1];
    return std::hypot(apart.x, apart.y);
}

// A flag stands above its cell, so it is caught from the cells around and from those behind.
bool nearFlag(Cell cell, int flag_x, int flag_y)
{
    // For a flag at 10, 10 the cells 9, 11 and 12, 13 hit, while 12, 10 and 8, 8 miss.
    const int dx = cell.x - flag_x, dy = cell.y - flag_y;
    return (std::abs(dx) <= 1 && std::abs(dy) <= 1) || ((dx == 2 || dx == 3) && (dy == 2 || dy == 3));
}

bool drawsRoad()
{
    return mydata->place_kind == PLACE_ROAD_LINE &&
           (mydata->scene_mode == SCENE_BUILD_PLACE || mydata->scene_mode == SCENE_STORAGE_ROAD);
}

// What the finger takes hold of.
void grab(gameScene& town, int x, int y)
{
    const Cell cell = cellAt({float(x), float(y)});
    const auto grabFrom = [&](int origin_x, int origin_y) {
        mydata->drag_origin_x = origin_x;
        mydata->drag_origin_y = origin_y;
    };
    const auto touchCell = [&] {
        mydata->touch_grid_x = cell.x;
        mydata->touch_grid_y = cell.y;
    };
    const SceneMode mode = mydata->scene_mode;
    if (drawsRoad()) {
        mydata->drag_active = true;
        // The start flag is tried first, so it wins where both are in reach. The end flag counts
        // only once it has been set.
        if (nearFlag(cell, mydata->flag_start_x, mydata->flag_start_y)) {
            mydata->drag_flag = FLAG_START;
            grabFrom(mydata->flag_start_x, mydata->flag_start_y);
            touchCell();
        } else if (mydata->flag_end_set == 1 && nearFlag(cell, mydata->flag_end_x, mydata->flag_end_y)) {
            mydata->drag_flag = FLAG_END;
            grabFrom(mydata->flag_end_x, mydata->flag_end_y);
            touchCell();
            town.set_flag_build_drag_object(FLAG_END);
        } else {
            mydata->drag_active = false;
        }
    } else if (const Build_Object* object = objectInHand()) {
        // If this is false the object stays where it is, and drag() goes on to scrolling.
        mydata->drag_active = holdsObject(x, y);
        touchCell();
        grabFrom(object->grid_x, object->grid_y);
        // Each selected object keeps its own start cell, so a group can move together.
        for (Build_Object* selected : selection()) {
            selected->drag_grid_x = selected->grid_x;
            selected->drag_grid_y = selected->grid_y;
        }
    } else if (mode == SCENE_PARKING) {
        touchCell();
        town.select_tmpDragObject(x, y);
    }
}

void beginGesture(gameScene& town, int x, int y)
{
    mydata->touch_start_x = x;
    mydata->touch_start_y = y;
    // drag() works out the camera from these starts, not from its last position.
    mydata->camera_start_x = mydata->camera_x;
    mydata->camera_start_y = mydata->camera_y;
    mydata->pulled_x = mydata->pulled_y = 0;
    mynetdata->touch_count = kHoldFrames;
    town.select_itemObject(x, y);
}

void drag(gameScene& town, engine::Vec2 location, int px, int py)
{
    const auto [x, y] = whole(location);
    const SceneMode mode = mydata->scene_mode;
    if (mydata->drag_active) {
        if (drawsRoad()) {
            town.move_flag(x, y, px, py, mydata->drag_flag);
            if (mydata->flag_end_set == 1) {
                town.set_flag_build_drag_object(mydata->drag_flag);
            }
            showNodes({town.widgets->Button_design_end, town.widgets->Button_design_delete,
                       town.widgets->Button_design_combine},
                      false);
            return;
        }
        switch (mode) {
        case SCENE_DESIGN_SELECTED:
            return town.move_object(x, y, px, py);
        case SCENE_STOCK_PLACE:
            return town.move_tmpstockObject(x, y, px, py);
        case SCENE_STORAGE_PLACE:
            return town.move_strageObject(x, y, px, py);
        case SCENE_BUILD_PLACE:
            return town.move_building_object(x, y, px, py);
        case SCENE_PARKING:
            return town.move_tmpObject(x, y, px, py);
        // Other modes have nothing to move here and go on to scrolling below.
        default:
            break;
        }
    }
    // A finger on an open list neither picks an item nor moves the camera.
    const bool overList = isListMode(true) && town.checkPanelTouch(x, y);
    if (!overList && isSwiping()) {
        town.select_itemObject(x, y);
    } else if (!overList) {
        // Screen distance becomes town distance: from 100 to 160 at zoom 0.5 gives 120. Counting
        // from the start of the touch keeps rounding errors from adding up.
        mydata->pulled_x = (location.x - float(mydata->touch_start_x)) / mydata->zoom;
        mydata->pulled_y = (location.y - float(mydata->touch_start_y)) / mydata->zoom;
        mydata->camera_x = mydata->camera_start_x + mydata->pulled_x;
        mydata->camera_y = mydata->camera_start_y + mydata->pulled_y;
    }
    if (mode == SCENE_PLAY || mode == SCENE_DESIGN) {
        mydata->field_touched = 1;
    }
}

// An event carries only the fingers that moved, so the distance is compared with the one after the last
// event.
void pinch(gameScene& town)
{
    const float distance = fingerDistance();
    const float zoom = mydata->zoom + (distance - town.pinch_distance) / kPinchPerZoom;
    // Stored even when the zoom is at its limit, so turning the fingers back takes effect at once
    // instead of first making up the excess.
    town.pinch_distance = distance;
    mydata->zoom = std::fmin(std::fmax(zoom, calcScreenScaleHeight(kLowestZoom)), kHighestZoom);
}

void tapTown(gameScene& town, int x, int y)
{
    // The order decides who gets the tap: an item before a person, and both before the buildings.
    // A swipe taps nothing.
    if (isSwiping() || town.select_itemObject(x, y) || town.select_peopleObject(x, y)) {
        return;
    }
    town.select_buildObject(x, y);
    town.select_designObject(x, y);
}

// They are hidden while an object is dragged.
void restoreDesignButtons(gameScene& town)
{
    TownWidgets& widgets = *town.widgets;
    const Build_Object* object = objectInHand();
    // The exchange comes first, so the pending flag is used up even when no object is in hand.
    if (!std::exchange(mydata->design_buttons_pending, false) || !object) {
        return;
    }
    showNodes({widgets.Button_design_end, widgets.Button_design_delete}, true);
    showNodes({widgets.Button_design_rotate}, canTurn(*object));
    showNodes({widgets.Button_design_add, widgets.Button_design_strage}, false);
    mydata->object_menu_full = false;
    town.check_combine_all(placeOf(object));
}

// A finger that was taken away ends what it did, but taps nothing.
void endGesture(gameScene& town, int x, int y, bool taps)
{
    if (mydata->scene_mode == SCENE_PARKING) {
        taps ? town.tmp_drag_after(x, y) : dropParking();
    } else {
        // list_took_tap stays set until all fingers are up, so a tap used by a list does not also
        // hit the town behind it.
        if (taps && !town.list_took_tap) {
            tapLists(town, x, y);
            tapTown(town, x, y);
        }
        // Runs for cancelled touches too, so that they leave no stroke open and no buttons hidden.
        endStroke();
        restoreDesignButtons(town);
    }
    if (drawsRoad()) {
        showNodes({town.widgets->Button_design_end, town.widgets->Button_design_delete}, true);
    }
    mydata->drag_active = false;
}

void lift(gameScene& town, const engine::Touches& touches, bool taps)
{
    // The whole event is subtracted before the loop, so if the last two fingers lift together the
    // count is 0 for both and endGesture() runs once for each.
    town.touchCount -= int(touches.size());
    if (!isCombining()) {
        for (const engine::Touch& touch : touches) {
            if (town.touchCount <= 0) {
                // The place comes from trackedVectors, as last stored by a begin or a move, so
                // these must not be emptied before the loop is done.
                const Point point = tracked(touch.id);
                endGesture(town, point.x, point.y, taps);
            }
        }
    }
    // Also reached while combining. A count below zero, from a lift whose begin was not counted,
    // is set right here.
    if (town.touchCount < 1) {
        town.touchCount = 0;
        ignoreGesture(false);
        town.list_took_tap = false;
        trackedVectors = {};
        trackedPreVectors = {};
        mydata->field_touched = 0;
    }
}

} // namespace

void gameScene::onTouchesBegan(const engine::Touches& touches)
{
    touchCount += int(touches.size());
    for (const engine::Touch& touch : touches) {
        if (isTracked(touch.id)) {
            trackedVectors[std::size_t(touch.id)] = trackedPreVectors[std::size_t(touch.id)] = touch.location;
        }
    }
    // Fingers are counted and tracked even now, so that lift() comes out right.
    if (isCombining()) {
        ignoreGesture(true);
        return;
    }
    if (touchCount > 1) { // ends the drag of the first one
        ignoreGesture(true);
        dropParking();
        mydata->drag_active = false;
    }
    if (mydata->scene_mode == SCENE_PLAY || mydata->scene_mode == SCENE_DESIGN) {
        mydata->field_touched = 1;
    }
    // Taken anew with every finger, so the first pinch is measured from where the fingers are now
    // and the zoom does not jump.
    pinch_distance = fingerDistance();
    if (touchCount == 1 && isFreeOf(BLOCK_GESTURE) && !touches.empty()) {
        const Point point = whole(touches.front().location);
        mydata->touch_last_x = point.x;
        mydata->touch_last_y = point.y;
        grab(*this, point.x, point.y);
        beginGesture(*this, point.x, point.y);
    }
}

void gameScene::onTouchesMoved(const engine::Touches& touches)
{
    if (isCombining()) {
        return;
    }
    for (const engine::Touch& touch : touches) {
        if (isTracked(touch.id)) {
            trackedVectors[std::size_t(touch.id)] = touch.location;
            trackedPreVectors[std::size_t(touch.id)] = touch.previous;
        }
    }
    if (touchCount == 1 && isFreeOf(BLOCK_GESTURE)) {
        for (const engine::Touch& touch : touches) {
            const Point point = whole(touch.location), before = whole(touch.previous);
            // Positions are compared as whole numbers: from 10.2 to 10.8 nothing happens.
            if (point.x == mydata->touch_last_x && point.y == mydata->touch_last_y) {
                return;
            }
            drag(*this, touch.location, before.x, before.y);
            mydata->touch_last_x = point.x;
            mydata->touch_last_y = point.y;
        }
    } else if (touchCount == 2) {
        // Set even when the lesson forbids zooming.
        ignoreGesture(true);
        if (lesson().allows(MAY_ZOOM)) {
            pinch(*this);
        }
    }
}

void gameScene::onTouchesEnded(const engine::Touches& touches)
{
    lift(*this, touches, true);
}

void gameScene::onTouchesCancelled(const engine::Touches& touches)
{
    lift(*this, touches, false);
}

// The editing modes always show the open land.
void gameScene::view_update()
{
    mydata->view_mode = mydata->scene_mode;
    switch (mydata->scene_mode) {
    case SCENE_DESIGN_SELECTED:
    case SCENE_BUILD_PLACE:
    case SCENE_STORAGE_PLACE:
    case SCENE_STORAGE_ROAD:
    case SCENE_STOCK_PLACE:
        for (const auto& tile : view_grid_objects) {
            // Tiles that have not moved keep the visibility they have.
            if (tile->moved) {
                tile->sprite->setVisible(true);
            }
        }
        overlay_synced = false;
        break;
    default:
        break;
    }
}
