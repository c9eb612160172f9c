// The land under the town: one large picture for each background, cut into four.

#include "iso.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>

namespace art {

namespace {

// The field's place in the town: cell (0, 0) stands at (788, 788) with y upward.
constexpr int kQuarterWidth = 1157;
constexpr int kHeight = 1540;
// World y of the pictures' upper edge. Row py lies at world y 2110 - py, so the cells' origin at
// 788 falls on row 1322.
constexpr double kTop = 2110;
constexpr double kOrigin = 788;
// World x of each quarter's left edge. The first three stand 1157 apart, the last only 1149
// further on, so it repeats the third one's eight rightmost columns.
constexpr std::array<double, 4> kLeft = {-1526, -369, 788, 1937};

// How far each point of the land lies from the cells that can ever be built on, in tiles.
class Land
{
public:
    explicit Land(std::vector<std::pair<int, int>> cells)
    {
        std::fill(m_far.begin(), m_far.end(), 99.f);
        for (auto [x, y] : cells) {
            // The array covers -50 to 89 both ways and at() checks nothing, so cells beyond it are
            // dropped here.
            if (x > kFrom && y > kFrom && x < kFrom + kSide && y < kFrom + kSide) {
                at(x, y) = 0;
            }
        }
        // Two sweeps of a chamfer distance are exact enough for a shore line.
        for (int y = kFrom + 1; y < kFrom + kSide - 1; ++y) {
            for (int x = kFrom + 1; x < kFrom + kSide - 1; ++x) {
                // Takes the shortest way over the neighbours already visited: 1 for a straight
                // step, 1.41 for a slanting one. Two cells right of and one above a building cell
                // that makes 2.41. The loops spare the outermost ring, so each neighbour lies
                // within the array.
                at(x, y) = std::min({at(x, y), at(x - 1, y) + 1, at(x, y - 1) + 1, at(x - 1, y - 1) + 1.41f,
                                     at(x + 1, y - 1) + 1.41f});
            }
        }
        // The way back brings in distances from the other side. It builds on the first sweep's
        // results and must follow it.
        for (int y = kFrom + kSide - 2; y > kFrom; --y) {
            for (int x = kFrom + kSide - 2; x > kFrom; --x) {
                at(x, y) = std::min({at(x, y), at(x + 1, y) + 1, at(x, y + 1) + 1, at(x + 1, y + 1) + 1.41f,
                                     at(x - 1, y + 1) + 1.41f});
            }
        }
    }

    double far(double gx, double gy) const
    {
        // A stored distance belongs to the middle of its cell, hence the half: 3.5 reads exactly
        // cell 3. The clamp to -49 and 87 keeps x + 1 and y + 1 inside the array; points further
        // out take the distance at its border.
        gx = std::clamp(gx - 0.5, kFrom + 1.0, kFrom + kSide - 3.0);
        gy = std::clamp(gy - 0.5, kFrom + 1.0, kFrom + kSide - 3.0);
        int x = static_cast<int>(std::floor(gx));
        int y = static_cast<int>(std::floor(gy));
        double u = gx - x;
        double v = gy - y;
        return (at(x, y) * (1 - u) + at(x + 1, y) * u) * (1 - v) +
               (at(x, y + 1) * (1 - u) + at(x + 1, y + 1) * u) * v;
    }

private:
    static constexpr int kFrom = -50;
    static constexpr int kSide = 140;
    float& at(int x, int y) { return m_far[static_cast<size_t>((y - kFrom) * kSide + x - kFrom)]; }
    float at(int x, int y) const { return m_far[static_cast<size_t>((y - kFrom) * kSide + x - kFrom)]; }
    std::array<float, static_cast<size_t>(kSide) * kSide> m_far;
};

double noise(double x, double y, uint32_t seed)
{
    int ix = static_cast<int>(std::floor(x));
    int iy = static_cast<int>(std::floor(y));
    double u = x - ix;
    double v = y - iy;
    // The curve is level at both ends, so no creases show along the lattice lines.
    u = u * u * (3 - 2 * u);
    v = v * v * (3 - 2 * v);
    // Turns a lattice point into one number: (-1, 2) gives 502 * 1000 + 499 = 502499. Points stay
    // distinct while a and b lie between -500 and 499.
    auto at = [&](int a, int b) { return chance(seed, static_cast<uint32_t>((b + 500) * 1000 + a + 500)); };
    return (at(ix, iy) * (1 - u) + at(ix + 1, iy) * u) * (1 - v) +
           (at(ix, iy + 1) * (1 - u) + at(ix + 1, iy + 1) * u) * v;
}

struct Country
{
    const char* word; // part of the background's English name
    Colour meadow;
    Colour lush;
    Colour rim;    // between meadow and what lies beyond
    Colour beyond; // wood or sea
    Colour deep;
    bool sea;
    Tree trees[3];
};

// addField takes the first entry whose word occurs in the background's name, so the order counts.
const Country kCountries[] = {
    {"Cove", 0xa6d873, 0x98cf66, 0xf6e3b0, 0x7fd3e6, 0x4fb3dc, true, {Tree::round, Tree::round, Tree::bush}},
    {"Snow", 0xf1f6fa, 0xe4edf5, 0xd5e3ee, 0xdce8f2, 0xc3d6e6, false, {Tree::snow, Tree::snow, Tree::fir}},
    {"", 0xa3d76f, 0x97cf63, 0x8cc659, 0x7fbb52, 0x6fae48, false, {Tree::round, Tree::fir, Tree::round}},
};

uint32_t pixel(const Colour& colour)
{
    // Clamped, so that no part spills into its neighbour's byte, and rounded: 0.5 becomes 127.5 +
    // 0.5, cut to 128.
    auto part = [](double value) { return static_cast<uint32_t>(std::clamp(value, 0.0, 1.0) * 255 + 0.5); };
    return 0xff000000u | part(colour.r) << 16 | part(colour.g) << 8 | part(colour.b);
}

// Rises smoothly from 0 at from to 1 at to and stays level outside. The two must differ, as their
// difference is the divisor.
double step(double from, double to, double value)
{
    double t = std::clamp((value - from) / (to - from), 0.0, 1.0);
    return t * t * (3 - 2 * t);
}

Colour ground(const Country& country, double far, double wave, double spots)
{
    Colour meadow = country.meadow.mix(country.lush, step(0.46, 0.52, spots));
    // The noise shifts every border by up to 0.8 tiles either way while wave lies within 0 to 1. A
    // building cell's middle has far 0, so its edge stays below 1.25, where the meadow ends.
    double edge = far + (wave - 0.5) * 1.6;
    if (country.sea) {
        Colour sand = country.rim.mix(country.rim.dark(0.08), step(2.5, 2.7, edge));
        Colour water = country.beyond.mix(country.deep, step(5, 8, edge));
        // A line of foam just where the water sets in; the mix below is half water at 2.85.
        if (edge > 2.85 && edge < 3.1) {
            water = 0xf4fcff;
        }
        return meadow.mix(sand, step(1.25, 1.4, edge)).mix(water, step(2.8, 2.9, edge));
    }
    return meadow.mix(country.rim, step(1.3, 1.6, edge))
        .mix(country.beyond, step(2.6, 3, edge))
        .mix(country.deep, step(4.4, 5, edge));
}

void quarter(Canvas& c, const Land& land, const Country& country, int index, uint32_t seed)
{
    double left = kLeft[static_cast<size_t>(index)];
    // Picture point to cell, the reverse of the slanted view: x is the difference of the cell's
    // coordinates and y their sum. With left at 788, the point (0, 1322) gives cell (0, 0).
    auto cell = [&](double px, double py) {
        double x = (left + px - kOrigin) / kHalfTile;
        double y = (kTop - py - kOrigin) / (kHalfTile / 2);
        return Point{(x + y) / 2, (y - x) / 2};
    };
    for (int y = 0; y < kHeight; ++y) {
        uint32_t* row = c.row(y);
        for (int x = 0; x < kQuarterWidth; ++x) {
            Point g = cell(x + 0.5, y + 0.5);
            row[x] = pixel(ground(country, land.far(g.x, g.y), noise(g.x / 2.3, g.y / 2.3, seed),
                                  noise(g.x / 4.1, g.y / 4.1, seed + 9)));
        }
    }
    // The loop wrote the pixels directly; the canvas has to hear of it before anything is drawn on
    // top.
    c.touched();
    c.outline(1);
    // Everything that grows, from the back to the front; the same for all quarters.
    Iso iso(c, kOrigin - left, kTop - kOrigin);
    // Numbers the places over the whole field, including those skipped below. Each quarter thus
    // gets the same number, and the same plant, for the same place, and a tree on a seam fits
    // together.
    uint32_t n = 0;
    for (double worldY = kTop + 10; worldY > kTop - kHeight - 60; worldY -= 11) {
        for (double worldX = kLeft[0] - 40; worldX < kLeft[0] + 4 * kQuarterWidth + 40; worldX += 38, ++n) {
            double px = worldX + 34 * chance(seed, n) - left;
            double py = kTop - worldY;
            // The margin of 60 keeps plants that stand in the next quarter but reach into this
            // one.
            if (px < -60 || px > kQuarterWidth + 60) {
                continue;
            }
            Point g = cell(px, py);
            double far = land.far(g.x, g.y);
            double wish = chance(seed + 5, n);
            // On and close to building land only flat grass and flowers are allowed.
            if (far < 0.9) {
                if (wish < 0.06) {
                    c.line({{px - 3, py - 4},
                            {px - 0.5, py},
                            {px + 0.5, py - 5},
                            {px + 1, py},
                            {px + 4, py - 4}},
                           country.lush.dark(0.14), 1.3);
                } else if (wish > 0.988) {
                    for (int i = 0; i < 3; ++i) {
                        c.ovalPath(px + i * 6 - 6, py + (i % 2) * 4, 2, 1.7);
                        c.fill(n % 2 ? Colour(0xffffff) : Colour(0xffe58a));
                    }
                }
                continue;
            }
            // The same noise and seed as in the pixels above, so that plants keep to the painted
            // borders.
            double edge = far + (noise(g.x / 2.3, g.y / 2.3, seed) - 0.5) * 1.6;
            // Stops a little short of the water, which begins at 2.8. Wave strokes start only at
            // 3.6, clear of the foam.
            if (country.sea && edge > 2.5) {
                if (edge > 3.6 && wish < 0.03) {
                    c.line({{px - 10, py}, {px - 4, py - 2}, {px + 4, py - 2}, {px + 10, py}},
                           Colour(0xffffff, 0.55), 1.8);
                }
                continue;
            }
            // A tree must not reach up over land that can be built on.
            Point crown = cell(px, py - 42);
            Point half = cell(px, py - 20);
            bool free = land.far(crown.x, crown.y) > 0.7 && land.far(half.x, half.y) > 0.7;
            // Woods thicken outward: an edge of 2.6 gives 0.22, and from about 3.9 on it is one
            // half. By the sea it stays at a tenth.
            double density = country.sea ? 0.1 : std::clamp((edge - 1.6) * 0.22, 0.0, 0.5);
            // One number decides between tree, rock and bush. As density never passes 0.5, the
            // ranges do not overlap, and a place refused for its crown stays empty.
            if (wish < density && free && edge > (country.sea ? 0.9 : 1.7)) {
                tree(iso, g.x, g.y, 34 + 16 * chance(seed + 7, n), country.trees[pick(seed + 8, n, 3)]);
            } else if (wish > 0.985) {
                rock(iso, g.x, g.y, 12 + 8 * chance(seed + 7, n));
            } else if (wish > 0.96) {
                tree(iso, g.x, g.y, 16, Tree::bush);
            }
        }
    }
}

void cloud(Canvas& c, const std::vector<std::array<double, 3>>& puffs)
{
    for (const auto& [x, y, r] : puffs) {
        c.ovalPath(x, y, r, r);
        // Each puff fades out at its own rim; where puffs overlap, the white grows denser.
        c.fillAround(x, y, r, Colour(0xffffff, 0.75), Colour(0xffffff, 0));
    }
}

} // namespace

void addField(Plan& plan)
{
    picojson::array grid = plan.table("master_map_grid");
    picojson::array eventPlaces = plan.table("master_event_layout");
    for (const picojson::value& row : plan.table("master_background")) {
        int id = number(row, "background_id");
        int map = number(row, "map_id");
        std::vector<std::pair<int, int>> cells;
        for (const picojson::value& place : grid) {
            if (number(place, "map_id") == map) {
                cells.emplace_back(number(place, "grid_x"), number(place, "grid_y"));
            }
        }
        // The fair gets a clearing, with a cell around each of its buildings.
        for (const picojson::value& place : eventPlaces) {
            const int size = word(place, "layout_type") == "event_object" ? 4 : 2;
            // Walks a square one cell wider on each side than the building: size 2 gives 16 cells,
            // from x - 1 to x + 2.
            for (int i = 0; i < (size + 2) * (size + 2) && number(place, "map_id") == map; ++i) {
                cells.emplace_back(number(place, "x") - 1 + i % (size + 2),
                                   number(place, "y") - 1 + i / (size + 2));
            }
        }
        const Country* country = kCountries;
        std::string name = word(row, "background_name_en");
        // Ends only on a match, so the table must hold a fitting word for each name.
        while (name.find(country->word) == std::string::npos) {
            ++country;
        }
        // The distances are worked out once per background. The four painters share them and keep
        // them alive after this round of the loop.
        auto land = std::make_shared<Land>(cells);
        // The steps of 100 leave room for the small offsets that quarter() adds, so backgrounds do
        // not share random numbers.
        uint32_t seed = static_cast<uint32_t>(id) * 100;
        for (int i = 0; i < 4; ++i) {
            // Fields count from 0, icons from 1 with two digits: background 3 yields field_2_0 to
            // field_2_3 and bg_icon_03.
            plan.picture("res/bg/field_" + std::to_string(id - 1) + "_" + std::to_string(i), kQuarterWidth,
                         kHeight, [=](Canvas& c) { quarter(c, *land, *country, i, seed); });
        }
        plan.picture(std::string("res/bg/bg_icon_") + (id < 10 ? "0" : "") + std::to_string(id), 100, 76,
                     [=](Canvas& c) {
                         c.boxPath(3, 3, 94, 70, 10);
                         cairo_clip(c.cairo());
                         c.boxPath(0, 0, 100, 76, 0);
                         c.fillDown(0, 40, Colour(0x8fd3f5), Colour(0xe3f6fd));
                         c.ovalPath(26, 76, 60, 40);
                         c.fill(country->lush);
                         c.ovalPath(82, 84, 56, 42);
                         c.fill(country->meadow);
                         if (country->sea) {
                             c.ovalPath(60, 88, 60, 28);
                             c.fill(country->rim);
                             c.ovalPath(62, 92, 58, 26);
                             c.fill(country->beyond);
                         }
                         Iso iso(c, 0, 0);
                         for (auto [x, y, size] :
                              {std::array{22.0, 48.0, 30.0}, {38.0, 54.0, 24.0}, {80.0, 50.0, 30.0}}) {
                             // Turns a place on the icon into a cell, for a tile 36 wide and 18
                             // high from middle to corner: (22, 48) becomes about (-1.03, -1.64).
                             tree(iso, (x / 36 - y / 18) / 2, (-y / 18 - x / 36) / 2, size,
                                  country->trees[0]);
                         }
                         // The clip runs along the middle of the rim and would cut off its outer
                         // half.
                         cairo_reset_clip(c.cairo());
                         c.boxPath(3, 3, 94, 70, 10);
                         cairo_set_source_rgb(c.cairo(), 1, 0.98, 0.92);
                         cairo_set_line_width(c.cairo(), 4);
                         cairo_stroke(c.cairo());
                     });
    }
    plan.picture("res/common/cloud_001", 160, 90, [](Canvas& c) {
        cloud(c, {{50, 54, 36}, {84, 42, 40}, {114, 54, 34}, {82, 46, 44}});
    });
    plan.picture("res/common/cloud_002", 180, 80, [](Canvas& c) {
        cloud(c, {{40, 48, 30}, {72, 36, 34}, {104, 46, 34}, {138, 46, 30}, {90, 40, 40}});
    });
}

} // namespace art
