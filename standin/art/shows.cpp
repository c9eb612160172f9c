// Staged animations: confetti, the busy sign, starts of events and raids.

#include "people.h"
#include "ssbp.h"

#include <cmath>

namespace art {

namespace {

// --- confetti ----------------------------------------------------------------------------------------

void addConfetti(Plan& plan)
{
    // Piece i is cut from cell i % 6 of this sheet, so the number of colours, the width of 96 and
    // that 6 must change together.
    const Colour papers[] = {kRed, kBlue, kYellow, kGreen, kPink, kPurple};
    plan.picture("res/common/KAMIFUBUKI_sheet", 96, 16, [papers](Canvas& c) {
        c.outline(0);
        for (int i = 0; i < 6; ++i) {
            c.box(i * 16 + 3, 2, 10, 12, 2, papers[i]);
            c.box(i * 16 + 4, 3, 4, 10, 1, papers[i].light(0.4));
        }
    });
    plan.file("res/common/KAMIFUBUKI.ssbp", [] {
        constexpr int frames = 120;
        Ssbp file;
        file.picture("P", "KAMIFUBUKI_sheet");
        file.animation("KAMIFUBUKI/anm01", frames);
        for (uint32_t i = 0; i < 70; ++i) {
            // key() names no part, so each run of keys has to follow the part() it belongs to.
            file.part("paper" + std::to_string(i), "P", i % 6 * 16, 0, 16, 16);
            // Each falls from its own height and starts again at the top, so that the loop shows no joint.
            double x = -460 + 920 * chance(1, i);
            double start = chance(2, i);
            // Whole turns in one fall, odd and even pieces turning opposite ways; a pick of 1
            // gives 720.
            double spin = 360 * (1 + pick(3, i, 3)) * (i % 2 ? 1 : -1);
            // The frame at which the piece reaches the bottom. With start 0.25 it begins at height
            // 150, is at -300 at frame 89, goes back to 300 at frame 90 and reaches 150 again at
            // frame 119. That is 450 units in 89 frames and 150 in 29, so the speed stays nearly
            // even.
            int turn = static_cast<int>((1 - start) * (frames - 1));
            auto height = [](double way) { return 300 - 600 * way; };
            double sway = 30 * (chance(4, i) - 0.5);
            file.key(0, {x, height(start), 0, 1.5});
            file.key(turn, {x + sway, height(1), spin * (1 - start), 1.5});
            // With start near 0 the bottom comes at frame 118 or 119, and a second fall would
            // collide with the closing key or run past the last frame. Such a piece falls just
            // once.
            if (turn + 1 < frames - 1) {
                file.key(turn + 1, {x - sway, height(0), 0, 1.5});
                file.key(frames - 1, {x, height(start), spin * start, 1.5});
            }
        }
        return file.text();
    });
}

// --- busy sign ---------------------------------------------------------------------------------------

void addLoading(Plan& plan)
{
    // The icons sit in cells of 64 pixels, 65 apart, with the plate below them; the parts cut from
    // the sheet rely on the same numbers.
    plan.picture("loading_sheet", 300, 170, [](Canvas& c) {
        c.boxPath(2, 68, 296, 98, 30);
        c.fill(Colour(0x4a3a34, 0.78));
        const char* signs[] = {"house", "shop", "public", "tree"};
        for (int i = 0; i < 4; ++i) {
            icon(c, signs[i], 32 + i * 65, 32, 56);
        }
    });
    plan.file("loading.ssbp", [] {
        Ssbp file;
        file.picture("P", "loading_sheet");
        file.animation("loading/walk", 48);
        file.part("plate", "P", 0, 66, 300, 102);
        file.key(0, {0, 0});
        for (int i = 0; i < 4; ++i) {
            file.part("house" + std::to_string(i), "P", i * 65, 0, 64, 64, 0.5, 0);
            double x = -84 + i * 56;
            // The houses hop in turn, ten frames apart: the last leaves at frame 30, peaks at 35
            // and lands at 40. All are back in their first pose at frame 47, so the loop closes
            // without a jump.
            int hop = i * 10;
            file.key(0, {x, -28, 0, 0.8});
            file.key(hop, {x, -28, 0, 0.8});
            file.key(hop + 5, {x, 2, 0, 0.95});
            file.key(hop + 10, {x, -28, 0, 0.8});
            file.key(47, {x, -28, 0, 0.8});
        }
        return file.text();
    });
}

// --- banners that open an event or a raid ------------------------------------------------------------

struct Opening
{
    const char* folder;
    const char* name;
    const char* words;
    Colour colour;
    int actors[3];
};

const Opening kOpenings[] = {
    {"res/event/", "event_start_00", "EVENT START!", 0xf0708a, {29, 1, 30}},
    {"res/mission/", "raid_m_start_00", "HELP WANTED!", 0x7b5ea8, {5, 1, 6}},
    {"res/mission/", "rare_m_start_00", "RARE RAID!", 0x3f6ab8, {24, 1, 34}},
};

void addOpenings(Plan& plan)
{
    for (const Opening& opening : kOpenings) {
        std::string base = std::string(opening.folder) + opening.name;
        plan.picture(base + "_sheet", 1160, 420, [opening](Canvas& c) {
            // The band, the words and three figures, each in its own part of the sheet.
            c.boxPath(0, 20, 1000, 140, 0);
            c.fillDown(20, 160, opening.colour.light(0.2), opening.colour);
            for (int i = 0; i < 20; ++i) {
                c.polyPath({{i * 50.0, 20}, {i * 50.0 + 25, 20}, {i * 50.0 + 12, 36}});
                c.fill(Colour(0xffffff, 0.6));
                c.polyPath({{i * 50.0, 160}, {i * 50.0 + 25, 160}, {i * 50.0 + 12, 144}});
                c.fill(Colour(0xffffff, 0.6));
            }
            c.text(opening.words, 350, 280, 82, 0xffffff, opening.colour.dark(0.5), 9, 660);
            for (int i = 0; i < 3; ++i) {
                // Each figure stands in the middle of a cell 150 wide: 770 is 695 + 75, and 695 is
                // the left edge from which the actors are cut below.
                figure(c, opening.actors[i], 770 + i * 150, 400, 2.3, i == 2);
            }
        });
        plan.file(base + ".ssbp", [opening] {
            constexpr int frames = 100;
            Ssbp file;
            file.picture("P", std::string(opening.name) + "_sheet");
            file.animation(std::string(opening.name) + "_00/anime_1", frames);
            file.part("band", "P", 0, 0, 1000, 180);
            file.key(0, {1100, 0});
            file.key(10, {0, 0});
            file.key(88, {0, 0});
            file.key(99, {-1100, 0});
            file.part("words", "P", 0, 200, 690, 170);
            // The words stay hidden until the band has stopped at frame 10, then overshoot to 1.2,
            // settle at 1 and swell out of sight by frame 96, just before the band is gone.
            file.key(0, {0, 6, 0, 0.1, 0});
            file.key(12, {0, 6, 0, 0.1, 0});
            file.key(20, {0, 6, -4, 1.2, 255});
            file.key(26, {0, 6, 0, 1, 255});
            file.key(86, {0, 6, 0, 1.05, 255});
            file.key(96, {0, 6, 0, 1.6, 0});
            // They dance on the band, small enough to leave the figures at the top in sight.
            constexpr double kSize = 0.62, kGround = 64;
            const double places[] = {-330, 0, 330};
            for (int i = 0; i < 3; ++i) {
                file.part("actor" + std::to_string(i), "P", 695 + i * 150, 210, 150, 200, 0.5, 0);
                double x = places[i];
                file.key(0, {x, -620, 0, kSize});
                file.key(18 + i * 5, {x, -620, 0, kSize});
                for (int hop = 0; hop < 4; ++hop) {
                    // Each actor runs five frames behind the one before, and the tilt changes
                    // sides with every hop. The third lands last, at 34 + 10 + 36 = 80, in time to
                    // leave by the top at 99; with six hops it would land at 104, past the end.
                    file.key(28 + i * 5 + hop * 12, {x, kGround + 18, hop % 2 ? 5.0 : -5.0, kSize});
                    file.key(34 + i * 5 + hop * 12, {x, kGround, 0, kSize});
                }
                file.key(99, {x, 640, 0, kSize});
            }
            return file.text();
        });
    }
}

} // namespace

void addShows(Plan& plan)
{
    addConfetti(plan);
    addLoading(plan);
    addOpenings(plan);
}

} // namespace art
