#pragma once

#include "engine/director.h"
#include "records/server_time.h"

#include <string>

// Address of the configuration server, ends in "/". The host program may set another before the launch.
extern std::string config_server;

// What the phone calls on the game: launch, and the way to the background and back.
class AppShell : public engine::Application
{
public:
    void launch() override;
    void toBackground() override;
    void toForeground() override;

    // Seconds to the end while the device's clock, so many hours ahead, lies between the two dates, else -1.
    static double check_difftime(const std::string& start, const std::string& end, int hours);
};
