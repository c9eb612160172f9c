// The large things: city halls, the station, the sites that open new land.

#include "site.h"

#include <cmath>

namespace art {

namespace {

const Colour kDoor{0x8a5a3c};

void clockFace(Canvas& c, double x, double y, double r)
{
    c.oval(x, y, r, r, 0xd9a83a);
    c.oval(x, y, r * 0.8, r * 0.8, 0xffffff);
    // One stroke makes both hands: from the top to the centre, then out to the lower right. Every
    // size follows r, so the small clock of cityHall and the larger one of station share this
    // code.
    c.line({{x, y - r * 0.55}, {x, y}, {x + r * 0.4, y + r * 0.2}}, 0x3a2433, r * 0.16);
}

} // namespace

void cityHall(const Site& s)
{
    // Growth stops at level 6, which gives walls up to 56 pixels. The sizes below all build on
    // this capped level.
    int level = std::min(s.level, 6);
    double n = s.n;
    double h = 26 + level * 5;
    Canvas& c = s.iso.canvas();
    Box main{0.3, 0.42, n - 0.14, n - 0.14, 2, h};
    // Later shapes cover earlier ones, so the two trees at the side corners go in before the
    // walls.
    tree(s.iso, n - 0.08, 0.22, 30);
    tree(s.iso, 0.2, n - 0.08, 30);
    s.iso.shade(main);
    s.iso.block(main, s.wall);
    // Up to level 2 the walls carry one row of windows, above that two. The number of columns
    // follows from the wall's width, one for each full 13 pixels.
    int storeys = level > 2 ? 2 : 1;
    auto side = [&](Canvas& wall, double w, double height) {
        bricks(wall, w, height);
        windowRows(wall, w, height, static_cast<int>(w / 13), storeys, 4, 6);
        wall.boxPath(0, 0, w, 3, 0);
        wall.fill(0xfffaf0);
    };
    s.iso.onLeft(main, side);
    s.iso.onRight(main, [&](Canvas& wall, double w, double height) {
        // The plain wall comes first, then the pale surround and the door are painted over
        // whatever windows fall in the middle.
        side(wall, w, height);
        wall.box(w / 2 - 11, height - 23, 22, 23, 3, 0xfffaf0);
        door(wall, w / 2, height, 13, 18, kDoor);
    });
    s.iso.hip(main, 18 + level, s.roof);
    // The middle of main along u: (0.3 + n - 0.14) / 2 = n / 2 + 0.08. The tower and the flag
    // stand on it.
    double m = n / 2 + 0.08;
    if (level >= 4) {
        for (auto [u, v] : {std::pair{n - 0.4, 0.58}, {0.5, n - 0.4}}) {
            // The turrets start 4 pixels below the wall's top, so that no gap shows at the roof.
            // At level 4 the drum runs from 42 to 70 and its cone ends at 90.
            s.iso.drum(u, v, 0.15, h - 4, h + 20 + level, s.wall.light(0.2));
            s.iso.cone(u, v, 0.2, h + 20 + level, 20, s.roof);
        }
    }
    // The tower outgrows the roof with each level: it rises 20 + 8 * level above the walls and the
    // roof 18 + level, so at level 1 it clears the roof by 9 pixels and at level 6 by 44.
    double top = h + 20 + level * 8;
    Box tower{m - 0.3, m - 0.3, m + 0.3, m + 0.3, h, top};
    s.iso.block(tower, s.wall.light(0.15));
    s.iso.onLeft(tower, [](Canvas& wall, double w, double) { clockFace(wall, w / 2, 12, 8); });
    s.iso.onRight(tower, [](Canvas& wall, double w, double) { clockFace(wall, w / 2, 12, 8); });
    s.iso.hip(tower, 22 + level * 3, s.roof, 0.08);
    // The tower's roof is 22 + level * 3 high; the pole starts 2 pixels lower, so its foot is sunk
    // in the tip.
    flag(s.iso, m, m, top + 20 + level * 3, 18, level >= 5 ? kYellow : kRed, s.frame);
    if (level >= 2) {
        flowers(s.iso, 0.16, 0.5, 0.26, n - 0.5, s.seed);
    }
    if (level >= 3) {
        lantern(s.iso, 0.5, 0.2, 26);
        lantern(s.iso, 1.55, 0.2, 26);
    }
    if (level >= 5) {
        // v = 0.42 is the plane of the right wall, and 27 lies just above the door's surround,
        // which ends at 2 + 23 = 25.
        Point p = s.iso.at(n / 2 + 0.05, 0.42, 27);
        icon(c, "crown", p.x, p.y - 3, 15);
    }
}

void station(const Site& s)
{
    Canvas& c = s.iso.canvas();
    // The hall starts at v = 1.5 to leave the strip in front of it free for the rails.
    Box hall{0.7, 1.5, s.n - 0.3, s.n - 0.3, 2, 44};
    tree(s.iso, s.n - 0.1, 0.9, 40);
    s.iso.shade(hall);
    s.iso.block(hall, s.wall);
    auto side = [&](Canvas& wall, double w, double h) {
        bricks(wall, w, h);
        // A corner radius of half the width gives the windows round heads. A wall 72 wide gets
        // three, at x = 10, 28 and 46; the next, at 64, would pass the limit of 60.
        for (double x = 10; x < w - 12; x += 18) {
            wall.box(x, 10, 11, h - 16, 5.5, 0xfffaf0);
            wall.boxPath(x + 1.5, 11.5, 8, h - 19, 4);
            wall.fillDown(8, h, Colour(0xb8e6fa), Colour(0x6fb4dc));
        }
    };
    s.iso.onLeft(hall, side);
    s.iso.onRight(hall, side);
    s.iso.gable(hall, 30, s.roof, s.wall, true);
    double m = s.n / 2 + 0.3;
    // The tower stands 0.3 tiles in front of the hall's right wall, so it is drawn after the hall
    // and its roof. Its 96 pixels also top the ridge at 44 + 30 = 74.
    Box tower{m - 0.4, 1.2, m + 0.4, 2.0, 2, 96};
    s.iso.block(tower, s.wall.light(0.1));
    s.iso.onRight(tower, [](Canvas& wall, double w, double h) {
        clockFace(wall, w / 2, 16, 11);
        windowPane(wall, w / 2 - 5, 36, 10, 14);
        door(wall, w / 2, h, 16, 24, kDoor);
    });
    s.iso.onLeft(tower, [](Canvas& wall, double w, double) {
        clockFace(wall, w / 2, 16, 11);
        windowPane(wall, w / 2 - 5, 36, 10, 14);
    });
    s.iso.hip(tower, 30, s.roof);
    // Rails and a small train in front.
    s.iso.flat(0.1, 0.25, s.n - 0.1, 0.95, 0xcdbfa6, 1);
    for (double u = 0.2; u < s.n - 0.15; u += 0.2) {
        c.line({s.iso.at(u, 0.32, 1), s.iso.at(u, 0.88, 1)}, 0x8a6a4a, 3);
    }
    for (double v : {0.42, 0.78}) {
        c.line({s.iso.at(0.1, v, 2), s.iso.at(s.n - 0.1, v, 2)}, 0x8a9fb4, 2);
    }
    // Runs from the far car to the near one, so that each nearer car covers the one behind it.
    // Cars are 0.82 long and set 0.92 apart, which leaves a gap of 0.1. Car 0 is the engine:
    // lower, green and with a chimney.
    for (int i = 2; i >= 0; --i) {
        Box car{0.6 + i * 0.92, 0.36, 1.42 + i * 0.92, 0.84, 6, i ? 28.0 : 24.0};
        s.iso.shade(car, 0.2);
        s.iso.block(car, i ? kRed : Colour(0x4f8f6a));
        s.iso.onRight(car, [&](Canvas& wall, double w, double h) {
            for (double x = 3; x < w - 6; x += 9) {
                windowPane(wall, x, 5, 6, 6);
            }
            // The wheels are centred a pixel below the wall's lower edge, so they hang out under
            // the car towards the rails.
            for (double x : {6.0, w - 7}) {
                wall.oval(x, h + 1, 3.6, 3.6, 0x4a4a52);
            }
        });
        if (i == 0) {
            s.iso.drum(0.8, 0.6, 0.08, 24, 36, 0x3a3f4a);
            smoke(s.iso, 0.8, 0.6, 36, s.frame);
        }
    }
}

void clearingSign(const Site& s)
{
    Canvas& c = s.iso.canvas();
    Point p = s.iso.at(s.n / 2, s.n / 2);
    shadow(c, p.x + 5, p.y, 30, 12, 0.4);
    // The posts come before the board, which hides their upper 4 pixels. The sign follows the
    // lot's size, while the rocks and the bush below keep fixed places in tiles.
    c.box(p.x - 17, p.y - 26, 4, 27, 1, 0xa8703c);
    c.box(p.x + 13, p.y - 26, 4, 27, 1, 0xa8703c);
    c.box(p.x - 28, p.y - 52, 56, 30, 4, 0xe8b878);
    icon(c, "hammer", p.x - 12, p.y - 37, 22);
    icon(c, "tree", p.x + 12, p.y - 37, 22);
    rock(s.iso, 0.5, 1.4, 18);
    rock(s.iso, 1.5, 0.4, 14);
    tree(s.iso, 1.7, 1.2, 18, Tree::bush);
}

void wasteland(const Site& s)
{
    Canvas& c = s.iso.canvas();
    s.iso.flat(0.1, 0.1, s.n - 0.1, s.n - 0.1, 0xc9b27c, 1);
    std::vector<std::pair<double, double>> spots;
    for (uint32_t i = 0; i < 26; ++i) {
        // Spots keep 0.3 tiles away from the lot's edge. Adding 50 gives v other indexes than u,
        // so that the two don't run alike.
        spots.emplace_back(0.3 + (s.n - 0.6) * chance(s.seed, i), 0.3 + (s.n - 0.6) * chance(s.seed, i + 50));
    }
    // Far spots have the larger u + v and must be drawn first, or things at the back would cover
    // those in front.
    std::sort(spots.begin(), spots.end(),
              [](auto a, auto b) { return a.first + a.second > b.first + b.second; });
    for (uint32_t i = 0; i < spots.size(); ++i) {
        auto [u, v] = spots[i];
        // The kind depends on the place in the sorted order: of the 26 spots, 7 become rocks, 7
        // bushes and 12 tufts of grass.
        if (i % 4 == 0) {
            rock(s.iso, u, v, 15 + 12 * chance(s.seed, i + 20));
        } else if (i % 4 == 1) {
            tree(s.iso, u, v, 22, Tree::bush);
        } else {
            Point p = s.iso.at(u, v);
            for (double dx : {-4.0, 0.0, 4.0}) {
                c.line({{p.x, p.y}, {p.x + dx, p.y - 9}}, 0x9aa84a, 2);
            }
        }
    }
    Point stump = s.iso.at(s.n * 0.5, s.n * 0.42);
    c.box(stump.x - 11, stump.y - 13, 22, 15, 4, 0xa8703c);
    c.oval(stump.x, stump.y - 13, 11, 5, 0xe8c48a);
}

void wildPond(const Site& s)
{
    // Wasteland has to come first: the water then covers whatever it put in the middle of the lot.
    wasteland(s);
    water(s.iso, s.n / 2, s.n / 2, s.n * 0.27, s.frame, 0x9c8a52);
    Canvas& c = s.iso.canvas();
    for (auto [u, v] : {std::pair{0.62, 0.5}, {0.42, 0.36}}) {
        Point p = s.iso.at(s.n * u, s.n * v, 3);
        c.oval(p.x, p.y, 10, 5, 0x6cba52);
    }
    for (int i = 0; i < 5; ++i) {
        // Five reeds in a slanting row, placed from s.n and then stepped in tiles. Each head
        // reaches 4 pixels down over its stem, so the two join.
        Point p = s.iso.at(s.n * 0.26 + i * 0.1, s.n * 0.7 - i * 0.05);
        c.line({p, {p.x + 1, p.y - 24}}, 0x5a9a44, 2);
        c.box(p.x - 1.5, p.y - 30, 5, 10, 2.5, 0x9a6b42);
    }
}

// Fenced off until the town is large enough; the crane comes with the workers (siteCrane).
void buildingSite(const Site& s)
{
    Canvas& c = s.iso.canvas();
    const double n = s.n;
    s.iso.flat(0.1, 0.1, n - 0.1, n - 0.1, 0xdcc28e, 1);
    s.iso.flat(0.7, 0.7, n - 0.6, n - 0.6, 0xcbb07a, 1.5);
    // Ground, pit and footing are nested, each drawn over the last and a little higher. The
    // footing needs n above 2.1 to have any extent; with n = 4 it runs from 1.1 to 3.
    Box footing{1.1, 1.1, n - 1, n - 1, 2, 8};
    s.iso.shade(footing);
    s.iso.block(footing, 0xe6ddcc);
    const Point heap = s.iso.at(n - 0.8, 0.9);
    // Two bricks lie side by side; the third comes last because it rests on them, 7 pixels higher.
    for (auto [dx, dy] : {std::pair{-8.0, 0.0}, {8.0, 1.0}, {0.0, -7.0}}) {
        c.box(heap.x + dx - 8, heap.y + dy - 7, 16, 8, 2, 0xd9795a);
    }
    // The fence runs round the two near sides.
    for (double t = 0; t <= 1.001; t += 1.0 / 8) {
        // Nine posts on each side, from 0.25 to n - 0.25; with n = 4 they stand 0.4375 tiles
        // apart. At t = 0 both sides share the corner post.
        const double a = 0.25 + (n - 0.5) * t;
        c.line({s.iso.at(a, 0.25, 0), s.iso.at(a, 0.25, 16)}, 0xc98a4b, 3);
        c.line({s.iso.at(0.25, a, 0), s.iso.at(0.25, a, 16)}, 0xc98a4b, 3);
    }
    for (double z : {7.0, 14.0}) {
        // One line through the near corner makes the rail turn it without a break. Both rails stay
        // below the posts' tops at 16.
        c.line({s.iso.at(n - 0.25, 0.25, z), s.iso.at(0.25, 0.25, z), s.iso.at(0.25, n - 0.25, z)}, 0xf0cf9a,
               3);
    }
    const Point sign = s.iso.at(0.25, n / 2);
    c.box(sign.x - 1.5, sign.y - 24, 3, 25, 1, 0xa8703c);
    c.box(sign.x - 16, sign.y - 44, 32, 25, 4, kYellow);
    icon(c, "hammer", sign.x, sign.y - 31, 21);
}

void siteCrane(Canvas& c)
{
    // The crane is placed in fixed pixels, not in tiles, and its arm reaches from x = 24 to 110,
    // so the picture must be wide enough for that.
    const Point foot{84, 84};
    const double top = 14;
    c.outline(1.5);
    c.line({foot, {foot.x, top}}, kInk, 7);
    // Each beam is drawn twice, dark and then narrower in yellow: 7 against 4.6 leaves a dark edge
    // of 1.2 on both sides.
    c.line({foot, {foot.x, top}}, kYellow, 4.6);
    c.line({{foot.x - 60, top + 8}, {foot.x + 26, top + 8}}, kInk, 6);
    c.line({{foot.x - 60, top + 8}, {foot.x + 26, top + 8}}, kYellow, 4);
    c.line({{foot.x - 56, top + 8}, {foot.x, top - 8}, {foot.x + 22, top + 8}}, 0x8a6a4a, 1.5);
    c.box(foot.x + 16, top + 9, 12, 10, 2, 0x8a9fb4);
    c.line({{foot.x - 48, top + 10}, {foot.x - 48, top + 32}}, 0x5a4a48, 1.5);
    c.box(foot.x - 58, top + 32, 20, 10, 2, 0xd9795a);
}

void bridge(const Site& s)
{
    Canvas& c = s.iso.canvas();
    s.iso.flat(0.05, 0.9, s.n - 0.05, s.n - 0.9, 0x5fb4dd, 1);
    for (int i = 0; i < 8; ++i) {
        // Waves drift 0.1 tiles a frame and start again at the left. The remainder stays below s.n
        // - 0.6, so a wave of 0.25 ends before s.n - 0.15, still on the water.
        double u = 0.2 + std::fmod(i * 0.53 + s.frame * 0.1, s.n - 0.6);
        double v = 1.1 + i % 4 * 0.45;
        c.line({s.iso.at(u, v, 1), s.iso.at(u + 0.25, v, 1)}, Colour(0xffffff, 0.75), 2);
    }
    double u0 = s.n / 2 - 0.5;
    double u1 = s.n / 2 + 0.5;
    // The roadway's height along the bridge: 10 at both ends and 10 + 34 = 44 in the middle.
    auto height = [&](double t) { return 10 + 34 * std::sin(t * 3.14159); };
    std::vector<Point> side;
    std::vector<Point> deck;
    std::vector<Point> back;
    for (int i = 0; i <= 16; ++i) {
        double t = i / 16.0;
        side.push_back(s.iso.at(u0, 0.3 + (s.n - 0.6) * t, height(t)));
        back.push_back(s.iso.at(u1, 0.3 + (s.n - 0.6) * t, height(t)));
    }
    deck = side;
    // The far edge is added backwards, so that the outline goes round the deck instead of crossing
    // itself.
    deck.insert(deck.end(), back.rbegin(), back.rend());
    c.poly(deck, 0xe9dfca);
    c.line(back, 0xb9ad98, 5);
    std::vector<Point> wall = side;
    // Goes back under the near edge to close the side wall. The opening spans t from 0.2 to 0.8
    // and is 30 high at t = 0.5, which leaves 14 pixels of wall below the deck there; outside it
    // the wall reaches the ground.
    for (int i = 16; i >= 0; --i) {
        double t = i / 16.0;
        double under = std::max(0.0, std::sin((t - 0.2) / 0.6 * 3.14159)) * (t > 0.2 && t < 0.8 ? 1 : 0);
        wall.push_back(s.iso.at(u0, 0.3 + (s.n - 0.6) * t, 30 * under));
    }
    c.poly(wall, 0xd0c4ae);
    for (int i = 1; i < 16; i += 2) {
        Point p = side[static_cast<size_t>(i)];
        c.line({{p.x, p.y + 2}, {p.x, p.y + 9}}, 0xa89a84, 1.6);
    }
    // The near rail is drawn after the wall and the short posts, so it covers their upper ends.
    c.line(side, 0xa89a84, 6.5);
    c.line(side, 0xf3ead8, 4.5);
    for (double v : {0.35, s.n - 0.35}) {
        lantern(s.iso, u0 - 0.05, v, 40);
    }
    tree(s.iso, 0.6, 0.5, 34);
    tree(s.iso, 3.3, 0.45, 34);
}

void balloonPort(const Site& s)
{
    Canvas& c = s.iso.canvas();
    s.iso.drum(s.n / 2, s.n / 2, 1.0, 1, 8, 0xe9dfca);
    Box hut{s.n - 1.1, 0.4, s.n - 0.3, 1.2, 2, 30};
    s.iso.shade(hut);
    // The balloon bobs over four frames: heights 24, 27, 30, 27. The shadow below uses a fixed
    // height and stays on the platform.
    Point p = s.iso.at(s.n / 2, s.n / 2, 24 + (s.frame % 4 < 2 ? s.frame % 4 : 4 - s.frame % 4) * 3.0);
    shadow(c, s.iso.at(s.n / 2, s.n / 2, 8).x, s.iso.at(s.n / 2, s.n / 2, 8).y, 34, 16, 0.4);
    // The ropes end 6 pixels above the envelope's foot, which is painted later and hides their
    // ends.
    c.line({{p.x - 8, p.y - 12}, {p.x - 20, p.y - 52}}, 0x8a6a4a, 1.5);
    c.line({{p.x + 8, p.y - 12}, {p.x + 20, p.y - 52}}, 0x8a6a4a, 1.5);
    c.box(p.x - 11, p.y - 14, 22, 17, 4, 0xc98a4b);
    double y = p.y - 92;
    const Colour stripes[] = {s.roof, 0xffffff, s.roof, 0xffffff, s.roof};
    const double widths[] = {46, 36, 24, 12, 0};
    // The same outline is painted four times, widest first, so each narrower one leaves a stripe
    // of the last on both sides: 46 and then 36 leaves 10 pixels at the widest point.
    for (int i = 0; i < 4; ++i) {
        cairo_t* cr = c.cairo();
        double w = widths[i];
        cairo_new_path(cr);
        cairo_move_to(cr, p.x - w * 0.35, y + 46);
        cairo_curve_to(cr, p.x - w * 0.6, y + 30, p.x - w, y + 20, p.x - w, y - 4);
        cairo_curve_to(cr, p.x - w, y - 62, p.x + w, y - 62, p.x + w, y - 4);
        cairo_curve_to(cr, p.x + w, y + 20, p.x + w * 0.6, y + 30, p.x + w * 0.35, y + 46);
        cairo_close_path(cr);
        c.paintPath(stripes[i]);
    }
    c.ovalPath(p.x - 18, y - 22, 12, 17);
    c.fill(Colour(0xffffff, 0.35));
    s.iso.block(hut, s.wall);
    s.iso.onLeft(hut, [](Canvas& wall, double w, double) { windowPane(wall, w / 2 - 6, 8, 12, 11); });
    s.iso.onRight(hut, [](Canvas& wall, double w, double h) { door(wall, w / 2, h, 12, 19, kDoor); });
    s.iso.hip(hut, 18, s.roof);
    flag(s.iso, 0.5, 3.0, 2, 50, s.roof, s.frame);
    // One frame ahead of the other flag, so that the two don't wave in step.
    flag(s.iso, 0.5, 0.5, 2, 50, kYellow, s.frame + 1);
    bench(s.iso, 1.4, 0.3);
}

void harbourGate(const Site& s)
{
    Canvas& c = s.iso.canvas();
    s.iso.flat(0.05, 0.05, s.n - 0.05, 1.4, 0x5fb4dd, 1);
    for (int i = 0; i < 8; ++i) {
        double u = 0.2 + std::fmod(i * 0.47 + s.frame * 0.1, s.n - 0.6);
        c.line({s.iso.at(u, 0.25 + i % 4 * 0.3, 1), s.iso.at(u + 0.25, 0.25 + i % 4 * 0.3, 1)},
               Colour(0xffffff, 0.75), 2);
    }
    // The far pillar comes first, then the beam, then the near pillar, so that each covers what
    // lies behind it.
    for (double u : {s.n - 0.9, 0.5}) {
        Box pillar{u, 1.9, u + 0.6, 2.5, 2, 84};
        s.iso.shade(pillar.raised(0, 60));
        s.iso.block(pillar, s.wall);
        s.iso.onLeft(pillar, bricks);
        s.iso.onRight(pillar, [](Canvas& wall, double w, double h) {
            bricks(wall, w, h);
            windowPane(wall, w / 2 - 4, 20, 8, 12);
        });
        s.iso.hip(pillar, 26, s.roof);
        if (u > 1) {
            // Drawn only in the far pillar's turn. It fills the gap exactly, from the near
            // pillar's edge at 0.5 + 0.6 = 1.1 to the far pillar's at s.n - 0.9.
            Box beam{1.1, 2.0, s.n - 0.9, 2.4, 58, 76};
            s.iso.block(beam, s.wall.light(0.2));
            s.iso.onRight(beam, [](Canvas& wall, double w, double h) {
                icon(wall, "star", w / 2, h / 2, 14, kYellow);
                icon(wall, "fish", w / 2 - 24, h / 2, 13);
                icon(wall, "fish", w / 2 + 24, h / 2, 13);
            });
            s.iso.gable(beam, 10, s.roof, s.wall, true, 0.05);
        }
    }
    // A boat at the quay.
    Point p = s.iso.at(2.2, 0.65, 1 + s.frame % 2);
    c.line({{p.x, p.y - 8}, {p.x, p.y - 54}}, 0x8a5a30, 3);
    c.poly({{p.x + 3, p.y - 52}, {p.x + 32, p.y - 16}, {p.x + 3, p.y - 14}}, 0xffffff);
    c.poly({{p.x - 3, p.y - 46}, {p.x - 24, p.y - 14}, {p.x - 3, p.y - 14}}, s.roof);
    // The hull follows the mast and hides its foot.
    c.poly({{p.x - 34, p.y - 10}, {p.x + 36, p.y - 10}, {p.x + 24, p.y + 6}, {p.x - 22, p.y + 6}}, 0xc98a4b);
    c.line({{p.x - 32, p.y - 8}, {p.x + 34, p.y - 8}}, 0xffffff, 2.4);
}

void fairTree(const Site& s)
{
    Canvas& c = s.iso.canvas();
    s.iso.drum(s.n / 2, s.n / 2, 1.25, 1, 7, 0xf2f6fa);
    // It grows from a bare platform to a shining tree with stalls round it.
    int level = std::min(s.level, 5);
    if (level >= 3) {
        for (auto [u, v] : {std::pair{3.4, 1.4}, {1.4, 3.4}}) {
            Box table{u - 0.3, v - 0.3, u + 0.3, v + 0.3, 2, 14};
            s.iso.block(table, 0xd99a55);
            for (auto [du, dv] : {std::pair{0.28, 0.28}, {0.28, -0.28}, {-0.28, 0.28}, {-0.28, -0.28}}) {
                c.line({s.iso.at(u + du, v + dv, 2), s.iso.at(u + du, v + dv, 34)}, 0xffffff, 2);
            }
            // The roof rests on the height of the box, here 34, where the four poles end. The
            // right stall is red, the left one green.
            s.iso.hip({u - 0.3, v - 0.3, u + 0.3, v + 0.3, 0, 34}, 13, u > v ? kRed : kGreen, 0.08);
        }
    }
    double size = 1.4 + level * 0.28;
    Point middle = s.iso.at(s.n / 2, s.n / 2, 7);
    // A second set of axes for the tree, moved down so that the middle of a square of size tiles
    // falls on the platform's middle: at(size / 2, size / 2) lies size * 18 above the origin, 50.4
    // pixels at level 5.
    Iso at(c, middle.x, middle.y + size * 18);
    firTree({at, size, level, false, s.frame, s.seed, s.roof, s.wall, s.sign});
    // Gifts and lanterns stand nearer than the tree and so are drawn after it.
    for (auto [u, v] : {std::pair{0.6, 0.9}, {0.9, 0.5}, {1.5, 0.4}}) {
        Point p = s.iso.at(u, v);
        if (level >= 2) {
            icon(c, "gift", p.x, p.y - 9, 20);
        }
    }
    if (level >= 4) {
        lantern(s.iso, 0.4, 2.6, 46);
        lantern(s.iso, 2.6, 0.4, 46);
    }
}

} // namespace art
