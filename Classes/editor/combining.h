#pragma once

#include <string>

class gameScene;
struct Build_Object;

// The building rises no further until it is rebuilt once.
bool needsRebuild(const Build_Object& object);
bool canRebuild(gameScene& town, const Build_Object& object); // and what that takes stands around it
Build_Object* rebuildable(gameScene& town);                   // the first such one that is selected, or null
std::string missingNeighbours(int object_id);                 // told when they don't

// The combination found last, once the player has agreed: the materials go at once, what they make comes down
// a moment later. False when it can't be had.
bool combineBuildings(gameScene& town);
void finishCombining(gameScene& town); // one frame
