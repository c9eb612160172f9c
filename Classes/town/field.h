#pragma once

class gameScene;

// The ground of a town, laid while it loads.
void addFieldDecorations(gameScene& town);
void addEffectPools(gameScene& town);
void addMapTiles(gameScene& town);
void placeKeyObjects(gameScene& town);
