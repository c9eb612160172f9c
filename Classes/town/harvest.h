#pragma once

#include "records/build_object.h"
#include "records/purse.h"

#include <string>
#include <vector>

class gameScene;
namespace picojson {
class value;
}

// What collecting by hand, collecting all and the timers share.

inline constexpr int kDirtInterval = 5400; // frames until a tended building may get dirty
inline constexpr int kMostItems = 999;     // of one kind
inline constexpr int kMostCleanings = 10;  // then nothing gets dirty until it is collected

// Where the finger met an icon.
struct Tap
{
    int x, y;           // screen
    int fieldX, fieldY; // of the cell under it
};
Tap tapAt(int x, int y);
Tap tapOn(const Build_Object& object);

// The point of the field, relative to cell (0, 0), lies on the icon that is shown.
bool isOnIcon(const Build_Object& object, engine::Vec2 fieldPoint);
// Does what the icon stands for. False without the stamina for it, which is told.
bool tapIcon(gameScene& town, Build_Object& object, const Tap& tap);
void endStroke(); // what the finger has collected goes out as one request

bool isReady(const Build_Object& object); // to be collected
// What is ready, before the building changes or goes. False without the stamina for it.
bool collectAtOnce(gameScene& town, Build_Object& object);

struct Yield
{
    int coins = 0;
    int rate = 0; // bonus in percent
};
// Coins of a building or of a product slot.
Yield yieldOf(gameScene& town, const Build_Object& object, int slot);

// What is ready leaves the building, coins on their way to the wallet. The server hears of it with the
// stroke, or with `batch`. What the player got is returned as a price.
Price takeCoins(gameScene& town, Build_Object& object, const Tap& tap,
                std::vector<picojson::value>* batch = nullptr);
Price takeProducts(gameScene& town, Build_Object& factory, const Tap& tap,
                   std::vector<picojson::value>* batch = nullptr);

// The building starts over, without an icon.
void clearIcon(Build_Object& object);

bool cleanBuilding(gameScene& town, Build_Object& object, const Tap& tap);
void endCleaning(Build_Object& object); // its bonus is used up

// Dates that the server gets with a collection.
std::string dirtDate(const Build_Object& object);
std::string readyDate(const Build_Object& object, int slot);

// Something lies on the map until it is picked up; the type is an ItemId. The player has it at once: what he
// got is returned as a price.
Price addDrop(gameScene& town, int type, int gx, int gy, int z, int volume);
int dropDepth(int gx, int gy);
// 100 and what the running event adds for its objects that stand in the town: "sp_drop_rate" and the like.
int eventRate(const std::string& column);
