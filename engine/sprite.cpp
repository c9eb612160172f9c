/*
 * Draws a picture from a texture, either as a whole or cut into nine parts. Setting a texture on a
 * Sprite resets its source rectangle, and the rectangle resets the node's size; draw() then maps
 * the rectangle to the size, so a size set afterwards stretches the picture.
 */
#include "engine/sprite.h"

#include "engine/canvas.h"
#include "engine/scheduler.h"

#include <cmath>

namespace engine {
namespace {

constexpr Size kNoPicture{1, 1}; // so that a width divided by it stays finite

} // namespace

Sprite::Sprite()
{
    setAnchor(0.5f, 0.5f);
    setSize(kNoPicture);
    setDrawsInsideBox(true);
}

Sprite::Sprite(std::string_view file) : Sprite()
{
    setTexture(file);
}

Sprite::Sprite(std::string_view file, Rect rect) : Sprite()
{
    // Without this check a failed load would leave a sprite with the rectangle's size but no
    // picture.
    if (setTexture(file)) {
        setRect(rect);
    }
}

Sprite::Sprite(const Ref<Texture>& texture) : Sprite()
{
    setTexture(texture);
}

bool Sprite::setTexture(std::string_view file)
{
    Texture* texture = textures().load(file);
    if (texture) {
        setTexture(Ref<Texture>(texture));
    }
    return texture != nullptr;
}

void Sprite::setTexture(const Ref<Texture>& texture)
{
    if (texture) {
        m_texture = texture;
        setRect({0, 0, texture->size().width, texture->size().height});
    }
}

void Sprite::setRect(Rect rect)
{
    m_rect = rect;
    setSize({rect.width, rect.height});
}

bool Sprite::showsAt(Vec2 point) const
{
    const auto [width, height] = size();
    if (!m_texture || !Rect{0, 0, width, height}.contains(point)) {
        return false;
    }
    // Points count up from the lower left, the texture down from the upper left, hence the turned
    // y. With size 100 × 50, rectangle (10, 20, 50, 25) and point (20, 10), x is 20, y is 40 and
    // the pixel asked for is (20, 40).
    const float x = m_flipX ? width - point.x : point.x, y = m_flipY ? point.y : height - point.y;
    return m_texture->showsAt(int(m_rect.x + x * m_rect.width / width),
                              int(m_rect.y + y * m_rect.height / height));
}

void Sprite::setBeating(bool on)
{
    m_beats = on;
    m_beatsSince = scheduler().seconds();
}

void Sprite::draw(Canvas& canvas)
{
    if (!m_texture) {
        return;
    }
    const auto [width, height] = size();
    Rect target{0, 0, width, height};
    if (m_beats) {
        const double beats = scheduler().seconds() - m_beatsSince;
        // Runs from 0 at full size to 0.2 half a second later and back; after 0.25 s it is 0.1.
        // Scaling the offset by the anchor keeps the anchor point in place.
        const float less = 0.2f - 0.4f * float(std::abs(beats - std::floor(beats) - 0.5));
        target = {width * anchor().x * less, height * anchor().y * less, width * (1 - less),
                  height * (1 - less)};
    }
    canvas.picture(*m_texture, m_rect, target, m_flipX, m_flipY, m_additive);
}

NineSprite::NineSprite(std::string_view file, Insets insets, Rect source) : m_insets(insets), m_source(source)
{
    setAnchor(0.5f, 0.5f);
    setDrawsInsideBox(true);
    setTexture(file);
}

bool NineSprite::setTexture(std::string_view file)
{
    Texture* texture = textures().load(file);
    if (texture) {
        m_texture = texture;
        // A size already set stays, so a new texture is stretched into it, unlike in Sprite.
        if (size() == Size{}) {
            setSize(m_source.width > 0 ? Size{m_source.width, m_source.height} : texture->size());
        }
    }
    return texture != nullptr;
}

void NineSprite::draw(Canvas& canvas)
{
    if (m_texture) {
        const Size whole = m_texture->size();
        const Rect source = m_source.width > 0 ? m_source : Rect{0, 0, whole.width, whole.height};
        canvas.nineSlice(*m_texture, source, {0, 0, size().width, size().height}, m_insets);
    }
}

} // namespace engine
