/*
 * Brings the server's answers about buildings into the records. New and combined buildings already
 * stand in the player's town under a placeholder id, and the reply swaps that for the real one.
 * Exchanged objects instead come from a queue and go to the storage with their new ids.
 */
#include "net/connection.h"
#include "net/reply_handlers.h"

#include "records/build_object.h"
#include "records/order_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/steps.h"
#include "town/town_changes.h"

#include <algorithm>

// The town has built already; the server sends the ids, and what else follows.

namespace {

// The first one in list order; several buildings may share the placeholder.
Build_Object* waitingFor(int placeholder)
{
    const SharedList<Build_Object>& town = ownTown().objects;
    const auto object = std::find_if(town.begin(), town.end(), [placeholder](const auto& other) {
        return other->instance_id == placeholder;
    });
    return object == town.end() ? nullptr : object->get();
}

} // namespace

void collectReply(GameReply& reply)
{
    const auto& orders = mynetdata->user_order_mission;
    if (orders && orders->isOrderMissionEventEnable()) {
        reply.from.order_mission_get();
    }
}

void buildReply(GameReply& reply)
{
    int built = 0;
    for (const int id : reply.data().numbers("user_object_id")) {
        // Each id given takes one building out of the search: for ids 71 and 72 with two waiting,
        // the first becomes 71 and the second 72. Ids beyond that are dropped.
        if (Build_Object* object = waitingFor(kIdBuilt)) {
            object->instance_id = id;
            built = object->object_id;
        }
    }
    // Looks for the object built last; with nothing built it searches for 0. One entry goes at
    // most.
    const auto recommended =
        std::ranges::find(recommend_shop_list, built, [](const auto& entry) { return entry->object_id; });
    if (recommended != recommend_shop_list.end()) {
        recommend_shop_list.erase(recommended);
    }
}

void combineReply(GameReply& reply)
{
    MyNetData& net = *mynetdata;
    net.new_user_object_id = reply.data().number("new_user_object_id");
    if (Build_Object* object = waitingFor(kIdCombined)) { // else it is still to appear, and takes the id then
        object->instance_id = std::exchange(net.new_user_object_id, 0);
    }
}

void exchangeObjectReply(GameReply& reply)
{
    gameScene* town = gameScene::sharedGameScene();
    for (const int id : reply.data().numbers("user_object_id")) {
        // The queue moves on even when no town is there, so ids and exchanges stay paired in
        // order.
        if (const int object = takeOldestExchange(); object > 0 && town) {
            town->set_strageObject_init(id, object, 1, 1, 0);
            markStorage(1);
            refreshStorage(*town);
        }
    }
}

void cityhallUpgradeReply(GameReply& reply)
{
    // What is still on its way is held back from the server's number: 50 with 10 on its way gives
    // 40.
    mynetdata->max_storage = reply.data().number("max_storage") - onItsWay(&Price::storage);
}

void cityhallDirectionReply(GameReply& reply)
{
    for (CityHall& hall : ownTown().cityhall_data) {
        if (hall.user_city_hall_id == reply.asked("user_cityhall_id")) {
            hall.cityhall_direction = reply.asked("direction");
        }
    }
}

void backgroundReply(GameReply& reply)
{
    ownTown().background_by_map[reply.asked("map_id")] = reply.asked("background_id");
}
