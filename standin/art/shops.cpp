// Shops and public houses.

#include "site.h"

#include <cmath>

namespace art {

namespace {

const Colour kDoor{0x8a5a3c};

// The shop's sign as a thing on the roof, on a round board.
void roofSign(const Site& s, double u, double v, double z, double size)
{
    // All sizes follow from `size`. For 40 the board's middle is 27.2 above the given point and
    // its radius 21.6, so it hides the tops of the two posts, which are therefore drawn first.
    Canvas& c = s.iso.canvas();
    Point p = s.iso.at(u, v, z);
    c.box(p.x - size * 0.3, p.y - size * 0.3, 2.4, size * 0.34, 0, 0x7d6a5a);
    c.box(p.x + size * 0.3 - 2.4, p.y - size * 0.3, 2.4, size * 0.34, 0, 0x7d6a5a);
    // The cream disc is smaller by 0.09 of the size, which leaves a rim in the colour of the roof.
    c.oval(p.x, p.y - size * 0.68, size * 0.54, size * 0.54, s.roof);
    c.oval(p.x, p.y - size * 0.68, size * 0.45, size * 0.45, kCream);
    icon(c, s.sign, p.x, p.y - size * 0.68, size * 0.72);
}

// Draws on a wall laid flat, w wide, with y growing down to the ground at h. The front takes up
// the lowest 26: the awning starts at h - 26 and is painted last, over the top of the pane.
// Callers with windows above have to leave that strip free.
void shopFront(Canvas& c, double w, double h, const Site& s, bool withDoor)
{
    double top = h - 21;
    // The door takes 18 of the width and a gap: on a wall of 60 the pane is 38 wide beside a door
    // and 52 without one. With a door the wall has to be wider than 22.
    double glass = withDoor ? w - 22 : w - 8;
    windowPane(c, 4, top + 6, glass, 11);
    if (withDoor) {
        door(c, w - 10, h, 10, 15, kDoor);
    }
    awning(c, 1, top - 5, w - 2, s.roof, 8);
}

// Steps and columns before a public house.
void portico(const Site& s, double u0, double u1, double v, double height)
{
    // `v` is the front wall of the house, and the steps come 0.42 out from it. The house must be
    // painted before, as the columns and the beam stand in front of its wall.
    Box steps{u0 - 0.1, v - 0.42, u1 + 0.1, v, 0, 4};
    s.iso.block(steps, 0xece4d4);
    // The number of gaps, so there is one column more. Both 0.9 and 1.1 of width give 3 gaps and 4
    // columns.
    int count = std::max(3, static_cast<int>((u1 - u0) * 3));
    // Counts down, because a larger u is farther away and the nearer columns have to cover the
    // farther ones.
    for (int i = count; i >= 0; --i) {
        s.iso.drum(u0 + 0.06 + (u1 - u0 - 0.12) * i / count, v - 0.3, 0.055, 4, height, 0xfffaf0);
    }
    // Reaches 0.05 behind the wall's face, so that no gap shows between the beam and the house. It
    // also carries the gable.
    Box beam{u0 - 0.04, v - 0.4, u1 + 0.04, v + 0.05, height, height + 5};
    s.iso.block(beam, 0xfff6e3);
    s.iso.gable(beam, 14, s.roof, 0xfff6e3, false, 0.05);
}

} // namespace

// The size of the plot decides between a small shop with goods outside and a larger one with
// tables. Things are painted in order and later ones cover earlier ones, so the walls come before
// the roof, the sign and what stands in front.
void shop(const Site& s)
{
    bool small = s.n < 2.5;
    // One storey for a small shop and two for a large one, with one more if rich. The walls end at
    // 26, 46 or 66, as each further storey adds 20.
    int storeys = (small ? 1 : 2) + (s.rich ? 1 : 0);
    // Larger shops leave room for tables in front.
    Box box{0.3, small ? 0.42 : 1.05, s.n - 0.15, s.n - 0.15, 2, 26 + (storeys - 1) * 20.0};
    tree(s.iso, s.n - 0.1, 0.2, 34);
    s.iso.shade(box);
    s.iso.block(box, s.wall);
    auto side = [&](Canvas& c, double w, double h, bool withDoor) {
        // A single storey has no rows of windows above the shop front, which would make it zero
        // rows here. The 26 taken off is the strip that shopFront needs.
        if (storeys > 1) {
            windowRows(c, w, h - 26, static_cast<int>(w / 20), storeys - 1, 4, 2);
        }
        shopFront(c, w, h, s, withDoor);
    };
    s.iso.onLeft(box, [&](Canvas& c, double w, double h) { side(c, w, h, false); });
    // The door is on the right wall alone; the left one is glass along its whole width.
    s.iso.onRight(box, [&](Canvas& c, double w, double h) { side(c, w, h, true); });
    // The sign stands 0.15 nearer to the viewer than the middle of the roof, along both axes.
    double mu = (box.u0 + box.u1) / 2 - 0.15;
    double mv = (box.v0 + box.v1) / 2 - 0.15;
    // The seed chooses between a pitched roof and a flat one with things on it. On the flat roof
    // the sign is larger.
    if (pick(s.seed, 1, 2)) {
        s.iso.hip(box, small ? 18 : 26, s.roof);
        roofSign(s, mu, mv, box.z1 + 6, small ? 28 : 36);
    } else {
        s.iso.parapet(box, s.roof, s.roof.light(0.5));
        roofThings(s.iso, box, s.seed);
        roofSign(s, mu, mv, box.z1 + 4, small ? 32 : 40);
    }
    if (small) {
        // Goods on the pavement.
        for (int i = 0; i < (s.rich ? 3 : 2); ++i) {
            Point p = s.iso.at(0.5 + i * 0.32, 0.18, 2);
            s.iso.canvas().box(p.x - 6, p.y - 6, 12, 7, 1.5, 0xd99a55);
            icon(s.iso.canvas(), s.sign, p.x, p.y - 9, 11);
        }
    } else {
        // These stand in the strip in front of the house, which is free because the walls of a
        // large shop start at v = 1.05.
        parasol(s.iso, 2.35, 0.55, s.roof);
        parasol(s.iso, 1.6, 0.55, kYellow);
        if (s.rich) {
            // A rich shop has a fountain about where the third parasol stands otherwise. It takes
            // the frame because the water moves.
            water(s.iso, 0.75, 0.55, 0.3, s.frame);
            flowers(s.iso, 1.1, 0.12, 2.5, 0.25, s.seed);
        } else {
            parasol(s.iso, 0.8, 0.55, s.roof);
        }
    }
    tree(s.iso, 0.14, s.n - 0.4, 20, Tree::bush);
}

// A single storey, so the shop front is the whole decoration of both walls. The sign stands near
// the corner towards the viewer and not in the middle of the roof.
void kiosk(const Site& s)
{
    Box box{0.2, 0.26, s.n - 0.12, s.n - 0.12, 2, s.up(27)};
    s.iso.shade(box);
    s.iso.block(box, s.wall);
    s.iso.onLeft(box, [&](Canvas& c, double w, double h) { shopFront(c, w, h, s, false); });
    s.iso.onRight(box, [&](Canvas& c, double w, double h) { shopFront(c, w, h, s, true); });
    s.iso.parapet(box, s.roof, s.roof.light(0.5));
    roofSign(s, 0.5, 0.5, box.z1 + 3, s.rich ? 28 : 24);
}

// Open stalls on a grid of three by three. In the middle row one stall is left, so seven stand
// there with passages between them. Each is finished from table to roof before the next, nearer
// one is begun.
void stalls(const Site& s)
{
    const char* wares[] = {"apple", "bread", "fish", "candy", "juice", "cheese", "veg", "tea", "honey"};
    const Colour cloths[] = {s.roof, kGreen, kBlue, kYellow, kPink};
    // Both loops count down, as the larger u and v lie farther away and must be painted first.
    for (int i = 2; i >= 0; --i) {
        for (int j = 2; j >= 0; --j) {
            if (i == 1 && j != 1) {
                continue;
            }
            double u = 0.25 + i * 0.95;
            double v = 0.25 + j * 0.95;
            // The place in the grid, counted with the gaps, chooses the goods and the cloth. The
            // stall in the middle is 1 * 3 + 1 = 4: juice under a pink cloth.
            int n = i * 3 + j;
            Box table{u, v, u + 0.62, v + 0.62, 2, 12};
            // The shadow is cast by a box as high as the roof; the table alone would give too
            // short a one.
            s.iso.shade(table.raised(0, 30), 0.15);
            s.iso.block(table, 0xd99a55);
            Canvas& c = s.iso.canvas();
            for (double t : {0.15, 0.45}) {
                Point p = s.iso.at(u + t, v + 0.2, 14);
                icon(c, wares[n], p.x, p.y - 2, 11);
            }
            // The posts go from the far corner to the near one, after the table and before the
            // roof, which covers their upper ends.
            for (auto [du, dv] : {std::pair{0.6, 0.6}, {0.6, 0.02}, {0.02, 0.6}, {0.02, 0.02}}) {
                Point p = s.iso.at(u + du, v + dv, 2);
                c.line({p, {p.x, p.y - 28}}, 0xfffaf0, 2);
            }
            // The roof is set on the top of this box; the box itself isn't painted, so the stall
            // stays open.
            s.iso.hip({u, v, u + 0.62, v + 0.62, 0, s.up(30)}, 12, cloths[n % 5], 0.08);
        }
    }
    Canvas& c = s.iso.canvas();
    for (int i = 0; i < 7; ++i) {
        // The string sags in the middle: the sine takes nothing off at the first lamp, 10 at the
        // fourth and almost nothing at the seventh, so the heights go from 52 down to 42 and back.
        Point p = s.iso.at(0.2 + i * 0.42, 1.5, 52 - 10 * std::sin(i * 0.52));
        c.oval(p.x, p.y, 4, 4.8, i % 2 ? kRed : kYellow);
    }
}

// Two rows of shops with a passage from v = 1.0 to 1.95 between them, roofed with glass. The far
// row comes first and the vault last, since it spans both.
void arcade(const Site& s)
{
    Box sides[] = {{0.25, 1.95, s.n - 0.2, s.n - 0.2, 2, s.up(36)},
                   {0.25, 0.25, s.n - 0.2, 1.0, 2, s.up(36)}};
    for (const Box& side : sides) {
        s.iso.shade(side, 0.15);
        s.iso.block(side, s.wall);
        auto front = [&](Canvas& c, double w, double h) {
            windowRows(c, w, h - 18, static_cast<int>(w / 18), 1, 3, 2);
            // Only a wall wider than 60 gets a door; the short ends are all glass.
            shopFront(c, w, h, s, w > 60);
        };
        s.iso.onRight(side, front);
        s.iso.onLeft(side, front);
        s.iso.parapet(side, s.roof, s.roof.light(0.5));
    }
    // The glass vault between the two rows.
    Canvas& c = s.iso.canvas();
    // The vault starts 4 below the top of the walls, so that it seems to rest between them.
    double z = sides[0].z1 - 4;
    // Ten ribs from back to front with nine panes between them. Each pane joins its own rib to the
    // one behind; the farthest has none behind it and so no glass.
    for (int i = 9; i >= 0; --i) {
        double u = 0.25 + i * (s.n - 0.45) / 9;
        std::vector<Point> arch;
        for (int k = 0; k <= 10; ++k) {
            double t = k / 10.0;
            arch.push_back(s.iso.at(u, 1.0 + t * 0.95, z + 20 * std::sin(t * 3.14159)));
        }
        if (i < 9) {
            std::vector<Point> glass = arch;
            // The second rib is added backwards, from k = 10 to 0. In the same direction as the
            // first, the outline would cross itself like a bow tie.
            for (int k = 10; k >= 0; --k) {
                double t = k / 10.0;
                glass.push_back(
                    s.iso.at(u + (s.n - 0.45) / 9, 1.0 + t * 0.95, z + 20 * std::sin(t * 3.14159)));
            }
            c.polyPath(glass);
            c.fill(Colour(0xbfe8f8, 0.75));
        }
        // After the glass, which would otherwise tint the rib.
        c.line(arch, 0xfffaf0, 1.8);
    }
    // The sign hangs over the near end of the passage, midway between the two rows.
    Point gate = s.iso.at(0.25, 1.47, 26);
    signBoard(c, gate.x, gate.y, 26, 16, s.roof, s.sign);
}

// A plain block with two rows of windows, made a public house by its columns. The wall is painted
// with its bricks first, as they would cover the windows.
void office(const Site& s)
{
    Box box{0.35, 0.75, s.n - 0.15, s.n - 0.15, 2, s.up(s.n > 2.5 ? 52 : 40)};
    tree(s.iso, s.n - 0.1, 0.3, 34);
    s.iso.shade(box);
    s.iso.block(box, s.wall);
    auto side = [&](Canvas& c, double w, double h) {
        bricks(c, w, h);
        windowRows(c, w, h, static_cast<int>(w / 18), 2, 5, 7);
    };
    s.iso.onLeft(box, side);
    s.iso.onRight(box, side);
    s.iso.parapet(box, s.roof, s.roof.light(0.5));
    // Centred on the plot, with its back at 0.75, where the front wall of the box stands. The two
    // have to be changed together.
    portico(s, s.n / 2 - 0.45, s.n / 2 + 0.45, 0.75, 30);
    roofThings(s.iso, box, s.seed);
    roofSign(s, s.n * 0.5, s.n * 0.5, box.z1 + 4, 32);
    if (s.rich) {
        flag(s.iso, s.n - 0.4, 0.9, box.z1, 30, s.roof, s.frame);
        lantern(s.iso, 0.25, 0.25);
    }
    tree(s.iso, 0.14, s.n - 0.4, 20, Tree::bush);
    tree(s.iso, 0.14, 0.9, 20, Tree::bush);
}

// A tall house with a smaller storey set back on its roof. That storey runs from 1.5 to s.n - 0.9,
// so the plot must be larger than 2.4 or the box would turn inside out.
void store(const Site& s)
{
    double h = s.rich ? 112 : 86;
    Box box{0.5, 0.55, s.n - 0.2, s.n - 0.2, 2, h};
    s.iso.shade(box);
    s.iso.block(box, s.wall);
    auto side = [&](Canvas& c, double w, double height) {
        // The rows end 30 above the ground to leave room for the shop front.
        windowRows(c, w, height - 30, static_cast<int>(w / 17), s.rich ? 4 : 3, 4, 4);
        shopFront(c, w, height, s, false);
        const Colour cloths[] = {s.roof, kYellow, s.roof};
        // Banners at 0.2, 0.5 and 0.8 of the width, painted last so that they hang in front of the
        // windows.
        for (int i = 0; i < 3; ++i) {
            double x = w * (0.2 + 0.3 * i);
            c.box(x - 5, 8, 10, height * 0.46, 1, cloths[i]);
            icon(c, "star", x, 18, 8, 0xffffff);
        }
    };
    s.iso.onLeft(box, side);
    s.iso.onRight(box, side);
    s.iso.parapet(box, s.roof, 0xf3e3c3);
    Box top{1.5, 1.5, s.n - 0.9, s.n - 0.9, h + 4, h + 24};
    s.iso.block(top, s.wall.light(0.2));
    s.iso.hip(top, 16, s.roof);
    // On the near corner of the roof, in front of the upper storey and painted after it.
    roofSign(s, 1.0, 1.0, h + 4, 44);
    for (double at : {0.9, 2.0, 3.1}) {
        tree(s.iso, at, 0.22, 26, Tree::round);
        tree(s.iso, 0.22, at, 26, Tree::round);
    }
    Canvas& c = s.iso.canvas();
    // The balloon bobs by 2 from one frame to the next, between 52 and 54 above the roof.
    Point p = s.iso.at(s.n - 0.6, s.n - 0.6, h + 52 + (s.frame % 2) * 2);
    // The string comes first, as the balloon reaches 3 below its end and hides it.
    c.line({s.iso.at(s.n - 0.6, s.n - 0.6, h), p}, 0xffffff, 1);
    c.oval(p.x, p.y - 12, 13, 15, kRed);
    c.ovalPath(p.x - 4, p.y - 17, 4, 5);
    c.fill(Colour(0xffffff, 0.6));
}

// A high block at the back and a lower wing before it, which together leave the near corner free
// for the pool. The heights follow from the storeys: 5 give 107 and 7 give 141, and the wing has
// 0.66 of that.
void hotel(const Site& s)
{
    int storeys = s.rich ? 7 : 5;
    double h = 22 + storeys * 17.0;
    Box back{1.7, 0.6, s.n - 0.25, s.n - 0.3, 2, h};
    Box wing{0.6, 1.7, 1.7, s.n - 0.3, 2, h * 0.66};
    tree(s.iso, s.n - 0.1, 0.3, 46);
    tree(s.iso, 0.3, s.n - 0.12, 46);
    // The wing stands nearer and has to be painted after the block. Both start their shared edge
    // at u = 1.7.
    for (const Box& box : {back, wing}) {
        // Works the rows back out of the height, so that one piece of code serves both: 141 gives
        // 7 rows for the block, and 93 gives 4 for its wing.
        int rows = static_cast<int>((box.z1 - 16) / 17);
        s.iso.shade(box, 0.16);
        s.iso.block(box, s.wall);
        auto side = [&](Canvas& c, double w, double height) {
            windowRows(c, w, height, static_cast<int>(w / 15), rows, 4, 18);
            for (int i = 1; i <= rows; ++i) {
                // Spreads the balcony strips evenly over the same number of rows, the last of them
                // 18 above the ground.
                double y = 4 + i * (height - 22) / rows;
                c.boxPath(1, y - 2, w - 2, 2.4, 1);
                c.fill(s.roof.light(0.2));
            }
        };
        s.iso.onLeft(box, side);
        s.iso.onRight(box, side);
        s.iso.parapet(box, s.roof, 0xf3e3c3);
        roofThings(s.iso, box, s.seed);
    }
    roofSign(s, 2.5, 1.8, back.z1 + 4, 40);
    // Swimming pool in the corner towards us.
    s.iso.flat(0.35, 0.35, 1.45, 1.45, 0xf3e3c3, 1);
    // Lies 0.15 inside the paved area, which shows as a rim around the water. The pale strip after
    // it is a glint.
    s.iso.flat(0.5, 0.5, 1.3, 1.3, 0x6cc4e8, 1);
    s.iso.flat(0.6, 0.9, 0.7, 1.2, Colour(0xffffff, 0.4), 1);
    Canvas& c = s.iso.canvas();
    for (auto [u, v] : {std::pair{1.42, 0.4}, {0.4, 1.42}}) {
        Point p = s.iso.at(u, v);
        c.line({p, {p.x, p.y - 20}}, 0xfffaf0, 2);
        c.poly({{p.x - 12, p.y - 16}, {p.x + 12, p.y - 16}, {p.x, p.y - 25}}, s.roof);
    }
    flowers(s.iso, 1.8, 0.2, 3.3, 0.42, s.seed);
}

// Tall round windows, a pitched roof and a portico. The portico comes after walls and roof,
// because it stands in front of them.
void hall(const Site& s)
{
    Box box{0.45, 0.95, s.n - 0.2, s.n - 0.2, 2, s.up(44)};
    tree(s.iso, s.n - 0.1, 0.35, 40);
    tree(s.iso, 0.3, s.n - 0.12, 40);
    s.iso.shade(box);
    s.iso.block(box, s.wall);
    auto side = [&](Canvas& c, double w, double h) {
        // The windows share the width evenly: a wall of 80 has 5, with their middles at 8, 24, 40,
        // 56 and 72. A wall narrower than 16 gets none, and then the division by `count` isn't
        // reached.
        int count = static_cast<int>(w / 16);
        for (int i = 0; i < count; ++i) {
            double x = w * (i + 0.5) / count;
            c.box(x - 4.5, 9, 9, h - 18, 4.5, 0xfffaf0);
            // The pane is 1.2 smaller all round than the frame under it. A radius of half the
            // width makes the ends round.
            c.boxPath(x - 3.3, 10.2, 6.6, h - 20.4, 3.3);
            c.fillDown(8, h, Colour(0xb8e6fa), Colour(0x6fb4dc));
        }
    };
    s.iso.onLeft(box, side);
    s.iso.onRight(box, side);
    s.iso.hip(box, 26, s.roof);
    if (s.n > 3) {
        // A row of high windows lights the great room.
        double m = s.n / 2 + 0.15;
        // Starts 8 above the walls, inside the main roof, and is painted over it so that it seems
        // to grow out of it.
        Box top{m - 0.75, m - 0.65, m + 0.7, m + 0.7, box.z1 + 8, box.z1 + 28};
        s.iso.block(top, s.wall);
        auto light = [](Canvas& c, double w, double h) { windowRows(c, w, h, 4, 1, 3, 3); };
        s.iso.onLeft(top, light);
        s.iso.onRight(top, light);
        s.iso.hip(top, 18, s.roof.light(0.1));
    }
    portico(s, s.n / 2 - 0.55, s.n / 2 + 0.55, 0.95, 38);
    // Sets the sign into the gable above the columns: the beam ends at 38 + 5 = 43 and the point
    // lies at 48.
    Point p = s.iso.at(s.n / 2, 0.62, 48);
    icon(s.iso.canvas(), s.sign, p.x + 1, p.y - 1, 15);
    if (s.rich) {
        // The foot of the flag is 2 below the ridge, so it doesn't float: 44 against 28 + 18 = 46
        // with the upper room, 24 against 26 without.
        flag(s.iso, s.n / 2 + 0.1, s.n / 2 + 0.1, box.z1 + (s.n > 3 ? 44 : 24), 24, kYellow, s.frame);
    }
    lantern(s.iso, s.n - 0.4, 0.3);
    flowers(s.iso, 0.16, 1.0, 0.36, s.n - 0.5, s.seed);
    flowers(s.iso, 0.3, 0.2, 0.8, 0.45, s.seed);
}

// A long wing with a clock tower in its middle. The tower starts at v = 1.0, before the wing's
// front at 1.3, and is therefore painted after the wing and its roof.
void school(const Site& s)
{
    Box wing{0.6, 1.3, s.n - 0.2, s.n - 0.2, 2, s.up(44)};
    s.iso.shade(wing);
    s.iso.block(wing, s.wall);
    auto side = [&](Canvas& c, double w, double h) {
        windowRows(c, w, h, static_cast<int>(w / 14), 2, 5, 6);
    };
    s.iso.onLeft(wing, side);
    s.iso.onRight(wing, side);
    s.iso.gable(wing, 20, s.roof, s.wall, true);
    double m = s.n / 2 + 0.1;
    Box tower{m - 0.33, 1.0, m + 0.33, 1.66, 2, wing.z1 + 26};
    s.iso.block(tower, s.wall.light(0.15));
    s.iso.onRight(tower, [&](Canvas& c, double w, double h) {
        c.oval(w / 2, 13, 8.5, 8.5, 0x8a5a3c);
        c.oval(w / 2, 13, 6.8, 6.8, 0xffffff);
        // Both hands are one line, bent at the middle of the clock.
        c.line({{w / 2, 8.5}, {w / 2, 13}, {w / 2 + 3.5, 14.5}}, 0x3a2433, 1.3);
        door(c, w / 2, h, 12, 17, kDoor);
        // Sits between clock and door: it ends 26 above the ground, and the door is 17 high.
        windowPane(c, w / 2 - 5, h - 36, 10, 10);
    });
    s.iso.onLeft(tower, [](Canvas& c, double w, double) { windowPane(c, w / 2 - 4, 8, 8, 11); });
    s.iso.hip(tower, 22, s.roof);
    flag(s.iso, 0.4, 0.4, 2, 44, kRed, s.frame);
    fence(s.iso, 0.08, 0.08, s.n - 0.08, 0.08);
    tree(s.iso, 2.5, 0.5, 34, Tree::cherry);
    tree(s.iso, 0.35, 1.6, 34, Tree::cherry);
    if (s.rich) {
        tree(s.iso, 0.35, 2.5, 34, Tree::cherry);
        flowers(s.iso, 1.7, 0.25, 2.2, 0.45, s.seed);
    }
}

// The gates are in the right wall and the engine stands before them, so it is painted after the
// house.
void fireStation(const Site& s)
{
    Box box{0.55, 1.1, s.n - 0.2, s.n - 0.2, 2, s.up(42)};
    s.iso.shade(box);
    s.iso.block(box, s.wall);
    s.iso.onLeft(box, [](Canvas& c, double w, double h) { windowRows(c, w, h, 3, 2); });
    s.iso.onRight(box, [&](Canvas& c, double w, double h) {
        for (int i = 0; i < 2; ++i) {
            // Two gates, each in its half of the wall: with a width of 60 they start at 4 and 32
            // and are 22 wide.
            double x = 4 + i * (w - 4) / 2;
            c.box(x, h - 26, w / 2 - 8, 26, 3, 0xfffaf0);
            for (double y = h - 22; y < h - 2; y += 5) {
                c.boxPath(x + 2, y, w / 2 - 12, 3.4, 0.5);
                c.fill(0xb9c6d2);
            }
        }
        c.boxPath(0, 6, w, 5, 0);
        c.fill(0xffffff);
    });
    s.iso.parapet(box, 0xfffaf0, 0xd9d4cc);
    // Starts on the roof and not on the ground, at the far corner of the house.
    Box tower{s.n - 0.85, s.n - 0.85, s.n - 0.25, s.n - 0.25, box.z1, box.z1 + s.up(34)};
    s.iso.block(tower, s.wall);
    s.iso.onLeft(tower, [](Canvas& c, double w, double) { windowPane(c, w / 2 - 5, 6, 10, 8); });
    s.iso.onRight(tower, [](Canvas& c, double w, double) { windowPane(c, w / 2 - 5, 6, 10, 8); });
    s.iso.hip(tower, 12, s.roof);
    Point siren = s.iso.at(1.2, 1.6, box.z1 + 5);
    // Changes between light and full red with each frame, so the siren blinks.
    s.iso.canvas().oval(siren.x, siren.y - 3, 6, 5, s.frame % 2 ? kRed.light(0.5) : kRed);
    // The engine stands ready.
    Box truck{0.9, 0.25, 1.75, 0.62, 5, 17};
    s.iso.shade(truck);
    s.iso.block(truck, 0xe8493f);
    s.iso.onRight(truck, [](Canvas& c, double w, double h) {
        c.boxPath(0, 5, w, 2, 0);
        c.fill(0xffffff);
        windowPane(c, w - 9, 1.5, 7, 5);
        // The wheels lie below the edge of this wall. The truck's body starts at z = 5, and with a
        // middle at h + 1 and a radius of 3.3 the wheels fill most of that gap.
        c.oval(6, h + 1, 3.3, 3.3, 0x4a4a52);
        c.oval(w - 7, h + 1, 3.3, 3.3, 0x4a4a52);
    });
    s.iso.onLeft(truck, [](Canvas& c, double w, double) { windowPane(c, 2, 2, w - 4, 5); });
    tree(s.iso, 0.3, s.n - 0.4, 34);
    tree(s.iso, 0.2, 1.2, 20, Tree::bush);
}

// Banners on the left wall, an open stage on the right one and a dome above. The flag comes after
// the dome, as its foot is set into the top of it.
void theatre(const Site& s)
{
    Box box{0.5, 0.9, s.n - 0.2, s.n - 0.2, 2, s.up(50)};
    tree(s.iso, s.n - 0.12, 0.4, 36);
    s.iso.shade(box);
    s.iso.block(box, s.wall);
    s.iso.onLeft(box, [&](Canvas& c, double w, double h) {
        for (int i = 0; i < 3; ++i) {
            double x = w * (0.2 + i * 0.3);
            c.box(x - 7, 10, 14, h - 20, 7, s.roof);
            // The bear on the middle banner, a star on each of the outer ones.
            icon(c, i == 1 ? "bear" : "star", x, 24, 11, kYellow);
        }
    });
    s.iso.onRight(box, [&](Canvas& c, double w, double h) {
        c.box(w * 0.16, 8, w * 0.68, h - 8, 6, 0x5a2f48);
        for (double side : {0.0, 1.0}) {
            // The curtains cover 0.16 to 0.38 and 0.62 to 0.84 of the width, the two ends of the
            // opening. The bear stands in the gap between them.
            double x = w * (0.16 + side * 0.46);
            c.box(x, 8, w * 0.22, h - 8, 4, s.roof);
            c.line({{x + w * 0.07, 14}, {x + w * 0.07, h - 3}}, s.roof.dark(0.3), 1.5);
            c.line({{x + w * 0.15, 14}, {x + w * 0.15, h - 3}}, s.roof.dark(0.3), 1.5);
        }
        icon(c, "bear", w / 2, h * 0.58, 20);
        // Last on this wall, to cover the upper edge of stage and curtains.
        awning(c, w * 0.12, 5, w * 0.76, s.roof.light(0.15), 6);
    });
    s.iso.dome(s.n / 2 + 0.1, s.n / 2 + 0.3, 1.0, box.z1, 46, s.roof);
    flag(s.iso, s.n / 2 + 0.1, s.n / 2 + 0.3, box.z1 + 43, 20, kYellow, s.frame);
    lantern(s.iso, 0.5, 0.35);
    lantern(s.iso, 2.5, 0.35);
    flowers(s.iso, 0.15, 1.0, 0.38, s.n - 0.4, s.seed);
}

// A low house carries a round drum and the dome on it. Drum and dome share their middle and the
// radius 0.85, and the dome begins at the height where the drum ends, so all three values have to
// be changed together.
void observatory(const Site& s)
{
    double m = s.n / 2 + 0.1;
    Box box{0.55, 0.7, s.n - 0.25, s.n - 0.25, 2, s.up(30)};
    tree(s.iso, s.n - 0.12, 0.4, 40, Tree::fir);
    tree(s.iso, 0.35, s.n - 0.15, 40, Tree::fir);
    s.iso.shade(box);
    s.iso.block(box, s.wall);
    s.iso.onLeft(box, [](Canvas& c, double w, double h) { windowRows(c, w, h, 4, 1); });
    s.iso.onRight(box, [](Canvas& c, double w, double h) {
        windowRows(c, w, h, 5, 1);
        door(c, w / 2, h, 12, 18, kDoor);
    });
    s.iso.parapet(box, s.roof, 0xe9e2d2);
    s.iso.drum(m, m, 0.85, box.z1 + 3, box.z1 + 18, 0xfffaf0);
    s.iso.dome(m, m, 0.85, box.z1 + 18, 52, s.roof.mix(0xdfe8f2, 0.45));
    // The slit and the telescope are placed in pixels from this point on the dome, so they keep
    // their size whatever the plot. They must come after the dome, which would hide them.
    Point p = s.iso.at(m, m, box.z1 + 44);
    Canvas& c = s.iso.canvas();
    c.poly({{p.x - 20, p.y + 22}, {p.x - 8, p.y + 26}, {p.x - 2, p.y - 20}, {p.x - 9, p.y - 19}}, 0x3a3f6a);
    c.line({{p.x - 12, p.y + 8}, {p.x - 34, p.y - 16}}, 0x8a9fb4, 9);
    // The end piece lies over the last part of the tube and is a little thicker, so that it looks
    // like a ring around it.
    c.line({{p.x - 27, p.y - 9}, {p.x - 36, p.y - 18}}, 0xffcf45, 10);
    lantern(s.iso, 0.3, 0.3);
    if (s.rich) {
        flowers(s.iso, 0.7, 0.2, 1.2, 0.45, s.seed);
        flowers(s.iso, 1.8, 0.2, 2.6, 0.45, s.seed);
    }
}

} // namespace art
