// The timed event: its factory, scouting, points and the steps of the event building.
#include "standin/server/api.h"

#include <algorithm>

namespace standin {

namespace {

constexpr int kScoutTicket = 102, kTopLevel = 6, kFactories = 4;
constexpr int kOwnPoints = 10, kFriendPoints = 5; // for a scout when the factory cannot grow any more
enum Action { kCollectEvent = 77, kSpeedUpAll = 80 };

// In the order of the table, and empty for an event without products.
std::vector<int> products(const World& world, int eventId)
{
    std::vector<int> ids;
    for (const Row& row : world.master.table("master_event_production")) {
        if (row.number("event_id") == eventId) {
            ids.push_back(row.number("event_production_id"));
        }
    }
    return ids;
}

Row factoryGrade(const World& world, int level)
{
    // The row is empty when there is no such level; callers take that as the sign that the factory
    // is at its top.
    return world.master.find("master_event_factory_grade", "event_id", world.player.event.event_id,
                             "object_lv", level);
}

// The quick product gives little, the slow one much; both more with each level.
void setVolumes(const World& world, FactorySlot& slot)
{
    Row grade = factoryGrade(world, world.player.event.factory_lv);
    slot.product1_volume = grade.number("min_volume");
    slot.product2_volume = grade.number("max_volume");
    slot.product1_time = grade.number("min_time");
    slot.product2_time = grade.number("max_time");
    // Any type other than 1 counts as the second product.
    slot.event_production_volume =
        slot.event_production_type == 1 ? slot.product1_volume : slot.product2_volume;
}

void startWork(World& world, FactorySlot& slot)
{
    // Has to come first, because it fills in the times that the finishing date is reckoned from.
    setVolumes(world, slot);
    slot.product_at =
        world.date(world.now() + (slot.event_production_type == 1 ? slot.product1_time : slot.product2_time));
}

// With two new products to choose from.
void restart(World& world, FactorySlot& slot)
{
    auto ids = products(world, world.player.event.event_id);
    // The second product is the one after the first, going round at the end, so the two differ: of
    // three ids, first = 2 goes with index 0. With fewer than two ids the slot keeps what it had.
    // The chosen type stays as it was in any case.
    if (ids.size() >= 2) {
        size_t first = static_cast<size_t>(world.random(static_cast<int>(ids.size())));
        slot.product1_id = ids[first];
        slot.product2_id = ids[(first + 1) % ids.size()];
    }
    startWork(world, slot);
}

void riseAll(World& world)
{
    // Work under way yields the new volume but keeps its finishing date; the new times count from
    // the next start.
    for (FactorySlot& slot : world.player.event.factory) {
        setVolumes(world, slot);
    }
}

// A level takes hires, and some hours from the event's start. Who has them earlier gets it then.
void riseByHires(World& world)
{
    Event& event = world.player.event;
    const Row running = world.master.find("master_event", "event_id", event.event_id);
    const int64_t start = world.time(running.text("event_start_at"));
    const int before = event.factory_lv;
    // Several levels can be gained at once, as hires are compared and not used up: 30 hires pass
    // conditions of 10 and 20 and stop at 40. The hours count from the start of the event, so 24
    // of them mean start + 86400 seconds. Past the last level the row is empty and the loop ends.
    for (Row next = factoryGrade(world, before + 1);
         next && event.scout_count >= next.number("condition_count") &&
         world.now() >= start + next.number("unlock_hour_count") * 3600;
         next = factoryGrade(world, event.factory_lv + 1)) {
        ++event.factory_lv;
    }
    if (event.factory_lv > before) {
        riseAll(world);
    }
}

void begin(Call& call)
{
    // An event that is over must be settled before the new one overwrites it below, or its points
    // would go without a result or prize.
    settleEvent(call.world);
    Row running = runningEvent(call.world);
    int id = running.number("event_id");
    Event& event = call.player.event;
    if (id != 0 && id < event.event_id) { // the calendar went back a year: the event goes on
        // Only the id and the end change; points, level and factories stay.
        event.event_id = id;
        event.ends = call.world.time(running.text("event_end_at"));
    } else if (id != 0 && event.event_id != id) {
        event = {};
        // The id must be set before the slots are started, because restart() and factoryGrade()
        // look up the products and the grade by it.
        event.event_id = id;
        event.ends = call.world.time(running.text("event_end_at"));
        for (int i = 1; i <= kFactories; ++i) {
            event.factory.push_back({i});
        }
        for (int product : products(call.world, id)) {
            event.products.push_back({product, 0});
        }
        for (FactorySlot& slot : event.factory) {
            restart(call.world, slot);
        }
    }
    call.data["EventInit"] = object({{"ActiveEventId", toJson(id)}});
}

void factories(Call& call)
{
    auto& slots = call.player.event.factory;
    // The reply has the keys "0" to "3" even when no event has filled the slots.
    slots.resize(kFactories);
    for (int i = 0; i < kFactories; ++i) {
        call.data[std::to_string(i)] = toJson(slots[static_cast<size_t>(i)]);
    }
}

void status(Call& call)
{
    // The hours a level waits for may have passed since the last hire, so the level is brought up
    // to date before it is shown.
    riseByHires(call.world);
    const Event& event = call.player.event;
    call.data["current_level"] = toJson(event.level);
    call.data["factory_level"] = toJson(event.factory_lv);
    call.data["scout_count"] = toJson(event.scout_count);
    call.data["event_point"] = toJson(event.event_point);
    call.data["scout_point"] = toJson(event.scout_point);
    call.data["event_products"] = toJson(event.products);
}

// Point milestones: the rewards lie in the present box, the reply announces them.
void addPoints(Call& call, int points)
{
    Event& event = call.player.event;
    event.event_point += points;
    Array rewards;
    for (const Row& row : call.world.master.table("master_event_point_reward")) {
        int step = row.number("achieve_step");
        // reward_step is the highest step handed out, so no milestone is paid twice. One addition
        // can pass several: from 90 to 320 points, those at 100, 200 and 300 all come. This relies
        // on the table listing an event's steps in rising order, since a higher step met first
        // would shut out the lower ones.
        if (row.number("event_id") != event.event_id || step <= event.reward_step ||
            row.number("achieve_point") > event.event_point) {
            continue;
        }
        event.reward_step = step;
        call.world.present(row.text("reward_type"), row.number("reward_key"), row.number("reward_volume"),
                           kReasonEventPoint, event.event_id);
        rewards.push_back(object({{"step", toJson(step)},
                                  {"key", toJson(row.number("reward_key"))},
                                  {"volume", toJson(row.number("reward_volume"))},
                                  {"type", Json(row.text("reward_type"))},
                                  {"point", toJson(row.number("achieve_point"))}}));
    }
    // Written even when no points were added, so scout() and collect() call this with 0 as well.
    call.data["stepup"] = toJson(rewards.size());
    call.data["stepup_rewards"] = Json(rewards);
}

void scout(Call& call)
{
    World& world = call.world;
    Event& event = call.player.event;
    std::string target = call.text("disp_user_id");
    // No target means the player's own town.
    bool own = target.empty() || target == call.player.disp_user_id;
    world.addItem(kScoutTicket, -1);
    ++event.scout_count;
    ++event.scout_point;
    const int before = event.factory_lv;
    // Decided before riseByHires() can change the level: as long as a higher grade exists, even
    // one not yet open, a scout brings no points.
    int points = factoryGrade(world, before + 1) ? 0 : own ? kOwnPoints : kFriendPoints;
    riseByHires(world);
    // The points for a scout at a friend's are only reported in the reply; the player's own total
    // does not grow by them.
    addPoints(call, own ? points : 0);
    call.data["user_id"] = toJson(std::atoi(call.player.disp_user_id.c_str()));
    call.data["target_id"] = toJson(std::atoi((own ? call.player.disp_user_id : target).c_str()));
    call.data["overflow_point_self"] = toJson(own ? points : 0);
    call.data["overflow_point_friend"] = toJson(own ? 0 : points);
    call.data["scout_count"] = toJson(event.scout_count);
    call.data["upgrade"] = toJson(event.factory_lv > before ? 1 : 0);
    call.data["new_lv"] = toJson(event.factory_lv);
}

Json volumes(const std::vector<EventProduct>& products)
{
    Object members;
    for (const EventProduct& product : products) {
        // Keyed by the product's id as text, not by its place in the list.
        members[std::to_string(product.id)] = toJson(product.volume);
    }
    return Json(members);
}

// The event building rises by a step when all products of the next one are there; they are used up.
bool stepUp(const World& world, Event& event)
{
    // What the next step takes of one product, or 0 if the table does not ask for it.
    auto needed = [&](const EventProduct& product) {
        for (const Row& row : world.master.table("master_event_object_grade")) {
            if (row.number("event_id") == event.event_id &&
                row.number("event_object_lv") == event.level + 1 &&
                row.number("event_production_id") == product.id) {
                return row.number("event_production_volume");
            }
        }
        return 0;
    };
    // Without the test for an empty list such an event would rise for nothing, as any_of finds no
    // shortage there. It is all or nothing: with 12 and 19 in stock against 10 and 20 needed,
    // nothing is taken.
    if (event.level >= kTopLevel || event.products.empty() ||
        std::any_of(event.products.begin(), event.products.end(),
                    [&](const EventProduct& product) { return product.volume < needed(product); })) {
        return false;
    }
    // The level may rise only after this loop, because needed() looks at level + 1 and would
    // otherwise take the amounts of the step after.
    for (EventProduct& product : event.products) {
        product.volume -= needed(product);
    }
    ++event.level;
    return true;
}

void collect(Call& call)
{
    World& world = call.world;
    Event& event = call.player.event;
    int factory = call.number("factory_id"), points = call.number("event_point");
    world.give("item", call.number("item_id"), call.number("item_volume"));
    // A factory number outside 1 to 4 is moved to the nearest one: 0 gives index 0, and 9 gives
    // index 3.
    size_t index = static_cast<size_t>(std::clamp(factory, 1, kFactories) - 1);
    // Gifts and trades of event items ask with no points, only to learn whether a step is reached.
    if (points > 0 && index < event.factory.size()) {
        FactorySlot& slot = event.factory[index];
        // Read before restart(), which puts two new products into the slot.
        int made = slot.event_production_type == 1 ? slot.product1_id : slot.product2_id;
        for (EventProduct& product : event.products) {
            product.volume += product.id == made ? call.number("product_volume") : 0;
        }
        restart(world, slot);
        world.useStaminaFor(kCollectEvent);
        world.addHallPoints(kCollectEvent);
        call.data["next_product1_id"] = toJson(slot.product1_id);
        call.data["next_product2_id"] = toJson(slot.product2_id);
    } else {
        call.data["next_product1_id"] = toJson(0);
        call.data["next_product2_id"] = toJson(0);
    }
    int before = event.level;
    // The stock before the step; wrk_production below is the stock after it, so the two differ by
    // what the step used up.
    call.data["crnt_production"] = volumes(event.products);
    // stepUp() refuses at the top level, so the object is given just once, on the call that
    // reaches it. One call rises by one step at most, however much is in stock.
    if (stepUp(world, event) && event.level == kTopLevel) {
        world.present("object", runningEvent(world).number("clear_reward_object_id"), 1, kReasonEventPoint,
                      event.event_id);
    }
    call.data["wrk_production"] = volumes(event.products);
    addPoints(call, points);
    Array ids;
    for (const EventProduct& product : event.products) {
        ids.push_back(toJson(product.id));
    }
    call.data["production_id_list"] = Json(ids);
    call.data["factory_id"] = toJson(factory);
    call.data["event_point_add"] = toJson(points);
    call.data["event_point_new"] = toJson(event.event_point);
    call.data["org_lv"] = toJson(before);
    call.data["new_lv"] = toJson(event.level);
}

void buyUpgrade(Call& call)
{
    Event& event = call.player.event;
    if (Row next = factoryGrade(call.world, event.factory_lv + 1)) {
        // Each hire so far takes one crystal off the price: a condition of 50 with 30 hires costs
        // 20, and it never falls below 0. The hours that riseByHires() waits for do not matter
        // here.
        call.world.pay("cristal", std::max(0, next.number("condition_crystal_volume") - event.scout_count));
        ++event.factory_lv;
        riseAll(call.world);
    }
    call.data["new_lv"] = toJson(event.factory_lv);
}

void switchProduct(Call& call)
{
    for (FactorySlot& slot : call.player.event.factory) {
        if (slot.factory_id == call.number("factory_id")) {
            slot.event_production_type = call.number("product_type");
            // Not restart(): the slot keeps its two products, but the work begins again from now
            // with the full time of the chosen one.
            startWork(call.world, slot);
        }
    }
}

void speedUp(Call& call)
{
    constexpr int kCrystalsPerHour = 4;
    int seconds = call.number("savetime");
    // The division comes first, so whole hours are charged: 9000 seconds are 2 hours and cost 8
    // crystals.
    call.world.pay("cristal", int64_t{seconds} / 3600 * kCrystalsPerHour);
    call.world.useStaminaFor(kSpeedUpAll);
    for (FactorySlot& slot : call.player.event.factory) {
        // The date is kept as text, so it is turned into seconds and back. The same time comes off
        // each factory.
        slot.product_at = call.world.date(call.world.time(slot.product_at) - seconds);
    }
}

// Those of the neighbours are not kept.
void results(Call& call)
{
    // An event that has just ended is then already in the list.
    settleEvent(call.world);
    std::vector<EventResult> past;
    if (!call.world.neighbour(call.text("disp_user_id"))) {
        past = call.player.event_results;
    }
    std::reverse(past.begin(), past.end()); // the newest first
    call.data["EVENT_RESULT"] = toJson(past);
}

// checkMembers() reads the second column: names parted by spaces, here all required and all
// strings.
constexpr Api kApis[] = {
    {"event_init", "", begin},
    {"event_factory_info", "event_id", factories},
    {"event_count", "disp_user_id", status},
    {"event_character", "event_id disp_user_id", scout},
    {"event_collect", "event_id factory_id event_point product_volume item_id item_volume", collect},
    {"event_factory_upgrade", "event_id", buyUpgrade},
    {"event_factory_reset", "event_id factory_id product_type", switchProduct},
    {"event_factory_savetime", "event_id savetime", speedUp},
    {"event_result", "disp_user_id", results},
};

} // namespace

std::span<const Api> eventApis()
{
    return kApis;
}

static Row running(const World& world, const char* table, const char* start, const char* end)
{
    for (const Row& row : world.master.table(table)) {
        // Both bounds are exclusive, so nothing runs in the very second of the start or of the
        // end. The first match in the table wins; with none the row is empty, which begin() sees
        // as id 0.
        if (world.time(row.text(start)) < world.now() && world.now() < world.time(row.text(end))) {
            return row;
        }
    }
    return Row();
}

Row runningEvent(const World& world)
{
    return running(world, "master_event", "event_start_at", "event_end_at");
}

Row runningOrders(const World& world)
{
    return running(world, "master_order_mission_event", "start_at", "end_at");
}

Row runningRaids(const World& world)
{
    return running(world, "master_raid_schedule", "raid_start_at", "raid_end_at");
}

int64_t eventMoment(const World& world, int eventId)
{
    const Row event = world.master.find("master_event", "event_id", eventId);
    // Time stands still for an event once it is over: with the end at 1000 and now at 1200 this
    // gives 1000. For an unknown event it is simply now.
    return event ? std::min(world.now(), world.time(event.text("event_end_at"))) : world.now();
}

// Who has earned points keeps the place and gets what it brings.
void settleEvent(World& world)
{
    Player& player = world.player;
    if (player.event.event_id == 0) {
        return;
    }
    // In the second of the end this no longer holds, which agrees with running(), where the event
    // has stopped by then.
    if (world.now() < player.event.ends) {
        riseByHires(world);
        return;
    }
    // A copy, because player.event is emptied before the result and the prize are written.
    // Emptying it also makes the next call return at the top, so an event is settled once.
    const Event event = player.event;
    const Row row = world.master.find("master_event", "event_id", event.event_id);
    // Taken while player.event still holds the points, and for the moment of the end, however late
    // the settling comes.
    const int rank = eventRank(world, event.ends);
    player.event = {};
    if (event.event_point == 0) {
        return;
    }
    player.event_results.push_back({event.event_id, row.text("event_name"), row.text("event_name_en"),
                                    event.level >= kTopLevel, rank, event.event_point, world.now()});
    for (const Row& prize : world.master.table("master_event_ranking_bonus")) { // alike each month
        // Both ends of a range belong to it, and the first range that fits ends the search. A
        // place outside all of them brings no prize, but the result is already kept.
        if (prize.number("event_ranking_bonus_rank_start") <= rank &&
            rank <= prize.number("event_ranking_bonus_rank_end")) {
            world.present(prize.text("event_ranking_bonus_type"), prize.number("event_ranking_bonus_id"),
                          prize.number("event_ranking_bonus_volume"), kReasonEventRank, event.event_id);
            return;
        }
    }
}

} // namespace standin
