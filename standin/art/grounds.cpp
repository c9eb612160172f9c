// Open places, play and ornament.

#include "site.h"

#include <cmath>
#include <numbers>

namespace art {

namespace {

// A design made for two tiles a side, on a single one.
void halved(const Site& s, Design design)
{
    // The corner of the site at (0, 0) becomes the drawing origin, and the design is then laid out
    // from a fresh Iso at 0, 0. Scaling by 0.5 around that corner makes two tiles cover the ground
    // of one. The Placed object has to stay alive until the design has returned, as its effect is
    // tied to its scope.
    Point foot = s.iso.at(0, 0);
    Placed half(s.iso.canvas(), foot.x, foot.y, 0.5);
    Iso iso(s.iso.canvas(), 0, 0, 72);
    // Passing 2 for n also ends the recursion: fountain and belfry call this only while n is below
    // 2, so the second call goes straight on to the drawing.
    design({iso, 2, s.level, s.rich, s.frame, s.seed, s.roof, s.wall, s.sign});
}

} // namespace

// Paints from the far edges, where u and v are near n, towards the near ones at 0. Nothing sorts
// by depth, so later calls simply cover earlier ones, and moving a call changes what hides what.
// The slide, swing and sand pit sit at fixed coordinates up to 1.7 and do not stretch with n.
void playground(const Site& s)
{
    Canvas& c = s.iso.canvas();
    s.iso.flat(0.2, 0.2, s.n - 0.2, s.n - 0.2, 0xf3dfb0, 1);
    tree(s.iso, s.n - 0.2, s.n - 0.25, 46);
    tree(s.iso, s.n - 0.15, 0.5, 34);
    // Slide tower.
    Box tower{1.1, 1.1, 1.5, 1.5, 2, 32};
    s.iso.shade(tower);
    // Only the slab from 16 to 20 is painted; the full box just gives the shadow its shape. The
    // slide starts at height 20, flush with the top of this slab.
    s.iso.block(tower.raised(16, 20), s.roof);
    // The far post comes first and the near one at (1.1, 1.1) last. They end at 40, the height
    // from which the hip roof rises.
    for (auto [u, v] : {std::pair{1.5, 1.5}, {1.5, 1.1}, {1.1, 1.5}, {1.1, 1.1}}) {
        c.line({s.iso.at(u, v, 2), s.iso.at(u, v, 40)}, 0xd99a55, 2.6);
    }
    s.iso.hip({1.1, 1.1, 1.5, 1.5, 0, 40}, 14, s.roof, 0.1);
    c.poly({s.iso.at(1.15, 1.1, 20), s.iso.at(1.45, 1.1, 20), s.iso.at(1.45, 0.5, 3), s.iso.at(1.15, 0.5, 3)},
           kYellow);
    // Swing.
    for (double v : {1.0, 1.7}) {
        c.line({s.iso.at(0.35, v, 0), s.iso.at(0.5, v, 30), s.iso.at(0.65, v, 0)}, kBlue, 2.6);
    }
    c.line({s.iso.at(0.5, 1.0, 30), s.iso.at(0.5, 1.7, 30)}, kBlue, 3);
    // Two frames to one side, then two to the other. The seats take opposite signs, so in frame 0
    // the one at v 1.2 hangs at u 0.62 and the one at 1.5 at u 0.38.
    double sway = (s.frame % 4 < 2 ? 1 : -1) * 0.12;
    for (double v : {1.2, 1.5}) {
        Point seat = s.iso.at(0.5 + (v < 1.3 ? sway : -sway), v, 9);
        c.line({s.iso.at(0.5, v, 30), seat}, 0x8a7a6a, 1.2);
        c.box(seat.x - 4, seat.y - 1, 8, 3, 1, kRed);
    }
    // Sand pit with a little castle.
    s.iso.block({0.35, 0.3, 0.95, 0.8, 1, 5}, 0xd99a55);
    // The sand lies at 4, one below the top of its frame at 5, and is inset by 0.05 so that a
    // wooden edge still shows around it.
    s.iso.flat(0.4, 0.35, 0.9, 0.75, 0xffe9b0, 4);
    s.iso.cone(0.65, 0.55, 0.1, 5, 9, 0xf0cf8a);
    if (s.rich) {
        s.iso.dome(s.n - 0.45, 1.0, 0.25, 2, 20, kPink);
        flag(s.iso, 1.3, 1.3, 52, 16, kYellow, s.frame);
    }
    // Both fences run along the near edges, so they come after everything they stand in front of.
    fence(s.iso, 0.08, 0.08, s.n - 0.08, 0.08, 0xf7b64a);
    fence(s.iso, 0.08, 0.08, 0.08, s.n - 0.08, 0xf7b64a);
}

void pool(const Site& s)
{
    Canvas& c = s.iso.canvas();
    Box hut{s.n - 0.85, 0.5, s.n - 0.2, s.n - 0.2, 2, s.up(28)};
    s.iso.shade(hut);
    s.iso.block(hut, s.wall);
    s.iso.onLeft(hut, [&](Canvas& wall, double w, double h) {
        windowRows(wall, w, h, 5, 1);
        awning(wall, 2, 2, w - 4, s.roof, 6);
    });
    s.iso.parapet(hut, s.roof, s.roof.light(0.5));
    s.iso.flat(0.15, 0.15, s.n - 0.95, s.n - 0.15, 0xfff3d8, 1);
    // Water runs from 0.4 to n - 1.2 in u, which makes it n - 1.6 wide. The ropes below divide
    // that same width by 4, so a change to the basin must be repeated there.
    s.iso.flat(0.4, 0.45, s.n - 1.2, s.n - 0.45, 0x56c0e8, 1);
    for (int i = 1; i < 4; ++i) {
        // Three ropes give four lanes. With n = 3 the water spans 0.4 to 1.8 and the ropes lie at
        // 0.75, 1.1 and 1.45.
        double u = 0.4 + i * (s.n - 1.6) / 4;
        for (double v = 0.5; v < s.n - 0.55; v += 0.16) {
            Point p = s.iso.at(u, v, 2);
            c.ovalPath(p.x, p.y, 1.8, 1.2);
            // Dividing by the loop's own step turns v into a running number, so neighbours
            // alternate: 0.5 gives 3 and red, 0.66 gives 4 and white.
            c.fill(static_cast<int>(v / 0.16) % 2 ? kRed : Colour(0xffffff));
        }
    }
    for (int i = 0; i < 7; ++i) {
        double u = 0.5 + 0.17 * i;
        // Ripples drift along v and wrap at n - 1.5, which must stay above zero. With n = 3,
        // ripple 2 in frame 5 has 1.06 + 0.5 = 1.56, wraps to 0.06 and is drawn at v 0.76.
        double v = 0.7 + std::fmod(i * 0.53 + s.frame * 0.1, s.n - 1.5);
        c.line({s.iso.at(u, v, 1), s.iso.at(u, v + 0.14, 1)}, Colour(0xffffff, 0.8), 1.5);
    }
    Point ring = s.iso.at(1.2, 1.4, 2);
    c.oval(ring.x, ring.y - (s.frame % 2), 10, 6, kPink);
    // The hole is an oval in the water's colour, so it has to match the basin and bob by the same
    // pixel as the ring.
    c.oval(ring.x, ring.y - (s.frame % 2), 4.5, 2.4, 0x56c0e8);
    for (auto [u, v] : {std::pair{0.25, 0.3}, {1.7, 0.25}}) {
        Point p = s.iso.at(u, v);
        c.line({p, {p.x, p.y - 24}}, 0xfffaf0, 2);
        c.poly({{p.x - 15, p.y - 19}, {p.x + 15, p.y - 19}, {p.x, p.y - 31}}, s.roof);
        c.poly({{p.x - 5, p.y - 19}, {p.x + 5, p.y - 19}, {p.x, p.y - 31}}, 0xffffff);
    }
}

void iceRink(const Site& s)
{
    Canvas& c = s.iso.canvas();
    for (double at : {0.3, 1.2, 2.1}) {
        tree(s.iso, s.n - 0.12, at + 0.4, 40, Tree::snow);
        tree(s.iso, at + 0.4, s.n - 0.12, 40, Tree::snow);
    }
    // The ice is inset by 0.1 and lies at 8, just under the rim's top at 9, so a coloured border
    // remains on all sides.
    Box rim{0.3, 0.3, s.n - 0.4, s.n - 0.4, 1, 9};
    s.iso.block(rim, s.roof);
    s.iso.flat(0.4, 0.4, s.n - 0.5, s.n - 0.5, 0xd9f1fb, 8);
    c.line({s.iso.at(0.8, 2.1, 8), s.iso.at(1.9, 0.9, 8)}, Colour(0xffffff, 0.95), 2);
    c.line({s.iso.at(0.7, 1.3, 8), s.iso.at(1.3, 0.7, 8)}, Colour(0xffffff, 0.95), 2);
    const Colour coats[] = {kRed, kBlue, kYellow, kGreen};
    for (int i = 0; i < (s.rich ? 4 : 3); ++i) {
        // Skaters circle (1.3, 1.3) at a radius of 0.65, so they keep between 0.65 and 1.95; with
        // n = 3 the ice reaches from 0.4 to 2.5. They follow each other 1.6 radians apart, and
        // sixteen frames turn them by 6.24, just short of a full round.
        double angle = i * 1.6 + s.frame * 0.39;
        Point p = s.iso.at(1.3 + std::cos(angle) * 0.65, 1.3 + std::sin(angle) * 0.65, 8);
        shadow(c, p.x, p.y, 6, 3, 0.3);
        c.box(p.x - 3, p.y - 12, 6, 11, 3, coats[i]);
        c.oval(p.x, p.y - 15, 3.8, 3.8, 0xffe0bf);
        // Each hat borrows the next skater's coat colour. The modulo brings the fourth skater back
        // to the first colour instead of reading past the array.
        c.box(p.x - 3.8, p.y - 20, 7.6, 3.6, 1.8, coats[(i + 1) % 4]);
    }
    for (double at : {0.3, s.n - 0.45}) {
        lantern(s.iso, at, 0.22, 38);
    }
}

void ferrisWheel(const Site& s)
{
    Canvas& c = s.iso.canvas();
    double radius = s.rich ? 78 : 68;
    tree(s.iso, s.n - 0.15, 0.6, 42);
    tree(s.iso, 0.6, s.n - 0.15, 42);
    tree(s.iso, s.n - 0.3, s.n - 0.3, 42);
    // Lifting the hub by radius + 26 keeps the lowest point of the rim 26 above the ground for
    // either wheel size.
    Point hub = s.iso.at(s.n / 2, s.n / 2, radius + 26);
    s.iso.shade({1.4, 1.4, 2.6, 2.6, 0, 70}, 0.2);
    // Draws one pair of legs, moved by d along both axes. A positive d is farther back and a
    // negative one nearer, so calling it before and after the wheel puts the wheel between the two
    // pairs. The wide dark line under the narrower white one leaves an outline.
    auto legs = [&](double d) {
        for (double side : {-1.0, 1.0}) {
            Point foot = s.iso.at(s.n / 2 + side * 0.75 + d, s.n / 2 - side * 0.25 + d, 2);
            c.line({{hub.x - d * 10, hub.y}, foot}, kInk, 6.5);
            c.line({{hub.x - d * 10, hub.y}, foot}, 0xffffff, 4);
        }
    };
    legs(0.35);
    for (double r : {radius, radius * 0.84}) {
        // The rim is narrowed to 0.93 across. Spoke ends and cars use the same factor; with
        // another one they would leave the rim. The stroke below clears the path, so each ring
        // starts from an empty one.
        c.ovalPath(hub.x, hub.y, r * 0.93, r);
        cairo_set_source_rgb(c.cairo(), s.roof.r, s.roof.g, s.roof.b);
        cairo_set_line_width(c.cairo(), r == radius ? 4 : 2);
        cairo_stroke(c.cairo());
    }
    for (int i = 0; i < 8; ++i) {
        // The modulo is taken before the division by 4.0, so the wheel moves a quarter of a spoke
        // gap per frame: 0, 11.25, 22.5, 33.75 degrees. In the fourth frame each spoke stands
        // where its neighbour began, and the loop closes without a jump.
        double angle = (i + s.frame % 4 / 4.0) * std::numbers::pi / 4;
        Point end{hub.x + std::cos(angle) * radius * 0.93, hub.y + std::sin(angle) * radius};
        c.line({hub, end}, s.roof.light(0.5), 2);
    }
    // A second pass with the same angle, so that no spoke is painted over a car. The boxes are
    // placed at the spoke's end but never turned, which keeps the cars upright.
    for (int i = 0; i < 8; ++i) {
        double angle = (i + s.frame % 4 / 4.0) * std::numbers::pi / 4;
        Point end{hub.x + std::cos(angle) * radius * 0.93, hub.y + std::sin(angle) * radius};
        // Four frames bring a car to its neighbour's place, so all have one colour.
        c.box(end.x - 8, end.y - 2, 16, 16, 6, s.roof.light(0.25));
        c.boxPath(end.x - 6, end.y + 1, 12, 6, 2);
        c.fill(0xdff4fd);
    }
    legs(-0.35);
    c.oval(hub.x, hub.y, 9, 9, kYellow);
    icon(c, "star", hub.x, hub.y, 13, kOrange);
    Box booth{0.5, 0.5, 1.1, 1.1, 2, 22};
    s.iso.shade(booth);
    s.iso.block(booth, s.wall);
    s.iso.onRight(booth, [&](Canvas& wall, double w, double) { windowPane(wall, w / 2 - 6, 7, 12, 8); });
    s.iso.onLeft(booth, [&](Canvas& wall, double w, double) { icon(wall, "ticket", w / 2, 12, 14, kRed); });
    s.iso.hip(booth, 14, s.roof);
    flowers(s.iso, 1.5, 0.2, 3.2, 0.5, s.seed);
    flowers(s.iso, 0.2, 1.5, 0.5, 3.2, s.seed + 1);
}

void flowerBed(const Site& s)
{
    s.iso.block({0.12, 0.12, s.n - 0.12, s.n - 0.12, 0, 5}, 0xd9795a);
    // Screen y grows downwards, so an origin moved up by 5 lays the ground plane on top of the 5
    // high bed. The flowers can then use ordinary ground coordinates.
    Iso raised(s.iso.canvas(), s.iso.at(0, 0).x, s.iso.at(0, 0).y - 5);
    flowers(raised, 0.18, 0.18, s.n - 0.18, s.n - 0.18, s.seed);
}

void oneTree(const Site& s)
{
    // The sign is used as a switch here, not as a picture. Its text is compared, and whatever is
    // not exactly "cherry" gives the round tree.
    Tree kind = std::string_view(s.sign) == "cherry" ? Tree::cherry : Tree::round;
    tree(s.iso, s.n / 2, s.n / 2, s.rich ? 66 : 56, kind);
    flowers(s.iso, 0.2, 0.3, 0.34, 0.7, s.seed);
}

void oneBench(const Site& s)
{
    Canvas& c = s.iso.canvas();
    s.iso.flat(0.14, 0.14, 0.86, 0.86, 0xeadfca, 1);
    bench(s.iso, 0.42, 0.2);
    tree(s.iso, 0.8, 0.2, 16, Tree::bush);
    Point p = s.iso.at(0.3, 0.75);
    icon(c, "flower", p.x, p.y - 6, 11, kPink);
    if (s.rich) {
        lantern(s.iso, 0.2, 0.2, 38);
    }
}

void oneLamp(const Site& s)
{
    s.iso.drum(0.5, 0.5, 0.16, 0, 4, 0xd8d3c8);
    lantern(s.iso, 0.5, 0.5, s.rich ? 62 : 52);
    // Both bushes have the same u + v as the lamp, so they stand beside the post rather than
    // before or behind it.
    tree(s.iso, 0.3, 0.7, 13, Tree::bush);
    tree(s.iso, 0.7, 0.3, 13, Tree::bush);
}

void hedge(const Site& s)
{
    Canvas& c = s.iso.canvas();
    Box box{0.14, 0.14, s.n - 0.14, s.n - 0.14, 0, 20};
    s.iso.shade(box);
    s.iso.block(box, 0x62b04c);
    // Works in the wall's own coordinates and is used for both faces. With chance between 0 and 1,
    // the leaf centres stay 2 inside the edges. The index offsets 40, 80 and 90 keep the x and y
    // draws, and those for the top, from sharing a value.
    auto leaves = [&](Canvas& wall, double w, double h) {
        for (uint32_t i = 0; i < 16; ++i) {
            wall.ovalPath(2 + (w - 4) * chance(s.seed, i), 2 + (h - 4) * chance(s.seed, i + 40), 2.4, 1.8);
            wall.fill(i % 2 ? Colour(0x8fdb6c, 0.8) : Colour(0x3f8a34, 0.5));
        }
    };
    s.iso.onLeft(box, leaves);
    s.iso.onRight(box, leaves);
    for (uint32_t i = 0; i < 9; ++i) {
        // Blossoms lie at 21, just above the top at 20. The span from 0.24 to 0.76 is fixed, so it
        // fits a hedge of one tile and does not widen with n.
        Point p = s.iso.at(0.24 + 0.52 * chance(s.seed, i + 80), 0.24 + 0.52 * chance(s.seed, i + 90), 21);
        c.ovalPath(p.x, p.y, 2.2, 1.8);
        c.fill(i % 3 ? Colour(0xc6f09a) : Colour(0xffffff));
    }
}

// Tall hedges behind, low ones with a way in before.
void secretGarden(const Site& s)
{
    const Colour leaves = 0x62b04c;
    const double far = s.n - 0.1;
    s.iso.block({0.1, far - 0.2, far, far, 0, s.up(24)}, leaves);
    // Stops at far - 0.2, where the first hedge begins, so the two meet in the corner without
    // overlapping.
    s.iso.block({far - 0.2, 0.1, far, far - 0.2, 0, s.up(24)}, leaves);
    s.iso.flat(0.1, 0.85, far - 0.2, 1.1, 0xf3dfb0, 1);
    s.iso.flat(0.85, 0.1, 1.1, 0.85, 0xf3dfb0, 1);
    // The far bed and its tree come first, then the two side beds, then the near one.
    flowers(s.iso, 1.15, 1.15, 1.65, 1.65, s.seed);
    tree(s.iso, 1.4, 1.4, s.rich ? 66 : 56);
    flowers(s.iso, 0.3, 1.15, 0.8, 1.65, s.seed + 1);
    flowers(s.iso, 1.15, 0.3, 1.65, 0.8, s.seed + 2);
    tree(s.iso, 0.55, 1.4, 26, Tree::cherry);
    tree(s.iso, 1.4, 0.55, 26, Tree::cherry);
    flowers(s.iso, 0.35, 0.35, 0.8, 0.8, s.seed + 3);
    // The low hedges leave gaps from 0.8 to 1.15, while the paths run from 0.85 to 1.1; that is
    // 0.05 to spare on each side. Move a path and its gap has to move too. The last hedge starts
    // at 0.25 because the one before already fills the corner.
    s.iso.block({0.1, 1.15, 0.25, far - 0.2, 0, 9}, leaves);
    s.iso.block({0.1, 0.1, 0.25, 0.8, 0, 9}, leaves);
    s.iso.block({1.15, 0.1, far - 0.2, 0.25, 0, 9}, leaves);
    s.iso.block({0.25, 0.1, 0.8, 0.25, 0, 9}, leaves);
}

void fountain(const Site& s)
{
    // The basin and the flower beds need two tiles, so a smaller site gets the whole design at
    // half scale.
    if (s.n < 2) {
        halved(s, fountain);
        return;
    }
    Canvas& c = s.iso.canvas();
    s.iso.flat(0.1, 0.1, s.n - 0.1, s.n - 0.1, 0xeadfca, 1);
    double m = s.n / 2;
    s.iso.drum(m, m, 0.62, 1, 9, 0xe6e0d4);
    // A ground plane raised by 7, so the water appears inside the basin, whose rim is at 9.
    Iso high(c, s.iso.at(0, 0).x, s.iso.at(0, 0).y - 7);
    water(high, m, m, 0.6, s.frame, 0xf3eee4);
    s.iso.drum(m, m, 0.1, 9, 30, 0xe6e0d4);
    s.iso.drum(m, m, 0.28, 27, 32, 0xf3eee4);
    Point top = s.iso.at(m, m, 34);
    c.ovalPath(top.x, top.y + 1, 15, 6.5);
    c.fill(0x7fcbee);
    for (int i = 0; i < 7; ++i) {
        double spread = (i - 3) * 7.0;
        // Neighbouring jets differ by 3 in height and swap with each frame, which makes the water
        // flicker.
        double rise = s.up(18) + (i + s.frame) % 2 * 3;
        cairo_t* cr = c.cairo();
        cairo_move_to(cr, top.x, top.y);
        // The end points bow downwards: the middle jet falls to 27 below the top and the outermost
        // to 18, so the water seems to land around a round bowl.
        cairo_curve_to(cr, top.x + spread * 0.3, top.y - rise, top.x + spread, top.y - rise * 0.8,
                       top.x + spread * 1.2, top.y + 18 + (3 - std::abs(i - 3)) * 3);
        cairo_set_source_rgba(cr, 0.87, 0.96, 1, 0.9);
        cairo_set_line_width(cr, 2);
        cairo_stroke(cr);
    }
    for (auto [u, v] : {std::pair{0.25, s.n - 0.25}, {s.n - 0.25, 0.25}, {0.25, 0.25}}) {
        tree(s.iso, u, v, 18, Tree::bush);
    }
    if (s.rich) {
        flowers(s.iso, 0.5, 0.12, 1.5, 0.28, s.seed);
        flowers(s.iso, 0.12, 0.5, 0.28, 1.5, s.seed);
    }
}

void statue(const Site& s)
{
    Canvas& c = s.iso.canvas();
    Box foot{0.24, 0.24, 0.76, 0.76, 0, 6};
    Box base{0.32, 0.32, 0.68, 0.68, 6, 22};
    // The shadow is cast from a box 50 high, not from the low foot, so that it suits the figure as
    // well.
    s.iso.shade(foot.raised(0, 50));
    s.iso.block(foot, 0xd8d3c8);
    s.iso.block(base, 0xe6e0d4);
    s.iso.onRight(base, [](Canvas& wall, double w, double) { wall.box(w / 2 - 4, 5, 8, 5, 1, 0xd9a83a); });
    Point p = s.iso.at(0.5, 0.5, 22);
    Colour bronze = s.rich ? Colour(0xffcf45) : Colour(0xb9885a);
    // The figure is built in screen units around p, the centre of the plinth's top, with smaller y
    // being higher. The body reaches one unit below p and so leaves no gap above the stone.
    c.box(p.x - 6, p.y - 22, 12, 23, 5, bronze);
    c.oval(p.x, p.y - 27, 6.2, 6.5, bronze.light(0.15));
    c.box(p.x - 8, p.y - 35, 16, 3, 1.5, bronze);
    c.box(p.x - 5, p.y - 41, 10, 7, 2, bronze);
    c.line({{p.x - 5, p.y - 17}, {p.x - 12, p.y - 25}}, bronze.dark(0.45), 6);
    c.line({{p.x - 5, p.y - 17}, {p.x - 12, p.y - 25}}, bronze, 4);
    c.line({{p.x + 7, p.y - 18}, {p.x + 9, p.y}}, bronze.dark(0.45), 2.4);
}

void pond(const Site& s)
{
    Canvas& c = s.iso.canvas();
    water(s.iso, s.n / 2, s.n / 2, s.n * 0.36, s.frame, 0xc9b98a);
    // Positions below are written for a site of two tiles and multiplied by half of n. A lily at
    // 0.85 stays there for n = 2 and moves to 0.425 for n = 1.
    double size = s.n / 2;
    for (auto [u, v] : {std::pair{0.85, 1.2}, {1.25, 0.8}}) {
        Point p = s.iso.at(u * size, v * size, 3);
        c.oval(p.x, p.y, 8, 4, 0x6cba52);
        icon(c, "flower", p.x, p.y - 4, 10, kPink);
    }
    Point duck = s.iso.at((1.05 + s.frame * 0.02) * size, 1.0 * size, 4);
    c.oval(duck.x, duck.y - 1, 7, 4, 0xffffff);
    c.oval(duck.x - 6, duck.y - 7, 3.4, 3.4, 0xffffff);
    c.box(duck.x - 12, duck.y - 7.5, 4, 2.4, 1, kOrange);
    rock(s.iso, s.n * 0.85, s.n * 0.55, 15);
    rock(s.iso, s.n * 0.2, s.n * 0.75, 12);
    tree(s.iso, s.n * 0.9, s.n * 0.25, 26, Tree::bush);
    tree(s.iso, s.n * 0.12, s.n * 0.42, 16, Tree::bush);
}

void firTree(const Site& s)
{
    Canvas& c = s.iso.canvas();
    double size = s.n * 50 * (s.rich ? 1.2 : 1);
    s.iso.drum(s.n / 2, s.n / 2, s.n * 0.22, 0, 6, 0xd9795a);
    tree(s.iso, s.n / 2, s.n / 2, size, Tree::snow);
    Point p = s.iso.at(s.n / 2, s.n / 2);
    const Colour lights[] = {kYellow, kRed, kBlue, kPink};
    // Lamp and star offsets are measured in fortieths of the tree's size, so they grow with it.
    // One plain tile gives a size of 50 and a unit of 1.25.
    double unit = size / 40;
    for (int row = 0; row < 3; ++row) {
        for (int i = 0; i < 5 - row; ++i) {
            double t = (i + 0.5) / (5 - row) - 0.5;
            // Rows hold 5, 4 and 3 lamps and narrow by 6 units each. The double minus adds 4 * |t|
            // to the height, so outer lamps hang higher and the row sags: in the lowest one the
            // middle is at 3 units and the ends, at t = 0.4, at 4.6.
            Point at{p.x + t * (24 - row * 6) * unit, p.y - (6 + row * 11 - std::abs(t) * -4 - 3) * unit};
            Colour colour = lights[(i + row + s.frame) % 4];
            c.ovalPath(at.x, at.y, 3 * unit, 3 * unit);
            c.fillAround(at.x, at.y, 3 * unit, colour.light(0.3).fade(0.8), colour.fade(0));
            c.oval(at.x, at.y, 1.3 * unit, 1.3 * unit, colour);
        }
    }
    icon(c, "star", p.x, p.y - 46 * unit, 12 * unit, kYellow);
}

void snowman(const Site& s)
{
    Canvas& c = s.iso.canvas();
    Point p = s.iso.at(0.5, 0.45);
    shadow(c, p.x + 4, p.y, 20, 9, 0.4);
    c.oval(p.x, p.y - 10, 15, 13, 0xffffff);
    c.ovalPath(p.x + 5, p.y - 6, 9, 8);
    c.fill(Colour(0xbcd6ea, 0.5));
    c.oval(p.x, p.y - 30, 11, 10, 0xffffff);
    // The scarf covers the seam where head and body overlap, between 20 and 23 above p, so it must
    // follow both.
    c.box(p.x - 10, p.y - 23, 20, 5, 2.5, s.roof);
    c.box(p.x + 4, p.y - 22, 5, 12, 2, s.roof);
    c.poly({{p.x - 1, p.y - 31}, {p.x - 11, p.y - 28}, {p.x - 1, p.y - 27}}, kOrange);
    c.oval(p.x - 5, p.y - 34, 1, 1.3, 0x3a2433);
    c.oval(p.x + 3, p.y - 34, 1, 1.3, 0x3a2433);
    c.box(p.x - 9, p.y - 41, 18, 3.4, 1.5, 0x5a4a6a);
    c.box(p.x - 6, p.y - 51, 12, 11, 2, 0x5a4a6a);
    c.line({{p.x + 13, p.y - 14}, {p.x + 22, p.y - 24}, {p.x + 26, p.y - 24}}, 0x8a5a30, 2);
}

void sculpture(const Site& s)
{
    Canvas& c = s.iso.canvas();
    Box base{0.25, 0.25, 0.75, 0.75, 0, 8};
    s.iso.shade(base.raised(0, 40));
    s.iso.block(base, 0xc9c4b8);
    const Colour tins[] = {kRed, kBlue, kYellow, kGreen};
    for (int i = 0; i < 4; ++i) {
        // Tins are 11 high and stacked every 12, each a little thinner and shifted to the other
        // side. The last ends at 55, just below the star's anchor at 58.
        s.iso.drum(0.5 + (i % 2 ? 0.05 : -0.05), 0.5, 0.17 - i * 0.015, 8 + i * 12.0, 19 + i * 12.0, tins[i]);
    }
    Point top = s.iso.at(0.5, 0.5, 58);
    icon(c, "star", top.x, top.y - 6, 16, kOrange);
}

void belfry(const Site& s)
{
    if (s.n < 2) {
        halved(s, belfry);
        return;
    }
    Canvas& c = s.iso.canvas();
    double m = s.n / 2;
    // Shaft, bells, roof and star all take their height from h, so they move together when it
    // changes.
    double h = s.up(70);
    Box base{m - 0.55, m - 0.55, m + 0.55, m + 0.55, 0, 8};
    Box shaft{m - 0.38, m - 0.38, m + 0.38, m + 0.38, 8, h};
    s.iso.shade(shaft);
    s.iso.block(base, 0xe6e0d4);
    s.iso.block(shaft, 0xffe08a);
    auto side = [](Canvas& wall, double w, double height) {
        wall.box(w / 2 - 7, 6, 14, 22, 7, 0x7a5a3a);
        wall.boxPath(w / 2 - 3, height - 24, 6, 12, 3);
        wall.fill(0xb9885a);
    };
    s.iso.onLeft(shaft, side);
    s.iso.onRight(shaft, side);
    Point bell = s.iso.at(m - 0.4, m - 0.4, h - 10);
    // The anchor lies just outside the near corner of the shaft, so 13 to either side puts one
    // bell on each visible face. Placed lasts for one round of the loop, so the second bell does
    // not inherit the first one's position.
    for (double dx : {-13.0, 13.0}) {
        Placed swung(c, bell.x + dx, bell.y - 10, 1, s.frame % 2 ? 10 : -10);
        c.shape("M-6 14 Q-5 2 0 1 Q5 2 6 14 Z", kYellow);
        c.oval(0, 15, 1.8, 1.8, 0xc98613);
    }
    s.iso.hip(shaft, 34, 0xffc93a, 0.12);
    Point top = s.iso.at(m, m, h + 36);
    icon(c, "star", top.x, top.y, 16, kYellow);
    tree(s.iso, 0.3, 1.5, 24, Tree::bush);
    tree(s.iso, 1.5, 0.3, 24, Tree::bush);
}

void plainFlag(const Site& s)
{
    s.iso.drum(0.5, 0.5, 0.26, 0, 5, 0xe6e0d4);
    Canvas& c = s.iso.canvas();
    Point p = s.iso.at(0.5, 0.5, 5);
    c.box(p.x - 1.4, p.y - 66, 2.8, 66, 1.4, 0xffcf45);
    // The third point lies 7 further in than its neighbours and cuts the notch into the cloth. The
    // icon sits at 51, halfway between the edges at 64 and 38.
    c.poly({{p.x + 1, p.y - 64},
            {p.x + 28, p.y - 60},
            {p.x + 21, p.y - 50},
            {p.x + 28, p.y - 40},
            {p.x + 1, p.y - 38}},
           s.roof);
    icon(c, s.sign, p.x + 11, p.y - 51, 16, kYellow);
    c.oval(p.x, p.y - 67, 3, 3, kYellow);
    flowers(s.iso, 0.2, 0.2, 0.8, 0.32, s.seed);
}

void roseArch(const Site& s)
{
    Canvas& c = s.iso.canvas();
    Point a = s.iso.at(0.2, 0.5);
    Point b = s.iso.at(0.8, 0.5);
    c.line({s.iso.at(0.5, 0.1, 0), s.iso.at(0.5, 0.9, 0)}, 0xeadfca, 12);
    std::vector<Point> arch;
    for (int i = 0; i <= 12; ++i) {
        double t = i / 12.0;
        // Points follow the straight line between the feet, lifted by 30 at the ends and by 56 in
        // the middle. The feet themselves are added afterwards, which gives the arch its upright
        // posts.
        arch.push_back(
            {a.x + (b.x - a.x) * t, a.y + (b.y - a.y) * t - 30 - 26 * std::sin(t * std::numbers::pi)});
    }
    arch.insert(arch.begin(), a);
    arch.push_back(b);
    c.line(arch, 0x3f7a34, 9);
    c.line(arch, 0x6cba52, 6.5);
    for (size_t i = 0; i < arch.size(); ++i) {
        Point p = arch[i];
        // Roses use the arch's own points, feet included, stepping 2 left and right in turn; every
        // third is white.
        c.oval(p.x + (i % 2 ? 2 : -2), p.y, 3.4, 3.2, i % 3 ? kPink : Colour(0xffffff));
    }
}

void sparkRod(const Site& s)
{
    Canvas& c = s.iso.canvas();
    s.iso.drum(0.5, 0.5, 0.28, 0, 7, 0xb9c6d2);
    for (int i = 0; i < 4; ++i) {
        s.iso.drum(0.5, 0.5, 0.12 - i * 0.02, 7 + i * 12.0, 17 + i * 12.0, i % 2 ? s.roof : Colour(0xe6ecf2));
    }
    Point p = s.iso.at(0.5, 0.5, 62);
    c.ovalPath(p.x, p.y, 15, 15);
    // The glow fades to the same yellow at zero opacity, so its edge melts into whatever lies
    // behind.
    c.fillAround(p.x, p.y, 15, Colour(0xfff3a0, 0.8), Colour(0xfff3a0, 0));
    icon(c, "bolt", p.x, p.y, 22);
}

} // namespace art
