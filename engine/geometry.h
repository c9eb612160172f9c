#pragma once

#include <cstdint>

namespace engine {

struct Vec2
{
    float x = 0, y = 0;
    friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vec2 operator*(Vec2 a, float k) { return {a.x * k, a.y * k}; }
    friend bool operator==(Vec2, Vec2) = default;
};

struct Size
{
    float width = 0, height = 0;
    friend bool operator==(Size, Size) = default;
};

struct Rect
{
    float x = 0, y = 0, width = 0, height = 0;
    float right() const { return x + width; }
    float top() const { return y + height; }
    bool contains(Vec2 p) const { return p.x >= x && p.x <= right() && p.y >= y && p.y <= top(); }
    bool touches(const Rect& o) const { return x < o.right() && o.x < right() && y < o.top() && o.y < top(); }
    friend bool operator==(const Rect&, const Rect&) = default;
};

Rect common(const Rect& a, const Rect& b); // without width or height when they lie apart

struct Color
{
    uint8_t r = 255, g = 255, b = 255, a = 255;
    friend bool operator==(Color, Color) = default;
};

inline constexpr Color kWhite{255, 255, 255, 255};
inline constexpr Color kBlack{0, 0, 0, 255};

// Maps (x, y) to (a·x + c·y + tx, b·x + d·y + ty). The y axis points up.
struct Transform
{
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    Vec2 apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    // First `inner`, then this.
    Transform operator*(const Transform& inner) const
    {
        return {a * inner.a + c * inner.b,        b * inner.a + d * inner.b,
                a * inner.c + c * inner.d,        b * inner.c + d * inner.d,
                a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
    }
    // A transform that flattens everything has no inverse; it then maps to the origin.
    Transform inverse() const;
    // The upright box around the transformed rectangle.
    Rect bounds(const Rect& r) const;
};

} // namespace engine
