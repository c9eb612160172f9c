#pragma once

#include <cstddef>

class gameScene;

inline constexpr int kWorker = 20001, kFriendsWorker = 20003; // character ids

// Workers walk the town while a site needs them; a friend's town has some that come along to the player's
// own.
void offerWorkers(gameScene& town);
// One frame of a worker who was tapped. True when he is gone.
bool runWorker(gameScene& town, std::size_t index);
