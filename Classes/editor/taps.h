#pragma once

#include "engine/geometry.h"

class gameScene;
struct Build_Object;

// A tap on the town by scene mode; the points are screen points.
void tapBuilding(gameScene& town, int x, int y);  // play
void tapSelection(gameScene& town, int x, int y); // the editing modes
void checkLongPress(gameScene& town);             // each frame; long_press.cpp

// The placed object that a finger means, or null. Between two buildings the cell decides; else a building is
// hit wherever its picture shows, in front of roads, decorations and bare ground.
Build_Object* objectUnder(engine::Vec2 screen, bool accepts(const Build_Object&));
// The server has yet to number it: the town waits for the reply that does.
bool awaitsNumber(gameScene& town, const Build_Object& object);
bool isOnPicture(const Build_Object& object, engine::Vec2 screen);
