/*
 * Taps on the field and looks which object answers and how: it is picked up, harvested, or the
 * server is asked about it. The fixture turns a point of the field into one of the screen and
 * hands it to select_designObject(). Some tests first set up what must hold the tap back, such as
 * a banner, a raid or an id the server has not given.
 */
#include "records/build_object.h"
#include "records/mission_records.h"
#include "records/raid_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "town_test.h"

namespace {

constexpr engine::Vec2 kBesideIcon{-45, 0};

class TapTest : public TownTest
{
protected:
    void tap(engine::Vec2 fieldPosition)
    {
        const engine::Vec2 point = onScreen(fieldPosition);
        // With the camera where it was at the start of the touch, this counts as a tap and not as
        // a drag of the map.
        mydata->camera_start_x = mydata->camera_x;
        mydata->camera_start_y = mydata->camera_y;
        m_town->select_designObject(int(point.x), int(point.y));
    }
    static engine::Vec2 middleOf(const Build_Object& object)
    {
        // The sprite's position is the lower corner of the footprint; half the footprint's height
        // leads to the middle.
        return object.sprite->position() + engine::Vec2{0, float(object.grid_h * kTileHeight / 2)};
    }
};

TEST_F(TapTest, ABuildingIsFoundByItsFootprintOrItsRepairIcon)
{
    Build_Object& broken = put(HOUSE, 0, 0);
    Build_Object& behind = put(HOUSE, 2, 2);
    broken.setTexture_coinIcon(ICON_BROKEN, true);
    // The repair icon hangs 122 above the foot of its house, and the second house begins 72 above
    // it, (2 + 2) × 18. So the icon lies over the second house, and the tap has to go 45 to the
    // side to reach the footprint.
    tap(middleOf(behind) + kBesideIcon);
    EXPECT_TRUE(behind.moved);

    mynetdata->dialog_count = 0;
    tap(broken.icon_sprite->position());
    EXPECT_TRUE(broken.moved);
    // Only one of them is held: picking up the first has put the second down.
    EXPECT_FALSE(behind.moved);
}

TEST_F(TapTest, TheServerIsAskedAboutTheEvent)
{
    mynetdata->event_object = HOUSE;
    tap(middleOf(put(HOUSE, 0, 0)));
    EXPECT_EQ(queued("event_count"), 1);
    EXPECT_EQ(mynetdata->event_tap_state, 2);
    EXPECT_EQ(mynetdata->event_tap_value, HOUSE);
}

TEST_F(TapTest, WaitingCoinsAreCollected)
{
    Build_Object& house = put(HOUSE, 0, 0);
    house.setTexture_coinIcon(ICON_COIN, true);
    // A harvest would come in the way of what is announced.
    engine::Node* banner = m_town->add(engine::make<engine::Node>(), 0, TAG_EVENT_START);
    tap(middleOf(house));
    EXPECT_EQ(house.icon_state, ICON_COIN);
    banner->removeFromParent();
    // The same tap harvests once the banner is gone, and it need not hit the icon.
    tap(middleOf(house));
    EXPECT_EQ(house.icon_state, ICON_NONE);
    EXPECT_EQ(mynetdata->coin_pending, 100);
}

TEST_F(TapTest, AFriendsSiteWaitsWhileHisRaidIsOn)
{
    kept_town.emplace();
    mynetdata->visit_friend.friend_request_status = "Agree";
    shown_town.unlock_called = true;
    area_check.push_back(std::make_shared<AREA_DATA>());
    MASTER_MISSION& site = *master_site_mission.emplace_back(std::make_shared<MASTER_MISSION>());
    site.site_unlock_id = 1;
    site.site_id = 1;
    Build_Object& key = put(HOUSE, 0, 0);
    key.site_mission_id = 1;
    master_raid.push_back(std::make_unique<MASTER_RAID>());
    master_raid.back()->raid_id = shown_town.raid_mission = 7;
    // The raid has to come first, because the queue is not emptied in between: no request while it
    // is on, then one.
    for (const bool raid : {true, false}) {
        shown_town.raid_map = raid ? shown_town.map_id : -1;
        tap(middleOf(key));
        EXPECT_EQ(queued("unlock_site_step_count"), !raid);
    }
    // Raid and visit are shared state and would reach into the next test.
    master_raid.clear();
    kept_town.reset();
}

TEST_F(TapTest, WhatTheServerHasNotNamedWaits)
{
    Build_Object& house = put(HOUSE, 0, 0, kIdBuilt);
    tap(middleOf(house));
    EXPECT_FALSE(house.moved);
}

} // namespace
