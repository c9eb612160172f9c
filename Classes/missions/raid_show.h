#pragma once

class gameScene;

void runRaid(gameScene& town); // the raids' part of the town's frame
void endFailedRaid();          // one whose time ran out while the player was away
