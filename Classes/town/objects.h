#pragma once

#include "records/build_object.h"
#include "records/grid.h"

#include <array>
#include <vector>

class gameScene;

// What placing, moving and the grid view share.

// Order on the field: the nearer to the viewer the higher; roads lie below everything.
int depthOf(const Build_Object& object);
void moveObject(Build_Object& object, Cell cell); // with its sprites; the town finds it there
// Places in build_objects of everything that shares an edge with the footprint, until the next call.
const std::vector<int>& neighboursOf(int gx, int gy, int width);
// The entry that was chosen in the list window; 0 none.
int chosenEntry();
void addToField(engine::Node& field, Build_Object& object); // its sprites
// Turns the picture to the given side and remembers it.
void turnObject(Build_Object& object, int direction);
// The field follows a finger near the edge of the screen.
void scrollAtEdges(int x, int y, int slowness = 10);
Build_Object* cityHall();                      // null: the town has none
bool isCustomPart(const Build_Object& object); // of the city hall
// Not the city hall, key objects and the like.
bool isMovable(const Build_Object& object);

// Some methods of the town take a building's place in build_objects. -1 and null: there is none.
int placeOf(const Build_Object* object);
Build_Object* objectAt(int place);

// With what is parked, which comes back, be it in hand already.
std::array<const SharedList<Build_Object>*, 3> objectsOfTown();

// After another grade or colour; the grid view keeps its frames.
void refreshPicture(gameScene& town, const Build_Object& object);
