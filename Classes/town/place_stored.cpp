/*
 * Takes the stored object chosen in the list and puts it in hand. Roads and small decorations
 * start a line; anything else is taken singly and then follows the finger through
 * move_strageObject.
 */
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/grid.h"
#include "records/player_state.h"
#include "records/scene_data.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "town/placing.h"

// From the storage back into the town.

namespace {

constexpr Cell kOffsets[] = {{0, 0}, {5, 5}, {5, -5}, {-5, 5}, {-5, -5}};
constexpr int kMissionPlaceRoad = 10022;

void takeStored(gameScene& town, int code)
{
    // The last two digits are colour and grade, the rest is the id: 123421 is object 1234 in
    // colour 2 and grade 1. Neither can exceed 9.
    const int id = code / 100, color = code % 100 / 10, grade = code % 10;
    if (searchImageBuildCategory(id) == SUBCATEGORY_CUSTOM_ZONE) { // they stand around the city hall
        // The camera moves before the object is taken, because takeNewObject looks for a free cell
        // from the middle of the screen.
        mydata->camera_x = -320;
        mydata->camera_y = -680;
        showNodes({town.fieldLayer->child(TAG_CITYHALL_FRAME)}, true);
    }
    // The lookup wants grade before colour, takeNewObject colour before grade.
    takeNewObject(town, id, searchStrageObject_id(id, grade, color), color, grade, kOffsets);
    town.check_combine_all(0);
}

} // namespace

void gameScene::select_strageObject(int, int)
{
    const int code = mydata->placing_code;
    if (mydata->list_index >= 0 && mydata->scene_mode == SCENE_STORAGE_LIST && code > 0) {
        const int kind = searchImageBuildType(code / 100);
        if (kind == BUILD_ROAD || kind == BUILD_OTHER) {
            mydata->place_kind = PLACE_ROAD_LINE;
            setOneMissionTenma(kMissionPlaceRoad);
            startRoadLine(*this, kOffsets);
            mydata->scene_mode = SCENE_STORAGE_ROAD;
        } else {
            mydata->place_kind = PLACE_OBJECT;
            takeStored(*this, code);
            mydata->scene_mode = SCENE_STORAGE_PLACE;
        }
        setAllFieldGrid(false, false, mydata->list_index);
    }
    // Runs even when nothing could be taken.
    check_build_cancel();
}

void gameScene::move_strageObject(int x, int y, int, int)
{
    if (mydata->scene_mode == SCENE_STORAGE_PLACE) {
        dragObject(*this, x, y);
    }
}
