// The small pictures on buttons, plates, balloons and signs.
#pragma once

#include "canvas.h"

namespace art {

// Draws the named icon centred on (cx, cy) in a square of the given side. Unknown names draw a question mark.
// A tint replaces the parts of the icon drawn in the colour "@".
void icon(Canvas& canvas, std::string_view name, double cx, double cy, double side,
          const Colour& tint = 0xe8574f);

} // namespace art
