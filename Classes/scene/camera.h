#pragma once

#include "engine/geometry.h"
#include "records/grid.h"

// Where the camera puts the field. Field points are relative to cell (0, 0); the camera is the field point in
// the middle of the screen, negated.

engine::Vec2 view_anc(float x, float y); // anchor of the field for a camera
void limitCamera();                      // to what the ground covers
bool cameraRests(float drift = 5);       // since the finger came down, which makes a tap of it

engine::Vec2 fieldPointAt(engine::Vec2 screenPoint);
Cell cellAt(engine::Vec2 screenPoint);
engine::Vec2 fieldPointOf(Cell cell);  // of its sprites, whole numbers
engine::Vec2 screenPointOf(Cell cell); // whole numbers
