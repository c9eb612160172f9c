// Small things that make a house a place: windows, doors, awnings, trees, lanterns.

#include "iso.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace art {

// Draws a window with its upper left corner at (x, y). The frame goes one unit beyond the given
// size on each side, so leave room for it.
void windowPane(Canvas& canvas, double x, double y, double w, double h, bool box)
{
    canvas.box(x - 1, y - 1, w + 2, h + 2, 1.2, 0xfffaf0);
    canvas.boxPath(x, y, w, h, 0.6);
    canvas.fillDown(y, y + h, Colour(0xb8e6fa), Colour(0x6fb4dc));
    // A slanted gleam from the lower left to the upper right. It lies over the glass but under the
    // bar that follows.
    canvas.polyPath({{x + w * 0.15, y + h * 0.7},
                     {x + w * 0.15, y + h * 0.35},
                     {x + w * 0.6, y + 0.5},
                     {x + w * 0.85, y + 0.5}});
    canvas.fill(Colour(0xffffff, 0.6));
    // Narrow panes get no bar, as it would cover too much of the glass.
    if (w > 6) {
        canvas.line({{x + w / 2, y}, {x + w / 2, y + h}}, 0xfffaf0, 1);
    }
    if (box) {
        canvas.boxPath(x - 2, y + h, w + 4, 2.5, 1);
        canvas.fill(0xa8703c);
        const Colour petals[] = {kPink, kYellow, kRed};
        for (int i = 0; i < 3; ++i) {
            // The flowers stand at 15, 50 and 85 percent of the width, half a unit above the sill,
            // so they hide the edge of the box drawn before them.
            canvas.ovalPath(x + w * (0.15 + 0.35 * i), y + h - 0.5, 1.7, 1.7);
            canvas.fill(petals[i]);
        }
    }
}

// Divides the wall between top and foot into equal cells and centres a pane in each. A wall of 60
// by 80 with 3 columns, 2 rows and 10 free above and below has cells of 20 by 30, and the first
// pane starts at (5, 18.5).
void windowRows(Canvas& canvas, double width, double height, int columns, int rows, double top, double foot)
{
    double cellW = width / columns;
    double cellH = (height - top - foot) / rows;
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            // Panes grow with their cell only up to 10 by 13, so a large wall gets more space
            // between its windows and not huge ones. In a cell of 20 by 30 both limits apply.
            double w = std::min(cellW * 0.55, 10.0);
            double h = std::min(cellH * 0.62, 13.0);
            windowPane(canvas, cellW * (column + 0.5) - w / 2, top + cellH * (row + 0.5) - h / 2, w, h);
        }
    }
}

void door(Canvas& canvas, double cx, double bottom, double w, double h, const Colour& colour)
{
    // The frame goes round the top and the sides only and ends level with the door at the bottom,
    // where it meets the ground. As y grows downwards, bottom - h is the upper edge.
    canvas.box(cx - w / 2 - 1, bottom - h - 1, w + 2, h + 1, 2, 0xfffaf0);
    canvas.boxPath(cx - w / 2, bottom - h, w, h, 1.5);
    canvas.fill(colour);
    canvas.boxPath(cx - w * 0.3, bottom - h * 0.86, w * 0.6, h * 0.35, 1);
    canvas.fill(Colour(0xcdeefc, 0.9));
    canvas.ovalPath(cx + w * 0.28, bottom - h * 0.4, 0.9, 0.9);
    canvas.fill(kYellow);
}

void awning(Canvas& canvas, double x, double y, double w, const Colour& colour, double drop)
{
    // Setting the lowest bit makes the number odd, so both outer stripes have the given colour. A
    // width of 30 gives 4, made 5, each 6 wide; a narrow awning still gets 3.
    int stripes = std::max(3, static_cast<int>(w / 7) | 1);
    double step = w / stripes;
    // The shadow on the wall must come before the cloth, which covers its upper part.
    canvas.boxPath(x, y + drop * 0.9, w, 6, 2);
    canvas.fill(Colour(0x3a2433, 0.16));
    for (int i = 0; i < stripes; ++i) {
        double left = x + i * step;
        Colour cloth = i % 2 ? Colour(0xffffff) : colour;
        cairo_t* cr = canvas.cairo();
        cairo_new_path(cr);
        cairo_move_to(cr, left, y);
        cairo_line_to(cr, left + step, y);
        cairo_line_to(cr, left + step, y + drop);
        // The line has just reached the right side of the stripe, where the arc begins. From 0 to
        // pi it bulges downwards, as y does, and ends at the left side, so closing the path draws
        // the left edge. The scallop hangs step / 2 below the drop.
        cairo_arc(cr, left + step / 2, y + drop, step / 2, 0, std::numbers::pi);
        cairo_close_path(cr);
        canvas.paintPath(cloth);
    }
}

void signBoard(Canvas& canvas, double cx, double cy, double w, double h, const Colour& colour,
               const char* sign)
{
    canvas.box(cx - w / 2, cy - h / 2, w, h, 3, colour);
    canvas.boxPath(cx - w / 2 + 1.5, cy - h / 2 + 1.5, w - 3, h - 3, 2);
    canvas.fill(colour.light(0.55));
    // The sign is fitted to the shorter side, so it also stays inside a wide, low board.
    icon(canvas, sign, cx, cy, std::min(w, h) - 2);
}

void bricks(Canvas& canvas, double width, double height)
{
    int row = 0;
    for (double y = 4; y < height - 2; y += 4, ++row) {
        // Odd rows start at 3 and even ones at 7, which shifts the joints as in a real wall.
        for (double x = row % 2 ? 3 : 7; x < width - 5; x += 13) {
            // Only some bricks are drawn, to hint at the wall. The choice depends on the place and
            // not on a counter, so a wider or higher wall leaves the arguments for the other
            // places as they were.
            if (pick(7, static_cast<uint32_t>(x * 31 + y), 3) == 0) {
                canvas.boxPath(x, y, 5, 2, 0.5);
                canvas.fill(Colour(0x7a3020, 0.22));
            }
        }
    }
}

void tree(const Iso& iso, double u, double v, double size, Tree kind)
{
    Canvas& canvas = iso.canvas();
    Point foot = iso.inside(iso.at(u, v), size * 0.41);
    shadow(canvas, foot.x + size * 0.12, foot.y, size * 0.42, size * 0.2, 0.4);
    // From here on the foot is the origin and shapes are given for a tree of size 40, with
    // negative y upwards; a size of 60 enlarges them by 1.5. The shadow above comes first because
    // it uses the canvas's own measure.
    Placed placed(canvas, foot.x, foot.y, size / 40);
    // Works in three passes over all blobs: dark rims, bodies, then shade at the lower right and
    // light at the upper left. Since every body is painted after every rim, only the outer edge of
    // the crown keeps a line. Finishing one blob at a time would draw lines through the middle.
    auto blobs = [&](const Colour& colour, std::initializer_list<std::array<double, 3>> parts) {
        for (const auto& [x, y, r] : parts) {
            canvas.ovalPath(x, y, r + 1.1, r + 1.1);
            canvas.fill(colour.mix(kInk, 0.62));
        }
        for (const auto& [x, y, r] : parts) {
            canvas.ovalPath(x, y, r, r);
            canvas.fill(colour);
        }
        for (const auto& [x, y, r] : parts) {
            canvas.ovalPath(x + r * 0.22, y + r * 0.3, r * 0.78, r * 0.7);
            canvas.fill(colour.dark(0.12).fade(0.5));
            canvas.ovalPath(x - r * 0.25, y - r * 0.28, r * 0.58, r * 0.52);
            canvas.fill(colour.light(0.35).fade(0.75));
        }
    };
    switch (kind) {
    case Tree::bush:
        // A bush has neither trunk nor crown, so it leaves before the part for round trees.
        blobs(0x6cba52, {{-6, -5, 6}, {6, -5, 6}, {0, -8, 7}});
        return;
    case Tree::fir:
    case Tree::snow: {
        canvas.box(-2, -7, 4, 8, 1, 0x8a5a30);
        Colour green = kind == Tree::snow ? Colour(0x4f9a78) : Colour(0x4f9a58);
        // Three tiers from the bottom up, each narrower and a little lighter and lying over the
        // one below: the first is at y -5 with a half width of 13, the last at -27 with 7, its tip
        // at -46.
        for (int i = 0; i < 3; ++i) {
            double y = -5 - i * 11;
            double w = 13 - i * 3;
            canvas.poly({{-w, y}, {0, y + 4}, {w, y}, {0, y - 19}}, green.light(i * 0.08));
            canvas.polyPath({{-w + 1.5, y - 0.5}, {-2, y + 2}, {-1, y - 16}});
            canvas.fill(green.light(0.35).fade(0.6));
            if (kind == Tree::snow) {
                canvas.polyPath({{-w * 0.55, y - 8}, {0, y - 6}, {w * 0.55, y - 8}, {0, y - 19}});
                canvas.fill(Colour(0xffffff, 0.9));
            }
        }
        return;
    }
    // The remaining kinds leave the switch and share the trunk and crown below; only the colour of
    // the leaves tells them apart.
    default:
        break;
    }
    canvas.box(-2.2, -14, 4.4, 15, 1.4, 0xa8703c);
    Colour leaf = kind == Tree::cherry   ? Colour(0xf9b4cb)
                  : kind == Tree::ginkgo ? Colour(0xf5cf45)
                                         : Colour(0x72c156);
    blobs(leaf, {{-8, -17, 7.5}, {8, -17, 7.5}, {0, -15, 8}, {-5, -26, 8}, {6, -26, 7.5}, {0, -31, 7}});
}

void flowers(const Iso& iso, double u0, double v0, double u1, double v1, uint32_t seed)
{
    const Colour petals[] = {kPink, kYellow, kRed, 0xffffff, kPurple};
    iso.flat(u0, v0, u1, v1, 0x9a6b42);
    Canvas& canvas = iso.canvas();
    // About seven plants to a unit of length, but at least two each way, so a narrow bed isn't
    // left empty.
    int rows = std::max(2, static_cast<int>((u1 - u0) * 7));
    int columns = std::max(2, static_cast<int>((v1 - v0) * 7));
    // Counting down paints the plants with low u and v last, over their neighbours. Turning the
    // loops round would change which flower covers which.
    for (int i = rows - 1; i >= 0; --i) {
        for (int j = columns - 1; j >= 0; --j) {
            Point p = iso.at(u0 + (i + 0.5) * (u1 - u0) / rows, v0 + (j + 0.5) * (v1 - v0) / columns);
            canvas.ovalPath(p.x, p.y - 1, 3, 2.2);
            canvas.fill(0x5aa944);
            canvas.ovalPath(p.x, p.y - 3.6, 2.1, 1.9);
            // Gives each plant its own number, 37 for i = 2 and j = 3, as long as a row has no
            // more than 17. The seed lets beds of the same size differ.
            canvas.fill(petals[pick(seed, static_cast<uint32_t>(i * 17 + j), 5)]);
            canvas.ovalPath(p.x, p.y - 3.6, 0.7, 0.7);
            canvas.fill(0xffe9a0);
        }
    }
}

void lantern(const Iso& iso, double u, double v, double height)
{
    Canvas& canvas = iso.canvas();
    Point foot = iso.at(u, v);
    shadow(canvas, foot.x + 2, foot.y, 6, 3, 0.35);
    // The post ends 6 below the lamp's centre, so that the lamp, whose lower edge is at 5, seems
    // to rest on it.
    canvas.box(foot.x - 1.2, foot.y - height + 6, 2.4, height - 6, 1, 0x56697a);
    canvas.box(foot.x - 3, foot.y - 3, 6, 3, 1, 0x56697a);
    canvas.ovalPath(foot.x, foot.y - height, 11, 11);
    // The glow fades to fully clear at its rim and so has no visible edge. It comes before the
    // lamp, which would otherwise be tinted by it.
    canvas.fillAround(foot.x, foot.y - height, 11, Colour(0xfff0a0, 0.7), Colour(0xfff0a0, 0));
    canvas.poly({{foot.x - 4, foot.y - height - 4},
                 {foot.x + 4, foot.y - height - 4},
                 {foot.x + 2.6, foot.y - height + 5},
                 {foot.x - 2.6, foot.y - height + 5}},
                0xfff2b0);
    canvas.poly(
        {{foot.x - 5, foot.y - height - 4}, {foot.x + 5, foot.y - height - 4}, {foot.x, foot.y - height - 9}},
        0x56697a);
}

void bench(const Iso& iso, double u, double v)
{
    iso.shade({u, v, u + 0.22, v + 0.6, 0, 12});
    // The seat lies between heights 4 and 6 and the back rises from 6 to 13. The legs below are 4
    // long for the same reason: they reach from the ground to the underside of the seat.
    iso.block({u, v, u + 0.22, v + 0.6, 4, 6}, 0xd99a55);
    iso.block({u + 0.2, v, u + 0.25, v + 0.6, 6, 13}, 0xc98a4b);
    Canvas& canvas = iso.canvas();
    for (double w : {v + 0.05, v + 0.55}) {
        Point p = iso.at(u, w);
        canvas.line({{p.x, p.y - 4}, {p.x, p.y}}, 0x56697a, 1.8);
    }
}

void flag(const Iso& iso, double u, double v, double z, double height, const Colour& colour, int frame)
{
    Canvas& canvas = iso.canvas();
    Point foot = iso.at(u, v, z);
    canvas.box(foot.x - 0.9, foot.y - height, 1.8, height, 0.9, 0xe8eef2);
    // Only odd or even counts, so two frames make the whole loop.
    double wave = (frame % 2 ? 1 : -1) * 1.6;
    double top = foot.y - height + 1;
    cairo_t* cr = canvas.cairo();
    cairo_new_path(cr);
    cairo_move_to(cr, foot.x + 1, top);
    cairo_curve_to(cr, foot.x + 6, top - wave, foot.x + 11, top + wave, foot.x + 17, top);
    cairo_line_to(cr, foot.x + 17, top + 10);
    // The lower edge runs back from right to left with the same bend as the upper one at each x,
    // so the cloth stays 10 high while it waves. Both ends are fixed; only the middle moves.
    cairo_curve_to(cr, foot.x + 11, top + 10 + wave, foot.x + 6, top + 10 - wave, foot.x + 1, top + 10);
    cairo_close_path(cr);
    canvas.paintPath(colour);
}

void smoke(const Iso& iso, double u, double v, double z, int frame, const Colour& colour)
{
    Canvas& canvas = iso.canvas();
    Point foot = iso.at(u, v, z);
    for (int i = 0; i < 3; ++i) {
        // In four frames each puff moves to where the next one began: the first goes through 0,
        // 0.25, 0.5 and 0.75, and the second starts at 1. The loop therefore has no jump, as long
        // as puffs stay one apart.
        double t = i + frame % 4 / 4.0;
        canvas.ovalPath(foot.x + t * 4 + std::sin(t * 2) * 2, foot.y - 4 - t * 9, 3 + t * 1.9, 2.8 + t * 1.7);
        // The highest t is 2.75, which leaves an opacity of about 0.16, so the factor never falls
        // below zero.
        canvas.fill(colour.fade(0.85 - t * 0.25));
    }
}

void chimney(const Iso& iso, double u, double v, double z, double height, const Colour& colour)
{
    iso.block({u, v, u + 0.16, v + 0.16, z, z + height}, colour);
    // The cap juts out by 0.03 on every side and starts one unit below the top of the shaft, so no
    // gap shows between them. It ends 2 above the given height.
    iso.block({u - 0.03, v - 0.03, u + 0.19, v + 0.19, z + height - 1, z + height + 2}, colour.light(0.3));
}

void fence(const Iso& iso, double u0, double v0, double u1, double v1, const Colour& colour)
{
    Canvas& canvas = iso.canvas();
    double length = std::hypot(u1 - u0, v1 - v0);
    // This counts the gaps, not the posts: a length of 1 gives 6 gaps and 7 posts, as the loop
    // includes both ends. A short fence still gets 3 posts.
    int posts = std::max(2, static_cast<int>(length * 6));
    auto rail = [&](double z) {
        canvas.line({iso.at(u0, v0, z), iso.at(u1, v1, z)}, colour.dark(0.12), 1.6);
    };
    // The rails go first, so that the posts stand in front of them.
    rail(3);
    rail(6);
    for (int i = 0; i <= posts; ++i) {
        double t = static_cast<double>(i) / posts;
        Point p = iso.at(u0 + (u1 - u0) * t, v0 + (v1 - v0) * t);
        // A darker, slightly larger box serves as the outline of the post drawn over it.
        canvas.boxPath(p.x - 1.3, p.y - 9, 2.6, 9.5, 1.2);
        canvas.fill(colour.mix(kInk, 0.5));
        canvas.boxPath(p.x - 0.8, p.y - 8.5, 1.6, 8.5, 0.8);
        canvas.fill(colour);
    }
}

void rock(const Iso& iso, double u, double v, double size)
{
    Canvas& canvas = iso.canvas();
    Point p = iso.at(u, v);
    shadow(canvas, p.x + size * 0.1, p.y, size * 0.62, size * 0.3, 0.4);
    // The points below are given for a rock of size 20 about its foot. The shadow before it is in
    // the canvas's own measure and must stay outside.
    Placed placed(canvas, p.x, p.y, size / 20);
    canvas.poly({{-10, 0}, {-8, -8}, {-2, -12}, {6, -10}, {10, -3}, {8, 2}, {-5, 3}}, 0xb4b8b8);
    canvas.polyPath({{-7, -7.5}, {-2, -11}, {4, -9}, {-1, -6}});
    canvas.fill(Colour(0xffffff, 0.5));
}

void roofThings(const Iso& iso, const Box& box, uint32_t seed)
{
    double z = box.z1 + 3;
    // Everything is placed from the far ends of the box, u1 and v1, so the first unit keeps 0.21
    // from both edges whatever the size of the roof.
    double u = box.u1 - 0.45;
    double v = box.v1 - 0.45;
    iso.block({u, v, u + 0.24, v + 0.24, z, z + 9}, 0xe3e7ec);
    // Roofs up to 2 along u have room for the one unit only. On a roof from 0 to 3 the second
    // stands at 2.05 to 2.33, clear of the first at 2.55.
    if (box.u1 - box.u0 > 2) {
        iso.block({u - 0.5, v, u - 0.22, v + 0.24, z, z + 9}, 0xe3e7ec);
        double s = box.u0 + 0.35;
        iso.block({u - 0.1, s, u + 0.25, s + 0.6, z, z + 4}, 0xbfe5f8);
        // The seed decides between a green patch and a pale blue one; its place and size stay the
        // same.
        iso.block({s, v - 0.4, s + 0.5, v + 0.15, z, z + 3},
                  pick(seed, 5, 2) ? Colour(0x8fcf62) : Colour(0xbfe5f8));
    }
}

void parasol(const Iso& iso, double u, double v, const Colour& colour)
{
    Canvas& canvas = iso.canvas();
    Point p = iso.at(u, v);
    shadow(canvas, p.x + 4, p.y, 16, 8, 0.35);
    canvas.oval(p.x - 9, p.y + 1, 3.4, 2.2, 0xfffaf0);
    canvas.oval(p.x + 9, p.y + 1, 3.4, 2.2, 0xfffaf0);
    canvas.oval(p.x, p.y - 7, 8, 4, 0xe8b878);
    // Comes after the table, so the pole seems to pass through it, and before the canopy, which
    // hides its upper end at 26.
    canvas.line({p, {p.x, p.y - 26}}, 0xfffaf0, 2);
    canvas.poly({{p.x - 16, p.y - 21}, {p.x, p.y - 17}, {p.x + 16, p.y - 21}, {p.x, p.y - 34}}, colour);
    canvas.polyPath({{p.x - 5, p.y - 18.5}, {p.x + 4, p.y - 18.5}, {p.x, p.y - 34}});
    canvas.fill(0xffffff);
}

void water(const Iso& iso, double u, double v, double radius, int frame, const Colour& rim)
{
    Canvas& canvas = iso.canvas();
    Point p = iso.at(u, v);
    // Turns a radius on the ground into half the width on the canvas. A circle seen in this
    // slanted view is widest along the diagonal, hence the factor of about the square root of 2,
    // and half as high as wide.
    double rx = radius * kHalfTile * 1.41;
    // The darker oval lies 3 lower than the rim, so the strip that stays visible looks like the
    // side of the basin. The water then covers the middle of the rim.
    canvas.oval(p.x, p.y, rx, rx / 2, rim.dark(0.12));
    canvas.oval(p.x, p.y - 3, rx, rx / 2, rim);
    canvas.oval(p.x, p.y - 2, rx * 0.86, rx * 0.41, 0x5fb4dd);
    canvas.ovalPath(p.x - rx * 0.12, p.y - 4, rx * 0.6, rx * 0.25);
    canvas.fill(Colour(0xffffff, 0.22));
    for (int i = 0; i < 2; ++i) {
        // Two rings, two steps apart, grow through four sizes and start again. In frame 0 they
        // measure 0.2 and 0.46 of rx, in frame 1 0.33 and 0.59; that is the largest, so they stay
        // inside the water at 0.86.
        double r = rx * (0.2 + 0.13 * ((frame + i * 2) % 4));
        canvas.ovalPath(p.x, p.y - 2, r, r * 0.46);
        cairo_set_source_rgba(canvas.cairo(), 1, 1, 1, 0.5);
        cairo_set_line_width(canvas.cairo(), 1);
        cairo_stroke(canvas.cairo());
    }
}

void sails(Canvas& canvas, double x, double y, double length, int frame, const Colour& cloth, int count)
{
    for (int i = 0; i < count; ++i) {
        // Four frames carry a sail just to the place of the next one.
        Placed turned(canvas, x, y, 1, (i + frame % 4 / 4.0) * 360.0 / count + 20);
        // The sail is drawn straight along the y axis from the hub, and the turn above puts it in
        // place. That turn ends with each round, so the angles don't add up.
        canvas.box(-1, 0, 2, length, 1, 0x9a6b42);
        canvas.box(0.5, length * 0.24, length * 0.2, length * 0.74, 1.5, cloth);
    }
    // The hub comes last, to cover the inner ends of all the arms.
    canvas.oval(x, y, 3.4, 3.4, kOrange);
}

} // namespace art
