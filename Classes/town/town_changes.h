#pragma once

#include "records/build_object.h"
#include "records/owned.h"

#include <cstdint>

// What the connection itself changes in the town.

void leaveField(const Build_Object& object); // takes its sprites off the field

// Object id of the oldest exchange whose storage id the server has not sent yet; 0 = none waits.
int takeOldestExchange();
