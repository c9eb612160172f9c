#pragma once

#include <string>

namespace standin {
class Driver;
}

// What no button of the town leads to at once, by the names that pages.txt uses.
bool takeStep(standin::Driver& game, const std::string& name); // false: there is none of that name
