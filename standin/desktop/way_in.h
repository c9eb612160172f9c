#pragma once

#include "standin/desktop/driver.h"

namespace standin {

// From anywhere before it into the town, as a player does it: logs in, agrees to the terms, waits, closes the
// news that the start shows unless they are wanted.
Answer enterTown(Driver& driver, bool closeNews = true);

// Does what the lesson under way asks for next: reads on, taps where the arrow points, drags the house.
void followGuide(Driver& driver);

// Frees all that the town holds, as on the way back to the title. Nothing is shown after it.
void leaveTown(Driver& driver);

} // namespace standin
