/*
 * Passes requests on to the view, the stage and the scheduler, and keeps the design size, the
 * captures asked for and three flags of its own. end, stopAnimation and startAnimation only set
 * these flags, which the friend functions named in the header can read. draw paints the stage
 * first and then serves the captures, so they show the frame just drawn.
 */
#include "engine/director.h"

#include "engine/animation.h"
#include "engine/files.h"
#include "engine/scheduler.h"
#include "engine/stage.h"
#include "engine/texture.h"
#include "engine/view.h"

#include <SDL.h>

namespace engine {

Director& director()
{
    static auto& instance = *new Director; // outlives every static node
    return instance;
}

bool Director::hasView() const
{
    return view().isOpen();
}

void Director::createView(const std::string& title)
{
    view().open(title);
}

void Director::setDesignSize(float width, float height)
{
    m_design = {width, height};
}

// As wide as designed; the height follows the screen.
Size Director::visibleSize() const
{
    const Size pixels = view().pixels();
    // At a design width of 800, a screen of 1600 by 1200 pixels gives 1200 * 800 / 1600 = 600.
    // Without a width to divide by, the designed height stands.
    return {m_design.width,
            pixels.width > 0 ? pixels.height * m_design.width / pixels.width : m_design.height};
}

void Director::setFrameInterval(double seconds)
{
    scheduler().setFrameInterval(seconds);
}

double Director::frameInterval() const
{
    return scheduler().frameInterval();
}

void Director::setKeepScreenOn(bool on)
{
    if (on) {
        SDL_DisableScreenSaver();
    } else {
        SDL_EnableScreenSaver();
    }
}

void Director::end()
{
    m_ended = true;
}

void Director::run(const Ref<Scene>& scene)
{
    stage().replace(scene, 0);
}

void Director::replace(const Ref<Scene>& scene, float fadeSeconds)
{
    stage().replace(scene, fadeSeconds);
}

void Director::push(const Ref<Scene>& scene, float fadeSeconds)
{
    stage().push(scene, fadeSeconds);
}

void Director::pop()
{
    stage().pop();
}

Scene* Director::runningScene() const
{
    return stage().top();
}

void Director::stopAnimation()
{
    m_stopped = true;
}

void Director::startAnimation()
{
    // Stays false without a stop before it, so a start alone does not count as a return.
    m_resumed = m_stopped;
    m_stopped = false;
}

void Director::capture(const std::string& fileName, std::function<void(bool, const std::string&)> done)
{
    m_captures.push_back({files().writableDir() + fileName, std::move(done)});
}

// What a handler has removed lives until it returns.
void Director::dropUnusedPictures()
{
    post([] {
        ss::ResourceManager::getInstance()->dropUnused();
        textures().dropUnused();
    });
}

void Director::draw()
{
    if (view().renderer()) {
        stage().draw(view().begin(visibleSize()));
        view().end();
    }
    // The list is emptied before the loop and done is only posted, so a capture asked for by a
    // handler waits for a later draw.
    for (Capture& capture : std::exchange(m_captures, {})) {
        const bool saved = view().save(capture.path);
        files().noteChange();
        post([capture = std::move(capture), saved] { capture.done(saved, capture.path); });
    }
}

} // namespace engine
