#pragma once

#include "engine/node.h"

struct MASTER_RAID;

inline constexpr float kFigureDrop = 36; // below the sprite that keeps its place

// Who causes the raid: somebody in the streets, or what sits on the city hall.
void showTroublemaker(engine::Node& page, const MASTER_RAID& raid);
// Who can be called. One of them, by his place in raid_character, is grey: he isn't here.
void showSpecialCharacters(engine::Node& page, const MASTER_RAID& raid, float drop = kFigureDrop,
                           int absent = -1);
