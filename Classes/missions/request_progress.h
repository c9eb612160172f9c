#pragma once

class gameScene;
struct MASTER_MISSION;

// What the requests' windows share with the town.
MASTER_MISSION* missionWithId(int mission_id); // null: there is none
int placeOfMission(int mission_id);            // in master_mission; -1: there is none
bool isListed(const MASTER_MISSION& mission);  // it runs and is shown in the list of requests
void startMission(MASTER_MISSION& mission);    // counts from now on, for the server too
void clearMission(gameScene& town, int index); // tells of it; what waited for it begins
// Its citizen no longer asks.
void removeOffer(const gameScene& town, const MASTER_MISSION& mission);
