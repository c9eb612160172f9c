#pragma once

#include "records/session.h"

inline constexpr double kTownInterval = 1.0 / 30; // between two frames

// Every loading starts here: first the counters, then the screen that shows them. game/loading.cpp goes on.
void startLoading(Loading town);
void cancelLoading(); // a visit failed: the town comes back as it was
void forgetTown();    // of a play that ended without the way back to the title
