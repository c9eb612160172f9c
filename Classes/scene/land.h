#pragma once

#include <string>

class gameScene;
struct MASTER_MISSION;

// Sites open up land. Each has a key object that stands in the town: a building under construction or a pond
// to clear.
MASTER_MISSION* siteOf(int site_unlock_id); // null: there is no such site
int keyObjectOf(int site_unlock_id);        // object id
bool isBuildingSite(int key_object_id);     // not a pond

void askForOtherMap(gameScene& town); // over the old world or over the new land
void runSiteEffect(gameScene& town);  // one frame of SCENE_SITE_EFFECT
