#pragma once

#include "engine/geometry.h"
#include "engine/node.h"

#include <functional>
#include <string>
#include <string_view>

namespace engine {

struct ContextRequest
{
    int red = 8, green = 8, blue = 8, alpha = 8, depth = 24, stencil = 8;
};

enum class Resolution { FixedWidth };

// What the host calls on the game.
class Application
{
public:
    virtual ~Application() = default;
    virtual ContextRequest requestContext() { return {}; } // before the view is made
    virtual void launch() = 0;
    virtual void toBackground() = 0;
    virtual void toForeground() = 0;
};

// The window's size, the scenes and the frame rate.
class Director
{
public:
    bool hasView() const;
    void createView(const std::string& title);
    void setDesignSize(float width, float height, Resolution policy);
    Size designSize() const { return m_design; }
    Size windowSize() const; // in design units
    Size visibleSize() const;
    Vec2 visibleOrigin() const;

    void setFrameInterval(double seconds);
    double frameInterval() const;
    void setStatistics(bool) {} // there are none to show
    void setKeepScreenOn(bool on);
    void end(); // leaves the application after this frame

    // From the call on the leaving scene is only drawn. A fade goes through white.
    void run(const Ref<Scene>& scene);
    void replace(const Ref<Scene>& scene, float fadeSeconds = 0);
    void push(const Ref<Scene>& scene, float fadeSeconds = 0);
    void pop();
    Scene* runningScene() const;

    // The way to the background and back; the time between counts for no action and no timer.
    void stopAnimation();
    void startAnimation();

    // Before the next frame all pictures go that no node uses, and animations that nobody plays.
    void dropUnusedPictures();

    // Saves the next drawn frame as a PNG in the writable directory; answers in a later frame.
    void capture(const std::string& fileName,
                 std::function<void(bool success, const std::string& path)> done);

private:
    friend void start(struct Platform platform);
    friend void launch(Application& application);
    friend void stop();
    friend bool frame(double seconds, bool draw);
    struct Capture
    {
        std::string path;
        std::function<void(bool, const std::string&)> done;
    };
    void draw();

    Size m_design{800, 480};
    ContextRequest m_context;
    std::vector<Capture> m_captures;
    bool m_stopped = false, m_resumed = false, m_ended = false;
};

Director& director();

// Timers that belong to any object, not only to nodes. They hold no reference: a timer whose target
// is unscheduled or, for an Object, deleted never fires.
struct KeyedTimer
{
    float interval = 0;
    unsigned repeat = kForever; // further calls after the first; kForever = without end
    float delay = 0;
    bool paused = false;
};
inline constexpr unsigned kOnce = ~0u;

// Any address; timers of an Object end with it.
struct TimerTarget
{
    TimerTarget(const void* any) : address(any) {}
    TimerTarget(Object* any) : address(any), object(any) {}
    const void* address;
    Object* object = nullptr;
};

// Under a key that is scheduled already only the interval changes.
void schedule(TimerTarget target, std::string_view key, std::function<void(float)> function,
              KeyedTimer timer);
void unschedule(TimerTarget target, std::string_view key);
void unscheduleAll(TimerTarget target);
bool isScheduled(TimerTarget target, std::string_view key);

// Runs the function in step 1 of the next frame. May be called on any thread.
void post(std::function<void()> function);

} // namespace engine
