#pragma once

#include "engine/geometry.h"
#include "records/build_object.h"
#include "records/grid.h"
#include "records/purse.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

class gameScene;

// What placing an object shares, wherever it comes from: shop, storage or temporary stock.

Cell middleCell(); // of the screen
std::shared_ptr<Build_Object> newObject(int object_id, int instance_id = 0, int color = 1, int grade = 1);
// Puts an object in hand, half transparent, on the next free cell. Without room it stands there all the same
// and mydata->no_free_cell is set.
void takeInHand(gameScene& town, const std::shared_ptr<Build_Object>& object, Cell nearest,
                std::span<const Cell> offsets = offset_grid_xy);
// Adds it to what is pending; nothing more.
void addPending(gameScene& town, const std::shared_ptr<Build_Object>& object, Cell cell);
// The object in hand follows the finger; red where it can't stand. From the stock it goes anywhere, and fast.
void dragObject(gameScene& town, int x, int y, bool fromStock = false);
bool pendingFits(); // the object in hand

// A line of roads or small decorations between two flags, shown by ghosts. It starts on the free cell nearest
// to the middle of the screen.
void startRoadLine(gameScene& town, std::span<const Cell> offsets = offset_grid_xy);
void removeRoadLine(gameScene& town);
int saveRoadLine(gameScene& town, bool stored); // from the storage. Returns the sound

void bounce(Build_Object& object); // a hop of pleasure

bool holdsObject(int x, int y); // a finger on the screen
bool canTurn(const Build_Object& object);
bool standsFree(const Build_Object& object); // nothing is in its way
void selectObject(gameScene& town, Build_Object& object);

// The town would lack the power that these make.
bool starvesTown(gameScene& town, const std::vector<Build_Object*>& leaving);

Price buildingPrice(int object_id);          // of one from the shop
int roadStamina(int stamina);                // a tenth, but something
Price roadPrice(int object_id, bool stored); // of one tile of a line

// ---- what is parked while the town is rearranged; the server knows nothing of it ----

void dropParking();                                          // the finger that parks lets go
void parkAgain(const std::shared_ptr<Build_Object>& object); // after it was in hand
void returnParked(gameScene& town);                          // when the design mode has ended
// For the server a parked object still stands at its old place. Whoever comes there has to find another one
// for it first. Adds those that give way to the list; false when one of them can't.
bool makeWay(std::vector<Build_Object*>& moved);
// To the server: where these stand now.
void reportPlaces(const std::vector<Build_Object*>& objects, bool byPlayer = true);
