#pragma once

#include <string>

namespace standin {

// What a game in a window takes from the desk it stands on.

std::string systemLanguage(); // ja | en

// The game's date: the real one, whole years earlier, since the service ends in January 2017. The first
// start leaves at least ten years to play; the folder keeps how many years it went back.
std::string gameDate(const std::string& dataDir);

} // namespace standin
