/*
 * Takes work from outside the engine and turns it into frames. Whatever is posted waits in a
 * locked mailbox until frame() empties it, ahead of scheduler and drawing, so input and other
 * callbacks run on the thread that calls frame(). start() must come before launch(); stop() drops
 * the waiting letters along with the scenes and devices.
 */
#include "engine/loop.h"

#include "engine/animation.h"
#include "engine/audio.h"
#include "engine/director.h"
#include "engine/edit_box.h"
#include "engine/files.h"
#include "engine/lifetime.h"
#include "engine/scheduler.h"
#include "engine/settings.h"
#include "engine/stage.h"
#include "engine/touch_dispatch.h"
#include "engine/view.h"

#include <algorithm>
#include <mutex>

namespace engine {
namespace {

// What came from outside since the last frame, in order of arrival.
struct Mailbox
{
    std::mutex lock;
    std::vector<std::function<void()>> letters;

    // Swaps the queue out under the lock, so the letters run without it: one that posts again
    // doesn't block, and its new letter waits for the next frame.
    std::vector<std::function<void()>> take()
    {
        const std::lock_guard guard(lock);
        return std::exchange(letters, {});
    }
};

Mailbox& mailbox()
{
    static auto& instance = *new Mailbox; // threads may still post at the very end
    return instance;
}

Application* g_application = nullptr;

} // namespace

void post(std::function<void()> function)
{
    const std::lock_guard guard(mailbox().lock);
    mailbox().letters.push_back(std::move(function));
}

void start(Platform platform)
{
    setPlatform(std::move(platform));
    settings().open(files().writableDir() + "settings.dat");
    director() = {};
    director().setFrameInterval(1.0 / 30);
}

void launch(Application& application)
{
    g_application = &application;
    view().setContext(application.requestContext());
    application.launch();
}

void stop()
{
    g_application = nullptr;
    touchDispatcher().clear();
    stage().clear();
    scheduler().endAllTimers();
    mailbox().take();
    ss::ResourceManager::getInstance()->removeAllData();
    textures().dropAll();
    audio().close();
    view().close();
    director() = {};
}

bool frame(double seconds, bool draw)
{
    Director& d = director();
    // While stopped, the mailbox isn't emptied either; letters wait for the next frame that runs.
    if (d.m_stopped || d.m_ended) {
        return !d.m_ended;
    }
    // With an interval of 1/30 s, a first frame of 60 s counts as 1/30 s. Reading clears the flag,
    // so the following frame counts in full.
    if (std::exchange(d.m_resumed, false)) {
        seconds = std::min(seconds, d.frameInterval()); // the time in the background counts for nothing
    }
    stage().advance(seconds);
    touchDispatcher().beginFrame();
    for (const auto& letter : mailbox().take()) {
        const HandlerScope scope;
        letter();
    }
    scheduler().step(seconds);
    if (draw || !d.m_captures.empty()) {
        d.draw();
        view().present();
    }
    return !d.m_ended;
}

void toBackground()
{
    // One scope spans both steps, so nodes removed by a cancelled touch live until the application
    // has been told.
    const HandlerScope scope;
    touchDispatcher().cancelAll();
    if (g_application) {
        g_application->toBackground();
    }
}

void toForeground()
{
    if (g_application) {
        const HandlerScope scope;
        g_application->toForeground();
    }
}

void postTouches(TouchPhase phase, std::vector<FingerEvent> fingers)
{
    post([phase, fingers = std::move(fingers)] { touchDispatcher().touches(phase, fingers); });
}

void postKey(int key)
{
    post([key] { touchDispatcher().key(key); });
}

void postText(std::string text)
{
    post([text = std::move(text)] { typeText(text); });
}

bool savePicture(const std::string& path)
{
    if (!view().renderer()) {
        return false;
    }
    stage().draw(view().begin(director().visibleSize()));
    view().end();
    const bool saved = view().save(path);
    view().present();
    return saved;
}

void* window()
{
    return view().window();
}

} // namespace engine
