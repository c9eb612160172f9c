// Troublemakers at the city hall, and the cart that brings an order.

#include "people.h"
#include "ssbp.h"

#include <functional>

namespace art {

namespace {

// A sheet holds the troublemaker, what he makes trouble with (three pieces) and a puff of smoke.
constexpr int kSheetWidth = 460, kSheetHeight = 240;
// The sheet is cut into cells: the actor at (0, 0), the smoke right of him at (230, 0) and the
// three pieces in a row under the smoke, from x 230 to 410 at y 150. Both the painting in
// addTrouble and the parts cut out in Scene reckon with these sizes, so a change here moves both,
// but it must still fit into 460 by 240.
constexpr int kActorWidth = 230, kActorHeight = 220, kPiece = 60, kPuff = 150;
constexpr double kRoof = 52; // of the city hall above its middle

// Four soft discs overlap into one cloud. With their offsets they reach at most 66 from the
// middle, which keeps them inside the half cell of 75.
void puff(Canvas& c, double x, double y)
{
    for (auto [dx, dy, r] :
         {std::array{-26.0, 14.0, 40.0}, {24.0, 16.0, 42.0}, {0.0, -16.0, 44.0}, {-4.0, 24.0, 34.0}}) {
        c.ovalPath(x + dx, y + dy, r, r);
        c.fillAround(x + dx, y + dy, r, Colour(0xffffff, 0.95), Colour(0xefe6f2, 0));
    }
}

// The drops reach 22 to the sides and 17 up, so the blot stays within the 60 pixel cell of a piece
// when painted at its middle.
void splat(Canvas& c, double x, double y, const Colour& colour)
{
    c.oval(x, y, 15, 12, colour);
    for (auto [dx, dy, r] :
         {std::array{-17.0, 8.0, 5.0}, {16.0, 10.0, 6.0}, {-12.0, -13.0, 4.0}, {14.0, -12.0, 4.5}}) {
        c.oval(x + dx, y + dy, r, r, colour);
    }
    c.ovalPath(x - 5, y - 4, 4, 3);
    c.fill(Colour(0xffffff, 0.6));
}

// The blue shade is shifted to the lower right, yet small enough to stay inside the ball, so it
// needs no clipping.
void snowball(Canvas& c, double x, double y, double r)
{
    c.oval(x, y, r, r, 0xf6fbff);
    c.ovalPath(x + r * 0.2, y + r * 0.35, r * 0.66, r * 0.5);
    c.fill(Colour(0x9fc4e8, 0.35));
}

// The paths are written around (0, 0), because `turned` moves and turns the canvas for as long as
// it is in scope. The stem reaches 24 from the middle, so the leaf fits its cell at any angle.
void leaf(Canvas& c, double x, double y, const Colour& colour, double degrees)
{
    Placed turned(c, x, y, 1, degrees);
    c.shape("M0 -20 Q20 -4 0 20 Q-20 -4 0 -20 Z", colour);
    c.stroke("M0 -14 L0 24 M0 0 L8 -7 M0 6 L-8 -1", colour.dark(0.35), 1.8);
}

// A thundercloud that sleeps on its side, its lightning still under its arm.
void drawCloud(Canvas& c)
{
    // The coordinates are places in the actor's cell, not offsets. The lightning comes first, so
    // that the body painted after it covers its upper end.
    const Colour dark{0x8d93b8}, light{0xb9bfdc};
    c.outline(2.4);
    c.shape("M150 168 L186 168 L172 186 L194 186 L154 222 L164 196 L146 196 Z", kYellow);
    c.shape(
        "M38 176 C-2 172 2 116 42 118 C36 74 92 58 112 86 C134 50 194 66 190 110 C230 108 236 172 190 176 Z",
        dark);
    // The lighter belly gets no outline, or a second contour would show inside the cloud. The
    // outline comes back for the face and the nightcap.
    c.outline(0);
    c.path(
        "M46 168 C16 164 18 124 50 128 C48 88 94 76 112 100 C132 70 180 82 176 118 C206 118 212 152 190 160 "
        "Q120 176 46 168 Z");
    c.fill(light);
    c.outline(2);
    c.stroke("M70 134 Q79 142 88 134 M124 134 Q133 142 142 134", 0x3a3455, 4);
    c.oval(106, 152, 8, 10, 0x5a4a7a);
    for (double x : {62.0, 150.0}) {
        c.ovalPath(x, 148, 9, 5.5);
        c.fill(Colour(0xf58ab0, 0.55));
    }
    c.shape("M150 142 Q164 148 160 164 Q146 164 150 142 Z", 0xbfe5ff); // a bubble of sleep
    c.shape("M84 78 L96 52 L112 72 Z", kPurple);                       // its nightcap
    c.oval(98, 50, 7, 7, 0xffffff);
}

void drawLetterZ(Canvas& c, double x, double y, double size)
{
    c.text("Z", x, y, size, 0xffffff, 0x5a5a8a, 4);
}

// Places the figure at the middle of the actor's cell, 8 above its lower edge: (115, 212).
void drawMaker(Canvas& c, int id)
{
    figure(c, id, kActorWidth / 2.0, kActorHeight - 8, 2.2);
}

// What differs from one kind of raid to another. The two functions paint the sheet, with `piece`
// running from 0 to 2 and x, y as the middle of its cell; `stays` chooses between two sets of
// movements in Scene.
struct Trouble
{
    std::function<void(Canvas&)> maker;
    std::function<void(Canvas&, int piece, double x, double y)> piece;
    bool stays = false; // on the city hall; the others jump down and walk
};

// The kinds repeat every four types: type 5 throws paint like type 1, while 4 and 8 fall to the
// leaves of the default case. The maker's id is captured by value, since the function returned is
// called after this one has ended. The cloud of case 3 paints itself and takes no notice of the
// maker.
Trouble troubleOf(int type, int maker)
{
    const auto person = [maker](Canvas& c) { drawMaker(c, maker); };
    switch (type % 4) {
    case 1:
        return {person, [](Canvas& c, int i, double x, double y) {
                    const Colour paints[] = {kGreen, kPink, kOrange};
                    splat(c, x, y, paints[i]);
                }};
    case 2:
        // Radii of 14, 19 and 24, all below the half cell of 30.
        return {person, [](Canvas& c, int i, double x, double y) { snowball(c, x, y, 14 + i * 5); }};
    case 3:
        return {drawCloud, [](Canvas& c, int i, double x, double y) { drawLetterZ(c, x, y, 24 + i * 9); },
                true};
    default:
        return {person, [](Canvas& c, int i, double x, double y) {
                    const Colour leaves[] = {kOrange, 0xd8433a, kYellow};
                    // The three leaves are turned by -40, 10 and 60 degrees.
                    leaf(c, x, y, leaves[i], i * 50 - 40);
                }};
    }
}

// --- how they come, stay and go ------------------------------------------------------------------------

class Scene
{
public:
    // All parts are cut from the one picture entered here as "P", and every animation of the scene
    // goes into the same file.
    Scene(const std::string& picture, bool stays) : m_stays(stays) { m_file.picture("P", picture); }

    // Must come before the parts of an animation, and each part before its keys: a key names no
    // part, so it belongs to the part added last.
    void begin(const std::string& name, int frames) { m_file.animation(name, frames); }
    void actor() { m_file.part("maker", "P", 0, 0, kActorWidth, kActorHeight, 0.5, 0); }
    void key(int frame, const Pose& pose) { m_file.key(frame, pose); }
    // Hidden until `from`, at its thickest five frames later and gone after twenty. The animation
    // must therefore be longer than from + 20 frames: in leaves() the last key falls on 58 of 60.
    void smoke(int from, double height)
    {
        m_file.part("smoke", "P", kActorWidth, 0, kPuff, kPuff);
        m_file.key(0, {0, height, 0, 0.3, 0});
        // Repeats the pose of frame 0 to hold the smoke small and hidden. Without it the smoke
        // would start to grow at once.
        m_file.key(from, {0, height, 0, 0.3, 0});
        m_file.key(from + 5, {0, height + 20, 20, 1.6, 255});
        m_file.key(from + 20, {0, height + 60, 50, 2.2, 0});
    }
    // Thrown about one after the other; letters of sleep just rise.
    void pieces(int frames, double height)
    {
        // The pieces start a fifth of the animation apart and end an eighth apart. With 75 frames
        // they start at 0, 15 and 30, reach the top at 28, 40 and 52 and end at 56, 65 and 74, the
        // last frame.
        for (int i = 0; i < 3; ++i) {
            m_file.part("piece" + std::to_string(i), "P", kActorWidth + i * kPiece, kPuff, kPiece, kPiece);
            // Thrown pieces land at -120, 0 and 120; the letters rise side by side at 50, 66 and
            // 82.
            const double x = m_stays ? 50 + i * 16 : (i - 1) * 120.0;
            const int begins = i * frames / 5, ends = frames - 1 - (2 - i) * frames / 8;
            const double top = height + (m_stays ? 150 : 190);
            m_file.key(0, {0, height + 90, 0, 0.3, 0});
            // One frame later than `begins`, because piece 0 begins at 0, where the key above
            // already stands.
            m_file.key(begins + 1, {m_stays ? 40.0 : 0, height + 90, 0, 0.4, 0});
            m_file.key((begins + ends) / 2,
                       {(x + (m_stays ? 40 : 0)) / 2 + 8, top, m_stays ? 8.0 : 160.0, 1, 255});
            // Thrown pieces come down to `height`, turned almost once round, while letters climb
            // 50 further. Both have faded out here, so nothing vanishes with a jump.
            m_file.key(ends, {x, m_stays ? top + 50 : height, m_stays ? -8.0 : 320.0, 1, 0});
        }
    }
    // A thrower drops straight down and lands at frame 18, the cloud drifts in from the side until
    // 34. The smoke starts two frames before either of them arrives, so that it is already
    // swelling at the landing.
    void comes(const std::string& name)
    {
        begin(name, 75);
        actor();
        key(0, {m_stays ? 260.0 : 0, kRoof + 420, 0, 0.8, 255});
        key(m_stays ? 34 : 18, {0, kRoof, 0, 1, 255});
        for (int i = 0; i < 4; ++i) {
            // Four hops of eight frames each. A thrower tilts to -8 and 8 degrees in turn, the
            // cloud hardly stirs.
            key(40 + i * 8, {0, kRoof + (m_stays ? 3 : 18), m_stays ? 2.0 : i % 2 ? 8.0 : -8.0});
            key(44 + i * 8, {0, kRoof});
        }
        // Ends on the roof in the upright pose with which rests() begins, so the change to the
        // loop doesn't show.
        key(74, {0, kRoof});
        smoke(m_stays ? 32 : 16, kRoof);
        pieces(75, kRoof);
    }
    // Made to be repeated: the actor has the same pose at frames 0 and 59, and the pieces are
    // hidden at both ends. In between a thrower leans to one side and then the other, while the
    // cloud swells by a twentieth as it breathes.
    void rests(const std::string& name)
    {
        begin(name, 60);
        actor();
        for (int i = 0; i < 2; ++i) {
            key(i * 30, {0, kRoof, 0, 1});
            key(i * 30 + 15, {0, kRoof + (m_stays ? 2 : 12),
                              m_stays ? 0
                              : i     ? 6.0
                                      : -6.0,
                              m_stays ? 1.05 : 1});
        }
        key(59, {0, kRoof, 0, 1});
        pieces(60, kRoof);
    }
    // He plays another trick, or turns over, and the raid goes on.
    void leaves(const std::string& name)
    {
        // The throwers have jumped down by now and act at height 0; the cloud is still on the
        // roof.
        const double ground = m_stays ? kRoof : 0;
        begin(name, 60);
        actor();
        key(0, {0, ground});
        key(14, {0, ground + 30, m_stays ? -14.0 : -10.0});
        key(26, {0, ground, m_stays ? 14.0 : 10.0});
        key(38, {0, ground + 22, 0});
        // States the full opacity once more, so that a thrower's fading starts here and not
        // earlier. It runs under the smoke, which begins at 38.
        key(48, {0, ground, 0, 1, 255});
        key(59, {0, ground, 0, 1, m_stays ? 255.0 : 0});
        pieces(60, ground);
        smoke(38, ground);
    }
    // Beaten: he tumbles away over the roofs, the cloud floats back to the sky.
    void isBeaten(const std::string& name)
    {
        const double ground = m_stays ? kRoof : 0;
        begin(name, 70);
        actor();
        key(0, {0, ground});
        key(12, {0, ground + 14, 12});
        key(24, {0, ground, -12});
        // Two full turns for a thrower by this frame, shrinking as he flies off to the upper left.
        // The cloud tilts only a little on the same path.
        key(55, {-260, ground + 320, m_stays ? -10.0 : 720.0, 0.6, 255});
        key(69, {-340, ground + 390, m_stays ? -14.0 : 1000.0, 0.35, 0});
        smoke(20, ground);
    }
    // To be called last, once all animations have been added.
    std::string text() const { return m_file.text(); }

private:
    Ssbp m_file;
    bool m_stays;
};

// Enters two things in the plan, the sheet and the animations that cut it up. They find each other
// by name, so the "_sheet" in both must agree. The functions hold copies of what they need, not
// references to locals of this call.
void addTrouble(Plan& plan, int type, int maker)
{
    const std::string name = "city_rm_" + std::to_string(type);
    const Trouble trouble = troubleOf(type, maker);
    plan.picture("res/mission/" + name + "_sheet", kSheetWidth, kSheetHeight, [trouble](Canvas& c) {
        trouble.maker(c);
        puff(c, kActorWidth + kPuff / 2.0, kPuff / 2.0);
        for (int i = 0; i < 3; ++i) {
            // The middles lie at x 260, 320 and 380 and y 180, matching the cells that
            // Scene::pieces() cuts out.
            trouble.piece(c, i, kActorWidth + (i + 0.5) * kPiece, kPuff + kPiece / 2.0);
        }
    });
    plan.file("res/mission/" + name + ".ssbp", [name, stays = trouble.stays] {
        Scene scene(name + "_sheet", stays);
        for (const std::string set : {"city_rm_def", "city_rm_rare"}) {
            const std::string base = set + "/" + set;
            scene.comes(base + "_in");
            scene.rests(base + "_loop");
            // Each set has one way in and one loop but two ways out, the plain one and the one
            // with "_rare" added to the set's name. That makes six animations for a set.
            for (const std::string& way : {base, set + "_rare/" + set + "_rare"}) {
                scene.leaves(way + "_out");
                scene.isBeaten(way + "_out_clear");
            }
        }
        return scene.text();
    });
}

// The cart has a sheet and a file of its own. Its single animation bears the same name and length
// as the way in of the first set in addTrouble.
void addOrderCart(Plan& plan)
{
    plan.picture("res/mission/city_rm_product_1_sheet", 240, 160, [](Canvas& c) {
        figure(c, 12, 44, 150, 1.5, true);
        // Painted before the cart's box, which then covers the lower edge of the icon, so the
        // order seems to lie inside.
        icon(c, "order", 150, 66, 92);
        c.box(84, 104, 140, 14, 6, 0xc98a4b);
        c.stroke("M84 110 L56 100", 0x8a5a30, 6);
        for (double x : {112.0, 196.0}) {
            c.oval(x, 128, 17, 17, 0x8a6a5a);
            c.oval(x, 128, 8, 8, 0xe8c88a);
        }
    });
    plan.file("res/mission/city_rm_product_1.ssbp", [] {
        Ssbp file;
        file.picture("P", "city_rm_product_1_sheet");
        file.animation("city_rm_def/city_rm_def_in", 75);
        file.part("cart", "P", 0, 0, 240, 160, 0.5, 0);
        file.key(0, {380, 150, 0, 1, 0});
        file.key(8, {330, 125, 0, 1, 255});
        // Five steps of seven frames, each 66 to the left and 33 down, which is the slope of a
        // tile's edge. Step 1 gives (264, 92) at frame 15, step 5 gives (0, -40) at frame 43. The
        // tilt changes sides at each step, so the cart rattles.
        for (int i = 1; i <= 5; ++i) {
            file.key(8 + i * 7, {330 - i * 66.0, 125 - i * 33.0, i % 2 ? 2.5 : -2.5});
        }
        // A small bounce of 12 on stopping, then it stands still until the last frame.
        file.key(50, {0, -28});
        file.key(56, {0, -40});
        file.key(74, {0, -40});
        return file.text();
    });
}

} // namespace

// Each raid type gets the maker named by the raids of that type. Rows without a positive generator
// are passed over, and as the search runs on to the end, the last fitting row wins.
void addRaids(Plan& plan)
{
    for (const picojson::value& type : plan.table("master_raid_type")) {
        const int id = number(type, "raid_type_id");
        // Stands when no raid of this type names a maker.
        int maker = 21;
        for (const picojson::value& raid : plan.table("master_raid")) {
            if (number(raid, "raid_type_id") == id && number(raid, "raid_generator_id") > 0) {
                maker = number(raid, "raid_generator_id");
            }
        }
        addTrouble(plan, id, maker);
    }
    // Outside the loop, because its file names hold no type and must be entered once.
    addOrderCart(plan);
}

} // namespace art
