/*
 * Checks the storage and the present box at two levels. The Storage tests fill the global lists by
 * hand, call one scene method and compare coins, lists and queued requests. The StoragePlay tests
 * run the game itself in Japanese and in English: they press buttons by name, let frames pass,
 * wait with settle for the server and then count the requests sent. In both, strage_objects and
 * present_list hold what the player owns, and scene_mode tells which window a step has led to.
 */
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/items.h"
#include "records/master_data.h"
#include "records/player_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/camera.h"
#include "standin/desktop/way_in.h"
#include "tests/town/town_test.h"
#include "tests/town_player.h"

#include <algorithm>
#include <cstdlib>
#include <gtest/gtest.h>

// The storage and the present box as a player uses them, with the game server behind.

namespace {

class Storage : public TownTest
{
protected:
    void TearDown() override
    {
        strage_objects.clear();
        present_list.clear();
        TownTest::TearDown();
    }
    // Stores equal objects of grade 2 and color 3. The ids start at 100 on each call, so objects
    // of different kinds can share an id here.
    void store(int object_id, int count)
    {
        for (int i = 0; i < count; ++i) {
            m_town->set_strageObject_init(100 + i, object_id, 2, 3, 0);
        }
    }
};

TEST_F(Storage, SalesPayForWhatIsReallyThere)
{
    struct Case
    {
        const char* name;
        int stored, wanted, stamina, sold;
    };
    action_data.push_back(std::make_unique<ACTION_DATA>());
    action_data.back()->action_id = 4;
    action_data.back()->consume_stamina = 10;
    // A sale costs 10 points of stamina for each object, so 25 points pay for two of the five
    // wanted. The smallest of wanted, stored and affordable is what gets sold.
    for (const Case& c : {Case{"all that is wanted", 5, 3, 100, 3},
                          {"fewer are left", 2, 3, 100, 2},
                          {"as far as the stamina goes", 5, 5, 25, 2},
                          {"no stamina", 5, 5, 0, 0}}) {
        // The cases share one town, so queue, storage and purse are set anew for each.
        connection::clearQueues();
        strage_objects.clear();
        store(HOUSE, c.stored);
        // A tree that isn't asked for; it must still be there after each sale, hence the 1 in the
        // expected size.
        store(TREE, 1);
        mynetdata->stamina = c.stamina;
        mynetdata->dialog_count = 0;
        mynetdata->coin = 0;
        // The key is the object id times 100, plus the color times 10, plus the grade: 32 is color
        // 3 and grade 2, as store makes them.
        m_town->storage_sell(HOUSE * 100 + 32, c.wanted, 70);
        EXPECT_EQ(mynetdata->coin, 70 * c.sold) << c.name;
        EXPECT_EQ(int(strage_objects.size()), c.stored + 1 - c.sold) << c.name;
        // One request covers the whole sale, however many objects go, and none is sent when
        // nothing can be sold.
        EXPECT_EQ(queued("user_build_sell"), c.sold > 0) << c.name;
    }
}

TEST_F(Storage, ReceivingAllLeavesWhatFindsNoRoom)
{
    mynetdata->max_storage = 2;
    store(HOUSE, 1);
    // One house is stored and there is room for two, so a present of two houses would make three
    // and can't be received, while the single one fits.
    for (const int count : {2, 1, 2}) { // houses in one present
        present_list.push_back(std::make_unique<PRESENT_LIST>());
        present_list.back()->present_id = 10 + int(present_list.size());
        present_list.back()->present_type = "object";
        present_list.back()->present_key = HOUSE;
        present_list.back()->present_volume = count;
    }
    m_town->button_all_receive_Action();
    // The walk goes from the end of the list to its start: index 2 is passed over, and index 1 is
    // requested.
    EXPECT_EQ(mydata->present_receive_index, 1) << "the last one is too large";
    EXPECT_EQ(queued("present_unseal"), 1);
    // Erases index 1 and leaves the index at 0, where the walk goes on. That present holds two
    // houses and finds no room either, so no second request follows.
    present_list.erase(present_list.begin() + mydata->present_receive_index--); // as the reply does
    m_town->button_all_receive_Action();
    EXPECT_EQ(queued("present_unseal"), 1);
    EXPECT_EQ(present_list.size(), 2u);
    EXPECT_FALSE(mydata->present_receive_all) << "the walk is over";
}

class StoragePlay : public TownPlayer, public testing::WithParamInterface<const char*>
{
protected:
    // The date is fixed, so that what the game offers doesn't depend on the day of the run.
    StoragePlay() : TownPlayer({.lang = GetParam(), .date = "2016-09-10 12:00:00"}) {}
    void SetUp() override
    {
        enter();
        game.frames(110); // the first awards bring presents
    }
    // From play into design mode, without the first house of the town. Its id.
    int storeHouse()
    {
        // Objects without a positive id are skipped, since the house has to be one that can be
        // stored.
        const Build_Object& house = **std::ranges::find_if(build_objects, [](const auto& object) {
            return object->build_type == BUILD_BUILDING && object->instance_id > 0;
        });
        // Id and point are taken first, because the house leaves build_objects on the way.
        const int id = house.instance_id;
        const engine::Vec2 point = screenPointOf({house.grid_x, house.grid_y});
        press("Button_Menu");
        press("Button_Design");
        game.tap(point.x, point.y + 18 * mydata->zoom);
        game.frames(20);
        shot("design");
        press("Button_design_strage");
        shot("store");
        press("Button_dialog_ok");
        EXPECT_EQ(mydata->scene_mode, SCENE_DESIGN);
        EXPECT_EQ(strage_objects.back()->instance_id, id);
        return id;
    }
};

TEST_P(StoragePlay, AwayAndBack)
{
    const int id = storeHouse();
    // Values set by hand, so that the end of the test can tell whether color and grade survive the
    // way through the storage.
    strage_objects.back()->color = 3;
    strage_objects.back()->grade = 2;
    // Counted after the house has left, so its return makes one more.
    const std::size_t objects = build_objects.size();
    press("Button_change_strage");
    shot("strip");
    press("Button_Cancel"); // the large list
    shot("list");
    game.tap(80, 330);
    game.frames(20);
    shot("card");
    ASSERT_EQ(mydata->scene_mode, SCENE_STORAGE_CONFIRM);
    press("Button_build");
    ASSERT_EQ(mydata->scene_mode, SCENE_STORAGE_PLACE);
    // Leaving the placing puts nothing into the town and sends nothing: storage_out is counted
    // once at the end, for the second attempt.
    game.key("back"); // to choose anew
    game.frames(20);
    ASSERT_EQ(mydata->scene_mode, SCENE_STORAGE_LIST);
    game.tap(180, 80);
    game.frames(20);
    press("Button_build");
    shot("place");
    press("Button_design_end");
    ASSERT_TRUE(game.settle());
    EXPECT_EQ(build_objects.size(), objects + 1);
    EXPECT_EQ(build_objects.back()->instance_id, id);
    EXPECT_EQ(build_objects.back()->color, 3);
    EXPECT_EQ(build_objects.back()->grade, 2);
    EXPECT_EQ(sent("storage_in"), 1);
    EXPECT_EQ(sent("storage_out"), 1);
}

// What was dragged before goes back, and the town answers taps again.
TEST_P(StoragePlay, ADrinkInBetweenEndsTheDesign)
{
    press("Button_Menu");
    press("Button_Design");
    const Build_Object& house = **std::ranges::find_if(build_objects, [](const auto& object) {
        return object->build_type == BUILD_BUILDING && object->instance_id > 0;
    });
    const Cell home{house.grid_x, house.grid_y};
    const engine::Vec2 point = screenPointOf(home) + engine::Vec2{0, 18 * mydata->zoom};
    game.tap(point.x, point.y);
    game.frames(20);
    ASSERT_EQ(mydata->scene_mode, SCENE_DESIGN_SELECTED);
    game.drag(point.x, point.y, point.x + 90, point.y + 45, 20);
    game.frames(5);
    ASSERT_TRUE(mydata->design_moved);
    // One point more than the player has, so the payment is refused and the way to the drinks
    // opens in the middle of the design.
    EXPECT_FALSE(town().pays({.stamina = mynetdata->stamina + 1}));
    game.frames(20);
    press("Button_stamina");
    shot("drinks");
    game.key("back");
    game.frames(20);
    EXPECT_EQ((Cell{house.grid_x, house.grid_y}), home);
    EXPECT_EQ(sent("user_build_design2"), 0);
    ASSERT_EQ(mydata->scene_mode, SCENE_PLAY);
    // Brings the house back into view, since the tap below needs its icon on the screen.
    town().build_view_adjust(home.x, home.y);
    game.frames(5);
    ASSERT_EQ(house.icon_state, ICON_COIN);
    const engine::Sprite& icon = *house.icon_sprite; // somebody may walk in front of the house
    // The middle of the icon, turned from its own coordinates into those of the stage.
    const engine::Vec2 again = icon.toStage({icon.size().width / 2, icon.size().height / 2});
    game.tap(again.x, again.y);
    game.frames(5);
    EXPECT_EQ(house.icon_state, ICON_NONE);
}

TEST_P(StoragePlay, SellingWhatIsStored)
{
    const int id = storeHouse();
    const Build_Object& house = *strage_objects.back();
    // Same kind, grade and color as the stored house, so the two are offered together and the
    // count can go up to 2.
    gameScene::sharedGameScene()->set_strageObject_init(build_objects.front()->instance_id, house.object_id,
                                                        house.grade, house.color, 0); // another one
    const std::size_t stored = strage_objects.size();
    press("Button_Ok");
    press("Button_Strage");
    game.tap(80, 330);
    game.frames(20);
    EXPECT_EQ(game.text("Text_point_sell").text, "-"); // the shop sells it for coins
    press("Button_sell");
    EXPECT_EQ(game.text("Object_count").text, "1");
    // The price for one, read from the window, so the test doesn't depend on the catalogue's
    // numbers.
    const int price = std::stoi(text("Selling_price"));
    press("Button_right_arrow");
    EXPECT_EQ(game.text("Object_count").text, "2");
    EXPECT_EQ(text("Selling_price"), std::to_string(2 * price));
    press("Button_check");
    shot("sell");
    const std::int64_t coins = mynetdata->coin;
    press("Button_dialog_ok");
    ASSERT_TRUE(game.settle());
    EXPECT_TRUE(
        std::ranges::none_of(strage_objects, [id](const auto& object) { return object->instance_id == id; }));
    // Both equal houses go with a single request.
    EXPECT_EQ(strage_objects.size(), stored - 2);
    EXPECT_EQ(mynetdata->coin, coins + 2 * price);
    EXPECT_EQ(sent("user_build_sell"), 1);
    EXPECT_EQ(mydata->scene_mode, SCENE_STORAGE_LIST);
    shot("sold");
}

TEST_P(StoragePlay, EqualObjectsShareACell)
{
    strage_objects.clear();
    const int id = (*std::ranges::find_if(build_objects, [](const auto& object) {
                       return object->build_type == BUILD_BUILDING && object->instance_id > 0;
                   }))->object_id;
    for (int color = 1; color <= 5; ++color) {
        for (int grade = 1; grade <= 5; ++grade) {
            // The instance ids are all 0, so the objects differ by color and grade alone.
            town().set_strageObject_init(0, id, grade, color, 0);
        }
    }
    // Color 1 and grade 5 for a second time: 25 combinations and this copy make the 26 in the
    // counter.
    town().set_strageObject_init(0, id, 5, 1, 0);
    press("Button_Menu");
    press("Button_Strage");
    EXPECT_EQ(game.text("Text_storage_cout").text, "26 / 60");
    EXPECT_EQ(game.text("Text_page").text, "1 / 2");
    // The last two digits are color and grade. Grade 5 leads and the lower color goes first, so
    // the two equal ones, 15, stand side by side before 25.
    EXPECT_EQ(build_list_objects[0][1], id * 100 + 15) << "the best ones first";
    EXPECT_EQ(build_list_objects[1][1], id * 100 + 15);
    EXPECT_EQ(build_list_objects[2][1], id * 100 + 25);
    shot("pages");
    press("Button_pageRight");
    EXPECT_EQ(game.text("Text_page").text, "2 / 2");
    shot("page2");
}

// The server may know more items than the game does.
TEST_P(StoragePlay, AnUnknownItemTellsWhatItIs)
{
    // The row is copied out of the table first, because adding to the array may move the element
    // it came from.
    picojson::object row = master_data["master_item"].get<picojson::array>().front().get<picojson::object>();
    row["item_id"] = picojson::value(200.0);
    master_data["master_item"].get<picojson::array>().emplace_back(row);
    // The game's own tables are built from master_data, so the new row takes effect with this
    // call.
    createGameData();
    strage_objects.clear();
    item_objects.clear();
    item_objects.push_back(std::make_unique<Item_Object>());
    item_objects.back()->item_id = 102; // a ticket comes first
    item_objects.back()->volume = 1;
    item_objects.push_back(std::make_unique<Item_Object>());
    item_objects.back()->item_id = 200;
    // The same text for both languages, so the check below holds in either run.
    item_objects.back()->item_detail = item_objects.back()->item_detail_en = "A kite";
    item_objects.back()->volume = 3;
    press("Button_Menu");
    press("Button_Strage");
    shot("unknown");
    EXPECT_NE(screen().find("×3\""), std::string::npos);
    game.tap(80, 330);
    game.frames(20);
    EXPECT_EQ(game.text("Title_text").text, nameOf(itemOf(102)));
    press("Button_dialog_ok");
    game.tap(200, 330);
    game.frames(20);
    EXPECT_EQ(game.text("Message_text").text, "A kite");
    shot("kite");
}

TEST_P(StoragePlay, Presents)
{
    press("Button_Menu");
    press("Button_Present");
    ASSERT_TRUE(game.settle());
    shot("presents");
    const std::size_t presents = present_list.size();
    // One present is opened by itself, and at least one more is needed for receiving the rest.
    ASSERT_GT(presents, 1u);
    present_list[0]->reason_id = 0; // whoever sent it says why
    present_list[0]->present_message = "贈り物";
    present_list[0]->present_message_en = "A gift";
    game.tap(80, 330);
    ASSERT_TRUE(game.settle());
    shot("received");
    EXPECT_EQ(text("Message_text"), options.lang == "en" ? "A gift" : "贈り物");
    press("Button_dialog_ok");
    ASSERT_TRUE(game.settle());
    EXPECT_EQ(present_list.size(), presents - 1);

    press("Button_all_receive");
    ASSERT_TRUE(game.settle());
    shot("all");
    press("Button_dialog_ok");
    ASSERT_TRUE(game.settle());
    EXPECT_TRUE(present_list.empty());
    // The count from before covers the present opened alone and those received together: each
    // takes a request of its own.
    EXPECT_EQ(sent("present_unseal"), int(presents));
    shot("empty");
    press("Button_build_close");
    EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
}

// The language becomes the suffix of the test's name, so a failure shows which run it was.
INSTANTIATE_TEST_SUITE_P(Languages, StoragePlay, testing::Values("ja", "en"),
                         [](const auto& language) { return std::string(language.param); });

} // namespace
