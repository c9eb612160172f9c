#include "standin/desktop/way_in.h"

#include "scene/game_scene.h"
#include "shell/scene_data.h"
#include "shell/session.h"

namespace standin {
namespace {

constexpr int kTownStep = 110; // frame_step: the loading screen is gone
constexpr int kTapPause = 11;  // frames; the title ignores taps that follow sooner
constexpr int kMostTries = 2000;

bool inTown()
{
    return gameScene::sharedGameScene() && mydata->frame_step >= kTownStep;
}

// The terms come once, with a box to tick.
void agree(Driver& driver)
{
    if (driver.find("Button_check") && driver.tap("Button_check")) {
        driver.tap("Button_dialog_ok");
    }
}

} // namespace

Answer enterTown(Driver& driver)
{
    for (int i = 0; i < kMostTries && driver.running(); ++i) {
        if (inTown()) {
            return {};
        }
        driver.frames(kTapPause);
        if (!gameScene::sharedGameScene()) {
            driver.tap("Button_Login2"); // people who walk by may take it
            agree(driver);
        }
    }
    return Answer::error("the town doesn't open");
}

void leaveTown(Driver& driver)
{
    if (gameScene* town = gameScene::sharedGameScene(); town && mynetdata) {
        town->unscheduleUpdate();
        town->clearGameData(true);
        engine::director().replace(engine::make<engine::Scene>());
        driver.frames(2);
    }
}

} // namespace standin
