#include "standin/desktop/way_in.h"

#include "menus/news.h"
#include "records/build_object.h"
#include "records/lessons.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"

#include <algorithm>

namespace standin {
namespace {

constexpr int kTownStep = 112; // frame_step: the loading screen is gone, and the town has found no fault
constexpr int kTapPause = 11;  // frames; the title ignores taps that follow sooner
constexpr int kMostTries = 2000;

bool inTown()
{
    return gameScene::sharedGameScene() && mydata->frame_step >= kTownStep;
}

// The month's calendar goes once today's reward was seen.
void closeBonus(Driver& driver)
{
    if (driver.find("Button_dialog_ok") && driver.tap("Button_dialog_ok")) {
        driver.tap("Button_dialog_close");
    }
}

bool pastBonus()
{
    return mynetdata->popup_check < 0 || mynetdata->popup_check > START_BONUS_OPEN;
}

// The start has shown all it has to show, or waits for the player to answer something else.
bool pastNotices()
{
    const int start = mynetdata->popup_check;
    return start < 0 || start >= START_MODE_MAX ||
           mynetdata->dialog_count > (gameNotification::sharedGameNotification() ? 1 : 0); // counts itself
}

// The terms come once, with a box to tick.
void agree(Driver& driver)
{
    if (driver.find("Button_check") && driver.tap("Button_check")) {
        driver.tap("Button_dialog_ok");
    }
}

} // namespace

Answer enterTown(Driver& driver, bool closeNews)
{
    for (int i = 0; i < kMostTries && driver.running(); ++i) {
        if (inTown() && mydata->title_return_pending != 0) {
            return Answer::error("the town leads back to the title");
        }
        if (inTown() && pastBonus() && (!closeNews || pastNotices())) {
            return {};
        }
        driver.frames(kTapPause);
        if (mydata && mydata->login_bonus_open > 0) {
            closeBonus(driver);
        }
        if (inTown()) { // awards and requests that the last run has reached are celebrated first
            driver.tap("Button_ok");
        }
        if (closeNews && gameNotification::sharedGameNotification()) {
            driver.tap("Button_close");
        }
        if (!gameScene::sharedGameScene()) {
            driver.tap("Button_Login2"); // people who walk by may take it
            agree(driver);
        }
    }
    return Answer::error("the town doesn't open");
}

// To the house that the lessons are about.
static void scrollBack(gameScene& town)
{
    const auto house = std::ranges::find(build_objects, 1, &Build_Object::object_id);
    if (house != build_objects.end() && town.isFreeOf(BLOCK_LIST | BLOCK_DIALOG)) {
        town.build_view_adjust((*house)->grid_x, (*house)->grid_y);
    }
}

void followGuide(Driver& driver)
{
    const gameScene& town = *gameScene::sharedGameScene();
    const auto middle = [](Cell cell) { return screenPointOf(cell) + engine::Vec2{0, 25}; };
    if (mynetdata->dialog_count > 0) {
        driver.tap("Button_dialog_ok");
    } else if (town.fieldLayer->child(TAG_TARGET_MARK)->visible()) {
        const auto house = std::ranges::find(build_objects, 1, &Build_Object::object_id);
        const Cell target = lesson().target;
        const engine::Vec2 from = middle({(*house)->grid_x, (*house)->grid_y});
        const engine::Vec2 to = middle({target.x + 1, target.y}); // a near miss counts
        driver.drag(from.x, from.y, to.x, to.y, 10);
    } else if (town.tutorialArrow->visible()) {
        const engine::Vec2 tip = town.tutorialArrow->position();
        driver.tap(tip.x, tip.y - 35);
        scrollBack(*gameScene::sharedGameScene());
    }
    driver.frames(20);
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
