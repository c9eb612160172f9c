#pragma once

#include <cstddef>

void thinOutGameQueue(); // folds placements, drops reports that a newer one replaces
void dropGameHead();
void dropGameRequest(std::size_t place); // in the queue
