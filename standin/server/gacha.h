#pragma once

#include "standin/server/world.h"

namespace standin {

std::string gachaPage(const World& world, bool english); // what is in, what it costs, how likely it is

} // namespace standin
