#pragma once

// What the connection remembers about the menu queue and about a visit that has begun.

void clearMenuQueue();
void rememberTownBeforeVisit();
