#pragma once

#include "records/dialog_kinds.h"

#include <span>
#include <string>
#include <vector>

// What the player holds besides buildings. master_item has the names and descriptions.

// An item of the server that the game doesn't know lies in the storage by its name, and a tap tells what it
// is. To give it a picture and a use: name its id here, and add its row in items.cpp. Drops, rewards,
// presents and the storage follow.

enum ItemId : int {
    ITEM_CRYSTAL = 0, // of rewards and drops; the purse keeps it
    ITEM_RED_PIECE = 1,
    ITEM_BLUE_PIECE = 2,
    ITEM_GREEN_PIECE = 3,
    ITEM_YELLOW_PIECE = 4,
    ITEM_PURPLE_PIECE = 5, // one of each colour makes a crystal
    ITEM_GREY_PIECE = 6,
    ITEM_GACHA_TICKET = 101,
    ITEM_SCOUT_TICKET = 102,
    ITEM_SCOUT_TICKET_B = 103,
    ITEM_DRINK = 104,
    ITEM_HALF_DRINK = 105,
};
inline constexpr int kPieceColors = 5;

enum class ItemUse {
    None,  // a tap tells what it is
    Piece, // of a crystal: it isn't kept in the storage
    Draw,  // leads to the gacha
    Scout,
    Drink,
};

struct Item
{
    int id;
    const char* picture;
    ItemUse use = ItemUse::None;
    int stored_as = 0;                               // object id of its place in the storage
    const char *name_key = nullptr, *name = nullptr; // null: as master_item has it
};

// What a drink restores: in the server's words, and in the player's.
struct Drink
{
    int item_id;
    DialogKind question;
    const char *recovery, *key, *japanese;
};

Item itemOf(int id);
Item itemStoredAs(int object_id);
std::vector<Item> storageItems(); // all that may lie in the storage
std::string nameOf(const Item& item);
std::span<const Drink> drinks(); // connection::recovery_type is a place in here
