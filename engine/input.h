#pragma once

#include "engine/geometry.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {

class Widget;

enum class TouchPhase { Began = 0, Moved = 1, Ended = 2, Cancelled = 3 };

// One finger. Places are in design units from the lower left corner of the screen.
struct Touch
{
    int id = 0;
    Vec2 location;
    Vec2 previous;
    Vec2 start;
};

using Touches = std::vector<Touch>;

// Hears all fingers that changed in one event together.
struct AllTouchesListener
{
    std::function<void(const Touches&)> began, moved, ended, cancelled;
};

// Claims single fingers: only a touch whose `began` returned true is followed.
struct TouchListener
{
    std::function<bool(const Touch&)> began;
    std::function<void(const Touch&)> moved, ended, cancelled;
    bool swallow = false;
};

// What became of a finger that went down.
struct TouchAnswer
{
    std::string taker;   // name of the node that took it, or of the nearest one around it
    std::string refusal; // why nobody was to hear it; empty when nothing stood in the way
};
const TouchAnswer& lastTouch();

// The widget that would get a touch which begins there now; null = none.
Widget* touchTarget(Vec2 stagePoint);

// The tap that is being handled brings up something beside the game, such as a browser: a second one close
// behind it is its other half.
void openedOutside();

enum Key : int {
    kKeyBack = 6,
};

// Called when a key is released, for what a finger in the middle of the screen would reach.
using KeyListener = std::function<void(int key)>;

} // namespace engine
