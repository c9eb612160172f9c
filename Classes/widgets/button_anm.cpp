/*
 * Scales a widget to 1.1 on a press and back to 1 afterwards; on a release normal_anm wobbles it
 * instead.
 */
#include "widgets/button_anm.h"

#include "engine/actions.h"

namespace {
constexpr float kStep = 0.05f;
constexpr float kPressed = 1.1f;

void scale(engine::Widget& sender, engine::TouchPhase phase)
{
    if (phase != engine::TouchPhase::Moved) {
        sender.run(engine::scaleTo(kStep, phase == engine::TouchPhase::Began ? kPressed : 1));
    }
}
} // namespace

void ButtonAnm::normal_anm(engine::Widget& sender, engine::TouchPhase phase)
{
    if (phase == engine::TouchPhase::Ended) {
        // First narrow and tall, then wide and flat, then back to normal: three steps, 0.15
        // seconds in all.
        sender.run(engine::sequence({engine::scaleTo(kStep, 0.9f, 1.3f), engine::scaleTo(kStep, 1.2f, 0.8f),
                                     engine::scaleTo(kStep, 1, 1)}));
    } else {
        scale(sender, phase);
    }
}

void ButtonAnm::simple_up(engine::Widget& sender, engine::TouchPhase phase)
{
    scale(sender, phase);
}
