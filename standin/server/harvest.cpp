// Collecting coins and products, cleaning, drops.
#include "standin/server/api.h"

#include <algorithm>

namespace standin {

namespace {

enum Action { // rows of master_action
    kCollect = 21,
    kClean = 22,
    kCollectAll = 46,
    kCleanHelp = 61,
};
constexpr int kMostCleaned = 10;

void takeDrop(Call& call, const std::string& type, int itemId, int volume)
{
    // Crystals need no item id. For items, an id of 0 turns the volume into 0, so a record without
    // a drop can pass through here and yields nothing.
    type == "cristal" ? call.world.give(type, 0, volume)
                      : call.world.give("item", itemId, itemId > 0 ? volume : 0);
}

// To the running order; what friends have made for it goes along once.
void deliver(Orders& orders, int productId, int quantity, int fromFriends)
{
    // Counts for the active order alone, and there for productions of this product. With 3
    // collected and 2 from friends, the quantity grows by 5. If nothing matches, no order changes.
    for (Order& order : orders.order_mission_data) {
        for (Production& production : order.production_data) {
            if (order.order_mission_id == orders.active_order_mission_id &&
                production.production_id == productId) {
                production.production_quantity += quantity + fromFriends;
            }
        }
    }
    // The friends' share is removed once it has been handed in, or the next collection could count
    // it again.
    if (fromFriends > 0) {
        std::erase_if(orders.friend_coop_data,
                      [&](const Production& production) { return production.production_id == productId; });
    }
}

// What a building yields, in one of three record forms: coins, products, or either in a collect-all.
void collectRecord(Call& call, const Object& record)
{
    call.world.give("coin", 0, number(record, "coin"));
    // The fields present decide the form: production_id makes it a product, and drop_item_id
    // decides which prefix the reward's id and volume are read under.
    bool product = record.count("production_id") != 0;
    const char* prefix = record.count("drop_item_id") != 0 ? "drop_item_" : "reward_item_";
    takeDrop(call, text(record, "drop_type"), number(record, (std::string(prefix) + "id").c_str()),
             number(record, (std::string(prefix) + "volume").c_str()));
    // Coins and drop are credited before this, so they do not depend on the building being found.
    if (Building* building = call.world.building(number(record, "user_object_id"))) {
        (product ? building->product_time : building->collection_time) =
            text(record, product ? "production_at" : "collection_at");
        // Collecting starts the cleaning anew: clean() can count up from 0 again.
        building->clean_at.reset();
        building->clean_count = 0;
        building->flg_repair = number(record, "flg_repair");
        if (product) {
            // A production type below 1 is raised to 1.
            building->production_type = std::max(1, number(record, "production_type"));
        }
    }
    if (product) {
        deliver(call.player.orders, number(record, "production_id"), number(record, "production_quantity"),
                number(record, "friend_coop_production_quantity"));
    }
}

// list is the name of the field that holds the records, as coins and products arrive under
// different ones. Stamina is booked once, for as many actions as there are records.
void collect(Call& call, const char* list)
{
    auto records = call.records(list);
    for (const Object& record : records) {
        collectRecord(call, record);
    }
    call.world.useStaminaFor(kCollect, static_cast<int>(records.size()));
}

void collectCoins(Call& call)
{
    collect(call, "collect_data");
    if (call.in.count("tutorial_progress") != 0) {
        int& progress = call.player.tutorial_progress;
        // Progress moves forward alone: a late call with 3 after a 5 leaves the 5.
        progress = std::max(progress, call.number("tutorial_progress"));
    }
}

void collectAll(Call& call)
{
    auto records = call.records("collect_data");
    for (const Object& record : records) {
        collectRecord(call, record);
    }
    // Booked as one action however many buildings are in the list, where collect() passes the
    // number of records. The price is one crystal, or none for an empty list.
    call.world.useStaminaFor(kCollectAll);
    call.world.pay("cristal", records.empty() ? 0 : 1);
}

void clean(Call& call)
{
    if (Building* building = call.world.building(call.number("user_object_id"))) {
        building->clean_at.reset();
        // Stops at 10. collectRecord() sets the count back to 0.
        building->clean_count = std::min(kMostCleaned, building->clean_count + 1);
    }
    call.world.useStaminaFor(kClean);
    call.world.addHallPoints(kClean);
}

// Cleaning at a friend's: the friend names the next building, the helper gets some stamina back.
void helpCleaning(Call& call)
{
    World& world = call.world;
    Relation& relation = world.relation(call.text("disp_user_id"));
    // Both values are kept in the relation for the next visit: cleanHelp() offers this building,
    // and friendRow() sets clean_help_flg once the time has come.
    relation.clean_object = call.number("next_clean_user_object_id");
    relation.clean_at = world.time(call.text("next_clean_at"));
    ++relation.friendship_point;
    world.useStaminaFor(kCleanHelp);
    // A negative amount gives stamina back, after the help itself has been booked as an action.
    world.useStamina(-world.definition("STAMINA_RECOVERY_HELP", 0));
    takeDrop(call, call.text("drop_type"), call.number("reward_item_id"), call.number("reward_item_volume"));
}

void exchangeProduct(Call& call)
{
    if (Building* building = call.world.building(call.number("user_object_id"))) {
        building->production_type = call.number("production_type");
        // The time of the old product is dropped and the building's own time set to now, so that
        // nothing of the old production carries over to the new type.
        building->product_time.reset();
        building->buiid_at = call.world.date(call.world.now());
    }
}

// Square brackets stand for a list that the handler reads with records(), the question mark for a
// field that may be absent; collectCoins() therefore looks whether tutorial_progress is there
// before it reads it.
constexpr Api kApis[] = {
    {"collect", "log_id collect_data[] tutorial_progress?", collectCoins},
    {"production_collect", "log_id production_data[]", [](Call& call) { collect(call, "production_data"); }},
    {"all_collect", "log_id collect_data[]", collectAll},
    {"clean", "user_object_id", clean},
    {"clean_help",
     "map_id log_id clean_help_index next_clean_user_object_id next_clean_at disp_user_id drop_type "
     "reward_item_id "
     "reward_item_volume",
     helpCleaning},
    {"drop_item", "item_type item_id item_volume",
     [](Call& call) {
         takeDrop(call, call.text("item_type"), call.number("item_id"), call.number("item_volume"));
     }},
    {"production_exchange", "log_id user_object_id production_type", exchangeProduct},
};

} // namespace

std::span<const Api> harvestApis()
{
    return kApis;
}

} // namespace standin
