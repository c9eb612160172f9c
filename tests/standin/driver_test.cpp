/*
 * Tests the driver that the other tests and the desktop program steer the game with: finding
 * nodes, tapping, moving the clock and waiting for answers. The fixture sends text commands to a
 * small scene with scripted HTTP, so a test decides when an answer arrives. The last two tests
 * leave the fixture and use the built-in server and the real program.
 */
#include "engine/button.h"
#include "engine/http.h"
#include "engine/platform.h"
#include "folders.h"
#include "standin/desktop/commands.h"

#include <gtest/gtest.h>

#include <sys/stat.h>
#include <sys/wait.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <sstream>

namespace {

using engine::make;

// Two windows with a button of the same name, the second behind a shield.
class DriverTest : public testing::Test
{
protected:
    DriverTest()
    {
        auto layer = make<engine::Layer>();
        m_layer = layer;
        engine::director().replace(engine::Scene::with(layer));
        for (int i = 0; i < 2; ++i) {
            auto window = layer->add(make<engine::Node>(), i, i ? "front" : "back");
            auto button = window->add(make<engine::Button>(), 0, "ok");
            // The buttons get the tags 10 and 11 and stand at x 200 and 500. A click appends the
            // button's index, so m_clicked records which were hit and in what order.
            button->setTag(10 + i);
            button->setSize({100, 50});
            button->setPosition(200 + 300 * float(i), 200);
            button->setTitle(i ? "two\nlines" : "one");
            button->onClick([this, i](engine::Widget&) { m_clicked += std::to_string(i); });
        }
        game.frames(1);
    }
    std::string run(const std::string& line)
    {
        std::ostringstream out;
        // Whatever the command writes to the stream itself comes before the answer it returns.
        out << standin::runCommand(game, line, out);
        return out.str();
    }

    // Must be declared before the driver, which is built from it; members are initialised in the
    // order of declaration.
    std::shared_ptr<standin::ScriptedHttp> net = std::make_shared<standin::ScriptedHttp>();
    standin::Driver game{{.http = net}};
    engine::Node* m_layer = nullptr;
    std::string m_clicked;
};

TEST_F(DriverTest, FindsNodesByPath)
{
    // A bare name finds the first match, indexes count from 1 and # looks for a tag. Line breaks
    // are printed escaped, which keeps an answer on one line.
    EXPECT_EQ(run("text ok"), "ok one");
    EXPECT_EQ(run("text front/ok"), "ok two\\nlines");
    EXPECT_EQ(run("text ok[2]"), "ok two\\nlines");
    EXPECT_EQ(run("text #11"), "ok two\\nlines");
    EXPECT_EQ(run("text ok[3]"), "error ok[3] is not found");
    EXPECT_EQ(run("text front"), "error front has no text");
}

TEST_F(DriverTest, TapsWhatAFingerCanReach)
{
    EXPECT_EQ(run("tap ok"), "ok ok");
    EXPECT_EQ(run("tap 500 200"), "ok ok");
    EXPECT_EQ(m_clicked, "01");

    auto* back = game.find<engine::Button>("back/ok");
    back->setEnabled(false);
    EXPECT_EQ(run("tap back/ok"), "error back/ok is disabled");
    EXPECT_EQ(run("tap ok"), "ok ok") << "the other one can be reached";
    back->setEnabled(true);
    back->parent()->setVisible(false);
    EXPECT_EQ(run("tap back/ok"), "error back/ok is hidden");
    back->parent()->setVisible(true);

    // Lies above both windows and reaches from x 0 to 400, so it covers the button at 200 and
    // leaves the one at 500 free.
    auto shield = m_layer->add(make<engine::Panel>(), 5, "shield");
    shield->setSize({400, 480});
    shield->setAnchor(0, 0);
    shield->setTouchable(true);
    EXPECT_EQ(run("tap back/ok"), "error back/ok is covered");
    EXPECT_EQ(run("tap front/ok"), "error refused: it is half of a double tap");
    game.frames(11);
    EXPECT_EQ(run("tap front/ok"), "ok ok");
    // Only the four accepted taps have clicked: first 0, then 1 three times.
    EXPECT_EQ(m_clicked, "0111");
}

TEST_F(DriverTest, TimeMovesByFramesAndWaitAlone)
{
    int64_t start = engine::nowMillis();
    EXPECT_EQ(engine::localTime(start / 1000).tm_hour, 12);
    run("frames 30");
    // Thirty frames make exactly one second. The equality can be strict because the time the
    // machine really spends isn't counted.
    EXPECT_EQ(engine::nowMillis() - start, 1000);
    run("wait 2.5");
    EXPECT_EQ(engine::nowMillis() - start, 3500);
}

TEST_F(DriverTest, SettlesWhenTheLastAnswerIsThere)
{
    int answers = 0;
    engine::http().send({.url = "a"}, [&](const engine::HttpResponse&) {
        // Sent from within the first answer, so settle has to go on until the whole chain has
        // ended and not stop after one reply.
        engine::http().send({.url = "b"},
                            [&](const engine::HttpResponse& second) { answers = second.status; });
    });
    EXPECT_EQ(run("settle 2"), "error time is over");
    net->answer("{}");
    net->answer(standin::ScriptedHttp::text("no", 404));
    EXPECT_EQ(run("settle"), "ok");
    EXPECT_EQ(answers, 404);
    // The settle that ran out of time neither dropped the first request nor sent it again.
    EXPECT_EQ(net->requests().size(), 2u);
}

TEST_F(DriverTest, WrongCommandsAreRefused)
{
    for (const char* line :
         {"jump", "frames", "frames x", "tap", "drag 1 2 3", "touch sideways 0 1 1", "key volume",
          "host answer noSuchMethod 1", "host picture /nowhere/a.png", "server off", "shot /nowhere/a.png"}) {
        EXPECT_TRUE(run(line).starts_with("error ")) << line;
    }
}

// The real transport under the game's clock: order and delays don't depend on the machine.
TEST(TimedAnswers, ArriveInTheOrderOfTheRequestsUnlessDelayed)
{
    standin::Driver game;
    std::string order;
    game.delayAnswer("slow", 1.0);
    // Kept in a string because it is needed again after the server has stopped.
    std::string base = game.server()->configUrl();
    for (const char* tag : {"slow", "1", "2", "3"}) {
        engine::http().send({.url = base + "config?version=10301&os=Android", .tag = tag},
                            [&order, tag](const engine::HttpResponse& r) { order += r.success ? tag : "x"; });
    }
    game.frames(1);
    // One frame brings the three prompt answers in order; the slow one was asked for first but
    // needs another second, or 30 frames.
    EXPECT_EQ(order, "123");
    game.frames(30);
    EXPECT_EQ(order, "123slow");

    game.server()->stop();
    engine::http().send({.url = base + "config"},
                        [&](const engine::HttpResponse& r) { order = r.success ? "" : "off"; });
    game.frames(1);
    EXPECT_EQ(order, "off");
}

TEST(Program, ATownIsPlayedByOneAtATime)
{
    const std::string town = testing::TempDir() + "town", lines = town + "-lines";
    const std::string play = BRICKHAVEN_RESOURCES "/../brickhaven-desktop --headless --data " + town;
    // Empty input lets the program end by itself. Its exit status is 2 while another one holds the
    // town and 0 when it is free.
    const auto ends = [&] { return WEXITSTATUS(std::system((play + " </dev/null").c_str())); };
    ASSERT_EQ(mkfifo(lines.c_str(), 0600), 0);
    // Opening a pipe for writing waits for a reader, so the program has to be started before the
    // stream below is opened.
    std::FILE* first = popen((play + " <" + lines).c_str(), "r");
    std::ofstream commands(lines);
    commands << "frames 1" << std::endl;
    std::fgetc(first); // it answers
    EXPECT_EQ(ends(), 2);
    // The end of input lets the first program finish; without it pclose() would wait forever.
    commands.close();
    EXPECT_EQ(pclose(first), 0);
    EXPECT_EQ(ends(), 0);
}

} // namespace
