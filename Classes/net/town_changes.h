#pragma once

#include "records/build_object.h"
#include "records/owned.h"

#include <cstdint>

// What the connection itself changes in the town.

void leaveField(const Build_Object& object);    // takes its sprites off the field
void payBack(int currency, std::int64_t price); // Currency; crystals come back as free ones

SharedList<Build_Object>& ownTown(); // the player's; during a visit it stands aside
// Object id of the oldest exchange whose storage id the server has not sent yet; 0 = none waits.
int takeOldestExchange();
