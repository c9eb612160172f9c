/*
 * Works out the larger sums for rectangles and transforms: overlap, inverse and bounding box.
 */
#include "engine/geometry.h"

#include <algorithm>

namespace engine {

Rect common(const Rect& a, const Rect& b)
{
    const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    // For x from 0 to 10 and from 20 to 25 this gives 10 - 20 = -10, which becomes 0.
    return {x, y, std::max(0.0f, std::min(a.right(), b.right()) - x),
            std::max(0.0f, std::min(a.top(), b.top()) - y)};
}

Transform Transform::inverse() const
{
    float det = a * d - b * c;
    if (det == 0) {
        return {0, 0, 0, 0, 0, 0};
    }
    float k = 1 / det;
    return {d * k, -b * k, -c * k, a * k, (c * ty - d * tx) * k, (b * tx - a * ty) * k};
}

Rect Transform::bounds(const Rect& r) const
{
    // All four corners are needed: after a turn any of them may be outermost.
    Vec2 p[] = {apply({r.x, r.y}), apply({r.right(), r.y}), apply({r.x, r.top()}),
                apply({r.right(), r.top()})};
    auto [left, right] = std::minmax({p[0].x, p[1].x, p[2].x, p[3].x});
    auto [bottom, top] = std::minmax({p[0].y, p[1].y, p[2].y, p[3].y});
    return {left, bottom, right - left, top - bottom};
}

} // namespace engine
