/*
 * Runs moveCharacter frame by frame on small road maps and checks where citizens walk, when they
 * fade away and when visitors cross. Two inputs steer a frame: m_random, which stands in for the
 * town's draws, and frame_step. The outcome is read from the global people_objects or through the
 * reference that addCitizen returns. That reference is of no use after clear_people, so the loops
 * finish their checks before they empty the town for the next round.
 */
#include "records/people_object.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "town/citizens.h"
#include "town_test.h"

#include <cmath>
#include <set>

namespace {

class CitizensTest : public TownTest
{
protected:
    void SetUp() override
    {
        TownTest::SetUp();
        mynetdata->tutorial_num = 19; // without the guide
        // Character 99, used below, has no entry here and so shows the pace of a citizen without a
        // record.
        table("master_citizen",
              R"([{"citizen_id": 2, "citizen_speed": 0}, {"citizen_id": 3, "citizen_speed": 199},
                                    {"citizen_id": 4, "citizen_speed": 300}])");
    }
    void road(int x, int y) { put(ROAD, x, y); }
    // Draws differ from frame to frame; 1 for all of them brings nobody new and lets nobody leave.
    void move(int count, bool lively = false)
    {
        for (int i = 0; i < count; ++i) {
            // The mask keeps the next draw between 0 and 2147483647, so it cannot turn negative.
            m_random = lively ? (m_random * 1103515245 + 12345) & 0x7fffffff : 1;
            ++mydata->frame_step;
            m_town->moveCharacter();
        }
    }
    static int people(int kind)
    {
        return int(std::count_if(people_objects.begin(), people_objects.end(),
                                 [&](const auto& one) { return one->kind == kind; }));
    }
};

TEST_F(CitizensTest, EachWalksAtItsSpeed)
{
    for (int x = 0; x < 9; ++x) {
        road(x, 0);
    }
    // Speed 0 needs 9 frames for a cell, 199 needs 18, 300 needs 72, and the unlisted 99 also 18.
    // With the frame for the choice, character 2 is still on cell 0 after 9 moves and reaches cell
    // 1 with the tenth.
    for (const auto& [chara, frames] : {std::pair{2, 9}, {3, 18}, {4, 72}, {99, 18}}) {
        People_Object& citizen = addCitizen(*m_town, 0, 0, PEOPLE_WALKER, chara);
        move(frames); // the first one goes for the choice of the way
        EXPECT_EQ(citizen.grid_x, 0) << chara;
        move(1);
        EXPECT_EQ(citizen.grid_x, 1) << chara;
        EXPECT_EQ(citizen.screen_x, 36);
        EXPECT_EQ(citizen.screen_y, 18);
        EXPECT_EQ(citizen.node->position(), (engine::Vec2{36 + 788, 18 + 798}));
        m_town->clear_people();
    }
}

TEST_F(CitizensTest, NobodyLeavesTheRoads)
{
    std::set<std::pair<int, int>> roads;
    for (int i = 0; i < 12; ++i) {
        for (const auto& cell : {std::pair{i, 0}, {i, 11}, {0, i}, {11, i}, {5, i}}) {
            // The five lines name 60 cells, but four corners and two junctions come up twice. The
            // set lets a road be put once per cell, which leaves 54.
            if (roads.insert(cell).second) {
                road(cell.first, cell.second);
            }
        }
    }
    put(HOUSE, 2, 2);
    mynetdata->city_lv = 30;
    std::size_t most = 0;
    for (int frame = 0; frame < 6000; ++frame) {
        move(1, true);
        most = std::max(most, people_objects.size());
        for (const auto& citizen : people_objects) {
            if (citizen->kind == PEOPLE_VISITOR) {
                continue;
            }
            ASSERT_TRUE(roads.contains({citizen->grid_x, citizen->grid_y}));
            // A cell x, y lies at (x - y) * 36, (x + y) * 18. What remains is the way still to go
            // or already gone from there: halfway from 0, 0 to 1, 0 the citizen is at 18, 9, twice
            // as far across as up.
            const int dx = citizen->screen_x - (citizen->grid_x - citizen->grid_y) * 36;
            const int dy = citizen->screen_y - (citizen->grid_x + citizen->grid_y) * 18;
            ASSERT_LE(std::abs(std::abs(dx) - 2 * std::abs(dy)), 1); // along the tiles' edges, to a pixel
            ASSERT_LE(std::abs(dx), 36);
        }
    }
    EXPECT_GE(most, 10u); // 54 roads, city level 30
    EXPECT_LE(most, 11u); // a visitor may come on top
}

TEST_F(CitizensTest, ADeadEndLetsThemFadeAway)
{
    road(0, 0);
    People_Object& citizen = addCitizen(*m_town, 0, 0, PEOPLE_WALKER, 3);
    // An open dialog keeps the citizen waiting at the dead end, even for 100 frames. Once it is
    // closed, the fade takes 15 frames.
    mynetdata->dialog_count = 1;
    move(100);
    EXPECT_EQ(citizen.state, PEOPLE_CHOOSE);
    EXPECT_EQ(people(PEOPLE_WALKER), 1);
    mynetdata->dialog_count = 0;
    // The citizen is gone after the last frame, so its node is held here to see that it was taken
    // out of the scene.
    engine::Ref<engine::Node> node = citizen.node;
    move(14);
    EXPECT_EQ(people(PEOPLE_WALKER), 1);
    move(1);
    EXPECT_EQ(people(PEOPLE_WALKER), 0);
    EXPECT_EQ(node->parent(), nullptr);
}

TEST_F(CitizensTest, ABalloonKeepsItsCitizen)
{
    road(0, 0);
    // With a second cell there is a way on, so a dead end cannot be what makes the citizen fade.
    road(1, 0);
    for (const char* balloon : {"", "help", "raid_help", "raid_scout"}) {
        People_Object& citizen = addCitizen(*m_town, 0, 0, PEOPLE_WALKER, 3);
        citizen.node->add(engine::make<engine::Node>(), 100, balloon);
        citizen.stay_frames = 0;
        m_random = 0; // the lot falls on the last one
        m_town->moveCharacter();
        EXPECT_EQ(citizen.fade_out > 0, *balloon == 0) << balloon;
        m_town->clear_people();
    }
}

TEST_F(CitizensTest, WhoIsCalledWhileLeavingStays)
{
    road(0, 0);
    People_Object& citizen = addCitizen(*m_town, 0, 0, PEOPLE_WALKER, 3);
    // The fade has already begun; a single frame in the dialog state has to set it back to 0.
    citizen.fade_out = 1;
    citizen.state = PEOPLE_RAID_DIALOG;
    m_town->moveCharacter();
    EXPECT_EQ(citizen.fade_out, 0);
}

TEST_F(CitizensTest, VisitorsCrossTheMapOneByOne)
{
    for (const auto& [population, last] : {std::pair{99999, 10011}, {100000, 10012}, {500000, 10015}}) {
        m_town->clear_people();
        shown_town.population = population;
        mydata->frame_step = 179;
        // The draw counts from character 10011: 1 gives 10012 at a population of 100000, and 4
        // gives 10015 at 500000.
        m_random = last - 10011;
        ++mydata->frame_step;
        m_town->moveCharacter();
        ASSERT_EQ(people(PEOPLE_VISITOR), 1);
        EXPECT_EQ(people_objects[0]->chara_id, last);
    }
    // Compared by id, because the next visitor may well be the same character.
    const int first = people_objects[0]->id;
    // After 1708 more frames the first visitor is still there. Within the next 70 another has
    // taken its place, though the draw stays at 1 and the count never shows two at these checks.
    move(95 * 18 - 2);
    ASSERT_EQ(people(PEOPLE_VISITOR), 1);
    EXPECT_EQ(people_objects[0]->id, first);
    move(70);
    ASSERT_EQ(people(PEOPLE_VISITOR), 1);
    EXPECT_NE(people_objects[0]->id, first);
}

} // namespace
