#pragma once

#include "engine/surface.h"

#include <string>

namespace engine {

// The picture, made smaller while it is read: each pixel of the whole stands in memory for a moment only. Its
// shorter side keeps at least so many pixels, if it has them. Null when it can't be read or lacks a part.
Surface readJpeg(const std::string& file, int shorterSide);

} // namespace engine
