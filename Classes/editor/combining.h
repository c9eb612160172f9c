#pragma once

#include <string>

class gameScene;
struct Build_Object;

// The building rises no further until it is rebuilt once.
bool needsRebuild(const Build_Object& object);
// So it does at this place in build_objects, and the buildings that it takes stand around it.
bool canRebuild(gameScene& town, int index);
std::string missingNeighbours(int object_id); // told when they don't

// The combination found last, once the player has agreed: the materials go at once, what they make comes down
// a moment later. False when it can't be had.
bool combineBuildings(gameScene& town);
void finishCombining(gameScene& town); // one frame
