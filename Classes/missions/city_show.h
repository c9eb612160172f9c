#pragma once

#include "records/mission_modes.h"

#include <string>

namespace engine {
class Node;
}
class gameScene;

// What plays in the town before a page of the mission window opens: a raid or an order begins, or a
// troublemaker leaves.
struct CityShow
{
    MissionMode page;
    std::string actor, animation;       // who comes or goes, and how
    std::string banner;                 // over the screen, ahead of him; such a show can be skipped
    const engine::Node* from = nullptr; // where he is; null: the city hall
};

void playShow(gameScene& town, const CityShow& show); // one frame; ends with the page
void endWithPage(gameScene& town, MissionMode page);
bool mayBegin(const gameScene& town); // a raid or an order: nothing else does
