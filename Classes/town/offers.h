#pragma once

class gameScene;
struct MASTER_MISSION;

void offerRequests(gameScene& town);             // balloons over the citizens who have something to ask
bool tellsOfLand(const MASTER_MISSION& mission); // of the next site
bool isFulfilled(const MASTER_MISSION& mission); // what it wants stands in the town or can be made there
