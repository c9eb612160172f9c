#include "game/refused.h"

#include "editor/edit.h"
#include "engine/settings.h"
#include "engine/sprite.h"
#include "menus/news.h"
#include "menus/options.h"
#include "menus/profile.h"
#include "missions/raids_and_orders.h"
#include "missions/request_progress.h"
#include "net/connection.h"
#include "net/game.h"
#include "net/game_queue.h"
#include "records/before.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/items.h"
#include "records/mission_records.h"
#include "records/order_records.h"
#include "records/people_object.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/steps.h"
#include "scene/tutorial.h"
#include "shop/premium_menu.h"
#include "town/effect_pool.h"
#include "town/event_characters.h"
#include "town/objects.h"
#include "town/put_back.h"
#include "town/town_changes.h"

#include <picojson.h>

#include <algorithm>
#include <map>

// The town acts before the server has agreed. Here is what it takes back when the server refuses.

namespace {
using Request = picojson::object;

// The first n objects that still wait for this id. Ids are handed out in the order of the requests.
void removeWaiting(int id, std::size_t n)
{
    SharedList<Build_Object>& objects = ownTown().objects;
    gameScene* town = gameScene::sharedGameScene();
    const bool shown = town && &objects == &build_objects;
    for (std::size_t i = 0; i < objects.size() && n > 0;) {
        if (objects[i]->instance_id != id) {
            ++i;
            continue;
        }
        --n;
        if (shown) {
            town->takeObjectOut(*objects[i]);
        } else {
            objects.erase(objects.begin() + std::ptrdiff_t(i));
        }
    }
    if (shown) {
        town->setAllRoadGraphics();
    }
}

std::size_t placedBy(const Request& request)
{
    const auto locations = request.find("locations");
    const bool listed = locations != request.end() && locations->second.is<picojson::array>();
    return listed ? locations->second.get<picojson::array>().size() : 0;
}

void placementRefused(const Request& request)
{
    const std::size_t n = placedBy(request);
    const auto& objects = ownTown().objects;
    const auto first =
        std::ranges::find(objects, kIdBuilt, [](const auto& object) { return object->instance_id; });
    if (first != objects.end()) {
        serchBuildcountAdd((*first)->object_id, -int(n));
    }
    removeWaiting(kIdBuilt, n);
}

void combinationRefused(const Request&)
{
    if (mynetdata->combine_timer > 0) {
        mynetdata->combine_timer = 0;
    } else {
        removeWaiting(kIdCombined, 1);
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

// All of its kind wait for a rebuild again.
void rebuildRefused(const Request& request)
{
    const auto& objects = ownTown().objects;
    const auto building = std::ranges::find(objects, numberOf(request, "user_object_id"),
                                            [](const auto& object) { return object->instance_id; });
    if (building != objects.end()) {
        setRebuilt((*building)->object_id, (*building)->grade, false);
    }
}

// The next extension is asked for by its level: one that was refused must not be skipped.
void extensionRefused(const Request& request)
{
    mynetdata->storage_value = std::min(mynetdata->storage_value, numberOf(request, "storage_lv") - 1);
}

// An open question would ask for the level after the next.
void hallUpgradeRefused(const Request& request)
{
    ownTown().setCityHallLevel(numberOf(request, "user_cityhall_id"), numberOf(request, "cityhall_lv") - 1);
    gameDialog::closeAll([](const gameDialog& dialog) { return dialog.m_type == DIALOG_CITYHALL_UPGRADE; });
}

// The town shows the one before again.
void cityhallRefused(const Request&)
{
    const Build_Object* shown = kept_town ? nullptr : cityHall();
    for (const CityHall& hall : shown_town.cityhall_data) {
        if (shown && searchImageCityHall(hall.cityhall_id) == shown->object_id) {
            shown_town.user_city_hall_id = hall.user_city_hall_id;
        }
    }
}

void siteRefused(const Request&)
{
    mydata->site_complete_pending = false;
}

// Its workers are still there: another tap on the site opens it.
void openingRefused(const Request& request)
{
    Town& town = ownTown();
    for (const auto& site : town.sites) {
        if (site->site_unlock_id == numberOf(request, "site_unlock_id")) {
            site->status = SITE_ANNOUNCED;
            std::erase_if(town.open_sites, [&](const auto& row) {
                return row->map_id == site->map_id && row->area_id == site->area_id &&
                       row->site_id == site->site_id;
            });
        }
    }
    if (gameScene* shown = gameScene::sharedGameScene(); shown && !kept_town) {
        shown->checkAreaBuildIn();
        shown->setGridAreaSiteCheck();
    }
}

// The next count of the town reports it again.
void satisfactionRefused(const Request&)
{
    mynetdata->satisfaction_total = -1;
}

// Its last step is open again, and nothing is repeated by itself: the next such deed ends it, or its citizen,
// or the next start, which finds the count that was kept.
void progressRefused(const Request& request)
{
    const int id = numberOf(request, "mission_id");
    const auto reports = std::ranges::count_if(picoobj, [id](const QueuedRequest& other) {
        return other.api == "mission_progress" && numberOf(other.members, "mission_id") == id;
    });
    MASTER_MISSION* mission = missionWithId(id);
    if (mission && mission->status == MISSION_REACHED && reports == 1) { // else it was an earlier step
        mission->status = MISSION_RUNNING;
        mission->progress_value = mission->sent_progress_value = mission->clear_action_value - 1;
        mynetdata->mission_request = false;
    }
}

// Deliveries count again.
void ordersRefused(const Request&)
{
    if (mydata->order_start_state == ORDER_START_ASKED) {
        mydata->order_start_state = ORDER_START_IDLE;
    }
}

void sendOff(int waiting_state)
{
    for (const auto& citizen : people_objects) {
        if (citizen->state == waiting_state) {
            citizen->walkOn();
        }
    }
}

void raidRefused(const Request&)
{
    sendOff(PEOPLE_RAID_DIALOG);
    mydata->mission_window_level =
        std::max(mydata->mission_window_level, 0); // no look at a friend's any more
}

// The raid goes on: what it wins comes when its end is reported again.
void raidEndRefused(const Request&)
{
    if (gameMissionDialog* window = gameMissionDialog::sharedGameMissionDialog(); window && !kept_town) {
        window->resultRefused();
    }
}

void eventRefused(const Request&)
{
    letEventCharacterGo();
}

// Unless another one has followed.
void backgroundRefused(const Request& request)
{
    Town& town = ownTown();
    if (town.background_id == numberOf(request, "background_id")) {
        town.background_id = town.background_by_map[town.map_id];
        if (gameScene* shown = gameScene::sharedGameScene(); shown && !kept_town) {
            shown->changeBG(town.background_id);
        }
    }
}

// Of the two frames of the profile, the other one comes back.
void frameRefused(const Request& request)
{
    ownTown().profile_color = request.at("color").to_str() == "red" ? 0 : 1;
}

// Unless they are sent once more: each request carries all. The sound is the phone's own matter.
void optionsRefused(const Request&)
{
    if (std::ranges::count(picoobj, "user_option", &QueuedRequest::api) > 1) {
        return;
    }
    MyNetData& net = *mynetdata;
    net.flg_push = net.agreed_options.push;
    net.flg_bbs_write_friend_only = net.agreed_options.friend_only;
    net.flg_free_search = net.agreed_options.free_search;
    net.default_map_id = net.agreed_options.default_map;
    if (gameOption* window = gameOption::sharedGameOption()) {
        window->showOptions();
    }
}

void pictureRefused(const Request&)
{
    if (gameProfile* profile = gameProfile::sharedGameProfile()) {
        profile->pictureRefused();
    }
}

// The orders have counted it; the server tells how they stand.
void deliveryRefused(const Request&)
{
    if (const auto& orders = mynetdata->user_order_mission; orders && orders->isOrderMissionEventEnable()) {
        game_cont->order_mission_get();
    }
}

void harvestRefused(const Request& request)
{
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->endAllHarvest();
    }
    deliveryRefused(request);
}

void presentRefused(const Request&)
{
    mydata->present_receive_all = false;
    if (!asked_presents.empty()) {
        asked_presents.erase(asked_presents.begin());
    }
}

void presentListRefused(const Request&)
{
    mydata->presents_refused = true;
    if (gameNotification* window = gameNotification::sharedGameNotification()) {
        window->presentsArrived(0);
    }
}

const std::map<std::string, void (*)(const Request&), std::less<>> kTakenBack{
    {"user_build_object2", placementRefused},
    {"user_build_combine", combinationRefused},
    {"exchange_object", exchangeRefused},
    {"user_build_rebuild", rebuildRefused},
    {"production_collect", deliveryRefused},
    {"all_collect", harvestRefused},
    {"storage_lvup", extensionRefused},
    {"cityhall_upgrade", hallUpgradeRefused},
    {"cityhall_change", cityhallRefused},
    {"bg_change", backgroundRefused},
    {"profile_color", frameRefused},
    {"profile_image", pictureRefused},
    {"user_option", optionsRefused},
    {"unlock_site_step_crystal", siteRefused},
    {"unlock_site_complete", openingRefused},
    {"satisfaction_update", satisfactionRefused},
    {"mission_progress", progressRefused},
    {"raid", raidRefused},
    {"raid_count", raidRefused},
    {"raid_end", raidEndRefused},
    {"order/mission/get", ordersRefused},
    {"event_count", eventRefused},
    {"event_character", eventRefused},
    {"present_unseal", presentRefused},
    {"present_list", presentListRefused},
    {"admin_present_list", presentListRefused},
};

// Buildings of a town that is being loaded come from the server.
gameScene* shownOwnTown()
{
    const bool comes = isQueued("user_get");
    return kept_town || comes ? nullptr : gameScene::sharedGameScene();
}

// Those that lie about would fly to the storage and mark it. Its mark stays for what else is new there.
void takeDropsBack(std::size_t place)
{
    std::map<int, int> items = picoobj[place].price.items;
    items[ITEM_CRYSTAL] += int(picoobj[place].price.crystals);
    for (const auto& [item, taken] : items) {
        int left = -taken;
        std::erase_if(item_effect_objects, [&, item = item](const auto& drop) {
            const bool refused = left > 0 && drop->type == item;
            if (refused) {
                left -= drop->volume;
                drop->sprite->removeFromParent();
            }
            return refused;
        });
    }
    const auto brings = std::ranges::count_if(
        picoobj, [](const QueuedRequest& request) { return bringsItems(request.price); });
    gameScene* town = gameScene::sharedGameScene();
    if (!town || !bringsItems(picoobj[place].price) || brings > 1) {
        return;
    }
    for (const auto& effect : effect_Objects_s) {
        if (effect->flight_mode == FLIGHT_TO_STORAGE) {
            hideEffect(*effect);
        }
    }
    town->storage_count_change(engine::settings().getInt("new_strage"));
}

void takeBack(std::size_t place)
{
    const Price price = picoobj[place].price;
    giveBack(price);
    if (price != Price{}) {
        hidePointTexts(); // they tell of coins and points that nobody has got
        takeDropsBack(place);
    }
    gameDialog::closeAll([&](const gameDialog& dialog) { return dialog.m_handler == price.handler; });
    if (gamePremiumMenu* menu = gamePremiumMenu::sharedGamePremiumMenu()) {
        menu->closeNewsOf(price);
    }
    if (gameScene* town = shownOwnTown(); town && !price.changes.empty()) {
        for (auto before = price.changes.rbegin(); before != price.changes.rend(); ++before) {
            putBack(*town, **before);
        }
        town->setAllRoadGraphics();
    }
    if (const auto taken_back = kTakenBack.find(picoobj[place].api); taken_back != kTakenBack.end()) {
        taken_back->second(picoobj[place].members);
    }
}

// What the head has put up still waits for the server's ids.
SharedList<Build_Object> newOfHead()
{
    const bool combined = picoobj.front().api == "user_build_combine";
    const int id = combined ? kIdCombined : kIdBuilt;
    const std::size_t n = combined ? 1 : placedBy(picoobj.front().members);
    SharedList<Build_Object> objects;
    for (const auto& object : ownTown().objects) {
        if (objects.size() < n && object->instance_id == id) {
            objects.push_back(object);
        }
    }
    return objects;
}

// What the player does with buildings that are about to stand otherwise, or to go.
void letGoOfThem(gameScene& town, const std::vector<std::size_t>& refused)
{
    const SharedList<Build_Object> built = newOfHead();
    endEditOf(town, [&](const Build_Object& object) {
        const auto isIt = [&](const auto& before) {
            return before->object.get() == &object ||
                   (object.instance_id > 0 && before->data.instance_id == object.instance_id);
        };
        return std::ranges::find(built, &object, &std::shared_ptr<Build_Object>::get) != built.end() ||
               std::ranges::any_of(refused, [&](std::size_t place) {
                   return std::ranges::any_of(picoobj[place].price.changes, isIt);
               });
    });
}

// Places of the requests that build on what the head did: on its buildings, on those of such a request, or on
// the storage that it enlarged.
std::vector<std::size_t> followersOfHead()
{
    std::vector<std::size_t> followers;
    auto touched = picoobj.front().price.changes;
    const SharedList<Build_Object> built = newOfHead();
    const auto isTouched = [&](const auto& before) {
        return std::ranges::find(built, before->object) != built.end() ||
               std::ranges::any_of(touched, [&](const auto& one) { return sameBuilding(*one, *before); });
    };
    for (std::size_t i = 1; i < picoobj.size(); ++i) {
        const auto& changes = picoobj[i].price.changes;
        if (std::ranges::any_of(changes, isTouched)) {
            touched.insert(touched.end(), changes.begin(), changes.end());
            followers.push_back(i);
        } else if (picoobj.front().api == "storage_lvup" && picoobj[i].api == picoobj.front().api) {
            followers.push_back(i);
        }
    }
    return followers;
}

// The people were counted with what has been taken back: the next count of the town reports them.
void dropCount()
{
    const auto isCount = [](const auto& request) { return request.api == "satisfaction_update"; };
    if (std::erase_if(picoobj, isCount) > 0) {
        mynetdata->satisfaction_dirty = false;
        mynetdata->satisfaction_total = -1;
    }
}
} // namespace

bool bringsItems(const Price& price)
{
    return std::ranges::any_of(price.items, [](const auto& item) {
        return item.second < 0 && itemOf(item.first).use != ItemUse::Piece;
    });
}

void refuseGameHead()
{
    if (picoobj.empty()) {
        return;
    }
    std::vector<std::size_t> refused = followersOfHead();
    refused.insert(refused.begin(), 0);
    if (gameScene* town = shownOwnTown()) {
        letGoOfThem(*town, refused);
    }
    while (refused.size() > 1) {
        takeBack(refused.back());
        dropGameRequest(refused.back());
        refused.pop_back();
    }
    takeBack(0);
    deedRefused(picoobj.front().api);
    dropGameHead();
    dropCount();
    if (gameScene* town = shownOwnTown()) {
        town->refreshList();
    }
}
