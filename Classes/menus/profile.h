#pragma once

#include "engine/node.h"

#include <string>

// The player's profile.
class gameProfile : public engine::Layer
{
public:
    static engine::Ref<gameProfile> create() { return {}; }
    static gameProfile* sharedGameProfile();           // null while the window is closed
    void setAndroidEditImage(const std::string& path); // the picture that the player picked

    int profile_name_state = 0; // of the name on its way to the server; 99 = refused
    int profile_comment_state = 0;
};
