#pragma once

#include "engine/node.h"

#include <string>

// The player's profile.
class gameProfile : public engine::Layer
{
public:
    static gameProfile* sharedGameProfile();           // null while the window is closed
    void setAndroidEditImage(const std::string& path); // the picture that the player picked
};
