/*
 * Checks when a delivery order counts as complete, how friends' deliveries are summed and used up,
 * and when an order event is open to the player. The fixture gives each test one order, 1, that
 * wants 5 of product 7 and has 4. Targets lie in global tables and deliveries in the fixture's own
 * records; the completion checks join the two by order and product id, so a change on either side
 * shows in the next call.
 */
#include "records_test.h"

#include "engine/settings.h"
#include "records/master_data.h"
#include "records/order_records.h"
#include "records/session.h"

class Orders : public RecordsTest
{
protected:
    void SetUp() override
    {
        RecordsTest::SetUp();
        master_order_mission.push_back(
            std::make_unique<MASTER_ORDER_MISSION>(MASTER_ORDER_MISSION{1, "", 0}));
        // The bare 3 is no row and must be passed over. Order 2 wants 50 of the same product,
        // which must not count for order 1.
        table("master_order_mission_production", R"([
            {"order_mission_id": 1, "production_id": 7, "production_quantity": 5}, 3,
            {"order_mission_id": 2, "production_id": 7, "production_quantity": 50}])");
        orders.active_order_mission_id = 1;
        orders.order_mission_data.push_back(std::make_unique<OrderMissionData>());
        orders.order_mission_data[0]->order_mission_id = 1;
        deliver(orders.order_mission_data[0]->production_data, 7, 4);
    }
    static void deliver(OwnedList<ProductionData>& list, int id, int quantity)
    {
        list.push_back(std::make_unique<ProductionData>(ProductionData{id, quantity}));
    }

    UserOrderMissionData orders;
};

TEST_F(Orders, AreCompleteOnceAllIsDelivered)
{
    const OrderMissionData& order = *orders.order_mission_data[0];
    EXPECT_FALSE(order.isNeedClearConnect());
    EXPECT_FALSE(orders.isClearAllOrder());
    orders.addNowOrderProductVolume(7, 1);
    EXPECT_EQ(5, orders.getNowOrderProductVolume(7));
    EXPECT_TRUE(order.isNeedClearConnect());
    EXPECT_TRUE(orders.isClearAllOrder());

    // A second product that was not begun: the server hears of the first, the order as a whole is open.
    picojson::value more;
    picojson::parse(more, R"({"order_mission_id": 1, "production_id": 8, "production_quantity": -1})");
    getMasterArray("master_order_mission_production").push_back(more);
    EXPECT_TRUE(order.isNeedClearConnect());
    EXPECT_FALSE(orders.isClearAllOrder());
    deliver(orders.order_mission_data[0]->production_data, 8, 100);
    // Once product 8 has an entry, its target of -1 turns isNeedClearConnect off, while
    // isClearAllOrder takes the 100 as enough.
    EXPECT_FALSE(order.isNeedClearConnect());
    EXPECT_TRUE(orders.isClearAllOrder());

    EXPECT_TRUE(orders.isNowOrderProduct(8));
    EXPECT_FALSE(orders.isNowOrderProduct(9));
    EXPECT_FALSE(UserOrderMissionData().isClearAllOrder());
}

TEST_F(Orders, FriendsHelpIsCountedOnce)
{
    deliver(orders.friend_coop_data, 7, 3);
    deliver(orders.friend_coop_data, 8, 1);
    deliver(orders.friend_coop_data, 7, 2);
    // 3 + 2 for product 7. With true the entries that were counted are also removed, so the next
    // sum is 0 and just product 8 stays.
    EXPECT_EQ(5, orders.sumCoopProduct(7, false));
    EXPECT_EQ(5, orders.sumCoopProduct(7, true));
    EXPECT_EQ(0, orders.sumCoopProduct(7, true));
    EXPECT_EQ(1u, orders.friend_coop_data.size());

    FriendOrderMissionData open;
    EXPECT_EQ(-1, open.searchCoopOrderMissionId());
    open.friend_order_mission_production_data.push_back(std::make_unique<FriendOrderMissionProductionData>(
        FriendOrderMissionProductionData{2, 3, 7, 4, 3, 1}));
    EXPECT_EQ(3, open.searchCoopOrderMissionId());
    EXPECT_TRUE(open.isCanCoop(2, 3, 7));
    open.friend_order_mission_production_data[0]->friend_production_quantity = 4;
    EXPECT_FALSE(open.isCanCoop(2, 3, 7));
    EXPECT_FALSE(open.isCanCoop(2, 3, 8));
}

TEST_F(Orders, BelongToAnEventWithLevelAndPeriod)
{
    EXPECT_FALSE(isOrderMissionDateEnable(2));
    table("master_order_mission_event",
          R"([{"order_mission_event_id": 2, "unlock_level": 10, "start_at": "2016-12-01 00:00:00",
               "end_at": "2016-12-02 00:00:00"}, {"order_mission_event_id": 3}])");
    EXPECT_FALSE(isOrderMissionUnlockedLevel(2, 9));
    EXPECT_TRUE(isOrderMissionUnlockedLevel(2, 10));
    // Row 3 has no unlock_level, which leaves it locked even at level 99.
    EXPECT_FALSE(isOrderMissionUnlockedLevel(3, 99));
    // The test clock stands at noon on the first of December, between start_at and end_at.
    EXPECT_TRUE(isOrderMissionDateEnable(2));

    mynetdata->user_order_mission = std::make_unique<UserOrderMissionData>();
    UserOrderMissionData& own = *mynetdata->user_order_mission;
    own.active_order_mission_event_id = 2;
    EXPECT_FALSE(own.isOrderMissionEventEnable());
    // Table and clock are the same as a moment ago; the id of the active event in this setting is
    // what makes the difference.
    engine::settings().setInt("order_event_last_id", 2);
    EXPECT_TRUE(own.isOrderMissionEventEnable());
}
