/*
 * Moves objects between the map and the temporary stock. Towards the stock, select_tmpDragObject
 * picks an object up, move_tmpObject drags it and tmp_drag_after parks it if it is let go over the
 * button. Back again, set_tmpstockwindow lists what is parked and select_tmpstockObject puts the
 * chosen entry in hand, to be moved by move_tmpstockObject. mydata->list_index serves both ways
 * with different meanings: a place in build_objects while dragging to the stock, a row of the list
 * when choosing from it.
 */
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/grid.h"
#include "records/scene_data.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "town/list_window.h"
#include "town/objects.h"
#include "town/placing.h"
#include "town/town_index.h"
#include "widgets/pictures.h"

#include <algorithm>

// The temporary stock: objects that are parked while the town is rearranged. The server knows nothing of it.

namespace {

// Counted before the tabs are told apart: with 30 parked, the last 6 show up in no tab until
// others leave. listParked doesn't check the row, so build_list_objects needs at least this many.
constexpr int kListed = 24; // the oldest ones
constexpr Cell kOffsets[] = {{0, 0}};

// Matches are packed from row 0 without gaps, so the count is also the first empty row. The whole
// table is cleared first, or entries of another tab would remain.
int listParked()
{
    for (auto& row : build_list_objects) {
        row.fill(0);
    }
    int count = 0;
    const std::size_t end = std::min<std::size_t>(tmpstock_objects.size(), kListed);
    for (std::size_t i = 0; i < end; ++i) {
        if (shopTabOf(tmpstock_objects[i]->object_id) == mydata->list_tab) {
            build_list_objects[std::size_t(count++)][std::size_t(mydata->list_tab)] =
                tmpstock_objects[i]->object_id;
        }
    }
    return count;
}

// An empty tab gives way to the one of the oldest object.
int listAny()
{
    const int count = listParked();
    if (count > 0 || tmpstock_objects.empty()) {
        return count;
    }
    mydata->list_tab = shopTabOf(tmpstock_objects.front()->object_id);
    // Finds at least one entry, since the oldest object is among those listed and the tab is now
    // its own.
    return listParked();
}

void fillCell(engine::Sprite& cell, int object_id, bool large)
{
    const engine::Vec2 middle{cell.size().width / 2, cell.size().height / 2};
    engine::Sprite& picture =
        addCellObject(cell, object_id, 1, 1, middle + engine::Vec2{0, large ? 3.0f : 10.0f});
    fitPicture(picture, large ? engine::Size{100, 60} : engine::Size{60, 50}, 100);
    if (large) {
        addCellName(cell, searchImageBuildName(object_id));
    }
    // Equal objects aren't added up; each has a cell of its own.
    addCellText(cell, "x1", large ? 20 : 12, {middle.x, large ? 17.0f : 13.0f}, kCellText);
}

// Null when nothing was picked up or when the index no longer fits the list.
Build_Object* parkedInHand()
{
    const int index = mydata->list_index;
    return mydata->drag_active && index >= 0 && index < int(build_objects.size())
               ? build_objects[std::size_t(index)].get()
               : nullptr;
}

} // namespace

// ---- parking ----

void gameScene::select_tmpDragObject(int x, int y)
{
    if (!isFreeOf(BLOCK_GESTURE)) {
        return;
    }
    mydata->list_index = -1;
    townIndex().eachAt(cellAt({float(x), float(y)}), [](int index) {
        const Build_Object& object = *build_objects[std::size_t(index)];
        // The first object that qualifies wins; the test for a negative index keeps later ones on
        // the same cell from replacing it.
        if (mydata->list_index < 0 && isMovable(object) && object.instance_id >= kIdClientMade) {
            mydata->list_index = index;
            mydata->drag_active = true;
            mydata->drag_origin_x = object.grid_x;
            mydata->drag_origin_y = object.grid_y;
        }
    });
}

void gameScene::move_tmpObject(int x, int y, int, int)
{
    if (Build_Object* object = parkedInHand()) {
        const Cell finger = cellAt({float(x), float(y)});
        // Moves by as many cells as the finger has gone since the touch, so the object doesn't
        // jump under it. From (12, 8), touched at (13, 9) with the finger now at (16, 9), it goes
        // to (15, 8).
        moveObject(*object, {mydata->drag_origin_x + finger.x - mydata->touch_grid_x,
                             mydata->drag_origin_y + finger.y - mydata->touch_grid_y});
    }
}

void gameScene::tmp_drag_after(int x, int y)
{
    Build_Object* object = parkedInHand();
    if (!object) {
        return;
    }
    // Back to its old cell in any case. The drag tests for no free place, so an object that isn't
    // parked must not stay where the finger left it.
    moveObject(*object, {mydata->drag_origin_x, mydata->drag_origin_y});
    if (widgets->Button_temp_mode && widgets->Button_temp_mode->hitBy({float(x), float(y)})) {
        // The stock takes its share before the object leaves the town; the other way round the
        // index would already point at another one.
        tmpstock_objects.push_back(build_objects[std::size_t(mydata->list_index)]);
        takeObjectOut(std::size_t(mydata->list_index));
        setAllRoadGraphics();
        if (mydata->list_mode == SCENE_STOCK_LIST) { // it comes back when the parking ends
            set_tmpstockwindow();
        }
    }
    mydata->list_index = -1;
}

// ---- the list, and back onto the map ----

void gameScene::set_tmpstockwindow()
{
    // Must run before the window is made: it may change the tab, and the window needs the count.
    const int count = listAny();
    ListWindow list(*this, count);
    for (int row = list.first(); row < list.end(); ++row) {
        fillCell(list.addCell(row, row), build_list_objects[std::size_t(row)][std::size_t(mydata->list_tab)],
                 list.large());
    }
    list.show();
    list.tellEmpty("ls02007", "現在、このカテゴリーには何も格納されていません。");
}

void gameScene::select_tmpstockObject(int, int, int row)
{
    if (row < 0 || mydata->scene_mode != SCENE_STOCK_LIST) {
        return;
    }
    // chosenEntry reads list_index, so it is set first and taken back if the row turns out to be
    // empty.
    mydata->list_index = row;
    const int object_id = chosenEntry();
    if (object_id <= 0) {
        mydata->list_index = -1;
        return;
    }
    mydata->place_kind = PLACE_OBJECT;
    takeNewObject(*this, object_id, 0, 1, 1, kOffsets);
    mydata->no_free_cell = false; // it may be dragged to a free place
    const int kind = searchImageBuildType(object_id);
    showNodes({widgets->Button_design_rotate}, kind != BUILD_ROAD && kind != BUILD_OTHER);
    // From here on move_tmpstockObject reacts, and objectsOfTown counts the object in hand.
    mydata->scene_mode = SCENE_STOCK_PLACE;
    setAllFieldGrid(false, false, row);
}

void gameScene::move_tmpstockObject(int x, int y, int, int)
{
    if (mydata->scene_mode == SCENE_STOCK_PLACE) {
        dragObject(*this, x, y, true);
    }
}
