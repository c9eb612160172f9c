// Solid shapes on the town's ground: u runs to the upper right, v to the upper left (both in tiles), z up in
// pixels.
#pragma once

#include "look.h"

#include <algorithm>

namespace art {

constexpr double kHalfTile = 36; // a tile is 72 wide and 36 high

struct Box
{
    double u0, v0, u1, v1, z0, z1;

    Box raised(double from, double to) const { return {u0, v0, u1, v1, from, to}; }
    Box grown(double by) const { return {u0 - by, v0 - by, u1 + by, v1 + by, z0, z1}; }
};

// Draws on a wall: the origin is its upper left end, x runs along the wall in pixels, y down.
using OnWall = std::function<void(Canvas& canvas, double width, double height)>;

class Iso
{
public:
    // (x, y): where the nearest corner (0, 0, 0) lies in the picture.
    // With a room, trees keep within so much to the left and right of it.
    Iso(Canvas& canvas, double x, double y, double room = 0) : m_canvas(canvas), m_x(x), m_y(y), m_room(room)
    {
    }

    Canvas& canvas() const { return m_canvas; }
    Point at(double u, double v, double z = 0) const
    {
        return {m_x + (u - v) * kHalfTile, m_y - (u + v) * kHalfTile / 2 - z};
    }

    // Moves a point so that something of the given half width stays inside the picture.
    Point inside(Point point, double half) const
    {
        if (m_room > half) {
            point.x = std::clamp(point.x, m_x - m_room + half, m_x + m_room - half);
        }
        return point;
    }

    void flat(double u0, double v0, double u1, double v1, const Colour& colour, double z = 0) const;
    void shade(const Box& box, double strength = 0.22) const;
    void walls(const Box& box, const Colour& colour) const;
    void block(const Box& box, const Colour& colour) const;
    // Two slopes with the ridge along u (or v), standing on the box's top; the end wall takes the wall
    // colour.
    void gable(const Box& box, double height, const Colour& roof, const Colour& wall, bool alongU,
               double over = 0.09) const;
    // Four slopes; a square box gives a pyramid.
    void hip(const Box& box, double height, const Colour& roof, double over = 0.09) const;
    void parapet(const Box& box, const Colour& wall, const Colour& top) const;
    void drum(double u, double v, double radius, double z0, double z1, const Colour& colour) const;
    void cone(double u, double v, double radius, double z, double height, const Colour& colour) const;
    void dome(double u, double v, double radius, double z, double height, const Colour& colour) const;
    // The two walls one sees: left faces the light, right lies in half shade.
    void onLeft(const Box& box, const OnWall& draw) const;
    void onRight(const Box& box, const OnWall& draw) const;

private:
    Canvas& m_canvas;
    double m_x;
    double m_y;
    double m_room;
};

// Things on walls.
void windowPane(Canvas& canvas, double x, double y, double w, double h, bool box = false);
void windowRows(Canvas& canvas, double width, double height, int columns, int rows, double top = 7,
                double foot = 9);
void door(Canvas& canvas, double cx, double bottom, double w, double h, const Colour& colour);
void awning(Canvas& canvas, double x, double y, double w, const Colour& colour, double drop = 11);
void signBoard(Canvas& canvas, double cx, double cy, double w, double h, const Colour& colour,
               const char* sign);
void bricks(Canvas& canvas, double width, double height);

// Things that stand on the ground or on roofs.
enum class Tree { round, fir, cherry, ginkgo, snow, bush };
void tree(const Iso& iso, double u, double v, double size, Tree kind = Tree::round);
void flowers(const Iso& iso, double u0, double v0, double u1, double v1, uint32_t seed);
void lantern(const Iso& iso, double u, double v, double height = 34);
void bench(const Iso& iso, double u, double v);
void flag(const Iso& iso, double u, double v, double z, double height, const Colour& colour, int frame = 0);
void smoke(const Iso& iso, double u, double v, double z, int frame, const Colour& colour = 0xffffff);
void chimney(const Iso& iso, double u, double v, double z, double height, const Colour& colour = 0xc9704f);
void fence(const Iso& iso, double u0, double v0, double u1, double v1, const Colour& colour = 0xffffff);
void rock(const Iso& iso, double u, double v, double size);
// What a flat roof carries: vents, a skylight, a few pots.
void roofThings(const Iso& iso, const Box& box, uint32_t seed);
void parasol(const Iso& iso, double u, double v, const Colour& colour);
// Water in a rounded basin, with ripples that move with the frame.
void water(const Iso& iso, double u, double v, double radius, int frame, const Colour& rim = 0xd8d3c8);
// Sails of a windmill round a hub on the picture.
void sails(Canvas& canvas, double x, double y, double length, int frame, const Colour& cloth, int count = 4);

// A finished building on its lot, its lowest corner at (x, y): the first whose English name holds the word.
void townHouse(Canvas& canvas, const char* word, int tiles, double x, double y, double scale = 1,
               bool rich = false);

} // namespace art
