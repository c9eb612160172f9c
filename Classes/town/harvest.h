#pragma once

#include "records/build_object.h"
#include "records/purse.h"

#include <string>

class gameScene;

// What collecting by hand, collecting all and the timers share.

inline constexpr int kDirtInterval = 5400; // frames until a tended building may get dirty
inline constexpr int kMostItems = 999;     // of one kind

int eventProductOf(const Build_Object& factory); // id of what an event factory makes

// The building starts over, without an icon.
void clearIcon(Build_Object& object);

bool isReady(const Build_Object& object); // to be collected

void endStroke(gameScene& town); // what the finger has collected goes out as one request
// What is ready, before the building changes or goes. False without the stamina for it, which is told.
bool collectAtOnce(gameScene& town, const Build_Object& object);

void endCleaning(Build_Object& object); // its bonus is used up

struct Yield
{
    int coins = 0;
    int rate = 0; // bonus in percent
};
// Coins of a building or of a product slot. Taken ones are on their way to the wallet.
Yield yieldOf(gameScene& town, const Build_Object& object, int slot);
Yield takeYield(gameScene& town, const Build_Object& object, int slot);

// A product, and what it counts for the player's order.
struct Delivery
{
    int product = 0;
    int volume = 0, helpers = 0; // 0 without an order event
    bool wanted = false;         // by the order under way
    int before = 0;              // delivered so far
};
Delivery deliver(const Build_Object& factory);

// The point of the field, relative to cell (0, 0), lies on the icon that is shown.
bool isOnIcon(const Build_Object& object, engine::Vec2 fieldPoint);

// Dates that the server gets with a collection.
std::string dirtDate(const Build_Object& object);
std::string readyDate(const Build_Object& object, int slot);

// Something lies on the map until it is picked up; the type is a DropType. The player has it at once: what he
// got is returned as a price.
Price addDrop(gameScene& town, int type, int gx, int gy, int z, int volume);
int dropDepth(int gx, int gy);
// 100 and what the running event adds for its objects that stand in the town: "sp_drop_rate" and the like.
int eventRate(const std::string& column);
