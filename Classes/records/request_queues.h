#pragma once

#include "records/purse.h"

#include <map>
#include <string>
#include <vector>

// The requests that wait for the server, name and members of each, the head first.

namespace picojson {
class value;
}
class connection;

extern connection* cont;                                            // the login scene's
extern connection* game_cont;                                       // the town's
extern std::vector<std::map<std::string, picojson::value>> picoobj; // game queue
extern std::vector<std::string> api_title;
extern std::vector<Price> api_price;                                     // taken in advance for each
extern std::vector<std::map<std::string, picojson::value>> menu_picoobj; // menu queue
extern std::vector<std::string> menu_title;
