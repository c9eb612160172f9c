#pragma once

#include "engine/host.h"

#include <memory>

// The app around the library, found while it was loaded; null off the phone. Whoever starts the engine
// hands it over as the platform's host.
std::shared_ptr<engine::HostActivity> javaHost();
