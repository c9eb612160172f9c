#pragma once

#include "widgets/taps.h"

// What can be touched now is decided here; gameScene has the questions that need the town. Over the town lie,
// from below:
enum TownZ : int {
    Z_MAIN_MENU = 100,
    Z_LISTS = 101, // buildings, storage, presents
    Z_BONUS = 102,
    Z_CARD = 103, // of one object; windows about friends
    Z_QUESTION = 105,
    Z_WINDOW = 110,
    Z_NEWS = 120,
    Z_ARROW = 150,   // of the tutorial
    Z_TALK = 200,    // the guide; windows of requests, raids and orders
    Z_OUTCOME = 300, // of what those asked for
    Z_LOADING = 999,
    Z_FRONT = 1000, // dialogs over all of that
    Z_INDICATOR = 1000,
    Z_NOTICE = 1010, // of the connection
    Z_LAST_NOTICE = 2000,
    Z_SHIELD = 20000, // while a reply is awaited; it lets touches through to dialogs
    Z_EVENT_START = 20001,
};

// What stands in the way of a tap on the town or its menus.
enum Block : unsigned {
    BLOCK_REPLY = 1 << 0,    // one is awaited
    BLOCK_DIALOG = 1 << 1,   // a dialog or a popup is open
    BLOCK_WINDOW = 1 << 2,   // so is the one window
    BLOCK_LIST = 1 << 3,     // so is the list window
    BLOCK_SHOW = 1 << 4,     // the animation of a request, raid, order or event runs
    BLOCK_TALK = 1 << 5,     // the guide speaks of an event
    BLOCK_START = 1 << 6,    // bonus and news of the start come first
    BLOCK_LESSON = 1 << 7,   // the tutorial
    BLOCK_SWIPE = 1 << 8,    // a finger is collecting
    BLOCK_TAP = 1 << 9,      // another tap was taken a moment ago
    BLOCK_GESTURE = 1 << 10, // the finger that is down has done its work
};

void ignoreGesture(bool rest); // the rest of it, until all fingers are up

void removeTownIndicator(); // the busy shield, where there is a town
