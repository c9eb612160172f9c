#pragma once

// What the player does, as the missions and the table of costs number it.
enum ActionId : int {
    ACTION_BUILD = 1,
    ACTION_UPGRADE = 3,
    ACTION_SELL = 4,
    ACTION_EXCHANGE = 5, // for recycle points
    ACTION_REPAIR = 6,
    ACTION_COLOR = 7,
    ACTION_STORE = 9,
    ACTION_PLACE_STORED = 10,
    ACTION_FRIENDSHIP = 14,
    ACTION_COLLECT = 21,
    ACTION_CLEAN = 22,
    ACTION_SPEED_UP = 23,
    ACTION_FRIENDS = 30, // only leads to them
    ACTION_POST = 35,    // on a message board
    ACTION_COLLECT_ALL = 46,
    ACTION_COMPLETE_SITE = 49,
    ACTION_HELP = 52, // with a friend's raid or order
    ACTION_RAID = 53, // only leads to it
    ACTION_CLEAN_FRIEND = 61,
    ACTION_PLACE_CUSTOM = 66, // a part of the city hall's zone
    ACTION_REQUEST = 68,      // only leads to them
    ACTION_PRODUCE = 70,
    ACTION_TRADE = 71,
    ACTION_DRAW = 72,
    ACTION_CONVERT = 73, // pieces into crystals
    ACTION_CITYHALL_LOOK = 74,
    ACTION_CUSTOM_PART = 75,
    ACTION_COLLECT_EVENT = 77,
    ACTION_COMBINE = 78,
    ACTION_REBUILD = 79,
    ACTION_SPEED_UP_FACTORY = 80,
    // Unlocked by a city level
    ACTION_EVENTS = 2001,
    ACTION_REQUESTS = 2002,
    ACTION_COLORS = 2003,
    ACTION_UPGRADES = 2004,
    ACTION_COMBINING = 2005,
};

// What the awards count: connection::award_add and award_best.
enum AwardId : int {
    AWARD_POPULATION = 1,
    AWARD_CONVERTED = 2,
    AWARD_BUILT = 3,
    AWARD_COINS = 4,
    AWARD_PRODUCTS = 5,
    AWARD_REPAIRED = 6,
    AWARD_MOVED = 7,
    AWARD_STORED = 8,
    AWARD_SOLD = 9,
    AWARD_CLEANED = 10,
    AWARD_VISITED = 11,
    AWARD_HELPED = 12,
    AWARD_GIFTS = 13,
    AWARD_TRADED = 14,  // pieces
    AWARD_REWARDS = 15, // of raids, panels and orders
    AWARD_RAIDS = 16,   // of friends
    AWARD_LOGIN = 17,
    AWARD_DRAWN = 18,
    AWARD_UPGRADED = 19,
    AWARD_PAINTED = 20,
};
