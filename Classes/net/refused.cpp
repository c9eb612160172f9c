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

#include <picojson.h>

#include <algorithm>
#include <map>

// The town acts before the server has agreed. Here is what it takes back when the server refuses.

namespace {
constexpr int kScoutTicket = 102;

using Request = picojson::object;

int numberOf(const Request& request, const char* name)
{
    const auto member = request.find(name);
    return member == request.end() ? 0 : stoiEX(member->second.to_str());
}

// The first n objects that still wait for this id. Ids are handed out in the order of the requests.
template <class Removed> void removeWaiting(int id, std::size_t n, Removed&& removed)
{
    SharedList<Build_Object>& objects = ownTown();
    gameScene* town = gameScene::sharedGameScene();
    const bool shown = town && &objects == &build_objects;
    for (std::size_t i = 0; i < objects.size() && n > 0;) {
        if (objects[i]->instance_id != id) {
            ++i;
            continue;
        }
        --n;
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
    const auto locations = request.find("locations");
    const bool listed = locations != request.end() && locations->second.is<picojson::array>();
    int built = 0; // of a road line the whole counts once, and brings no points
    removeWaiting(kIdBuilt, listed ? locations->second.get<picojson::array>().size() : 0,
                  [&](const Build_Object& object) {
                      payBack(searchImageShopType(object.object_id), searchImageBuildCost(object.object_id));
                      if (object.build_type != BUILD_ROAD && object.build_type != BUILD_OTHER) {
                          mynetdata->cityhall_point -= pointsOfBuilding(object.object_id);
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
    if (mynetdata->combine_timer > 0) {
        mynetdata->combine_timer = 0;
    } else {
        removeWaiting(kIdCombined, 1, [](const Build_Object&) {});
    }
}

void exchangeRefused(const Request& request)
{
    takeOldestExchange();
    const int item = numberOf(request, "object_shop_display_id");
    const auto row = std::find_if(shopdata.begin(), shopdata.end(),
                                  [&](const auto& shop) { return shop->object_shop_display_id == item; });
    if (row != shopdata.end()) {
        payBack(CURRENCY_RECYCLE, std::int64_t{(*row)->object_price} * numberOf(request, "object_volume"));
    }
}

void raidStartRefused(const Request&)
{
    if (mydata->raid_starting) {
        mydata->raid_starting = false;
        mydata->raid_start_id = -1;
        mydata->raid_standby_id = -1;
    }
}

void sendOff(int waiting_state)
{
    for (const auto& citizen : people_objects) {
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

void scoutRefused(const Request&)
{
    sendOff(PEOPLE_EVENT_REPLY);
    searchItemVolumeAdd(kScoutTicket, 1);
}

void presentRefused(const Request&)
{
    mydata->present_receive_all = false;
}

const std::map<std::string, void (*)(const Request&), std::less<>> kTakenBack{
    {"user_build_object2", placementRefused},
    {"user_build_combine", combinationRefused},
    {"exchange_object", exchangeRefused},
    {"raid_start", raidStartRefused},
    {"raid", raidRefused},
    {"raid_count", raidRefused},
    {"event_count", eventRefused},
    {"event_character", scoutRefused},
    {"present_unseal", presentRefused},
};
} // namespace

void raidStartFailed()
{
    raidStartRefused({});
}

void refuseGameHead()
{
    if (api_title.empty()) {
        return;
    }
    const auto taken_back = kTakenBack.find(api_title.front());
    if (taken_back != kTakenBack.end()) {
        taken_back->second(picoobj.front());
    }
    dropGameHead();
}
