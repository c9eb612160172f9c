#pragma once

class gameScene;

void runRaid(gameScene& town);       // the raids' part of the town's frame
void endFailedRaid(gameScene& town); // one whose time ran out while the player was away
