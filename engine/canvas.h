#pragma once

#include "engine/geometry.h"
#include "engine/sprite.h"
#include "engine/texture.h"

namespace engine {

// What nodes draw on. Quads are batched by texture; the y axis points up.
class Canvas
{
public:
    // Set by the walk over the tree before Node::draw.
    Transform transform;
    float opacity = 1; // own and inherited
    Color color;

    // `target` in the node's coordinates, `source` in texture pixels from the upper left.
    void picture(const Texture& texture, const Rect& source, const Rect& target, bool flipX = false,
                 bool flipY = false, bool additive = false);
    void nineSlice(const Texture& texture, const Rect& source, const Rect& target, const Insets& insets);
    void fill(const Rect& target, Color color);
    void flush();

    Canvas();
    ~Canvas();
    struct Batch;

private:
    friend class Stage;
    friend class View;
    void outlined(const Texture& texture, const Spot& spot, const Rect& target, bool flipX, bool flipY,
                  bool additive);
    void tiles(const Texture& texture, const Rect& source, const Rect& target, bool flipX, bool flipY,
               bool additive);
    std::unique_ptr<Batch> m_batch;
};

} // namespace engine
