#include "bench.h"

#include "engine/loop.h"
#include "engine/view.h"
#include "records/scene_data.h"
#include "scene/game_scene.h"
#include "shop/gacha_main.h"
#include "standin/desktop/way_in.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include <malloc.h>

namespace {

constexpr double kFrame = 1.0 / 30;
constexpr int kSecond = 30, kCardFrames = 700; // frames
constexpr int kMostSteps = 12;                 // out of a window
constexpr int kDraws = 2;

constexpr const char* kPanels[] = {"Button_Menu", "Button_Social"};
constexpr const char* kWindows[] = {
    "Button_Build",   "Button_Design",    "Button_Strage", "Button_Land",   "Button_Option",
    "Button_Premium", "Button_Present",   "Button_News",   "Button_Friend", "Button_Ranking",
    "Button_Message", "Button_Mission",   "Button_Raid",   "Button_Event",  "Button_Profile_dummy",
    "Button_clystal", "Button_ScreenShot"};
constexpr const char* kWaysOut[] = {"Button_dialog_shortcut", "Button_dialog_cancel", "Button_dialog_ok",
                                    "Button_ok", "Button_close"};

// The sum of what is allocated in malloc's arenas and what it has mapped directly, as large blocks
// are counted only in the second. Megabytes here are millions of bytes.
double heapInUse()
{
    const struct mallinfo2 heap = mallinfo2();
    return double(heap.uordblks + heap.hblkhd) / 1e6;
}

// The order of the tests matters: the scene is asked only once the draw screen is gone and the
// mode is play. The point asked about is the one where the drags begin.
bool inTown()
{
    return !gachaMain::sharedgachaMain() && mydata->scene_mode == SCENE_PLAY &&
           gameScene::sharedGameScene()->blocks() == 0 && gameScene::sharedGameScene()->isTownAt(400, 240);
}

// Each round tries the back key first and taps a button only if that didn't help. After twelve
// rounds it returns, whatever is on the screen.
void backToTown(standin::Driver& game)
{
    for (int i = 0; i < kMostSteps && !inTown(); ++i) {
        game.key("back");
        game.frames(kSecond);
        if (!inTown()) {
            // Used for its early stop: the first button that answers ends the search, so one round
            // taps at most one of them with success.
            std::any_of(std::begin(kWaysOut), std::end(kWaysOut),
                        [&](const char* way) { return bool(game.tap(way)); });
            game.frames(kSecond);
        }
    }
}

// The window's button may sit on the town screen or in a panel, so it is tried directly, then
// again after each panel is opened. If none helps, the driver's last answer is printed and the run
// goes on.
void open(standin::Driver& game, const char* window)
{
    standin::Answer reached = game.tap(window);
    for (const char* panel : kPanels) {
        if (!reached) {
            game.tap(panel);
            game.frames(kSecond);
            reached = game.tap(window);
        }
    }
    if (!reached) {
        std::printf("%s\n", reached.text.c_str());
    }
    game.settle();
    game.frames(2 * kSecond);
}

void draw(standin::Driver& game)
{
    game.tap("Button_ren_crystal");
    game.frames(kSecond);
    game.tap("Button_gacha");
    game.settle();
    game.frames(10 * kSecond);
    game.tap("Button_skip");
    game.frames(kCardFrames);
    game.tap("Button_ok");
    game.frames(kSecond);
}

// Over the whole map: along its upper edge, then down and back along the lower one.
double slowestFrameOfDrag(standin::Driver& game)
{
    constexpr engine::Vec2 kMiddle{400, 240};
    // A swipe is 5 steps of 40, so 200 along an axis. The finger thus goes 12 * 200 = 2400 right
    // and up, 4800 left, 2400 down and 4800 right.
    constexpr struct
    {
        engine::Vec2 step; // a frame
        int swipes;
    } kWay[] = {{{40, -40}, 12}, {{-40, 0}, 24}, {{0, 40}, 12}, {{40, 0}, 24}};
    constexpr int kSteps = 5;
    double slowest = 0;
    // The clock runs around the frame alone; the touch is handed over before it starts, and the
    // frames spent in backToTown() don't count either.
    const auto move = [&](engine::TouchPhase phase, engine::Vec2 place) {
        game.touch(phase, 0, place.x, place.y);
        const double before = bench::workOfThisThread();
        engine::frame(kFrame);
        slowest = std::max(slowest, bench::workOfThisThread() - before);
    };
    for (const auto& [step, swipes] : kWay) {
        for (int i = 0; i < swipes; ++i) {
            backToTown(game); // the finger collects coins, and a mission may be done
            move(engine::TouchPhase::Began, kMiddle);
            for (int k = 1; k <= kSteps; ++k) {
                move(engine::TouchPhase::Moved, kMiddle + step * float(k));
            }
            move(engine::TouchPhase::Ended, kMiddle + step * float(kSteps));
        }
    }
    return slowest;
}

} // namespace

BENCH(start_drag)
{
    standin::Driver game({.drawnEach = 30, .town = "full"});
    standin::enterTown(game);
    game.settle();
    game.frames(2 * kSecond);
    backToTown(game);
    bench::limit("full town, slowest frame while dragging it", slowestFrameOfDrag(game), 50);
}

BENCH(start_memory)
{
    setenv("LP_NUM_THREADS", "0", 1); // else drawing in software keeps textures that are gone
    standin::Driver game({.drawnEach = 30, .town = "full"});
    standin::enterTown(game);
    game.settle();
    game.frames(2 * kSecond);
    bench::limit("full town, heap in use", heapInUse(), 130, "MB");
    backToTown(game);
    for (const char* window : kWindows) {
        open(game, window);
        backToTown(game);
    }
    // The draws start from this window, which is why there is no way back to the town before them.
    open(game, "Button_Gasha");
    for (int i = 0; i < kDraws; ++i) {
        draw(game);
    }
    backToTown(game);
    bench::limit("  after all windows and two draws", heapInUse(), 160, "MB");
    engine::view().close();
    bench::limit("  of it without pictures on the GPU", heapInUse(), 45, "MB");
}
