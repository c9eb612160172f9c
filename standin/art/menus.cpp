// Pictures that the town's menus, lists and status icons ask for by name.

#include "people.h"

namespace art {

namespace {

// A round bubble over a building: tap me.
void bubble(Canvas& c, const Colour& colour, const char* sign, const Colour& tint)
{
    // The width alone gives the centre for both axes, so the circle sits in the square at the top
    // and the extra height is left for the tip. At 52 by 58, m is 26, the circle reaches from 3 to
    // 49, and the tip runs from 46 down to 57.
    double m = c.width() / 2.0;
    c.outline(1.8);
    c.oval(m, m, m - 3, m - 3, colour);
    c.poly({{m - 6, c.width() - 6.0}, {m + 6, c.width() - 6.0}, {m, c.height() - 1.0}}, colour);
    // This second, slightly smaller disc hides the seam where the outlined tip overlaps the
    // outlined circle. At width 52 its radius is 22, and the tip's upper corners lie only about 21
    // from the centre. It must come after the tip.
    c.ovalPath(m, m, m - 4, m - 4);
    c.fill(colour);
    c.ovalPath(m, m, m - 7, m - 7);
    c.fill(Colour(0xffffff, 0.92));
    icon(c, sign, m, m, c.width() * 0.66, tint);
}

// The drawing happens much later, in Plan::run, so everything is captured by copy, the tint too.
// For the sign only the pointer is copied: pass text that lives as long as the program, such as a
// literal.
Draw plainIcon(const char* sign, double side, const Colour& tint = 0xe8574f)
{
    return [=](Canvas& c) { icon(c, sign, c.width() / 2.0, c.height() / 2.0, side, tint); };
}

void listCell(Canvas& c, bool large)
{
    double w = c.width();
    double h = c.height();
    panel(c, 1, 1, w - 2, h - 2, 11, 0xfff6e2);
    // The large cell has a heading strip and a tall foot, the small one only a low foot. At 140 by
    // 130 the heading covers y 9 to 37 and the foot 94 to 125; at 78 by 94 the foot covers 74 to
    // 90.
    if (large) {
        c.boxPath(5, 9, w - 10, 28, 8);
        c.fill(kOrange);
        c.boxPath(5, h - 36, w - 10, 31, 8);
        c.fill(0xffffff);
    } else {
        c.boxPath(4, h - 20, w - 8, 16, 6);
        c.fill(0xffffff);
    }
    // Both radii come from the width, so the patch of ground stays twice as wide as high in either
    // cell: 56 by 28 in the large one.
    c.ovalPath(w / 2, h * (large ? 0.52 : 0.5), w * 0.4, w * 0.2);
    c.fill(Colour(0xa9d977, 0.55));
}

void addStatus(Plan& plan)
{
    const struct
    {
        const char* name;
        Colour colour;
        const char* sign;
        Colour tint;
    } icons[] = {
        {"status_money_a", kYellow, "coins", kYellow},    {"status_clean_a", 0x8fd3f5, "broom", kYellow},
        {"status_repair_a", kRed, "wrench", kRed},        {"status_stamina_a", kPink, "potion", kRed},
        {"status_stamina_b", kOrange, "potion", kOrange}, {"status_ticket01_a", kPurple, "ticket", kPink},
        {"status_ticket02_a", kBlue, "ticket", kBlue},
    };
    // The table is local and gone by the time the pictures are drawn, so each function keeps its
    // own copy of the entry. The texts inside are literals and outlive it.
    for (const auto& entry : icons) {
        plan.picture(std::string("res/mainmenu/") + entry.name, 52, 58,
                     [entry](Canvas& c) { bubble(c, entry.colour, entry.sign, entry.tint); });
    }
    plan.picture("res/mainmenu/status_icon", 132, 34, [](Canvas& c) {
        c.boxPath(14, 4, 116, 26, 13);
        c.fill(Colour(0x4a3340, 0.72));
        icon(c, "people", 17, 17, 32);
    });
}

void addThings(Plan& plan)
{
    plan.picture("res/mainmenu/big_crystal", 72, 72, plainIcon("crystal", 70, kPink));
    plan.picture("res/mainmenu/bldlist_coin", 64, 64, plainIcon("coin", 63));
    const char* names[] = {"red", "blue", "green", "yellow", "purple", "gray"};
    // Name and colour are paired by index alone. Reordering the names or kPieces changes which
    // picture gets which colour, and kPieces needs at least as many entries as there are names
    // here.
    for (int i = 0; i < 6; ++i) {
        plan.picture(std::string("res/mainmenu/cristal_peace_") + names[i], 64, 64,
                     plainIcon("shard", 62, kPieces[i]));
    }
    plan.picture("res/premium/icon_recyclepoint", 64, 64, plainIcon("point", 62));
    plan.picture("res/mission/icon_services", 64, 64, plainIcon("medal", 62, kYellow));
    const std::pair<const char*, const char*> badges[] = {{"tk_event_icon", "flag"},
                                                          {"tk_event_mini_icon", "flag"},
                                                          {"tk_raid_icon", "imp"},
                                                          {"tk_raid_mini_icon", "imp"}};
    for (const auto& [name, sign] : badges) {
        // The size follows from the name: "tk_raid_mini_icon" contains "mini" and becomes 28 wide,
        // "tk_raid_icon" becomes 56. The function needs the sign as a new variable because C++17
        // can't capture a structured binding directly.
        int side = std::string(name).find("mini") == std::string::npos ? 56 : 28;
        plan.picture(std::string("res/mainmenu/") + name, side, side, [sign = sign, side](Canvas& c) {
            c.outline(side > 30 ? 2 : 1.2);
            c.oval(side / 2.0, side / 2.0, side / 2.0 - 2, side / 2.0 - 2, kYellow);
            icon(c, sign, side / 2.0, side / 2.0, side * 0.68, kPink);
        });
    }
}

void addLists(Plan& plan)
{
    plan.picture("res/mainmenu/small_list_state", 78, 94, [](Canvas& c) { listCell(c, false); });
    plan.picture("res/mainmenu/big_list_state", 140, 130, [](Canvas& c) { listCell(c, true); });
    plan.picture("res/mainmenu/list_color_bg", 40, 18,
                 [](Canvas& c) { panel(c, 0, 0, 40, 18, 8, 0xffe1ea); });
    plan.picture("res/mainmenu/list_level_bg", 40, 18,
                 [](Canvas& c) { panel(c, 0, 0, 40, 18, 8, 0xfff0b5); });
    plan.picture("res/mainmenu/key", 140, 130, [](Canvas& c) {
        c.boxPath(2, 2, 136, 126, 11);
        c.fill(Colour(0x5a4a50, 0.55));
        icon(c, "lock", 70, 62, 58);
    });
    plan.picture("res/mainmenu/bg_used", 140, 130, [](Canvas& c) {
        c.boxPath(2, 2, 136, 126, 11);
        c.fill(Colour(0x5a4a50, 0.4));
        icon(c, "stamp", 70, 62, 62);
    });
    // Nothing is drawn, but the job still writes an 8 by 8 file, so asking for the name finds a
    // picture.
    plan.picture("res/mainmenu/clear", 8, 8, [](Canvas&) {});
    plan.picture("res/mainmenu/new_arrivals2", 48, 22, [](Canvas& c) {
        c.box(1, 1, 46, 20, 9, kRed);
        c.text("NEW", 24, 11, 13, 0xffffff);
    });
}

void addButtons(Plan& plan)
{
    plan.picture("res/mainmenu/btn_back", 64, 64, [](Canvas& c) {
        face(c, 3, 2, 58, 58, 18, kGreen);
        icon(c, "home", 32, 28, 41);
    });
    plan.picture("res/mainmenu/btn_peke", 64, 64, iconButton(64, kRed, "cross"));
    for (const char* letter : {"a", "b"}) {
        // Both letters look the same, so the drawing captures nothing; only the file names differ.
        plan.picture(std::string("res/mainmenu/btn_") + letter + "_off_off", 62, 44, [](Canvas& c) {
            face(c, 0, 0, 62, 44, 20, kGrey);
            icon(c, "lock", 48, 29, 20);
        });
    }
    // Plan::button adds a second picture with "_on" for the pressed look. The entries made with
    // plan.picture above have no such twin.
    plan.button("res/mainmenu/switch01", 64, 64, iconButton(64, kBlue, "hand"));
    plan.button("res/mainmenu/switch02", 64, 64, iconButton(64, kOrange, "ruler"));
    plan.button("res/mainmenu/icon_share", 64, 64, iconButton(64, kPink, "heart"));
    plan.button("res/mainmenu/icon_sharestop", 64, 64, [](Canvas& c) {
        face(c, 1, 1, 62, 62, 19, kGrey);
        icon(c, "friends", 32, 30, 40);
        icon(c, "stop", 46, 44, 24);
    });
    plan.picture("res/mainmenu/tutorial_arrow", 64, 78, [](Canvas& c) {
        c.outline(2.4);
        c.shape("M20 4 Q32 0 44 4 L44 36 L60 36 L34 74 Q32 77 30 74 L4 36 L20 36 Z", kRed);
        c.path("M24 7 L30 6 L30 40 L14 40 L24 40 Z");
        c.fill(Colour(0xffffff, 0.45));
    });
}

void addFlags(Plan& plan)
{
    for (bool start : {true, false}) {
        plan.picture(start ? "res/flag_start" : "res/flag_end", 72, 96, [start](Canvas& c) {
            // Painted from back to front: shadow, pole, cloth, knob. The cloth starts at x 38,
            // just where the pole ends, and the knob at 35.5 is centred on the pole.
            shadow(c, 36, 84, 24, 10, 0.45);
            c.outline(1.8);
            c.box(33, 10, 5, 76, 2.5, 0xfff3dc);
            c.shape("M38 12 Q50 6 68 16 L68 46 Q50 36 38 42 Z", start ? kBlue : kRed);
            icon(c, start ? "road" : "flag", 53, 27, 18, kYellow);
            c.oval(35.5, 9, 4, 4, kYellow);
        });
    }
    plan.picture("res/flag_arrow", 72, 150, [](Canvas& c) {
        c.outline(2.2);
        c.shape("M26 4 L46 4 L46 22 L60 22 L36 48 L12 22 L26 22 Z", kOrange);
        c.path("M29 7 L35 7 L35 25 L20 25 L29 25 Z");
        c.fill(Colour(0xffffff, 0.5));
    });
    // Repeats in both directions.
    plan.picture("res/loading_bg", 256, 256, [](Canvas& c) {
        c.boxPath(0, 0, 256, 256, 0);
        c.fill(0xffe7b8);
        const char* signs[] = {"house", "tree", "shop", "flower"};
        // Two by two signs: i % 2 is the column and the whole-number i / 2 the row, so i = 3 lands
        // at (192, 192). Discs of radius 50 stay 14 inside the tile's edges and 28 apart, so the
        // spacing is the same across a seam as within the tile.
        for (int i = 0; i < 4; ++i) {
            double x = i % 2 * 128 + 64.0;
            double y = i / 2 * 128 + 64.0;
            c.ovalPath(x, y, 50, 50);
            c.fill(0xffeec9);
            // The sign is drawn on a layer of its own and then faded as a whole. Fading its parts
            // one by one would let those below show through where they overlap. Each push needs
            // its pop before the next round.
            cairo_push_group(c.cairo());
            icon(c, signs[i], x, y, 52, kPink);
            cairo_pop_group_to_source(c.cairo());
            cairo_paint_with_alpha(c.cairo(), 0.35);
        }
    });
}

} // namespace

void addMenus(Plan& plan)
{
    // The order of these calls matters only if a name is given twice, since Plan keeps the first.
    addStatus(plan);
    addThings(plan);
    addLists(plan);
    addButtons(plan);
    addFlags(plan);
}

} // namespace art
