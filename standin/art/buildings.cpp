// Which design stands for which object, and the pictures of every object in each look and colour.

#include "site.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <set>

namespace art {

namespace {

constexpr int kRoadCategory = 6;
constexpr int kCityHallSubcategory = 1003;
constexpr int kFairFactory = 20000;
constexpr int kColours = 5;
constexpr int kTallest = 260; // room above the lot, cut off again

enum class Lot { grass, paved, none };

struct Look
{
    const char* word; // part of the object's English name
    Design design;
    Lot lot;
    uint32_t roof;
    uint32_t wall;
    const char* sign = "star";
};

// The first word found in the name decides.
const Look kLooks[] = {
    {"Building Site", buildingSite, Lot::none, 0xf7a13a, 0xfff2dc},
    {"Pond Clearing", clearingSign, Lot::none, 0xf7a13a, 0xfff2dc},
    {"Wild Pond", wildPond, Lot::none, 0xf7a13a, 0xfff2dc},
    {"Wasteland", wasteland, Lot::none, 0xf7a13a, 0xfff2dc},
    {"Town Station", station, Lot::paved, 0x5a8fc8, 0xe79a78},
    {"Great Windmill", windmill, Lot::grass, 0xe8654f, 0xfff2dc},
    {"Arch Bridge", bridge, Lot::grass, 0xe8654f, 0xe6dcc8},
    {"Balloon Port", balloonPort, Lot::grass, 0xf0705a, 0xfff2dc},
    {"Harbour Gate", harbourGate, Lot::paved, 0x4f8fc0, 0xe08a6a},
    {"Fair Tree", fairTree, Lot::none, 0xe8574f, 0xffffff},
    {"Fair Factory", factory, Lot::grass, 0xe8574f, 0xfff2dc, "gift"},
    {"Brick Town Hall", cityHall, Lot::paved, 0x4f9a8a, 0xe08a68},
    {"White Town Hall", cityHall, Lot::paved, 0x5a86cc, 0xfdf8ec},
    {"Town Hall", cityHall, Lot::paved, 0x5a86cc, 0xfdf8ec},
    {"Flag", plainFlag, Lot::paved, 0xe8743a, 0xffffff, "wheat"},
    {"Bell", belfry, Lot::paved, 0xffc93a, 0xffe08a},
    {"Spring", fountain, Lot::paved, 0x5fb4dd, 0xffffff},
    {"Spark Rod", sparkRod, Lot::paved, 0xf7c53a, 0xffffff},
    {"Rose Arch", roseArch, Lot::grass, 0xf283a8, 0xffffff},
    // homes
    {"Twin Gable", twinGable, Lot::grass, 0xd9704f, 0xfff0cf},
    {"Red Roof", hipHouse, Lot::grass, 0xe8594c, 0xfffaf0},
    {"Cottage", cottage, Lot::grass, 0xf2994a, 0xfff4d6},
    {"Brick Flats", flats, Lot::grass, 0x8a6a8c, 0xd98a6a},
    {"Corner Flats", flats, Lot::grass, 0x4f9fae, 0xfbe6c0},
    {"Court", court, Lot::grass, 0x5b8fd0, 0xfdf1dc},
    {"Manor", manor, Lot::grass, 0x6a6fb8, 0xfbeedb},
    {"Glass Tower", tower, Lot::paved, 0x4f9fd0, 0xe8eef2},
    {"Treehouse", treehouse, Lot::grass, 0xe88a4a, 0xf0cf9a},
    {"Studio", studio, Lot::grass, 0x5a9fc8, 0xfff0d8},
    {"Stargazer", starHouse, Lot::grass, 0x6a78c8, 0xfdf3e0},
    {"Ginkgo", row, Lot::grass, 0x9a6a5a, 0xfff3d8},
    // shops
    {"Bakery Caf", shop, Lot::paved, 0xf0a04a, 0xfff3dc, "cake"},
    {"Bakery", shop, Lot::paved, 0xe8704a, 0xffefcf, "bread"},
    {"Coffee", kiosk, Lot::paved, 0x5b9fdc, 0xfdf6e8, "tea"},
    {"Flower Kiosk", kiosk, Lot::paved, 0xf283a8, 0xfdf6e8, "flower"},
    {"Juice", kiosk, Lot::paved, 0xf0a03a, 0xfffaf0, "juice"},
    {"Candy", shop, Lot::paved, 0xf0708a, 0xfff2dc, "candy"},
    {"Fish", shop, Lot::paved, 0x4f8fc0, 0xfdf6e8, "fish"},
    {"Greengrocer", shop, Lot::paved, 0x5fae4c, 0xfdf4dc, "veg"},
    {"Bookshop", shop, Lot::paved, 0x8a6ab8, 0xfbeedb, "book"},
    {"Bicycle", shop, Lot::paved, 0x4fb0a8, 0xfdf4e4, "bike"},
    {"Stall", stalls, Lot::paved, 0xe8594c, 0xfff2dc},
    {"Arcade", arcade, Lot::paved, 0x4fa89a, 0xfdf0da, "bag"},
    {"Bank", office, Lot::paved, 0x5a7a9a, 0xdc8a68, "coin"},
    {"Post Office", office, Lot::paved, 0xe8594c, 0xfdf2e0, "mail"},
    {"Grand Store", store, Lot::paved, 0xd9609a, 0xfdf3e2, "bag"},
    {"Restaurant", shop, Lot::paved, 0x4fa88a, 0xfff0da, "glass"},
    {"Clockwork", shop, Lot::paved, 0xb9804a, 0xf6e2c0, "clock"},
    {"Hotel", hotel, Lot::grass, 0x4fa0d8, 0xfffaf0, "star"},
    // works
    {"Wheat", wheatFarm, Lot::grass, 0xd9654a, 0xfff2dc, "wheat"},
    {"Woodworks", factory, Lot::paved, 0x6a9a5a, 0xf0cf9a, "wood"},
    {"Brickworks", kiln, Lot::paved, 0x8a5a4a, 0xe59a78, "brick"},
    {"Dairy", dairyFarm, Lot::grass, 0xd95a4a, 0xfff2dc, "milk"},
    {"Glassworks", kiln, Lot::paved, 0x4f9fc0, 0xfdf0dc, "glass"},
    {"Textile", factory, Lot::paved, 0xb86a9a, 0xfbe8dc, "cloth"},
    {"Orchard", orchard, Lot::grass, 0xc85a4a, 0xfff2dc, "apple"},
    {"Toy", factory, Lot::paved, 0xf0a03a, 0xd9eefa, "bear"},
    {"Flour Mill", mill, Lot::grass, 0xd9704f, 0xfffaf0, "bread"},
    // public houses
    {"Theatre", theatre, Lot::paved, 0xc8506a, 0xfbe8d0},
    {"School", school, Lot::grass, 0xe0764a, 0xfff3d6},
    {"Library", hall, Lot::grass, 0x5a8a6a, 0xf6e4c4, "book"},
    {"Clinic", office, Lot::paved, 0x5fb4c8, 0xffffff, "heart"},
    {"Fire Station", fireStation, Lot::paved, 0xd94a42, 0xe8705c},
    {"Playground", playground, Lot::grass, 0xe8594c, 0xfff2dc},
    {"Pool", pool, Lot::paved, 0x4fa0e0, 0xfffaf0},
    {"Museum", hall, Lot::paved, 0x8a78b8, 0xfdf6ea, "picture"},
    {"Observatory", observatory, Lot::grass, 0x6a88b8, 0xfbf2e0},
    {"Ferris", ferrisWheel, Lot::paved, 0xf0708a, 0xfff2dc},
    {"Ice Rink", iceRink, Lot::paved, 0x5aa8d8, 0xffffff},
    // power
    {"Windmill", windmill, Lot::grass, 0x5a9fd0, 0xfffaf0},
    {"Water Wheel", waterWheel, Lot::grass, 0x6a8fae, 0xf3dcb4},
    {"Solar", solarGarden, Lot::grass, 0xf0a04a, 0xfffaf0},
    {"Geothermal", steamPlant, Lot::grass, 0xd9704f, 0xfbeedb},
    {"Flywheel", flywheel, Lot::paved, 0x7a78b8, 0xe8eef2},
    {"Sun Tower", sunTower, Lot::paved, 0xf0a03a, 0xfff6e3},
    // ornament
    {"Flower Bed", flowerBed, Lot::none, 0xf283a8, 0xffffff},
    {"Cherry", oneTree, Lot::grass, 0xf283a8, 0xffffff, "cherry"},
    {"Lantern Fir", firTree, Lot::grass, 0xe8594c, 0xffffff},
    {"Tree", oneTree, Lot::grass, 0x6cba52, 0xffffff},
    {"Bench", oneBench, Lot::grass, 0xd99a55, 0xffffff},
    {"Lamp", oneLamp, Lot::grass, 0xf7c53a, 0xffffff},
    {"Hedge", hedge, Lot::grass, 0x6cba52, 0xffffff},
    {"Secret Garden", secretGarden, Lot::grass, 0x6cba52, 0xffffff},
    {"Fountain", fountain, Lot::paved, 0x5fb4dd, 0xffffff},
    {"Statue", statue, Lot::paved, 0xb9885a, 0xffffff},
    {"Pond", pond, Lot::grass, 0x5fb4dd, 0xffffff},
    {"Snowman", snowman, Lot::grass, 0xe8594c, 0xffffff},
    {"Sculpture", sculpture, Lot::paved, 0xe8594c, 0xffffff},
    {"Belfry", belfry, Lot::paved, 0xffc93a, 0xffe08a},
};

// What stands there when no word fits, by the object's satisfaction category from 1 on.
const Look kByCategory[] = {
    {"", hipHouse, Lot::grass, 0x5a9fc8, 0xfff0d8},
    {"", shop, Lot::paved, 0xe8704a, 0xfdf4dc, "bag"},
    {"", factory, Lot::paved, 0x6a8fae, 0xfbe8dc, "order"},
    {"", hall, Lot::paved, 0x5a8a9a, 0xfdf6ea, "star"},
    {"", oneTree, Lot::grass, 0x6cba52, 0xffffff},
    {"", oneTree, Lot::grass, 0x6cba52, 0xffffff},
    {"", windmill, Lot::grass, 0x5a9fd0, 0xfffaf0},
};

const Look& lookOf(const std::string& name, int category)
{
    for (const Look& look : kLooks) {
        if (name.find(look.word) != std::string::npos) {
            return look;
        }
    }
    size_t index = static_cast<size_t>(std::clamp(category, 1, 7)) - 1;
    return kByCategory[index];
}

void drawLot(const Iso& iso, double n, Lot lot, uint32_t seed)
{
    if (lot == Lot::none) {
        return;
    }
    Canvas& c = iso.canvas();
    Colour ground = lot == Lot::grass ? Colour(0x9bd468) : Colour(0xeadfca);
    iso.block({0.03, 0.03, n - 0.03, n - 0.03, -1, 1}, ground.dark(0.1));
    iso.flat(0.03, 0.03, n - 0.03, n - 0.03, ground, 1);
    if (lot == Lot::paved) {
        for (double at = 0.5; at < n; at += 0.5) {
            c.line({iso.at(at, 0.06, 1), iso.at(at, n - 0.06, 1)}, Colour(0xb9a88a, 0.35), 1);
            c.line({iso.at(0.06, at, 1), iso.at(n - 0.06, at, 1)}, Colour(0xb9a88a, 0.35), 1);
        }
        return;
    }
    for (uint32_t i = 0; i < n * n * 6; ++i) {
        Point p = iso.at(0.1 + (n - 0.2) * chance(seed, i + 300), 0.1 + (n - 0.2) * chance(seed, i + 700), 1);
        c.line({{p.x - 2, p.y - 2}, p, {p.x + 2, p.y - 2}}, Colour(0x6fae44, 0.6), 1);
    }
}

struct Picture
{
    const Look* look;
    int id;
    int tiles;
    int level;
    int colour;
    int frames; // 1: a plain picture; else a sheet of 2 × 2
};

double distance(const Colour& one, const Colour& other)
{
    return std::hypot(one.r - other.r, one.g - other.g, one.b - other.b);
}

// Purple in place of what the building looks like anyway: nobody pays for the same colour.
Colour paintOf(const Look& look, int colour)
{
    constexpr double kAlike = 0.27;
    const Colour roof = look.roof;
    const auto* nearest = std::min_element(kPieces, kPieces + 4, [&](const Colour& a, const Colour& b) {
        return distance(a, roof) < distance(b, roof);
    });
    const Colour& paint = kPieces[colour - 2];
    return &paint == nearest && distance(paint, roof) < kAlike ? kPieces[4] : paint;
}

void drawObject(Canvas& target, const Picture& picture)
{
    int width = picture.tiles * 72;
    int height = picture.tiles * 36 + kTallest;
    std::vector<std::unique_ptr<Canvas>> frames;
    int top = height;
    for (int frame = 0; frame < picture.frames; ++frame) {
        frames.push_back(std::make_unique<Canvas>(width, height));
        Canvas& canvas = *frames.back();
        canvas.outline(1.1);
        Iso iso(canvas, width / 2.0, height - 1, width / 2.0);
        uint32_t seed = static_cast<uint32_t>(picture.id);
        drawLot(iso, picture.tiles, picture.look->lot, seed);
        Colour roof = picture.look->roof, wall = picture.look->wall;
        if (picture.colour > 1) {
            const Colour paint = paintOf(*picture.look, picture.colour);
            roof = paint.mix(0x8a6a5a, 0.1);
            wall = wall.mix(paint.light(0.6), 0.35);
        }
        picture.look->design({iso, static_cast<double>(picture.tiles), picture.level, picture.level >= 5,
                              frame, seed, roof, wall, picture.look->sign});
        top = std::min(top, canvas.firstRow());
    }
    top = std::max(0, top - 1);
    int shown = height - top;
    if (picture.frames == 1) {
        target.resize(width, shown);
        target.copy(*frames[0], 0, top, width, shown, 0, 0);
        return;
    }
    target.resize(width * 2, shown * 2);
    for (int frame = 0; frame < picture.frames; ++frame) {
        target.copy(*frames[static_cast<size_t>(frame)], 0, top, width, shown, width * (frame % 2),
                    shown * (frame / 2 % 2));
    }
}

// The game shows these moving whatever their table says.
int fixedPattern(int id, int level)
{
    static const std::set<int> moving = {10100, 10300, 11100, 11300, 20100};
    return moving.contains(id) || (id == kFairFactory && level >= 2 && level <= 4) ? 3
           : id == kFairFactory && level == 1                                      ? 1
                                                                                   : -1;
}

} // namespace

void townHouse(Canvas& canvas, const char* word, int tiles, double x, double y, double scale, bool rich)
{
    const Look& look = lookOf(word, 1);
    Placed placed(canvas, x, y, scale);
    Iso iso(canvas, 0, 0);
    drawLot(iso, tiles, look.lot, 1);
    look.design({iso, static_cast<double>(tiles), rich ? 5 : 1, rich, 0, 7, look.roof, look.wall, look.sign});
}

void addBuildings(Plan& plan)
{
    plan.picture("res/mission/site_crane", 130, 96, siteCrane);
    std::map<std::pair<int, int>, int> patterns;
    for (const picojson::value& row : plan.table("master_object_grade")) {
        patterns[{number(row, "object_id"), number(row, "object_lv")}] = number(row, "object_anm_pattern");
    }
    auto add = [&](Picture picture, int shownLevel) {
        int pattern = fixedPattern(picture.id, shownLevel);
        if (pattern < 0) {
            pattern = patterns[{picture.id, shownLevel}];
        }
        picture.frames = pattern < 1 ? 1 : std::min(pattern + 1, 4);
        for (int colour = 1; colour <= kColours; ++colour) {
            picture.colour = colour;
            std::string name = "res/build/build_" + std::to_string(picture.id) + "_" +
                               std::to_string(shownLevel) + "_" + std::to_string(colour);
            plan.picture(name, 1, 1, [picture](Canvas& canvas) { drawObject(canvas, picture); });
        }
    };
    for (const picojson::value& row : plan.table("master_object")) {
        int category = number(row, "satisfaction_category_id");
        if (category == kRoadCategory) {
            continue;
        }
        Picture picture{};
        picture.id = number(row, "object_id");
        picture.look = &lookOf(word(row, "object_name_en"), category);
        picture.tiles = std::max(1, std::max(number(row, "object_w"), number(row, "object_h")));
        std::vector<int> levels = {1, 5};
        if (number(row, "satisfaction_subcategory_id") == kCityHallSubcategory) {
            levels.clear();
            for (int level = 1; level <= std::max(6, number(row, "max_level")); ++level) {
                levels.push_back(level);
            }
        } else if (picture.id == kFairFactory) {
            levels = {1, 2, 3, 4, 5};
        } else if (number(row, "max_level") < 5) {
            levels = {1};
        }
        for (int level : levels) {
            picture.level = level;
            add(picture, level);
        }
    }
}

} // namespace art
