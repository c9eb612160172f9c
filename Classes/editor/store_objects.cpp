/*
 * Moves placed objects from the town into the storage, either the marked ones or everything that
 * can go. button_design_strage_Action asks first; dasign_storage_action then pays stamina and
 * sends a request for each marked object. storableObjects foretells how many a full clearing would
 * take, and dasign_storage_action_use_crystal carries it out with one request for all. On both
 * ways an object's state is recorded before moveToStorage resets it.
 */
#include "editor/edit.h"
#include "editor/placing.h"
#include "net/connection.h"
#include "records/actions.h"
#include "records/before.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "town/effect_pool.h"
#include "town/harvest.h"
#include "town/objects.h"

#include <algorithm>

// From the town into the storage.

namespace {

bool isStorable(const Build_Object& object)
{
    return isMovable(object) && object.icon_state != ICON_BROKEN;
}

// Coins and products that wait to be collected would be lost. Counts it among what is stored.
bool goesWithAll(const Build_Object& object, int counts[4], bool collected = false)
{
    // Objects with a negative id stay, and so do custom zones. The parameter collected lets ready
    // objects through, for a count that supposes they were emptied before.
    if (object.instance_id < 0 || !isStorable(object) || (isReady(object) && !collected) ||
        searchImageBuildCategory(object.object_id) == SUBCATEGORY_CUSTOM_ZONE) {
        return false;
    }
    const int place = storageClass(object.object_id);
    // The place is taken by the test itself, so it has to come last: with max_storage 50 and 49
    // stored, the next building makes 50 and goes, the one after makes 51 and stays. Class 0 has
    // the player's own limit, the others share kMostStored, and a negative class has none.
    return place < 0 || ++counts[place] <= (place == 0 ? mynetdata->max_storage : kMostStored);
}

void moveToStorage(gameScene& town, Build_Object& object)
{
    // The storage takes its share of the ownership first, so the object outlives its removal from
    // the town and can still be reset below.
    strage_objects.push_back(object.shared_from_this());
    town.takeObjectOut(object);
    object.moved = false;
    object.icon_state = ICON_NONE;
    object.work_frames = 0;
}

} // namespace

void gameScene::button_design_strage_Action(engine::Widget*)
{
    const SceneMode mode = mydata->scene_mode;
    if (!tutorialDone() || !isUncovered() || mydata->design_moved || mode == SCENE_BUILD_PLACE ||
        mode == SCENE_STORAGE_PLACE || mode == SCENE_STOCK_PLACE) {
        return;
    }
    // The whole selection is tested together, since its objects may only starve the town as a
    // group.
    if (starvesTown(*this, selection())) {
        showNotElcStrage();
    } else if (const Build_Object* first = selectedObject()) {
        // The first object just lends the dialog its name and id; storing covers all that are
        // marked.
        auto dialog = gameDialog::create(DIALOG_STORE, localText("ls00093", "格納"),
                                         searchImageBuildName(first->object_id));
        dialog->buildObjectID(first->object_id);
        dialog->showOn(this, Z_QUESTION);
    }
}

// Adds to what counts already holds, so the caller has to zero it. Objects without a storage class
// are left out.
void gameScene::check_storage_count(int* counts)
{
    for (const Build_Object* object : selection()) {
        if (const int place = storageClass(object->object_id); place >= 0) {
            ++counts[place];
        }
    }
}

// As many as the stamina allows. What can't be stored costs all the same and stays selected.
void gameScene::dasign_storage_action()
{
    if (!tutorialDone()) {
        return;
    }
    bool paid = false;
    // Going from the back keeps the indices still to come valid when an object leaves the list.
    for (std::size_t i = build_objects.size(); i-- > 0;) {
        Build_Object& object = *build_objects[i];
        if (!object.moved || object.instance_id < kIdClientMade) {
            continue;
        }
        const SomeDone some(paid, ACTION_STORE);
        // Collecting comes before the price is made, so the recorded state is the one after it. If
        // it fails, the run ends and what was stored before stays stored.
        if (!collectAtOnce(*this, object)) {
            break;
        }
        const Price price{.stamina = check_stamina_use(ACTION_STORE),
                          .awards = {{AWARD_STORED, 1}},
                          .changes = {asItStands(object)}};
        if (!pays(price)) {
            break;
        }
        paid = true;
        if (!isStorable(object)) {
            continue;
        }
        setEffectSingle(EFFECT_TAKEN_BACK, object.grid_x, object.grid_y, 0, 0, object.grid_w);
        // Custom zones have a request of their own; the rest of the steps are the same.
        if (searchImageBuildCategory(object.object_id) == SUBCATEGORY_CUSTOM_ZONE) {
            game_cont->central_storage_in(object.instance_id, price);
        } else {
            game_cont->strage_in(object.instance_id, price);
        }
        moveToStorage(*this, object);
    }
    if (paid) {
        endEditOfRest(*this);
    }
}

// Only counts and moves nothing. Each object is tested against the town as it stands, not as it
// would be after the others have left.
int gameScene::storableObjects(bool collected)
{
    int counts[4] = {};
    checkStorageCount(counts);
    return int(std::ranges::count_if(build_objects, [&](const auto& object) {
        return !starvesTown(*this, {object.get()}) && goesWithAll(*object, counts, collected);
    }));
}

void gameScene::dasign_storage_action_use_crystal(Price price)
{
    int counts[4] = {};
    checkStorageCount(counts);
    std::vector<int> ids;
    const auto storeAll = [&](bool plants) {
        for (std::size_t i = build_objects.size(); i-- > 0;) {
            Build_Object& object = *build_objects[i];
            // What makes electricity waits for the second pass. A plant that feeds two houses
            // would be refused while they stand; once they are stored, it can go too.
            const bool plant = searchImageElcMake(object.object_id, object.grade) > 0;
            // The electricity test stands before goesWithAll, which takes up a place, so an object
            // that must stay doesn't use one up.
            if (plant == plants && !starvesTown(*this, {&object}) && goesWithAll(object, counts)) {
                ids.push_back(object.instance_id);
                price.changes.push_back(asItStands(object));
                moveToStorage(*this, object);
            }
        }
    };
    storeAll(false);
    storeAll(true); // those that what still stands can do without

    // People and roads are set right once after both passes, not for each object.
    clear_people();
    setAllRoadGraphics();
    price.awards = {{AWARD_STORED, int(ids.size())}};
    game_cont->strage_allin(ids, price);
}
