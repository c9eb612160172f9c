#include "missions/mission.h"

#include "engine/actions.h"
#include "engine/animation.h"
#include "engine/director.h"
#include "engine/platform.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/mission_modes.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"

#include <utility>

namespace {

constexpr float kShortcutStretch = 0.9f;
constexpr int kTwinkles = 8, kConfettiZ = 1000;
constexpr float kTwinkleScale = 0.3f;

// The stamp falls onto the page.
constexpr float kStampFrom = 2, kStampTo = 0.5f, kStampOvershoot = 0.55f, kStampCitizen = 0.65f;
constexpr float kStampSeconds = 0.5f, kReboundSeconds = 0.05f;
constexpr int kStampOpacity = 128, kStampZ = 100;
constexpr int kStampSoundFrame = 15, kFadeFrame = 30;
constexpr float kFadeSeconds = 0.3f;

float twinkleSeconds()
{
    return 0.5f + 0.1f * float(engine::random31() % 5);
}

} // namespace

gameMission::gameMission(int mode) : RequestPage(mode, kShortcutStretch)
{
    if (mode == MISSION_REQUEST_CLEARED) {
        celebrate();
    } else {
        setTitle("ls00226", "ミッション");
    }
}

void gameMission::celebrate()
{
    setTitle("ls00230", "リクエスト達成");
    auto* page = part<engine::Node>("Mission_result");
    auto* stamp = page ? page->find<engine::Sprite>("Sprite_24") : nullptr;
    if (stamp) {
        stamp->setVisible(false);
    }
    if (std::exchange(mynetdata->mission_request, false)) {
        setTitle("ls01084", "達成済みリクエスト");
        if (stamp) {
            stamp->setTexture("res/mission/icon_stamp01.png");
            stamp->setScale(kStampCitizen);
        }
    }
    for (int i = 0; page && i < kTwinkles; ++i) {
        if (auto* star = page->find<engine::Sprite>("kira_" + std::to_string(i))) {
            const float fall = twinkleSeconds(), rise = twinkleSeconds();
            star->run(engine::repeatForever(
                engine::sequence({engine::scaleTo(fall, kTwinkleScale), engine::scaleTo(rise, 1)})));
        }
    }
    ss::ResourceManager::getInstance()->addData("res/common/KAMIFUBUKI.ssbp");
    auto confetti = ss::Player::create();
    const engine::Size visible = engine::director().visibleSize();
    confetti->setData("KAMIFUBUKI");
    confetti->setPosition(visible.width / 2, visible.height / 2);
    confetti->play("KAMIFUBUKI/anm01");
    add(confetti, kConfettiZ);
    game_cont->notification_get_check(); // the reward lies in the present box
    playSound(SE_FANFARE);
}

void gameMission::confirm()
{
    auto* page = part<engine::Node>("Mission_result");
    auto* stamp = page ? page->find<engine::Sprite>("Sprite_24") : nullptr;
    if (m_mode != MISSION_REQUEST_CLEARED || !stamp) {
        RequestPage::confirm();
        return;
    }
    stamp->setZ(kStampZ);
    stamp->setVisible(true);
    stamp->setScale(kStampFrom);
    stamp->setOpacity(kStampOpacity);
    stamp->run(engine::sequence(
        {engine::parallel({engine::fadeTo(kStampSeconds, 255),
                           engine::easeIn(engine::scaleTo(kStampSeconds, kStampTo), 2)}),
         engine::scaleTo(kReboundSeconds, kStampOvershoot), engine::scaleTo(kReboundSeconds, kStampTo)}));
    if (auto* ok = part<engine::Button>("Button_ok")) {
        ok->setBright(false);
        ok->setEnabled(false);
    }
    m_resultRunning = mydata->result_effect = true;
    scheduleUpdate();
    playSound(SE_DECIDE);
}

void gameMission::update(float)
{
    if (m_resultRunning) {
        update_result();
    }
}

// The page fades away under its stamp.
void gameMission::update_result()
{
    ++m_resultFrame;
    if (m_resultFrame == kStampSoundFrame) {
        playSound(SE_GACHA2);
    } else if (m_resultFrame == kFadeFrame) {
        m_root->run(engine::fadeOut(kFadeSeconds));
    } else if (m_resultFrame > kFadeFrame && m_root->opacity() == 0) {
        m_resultRunning = mydata->result_effect = false;
        close();
    }
}
