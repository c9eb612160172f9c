/*
 * Keeps track of what is being edited and brings the town back to rest when an edit ends.
 * beginEdit notes in list_mode where to return, and endEdit undoes unsaved moves, empties the
 * hand, drops the selection and then changes scene_mode. The selection is the moved flag on the
 * objects in build_objects, while new objects wait in building_objects; objectInHand picks between
 * the two by mode.
 */
#include "editor/edit.h"

#include "editor/placing.h"
#include "engine/lifetime.h"
#include "records/scene_data.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/steps.h"
#include "town/objects.h"
#include "town/town_changes.h"

#include <algorithm>

namespace {

// Reads the mode that is being left, so beginEdit has to call it before scene_mode changes. From
// SCENE_BUILD_CONFIRM with list_big set, a road line leads back to SCENE_DESIGN and anything else
// to SCENE_PLAY.
SceneMode wayBack()
{
    switch (mydata->scene_mode) {
    case SCENE_PLAY: // a long press
        return SCENE_DESIGN;
    case SCENE_BUILD_LIST:
    case SCENE_BUILD_CONFIRM:
        if (!mydata->list_big) {
            return SCENE_BUILD_LIST;
        }
        return mydata->place_kind == PLACE_ROAD_LINE ? SCENE_DESIGN : SCENE_PLAY;
    case SCENE_STORAGE_CONFIRM:
        return SCENE_STORAGE_LIST;
    default:
        return mydata->scene_mode;
    }
}

void putBack(gameScene& town)
{
    dropParking();
    removeRoadLine(town);
    // The list is emptied before the loop, so leaveField and parkAgain already find
    // building_objects empty.
    for (const auto& object : std::exchange(building_objects, {})) {
        leaveField(*object);
        if (mydata->scene_mode == SCENE_STOCK_PLACE) {
            parkAgain(object);
        }
    }
    if (mydata->design_moved || mydata->design_rotated) {
        town.removeBuildObjects();
    }
}

} // namespace

void beginEdit(SceneMode mode)
{
    // Beginning the same mode again changes nothing, so the way back isn't overwritten.
    if (mydata->scene_mode != mode) {
        mydata->list_mode = wayBack();
        mydata->scene_mode = mode;
    }
}

void endEdit(gameScene& town, SceneMode next)
{
    if (town.isVisit()) {
        mydata->scene_mode = next;
        return;
    }
    // Has to run before deselectAll and before the mode changes: it restores the selected objects
    // and asks whether the old mode was SCENE_STOCK_PLACE.
    putBack(town);
    deselectAll();
    mydata->scene_mode = next;
    mydata->list_index = -1;
    mydata->lead.reset();
    mydata->drag_active = mydata->design_buttons_pending = false;
    showNodes({town.fieldLayer->child(TAG_CITYHALL_FRAME)}, false);
    hideTools(town);
    if (next == SCENE_PLAY) {
        returnParked(town);
    } else {
        town.set_listSize(0);
    }
    town.setAllFieldGrid(false, false, 0);
    // With the new mode set and no object named, this clears old marks and the button, and in
    // SCENE_DESIGN marks anew what can be rebuilt.
    town.check_combine_all(-1);
    showButtons(town);
}

void endEdit(gameScene& town)
{
    endEdit(town, mydata->list_mode);
}

void endEditOfRest(gameScene& town)
{
    // Copied first, because endEdit deselects everything. The objects are selected again only if
    // the edit ends in SCENE_DESIGN.
    const std::vector<Build_Object*> rest = selection();
    endEdit(town);
    for (Build_Object* object : rest) {
        object->moved = mydata->scene_mode == SCENE_DESIGN;
    }
}

void endEditOf(gameScene& town, const std::function<bool(const Build_Object&)>& isChanged)
{
    const auto changed = [&](const auto& object) { return isChanged(*object); };
    const std::vector<Build_Object*> selected = selection();
    const auto first = std::ranges::find_if(selected, changed);
    const bool in_hand = std::ranges::any_of(building_objects, changed);
    if (first == selected.end() && !in_hand) {
        return;
    }
    if (first != selected.end()) { // why they change is told by now, and stays
        const int id = (*first)->object_id;
        // Closes the dialogs about this kind of object, except the one whose handler is running
        // now.
        gameDialog::closeAll([id](const gameDialog& dialog) {
            return dialog.m_buildObjectID == id && dialog.m_handler != engine::HandlerScope::number();
        });
    }
    if (in_hand || mydata->scene_mode == SCENE_DESIGN_SELECTED) {
        endEdit(town);
    } else {
        deselectAll();
    }
}

// ---- the selection ----

std::vector<Build_Object*> selection()
{
    // Follows the order of build_objects. The pointers own nothing and hold only as long as the
    // objects stay in that list.
    std::vector<Build_Object*> selected;
    for (const auto& object : build_objects) {
        if (object->moved) {
            selected.push_back(object.get());
        }
    }
    return selected;
}

Build_Object* selectedObject()
{
    const auto first = std::ranges::find_if(build_objects, [](const auto& object) { return object->moved; });
    return first == build_objects.end() ? nullptr : first->get();
}

void selectOnly(Build_Object& object)
{
    deselectAll();
    object.moved = true;
    // Makes the current mode the one that endEdit without a mode returns to.
    mydata->list_mode = mydata->scene_mode;
}

void deselectAll()
{
    for (const auto& object : build_objects) {
        object->moved = false;
    }
}

Build_Object* objectInHand()
{
    switch (mydata->scene_mode) {
    case SCENE_DESIGN_SELECTED:
        // lead doesn't keep its object alive, so this is null once the object is gone or endEdit
        // has reset it.
        return mydata->lead.lock().get();
    case SCENE_BUILD_PLACE:
    case SCENE_STORAGE_PLACE:
    case SCENE_STOCK_PLACE:
        return building_objects.empty() ? nullptr : building_objects.back().get();
    default:
        return nullptr;
    }
}

// Removes nothing: the selected objects go back to their saved cell and direction and stay
// selected. It works through selection(), so it has no effect on them after deselectAll.
void gameScene::removeBuildObjects()
{
    for (Build_Object* object : selection()) {
        moveObject(*object, {object->saved_grid_x, object->saved_grid_y});
        turnObject(*object, object->saved_direction);
        object->sprite->setColor(engine::kWhite);
    }
    mydata->design_moved = mydata->design_rotated = false;
}
