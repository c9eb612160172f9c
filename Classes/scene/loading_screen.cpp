/*
 * Puts up the loading screen, draws its progress and takes it down again, and can return the
 * session to where it was when a visit fails. mydata->frame_step drives both the percentage and
 * the fade-out, which is why a loading begins by setting it to 0. startLoading first copies the
 * values that cancelLoading puts back, so a cancel is only meaningful after a start.
 */
#include "scene/loading_screen.h"

#include "engine/director.h"
#include "engine/platform.h"
#include "records/list_records.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/steps.h"
#include "widgets/heights.h"

#include <algorithm>

namespace {

constexpr const char* kGuideMotions[] = {"motion_dl/speak", "motion_dl/sleep", "motion_dl/surprised"};
constexpr int kTownReady = 100, kFadePerStep = 25;

// There is room for one state: a second startLoading overwrites it, and cancelLoading then returns
// to what held just before the latest start.
struct
{
    StFriendData visit_friend;
    Loading friend_visit_flag = LOADING_OWN;
    int frame_step = 0;
} before;

} // namespace

void startLoading(Loading town)
{
    // Must come before the two assignments below, or the copy would hold the new values.
    before = {mynetdata->visit_friend, mynetdata->friend_visit_flag, mydata->frame_step};
    mydata->frame_step = 0;
    mynetdata->friend_visit_flag = town;
    if (gameScene* scene = gameScene::sharedGameScene()) {
        scene->game_loding_init();
    }
}

void cancelLoading()
{
    if (gameScene* scene = gameScene::sharedGameScene()) {
        scene->removeLoadingScreen();
    }
    mynetdata->visit_friend = before.visit_friend;
    mynetdata->friend_visit_flag = before.friend_visit_flag;
    mydata->frame_step = before.frame_step;
    engine::director().setFrameInterval(kTownInterval);
}

// The guide does something else each time; dialogs go on with the same.
void gameScene::game_loding_init()
{
    mynetdata->chara_motion = kGuideMotions[engine::random31() % std::size(kGuideMotions)];
    loadingScreen.show(*this, Z_LOADING, TAG_LOADING);
    loadingScreen.showMessage(localText("ls00324", "ローディング中なのじゃ"));
    showLoadingProgress(*this);
}

// The steps are its percents; then the town is ready and the screen fades.
void showLoadingProgress(gameScene& town)
{
    const int step = mydata->frame_step;
    town.loadingScreen.showPercent(std::min(step, kTownReady));
    // Up to step 100 the clamp keeps 255. After that each step takes off 25: step 104 gives 155,
    // step 110 gives 5, and from step 111 on it stays at 0.
    town.loadingScreen.setOpacity(std::clamp(255 - (step - kTownReady) * kFadePerStep, 0, 255));
}

void gameScene::removeLoadingScreen()
{
    loadingScreen.remove();
    engine::director().dropUnusedPictures();
}

void showLoadingTip(gameScene& town)
{
    const picojson::array& tips = masterRows("master_loading_tips");
    // Keeps the current message and motion, and guards the modulo below against a division by
    // zero.
    if (tips.empty()) {
        return;
    }
    const picojson::value& tip = tips[std::size_t(engine::random31()) % tips.size()];
    mynetdata->chara_motion = "motion_dl/" + trim(columnText(tip, "reaction"));
    town.loadingScreen.showMessage(columnLocalText(tip, "tips_subject") + "\n\n" +
                                   columnLocalText(tip, "tips_text"));
}
