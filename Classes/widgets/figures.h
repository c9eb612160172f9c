#pragma once

#include "engine/animation.h"

#include <string>

// Players with their animations in hand; the caller says what they play and where.

engine::Ref<ss::Player> makePlayer(const std::string& file); // without ".ssbp"
// Whoever walks the town, its guide too.
engine::Ref<ss::Player> makeCitizen(int chara_id, bool grey = false);
