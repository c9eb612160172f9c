#pragma once

#include "records/grid.h"
#include "records/people_object.h"

class gameScene;

// Who has been called flies straight to the building that waits for him.

inline constexpr int kWorkerFlight = 30, kHelperFlight = 10; // pixels a frame along the longer way

void flyTo(People_Object& person, Cell target,
           int speed); // sets direction and velocity; the state comes first
bool fly(gameScene& town, People_Object& person, Cell target); // one frame; true on arrival
// Where nobody has to arrive: gone at once, with a shine.
void vanish(gameScene& town, std::size_t index);
