#pragma once

class gameScene;

// The building at this place in build_objects can become a better one, and those that it takes stand around
// it.
bool canRebuild(gameScene& town, int index);
