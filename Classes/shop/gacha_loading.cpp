/*
 * Counts a progress display from 0 to 100 and then changes the scene by the mode given at the
 * start. A repeating timer drives updateScene(), which on the way to the town also sets the town
 * up step by step, and finish() replaces this scene or pops it.
 */
#include "shop/gacha_loading.h"

#include "engine/director.h"
#include "engine/platform.h"
#include "net/connection.h"
#include "records/master_data.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "shop/gacha_main.h"

namespace {

constexpr int kLayoutZ = 100;
constexpr float kStepSeconds = 0.03f, kGachaFade = 0.1f;
constexpr int kAskForTown = 70, kDone = 100;
constexpr int kTownGoesOn = 12; // loading step

} // namespace

gachaLoading::gachaLoading(int mode) : m_mode(mode)
{
    const picojson::array& tips = masterRows("master_loading_tips");
    if (tips.empty()) {
        m_screen.show(*this, kLayoutZ);
    } else {
        // The modulo needs at least one tip, hence the check for an empty table above.
        const picojson::value& tip = tips[std::size_t(engine::random31()) % tips.size()];
        mynetdata->chara_motion = "motion_dl/" + trim(columnText(tip, "reaction"));
        m_screen.show(*this, kLayoutZ);
        m_screen.showMessage(columnLocalText(tip, "tips_subject") + "\n\n" +
                             columnLocalText(tip, "tips_text"));
    }
    m_screen.showPercent(0);
    every(kStepSeconds, "updateScene", [this](float) { updateScene(); });
}

engine::Ref<engine::Scene> gachaLoading::createScene(int mode)
{
    return engine::Scene::with(engine::make<gachaLoading>(mode));
}

void gachaLoading::updateScene()
{
    // The town gets the steps 0 to 99, one per tick, as the count goes up only afterwards; at 0.03
    // seconds a tick that takes about three seconds.
    if (gameScene* town = gameScene::sharedGameScene(); town && m_mode == Town) {
        town->gameinit(0, m_step);
        if (m_step == kAskForTown) {
            game_cont->user_get();
        }
    }
    ++m_step;
    m_screen.showPercent(m_step);
    m_screen.drift();
    if (m_step == kDone) {
        finish();
    }
}

void gachaLoading::finish()
{
    // Without this a later tick would count on and pass step 100 to the town.
    stopTimer("updateScene");
    if (m_mode == Gacha) {
        engine::director().replace(gachaMain::createScene(), kGachaFade);
        return;
    }
    engine::director().pop();
    if (m_mode == Town) {
        mydata->frame_step = kTownGoesOn;
    } else {
        game_cont->notification_get_check();
    }
}
