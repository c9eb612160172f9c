/*
 * Builds the actions that change a node over time. The leaves are Gradual, which hands a share of
 * its time to a small change struct, and Call, which runs a function; Sequence, Parallel, Repeat
 * and Eased wrap other actions and translate time for them. Start comes first and lets a change
 * note the node's present values; progress then gets the seconds since that start, not the step
 * since the last frame. As a function called on the way may stop the running action, the wrappers
 * that go on to further children check for that in between.
 */
#include "engine/actions.h"

#include "engine/node.h"
#include "engine/scheduler.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {
namespace {

// Sums with it stay infinite, so a sequence never gets past an endless step and is endless itself.
constexpr double kEndless = std::numeric_limits<double>::infinity();
constexpr double kShortestRound = 0.001; // so that repeating what takes no time comes to an end

// A change that knows its values at the start and at every share of its time.
template <class Change> class Gradual : public Action
{
public:
    Gradual(double duration, Change change) : m_duration(std::max(duration, 0.0)), m_change(std::move(change))
    {
    }
    double duration() const override { return m_duration; }
    void start(Node& target) override { m_change.start(target); }
    void progress(Node& target, double seconds) override
    {
        // An action without length goes straight to its end values; dividing here would give 0 / 0
        // at its start.
        m_change.apply(target, m_duration > 0 ? float(seconds / m_duration) : 1.0f);
    }

private:
    double m_duration;
    Change m_change;
};

template <class Change> Ref<Action> gradual(float seconds, Change change)
{
    return make<Gradual<Change>>(seconds, std::move(change));
}

float between(float from, float to, float t)
{
    // The end is returned as it is, so that rounding can't leave the node just beside it. From 10
    // to 20, a share of 0.25 gives 12.5.
    return t >= 1 ? to : from + (to - from) * t;
}

struct Scaling
{
    // The targets stand first so that the braces in scaleTo fill just them; start() overwrites the
    // other two.
    float toX, toY, fromX = 1, fromY = 1;
    void start(Node& n) { fromX = n.scaleX(), fromY = n.scaleY(); }
    void apply(Node& n, float t) { n.setScale(between(fromX, toX, t), between(fromY, toY, t)); }
};

struct Fading
{
    float to, from = 0;
    void start(Node& n) { from = float(n.opacity()); }
    // Rounded rather than cut off: halfway from 0 to 255 is 127.5 and becomes 128.
    void apply(Node& n, float t) { n.setOpacity(int(std::lround(between(from, to, t)))); }
};

struct Moving
{
    Vec2 to, from;
    void start(Node& n) { from = n.position(); }
    void apply(Node& n, float t) { n.setPosition(between(from.x, to.x, t), between(from.y, to.y, t)); }
};

struct Turning
{
    float by, from = 0;
    void start(Node& n) { from = n.rotation(); }
    // Relative to the rotation found at the start, so repeated turns add up: four rounds of 90
    // degrees make 360.
    void apply(Node& n, float t) { n.setRotation(between(from, from + by, t)); }
};

// Goes on from wherever the node is put meanwhile.
struct Jumping
{
    Vec2 offset;
    float height;
    int jumps;
    Vec2 from, shown;
    void start(Node& n) { from = shown = n.position(); }
    void apply(Node& n, float t)
    {
        // Someone else has moved the node since the last call. The origin is shifted so that the
        // path runs through the new place at this share: with an offset of 100, a node put at 300
        // halfway gets the origin 250.
        if (n.position() != shown) {
            from = n.position() - offset * t;
        }
        // The share of the current jump. The parabola below peaks at its middle: with two jumps, t
        // = 0.25 gives phase 0.5 and 4 * 0.5 * 0.5 = 1, the full height.
        const float phase = std::fmod(t * float(jumps), 1.0f);
        shown = from + offset * t;
        if (t < 1) {
            shown = shown + Vec2{0, height * 4 * phase * (1 - phase)};
        }
        n.setPosition(shown);
    }
};

struct Nothing
{
    void start(Node&) {}
    void apply(Node&, float) {}
};

class Call : public Action
{
public:
    explicit Call(std::function<void()> function) : m_function(std::move(function)) {}
    double duration() const override { return 0; }
    // Arms the call again for the next round of a Repeat. A Sequence that goes back and forth over
    // this step does not start it anew, so the function is not run twice there.
    void start(Node&) override { m_called = false; }
    void progress(Node&, double) override
    {
        if (!m_called) {
            // Set before the call, so that a function which leads back here doesn't run again.
            m_called = true;
            m_function();
        }
    }

private:
    std::function<void()> m_function;
    bool m_called = false;
};

bool stopped()
{
    return scheduler().currentActionStopped();
}

// Steps start when they are first reached. An easing may turn time back into an earlier step: that one goes
// on from the values with which it once started.
class Sequence : public Action
{
public:
    explicit Sequence(std::vector<Ref<Action>> steps) : m_steps(std::move(steps))
    {
        for (const Ref<Action>& step : m_steps) {
            // The running sum of the lengths: steps of 1, 0 and 2 seconds end at 1, 1 and 3.
            m_ends.push_back((m_ends.empty() ? 0 : m_ends.back()) + step->duration());
        }
    }
    double duration() const override { return m_ends.empty() ? 0 : m_ends.back(); }
    void start(Node&) override { m_current = m_started = 0; }
    void progress(Node& target, double seconds) override
    {
        // Time was turned back: later steps are set to their beginning, last one first, until the
        // step that holds this time is reached. With ends at 1 and 3, going from 1.5 to 0.8 puts
        // the second step at 0 and the first at 0.8.
        while (m_current > 0 && seconds < begin(m_current) - kRounding) {
            m_steps[m_current]->progress(target, 0);
            --m_current;
        }
        // One call may pass several steps. Each gets its full length before the next one starts,
        // because the next reads its starting values from the node. With ends at 1 and 3, going
        // from 0.5 to 1.4 finishes the first step and gives the second 0.4.
        for (; m_current < m_steps.size(); ++m_current) {
            // True only the first time a step is reached, as m_started never goes back while the
            // sequence runs.
            if (m_current == m_started) {
                m_steps[m_started++]->start(target);
            }
            const double length = m_steps[m_current]->duration();
            const bool over = seconds >= m_ends[m_current] - kRounding;
            // A step that ended within the rounding lets the next begin a hair early, hence the
            // lower bound of 0.
            m_steps[m_current]->progress(target, over ? length : std::max(0.0, seconds - begin(m_current)));
            // The last step stays current when it is over, so that time turned back later still
            // finds a valid step.
            if (stopped() || !over || m_current + 1 == m_steps.size()) {
                return;
            }
        }
    }

private:
    double begin(size_t step) const { return step == 0 ? 0 : m_ends[step - 1]; }
    std::vector<Ref<Action>> m_steps;
    std::vector<double> m_ends;
    size_t m_current = 0, m_started = 0;
};

class Parallel : public Action
{
public:
    explicit Parallel(std::vector<Ref<Action>> parts) : m_parts(std::move(parts)), m_over(m_parts.size()) {}
    double duration() const override
    {
        double longest = 0;
        for (const Ref<Action>& part : m_parts) {
            longest = std::max(longest, part->duration());
        }
        return longest;
    }
    void start(Node& target) override
    {
        std::fill(m_over.begin(), m_over.end(), false);
        for (const Ref<Action>& part : m_parts) {
            part->start(target);
        }
    }
    void progress(Node& target, double seconds) override
    {
        for (size_t i = 0; i < m_parts.size() && !stopped(); ++i) {
            const double length = m_parts[i]->duration();
            const bool over = seconds >= length - kRounding;
            if (!over || !m_over[i]) { // what is over leaves the node to others
                m_parts[i]->progress(target, over ? length : seconds);
            }
            // Set back to false when time returns into the part, so that its end is applied once
            // more afterwards.
            m_over[i] = over;
        }
    }

private:
    std::vector<Ref<Action>> m_parts;
    std::vector<bool> m_over;
};

class Repeat : public Action
{
public:
    Repeat(Ref<Action> action, uint32_t times)
        : m_action(std::move(action)), m_round(std::max(m_action->duration(), kShortestRound)), m_times(times)
    {
    }
    double duration() const override { return m_times == kForever ? kEndless : m_round * m_times; }
    void start(Node& target) override
    {
        m_done = 0;
        m_action->start(target);
    }
    void progress(Node& target, double seconds) override
    {
        const bool over = seconds >= duration() - kRounding;
        // Catches up on the rounds passed since the last call. With rounds of 2 seconds, going
        // from 1.5 to 4.5 finishes two rounds and leaves 0.5 for the third. When all is over, the
        // loop stops before the last round, which is finished below.
        while (over ? m_done + 1 < m_times : seconds >= m_round * double(m_done + 1) - kRounding) {
            m_action->progress(target, m_action->duration());
            if (stopped()) {
                return;
            }
            ++m_done;
            m_action->start(target);
        }
        const double inRound = seconds - m_round * double(m_done);
        // The clamp holds the action at its end while a lengthened round runs out, and at its
        // beginning if time is turned back before this round, since m_done is not counted down.
        m_action->progress(target,
                           over ? m_action->duration() : std::clamp(inRound, 0.0, m_action->duration()));
    }

private:
    Ref<Action> m_action;
    double m_round;
    uint32_t m_times;
    uint64_t m_done = 0;
};

// Bends the time of an action, or of a whole sequence.
template <class Curve> class Eased : public Action
{
public:
    Eased(Ref<Action> action, Curve curve) : m_action(std::move(action)), m_curve(curve) {}
    double duration() const override { return m_action->duration(); }
    void start(Node& target) override { m_action->start(target); }
    void progress(Node& target, double seconds) override
    {
        const double length = duration();
        // The end passes unbent, so that it is hit exactly whatever the curve gives. An endless
        // action has no share to bend: infinity times 0 is not a number.
        const bool bends = length > 0 && length < kEndless && seconds < length;
        m_action->progress(target, bends ? length * m_curve(seconds / length) : seconds);
    }

private:
    Ref<Action> m_action;
    Curve m_curve;
};

// Four parabolas, each bounce a quarter as high as the one before.
double bounceOut(double t)
{
    // The steepness is 2.75 squared, so the first parabola reaches 1 at t = 1 / 2.75. The others
    // dip to 1 - 1/4, 1 - 1/16 and 1 - 1/64 and return to 1 at their borders. These dips are what
    // turns time back inside a sequence.
    constexpr double kSteepness = 7.5625, kUnit = 1 / 2.75;
    if (t < kUnit) {
        return kSteepness * t * t;
    }
    if (t < 2 * kUnit) {
        t -= 1.5 * kUnit;
        return kSteepness * t * t + 0.75;
    }
    if (t < 2.5 * kUnit) {
        t -= 2.25 * kUnit;
        return kSteepness * t * t + 0.9375;
    }
    t -= 2.625 * kUnit;
    return kSteepness * t * t + 0.984375;
}

} // namespace

Ref<Action> scaleTo(float seconds, float scale)
{
    return scaleTo(seconds, scale, scale);
}

Ref<Action> scaleTo(float seconds, float scaleX, float scaleY)
{
    return gradual(seconds, Scaling{scaleX, scaleY});
}

Ref<Action> fadeTo(float seconds, uint8_t opacity)
{
    return gradual(seconds, Fading{float(opacity)});
}

Ref<Action> fadeIn(float seconds)
{
    // Starts from the opacity the node has, not from 0; a node already at 255 shows no change.
    return fadeTo(seconds, 255);
}

Ref<Action> fadeOut(float seconds)
{
    return fadeTo(seconds, 0);
}

Ref<Action> moveTo(float seconds, Vec2 position)
{
    return gradual(seconds, Moving{position, {}});
}

Ref<Action> rotateBy(float seconds, float degrees)
{
    return gradual(seconds, Turning{degrees});
}

Ref<Action> jumpBy(float seconds, Vec2 offset, float height, int jumps)
{
    return gradual(seconds, Jumping{offset, height, jumps, {}, {}});
}

Ref<Action> delay(float seconds)
{
    return gradual(seconds, Nothing{});
}

Ref<Action> call(std::function<void()> function)
{
    return make<Call>(std::move(function));
}

Ref<Action> sequence(std::vector<Ref<Action>> steps)
{
    return make<Sequence>(std::move(steps));
}

Ref<Action> parallel(std::vector<Ref<Action>> parts)
{
    return make<Parallel>(std::move(parts));
}

// A count of 0 equals kForever and so repeats without end.
Ref<Action> repeat(Ref<Action> action, uint32_t times)
{
    return make<Repeat>(std::move(action), times);
}

Ref<Action> repeatForever(Ref<Action> action)
{
    return repeat(std::move(action), kForever);
}

Ref<Action> easeBounceOut(Ref<Action> action)
{
    return make<Eased<double (*)(double)>>(std::move(action), bounceOut);
}

Ref<Action> easeIn(Ref<Action> action, float rate)
{
    // With a rate of 2, half the time has covered a quarter of the action; rates above 1 start
    // slowly and end fast.
    const auto curve = [rate](double t) { return std::pow(t, double(rate)); };
    return make<Eased<decltype(curve)>>(std::move(action), curve);
}

} // namespace engine
