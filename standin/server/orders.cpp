// Production orders: a running event hands them out one after the other, friends help.
#include "standin/server/api.h"

#include <algorithm>

namespace standin {

namespace {

// Lists the order's products with nothing made yet; an unknown id gives an order without products.
Order newOrder(const Master& master, int id)
{
    Order order{id};
    for (const Row& row : master.table("master_order_mission_production")) {
        if (row.number("order_mission_id") == id) {
            order.production_data.push_back({row.number("production_id"), 0});
        }
    }
    return order;
}

// One friend after the other follows the call and adds a piece of each product.
void sendHelper(World& world, Order& order)
{
    // Measured with the world's clock, on the order itself.
    constexpr int64_t kFollowing = 60; // from one friend to the next
    if (world.now() < order.helped_at + kFollowing) {
        return;
    }
    // Set before the search, so even when no friend is left the list is gone through just once in
    // each interval.
    order.helped_at = world.now();
    int place = 0;
    for (const Relation& relation : world.player.relations) {
        // Counts agreed friends alone, as place++ is not reached for others. With 2 helpers so
        // far, places 0 and 1 are passed and the third friend comes.
        if (relation.status == "Agree" && place++ == order.helpers) {
            ++order.helpers;
            for (const Production& production : order.production_data) {
                // The pieces are kept apart from the order's own quantities, and clearOrder()
                // empties them.
                world.player.orders.friend_coop_data.push_back({production.production_id, 1});
            }
            world.notify("order_mission_coop", relation.disp_user_id);
            return;
        }
    }
}

// A running event hands out its orders one after the other.
void refreshOrders(Call& call)
{
    // Without a running event the stored orders stay as they are and are still sent.
    Row event = runningOrders(call.world);
    Orders& orders = call.player.orders;
    int eventId = event.number("order_mission_event_id");
    if (event && eventId < orders.active_order_mission_event_id) { // the calendar went back a year
        // Only the id changes here; the orders and their progress are kept.
        orders.active_order_mission_event_id = eventId;
    } else if (event && eventId != orders.active_order_mission_event_id) {
        // Replaces the whole record, so cleared orders and friends' pieces of the former event go
        // with it.
        orders = {eventId};
        for (const Row& row : call.world.master.table("master_order_mission_list")) {
            if (row.number("order_mission_event_id") == eventId) {
                orders.order_mission_data.push_back(
                    newOrder(call.world.master, row.number("order_mission_id")));
            }
        }
    }
    auto open = std::find_if(orders.order_mission_data.begin(), orders.order_mission_data.end(),
                             [](const Order& order) { return order.flg_clear == 0; });
    // The first order not yet cleared is the active one; 0 means that none is left.
    orders.active_order_mission_id = open == orders.order_mission_data.end() ? 0 : open->order_mission_id;
    // Helpers come as a side effect of a refresh, at most one each time, and just for the active
    // order once it has been called for.
    if (open != orders.order_mission_data.end() && open->flg_call != 0) {
        sendHelper(call.world, *open);
    }
    // Written last, so that the reply already holds the piece a helper has just added.
    call.data["UserOrderMissionData"] = toJson(orders);
}

// Finds the order the request names, or null. The pointer leads into the player's list, which
// refreshOrders() may replace, so it must not be used after that call.
Order* order(Call& call)
{
    for (Order& order : call.player.orders.order_mission_data) {
        if (order.order_mission_id == call.number("order_mission_id")) {
            return &order;
        }
    }
    return nullptr;
}

void clearOrder(Call& call)
{
    const Master& master = call.world.master;
    // The namespace is spelled out because the new variable hides the function of the same name.
    Order* order = standin::order(call);
    // An order already cleared is not rewarded again; the refresh below still answers the call.
    if (order && order->flg_clear == 0) {
        order->flg_clear = 1;
        for (Production& production : order->production_data) { // also when it was paid for
            // Lifts each product to the amount required: 3 of 10 becomes 10, while 12 stays 12.
            production.production_quantity =
                std::max(production.production_quantity,
                         master
                             .find("master_order_mission_production", "order_mission_id",
                                   order->order_mission_id, "production_id", production.production_id)
                             .number("production_quantity"));
        }
        Row mission = master.find("master_order_mission", "order_mission_id", order->order_mission_id);
        // The reward takes two steps: the order's row names a reward id, and master_reward says
        // what that is.
        Row reward = master.find("master_reward", "reward_id", mission.number("clear_reward_id"));
        call.world.present(reward.text("type"), reward.number("key"), reward.number("volume"), kReasonOrder,
                           order->order_mission_id);
        // The friends' pieces belong to the order just cleared; the next one starts without any.
        call.player.orders.friend_coop_data.clear();
    }
    refreshOrders(call);
}

void buyOrder(Call& call)
{
    const Master& master = call.world.master;
    Row listed =
        master.find("master_order_mission_list", "order_mission_id", call.number("order_mission_id"));
    // The price hangs on the order's row in the event's list, which names a price row; a missing
    // row reads as a price of 0.
    Row price = master.find("master_order_mission_force_clear", "order_mission_force_clear_id",
                            listed.number("order_mission_force_clear_id"));
    call.world.pay("cristal", price.number("consume_cristal"));
    // Fills up the products, gives the reward and writes the reply, just as for an order finished
    // by work.
    clearOrder(call);
}

void callForOrder(Call& call)
{
    if (Order* order = standin::order(call)) {
        // Set before the refresh, so the first friend may already come with this reply if the
        // order is the active one.
        order->flg_call = 1;
    }
    refreshOrders(call);
}

void helpWithOrder(Call& call)
{
    Relation& relation = call.world.relation(call.text("disp_user_id"));
    const Master& master = call.world.master;
    Row event = runningOrders(call.world);
    // Stores the event rather than the order, so friendOrders() shows the help as given until
    // another event runs.
    relation.order_helped = event.number("order_mission_event_id");
    ++relation.friendship_point;
    // What the helper receives is set for the event, not for the order or the product.
    Row coop = master.find("master_order_mission_coop_reward", "order_mission_event_id",
                           event.number("order_mission_event_id"));
    Row reward = master.find("master_reward", "reward_id", coop.number("reward_id"));
    call.world.present(reward.text("type"), reward.number("key"), reward.number("volume"), kReasonOrderHelp,
                       call.number("order_mission_id"));
}

constexpr Api kApis[] = {
    {"order/mission/get", "", refreshOrders},
    {"order/mission/clear", "order_mission_id", clearOrder},
    {"order/mission/force/clear", "order_mission_id", buyOrder},
    {"order/mission/call", "order_mission_id", callForOrder},
    {"friend/order/mission/coop", "disp_user_id order_mission_id production_id", helpWithOrder},
};

} // namespace

std::span<const Api> orderApis()
{
    return kApis;
}

// What a visitor may help with: the first order of the running event.
Json friendOrders(const World& world, const Relation& relation)
{
    Array products;
    Row event = runningOrders(world);
    int eventId = event.number("order_mission_event_id");
    // First in the order of the table, whatever the player has already cleared.
    Row first = world.master.find("master_order_mission_list", "order_mission_event_id", eventId);
    // Testing event matters: with none running eventId is 0, and a relation whose order_helped is
    // 0 would pass for helped.
    const bool helped = event && relation.order_helped == eventId;
    bool open = event && relation.status == "Agree" && !helped;
    if (event) {
        // The order is built just for its list of products. The loop keeps this temporary alive
        // because it names a data member directly; a getter returning a reference would not do so
        // before C++23.
        for (const Production& production :
             newOrder(world.master, first.number("order_mission_id")).production_data) {
            constexpr int kMostHelp = 5;
            products.push_back(object({{"order_mission_event_id", toJson(eventId)},
                                       {"order_mission_id", toJson(first.number("order_mission_id"))},
                                       {"production_id", toJson(production.production_id)},
                                       {"friend_production_quantity_max", toJson(kMostHelp)},
                                       {"friend_production_quantity", toJson(helped ? 1 : 0)},
                                       {"flg_friend_coop", toJson(open ? 1 : 0)}}));
        }
    }
    // With no event running both flags are 0 and the list is empty, but the reply keeps its shape.
    return object({{"flg_friend_coop", toJson(open ? 1 : 0)},
                   {"flg_friend_coop_exec", toJson(helped ? 1 : 0)},
                   {"friend_order_mission_production_data", Json(products)}});
}

} // namespace standin
