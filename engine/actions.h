#pragma once

#include "engine/geometry.h"
#include "engine/object.h"

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <vector>

namespace engine {

class Node;

// A change of a node over time. Built with the functions below, started with Node::run.
// An action object belongs to one node; build it anew for the next.
class Action : public Object
{
public:
    virtual double duration() const = 0;
    // Called when the action begins and again for each repetition.
    virtual void start(Node& target) = 0;
    // Seconds since the start, up to the duration. Easings may also go back.
    virtual void progress(Node& target, double seconds) = 0;
};

inline constexpr uint32_t kForever = 0; // number of repetitions

Ref<Action> scaleTo(float seconds, float scale);
Ref<Action> scaleTo(float seconds, float scaleX, float scaleY);
Ref<Action> fadeTo(float seconds, uint8_t opacity);
Ref<Action> fadeIn(float seconds);
Ref<Action> fadeOut(float seconds);
Ref<Action> moveTo(float seconds, Vec2 position);
Ref<Action> rotateBy(float seconds, float degrees);
Ref<Action> jumpBy(float seconds, Vec2 offset, float height, int jumps);
Ref<Action> delay(float seconds);
Ref<Action> call(std::function<void()> function);
Ref<Action> sequence(std::vector<Ref<Action>> steps);
Ref<Action> parallel(std::vector<Ref<Action>> parts);
Ref<Action> repeat(Ref<Action> action, uint32_t times);
Ref<Action> repeatForever(Ref<Action> action);
Ref<Action> easeBounceOut(Ref<Action> action);
Ref<Action> easeIn(Ref<Action> action, float rate);

} // namespace engine
