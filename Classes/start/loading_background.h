#pragma once

#include "engine/node.h"

#include <string>

// The tiled background that drifts behind every loading screen. All screens go on from one place.
class gameLoading
{
public:
    // Puts the background where the layout has its placeholder sprite.
    static void initScrollBG(engine::Node* node, const std::string& name);
    static void updateScrollBG(engine::Node* node); // one step
};
