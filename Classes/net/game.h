#pragma once

#include "records/purse.h"

#include <string>

namespace engine {
class Node;
}

// All that the wire asks of the game above it, which answers in game/wire.cpp, errors.cpp and refused.cpp.
// Nothing else up there is known here.

// --- the game queue: of the town, or of the title before it ---
void requestGranted(const std::string& api, const Price& price); // the head has left the queue
void townError(const std::string& api,
               int code); // the player is told, and the head leaves the queue or stays
void loginError(const std::string& api, int code);
// The player is told; his OK sends the head again.
void connectionLost(bool in_town, bool lacks_room);
// The server has refused the head: it leaves the queue, and the town what it did in advance. What was asked
// for later on the same buildings goes with it.
void refuseGameHead();
void freeTitle(); // it takes taps again: the next one begins anew
void masterDataCame();

// --- the menu queue: of a window ---
engine::Node* showWaiting(engine::Node& window);
void endWaiting(engine::Node& shown);
void visitBegins(); // the town gives way to the loading screen
enum class Failure {
    Refused, // with the server's code
    Maintenance,
    NoConnection,
    Unreadable,
};
void menuRequestFailed(engine::Node* window, const std::string& api, Failure failure, int code = 0);
