#pragma once

#include "records/owned.h"
#include "records/session.h"

#include <string>
#include <vector>

namespace picojson {
class value;
}

// Production orders: what has to be delivered, and what the player and his friends have delivered.

// One production order of the master tables.
struct MASTER_ORDER_MISSION
{
    int order_mission_id = 0;
    std::string order_mission_name;
    int clear_reward_id = 0;

    // Copies of the rows that say what has to be delivered.
    std::vector<picojson::value> getProduction() const;
};

extern OwnedList<MASTER_ORDER_MISSION> master_order_mission;

// The player's orders.
class UserOrderMissionData
{
public:
    struct ProductionData
    {
        int production_id = 0;
        int production_quantity = 0; // delivered

        void clear() { *this = {}; }
    };

    struct OrderMissionData
    {
        int order_mission_id = 0;
        int flg_call = 0;
        int flg_clear = 0;
        OwnedList<ProductionData> production_data;

        void clear() { *this = {}; }
        // Everything begun has been delivered: time to tell the server.
        bool isNeedClearConnect() const;
    };

    int active_order_mission_event_id = 0;
    int active_order_mission_id = 0;
    OwnedList<OrderMissionData> order_mission_data;
    OwnedList<ProductionData> friend_coop_data; // delivered by friends, one entry each time

    void clear() { *this = {}; }
    bool isOrderMissionEventEnable() const;
    int sumCoopProduct(int production_id, bool remove);
    bool isNowOrderProduct(int production_id) const;
    int getNowOrderProductVolume(int production_id) const;
    void addNowOrderProductVolume(int production_id, int add);
    bool isClearAllOrder() const;
    // The order's row in the list of the event; null when it isn't part of it.
    const picojson::value* listed(int order_mission_id) const;
    int clearPrice() const;                     // crystals that clear the order under way
    bool isForSale(int order_mission_id) const; // it is under way, and something is still missing

private:
    ProductionData* nowOrderProduct(int production_id) const;
};

// A friend's orders that can be helped with.
class FriendOrderMissionData
{
public:
    struct FriendOrderMissionProductionData
    {
        int order_mission_event_id = 0;
        int order_mission_id = 0;
        int production_id = 0;
        int friend_production_quantity_max = 0;
        int friend_production_quantity = 0;
        int flg_friend_coop = 0; // 1 = open for help
    };

    int flg_friend_coop = 0;
    int flg_friend_coop_exec = 0; // help was given
    OwnedList<FriendOrderMissionProductionData> friend_order_mission_production_data;

    void clear() { *this = {}; }
    int searchCoopOrderMissionEventId() const;
    int searchCoopOrderMissionId() const;
    bool isCanCoop(int event_id, int order_mission_id, int production_id) const;

private:
    const FriendOrderMissionProductionData* openForHelp() const;
};

using OrderMissionData = UserOrderMissionData::OrderMissionData;
using ProductionData = UserOrderMissionData::ProductionData;
using FriendOrderMissionProductionData = FriendOrderMissionData::FriendOrderMissionProductionData;

bool isOrderMissionUnlockedLevel(int event_id, int city_lv);
bool isOrderMissionDateEnable(int event_id);

// Their master tables; a missing one reads as empty.
const std::vector<picojson::value>& getMasterOrderMissionList();
const std::vector<picojson::value>& getMasterOrderMission();
const std::vector<picojson::value>& getMasterOrderMissionEvent();
const std::vector<picojson::value>& getMasterOrderMissionForceClear();
const std::vector<picojson::value>& getMasterOrderMissionProduction();
