/*
 * Counts calls in mydata->field_touched while a finger rests and acts once the hold has lasted
 * long enough. The blocks, the camera and the scene mode must all allow it. The place where the
 * touch began, not where the finger is now, decides which object is meant.
 */
#include "editor/edit.h"
#include "editor/placing.h"
#include "editor/taps.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/scene_data.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/steps.h"
#include "scene/touch_gate.h"
#include "town/harvest.h"
#include "town/objects.h"

#include <algorithm>

// A finger held still: in play mode it picks up a building, in design mode it selects a chain of roads.

namespace {

constexpr int kHoldFrames = 7;

bool canBeHeld(const Build_Object& object)
{
    return isMovable(object) && object.instance_id >= kIdClientMade;
}

bool isStatusIcon(engine::Vec2 finger)
{
    const engine::Vec2 point = fieldPointAt(finger);
    return std::ranges::any_of(build_objects,
                               [point](const auto& object) { return isOnIcon(*object, point); });
}

void selectRoadChain(gameScene& town, Build_Object& road)
{
    if (road.build_type == BUILD_ROAD) {
        town.setAllRoadSelected(road.grid_x, road.grid_y);
        selectObject(town, road);
    }
}

void pickUpBuilding(gameScene& town, Build_Object& object)
{
    deselectAll();
    selectObject(town, object);
    town.set_listSize(0);
    playSound(SE_DECIDE);
    showCitizensAndBalloons(false);
    hidePointTexts();
}

} // namespace

void checkLongPress(gameScene& town)
{
    // The count runs only from a value above zero. Started at 1, it reaches 8 on the seventh call,
    // the first to get past kHoldFrames.
    if (mydata->field_touched <= 0 || ++mydata->field_touched <= kHoldFrames) {
        return;
    }
    constexpr unsigned kInTheWay =
        BLOCK_LESSON | BLOCK_SHOW | BLOCK_DIALOG | BLOCK_WINDOW | BLOCK_REPLY | BLOCK_GESTURE | BLOCK_SWIPE;
    // Returning here leaves the count as it is, so a hold that is blocked now is tried again on
    // the next call.
    if (town.isVisit() || !town.isFreeOf(kInTheWay) || !cameraRests() ||
        !town.isTownAt(mydata->touch_start_x, mydata->touch_start_y)) {
        return;
    }
    const bool design = mydata->scene_mode == SCENE_DESIGN;
    if (!design && (mydata->scene_mode != SCENE_PLAY || !town.isFreeOf(BLOCK_START))) {
        return;
    }
    mydata->field_touched = 0; // once for each finger
    const engine::Vec2 finger{float(mydata->touch_start_x), float(mydata->touch_start_y)};
    Build_Object* object = objectUnder(finger, canBeHeld);
    // Only in play mode does an icon under the finger keep the building from being picked up.
    if (!object || (!design && isStatusIcon(finger))) {
        return;
    }
    design ? selectRoadChain(town, *object) : pickUpBuilding(town, *object);
}
