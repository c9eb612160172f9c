// Where people live.

#include "site.h"

namespace art {

namespace {

// Shared by houseWalls and flats, so that doors match on all houses using them.
const Colour kDoor{0xb9683f};

// Garden, fence and path in front of a house.
void frontGarden(const Site& s, double pathU)
{
    const Iso& iso = s.iso;
    // pathU is the middle of the path. Fences end 0.2 to either side of it and the path is 0.12
    // wide each way, which leaves 0.08 free beside it. Callers run this last, as it lies along the
    // near edges.
    iso.flat(pathU - 0.12, 0.04, pathU + 0.12, 0.5, 0xe9dcc0, 1);
    if (s.rich) {
        flowers(iso, pathU + 0.25, 0.12, s.n - 0.25, 0.34, s.seed);
    }
    fence(iso, pathU + 0.2, 0.06, s.n - 0.06, 0.06);
    fence(iso, 0.06, 0.06, 0.06, s.n - 0.06);
    fence(iso, 0.06, 0.06, pathU - 0.2, 0.06);
}

void backTrees(const Site& s)
{
    // These stand at the far edges, so callers draw them before the walls that should hide them.
    tree(s.iso, s.n - 0.12, 0.32, s.rich ? 44 : 36);
    tree(s.iso, 0.32, s.n - 0.14, 38, pick(s.seed, 3, 3) ? Tree::round : Tree::fir);
}

void houseWalls(const Site& s, const Box& box, int storeys, double doorAt = 0.5)
{
    s.iso.shade(box);
    s.iso.block(box, s.wall);
    // One window column for each 21 units of width, but at least one, so a narrow wall is not left
    // blank.
    s.iso.onLeft(box, [&](Canvas& c, double w, double h) {
        windowRows(c, w, h, std::max(1, static_cast<int>(w / 21)), storeys, 5, 6);
    });
    s.iso.onRight(box, [&](Canvas& c, double w, double h) {
        // At least two columns, so that a window fits beside the door. For a width of 60 there are
        // three, centred at 10, 30 and 50.
        int columns = std::max(2, static_cast<int>(w / 18));
        double cell = w / columns;
        for (int row = 0; row < storeys; ++row) {
            for (int i = 0; i < columns; ++i) {
                double cx = cell * (i + 0.5);
                double y = h / storeys * row + 6;
                // Row 0 is at the top, so the door belongs to the last row. doorAt is a fraction
                // of the columns: with three of them 0.5 gives the middle one, 0 the first and 0.9
                // the last. It has to stay below 1, or no column matches and the house gets no
                // door.
                bool isDoor = row == storeys - 1 && i == static_cast<int>(doorAt * columns);
                if (isDoor) {
                    door(c, cx, h, 9, 15, kDoor);
                } else {
                    windowPane(c, cx - 4.5, y, 9, 9, s.rich);
                }
            }
        }
    });
}

} // namespace

void cottage(const Site& s)
{
    Box box{0.5, 0.55, s.n - 0.2, s.n - 0.2, 2, s.up(s.rich ? 36 : 24)};
    backTrees(s);
    houseWalls(s, box, s.rich ? 2 : 1);
    // Chimney and smoke come before the gable, so the roof hides the chimney's foot. The smoke
    // starts at 36 above the walls, just over the chimney's 34.
    chimney(s.iso, s.n - 0.6, s.n - 0.75, box.z1, 34);
    smoke(s.iso, s.n - 0.52, s.n - 0.67, box.z1 + 36, s.frame);
    s.iso.gable(box, 24, s.roof, s.wall, true);
    // Raising the box by 14 stretches the wall's drawing area up into the gable. At 6 below its
    // top, the round window ends up 8 above the eaves.
    s.iso.onLeft(box.raised(box.z0, box.z1 + 14), [&](Canvas& c, double w, double) {
        c.oval(w / 2, 6, 4, 4.4, 0xfffaf0);
        c.oval(w / 2, 6, 2.7, 3, 0x8fd0ef);
    });
    frontGarden(s, s.n * 0.62);
}

void hipHouse(const Site& s)
{
    Box box{0.45, 0.5, s.n - 0.18, s.n - 0.18, 2, s.up(30)};
    backTrees(s);
    houseWalls(s, box, s.rich ? 2 : 1, 0.4);
    s.iso.hip(box, s.rich ? 30 : 26, s.roof);
    // The porch ends at v 0.5, where the house begins, and shares its middle with the garden path.
    // It comes after the main roof because it stands in front of it.
    Box porch{s.n * 0.5 - 0.22, 0.36, s.n * 0.5 + 0.22, 0.5, 2, 22};
    s.iso.gable(porch, 7, s.roof.light(0.15), s.wall, false, 0.06);
    frontGarden(s, s.n * 0.5);
}

void twinGable(const Site& s)
{
    double m = s.n / 2;
    Box back{0.8, m, s.n - 0.15, s.n - 0.2, 2, s.up(32)};
    Box front{m - 0.1, 0.5, s.n - 0.25, m + 0.25, 2, s.up(25)};
    backTrees(s);
    // The back house is finished, roof included, before the front one starts. The front box
    // reaches 0.25 into the back one, so no gap shows between them.
    houseWalls(s, back, s.rich ? 2 : 1, 0);
    s.iso.gable(back, 22, s.roof, s.wall, true);
    houseWalls(s, front, 1, 0.3);
    s.iso.gable(front, 18, s.roof.light(0.1), s.wall, false);
    tree(s.iso, 0.45, 0.9, 30, Tree::bush);
    frontGarden(s, m + 0.15);
}

void studio(const Site& s)
{
    Box box{0.2, 0.24, s.n - 0.12, s.n - 0.12, 2, s.up(30)};
    houseWalls(s, box, 1, 0);
    s.iso.gable(box, 22, s.roof, s.wall, false);
    // The drawing plane is set 0.16 further in and 12 above the walls, so the little window lands
    // on the slope. It has to follow the gable, which would otherwise cover it.
    s.iso.onLeft({box.u0 + 0.16, box.v0, box.u1, box.v1, 0, box.z1 + 12},
                 [&](Canvas& c, double w, double) { windowPane(c, w / 2 - 5, 0, 10, 8); });
    tree(s.iso, 0.12, 0.86, 18, Tree::bush);
    if (s.rich) {
        tree(s.iso, 0.86, 0.12, 22, Tree::bush);
    }
}

void flats(const Site& s)
{
    int storeys = s.rich ? 4 : 3;
    // Height comes from the number of storeys, 61 for three and 80 for four, so windows keep their
    // spacing when a floor is added.
    Box box{0.28, 0.32, s.n - 0.16, s.n - 0.16, 2, 4 + storeys * 19.0};
    tree(s.iso, s.n - 0.1, 0.14, 34);
    s.iso.shade(box);
    s.iso.block(box, s.wall);
    auto side = [&](Canvas& c, double w, double h) {
        bricks(c, w, h);
        windowRows(c, w, h, static_cast<int>(w / 17), storeys, 4, 5);
        // Starts at 1 because a band marks the line between two floors; three storeys get two
        // bands.
        for (int i = 1; i < storeys; ++i) {
            c.boxPath(0, i * (h - 4) / storeys + 2, w, 1.6, 0);
            c.fill(Colour(0xfffaf0, 0.75));
        }
    };
    s.iso.onLeft(box, side);
    s.iso.onRight(box, [&](Canvas& c, double w, double h) {
        // The common wall comes first, then the dark recess covers whatever windows lie in the
        // entrance, and door and awning go on top.
        side(c, w, h);
        c.boxPath(w / 2 - 8, h - 20, 16, 20, 1);
        c.fill(s.wall.dark(0.17));
        door(c, w / 2, h, 11, 15, kDoor);
        awning(c, w / 2 - 10, h - 23, 20, s.roof, 4);
    });
    s.iso.parapet(box, s.roof, s.roof.light(0.45));
    Box head{s.n * 0.5, s.n * 0.42, s.n * 0.5 + 0.36, s.n * 0.42 + 0.4, box.z1 + 3, box.z1 + 16};
    roofThings(s.iso, box, s.seed);
    s.iso.block(head, s.wall.light(0.3));
    if (s.rich) {
        flowers(s.iso, 0.5, 0.55, 0.9, s.n - 0.5, s.seed);
    }
    tree(s.iso, 0.12, s.n * 0.7, 20, Tree::bush);
    tree(s.iso, 0.12, s.n * 0.35, 20, Tree::bush);
}

void court(const Site& s)
{
    double h = s.rich ? 66 : 46;
    int storeys = s.rich ? 3 : 2;
    // The first wing takes the whole far side with the corner, the second stops at n - 0.95 where
    // the first begins. Listed in this order, the farther one is painted first.
    Box wings[] = {{s.n - 0.95, 0.3, s.n - 0.15, s.n - 0.15, 2, h},
                   {0.3, s.n - 0.95, s.n - 0.95, s.n - 0.15, 2, h}};
    for (const Box& wing : wings) {
        s.iso.shade(wing, 0.15);
        s.iso.block(wing, s.wall);
        auto side = [&](Canvas& c, double w, double wallHeight) {
            windowRows(c, w, wallHeight, std::max(1, static_cast<int>(w / 17)), storeys, 4, 8);
        };
        s.iso.onLeft(wing, side);
        s.iso.onRight(wing, side);
        s.iso.hip(wing, 17, s.roof);
    }
    // The yard is filled after both wings, since all of it lies in front of them.
    water(s.iso, 1.15, 1.15, 0.42, s.frame);
    tree(s.iso, 1.75, 0.5, 36);
    tree(s.iso, 0.5, 1.75, 36, Tree::cherry);
    bench(s.iso, 0.35, 0.6);
    flowers(s.iso, 1.0, 0.2, 1.5, 0.4, s.seed);
    lantern(s.iso, 0.3, 0.3);
}

void manor(const Site& s)
{
    Box main{0.9, 0.95, s.n - 0.2, s.n - 0.2, 2, s.up(44)};
    tree(s.iso, s.n - 0.15, 0.5, 44, Tree::fir);
    tree(s.iso, 0.45, s.n - 0.2, 44, Tree::fir);
    houseWalls(s, main, 2, 0.5);
    s.iso.hip(main, 34, s.roof);
    // Drawn after the roof, unlike the cottage's chimney, and started 12 above the walls so that
    // it stands on the slope.
    chimney(s.iso, s.n - 0.9, 1.6, main.z1 + 12, 20);
    double top = main.z1 + 16;
    // The turret is centred near the front corner of the main house and painted after its roof, so
    // it covers that corner. It rises 16 above the walls.
    s.iso.drum(0.95, 1.0, 0.36, 2, top, s.wall);
    for (double z : {20.0, 42.0}) {
        // These panes are placed by screen offsets around the turret's axis, two for each level,
        // rather than on a wall's own canvas as elsewhere.
        Point p = s.iso.at(0.95, 1.0, z);
        windowPane(s.iso.canvas(), p.x - 10, p.y + 2, 7, 10);
        windowPane(s.iso.canvas(), p.x + 4, p.y + 2, 7, 10);
    }
    s.iso.cone(0.95, 1.0, 0.45, top, 36, s.roof);
    if (s.rich) {
        flag(s.iso, 0.95, 1.0, top + 34, 20, kYellow, s.frame);
    }
    flowers(s.iso, 1.5, 0.25, 2.5, 0.6, s.seed);
    flowers(s.iso, 0.25, 1.5, 0.6, 2.5, s.seed + 1);
    fence(s.iso, 0.08, 0.08, s.n - 0.08, 0.08, 0xe8d9b5);
    fence(s.iso, 0.08, 0.08, 0.08, s.n - 0.08, 0xe8d9b5);
}

void tower(const Site& s)
{
    double h = s.rich ? 170 : 126;
    Box base{0.35, 0.35, s.n - 0.3, s.n - 0.3, 2, 22};
    Box shaft{0.7, 0.7, s.n - 0.65, s.n - 0.65, 22, h};
    tree(s.iso, s.n - 0.1, 0.3, 36);
    tree(s.iso, 0.3, s.n - 0.1, 36);
    // The shadow is cast from a height of 100 for both sizes, so the taller tower does not darken
    // more ground.
    s.iso.shade(shaft.raised(0, 100));
    s.iso.block(base, s.wall);
    auto lobby = [](Canvas& c, double w, double) {
        // Panes are 14 wide with 5 between them, and one that would not fit is left out. A width
        // of 60 takes three, at 6, 25 and 44.
        for (double x = 6; x + 14 < w; x += 19) {
            windowPane(c, x, 5, 14, 13);
        }
    };
    s.iso.onLeft(base, lobby);
    s.iso.onRight(base, lobby);
    s.iso.block(shaft, 0x8cc8e6);
    // Order matters on the glass: the bands first, the upright bars over them, and the slanting
    // pale gleam across both.
    auto glass = [&](Canvas& c, double w, double height) {
        for (double y = 5; y < height - 6; y += 11) {
            c.boxPath(2.5, y, w - 5, 7.5, 1);
            c.fillDown(y, y + 8, Colour(0xd6f1fc), Colour(0x79bfe2));
        }
        for (double x = w / 4; x < w - 2; x += w / 4) {
            c.line({{x, 4}, {x, height - 3}}, Colour(0xffffff, 0.8), 1.3);
        }
        c.polyPath({{2, height * 0.5}, {w - 2, height * 0.2}, {w - 2, height * 0.3}, {2, height * 0.62}});
        c.fill(Colour(0xffffff, 0.3));
    };
    s.iso.onLeft(shaft, glass);
    s.iso.onRight(shaft, glass);
    s.iso.parapet(shaft, s.roof, s.roof.light(0.4));
    flag(s.iso, s.n / 2, s.n / 2, h + 4, 24, s.roof, s.frame);
    tree(s.iso, 0.2, 0.9, 20, Tree::bush);
    tree(s.iso, 0.9, 0.2, 20, Tree::bush);
}

void treehouse(const Site& s)
{
    Canvas& c = s.iso.canvas();
    Point foot = s.iso.at(s.n * 0.52, s.n * 0.52);
    shadow(c, foot.x + 6, foot.y, 56, 26, 0.4);
    c.poly({{foot.x - 14, foot.y + 4},
            {foot.x - 8, foot.y - 40},
            {foot.x + 8, foot.y - 40},
            {foot.x + 15, foot.y + 5}},
           0xa8703c);
    tree(s.iso, s.n * 0.72, s.n * 0.34, 78);
    tree(s.iso, s.n * 0.34, s.n * 0.72, 78);
    tree(s.iso, s.n * 0.66, s.n * 0.66, 100);
    Box box{0.7, 0.7, s.n - 0.6, s.n - 0.6, 40, s.up(64)};
    // The deck is 0.12 wider than the hut on each side and its top at 40 is the hut's floor.
    s.iso.block(box.grown(0.12).raised(36, 40), 0xc98a4b);
    houseWalls(s, box, 1, 0.5);
    s.iso.gable(box, 18, s.roof, s.wall, false);
    for (int i = 0; i < 7; ++i) {
        // Seven rungs from 4 to 34, ending just under the deck's lower edge at 36.
        Point p = s.iso.at(0.6, 0.42, 4 + i * 5.0);
        c.line({{p.x - 5, p.y}, {p.x + 5, p.y}}, 0xd99a55, 2);
    }
    flowers(s.iso, 0.15, 0.9, 0.4, 1.6, s.seed);
    tree(s.iso, 1.2, 0.2, 22, Tree::bush);
    if (s.rich) {
        lantern(s.iso, 0.25, 0.3, 30);
    }
}

void starHouse(const Site& s)
{
    Box low{0.8, 0.8, s.n - 0.25, s.n - 0.25, 2, s.up(34)};
    // The upper house stands on the lower one's top, and drum and dome in turn on its own, so
    // raising one lifts all above it.
    Box high{1.5, 1.5, s.n - 0.7, s.n - 0.7, low.z1, low.z1 + s.up(26)};
    for (double at : {0.5, 1.7, 2.9}) {
        tree(s.iso, s.n - 0.12, at, 42, at == 1.7 ? Tree::fir : Tree::round);
        tree(s.iso, at, s.n - 0.12, 42, at == 1.7 ? Tree::fir : Tree::round);
    }
    houseWalls(s, low, s.rich ? 2 : 1, 0.5);
    s.iso.parapet(low, s.roof, 0xf3e3c3);
    houseWalls(s, high, 1, 0.9);
    s.iso.parapet(high, s.roof, 0xf3e3c3);
    // The middle is worked out from u alone, which holds as long as the upper box has the same
    // extent in v.
    double mid = (high.u0 + high.u1) / 2;
    s.iso.drum(mid, mid, 0.62, high.z1, high.z1 + 12, 0xfff6e3);
    s.iso.dome(mid, mid, 0.62, high.z1 + 12, 42, 0x6a78c8);
    Point slit = s.iso.at(mid, mid, high.z1 + 30);
    Canvas& c = s.iso.canvas();
    c.poly({{slit.x - 14, slit.y + 16},
            {slit.x - 4, slit.y + 20},
            {slit.x + 2, slit.y - 18},
            {slit.x - 4, slit.y - 18}},
           0x3a3f6a);
    c.line({{slit.x - 6, slit.y + 6}, {slit.x - 26, slit.y - 18}}, 0x8a9fb4, 8);
    // A slightly wider gold line over the far end of the tube makes its rim, so it must come
    // second.
    c.line({{slit.x - 18, slit.y - 8}, {slit.x - 27, slit.y - 19}}, 0xffcf45, 9);
    icon(c, "star", slit.x + 14, slit.y + 4, 11, kYellow);
    icon(c, "star", slit.x + 24, slit.y + 14, 7, kYellow);
    water(s.iso, 0.6, 0.6, 0.35, s.frame);
    flowers(s.iso, 1.3, 0.3, 2.4, 0.6, s.seed);
    flowers(s.iso, 0.3, 1.3, 0.6, 2.4, s.seed + 2);
    lantern(s.iso, 2.9, 0.4);
    lantern(s.iso, 0.4, 2.9);
}

void row(const Site& s)
{
    // Any fraction of n is dropped and the houses share the width: n = 3 gives three, each about
    // 0.83 wide, from 0.25 to 2.75. n must be at least 1, as the count is also a divisor.
    int count = static_cast<int>(s.n);
    const Colour walls[] = {s.wall, 0xfbe3b8, 0xf6cfc0, 0xd8ead0};
    // Counts down so that each house is painted over the farther one beside it.
    for (int i = count - 1; i >= 0; --i) {
        // A copy, so that only the wall colour differs and houseWalls can be used unchanged.
        // Colours repeat after four houses.
        Site one = s;
        one.wall = walls[i % 4];
        double width = (s.n - 0.5) / count;
        Box box{0.25 + i * width, 1.1, 0.25 + (i + 1) * width, s.n - 0.25, 2, s.up(i % 2 ? 42 : 48)};
        houseWalls(one, box, 2, 0.5);
        s.iso.gable(box, 16, i % 2 ? s.roof : s.roof.light(0.2), one.wall, false, 0.04);
    }
    // One tree more than houses, as both ends get one: the first at 0.2, the last at n - 0.2.
    for (int i = count; i >= 0; --i) {
        tree(s.iso, 0.2 + i * (s.n - 0.4) / count, 0.5, 38, Tree::ginkgo);
    }
    fence(s.iso, 0.06, 0.08, s.n - 0.06, 0.08, 0xe8d9b5);
}

} // namespace art
