#pragma once

#include "records/scene_data.h"

class gameScene;

// What plays in the town while it takes no taps: a site opens, a raid or an order begins, a troublemaker
// leaves. One at a time; the scene's mode says which. A new one is a mode and a row in shows.cpp.

// At once when the town is in play and quiet, else as soon as it is: nothing that is edited, told or shown is
// cut short.
void beginShow(SceneMode show);
void leaveShows(); // the town is left: what waits there is void, but its news is told at home
void endShow();
void runShows(gameScene& town); // one frame

// The banner of a new event is one too.
bool isShowOn(const gameScene& town);
bool isQuiet(); // nothing else plays or waits for an answer

// --- a frame of each; it ends the show, too ---
void runSiteEffect(gameScene& town); // town/land.cpp
void showRaidStart(gameScene& town); // missions/raid_show.cpp
void showRaidLeave(gameScene& town);
void removeShow(gameScene& town); // missions/city_show.cpp: what is left of one that was cut short
