#pragma once

#include <string>

void thinOutGameQueue(); // folds placements, drops reports that a newer one replaces
void dropGameHead();
// The server has refused the head: it leaves the queue, and the town what it did in advance.
void refuseGameHead();
void raidStartFailed(); // the raid on its way may break out another time
