// Where things are made: works, farms and power stations.

#include "site.h"

#include <cmath>
#include <numbers>

namespace art {

namespace {

// Paints each works, farm or power station as a fixed run of drawing calls on the plot a Site
// describes. Solids go through s.iso at plot positions (u, v) and a height, while small details go
// straight to the Canvas in screen units. Nothing sorts by depth: later calls cover earlier ones,
// so scenes run roughly from large u and v, the far corner, to small ones near the viewer. Wall
// details are drawn in callbacks that get the wall's width and height, with y growing down to the
// foot. s.frame drives movement, s.rich adds detail and s.n sets the plot size.
const Colour kDoor{0x8a5a3c};

// Shared by the farms, the orchard and the mill. The gable goes on after both walls, so it covers
// their top edges.
void barn(const Site& s, const Box& box)
{
    s.iso.shade(box);
    s.iso.block(box, s.roof);
    s.iso.onLeft(box, [](Canvas& c, double w, double h) { windowRows(c, w, h, 2, 1); });
    s.iso.onRight(box, [&](Canvas& c, double w, double h) {
        // The pale frame is 20 by 20 and the leaf 16 by 18, so 2 units of frame show at the top
        // and sides while both end at the wall's foot, h. The two braces run corner to corner of
        // the leaf and must move with it.
        c.box(w / 2 - 10, h - 20, 20, 20, 1, 0xfffaf0);
        c.boxPath(w / 2 - 8, h - 18, 16, 18, 0.5);
        c.fill(s.roof.dark(0.3));
        c.line({{w / 2 - 8, h - 18}, {w / 2 + 8, h}}, 0xfffaf0, 2);
        c.line({{w / 2 + 8, h - 18}, {w / 2 - 8, h}}, 0xfffaf0, 2);
    });
    s.iso.gable(box, 20, 0xe9dcc6, s.roof, false);
}

// The dome starts at the same height and radius as the drum's top, so the two join without a step.
// Change radius 0.24 in both calls.
void silo(const Site& s, double u, double v, double height)
{
    s.iso.drum(u, v, 0.24, 2, height, 0xdde4ea);
    s.iso.dome(u, v, 0.24, height, 14, s.roof);
}

// A crate of what is made here.
void product(const Site& s, double u, double v)
{
    Point p = s.iso.at(u, v, 2);
    Canvas& c = s.iso.canvas();
    shadow(c, p.x + 3, p.y, 13, 6, 0.4);
    c.box(p.x - 9, p.y - 9, 18, 10, 1.5, 0xd99a55);
    // The icon is the plot's own sign, so one crate serves every kind of works. It is centred 15
    // above the ground point, over a crate whose top is at 9.
    icon(c, s.sign, p.x, p.y - 15, 17);
}

// Draws around (x, y) in whatever transform is in force. The callers pass 0, 0 under a skew, which
// turns the round wheel into one standing along a wall.
void wheel(Canvas& c, double x, double y, double radius, int frame, int spokes, const Colour& colour)
{
    c.ovalPath(x, y, radius, radius);
    cairo_set_source_rgb(c.cairo(), colour.r * 0.55, colour.g * 0.55, colour.b * 0.55);
    cairo_set_line_width(c.cairo(), 7);
    cairo_stroke(c.cairo());
    // cairo_stroke clears the path, so the circle has to be laid again. The first pass is 7 wide
    // and dark, this one 4.5, which leaves a dark edge of 1.25 on either side of the rim.
    c.ovalPath(x, y, radius, radius);
    cairo_set_source_rgb(c.cairo(), colour.r, colour.g, colour.b);
    cairo_set_line_width(c.cairo(), 4.5);
    cairo_stroke(c.cairo());
    for (int i = 0; i < spokes; ++i) {
        // Each frame turns the wheel by a quarter of the gap between spokes. With 8 spokes the gap
        // is 45 degrees and the step 11.25; at the fourth frame each spoke would stand where its
        // neighbour began, so the jump back to 0 doesn't show.
        double angle = (i + frame % 4 / 4.0) * 2 * std::numbers::pi / spokes;
        Point end{x + std::cos(angle) * radius, y + std::sin(angle) * radius};
        c.line({{x, y}, end}, colour.dark(0.2), 2);
    }
    c.oval(x, y, radius * 0.2, radius * 0.2, kYellow);
}

} // namespace

void factory(const Site& s)
{
    double h = s.up(32);
    Box box{0.35, 0.6, s.n - 0.2, s.n - 0.2, 2, h};
    // The chimney and its smoke come before the block, so the walls and roof hide whatever falls
    // behind them.
    chimney(s.iso, s.n - 0.5, s.n - 0.5, h, 46, 0xe08a62);
    smoke(s.iso, s.n - 0.42, s.n - 0.42, h + 48, s.frame);
    s.iso.shade(box);
    s.iso.block(box, s.wall);
    auto side = [&](Canvas& c, double w, double height) {
        // The window count follows the wall's width, rounded down: a wall 60 wide gets 60 / 17 =
        // 3. The roof-coloured band goes on afterwards and covers the lowest 6 units of the wall.
        windowRows(c, w, height, static_cast<int>(w / 17), s.rich ? 2 : 1, 8, 9);
        c.boxPath(0, height - 6, w, 6, 0);
        c.fill(s.roof.fade(0.55));
    };
    s.iso.onLeft(box, side);
    s.iso.onRight(box, [&](Canvas& c, double w, double height) {
        // The shared wall pattern has to come first, so that the loading door covers any window
        // behind it. The slats start 3 below the door's top and step by 4, giving lines at 16, 12,
        // 8 and 4 above the foot.
        side(c, w, height);
        c.box(w * 0.5 - 10, height - 19, 20, 19, 1.5, 0xb9c6d2);
        for (double y = height - 16; y < height - 1; y += 4) {
            c.line({{w * 0.5 - 8, y}, {w * 0.5 + 8, y}}, 0x8a9fb4, 1);
        }
    });
    // Saw-tooth roof, glass towards the light.
    int teeth = s.n > 2.5 ? 4 : 3;
    // The teeth split the box's u range evenly, so the last one ends at the wall. With s.n = 3 the
    // range is 0.35 to 2.8, and four teeth are 0.6125 wide each.
    double width = (box.u1 - box.u0) / teeth;
    // Runs from the far tooth to the near one, so each upright pane covers the foot of the slope
    // behind it. Each tooth is an end triangle, a glass face standing at u = a, and a roof falling
    // from h + 17 to h over one width.
    for (int i = teeth - 1; i >= 0; --i) {
        double a = box.u0 + i * width;
        Canvas& c = s.iso.canvas();
        const Iso& iso = s.iso;
        c.poly({iso.at(a, box.v0, h), iso.at(a + width, box.v0, h), iso.at(a, box.v0, h + 17)},
               s.wall.dark(0.17));
        c.poly({iso.at(a, box.v0, h), iso.at(a, box.v1, h), iso.at(a, box.v1, h + 17),
                iso.at(a, box.v0, h + 17)},
               0xbfe5f5);
        c.line({iso.at(a, box.v0 + 0.15, h + 5), iso.at(a, box.v1 - 0.15, h + 5)}, Colour(0xffffff, 0.7),
               1.5);
        c.poly({iso.at(a, box.v0, h + 17), iso.at(a, box.v1, h + 17), iso.at(a + width, box.v1, h),
                iso.at(a + width, box.v0, h)},
               s.roof);
    }
    silo(s, 0.32, s.n - 0.5, 34);
    product(s, 0.6, 0.3);
    product(s, 1.2, 0.25);
    tree(s.iso, s.n - 0.15, 0.25, 26);
}

void kiln(const Site& s)
{
    Box box{0.9, 0.5, s.n - 0.15, s.n - 0.25, 2, s.up(28)};
    s.iso.shade(box);
    s.iso.block(box, s.wall);
    s.iso.onRight(box, [](Canvas& c, double w, double h) {
        windowPane(c, 6, 8, 9, 9);
        door(c, w - 14, h, 11, 16, kDoor);
    });
    s.iso.gable(box, 16, s.roof, s.wall, false);
    s.iso.drum(0.55, 1.1, 0.36, 2, 26, 0xd9795a);
    s.iso.cone(0.55, 1.1, 0.36, 26, 24, 0xc86548);
    // The flue starts at 46, below the cone's tip at 26 + 24 = 50, so that no gap shows where they
    // meet. It must be drawn after the cone.
    s.iso.drum(0.55, 1.1, 0.1, 46, s.up(58), 0xd9795a);
    smoke(s.iso, 0.55, 1.1, s.up(60), s.frame);
    Point glow = s.iso.at(0.55, 1.1, 8);
    Canvas& c = s.iso.canvas();
    c.box(glow.x - 6, glow.y + 2, 12, 12, 6, 0x5a2f28);
    c.ovalPath(glow.x, glow.y + 9, 4, 4.5);
    // The fire in the mouth flickers by swapping two colours on odd and even frames.
    c.fill(s.frame % 2 ? Colour(0xffc23a) : Colour(0xff9a2a));
    product(s, 0.35, 0.35);
    product(s, 0.95, 0.25);
    if (s.rich) {
        product(s, 1.45, 0.22);
    }
}

void wheatFarm(const Site& s)
{
    Box box{s.n - 1.05, s.n - 1.0, s.n - 0.15, s.n - 0.15, 2, s.up(24)};
    barn(s, box);
    silo(s, s.n - 0.3, 0.75, s.up(38));
    Canvas& c = s.iso.canvas();
    // Plants stalks on a 0.1 grid, starting 0.06 inside the far edges and walking towards the
    // viewer so that nearer ears overlap those behind. A side of 0.73, as in the first field,
    // gives 7 rows, from 0.67 down to 0.07 from the near edge. All stalks lean together, 1.2 right
    // on odd frames and 0.6 left on even ones.
    auto field = [&](double u0, double v0, double u1, double v1) {
        s.iso.flat(u0, v0, u1, v1, 0xb98a52, 2);
        for (double u = u1 - 0.06; u > u0; u -= 0.1) {
            for (double v = v1 - 0.06; v > v0; v -= 0.1) {
                Point p = s.iso.at(u, v, 2);
                double lean = (s.frame % 2 ? 1.2 : -0.6);
                c.line({p, {p.x + lean, p.y - 9}}, 0xd9a83a, 1.8);
                c.ovalPath(p.x + lean, p.y - 10, 1.8, 3.4);
                c.fill(0xffd65c);
            }
        }
    };
    field(0.12, s.n - 0.85, 0.85, s.n - 0.12);
    field(0.12, 0.12, s.n - 0.5, 0.85);
    if (s.rich) {
        product(s, 1.2, 1.1);
    }
}

void dairyFarm(const Site& s)
{
    barn(s, {s.n - 1.4, s.n - 1.5, s.n - 0.2, s.n - 0.2, 2, s.up(30)});
    silo(s, s.n - 0.4, 0.95, s.up(46));
    s.iso.flat(0.15, 0.15, 1.5, s.n - 0.15, 0x9ad46c, 1);
    // Only the two far sides of the paddock are fenced here. The near sides wait until the cows
    // are drawn, so that their rails pass in front of the animals.
    fence(s.iso, 1.5, 0.15, 1.5, s.n - 0.15);
    fence(s.iso, 0.15, s.n - 0.15, 1.5, s.n - 0.15);
    Canvas& c = s.iso.canvas();
    int cows = s.rich ? 5 : 3;
    // Listed with falling v, so later cows are drawn over earlier ones. The list holds five
    // places, which is the largest value cows may take.
    const std::pair<double, double> places[] = {{1.0, 2.4}, {0.5, 1.8}, {1.1, 1.2}, {0.5, 0.7}, {1.1, 0.4}};
    for (int i = 0; i < cows; ++i) {
        Point p = s.iso.at(places[i].first, places[i].second, 1);
        shadow(c, p.x, p.y, 12, 5, 0.4);
        // From here on, coordinates are relative to the cow's feet, and every second cow is
        // mirrored. The shadow above uses plot-wide screen coordinates, so it has to be drawn
        // before this.
        Placed cow(c, p.x, p.y, i % 2 ? -1 : 1, 1, 0);
        c.outline(1);
        for (double x : {-6.0, -2.5, 3.0, 6.0}) {
            c.box(x - 1, -5, 2, 6, 0.8, 0xffffff);
        }
        c.box(-9, -14, 18, 11, 5, 0xffffff);
        c.ovalPath(-2, -10, 4, 3);
        c.fill(0x5a4a48);
        c.ovalPath(5, -7, 2.5, 2);
        c.fill(0x5a4a48);
        // Either 0 or 1, with neighbouring cows on opposite beats. Head, muzzle and eye all add
        // it, so they move as one; a new part of the face needs it too.
        double nod = (s.frame + i) % 2;
        c.box(7, -17 + nod, 8, 8, 3.5, 0xffffff);
        c.ovalPath(13, -11 + nod, 2.8, 2.2);
        c.fill(0xf5b3c0);
        c.ovalPath(10.5, -14 + nod, 0.9, 0.9);
        c.fill(0x3a2433);
    }
    fence(s.iso, 0.15, 0.15, 0.15, s.n - 0.15);
    fence(s.iso, 0.15, 0.15, 1.5, 0.15);
    product(s, 2.0, 0.6);
}

void orchard(const Site& s)
{
    barn(s, {s.n - 1.1, s.n - 1.1, s.n - 0.2, s.n - 0.2, 2, s.up(24)});
    Canvas& c = s.iso.canvas();
    for (int i = 2; i >= 0; --i) {
        for (int j = 2; j >= 0; --j) {
            // The far corner of the three by three grid belongs to the barn, which leaves eight
            // trees.
            if (i == 2 && j == 2) {
                continue;
            }
            double u = 0.45 + i * 0.95;
            double v = 0.45 + j * 0.95;
            tree(s.iso, u, v, s.rich ? 46 : 40);
            Point p = s.iso.at(u, v);
            for (int k = 0; k < (s.rich ? 6 : 4); ++k) {
                // Each fruit is placed from the seed, the tree's number i * 3 + j and its own
                // number k, and the frame plays no part. The height uses k + 9, which never meets
                // a sideways key because k stays below 6, so the two offsets don't share a draw.
                c.oval(
                    p.x - 9 +
                        18 * chance(s.seed + static_cast<uint32_t>(i * 3 + j), static_cast<uint32_t>(k)),
                    p.y - 17 -
                        14 * chance(s.seed + static_cast<uint32_t>(i * 3 + j), static_cast<uint32_t>(k + 9)),
                    2.6, 2.6, kRed);
            }
        }
    }
    product(s, 0.95, 0.2);
}

void mill(const Site& s)
{
    double m = s.n / 2 + 0.1;
    Box box{m - 0.2, m - 0.5, s.n - 0.2, s.n - 0.2, 2, s.up(30)};
    barn(s, box);
    double h = s.up(62);
    s.iso.shade({m - 0.8, m - 0.8, m, m, 0, h}, 0.15);
    s.iso.drum(m - 0.45, m - 0.45, 0.42, 2, h * 0.5, s.wall);
    s.iso.drum(m - 0.45, m - 0.45, 0.36, h * 0.5, h, s.wall);
    s.iso.cone(m - 0.45, m - 0.45, 0.44, h, 24, s.roof);
    // The hub sits 0.25 nearer the viewer in both directions than the tower's axis at m - 0.45,
    // which brings the sails out in front of the wall. They are drawn after the door and window
    // and so cover them.
    Point hub = s.iso.at(m - 0.7, m - 0.7, h - 8);
    Canvas& c = s.iso.canvas();
    door(c, hub.x + 2, hub.y + h - 17, 11, 16, kDoor);
    windowPane(c, hub.x - 4, hub.y + 20, 8, 9);
    sails(c, hub.x, hub.y, s.up(32), s.frame, 0xfff6e3);
    product(s, 0.35, 0.9);
    if (s.n > 2.5) {
        product(s, 1.2, 0.25);
        tree(s.iso, 2.5, 0.4, 34);
        tree(s.iso, 0.4, 2.4, 34);
    }
}

void windmill(const Site& s)
{
    double m = s.n / 2;
    double h = s.up(s.n > 3 ? 130 : 76);
    // On plots larger than 3 the tower is taller and everything tied to size grows by 1.7, so its
    // parts keep their proportions.
    double size = s.n > 3 ? 1.7 : 1;
    tree(s.iso, s.n - 0.25, 0.6 * size, 30 * size);
    tree(s.iso, 0.5, s.n - 0.25, 30 * size);
    s.iso.shade({m - 0.3 * size, m - 0.3 * size, m + 0.3 * size, m + 0.3 * size, 0, h}, 0.2);
    s.iso.drum(m, m, 0.42 * size, 2, 12 * size, 0xd8d3c8);
    for (int i = 0; i < 6; ++i) {
        double t = i / 6.0;
        // Six bands in alternating shades narrow from radius 0.34 to 0.24, times size. Each is
        // 0.168 of the span tall where a sixth is about 0.1667, so it slightly overlaps the next
        // and no seam shows. The cap's 0.26 overhangs the top band.
        s.iso.drum(m, m, (0.34 - t * 0.12) * size, 12 * size + t * (h - 12 * size),
                   12 * size + (t + 0.168) * (h - 12 * size), i % 2 ? s.wall : s.wall.light(0.4));
    }
    s.iso.dome(m, m, 0.26 * size, h, 13 * size, s.roof);
    Point hub = s.iso.at(m, m, h - 1);
    Canvas& c = s.iso.canvas();
    hub.y += 6 * size;
    hub.x -= 3 * size;
    sails(c, hub.x, hub.y, s.up(40) * size, s.frame, s.roof.light(0.6));
    Point foot = s.iso.at(m, m, 2);
    door(c, foot.x, foot.y + 9 * size, 11 * size, 16 * size, kDoor);
    flowers(s.iso, 0.2, 0.5 * size, 0.45 * size, s.n * 0.45, s.seed);
    fence(s.iso, 0.08, 0.08, s.n - 0.08, 0.08);
    fence(s.iso, 0.08, 0.08, 0.08, s.n - 0.08);
}

void waterWheel(const Site& s)
{
    s.iso.flat(0.1, 0.1, s.n - 0.1, 0.75, 0x5fb4dd, 1);
    Canvas& c = s.iso.canvas();
    for (int i = 0; i < 5; ++i) {
        // The fmod wraps the drifting ripples so that u stays between 0.2 and s.n - 0.4. With
        // their length of 0.22 they end by s.n - 0.18, inside the water's edge at s.n - 0.1. The v
        // term gives three lanes, at 0.25, 0.4 and 0.55.
        double u = 0.2 + std::fmod(i * 0.37 + s.frame * 0.09, s.n - 0.6);
        c.line({s.iso.at(u, 0.25 + i % 3 * 0.15, 1), s.iso.at(u + 0.22, 0.25 + i % 3 * 0.15, 1)},
               Colour(0xffffff, 0.75), 1.6);
    }
    Box box{0.45, 0.85, s.n - 0.2, s.n - 0.2, 2, s.up(32)};
    s.iso.shade(box, 0.1);
    s.iso.block(box, s.wall);
    s.iso.onLeft(box, [](Canvas& wall, double w, double h) { windowRows(wall, w, h, 2, 1); });
    s.iso.gable(box, 20, s.roof, s.wall, true);
    cairo_matrix_t skew;
    Point hub = s.iso.at(s.n / 2 + 0.1, 0.6, 20);
    // Maps (x, y) to (x, y - x / 2) from the hub: a point 10 to the right rises by 5, and uprights
    // stay upright. That lays the wheel along the slanting direction of the wall.
    cairo_matrix_init(&skew, 1, -0.5, 0, 1, hub.x, hub.y);
    {
        // The inner scope ends the skew before the lamp, whose position is already in screen
        // coordinates.
        Placed tilted(c, skew);
        wheel(c, 0, 0, s.up(21), s.frame, 8, 0xb97a3a);
    }
    Point lamp = s.iso.at(0.3, s.n - 0.4, 20);
    icon(c, "bolt", lamp.x, lamp.y, 16);
    rock(s.iso, 0.2, 0.75, 14);
}

void solarGarden(const Site& s)
{
    Canvas& c = s.iso.canvas();
    Box hut{s.n - 0.8, s.n - 0.8, s.n - 0.2, s.n - 0.2, 2, s.up(26)};
    s.iso.shade(hut);
    s.iso.block(hut, s.wall);
    s.iso.onRight(hut, [](Canvas& wall, double w, double h) { door(wall, w / 2, h, 10, 16, kDoor); });
    s.iso.onLeft(hut, [](Canvas& wall, double w, double h) { icon(wall, "bolt", w / 2, h / 2, 15); });
    s.iso.hip(hut, 12, s.roof);
    for (int i = 2; i >= 0; --i) {
        for (int j = 2; j >= 0; --j) {
            // The hut stands in this far corner and is already drawn; a panel here would cover it.
            if (i == 2 && j == 2) {
                continue;
            }
            double u = 0.2 + i * 0.93;
            double v = 0.2 + j * 0.93;
            double tilt = s.up(16);
            s.iso.shade({u, v, u + 0.7, v + 0.7, 0, 20}, 0.2);
            c.line({s.iso.at(u + 0.6, v + 0.35, 0), s.iso.at(u + 0.6, v + 0.35, tilt + 4)}, 0x8a9fb4, 3);
            // The sheet rises from height 5 at its near edge to tilt + 8 at the far one. The post
            // is drawn first, so the sheet hides its top.
            std::vector<Point> sheet = {s.iso.at(u, v, 5), s.iso.at(u, v + 0.74, 5),
                                        s.iso.at(u + 0.62, v + 0.74, tilt + 8),
                                        s.iso.at(u + 0.62, v, tilt + 8)};
            c.poly(sheet, 0x3f74b8);
            for (int k = 1; k < 4; ++k) {
                double t = k / 4.0;
                c.line({s.iso.at(u, v + 0.74 * t, 5), s.iso.at(u + 0.62, v + 0.74 * t, tilt + 8)}, 0x9cc8ee,
                       1);
            }
            // The middle bar lies at half the depth, so its height is the mean of the two edges:
            // (5 + tilt + 8) / 2 = tilt / 2 + 6.5. Change it along with the sheet's heights, or
            // the bar will leave the surface.
            c.line({s.iso.at(u + 0.31, v, tilt / 2 + 6.5), s.iso.at(u + 0.31, v + 0.74, tilt / 2 + 6.5)},
                   0x9cc8ee, 1);
            // Lights one diagonal of panels at a time. Frame 1 picks i + j = 3, frame 2 picks 2,
            // frame 3 picks 1 and frame 4 picks 0, so the glint sweeps from the back to the front
            // and starts again.
            if ((i + j + s.frame) % 4 == 0) {
                Point shine = s.iso.at(u + 0.4, v + 0.45, tilt);
                c.ovalPath(shine.x, shine.y, 9, 4);
                c.fill(Colour(0xffffff, 0.7));
            }
        }
    }
    flowers(s.iso, s.n - 0.6, 0.2, s.n - 0.2, 0.4, s.seed);
}

void steamPlant(const Site& s)
{
    tree(s.iso, s.n - 0.12, 0.4, 44, Tree::fir);
    tree(s.iso, 0.4, s.n - 0.12, 44, Tree::fir);
    Canvas& c = s.iso.canvas();
    // The two far towers come first and are taller, since 3.0 + 2.2 is over 5; the near one, at
    // 3.9 in all, gets the lower height. These positions are fixed rather than tied to s.n, and
    // the largest drum reaches 3.5.
    for (auto [u, v] : {std::pair{3.0, 2.2}, {2.2, 3.0}, {2.0, 1.9}}) {
        double h = s.up(u + v > 5 ? 64 : 52);
        s.iso.shade({u - 0.4, v - 0.4, u + 0.4, v + 0.4, 0, h}, 0.15);
        s.iso.drum(u, v, 0.5, 2, h * 0.3, 0xe6e2d8);
        s.iso.drum(u, v, 0.43, h * 0.3, h * 0.7, 0xefebe2);
        s.iso.drum(u, v, 0.47, h * 0.7, h, 0xe6e2d8);
        Point top = s.iso.at(u, v, h);
        c.ovalPath(top.x, top.y, 19, 9);
        c.fill(0x8a8f98);
        smoke(s.iso, u, v, h, s.frame);
        // The second plume runs two frames ahead of the first and slightly aside, so the two don't
        // move in step.
        smoke(s.iso, u - 0.1, v + 0.1, h + 4, s.frame + 2);
    }
    Box box{0.5, 0.5, 1.5, 1.6, 2, s.up(32)};
    s.iso.shade(box);
    s.iso.block(box, s.wall);
    s.iso.onLeft(box, [](Canvas& wall, double w, double h) { windowRows(wall, w, h, 2, 1); });
    s.iso.onRight(box, [](Canvas& wall, double w, double h) { door(wall, w / 2, h, 12, 18, kDoor); });
    s.iso.hip(box, 16, s.roof);
    Point p = s.iso.at(1.0, 1.0, box.z1 + 14);
    icon(c, "bolt", p.x, p.y - 8, 24);
    for (auto [u, v] : {std::pair{2.6, 0.6}, {0.6, 2.6}}) {
        water(s.iso, u, v, 0.4, s.frame, 0xb4b0a4);
        smoke(s.iso, u, v, 3, s.frame + 1);
    }
}

void flywheel(const Site& s)
{
    Canvas& c = s.iso.canvas();
    Box box{0.5, 0.85, s.n - 0.2, s.n - 0.2, 2, s.up(30)};
    s.iso.shade(box);
    s.iso.block(box, s.wall);
    s.iso.onLeft(box, [](Canvas& wall, double w, double h) { windowRows(wall, w, h, 2, 1); });
    s.iso.parapet(box, s.roof, s.roof.light(0.4));
    Point mast = s.iso.at(s.n - 0.6, s.n - 0.6, box.z1 + 4);
    c.line({mast, {mast.x, mast.y - 24}}, 0x8a9fb4, 3);
    c.oval(mast.x, mast.y - 26, 5, 5, s.frame % 2 ? kYellow.light(0.6) : kYellow);
    s.iso.block({0.5, 0.3, s.n - 0.35, 0.75, 2, 8}, 0xc9c4b8);
    Point hub = s.iso.at(s.n / 2 + 0.05, 0.5, 30);
    cairo_matrix_t skew;
    cairo_matrix_init(&skew, 1, -0.5, 0, 1, hub.x, hub.y);
    // The skew lasts until the function returns, so the wheel must stay the last thing drawn, or
    // be given a scope of its own as in waterWheel.
    Placed tilted(c, skew);
    wheel(c, 0, 0, s.up(22), s.frame, 5, s.roof.light(0.2));
}

void sunTower(const Site& s)
{
    double m = s.n / 2 + 0.15;
    double h = s.up(104);
    Canvas& c = s.iso.canvas();
    s.iso.shade({m - 0.3, m - 0.3, m + 0.3, m + 0.3, 0, 90}, 0.2);
    s.iso.drum(m, m, 0.55, 2, 12, 0xe6e2d8);
    s.iso.drum(m, m, 0.3, 12, h * 0.55, s.wall);
    s.iso.drum(m, m, 0.23, h * 0.55, h, s.wall);
    s.iso.drum(m, m, 0.34, h, h + 8, s.roof);
    Point top = s.iso.at(m, m, h + 26);
    c.ovalPath(top.x, top.y, 40, 40);
    // The glow fades to the same colour at zero opacity, so only its strength changes towards the
    // rim. It pulses between 0.95 and 0.75 on alternate frames, and the solid disc then covers its
    // middle.
    c.fillAround(top.x, top.y, 40, Colour(0xfff0a0, s.frame % 2 ? 0.95 : 0.75), Colour(0xfff0a0, 0));
    c.oval(top.x, top.y, 15, 15, 0xffc93a);
    c.ovalPath(top.x - 4, top.y - 5, 6, 5);
    c.fill(Colour(0xffffff, 0.75));
    // The mirrors stand in front of the tower, so they follow it, and they are listed from far to
    // near.
    for (auto [u, v] : {std::pair{2.4, 0.7}, {0.7, 2.4}, {1.4, 0.45}, {0.45, 1.4}, {0.55, 0.55}}) {
        Point p = s.iso.at(u, v, 2);
        c.line({p, {p.x, p.y - 9}}, 0x8a9fb4, 2.4);
        c.poly({{p.x - 13, p.y - 8}, {p.x + 5, p.y - 5}, {p.x + 13, p.y - 17}, {p.x - 5, p.y - 20}},
               0x9fd4f2);
        c.line({{p.x - 8, p.y - 9}, {p.x, p.y - 18}}, Colour(0xffffff, 0.9), 2);
    }
}

} // namespace art
