#include "engine/loop.h"
#include "phone/bridges.h"
#include "records/build_object.h"
#include "records/grid.h"
#include "records/master_data.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "standin/desktop/node_paths.h"
#include "standin/desktop/way_in.h"
#include "tests/whole/play/random_hand.h"
#include "tests/whole/play/town_compare.h"
#include "widgets/dialog_count.h"

#include <gtest/gtest.h>
#include <picojson.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <tuple>

// Somebody who plays without sense, on a bad line. Whatever happened, the town
// must take a tap afterwards. And when nothing waits any more, game and server
// have the same purse and the same town.
//     PLAY_SEED=7 PLAY_SECONDS=3600 PLAY_TOWN=full build/check/tests/test_whole
//     --gtest_filter='*RandomPlayers*'
// plays otherwise, longer and elsewhere (new, small or full); PLAY_LOG=1 prints
// the moves as commands of the desktop program.

namespace {

constexpr int kRounds = 3, kMoves = 150; // without PLAY_SECONDS

// One player through several starts of the game. Each start replaces m_game, while m_hand goes on
// with its draws and notes, and the new driver gets the same data folder.
class RandomPlayer
{
public:
    RandomPlayer(long seed, std::string town, std::string folder)
        : m_hand(seed), m_town(std::move(town)), m_folder(std::move(folder))
    {
        start();
    }

    // Good until the next start(), which destroys this driver. A move can lead there, so don't
    // keep the reference across moves.
    standin::Driver& game() { return *m_game; }

    void move()
    {
        // Either case is followed by a move. On the title one move in ten tries to log in first;
        // the others play with the title itself.
        if (!m_game->running()) { // it was left by the back key
            start();
        } else if (!gameScene::sharedGameScene() && below(10) == 0) {
            logIn();
        }
        // The weights are taken off a lot from 0 to 99 in this order until it falls below zero. A
        // lot of 45 goes to 13, to 1 and to -7, which is a drag; so the drag has the lots 44 to
        // 51. Whoever changes a weight must take the difference from another one: with a lower sum
        // some lots make no move, with a higher one the last entries lose their share.
        static constexpr RandomHand::Move<RandomPlayer> kAll[] = {
            {32, &RandomPlayer::tapButton},  {12, &RandomPlayer::tapAnywhere},
            {8, &RandomPlayer::drag},        {4, &RandomPlayer::hold},
            {3, &RandomPlayer::twoFingers},  {3, &RandomPlayer::pressBack},
            {2, &RandomPlayer::type},        {2, &RandomPlayer::goAway},
            {4, &RandomPlayer::disturbLine}, {1, &RandomPlayer::buy},
            {7, &RandomPlayer::pause},       {6, &RandomPlayer::openWindow},
            {8, &RandomPlayer::tapBuilding}, {4, &RandomPlayer::tapBalloon},
            {4, &RandomPlayer::agree},
        };
        m_hand.move(*this, kAll);
    }

    // Some steps of the lesson under way.
    void learn()
    {
        note("# follows the guide in lesson", mynetdata->tutorial_num);
        // A step can throw the player out of the town, so the scene is looked up again before each
        // one.
        for (int i = 0; i < 5 && gameScene::sharedGameScene(); ++i) {
            standin::followGuide(*m_game);
        }
    }

    // Whatever is under way is cut off.
    void startAnew()
    {
        // No settle() comes first, so requests may still be waiting when the driver goes.
        note("quit\n(start)");
        start();
    }

    // Empty when game and server agree; the home town only.
    std::string differsFromServer()
    {
        // The way home may need answers and dialogs closed, so comesBack() follows the tap.
        // Whether it got there shows in the test for quiet below.
        if (gameScene::isVisiting()) {
            m_game->tap("Button_Fri_return");
            comesBack();
        }
        m_game->settle();
        // While a request waits in either queue the two sides may rightly differ, so they are
        // compared only at rest. Otherwise the result is empty as well: such a round goes
        // uncompared and does not fail.
        const bool quiet = picoobj.empty() && menu_picoobj.empty() && !gameScene::isVisiting() &&
                           mydata->frame_step > 119 && mydata->scene_mode == SCENE_PLAY;
        return quiet ? differences(*m_game) : "";
    }

    // Gives up what is open, as a patient player would, until the town's menu
    // answers.
    bool comesBack()
    {
        // Each try takes the first case that fits: start again, log in, learn, or see whether the
        // menu answers. What does not end there leaves something open and lets time pass.
        for (int i = 0; i < 400; ++i) {
            if (!m_game->running()) {
                start();
            }
            gameScene* town = gameScene::sharedGameScene();
            if (!town) {
                // In a lesson three tries in four follow the guide. The fourth goes on to the test
                // of the menu, so a town that answers counts as reached even with lessons left.
                logIn();
            } else if (mynetdata->tutorial_num < TUTORIAL_MAX && mydata->frame_step > 119 && below(4)) {
                learn();
                continue;
            } else if (mydata->frame_step > 119 && mydata->scene_mode == SCENE_PLAY && answers(*town)) {
                return true;
            }
            leaveSomething();
            // Gives what was tapped time to close, and waiting answers time to arrive, before the
            // next look.
            m_game->frames(15);
            m_game->settle();
        }
        return false;
    }

    std::string lastMoves() const { return m_hand.lastMoves(*m_game); }
    void printPlaces() const { m_hand.printPlaces(); }

private:
    void start()
    {
        // Must be read before the reset, while the old game's data is there. At the first start
        // there is none, and the name of the town decides.
        const bool learns = m_game ? mynetdata->tutorial_num < TUTORIAL_MAX : m_town == "new";
        m_game.reset();
        // The file of the town is changed between two drivers, when the old one is gone and the
        // new one has not been built on the folder.
        if (below(3) == 0) {
            finishEvent();
        }
        // Initializers in braces run from left to right, so the language is drawn before the seed.
        m_game = std::make_unique<standin::Driver>(standin::DriverOptions{.drawnEach = 300,
                                                                          .lang = below(2) ? "ja" : "en",
                                                                          .seed = below(1000),
                                                                          .dataDir = m_folder,
                                                                          .town = m_town});
        // One start in four leaves the purse as it was. Of the others, luck 1 and 2 fill it and 0
        // empties it, unless there are lessons to pay for.
        if (const int luck = below(4); luck < 3) {
            fillPurse(learns || luck > 0); // the lessons cost something
        }
        logIn();
    }

    // Much is only offered to who can pay for it, and some things are only told to who can't.
    void fillPurse(bool rich)
    {
        for (const auto& [purse, amount] : {std::pair{"money", 1'000'000},
                                            {"free_cristal", 500},
                                            {"citymedal", 5000},
                                            {"cityhall_point", 20'000},
                                            {"stamina", 60}}) {
            m_game->server()->setPlayerNumber(purse, rich ? amount : 0);
        }
        // Bought cristal is emptied with the rest, or the player could still pay; a rich player
        // keeps what there is of it.
        if (!rich) {
            m_game->server()->setPlayerNumber("cristal", 0);
        }
    }

    // The last step of the event's building has all it needs.
    void finishEvent()
    {
        const std::string file = m_folder + "/server_town.json";
        picojson::value town;
        std::ifstream in(file);
        // A file that is missing or can't be parsed gives an error text here, and nothing is
        // written.
        if (!picojson::parse(town, in).empty()) { // the first start
            return;
        }
        picojson::object& event = town.get<picojson::object>()["event"].get<picojson::object>();
        event["level"] = picojson::value(5.0);
        for (picojson::value& product : event["products"].get<picojson::array>()) {
            product.get<picojson::object>()["volume"] = picojson::value(99.0);
        }
        // The stream is a temporary and closes at the end of this statement, so the file is
        // complete before the new driver is built.
        std::ofstream(file) << town.serialize();
    }

    // Raids break out often, and buildings are rebuilt wherever they stand.
    static void hurryChance()
    {
        // This changes the tables in the game's memory. logIn() therefore does it again each time
        // it reaches the town.
        for (const auto& [table, column, value] :
             {std::tuple{"master_raid_schedule", "raid_probability", 2000.0},
              {"master_object_rebuild_condition", "cond_object_count_01", 0.0},
              {"master_object_rebuild_condition", "cond_object_count_02", 0.0},
              {"master_object_rebuild_condition", "cond_object_count_03", 0.0}}) {
            for (picojson::value& row : getMasterArray(table)) {
                row.get<picojson::object>()[column] = picojson::value(value);
            }
        }
    }

    // On a bad line that takes some answers.
    void logIn()
    {
        // Gives up without a word after 100 tries or when the game has ended. Callers must look at
        // the scene themselves, as move() and comesBack() do.
        for (int i = 0; i < 100 && m_game->running(); ++i) {
            m_game->frames(12); // the title ignores taps that follow sooner
            if (gameScene::sharedGameScene() && mydata->frame_step >= 110) {
                hurryChance();
                return;
            }
            // These taps go straight to the driver and are not noted as moves. If neither button
            // is there, something else, such as a message about the line, may be in the way.
            if (m_game->tap("Button_check")) { // the terms, once
                m_game->tap("Button_dialog_ok");
            } else if (!m_game->tap("Button_Login2")) {
                leaveSomething();
            }
        }
    }

    int below(int end) { return m_hand.below(end); }
    float x() { return float(below(800)); }
    float y() { return float(below(480)); }

    template <class... Words> void note(const Words&... words) { m_hand.note(words...); }

    // ---- moves ----

    void tap(engine::Vec2 point, const std::string& name = {})
    {
        // The name follows a #, as a remark behind the command.
        note("tap", int(point.x), int(point.y), name.empty() ? "" : "# " + name);
        m_game->tap(point.x, point.y);
    }

    void tapButton()
    {
        const auto buttons = m_hand.buttons();
        if (!buttons.empty()) {
            const engine::Node& button = m_hand.choose(buttons);
            // Place and name are copied before the first tap, because that tap may destroy the
            // button. The second one, once in five times, then hits whatever is there by now.
            const engine::Vec2 place = RandomHand::middle(button);
            const std::string name(button.name());
            tap(place, name);
            if (below(5) == 0) {
                tap(place, name);
            }
        }
    }

    // In braces x() is drawn before y() with any compiler; as plain arguments of a function their
    // order would be open.
    void tapAnywhere() { tap({x(), y()}); }

    // And mostly goes on with what opens there.
    void tapBuilding()
    {
        // One time in three it taps a building that is already in view, whatever is open above it.
        // The rest clears the way, moves the map and picks by kind.
        if (below(3) == 0) {
            tap(m_hand.building());
            return;
        }
        // lookAt() does nothing while a dialog is open, so what is open has to go first. Five
        // tries are the limit, since random taps can open new things.
        for (int tries = 0; tries < 5 && somethingIsOpen(); ++tries) {
            leaveSomething();
            wait(12);
        }
        // Leaving may have led out of the town, and oneOfAKind() needs at least one building.
        if (!gameScene::sharedGameScene() || build_objects.empty()) {
            return;
        }
        const Build_Object& object = m_hand.oneOfAKind();
        // The cell is copied because lookAt() lets frames pass, in which the building may go.
        const Cell cell{object.grid_x, object.grid_y};
        lookAt(fieldPointOf(cell));
        // Worked out after lookAt(), because the point on the screen depends on where the camera
        // stands.
        const engine::Vec2 place = screenPointOf(cell) + engine::Vec2{0, RandomHand::kRoof};
        tap(place);
        wait(12); // a tap that follows sooner may count as the second half

        if (!somethingIsOpen()) { // what was ready there has been collected
            tap(place);
        }
        if (below(2)) {
            agree();
            return;
        }
        // Between 0 and 4 further taps on whatever buttons are there then.
        for (int steps = below(5); steps > 0; --steps) {
            wait(12);
            tapButton();
        }
    }

    // To what is asked, and mostly to what is asked then: the way to the end of
    // things that take several steps.
    void agree()
    {
        // Between 2 and 7 answers. The buttons are collected anew after each wait, as the tap
        // before may have closed the dialog they were in.
        for (int steps = 2 + below(6); steps > 0; --steps) {
            wait(12);
            const auto buttons = m_hand.buttons();
            const auto yes = std::ranges::find_if(
                buttons, [](const engine::Node* button) { return button->name().ends_with("_ok"); });
            if (yes == buttons.end()) {
                tapButton();
            } else {
                tap(RandomHand::middle(**yes), std::string((*yes)->name()));
            }
        }
    }

    // Of somebody who wants something.
    void tapBalloon()
    {
        // The first balloon found is the one used; if it can't be reached after the map has moved,
        // the others are not tried.
        for (const char* balloon : {"raid_scout", "raid_help", "help"}) {
            if (const engine::Node* node = m_game->find(balloon)) {
                // The balloon hangs on the node of its owner, whose position includes
                // kFieldOffset; lookAt() wants the point without it.
                lookAt(node->parent()->position() - kFieldOffset);
                node = m_game->find(balloon); // he may have gone meanwhile
                if (node && RandomHand::isOnScreen(RandomHand::middle(*node))) {
                    tap(RandomHand::middle(*node), balloon);
                    agree();
                }
                return;
            }
        }
    }

    // False outside the town, so a loop that waits for things to close also ends on the title.
    static bool somethingIsOpen()
    {
        const gameScene* town = gameScene::sharedGameScene();
        return town && (isDialogOpen() || town->isChildLayer());
    }

    // As if the map had been dragged there.
    void lookAt(engine::Vec2 point)
    {
        if (!isDialogOpen() && gameScene::sharedGameScene()) {
            note("# looks at", point.x, point.y);
            // The camera holds the negated point: looking at 300, 200 sets -300, -200. The frames
            // after it let the scene follow before anybody asks for points on the screen.
            mydata->camera_x = -point.x;
            mydata->camera_y = -point.y;
            wait(2);
        }
    }

    void drag()
    {
        const float x1 = x(), y1 = y(), x2 = x(), y2 = y();
        const int frames = 2 + below(20);
        note("drag", x1, y1, x2, y2, frames);
        m_game->drag(x1, y1, x2, y2, frames);
    }

    void hold()
    {
        const float px = x(), py = y();
        const int frames = 5 + below(30);
        // One note can hold several commands, parted by line breaks, so that the log reads like a
        // script.
        note("touch down 0", px, py, "\nframes", frames);
        m_game->touch(engine::TouchPhase::Began, 0, px, py);
        m_game->frames(frames);
        // Finger 0 is still down here, which is why tapOther() uses finger 1.
        if (below(3) == 0) { // something else happens meanwhile
            tapOther();
        }
        note("touch up 0", px, py);
        m_game->touch(engine::TouchPhase::Ended, 0, px, py);
    }

    void tapOther()
    {
        const auto buttons = m_hand.buttons();
        const engine::Vec2 place =
            buttons.empty() ? engine::Vec2{x(), y()} : RandomHand::middle(m_hand.choose(buttons));
        // The 12 frames at the end belong to the move: they keep the next tap from counting as the
        // second half of this one.
        note("touch down 1", place.x, place.y, "\nframes 1\ntouch up 1", place.x, place.y, "\nframes 12");
        m_game->touch(engine::TouchPhase::Began, 1, place.x, place.y);
        m_game->frames(1);
        m_game->touch(engine::TouchPhase::Ended, 1, place.x, place.y);
        m_game->frames(12);
    }

    void twoFingers()
    {
        const float x1 = x(), y1 = y(), x2 = x(), y2 = y();
        // Finger 1 moves to its own point with x and y exchanged, which needs no further draw.
        // From 700, 100 it goes to 100, 700, far below where y() ever points.
        note("touch down 0", x1, y1, "\ntouch down 1", x2, y2, "\nframes 2\ntouch move 1", y2, x2,
             "\nframes 2\ntouch up 0", x1, y1, "\ntouch up 1", y2, x2, "\nframes 1");
        m_game->touch(engine::TouchPhase::Began, 0, x1, y1);
        m_game->touch(engine::TouchPhase::Began, 1, x2, y2);
        m_game->frames(2);
        m_game->touch(engine::TouchPhase::Moved, 1, y2, x2);
        m_game->frames(2);
        m_game->touch(engine::TouchPhase::Ended, 0, x1, y1);
        m_game->touch(engine::TouchPhase::Ended, 1, y2, x2);
        m_game->frames(1);
    }

    void pressBack()
    {
        note("key back");
        m_game->key("back");
    }

    void type()
    {
        // The doubled backslashes type a backslash and an n, not a line break. Text such as %d%s
        // would show wherever the game took it for a format.
        static constexpr const char* kTexts[] = {"a", "Brickhaven", "123456", "町\\n", "%d%s", "\\n", "🏠"};
        const char* text = kTexts[below(int(std::size(kTexts)))];
        note("type", text);
        m_game->type(text);
    }

    void goAway()
    {
        // From no time at all to 25 hours, so that an hour and a day can pass while the game is
        // away.
        constexpr int kSeconds[] = {0, 2, 10, 600, 4000, 90'000};
        const int seconds = kSeconds[below(int(std::size(kSeconds)))];
        note("background\nwait", seconds, "\nforeground");
        m_game->background();
        m_game->wait(seconds);
        m_game->foreground();
        m_game->frames(1);
    }

    void disturbLine()
    {
        static constexpr std::pair<const char*, standin::Fault> kFaults[] = {
            {"lose", {standin::Fault::LoseRequest}},    {"drop", {standin::Fault::LoseReply}},
            {"garbage", {standin::Fault::Garbage}},     {"cut", {standin::Fault::CutBody}},
            {"error", {standin::Fault::ErrorCode, 77}}, {"error", {standin::Fault::ErrorCode, 1010}},
            {"hangup", {standin::Fault::DropReply}},
        };
        // One time in four the line is slow instead of broken, by 1 to 50 seconds.
        if (below(4) == 0) {
            const double seconds = 1 + below(50);
            note("server delay \"\"", seconds);
            m_game->delayAnswer("", seconds);
            return;
        }
        const auto& [name, fault] = kFaults[below(int(std::size(kFaults)))];
        // Counts down to 0 inclusive, so the fault is set 1 to 4 times; in half the cases that
        // makes three or more.
        for (int times = below(4); times >= 0; --times) { // three in a row are told to the player
            // The number is noted only for faults that carry one, here the two error codes.
            note("server", name, "\"\"", fault.value ? std::to_string(fault.value) : "");
            m_game->server()->failNext("", fault);
        }
    }

    void buy()
    {
        const int id = 1 + below(100);
        note("host purchase data signature", id);
        setCristalKakinCpp("data", "signature", id);
        m_game->frames(1);
    }

    // Where chance alone seldom leads.
    void openWindow()
    {
        static constexpr const char* kWays[][2] = {
            {"Button_Menu", "Button_Gasha"},     {"Button_Menu", "Button_Premium"},
            {"Button_Menu", "Button_Design"},    {"Button_Menu", "Button_Strage"},
            {"Button_Menu", "Button_Present"},   {"Button_Social", "Button_Friend"},
            {"Button_Social", "Button_Message"}, {"Button_Event", "Tab_gift"},
        };
        // The first button opens what holds the second, so the order counts and the frames between
        // let it open. A button that is not there is passed over, and the second is tried all the
        // same.
        for (const char* button : kWays[below(int(std::size(kWays)))]) {
            note("tap", button, "\nframes 15");
            m_game->tap(button);
            m_game->frames(15);
        }
    }

    // The inner draw comes first: one pause in six may last up to 300 frames, the others up to 30.
    void pause() { wait(1 + below(below(6) == 0 ? 300 : 30)); }

    void wait(int frames)
    {
        note("frames", frames);
        m_game->frames(frames);
    }

    // ---- afterwards ----

    bool answers(gameScene& town)
    {
        // The state is kept before the tap because the menu may be open already; then the town
        // answers by closing it. On a visit a dialog has to show instead. Either way the town is
        // left with what the tap opened or closed.
        const bool open = town.menuOpen;
        m_game->frames(30);
        m_game->tap(town.isVisit() ? "Button_Fri_question" : "Button_Menu");
        m_game->frames(10);
        return town.isVisit() ? mynetdata->dialog_count > 0 : town.menuOpen != open;
    }

    void leaveSomething()
    {
        const auto buttons = m_hand.buttons();
        std::vector<engine::Node*> ways;
        for (engine::Node* button : buttons) {
            // Without their first letter the words fit both Cancel and cancel, Close and close. A
            // button that fits two of them is listed twice and drawn twice as often.
            for (const char* way : {"ancel", "lose", "Ok", "_ok", "return"}) {
                if (button->name().find(way) != std::string::npos) {
                    ways.push_back(button);
                }
            }
        }
        // One time in five the ways out are passed over, so that one which leads nowhere can't
        // hold the player for good.
        if (!ways.empty() && below(5)) {
            engine::Node& way = *ways[std::size_t(below(int(ways.size())))];
            tap(RandomHand::middle(way), std::string(way.name()));
            return;
        }
        if (!buttons.empty() && below(2)) {
            tapButton();
        } else {
            tapAnywhere();
        }
    }

    RandomHand m_hand;
    std::string m_town, m_folder;
    std::unique_ptr<standin::Driver> m_game;
};

class RandomPlayers : public testing::TestWithParam<const char*>
{
};

TEST_P(RandomPlayers, AlwaysGetBackToTheTown)
{
    const char* wanted = std::getenv("PLAY_TOWN");
    // The comparison is with a std::string, as two char pointers would compare addresses and not
    // text.
    if (wanted && GetParam() != std::string(wanted)) {
        GTEST_SKIP();
    }
    const long seed = setting("PLAY_SEED", 1), seconds = setting("PLAY_SECONDS", 0);
    // The process id keeps test programs that run side by side out of each other's folders.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("brickhaven-player-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    {
        // The block ends the player, and with it the driver, before the folder is removed.
        RandomPlayer player(seed, GetParam(), folder);
        // ADD_FAILURE lets the test go on, so whoever calls this has to break off the rounds.
        const auto failed = [&](const std::string& what) {
            player.game().shot("stuck.png");
            ADD_FAILURE() << what << "seed " << seed << " (stuck.png):\n" << player.lastMoves();
        };
        // The clock is read between rounds, so a timed run finishes the round it is in. Without it
        // there are 3 rounds of 150 moves.
        for (int round = 0; seconds ? std::chrono::steady_clock::now() < end : round < kRounds; ++round) {
            for (int i = 0; i < kMoves; ++i) {
                player.move();
            }
            // This falls on rounds 2, 5, 8 and so on; in a run of three rounds that is the last
            // one.
            if (round % 3 == 2) {
                player.startAnew();
            }
            // Must come before the comparison, which needs a town that is back in play.
            if (!player.comesBack()) {
                failed("stuck, ");
                break;
            }
            if (const std::string differences = player.differsFromServer(); !differences.empty()) {
                failed(differences);
                break;
            }
        }
        if (seconds) {
            player.printPlaces();
        }
    }
    // With an error code a folder that can't be removed throws nothing and does not fail the test.
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
}

// The name of the town becomes the end of the test's name, so it may hold only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(Towns, RandomPlayers, testing::Values("new", "small", "full"),
                         [](const auto& town) { return std::string(town.param); });

} // namespace
