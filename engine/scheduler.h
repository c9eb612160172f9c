#pragma once

#include "engine/node.h"
#include "engine/timers.h"

#include <string>
#include <vector>

namespace engine {

// Sums of frame times fall short of a duration by rounding; they still count as having reached it.
inline constexpr double kRounding = 1e-5;

// Step 2 of a frame: actions, players, updates in the order in which they were scheduled, timers.
// What is scheduled during the step first runs in the next frame.
class Scheduler
{
public:
    void step(double seconds);

    void scheduleUpdate(Node& node);
    void unscheduleUpdate(Node& node);

    void run(Node& node, const Ref<Action>& action);
    void stopActions(Node& node);
    // True when the handler that an action has just called stopped that action.
    bool currentActionStopped() const { return m_currentStopped; }

    struct Timer : Object
    {
        const void* target = nullptr;
        Node* node = nullptr; // the target, if it is one
        std::string key;
        std::function<void(float)> function;
        double interval = 0, elapsed = 0, delay = 0;
        uint64_t since = 0, callsLeft = 0; // 0 = without end
        bool paused = false, ended = false, onStageOnly = false;
    };
    void addTimer(Ref<Timer> timer);
    Timer* timer(const void* target, std::string_view key) const;
    void endTimer(const void* target, std::string_view key);
    void endTimers(const void* target);
    void endAllTimers();

    // Changes when a step begins and when it ends; odd during one.
    uint64_t moment() const { return m_moment; }
    double seconds() const { return m_seconds; } // of all steps

    void setFrameInterval(double seconds) { m_interval = seconds; }
    double frameInterval() const { return m_interval; }

    // Ends everything that belongs to the node.
    void forget(Node& node);

private:
    // Nodes in order of arrival. Removing leaves a hole, so a running pass is not disturbed.
    struct Roster
    {
        std::vector<Node*> nodes;
        size_t holes = 0;
        uint32_t add(Node& node);
        void remove(uint32_t& slot);
        template <class Slot> void compact(Slot slot);
    };
    void stepActions(Node& node, double seconds);
    void stepTimers(size_t count, double seconds);
    bool waits(const Timer& timer) const;

    Roster m_updates, m_acting;
    std::vector<Ref<Timer>> m_timers;
    double m_interval = 1.0 / 30;
    uint64_t m_moment = 0;
    double m_seconds = 0;
    Node* m_current = nullptr; // whose action is running
    bool m_currentStopped = false, m_timerEnded = false;
};

Scheduler& scheduler();

} // namespace engine
