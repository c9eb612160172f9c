#pragma once

#include "engine/geometry.h"
#include "engine/node.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {

// The window's size, the scenes and the frame rate.
class Director
{
public:
    bool hasView() const;
    void createView(const std::string& title);
    void setDesignSize(float width, float height);
    Size designSize() const { return m_design; }
    Size visibleSize() const; // in design units; its lower left corner is the origin

    void setFrameInterval(double seconds);
    double frameInterval() const;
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
    friend void stop();
    friend bool frame(double seconds, bool draw);
    struct Capture
    {
        std::string path;
        std::function<void(bool, const std::string&)> done;
    };
    void draw();

    Size m_design{800, 480};
    std::vector<Capture> m_captures;
    bool m_stopped = false, m_resumed = false, m_ended = false;
};

Director& director();

} // namespace engine
