#pragma once

#include "engine/node.h"

// The title screen.
class gameLogin : public engine::Layer
{
public:
    gameLogin();
    ~gameLogin() override;
    static engine::Ref<engine::Scene> createScene();
    static gameLogin* sharedLoginScene(); // null once it is gone

    int login_state = 0; // step of the login; 0 waits for the player
};
