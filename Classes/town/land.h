#pragma once

#include "records/mission_records.h"

class gameScene;
struct Build_Object;

// Sites open up land. Each has a key object that stands in the town: a building under construction or a pond
// to clear.
MASTER_MISSION* siteOf(int site_unlock_id);    // null: there is no such site
int keyObjectOf(int site_unlock_id);           // object id
bool isBuildingSite(int key_object_id);        // not a pond
bool takesWorkers(const Build_Object& object); // of a site; the others are bare ground

MASTER_MISSION* nextSite(const gameScene& town); // that can be begun here; null: none

// Whether the land around a site is open, by the list of what is: the player's own or that on show.
bool siteIsOpen(const SharedList<AREA_DATA>& open, int map, int area, int site);
bool baseIsOpen(const SharedList<AREA_DATA>& open, const MASTER_MISSION& site, bool onlyStarted = true);

void askForOtherMap(gameScene& town); // over the old world or over the new land
