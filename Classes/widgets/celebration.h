#pragma once

#include "engine/node.h"

// What makes a window feel like a small feast.

void hideSparkles(const engine::Node* layout);                  // its "kira_0" and so on; nothing without one
void twinkle(engine::Node& star);                               // shrinks and grows for good
engine::Node* addConfetti(engine::Node& layer, int zOrder = 0); // over the whole screen
