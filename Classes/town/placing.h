#pragma once

#include "engine/geometry.h"
#include "records/build_object.h"
#include "records/grid.h"
#include "records/purse.h"

#include <cstdint>
#include <span>

class gameScene;

// What placing an object shares, wherever it comes from: shop, storage or temporary stock.

// Puts an object in hand, half transparent, on the free cell nearest to the middle of the screen. Without
// room it stands there all the same and mydata->no_free_cell is set.
Build_Object& takeNewObject(gameScene& town, int object_id, int instance_id = 0, int color = 1, int grade = 1,
                            std::span<const Cell> offsets = offset_grid_xy);
// Adds it to what is pending; nothing more.
Build_Object& addPending(gameScene& town, int object_id, Cell cell, int instance_id, int color, int grade);
// The object in hand follows the finger; red where it can't stand. From the stock it goes anywhere, and fast.
void dragObject(gameScene& town, int x, int y, bool fromStock = false);
bool pendingFits(); // the object in hand

// A line of roads or small decorations between two flags, shown by ghosts. It starts on the free cell nearest
// to the middle of the screen.
void startRoadLine(gameScene& town, std::span<const Cell> offsets = offset_grid_xy);
void removeRoadLine(gameScene& town);
int saveRoadLine(gameScene& town, bool stored); // from the storage. Returns the sound

void giveUpPlacing(gameScene& town); // back to play
void returnToList(gameScene& town);  // or to the design mode that the placing began from
void hideTools(gameScene& town);     // those beside the object in hand
void bounce(Build_Object& object);   // a hop of pleasure

Price buildingPrice(int object_id);          // of one from the shop
int roadStamina(int stamina);                // a tenth, but something
Price roadPrice(int object_id, bool stored); // of one tile of a line
