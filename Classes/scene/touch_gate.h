#pragma once

#include "widgets/dialog_count.h"
#include "widgets/heights.h"

// What can be touched now is decided here; gameScene has the questions that need the town.

// What stands in the way of a tap on the town or its menus.
enum Block : unsigned {
    BLOCK_REPLY = 1 << 0,   // one is awaited
    BLOCK_DIALOG = 1 << 1,  // a dialog or a popup is open
    BLOCK_WINDOW = 1 << 2,  // so is the one window
    BLOCK_LIST = 1 << 3,    // so is the list window
    BLOCK_SHOW = 1 << 4,    // something plays, or a combination comes down
    BLOCK_START = 1 << 5,   // bonus and news of the start come first
    BLOCK_LESSON = 1 << 6,  // the tutorial
    BLOCK_SWIPE = 1 << 7,   // a finger is collecting
    BLOCK_GESTURE = 1 << 8, // the finger that is down has done its work
};

void ignoreGesture(bool rest); // the rest of it, until all fingers are up

bool isSwiping();   // a finger is collecting
bool isCombining(); // what a combination makes is still to come down
