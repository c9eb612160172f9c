#pragma once

#include <string>

struct MASTER_MISSION;
struct M_EVENT_EVENT_POINT_REWARD;
struct M_EVENT_RANKING_BONUS;
struct M_REWARD;
struct PRESENT_LIST;
struct StMasterAwardReward;

// What the server gives: presents, and the rewards of whatever the player achieves. What its words for them
// mean is decided here.
struct Goods
{
    std::string type; // "object", "central_object", "item", "coin", "citymedal", "cristal", "cityhall_point"
    int key = 0;      // of the object, the decoration around the city hall or the item; money has none
    int count = 1;
};
Goods goodsOf(const PRESENT_LIST& present);
Goods goodsOf(const StMasterAwardReward& reward);
Goods goodsOf(const MASTER_MISSION& request);
Goods goodsOf(const M_REWARD& reward);
Goods goodsOf(const M_EVENT_EVENT_POINT_REWARD& reward);
Goods goodsOf(const M_EVENT_RANKING_BONUS& bonus);

int objectOf(const Goods& goods);             // id of the building or decoration; 0: it is none
std::string pictureOf(const Goods& goods);    // of an item or money; empty for all else
std::string nameOf(const Goods& goods);       // empty for an unknown type
std::string nameAndCount(const Goods& goods); // "Coins ×250"
std::string amountOf(const Goods& goods);     // "×3", or "1,000" of money; empty for an unknown type

// Items and money are the player's from now on. Objects come with ids of the server and lie in the storage.
void receive(const Goods& goods);
