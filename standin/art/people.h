// The inhabitants, wherever a picture shows one.
#pragma once

#include "look.h"

namespace art {

// Head and shoulders in a square of the given side.
void portrait(Canvas& canvas, int id, double cx, double cy, double side);
// The whole figure with its feet at (x, y), 75 high at scale 1, looking to the lower left (or right).
void figure(Canvas& canvas, int id, double x, double y, double scale, bool right = false);

} // namespace art
