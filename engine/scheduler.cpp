/*
 * Drives actions, updates and timers frame by frame from step(). Rosters list nodes as plain
 * pointers, and each node keeps its slots in its Extras; removal leaves a null hole that is closed
 * after all passes. The passes run over lengths taken at the start, because handlers may add or
 * remove entries meanwhile. Ended timers are likewise just marked, and swept after their pass.
 * Stamps of m_moment tell what was started between two steps from what a handler started during
 * one.
 */
#include "engine/scheduler.h"

#include "engine/animation.h"
#include "engine/lifetime.h"
#include "engine/node_extras.h"

#include <algorithm>
#include <cmath>

namespace engine {
Scheduler& scheduler()
{
    static auto& instance = *new Scheduler; // outlives every static node
    return instance;
}

// --- rosters --------------------------------------------------------------------------------------------

uint32_t Scheduler::Roster::add(Node& node)
{
    nodes.push_back(&node);
    return uint32_t(nodes.size() - 1);
}

void Scheduler::Roster::remove(uint32_t& slot)
{
    // The slot is freed at once, so the node can be added again before compact() runs; it then
    // stands at the end.
    nodes[slot] = nullptr;
    slot = Node::Extras::kNone;
    ++holes;
}

// Closes the holes and keeps the order: with a, null, b the slot of b goes from 2 to 1. Must not
// run during a pass, whose index would then point to another node.
template <class Slot> void Scheduler::Roster::compact(Slot slot)
{
    if (holes == 0) {
        return;
    }
    uint32_t out = 0;
    for (Node* node : nodes) {
        if (node) {
            slot(*node) = out;
            nodes[out++] = node;
        }
    }
    nodes.resize(out);
    holes = 0;
}

// --- the step -------------------------------------------------------------------------------------------

void Scheduler::step(double seconds)
{
    // Something started between steps at moment 4 sees since + 1 == m_moment in the next step,
    // which is 5. Something started during step 5 meets moment 7 in the next one, so the test
    // fails.
    ++m_moment;
    m_seconds += seconds;
    // Whatever the step itself adds lies behind these.
    const size_t acting = m_acting.nodes.size(), updates = m_updates.nodes.size(), timers = m_timers.size();

    // Walks by index, as a handler may add nodes and make the vector reallocate.
    for (size_t i = 0; i < acting; ++i) {
        if (Node* node = m_acting.nodes[i]; node && node->m_onStage && !node->m_paused) {
            stepActions(*node, seconds);
        }
    }
    {
        const HandlerScope scope;
        ss::advancePlayers(seconds);
    }
    for (size_t i = 0; i < updates; ++i) {
        if (Node* node = m_updates.nodes[i]; node && node->m_onStage && !node->m_paused) {
            const HandlerScope scope;
            // The node's own update may drop the last other reference to it.
            const Ref<Node> hold(node);
            node->update(float(seconds));
        }
    }
    stepTimers(timers, seconds);

    ++m_moment;
    m_acting.compact([](Node& node) -> uint32_t& { return node.m_extras->actionSlot; });
    m_updates.compact([](Node& node) -> uint32_t& { return node.m_extras->updateSlot; });
}

void Scheduler::scheduleUpdate(Node& node)
{
    // A node stands in the roster once at most; scheduling it again does not change its place.
    if (uint32_t& slot = node.extras().updateSlot; slot == Node::Extras::kNone) {
        slot = m_updates.add(node);
    }
}

void Scheduler::unscheduleUpdate(Node& node)
{
    if (node.m_extras && node.m_extras->updateSlot != Node::Extras::kNone) {
        m_updates.remove(node.m_extras->updateSlot);
    }
}

// Has to happen before a node is freed, since the rosters do not own their nodes.
void Scheduler::forget(Node& node)
{
    unscheduleUpdate(node);
    stopActions(node);
}

// --- actions --------------------------------------------------------------------------------------------

void Scheduler::run(Node& node, const Ref<Action>& action)
{
    Node::Extras& extras = node.extras();
    extras.actions.push_back({action, 0, m_moment, false});
    if (extras.actionSlot == Node::Extras::kNone) {
        extras.actionSlot = m_acting.add(node);
    }
}

void Scheduler::stopActions(Node& node)
{
    if (!node.m_extras || node.m_extras->actionSlot == Node::Extras::kNone) {
        return;
    }
    if (m_current == &node) { // the list is being walked
        m_currentStopped = true;
        // Entries are emptied but not erased, because stepActions still indexes this list and
        // erases them after its loop. Actions that are run after the stop are added behind and
        // survive.
        for (RunningAction& running : node.m_extras->actions) {
            running.action = nullptr;
        }
        return;
    }
    m_acting.remove(node.m_extras->actionSlot);
    const auto stopped = std::exchange(node.m_extras->actions, {}); // may own the last reference to the node
}

// An action counts from the frame that first shows it: one that was started before the step begins at 0.
void Scheduler::stepActions(Node& node, double seconds)
{
    const HandlerScope scope;
    const Ref<Node> hold(&node);
    std::vector<RunningAction>& actions = node.m_extras->actions;
    const size_t count = actions.size();
    m_current = &node;
    for (size_t i = 0; i < count; ++i) {
        // Holds the action through its own calls: a handler may stop it, which clears the entry,
        // or run another, which may move the vector.
        const Ref<Action> action = actions[i].action;
        if (!action) {
            continue;
        }
        m_currentStopped = false;
        // An action started between steps begins at 0. Otherwise it gets this frame's time, but at
        // most m_interval: at 1/30, a frame of 0.5 s counts as 0.033 s.
        if (!actions[i].started) {
            actions[i].started = true;
            // A slow frame before the first one must not swallow the beginning.
            actions[i].elapsed = actions[i].since + 1 == m_moment ? 0 : std::min(seconds, m_interval);
            action->start(node);
        } else {
            actions[i].elapsed += seconds;
        }
        const double duration = action->duration();
        // The last call passes exactly the duration, whether the sum fell short by rounding or
        // overshot, so an action ends on its final state.
        const bool done = actions[i].elapsed >= duration - kRounding;
        action->progress(node, done ? duration : actions[i].elapsed);
        if (done) {
            actions[i].action = nullptr;
        }
    }
    m_current = nullptr;
    m_currentStopped = false;
    std::erase_if(actions, [](const RunningAction& running) { return !running.action; });
    // The node stays in the roster if a handler ran new actions on it meanwhile.
    if (actions.empty() && node.m_extras->actionSlot != Node::Extras::kNone) {
        m_acting.remove(node.m_extras->actionSlot);
    }
}

// --- timers ---------------------------------------------------------------------------------------------

void Scheduler::addTimer(Ref<Timer> timer)
{
    timer->since = m_moment;
    m_timers.push_back(std::move(timer));
}

// Ended timers are passed over, so a key is free again at once, even while its old timer still
// waits to be swept. The list owns the result.
Scheduler::Timer* Scheduler::timer(const void* target, std::string_view key) const
{
    for (const Ref<Timer>& timer : m_timers) {
        if (!timer->ended && timer->target == target && timer->key == key) {
            return timer;
        }
    }
    return nullptr;
}

void Scheduler::endTimer(const void* target, std::string_view key)
{
    if (Timer* found = timer(target, key)) {
        found->ended = m_timerEnded = true;
    }
}

void Scheduler::endTimers(const void* target)
{
    for (const Ref<Timer>& timer : m_timers) {
        if (timer->target == target) {
            timer->ended = m_timerEnded = true;
        }
    }
}

void Scheduler::endAllTimers()
{
    const auto ended = std::exchange(m_timers, {}); // their functions may own objects that end timers
}

// A timer of a node keeps step with the stage; one that merely has a node for its target rests only while
// the scene of that node is covered.
bool Scheduler::waits(const Timer& timer) const
{
    const Node& node = *timer.node;
    return node.m_paused || (!node.m_onStage && (timer.onStageOnly || node.scene()));
}

void Scheduler::stepTimers(size_t count, double seconds)
{
    for (size_t i = 0; i < count; ++i) {
        const Ref<Timer> timer = m_timers[i];
        if (timer->ended || timer->paused || (timer->node && waits(*timer))) {
            continue;
        }
        if (timer->since + 1 != m_moment) { // else it was started in this very frame
            timer->elapsed += seconds;
        }
        // The first call waits for the delay if there is one, later calls for the interval. With
        // both at 0 the timer is called every frame.
        const double due = timer->delay > 0 ? timer->delay : timer->interval;
        if (timer->elapsed < due - kRounding) {
            continue;
        }
        // At most one call a frame: what a slow frame missed is not made up for.
        const double elapsed = timer->elapsed;
        // With an interval of 1 and 2.5 s elapsed, over is 1.5 and 0.5 is carried on: one call,
        // which is told 2.5, and the rhythm is kept. After the first call the delay is spent.
        const double over = std::max(0.0, elapsed - due);
        timer->elapsed = timer->interval > 0 ? std::fmod(over, timer->interval) : 0;
        timer->delay = 0;
        {
            const HandlerScope scope;
            const Ref<Node> hold(timer->node);
            timer->function(float(elapsed));
        }
        // A count of 0 is left alone and so runs without end; a count of 3 ends the timer after
        // its third call.
        if (timer->callsLeft > 0 && --timer->callsLeft == 0) {
            timer->ended = m_timerEnded = true;
        }
    }
    if (m_timerEnded) {
        // Reset before the sweep, since destroying the swept timers may end others, and that mark
        // must last until the next step.
        m_timerEnded = false;
        // Their functions may own objects whose end touches the timers again.
        std::vector<Ref<Timer>> ended;
        std::erase_if(m_timers, [&](Ref<Timer>& timer) {
            if (timer->ended) {
                ended.push_back(timer);
            }
            return timer->ended;
        });
    }
}

void schedule(TimerTarget target, std::string_view key, std::function<void(float)> function, KeyedTimer timer)
{
    // For a running timer only the interval changes. The new function, delay and number of calls
    // are dropped, and the time already elapsed still counts.
    if (Scheduler::Timer* running = scheduler().timer(target.address, key)) {
        running->interval = timer.interval;
        return;
    }
    if (target.object) {
        // Makes ~Object end the timers, whose target is an address that must not outlive the
        // object.
        target.object->m_hasTimers = true;
    }
    auto made = make<Scheduler::Timer>();
    made->target = target.address;
    // Null for a target that is no node; such a timer does not depend on stage or pause of a node.
    made->node = dynamic_cast<Node*>(target.object);
    made->key = key;
    made->function = std::move(function);
    made->interval = timer.interval;
    made->delay = timer.delay;
    made->paused = timer.paused;
    made->callsLeft = timer.calls;
    scheduler().addTimer(made);
}

void unschedule(TimerTarget target, std::string_view key)
{
    scheduler().endTimer(target.address, key);
}

void unscheduleAll(TimerTarget target)
{
    scheduler().endTimers(target.address);
}

bool isScheduled(TimerTarget target, std::string_view key)
{
    return scheduler().timer(target.address, key) != nullptr;
}

} // namespace engine
