/*
 * Finds chains of touching buildings that match a recipe and turns them into one new building, and
 * marks buildings that can be rebuilt because the right neighbours stand around them.
 * check_combine_all does the search and leaves its result in shared state: dock_mark on the
 * objects, the chain in combine_data and the recipe's place in combine_value. combineBuildings
 * works from that state, so the search has to come first: it pays through check_combine, looks for
 * room, removes the materials, sends the request and starts a timer. finishCombining counts that
 * timer down and then sets the new building on the field.
 */
#include "editor/combining.h"

#include "editor/edit.h"
#include "editor/placing.h"
#include "engine/actions.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/before.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/combine_records.h"
#include "records/grid.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "town/effect_pool.h"
#include "town/harvest.h"
#include "town/objects.h"
#include "town/town_changes.h"
#include "town/town_index.h"

#include <algorithm>
#include <optional>
#include <utility>

// Buildings that touch in the right order become a new one; some factories grow with what stands around them.

namespace {

// A recipe with more objects than this can't match, as followChain adds no further links.
constexpr std::size_t kLongestChain = 4;
constexpr int kWidest = 4; // larger footprints have no neighbours
// These go into the button's tag and design.cpp reads them back, so they have to equal
// TOOL_COMBINE and TOOL_REBUILD there.
constexpr int kCombineTool = 2, kRebuildTool = 3;
constexpr int kConditions = 4; // of a rebuild
constexpr int kCombineFrames = 30;
// Negative, so it can't be mistaken for an index; check_combine_all takes the object from
// building_objects instead.
constexpr int kInHand = -1; // place in a chain of what isn't in build_objects yet

// Gives places in build_objects, lowest first, so followChain tries the neighbours in a fixed
// order. An object wider than 4 cells leads on to no next link.
std::vector<int> touching(const Build_Object_Dummy& object)
{
    if (object.grid_w > kWidest) {
        return {};
    }
    std::vector<int> found = neighboursOf(object.grid_x, object.grid_y, object.grid_w);
    std::ranges::sort(found);
    return found;
}

// The recipe that wants just these objects in this order.
std::optional<int> recipeFor(const std::vector<Build_Object_Dummy>& chain)
{
    // Order and length both have to agree: objects 5, 7 fit a recipe of 5, 7, but not one of 7, 5
    // or 5, 7, 9. If several rows fit, the first wins.
    const auto fits = [&](const auto& recipe) {
        return std::ranges::equal(chain, recipe->object_ids, {}, &Build_Object_Dummy::object_id);
    };
    const auto recipe = std::ranges::find_if(master_combine_data, fits);
    return recipe == master_combine_data.end() ? std::nullopt
                                               : std::optional(int(recipe - master_combine_data.begin()));
}

// Goes from neighbour to neighbour; docking_data is the way so far. Longer chains are tried first. In the
// chain instance_id is the place in build_objects.
bool followChain(const Build_Object& object, int index)
{
    // The copy joins the chain before the search goes deeper and comes off again if nothing fits,
    // so a failed branch leaves docking_data as it was. On success the chain stays whole for
    // check_combine_all.
    Build_Object_Dummy& link = docking_data.emplace_back(object);
    link.instance_id = index;
    if (docking_data.size() < kLongestChain) {
        for (const int next : touching(object)) {
            // Without this two neighbours could fill the chain by turns, as A, B, A, B.
            const bool used = std::ranges::any_of(
                docking_data, [next](const auto& other) { return other.instance_id == next; });
            if (!used && followChain(*build_objects[std::size_t(next)], next)) {
                return true;
            }
        }
    }
    // Looked up only after the neighbours have failed: from A, B the search goes on to C and finds
    // a recipe A, B, C before it would settle for A, B.
    if (const auto recipe = recipeFor(docking_data)) {
        mynetdata->combine_value = *recipe;
        return true;
    }
    docking_data.pop_back();
    return false;
}

// From the selected object, or from the one that is being placed.
bool findCombination(int index)
{
    // The chain starts at this object, so it has to be the one the recipe names first. Starting
    // from B doesn't find a recipe A, B.
    switch (mydata->scene_mode) {
    case SCENE_DESIGN_SELECTED:
        return objectAt(index) && followChain(*objectAt(index), index);
    case SCENE_BUILD_CONFIRM:
    case SCENE_BUILD_PLACE:
    case SCENE_STORAGE_LIST:
    case SCENE_STORAGE_PLACE:
        return !building_objects.empty() && followChain(*building_objects.back(), kInHand);
    default:
        return false;
    }
}

void showTool(engine::Button* button, int tool)
{
    if (button) {
        button->setTag(tool);
        button->setVisible(true);
    }
}

bool isUpgradable(const Build_Object& object)
{
    const int id = object.object_id;
    switch (searchImageBuildCategoryType(id)) {
    case CATEGORY_FACTORY:
        // One of the two products still locked at this grade is enough.
        return !searchImageProductUnlock(id, object.grade, 0) ||
               !searchImageProductUnlock(id, object.grade, 1);
    case CATEGORY_HOUSE:
    case CATEGORY_SHOP:
    case CATEGORY_PUBLIC:
        return !searchImageBuildUnlock(id);
    default:
        return false;
    }
}

void markRebuildable(gameScene& town, const Build_Object* selected)
{
    const SceneMode mode = mydata->scene_mode;
    if ((mode != SCENE_DESIGN && mode != SCENE_DESIGN_SELECTED) || !UnlockCheck(ACTION_UPGRADE)) {
        return;
    }
    for (const auto& object : build_objects) {
        if (!canRebuild(town, *object)) {
            continue;
        }
        // Every object that can be rebuilt gets the mark, but only the selected one brings up the
        // button, and only if it stands free.
        object->rebuild_mark = 1;
        if (object.get() == selected && standsFree(*object)) {
            showTool(town.widgets->Button_design_combine, kRebuildTool);
        }
    }
}

// What has to stand around a building that is rebuilt.
struct Wanted
{
    int object_id, count;
};
std::vector<Wanted> wantedAround(const picojson::value& row)
{
    std::vector<Wanted> all;
    for (int k = 1; k <= kConditions; ++k) {
        // The columns end in _01 to _04. A slot whose object id is 0 or less sets no condition.
        const std::string number = "_0" + std::to_string(k);
        const Wanted one{columnInt(row, "cond_object_id" + number),
                         columnInt(row, "cond_object_count" + number)};
        if (one.object_id > 0) {
            all.push_back(one);
        }
    }
    return all;
}

// Enough of the wanted objects begin within the range.
bool holds(const picojson::value& row, const Build_Object& object)
{
    // A row without conditions holds at once, since the loop has nothing to refuse.
    const int range = columnInt(row, "search_range");
    for (const Wanted& wanted : wantedAround(row)) {
        // Only the other object's own grid cell counts, not its whole footprint. For an object at
        // x 10 with width 2 and a range of 3 that cell may lie at x 7 to 14: 10 - 3 = 7 is
        // included, 10 + 2 + 3 = 15 is not. The object doesn't count itself.
        const auto near = [&](const auto& other) {
            return other.get() != &object && other->object_id == wanted.object_id &&
                   other->grid_x >= object.grid_x - range &&
                   other->grid_x < object.grid_x + object.grid_w + range &&
                   other->grid_y >= object.grid_y - range &&
                   other->grid_y < object.grid_y + object.grid_h + range;
        };
        if (std::ranges::count_if(build_objects, near) < wanted.count) {
            return false;
        }
    }
    return true;
}

// The object at whose place the search for room begins.
const Build_Object_Dummy* combineReference()
{
    // What is in hand goes before the first link of the chain. The pointer to that link leads into
    // combine_data, so it can't be used once useMaterials has cleared the list.
    if (const Build_Object* object = objectInHand()) {
        return object;
    }
    const int chain = mynetdata->docking_value;
    const bool found = chain >= 0 && chain < std::ssize(combine_data);
    return found && !combine_data[std::size_t(chain)].objects.empty()
               ? &combine_data[std::size_t(chain)].objects.front()
               : nullptr;
}

// The price remembers them for a refusal.
std::vector<int> useMaterials(gameScene& town, Price& price)
{
    // The marked objects are gathered first, because checkbuild_docking_clear sets the marks to 0.
    // The ids come back in the order of build_objects, not in that of the chain.
    std::vector<int> ids;
    std::vector<const Build_Object*> materials;
    for (const auto& object : build_objects) {
        if (object->dock_mark > 0) {
            ids.push_back(object->instance_id);
            price.changes.push_back(asItStands(*object));
            materials.push_back(object.get());
        }
    }
    town.checkbuild_docking_clear();
    combine_data.clear();
    // A loop of its own, so build_objects isn't being walked while objects are taken out. The
    // effect needs the object's place and so comes before the removal.
    for (const Build_Object* object : materials) {
        town.setEffectSingle(EFFECT_TAKEN_BACK, object->grid_x, object->grid_y, 0, 0, object->grid_w);
        town.takeObjectOut(*object);
    }
    return ids;
}

// The object in hand comes out of the storage. None when it isn't there any more.
std::optional<int> useStoredMaterial(Price& price)
{
    // Any stored object with the same id, color and grade will do, so the first is taken. Its id
    // and state are read before erase makes the iterator invalid.
    const auto [id, color, grade] = storedKind(mydata->placing_code);
    const auto stored = std::ranges::find_if(strage_objects, [&](const auto& object) {
        return object->object_id == id && object->color == color && object->grade == grade;
    });
    if (stored == strage_objects.end()) {
        return std::nullopt;
    }
    const int instance_id = (*stored)->instance_id;
    price.changes.push_back(asItStands(**stored));
    strage_objects.erase(stored);
    return instance_id;
}

// Leaves building_objects empty, so whatever a caller still needs from the hand has to be read
// before.
void dropHand()
{
    for (const auto& object : building_objects) {
        leaveField(*object);
    }
    building_objects.clear();
}

} // namespace

bool needsRebuild(const Build_Object& object)
{
    return isUpgradable(object) && searchFactoryUnlock(object.object_id);
}

// needsRebuild goes first and spares the search through the condition rows for buildings that need
// no rebuild.
bool canRebuild(gameScene& town, const Build_Object& object)
{
    return needsRebuild(object) && town.check_production_combine_search(placeOf(&object));
}

Build_Object* rebuildable(gameScene& town)
{
    const std::vector<Build_Object*> selected = selection();
    const auto found =
        std::ranges::find_if(selected, [&](const Build_Object* object) { return canRebuild(town, *object); });
    return found == selected.end() ? nullptr : *found;
}

// The counts are what the row asks for in full, not what is still lacking. Without a row the text
// gives a range of 0 and no list.
std::string missingNeighbours(int object_id)
{
    const picojson::value* row = findMasterRow("master_object_rebuild_condition", "object_id", object_id);
    std::string list;
    for (const Wanted& wanted : row ? wantedAround(*row) : std::vector<Wanted>()) {
        list += "\n" + nameAndCount(searchImageBuildName(wanted.object_id), wanted.count);
    }
    return formatText(localText("ls01124", "アップグレードには、%sマス以内に\nこれらが必要です。"),
                      formatNumber(row ? columnInt(*row, "search_range") : 0)) +
           list;
}

bool gameScene::check_combine_all(int index)
{
    // Old results have to go first: followChain appends to docking_data, and leftover links would
    // count towards the length and the recipe.
    combine_data.clear();
    docking_data.clear();
    townIndex().changed();
    checkbuild_docking_clear();
    if (UnlockCheck(ACTION_COMBINING) && findCombination(index)) {
        // The links are copies, so the mark has to be put on the real object, found by the place
        // that followChain left in instance_id.
        for (const Build_Object_Dummy& link : docking_data) {
            Build_Object& object = link.instance_id == kInHand
                                       ? *building_objects.back()
                                       : *build_objects[std::size_t(link.instance_id)];
            object.dock_mark = 1;
        }
        combine_data.push_back({docking_data});
        // The list was emptied above and holds just this chain, so its place is 0.
        mynetdata->docking_value = 0;
        showTool(widgets->Button_design_combine, kCombineTool);
        return true;
    }
    // Rebuilding shares its button with combining, so it gets its turn only when no combination is
    // found.
    checkbuild_factory_rebuild_clear();
    markRebuildable(*this, objectAt(index));
    return false;
}

// Hides the button whichever tool it shows, so showTool has to come after this.
void gameScene::checkbuild_docking_clear()
{
    for (const auto* list : {&build_objects, &building_objects}) {
        for (const auto& object : *list) {
            object->dock_mark = 0;
        }
    }
    for (const auto& object : building_objects) {
        object->updateCombineEffect(false);
    }
    showNodes({widgets->Button_design_combine}, false);
}

void gameScene::checkbuild_factory_rebuild_clear()
{
    for (const auto* list : {&build_objects, &building_objects}) {
        for (const auto& object : *list) {
            object->rebuild_mark = 0;
        }
    }
    for (const auto& object : building_objects) {
        object->updateFactoryEffect(false);
    }
}

bool gameScene::check_production_combine_search(int index)
{
    const Build_Object* object = objectAt(index);
    // When an object has several rows, one that holds is enough.
    return object && std::ranges::any_of(masterRows("master_object_rebuild_condition"), [&](const auto& row) {
               return columnInt(row, "object_id") == object->object_id && holds(row, *object);
           });
}

// Whether the confirmed combination can go ahead. Takes the stamina, and the price of an object from the
// shop.
bool gameScene::check_combine(Price& price)
{
    // Paying is the last step on each path, so a refusal before it has taken nothing.
    const int recipe = mynetdata->combine_value;
    if (recipe < 0 || recipe >= int(master_combine_data.size())) {
        return false;
    }
    std::vector<Build_Object*> materials; // what is in hand has used nothing yet
    for (const auto& object : build_objects) {
        if (object->dock_mark > 0) {
            materials.push_back(object.get());
        }
    }
    const bool inHand = mydata->scene_mode != SCENE_DESIGN_SELECTED;
    if ((inHand && building_objects.empty()) ||
        !hasPowerFor(master_combine_data[std::size_t(recipe)]->result_object_id, 1, materials)) {
        return false;
    }
    if (!inHand) {
        price = {.stamina = check_stamina_use(ACTION_COMBINE)};
        return pays(price);
    }
    const int id = building_objects.back()->object_id;
    // The flag is cleared before the result is looked at, so no return leaves it set.
    mynetdata->combine_flag = true; // the materials are not in the way
    const bool fits = pendingFits();
    mynetdata->combine_flag = false;
    if (!fits) {
        return false;
    }
    if (mydata->scene_mode == SCENE_STORAGE_PLACE) {
        price = {.stamina = check_stamina_use(ACTION_STORE) + check_stamina_use(ACTION_COMBINE)};
        return pays(price);
    }
    // priceIn replaces the whole price, so points, stamina and awards have to be set after it.
    price = priceIn(searchImageShopType(id), searchImageBuildCost(id));
    price.recycle_points = 0;
    price.stamina = check_stamina_use(ACTION_BUILD) + check_stamina_use(ACTION_COMBINE);
    price.awards = {{AWARD_BUILT, 1}};
    return pays(price);
}

// The result is treated as square, so width stands for both sides. x and y bring in the cell where
// the search begins, and combineBuildings uses them afterwards as the place found.
bool gameScene::build_Combine_check(int object_id, int width, int& x, int& y)
{
    return findFreeCell(x, y, width, width, searchImageBuildCategory(object_id));
}

bool combineBuildings(gameScene& town)
{
    MyNetData& net = *mynetdata;
    const Build_Object_Dummy* reference = combineReference();
    const auto collected = [&](const auto& object) {
        return object->dock_mark == 0 || collectAtOnce(town, *object);
    };
    Price price;
    // Marked buildings are collected from before check_combine, so nothing is paid when one of
    // them refuses.
    if (!reference || !std::ranges::all_of(build_objects, collected) || !town.check_combine(price)) {
        return false;
    }
    const MASTERCOMBINE_DATA& recipe = *master_combine_data[std::size_t(net.combine_value)];
    const int width = int(searchImageGridSize(recipe.result_object_id).width);
    // Copied now, because removeBuildObjects can move the reference back to its saved cell and
    // useMaterials clears the list it may lie in.
    int x = reference->grid_x, y = reference->grid_y;
    town.removeBuildObjects();
    net.combine_flag = true; // the materials are not in the way
    const bool found = town.build_Combine_check(recipe.result_object_id, width, x, y);
    net.combine_flag = false;
    if (!found) {
        // check_combine has already taken the price, so it is handed back here. The materials are
        // still in place, as they go only once a free cell is found.
        giveBack(price);
        mydata->no_free_cell = true;
        town.check_build_cancel();
        return true;
    }

    // Read here because dropHand empties the hand further down.
    std::optional<int> bought;
    if (mydata->scene_mode == SCENE_BUILD_PLACE) {
        bought = searchShopDisplayID(building_objects.back()->object_id);
    }
    price.actions = doneTo(recipe.result_object_id, ACTION_COMBINE);
    std::vector<int> materials = useMaterials(town, price);
    dropHand();
    if (mydata->scene_mode == SCENE_STORAGE_PLACE) {
        // The search goes by placing_code and not by the hand, so it still works after dropHand.
        if (const std::optional<int> stored = useStoredMaterial(price)) {
            materials.push_back(*stored);
        }
    }
    game_cont->user_build_combine(recipe.object_combine_id, x, y, materials, bought, price);
    // finishCombining works from these fields alone, as the materials are gone by then.
    net.combine_a = x;
    net.combine_b = y;
    net.combine_c = width;
    net.combine_d = recipe.result_object_id;
    net.combine_timer = kCombineFrames;
    town.build_view_adjust(x, y);
    return true;
}

// Without the server's id yet, the reply puts it in.
void finishCombining(gameScene& town)
{
    MyNetData& net = *mynetdata;
    // Set to 30, the timer reaches 1 on the 29th counted frame, and only that frame goes on to
    // place the building.
    if (!isCombining() || --net.combine_timer != 1) {
        return;
    }
    // Put back to 0 so the next combination can't pick up this id. If it is still 0, the building
    // starts with kIdCombined.
    const int id = std::exchange(net.new_user_object_id, 0);
    const Build_Object& made = town.set_buildObject_init(id > 0 ? id : kIdCombined, net.combine_d,
                                                         net.combine_a, net.combine_b, 0, 1, 1);
    const engine::Ref<engine::Sprite> sprite = made.sprite;
    town.setAllFieldGrid(false, false, 0);
    town.setEffectSingle(EFFECT_UPGRADED, net.combine_a, net.combine_b, 0, 0, 4);
    town.setEffectSingle(EFFECT_UPGRADED, net.combine_a, net.combine_b, 0, 0, 6);
    playSound(SE_RISE);
    // The three steps last 0.1 + 0.1 + 0.55 = 0.75 together, and the bounce is laid over the whole
    // sequence, not over each step.
    sprite->run(engine::easeBounceOut(
        engine::sequence({engine::scaleTo(0.1f, 0.9f, 1.3f), engine::scaleTo(0.1f, 0.7f, 1.5f),
                          engine::scaleTo(0.55f, 1.0f, 1.0f)})));
}
