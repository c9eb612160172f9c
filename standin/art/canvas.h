// Drawing helpers: one cairo picture with rounded, slightly outlined shapes.
#pragma once

#include <cairo.h>

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace art {

struct Colour
{
    double r = 0, g = 0, b = 0, a = 1;

    Colour() = default;
    Colour(uint32_t rgb, double alpha = 1)
        : r((rgb >> 16 & 255) / 255.0), g((rgb >> 8 & 255) / 255.0), b((rgb & 255) / 255.0), a(alpha)
    {
    }
    Colour mix(const Colour& other, double share) const;
    Colour light(double share) const { return mix(Colour(0xffffff, a), share); }
    Colour dark(double share) const { return mix(Colour(0x3a2433, a), share); }
    Colour fade(double alpha) const;
};

struct Point
{
    double x = 0, y = 0;
};

// The line round all things of this world.
inline const Colour kInk{0x6b4432};

class Canvas
{
public:
    Canvas(int width, int height);
    ~Canvas();
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    int width() const { return m_width; }
    int height() const { return m_height; }
    cairo_t* cairo() const { return m_cairo; }
    // Starts again with an empty picture of another size.
    void resize(int width, int height);
    // The first row that shows anything; the height when all is clear.
    int firstRow() const;
    // Copies a part of another picture.
    void copy(const Canvas& from, int fromX, int fromY, int width, int height, int x, int y);
    // 32-bit pixels, alpha premultiplied; call touched() after writing.
    uint32_t* row(int y) const;
    void touched() const;

    // Width of the line round every filled shape; 0 switches it off.
    void outline(double width) { m_line = width; }
    double outline() const { return m_line; }

    // Filled shapes with an outline in a darker tone of their colour.
    void box(double x, double y, double w, double h, double radius, const Colour& fill);
    void oval(double cx, double cy, double rx, double ry, const Colour& fill);
    void poly(const std::vector<Point>& points, const Colour& fill);
    // A path: M, L, C, Q, Z with absolute numbers, O cx cy rx ry (ellipse), R x y w h radius (rounded box).
    void shape(std::string_view path, const Colour& fill);
    void stroke(std::string_view path, const Colour& colour, double width);
    void line(const std::vector<Point>& points, const Colour& colour, double width);

    // Path building for callers with special fills.
    void boxPath(double x, double y, double w, double h, double radius);
    void ovalPath(double cx, double cy, double rx, double ry);
    void polyPath(const std::vector<Point>& points);
    void path(std::string_view text);
    // Fills the current path from top colour to bottom colour between y0 and y1.
    void fillDown(double y0, double y1, const Colour& top, const Colour& bottom);
    void fillAround(double cx, double cy, double radius, const Colour& inner, const Colour& outer);
    void fill(const Colour& colour);
    void paintPath(const Colour& colour);

    // Text in the game's face, centred on (cx, cy), squeezed to maxWidth when given.
    void text(const std::string& text, double cx, double cy, double size, const Colour& colour,
              const Colour& edge = {}, double edgeWidth = 0, double maxWidth = 0);

    void png(const std::string& file) const;

private:
    void source(const Colour& colour);

    int m_width;
    int m_height;
    double m_line = 1.2;
    cairo_surface_t* m_surface;
    cairo_t* m_cairo;
};

// Moves, scales and turns what is drawn while it lives.
class Placed
{
public:
    Placed(Canvas& canvas, double x, double y, double scale = 1, double degrees = 0);
    Placed(Canvas& canvas, double x, double y, double scaleX, double scaleY, double degrees);
    explicit Placed(Canvas& canvas, const cairo_matrix_t& matrix);
    ~Placed();
    Placed(const Placed&) = delete;
    Placed& operator=(const Placed&) = delete;

private:
    Canvas& m_canvas;
};

// A repeatable number from 0 up to 1 for the n-th choice of a seed.
double chance(uint32_t seed, uint32_t n);
int pick(uint32_t seed, uint32_t n, int count);

} // namespace art
