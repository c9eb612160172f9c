/*
 * Fades a logo in over white, holds it and then replaces the scene with the title, timed by
 * counting calls of update() rather than by seconds.
 */
#include "start/splash.h"

#include "engine/director.h"
#include "start/login.h"

namespace {

constexpr int kFadeFrames = 30;
constexpr float kOpacityStep = 8.2f;
constexpr int kEndFrame = 90;
constexpr float kLeaveSeconds = 1.0f;

} // namespace

HelloWorld::HelloWorld()
{
    scheduleUpdate();
    add(engine::make<engine::ColorLayer>(engine::kWhite));

    engine::Size visible = engine::director().visibleSize();
    m_logo = add(engine::make<engine::Sprite>("res/common/logo_back01_a.png"));
    m_logo->setPosition(visible.width / 2, visible.height / 2);
    m_logo->setOpacity(0);
}

engine::Ref<engine::Scene> HelloWorld::createScene()
{
    return engine::Scene::with(engine::make<HelloWorld>());
}

void HelloWorld::update(float)
{
    ++m_frame;
    if (m_frame < kFadeFrames) {
        // Frame 29 gives 237.8, cut to 237; the next frame sets the full 255.
        m_logo->setOpacity(int(float(m_frame) * kOpacityStep));
    } else if (m_frame == kFadeFrames) {
        m_logo->setOpacity(255);
    } else if (m_frame == kEndFrame) {
        // The pointer is cleared because the children, the logo among them, go next.
        m_logo = nullptr;
        removeAllChildren();
        unscheduleUpdate();
        engine::director().replace(gameLogin::createScene(), kLeaveSeconds);
    }
}
