/*
 * Handles the buttons of design mode and decides whether a finger has hold of the object in hand.
 * The handlers first check that the screen takes taps, then act by scene_mode: selected town
 * objects are changed in place, while an object in hand goes through build_save when it is kept or
 * given up. One button serves for saving, combining and rebuilding, and its tag, set during the
 * search for combinations, tells which. Combining and rebuilding only open a question here.
 */
#include "editor/combining.h"
#include "editor/edit.h"
#include "editor/placing.h"
#include "editor/taps.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/grid.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/mission_records.h"
#include "records/scene_data.h"
#include "scene/camera.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "scene/tutorial.h"
#include "town/objects.h"
#include "town/town_index.h"

#include <algorithm>

// Design mode, and the tools beside what is in hand.

namespace {

// For an object at x 10 with width 2 this reaches from x 8 to 13.
constexpr int kReach = 2; // cells around an object from which it can be grabbed

// button_design_end_Action looks for 2 and 3 only; any other tag saves.
enum Tool : int {
    TOOL_SAVE = 1, // and below
    TOOL_COMBINE = 2,
    TOOL_REBUILD = 3,
};

bool isNear(const Build_Object& object, Cell cell)
{
    return cell.x >= object.grid_x - kReach && cell.x < object.grid_x + object.grid_w + kReach &&
           cell.y >= object.grid_y - kReach && cell.y < object.grid_y + object.grid_h + kReach;
}

// Switches between two directions: 0 becomes 1, and anything else goes back to 0.
void turnAround(Build_Object& object)
{
    turnObject(object, object.direction == 0 ? 1 : 0);
}

void askToCombine(gameScene& town)
{
    const bool unnamed = std::ranges::any_of(
        build_objects, [](const auto& object) { return object->dock_mark > 0 && object->instance_id < 0; });
    if (unnamed) { // the server couldn't tell which one is meant
        return;
    }
    gameDialog::create(DIALOG_COMBINE, localText("ls01125", "合成確認"), "合成しますか？")
        ->showOn(&town, Z_QUESTION);
    town.setOneMissionTenma(GUIDE_COMBINE);
    playSound(SE_DECIDE);
}

void askToRebuild(gameScene& town)
{
    // Searched anew at the tap and not taken from rebuild_mark, so the neighbours count as they
    // stand now. With several selected, the first that qualifies is asked about.
    const Build_Object* object = rebuildable(town);
    if (!object) {
        return;
    }
    auto dialog = gameDialog::create(DIALOG_REBUILD, localText("ls01126", "改築確認"), "");
    dialog->set_upgrade(object->grade);
    // Lowered by one but kept from going negative: 3 gives 2, while 1 and 0 both give 0.
    dialog->set_production(std::max(object->production_type - 1, 0));
    dialog->buildObjectID(object->object_id);
    dialog->set_color(object->color);
    dialog->set_dir(object->direction);
    dialog->showOn(&town, Z_QUESTION);
    town.setOneMissionTenma(GUIDE_REBUILD);
    playSound(SE_DECIDE);
}

} // namespace

void gameScene::button_design_Action(engine::Widget*)
{
    if (!takesMenuTap(BLOCK_LESSON) || !lesson().allows(MAY_DESIGN) || mydata->scene_mode != SCENE_PLAY) {
        return;
    }
    // endEdit serves as the way in as well: it clears what is left of an earlier edit before it
    // sets the new mode.
    endEdit(*this, SCENE_DESIGN);
    playSound(SE_DECIDE);
}

// The list window without a list: its buttons lead to the lists.
void gameScene::set_dasignwindow()
{
    for (const int tag : {29, 40, 158}) {
        showNodes({main_Build_UI->child(tag)}, false);
    }
    showNodes({widgets->Button_Cancel, widgets->Button_Big_Cancel, widgets->Button_build_close,
               widgets->Button_Debug, widgets->Button_Big_change_build, widgets->Button_Big_change_strage,
               widgets->Button_Big_change_temp},
              false);
    showNodes({widgets->Button_change_build, widgets->Button_change_strage, widgets->Button_change_temp},
              true);
    // Button_Switch is only brightened; whether it shows is left as it was.
    for (engine::Button* button : {widgets->Button_change_build, widgets->Button_change_strage,
                                   widgets->Button_Switch, widgets->Button_change_temp}) {
        if (button) {
            button->setBright(true);
        }
    }
}

// A finger holds the object in hand by its picture, or by the ground around it.
bool holdsObject(int x, int y)
{
    // With nothing in hand this is false. The ground test lets a finger beside a small picture
    // still take hold.
    const Build_Object* object = objectInHand();
    const engine::Vec2 finger{float(x), float(y)};
    return object && (isNear(*object, cellAt(finger)) || isOnPicture(*object, finger));
}

void gameScene::button_design_rotate_Action(engine::Widget*)
{
    if (!tutorialDone() || !isUncovered()) {
        return;
    }
    if (mydata->scene_mode == SCENE_DESIGN_SELECTED) {
        std::ranges::for_each(selection(), [](Build_Object* object) { turnAround(*object); });
        // Tells putBack that the saved directions have to be restored if the edit is dropped. An
        // object in hand needs no such flag, as it leaves the field altogether.
        mydata->design_rotated = true;
    } else if (Build_Object* object = objectInHand()) {
        turnAround(*object);
    }
    playSound(SE_DECIDE);
}

// Gives up what is placed; what is moved only goes back, and stays selected.
void gameScene::button_design_delete_Action(engine::Widget*)
{
    if (!isUncovered()) {
        return;
    }
    if (mydata->scene_mode == SCENE_DESIGN_SELECTED) {
        // The marks belong to the place the objects are about to leave, so they go before the move
        // back.
        checkbuild_docking_clear();
        removeBuildObjects();
        showNodes({widgets->Button_design_strage, widgets->Button_design_add}, true);
    } else {
        build_save(false);
    }
    playSound(SE_DECIDE);
}

void gameScene::button_design_end_Action(engine::Widget* sender)
{
    if (!isUncovered()) {
        return;
    }
    // While the lesson waits for the house, a tap too far from the target is refused. Close
    // enough, the house is set exactly on the target and the tap goes on as usual.
    if (lesson().waits == FOR_MOVED_HOUSE) {
        if (!isHouseNear()) {
            playSound(SE_CANCEL);
            return;
        }
        moveObject(*lessonHouse(), lesson().target);
        mydata->design_moved = true;
    }
    // A call without a sender counts as a save.
    const int tool = sender ? sender->tag() : TOOL_SAVE;
    if (tool == TOOL_COMBINE) {
        askToCombine(*this);
    } else if (tool == TOOL_REBUILD) {
        askToRebuild(*this);
    } else {
        build_save(true);
        playSound(SE_DECIDE);
    }
}
