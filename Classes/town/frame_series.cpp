/*
 * Picks the picture for a frame number, loads it when first needed and touches the sprite only if
 * it shows another.
 */
#include "town/frame_series.h"

#include <cstdio>

FrameSeries::FrameSeries(const char* prefix, int count, int digits)
    : m_prefix(prefix), m_digits(digits), m_pictures(std::size_t(count))
{
}

void FrameSeries::show(engine::Sprite& sprite, int frame)
{
    // Adding the count keeps negative frames in range: -1 of 25 becomes 24.
    const int number = (frame % count() + count()) % count();
    engine::Weak<engine::Texture>& picture = m_pictures[std::size_t(number)];
    if (!picture) {
        char name[128];
        std::snprintf(name, sizeof name, "%s%0*d.png", m_prefix, m_digits, number);
        picture = engine::textures().load(name);
    }
    if (picture && sprite.texture() != picture.get()) {
        sprite.setTexture(engine::Ref<engine::Texture>(picture.get()));
    }
}
