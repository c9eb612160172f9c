/*
 * Draws a road line as ghost tiles between two flags and turns the ones that fit into objects of
 * the town. startRoadLine puts both flags on one free cell, move_flag shifts one of them under the
 * finger, and set_flag_build_drag_object rebuilds the ghosts from the flag cells in mydata.
 * saveRoadLine picks the tiles that fit, clears the line and passes them to layRoads, which
 * finishes them in one go. The order in building_objects_sub matters, as ghostsReach takes its
 * front for the start and its back for the end.
 */
#include "editor/edit.h"
#include "editor/placing.h"
#include "engine/actions.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/grid.h"
#include "records/scene_data.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/notice.h"
#include "scene/town_widgets.h"
#include "town/objects.h"
#include "town/town_changes.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

// A line between two flags: first along x, then along y.

namespace {

constexpr int kFlags[] = {TAG_FLAG_START, TAG_FLAG_END, TAG_FLAG_START_ARROW, TAG_FLAG_END_ARROW};

void showFlags(gameScene& town, bool shown)
{
    for (const int flag : kFlags) {
        showNodes({town.fieldLayer->child(flag)}, shown);
    }
}

// Puts a flag and the arrow above it on a cell.
void placeFlag(gameScene& town, int flag, int arrow, Cell cell)
{
    const engine::Vec2 place = fieldPointOf(cell) + kFieldOffset;
    if (engine::Node* sprite = town.fieldLayer->child(flag)) {
        sprite->setPosition(place);
    }
    if (engine::Node* sprite = town.fieldLayer->child(arrow)) {
        // The jump repeats for ever, so without this each new placing would add another one to
        // those still running.
        sprite->stopActions();
        sprite->setPosition(place);
        sprite->run(engine::repeatForever(engine::jumpBy(0.5f, {0, 0}, 20, 1)));
    }
}

void removeGhosts()
{
    for (const auto& ghost : building_objects_sub) {
        leaveField(*ghost);
    }
    building_objects_sub.clear();
}

// Comparing the two ends is enough, as the path between them is fixed. An empty list fails the
// first test, so front() and back() aren't touched then.
bool ghostsReach(Cell start, Cell end)
{
    const auto standsOn = [](const Build_Object& ghost, Cell cell) {
        return ghost.grid_x == cell.x && ghost.grid_y == cell.y;
    };
    return !building_objects_sub.empty() && standsOn(*building_objects_sub.front(), start) &&
           standsOn(*building_objects_sub.back(), end);
}

int sign(int value)
{
    return (value > 0) - (value < 0);
}

bool canBeLaid(const Build_Object& ghost)
{
    return checkBuildGridSize(ghost.grid_x, ghost.grid_y, ghost.grid_w, ghost.grid_h, -1, -1, -1,
                              searchImageBuildCategory(ghost.object_id), true);
}

// Tile by tile, as far as stamina and storage go.
void layRoads(gameScene& town, const SharedList<Build_Object>& tiles, bool stored)
{
    const int object_id = tiles.front()->object_id;
    const Price each = roadPrice(object_id, stored);
    // Counted once before the loop, because the stored pieces leave strage_objects only in
    // build_finish.
    auto left = std::ranges::count_if(
        strage_objects, [object_id](const auto& object) { return object->object_id == object_id; });
    for (const auto& tile : tiles) {
        // With 3 stored and 5 tiles the test sees 3, 2, 1 and 0, so three are laid and the fourth
        // stops the loop.
        if (stored && left-- == 0) {
            break;
        }
        const SomeDone some(!building_objects.empty(), stored ? ACTION_PLACE_STORED : ACTION_BUILD);
        // Tiles are paid for singly. Those paid before a failure stay pending and are still
        // finished below.
        if (!town.pays(each)) {
            break;
        }
        addPending(town, newObject(object_id, 0, tile->color, tile->grade), {tile->grid_x, tile->grid_y});
    }
    town.build_finish(each);
}

} // namespace

void startRoadLine(gameScene& town, std::span<const Cell> offsets)
{
    Cell cell = middleCell();
    if (!findFreeCell(cell.x, cell.y, 1, 1, -1, offsets)) {
        // check_build_cancel picks this mark up, tells the player and goes back to play.
        mydata->no_free_cell = true; // the placing ends at once
        return;
    }
    mydata->object_menu_full = false;
    mydata->drag_flag = FLAG_NONE;
    mydata->flag_start_x = mydata->flag_end_x = mydata->touch_grid_x = cell.x;
    mydata->flag_start_y = mydata->flag_end_y = mydata->touch_grid_y = cell.y;
    mydata->flag_end_set = 1;
    town.build_view_adjust(cell.x, cell.y);
    placeFlag(town, TAG_FLAG_START, TAG_FLAG_START_ARROW, cell);
    placeFlag(town, TAG_FLAG_END, TAG_FLAG_END_ARROW, cell);
    showFlags(town, true);
    // Reads the flag cells set above. With both on one cell dx and dy are 0, so a single ghost
    // appears.
    town.set_flag_build_drag_object(0);
}

void removeRoadLine(gameScene& town)
{
    showFlags(town, false);
    removeGhosts();
}

int saveRoadLine(gameScene& town, bool stored)
{
    SharedList<Build_Object> tiles;
    std::ranges::copy_if(building_objects_sub, std::back_inserter(tiles),
                         [](const auto& ghost) { return canBeLaid(*ghost); });
    // No tile fits, and endEdit isn't called, so the player can go on moving the flags.
    if (tiles.empty()) {
        return SE_CANCEL;
    }
    const int id = tiles.front()->object_id;
    // Both factors are widened first, so the product can't overflow an int. 12 tiles at 500 make
    // 6000.
    const auto price = std::int64_t{searchImageBuildCost(id)} * std::int64_t(tiles.size());
    if (!stored && !town.affords(priceIn(searchImageShopType(id), price))) {
        return kNoSound;
    }
    // The ghosts go before the real tiles come. The shared pointers in tiles keep the chosen ones
    // alive for layRoads.
    removeRoadLine(town);
    layRoads(town, tiles, stored);
    endEdit(town);
    return SE_CANCEL;
}

// A flag of 1 moves the start and 2 the end. The ghosts stay as they are until
// set_flag_build_drag_object runs.
void gameScene::move_flag(int x, int y, int, int, int flag)
{
    if (mydata->scene_mode != SCENE_BUILD_PLACE && mydata->scene_mode != SCENE_STORAGE_ROAD) {
        return;
    }
    const Cell finger = cellAt({float(x), float(y)});
    // The flag goes as far as the finger went since the touch: from origin 10, a finger going from
    // 4 to 7 leads to 13.
    const Cell cell{mydata->drag_origin_x + finger.x - mydata->touch_grid_x,
                    mydata->drag_origin_y + finger.y - mydata->touch_grid_y};
    if (!check_grid_space(cell.x, cell.y, 1, 1, -1)) {
        return;
    }
    // Without the comparison each touch event inside one cell would start the arrow's jump anew.
    if (flag == 1 && (cell.x != mydata->flag_start_x || cell.y != mydata->flag_start_y)) {
        mydata->flag_start_x = cell.x;
        mydata->flag_start_y = cell.y;
        placeFlag(*this, TAG_FLAG_START, TAG_FLAG_START_ARROW, cell);
    } else if (flag == 2 && (cell.x != mydata->flag_end_x || cell.y != mydata->flag_end_y)) {
        mydata->flag_end_x = cell.x;
        mydata->flag_end_y = cell.y;
        placeFlag(*this, TAG_FLAG_END, TAG_FLAG_END_ARROW, cell);
    }
    scrollAtEdges(x, y);
}

void gameScene::set_flag_build_drag_object(int)
{
    const Cell start{mydata->flag_start_x, mydata->flag_start_y};
    const int dx = mydata->flag_end_x - start.x, dy = mydata->flag_end_y - start.y;
    if (!ghostsReach(start, {mydata->flag_end_x, mydata->flag_end_y})) {
        removeGhosts();
        set_buildObject_grid_sub(start.x, start.y);
        // From (2,3) to (5,1) this sets (3,3), (4,3) and (5,3), then the loop below (5,2) and
        // (5,1). Both count from 1, so neither the start nor the corner is set twice.
        for (int i = 1; i <= std::abs(dx); ++i) {
            set_buildObject_grid_sub(start.x + i * sign(dx), start.y);
        }
        for (int i = 1; i <= std::abs(dy); ++i) {
            set_buildObject_grid_sub(start.x + dx, start.y + i * sign(dy));
        }
    }
    showNodes({widgets->Button_design_strage, widgets->text_road_build_up}, false);
    showNodes({widgets->Button_design_end, widgets->Button_design_delete}, true);
}
