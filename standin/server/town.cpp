// Building, moving, upgrading, selling and storing; the city hall; satisfaction.
#include "standin/server/api.h"

#include <algorithm>

namespace standin {

namespace {

// Applies the player's changes to buildings, storage, city hall and its decorations, and turns
// satisfaction into population and city levels. A handler finds its building or stored thing by
// instance id, takes costs from the master tables, charges currency and stamina through the World
// and then alters the player's state. Things keep their id as they move between town and storage;
// id 0 stands for one that is new or wasn't found. Pointers to buildings are held only while the
// lists stay unchanged.
constexpr int kErrorImpossible = 211;
// The values are keys that are looked up in the action_id column, so they must match the table and
// can't be renumbered.
enum Action { // rows of master_action
    kBuild = 1,
    kUpgrade = 3,
    kSell = 4,
    kExchange = 5,
    kRepair = 6,
    kColour = 7,
    kStore = 9,
    kTakeOut = 10,
    kSpeedUp = 23,
    kDecorateHall = 66,
    kCombine = 78,
    kRebuild = 79,
};
constexpr int kHour = 3600;

// Whatever isn't "coin", an empty text too, is paid in crystals. Upgrading and painting share this
// choice.
std::string upgradeCurrency(const ObjectInfo& info)
{
    return info.upgradeType == "coin" ? "coin" : "cristal";
}

// Roads are laid in lines and cost a tenth of the action's stamina.
void useRoadStamina(World& world, int action, int pieces)
{
    // Whole-number division would make costs from 1 to 9 free, so these count as 1 for each piece.
    // A cost of 25 gives 2, thus 6 for three pieces, and 0 stays 0.
    int cost = world.master.find("master_action", "action_id", action).number("consume_stamina");
    world.useStamina((cost >= 1 && cost < 10 ? 1 : cost / 10) * pieces);
}

// Starts the building's life anew: no collection or product time is running and its date is now.
// Needed wherever a building is set down, upgraded, rebuilt or repaired.
void restart(const World& world, Building& building)
{
    building.collection_time.reset();
    building.product_time.reset();
    building.buiid_at = world.date(world.now());
    building.clean_count = 0;
}

Building place(Call& call, int mapId, const Stored& thing, int x, int y)
{
    Building building;
    // A thing from the storage keeps its id, so that the client's references stay good; 0 asks for
    // a new one.
    building.instance_id = thing.instance_id != 0 ? thing.instance_id : call.world.newId();
    building.object_id = thing.object_id;
    building.grade = thing.grade;
    building.color = thing.color;
    building.direction = thing.direction;
    building.x = x;
    building.y = y;
    restart(call.world, building);
    call.world.city(mapId).buildings.push_back(building);
    // A copy, not a reference into the list, which may move its elements when the next building is
    // added.
    return building;
}

// Out of the town or out of the storage.
Stored takeAway(Call& call, int id)
{
    // The storage is searched first, then the town. If neither has the id, the result carries
    // instance id 0, which callers have to test where it matters.
    auto& storage = call.player.storage;
    auto it = std::find_if(storage.begin(), storage.end(),
                           [&](const Stored& thing) { return thing.instance_id == id; });
    if (it == storage.end()) {
        return call.world.removeBuilding(id);
    }
    // Copied before erase(), which destroys the element.
    Stored thing = *it;
    storage.erase(it);
    return thing;
}

// Keeps one entry for each object id: a second purchase of the same object raises its count
// instead of adding a row.
void countBuilt(Player& player, int objectId, int count)
{
    for (Built& built : player.build_history) {
        if (built.object_id == objectId) {
            built.build_count += count;
            return;
        }
    }
    player.build_history.push_back({1, objectId, count});
}

void buy(World& world, const ObjectInfo& info, int count)
{
    // Currency and price come from the master data, not from the shop_type that the request
    // carries. The product is made in 64 bits.
    world.pay(info.shopType, int64_t{info.price} * count);
    if (info.isRoad()) {
        // Three ways to charge stamina: roads by the tenth, objects with their own cost by that
        // cost, the rest by the general cost of building. Each is multiplied by the count.
        useRoadStamina(world, kBuild, count);
    } else if (info.stamina > 0) {
        world.useStamina(info.stamina * count);
    } else {
        world.useStaminaFor(kBuild, count);
    }
    // Points are added once for a purchase, however many pieces it has; roads and decorations
    // bring none.
    if (!info.isRoad() && !info.isDecoration()) {
        world.addHallPoints(kBuild);
    }
}

bool isTaken(const World& world, const City& city, const ObjectInfo& info, int x, int y)
{
    return std::any_of(city.buildings.begin(), city.buildings.end(), [&](const Building& other) {
        const ObjectInfo* its = world.master.object(other.object_id);
        // Two rectangles overlap if each begins before the other ends, on both axes. Edges may
        // touch: a building at x 4 with width 2 ends at 6, so another can stand at 6, since 6 < 6
        // is false. Buildings whose object the master data doesn't know block nothing.
        return its && x < other.x + its->width && other.x < x + info.width && y < other.y + its->height &&
               other.y < y + info.height;
    });
}

// Can be null, and the callers read that differently: build refuses the request, combine takes it
// that nothing was bought.
const ObjectInfo* onSale(const World& world, int displayId)
{
    return world.master.object(
        world.master.find("master_object_shop", "object_shop_display_id", displayId).number("object_id"));
}

void build(Call& call)
{
    const ObjectInfo* info = onSale(call.world, call.number("object_shop_display_id"));
    if (!info) {
        call.error = kErrorImpossible;
        return;
    }
    const City& city = call.world.city(call.number("map_id"));
    // A pass of its own before anything is placed or paid: if one of several locations is taken,
    // the request fails and the town stays as it was.
    for (const Object& location : call.records("locations")) {
        if (isTaken(call.world, city, *info, number(location, "x"), number(location, "y"))) {
            call.error = kErrorImpossible;
            return;
        }
    }
    // Ids are collected in the order of the locations, so the client can match them to what it has
    // placed.
    Array ids;
    for (const Object& location : call.records("locations")) {
        Stored thing{0, info->id};
        thing.direction = number(location, "object_direction");
        ids.push_back(
            toJson(place(call, call.number("map_id"), thing, number(location, "x"), number(location, "y"))
                       .instance_id));
    }
    // Paid by the number of pieces really placed: three locations cost three times the price.
    buy(call.world, *info, static_cast<int>(ids.size()));
    countBuilt(call.player, info->id, static_cast<int>(ids.size()));
    call.data["user_object_id"] = Json(ids);
}

void saveDesign(Call& call)
{
    // Positions aren't compared with other buildings, so two can swap places within one request.
    // Unknown ids are passed over, and moving costs nothing.
    for (const Object& moved : call.records("layout_object_data")) {
        if (Building* building = call.world.building(number(moved, "user_object_id"))) {
            building->x = number(moved, "object_x");
            building->y = number(moved, "object_y");
            building->direction = number(moved, "object_direction");
        }
    }
}

void combine(Call& call)
{
    World& world = call.world;
    // Checked before materials are touched: an unknown recipe must not use them up.
    Row recipe =
        world.master.find("master_object_combine", "object_combine_id", call.number("object_combine_id"));
    if (!recipe) {
        call.error = kErrorImpossible;
        return;
    }
    // One material may come fresh from the shop.
    if (const ObjectInfo* bought = onSale(world, call.number("object_shop_display_id"))) {
        world.pay(bought->shopType, bought->price);
        world.useStaminaFor(kBuild);
    }
    // Materials may stand in the town or lie in the storage. They go before the result is placed,
    // so it can take the spot of one of them.
    for (int id : call.numbers("user_object_ids")) {
        takeAway(call, id);
    }
    world.useStaminaFor(kCombine);
    // Id 0 makes place() give a new id. The grade is at least 1, even if the recipe row says 0.
    Stored result{0, recipe.number("result_object_id"), std::max(1, recipe.number("object_grade"))};
    Building made =
        place(call, call.number("map_id"), result, call.number("object_x"), call.number("object_y"));
    call.data["new_user_object_id"] = toJson(made.instance_id);
}

// The building that a request names; a wrong id ends in an error reply.
Building* named(Call& call)
{
    Building* building = call.world.building(call.number("user_object_id"));
    // The object is checked along with the building, so that callers can dereference its master
    // entry without a test of their own. On null the error is already set, and they just return.
    if (!building || !call.world.master.object(building->object_id)) {
        call.error = kErrorImpossible;
        return nullptr;
    }
    return building;
}

void upgrade(Call& call)
{
    if (Building* building = named(call)) {
        World& world = call.world;
        const ObjectInfo& info = *world.master.object(building->object_id);
        // The row of the present grade holds the cost of leaving it, so it must be read before the
        // grade changes below.
        Row grade = world.master.grade(info.id, building->grade);
        world.pay(upgradeCurrency(info), grade.number("upgrade_cost"));
        int stamina = grade.number("upgrade_stamina");
        // A grade without its own stamina cost falls back to the general one for upgrades.
        stamina > 0 ? world.useStamina(stamina) : world.useStaminaFor(kUpgrade);
        world.addHallPoints(kUpgrade);
        // The client names the new grade, and the clamp keeps it in range: with maxLevel 5 a
        // request for 9 gives 5, and 0 gives 1. std::clamp needs maxLevel to be at least 1.
        building->grade = std::clamp(call.number("object_grade"), 1, info.maxLevel);
        restart(world, *building);
    }
}

// Costs stamina but no currency, and counts for the hall like an upgrade. It is the counterpart of
// the start catalogue, which leaves out objects with a rebuild condition.
void rebuild(Call& call)
{
    if (Building* building = named(call)) {
        const ObjectInfo& info = *call.world.master.object(building->object_id);
        call.world.useStaminaFor(kRebuild);
        call.world.addHallPoints(kUpgrade);
        building->grade = std::clamp(call.number("object_grade"), 1, info.maxLevel);
        restart(call.world, *building);
        // A factory unlocks what it makes; other buildings unlock themselves for the shop list.
        if (info.isFactory()) {
            auto& products = call.player.unlocked_productions;
            products.insert(products.end(), std::begin(info.product), std::end(info.product));
        } else {
            call.player.unlocked_buildings.push_back(info.id);
        }
    }
}

void repair(Call& call)
{
    if (Building* building = named(call)) {
        World& world = call.world;
        // Paid in coins whatever the building's upgrade currency is, at the price of its present
        // grade.
        world.pay("coin",
                  world.master.grade(building->object_id, building->grade).number("object_repair_coin"));
        world.useStaminaFor(kRepair);
        world.addHallPoints(kUpgrade);
        restart(world, *building);
        building->flg_repair = 0;
    }
}

// Unlike an upgrade or a repair this doesn't restart the building, so running collection and
// product times go on.
void paint(Call& call)
{
    if (Building* building = named(call)) {
        World& world = call.world;
        const ObjectInfo& info = *world.master.object(building->object_id);
        world.pay(upgradeCurrency(info),
                  world.master.grade(info.id, building->grade).number("design_change_cost"));
        world.useStaminaFor(kColour);
        world.addHallPoints(kColour);
        building->color = call.number("color");
    }
}

void becomeDirty(Call& call)
{
    if (Building* building = named(call)) {
        // The client decides when cleaning is due; its text is stored as it came.
        building->clean_at = call.text("clean_at");
    }
}

// Shared by selling and exchanging, which differ only in currency, price column and action. Things
// may come from the town or the storage.
void part(Call& call, const char* currency, const char* priceColumn, int action)
{
    for (int id : call.numbers("user_object_ids")) {
        Stored thing = takeAway(call, id);
        // An id that isn't found brings neither money nor a stamina charge, and the others are
        // still handled. Since the thing is gone after the first time, an id listed twice is paid
        // once.
        if (thing.instance_id != 0) {
            // The price depends on the grade the thing had when it was taken away, which the
            // returned copy still holds.
            call.world.give(currency, 0,
                            call.world.master.grade(thing.object_id, thing.grade).number(priceColumn));
            call.world.useStaminaFor(action);
        }
    }
}

void sell(Call& call)
{
    part(call, "coin", "object_sell_price", kSell);
}
void exchangeForPoints(Call& call)
{
    part(call, "citymedal", "object_sell_citymedal", kExchange);
}

void store(Call& call)
{
    // Only the town is searched, not the storage, so a thing that is stored already isn't taken
    // out and put back at a charge.
    Stored thing = call.world.removeBuilding(call.number("user_object_id"));
    if (thing.instance_id != 0) {
        call.player.storage.push_back(thing);
        call.world.useStaminaFor(kStore);
    }
}

void storeAll(Call& call)
{
    for (int id : call.numbers("user_object_ids")) {
        Stored thing = call.world.removeBuilding(id);
        if (thing.instance_id != 0) {
            call.player.storage.push_back(thing);
        }
    }
    // One crystal for the whole request, be it for one building or fifty; there is no stamina
    // charge as there is for storing singly.
    call.world.pay("cristal", 1);
}

void takeOut(Call& call)
{
    // This also finds a building that still stands in the town, which is then simply set down
    // elsewhere. Grade and colour come from the thing itself, not from the request.
    Stored thing = takeAway(call, call.number("user_object_id"));
    const ObjectInfo* info = call.world.master.object(thing.object_id);
    if (!info) {
        call.error = kErrorImpossible;
        return;
    }
    thing.direction = call.number("object_direction");
    place(call, call.number("map_id"), thing, call.number("object_x"), call.number("object_y"));
    info->isRoad() ? useRoadStamina(call.world, kTakeOut, 1) : call.world.useStaminaFor(kTakeOut);
}

void extendStorage(Call& call)
{
    Row row = call.world.master.find("master_storage_lv", "storage_lv", call.number("storage_lv"));
    call.world.pay("cristal", row.number("consume_cristal"));
    call.player.max_storage += row.number("add_storage_volume");
    // The larger of the two, so that a late request for a lower level can't take the storage level
    // back.
    call.player.storage_lv = std::max(call.player.storage_lv, row.number("storage_lv"));
}

// Sets the error itself when it returns null, so callers only have to skip their work.
CityHall* hall(Call& call)
{
    for (CityHall& hall : call.player.cityhall) {
        if (hall.user_city_hall_id == call.number("user_cityhall_id")) {
            return &hall;
        }
    }
    call.error = kErrorImpossible;
    return nullptr;
}

// The bonus of the hall at its present level; callers compare two results to correct max_storage
// by the difference.
int hallStorage(const World& world, const CityHall& hall)
{
    return world.master
        .find("master_cityhall_grade", "cityhall_id", hall.cityhall_id, "cityhall_grade", hall.cityhall_lv)
        .number("extend_storage");
}

void upgradeHall(Call& call)
{
    if (CityHall* hall = standin::hall(call)) {
        World& world = call.world;
        Row grade = world.master.find("master_cityhall_grade", "cityhall_id", hall->cityhall_id,
                                      "cityhall_grade", hall->cityhall_lv);
        world.pay("cityhall_point", grade.number("exp"));
        // Has to be read before the level changes in the next line, or the difference would be 0.
        const int before = hallStorage(world, *hall);
        hall->cityhall_lv = call.number("cityhall_lv");
        // The bonus counts once for each city that uses this hall. If it grows from 10 to 25 and
        // two cities use the hall, max_storage rises by 30.
        const auto maps =
            std::ranges::count(call.player.cities, hall->user_city_hall_id, &City::user_cityhall_id);
        call.player.max_storage += static_cast<int>(maps) * (hallStorage(world, *hall) - before);
        call.data["max_storage"] = toJson(call.player.max_storage);
    }
}

void changeHall(Call& call)
{
    if (CityHall* hall = standin::hall(call)) {
        City& city = call.world.city(call.number("map_id"));
        for (const CityHall& before : call.player.cityhall) {
            if (before.user_city_hall_id == city.user_cityhall_id) {
                // Swaps the old hall's bonus for the new one: from 10 to 25 adds 15, the other way
                // round takes 15 off. This must come before the city gets its new hall id, by
                // which the old one is found.
                call.player.max_storage += hallStorage(call.world, *hall) - hallStorage(call.world, before);
            }
        }
        city.user_cityhall_id = hall->user_city_hall_id;
    }
}

void turnHall(Call& call)
{
    if (CityHall* hall = standin::hall(call)) {
        hall->cityhall_direction = call.number("direction");
    }
}

// City-hall decorations: set up from the storage, or moved.
void placeDecoration(Call& call)
{
    int id = call.number("user_central_object_id");
    CentralObject decoration{id, 0, call.number("x"), call.number("y"), call.number("object_direction")};
    for (City& city : call.player.cities) {
        // Removing and looking up in one go: the test notes the object id of the decoration it
        // erases. The search covers all cities, since the decoration may come from another map.
        std::erase_if(city.central_object, [&](const CentralObject& other) {
            decoration.object_id = other.instance_id == id ? other.object_id : decoration.object_id;
            return other.instance_id == id;
        });
    }
    auto taken = std::erase_if(call.player.central_object_storage, [&](const Stored& other) {
        decoration.object_id = other.instance_id == id ? other.object_id : decoration.object_id;
        return other.instance_id == id;
    });
    // Still 0 means that neither a city nor the storage had it. Nothing was erased then, so the
    // error leaves the player's state unchanged.
    if (decoration.object_id == 0) {
        call.error = kErrorImpossible;
        return;
    }
    // Only setting up from the storage costs stamina; moving a decoration that already stands is
    // free.
    if (taken > 0) {
        call.world.useStaminaFor(kDecorateHall);
    }
    call.world.city(call.number("map_id")).central_object.push_back(decoration);
}

void storeDecoration(Call& call)
{
    int id = call.number("user_central_object_id");
    for (City& city : call.player.cities) {
        // The test copies the decoration to the storage just before it is erased. That is possible
        // because the storage is another list than the one being walked. Position and direction
        // are lost, and an unknown id changes nothing.
        std::erase_if(city.central_object, [&](const CentralObject& decoration) {
            if (decoration.instance_id == id) {
                call.player.central_object_storage.push_back({id, decoration.object_id});
            }
            return decoration.instance_id == id;
        });
    }
}

void speedUp(Call& call)
{
    if (Building* building = named(call)) {
        World& world = call.world;
        int crystals = call.number("consume_cristal_volume");
        world.pay("cristal", crystals);
        world.useStaminaFor(kSpeedUp);
        // Times are moved into the past by an hour for each crystal: 3 crystals make 10'800
        // seconds. A time that isn't set stays unset, so no collection or production begins by
        // this.
        for (auto* time : {&building->collection_time, &building->product_time}) {
            if (*time) {
                *time = world.date(world.time(**time) - crystals * kHour);
            }
        }
        // The building date moves by the same amount, so that what is reckoned from it comes
        // sooner too.
        building->buiid_at = world.date(world.time(building->buiid_at) - crystals * kHour);
    }
}

void updateSatisfaction(Call& call)
{
    World& world = call.world;
    Player& player = call.player;
    // Kept because reachLevel changes city_lv, and the list of new goods needs both ends.
    int levelBefore = player.city_lv;
    player.satisfaction = call.number("satisfaction");
    player.population = player.satisfaction; // a happy citizen for each point
    for (const Row& row : world.master.table("master_city_lv")) {
        // The next level is worked out afresh for each row, so one pass can climb several levels
        // if the rows are in rising order. At level 5, with 600 people needed for 6, 700 for 7 and
        // 900 for 8, a population of 750 leads to 7. Fewer people never lower the level.
        if (row.number("city_lv") == player.city_lv + 1 && row.number("population") <= player.population) {
            world.reachLevel(player.city_lv + 1);
        }
    }
    Array onSaleNow;
    for (const auto& [id, info] : world.master.objects()) {
        // Goods of the levels just gained: after a rise from 5 to 7 those for 6 and 7. Without a
        // rise the range is empty, and so is the list.
        if (info.shopId != 0 && info.cityLevel > levelBefore && info.cityLevel <= player.city_lv) {
            onSaleNow.push_back(toJson(info.shopId));
        }
    }
    call.data["city_lv"] = toJson(player.city_lv);
    call.data["population"] = toJson(player.population);
    call.data["last_levelup_at"] = Json(player.last_levelup_at);
    call.data["display_list"] = Json(onSaleNow);
}

// The second text names the members of a request: [] marks lists, which the handlers read with
// records() or numbers(), and ? one that may be absent. Some members, such as flg_energy, are
// named here though no handler reads them.
constexpr Api kApis[] = {
    {"user_build_object2",
     "map_id object_shop_display_id object_design_id object_direction locations[] flg_energy shop_type",
     build},
    {"user_build_design2", "map_id layout_object_data[]", saveDesign},
    {"user_build_combine",
     "object_shop_display_id? object_combine_id map_id object_direction object_x object_y user_object_ids[]",
     combine},
    {"user_build_upgrade", "user_object_id object_grade", upgrade},
    {"user_build_rebuild", "user_object_id object_grade", rebuild},
    {"user_build_repair", "user_object_id", repair},
    {"user_build_setclean", "user_object_id clean_at", becomeDirty},
    {"user_build_color", "user_object_id color", paint},
    {"user_build_sell", "user_object_ids[]", sell},
    {"user_build_rpoint", "user_object_ids[]", exchangeForPoints},
    {"storage_in", "user_object_id", store},
    {"storage_out",
     "user_object_id map_id object_grade object_design_id object_direction object_x object_y flg_energy",
     takeOut},
    {"storage_allin", "map_id user_object_ids[]", storeAll},
    {"storage_lvup", "storage_lv", extendStorage},
    {"cityhall_upgrade", "user_cityhall_id cityhall_lv", upgradeHall},
    {"cityhall_change", "user_cityhall_id map_id", changeHall},
    {"cityhall_direction", "user_cityhall_id direction", turnHall},
    {"central_storage_out", "map_id user_central_object_id x y object_direction", placeDecoration},
    {"central_storage_in", "user_central_object_id", storeDecoration},
    {"bg_change", "log_id map_id background_id",
     [](Call& call) { call.world.city(call.number("map_id")).background_id = call.number("background_id"); }},
    {"acceleration", "user_object_id acceleration_action_type consume_cristal_volume", speedUp},
    {"satisfaction_update", "satisfaction main sub satisfaction_overflow", updateSatisfaction},
};

} // namespace

// The span points to a constant array that lives as long as the program, so callers may keep it.
std::span<const Api> townApis()
{
    return kApis;
}

} // namespace standin
