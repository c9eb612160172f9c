/*
 * Moves objects between the town and tmpstock_objects, which keeps them alive while they are out
 * of the town. A drag starts in select_tmpDragObject, and tmp_drag_after parks the object if it is
 * let go over the button. From the list an object goes in hand through takeInHand, and parkAgain
 * puts it back. While parked, an object keeps its old cell in grid_x and grid_y; returnParked and
 * makeWay both start their search there, so nothing may overwrite it carelessly.
 */
#include "editor/edit.h"
#include "editor/list_window.h"
#include "editor/placing.h"
#include "editor/taps.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/grid.h"
#include "records/scene_data.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "town/objects.h"
#include "widgets/cells.h"
#include "widgets/pictures.h"

#include <algorithm>
#include <iterator>

// The temporary stock: objects that are parked while the town is rearranged. The server knows nothing of it.

namespace {

constexpr int kListed = 24; // the oldest ones

// Those of the tab on show.
SharedList<Build_Object> listed()
{
    SharedList<Build_Object> objects;
    // The limit counts parked objects before the tab is applied. With 30 parked, only the first 24
    // are looked at, and the list may show far fewer.
    const std::size_t end = std::min<std::size_t>(tmpstock_objects.size(), kListed);
    std::copy_if(tmpstock_objects.begin(), tmpstock_objects.begin() + std::ptrdiff_t(end),
                 std::back_inserter(objects),
                 [](const auto& object) { return shopTabOf(object->object_id) == mydata->list_tab; });
    return objects;
}

void fillCell(engine::Sprite& cell, const Build_Object& object, bool large)
{
    const engine::Vec2 middle{cell.size().width / 2, cell.size().height / 2};
    engine::Sprite& picture = addCellObject(cell, object.object_id, object.grade, object.color,
                                            middle + engine::Vec2{0, large ? 3.0f : 10.0f});
    fitPicture(picture, large ? engine::Size{100, 60} : engine::Size{60, 50}, 100);
    if (large) {
        addCellName(cell, searchImageBuildName(object.object_id));
    }
    addCellText(cell, "x1", large ? 20 : 12, {middle.x, large ? 17.0f : 13.0f}, kCellText);
}

Build_Object* heldForParking()
{
    // Null when no drag is running or the object is gone. The pointer owns nothing, so another
    // list has to keep the object alive while it is used.
    return mydata->scene_mode == SCENE_PARKING && mydata->drag_active ? mydata->lead.lock().get() : nullptr;
}

} // namespace

// ---- parking ----

void gameScene::select_tmpDragObject(int x, int y)
{
    if (!isFreeOf(BLOCK_GESTURE)) {
        return;
    }
    Build_Object* object = objectUnder({float(x), float(y)}, [](const Build_Object& other) {
        return isMovable(other) && other.instance_id >= kIdClientMade;
    });
    mydata->drag_active = object != nullptr;
    if (object) {
        // Held weakly, so a drag doesn't keep an object alive. The origin is noted for
        // move_tmpObject, which counts from it, and for dropParking, which returns to it.
        mydata->lead = object->weak_from_this();
        mydata->drag_origin_x = object->grid_x;
        mydata->drag_origin_y = object->grid_y;
    }
}

void gameScene::move_tmpObject(int x, int y, int, int)
{
    if (Build_Object* object = heldForParking()) {
        const Cell finger = cellAt({float(x), float(y)});
        moveObject(*object, {mydata->drag_origin_x + finger.x - mydata->touch_grid_x,
                             mydata->drag_origin_y + finger.y - mydata->touch_grid_y});
    }
}

void dropParking()
{
    if (Build_Object* object = heldForParking()) {
        moveObject(*object, {mydata->drag_origin_x, mydata->drag_origin_y});
        mydata->drag_active = false;
    }
}

void gameScene::tmp_drag_after(int x, int y)
{
    Build_Object* object = heldForParking();
    // The object is fetched first because dropParking ends the drag, after which heldForParking
    // gives null. Going back to the origin before parking makes grid_x and grid_y the old place
    // again, not the cell under the button.
    dropParking();
    if (object && widgets->Button_temp_mode && widgets->Button_temp_mode->hitBy({float(x), float(y)})) {
        // The parked list becomes an owner before the object leaves the town, so it can't be
        // destroyed in between.
        tmpstock_objects.push_back(object->shared_from_this());
        takeObjectOut(*object);
        setAllRoadGraphics();
        if (mydata->list_mode == SCENE_STOCK_LIST) { // it comes back when the parking ends
            set_tmpstockwindow();
        }
    }
}

// ---- the list, and back onto the map ----

int parkedTab()
{
    // When the tab on show has nothing among the listed objects, the tab of the oldest parked one
    // is chosen, so that the list doesn't open empty. Otherwise the current tab stays, but never
    // below TAB_HOUSES.
    if (listed().empty() && !tmpstock_objects.empty()) {
        return shopTabOf(tmpstock_objects.front()->object_id);
    }
    return std::max(mydata->list_tab, int(TAB_HOUSES));
}

void gameScene::set_tmpstockwindow()
{
    const SharedList<Build_Object> objects = listed();
    ListWindow list(*this, int(objects.size()));
    for (int row = list.first(); row < list.end(); ++row) {
        fillCell(list.addCell(row, row), *objects[std::size_t(row)], list.large());
    }
    list.show();
    list.tellEmpty("ls02007", "現在、このカテゴリーには何も格納されていません。");
}

void gameScene::select_tmpstockObject(int, int, int row)
{
    // Built by the same rule as in set_tmpstockwindow, so a row number means the same object in
    // both. This local copy also keeps the object alive when it is erased from the stock below.
    const SharedList<Build_Object> objects = listed();
    if (mydata->scene_mode != SCENE_STOCK_LIST || row < 0 || row >= int(objects.size())) {
        return;
    }
    const std::shared_ptr<Build_Object>& object = objects[std::size_t(row)];
    std::erase(tmpstock_objects, object);
    // Its old place and direction, for parkAgain; takeInHand is about to overwrite the cell.
    object->saved_grid_x = object->grid_x;
    object->saved_grid_y = object->grid_y;
    object->saved_direction = object->direction;
    mydata->place_kind = PLACE_OBJECT;
    takeInHand(*this, object, middleCell());
    // Has to follow takeInHand, which sets the flag when it finds no room.
    mydata->no_free_cell = false; // it may be dragged to a free place
    beginEdit(SCENE_STOCK_PLACE);
    setAllFieldGrid(false, false, 0);
}

void parkAgain(const std::shared_ptr<Build_Object>& object)
{
    // Undoes what being in hand changed: cell, direction, the half transparency and the red of a
    // blocked place. The object joins the end of the stock, not its former position.
    object->grid_x = object->saved_grid_x;
    object->grid_y = object->saved_grid_y;
    turnObject(*object, object->saved_direction);
    object->sprite->setOpacity(255);
    object->sprite->setColor(engine::kWhite);
    tmpstock_objects.push_back(object);
}

void gameScene::move_tmpstockObject(int x, int y, int, int)
{
    if (mydata->scene_mode == SCENE_STOCK_PLACE) {
        dragObject(*this, x, y, true);
    }
}

// ---- their old places ----

// To its old place while that is free, else to the nearest free one. What fits nowhere stays parked.
void returnParked(gameScene& town)
{
    // Runs over a copy, since the loop erases from the stock and may append to it.
    for (const std::shared_ptr<Build_Object>& object : SharedList<Build_Object>(tmpstock_objects)) {
        const Cell old{object->grid_x, object->grid_y};
        Cell cell = old;
        const int subcategory = searchImageBuildCategory(object->object_id);
        std::erase(tmpstock_objects, object); // it is not in its own way
        // findFreeCell is asked only when the old place is taken, and it writes its find into
        // cell. If that fails too, the object is parked again and the next one is tried.
        if (!checkBuildGridSize(cell.x, cell.y, object->grid_w, object->grid_h, -1, -1, -1, subcategory,
                                false) &&
            !findFreeCell(cell.x, cell.y, object->grid_w, object->grid_h, subcategory)) {
            tmpstock_objects.push_back(object);
            continue;
        }
        object->saved_grid_x = old.x;
        object->saved_grid_y = old.y;
        object->saved_direction = object->direction;
        build_objects.push_back(object);
        addToField(*town.fieldLayer, *object);
        moveObject(*object, cell);
        if (object->icon_state != ICON_NONE) {
            object->setTexture_coinIcon(object->icon_state, true);
        }
        // An object back at its old place needs no report, because for the server it never left.
        if (cell.x != old.x || cell.y != old.y) {
            reportPlaces({object.get()}, false);
        }
    }
    town.setAllRoadGraphics();
}

bool makeWay(std::vector<Build_Object*>& moved)
{
    // Only these first entries are the arrivals. Parked objects that give way are appended behind
    // them and are not compared with later ones.
    const std::size_t coming = moved.size();
    for (const auto& parked : tmpstock_objects) {
        const bool stays =
            std::none_of(moved.begin(), moved.begin() + std::ptrdiff_t(coming),
                         [&](const Build_Object* object) { return overlap(*object, *parked); });
        if (stays) {
            continue;
        }
        const Cell old{parked->grid_x, parked->grid_y};
        if (!findFreeCell(parked->grid_x, parked->grid_y, parked->grid_w, parked->grid_h,
                          searchImageBuildCategory(parked->object_id))) {
            // Puts back the cells of those that had already given way. With two arrivals and one
            // moved object, only entry 2 is restored.
            for (std::size_t i = coming; i < moved.size(); ++i) {
                moved[i]->grid_x = moved[i]->saved_grid_x;
                moved[i]->grid_y = moved[i]->saved_grid_y;
            }
            return false;
        }
        parked->saved_grid_x = old.x;
        parked->saved_grid_y = old.y;
        moved.push_back(parked.get());
    }
    return true;
}
