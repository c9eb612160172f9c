#pragma once

#include <cstddef>

class gameScene;

// Whether a building or the city hall can rise.
enum UpgradeCheck : int {
    UPGRADE_POSSIBLE = 0,
    UPGRADE_UNPAID = 1, // crystals, or the city hall's points, don't suffice
    UPGRADE_AT_TOP = 3,
    UPGRADE_NO_COINS = 4,
};
