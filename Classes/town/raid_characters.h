#pragma once

#include "engine/geometry.h"

#include <cstddef>

class gameScene;
struct MASTER_RAID;
struct People_Object;

// A raid has somebody who causes it, and helpers whom the player calls one by one: normal and rare ones.

MASTER_RAID* raidInTown(const gameScene& town); // of the town on show; null: it has none
// The raid's call is open for that helper.
bool isWanted(const MASTER_RAID& raid, int chara_id);

void offerRaidCharacters(gameScene& town);
// One frame of a helper who was tapped. True when he is gone.
bool runRaidHelper(gameScene& town, std::size_t index);
// False when that character has nothing to do with a raid.
bool tapRaidCharacter(gameScene& town, People_Object& person);
inline constexpr const char* kHallMonster = "city_loop"; // without a troublemaker it sits on the city hall
void removeMonster();
bool tapMonster(gameScene& town, engine::Vec2 screenPoint); // false when it isn't there

void askForRaid(gameScene& town); // how it stands; the reply opens its page
