#pragma once

#include "engine/application.h"

#include <string>

// Address of the configuration server, ends in "/". The host program may set another before the launch.
extern std::string config_server;
// Likewise, of the server with the page for players' questions; while it is empty there is none to open.
extern std::string support_server;

// What the phone calls on the game: launch, and the way to the background and back.
class AppShell : public engine::Application
{
public:
    void launch() override;
    void toBackground() override;
    void toForeground() override;
};
