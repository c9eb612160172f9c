#include "records/build_object.h"
#include "records/grid.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

// A new player, led by the guide.
class Tutorial : public testing::Test
{
protected:
    void SetUp() override
    {
        ASSERT_TRUE(standin::enterTown(game));
        game.frames(30);
    }
    void TearDown() override { standin::leaveTown(game); }

    void listen()
    {
        game.settle();
        for (int page = 0; page < 20 && mynetdata->dialog_count > 0 && step() < TUTORIAL_MAX; ++page) {
            ASSERT_TRUE(game.tap("Button_dialog_ok"));
            game.frames(20);
        }
    }
    // The list offers the lesson's building alone, in its first place.
    void build(int object_id)
    {
        ASSERT_TRUE(game.tap("Button_Build"));
        game.frames(20);
        listen();
        ASSERT_TRUE(game.tap(80, 320));
        game.frames(20);
        EXPECT_GT(mynetdata->dialog_count, 0) << "object " << object_id;
        listen();
        ASSERT_TRUE(game.tap("Button_design_end"));
        game.frames(60);
        EXPECT_TRUE(house(object_id)) << "object " << object_id;
    }
    static const Build_Object* house(int object_id = 1)
    {
        const auto found = std::find_if(build_objects.begin(), build_objects.end(),
                                        [&](const auto& object) { return object->object_id == object_id; });
        return found == build_objects.end() ? nullptr : found->get();
    }
    static engine::Vec2 placeOf(Cell cell) { return screenPointOf(cell) + engine::Vec2{0, 25}; }
    void moveHouse()
    {
        const engine::Vec2 from = placeOf({house()->grid_x, house()->grid_y});
        ASSERT_TRUE(game.tap(from.x, from.y));
        game.frames(20);
        listen();
        const Cell target{mydata->tutorial_cell_x, mydata->tutorial_cell_y};
        EXPECT_TRUE(gameScene::sharedGameScene()->fieldLayer->child(TAG_TARGET_MARK)->visible());
        const engine::Vec2 to = placeOf({target.x + 1, target.y}); // a near miss counts
        game.drag(from.x, from.y, to.x, to.y, 10);
        game.frames(20);
        ASSERT_TRUE(game.tap("Button_design_end"));
        game.frames(40);
        EXPECT_EQ(std::pair(house()->grid_x, house()->grid_y), std::pair(target.x, target.y));
    }
    int step() { return mynetdata->tutorial_num; }

    standin::Driver game{{.date = "2016-11-01 12:00:00", .town = "new"}}; // no event on that day
};

TEST_F(Tutorial, IsPlayedToItsEnd)
{
    EXPECT_EQ(game.text("Title_text").text, "チュートリアル");
    listen();
    EXPECT_EQ(step(), 2);
    ASSERT_TRUE(game.tap("Button_Menu"));
    game.frames(10);
    build(1);
    listen();
    EXPECT_EQ(step(), 6);

    game.frames(40);
    ASSERT_EQ(house()->icon_state, ICON_COIN);
    const engine::Vec2 coin = screenPointOf({house()->grid_x, house()->grid_y}) + engine::Vec2{0, 85};
    ASSERT_TRUE(game.tap(coin.x, coin.y));
    game.frames(120);
    listen();
    EXPECT_EQ(step(), 8);

    ASSERT_TRUE(game.tap("Button_Design"));
    game.frames(20);
    moveHouse();
    listen();
    moveHouse();
    listen();
    EXPECT_EQ(step(), 13);

    build(53);
    listen();
    build(27);
    listen();
    EXPECT_EQ(step(), 17);
    build(1);
    game.frames(200);
    for (int i = 0; i < 20 && step() < TUTORIAL_MAX; ++i) { // what the larger town brings, then the guide
        listen();
        game.frames(100);
    }
    EXPECT_EQ(step(), TUTORIAL_MAX);
    game.settle();
    EXPECT_TRUE(game.server()->violations().empty()) << game.server()->violations().front();
}

TEST_F(Tutorial, FreesTheMenusAlsoInATownThatHasGrownBefore)
{
    listen();
    mynetdata->tutorial_num = 18; // as the player left it, the notices of the larger town behind him
    gameScene::sharedGameScene()->tutorial_check(true);
    listen();
    EXPECT_EQ(step(), TUTORIAL_MAX);
    EXPECT_TRUE(standin::enterTown(game)); // through the news
    EXPECT_TRUE(game.until([] { return gameScene::sharedGameScene()->takesMenuTap(); }));
}

} // namespace
