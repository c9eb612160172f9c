// The mission panels: cards over a picture of the park, and the rows of the order list.

#include "look.h"

#include <cmath>

namespace art {

namespace {

// These sizes serve both the drawings and their entries in the plan. The hills in board are
// written out for 420 by 264, so another board size needs new paths too.
constexpr int kCardWidth = 134, kCardHeight = 124;
constexpr int kBoardWidth = 420, kBoardHeight = 264;
constexpr double kPi = 3.14159265358979;

struct Card
{
    Colour colour;
    const char* motif;
};
// The place in this list becomes the number in the file name: the first entry is panel_card_1.
// Moving an entry therefore changes which file shows it.
const Card kCards[] = {{0xec6a5e, "gift"}, {0xf7a13a, "crown"},   {0x62b85a, "puzzle"},
                       {0x4f9fe0, "star"}, {0x9b7bc8, "crystal"}, {0xf283a8, "heart"}};

// Light and dark wedges round a point, as on a playing card.
void rays(Canvas& c, double cx, double cy, double radius, const Colour& colour)
{
    // Each wedge fills half a step and the bare half between forms the dark one. With 12 rays a
    // step is 30 degrees, so the second light wedge runs from 30 to 45. Callers pass a radius that
    // reaches past their field and clip what sticks out.
    constexpr int kRays = 12;
    for (int i = 0; i < kRays; ++i) {
        const double from = 2 * kPi * i / kRays, to = from + kPi / kRays;
        c.polyPath({{cx, cy},
                    {cx + radius * std::cos(from), cy + radius * std::sin(from)},
                    {cx + radius * std::cos(to), cy + radius * std::sin(to)}});
        c.fill(colour);
    }
}

void card(Canvas& c, const Card& card)
{
    const double w = kCardWidth, h = kCardHeight, cx = w / 2, cy = h / 2;
    // The shadow goes first and ends at y 123, while the card over it ends at 120, so three units
    // show below.
    c.boxPath(2, 3, w - 4, h - 4, 13);
    c.fill(Colour(0x3a2433, 0.3));
    c.outline(1.8);
    c.box(2, 2, w - 4, h - 6, 13, 0xfffaf0);
    c.boxPath(8, 8, w - 16, h - 18, 8);
    // The clip keeps the rays inside the inner field. The path has to survive the clipping because
    // fillDown still needs it, and the restore must come before the corners and the medal, which
    // are not meant to be clipped.
    cairo_save(c.cairo());
    cairo_clip_preserve(c.cairo());
    c.fillDown(8, h - 10, card.colour.light(0.22), card.colour.dark(0.08));
    rays(c, cx, cy - 1, w, card.colour.light(0.34).fade(0.45));
    cairo_restore(c.cairo());
    for (const Point corner : {Point{22, 21}, {w - 22, 21}, {22, h - 25}, {w - 22, h - 25}}) {
        c.ovalPath(corner.x, corner.y, 11, 11);
        c.fill(Colour(0xffffff, 0.4));
        icon(c, card.motif, corner.x, corner.y, 17, card.colour.light(0.1));
    }
    c.outline(2);
    c.oval(cx, cy - 2, 31, 31, 0xffd65c);
    c.ovalPath(cx, cy - 2, 26, 26);
    c.fillDown(cy - 28, cy + 24, 0xffffff, 0xfff1d6);
    c.text("?", cx, cy - 2, 44, card.colour, card.colour.dark(0.35), 1.2);
}

void cloud(Canvas& c, double x, double y, double scale)
{
    // The move and scale last as long as this object, so the three puffs below are given round the
    // cloud's own centre.
    Placed place(c, x, y, scale);
    for (const auto& [cx, cy, r] : {std::tuple{-20.0, 4.0, 12.0}, {0.0, 0.0, 17.0}, {20.0, 5.0, 11.0}}) {
        c.ovalPath(cx, cy, r, r * 0.8);
        c.fill(Colour(0xffffff, 0.9));
    }
}

// A clearing in the park, ready for what the cards hide.
void board(Canvas& c)
{
    const double w = kBoardWidth, h = kBoardHeight;
    panel(c, 0, 0, w, h, 14, 0xf0bd7a);
    c.boxPath(8, 8, w - 16, h - 16, 8);
    // Sky, rays, hills, flowers and bunting are all drawn under this clip, which holds until the
    // restore at the end. The hills run the full width from 0 to 420 and would otherwise cover the
    // frame.
    cairo_save(c.cairo());
    cairo_clip_preserve(c.cairo());
    c.fillDown(8, h * 0.62, 0x9bd8f5, 0xfdf2cf);
    rays(c, w / 2, h * 0.56, w, Colour(0xffffff, 0.28));
    cloud(c, 84, 62, 1);
    cloud(c, 330, 48, 1.2);
    cloud(c, 252, 82, 0.6);
    c.path("M0 172 Q70 120 160 156 Q250 112 330 150 Q380 128 420 146 L420 264 L0 264 Z");
    c.fill(0xa9dc86);
    c.path("M0 196 Q120 158 216 180 Q320 160 420 190 L420 264 L0 264 Z");
    c.fillDown(170, 264, 0x8fd06c, 0x66b04e);
    c.ovalPath(w / 2, 208, 150, 36);
    c.fill(Colour(0xffe9b0, 0.85));
    for (int i = 0; i < 26; ++i) {
        const double x = 16 + chance(7, unsigned(i)) * (w - 32), y = 190 + chance(8, unsigned(i)) * 62;
        // Flowers that would fall on the clearing are left out, so fewer than 26 may appear. The
        // test is a box round the oval, which leaves its corners bare as well.
        if (std::abs(x - w / 2) < 150 && std::abs(y - 208) < 34) {
            continue;
        }
        c.ovalPath(x, y, 3.4, 3);
        c.fill(kPieces[i % 5].light(0.25));
        c.ovalPath(x, y, 1.3, 1.2);
        c.fill(0xfff6c8);
    }
    // Bunting from corner to corner.
    c.line({{8, 14}, {110, 34}, {210, 40}, {310, 34}, {412, 14}}, 0xffffff, 1.6);
    c.outline(1);
    for (int i = 0; i < 13; ++i) {
        // The pennants hang on a parabola that follows the line above: t runs from -1 at the left
        // edge to 1 at the right, so y is 41 in the middle and would be 14 at the edges. The
        // first, at x 24, has t of about -0.89 and y of about 20.
        const double x = 24 + i * 31.0, t = (x - w / 2) / (w / 2), y = 41 - 27 * t * t;
        c.poly({{x - 9, y - 2}, {x + 9, y - 2}, {x, y + 15}}, kPieces[i % 5].light(0.12));
    }
    cairo_restore(c.cairo());
}

// --- orders ----------------------------------------------------------------------------------------

constexpr int kRowWidth = 650, kRowHeight = 108;

// A delivery note: perforated at the line between what is wanted and what is paid.
void order(Canvas& c)
{
    const double tear = 506;
    panel(c, 1, 1, kRowWidth - 2, kRowHeight - 2, 14, 0xfff6e2);
    c.boxPath(tear, 4, kRowWidth - tear - 5, kRowHeight - 8, 11);
    c.fill(0xffe7bd);
    // The dots run from y 12 to 93 in steps of 9 and straddle the left edge of the darker part, so
    // that part has to be filled first.
    for (int y = 12; y < kRowHeight - 8; y += 9) {
        c.ovalPath(tear, y, 2, 2);
        c.fill(0xe2bb84);
    }
    c.line({{14, 45}, {tear - 16, 45}}, Colour(0xe2bb84, 0.6), 1.2);
}

// Lies over the reward of an order that is still to come.
void lock(Canvas& c)
{
    c.boxPath(1, 1, kRowWidth - 2, kRowHeight - 2, 14);
    c.fill(Colour(0x6b5b57, 0.55));
    const double cx = 235, cy = kRowHeight / 2.0;
    c.outline(0);
    // The chain's links sit 31 apart from x 22 to 487. Those at 208 and 239 are dropped to make
    // room for the padlock. With a half length of 17 the last one ends at 504, just short of the
    // tear line that order draws at 506.
    for (int i = 0; i < 16; ++i) {
        const double x = 22 + i * 31.0;
        if (std::abs(x - cx) < 34) {
            continue;
        }
        // Flat and tall ovals take turns, like links seen from the edge and from the side. Each is
        // 34 long, so neighbours overlap by 3.
        c.stroke("O" + std::to_string(x) + " " + std::to_string(cy) + (i % 2 ? " 17 5" : " 17 9"),
                 Colour(0xd5dfe8, 0.85), 4);
    }
    c.outline(2.2);
    // The same bow is stroked twice: 10 wide in the dark colour, then 6 wide in the light one,
    // which leaves an edge of 2 on either side. Its ends at y 50 vanish behind the body, which
    // starts at 46 and so must follow.
    c.stroke("M217 50 L217 36 Q217 18 235 18 Q253 18 253 36 L253 50", 0x7f8ea0, 10);
    c.stroke("M217 50 L217 36 Q217 18 235 18 Q253 18 253 36 L253 50", 0xd5dfe8, 6);
    c.box(205, 46, 60, 46, 9, 0xffc94a);
    c.boxPath(210, 50, 50, 10, 5);
    c.fill(Colour(0xffffff, 0.5));
    c.oval(235, 66, 6.5, 6.5, 0x8a5a30);
    c.poly({{232, 68}, {238, 68}, {240, 82}, {230, 82}}, 0x8a5a30);
}

} // namespace

void addMissions(Plan& plan)
{
    for (int i = 0; i < std::ssize(kCards); ++i) {
        // The function keeps only the index, which is enough because kCards lives as long as the
        // program.
        plan.button("res/mission/panel_card_" + std::to_string(i + 1), kCardWidth, kCardHeight,
                    [i](Canvas& c) { card(c, kCards[i]); });
    }
    plan.picture("res/mission/panel_board", kBoardWidth, kBoardHeight, board);
    plan.picture("res/production/production_bg", kRowWidth, kRowHeight, order);
    plan.picture("res/production/production_bg_lock", kRowWidth, kRowHeight, lock);
}

} // namespace art
