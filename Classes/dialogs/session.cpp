// The connection, the way back to the title, the end of the game.
#include "records/session.h"
#include "dialogs/kinds.h"
#include "engine/director.h"
#include "engine/timers.h"
#include "menus/options.h"
#include "menus/profile.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/lessons.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "scene/game_scene.h"
#include "shop/gacha_main.h"
#include "start/download.h"
#include "start/login.h"

namespace {

constexpr float kTitleFadeSeconds = 1.0f;
constexpr float kLongestSilence = 10; // seconds; then the line is dead
constexpr const char *kLastDeeds = "last deeds", *kQuitting = "quitting";

void openTitle()
{
    engine::director().replace(gameLogin::createScene(), kTitleFadeSeconds);
}

void closeGacha()
{
    if (gachaMain* gacha = gachaMain::sharedgachaMain()) { // its scene lies over the town's
        gacha->close_scene();
    }
}

void leaveForTitle()
{
    connection::clearQueues();
    closeGacha();
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->stopTimer(kLastDeeds);
        town->unscheduleUpdate();
        town->clearGameData(true);
    }
    openTitle();
}

void endGame()
{
    engine::director().end();
}

bool deedsWait()
{
    const bool starting = mynetdata->friend_visit_flag == LOADING_OWN && !mydata->townStands();
    return !starting && connection::get_picoobjSize() + connection::get_picomenuobjSize() > 0;
}

// What still waits for the server goes there first, also from a town that a failed visit has left half
// loaded. A line that fails meanwhile asks as always.
void leaveWhenSent(void (*leave)())
{
    mydata->title_return_pending = TITLE_RETURN_RAISED;
    gameScene* town = gameScene::sharedGameScene();
    if (!town || !deedsWait()) {
        leave();
        return;
    }
    if (engine::isScheduled(town, kLastDeeds)) {
        return;
    }
    closeGacha(); // under it the town's timers rest
    connection::freeQueues();
    town->scheduleUpdate();
    town->every(0, kLastDeeds, [=, silence = 0.0f, heard = mynetdata->request_id](float seconds) mutable {
        const bool asks = mynetdata->game_state == CONNECT_ERROR; // whether to send it again
        silence = heard == mynetdata->request_id && !asks ? silence + seconds : 0;
        heard = mynetdata->request_id;
        if (silence > kLongestSilence || !deedsWait()) {
            leave();
            return;
        }
        game_cont->game_update();
        town->busy_elsewhere = true;
    });
}

void restartLogin()
{
    connection::freeQueues();
    if (gameLogin* title = gameLogin::sharedLoginScene()) {
        title->login_state = LOGIN_IDLE;
    }
}

// A word that the server refused would be refused for ever.
void dropRefusedProfile(int error)
{
    if (error == kRefusedWord && !picoobj.empty() && gameProfile::refused(picoobj.front().api)) {
        connection::dropRefusedRequest();
    }
}

} // namespace

// In the town the failed request still heads the queue and goes out again.
int retryRequest(gameDialog& dialog)
{
    if (dialog.m_menuQueueError == 1) {
        return SE_DECIDE; // the queues are free already
    }
    if (cont) {
        restartLogin();
    } else if (game_cont) {
        dropRefusedProfile(dialog.m_buildObjectID);
        connection::freeQueues();
    }
    return SE_DECIDE;
}

// Back to the title, which on the title itself means its beginning. Who was about to quit does so.
static void startOver()
{
    gameScene* town = gameScene::sharedGameScene();
    if (cont) {
        connection::json_clear();
        restartLogin();
    } else if (town && engine::isScheduled(town, kQuitting)) {
        endGame();
    } else if (game_cont) {
        leaveForTitle();
    }
}

void giveUpRequest(gameDialog& dialog)
{
    dialog.close();
    const bool town = !cont && game_cont;
    const bool refused = town && dialog.m_buildObjectID > 0 && !picoobj.empty();
    const bool receipt = refused && picoobj.front().api == "cristal_buy"; // stays for the next start
    if (refused) {
        connection::dropRefusedRequest();
    }
    if (!receipt) {
        DialogCount::forgetAll();
        if (refused || (town && dialog.m_menuQueueError == 1)) { // the town's line may be sound
            leaveWhenSent(leaveForTitle);
        } else {
            startOver();
        }
    }
    playSound(SE_CANCEL);
}

int retryDownload(gameDialog&)
{
    if (gameDownload* download = gameDownload::sharedDownloadScene()) {
        download->dl_test();
    }
    return SE_DECIDE;
}

void giveUpDownload(gameDialog&)
{
    connection::clearQueues();
    openTitle();
}

int takeScreenshot(gameDialog&)
{
    if (gameScene* town = gameScene::sharedGameScene()) {
        mydata->scene_mode = SCENE_PLAY;
        town->capture();
    }
    return SE_DECIDE;
}

// The scene's mode tells which of the options was tapped.
int toggleOption(gameDialog& dialog)
{
    bool* option = mydata->scene_mode == SCENE_OPTION_BOARD    ? &mynetdata->flg_bbs_write_friend_only
                   : mydata->scene_mode == SCENE_OPTION_SEARCH ? &mynetdata->flg_free_search
                                                               : nullptr;
    if (option) {
        *option = !*option;
        if (gameOption* window = gameOption::sharedGameOption()) {
            window->setOptionList();
        }
    }
    keepOption(dialog);
    return SE_DECIDE;
}

int keepOption(gameDialog&)
{
    if (mydata->scene_mode == SCENE_OPTION_BOARD || mydata->scene_mode == SCENE_OPTION_SEARCH) {
        mydata->scene_mode = SCENE_PLAY;
    }
    return SE_CANCEL;
}

int backToTitle(gameDialog&)
{
    leaveWhenSent(leaveForTitle);
    return SE_DECIDE;
}

int quitGame(gameDialog&)
{
    leaveWhenSent(endGame);
    if (gameScene* town = gameScene::sharedGameScene()) { // a slow line doesn't hold him either
        town->once(kLongestSilence, kQuitting, endGame);
    }
    return SE_DECIDE;
}

int maintenanceRead(gameDialog&)
{
    startOver();
    return SE_DECIDE;
}

void quitForMaintenance(gameDialog& dialog)
{
    dialog.close();
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->unscheduleUpdate();
    }
    engine::director().end();
}

int productionChanged(gameDialog&)
{
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->tutorial_check(lesson().waits == FOR_PRODUCT);
    }
    return SE_DECIDE;
}
