#pragma once

#include "engine/object.h"
#include "engine/sprite.h"

#include <vector>

// The pictures of an animation, PREFIX000.png and on. Each file is looked for once, so that showing the next
// one costs nothing.
class FrameSeries
{
public:
    // With two digits, PREFIX00.png and on.
    FrameSeries(const char* prefix, int count, int digits = 3);
    int count() const { return int(m_pictures.size()); }
    void show(engine::Sprite& sprite, int frame); // beyond the last one it begins again

private:
    const char* m_prefix;
    int m_digits;
    std::vector<engine::Weak<engine::Texture>> m_pictures;
};
