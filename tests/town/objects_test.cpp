/*
 * Checks where objects are drawn, and whether the town's books agree when objects are put, moved,
 * taken out or joined. An object is held in build_objects, shows itself through nodes in the field
 * layer and is found by its cell through townIndex(); a test changes it in one place and looks
 * whether the others follow. Roads and income depend on neighbours, so setAllRoadGraphics() is
 * called after the last object is put and before the result is read.
 */
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/grid.h"
#include "records/scene_data.h"
#include "town/objects.h"
#include "town/town_index.h"
#include "town_test.h"
#include "widgets/pictures.h"

namespace {

TEST_F(TownTest, ObjectsStandWhereTheirCellIs)
{
    Build_Object& house = put(HOUSE, 10, 5);
    // A step in x adds 36 across and 18 in height, a step in y takes 36 off and adds 18. Cell (10,
    // 5) thus gives 5 × 36 + 788 = 968 and 15 × 18 + 788 = 1058.
    EXPECT_EQ(house.sprite->position(), (engine::Vec2{5 * 36 + 788, 15 * 18 + 788}));
    EXPECT_EQ(house.icon_sprite->position(), (engine::Vec2{5 * 36 + 788, 15 * 18 + 36 * 4 + 766}));
    // What stands farther back is drawn earlier: 17 is 10 + 5 plus the house's size of 2, which
    // gives 1694. The icon lies 5000 higher, above all buildings, and a road lies flat at 0.
    EXPECT_EQ(house.sprite->z(), 2000 - 17 * 18);
    EXPECT_EQ(house.icon_sprite->z(), house.sprite->z() + 5000);
    EXPECT_EQ(put(ROAD, 1, 1).sprite->z(), 0);
    EXPECT_EQ(build_objects[1]->node_tag, house.node_tag + 1);
    EXPECT_EQ(m_town->set_buildObject_init(1, 99999, 0, 0, 1, 0, 0).grade, 1) << "an unknown object";
}

TEST_F(TownTest, WhatLeavesTheTownLeavesNothingBehind)
{
    put(HOUSE, 0, 0, 1);
    put(HOUSE, 4, 0, 2);
    put(HOUSE, 8, 0, 3);
    const std::size_t nodes = m_town->fieldLayer->children().size();
    mydata->lead = build_objects[1];
    m_town->takeObjectOut(*build_objects[1]);
    // Picture, icon and sparkles are three nodes, and all of them must go.
    EXPECT_EQ(m_town->fieldLayer->children().size(), nodes - 3);
    // A weak pointer expires only when nobody holds the object any more, so this also shows that
    // no list has kept it.
    EXPECT_TRUE(mydata->lead.expired());
    EXPECT_EQ(build_objects[1]->instance_id, 3);
    // The house at (4, 0) is two cells wide and deep, so (5, 1) is its far corner. The index has
    // to free more than the first cell.
    EXPECT_EQ(townIndex().objectAt({5, 1}), nullptr);
    EXPECT_EQ(townIndex().objectAt({9, 1}), build_objects[1].get());
    EXPECT_EQ(townIndex().objectAt({500, -500}), nullptr);
}

TEST_F(TownTest, MovedObjectsGoBack)
{
    Build_Object& house = put(HOUSE, 3, 4);
    house.moved = true;
    house.grid_x = 9;
    house.setPosition(9, 4);
    turnObject(house, 1);
    // Cell, picture, facing and index must come back together. For cell (3, 4) the picture returns
    // to (3 - 4) × 36 + 788 = 752.
    m_town->removeBuildObjects();
    EXPECT_EQ(house.grid_x, 3);
    EXPECT_EQ(house.sprite->x(), -36 + 788);
    EXPECT_FALSE(house.sprite->flipX());
    EXPECT_EQ(townIndex().objectAt({3, 4}), &house);
}

// Roads join their four neighbours; the picture's name is its shape.
TEST_F(TownTest, RoadsJoin)
{
    // Shapes by the neighbours at x - 1, y - 1, y + 1, x + 1.
    const std::string shapes[] = {"0000=00", "0010=01", "0001=02", "0100=03", "1000=04", "0011=05",
                                  "0110=06", "1010=07", "0101=08", "1001=09", "1100=10", "0111=11",
                                  "1011=12", "1110=13", "1101=14", "1111=15"};
    const Cell around[] = {{-1, 0}, {0, -1}, {0, 1}, {1, 0}};
    // The pictures of the shapes are looked up under this name, not under build_1, which entry()
    // gives.
    buildingImageDataMap[ROAD]->image_name = "build_71";
    for (const std::string& shape : shapes) {
        build_objects.clear();
        const Build_Object& road = put(ROAD, 5, 5);
        put(ROAD, 6, 6); // across the corner: never joins
        for (std::size_t i = 0; i < 4; ++i) {
            if (shape[i] == '1') {
                // The digits follow the order of the cells in around: for 1001 roads stand at (4,
                // 5) and (6, 5).
                put(ROAD, 5 + around[i].x, 5 + around[i].y);
            }
        }
        m_town->setAllRoadGraphics();
        std::string picture;
        searchImageName(picture, ROAD, std::stoi(shape.substr(5)), 1, 1);
        // Stops at a missing picture, since otherwise two empty textures could compare equal.
        ASSERT_TRUE(engine::textures().load(picture)) << picture;
        EXPECT_EQ(road.sprite->texture(), engine::textures().load(picture)) << shape;
    }
}

TEST_F(TownTest, NeighboursChangeTheIncome)
{
    // Despite their names the columns go with the category plus 1: 6 is the road's 5, 5 the tree's
    // 4 and 1 the house's 0. The third row repeats the pair of the first and must not count.
    table("master_object_influence", R"([
        {"affect_sub_category": 6, "effect_sub_category": 1, "effect_rate": 5},
        {"affect_sub_category": 5, "effect_sub_category": 1, "effect_rate": -2},
        {"affect_sub_category": 6, "effect_sub_category": 1, "effect_rate": 99}])");
    put(HOUSE, 0, 0);
    put(ROAD, 2, 0);
    put(ROAD, -1, 1);
    put(ROAD, 2, 2); // touches the corner only
    put(TREE, 0, 2);
    m_town->setAllRoadGraphics();
    // The house covers (0, 0) to (1, 1). Two roads share an edge with it and bring 5 each, the
    // tree takes 2 off, and the road at the corner brings nothing, so 8 are left.
    EXPECT_EQ(m_town->text_road_build_up_set(0, 0, 0, 0, 2, false, HOUSE), 5 + 5 - 2);
}

TEST_F(TownTest, SheetsOfPicturesShowOneAtATime)
{
    auto sheet = engine::make<engine::Sprite>("res/road/road_dummy.png");
    const float width = float(int(sheet->size().width / 2)), height = float(int(sheet->size().height / 2));
    Build_Object::_setTextureAnime(sheet, 2, 5);
    EXPECT_EQ(sheet->rect(), (engine::Rect{0, height, width, height}));
    Build_Object::_setTextureAnime(sheet, 4, 7);
    EXPECT_EQ(sheet->rect(), (engine::Rect{width, height, width, height}));
}

TEST_F(TownTest, SparklesComeWithCleaningAndFade)
{
    Build_Object& house = put(HOUSE, 0, 0);
    house.clean_count = 1;
    house.updateEffect(true, false);
    EXPECT_TRUE(house.effect_sprite->visible());
    EXPECT_EQ(house.effect_sprite->opacity(), 85);
    house.clean_count = 0;
    // Each call takes off a third, rounded down: 85 - 28 = 57, then 57 - 19 = 38. After 6 would
    // come 4, and there the sprite is hidden.
    for (const int opacity : {57, 38, 26, 18, 12, 8, 6}) {
        house.updateEffect(true, false);
        EXPECT_EQ(house.effect_sprite->opacity(), opacity);
    }
    house.updateEffect(true, false);
    EXPECT_FALSE(house.effect_sprite->visible());
}

} // namespace
