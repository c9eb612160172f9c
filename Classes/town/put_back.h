#pragma once

class gameScene;
struct BuildingBefore;

// What a refused request has done to a building. The town draws its roads anew afterwards.
void putBack(gameScene& town, const BuildingBefore& before);
