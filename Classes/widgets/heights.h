#pragma once

// What lies over what, from below, in the town and within each window. Dialogs that come later lie over
// everything that is open, whatever their own height, and so do windows (gameDialog::heightOver).
enum Height : int {
    Z_MAIN_MENU = 100,
    Z_LISTS = 101, // buildings, storage, presents
    Z_SHOW = 102,  // what plays in the town and shields it; windows and dialogs lie above
    Z_CARD = 103,  // of one object; login bonus, windows about friends
    Z_QUESTION = 105,
    Z_WINDOW = 110,
    Z_NEWS = 120,
    Z_ARROW = 150,   // of the tutorial
    Z_TALK = 200,    // the guide; windows of requests, raids and orders
    Z_OUTCOME = 300, // of what those asked for
    Z_AWARD = 500,   // reached, and its present
    Z_WAITING = 500, // of one window, for its own reply
    Z_LOADING = 999,
    Z_FRONT = 1000, // dialogs over all of that, and those within a window
    Z_INDICATOR = 1000,
    Z_NOTICE = 1010,  // of the connection; the ways out of the game
    Z_SHIELD = 20000, // while a reply is awaited; it lets touches through to dialogs
};
