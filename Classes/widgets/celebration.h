#pragma once

#include "engine/node.h"
#include "engine/sprite.h"

// What makes a window feel like a small feast.

void hideSparkles(const engine::Node* layout);                  // its "kira_0" and so on; nothing without one
void twinkle(engine::Node& star);                               // shrinks and grows for good
engine::Node* addConfetti(engine::Node& layer, int zOrder = 0); // over the whole screen

// Shows the stamp high over its page and lets it fall: it grows smaller, the faster the higher the rate.
engine::Ref<engine::Action> stampFall(engine::Sprite& stamp, float from, float to, float rate);
