#pragma once

// How often the player has done what an award or a citizen's request counts. It outlives the game, in case
// that this ends before the server has heard.

enum class Counter { Award, Request };

void keepCount(Counter counter, int id, int times);
int keptCount(Counter counter, int id); // 0 none
