/*
 * Turns a finger held still into a selection, and brings down a combined building when its timer
 * runs out. checkLongPress counts frames in mydata->field_touched and, once the hold is long
 * enough and nothing is in the way, goes to selectRoadChain or pickUpBuilding depending on the
 * scene mode. Both look up objects by the cell where the touch began. Picking up leaves the
 * object's index in mydata->list_index and switches to SCENE_DESIGN_SELECTED. finishCombining is
 * independent of the touch and runs on net.combine_timer.
 */
#include "engine/actions.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/grid.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/steps.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "town/objects.h"

// A finger held still: in play mode it picks up a building, in design mode it selects a chain of roads.

namespace {

constexpr int kHoldFrames = 7;
constexpr int kPickedOpacity = 128;

// Uses the start of the touch, not the present finger position, and leaves the cell in mydata as
// well.
Cell heldCell()
{
    const Cell cell = cellAt({float(mydata->touch_start_x), float(mydata->touch_start_y)});
    mydata->touch_grid_x = cell.x;
    mydata->touch_grid_y = cell.y;
    return cell;
}

// The far edges are exclusive: an object at grid_x 4 with grid_w 2 covers columns 4 and 5, but not
// 6.
bool covers(const Build_Object& object, Cell cell)
{
    return cell.x >= object.grid_x && cell.x < object.grid_x + object.grid_w && cell.y >= object.grid_y &&
           cell.y < object.grid_y + object.grid_h;
}

void selectRoadChain(gameScene& town)
{
    const Cell cell = heldCell();
    for (std::size_t i = 0; i < build_objects.size(); ++i) {
        const Build_Object& object = *build_objects[i];
        if (int(i) != mydata->list_index && covers(object, cell) && object.site_mission_id < 0 &&
            object.instance_id >= kIdClientMade && searchImageBuildType(object.object_id) == BUILD_ROAD) {
            town.setAllRoadSelected(object.grid_x, object.grid_y);
            mynetdata->design_flag = true;
        }
    }
    // Ends the count whether or not a road was found. checkLongPress returns at 0, so the chain is
    // not selected again on each further frame of the same hold.
    mydata->field_touched = 0;
}

// mydata->list_index must already point to this object, since the field grid is set up with it
// below.
void takeInHand(gameScene& town, Build_Object& object)
{
    TownWidgets& widgets = *town.widgets;
    object.sprite->setOpacity(kPickedOpacity);
    // The place and direction from before the move are kept here, ahead of anything that can
    // change them.
    object.saved_grid_x = object.grid_x;
    object.saved_grid_y = object.grid_y;
    object.saved_direction = object.direction;
    mydata->drag_active = false;

    showNodes({widgets.Button_design_strage, widgets.Button_design_end, widgets.Button_design_delete,
               widgets.Button_design_add},
              true);
    const int kind = searchImageBuildType(object.object_id);
    showNodes({widgets.Button_design_rotate}, kind != BUILD_ROAD && kind != BUILD_OTHER);
    placeToolsAt(town, object);

    mydata->scene_mode = SCENE_DESIGN_SELECTED;
    mydata->list_mode = mydata->sale_return_mode = SCENE_DESIGN;
    town.set_dasignwindow();
    town.set_listSize(0);
    town.setAllFieldGrid(true, false, mydata->list_index);
    if (searchImageBuildCategory(object.object_id) == SUBCATEGORY_CUSTOM_ZONE) {
        showNodes({town.fieldLayer->child(TAG_CITYHALL_FRAME)}, true);
    }

    ignoreGesture(true);
    playSound(SE_DECIDE);
    object.sprite->run(engine::easeBounceOut(
        engine::sequence({engine::scaleTo(0.2f, 1.0f, 1.2f), engine::scaleTo(0.4f, 1.0f, 1.0f)})));
    // showMode leaves the citizens alone in SCENE_DESIGN_SELECTED, so they have to be hidden here.
    showCitizensAndBalloons(false);
    hidePointTexts();
}

void pickUpBuilding(gameScene& town)
{
    const Cell cell = heldCell();
    mydata->list_index = -1;
    for (std::size_t i = 0; i < build_objects.size(); ++i) {
        Build_Object& object = *build_objects[i];
        // The first match wins: once list_index is set, the later objects get false. Assigning to
        // every object also clears marks left from an earlier selection, so at most one stays
        // moved.
        object.moved = mydata->list_index < 0 && covers(object, cell) && isMovable(object) &&
                       object.instance_id >= kIdClientMade;
        if (object.moved) {
            mydata->list_index = int(i);
        }
    }
    if (mydata->list_index >= 0) {
        takeInHand(town, *build_objects[std::size_t(mydata->list_index)]);
    }
}

} // namespace

void checkLongPress(gameScene& town)
{
    // Zero or less means that no hold is being counted. Counting from 1, the first six calls
    // return and the seventh, which makes it 8, goes on. The returns below do not reset the count,
    // so a hold that was blocked takes effect as soon as the way is free.
    if (mydata->field_touched <= 0 || ++mydata->field_touched <= kHoldFrames) {
        return;
    }
    constexpr unsigned kInTheWay =
        BLOCK_LESSON | BLOCK_TALK | BLOCK_DIALOG | BLOCK_WINDOW | BLOCK_REPLY | BLOCK_GESTURE | BLOCK_SWIPE;
    if (town.isVisit() || !town.isFreeOf(kInTheWay) || !cameraRests() ||
        !town.isTownAt(mydata->touch_start_x, mydata->touch_start_y)) {
        return;
    }
    if (mydata->scene_mode == SCENE_DESIGN) {
        selectRoadChain(town);
    } else if (mydata->scene_mode == SCENE_PLAY && town.isFreeOf(BLOCK_START) && !mydata->drag_active &&
               !(town.widgets->Button_design_color1 && town.widgets->Button_design_color1->visible())) {
        pickUpBuilding(town);
    }
}

// The building that a combination makes comes down when its countdown ends. Without the server's id yet, the
// reply puts it in.
void finishCombining(gameScene& town)
{
    MyNetData& net = *mynetdata;
    if (net.combine_timer <= 0) {
        return;
    }
    lockTaps();
    // Acts only on the step from 2 to 1, so the building is made once. From 3, the first call only
    // locks taps, the second makes the building, and a third locks taps again while the timer goes
    // to 0. The timer therefore has to start at 2 or more.
    if (--net.combine_timer != 1) {
        return;
    }
    const bool named = net.new_user_object_id > 0;
    const Build_Object& made = town.set_buildObject_init(
        named ? net.new_user_object_id : kIdCombined, net.combine_d, net.combine_a, net.combine_b, 0, 1, 1);
    if (named) {
        town.checkMissionAction(78, 0, 1);
        town.checkMissionAction(78, net.combine_d, 1);
        // Used up, so that the next combination does not take the same id.
        net.new_user_object_id = 0;
    }
    // Takes its own reference before the calls below; the record itself is not used after this
    // line.
    const engine::Ref<engine::Sprite> sprite = made.sprite;
    town.setAllFieldGrid(false, false, 0);
    town.setEffectSingle(15, net.combine_a, net.combine_b, 0, 0, 4);
    town.setEffectSingle(15, net.combine_a, net.combine_b, 0, 0, 6);
    playSound(SE_RISE);
    sprite->run(engine::easeBounceOut(
        engine::sequence({engine::scaleTo(0.1f, 0.9f, 1.3f), engine::scaleTo(0.1f, 0.7f, 1.5f),
                          engine::scaleTo(0.55f, 1.0f, 1.0f)})));
}
