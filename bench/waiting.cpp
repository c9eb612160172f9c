/*
 * Times how long a player waits when the server answers over a line with a set round trip. A run
 * of measure() opens the line, points http_proxy at it and starts the game twice on one data
 * folder: first with the folder empty, then with what the first game left there. The second game
 * goes on to the friend window, the paid deeds and a list asked for behind more deeds. The results
 * are matched to the goals purely by the order in which they are told.
 */
#include "bench.h"
#include "phone_line.h"

#include "engine/http.h"
#include "net/connection.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"

#include <array>
#include <cstdlib>
#include <filesystem>

// How long a player waits for answers that come from afar.

namespace {

constexpr int kTownStep = 112; // frame_step: the loading screen is gone
constexpr int kDeeds = 20, kCoinsEach = 3000;

class Wait
{
public:
    double seconds() const { return std::chrono::duration<double>(Clock::now() - m_began).count(); }

private:
    using Clock = std::chrono::steady_clock;
    Clock::time_point m_began = Clock::now();
};

bool inTown()
{
    return gameScene::sharedGameScene() && mydata->frame_step >= kTownStep;
}

// From the tap on the title to the town.
double start(standin::Driver& game)
{
    game.until([&] { return game.find("Button_Login2") != nullptr; });
    game.frames(30);
    const Wait wait;
    while (!game.tap("Button_Login2")) { // people who walk by may take it
        game.frames(3);
    }
    // Either the town or the terms may come first, so both end this wait, and the next line finds
    // out which it was.
    game.until([&] { return inTown() || game.find("Button_check"); });
    if (!inTown()) { // the terms
        game.tap("Button_check");
        game.tap("Button_dialog_ok");
        game.until(inTown);
    }
    return wait.seconds();
}

// Until the last answer; what moves on the screen afterwards is no waiting.
template <class Open> double untilComplete(standin::Driver& game, Open open)
{
    const Wait wait;
    open();
    double last = 0;
    int quiet = 0;
    // The end is accepted after eleven quiet checks in a row, because one answer may set off the
    // next request. Those checks are not counted: last keeps the time of the latest check that
    // still found something asked, and stays 0 if nothing ever was.
    game.until([&] {
        const bool asks = engine::http().underWay() > 0 || !picoobj.empty() || !menu_picoobj.empty();
        quiet = asks ? 0 : quiet + 1;
        last = asks ? wait.seconds() : last;
        return quiet > 10;
    });
    return last;
}

// Seconds; the goals are for each row of the table.
void measure(int roundTrip, const std::array<double, 5>& goals)
{
    // Declared before the games, so that the line outlives both of them.
    const PhoneLine line{std::chrono::milliseconds(roundTrip)};
    setenv("http_proxy", line.address().c_str(), 1);
    unsetenv("no_proxy");
    const std::string folder = std::filesystem::temp_directory_path() / "brickhaven-bench-line";
    std::filesystem::remove_all(folder);
    const standin::DriverOptions options{
        .realTime = true, .lang = "en", .date = "2016-11-01 12:00:00", .dataDir = folder};
    // The lambda keeps its own row, which moves on with each call. Goals has five entries, so a
    // sixth call would read past its end.
    auto tell = [&, row = 0](const std::string& what, double seconds) mutable {
        bench::limit(std::to_string(roundTrip) + " ms away: " + what, seconds, goals[row++], "s");
    };
    {
        // The inner block ends this game before the second one opens the same folder.
        standin::Driver game(options);
        tell("first start", start(game));
        standin::enterTown(game);
        game.settle();
    }
    {
        standin::Driver game(options);
        tell("second start", start(game));
        standin::enterTown(game);
        game.until([] { return gameScene::sharedGameScene()->takesMenuTap(); });
        game.frames(60);
        game.settle();

        gameScene& town = *gameScene::sharedGameScene();
        tell("friend window", untilComplete(game, [&] { town.button_friend_Action(); }));
        const auto buy = [] {
            for (int i = 0; i < kDeeds; ++i) {
                game_cont->exchange_item(5, 1, Price{.coins = kCoinsEach});
            }
        };
        tell("20 paid deeds", untilComplete(game, buy));
        buy();
        game.frames(1);
        const Wait wait;
        connection window;
        window.friend_list();
        // Watches menu_picoobj alone; whatever is left in picoobj does not lengthen this wait.
        game.until([] { return menu_picoobj.empty(); });
        tell("a list behind 20 deeds", wait.seconds());
    }
    std::filesystem::remove_all(folder);
}

} // namespace

BENCH(phone_line_80)
{
    measure(80, {6.6, 2, 1.2, 3, 0.4});
}

BENCH_ON_REQUEST(phone_line_30)
{
    measure(30, {4.6, 1.5, 0.8, 2, 0.3});
}

BENCH_ON_REQUEST(phone_line_200)
{
    measure(200, {11, 3, 2.2, 6, 0.7});
}
