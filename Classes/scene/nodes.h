#pragma once

#include "engine/node.h"

#include <initializer_list>

// Several nodes at once. Those that a layout lacks are null and left out.

inline void showNodes(std::initializer_list<engine::Node*> nodes, bool visible)
{
    for (engine::Node* node : nodes) {
        if (node) {
            node->setVisible(visible);
        }
    }
}

inline void moveNodes(std::initializer_list<engine::Node*> nodes, float x, float y)
{
    for (engine::Node* node : nodes) {
        if (node) {
            node->setPosition(node->position() + engine::Vec2{x, y});
        }
    }
}
