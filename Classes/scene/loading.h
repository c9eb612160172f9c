#pragma once

// Which town a loading brings; friend_visit_flag keeps it until the next one.
enum Loading : int {
    LOADING_OWN = 0,
    LOADING_VISIT = 1,
    LOADING_HOME = 2, // the own one again
};

// Every loading starts here: first the counters, then the screen that shows them.
void startLoading(Loading town);
void cancelLoading(); // a visit failed: the town comes back as it was
void forgetTown();    // of a play that ended without the way back to the title

struct Town;
void takeOffField(const Town& town); // its nodes leave the screen
