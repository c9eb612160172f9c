/*
 * Plays the tutorial as a newcomer would, following the guide step by step, while restarts, lost
 * requests and refusals interrupt it. playsUntil drives the play up to a condition, mostly on
 * mynetdata->tutorial_num, and startAgain leaves and enters the town in between. What counts in
 * the end is that the lesson falls back to what the server has booked, and that the town holds
 * neither too many houses nor too few.
 */
#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/lessons.h"
#include "records/session.h"
#include "scene/game_dialog.h"
#include "scene/town_widgets.h"
#include "tests/town_player.h"

#include <functional>
#include <set>

namespace {

// A new player who knows nothing and taps where the arrow points.
class Tutorial : public TownPlayer
{
protected:
    Tutorial() : TownPlayer({.date = kQuietDay, .town = "new"}) {}
    void SetUp() override
    {
        ASSERT_TRUE(standin::enterTown(game));
        game.frames(20);
    }
    // Stands in front of the inherited startAgain, which it calls after leaving the town and
    // setting the language. SetUp then enters the town again, so the caller goes on in the lesson
    // where the new start puts him.
    void startAgain(const char* lang)
    {
        standin::leaveTown(game);
        options.lang = lang;
        TownPlayer::startAgain();
        SetUp();
    }
    // False when he finds no way on.
    bool playsUntil(const std::function<bool()>& reached)
    {
        // Gives up after 300 steps. The condition is asked once more on return, so success on the
        // very last step still counts.
        for (int i = 0; i < 300 && !reached(); ++i) {
            standin::followGuide(game);
            EXPECT_TRUE(tutorialDone() || !town().widgets->Button_temp_mode->visible());
        }
        return reached();
    }
};

bool isMayor()
{
    return mynetdata->tutorial_num == TUTORIAL_MAX;
}

int housesOf(int object_id)
{
    return int(std::ranges::count(build_objects, object_id, [](const auto& one) { return one->object_id; }));
}

TEST_F(Tutorial, IsPlayedToItsEndByFollowingTheArrowWithAPauseInEachLesson)
{
    // Lessons in which the game was already restarted. A restart may throw the player back to one
    // of them; it is then played through without another pause, so the loop moves on. The final
    // number is never inserted, because the loop ends first.
    std::set<int> paused;
    for (bool english = true;; english = !english) {
        ASSERT_TRUE(playsUntil([&] { return !paused.contains(mynetdata->tutorial_num); }))
            << "stuck in " << mynetdata->tutorial_num;
        if (isMayor()) {
            break;
        }
        paused.insert(mynetdata->tutorial_num);
        startAgain(english ? "en" : "ja");
    }
    EXPECT_GE(paused.size(), 15u);
    EXPECT_EQ(housesOf(1), 2);
    EXPECT_EQ(housesOf(53), 1);
    EXPECT_EQ(housesOf(27), 1);
    EXPECT_TRUE(standin::enterTown(game)); // through the news
    EXPECT_TRUE(game.until([] { return town().takesMenuTap(); }));
}

TEST_F(Tutorial, GoesBackToWhatTheServerDoesNotHave)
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
    for (const Case& c : kCases) {
        SCOPED_TRACE(testing::Message() << c.api << " in " << c.lesson);
        ASSERT_TRUE(playsUntil([&] { return mynetdata->tutorial_num == c.lesson; }))
            << "stuck in " << mynetdata->tutorial_num;
        // A lost request is failed three times, so that the repeats fail as well until the notice
        // appears. A refusal is an answer, and one is enough.
        for (int i = 0; i < (c.lost ? 3 : 1); ++i) {
            game.server()->failNext(c.api, c.lost ? standin::Fault{}
                                                  : standin::Fault{standin::Fault::ErrorCode, 1011});
        }
        ASSERT_TRUE(playsUntil(fails));
        // After a loss the player restarts from what the server has; after a refusal the same game
        // has to find its own way back. Either way the next case may ask for the same lesson
        // again, as the first two do.
        if (c.lost) {
            startAgain("en");
        }
    }
    EXPECT_TRUE(playsUntil(isMayor)) << "stuck in " << mynetdata->tutorial_num;
    EXPECT_EQ(housesOf(1), 2);
    EXPECT_EQ(housesOf(53), 1) << "only the report was lost";
}

// On a slow line the player is already further.
TEST_F(Tutorial, AHouseThatIsRefusedLateTakesItsCoinAlong)
{
    ASSERT_TRUE(playsUntil([] { return mynetdata->tutorial_num == LESSON_PLACE_HOUSE; }));
    game.delayAnswer("user_build_object2", 30);
    game.server()->failNext("user_build_object2", {standin::Fault::ErrorCode, 1011});
    // The refusal is still under way, so the guide has moved on and the house stands. When it
    // arrives, the lesson drops below the placing and the count goes from 1 to 0.
    ASSERT_TRUE(playsUntil([] { return mynetdata->tutorial_num == LESSON_PICK_HOUSE; }));
    ASSERT_EQ(housesOf(1), 1);
    ASSERT_TRUE(playsUntil([] { return mynetdata->tutorial_num < LESSON_PLACE_HOUSE; }));
    EXPECT_EQ(housesOf(1), 0);
    game.settle();
    // The coin came from a house the server never accepted, so its request must be dropped and not
    // sent after the refusal.
    EXPECT_EQ(game.server()->count("collect"), 0);
}

// On a slow line the guide has praised him already.
TEST_F(Tutorial, ACoinThatIsRefusedIsCollectedAgain)
{
    // With 0 the refusal comes at once, with 30 only after the guide has gone ahead. The second
    // round can wait for the same lesson because the first refusal led back to it.
    for (const int seconds : {0, 30}) {
        SCOPED_TRACE(seconds);
        ASSERT_TRUE(playsUntil([] { return mynetdata->tutorial_num == LESSON_FIRST_COIN; }));
        game.delayAnswer("collect", seconds);
        game.server()->failNext("collect", {standin::Fault::ErrorCode, 1011});
        ASSERT_TRUE(playsUntil(
            [] { return gameDialog::inFront() && gameDialog::inFront()->m_type == DIALOG_NOTICE; }));
        EXPECT_EQ(gameDialog::openDialogs(), 1) << "he is still praised";
        EXPECT_LE(mynetdata->tutorial_num, LESSON_FIRST_COIN);
        tap("Button_dialog_ok");
    }
    EXPECT_NE(text("Message").find("コイン"), std::string::npos) << "the house is praised again";
    EXPECT_TRUE(playsUntil([] { return mynetdata->tutorial_num == LESSON_PICK_HOUSE; }));
}

} // namespace
