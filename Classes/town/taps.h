#pragma once

class gameScene;

// A tap on the town by scene mode; the points are screen points.
void tapBuilding(gameScene& town, int x, int y);  // play
void tapSelection(gameScene& town, int x, int y); // the editing modes
