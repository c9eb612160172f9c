#pragma once

#include "records/people_object.h"

class gameScene;

// Puts a character on a cell, faded out; it appears within some frames.
People_Object& addCitizen(gameScene& town, int x, int y, PeopleKind kind, int chara_id);
// Somebody special appears on any road. Null when none was found.
People_Object* addCitizenOnRoad(gameScene& town, PeopleKind kind, int chara_id);
// Leaves the town for good, with its balloons.
void removeCitizen(std::size_t index);
