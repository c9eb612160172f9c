/*
 * Takes the entry chosen in the storage list and puts it in hand. Roads and small decorations
 * become a line between flags, while anything else becomes a single object that can be dragged.
 * The scene mode set by beginEdit keeps the two apart, so move_strageObject answers only for the
 * single object.
 */
#include "editor/edit.h"
#include "editor/placing.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/grid.h"
#include "records/mission_records.h"
#include "records/player_state.h"
#include "records/scene_data.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "town/objects.h"

// From the storage back into the town.

namespace {

// Tried around the wanted cell: the cell itself, then five cells away on each diagonal.
constexpr Cell kOffsets[] = {{0, 0}, {5, 5}, {5, -5}, {-5, 5}, {-5, -5}};

// An ornament of the city hall starts in front of it, where it can be seen.
Cell inFrontOfHall(const Build_Object& ornament)
{
    const Build_Object* hall = cityHall();
    // Smaller coordinates are nearer to the viewer. With the hall at 20, 20 and an ornament of 2
    // by 2, the search starts at 18, 18. Without a hall it starts in the middle of the screen.
    return hall ? Cell{hall->grid_x - ornament.grid_w, hall->grid_y - ornament.grid_h} : middleCell();
}

void takeStored(gameScene& town, int code)
{
    const auto [id, color, grade] = storedKind(code);
    const auto object = newObject(id, searchStrageObject_id(id, grade, color), color, grade);
    const bool ornament = isCustomPart(*object);
    takeInHand(town, object, ornament ? inFrontOfHall(*object) : middleCell(), kOffsets);
    showNodes({town.fieldLayer->child(TAG_CITYHALL_FRAME)}, ornament);
    town.check_combine_all(0);
}

} // namespace

void gameScene::select_strageObject(int, int)
{
    const int code = mydata->placing_code;
    if (mydata->list_index >= 0 && mydata->scene_mode == SCENE_STORAGE_LIST && code > 0) {
        const int kind = searchImageBuildType(storedKind(code).id);
        if (kind == BUILD_ROAD || kind == BUILD_OTHER) {
            mydata->place_kind = PLACE_ROAD_LINE;
            setOneMissionTenma(GUIDE_ROADS);
            startRoadLine(*this, kOffsets);
            beginEdit(SCENE_STORAGE_ROAD);
        } else {
            mydata->place_kind = PLACE_OBJECT;
            takeStored(*this, code);
            beginEdit(SCENE_STORAGE_PLACE);
        }
        setAllFieldGrid(false, false, mydata->list_index);
    }
    // Runs in every case, also when nothing was taken.
    check_build_cancel();
}

void gameScene::move_strageObject(int x, int y, int, int)
{
    if (mydata->scene_mode == SCENE_STORAGE_PLACE) {
        dragObject(*this, x, y);
    }
}
