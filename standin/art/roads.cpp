// Road pieces for every set of neighbours, the marks of the grid and the ground under the city hall.

#include "iso.h"

namespace art {

namespace {

// Sides of a tile on which the road goes on: lower left, lower right, upper left, upper right.
enum Side { kA = 1, kB = 2, kC = 4, kD = 8 };

// The place in this table is the number in the picture's name, the value is the set of joined
// sides. Each of the 16 sets occurs once, ordered by how many sides are joined and not by the
// value of the bits: picture 05 is kC | kD, a road from upper left to upper right. Changing the
// order would put the wrong piece under a name.
const int kPieceSides[16] = {
    0,       kC,      kD,      kB,           kA,           kC | kD,      kB | kC,      kA | kC,
    kB | kD, kA | kD, kA | kB, kB | kC | kD, kA | kC | kD, kA | kB | kC, kA | kB | kD, 15};

// The look of one kind of road. `word` is looked for in the object's English name, and `kind`
// chooses the pattern laid on the road.
struct Surface
{
    const char* word;
    Colour verge;
    Colour road;
    enum Kind { dirt, cobble, brick, avenue } kind;
};

// Searched from the top, the first word found wins. The last row must stay last: its empty word is
// found in any name, which ends the search in addRoads and serves all other roads. Being empty, it
// also keeps the bushes away in piece().
const Surface kSurfaces[] = {
    {"Dirt", 0xc9a468, 0xe3c48c, Surface::dirt},   {"Cobble", 0xd9d2c4, 0xc4c0ba, Surface::cobble},
    {"Brick", 0xf0dcc0, 0xdf9474, Surface::brick}, {"Avenue", 0xeee4d0, 0xa9adb8, Surface::avenue},
    {"", 0xe8dfce, 0xb4b7c0, Surface::avenue},
};

// The middle square and its arms as one path, `in` away from the tile's edges. Later layers reach a little
// further over the edge, so that the lower ones don't show at the joint.
void way(const Iso& iso, int sides, double in, double past)
{
    // How far from the corner the rounding starts, as a share of the tile.
    constexpr double round = 0.17;
    double a = in;
    double b = 1 - in;
    std::vector<Point> points;
    auto add = [&](double u, double v) { points.push_back(iso.at(u, v)); };
    // A corner between two sides without a road is rounded: from (u, v) + from to (u, v) + to.
    auto corner = [&](int joined, double u, double v, Point from, Point to) {
        // One road at either side is enough to keep the corner sharp, since the arm's edge starts
        // there.
        if (sides & joined) {
            add(u, v);
            return;
        }
        // A quadratic curve with the corner itself as its control point, in six points. At t = 0
        // it lies 0.17 along `from`, at t = 1 it lies 0.17 along `to`; at t = 0.2 the two shares
        // are 0.1088 and 0.0068.
        for (int i = 0; i <= 5; ++i) {
            double t = i / 5.0;
            double x = round * (1 - t) * (1 - t);
            double y = round * t * t;
            add(u + from.x * x + to.x * y, v + from.y * x + to.y * y);
        }
    };
    // The outline is walked once round: lower left, lower right, upper right, upper left, with a
    // corner after each. An arm adds the two ends of its mouth. Any other order would make the
    // outline cross itself. Without any side the four rounded corners alone make a closed patch.
    if (sides & kA) {
        add(-past, b);
        add(-past, a);
    }
    corner(kA | kB, a, a, {0, 1}, {1, 0});
    if (sides & kB) {
        add(a, -past);
        add(b, -past);
    }
    corner(kB | kD, b, a, {-1, 0}, {0, 1});
    if (sides & kD) {
        add(1 + past, a);
        add(1 + past, b);
    }
    corner(kD | kC, b, b, {0, -1}, {-1, 0});
    if (sides & kC) {
        add(b, 1 + past);
        add(a, 1 + past);
    }
    corner(kC | kA, a, b, {1, 0}, {0, -1});
    // Leaves the path on the canvas, for the caller to fill or to clip with.
    iso.canvas().polyPath(points);
}

// Adds up the four side bits: 13, which is kA | kC | kD, gives 3.
int count(int sides)
{
    return (sides & 1) + (sides >> 1 & 1) + (sides >> 2 & 1) + (sides >> 3 & 1);
}

// A line along the middle of each arm, dashed; and zebra stripes where three or more roads meet.
void avenueMarks(const Iso& iso, int sides)
{
    Canvas& c = iso.canvas();
    // For each side the direction from the middle of the tile towards it.
    const struct
    {
        int side;
        double du, dv;
    } arms[] = {{kA, -1, 0}, {kB, 0, -1}, {kC, 0, 1}, {kD, 1, 0}};
    bool crossing = count(sides) > 2;
    for (const auto& arm : arms) {
        if (!(sides & arm.side)) {
            continue;
        }
        if (crossing) {
            // Five stripes, from -0.22 to 0.22 across the arm. The limit lies a little above the
            // last value, so that rounding errors in the sum don't lose a stripe.
            for (double t = -0.22; t < 0.23; t += 0.11) {
                // Swapping du and dv turns the arm's direction by a quarter, so t moves across the
                // road. For kA the stripes start at u = 0.14 and run outwards to 0.05.
                double u = 0.5 + arm.du * 0.36 + arm.dv * t;
                double v = 0.5 + arm.dv * 0.36 + arm.du * t;
                c.line({iso.at(u, v), iso.at(u + arm.du * 0.09, v + arm.dv * 0.09)}, Colour(0xffffff, 0.9),
                       1.9);
            }
        } else {
            // Dashes from 0.06 to 0.19 and from 0.3 to 0.43 out of the middle. The gaps at the
            // middle, between the dashes and over the edge to the next tile are 0.12, 0.11 and
            // 0.14, so the line looks even across tiles.
            for (double t : {0.06, 0.3}) {
                c.line({iso.at(0.5 + arm.du * t, 0.5 + arm.dv * t),
                        iso.at(0.5 + arm.du * (t + 0.13), 0.5 + arm.dv * (t + 0.13))},
                       Colour(0xffffff, 0.85), 1.4);
            }
        }
    }
}

// Four layers, each painted over the one before: the verge's dark edge, the verge, the road's dark
// edge and the road. Each is narrower than the last but reaches further over the tile's edge. The
// pattern is then laid on the road.
void piece(Canvas& c, const Surface& surface, int sides, uint32_t seed)
{
    c.outline(0);
    // Puts (0, 0) of the tile at the middle of the picture's lower edge, the corner nearest to the
    // viewer.
    Iso iso(c, 36, 36);
    double verge = surface.kind == Surface::dirt ? 0.1 : 0.04;
    double road = 0.17;
    way(iso, sides, verge, 0.02);
    c.fill(surface.verge.dark(0.22));
    way(iso, sides, verge + 0.02, 0.03);
    c.fill(surface.verge);
    way(iso, sides, road - 0.015, 0.04);
    c.fill(surface.road.dark(0.2));
    way(iso, sides, road + 0.01, 0.06);
    // Clips to the road and keeps the path, so that the next line can still fill it. The patterns
    // below are laid over the whole tile and rely on this clip to be cut to the road's shape.
    cairo_clip_preserve(c.cairo());
    c.fill(surface.road);
    switch (surface.kind) {
    case Surface::avenue:
        avenueMarks(iso, sides);
        break;
    case Surface::dirt:
        for (uint32_t i = 0; i < 14; ++i) {
            // The shift by 50 keeps the numbers used for v (50 to 63) apart from those for u (0 to
            // 13); otherwise all specks would lie on one diagonal.
            Point p = iso.at(chance(seed, i), chance(seed, i + 50));
            c.ovalPath(p.x, p.y, 1.6, 0.9);
            c.fill(i % 2 ? Colour(0xc9a468, 0.8) : Colour(0xf3dcae, 0.9));
        }
        break;
    case Surface::cobble:
        for (int i = 0; i < 10; ++i) {
            for (int j = 0; j < 10; ++j) {
                // Every other row is shifted a little, so the stones don't stand in a strict grid.
                Point p = iso.at((i + 0.5) / 10 + (j % 2 ? 0.03 : 0), (j + 0.5) / 10);
                c.ovalPath(p.x, p.y, 2.7, 1.45);
                c.fill(Colour(0xdedad2).mix(0xaeb0b6, chance(seed, static_cast<uint32_t>(i * 10 + j))));
            }
        }
        break;
    case Surface::brick:
        for (int i = 0; i < 8; ++i) {
            for (int j = 0; j < 4; ++j) {
                double u = i / 8.0 + 0.012;
                // Each brick is 0.1 by 0.225 in a cell of 0.125 by 0.25, which leaves joints of
                // 0.025. Odd courses are shifted by half a brick; their last one runs over the
                // tile's edge and is cut by the clip.
                double v = j / 4.0 + (i % 2 ? 0.125 : 0) + 0.012;
                c.polyPath(
                    {iso.at(u, v), iso.at(u + 0.1, v), iso.at(u + 0.1, v + 0.225), iso.at(u, v + 0.225)});
                c.fill(Colour(0xe8a684).mix(0xd07c5c, chance(seed, static_cast<uint32_t>(i * 4 + j))));
            }
        }
        break;
    }
    // The bushes stand beside the road, so they would be cut away if the clip were still set.
    cairo_reset_clip(c.cairo());
    // Small green in the free corners.
    if (surface.kind == Surface::avenue && surface.word[0] && count(sides) < 3) {
        // The places lie at the middle of each side, the two far ones first, so that a nearer bush
        // covers a farther one.
        const struct
        {
            int free;
            double u, v;
        } spots[] = {{kC, 0.5, 0.9}, {kD, 0.9, 0.5}, {kA, 0.1, 0.5}, {kB, 0.5, 0.1}};
        for (const auto& spot : spots) {
            if (!(sides & spot.free)) {
                tree(iso, spot.u, spot.v, 12, Tree::bush);
            }
        }
    }
}

// Paints a diamond of `tiles` by `tiles` with a rim of another opacity. The outer area is laid
// down first and the inner one replaces it.
void mark(Canvas& c, int tiles, const Colour& colour, double inside, double rim)
{
    c.outline(0);
    Iso iso(c, tiles * 36, tiles * 36);
    iso.flat(0.03, 0.03, tiles - 0.03, tiles - 0.03, colour.fade(rim));
    // The inner area has to overwrite the rim's colour, not blend with it. Blended, 0.35 over 0.95
    // would come out at about 0.97 and the middle would look as solid as the rim.
    cairo_set_operator(c.cairo(), CAIRO_OPERATOR_SOURCE);
    iso.flat(0.09, 0.09, tiles - 0.09, tiles - 0.09, colour.fade(inside));
    // Back to normal blending, which later drawing on this canvas expects.
    cairo_set_operator(c.cairo(), CAIRO_OPERATOR_OVER);
}

} // namespace

// Each road object gets 16 pictures, one for every set of neighbours; the marks after the loop are
// single pictures. A tile is 72 by 36, and larger marks are whole multiples of that.
void addRoads(Plan& plan)
{
    for (const picojson::value& row : plan.table("master_object")) {
        if (number(row, "satisfaction_category_id") != 6) {
            continue;
        }
        int id = number(row, "object_id");
        std::string name = word(row, "object_name_en");
        const Surface* surface = kSurfaces;
        // Needs no check for the end of the table, as the empty word in the last row stops it.
        while (name.find(surface->word) == std::string::npos) {
            ++surface;
        }
        for (int i = 0; i < 16; ++i) {
            // The number has two digits, as in _09 and _10.
            std::string file =
                "res/build/build_" + std::to_string(id) + (i < 10 ? "_0" : "_") + std::to_string(i);
            // The pointer may be kept, because it points into kSurfaces, which lives as long as
            // the program.
            plan.picture(file, 72, 36, [surface, i](Canvas& c) {
                piece(c, *surface, kPieceSides[i], static_cast<uint32_t>(i + 1));
            });
        }
    }
    plan.picture("res/road/road_dummy", 72, 36, [](Canvas& c) { mark(c, 1, 0xffffff, 0.35, 0.95); });
    plan.picture("res/road/road_ghost", 72, 36, [](Canvas& c) { mark(c, 1, 0xd6ecff, 0.8, 1); });
    // The number in a name is the width in pixels: 144 is 2 tiles of 72, 288 is 4.
    const std::pair<const char*, int> marks[] = {
        {"road_dummy_b", 1}, {"road_dummy_144_b", 2}, {"road_dummy_216_b", 3}, {"road_dummy_288_b", 4}};
    for (const auto& [name, tiles] : marks) {
        // The capture makes a copy under the same name, because a structured binding can't be
        // captured directly before C++20.
        plan.picture(std::string("res/road/") + name, tiles * 72, tiles * 36,
                     [tiles = tiles](Canvas& c) { mark(c, tiles, 0x8fe0ff, 0.6, 1); });
    }
    plan.picture("res/road/move_target", 144, 72, [](Canvas& c) {
        mark(c, 2, 0xffc400, 1, 1);
        Iso iso(c, 72, 72);
        iso.flat(0.26, 0.26, 1.74, 1.74, 0xfff0a0);
    });
    for (int n = 1; n <= 4; ++n) {
        std::string size = std::to_string(n);
        plan.picture("res/road/road_frame_" + size + "x" + size, n * 72, n * 36,
                     [n](Canvas& c) { mark(c, n, 0xffffff, 0.6, 1); });
    }
    // A slab 2 high; the lines and rings that follow are drawn at z = 2 to lie on its top. The
    // joints run at every half tile, from 0.5 to 3.5 both ways.
    plan.picture("res/road/road_central_base_4x4", 288, 144, [](Canvas& c) {
        Iso iso(c, 144, 143);
        iso.block({0.04, 0.04, 3.96, 3.96, 0, 2}, 0xe2d3b8);
        iso.flat(0.14, 0.14, 3.86, 3.86, 0xf3e8d2, 2);
        for (double at = 0.5; at < 4; at += 0.5) {
            c.line({iso.at(at, 0.16, 2), iso.at(at, 3.84, 2)}, Colour(0xc9b48f, 0.5), 1);
            c.line({iso.at(0.16, at, 2), iso.at(3.84, at, 2)}, Colour(0xc9b48f, 0.5), 1);
        }
        Point middle = iso.at(2, 2, 2);
        // From large to small, each covering the middle of the last: a brown ring, a pale one and
        // a brown disc. Halving the height makes the circles lie flat on the ground.
        for (double r : {92.0, 84.0, 60.0}) {
            c.ovalPath(middle.x, middle.y, r, r / 2);
            c.fill(r == 84 ? Colour(0xf9f1e0) : Colour(0xe6b08c));
        }
    });
    plan.picture("res/road/road_central_frame_4x4", 288, 144,
                 [](Canvas& c) { mark(c, 4, 0xffe16b, 0.5, 1); });
}

} // namespace art
