#pragma once

#include "engine/node.h"
#include "engine/texture.h"

namespace engine {

// One picture. Anchor in the middle. Without a picture it measures 1 × 1 and draws nothing.
class Sprite : public Node
{
public:
    Sprite();
    explicit Sprite(std::string_view file);
    Sprite(std::string_view file, Rect rect);
    explicit Sprite(const Ref<Texture>& texture);

    // On failure the sprite keeps what it had. A new texture resets the rectangle to the whole picture.
    bool setTexture(std::string_view file);
    void setTexture(const Ref<Texture>& texture);
    Texture* texture() const { return m_texture.get(); }

    // Part of the texture, origin upper left; the content size follows.
    void setRect(Rect rect);
    Rect rect() const { return m_rect; }

    void setFlipX(bool on) { m_flipX = on; }
    void setFlipY(bool on) { m_flipY = on; }
    bool flipX() const { return m_flipX; }
    bool flipY() const { return m_flipY; }
    // Whether the picture shows at a point of its own coordinates, or is clear there.
    bool showsAt(Vec2 point) const;
    // Source alpha, one: light on top of what is there.
    void setAdditive(bool on) { m_additive = on; }
    bool additive() const { return m_additive; }
    // Shrinks to 0.8 and grows again, once a second. Unlike an action it costs nothing out of sight.
    void setBeating(bool on);

protected:
    void draw(Canvas& canvas) override;

private:
    Ref<Texture> m_texture;
    Rect m_rect;
    double m_beatsSince = 0;
    bool m_flipX = false, m_flipY = false, m_additive = false, m_beats = false;
};

struct Insets
{
    float left = 0, top = 0, right = 0, bottom = 0;
};

// A picture whose corners keep their size while the rest stretches.
class NineSprite : public Node
{
public:
    NineSprite(std::string_view file, Insets insets, Rect source = {});
    bool setTexture(std::string_view file);

protected:
    void draw(Canvas& canvas) override;

private:
    Ref<Texture> m_texture;
    Insets m_insets;
    Rect m_source; // empty = the whole picture
};

} // namespace engine
