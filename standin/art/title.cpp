// The title screen: the game's name, its buttons and the scenery that drifts by.

#include "iso.h"

#include <array>
#include <cmath>
#include <functional>

namespace art {

namespace {

// Paints the title screen's pictures and registers them with a Plan. addTitle hands over a name, a
// size and a drawing function for each, and the helpers take many of their measures from the
// canvas, so size and drawing must be changed together. The two scenery strips are exactly kPeriod
// wide and have to join end to end: hills does this with whole waves, the bricks with matching
// numbers, and clouds, trees, houses and lanterns through wrapped. Pictures with words on them are
// made once in Japanese and once in English.
constexpr int kPeriod = 800; // the strips repeat after one width

// Draws a thing again one width to the left and right, so that nothing is cut at the joint.
void wrapped(Canvas& c, const std::function<void()>& draw)
{
    // What sticks out at one edge comes in at the other: a thing 40 wide around x = 790 reaches
    // 810, and its copy shifted by -800 fills the first 10 units.
    for (int shift : {-kPeriod, 0, kPeriod}) {
        Placed moved(c, shift, 0);
        draw();
    }
}

// Offsets and radii of the five ovals are in units of size: with x = 130 and size 46 the first has
// its middle at 79.4 and a radius of 27.6.
void cloudBank(Canvas& c, double x, double y, double size)
{
    wrapped(c, [&] {
        for (auto [dx, dy, r] : {std::array{-1.1, 0.1, 0.6},
                                 {-0.4, -0.3, 0.8},
                                 {0.5, -0.15, 0.75},
                                 {1.2, 0.15, 0.5},
                                 {0.1, 0.25, 0.6}}) {
            c.ovalPath(x + dx * size, y + dy * size, r * size, r * size * 0.72);
            c.fill(Colour(0xffffff, 0.92));
        }
    });
}

// The weights 0.6 and 0.4 add up to 1, so the line stays within height above or below base. waves
// is a whole number: t runs through one full turn, both sines end where they began, and the edges
// meet without wrapped.
void hills(Canvas& c, double base, double height, int waves, double shift, const Colour& top,
           const Colour& foot)
{
    std::vector<Point> line;
    // The step has to divide kPeriod, so that the last point lies on the right edge; otherwise the
    // shape would close with a slant there.
    for (int x = 0; x <= kPeriod; x += 8) {
        double t = x * 2 * 3.14159265 / kPeriod;
        line.push_back(
            {static_cast<double>(x), base - height * (0.6 * std::sin(waves * t + shift) +
                                                      0.4 * std::sin((waves + 1) * t + shift * 2))});
    }
    line.push_back({kPeriod, static_cast<double>(c.height())});
    line.push_back({0, static_cast<double>(c.height())});
    c.polyPath(line);
    c.fillDown(base - height, base + 160, top, foot);
}

// The far strip: sky, hills and the town. Its middle lies 200 above the screen's lower edge.
void farStrip(Canvas& c)
{
    // 600 in a picture 800 high. Clouds, hills and houses are placed by their height above this
    // line.
    const double floor = c.height() / 2.0 + 200;
    c.boxPath(0, 0, kPeriod, c.height(), 0);
    c.fillDown(0, floor - 100, Colour(0x6fc3f2), Colour(0xe6f7fd));
    cloudBank(c, 130, floor - 400, 46);
    cloudBank(c, 470, floor - 440, 38);
    cloudBank(c, 690, floor - 350, 42);
    hills(c, floor - 230, 34, 2, 0.6, 0xa8dcae, 0x8fd08a);
    hills(c, floor - 180, 26, 3, 2.1, 0x9bd97a, 0x84c75c);
    c.outline(1.1);
    // y counts upwards from floor, so the Windmill stands at 600 - 196 = 404. Later houses cover
    // earlier ones; keep the upper rows before the lower.
    const struct
    {
        const char* word;
        int tiles;
        double x, y;
    } town[] = {
        {"Windmill", 2, 96, 196},         {"Ferris", 4, 316, 186},       {"Observatory", 3, 560, 190},
        {"Hilltop Manor", 3, 742, 184},   {"School", 3, 190, 150},       {"Glass Tower", 3, 440, 150},
        {"Red Roof", 2, 654, 148},        {"Corner Bakery", 2, 30, 140}, {"Brick Flats", 2, 316, 124},
        {"Sunny Cottage", 2, 545, 122},   {"Greengrocer", 2, 760, 120},  {"Twin Gable", 2, 150, 112},
        {"Brick Town Hall", 2, 420, 110}, {"Bookshop", 2, 650, 108},
    };
    for (const auto& house : town) {
        wrapped(c, [&] {
            townHouse(c, house.word, house.tiles, house.x, floor - house.y, 0.82, house.tiles < 3);
        });
    }
}

// The near strip: the road with its trees, clear above. Its middle lies 240 above the lower edge.
void nearStrip(Canvas& c)
{
    double floor = c.height();
    c.outline(1.2);
    auto grow = [&](double x, double y, double size, Tree kind) {
        wrapped(c, [&] { tree(Iso(c, x, y), 0, 0, size, kind); });
    };
    // Nine trees 89 apart run from 40 to 752. The first one's copy stands at 840, a gap of 88, so
    // the joint does not show.
    for (int i = 0; i < 9; ++i) {
        grow(40 + i * 89.0, floor - 122, 44 + i % 3 * 8, i % 4 == 2 ? Tree::cherry : Tree::round);
    }
    // The grass begins 4 above the line the trees are placed on, so it has to be painted after
    // them.
    c.boxPath(-10, floor - 126, kPeriod + 20, 30, 0);
    c.fillDown(floor - 126, floor - 96, Colour(0x98d667), Colour(0x84c857));
    c.boxPath(-10, floor - 116, kPeriod + 20, 60, 0);
    c.fillDown(floor - 116, floor - 56, Colour(0xf3e6cc), Colour(0xe6d3b0));
    for (int x = 0; x < kPeriod; x += 40) {
        c.line({{x + 14.0, floor - 115}, {x - 14.0, floor - 57}}, Colour(0xc9b48f, 0.6), 1.4);
    }
    c.line({{-10, floor - 86}, {kPeriod + 10.0, floor - 86}}, Colour(0xc9b48f, 0.5), 1.4);
    c.boxPath(-10, floor - 58, kPeriod + 20, 60, 0);
    c.fillDown(floor - 58, floor, Colour(0xb9805a), Colour(0x96603f));
    c.boxPath(-10, floor - 58, kPeriod + 20, 5, 0);
    c.fill(0xf3dcc0);
    for (int row = 0; row < 4; ++row) {
        // The brick at x = -20 and the one at x = 780 are two halves of the same brick, cut by the
        // joint. Odd rows are shifted by half a brick.
        for (int x = -20; x < kPeriod + 20; x += 40) {
            c.boxPath(x + (row % 2 ? 20 : 0) + 2, floor - 50 + row * 13, 36, 10, 2);
            // The remainder gives both halves the same number: -20 and 780 each become 780 * 4 +
            // row, so they are mixed alike.
            c.fill(Colour(0xd98a66).mix(0xc8704f,
                                        chance(5, static_cast<uint32_t>((x + kPeriod) % kPeriod * 4 + row))));
        }
    }
    for (double x : {130.0, 396.0, 662.0}) {
        wrapped(c, [&] { lantern(Iso(c, x, floor - 112), 0, 0, 84); });
    }
}

// Letters that dance a little, with a white and a brown edge.
void letters(Canvas& c, const std::vector<std::string>& word, double y, double size, double step)
{
    const Colour faces[] = {0xf0654f, 0xf7a13a, 0xf7c53a, 0x6fc04c, 0x4fa5e0,
                            0x8a78d0, 0xf283a8, 0xf0654f, 0xf7a13a, 0x6fc04c};
    // Narrow letters get less room. At step 62 the English name takes 8 * 64.48 + 53.32 + 43.4 =
    // 612.56.
    auto widthOf = [&](const std::string& letter) {
        return step * (letter == "i" ? 0.7 : letter == "r" ? 0.86 : letter == "ッ" ? 0.9 : 1.04);
    };
    double total = 0;
    for (const std::string& letter : word) {
        total += widthOf(letter);
    }
    // A whole pass over the word comes before the next one, brown, white, then coloured, so that
    // no letter's edge covers its neighbour's face.
    for (int pass = 0; pass < 3; ++pass) {
        double left = c.width() / 2.0 - total / 2;
        for (size_t i = 0; i < word.size(); ++i) {
            double x = left + widthOf(word[i]) / 2;
            left += widthOf(word[i]);
            // 0 at the ends of the word and 1 in its middle, where the letters are raised by 16%
            // of their size. An empty word never gets here, so total is not 0.
            double arch = std::sin(3.14159 * (x - c.width() / 2.0 + total / 2) / total);
            double lift = (i % 2 ? -1 : 1) * size * 0.05 - arch * size * 0.16;
            Placed placed(c, x, y + lift, 1, i % 2 ? 4 : -4);
            Colour colour = faces[i % 10];
            if (pass == 0) {
                c.text(word[i], 0, size * 0.05, size, 0x6b3f2a, 0x6b3f2a, size * 0.17);
            } else if (pass == 1) {
                c.text(word[i], 0, 0, size, 0xffffff, 0xffffff, size * 0.105);
            } else {
                c.text(word[i], 0, 0, size, colour, colour.dark(0.25), 1.2);
            }
        }
    }
}

// In the upper part of the picture: below it stand the words that start the game, above all that taps people.
constexpr double kTitleScale = 0.82;

void titleArt(Canvas& c, bool english)
{
    double m = c.width() / 2.0;
    // Shrinks towards the top while the middle stays put: for m = 329 the shift is 59.22, and
    // 59.22 + 0.82 * 329 is 329 again.
    Placed placed(c, m * (1 - kTitleScale), 0, kTitleScale);
    c.outline(1.3);
    townHouse(c, "Brick Town Hall", 2, m, 98, 0.52, true);
    townHouse(c, "Red Roof", 2, m - 116, 96, 0.74);
    townHouse(c, "Corner Bakery", 2, m + 116, 96, 0.74);
    tree(Iso(c, m - 186, 90), 0, 0, 44);
    tree(Iso(c, m + 186, 90), 0, 0, 44);
    if (english) {
        letters(c, {"B", "r", "i", "c", "k", "h", "a", "v", "e", "n"}, 117, 104, 62);
    } else {
        letters(c, {"ブ", "リ", "ッ", "ク", "ヘ", "イ", "ブ", "ン"}, 121, 84, 76);
    }
}

void addTitleButtons(Plan& plan)
{
    const struct
    {
        const char* name;
        Colour colour;
        const char* japanese;
        const char* english;
        const char* sign;
    } buttons[] = {
        {"button_support", kBlue, "サポート", "Support", "question"},
        {"button_agreement", kBlue, "利用規約", "Terms", "paper"},
        {"button_notice", kOrange, "お知らせ", "News", "megaphone"},
        {"button_takeover", kGreen, "引きつぎ", "Transfer", "turn"},
        {"clearcache", kGrey, "キャッシュ削除", "Clear cache", "trash"},
    };
    for (bool english : {false, true}) {
        std::string folder = english ? "res/en/login/" : "res/login/";
        for (const auto& button : buttons) {
            plan.button(
                folder + button.name, 148, 46,
                wordButton(148, 46, button.colour, english ? button.english : button.japanese, button.sign));
        }
        // Takes its own copy of english, and is kept in a variable because two buttons share it.
        Draw start = [english](Canvas& c) {
            c.text(english ? "TAP TO START" : "タップしてスタート", 170, 34, english ? 36 : 32, 0xffffff,
                   0xd95a3f, 6, 320);
        };
        plan.button(folder + "login", 340, 68, start, "2");
        plan.button(folder + "login", 340, 68, start);
        plan.picture(folder + "login_title", 658, 311, [english](Canvas& c) { titleArt(c, english); });
    }
}

} // namespace

void addTitle(Plan& plan)
{
    // The width has to be kPeriod for both strips, or the copies made by wrapped would not meet
    // the edges.
    plan.picture("res/login/login_bg", kPeriod, 800, farStrip);
    plan.picture("res/login/login_bg_02", kPeriod, 480, nearStrip);
    addTitleButtons(plan);
    plan.button("res/login/button_homepage", 64, 64, iconButton(64, kBlue, "web"));
    // The first thing one sees: a house of bricks and the name.
    plan.picture("res/common/logo_back01_a", 420, 240, [](Canvas& c) {
        c.outline(1.4);
        townHouse(c, "Red Roof", 2, 210, 158, 1.35, true);
        c.text("Brickhaven", 210, 202, 44, 0xc8573f, 0xfff3dc, 2);
    });
}

} // namespace art
