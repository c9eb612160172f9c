/*
 * Brings a town to the screen, the player's own in steps and a friend's in one go. loadingFrame
 * drives it: for the own town it hands the count to gameinit and on to buildStep, then adds one
 * and deals with the waits. A visit and the way home skip the building steps and jump at
 * STEP_MENUS to a count near the end. buildStep and askForTown write to the same counter, so it
 * matters on which side of the added one they run.
 */
#include "engine/director.h"
#include "game/steps.h"
#include "net/connection.h"
#include "phone/bridges.h"
#include "records/catalogue.h"
#include "records/city_records.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/purchase.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/loading_screen.h"
#include "scene/shows.h"
#include "scene/steps.h"
#include "town/field.h"
#include "town/master_records.h"
#include "town/reply_town.h"

// The town is built over 110 frames under the loading screen; mydata->frame_step counts them. Steps jump
// ahead where nothing is left to do, and wait where an answer of the server is needed.

namespace {

// The own town runs from 0 to 11, then through 15, 45 and 98 to 110. A visit or the way home goes
// from 15 straight to 89.
enum Step : int {
    STEP_START = 0,
    STEP_HURRY = 5, // from here frames follow each other at once
    STEP_MASTER = 7,
    STEP_MASTER_HERE = 9,
    STEP_FIELD = 10,
    STEP_TIP = 11,
    STEP_MENUS = 15, // the town has been asked for
    STEP_RECORDS = 45,
    STEP_VISIT_READY = 89,
    STEP_VISIT_SITES = 90,
    STEP_TOWN_HERE = 99,
    STEP_FADE = 100,
    STEP_DONE = 110,
};

// The counter is raised before it is compared: from zero, 14 frames hold the step and the 15th
// asks for the master data.
constexpr int kWaitBeforeMaster = 15; // frames, for the loading screen to appear
constexpr double kHurriedInterval = 1.0 / 600;

// Purchases that the game did not live to see confirmed.
void resendPurchases()
{
    for (const Receipt& receipt : keptReceipts()) {
        game_cont->cristal_buy(receipt.signed_data, receipt.signature, receipt.charge_log_id);
    }
}

// Runs after the frame has added its one, so a count set here stands as written, unlike in
// buildStep. A visit still without its answer goes back to 14, and the next frame arrives here
// again.
void askForTown(gameScene& town)
{
    int& step = mydata->frame_step;
    switch (mynetdata->friend_visit_flag) {
    case LOADING_OWN:
        shown_town.background_id = 1;
        game_cont->user_get();
        game_cont->notification_get_check();
        break;
    case LOADING_VISIT: // asked for already
        if (mynetdata->friend_get) {
            town.gameinit(LOADING_VISIT, kLoadAll);
            mynetdata->friend_get = false;
            step = STEP_VISIT_READY;
        } else {
            --step;
        }
        break;
    case LOADING_HOME:
        mynetdata->friend_get = false;
        step = STEP_VISIT_READY;
        break;
    default:
        break;
    }
}

void layOutMap(gameScene& town)
{
    if (!town.isVisit()) {
        addMapTiles(town);
    }
    town.setGridAreaSiteCheck();
    if (mynetdata->friend_visit_flag < LOADING_HOME) {
        placeKeyObjects(town);
    }
    town.changeBG(shown_town.background_id);
    town.update_mission_button();

    // The town's data may have brought another language.
    const int before = LocalizedString::getSelectLungType();
    gLocalizedString.initLocalizedString(mynetdata->lang_type);
    // The language is set up in any case, but the texts are read again only if the selected type
    // has changed.
    if (LocalizedString::getSelectLungType() != before) {
        town.reloadMasterString();
        reloadGameDataString();
    }
}

// step is the count before the frame adds one, so a jump names the number before its goal: 14
// becomes 15 in the same frame. For the same reason --next repeats the step. Counts without a case
// build nothing.
void buildStep(gameScene& town, int step)
{
    int& next = mydata->frame_step; // the frame adds one to it
    switch (step) {
    case STEP_MASTER:
        if (++mynetdata->master_wait_count < kWaitBeforeMaster) {
            --next;
        } else {
            game_cont->get_master();
        }
        break;
    case STEP_FIELD:
        addFieldDecorations(town);
        break;
    case STEP_TIP:
        showLoadingTip(town);
        array_subb = masterRows("master_satisfaction_subcategory");
        next = STEP_MENUS - 1;
        break;
    case STEP_MENUS:
        addMenus(town);
        bindOpeners(town);
        addEffectPools(town);
        createGameData();
        readGoals();
        next = STEP_RECORDS - 1;
        break;
    case STEP_RECORDS:
        readMarket();
        town.changeBG(shown_town.background_id);
        // 97 becomes 98 in this frame; the next one tries 99, where loadingFrame waits for open
        // requests.
        next = STEP_TOWN_HERE - 2;
        break;
    case STEP_TOWN_HERE:
        layOutMap(town);
        break;
    default:
        break;
    }
}

// A visit and the way home find menus and records as they are.
void rebuildTown(gameScene& town, int mode)
{
    if (mode == LOADING_VISIT) {
        showVisitBar(town);
    } else {
        showOwnBar(town);
    }
    showLoadingTip(town);
    array_subb = masterRows("master_satisfaction_subcategory");
    layOutMap(town);
}

} // namespace

void loadingFrame(gameScene& town)
{
    int& step = mydata->frame_step;
    // From STEP_HURRY on, up to 600 frames a second are asked for. STEP_FADE brings back the
    // town's own pace, for a visit as well, since 89 leads through 100.
    if (step == STEP_HURRY) {
        engine::director().setFrameInterval(kHurriedInterval);
    } else if (step == STEP_FADE) {
        engine::director().setFrameInterval(kTownInterval);
    }
    if (mynetdata->friend_visit_flag == LOADING_OWN) {
        town.gameinit(LOADING_OWN, step);
    }
    town.loadingScreen.drift();
    ++step;

    // With requests open, the one just added is taken back, so the count rests at 8 or 98 while
    // game_update works on the queue. buildStep has no case for either number, so the wait builds
    // nothing twice.
    if ((step == STEP_MASTER_HERE || step == STEP_TOWN_HERE) && connection::get_picoobjSize() > 0) {
        --step;
        game_cont->game_update();
    }
    switch (step) {
    case STEP_MENUS:
        askForTown(town);
        break;
    case STEP_VISIT_SITES:
        if (mynetdata->friend_visit_flag != LOADING_OWN) {
            markSites();
            placeKeyObjects(town);
        }
        break;
    // Not reached while the count is held at 98, so the stamina is copied only when the queue is
    // empty.
    case STEP_TOWN_HERE:
        mynetdata->stamina_shown = mynetdata->stamina;
        break;
    default:
        break;
    }
    if (step >= STEP_DONE) {
        town.removeLoadingScreen();
        if (mynetdata->friend_visit_flag == LOADING_OWN) {
            resendPurchases(); // only now: what becomes of them stops no start
        }
        InAppPurchaseBridge::startPerchase(chargeAtStore());
    } else {
        showLoadingProgress(town);
    }
}

// The own town comes here in each loading frame, so only STEP_START and kLoadAll clear old state
// and shows; a reset at the counts between would undo what earlier steps have built. The mode then
// chooses between a single building step and the whole rebuilding.
void gameScene::gameinit(int mode, int step)
{
    overlay_synced = false;
    if (step == STEP_START) {
        mydata->reset();
    } else if (step == kLoadAll) {
        mydata->resetForVisit();
        leaveShows();
    }
    mydata->scene_mode = SCENE_PLAY;
    if (step == STEP_START || step == kLoadAll) {
        removeOrderProgressViewQueue(-1);
        removeShow(*this);
    }
    if (mode == LOADING_OWN) {
        buildStep(*this, step);
    } else {
        rebuildTown(*this, mode);
    }
}
