// The numbered pictures of short effects: bursts, sparkles, coins and smoke.

#include "look.h"

#include <cmath>
#include <numbers>

namespace art {

namespace {

// Plans the numbered pictures of short effects. Functions such as burst, rising, fountain and
// floating return a Step, a closure that keeps its colours and counts and paints one moment t;
// working and ring are such painters themselves. addEffects pairs them with folders, sizes and
// picture counts, turns each number into a t and hands the painting to the plan. No step remembers
// the picture before, so scattered values come from chance with fixed seeds and stay the same
// through a series.
constexpr double kTurn = 2 * std::numbers::pi;

// Draws one picture of a series; t runs from 0 to 1.
using Step = std::function<void(Canvas&, double t)>;

// A soft glow with a four-pointed star on top. The star's path reaches 10 units from its middle,
// hence the scale of size / 10; size must stay above 0, as cairo cannot work with a scale of zero.
void sparkle(Canvas& c, double x, double y, double size, const Colour& colour, double strength)
{
    glow(c, x, y, size * 0.8, colour, strength * 0.6);
    Placed placed(c, x, y, size / 10);
    c.path("M0 -10 Q1 -1 10 0 Q1 1 0 10 Q-1 1 -10 0 Q-1 -1 0 -10 Z");
    c.fill(colour.light(0.7).fade(strength));
}

// Rises until 0.15, holds at 1 and falls from 0.6 on: 0.8 gives 0.2 / 0.4 = 0.5. At t = 0 it is 0,
// so whatever is multiplied by it starts out invisible.
double fade(double t)
{
    return t < 0.15 ? t / 0.15 : t > 0.6 ? (1 - t) / 0.4 : 1;
}

// Where a burst has its middle: in that of the picture, or near its lower edge when the game puts the
// picture's foot on the spot. The former are shown large, twice over each other, and add their light.
enum class Seat { middle, foot };

// Stars thrown outwards with a widening ring. Signs that add their light burn to white unless they are dim.
Step burst(const Colour& colour, const char* sign = nullptr, Seat seat = Seat::middle, double signLight = 0.2)
{
    // Copies its arguments, but of sign only the pointer, so the text must outlive the step; the
    // callers pass literals.
    return [=](Canvas& c, double t) {
        // Only the width is asked for, so the canvas has to be square for the middle to be right.
        double m = c.width() / 2.0;
        double y = seat == Seat::foot ? m * 1.5 : m;
        double flat = seat == Seat::foot ? 0.45 : 0.8; // of the stars' ring
        double light = seat == Seat::foot ? 0.5 : 0.4;
        double reach = m * (seat == Seat::foot ? 0.25 + 0.6 * std::sqrt(t) : 0.5 + 0.35 * std::sqrt(t));
        c.ovalPath(m, y, reach, reach * 0.55);
        cairo_set_source_rgba(c.cairo(), colour.r, colour.g, colour.b, fade(t) * 0.7 * light);
        cairo_set_line_width(c.cairo(), 5 * (1 - t) + 0.5);
        cairo_stroke(c.cairo());
        // The second limit is the distance to the lower edge. At 64 pixels with Seat::foot, m is
        // 32 and y is 48, so the radius becomes 16 instead of 22.4 and the glow is not cut off.
        glow(c, m, y, std::min(m * 0.7, 2 * m - y), colour, (1 - t) * 0.6 * light * light);
        for (int i = 0; i < 9; ++i) {
            double angle = i * kTurn / 9 + 0.3;
            // The seed does not depend on t, so each star keeps its own distance, 0.75 to 1.05 of
            // the reach, and flies straight instead of jumping about.
            double r = reach * (0.75 + 0.3 * chance(3, static_cast<uint32_t>(i)));
            sparkle(c, m + std::cos(angle) * r, y + std::sin(angle) * r * flat - t * m * 0.2,
                    m * 0.2 * (1.1 - t * 0.6) * (seat == Seat::foot ? 1 : 0.8), colour, fade(t) * light);
        }
        if (sign) {
            // The group gathers the sign into one layer that is faded as a whole; faded shape by
            // shape, overlapping parts would shine through each other.
            cairo_push_group(c.cairo());
            icon(c, sign, m, m - t * m * 0.35, m * 0.75, colour);
            cairo_pop_group_to_source(c.cairo());
            cairo_paint_with_alpha(c.cairo(), fade(t) * signLight);
        }
    };
}

// Sparkles that rise for ever: the last picture leads back to the first.
Step rising(const Colour& colour, int count)
{
    return [=](Canvas& c, double t) {
        double w = c.width();
        double h = c.height();
        for (int i = 0; i < count; ++i) {
            auto n = static_cast<uint32_t>(i);
            // Each sparkle starts at its own point of the way and wraps round at 1, so t = 0 and t
            // = 1 give the same picture.
            double way = std::fmod(t + chance(11, n), 1.0);
            double x = w * (0.12 + 0.76 * chance(12, n)) + std::sin(way * kTurn + i) * 4;
            double y = h * (0.95 - 0.85 * way);
            // The strength is 0 at both ends of the way, which hides the jump from the top back to
            // the bottom.
            sparkle(c, x, y, 5 + 6 * chance(13, n), colour, std::sin(way * std::numbers::pi));
        }
    };
}

// Coins (or hearts) that spring up and fall.
Step fountain(const char* sign, const Colour& tint, int count)
{
    return [=](Canvas& c, double t) {
        double w = c.width();
        double h = c.height();
        for (int i = 0; i < count; ++i) {
            auto n = static_cast<uint32_t>(i);
            // Each piece starts up to 0.16 of the time late and is done between t = 0.8 and 0.96.
            // Until its start the value is 0 or less and the piece is skipped.
            double way = std::min(1.0, t * 1.25 - chance(21, n) * 0.2);
            if (way <= 0) {
                continue;
            }
            // Spreads the pieces evenly to both sides: with 6 of them on 96 pixels they end
            // between 16 and 80.
            double x = w / 2 + (i - (count - 1) / 2.0) / count * w * 0.8 * way;
            double y = h * 0.78 - h * 0.62 * std::sin(way * 2.4) * (0.75 + 0.25 * chance(22, n));
            cairo_push_group(c.cairo());
            double turn = std::abs(std::cos(way * 7 + i));
            {
                // Coins turn by narrowing, but never below 0.3 of their width. Comparing through
                // string_view compares the letters, not the pointers. The braces end the transform
                // before the group is popped, since cairo saves its state at the push and restores
                // it at the pop.
                Placed spun(c, x, y, sign == std::string_view("coin") ? 0.3 + 0.7 * turn : 1, 1, 0);
                icon(c, sign, 0, 0, w * 0.17, tint);
            }
            cairo_pop_group_to_source(c.cairo());
            cairo_paint_with_alpha(c.cairo(), std::min(1.0, (1 - way) * 4));
        }
    };
}

// A sign that pops up and floats away.
Step floating(const char* sign, const Colour& tint)
{
    return [=](Canvas& c, double t) {
        double m = c.width() / 2.0;
        // Grows from 0.4 to 1.1 of its size by t = 0.25, then settles back to 1 shortly after 0.4,
        // which gives the pop.
        double size = m * 1.1 * (t < 0.25 ? 0.4 + t * 2.8 : 1.1 - 0.1 * std::min(1.0, (t - 0.25) * 6));
        glow(c, m, m, m * 0.9, tint, fade(t) * 0.7);
        cairo_push_group(c.cairo());
        icon(c, sign, m, m + m * 0.2 - t * m * 0.4, size, tint);
        cairo_pop_group_to_source(c.cairo());
        cairo_paint_with_alpha(c.cairo(), fade(t));
        for (int i = 0; i < 4; ++i) {
            sparkle(c, m + std::cos(i * 1.6 + 0.5) * m * 0.75, m + std::sin(i * 1.6 + 0.5) * m * 0.7 - t * 8,
                    m * 0.16, tint, fade(t));
        }
    };
}

void working(Canvas& c, double t)
{
    double m = c.width() / 2.0;
    for (int i = 0; i < 5; ++i) {
        // The puffs are a fifth of the way apart, so the row moves on without a break when the
        // series repeats.
        double way = std::fmod(t + i * 0.2, 1.0);
        double x = m + (i - 2) * m * 0.36;
        glow(c, x, c.height() * (0.86 - way * 0.3), m * (0.16 + way * 0.2), 0xfff6e3, 0.9 * (1 - way));
    }
    // Turns about a point below the icon's middle, so the hammer swings 32 degrees to either side
    // as if held by its handle.
    Placed turned(c, m, m * 1.15, 1, std::sin(t * kTurn) * 32);
    icon(c, "hammer", 0, -m * 0.25, m * 0.8);
}

void ring(Canvas& c, double t)
{
    double w = c.width() / 2.0;
    double h = c.height() / 2.0;
    for (int i = 0; i < 3; ++i) {
        // Three rings a third of the way apart; each has faded to nothing when it starts again
        // from the middle.
        double way = std::fmod(t + i / 3.0, 1.0);
        c.ovalPath(w, h * 1.4, w * 0.95 * way, w * 0.475 * way);
        Colour colour = i == 1 ? kYellow : kPink;
        cairo_set_source_rgba(c.cairo(), colour.r, colour.g, colour.b, 0.9 * (1 - way));
        cairo_set_line_width(c.cairo(), 6);
        cairo_stroke(c.cairo());
    }
    rising(kYellow, 14)(c, t);
}

// Folder and prefix are separate because they can differ: qz_ef_20_coin holds files that begin
// with qz_ef_08_coin_. The number last is itself drawn, so a series has last + 1 pictures.
struct Series
{
    const char* folder; // below res/effect/
    const char* prefix; // of the file names
    int last;
    int width, height;
    bool loops;
    Step step;
};

} // namespace

void addEffects(Plan& plan)
{
    const Series series[] = {
        {"qz_ef_01_put", "qz_ef_01_put_", 14, 96, 96, false, burst(0xfff0a0)},
        {"qz_ef_02_back", "qz_ef_02_back_", 14, 96, 96, false, burst(0xa0e0ff)},
        {"qz_ef_03_sale", "qz_ef_03_sale_", 19, 96, 96, false, burst(0xffd65c, "purse")},
        {"qz_ef_04_point", "qz_ef_04_point_", 19, 96, 96, false, burst(0x9af0b8, "point")},
        {"qz_ef_05_upgrade", "qz_ef_05_upgrade_", 14, 96, 96, false, burst(0xffb0d0, "star")},
        {"qz_ef_06_color", "qz_ef_06_color_", 14, 96, 96, false,
         burst(0xff90c0, "palette", Seat::middle, 0.8)},
        {"qz_ef_07_fix", "qz_ef_07_fix_", 9, 120, 120, true, working},
        {"qz_ef_08_coin", "qz_ef_08_coin_", 24, 96, 96, false, fountain("coin", kYellow, 6)},
        {"qz_ef_08_coin_2", "qz_ef_08_coin_2_", 21, 96, 96, false, fountain("coin", kYellow, 9)},
        {"qz_ef_08_coin_get", "qz_ef_08_coin_get_", 29, 56, 56, true,
         [](Canvas& c, double t) {
             // The width follows the cosine without its sign, so one round shows the coin at full
             // width twice. The 0.25 keeps it from shrinking to a scale of zero.
             Placed spun(c, 28, 28, 0.25 + 0.75 * std::abs(std::cos(t * kTurn)), 1, 0);
             icon(c, "coin", 0, 0, 50);
         }},
        {"qz_ef_09_drop", "qz_ef_09_drop_", 14, 64, 64, false, burst(0xfff0a0, nullptr, Seat::foot)},
        {"qz_ef_10_item", "qz_ef_10_item_", 14, 64, 64, false, burst(0xd8b0ff, nullptr, Seat::foot)},
        {"qz_ef_11_product", "qz_ef_11_product_", 14, 64, 64, false, burst(0xb8f090, nullptr, Seat::foot)},
        {"qz_ef_12_clean", "qz_ef_12_clean_", 14, 64, 64, false, burst(0x90e0ff, nullptr, Seat::foot)},
        {"qz_ef_13_stamina", "qz_ef_13_stamina_", 13, 96, 96, false, floating("stamina", kPink)},
        {"qz_ef_14_crystal", "qz_ef_14_crystal_", 11, 96, 96, false, floating("crystal", kPink)},
        {"qz_ef_15_e_down", "qz_ef_15_e_down_", 13, 96, 96, false, floating("bolt", kBlue)},
        {"qz_ef_15_e_up", "qz_ef_15_e_up_", 13, 96, 96, false, floating("bolt", kYellow)},
        {"qz_ef_16_profit", "qz_ef_16_profit_", 14, 64, 64, false, burst(0xffd65c, nullptr, Seat::foot)},
        {"qz_ef_17_st_up", "qz_ef_17_st_up_", 29, 216, 180, true, rising(0xc8f4ff, 12)},
        {"qz_ef_18_shine", "qz_ef_18_shine_", 29, 216, 180, false, rising(0xfff0a0, 16)},
        {"qz_ef_19_st_up", "qz_ef_19_st_up_", 39, 216, 180, true, rising(0xffb0d8, 16)},
        {"qz_ef_21_st_up", "qz_ef_21_st_up_", 39, 216, 180, true, rising(0xffe080, 18)},
        {"qz_ef_20_coin", "qz_ef_08_coin_", 13, 96, 96, false, floating("coin", kYellow)},
        {"qz_ef_22_heart", "qz_ef_22_heart_", 19, 96, 96, false, fountain("heart", kPink, 5)},
        {"ef_ev_kaisai", "ef_ev_kaisai_", 24, 136, 140, true, ring},
    };
    for (const Series& one : series) {
        for (int i = 0; i <= one.last; ++i) {
            std::string number = std::to_string(i);
            // Numbers are filled up to three digits, 7 becoming 007, so last must stay below 1000.
            std::string name = std::string("res/effect/") + one.folder + "/" + one.prefix +
                               std::string(3 - number.size(), '0') + number;
            // A loop stops one step short of 1, as its next picture is the first again: with last
            // = 9 it runs from 0 to 0.9. Other series show t = 0 twice, and with last = 14 they
            // end at 13 / 14. There last must not be 0, being the divisor.
            double t = one.loops ? static_cast<double>(i) / (one.last + 1)
                                 : static_cast<double>(std::max(i - 1, 0)) / one.last;
            // Takes copies of the step and of t, so the painting does not depend on the local
            // table or the loop.
            plan.picture(name, one.width, one.height, [step = one.step, t](Canvas& c) { step(c, t); });
        }
    }
    const struct
    {
        const char* prefix;
        int last;
        Step step;
    } plain[] = {{"coin_", 14, burst(0xffe080)},
                 {"repair_", 13, burst(0xffb080)},
                 {"get_ticket_", 13, floating("ticket", kPink)}};
    // These names carry the bare number, such as coin_0, without leading zeros or a folder of
    // their own.
    for (const auto& one : plain) {
        for (int i = 0; i <= one.last; ++i) {
            double t = static_cast<double>(std::max(i - 1, 0)) / one.last;
            plan.picture(std::string("res/effect/") + one.prefix + std::to_string(i), 64, 64,
                         [step = one.step, t](Canvas& c) { step(c, t); });
        }
    }
    plan.picture("res/effect/coin_shine", 40, 40, [](Canvas& c) { sparkle(c, 20, 20, 18, 0xffe080, 1); });
}

} // namespace art
