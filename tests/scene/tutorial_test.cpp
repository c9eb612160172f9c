#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/lessons.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/camera.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/town_widgets.h"
#include "standin/desktop/way_in.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <memory>
#include <set>

namespace {

// A new player who knows nothing and taps where the arrow points.
class Beginner
{
public:
    Beginner()
    {
        std::filesystem::create_directories(m_folder);
        start("ja");
    }
    ~Beginner()
    {
        end();
        std::filesystem::remove_all(m_folder);
    }

    standin::Driver& game() { return *m_game; }
    void startAgain(const std::string& lang)
    {
        end();
        start(lang);
    }
    // False when he finds no way on.
    bool playsUntil(const std::function<bool()>& reached)
    {
        for (int i = 0; i < 300 && !reached(); ++i) {
            standin::followGuide(*m_game);
            EXPECT_TRUE(tutorialDone() ||
                        !gameScene::sharedGameScene()->widgets->Button_temp_mode->visible());
        }
        return reached();
    }

private:
    void start(const std::string& lang)
    {
        m_game = std::make_unique<standin::Driver>(standin::DriverOptions{
            .lang = lang, .date = "2016-11-01 12:00:00", .dataDir = m_folder, .town = "new"});
        EXPECT_TRUE(standin::enterTown(*m_game));
        m_game->frames(20);
    }
    void end()
    {
        standin::leaveTown(*m_game);
        m_game.reset();
    }
    std::string m_folder = std::filesystem::temp_directory_path() / ("beginner-" + std::to_string(getpid()));
    std::unique_ptr<standin::Driver> m_game;
};

bool isMayor()
{
    return mynetdata->tutorial_num == TUTORIAL_MAX;
}

int housesOf(int object_id)
{
    return int(std::ranges::count(build_objects, object_id, [](const auto& one) { return one->object_id; }));
}

TEST(Tutorial, IsPlayedToItsEndByFollowingTheArrowWithAPauseInEachLesson)
{
    Beginner player;
    std::set<int> paused;
    for (bool english = true;; english = !english) {
        ASSERT_TRUE(player.playsUntil([&] { return !paused.contains(mynetdata->tutorial_num); }))
            << "stuck in " << mynetdata->tutorial_num;
        if (isMayor()) {
            break;
        }
        paused.insert(mynetdata->tutorial_num);
        player.startAgain(english ? "en" : "ja");
    }
    EXPECT_GE(paused.size(), 15u);
    EXPECT_EQ(housesOf(1), 2);
    EXPECT_EQ(housesOf(53), 1);
    EXPECT_EQ(housesOf(27), 1);
    EXPECT_TRUE(player.game().server()->violations().empty());
    EXPECT_TRUE(standin::enterTown(player.game())); // through the news
    EXPECT_TRUE(player.game().until([] { return gameScene::sharedGameScene()->takesMenuTap(); }));
}

TEST(Tutorial, GoesBackToWhatTheServerDoesNotHave)
{
    struct Case
    {
        LessonId lesson; // in which it fails
        const char* api;
        bool lost; // until the player gives up, else refused
    };
    constexpr Case kCases[] = {
        {LESSON_PLACE_HOUSE, "user_build_object2", true}, {LESSON_PLACE_HOUSE, "user_build_object2", false},
        {LESSON_MOVE_HOUSE, "user_build_design2", false}, {LESSON_FLOWER_BED, "user_build_object2", true},
        {LESSON_FLOWER_BED, "tutorial_prize", true},      {LESSON_SHOP, "user_build_object2", false},
        {LESSON_GROW, "user_build_object2", false}};
    const auto fails = [] {
        const gameDialog* notice = gameDialog::inFront();
        return notice && (notice->m_type == DIALOG_CONNECT_ERROR || notice->m_type == DIALOG_NOTICE);
    };
    Beginner player;
    for (const Case& c : kCases) {
        SCOPED_TRACE(testing::Message() << c.api << " in " << c.lesson);
        ASSERT_TRUE(player.playsUntil([&] { return mynetdata->tutorial_num == c.lesson; }))
            << "stuck in " << mynetdata->tutorial_num;
        for (int i = 0; i < (c.lost ? 3 : 1); ++i) {
            player.game().server()->failNext(c.api, c.lost ? standin::Fault{}
                                                           : standin::Fault{standin::Fault::ErrorCode, 1011});
        }
        ASSERT_TRUE(player.playsUntil(fails));
        if (c.lost) {
            player.startAgain("en");
        }
    }
    EXPECT_TRUE(player.playsUntil(isMayor)) << "stuck in " << mynetdata->tutorial_num;
    EXPECT_EQ(housesOf(1), 2);
    EXPECT_EQ(housesOf(53), 1) << "only the report was lost";
}

// On a slow line the player is already further.
TEST(Tutorial, AHouseThatIsRefusedLateTakesItsCoinAlong)
{
    Beginner player;
    standin::Driver& game = player.game();
    ASSERT_TRUE(player.playsUntil([] { return mynetdata->tutorial_num == LESSON_PLACE_HOUSE; }));
    game.delayAnswer("user_build_object2", 30);
    game.server()->failNext("user_build_object2", {standin::Fault::ErrorCode, 1011});
    ASSERT_TRUE(player.playsUntil([] { return mynetdata->tutorial_num == LESSON_PICK_HOUSE; }));
    ASSERT_EQ(housesOf(1), 1);
    ASSERT_TRUE(player.playsUntil([] { return mynetdata->tutorial_num < LESSON_PLACE_HOUSE; }));
    EXPECT_EQ(housesOf(1), 0);
    game.settle();
    EXPECT_EQ(game.server()->count("collect"), 0);
}

// On a slow line the guide has praised him already.
TEST(Tutorial, ACoinThatIsRefusedIsCollectedAgain)
{
    Beginner player;
    standin::Driver& game = player.game();
    for (const int seconds : {0, 30}) {
        SCOPED_TRACE(seconds);
        ASSERT_TRUE(player.playsUntil([] { return mynetdata->tutorial_num == LESSON_FIRST_COIN; }));
        game.delayAnswer("collect", seconds);
        game.server()->failNext("collect", {standin::Fault::ErrorCode, 1011});
        ASSERT_TRUE(player.playsUntil(
            [] { return gameDialog::inFront() && gameDialog::inFront()->m_type == DIALOG_NOTICE; }));
        EXPECT_EQ(gameDialog::openDialogs(), 1) << "he is still praised";
        EXPECT_LE(mynetdata->tutorial_num, LESSON_FIRST_COIN);
    }
    EXPECT_TRUE(player.playsUntil([] { return mynetdata->tutorial_num == LESSON_PICK_HOUSE; }));
}

} // namespace
