#pragma once

#include "shell/town_records.h"

#include <cstdint>

// What the connection itself changes in the town.

void leaveField(const Build_Object& object);    // takes its sprites off the field
void payBack(int currency, std::int64_t price); // Currency; crystals come back as free ones
