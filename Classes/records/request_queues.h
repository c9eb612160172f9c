#pragma once

#include "records/purse.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace picojson {
class value;
}
class connection;

extern connection* cont;      // the login scene's
extern connection* game_cont; // the town's

// What waits for the server, the head first.
struct QueuedRequest
{
    std::string api;
    std::map<std::string, picojson::value> members;
    Price price{};            // taken in advance
    std::int64_t handler = 0; // touch, answer or timer that asked for it
    bool came_empty = false;  // its last answer
};
extern std::vector<QueuedRequest> picoobj;      // game queue
extern std::vector<QueuedRequest> menu_picoobj; // menu queue
bool isQueued(const std::string& api);          // in the game queue
int onItsWay(int Price::*figure); // taken for what the server has yet to hear of: all but the head
