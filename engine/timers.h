#pragma once

#include "engine/object.h"

#include <functional>
#include <string_view>

namespace engine {

// Timers that belong to any object, not only to nodes. They hold no reference: a timer whose target
// is unscheduled or, for an Object, deleted never fires.
struct KeyedTimer
{
    float interval = 0;
    unsigned calls = 0; // 0 = without end
    float delay = 0;
    bool paused = false;
};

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
