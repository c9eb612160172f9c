#pragma once

#include "records/session.h"

// Every loading starts here: first the counters, then the screen that shows them.
void startLoading(Loading town);
void cancelLoading(); // a visit failed: the town comes back as it was
void forgetTown();    // of a play that ended without the way back to the title

struct Town;
void takeOffField(const Town& town); // its nodes leave the screen
