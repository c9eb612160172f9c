#pragma once

#include <string>

// An error code in answer to the head of the game queue: what the player is told, and what becomes of it.
void townError(const std::string& api, int code);
void loginError(const std::string& api, int code);

// Forgets the account on this device; the next start begins as a new player.
void resetAccount();
