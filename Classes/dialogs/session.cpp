// The connection, the way back to the title, the end of the game.
#include "records/session.h"
#include "dialogs/kinds.h"
#include "engine/director.h"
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
constexpr const char* kLastDeeds = "last deeds";

void openTitle()
{
    engine::director().replace(gameLogin::createScene(), kTitleFadeSeconds);
}

void leaveTown()
{
    if (gachaMain* gacha = gachaMain::sharedgachaMain()) { // its scene lies over the town's
        gacha->close_scene();
    }
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->stopTimer(kLastDeeds);
        town->unscheduleUpdate();
        town->clearGameData(true);
    }
    openTitle();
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

// Back to the title, which on the title itself means its beginning.
static void startOver()
{
    if (cont) {
        connection::json_clear();
        restartLogin();
    } else if (game_cont) {
        connection::clearQueues();
        leaveTown();
    }
}

void giveUpRequest(gameDialog& dialog)
{
    dialog.close();
    if (!cont && game_cont && dialog.m_buildObjectID > 0 && !picoobj.empty() &&
        picoobj.front().api == "cristal_buy") {
        connection::dropRefusedRequest(); // the receipt stays for the next start
        playSound(SE_CANCEL);
        return;
    }
    DialogCount::forgetAll();
    startOver();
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

// What still waits for the server goes there first.
int backToTitle(gameDialog&)
{
    const auto isWaiting = [] {
        return connection::get_picoobjSize() + connection::get_picomenuobjSize() > 0;
    };
    const auto leave = [] {
        connection::clearQueues();
        leaveTown();
    };
    mydata->title_return_pending = TITLE_RETURN_RAISED;
    gameScene* town = gameScene::sharedGameScene();
    if (!town || !isWaiting()) {
        leave();
        return SE_DECIDE;
    }
    town->scheduleUpdate(); // sends it
    town->busy_elsewhere = true;
    town->every(0, kLastDeeds, [=](float) {
        if (!isWaiting()) {
            leave();
        }
    });
    return SE_DECIDE;
}

int quitGame(gameDialog&)
{
    engine::director().end();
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
