#pragma once

#include "engine/node.h"

// What makes a window feel like a small feast.

void twinkle(engine::Node& star);                               // shrinks and grows for good
engine::Node* addConfetti(engine::Node& layer, int zOrder = 0); // over the whole screen
