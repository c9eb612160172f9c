/*
 * Marks placed objects as selected and moves them together under the finger. tapSelection finds
 * the object under a tap and hands it to selectObject or deselect; takeLead then makes one of the
 * selected objects the lead and sets the selection mode. remember stores place and direction when
 * an object is marked, so that deselect can put it back and saving can see what changed. While
 * dragging, objects may overlap others and are only coloured; saveDesign checks the space again.
 */
#include "editor/edit.h"
#include "editor/placing.h"
#include "editor/taps.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/grid.h"
#include "records/lessons.h"
#include "records/player_state.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/steps.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "scene/tutorial.h"
#include "town/objects.h"
#include "town/town_index.h"

#include <algorithm>

// Selecting placed objects, and moving what is selected.

namespace {

constexpr int kSelectedOpacity = 128;
constexpr int kDraggedRoadZ = 2000;
constexpr engine::Color kFits{255, 255, 255}, kBlocked{255, 0, 0};

// Custom parts keep to themselves, and the lesson is about one house.
bool joinsSelection(const Build_Object& object)
{
    const bool custom = isCustomPart(object);
    // One marked object of the other kind is enough to refuse. With nothing marked yet, either
    // kind may start a selection.
    if (std::ranges::any_of(build_objects, [custom](const auto& other) {
            return other->moved && isCustomPart(*other) != custom;
        })) {
        return false;
    }
    // During that lesson only the lesson's own house gets through, and it is compared by address,
    // not by id.
    return lesson().waits != FOR_PICKED_HOUSE || &object == lessonHouse();
}

void remember(Build_Object& object)
{
    object.moved = true;
    object.saved_grid_x = object.grid_x;
    object.saved_grid_y = object.grid_y;
    object.saved_direction = object.direction;
}

// The tools stand beside the object that was tapped last.
void takeLead(gameScene& town, Build_Object& object)
{
    // A weak reference, so being the lead doesn't keep an object alive once the town has let go of
    // it.
    mydata->lead = object.weak_from_this();
    beginEdit(SCENE_DESIGN_SELECTED);
    ignoreGesture(true);
    bounce(object);
    town.check_combine_all(placeOf(&object));
}

void deselect(gameScene& town, Build_Object& object)
{
    const bool editing = mydata->scene_mode == SCENE_DESIGN_SELECTED; // else a mark was left over
    if (editing && selection().size() == 1) {                         // the last one ends it
        town.build_save(false);
        return;
    }
    // Letting go undoes the move: an object picked up at (4,4) and dragged to (9,2) returns to
    // (4,4) with its old direction.
    moveObject(object, {object.saved_grid_x, object.saved_grid_y});
    turnObject(object, object.saved_direction);
    object.moved = false;
    object.sprite->setOpacity(255);
    object.sprite->setColor(kFits);
    town.setAllFieldGrid(false, false, 0);
    if (editing) {
        // The case of a single object has left above, so another one is there to take the lead.
        // This one's mark must be off by now, or it might be chosen again.
        takeLead(town, *selectedObject());
    }
}

void showWhatFits()
{
    // This is colour only. A red object can still be dragged on, and saving is what refuses it.
    for (const Build_Object* object : selection()) {
        object->sprite->setColor(standsFree(*object) ? kFits : kBlocked);
    }
}

} // namespace

bool standsFree(const Build_Object& object)
{
    // Passes the object's own place, where canBeLaid passes -1 for a ghost, as this object already
    // belongs to the town.
    return checkBuildGridSize(object.grid_x, object.grid_y, object.grid_w, object.grid_h, -1,
                              placeOf(&object), -1, searchImageBuildCategory(object.object_id), false);
}

void selectObject(gameScene& town, Build_Object& object)
{
    TownWidgets& widgets = *town.widgets;
    // Remembering a marked object again would overwrite its saved place with the present one, and
    // deselect could no longer take it back.
    if (!object.moved) {
        remember(object);
    }
    object.sprite->setOpacity(kSelectedOpacity);
    mydata->design_moved = mydata->object_menu_full = false;
    showNodes({widgets.Button_design_strage, widgets.Button_design_end, widgets.Button_design_delete,
               widgets.Button_design_add},
              true);
    showNodes({widgets.Button_design_rotate}, canTurn(object));
    showNodes({widgets.Button_design_sell, widgets.Button_design_coin, widgets.Button_design_color}, false);
    town.setAllFieldGrid(true, false, placeOf(&object));
    if (isCustomPart(object)) {
        showNodes({town.fieldLayer->child(TAG_CITYHALL_FRAME)}, true);
    }
    town.tutorial_check(lesson().waits == FOR_PICKED_HOUSE);
    takeLead(town, object);
}

void tapSelection(gameScene& town, int x, int y)
{
    if (!cameraRests()) {
        return;
    }
    Build_Object* object = objectUnder({float(x), float(y)}, [](const Build_Object& other) {
        // Marked objects skip the joining rule, so that a second tap can let go of them.
        return isMovable(other) && (other.moved || joinsSelection(other));
    });
    if (!object) {
        return;
    }
    if (awaitsNumber(town, *object)) {
        return;
    }
    if (object->moved) {
        deselect(town, *object);
    } else {
        selectObject(town, *object);
    }
}

// All roads that hang together with the cell, by shared edges.
void gameScene::setAllRoadSelected(int gx, int gy)
{
    // A search with a stack of cells. From (5,5) with roads on (6,5) and (7,5), the first is
    // marked and pushed, and it then leads to the second.
    std::vector<Cell> open{{gx, gy}};
    while (!open.empty()) {
        const Cell cell = open.back();
        open.pop_back();
        for (const Cell next :
             {Cell{cell.x + 1, cell.y}, {cell.x - 1, cell.y}, {cell.x, cell.y + 1}, {cell.x, cell.y - 1}}) {
            Build_Object* road = townIndex().roadAt(next);
            // The mark also shows what has been visited, so a ring of roads doesn't go round for
            // ever. A road that is refused here isn't pushed and so doesn't pass the search on.
            if (road && !road->moved && road->instance_id >= kIdClientMade) {
                remember(*road);
                open.push_back(next);
            }
        }
    }
}

// They move as one: a step that one of them can't take nobody takes. Others may lie in the way meanwhile.
void gameScene::move_object(int x, int y, int, int)
{
    if (mydata->scene_mode != SCENE_DESIGN_SELECTED || mynetdata->touch_count > 0) {
        return;
    }
    mydata->design_moved = mydata->design_buttons_pending = true;
    const Cell finger = cellAt({float(x), float(y)});
    // Steps count from the cells at the start of the drag, not from the present ones, so repeated
    // events don't add up: from 10, a finger going from 4 to 6 gives 12 each time.
    const int dx = finger.x - mydata->touch_grid_x, dy = finger.y - mydata->touch_grid_y;
    const std::vector<Build_Object*> selected = selection();
    if (std::ranges::all_of(selected, [&](const Build_Object* object) {
            return check_grid_space(object->drag_grid_x + dx, object->drag_grid_y + dy, object->grid_w,
                                    object->grid_h, searchImageBuildCategory(object->object_id));
        })) {
        for (Build_Object* object : selected) {
            moveObject(*object, {object->drag_grid_x + dx, object->drag_grid_y + dy});
            if (object->build_type == BUILD_ROAD) {
                object->setZOrder(kDraggedRoadZ);
            }
        }
        // Waits until the whole group has moved. Halfway through, an object could be measured
        // against the old place of another one.
        showWhatFits();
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
    // Each press swaps the two sets of buttons: the flag set shows sell, coin and colour, the flag
    // cleared the usual tools.
    const bool second = mydata->object_menu_full = !mydata->object_menu_full;
    const Build_Object* first = selectedObject();
    showNodes({widgets->Button_design_end, widgets->Button_design_strage}, !second);
    showNodes({widgets->Button_design_rotate}, !second && (!first || canTurn(*first)));
    showNodes({widgets->Button_design_sell, widgets->Button_design_coin, widgets->Button_design_color},
              second);
    if (widgets->Button_design_color) { // a locked one still tells what it wants
        widgets->Button_design_color->setBright(UnlockCheck(ACTION_COLOR));
    }
    // Has to follow the calls above, as it takes back the colour button for a building that has no
    // other colours.
    if (first && !hasColors(first->object_id)) {
        showNodes({widgets->Button_design_color}, false);
    }
}
