/*
 * Checks the helpers that scroll the loading background, load and scale layouts, change child
 * texts and clear downloaded files. Each test sets up a standin::Driver before it touches the
 * engine, calls the helpers on nodes or files of its own, and compares what they leave behind.
 * Where a rule depends on earlier calls, such as the drift carried from one screen to the next,
 * the order within the test matters.
 */
#include "engine/button.h"
#include "engine/files.h"
#include "engine/settings.h"
#include "engine/sprite.h"
#include "standin/desktop/driver.h"
#include "widgets/layout_helpers.h"
#include "widgets/loading_background.h"

#include <gtest/gtest.h>

#include <sys/inotify.h>
#include <unistd.h>

namespace {

using engine::make;
using engine::Node;

engine::Ref<Node> loadingScreen()
{
    auto screen = make<Node>();
    screen->setSize({800, 480});
    // At z 7, so that the test can tell that the scrolling copy lands right below it, at 6.
    screen->add(make<engine::Sprite>(), 7, "bg");
    gameLoading::initScrollBG(screen, "bg");
    return screen;
}

TEST(LoadingBackground, DriftsByOneTileWithoutAnEdgeAndGoesOnOnTheNextScreen)
{
    standin::Driver game;
    auto first = loadingScreen();
    EXPECT_FALSE(first->child("bg")->visible());
    Node* background = first->child("scrollBG");
    ASSERT_TRUE(background);
    EXPECT_EQ(background->z(), 6);
    EXPECT_EQ(background->size(), (engine::Size{2 * 800, 2 * 480}));

    gameLoading::updateScrollBG(first);
    engine::Vec2 start = background->position();
    // 196 steps of 1.3 go 254.8 to the left, yet x is expected at 1.2 right of its start: on the
    // way it jumped back by one tile of 256. Downwards 196 steps of 1 are less than a tile, so y
    // has not jumped.
    for (int call = 0; call < 196; ++call) {
        gameLoading::updateScrollBG(first);
        engine::Rect box = background->box();
        // Checked at every step, since a jump at the wrong moment would bare an edge of the 800 by
        // 480 screen only briefly.
        ASSERT_TRUE(box.x <= 0 && box.y <= 0 && box.right() >= 800 && box.top() >= 480) << call;
    }
    EXPECT_NEAR(background->x(), start.x - 196 * 1.3f + 256, 0.01f);
    EXPECT_NEAR(background->y(), start.y - 196, 0.01f);

    auto second = loadingScreen();
    gameLoading::updateScrollBG(second);
    // One step on from where the first screen stopped, so the drift is not kept in the nodes.
    EXPECT_NEAR(second->child("scrollBG")->x(), background->x() - 1.3f, 0.01f);

    // With no child "bg" both calls must leave the screen as it is.
    auto other = make<Node>();
    gameLoading::initScrollBG(other, "bg");
    gameLoading::updateScrollBG(other);
    EXPECT_TRUE(other->children().empty());
}

TEST(LayoutHelpers, LayoutsGoByTheirEditorName)
{
    standin::Driver game({.width = 800, .height = 600});
    auto screen = loadNodeEX("loginScene.csd");
    EXPECT_EQ(screen->size(), (engine::Size{800, 600}));
    EXPECT_TRUE(screen->find<engine::Button>("Button_Login"));
    EXPECT_EQ(calcScreenScaleWidth(400), 400);
    // On a screen of 800 by 600 a width of 400 stays, while a height of 400 becomes 400 * 600 /
    // 480 = 500.
    EXPECT_EQ(calcScreenScaleHeight(400), 500);
}

TEST(LayoutHelpers, ChildTextKeepsWhatIsNotGiven)
{
    standin::Driver game;
    auto parent = make<Node>();
    auto* label = parent->add(createLabel("old", 18, std::string(engine::kGameFont)), 0, "label");
    parent->add(make<engine::Sprite>(), 0, "picture");

    EXPECT_EQ(setChildText(parent, "label", "new"), label);
    EXPECT_EQ(label->text(), "new");
    EXPECT_EQ(label->font(), engine::kGameFont);
    EXPECT_EQ(label->fontSize(), 18);
    setChildText(parent, "label", "newer", 24, "empty");
    // "empty" is a word with a meaning here, not a font's name: it ends as no name at all.
    EXPECT_EQ(label->font(), "");
    EXPECT_EQ(label->fontSize(), 24);

    // No parent, no child of that name, and a child that is no text: each answers with null.
    EXPECT_FALSE(setChildText(nullptr, "label", "x"));
    EXPECT_FALSE(setChildText(parent, "missing", "x"));
    EXPECT_FALSE(setChildText(parent, "picture", "x"));
}

TEST(LayoutHelpers, ClearingTheCacheTakesOnlyWhatWasDownloaded)
{
    struct Case
    {
        bool masters, resources;
        const char* left;
        int resourceVersion, tableVersion;
    };
    // Clearing masters takes the two json tables and sets the table's version to 0; clearing
    // resources takes the png and sets res_ver back to 170, not to 0. load.zip and master_x.txt
    // stay each time, so beginning with master_ is not enough to be removed.
    for (Case c : {Case{true, false, "load.zip master_x.txt res_a.png ", 185, 0},
                   Case{false, true, "load.zip master_event.json master_new.json master_x.txt ", 170, 12},
                   Case{true, true, "load.zip master_x.txt ", 170, 0}}) {
        standin::Driver game({.http = std::make_shared<standin::ScriptedHttp>()});
        const std::string names[] = {"load.zip", "master_event.json", "master_new.json", "master_x.txt",
                                     "res_a.png"};
        for (const std::string& name : names) {
            engine::files().write(name, "x");
        }
        engine::settings().setInt("res_ver", 185);
        engine::settings().setInt("master_master_event", 12);

        removeLocalFile(c.masters, c.resources);
        std::string left;
        for (const std::string& name : names) {
            left += engine::files().exists(name) ? name + ' ' : "";
        }
        EXPECT_EQ(left, c.left);
        EXPECT_EQ(engine::settings().getInt("res_ver"), c.resourceVersion);
        EXPECT_EQ(engine::settings().getInt("master_master_event"), c.tableVersion);
        // A table that had no version must not get one by being cleared.
        EXPECT_FALSE(engine::settings().has("master_master_new"));
    }
}

// Whatever ends the game in between, the next start fetches what is gone.
TEST(LayoutHelpers, ClearingTheCacheWritesDownWhatToFetchBeforeItIsGone)
{
    standin::Driver game({.http = std::make_shared<standin::ScriptedHttp>()});
    engine::files().write("res_a.png", "x");
    // Events queue up from here on, so they can be read after the call. Without IN_NONBLOCK the
    // read would hang if there were none.
    const int watch = inotify_init1(IN_NONBLOCK);
    // A file renamed into place reports IN_MOVED_TO, a removed one IN_DELETE.
    inotify_add_watch(watch, engine::files().writableDir().c_str(), IN_MOVED_TO | IN_DELETE);
    removeLocalFile(true, true);

    // Aligned because the bytes are read in place as inotify_event.
    alignas(inotify_event) char events[4096];
    const ssize_t size = read(watch, events, sizeof events);
    close(watch);
    std::string order;
    // If the read fails, size is -1, the loop is skipped and the comparison of two npos fails the
    // test.
    for (ssize_t at = 0; at < size;) {
        const auto& event = reinterpret_cast<const inotify_event&>(events[at]);
        order += std::string(event.name) + ' ';
        // Events differ in length: len counts the name behind the fixed part, with its padding.
        at += ssize_t(sizeof event + event.len);
    }
    EXPECT_LT(order.find("settings.dat "), order.find("res_a.png ")) << order;
}

} // namespace
