/*
 * Draws solids in a slanted view out of flat polygons and cairo paths. The methods turn plan
 * coordinates u, v and height z into canvas points with at() and paint them on the shared
 * m_canvas. The nearest corner of a box is (u0, v0), so its u0 side on the left and its v0 side on
 * the right are the walls that show. Nothing sorts by depth: later painting covers earlier, so far
 * things must be drawn before near ones.
 */
#include "iso.h"

#include <algorithm>
#include <cmath>

namespace art {

void Iso::flat(double u0, double v0, double u1, double v1, const Colour& colour, double z) const
{
    m_canvas.poly({at(u0, v0, z), at(u1, v0, z), at(u1, v1, z), at(u0, v1, z)}, colour);
}

// The shadow is the footprint stretched towards larger u and smaller v, straight to the right on
// the canvas. It includes the ground under the box, so it belongs before the walls.
void Iso::shade(const Box& box, double strength) const
{
    // A height of 24 gives a reach of 0.15; from 48 upwards it stays at 0.3.
    double reach = std::min(0.3, (box.z1 - box.z0) / 160);
    double z = box.z0 > 5 ? box.z0 : 0; // upper floors throw it on the roof below
    m_canvas.polyPath({at(box.u0, box.v0, z), at(box.u0 + reach, box.v0 - reach, z),
                       at(box.u1 + reach, box.v0 - reach, z), at(box.u1 + reach, box.v1 - reach, z),
                       at(box.u1, box.v1, z), at(box.u0, box.v1, z)});
    m_canvas.fill(Colour(0x2a3a3a, strength));
}

void Iso::walls(const Box& box, const Colour& colour) const
{
    const auto& [u0, v0, u1, v1, z0, z1] = box;
    m_canvas.poly({at(u0, v0, z0), at(u0, v1, z0), at(u0, v1, z1), at(u0, v0, z1)}, colour);
    m_canvas.poly({at(u0, v0, z0), at(u1, v0, z0), at(u1, v0, z1), at(u0, v0, z1)}, colour.dark(0.17));
}

void Iso::block(const Box& box, const Colour& colour) const
{
    walls(box, colour);
    flat(box.u0, box.v0, box.u1, box.v1, colour.light(0.3), box.z1);
}

// Each branch paints the far slope, the wall triangle, the near slope and then the lines, so that
// nearer parts hide what lies behind. The roof starts at the box's top, called z here, and alongU
// sets the direction of the ridge.
void Iso::gable(const Box& box, double height, const Colour& roof, const Colour& wall, bool alongU,
                double over) const
{
    const auto& [u0, v0, u1, v1, z0, z] = box;
    // The eaves reach out by over and must sink along the same slope: height divided by half the
    // span, times over. With a span of 2, height 40 and over 0.1 that is 4. The span must not be
    // 0.
    double drop = over * height * 2 / (alongU ? v1 - v0 : u1 - u0);
    if (alongU) {
        double vm = (v0 + v1) / 2;
        m_canvas.poly({at(u0 - over, v1 + over, z - drop), at(u1 + over, v1 + over, z - drop),
                       at(u1 + over, vm, z + height), at(u0 - over, vm, z + height)},
                      roof.light(0.25));
        m_canvas.poly({at(u0, v0, z), at(u0, v1, z), at(u0, vm, z + height)}, wall);
        std::vector<Point> slope = {at(u0 - over, v0 - over, z - drop), at(u1 + over, v0 - over, z - drop),
                                    at(u1 + over, vm, z + height), at(u0 - over, vm, z + height)};
        m_canvas.poly(slope, roof.dark(0.08));
        for (int i = 1; i < 4; ++i) {
            double t = i / 4.0;
            double v = v0 - over + (vm - v0 + over) * t;
            double h = z - drop + (height + drop) * t;
            m_canvas.line({at(u0 - over + 0.03, v, h), at(u1 + over - 0.03, v, h)}, roof.dark(0.28).fade(0.5),
                          1);
        }
        m_canvas.line({at(u0 - over, vm, z + height), at(u1 + over, vm, z + height)}, roof.light(0.45), 2);
        m_canvas.line({at(u0 - over, v1 + over, z - drop), at(u0 - over, vm, z + height),
                       at(u0 - over, v0 - over, z - drop)},
                      roof.light(0.35), 2.6);
    } else {
        double um = (u0 + u1) / 2;
        m_canvas.poly({at(u1 + over, v0 - over, z - drop), at(u1 + over, v1 + over, z - drop),
                       at(um, v1 + over, z + height), at(um, v0 - over, z + height)},
                      roof.dark(0.2));
        m_canvas.poly({at(u0, v0, z), at(u1, v0, z), at(um, v0, z + height)}, wall.dark(0.17));
        m_canvas.poly({at(u0 - over, v0 - over, z - drop), at(u0 - over, v1 + over, z - drop),
                       at(um, v1 + over, z + height), at(um, v0 - over, z + height)},
                      roof.light(0.12));
        for (int i = 1; i < 4; ++i) {
            double t = i / 4.0;
            double u = u0 - over + (um - u0 + over) * t;
            double h = z - drop + (height + drop) * t;
            m_canvas.line({at(u, v0 - over + 0.03, h), at(u, v1 + over - 0.03, h)},
                          roof.dark(0.25).fade(0.45), 1);
        }
        m_canvas.line({at(um, v0 - over, z + height), at(um, v1 + over, z + height)}, roof.light(0.5), 2);
        m_canvas.line({at(u0 - over, v0 - over, z - drop), at(um, v0 - over, z + height),
                       at(u1 + over, v0 - over, z - drop)},
                      roof.light(0.2), 2.6);
    }
}

void Iso::hip(const Box& box, double height, const Colour& roof, double over) const
{
    Box b = box.grown(over);
    double z = b.z1 - 1;
    // Half the shorter side is the distance from the edges to the ridge. A footprint of 3 by 2
    // gives 1 and a ridge 1 long; on a square both tops are the same point and the roof is a
    // pyramid.
    double half = std::min(b.u1 - b.u0, b.v1 - b.v0) / 2;
    Point nearTop = at(b.u0 + half, b.v0 + half, z + height);
    Point farTop = at(b.u1 - half, b.v1 - half, z + height);
    m_canvas.poly({at(b.u0, b.v1, z), at(b.u1, b.v1, z), farTop, nearTop}, roof.light(0.25));
    m_canvas.poly({at(b.u1, b.v0, z), at(b.u1, b.v1, z), farTop, nearTop}, roof.dark(0.2));
    bool longU = b.u1 - b.u0 > b.v1 - b.v0;
    // The near face on a short side is a triangle, so its two top points coincide: with the long
    // side along u, the left face gets nearTop twice.
    Point leftTop = longU ? nearTop : farTop;
    Point rightTop = longU ? farTop : nearTop;
    m_canvas.poly({at(b.u0, b.v0, z), at(b.u0, b.v1, z), leftTop, nearTop}, roof.light(0.12));
    m_canvas.poly({at(b.u0, b.v0, z), at(b.u1, b.v0, z), rightTop, nearTop}, roof.dark(0.1));
    for (int i = 1; i < 4; ++i) {
        double t = i / 4.0;
        double in = half * t;
        m_canvas.line({at(b.u0 + in, b.v1 - in, z + height * t), at(b.u0 + in, b.v0 + in, z + height * t),
                       at(b.u1 - in, b.v0 + in, z + height * t)},
                      roof.dark(0.28).fade(0.4), 1);
    }
    m_canvas.line({at(b.u0, b.v0, z), nearTop}, roof.light(0.45), 1.8);
}

void Iso::parapet(const Box& box, const Colour& wall, const Colour& top) const
{
    Box rim = box.grown(0.04).raised(box.z1 - 1, box.z1 + 5);
    block(rim, wall);
    // The floor lies 1 below the rim's top and is set in by 0.08; with the 0.04 by which the rim
    // is grown, a border of 0.12 stays visible.
    flat(box.u0 + 0.08, box.v0 + 0.08, box.u1 - 0.08, box.v1 - 0.08, top, rim.z1 - 1);
}

void Iso::drum(double u, double v, double radius, double z0, double z1, const Colour& colour) const
{
    Point low = at(u, v, z0);
    Point high = at(u, v, z1);
    // A circle in u and v is wider by the square root of 2 along the diagonal that runs across the
    // canvas, hence 1.41.
    double rx = radius * kHalfTile * 1.41;
    double ry = rx / 2;
    cairo_t* cr = m_canvas.cairo();
    cairo_new_path(cr);
    cairo_move_to(cr, low.x - rx, low.y);
    // One curve makes the front half of the ellipse. With both handles at the same depth it
    // reaches three quarters of that depth, and 0.75 × 1.33 is about 1, so it touches ry.
    cairo_curve_to(cr, low.x - rx, low.y + ry * 1.33, low.x + rx, low.y + ry * 1.33, low.x + rx, low.y);
    cairo_line_to(cr, high.x + rx, high.y);
    cairo_curve_to(cr, high.x + rx, high.y + ry * 1.33, high.x - rx, high.y + ry * 1.33, high.x - rx, high.y);
    cairo_close_path(cr);
    m_canvas.paintPath(colour);
    cairo_move_to(cr, low.x + rx * 0.25, low.y + ry * 0.95);
    cairo_curve_to(cr, low.x + rx * 0.7, low.y + ry * 0.8, low.x + rx, low.y + ry * 0.5, low.x + rx, low.y);
    cairo_line_to(cr, high.x + rx, high.y);
    cairo_curve_to(cr, high.x + rx, high.y + ry * 0.5, high.x + rx * 0.7, high.y + ry * 0.8,
                   high.x + rx * 0.25, high.y + ry * 0.95);
    cairo_close_path(cr);
    m_canvas.fill(colour.dark(0.25).fade(0.55));
    m_canvas.oval(high.x, high.y, rx, ry, colour.light(0.3));
}

void Iso::cone(double u, double v, double radius, double z, double height, const Colour& colour) const
{
    Point base = at(u, v, z);
    double rx = radius * kHalfTile * 1.41;
    double ry = rx / 2;
    cairo_t* cr = m_canvas.cairo();
    cairo_new_path(cr);
    cairo_move_to(cr, base.x - rx, base.y);
    cairo_curve_to(cr, base.x - rx, base.y + ry * 1.33, base.x + rx, base.y + ry * 1.33, base.x + rx, base.y);
    cairo_line_to(cr, base.x, base.y - height);
    cairo_close_path(cr);
    m_canvas.paintPath(colour.light(0.12));
    cairo_move_to(cr, base.x + rx * 0.2, base.y + ry * 0.97);
    cairo_curve_to(cr, base.x + rx * 0.7, base.y + ry * 0.9, base.x + rx, base.y + ry * 0.5, base.x + rx,
                   base.y);
    cairo_line_to(cr, base.x, base.y - height);
    cairo_close_path(cr);
    m_canvas.fill(colour.dark(0.25).fade(0.6));
}

void Iso::dome(double u, double v, double radius, double z, double height, const Colour& colour) const
{
    Point base = at(u, v, z);
    double rx = radius * kHalfTile * 1.41;
    double ry = rx / 2;
    cairo_t* cr = m_canvas.cairo();
    cairo_new_path(cr);
    cairo_move_to(cr, base.x - rx, base.y);
    cairo_curve_to(cr, base.x - rx, base.y + ry * 1.33, base.x + rx, base.y + ry * 1.33, base.x + rx, base.y);
    // Three quarters of 1.3 is 0.975, so the top comes just under the given height: 39 for 40.
    cairo_curve_to(cr, base.x + rx, base.y - height * 1.3, base.x - rx, base.y - height * 1.3, base.x - rx,
                   base.y);
    cairo_close_path(cr);
    // The same outline is painted twice, plain and then shaded, so it is copied before the first
    // painting. The copy belongs to this function and must be destroyed.
    cairo_path_t* outline = cairo_copy_path(cr);
    m_canvas.paintPath(colour);
    cairo_append_path(cr, outline);
    cairo_path_destroy(outline);
    m_canvas.fillAround(base.x - rx * 0.4, base.y - height * 0.55, rx * 1.7, colour.light(0.6),
                        colour.dark(0.25).fade(0.5));
}

// Lets draw treat the left wall as an upright sheet: x runs from 0 at the far end to the given
// width, y from 0 at the wall's top down to its height.
void Iso::onLeft(const Box& box, const OnWall& draw) const
{
    Point origin = at(box.u0, box.v1, box.z1);
    cairo_matrix_t matrix;
    // Each step of 1 in x also moves down by 0.5, following the wall's slanting edge, while y
    // stays vertical.
    cairo_matrix_init(&matrix, 1, 0.5, 0, 1, origin.x, origin.y);
    Placed wall(m_canvas, matrix);
    draw(m_canvas, (box.v1 - box.v0) * kHalfTile, box.z1 - box.z0);
}

void Iso::onRight(const Box& box, const OnWall& draw) const
{
    Point origin = at(box.u0, box.v0, box.z1);
    cairo_matrix_t matrix;
    // This wall starts at the near corner and its edge climbs to the right, hence the minus.
    cairo_matrix_init(&matrix, 1, -0.5, 0, 1, origin.x, origin.y);
    Placed wall(m_canvas, matrix);
    draw(m_canvas, (box.u1 - box.u0) * kHalfTile, box.z1 - box.z0);
}

} // namespace art
