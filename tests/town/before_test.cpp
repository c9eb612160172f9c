#include "records/before.h"

#include "game/refused.h"
#include "town/harvest.h"
#include "town/objects.h"
#include "town_test.h"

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
             strage_objects.push_back(build_objects[0]);
             town.takeObjectOut(*build_objects[0]);
         }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        build_objects.clear();
        Build_Object& house = put(HOUSE, 3, 4);
        house.work_frames = 20;
        const Price price{.changes = {asItStands(house)}};
        c.change(*m_town, house);
        game_cont->clean(1, price);
        refuseGameHead();
        ASSERT_EQ(build_objects.size(), 1u);
        const Build_Object& back = *build_objects[0];
        EXPECT_EQ(back.grid_x, 3);
        EXPECT_EQ(back.work_frames, 20);
        EXPECT_FALSE(isReady(back));
        EXPECT_FALSE(back.icon_sprite->visible());
        EXPECT_TRUE(back.sprite->parent());
        EXPECT_TRUE(strage_objects.empty());
    }
}

// Whoever stores a building that he has just turned hasn't told the server of the turn.
TEST_F(TownTest, ARefusalForgetsAnUnsavedTurn)
{
    Build_Object& house = put(HOUSE, 3, 4);
    house.moved = mydata->design_rotated = true;
    turnObject(house, 1);
    const Price price{.changes = {asItStands(house)}};
    game_cont->clean(1, price);
    refuseGameHead();
    EXPECT_EQ(build_objects[0]->direction, 0);
}

} // namespace
