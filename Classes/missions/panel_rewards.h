#pragma once

#include <picojson.h>

namespace engine {
class Sprite;
}

// The building that a complete board gives, by its row of "master_raid_panel".
void showPrize(engine::Sprite& picture, const picojson::value& board, float wholeSize);
