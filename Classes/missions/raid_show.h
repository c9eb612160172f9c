#pragma once

class gameScene;

void runRaid(gameScene& town);       // the raids' part of the town's frame
void showRaidStart(gameScene& town); // a frame of SCENE_RAID_START
void showRaidLeave(gameScene& town);
void removeMonster(); // from the city hall
void endFailedRaid(); // one whose time ran out while the player was away
