#pragma once

#include "engine/node.h"

// The title screen.
class gameLogin : public engine::Layer
{
public:
    static engine::Ref<engine::Scene> createScene();
};
