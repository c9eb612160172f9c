/*
 * Finishes or gives up whatever is being placed. gameScene::build_save chooses by scene_mode; the
 * save functions check room and payment and return the sound to play. build_finish then moves the
 * pending objects from building_objects to build_objects and again uses scene_mode to tell
 * storage, parked stock and shop apart. The mode may therefore change only afterwards, through
 * returnToList or setModeGame, and the latter also throws away what is still pending.
 */
#include "dialogs/game_dialog.h"
#include "net/connection.h"
#include "net/notices.h"
#include "net/town_changes.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/grid.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/steps.h"
#include "scene/touch_gate.h"
#include "scene/tutorial.h"
#include "town/before.h"
#include "town/effect_pool.h"
#include "town/objects.h"
#include "town/placing.h"
#include "town/town_index.h"

#include <algorithm>

// The end of every placing: kept, with what it costs and the news for the server, or given up.

namespace {

constexpr int kCountFrames = 70; // until the people of a new house are counted

void play(int sound)
{
    if (sound != kNoSound) {
        playSound(sound);
    }
}

bool usesEnergy(const Build_Object& object)
{
    return object.build_type != BUILD_ROAD;
}

// Goes by the mode alone, so it must be asked before returnToList or setModeGame changes it.
bool fromStorage()
{
    const int mode = mydata->scene_mode;
    return mode == SCENE_STORAGE_LIST || mode == SCENE_STORAGE_PLACE || mode == SCENE_STORAGE_ROAD;
}

// Parts of the city hall have a message of their own. The default price is empty: moving one costs
// nothing.
void reportCustomPart(const Build_Object& object, const Price& price = {})
{
    game_cont->central_storage_out(mynetdata->map_id, object.instance_id, object.grid_x, object.grid_y,
                                   object.direction, price);
}

void reportMoved(Build_Object& object)
{
    if (isCustomPart(object)) {
        reportCustomPart(object);
        return;
    }
    // The call below isn't told which object it is about; during it this one alone carries the
    // moved mark. Marks on other objects are lost here.
    for (const auto& other : build_objects) {
        other->moved = other.get() == &object;
    }
    game_cont->user_build_design2(mynetdata->map_id, false);
    object.moved = false;
}

// ---- where a new object of the town comes from ----

void comesFromStorage(gameScene& town, Build_Object& object, Price price)
{
    // Stored objects of the same kind, color and grade are interchangeable, so the first match is
    // taken. The new object takes over its instance id, by which the server is told what left the
    // storage.
    const auto stored = std::ranges::find_if(strage_objects, [&](const auto& other) {
        return other->object_id == object.object_id && other->color == object.color &&
               other->grade == object.grade;
    });
    if (stored != strage_objects.end()) {
        object.instance_id = (*stored)->instance_id;
        // Has to happen before the erase, which ends the stored entry. `price` is a copy, so this
        // note stays with the one object even when several are finished together.
        price.changes = {asItStands(**stored)};
        strage_objects.erase(stored);
    }
    if (isCustomPart(object)) {
        town.checkMissionAction(ACTION_CUSTOM_PART, 0, 1);
        reportCustomPart(object, price);
    } else {
        game_cont->strage_out(object.instance_id, mynetdata->map_id, object.grade, object.color,
                              object.direction, object.grid_x, object.grid_y, usesEnergy(object), price);
    }
}

// A parked building comes back as it was and is reported as moved.
void comesFromStock(Build_Object& object)
{
    const auto parked = std::ranges::find_if(
        tmpstock_objects, [&](const auto& other) { return other->object_id == object.object_id; });
    if (parked == tmpstock_objects.end()) {
        return;
    }
    // Copies the data part of the parked building over the new object and leaves the rest, such as
    // its sprite, alone. `placed` keeps what belongs to the new spot and is put back below: cell,
    // screen position, direction and node tag.
    Build_Object_Dummy& data = object;
    const Build_Object_Dummy placed = data;
    data = **parked;
    tmpstock_objects.erase(parked);
    // With the building parked from x 10 and placed at x 14, grid_x ends as 14 and saved_grid_x as
    // 10.
    data.saved_grid_x = std::exchange(data.grid_x, placed.grid_x); // where the server still has it
    data.saved_grid_y = std::exchange(data.grid_y, placed.grid_y);
    data.screen_x = placed.screen_x;
    data.screen_y = placed.screen_y;
    data.saved_direction = std::exchange(data.direction, placed.direction);
    data.node_tag = placed.node_tag;
    // The state of the icon came with the copied data, so the new object's picture has to be set
    // to match.
    if (object.icon_state != ICON_NONE) {
        object.setTexture_coinIcon(object.icon_state, false);
    }
    reportMoved(object);
}

void comesFromShop(gameScene& town, Build_Object& object, std::vector<BuildLocation>& locations)
{
    if (mydata->scene_mode == SCENE_BUILD_PLACE) {
        town.checkMissionAction(ACTION_BUILD, object.object_id, 1);
        serchBuildcountAdd(object.object_id, 1);
    }
    object.instance_id = kIdBuilt; // until the server names it
    // Objects from the shop aren't reported one by one; build_finish sends the collected places as
    // one order.
    locations.push_back({object.grid_x, object.grid_y, object.direction});
}

void order(const Build_Object& object, const std::vector<BuildLocation>& locations, const Price& each)
{
    const int id = object.object_id;
    // `each` is the price of one object: three pieces of road at 50 are ordered for 150. The award
    // is set after the multiplication and so stays at one.
    Price price = each * int(locations.size());
    if (tutorialDone()) {
        price.awards = {{AWARD_BUILT, 1}}; // a whole line counts as one
    }
    game_cont->user_build_object(mynetdata->map_id, id, object.grade, object.color, object.direction,
                                 locations, usesEnergy(object), searchImageShopType(id),
                                 searchShopDisplayID(id), price);
    // What has been bought is no longer recommended; the first entry with this object goes.
    const auto recommended =
        std::ranges::find_if(recommend_shop_list, [id](const auto& entry) { return entry->object_id == id; });
    if (recommended != recommend_shop_list.end()) {
        recommend_shop_list.erase(recommended);
    }
}

// ---- the ways to save ----

int saveBuilding(gameScene& town)
{
    if (building_objects.empty()) {
        return SE_CANCEL;
    }
    const Build_Object& object = *building_objects.back();
    const int id = object.object_id;
    // The new building's use is added to what the town already draws: with a supply of 100 and 90
    // in use, one that needs 15 is refused, one that needs 10 is not.
    if (town.select_buildElc(id) &&
        mynetdata->energy_supply < town.getBuildElcUse() + searchImageElcUse(id, object.grade)) {
        town.showNotElc();
        return SE_CANCEL;
    }
    if (!pendingFits()) {
        return SE_CANCEL;
    }
    const Price price = buildingPrice(id);
    // Nothing is paid on this path. The object stays pending while the player is asked.
    if (price.crystals > 0) {
        if (town.affords({.crystals = price.crystals})) {
            town.showBuildCrystal(); // whose OK goes on
        }
        return kNoSound;
    }
    // Paid before it is built; buildComp gives the price back if it can't go on.
    return town.pays(price) ? town.buildComp(price) : int(kNoSound);
}

int saveStored(gameScene& town)
{
    if (building_objects.empty() || !pendingFits()) {
        return SE_CANCEL;
    }
    const Price price{.stamina =
                          check_stamina_use(isCustomPart(*building_objects.back()) ? ACTION_PLACE_CUSTOM
                                                                                   : ACTION_PLACE_STORED)};
    if (!town.pays(price)) {
        return kNoSound;
    }
    // Must come before build_finish, which empties building_objects. returnToList comes last
    // because build_finish still needs the mode to know the object is from storage.
    bounce(*building_objects.back());
    town.build_finish(price);
    returnToList(town);
    return SE_CANCEL;
}

int saveParked(gameScene& town)
{
    if (building_objects.empty() || !pendingFits()) {
        return SE_CANCEL;
    }
    town.build_finish();
    // Set before returnToList, which takes the next mode from list_mode.
    mydata->list_mode = SCENE_STOCK_LIST;
    returnToList(town);
    return SE_CANCEL;
}

bool selectionFits()
{
    for (std::size_t i = 0; i < build_objects.size(); ++i) {
        const Build_Object& object = *build_objects[i];
        if (object.moved &&
            !checkBuildGridSize(object.grid_x, object.grid_y, object.grid_w, object.grid_h, -1, int(i), -1,
                                searchImageBuildCategory(object.object_id), false)) {
            return false;
        }
    }
    return true;
}

int saveDesign(gameScene& town, bool save)
{
    if (!save && (mydata->design_moved || mydata->design_rotated)) {
        town.removeBuildObjects();
    }
    // The selection stays as it is, still in this mode, so the player can look for another place.
    if (save && !selectionFits()) {
        return SE_DECIDE2;
    }
    // Taken after the branch for giving up, so it goes by the flags as removeBuildObjects leaves
    // them.
    const bool changed = mydata->design_moved || mydata->design_rotated;
    for (const auto& object : build_objects) {
        if (!object->moved) {
            continue;
        }
        object->sprite->setOpacity(255);
        object->sprite->setColor(engine::kWhite);
        bounce(*object);
        // Custom parts are reported one at a time here; the single call after the loop is for the
        // design as a whole.
        if (changed && isCustomPart(*object)) {
            reportCustomPart(*object);
        }
        town.tutorial_check(changed && lesson().waits == FOR_MOVED_HOUSE && object.get() == lessonHouse());
    }
    if (changed) {
        game_cont->user_build_design2(mynetdata->map_id, false);
    }
    // The marks are cleared after the report, not in the loop above, so they still stand while it
    // is made.
    for (const auto& object : build_objects) {
        object->moved = false;
    }
    returnToList(town);
    return SE_DECIDE2;
}

} // namespace

// Ends a placing that was begun from a list. The caller must have set list_mode, as it becomes the
// new mode; setModeGame is the way back to play instead.
void returnToList(gameScene& town)
{
    showNodes({town.fieldLayer->child(TAG_CITYHALL_FRAME)}, false);
    hideTools(town);
    mydata->scene_mode = mydata->list_mode;
    mydata->design_moved = mydata->design_rotated = false;
    mydata->list_index = -1;
    town.set_listSize(0);
    town.setAllFieldGrid(false, false, 0);
}

void giveUpPlacing(gameScene& town)
{
    // A line of roads consists of many pending pieces and has its own removal; a single object is
    // simply deleted.
    if (mydata->place_kind == PLACE_ROAD_LINE) {
        removeRoadLine(town);
        town.setModeGame();
    } else {
        town.delete_building_object();
    }
}

Price buildingPrice(int object_id)
{
    Price price = priceIn(searchImageShopType(object_id), searchImageBuildCost(object_id));
    price.recycle_points = 0; // those are traded, not built
    // A price is what the player gives, so points gained are negative: a building worth 5 points
    // has -5 here.
    price.cityhall_points = -pointsOfBuilding(object_id);
    price.stamina = staminaFor(searchImageBuildUseStamina(object_id), ACTION_BUILD);
    return price;
}

// A piece of road takes a tenth, rounded down but at least 1 unless the action is free: 25 gives
// 2, 5 gives 1, 0 stays 0.
int roadStamina(int stamina)
{
    return stamina > 0 ? std::max(stamina / 10, 1) : 0;
}

Price roadPrice(int object_id, bool stored)
{
    Price price = stored ? Price{} : buildingPrice(object_id);
    // Replaces the stamina from buildingPrice, so for roads the object's own need has no effect.
    // The price is for one piece; a stored piece costs nothing else.
    price.stamina = roadStamina(check_stamina_use(stored ? ACTION_PLACE_STORED : ACTION_BUILD));
    return price;
}

void gameScene::build_save(bool save)
{
    checkbuild_docking_clear();
    const bool road = mydata->place_kind == PLACE_ROAD_LINE;
    // Giving up keeps this sound, since those branches don't set another.
    int sound = SE_CANCEL;
    switch (mydata->scene_mode) {
    case SCENE_BUILD_PLACE:
        if (save) {
            sound = road ? saveRoadLine(*this, false) : saveBuilding(*this);
        } else {
            giveUpPlacing(*this);
            button_design_Action();
        }
        break;
    case SCENE_STORAGE_ROAD:
        if (save) {
            sound = saveRoadLine(*this, true);
        } else {
            giveUpPlacing(*this);
        }
        break;
    case SCENE_STORAGE_PLACE:
        if (save) {
            sound = saveStored(*this);
        } else {
            delete_building_object();
            button_design_Action();
        }
        break;
    case SCENE_STOCK_PLACE:
        if (save) {
            sound = saveParked(*this);
        } else {
            delete_building_object();
        }
        break;
    case SCENE_DESIGN_SELECTED:
        sound = saveDesign(*this, save);
        break;
    // Nothing is pending in these modes, so saving and giving up both lead back to play.
    case SCENE_DESIGN:
    case SCENE_BUILD_LIST:
    case SCENE_STORAGE_LIST:
    case SCENE_PRESENTS:
    case SCENE_STOCK_LIST:
        setModeGame();
        break;
    default:
        break;
    }
    play(sound);
}

int gameScene::buildComp(const Price& price)
{
    const int wanted = lesson().building.object_id;
    // Called with the price already paid, so leaving without a building must return it. A lesson
    // that asks for a certain building accepts no other; 0 means it doesn't ask for one.
    if (building_objects.empty() || (wanted != 0 && building_objects.back()->object_id != wanted)) {
        giveBack(price);
        return kNoSound;
    }
    Build_Object& object = *building_objects.back();
    if (pointsOfBuilding(object.object_id) != 0) {
        const engine::Vec2 place = screenPointOf({object.grid_x, object.grid_y});
        setEffectCentralPoint(object.grid_x, object.grid_y, int(place.x), int(place.y), ACTION_BUILD);
    }
    if (tutorialDone()) {
        bounce(object);
    }
    build_finish(price);
    // Must follow build_finish: setModeGame removes pending objects from the field and changes the
    // mode that build_finish reads.
    setModeGame();
    if (tutorialDone()) {
        return SE_BUILD2;
    }
    if (lesson().waits == FOR_PEOPLE) {
        // Stores a frame to wait for, not a length: at frame 500 it becomes 570.
        mynetdata->tutorial_sub = mydata->frame_step + kCountFrames;
        setIndicator(0);
    }
    tutorial_check(lesson().waits == FOR_BUILDING);
    return kNoSound;
}

void gameScene::build_finish(const Price& each)
{
    // The pending list is emptied first, so the objects have a single owner from here on and a
    // second call finds nothing to do.
    const SharedList<Build_Object> finished = std::exchange(building_objects, {});
    if (finished.empty()) {
        return;
    }
    std::vector<BuildLocation> locations;
    for (const auto& object : finished) {
        build_objects.push_back(object);
        setEffectSingle(EFFECT_PUT, object->grid_x, object->grid_y, 0, 0, object->grid_w);
        if (fromStorage()) {
            comesFromStorage(*this, *object, each);
        } else if (mydata->scene_mode == SCENE_STOCK_PLACE) {
            comesFromStock(*object);
        } else {
            comesFromShop(*this, *object, locations);
        }
        // Takes back the look the object had while it was pending.
        object->sprite->setOpacity(255);
        object->sprite->setColor(engine::kWhite);
        object->setZOrder(depthOf(*object));
    }
    // build_objects has grown, so positions held by the index are out of date.
    townIndex().changed();
    if (!locations.empty()) {
        // One order covers all the places and takes kind, grade and color from the last object, so
        // objects finished together must be alike.
        order(*finished.back(), locations, each);
    }
    setAllFieldGrid(false, false, 0);
    playSound(SE_BUILD2);
}

// To its old place while that is free, else to the nearest free one. What fits nowhere stays parked.
void gameScene::returnParked()
{
    // Walks over a copy, because the body erases from tmpstock_objects and may append to it again.
    for (const std::shared_ptr<Build_Object>& object : SharedList<Build_Object>(tmpstock_objects)) {
        const Cell old{object->grid_x, object->grid_y};
        Cell cell = old;
        const int subcategory = searchImageBuildCategory(object->object_id);
        std::erase(tmpstock_objects, object); // it is not in its own way
        // findFreeCell is asked only when the old place is taken. It puts what it finds into
        // `cell`, while `old` keeps the former place for the comparison below.
        if (!checkBuildGridSize(cell.x, cell.y, object->grid_w, object->grid_h, -1, -1, -1, subcategory,
                                false) &&
            !findFreeCell(cell.x, cell.y, object->grid_w, object->grid_h, subcategory)) {
            tmpstock_objects.push_back(object);
            continue;
        }
        object->saved_grid_x = old.x;
        object->saved_grid_y = old.y;
        build_objects.push_back(object);
        addToField(*fieldLayer, *object);
        moveObject(*object, cell);
        if (object->icon_state != ICON_NONE) {
            object->setTexture_coinIcon(object->icon_state, true);
        }
        // Back on its old cell there is nothing new for the server, so no message is sent.
        if (cell.x != old.x || cell.y != old.y) {
            reportMoved(*object);
        }
    }
    // Done once after the loop, as returned pieces of road change the shape of their neighbours.
    setAllRoadGraphics();
}

void gameScene::setModeGame()
{
    mydata->scene_mode = SCENE_PLAY;
    // In a visited town the mode is all that changes; the rest deals with the player's own
    // building.
    if (isVisit()) {
        return;
    }
    // Whatever is still pending is given up here, so objects to be kept must have gone through
    // build_finish before.
    for (const auto& object : building_objects) {
        leaveField(*object);
    }
    building_objects.clear();
    for (const auto& object : build_objects) {
        if (object->moved && !mydata->grid_visible) {
            object->sprite->setOpacity(255);
        }
    }
    mydata->list_index = -1;
    showNodes({fieldLayer->child(TAG_CITYHALL_FRAME)}, false);
    showButtons(*this);
    checkbuild_factory_rebuild_clear();
}

void gameScene::check_build_cancel()
{
    // Reads the mark and clears it together, so one failed search brings one notice.
    if (!std::exchange(mydata->no_free_cell, false)) {
        return;
    }
    gameDialog::create(DIALOG_NOTICE, localText("ls07001", "建設"),
                       localText("ls07002", "付近に建設可能な場所がありません"))
        ->showOn(this, Z_CARD);
    setModeGame();
    setAllFieldGrid(false, false, 0);
}
