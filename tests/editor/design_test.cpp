/*
 * Checks the town's design mode: marking objects, dragging them, saving or undoing their new
 * places, storing, selling, exchanging and parking them. The tests call the scene's methods
 * directly with touch points or button handlers, then look at the object lists, the scene mode and
 * the requests queued for the server. Objects pass between the global lists build_objects,
 * strage_objects and tmpstock_objects, and the moved flag marks those that the next action takes.
 * A drag is provisional until build_save, where true keeps the new places and false takes them
 * back.
 */
#include "editor/edit.h"
#include "editor/list_window.h"
#include "editor/placing.h"
#include "editor/taps.h"
#include "net/game.h"
#include "net/game_queue.h"
#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/grid.h"
#include "records/mission_records.h"
#include "records/player_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/town.h"
#include "scene/camera.h"
#include "scene/game_dialog.h"
#include "scene/town_widgets.h"
#include "standin/desktop/way_in.h"
#include "tests/town/town_test.h"

#include <set>

namespace {

// A town already in design mode, on nothing but free land, with so little storage and stamina that
// the limits are quickly met.
class Design : public TownTest
{
protected:
    void SetUp() override
    {
        TownTest::SetUp();
        view_grid_obj.fill({1, 0, 0});
        // The search for land needs an area: while this list is empty, a parked house finds no
        // place, as the last test shows.
        area_check.push_back(std::make_shared<AREA_DATA>());
        mydata->scene_mode = mydata->list_mode = SCENE_DESIGN;
        _noTouch = false;
        mynetdata->max_storage = 2;
        mynetdata->stamina = 50;
        entry(CITYHALL, BUILD_BUILDING, 4, 1002, 8);
        entry(FLAG, BUILD_BUILDING, 1, 1003, 9);
    }
    void TearDown() override
    {
        // These lists are global and outlive the fixture, so whatever a test leaves in them would
        // turn up in the next one of the same run.
        tmpstock_objects.clear();
        strage_objects.clear();
        TownTest::TearDown();
    }
    enum MoreIds { CITYHALL = 50, FLAG = 60 };

    // The offset grows with the zoom, 18 at zoom 1 and 36 at zoom 2, so the point keeps its place
    // within the cell. Taps and drags share it.
    static engine::Vec2 pointOf(Cell cell)
    {
        return screenPointOf(cell) + engine::Vec2{0, 18 * mydata->zoom};
    }
    void tap(Cell cell)
    {
        const engine::Vec2 point = pointOf(cell);
        _noTouch = false;
        // The camera starts where it is now, so there is no camera movement between touch and
        // release that could count as scrolling.
        mydata->camera_start_x = mydata->camera_x;
        mydata->camera_start_y = mydata->camera_y;
        m_town->select_designObject(int(point.x), int(point.y));
    }
    // By whole cells, in steps.
    void drag(int dx, int dy, int steps = 1)
    {
        // The start of the drag is noted once, before the loop. Each step is then measured from
        // there and from the touched cell (0, 0), not from the step before.
        for (const auto& object : build_objects) {
            object->drag_grid_x = object->grid_x;
            object->drag_grid_y = object->grid_y;
        }
        mydata->touch_grid_x = mydata->touch_grid_y = 0;
        mynetdata->touch_count = 0;
        for (int i = 1; i <= steps; ++i) {
            // Integer division cuts towards zero: drag(3, -2, 3) goes through the offsets (1, 0),
            // (2, -1) and (3, -2).
            const engine::Vec2 point = pointOf({dx * i / steps, dy * i / steps});
            m_town->move_object(int(point.x), int(point.y), 0, 0);
        }
    }
    // The corner cells as a set, so that comparisons don't depend on the order of build_objects.
    static std::set<std::pair<int, int>> cells()
    {
        std::set<std::pair<int, int>> result;
        for (const auto& object : build_objects) {
            result.insert({object->grid_x, object->grid_y});
        }
        return result;
    }
};

TEST_F(Design, TapsChangeTheSelection)
{
    put(HOUSE, 0, 0);
    put(TREE, 3, 0);
    put(CITYHALL, 5, 5);
    put(FLAG, -3, 0);
    put(HOUSE, 0, 5, kIdBuilt);
    // One sign per object in the order they were put: house, tree, city hall, flag, house without
    // an id.
    const auto selected = [] {
        std::string marks;
        for (const auto& object : build_objects) {
            marks += object->moved ? 'x' : '.';
        }
        return marks;
    };
    tap({5, 5});
    tap({0, 5});
    EXPECT_EQ(selected(), ".....") << "neither the city hall nor what has no id yet";
    // The house covers more than its corner, so a tap on (1, 1) marks it too. The flag is passed
    // over while ordinary objects are marked.
    tap({1, 1});
    tap({3, 0});
    tap({-3, 0});
    EXPECT_EQ(selected(), "xx...") << "custom parts keep to themselves";
    // In hand is the object marked last. Once the tree is unmarked, the house marked before it
    // takes over.
    EXPECT_EQ(objectInHand(), build_objects[1].get());
    tap({3, 0});
    EXPECT_EQ(selected(), "x....");
    EXPECT_EQ(objectInHand(), build_objects[0].get());
    tap({0, 0});
    EXPECT_EQ(mydata->scene_mode, SCENE_DESIGN) << "nothing is left to edit";
    // With no marks left the flag can begin a selection of its own, and now it is the tree that is
    // turned away.
    tap({-3, 0});
    tap({3, 0});
    EXPECT_EQ(selected(), "...x.");
}

TEST_F(Design, ChainsOfRoadsMoveAsOne)
{
    for (int i = 0; i < 6; ++i) {
        put(ROAD, i, 0, 600 + i);
    }
    put(ROAD, 5, 1, 610);
    put(ROAD, 6, 2, 611); // touches by a corner only
    // The walk starts in the middle of the row and spreads over shared edges: six roads in the row
    // and the one at (5, 1) make seven.
    m_town->setAllRoadSelected(2, 0);
    EXPECT_EQ(std::ranges::count_if(build_objects, [](const auto& road) { return road->moved; }), 7);

    selectObject(*m_town, *build_objects[2]); // the one that the finger holds
    ASSERT_EQ(mydata->scene_mode, SCENE_DESIGN_SELECTED);
    const auto before = cells();
    // On the way the roads enter cells that others of their chain held a moment ago, so marked
    // objects must not stand in each other's way.
    drag(3, -2, 3);
    EXPECT_EQ(cells(), (std::set<std::pair<int, int>>{
                           {3, -2}, {4, -2}, {5, -2}, {6, -2}, {7, -2}, {8, -2}, {8, -1}, {6, 2}}));
    const auto there = cells();
    // The grid holds 200 cells for each x, and both coordinates are shifted by 100, so this is
    // cell (8, 0). The road at (8, -1) would step onto it.
    view_grid_obj[std::size_t((8 + 100) * 200 + 100)].on_field = 0;
    drag(0, 1);
    EXPECT_EQ(cells(), there) << "a step that one can't take nobody takes";
    // Undoing goes back to the places before the first drag, not to those where the last one
    // began.
    m_town->build_save(false);
    EXPECT_EQ(cells(), before);
    EXPECT_EQ(queued("user_build_design2"), 0);
}

TEST_F(Design, OnlyFreeLandIsSaved)
{
    put(HOUSE, 0, 0);
    put(HOUSE, 4, 0);
    tap({0, 0});
    m_town->button_design_rotate_Action();
    // At (3, 0) the house covers x 3 and 4 and so lies on its neighbour at (4, 0). The refused
    // save leaves it there in hand, and the next drag goes on from that cell to (3, 3).
    drag(3, 0);
    m_town->build_save(true);
    EXPECT_EQ(mydata->scene_mode, SCENE_DESIGN_SELECTED) << "it lies on the other house";
    drag(0, 3);
    m_town->build_save(true);
    EXPECT_EQ(mydata->scene_mode, SCENE_DESIGN);
    EXPECT_EQ(build_objects[0]->direction, 1);
    EXPECT_EQ(build_objects[0]->grid_y, 3);
    // The turn and the move travel in one request, and the refused save has added none.
    EXPECT_EQ(queued("user_build_design2"), 1);
}

TEST_F(Design, ARefusedOrnamentGoesBack)
{
    // The place changes before the server has answered, so the refusal of central_storage_out has
    // to bring back the old cell, -3 instead of -5.
    Build_Object& flag = put(FLAG, -3, 0);
    flag.grid_x = -5;
    reportPlaces({&flag});
    ASSERT_EQ(queued("central_storage_out"), 1);
    refuseGameHead();
    EXPECT_EQ(flag.grid_x, -3);
}

TEST_F(Design, StoringGoesAsFarAsTheStamina)
{
    action_data.push_back(std::make_unique<ACTION_DATA>());
    action_data.back()->action_id = 9;
    // Each stored object costs 20, so the 50 points of the fixture pay for two of the three marked
    // houses and 10 remain. The third stays in the town beside the unmarked one.
    action_data.back()->consume_stamina = 20;
    for (int i = 0; i < 4; ++i) {
        put(HOUSE, i * 3, 0, 700 + i).moved = i > 0;
    }
    mydata->scene_mode = SCENE_DESIGN_SELECTED;
    m_town->dasign_storage_action();
    EXPECT_EQ(strage_objects.size(), 2u);
    EXPECT_EQ(build_objects.size(), 2u);
    // Marked objects are stored with one request each, while storing everything takes a single
    // storage_allin.
    EXPECT_EQ(queued("storage_in"), 2);
    EXPECT_EQ(mynetdata->stamina, 10);
}

TEST_F(Design, StoringEverythingMindsRoomAndPower)
{
    // A house uses 3 and a plant makes 2 here, so one plant is too little and two are enough. The
    // new house has no id yet and can't go. The three places in the storage therefore fall to the
    // two older houses and the tree.
    buildingImageDataMap[PLANT]->object_supply_energy = {2}; // both must stay for the new house
    put(PLANT, 0, 0, 1);
    put(PLANT, 3, 0, 2);
    put(HOUSE, 6, 0, 3);
    put(HOUSE, 9, 0, 4);
    put(HOUSE, 12, 0, kIdBuilt);
    put(TREE, 15, 0, 5);
    put(CITYHALL, 20, 0, kIdClientMade);
    mynetdata->max_storage = 3;
    m_town->dasign_storage_action_use_crystal({});
    EXPECT_EQ(strage_objects.size(), 3u);
    EXPECT_EQ(build_objects.size(), 4u);
    EXPECT_EQ(queued("storage_allin"), 1);
}

TEST_F(Design, StoringEverythingLeavesPowerToWhatStays)
{
    put(PLANT, 0, 0, 1);
    put(PLANT, 3, 0, 2);
    put(HOUSE, 6, 0, 3).icon_state = ICON_COIN;
    put(HOUSE, 9, 0, 4);
    // Room is no limit here. The count alone wouldn't reveal a wrong choice, so what is left must
    // also make at least as much power as it uses.
    mynetdata->max_storage = 50;
    m_town->dasign_storage_action_use_crystal({});
    EXPECT_EQ(strage_objects.size(), 2u);
    EXPECT_GE(m_town->getBuildElcMake(), m_town->getBuildElcUse());
}

TEST_F(Design, WhatIsReadyIsCollectedFromWhatGoes)
{
    // Storing and selling have to treat waiting coins alike, so the same steps run with either
    // method.
    for (const auto leave : {&gameScene::dasign_storage_action, &gameScene::build_sell}) {
        Build_Object& house = put(HOUSE, 0, 0, 700);
        house.icon_state = ICON_COIN;
        house.moved = true;
        mydata->scene_mode = SCENE_DESIGN_SELECTED;
        mynetdata->coin_pending = 0;
        (m_town.get()->*leave)();
        EXPECT_TRUE(build_objects.empty());
        EXPECT_EQ(mynetdata->coin_pending, 100);

        // The collection is queued ahead of the request that takes the house away. What stands
        // before that request is let through, so that the refusal hits the storing or the sale
        // itself.
        while (picoobj.front().api == "collect" || picoobj.front().api == "award_clear") {
            dropGameHead(); // granted
        }
        refuseGameHead();
        ASSERT_EQ(build_objects.size(), 1u);
        EXPECT_EQ(build_objects.front()->icon_state, ICON_NONE) << "its coins could be had twice";
        // The second method runs in the same town, so the returned house and the queue are cleared
        // by hand.
        m_town->takeObjectOut(*build_objects[0]);
        connection::json_clear();
    }
}

TEST_F(Design, PowerThatTheTownNeedsIsNotSold)
{
    put(HOUSE, 6, 0); // uses 3
    put(CITYHALL, 20, 0);
    put(PLANT, 0, 0).moved = true;
    put(PLANT, 3, 0).moved = true;
    // A plant brings 7 in either currency, so both questions must show 14 for the two marked ones.
    buildingImageDataMap[PLANT]->object_sell_price = buildingImageDataMap[PLANT]->object_sell_citymedal = {7};
    const struct
    {
        int left; // made by the hall
        void (gameScene::*action)(engine::Widget*);
        int dialog;
    } cases[] = {{2, &gameScene::button_design_sell_Action, DIALOG_NOTICE},
                 {3, &gameScene::button_design_sell_Action, DIALOG_SELL_ALL},
                 {2, &gameScene::button_design_coin_Action, DIALOG_NOTICE},
                 {3, &gameScene::button_design_coin_Action, DIALOG_EXCHANGE_ALL}};
    // Without the plants the hall alone has to feed the house: 2 against a use of 3 brings the
    // notice, and 3 is just enough for the question.
    for (const auto& c : cases) {
        buildingImageDataMap[CITYHALL]->object_supply_energy = {c.left};
        (m_town.get()->*c.action)(nullptr);
        auto* dialog = dynamic_cast<gameDialog*>(m_town->children().back().get());
        ASSERT_TRUE(dialog);
        EXPECT_EQ(dialog->m_type, c.dialog) << c.left;
        EXPECT_EQ(dialog->m_message == "14", c.dialog != DIALOG_NOTICE) << dialog->m_message;
        dialog->removeFromParent();
    }

    // One after the other, faster than the town counts.
    buildingImageDataMap[CITYHALL]->object_supply_energy = {};
    mydata->scene_mode = SCENE_DESIGN_SELECTED;
    // Now the hall makes nothing. One plant is sold while the other stays, and then the other is
    // marked at once. The check must count what stands there at that moment, since a total from
    // before the sale would still include the first plant.
    build_objects.back()->moved = false;
    m_town->build_sell();
    build_objects.back()->moved = true;
    m_town->button_design_sell_Action();
    EXPECT_EQ(dynamic_cast<gameDialog&>(*m_town->children().back()).m_type, DIALOG_NOTICE);
}

// Else the shop would turn coins into points.
TEST_F(Design, WhatTheShopSellsForCoinsIsNotRecycled)
{
    shopdata.push_back(std::make_unique<ShopData>());
    shopdata.back()->object_id = HOUSE;
    Build_Object& house = put(HOUSE, 0, 0);
    house.moved = true;
    for (const auto& [currency, asked] :
         {std::pair{"coin", DIALOG_NOTICE}, {"cristal", DIALOG_EXCHANGE}, {"", DIALOG_EXCHANGE}}) {
        shopdata.back()->shop_type = currency;
        m_town->button_design_coin_Action();
        auto* dialog = dynamic_cast<gameDialog*>(m_town->children().back().get());
        ASSERT_TRUE(dialog);
        EXPECT_EQ(dialog->m_type, asked) << currency;
        dialog->removeFromParent();
    }
    buildingImageDataMap[HOUSE]->max_level = 2;
    // One value for each level: grade 2 reads the second entry, 25, and not the 10 of a new house.
    buildingImageDataMap[HOUSE]->object_sell_citymedal = {10, 25};
    house.grade = 2; // it has become worth more
    m_town->build_sell_point();
    EXPECT_EQ(mynetdata->citymedal, 25);
}

// What is parked comes back as it was, and only the server hears of its new place.
TEST_F(Design, ParkedObjectsKeepWhatTheyAre)
{
    Build_Object& house = put(HOUSE, 0, 0, 77);
    house.grade = 3;
    house.color = 2;
    house.work_frames = 123;
    mydata->scene_mode = SCENE_PARKING;
    mydata->list_mode = SCENE_DESIGN;
    const engine::Vec2 start = pointOf({1, 1});
    auto target = m_town->add(engine::make<engine::Button>());
    target->setSize({60, 60});
    target->setPosition(700, 60);
    m_town->widgets->Button_temp_mode = target;
    // One whole gesture: pick up, move, let go. The point where the finger lets go decides whether
    // the house is parked, and drag_active is cleared so that the next gesture starts afresh.
    const auto carry = [&](engine::Vec2 to) {
        mydata->touch_grid_x = mydata->touch_grid_y = 1;
        m_town->select_tmpDragObject(int(start.x), int(start.y));
        m_town->move_tmpObject(int(to.x), int(to.y), 0, 0);
        m_town->tmp_drag_after(int(to.x), int(to.y));
        mydata->drag_active = false;
    };
    carry({400, 300});
    ASSERT_EQ(build_objects.size(), 1u);
    EXPECT_EQ(build_objects[0]->grid_x, 0) << "dropped beside the button";
    carry({700, 60});
    EXPECT_TRUE(build_objects.empty());
    ASSERT_EQ(tmpstock_objects.size(), 1u);

    mydata->scene_mode = SCENE_STOCK_LIST;
    mydata->list_tab = shopTabOf(TREE);
    m_town->select_tmpstockObject(0, 0, 0);
    EXPECT_EQ(mydata->scene_mode, SCENE_STOCK_LIST) << "it lies in another tab";
    mydata->list_tab = shopTabOf(HOUSE);
    build_list_objects[0][std::size_t(mydata->list_tab)] = HOUSE;
    m_town->select_tmpstockObject(0, 0, 0);
    ASSERT_EQ(mydata->scene_mode, SCENE_STOCK_PLACE);
    objectInHand()->grid_x = 6;
    m_town->build_finish();
    EXPECT_TRUE(tmpstock_objects.empty());
    ASSERT_EQ(build_objects.size(), 1u);
    const Build_Object& back = *build_objects[0];
    EXPECT_EQ((std::vector{back.instance_id, back.grade, back.color, back.work_frames}),
              (std::vector{77, 3, 2, 123}));
    EXPECT_EQ(queued("user_build_design2"), 1);
    EXPECT_EQ(queued("user_build_object2"), 0);

    // The parking list gets its share of the object before the town lets go of it, so that the
    // reference back stays valid.
    tmpstock_objects.push_back(build_objects[0]);
    m_town->takeObjectOut(back);
    mydata->scene_mode = SCENE_STOCK_LIST;
    m_town->select_tmpstockObject(0, 0, 0);
    objectInHand()->grid_x = back.saved_grid_x;
    objectInHand()->grid_y = back.saved_grid_y;
    m_town->build_finish();
    EXPECT_EQ(queued("user_build_design2"), 1) << "on its own cell it hasn't moved";
    m_town->widgets->Button_temp_mode = nullptr;
}

TEST_F(Design, TheTappedOneOfTwoParkedTakesThePlaceOfTheOther)
{
    for (const int id : {77, 78}) {
        put(HOUSE, id == 77 ? 0 : 10, 0, id);
        tmpstock_objects.push_back(build_objects.back());
        m_town->takeObjectOut(*build_objects.back());
    }
    mydata->scene_mode = SCENE_STOCK_LIST;
    mydata->list_tab = shopTabOf(HOUSE);
    // The last argument picks the second parked house, 78. It is then put on (0, 0), where 77
    // stood before it was parked.
    m_town->select_tmpstockObject(0, 0, 1);
    Build_Object* house = objectInHand();
    ASSERT_TRUE(house);
    EXPECT_EQ(house->instance_id, 78);
    house->grid_x = house->grid_y = 0;
    m_town->build_save(true);
    ASSERT_EQ(build_objects.size(), 1u);
    ASSERT_EQ(tmpstock_objects.size(), 1u);
    // A parked house keeps its place for the server until another is reported. So 77 is given a
    // new cell although it stays parked, which makes the second request beside the one for 78.
    EXPECT_FALSE(overlap(*build_objects[0], *tmpstock_objects[0])) << "for the server either";
    EXPECT_EQ(queued("user_build_design2"), 2);
    EXPECT_EQ(mydata->scene_mode, SCENE_STOCK_LIST);
}

TEST_F(Design, WhatCantBeStoredIsTurnedBack)
{
    put(HOUSE, 0, 0, 1);
    put(HOUSE, 4, 0, 2).icon_state = ICON_BROKEN;
    tap({0, 0});
    tap({4, 0});
    m_town->button_design_rotate_Action();
    // The sound house goes into the storage. The broken one stays and loses the turn that both
    // were given, back to direction 0.
    m_town->dasign_storage_action();
    ASSERT_EQ(build_objects.size(), 1u);
    EXPECT_EQ(build_objects[0]->direction, 0);
    EXPECT_TRUE(build_objects[0]->moved) << "it stays marked";
    tap({4, 0});
    EXPECT_FALSE(build_objects[0]->moved);
    EXPECT_EQ(mydata->scene_mode, SCENE_DESIGN);
}

TEST_F(Design, WhatIsParkedGoesBackWhenTheDesignEnds)
{
    const auto parked = [&](int id, int x) {
        put(HOUSE, x, 0, id);
        tmpstock_objects.push_back(build_objects.back());
        m_town->takeObjectOut(*build_objects.back());
    };
    parked(77, 0);
    parked(78, 10);
    put(HOUSE, 11, 0, 79); // somebody else took the second one's place
    mydata->scene_mode = SCENE_PLAY;
    // House 79 covers x 11, which 78 needs along with 10. The parked ones are added behind it in
    // their order, so the list becomes 79, 77, 78.
    returnParked(*m_town);
    EXPECT_TRUE(tmpstock_objects.empty());
    ASSERT_EQ(build_objects.size(), 3u);
    EXPECT_EQ(build_objects[1]->instance_id, 77);
    EXPECT_EQ(build_objects[1]->grid_x, 0);
    EXPECT_NE(build_objects[2]->grid_x, 10);
    EXPECT_EQ(queued("user_build_design2"), 1) << "only the one that moved";

    // Without any land it stays parked, and its old place is nobody else's.
    parked(80, 20);
    area_check.clear();
    returnParked(*m_town);
    ASSERT_EQ(tmpstock_objects.size(), 1u);
    area_check.push_back(std::make_shared<AREA_DATA>());
    for (GridCell& cell : view_grid_obj) {
        cell.on_field = 0;
    }
    for (int x = 20; x < 24; ++x) { // room for two houses: one could give way to the other
        // Offsets 100 and 101 are y 0 and 1, so the land left is a strip of four by two cells.
        view_grid_obj[std::size_t((x + 100) * 200 + 100)].on_field = 1;
        view_grid_obj[std::size_t((x + 100) * 200 + 101)].on_field = 1;
    }
    // House 80 still claims (20, 0) while parked, but the place counts as free as long as 80 could
    // move on to x 22 and 23. The tree on 23 takes that way out, and the same question gets a no.
    EXPECT_TRUE(checkBuildGridSize(20, 0, 2, 2, -1, -1, -1, 0, false));
    put(TREE, 23, 0);
    EXPECT_FALSE(checkBuildGridSize(20, 0, 2, 2, -1, -1, -1, 0, false));
}

} // namespace
