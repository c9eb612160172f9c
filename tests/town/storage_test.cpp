/*
 * Plays whole visits to the storage and the present box in the running program, by tapping buttons
 * and places and letting frames pass. Results are checked on both sides: in the program's lists
 * and scene mode, and in the requests the server has received. A tap needs the window that the tap
 * before has opened, so the order of the steps matters throughout.
 */
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "shell/globals.h"
#include "standin/desktop/way_in.h"

#include <algorithm>
#include <cstdlib>
#include <gtest/gtest.h>

// The storage and the present box as a player uses them, with the game server behind.

namespace {

class StoragePlay : public testing::TestWithParam<const char*>
{
protected:
    // The fixed date keeps whatever depends on the calendar the same in every run.
    StoragePlay() : game({.lang = GetParam(), .date = "2016-09-10 12:00:00"}) {}
    void SetUp() override
    {
        ASSERT_TRUE(standin::enterTown(game));
        // Waits until the start has shown its windows, which would otherwise be in the way of the
        // first taps.
        ASSERT_TRUE(game.until([] { return mynetdata->popup_check >= START_MODE_MAX; }));
        game.frames(150); // the first awards bring presents
    }
    void TearDown() override
    {
        EXPECT_TRUE(game.server()->violations().empty());
        standin::leaveTown(game);
    }
    void tap(const char* name)
    {
        // A failed ASSERT leaves only this helper, and the test goes on. The frames give a window
        // time to open or close.
        ASSERT_TRUE(game.tap(name)) << name;
        game.frames(20);
    }
    // From play into design mode, without the first house of the town. Its id.
    int storeHouse()
    {
        // The result is used at once, so the town must have such a building.
        const Build_Object& house = **std::ranges::find_if(build_objects, [](const auto& object) {
            return object->build_type == BUILD_BUILDING && object->instance_id > 0;
        });
        // Id and place are copied while the house still stands in town; after that the reference
        // is no longer needed.
        const int id = house.instance_id;
        const engine::Vec2 point = screenPointOf({house.grid_x, house.grid_y});
        tap("Button_Menu");
        tap("Button_Design");
        // The point belongs to the lower corner of the cell. Half a cell, 18 on the field times
        // the zoom, leads to its middle.
        game.tap(point.x, point.y + 18 * mydata->zoom);
        game.frames(20);
        shot("design");
        tap("Button_design_strage");
        shot("store");
        tap("Button_dialog_ok");
        // A function that returns a value cannot use ASSERT, so a failure here does not end the
        // test.
        EXPECT_EQ(mydata->scene_mode, SCENE_DESIGN);
        EXPECT_EQ(strage_objects.back()->instance_id, id);
        return id;
    }
    void shot(const std::string& name)
    {
        // Without this variable no pictures are taken. The language in the name keeps the two runs
        // from overwriting each other.
        if (const char* folder = std::getenv("BRICKHAVEN_SHOTS")) {
            game.shot(std::string(folder) + "/" + name + "-" + GetParam() + ".png");
        }
    }
    int sent(const std::string& api)
    {
        int count = 0;
        for (const standin::Received& request : game.server()->received()) {
            count += request.api == api;
        }
        return count;
    }

    standin::Driver game;
};

TEST_P(StoragePlay, AwayAndBack)
{
    const int id = storeHouse();
    // Counted after the house has left, so its return must make exactly one more.
    const std::size_t objects = build_objects.size();
    tap("Button_change_strage");
    shot("strip");
    tap("Button_Cancel"); // the large list
    shot("list");
    // The place of the first card in the list, where the stored house is expected.
    game.tap(80, 330);
    game.frames(20);
    shot("card");
    ASSERT_EQ(mydata->scene_mode, SCENE_STORAGE_CONFIRM);
    tap("Button_build");
    ASSERT_EQ(mydata->scene_mode, SCENE_STORAGE_PLACE);
    shot("place");
    tap("Button_design_end");
    // The house is back in the list only for certain once the server's answers are in.
    ASSERT_TRUE(game.settle());
    EXPECT_EQ(build_objects.size(), objects + 1);
    EXPECT_EQ(build_objects.back()->instance_id, id);
    EXPECT_EQ(sent("storage_in"), 1);
    EXPECT_EQ(sent("storage_out"), 1);
}

TEST_P(StoragePlay, SellingWhatIsStored)
{
    const int id = storeHouse();
    tap("Button_Ok");
    tap("Button_Strage");
    game.tap(80, 330);
    game.frames(20);
    tap("Button_sell");
    EXPECT_EQ(game.text("Object_count").text, "1");
    tap("Button_check");
    shot("sell");
    // Read just before the confirming tap, so that the difference comes from the sale.
    const std::int64_t coins = mynetdata->coin;
    tap("Button_dialog_ok");
    ASSERT_TRUE(game.settle());
    EXPECT_TRUE(
        std::ranges::none_of(strage_objects, [id](const auto& object) { return object->instance_id == id; }));
    EXPECT_GT(mynetdata->coin, coins);
    EXPECT_EQ(sent("user_build_sell"), 1);
    EXPECT_EQ(mydata->scene_mode, SCENE_STORAGE_LIST);
    shot("sold");
}

TEST_P(StoragePlay, Presents)
{
    tap("Button_Menu");
    tap("Button_Present");
    ASSERT_TRUE(game.settle());
    shot("presents");
    const std::size_t presents = present_list.size();
    // It takes two: one is opened by itself, and at least one must be left for the button that
    // opens the rest.
    ASSERT_GT(presents, 1u);
    game.tap(80, 330);
    ASSERT_TRUE(game.settle());
    shot("received");
    tap("Button_dialog_ok");
    ASSERT_TRUE(game.settle());
    EXPECT_EQ(present_list.size(), presents - 1);

    tap("Button_all_receive");
    ASSERT_TRUE(game.settle());
    shot("all");
    tap("Button_dialog_ok");
    ASSERT_TRUE(game.settle());
    EXPECT_TRUE(present_list.empty());
    // Opening all of them still sends one request for each present, so with the first the sum is
    // the number at the start.
    EXPECT_EQ(sent("present_unseal"), int(presents));
    shot("empty");
    tap("Button_build_close");
    EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
}

// Runs every test once in each language. The language becomes part of the test's name, where only
// letters, digits and underscores are allowed.
INSTANTIATE_TEST_SUITE_P(Languages, StoragePlay, testing::Values("ja", "en"),
                         [](const auto& language) { return std::string(language.param); });

} // namespace
