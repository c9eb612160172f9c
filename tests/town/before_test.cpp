/*
 * Checks that the town returns to its former state when the server refuses a request. A test
 * records a building with asItStands(), changes it, queues a request that carries the record in
 * its Price, and has refuseGameHead() turn down the first request in the queue. The last test
 * covers requests whose answer something is waiting for, and there the refusal has to end the
 * waiting.
 */
#include "records/before.h"

#include "net/game.h"
#include "net/requests.h"
#include "records/mission_records.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "town/harvest.h"
#include "town/objects.h"
#include "town_test.h"

#include <functional>

namespace {

// What was ready only by the refused speed-up is at work again, and what was moved or sold stands as it did.
TEST_F(TownTest, ARefusalPutsBuildingsBack)
{
    const struct
    {
        const char* name;
        void (*change)(gameScene&, Build_Object&);
    } cases[] = {
        {"hurried",
         [](gameScene&, Build_Object& house) {
             house.work_frames += 100'000;
             house.setTexture_coinIcon(ICON_COIN, true);
         }},
        {"moved",
         [](gameScene&, Build_Object& house) {
             moveObject(house, {9, 9});
         }},
        {"gone", [](gameScene& town, Build_Object&) { town.takeObjectOut(*build_objects[0]); }},
        {"stored",
         [](gameScene& town, Build_Object&) {
             // Copied into the storage first, because afterwards build_objects[0] no longer leads
             // to it.
             strage_objects.push_back(build_objects[0]);
             town.takeObjectOut(*build_objects[0]);
         }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        // The check below expects exactly one building, so none may be left from the case before.
        build_objects.clear();
        Build_Object& house = put(HOUSE, 3, 4);
        house.work_frames = 20;
        // The record has to be taken before the change, or the refusal would bring back the
        // changed state.
        const Price price{.changes = {asItStands(house)}};
        c.change(*m_town, house);
        game_cont->clean(1, price);
        refuseGameHead();
        ASSERT_EQ(build_objects.size(), 1u);
        // Looked up again, since the building was taken out in two of the cases and the entry need
        // not be the same object.
        const Build_Object& back = *build_objects[0];
        EXPECT_EQ(back.grid_x, 3);
        // The hurried house had reached 100020 frames, and the refusal takes it back to 20.
        EXPECT_EQ(back.work_frames, 20);
        EXPECT_FALSE(isReady(back));
        EXPECT_FALSE(back.icon_sprite->visible());
        EXPECT_TRUE(back.sprite->parent());
        EXPECT_TRUE(strage_objects.empty());
    }
}

TEST_F(TownTest, ARefusedCleaningLeavesTheDirtInSight)
{
    Build_Object& house = put(HOUSE, 3, 4);
    house.setTexture_coinIcon(ICON_DIRTY, true);
    const Price price{.changes = {asItStands(house)}};
    clearIcon(house);
    game_cont->clean(1, price);
    refuseGameHead();
    EXPECT_EQ(house.icon_state, ICON_DIRTY);
    EXPECT_TRUE(house.icon_sprite->visible());
}

TEST_F(TownTest, ARefusalLeavesTheIdThatTheServerHasGivenMeanwhile)
{
    Build_Object& house = put(HOUSE, 3, 4, kIdBuilt);
    const Price price{.changes = {asItStands(house)}};
    game_cont->clean(kIdBuilt, price);
    // The id changes after the record was taken. Putting the old one back would leave the house
    // under an id that no longer holds.
    house.instance_id = 7;
    refuseGameHead();
    EXPECT_EQ(build_objects[0]->instance_id, 7);
}

// Whoever stores a building that he has just turned hasn't told the server of the turn.
TEST_F(TownTest, ARefusalForgetsAnUnsavedTurn)
{
    Build_Object& house = put(HOUSE, 3, 4);
    house.moved = mydata->design_rotated = true;
    turnObject(house, 1);
    // The record is made after the turn, so restoring it as it is would keep the new direction.
    // The refusal has to go back one step further, to 0.
    const Price price{.changes = {asItStands(house)}};
    game_cont->clean(1, price);
    refuseGameHead();
    EXPECT_EQ(build_objects[0]->direction, 0);
}

// Otherwise the player could never ask again.
TEST_F(TownTest, ARefusalEndsWhatWaitedForTheAnswer)
{
    People_Object& citizen =
        *people_objects.emplace_back(std::make_shared<People_Object>(0, 0, PEOPLE_WALKER, 2));
    MASTER_MISSION& site = *ownTown().sites.emplace_back(std::make_shared<MASTER_MISSION>());
    site.site_unlock_id = 3;
    // Gives the two halves of a case, one that begins the waiting and one that tells whether it
    // lasts. The state is captured by value, because both run after this call has returned.
    const auto waits = [&](PeopleState state) {
        return std::pair{[&citizen, state] { citizen.state = state; },
                         [&citizen, state] { return citizen.state == state; }};
    };
    const struct
    {
        const char* api;
        std::pair<std::function<void()>, std::function<bool()>> state; // begins, and lasts
        // The refusal learns from the request what it has to undo: the site with the id 3, or the
        // number of houses from the length of "locations". Adding 0 to the building count just
        // reads it.
        picojson::object members{};
    } cases[] = {
        {"raid", waits(PEOPLE_RAID_DIALOG)},
        {"raid_count", waits(PEOPLE_RAID_DIALOG)},
        {"event_count", waits(PEOPLE_EVENT_REPLY)},
        {"order/mission/get",
         {[] { mydata->order_start_state = ORDER_START_ASKED; },
          [] { return mydata->order_start_state == ORDER_START_ASKED; }}},
        {"unlock_site_step_crystal",
         {[] { mydata->site_complete_pending = true; }, [] { return mydata->site_complete_pending; }}},
        {"unlock_site_complete",
         {[&] { site.status = SITE_OPEN; }, [&] { return site.status == SITE_OPEN; }},
         {{"site_unlock_id", picojson::value(3.0)}}},
        {"present_unseal", {[] { asked_presents.resize(1); }, [] { return !asked_presents.empty(); }}},
        {"user_build_object2",
         {[this] { put(HOUSE, 0, 0, kIdBuilt), serchBuildcountAdd(HOUSE, 1); },
          [] { return serchBuildcountAdd(HOUSE, 0) > 0; }},
         {{"locations", picojson::value(picojson::array(1))}}},
    };
    for (const auto& one : cases) {
        one.state.first();
        queueGameRequest(one.api, {});
        // The request just queued is the last one, and as each round refuses its own, it is also
        // the head that is refused next.
        picoobj.back().members = one.members;
        // Makes sure that the waiting has begun, as the check after the refusal would otherwise
        // pass without proving anything.
        ASSERT_TRUE(one.state.second()) << one.api;
        refuseGameHead();
        EXPECT_FALSE(one.state.second()) << one.api;
    }
    // The site was put into the town by hand and is taken out again, so that it doesn't stay for
    // other tests.
    ownTown().sites.clear();
}

} // namespace
