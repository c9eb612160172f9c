#include "net/game.h"

#include "game/refused.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "scene/game_scene.h"
#include "scene/loading_screen.h"
#include "scene/steps.h"
#include "scene/tutorial.h"
#include "start/login.h"
#include "widgets/activity_indicator.h"

// --- the game queue ---

void freeTitle()
{
    if (gameLogin* title = gameLogin::sharedLoginScene()) {
        title->login_state = LOGIN_IDLE;
    }
}

// Citizens hear of what was done, at once when nothing else waits: the town may be left then.
void requestGranted(const std::string& api, const Price& price)
{
    deedAnswered(api);
    if (bringsItems(price) && price.handler > mydata->storage_seen_by) { // the mark comes with them
        keepStorageMark(2);
    }
    gameScene* town = gameScene::sharedGameScene();
    if (!town) {
        return;
    }
    for (const auto& [action, times] : price.actions) {
        town->checkMissionAction(action.first, action.second, times);
    }
    if (picoobj.empty()) {
        town->checkSendMissionAction(true);
    }
}

void masterDataCame()
{
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->scheduleUpdate();
    }
}

// --- the menu queue ---

engine::Node* showWaiting(engine::Node& window)
{
    constexpr int kIndicatorTag = 500;
    return window.add(TSActivityIndicator::create(true, 0), Z_WAITING, kIndicatorTag);
}

void endWaiting(engine::Node& shown)
{
    static_cast<TSActivityIndicator&>(shown).close();
}

void visitBegins()
{
    startLoading(LOADING_VISIT);
}
