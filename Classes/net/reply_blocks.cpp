/*
 * Copies blocks from a reply's data object into mynetdata: the panel boards, the result of opening
 * a panel, the player's own order missions and those of a friend. Lists go through readEach, so a
 * broken row is logged and left out while the others still count. A member of the wrong type
 * outside such a row raises an error that leaves the parser.
 */
#include "net/connection.h"
#include "net/replies.h"

#include "records/order_records.h"
#include "records/panel_records.h"
#include "records/session.h"
#include "records/text.h"

// Blocks that come with several replies. Each replaces what the last one brought; one that is absent changes
// nothing.

void connection::parseUserPanelData(const ReplyObject& reply)
{
    const ReplyObject data = reply.object("data");
    if (!data.contains("UserPanelData")) {
        return;
    }
    mynetdata->user_panel_data.clear();
    readEach(data.objects("UserPanelData"), "panel boards", [](const ReplyObject& row) {
        // The board joins the list after its last member was read. A row that raises halfway
        // therefore leaves no half-filled board behind.
        auto board = std::make_unique<UserPanelData>();
        board->user_panel_id = row.number("user_panel_id");
        board->board_id = row.number("board_id");
        board->panel_count = row.number("panel_count");
        // This number comes as text, on which number() would raise. Missing or null counts as 0.
        board->consume_cristal = row.has("consume_cristal") ? stoiEX(row.text("consume_cristal")) : 0;
        board->panel_order = row.numbers("panel_order");
        board->is_complete = row.text("is_complete");
        mynetdata->user_panel_data.push_back(std::move(board));
    });
    // Comes after the loop, when the new list is complete; it is also called when the block held
    // no rows.
    mynetdata->takeNewBoards();
}

void connection::parseUserPanelOpenResult(const ReplyObject& reply)
{
    const ReplyObject data = reply.object("data");
    if (!data.has("UserPanelOpenResult")) {
        return;
    }
    const ReplyObject result = data.object("UserPanelOpenResult");
    // The new entry is built before assign touches the list, so a member of the wrong type leaves
    // the old result in place. Afterwards there is exactly one.
    mynetdata->panel_open_results.assign(1, {.board_id = result.number("board_id", 0),
                                             .panel_index = result.number("panel_index", 0),
                                             .finish_user_raid_id = result.number("finish_user_raid_id", 0)});
}

namespace {
// Appends to products and does not clear it; the callers pass the list of an object they have just
// made. A missing or null list adds nothing.
void readProducts(const ReplyObject& row, const char* name, OwnedList<ProductionData>& products)
{
    if (!row.has(name)) {
        return;
    }
    readEach(row.objects(name), "products", [&](const ReplyObject& element) {
        products.push_back(std::make_unique<ProductionData>(
            ProductionData{element.number("production_id", 0), element.number("production_quantity", 0)}));
    });
}
} // namespace

void connection::parseUserOrderMissionData(const ReplyObject& reply)
{
    const ReplyObject data = reply.object("data");
    if (!data.has("UserOrderMissionData")) {
        return;
    }
    // The fresh object takes the old one's place before anything is read into it. If a later
    // member raises, the new one stays with what it has got so far.
    mynetdata->user_order_mission = std::make_unique<UserOrderMissionData>();
    UserOrderMissionData& orders = *mynetdata->user_order_mission;
    const ReplyObject block = data.object("UserOrderMissionData");
    orders.active_order_mission_event_id = block.number("active_order_mission_event_id", 0);
    orders.active_order_mission_id = block.number("active_order_mission_id", 0);
    if (block.has("order_mission_data")) {
        readEach(block.objects("order_mission_data"), "orders", [&](const ReplyObject& row) {
            auto order = std::make_unique<OrderMissionData>();
            order->order_mission_id = row.number("order_mission_id", 0);
            order->flg_call = row.number("flg_call", 0);
            order->flg_clear = row.number("flg_clear", 0);
            // A broken product is lost alone, because readProducts has its own readEach. If
            // production_data is no list at all, the error reaches the outer readEach and the
            // whole order is left out.
            readProducts(row, "production_data", order->production_data);
            orders.order_mission_data.push_back(std::move(order));
        });
    }
    readProducts(block, "friend_coop_data", orders.friend_coop_data);
}

void connection::parseFriendOrderMissionData(const ReplyObject& reply)
{
    const ReplyObject data = reply.object("data");
    if (!data.has("FriendOrderMissionData")) {
        return;
    }
    mynetdata->friend_order_mission = std::make_unique<FriendOrderMissionData>();
    FriendOrderMissionData& orders = *mynetdata->friend_order_mission;
    const ReplyObject block = data.object("FriendOrderMissionData");
    orders.flg_friend_coop = block.number("flg_friend_coop", 0);
    orders.flg_friend_coop_exec = block.number("flg_friend_coop_exec", 0);
    // Without the list the two flags above still count, and the friend's list stays empty.
    if (!block.has("friend_order_mission_production_data")) {
        return;
    }
    const std::vector<ReplyObject> products = block.objects("friend_order_mission_production_data");
    readEach(products, "orders of a friend", [&](const ReplyObject& row) {
        auto product = std::make_unique<FriendOrderMissionProductionData>();
        product->order_mission_event_id = row.number("order_mission_event_id", 0);
        product->order_mission_id = row.number("order_mission_id", 0);
        product->production_id = row.number("production_id", 0);
        product->friend_production_quantity_max = row.number("friend_production_quantity_max", 0);
        product->friend_production_quantity = row.number("friend_production_quantity", 0);
        product->flg_friend_coop = row.number("flg_friend_coop", 0);
        orders.friend_order_mission_production_data.push_back(std::move(product));
    });
}
