#include "engine/animation.h"
#include "engine/layout.h"
#include "engine/platform.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"
#include "start/loading_background.h"
#include "widgets/layout_helpers.h"

namespace {

constexpr engine::Color kProgressOutline{97, 0, 33, 255};
constexpr const char* kGuideMotions[] = {"motion_dl/speak", "motion_dl/sleep", "motion_dl/surprised"};
constexpr float kGuideScale = 0.5f;
constexpr engine::Vec2 kGuideOffset{0, -100};

// The guide does something else each time; dialogs go on with the same.
void addGuide(engine::Node& screen)
{
    mynetdata->chara_motion = kGuideMotions[engine::random31() % std::size(kGuideMotions)];
    ss::ResourceManager::getInstance()->addData("res/human_ss5/chara_1.ssbp");
    auto guide = ss::Player::create();
    guide->setScale(kGuideScale);
    guide->setData("chara_1");
    if (engine::Node* place = screen.child("navi")) {
        place->setVisible(false);
        guide->setPosition(place->position() + kGuideOffset);
    }
    guide->play(mynetdata->chara_motion);
    screen.add(guide);
}

} // namespace

void gameScene::game_loding_init()
{
    removeChild(TAG_LOADING);
    engine::Node* layout = add(loadNodeEX("GachaLoadingScene.csd"), Z_LOADING, TAG_LOADING);
    loadingLayout = layout;
    loadingBar = layout->find<engine::LoadingBar>("LoadingBar_");
    loadingProgressText = layout->find<engine::Text>("progress");
    if (loadingProgressText) {
        loadingProgressText->setOutline(kProgressOutline, 2);
    }
    loadingMessageText = setChildText(layout, "message", localText("ls00324", "ローディング中なのじゃ"));
    gameLoading::initScrollBG(layout, "Panel_1");
    addGuide(*layout);
    showLoadingProgress();
}

// The steps are its percents; above 99 the town is ready and the screen fades.
void gameScene::showLoadingProgress()
{
    if (!loadingLayout) {
        return;
    }
    const int step = mydata->frame_step;
    const int percent = std::min(step, 100);
    if (loadingProgressText) {
        loadingProgressText->setText(std::to_string(percent) + "%");
    }
    if (loadingBar) {
        loadingBar->setPercent(float(percent));
    }
    if (step >= 100) {
        loadingLayout->setOpacity((100 - step) * 25 - 1); // wraps: 255, 230, 205 …
    }
}

void gameScene::removeLoadingScreen()
{
    removeChild(TAG_LOADING);
    loadingLayout = nullptr;
    loadingBar = nullptr;
    loadingProgressText = loadingMessageText = nullptr;
}

void gameScene::showLoadingTip()
{
    const picojson::array& tips = masterRows("master_loading_tips");
    if (tips.empty()) {
        return;
    }
    const picojson::value& tip = tips[std::size_t(engine::random31()) % tips.size()];
    mynetdata->chara_motion = "motion_dl/" + trim(columnText(tip, "reaction"));
    if (loadingLayout && loadingMessageText) {
        loadingMessageText->setText(columnLocalText(tip, "tips_subject") + "\n\n" +
                                    columnLocalText(tip, "tips_text"));
    }
}
