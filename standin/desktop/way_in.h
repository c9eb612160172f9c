#pragma once

#include "standin/desktop/driver.h"

namespace standin {

// From anywhere before it into the town, as a player does it: logs in, agrees to the terms, waits.
Answer enterTown(Driver& driver);

} // namespace standin
