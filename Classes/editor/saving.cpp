/*
 * build_save is the way in: it chooses a save function by scene mode and plays the sound that
 * comes back. The save functions check space and price as far as their mode needs it; those for
 * new, stored and parked objects then lead to build_finish, which moves everything from
 * building_objects to build_objects and reports it to the server. build_finish reads the scene
 * mode to tell storage, stock and shop apart, so endEdit has to come after it. Moved objects take
 * another path, through saveDesign and reportPlaces, and are compared with the place saved when
 * they were selected.
 */
#include "editor/edit.h"
#include "editor/placing.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/before.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/tutorial.h"
#include "town/effect_pool.h"
#include "town/objects.h"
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

bool fromStorage()
{
    const SceneMode mode = mydata->scene_mode;
    return mode == SCENE_STORAGE_LIST || mode == SCENE_STORAGE_PLACE || mode == SCENE_STORAGE_ROAD;
}

void reportCustomPart(const Build_Object& object, const Price& price)
{
    game_cont->central_storage_out(shown_town.map_id, object.instance_id, object.grid_x, object.grid_y,
                                   object.direction, price);
}

void makeWayForPending()
{
    std::vector<Build_Object*> objects;
    for (const auto& object : building_objects) {
        objects.push_back(object.get());
    }
    if (makeWay(objects)) {
        // makeWay adds the objects it pushed aside behind the pending ones. With 2 pending and 3
        // pushed, the first two entries are cut off and the other three reported, marked as not
        // moved by the player.
        objects.erase(objects.begin(), objects.begin() + std::ptrdiff_t(building_objects.size()));
        reportPlaces(objects, false);
    }
}

// ---- where a new object of the town comes from ----

void comesFromStorage(Build_Object& object, Price price)
{
    // One stored piece with the same id, colour and grade is as good as another. The first match
    // hands its server id to the new object.
    const auto stored = std::ranges::find_if(strage_objects, [&](const auto& other) {
        return other->object_id == object.object_id && other->color == object.color &&
               other->grade == object.grade;
    });
    if (stored != strage_objects.end()) {
        object.instance_id = (*stored)->instance_id;
        // Written to this object's own copy of the price, so the next object of a line starts from
        // a clean one. It must come before the erase, which takes the stored piece away and makes
        // the iterator invalid.
        price.changes = {asItStands(**stored)};
        strage_objects.erase(stored);
    }
    if (isCustomPart(object)) {
        price.actions = {{{ACTION_CUSTOM_PART, 0}, 1}};
        reportCustomPart(object, price);
    } else {
        game_cont->strage_out(object.instance_id, shown_town.map_id, object.grade, object.color,
                              object.direction, object.grid_x, object.grid_y, usesEnergy(object), price);
    }
}

// Sends nothing itself. The places are gathered so that order can report a whole line in one
// request.
void comesFromShop(Build_Object& object, std::vector<BuildLocation>& locations)
{
    if (mydata->scene_mode == SCENE_BUILD_PLACE) {
        serchBuildcountAdd(object.object_id, 1);
    }
    object.instance_id = kIdBuilt; // until the server names it
    locations.push_back({object.grid_x, object.grid_y, object.direction});
}

void order(const Build_Object& object, const std::vector<BuildLocation>& locations, const Price& each)
{
    const int id = object.object_id;
    // The price handed in is that of one object: 8 tiles at 50 are ordered for 400, while a house
    // counts as a line of one.
    Price price = each * int(locations.size());
    price.awards = {{AWARD_BUILT, 1}}; // a whole line counts as one
    if (mydata->scene_mode == SCENE_BUILD_PLACE) {
        price.actions = {{{ACTION_BUILD, id}, int(locations.size())}};
    }
    game_cont->user_build_object(shown_town.map_id, id, object.grade, object.color, object.direction,
                                 locations, usesEnergy(object), searchImageShopType(id),
                                 searchShopDisplayID(id), price);
}

// ---- the ways to save ----

int saveBuilding(gameScene& town)
{
    if (building_objects.empty()) {
        return SE_CANCEL;
    }
    const Build_Object& object = *building_objects.back();
    const int id = object.object_id;
    // A refusal here leaves the object pending and the mode unchanged, so the player can try
    // another cell.
    if (!town.hasPowerFor(id, object.grade) || !pendingFits()) {
        return SE_CANCEL;
    }
    const Price price = buildingPrice(id);
    // Crystals aren't taken at this point. The object stays pending while the question is open,
    // and without enough crystals the question doesn't appear.
    if (price.crystals > 0) {
        if (town.affords({.crystals = price.crystals})) {
            town.showBuildCrystal(); // whose OK goes on
        }
        return kNoSound;
    }
    // Payment comes first, and buildComp gives the price back if it then finds nothing it may
    // build.
    return town.pays(price) ? town.buildComp(price) : int(kNoSound);
}

int saveStored(gameScene& town)
{
    if (building_objects.empty()) {
        return SE_CANCEL;
    }
    const Build_Object& object = *building_objects.back();
    if (!town.hasPowerFor(object.object_id, object.grade) || !pendingFits()) {
        return SE_CANCEL;
    }
    // Things from storage cost stamina only, and custom parts are charged as an action of their
    // own.
    const Price price{
        .stamina = check_stamina_use(isCustomPart(object) ? ACTION_PLACE_CUSTOM : ACTION_PLACE_STORED)};
    if (!town.pays(price)) {
        return kNoSound;
    }
    // Has to come before build_finish, which empties building_objects and would leave back()
    // nothing to read.
    bounce(*building_objects.back());
    town.build_finish(price);
    endEdit(town);
    return SE_CANCEL;
}

int saveParked(gameScene& town)
{
    // Parked objects are neither charged nor checked for power. build_finish reports one only if
    // its place or direction has changed.
    if (building_objects.empty() || !pendingFits()) {
        return SE_CANCEL;
    }
    town.build_finish();
    endEdit(town);
    return SE_CANCEL;
}

bool selectionFits()
{
    return std::ranges::all_of(selection(), [](const Build_Object* object) { return standsFree(*object); });
}

// Place and direction both count: a house carried back to its old cell but turned on the way is
// still a change.
bool standsAsBefore(const Build_Object* object)
{
    return object->grid_x == object->saved_grid_x && object->grid_y == object->saved_grid_y &&
           object->direction == object->saved_direction;
}

int saveDesign(gameScene& town)
{
    // Fetched before endEdit, because the bounce at the end needs the objects after the edit is
    // over.
    const std::vector<Build_Object*> selected = selection();
    if (mydata->design_moved || mydata->design_rotated) {
        // A copy, since makeWay may add the objects it pushes aside, while selected must stay what
        // the player chose.
        std::vector<Build_Object*> moved = selected;
        // If something doesn't fit, the function leaves without endEdit: the objects stay
        // selected, the moved flags stay set, and nothing is reported.
        if (!selectionFits() || !makeWay(moved)) {
            return SE_DECIDE2;
        }
        std::erase_if(moved, standsAsBefore); // roads that can't take a step stay
        // All of them may be back where they started, and then no request goes out.
        if (!moved.empty()) {
            reportPlaces(moved);
        }
        mydata->design_moved = mydata->design_rotated = false;
        town.tutorial_check(lesson().waits == FOR_MOVED_HOUSE &&
                            std::ranges::find(selected, lessonHouse()) != selected.end());
    }
    endEdit(town);
    for (Build_Object* object : selected) {
        bounce(*object);
    }
    return SE_DECIDE2;
}

} // namespace

void reportPlaces(const std::vector<Build_Object*>& objects, bool byPlayer)
{
    std::vector<const Build_Object*> buildings;
    // Custom parts are reported one by one through their own call, the other objects together in
    // one request after the loop.
    for (const Build_Object* object : objects) {
        if (isCustomPart(*object)) {
            reportCustomPart(*object, {.changes = {asItStood(*object)}});
        } else {
            buildings.push_back(object);
        }
    }
    game_cont->user_build_design2(shown_town.map_id, buildings, !byPlayer);
}

Price buildingPrice(int object_id)
{
    Price price = priceIn(searchImageShopType(object_id), searchImageBuildCost(object_id));
    price.recycle_points = 0; // those are traded, not built
    // A price counts what the player gives, so points that he gains are negative: a building worth
    // 5 points gives -5.
    price.cityhall_points = -pointsOfBuilding(object_id);
    price.stamina = staminaFor(searchImageBuildUseStamina(object_id), ACTION_BUILD);
    return price;
}

int roadStamina(int stamina)
{
    // A tenth, rounded down, but at least 1 where the action costs anything: 25 gives 2, 4 gives 1
    // and 0 stays 0.
    return stamina > 0 ? std::max(stamina / 10, 1) : 0;
}

Price roadPrice(int object_id, bool stored)
{
    Price price = stored ? Price{} : buildingPrice(object_id);
    // Replaces the stamina that buildingPrice took from the building itself with a tile's share of
    // the action's stamina.
    price.stamina = roadStamina(check_stamina_use(stored ? ACTION_PLACE_STORED : ACTION_BUILD));
    return price;
}

// Keeps what is being edited, or gives it up; a list or the design mode itself leads back to play.
void gameScene::build_save(bool save)
{
    checkbuild_docking_clear();
    const bool road = mydata->place_kind == PLACE_ROAD_LINE;
    int sound = SE_CANCEL;
    switch (mydata->scene_mode) {
    case SCENE_BUILD_PLACE:
    case SCENE_STORAGE_ROAD:
    case SCENE_STORAGE_PLACE:
    case SCENE_STOCK_PLACE:
    case SCENE_DESIGN_SELECTED:
        if (!save) {
            // The sound is chosen before endEdit, since endEdit leads to another mode.
            sound = mydata->scene_mode == SCENE_DESIGN_SELECTED ? SE_DECIDE2 : SE_CANCEL;
            // The shop is at hand in design mode too, for another try.
            endEdit(*this, mydata->list_mode == SCENE_PLAY ? SCENE_DESIGN : mydata->list_mode);
        } else if (mydata->scene_mode == SCENE_DESIGN_SELECTED) {
            sound = saveDesign(*this);
        } else if (mydata->scene_mode == SCENE_STOCK_PLACE) {
            sound = saveParked(*this);
        } else if (mydata->scene_mode == SCENE_STORAGE_PLACE) {
            sound = saveStored(*this);
        } else {
            // Shop placing and the stored road are left here. place_kind tells a line from a
            // building, and the mode tells whether the tiles come out of storage.
            sound =
                road ? saveRoadLine(*this, mydata->scene_mode == SCENE_STORAGE_ROAD) : saveBuilding(*this);
        }
        break;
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
    // A wanted id of 0 means that the lesson asks for no special building. The caller has already
    // paid, so turning back must return the price.
    if (building_objects.empty() || (wanted != 0 && building_objects.back()->object_id != wanted)) {
        giveBack(price);
        return kNoSound;
    }
    Build_Object& object = *building_objects.back();
    if (pointsOfBuilding(object.object_id) != 0) {
        showPoints(*this, object, ACTION_BUILD);
    }
    if (tutorialDone()) {
        bounce(object);
    }
    build_finish(price);
    endEdit(*this);
    if (tutorialDone()) {
        return SE_BUILD2;
    }
    if (lesson().waits == FOR_PEOPLE) {
        // Stores the frame at which the wait is over: at frame 1000 this gives 1070.
        mynetdata->tutorial_sub = mydata->frame_step + kCountFrames;
        setIndicator(0);
    }
    tutorial_check(lesson().waits == FOR_BUILDING);
    return kNoSound;
}

void gameScene::build_finish(const Price& each)
{
    if (building_objects.empty()) {
        return;
    }
    // Must run before the exchange below, because it reads the pending objects from
    // building_objects.
    makeWayForPending();
    // The list is emptied before the loop, so calls made from there find nothing pending, while
    // finished keeps the objects alive.
    const SharedList<Build_Object> finished = std::exchange(building_objects, {});
    std::vector<BuildLocation> locations;
    for (const auto& object : finished) {
        build_objects.push_back(object);
        setEffectSingle(EFFECT_PUT, object->grid_x, object->grid_y, 0, 0, object->grid_w);
        if (fromStorage()) {
            comesFromStorage(*object, each);
        } else if (mydata->scene_mode == SCENE_STOCK_PLACE) {
            // Objects from the stock go out as a change of place, and not at all if they stand as
            // before.
            if (!standsAsBefore(object.get())) {
                reportPlaces({object.get()});
            }
        } else {
            comesFromShop(*object, locations);
        }
        object->sprite->setOpacity(255);
        object->sprite->setColor(engine::kWhite);
        object->setZOrder(depthOf(*object));
    }
    // Told once, after the last object has joined build_objects.
    townIndex().changed();
    // Only objects from the shop leave a location behind, so storage and stock send no order. The
    // last object lends its id, grade and colour to all places.
    if (!locations.empty()) {
        order(*finished.back(), locations, each);
    }
    setAllFieldGrid(false, false, 0);
    playSound(SE_BUILD2);
}

void gameScene::setModeGame()
{
    endEdit(*this, SCENE_PLAY);
}

void gameScene::check_build_cancel()
{
    // Reads the mark and clears it in one step, so one failed search brings one notice.
    if (!std::exchange(mydata->no_free_cell, false)) {
        return;
    }
    gameDialog::create(DIALOG_NOTICE, localText("ls07001", "建設"),
                       localText("ls07002", "付近に建設可能な場所がありません"))
        ->showOn(this, Z_CARD);
    setModeGame();
}
