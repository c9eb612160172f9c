/*
 * Tests how objects are placed, combined and rebuilt, first on a small artificial town and then by
 * tapping through the whole game. In the first part an object taken from the list waits in
 * building_objects, or as a road line in building_objects_sub, until build_save either buys it
 * into build_objects or drops it. The tests check that coins, scene mode and queued requests agree
 * with that outcome. The second part walks through the lists and their tabs and ends with a house
 * that has to survive a restart.
 */
#include "editor/list_window.h"
#include "editor/placing.h"
#include "engine/layout.h"
#include "net/replies.h"
#include "net/reply_handlers.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/combine_records.h"
#include "records/grid.h"
#include "records/mission_records.h"
#include "records/player_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/town.h"
#include "tests/town/town_test.h"
#include "tests/town_player.h"

#include <picojson.h>

#include <set>

namespace {

class Building : public TownTest
{
protected:
    void SetUp() override
    {
        TownTest::SetUp();
        view_grid_obj.fill({1, 0, 0});
        // An area has to be there for anything to be placed; emptying this list is how a test
        // takes all room away.
        area_check.push_back(std::make_shared<AREA_DATA>());
        for (const int unlocked : {1, 3, 2005}) {
            action_data.push_back(std::make_unique<ACTION_DATA>());
            action_data.back()->action_id = unlocked;
        }
        // The front entry is action 1. A tenth of 20 makes 2 stamina for each piece of road.
        action_data.front()->consume_stamina = 20; // a tenth of it for a piece of road
        mynetdata->city_lv = 9;
        mynetdata->coin = 1000;
        mynetdata->stamina = 50;
        sell(ROAD, 100);
        sell(HOUSE, 400);
        // The house needs no power here, so a town without a plant can still place it.
        buildingImageDataMap[HOUSE]->object_consume_energy = {};
        mydata->list_tab = 8;
        mydata->list_big = true; // opened from play
    }
    void TearDown() override
    {
        // These tables are global, so recipes left in them would let objects combine in later
        // tests.
        master_combine_data.clear();
        combine_data.clear();
        docking_data.clear();
        TownTest::TearDown();
    }
    void sell(int object_id, int price)
    {
        // An object on sale needs both: its price in the object data and an entry in the shop that
        // says it is paid in coins.
        buildingImageDataMap[object_id]->build_cost = price;
        shopdata.push_back(std::make_unique<ShopData>());
        shopdata.back()->object_id = object_id;
        shopdata.back()->shop_type = "coin";
    }
    // What the confirmation of the list's entry does.
    void take(int object_id)
    {
        // Entry 0 of tab 8, which matches the list_index set below and the tab chosen in SetUp.
        build_list_objects[0][8] = object_id;
        mydata->list_index = 0;
        mydata->scene_mode = SCENE_BUILD_CONFIRM;
        m_town->select_buildObject(0, 0);
    }
    static void recipe(std::vector<int> materials, int result)
    {
        master_combine_data.push_back(std::make_unique<MASTERCOMBINE_DATA>());
        master_combine_data.back()->object_ids = std::move(materials);
        master_combine_data.back()->result_object_id = result;
    }
};

TEST_F(Building, IsProposedWhereNothingHidesIt)
{
    constexpr int kTower = 6, kEverywhere = 1000; // times as high as the house
    for (const int height : {kTower, kEverywhere}) {
        const Cell middle = middleCell();
        // The tower stands two cells from the middle, so it hides the middle but leaves room
        // nearby. The other factory goes to the lowest column of the grid and is scaled until it
        // covers whatever place is tried.
        const int before = height == kTower ? 2 : middle.x - kGridLow;
        const Build_Object& factory = put(FACTORY, middle.x - before, middle.y - before);
        factory.sprite->setScale(float(height == kTower ? 1 : height), float(height));
        take(HOUSE);
        const Build_Object& house = *building_objects.back();
        const Cell place{house.grid_x, house.grid_y};
        // If every place is hidden, moving gains nothing and the house is proposed in the middle.
        // Behind the tower it has to move, though by no more than 4 cells in all.
        EXPECT_EQ(place == middle, height == kEverywhere);
        EXPECT_LE(std::abs(place.x - middle.x) + std::abs(place.y - middle.y), 4);
        const engine::Rect seen = house.sprite->box(), over = common(seen, factory.sprite->box());
        // Less than half of the house may be covered beside the tower. The comparison is turned
        // round for the huge factory, where at least half must be.
        EXPECT_EQ(over.width * over.height < seen.width * seen.height / 2, height == kTower);
        m_town->build_save(false);
        build_objects.clear();
    }
}

TEST_F(Building, ANewObjectStandsOnTheNextFreeCell)
{
    take(HOUSE);
    ASSERT_EQ(building_objects.size(), 1u);
    const Cell middle{building_objects[0]->grid_x, building_objects[0]->grid_y};
    m_town->build_save(true);
    // The house costs 400 of the 1000 coins. The 600 left would pay for a second one, so what
    // stops that further down is the occupied ground and not the price.
    EXPECT_EQ(mynetdata->coin, 600);
    EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
    ASSERT_EQ(build_objects.size(), 1u);
    EXPECT_EQ(build_objects[0]->instance_id, kIdBuilt);

    take(HOUSE);
    Build_Object& second = *building_objects.back();
    EXPECT_TRUE(pendingFits());
    // Moved by hand onto ground that the first house takes up. Saving must then refuse without
    // charging, and keep the object pending so that the player can move it on.
    second.grid_x = middle.x + 1; // onto the first one
    second.grid_y = middle.y;
    m_town->build_save(true);
    EXPECT_EQ(mydata->scene_mode, SCENE_BUILD_PLACE) << "still in hand";
    EXPECT_EQ(mynetdata->coin, 600);
    m_town->build_save(false);
    EXPECT_EQ(build_objects.size(), 1u);
    EXPECT_TRUE(building_objects.empty());
    // The refused and the abandoned attempt have queued nothing, so the one request is that of the
    // first house.
    EXPECT_EQ(queued("user_build_object2"), 1);
}

TEST_F(Building, WithoutRoomThePlacingEnds)
{
    area_check.clear();
    for (const int object : {HOUSE, ROAD}) {
        take(object);
        EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
        EXPECT_TRUE(building_objects.empty() && building_objects_sub.empty());
    }
}

TEST_F(Building, RoadLines)
{
    struct Case
    {
        const char* name;
        int coins, stamina, obstacle, built, paid;
    };
    // A piece costs 100 coins and 2 stamina. Six pieces cost 600, so 550 coins buy none at all,
    // whereas 7 stamina are enough for three pieces and those are built. An obstacle leaves five
    // pieces for 500.
    for (const Case& c : {Case{"along x, then y", 1000, 50, -1, 6, 600},
                          {"too dear", 550, 50, -1, 0, 0},
                          {"around what stands there", 500, 50, 2, 5, 500},
                          {"as far as the stamina goes", 1000, 7, -1, 3, 300}}) {
        build_objects.clear();
        building_objects_sub.clear();
        mynetdata->coin = c.coins;
        mynetdata->stamina = c.stamina;
        take(ROAD);
        const Cell start{mydata->flag_start_x, mydata->flag_start_y};
        mydata->flag_end_x = start.x + 3;
        mydata->flag_end_y = start.y - 2;
        // Three steps in x and two in y make 3 + 1 + 2 = 6 pieces with the first one, and the
        // corner is at index 3.
        m_town->set_flag_build_drag_object(2);
        ASSERT_EQ(building_objects_sub.size(), 6u);
        EXPECT_EQ(building_objects_sub[3]->grid_y, start.y) << "the corner";
        if (c.obstacle >= 0) {
            // Put there after the line was drawn, so the line still has its six pieces and saving
            // has to leave out the one that is blocked.
            put(TREE, start.x + c.obstacle, start.y);
        }
        m_town->build_save(true);
        EXPECT_EQ(std::ranges::count(build_objects, kIdBuilt, [](const auto& o) { return o->instance_id; }),
                  c.built)
            << c.name;
        EXPECT_EQ(mynetdata->coin, c.coins - c.paid) << c.name;
    }
    // Four lines were tried, but the one that was too dear sends nothing.
    EXPECT_EQ(queued("user_build_object2"), 3) << "one request a line";
}

// Objects combine when they touch in the order of a recipe, whatever else stands around.
TEST_F(Building, Combinations)
{
    struct Case
    {
        const char* name;
        std::vector<int> recipe;
        std::set<int> used; // of the objects below
    };
    // The numbers are indices in the order in which the objects are put down below. House, factory
    // and plant stand in a row, so the house touches the factory but not the plant. The second
    // house, at row 10, touches nothing, so a recipe with two houses would have to use the first
    // one twice.
    for (const Case& c : {Case{"two", {HOUSE, FACTORY}, {0, 1}},
                          {"a chain", {HOUSE, FACTORY, PLANT}, {0, 1, 2}},
                          {"one building can't serve twice", {HOUSE, FACTORY, HOUSE}, {}},
                          {"only what touches", {HOUSE, PLANT}, {}},
                          {"only the right kinds", {HOUSE, TREE}, {}}}) {
        build_objects.clear();
        master_combine_data.clear();
        recipe(c.recipe, 99);
        put(HOUSE, 0, 0);
        put(FACTORY, 2, 1);
        put(PLANT, 4, 1);
        put(HOUSE, 0, 10);
        mydata->scene_mode = SCENE_DESIGN_SELECTED;
        EXPECT_EQ(m_town->check_combine_all(0), !c.used.empty()) << c.name;
        for (int i = 0; i < int(build_objects.size()); ++i) {
            // Objects that take part carry mark 1 and the others 0, so a building marked by
            // mistake fails too.
            EXPECT_EQ(build_objects[std::size_t(i)]->dock_mark, int(c.used.contains(i))) << c.name << i;
        }
    }
}

TEST_F(Building, NoCombinationTakesPowerThatTheTownNeeds)
{
    buildingImageDataMap[HOUSE]->object_consume_energy = {3};
    // Combining uses up the plant. If a tree comes out of it, the house at row 10 is left without
    // the 3 it needs and the combination is refused; if a plant comes out, the supply goes on.
    for (const int result : {TREE, PLANT}) {
        for (const bool bought : {false, true}) {
            build_objects.clear();
            building_objects.clear();
            master_combine_data.clear();
            recipe({HOUSE, PLANT}, result);
            put(HOUSE, 0, 10);
            put(PLANT, 2, 1);
            if (bought) {
                addPending(*m_town, newObject(HOUSE), {0, 0});
            } else {
                put(HOUSE, 0, 0);
            }
            mydata->scene_mode = bought ? SCENE_BUILD_PLACE : SCENE_DESIGN_SELECTED;
            // The index points into a different list in each case: a bought house is the first
            // pending object, while the one already standing was put down third and has index 2.
            ASSERT_TRUE(m_town->check_combine_all(bought ? 0 : 2));
            Price price;
            EXPECT_EQ(m_town->check_combine(price), result == PLANT) << bought;
        }
    }
}

TEST_F(Building, RebuildingNeedsTheRightNeighbours)
{
    // Two objects of kind 40 are wanted within 2 cells. The trees at columns -2 and 3 count, the
    // one at 4 doesn't, so the condition is met only with the third tree.
    table("master_object_rebuild_condition",
          R"([{"object_id": 20, "search_range": 2, "cond_object_id_01": 40, "cond_object_count_01": 2}])");
    put(FACTORY, 0, 0);
    put(TREE, -2, 0);
    put(TREE, 4, 0);
    EXPECT_FALSE(m_town->check_production_combine_search(0)) << "the second one is too far away";
    put(TREE, 3, 3);
    EXPECT_TRUE(m_town->check_production_combine_search(0));
}

// ---- as a player does it ----

using BuildingPlay = TownPlayer;

TEST_F(BuildingPlay, ALayoutThatLacksAListCanBeOpenedAndLeft)
{
    // Names are going to be missed on purpose here, so they needn't be noted.
    engine::noteMissedLayoutNames(false);
    press("Button_Menu");
    for (const char* lacking :
         {"ScrollView_big", "ScrollView_null", "Panel_big", "ScrollView_small", "#29"}) {
        SCOPED_TRACE(lacking);
        // The Ref keeps the part alive while it is out of the tree, so that it can be added back
        // for the next round.
        const engine::Ref<engine::Node> node(game.find(lacking));
        ASSERT_TRUE(node && node->liesIn(*town().main_Build_UI));
        engine::Node* parent = node->parent();
        node->removeFromParent();
        for (const char* list : {"Button_Build", "Button_Strage"}) {
            press(list);
            press("Button_Big_Cancel"); // to the strip
            press("Button_Cancel");
            press("Button_build_close");
            EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
        }
        parent->add(node);
    }
}

TEST_F(BuildingPlay, ThePlusBesideTheCrystalsLeadsToTheirShop)
{
    press("Button_Menu");
    press("Button_Design");
    for (const char* list : {"Button_change_build", "Button_change_strage", "Button_change_temp"}) {
        press(list);
        // A list that doesn't show the plus is passed over.
        if (shows("btn_plus")) {
            press("Button_clystal");
            EXPECT_TRUE(shows("Button_buy")) << list;
            press("Button_close");
        }
    }
}

TEST_F(BuildingPlay, AnEmptyTabOfWhatIsParkedCanBeOpened)
{
    press("Button_Menu");
    press("Button_Design");
    // Copies the shared pointer, so the house lives on when it is taken out of the town.
    const auto house = *std::ranges::find_if(
        build_objects, [](const auto& object) { return shopTabOf(object->object_id) == TAB_HOUSES; });
    tmpstock_objects.push_back(house);
    town().takeObjectOut(*house);
    mydata->list_tab = TAB_DECORATIONS;
    press("Button_change_temp");
    EXPECT_EQ(mydata->list_tab, TAB_HOUSES) << "it opens where there is something";
    press("tab_9");
    EXPECT_EQ(mydata->list_tab, TAB_SHOPS);
}

TEST_F(BuildingPlay, TheOpenShopFollowsTheTownsLevel)
{
    press("Button_Menu");
    press("Button_Build");
    for (const int level : {20, 21}) {
        picojson::value answer;
        picojson::parse(answer, R"({"data": {"last_levelup_at": "2016-11-01 12:00:00", "population": 9,
                                 "display_list": [15, 16, 17, 18, 19, 20, 21, 22, 23, 27], "city_lv": )" +
                                    std::to_string(level) + "}}");
        // The answer is handed straight to its handler, without a request, so the level can change
        // at any moment the test likes.
        GameReply reply{*game_cont, "satisfaction_update", ReplyObject(answer)};
        satisfactionUpdateReply(reply);
        EXPECT_EQ(text("Panel_big/Text_lv"), std::to_string(level)) << mydata->scene_mode;
        game.tap(90, 330); // the next one comes while a card is on show
        settle();
        EXPECT_EQ(mydata->scene_mode, SCENE_BUILD_CONFIRM);
        // In the second round the card of the first entry is open while the list grows. Its index
        // must stay 0, or the card would belong to another object.
        EXPECT_EQ(mydata->list_index, 0) << "new entries below move nothing";
    }
}

TEST_F(BuildingPlay, ABackgroundOfTheOtherLandSaysWhereItBelongs)
{
    // Gives background 2 to map 1. Choosing it from the storage has to bring a message that
    // contains 新天地, the new land.
    shown_town.background_by_map[1] = 2;
    press("Button_Menu");
    press("Button_Strage");
    press("Tab_6");
    game.tap(240, 328);
    game.frames(20);
    EXPECT_NE(text("Message_text").find("新天地"), std::string::npos);
    press("Button_dialog_ok");
}

TEST_F(BuildingPlay, AHouseStandsAfterARestart)
{
    game.tap("Button_Menu");
    game.frames(10);
    // What is traded for points isn't built; with nothing else recommended the houses come first.
    constexpr int kTraded = 64;
    recommend_shop_list.clear();
    // The one recommended object is of the kind traded for points, so the shop has nothing to
    // recommend and opens at tab 8.
    recommend_shop_list.push_back(std::make_unique<RecommendShopList>(kTraded, kTraded, "2000-01-01 00:00:00",
                                                                      "2037-12-31 23:59:59", 1));
    ASSERT_TRUE(game.tap("Button_Build"));
    game.frames(10);
    EXPECT_EQ(mydata->list_tab, 8);
    EXPECT_EQ(game.text("Text_page").text, "1/1");

    game.tap(90, 160); // a locked one: the game tells when it can be had
    game.frames(10);
    EXPECT_EQ(mydata->scene_mode, SCENE_BUILD_LIST);
    ASSERT_TRUE(game.tap("Button_dialog_ok"));
    game.frames(10);

    game.tap(90, 330);
    game.frames(20);
    EXPECT_EQ(mydata->scene_mode, SCENE_BUILD_CONFIRM);
    ASSERT_TRUE(game.tap("Button_dialog_ok"));
    game.frames(20);
    ASSERT_EQ(mydata->scene_mode, SCENE_BUILD_PLACE);
    const std::int64_t coins = mynetdata->coin;
    const std::size_t objects = build_objects.size();
    // Read while the house is still in hand; after saving it is looked up in build_objects
    // instead.
    const Cell place{building_objects.back()->grid_x, building_objects.back()->grid_y};
    ASSERT_TRUE(game.tap("Button_design_end"));
    ASSERT_TRUE(game.settle());
    EXPECT_EQ(mynetdata->coin, coins - 100);
    EXPECT_GT(build_objects.back()->instance_id, 0) << "the server has named it";

    // The id is kept by value because the restart loads the objects anew. It is the server's id,
    // so it names the same house afterwards.
    const int id = build_objects.back()->instance_id;
    kill();
    const auto house = std::ranges::find(build_objects, id, [](const auto& o) { return o->instance_id; });
    ASSERT_NE(house, build_objects.end());
    EXPECT_EQ((*house)->grid_x, place.x);
    EXPECT_EQ((*house)->grid_y, place.y);
    EXPECT_EQ(build_objects.size(), objects + 1);
    EXPECT_EQ(mynetdata->coin, coins - 100);

    for (int i = 0; i < 21; ++i) { // more houses than a page holds
        shopdata.push_back(std::make_unique<ShopData>(*shopdata[1]));
    }
    mynetdata->shortcut_index = 0; // the houses
    // Where the shop button can't be tapped directly, the menu is opened first; the comma makes
    // the result of the last tap count.
    ASSERT_TRUE(game.tap("Button_Build") ||
                (game.tap("Button_Menu"), game.frames(10), game.tap("Button_Build")));
    game.frames(10);
    EXPECT_EQ(game.text("Text_page").text, "1/2");
    // The arrow to the left is hidden on the first page and the one to the right on the last, so
    // paging can't leave the two pages.
    EXPECT_FALSE(game.find("Button_pageLeft")->visible());
    ASSERT_TRUE(game.tap("Button_pageRight"));
    EXPECT_EQ(game.text("Text_page").text, "2/2");
    EXPECT_FALSE(game.find("Button_pageRight")->visible());
}

} // namespace
