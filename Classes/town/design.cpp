/*
 * Switches the town to design mode and handles the buttons for turning, removing, combining,
 * rebuilding and saving. button_design_Action() enters the mode from SCENE_PLAY; in it the tools
 * work on those build_objects that are marked as moved, while in the placing modes they work on
 * building_objects. button_design_end_Action() chooses between saving and the two questions by the
 * tag of its sender. In the moving lesson pointAtHouse() notes a cell in mydata, and the house has
 * to stand on it before the design is saved.
 */
#include "dialogs/game_dialog.h"
#include "engine/director.h"
#include "net/connection.h"
#include "net/notices.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/grid.h"
#include "records/localized_string.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "town/combining.h"
#include "town/objects.h"
#include "town/placing.h"
#include "town/town_index.h"

#include <algorithm>
#include <cstdlib>

// Design mode, and the tools beside what is in hand.

namespace {

constexpr int kArrowRaise = 80;
constexpr int kReach = 2; // cells around an object from which it can be grabbed
constexpr int kMissionCombine = 10025, kMissionRebuild = 10026;
constexpr int kLessonHouse = 1; // object id

enum Tool : int {
    TOOL_SAVE = 1, // and below
    TOOL_COMBINE = 2,
    TOOL_REBUILD = 3,
};

bool isMoveLesson()
{
    return mynetdata->tutorial_num == 9 || mynetdata->tutorial_num == 11;
}

bool houseIsInPlace()
{
    // Any lesson house on the exact cell will do, not just the one in hand.
    return std::ranges::any_of(build_objects, [](const auto& object) {
        return object->object_id == kLessonHouse && object->grid_x == mydata->tutorial_cell_x &&
               object->grid_y == mydata->tutorial_cell_y;
    });
}

// One cell beside the place is near enough: the house is put right.
void putHouseRight()
{
    const int lead = mydata->list_index;
    // list_index may be negative or past the end, so it is checked before it is used to reach into
    // build_objects.
    if (lead < 0 || lead >= int(build_objects.size())) {
        return;
    }
    Build_Object& house = *build_objects[std::size_t(lead)];
    const Cell place{mydata->tutorial_cell_x, mydata->tutorial_cell_y};
    // Each axis is tested by itself, so a diagonal neighbour counts too. With the place at (10,
    // 10), a house at (11, 9) is moved there and one at (12, 10) stays where it is.
    if (house.object_id == kLessonHouse && std::abs(house.grid_x - place.x) <= 1 &&
        std::abs(house.grid_y - place.y) <= 1) {
        moveObject(house, place);
    }
}

// The lesson in moving is about the house that was built last.
void pointAtHouse(gameScene& town)
{
    const auto house = std::find_if(build_objects.rbegin(), build_objects.rend(),
                                    [](const auto& object) { return object->object_id == kLessonHouse; });
    if (house != build_objects.rend()) {
        const Cell cell{(*house)->grid_x, (*house)->grid_y};
        // putHouseRight() and houseIsInPlace() compare against this cell later, so it has to be
        // noted before the house is moved.
        mydata->tutorial_cell_x = cell.x;
        mydata->tutorial_cell_y = cell.y;
        const engine::Vec2 place = screenPointOf(cell);
        town.tutorial_arraw(true, int(place.x), int(place.y) + kArrowRaise, Z_ARROW);
    }
}

bool isNear(const Build_Object& object, Cell cell)
{
    // Covers the whole footprint plus the reach on both sides: an object 2 wide at grid_x 10 is
    // near for x from 8 to 13.
    return cell.x >= object.grid_x - kReach && cell.x < object.grid_x + object.grid_w + kReach &&
           cell.y >= object.grid_y - kReach && cell.y < object.grid_y + object.grid_h + kReach;
}

void turnAround(Build_Object& object)
{
    // Switches between two directions; any direction other than 0 goes back to 0.
    turnObject(object, object.direction == 0 ? 1 : 0);
}

// Only asks; nothing is combined here. When it gives up early there is neither a dialog nor a
// sound.
void askToCombine(gameScene& town)
{
    const bool unnamed = std::ranges::any_of(
        build_objects, [](const auto& object) { return object->dock_mark > 0 && object->instance_id < 0; });
    if (unnamed) { // the server couldn't tell which one is meant
        return;
    }
    gameDialog::create(DIALOG_COMBINE, localText("ls01125", "合成確認"), "合成しますか？")
        ->showOn(&town, Z_QUESTION);
    town.setOneMissionTenma(kMissionCombine);
    playSound(SE_DECIDE);
}

// Asks about the first moved object that can be rebuilt and stops there, so two dialogs can't open
// at once. If none qualifies, nothing happens.
void askToRebuild(gameScene& town)
{
    for (std::size_t i = 0; i < build_objects.size(); ++i) {
        const Build_Object& object = *build_objects[i];
        if (!object.moved || !canRebuild(town, int(i))) {
            continue;
        }
        auto dialog = gameDialog::create(DIALOG_REBUILD, localText("ls01126", "改築確認"), "");
        dialog->set_upgrade(object.grade);
        // A production_type of 3 goes in as 2, while 1 and 0 both go in as 0, so the dialog never
        // gets a negative number.
        dialog->set_production(std::max(object.production_type - 1, 0));
        dialog->buildObjectID(object.object_id);
        dialog->m_categoryType = searchImageBuildCategoryType(object.object_id);
        dialog->set_color(object.color);
        dialog->set_dir(object.direction);
        dialog->showOn(&town, Z_QUESTION);
        town.setOneMissionTenma(kMissionRebuild);
        playSound(SE_DECIDE);
        return;
    }
}

} // namespace

void gameScene::button_design_Action(engine::Widget*)
{
    const int step = mynetdata->tutorial_num;
    // The tutorial ignores this button up to step 7 and at 13, 15 and 17; steps 8 and 10 let it
    // through and point at the house.
    if (!takesMenuTap(BLOCK_LESSON) || step <= 7 || step == 13 || step == 15 || step == 17) {
        return;
    }
    deselectAll();
    if (step == 8 || step == 10) {
        pointAtHouse(*this);
    }
    // A tap outside SCENE_PLAY has dropped the selection by now and may have set the arrow, but it
    // doesn't enter design mode.
    if (mydata->scene_mode != SCENE_PLAY) {
        return;
    }
    mydata->scene_mode = mydata->list_mode = SCENE_DESIGN;
    set_listSize(0);
    playSound(SE_DECIDE);
    check_combine_all(-1);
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
    // Button_Switch is brightened along with the others, but whether it is visible isn't decided
    // here. Any of them may be null.
    for (engine::Button* button : {widgets->Button_change_build, widgets->Button_change_strage,
                                   widgets->Button_Switch, widgets->Button_change_temp}) {
        if (button) {
            button->setBright(true);
        }
    }
}

// Tells whether the object in hand can be grabbed at this screen point. With which at 1 it looks
// through all building_objects, with any other value just at the build object that list_index
// names.
bool gameScene::isBuildObject(int x, int y, int which)
{
    const Cell cell = cellAt({float(x), float(y)});
    // The touched cell is stored even when the answer is false, so asking isn't free of side
    // effects.
    mydata->touch_grid_x = cell.x;
    mydata->touch_grid_y = cell.y;
    if (which == 1) {
        return std::ranges::any_of(building_objects,
                                   [cell](const auto& object) { return isNear(*object, cell); });
    }
    const int lead = mydata->list_index;
    return lead >= 0 && lead < int(build_objects.size()) && isNear(*build_objects[std::size_t(lead)], cell);
}

void gameScene::button_design_rotate_Action(engine::Widget*)
{
    // Turning stays locked until the tutorial is over.
    if (mynetdata->tutorial_num < TUTORIAL_MAX || !isUncovered()) {
        return;
    }
    const int mode = mydata->scene_mode;
    if (mode == SCENE_BUILD_PLACE || mode == SCENE_STORAGE_PLACE || mode == SCENE_STOCK_PLACE) {
        if (!building_objects.empty()) {
            // While placing, only the newest object turns; in design mode all moved ones do.
            turnAround(*building_objects.back());
        }
    } else {
        for (const auto& object : build_objects) {
            if (object->moved) {
                turnAround(*object);
            }
        }
        // Set even if no object was moved; button_design_delete_Action() then takes it as a reason
        // to call removeBuildObjects().
        mydata->design_rotated = true;
    }
    playSound(SE_DECIDE);
}

void gameScene::button_design_delete_Action(engine::Widget*)
{
    if (!isUncovered()) {
        return;
    }
    checkbuild_docking_clear();
    switch (mydata->scene_mode) {
    case SCENE_BUILD_PLACE:
    case SCENE_STORAGE_ROAD:
    case SCENE_STORAGE_PLACE:
    case SCENE_STOCK_PLACE:
        // The order matters: button_design_Action() enters design mode only from SCENE_PLAY, so
        // called first it would still find a placing mode and leave.
        giveUpPlacing(*this);
        button_design_Action();
        break;
    default:
        // Without a move or a turn there is nothing to remove, though the sound below still plays.
        if (mydata->design_moved || mydata->design_rotated) {
            removeBuildObjects();
        }
        break;
    }
    playSound(SE_DECIDE);
}

void gameScene::button_design_end_Action(engine::Widget* sender)
{
    // In the moving lesson the button does nothing until something has been moved.
    if (mynetdata->tutorial_num <= 4 || (isMoveLesson() && !mydata->design_moved) || !isUncovered()) {
        return;
    }
    // Has to come before houseIsInPlace() is asked below, or a house one cell off would be turned
    // down.
    if (isMoveLesson()) {
        putHouseRight();
    }
    // Without a sender it counts as the save button, and so does any tag other than TOOL_COMBINE
    // and TOOL_REBUILD.
    const int tool = sender ? sender->tag() : TOOL_SAVE;
    if (tool == TOOL_COMBINE) {
        askToCombine(*this);
    } else if (tool == TOOL_REBUILD) {
        askToRebuild(*this);
    } else if (!isMoveLesson() || houseIsInPlace()) {
        // Outside the lesson this saves at once. In the lesson a house one cell off has just been
        // put right and is saved, while one two cells off gives the cancel sound and stays
        // unsaved, unless another lesson house stands on the place.
        build_save(true);
        playSound(SE_DECIDE);
    } else {
        playSound(SE_CANCEL);
    }
}
