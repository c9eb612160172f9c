#pragma once

#include "shell/town_records.h"

// What placing, moving and the grid view share.

// Order on the field: the nearer to the viewer the higher; roads lie below everything.
int depthOf(const Build_Object& object);
// Turns the picture to the given side and remembers it.
void turnObject(Build_Object& object, int direction);
// The field follows a finger near the edge of the screen, on every second call.
void scrollAtEdges(int x, int y);
