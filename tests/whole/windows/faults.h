#pragma once

#include "boxes.h"

#include <string>
#include <vector>

// What a player would call a mistake on the screen: texts that are cut, covered or run into each other,
// buttons that can't be reached, pictures out of shape.
std::vector<std::string> faultsOf(const std::vector<DrawnItem>& items, engine::Size screen);
