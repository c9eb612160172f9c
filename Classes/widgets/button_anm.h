#pragma once

#include "engine/widget.h"

// What a button does under the finger; given to Widget::onTouch.
struct ButtonAnm
{
    static void normal_anm(engine::Widget& sender, engine::TouchPhase phase); // swells, then wobbles back
    static void simple_up(engine::Widget& sender, engine::TouchPhase phase);  // swells and shrinks
};
