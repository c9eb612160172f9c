// The pictures that layouts are put together from: frames, panels, plain buttons and the main menu's icons.

#include "look.h"

#include <cmath>

namespace art {

namespace {

// Registers the interface's building blocks with a Plan: addUi calls one adder for each group, and
// each adder passes on resource names, sizes and drawing functions. Things that differ only in
// colour or sign come from tables; a loop appends the entry's name to a common path and gives the
// drawing its own copy of the entry. The small painters at the top read the canvas size, so one
// painter can serve pictures of several sizes. The adders share nothing but the plan.
const Colour kWood{0xc68d55};

// Paints from the outside in: shadow, wooden rim, cream ground and, with a titleHeight above 0, a
// blue title bar. Each layer covers the middle of the one before, so the order matters.
void frame(Canvas& canvas, double titleHeight)
{
    double w = canvas.width();
    double h = canvas.height();
    // Six faint boxes, each 0.8 further in than the next one painted, add up to a soft shadow.
    // Where they all overlap the cover is 1 - 0.93^6, about 0.35; at the rim only one layer of
    // 0.07 is left.
    for (int i = 5; i >= 0; --i) {
        canvas.boxPath(i * 0.8, 2 + i * 0.8, w - i * 1.6, h - 2 - i * 1.6, 24);
        canvas.fill(Colour(0x3a2433, 0.07));
    }
    canvas.box(5, 4, w - 10, h - 11, 20, kWood);
    canvas.boxPath(6.5, 5.5, w - 13, h - 14, 18.5);
    canvas.fillDown(0, h, Colour(0xe9b980), kWood);
    canvas.box(12, 11, w - 24, h - 25, 14, kCream);
    if (titleHeight > 0) {
        canvas.boxPath(13, 12, w - 26, titleHeight, 13);
        canvas.fillDown(8, titleHeight + 8, kBlue.light(0.25), kBlue);
        // Squares off the title bar's lower corners. For titleHeight 36 the rounded box spans 12
        // to 48 and its corners begin to bend at 35; this rectangle fills 34 to 48. The dark line
        // after it takes the last 2 units.
        cairo_rectangle(canvas.cairo(), 13, titleHeight - 2, w - 26, 14);
        canvas.fill(kBlue);
        cairo_rectangle(canvas.cairo(), 13, titleHeight + 10, w - 26, 2);
        canvas.fill(kBlue.dark(0.25));
    }
}

// The tails go first, because the band covers their inner ends: they reach in to x = 20 and the
// band starts at 12. They hang 6 below the band, which ends at 40. Only the width is read from the
// canvas; the heights are fixed for a picture 48 high.
void ribbon(Canvas& canvas)
{
    double w = canvas.width();
    canvas.poly({{1, 14}, {20, 14}, {20, 46}, {1, 46}, {9, 30}}, kOrange.dark(0.18));
    canvas.poly({{w - 1, 14}, {w - 20, 14}, {w - 20, 46}, {w - 1, 46}, {w - 9, 30}}, kOrange.dark(0.18));
    canvas.box(12, 2, w - 24, 38, 7, kOrange);
    canvas.boxPath(13.5, 3.5, w - 27, 35, 6);
    canvas.fillDown(2, 40, Colour(0xffc46e), kOrange);
    canvas.boxPath(17, 6, w - 34, 2.5, 1);
    canvas.fill(Colour(0xffffff, 0.5));
}

// The sign is centred at x = 17 while the dark plate starts at 14, so it hangs over the plate's
// left end. The space to the right of it stays empty.
void statusPlate(Canvas& canvas, const char* sign, const Colour& tint, bool warning)
{
    double w = canvas.width();
    // The red box lies under the dark plate and is 3 higher above and below, so only a glowing rim
    // of it is seen. It has to be painted first.
    if (warning) {
        canvas.boxPath(12, 1, w - 13, 32, 16);
        canvas.fill(Colour(0xff4a3a, 0.85));
    }
    canvas.boxPath(14, 4, w - 16, 26, 13);
    canvas.fill(Colour(warning ? 0x8a2020 : 0x4a3340, 0.72));
    canvas.boxPath(16, 6, w - 20, 9, 6);
    canvas.fill(Colour(0xffffff, 0.12));
    icon(canvas, sign, 17, 17, 32, tint);
}

void arrowButton(Canvas& canvas, bool left)
{
    // The left arrow is the right one mirrored: the origin moves to the right edge and x counts
    // backwards, so in a picture 40 wide x = 8 lands at 32. Without the shift the mirrored arrow
    // would fall outside the canvas.
    Placed turned(canvas, left ? canvas.width() : 0, 0, left ? -1 : 1, 1, 0);
    canvas.outline(1.6);
    canvas.shape("M8 6 Q8 2 13 4 L35 20 Q38 24 35 28 L13 44 Q8 46 8 42 Z", kOrange);
    canvas.path("M11 9 L31 22 L11 22 Z");
    canvas.fill(Colour(0xffffff, 0.35));
}

// name ends the picture's resource name, sign picks the icon, ground colours the button.
struct MenuButton
{
    const char* name;
    const char* sign;
    Colour ground;
    // Rows that give only three values get this red; the medal and the four paint pots bring their
    // own tint.
    Colour tint = 0xe8574f;
};

// Names must differ, since each becomes "res/ui/menu_" plus the name. Signs may repeat: close,
// delete, delete2 and denial all show the cross.
const MenuButton kMenu[] = {
    {"menu", "menu", kOrange},
    {"build", "hammer", kGreen},
    {"storage", "crate", kYellow},
    {"design", "ruler", kPink},
    {"land", "island", kBlue},
    {"option", "gear", kGrey},
    {"premium", "crown", kPurple},
    {"gasha", "capsule", kPink},
    {"news", "megaphone", kBlue},
    {"present", "gift", kYellow},
    {"social", "people", kGreen},
    {"friend", "friends", kYellow},
    {"ranking", "trophy", kBlue},
    {"message", "board", kGreen},
    {"mission", "clipboard", kYellow},
    {"event", "flag", kPink},
    {"raid", "imp", kYellow},
    {"order", "order", kGreen},
    {"grid", "grid", kBlue},
    {"award", "medal", kYellow, 0xf7b64a},
    {"temp", "hand", kBlue},
    {"close", "cross", kRed},
    {"zoom", "lens", kBlue},
    {"design_end", "tick", kGreen},
    {"design_end2", "tick", kGreen},
    {"combine", "puzzle", kYellow},
    {"rotate", "turn", kBlue},
    {"delete", "cross", kRed},
    {"delete2", "cross", kRed},
    {"add", "plus", kGreen},
    {"sell", "purse", kYellow},
    {"coin", "point", kBlue},
    {"store", "store", kYellow},
    {"color", "palette", kPink},
    {"color1", "paint", kCream, kPieces[0]},
    {"color2", "paint", kCream, kPieces[1]},
    {"color3", "paint", kCream, kPieces[2]},
    {"color4", "paint", kCream, kPieces[3]},
    {"return", "home", kGreen},
    {"refuse", "stop", kYellow},
    {"good", "good", kYellow},
    {"question", "question", kYellow},
    {"gift", "gift", kBlue},
    {"accept", "tick", kGreen},
    {"denial", "cross", kRed},
    {"list_build", "hammer", kGreen},
    {"list_storage", "crate", kYellow},
    {"list_temp", "bag", kBlue},
    {"list_large", "lens", kPink},
};

// An icon with its tint. Unlike in MenuButton the tint has no default, so every table names one.
struct Sign
{
    const char* icon;
    Colour tint;
};

// Present box, six of the storage, recommended, then the shop's shelves.
const Sign kTabs[15] = {
    {"gift", kRed},   {"house", kRed},   {"tree", kRed},    {"road", kRed},    {"parts", kRed},
    {"potion", kRed}, {"picture", kRed}, {"star", kYellow}, {"house", kRed},   {"shop", kRed},
    {"public", kRed}, {"factory", kRed}, {"power", kRed},   {"flower", kPink}, {"road", kRed},
};

// The box is 14 higher than the picture, so its lower rounded corners are cut off and the tab
// stands open at the foot. At h = 30 the box ends at 45.5 and its corners bend only from 36.5 on.
void tabFace(Canvas& canvas, const Colour& colour)
{
    double w = canvas.width();
    double h = canvas.height();
    canvas.boxPath(1.5, 1.5, w - 3, h + 14, 9);
    canvas.paintPath(colour);
    canvas.boxPath(3, 3, w - 6, h * 0.4, 7);
    canvas.fill(Colour(0xffffff, 0.35));
}

void addFrames(Plan& plan)
{
    // Both come from the same painter; a title height of 0 leaves the bar out.
    plan.picture("res/ui/frame", 96, 96, [](Canvas& c) { frame(c, 0); });
    plan.picture("res/ui/frame_window", 96, 112, [](Canvas& c) { frame(c, 36); });
    plan.picture("res/ui/title_bar", 96, 48, ribbon);
    const std::pair<const char*, Colour> panels[] = {
        {"cream", 0xfff1d6}, {"white", 0xffffff}, {"blue", 0xd9eefa},
        {"green", 0xdff3cf}, {"pink", 0xffe1ea},  {"yellow", 0xfff0b5},
    };
    for (const auto& [name, colour] : panels) {
        plan.picture(std::string("res/ui/panel_") + name, 48, 48,
                     [colour](Canvas& c) { panel(c, 0, 0, 48, 48, 12, colour); });
    }
    plan.picture("res/ui/panel_dark", 48, 48, [](Canvas& c) {
        c.boxPath(0.5, 0.5, 47, 47, 13);
        c.fill(Colour(0x3a2a38, 0.62));
    });
    // Drawn larger, behind dialogs.
    plan.picture("res/ui/backdrop", 500, 400, [](Canvas& c) {
        c.boxPath(0, 0, 500, 400, 0);
        c.fill(Colour(0x000000, 0.55));
    });
    plan.picture("res/ui/board_shadow", 404, 248, [](Canvas& c) {
        c.boxPath(0, 0, 404, 248, 0);
        c.fill(Colour(0x000000, 0.55));
    });
    plan.picture("res/ui/black", 960, 800, [](Canvas& c) {
        c.boxPath(0, 0, 960, 800, 0);
        c.fill(0x000000);
    });
    plan.picture("res/ui/row", 316, 24, [](Canvas& c) {
        c.boxPath(0, 1, 316, 22, 8);
        c.fill(0xfff1d6);
    });
    plan.picture("res/ui/slot", 96, 88, [](Canvas& c) { panel(c, 0, 0, 96, 88, 12, 0xfff1d6); });
    plan.picture("res/ui/present_panel", 520, 158, [](Canvas& c) {
        panel(c, 0, 0, 520, 158, 14, 0xfff1d6);
        // A round glow behind the present: the white fades to nothing at 66, which is also the
        // oval's radius, so no rim appears.
        c.ovalPath(135, 79, 66, 66);
        c.fillAround(135, 79, 66, 0xffffff, Colour(0xffffff, 0));
    });
    plan.picture("res/ui/title_ribbon", 460, 48, ribbon);
    plan.picture("res/ui/bar_back", 120, 20, [](Canvas& c) {
        c.box(1, 1, 118, 18, 9, 0x6a5060);
        c.boxPath(3, 4, 114, 13, 6);
        c.fill(0x4a3644);
    });
    // The same size as bar_back, and its fill spans the groove's 3 to 117, so that the two match
    // when laid over each other. Change their measures together.
    plan.picture("res/ui/bar_fill", 120, 20, [](Canvas& c) {
        c.boxPath(3, 3, 114, 14, 7);
        c.fillDown(3, 17, Colour(0xc8f08a), kGreen);
        c.boxPath(7, 5, 106, 4, 2);
        c.fill(Colour(0xffffff, 0.5));
    });
    plan.picture("res/ui/check_off", 36, 36, [](Canvas& c) { panel(c, 2, 2, 32, 32, 8, 0xffffff); });
    // Repeats the box of check_off with the same measures, so that switching between the two moves
    // nothing but the tick.
    plan.picture("res/ui/check_on", 36, 36, [](Canvas& c) {
        panel(c, 2, 2, 32, 32, 8, 0xffffff);
        c.stroke("M9 18 L16 26 L29 9", kRed, 5.5);
    });
    plan.picture("res/ui/strip_bg", 64, 64, [](Canvas& c) {
        c.box(1, 1, 62, 62, 14, kWood);
        c.boxPath(5, 5, 54, 54, 10);
        c.fill(0xfbe8c8);
    });
    plan.picture("res/ui/list_bg", 64, 64, [](Canvas& c) {
        c.boxPath(0, 0, 64, 64, 0);
        c.fillDown(0, 64, Colour(0xfdf0d5), Colour(0xf8e2bb));
    });
}

// What can be pressed goes through plan.button, still pictures through plan.picture.
void addButtons(Plan& plan)
{
    const std::pair<const char*, Colour> colours[] = {
        {"green", kGreen},   {"blue", kBlue}, {"red", kRed},
        {"orange", kOrange}, {"pink", kPink}, {"grey", kGrey},
    };
    for (const auto& [name, colour] : colours) {
        plan.button(std::string("res/ui/btn_") + name, 120, 44,
                    [colour](Canvas& c) { face(c, 0, 0, 120, 44, 20, colour); });
    }
    plan.button("res/ui/btn_input", 120, 36, [](Canvas& c) {
        panel(c, 0, 0, 120, 36, 10, 0xffffff);
        cairo_rectangle(c.cairo(), 8, 4, 104, 2);
        c.fill(Colour(0x8a6a4a, 0.18));
    });
    plan.picture("res/ui/tab", 100, 36, [](Canvas& c) { tabFace(c, 0xe8c490); });
    plan.picture("res/ui/tab_on", 100, 36, [](Canvas& c) { tabFace(c, 0xfff3d8); });
    plan.button("res/ui/close", 44, 44, iconButton(44, kRed, "cross"));
    plan.button("res/ui/arrow_left", 40, 48, [](Canvas& c) { arrowButton(c, true); });
    plan.button("res/ui/arrow_right", 40, 48, [](Canvas& c) { arrowButton(c, false); });
    plan.picture("res/ui/arrow_big", 48, 40, [](Canvas& c) { icon(c, "arrow", 24, 20, 42, kOrange); });
    plan.picture("res/ui/arrow_down", 40, 48, [](Canvas& c) {
        // The origin moves to the middle of the 40 by 48 picture before the quarter turn, and the
        // icon is drawn around 0, 0; so it turns on the spot.
        Placed turned(c, 20, 24, 1, 90);
        icon(c, "arrow", 0, 0, 42, kOrange);
    });
    plan.button("res/ui/plus", 28, 28, iconButton(28, kGreen, "plus"));
    plan.button("res/ui/help", 40, 40, [](Canvas& c) { icon(c, "question", 20, 20, 40); });
}

void addMainMenu(Plan& plan)
{
    for (const MenuButton& button : kMenu) {
        // The drawing keeps a copy of the table row. The icon's middle is at 28, a little above
        // the middle of the face at 2 + 29 = 31.
        plan.button(std::string("res/ui/menu_") + button.name, 64, 64, [button](Canvas& c) {
            face(c, 3, 2, 58, 58, 18, button.ground);
            icon(c, button.sign, 32, 28, 41, button.tint);
        });
    }
    const std::pair<const char*, Sign> plates[] = {
        {"coin", {"coin", kYellow}},
        {"crystal", {"crystal", kPink}},
        {"stamina", {"stamina", kRed}},
        {"electricity", {"bolt", kYellow}},
    };
    for (const auto& [name, sign] : plates) {
        plan.picture(std::string("res/ui/plate_") + name, 132, 34,
                     [sign](Canvas& c) { statusPlate(c, sign.icon, sign.tint, false); });
    }
    // Same size, sign and tint as plate_electricity, so only the ground and the red rim change
    // between them.
    plan.picture("res/ui/plate_electricity_red", 132, 34,
                 [](Canvas& c) { statusPlate(c, "bolt", kYellow, true); });
    plan.picture("res/ui/plate_profile", 200, 60, [](Canvas& c) {
        c.box(2, 2, 196, 55, 14, kWood);
        c.boxPath(5, 5, 190, 49, 11);
        c.fill(kCream);
        panel(c, 4, 4, 52, 52, 10, 0xd9eefa);
    });
    plan.picture("res/ui/badge_new", 28, 28, [](Canvas& c) { icon(c, "alert", 14, 14, 28); });
    plan.picture("res/ui/badge_count", 28, 28, [](Canvas& c) {
        c.outline(1.5);
        c.oval(14, 14, 12, 12, kRed);
    });
    // The index in kTabs is the number in the resource name, so the order of that table must not
    // change. The 15 has to agree with the table's length; each entry gives a small and a big tab.
    for (int i = 0; i < 15; ++i) {
        Sign sign = kTabs[i];
        plan.picture("res/ui/tab_" + std::to_string(i), 40, 30, [sign](Canvas& c) {
            tabFace(c, 0xfbe8c8);
            icon(c, sign.icon, 20, 16, 24, sign.tint);
        });
        plan.picture("res/ui/tab_big_" + std::to_string(i), 48, 44, [sign](Canvas& c) {
            tabFace(c, 0xfbe8c8);
            icon(c, sign.icon, 24, 23, 34, sign.tint);
        });
    }
}

void addDecoration(Plan& plan)
{
    plan.picture("res/ui/kira", 48, 48, [](Canvas& c) {
        c.ovalPath(24, 24, 22, 22);
        c.fillAround(24, 24, 22, Colour(0xfff3a0, 0.8), Colour(0xfff3a0, 0));
        c.path("M24 2 Q26 22 46 24 Q26 26 24 46 Q22 26 2 24 Q22 22 24 2 Z");
        c.fill(0xffffff);
    });
    plan.picture("res/ui/rays", 360, 360, [](Canvas& c) {
        // Twelve rays, 30 degrees apart, fill the circle. A ray is about 14 degrees wide and so
        // leaves a gap of about 16 to the next. Its far corners lie about 179.4 from the middle,
        // just within the 180 the picture offers at any turn.
        for (int i = 0; i < 12; ++i) {
            Placed turned(c, 180, 180, 1, i * 30);
            c.polyPath({{0, 0}, {178, -22}, {178, 22}});
            c.fillAround(0, 0, 178, Colour(0xfff0a0, 0.75), Colour(0xfff0a0, 0));
        }
    });
    plan.picture("res/ui/star", 24, 24, [](Canvas& c) { icon(c, "star", 12, 12, 23, kYellow); });
    plan.picture("res/ui/star_off", 24, 24, [](Canvas& c) { icon(c, "star", 12, 12, 23, 0xc9bfae); });
    plan.picture("res/ui/site", 216, 150, [](Canvas& c) {
        // Painted from the ground up: the brown rim 4 below the grass, then the water, its gleam
        // and the plants. Each oval lies on the ones before it.
        c.outline(2);
        c.oval(108, 92, 100, 50, 0x9c8a52);
        c.oval(108, 88, 98, 48, 0x8fcf62);
        c.oval(108, 90, 74, 33, 0x5fb4dd);
        c.ovalPath(98, 84, 52, 19);
        c.fill(Colour(0xffffff, 0.25));
        c.oval(140, 98, 12, 6, 0x6cba52);
        icon(c, "flower", 140, 92, 14, kPink);
        for (int i = 0; i < 4; ++i) {
            c.stroke("M28 92 Q26 66 20 54 M34 90 Q34 62 36 48 M40 92 Q44 72 50 60", 0x5aa944, 3);
        }
        c.oval(184, 72, 14, 9, 0xb4b8b4);
        c.oval(172, 78, 9, 6, 0xc9cdc9);
    });
    // The first word ends the resource name and the second names the icon; they can differ, as
    // with time and clock.
    const std::pair<const char*, Sign> small[] = {
        {"coin", {"coin", kRed}},      {"crystal", {"crystal", kPink}}, {"stamina", {"stamina", kRed}},
        {"time", {"clock", kRed}},     {"people", {"people", kRed}},    {"point", {"point", kRed}},
        {"medal", {"medal", kYellow}}, {"heart", {"heart", kRed}},      {"talk", {"talk", kRed}},
        {"star", {"star", kYellow}},
    };
    for (const auto& [name, sign] : small) {
        plan.picture(std::string("res/ui/icon_") + name, 32, 32,
                     [sign](Canvas& c) { icon(c, sign.icon, 16, 16, 31, sign.tint); });
    }
}

// What the premium menu offers.
void addServices(Plan& plan)
{
    const std::pair<const char*, Sign> services[] = {{"harvest", {"coins", kYellow}},
                                                     {"storage", {"crate", kOrange}},
                                                     {"trade", {"point", kGreen}},
                                                     {"extension", {"store", kOrange}}};
    for (const auto& [name, sign] : services) {
        // The pale disc goes under the sign and stays slightly see-through.
        plan.picture(std::string("res/ui/service_") + name, 64, 64, [sign](Canvas& c) {
            c.ovalPath(32, 32, 31, 31);
            c.fill(Colour(0xffffff, 0.85));
            icon(c, sign.icon, 32, 32, 46, sign.tint);
        });
    }
}

// The packs of the crystal shop: the more in it, the higher the heap.
void addCrystalHeaps(Plan& plan)
{
    // The crystal's middle within the 110 by 88 picture, and its turn in degrees.
    struct Crystal
    {
        double x, y, tilt;
    };
    // Ordered by importance: a pack of n crystals uses the first n places, so the first entry is
    // in each pack and lies in front.
    static constexpr Crystal kHeap[] = {
        {55, 58, 0},  {35, 61, -24}, {76, 61, 24}, {55, 36, 8},   {20, 66, -50}, {91, 66, 50}, {38, 41, -14},
        {72, 41, 18}, {55, 19, -6},  {64, 64, 12}, {46, 66, -10}, {27, 49, -34}, {84, 50, 36}};
    // Crystals in each pack. No number may exceed the 13 places of kHeap. A further entry adds a
    // picture by itself, because the loop asks for the array's size.
    static constexpr int kCrystals[] = {1, 3, 4, 6, 9, 13};
    for (int pack = 0; pack < int(std::size(kCrystals)); ++pack) {
        plan.picture("res/ui/crystals_" + std::to_string(pack + 1), 110, 88, [pack](Canvas& c) {
            // i is lowered before the body runs: a pack of 3 draws places 2, 1, 0.
            for (int i = kCrystals[pack]; i-- > 0;) { // the ones in front last
                const Placed one(c, kHeap[i].x, kHeap[i].y, 1, kHeap[i].tilt);
                // The single crystal is drawn larger to fill its picture. In the heaps i % 3
                // lightens by 0, 0.12 or 0.24, so that neighbours stand apart.
                icon(c, "crystal", 0, 0, pack == 0 ? 56 : 42, kPink.light(i % 3 * 0.12));
            }
        });
    }
}

} // namespace

void addUi(Plan& plan)
{
    addCrystalHeaps(plan);
    addServices(plan);
    addFrames(plan);
    addButtons(plan);
    addMainMenu(plan);
    addDecoration(plan);
}

} // namespace art
