/*
 * Holds the goods delivered for the orders of an event against what the master tables want. An
 * order is found by its id in master_order_mission, getProduction collects the rows of its wanted
 * products, and the delivered amounts come from the player's own records. The active event and
 * order ids decide what counts as the current order. Whether a friend can be helped is judged from
 * the figures in that friend's record alone, without the master tables.
 */
#include "records/order_records.h"

#include "engine/settings.h"
#include "records/master_data.h"
#include "records/server_time.h"
#include "records/session.h"

#include <algorithm>

namespace {
const std::string kEvents = "master_order_mission_event";
const std::string kEventId = "order_mission_event_id";
const std::string kOrderMissionId = "order_mission_id";
const std::string kProductionId = "production_id";
const std::string kProductionQuantity = "production_quantity";

// Marks a product without a known target. It has to be tested for by itself, since any delivered
// amount of 0 or more would be at least -1.
constexpr int kNeverComplete = -1;
// Taken for a missing quantity, so that the order stays open: 500 delivered pieces do not reach
// it.
constexpr int kUnknownQuantity = 9999999;

// Works on lists of owning pointers and compares one int member. The result is borrowed: it is
// null when nothing fits, and good only while the list keeps the record.
template <class List, class Member> auto findBy(const List& list, Member member, int value)
{
    const auto found =
        std::ranges::find_if(list, [&](const auto& record) { return (*record).*member == value; });
    return found == list.end() ? nullptr : found->get();
}

const MASTER_ORDER_MISSION* findOrder(int order_mission_id)
{
    return findBy(master_order_mission, &MASTER_ORDER_MISSION::order_mission_id, order_mission_id);
}

// Everything that the master tables want of the order has been delivered.
bool isComplete(const OrderMissionData& order)
{
    const MASTER_ORDER_MISSION* master = findOrder(order.order_mission_id);
    // Goes by the wanted products, so one that was never delivered keeps the order open. If 10 and
    // 5 are wanted and 12 and 4 were delivered, the second fails. An order that is known but has
    // no product rows counts as complete.
    return master && std::ranges::all_of(master->getProduction(), [&](const picojson::value& row) {
               const int wanted = columnInt(row, kProductionId);
               const auto& delivered = order.production_data;
               // Searches from the back: if a product has two records, the later one counts.
               const auto found =
                   std::find_if(delivered.rbegin(), delivered.rend(),
                                [&](const auto& production) { return production->production_id == wanted; });
               return found != delivered.rend() &&
                      (*found)->production_quantity >= columnInt(row, kProductionQuantity, kUnknownQuantity);
           });
}
} // namespace

// Returns copies of the rows, so pointers into the result last only as long as the caller keeps
// the array.
picojson::array MASTER_ORDER_MISSION::getProduction() const
{
    picojson::array rows;
    for (const picojson::value& row : masterRows("master_order_mission_production")) {
        if (row.is<picojson::object>() &&
            isEnableKeyAndEqualInt(row.get<picojson::object>(), kOrderMissionId, order_mission_id)) {
            rows.push_back(row);
        }
    }
    return rows;
}

// Goes by the deliveries, the other way round from isComplete. If 10 of one product and 5 of
// another are wanted and only the first has a record, with 10, this is true while isComplete is
// false.
bool UserOrderMissionData::OrderMissionData::isNeedClearConnect() const
{
    const MASTER_ORDER_MISSION* master = findOrder(order_mission_id);
    // Without deliveries all_of would be true, so an order that has none is turned away here.
    if (!master || production_data.empty()) {
        return false;
    }
    // Fetched once for all deliveries, since each call walks the whole table and copies rows.
    const picojson::array rows = master->getProduction();
    return std::ranges::all_of(production_data, [&](const auto& delivered) {
        const auto row = std::ranges::find_if(rows, [&](const picojson::value& row) {
            return columnInt(row, kProductionId, -1) == delivered->production_id;
        });
        // A product that the order does not want, or whose row has no quantity, gets the mark, and
        // a single such delivery makes the whole answer false.
        const int wanted =
            row == rows.end() ? kNeverComplete : columnInt(*row, kProductionQuantity, kNeverComplete);
        return wanted != kNeverComplete && delivered->production_quantity >= wanted;
    });
}

// The event runs, and it is the one whose orders the player has last seen begin.
bool UserOrderMissionData::isOrderMissionEventEnable() const
{
    // The dates are checked for the event of this object, but the saved number is compared with
    // the player's own record, which may be a different object.
    const UserOrderMissionData* own = mynetdata->user_order_mission.get();
    return own && isOrderMissionDateEnable(active_order_mission_event_id) &&
           engine::settings().getInt("order_event_last_id", -1) == own->active_order_mission_event_id;
}

int UserOrderMissionData::sumCoopProduct(int production_id, bool remove)
{
    // Friends may have several records for one product, so they are added up: 3 and 4 give 7.
    int sum = 0;
    for (const auto& delivered : friend_coop_data) {
        if (delivered->production_id == production_id) {
            sum += delivered->production_quantity;
        }
    }
    // Must come after the adding. Once the records are removed, a second call for the same product
    // gives 0, so the caller has to use the sum it got.
    if (remove) {
        std::erase_if(friend_coop_data,
                      [&](const auto& delivered) { return delivered->production_id == production_id; });
    }
    return sum;
}

bool UserOrderMissionData::isNowOrderProduct(int production_id) const
{
    // Asks the master tables, so it is true even before anything has been delivered;
    // nowOrderProduct needs a record of the delivery.
    const MASTER_ORDER_MISSION* master = findOrder(active_order_mission_id);
    return master && std::ranges::any_of(master->getProduction(), [&](const picojson::value& row) {
               return columnInt(row, kProductionId, -1) == production_id;
           });
}

// Although the method is const, the record can be changed through the result, because the lists
// hold pointers. addNowOrderProductVolume relies on that.
UserOrderMissionData::ProductionData* UserOrderMissionData::nowOrderProduct(int production_id) const
{
    const auto* order =
        findBy(order_mission_data, &OrderMissionData::order_mission_id, active_order_mission_id);
    return order ? findBy(order->production_data, &ProductionData::production_id, production_id) : nullptr;
}

int UserOrderMissionData::getNowOrderProductVolume(int production_id) const
{
    const ProductionData* delivered = nowOrderProduct(production_id);
    // 0 can mean that nothing was delivered or that there is no record at all.
    return delivered ? delivered->production_quantity : 0;
}

void UserOrderMissionData::addNowOrderProductVolume(int production_id, int add)
{
    // Without a record for the product the amount is dropped; no record is created here.
    if (ProductionData* delivered = nowOrderProduct(production_id)) {
        // Not capped at the wanted quantity; the completion checks accept more than is needed.
        delivered->production_quantity += add;
    }
}

bool UserOrderMissionData::isClearAllOrder() const
{
    // An empty list would satisfy all_of, so a player without orders is ruled out first.
    return !order_mission_data.empty() &&
           std::ranges::all_of(order_mission_data, [](const auto& order) { return isComplete(*order); });
}

// Event and order must both fit, so a row of another event with the same order id is not taken.
// The pointer leads into the master table.
const picojson::value* UserOrderMissionData::listed(int order_mission_id) const
{
    const auto& list = getMasterOrderMissionList();
    const auto row = std::ranges::find_if(list, [&](const picojson::value& row) {
        return columnInt(row, "order_mission_event_id") == active_order_mission_event_id &&
               columnInt(row, kOrderMissionId) == order_mission_id;
    });
    return row == list.end() ? nullptr : &*row;
}

int UserOrderMissionData::clearPrice() const
{
    const std::string id = "order_mission_force_clear_id";
    // Two steps lead to the price: the listed row of the active order names a force clear id, and
    // the row with that id holds the price. If either is missing, the result is 0.
    const picojson::value* order = listed(active_order_mission_id);
    const picojson::value* price =
        order ? findMasterRow("master_order_mission_force_clear", id, columnInt(*order, id)) : nullptr;
    return price ? columnInt(*price, "consume_cristal") : 0;
}

bool UserOrderMissionData::isForSale(int order_mission_id) const
{
    const auto* order = findBy(order_mission_data, &OrderMissionData::order_mission_id, order_mission_id);
    // Only the active order qualifies, and only while its deliveries fall short. One without any
    // deliveries qualifies too, since isNeedClearConnect is false for it.
    return order && order_mission_id == active_order_mission_id && !order->isNeedClearConnect();
}

const FriendOrderMissionProductionData* FriendOrderMissionData::openForHelp() const
{
    // Takes the first product whose flag is 1; null if the friend has none open.
    return findBy(friend_order_mission_production_data, &FriendOrderMissionProductionData::flg_friend_coop,
                  1);
}

int FriendOrderMissionData::searchCoopOrderMissionEventId() const
{
    const auto* open = openForHelp();
    return open ? open->order_mission_event_id : -1;
}

int FriendOrderMissionData::searchCoopOrderMissionId() const
{
    // Starts from the same product as searchCoopOrderMissionEventId, so the two ids belong
    // together as long as the list does not change in between.
    const auto* open = openForHelp();
    return open ? open->order_mission_id : -1;
}

bool FriendOrderMissionData::isCanCoop(int event_id, int order_mission_id, int production_id) const
{
    for (const auto& product : friend_order_mission_production_data) {
        if (product->order_mission_event_id == event_id && product->order_mission_id == order_mission_id &&
            product->production_id == production_id) {
            // The first product that fits all three ids decides. It must be open and have room
            // left: 9 of 10 can still be helped, 10 of 10 cannot.
            return product->flg_friend_coop == 1 &&
                   product->friend_production_quantity < product->friend_production_quantity_max;
        }
    }
    return false;
}

// Like the four getters below, gives a reference into the loaded tables, or an empty array if the
// table is missing.
const picojson::array& getMasterOrderMissionList()
{
    return masterRows("master_order_mission_list");
}

const picojson::array& getMasterOrderMission()
{
    return masterRows("master_order_mission");
}

const picojson::array& getMasterOrderMissionEvent()
{
    return masterRows(kEvents);
}

const picojson::array& getMasterOrderMissionForceClear()
{
    return masterRows("master_order_mission_force_clear");
}

const picojson::array& getMasterOrderMissionProduction()
{
    return masterRows("master_order_mission_production");
}

bool isOrderMissionUnlockedLevel(int event_id, int city_lv)
{
    const picojson::value* event = findMasterRow(kEvents, kEventId, event_id);
    // The type is checked first because columnInt reads a missing level as 0, which would open the
    // event to every town.
    return event && event->get("unlock_level").is<double>() && city_lv >= columnInt(*event, "unlock_level");
}

bool isOrderMissionDateEnable(int event_id)
{
    const picojson::value* event = findMasterRow(kEvents, kEventId, event_id);
    // Only a result of -1 rules the event out. A missing date is passed on as empty text.
    return event &&
           ServerTime::check_difftime(columnText(*event, "start_at"), columnText(*event, "end_at")) != -1;
}
