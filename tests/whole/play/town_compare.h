#pragma once

#include <string>

namespace standin {
class Driver;
}

// What the game shows of the player's own town and purse, and the server has otherwise; empty when they
// agree. Only while nothing waits to be sent.
std::string differences(standin::Driver& game);
