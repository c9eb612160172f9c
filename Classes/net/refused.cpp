/*
 * Undoes, for the request at the head of the game queue, what was already booked on the device.
 * refuseGameHead gives back the price, looks up the request's name in kTakenBack, runs the step
 * found there with the request's members and then drops the head. The fronts of api_title,
 * api_price and picoobj belong together, so they are read before the drop. A request without an
 * entry gets its price back and nothing more. raidStartFailed runs the raid step alone and leaves
 * the queue as it is.
 */
#include "net/game_queue.h"

#include "net/connection.h"
#include "net/town_changes.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "town/effect_pool.h"
#include "town/upgrades.h"

#include <picojson.h>

#include <algorithm>
#include <map>

// The town acts before the server has agreed. Here is what it takes back when the server refuses.

namespace {
using Request = picojson::object;

// The first n objects that still wait for this id. Ids are handed out in the order of the requests.
template <class Removed> void removeWaiting(int id, std::size_t n, Removed&& removed)
{
    SharedList<Build_Object>& objects = ownTown().objects;
    gameScene* town = gameScene::sharedGameScene();
    // The two lists are compared by address: the scene is asked to remove objects only if the own
    // town's list is build_objects itself. Otherwise the objects are erased from the list
    // directly.
    const bool shown = town && &objects == &build_objects;
    // After a removal i stays, because the next object has moved into its place. With waiting
    // objects at 1 and 2 and n = 1, the one at 1 goes and the other keeps waiting for a later
    // request.
    for (std::size_t i = 0; i < objects.size() && n > 0;) {
        if (objects[i]->instance_id != id) {
            ++i;
            continue;
        }
        --n;
        // The callback runs first, while the object is still in the list.
        removed(*objects[i]);
        if (shown) {
            town->takeObjectOut(i);
        } else {
            objects.erase(objects.begin() + std::ptrdiff_t(i));
        }
    }
    if (shown) {
        town->setAllRoadGraphics();
    }
}

void placementRefused(const Request& request)
{
    // A request without a list of locations gives n = 0, and no object is removed.
    const auto locations = request.find("locations");
    const bool listed = locations != request.end() && locations->second.is<picojson::array>();
    int built = 0; // of a road line the whole counts once, and brings no points
    removeWaiting(kIdBuilt, listed ? locations->second.get<picojson::array>().size() : 0,
                  [&](const Build_Object& object) {
                      // Three houses give built = 3 and take 3 off the award; a line of five road
                      // pieces gives 1.
                      if (object.build_type != BUILD_ROAD && object.build_type != BUILD_OTHER) {
                          ++built;
                      } else {
                          built = std::max(built, 1);
                      }
                  });
    if (built > 0 && game_cont) {
        game_cont->award_add(AWARD_BUILT, -built);
    }
}

void combinationRefused(const Request&)
{
    // A running timer is stopped and no object is touched. With the timer at 0, the first object
    // with kIdCombined is removed.
    if (mynetdata->combine_timer > 0) {
        mynetdata->combine_timer = 0;
    } else {
        removeWaiting(kIdCombined, 1, [](const Build_Object&) {});
    }
}

void exchangeRefused(const Request&)
{
    takeOldestExchange();
}

int numberOf(const Request& request, const char* name)
{
    const auto member = request.find(name);
    return member == request.end() ? 0 : stoiEX(member->second.to_str());
}

// The next extension is asked for by its level: one that was refused must not be skipped.
void extensionRefused(const Request& request)
{
    // A refused level 4 puts storage_value back to 3 and takes the volume of row 4 off
    // max_storage. If another level stands here, or no row has this level, both values stay.
    const int level = numberOf(request, "storage_lv");
    const auto row = std::ranges::find(storage_lv, level, [](const auto& one) { return one->storage_lv; });
    if (row != storage_lv.end() && mynetdata->storage_value == level) {
        mynetdata->storage_value = level - 1;
        mynetdata->max_storage -= (*row)->add_storage_volume;
    }
}

// The next upgrade is priced by the level that stands here.
void upgradeRefused(const Request& request)
{
    SharedList<Build_Object>& objects = ownTown().objects;
    // The request names the grade that was asked for, so the object goes back to one below it: 3
    // asked, 2 restored. An object that is no longer in the list needs nothing.
    const int id = numberOf(request, "user_object_id");
    const auto object = std::ranges::find(objects, id, [](const auto& one) { return one->instance_id; });
    if (object == objects.end()) {
        return;
    }
    (*object)->grade = numberOf(request, "object_grade") - 1;
    if (gameScene* town = gameScene::sharedGameScene(); town && &objects == &build_objects) {
        refreshPicture(*town, int(object - objects.begin()));
    }
}

void raidStartRefused(const Request&)
{
    // raidStartFailed passes an empty request, so this step must not read members from it.
    if (mydata->raid_starting) {
        mydata->raid_starting = false;
        mydata->raid_start_id = -1;
        mydata->raid_standby_id = -1;
    }
}

void sendOff(int waiting_state)
{
    for (const auto& citizen : people_objects) {
        // Citizens in another state keep it.
        if (citizen->state == waiting_state) {
            citizen->state = PEOPLE_WALK;
            citizen->setSprAnimation(0, citizen->direction);
        }
    }
}

void raidRefused(const Request&)
{
    sendOff(PEOPLE_RAID_DIALOG);
}

void eventRefused(const Request&)
{
    sendOff(PEOPLE_EVENT_REPLY);
}

void presentRefused(const Request&)
{
    mydata->present_receive_all = false;
}

const std::map<std::string, void (*)(const Request&), std::less<>> kTakenBack{
    {"user_build_object2", placementRefused},
    {"user_build_combine", combinationRefused},
    {"exchange_object", exchangeRefused},
    {"storage_lvup", extensionRefused},
    {"user_build_upgrade", upgradeRefused},
    {"raid_start", raidStartRefused},
    {"raid", raidRefused},
    {"raid_count", raidRefused},
    {"event_count", eventRefused},
    {"event_character", eventRefused},
    {"present_unseal", presentRefused},
};
} // namespace

void raidStartFailed()
{
    raidStartRefused({});
}

void refuseGameHead()
{
    // Without this return, front() would be called on an empty queue.
    if (api_title.empty()) {
        return;
    }
    giveBack(api_price.front());
    const auto taken_back = kTakenBack.find(api_title.front());
    if (taken_back != kTakenBack.end()) {
        taken_back->second(picoobj.front());
    }
    dropGameHead();
}
