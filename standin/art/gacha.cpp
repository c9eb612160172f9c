// The prize machine and its show, the prize cards, and the buttons that draw.

#include "look.h"
#include "ssbp.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace art {

namespace {

constexpr double kTurn = 2 * std::numbers::pi;
const Colour kCapsules[] = {kRed, kBlue, kGreen, kOrange, kPurple, kPink, kYellow};
// Must equal the number of entries in kCapsules, as it bounds every index into them.
constexpr int kColours = 7;

void twinkle(Canvas& c, double x, double y, double size, const Colour& colour)
{
    glow(c, x, y, size, colour, 0.7);
    // The star is drawn 10 units from middle to tip, so size is its reach in pixels.
    Placed placed(c, x, y, size / 10);
    c.path("M0 -10 Q1 -1 10 0 Q1 1 0 10 Q-1 1 -10 0 Q-1 -1 0 -10 Z");
    c.fill(0xffffff);
}

void rays(Canvas& c, double x, double y, double radius, int count, const Colour& colour, double strength)
{
    for (int i = 0; i < count; ++i) {
        Placed turned(c, x, y, 1, i * 360.0 / count);
        // A quarter of the step to each side, so rays and gaps are equally wide: 16 rays stand
        // 22.5 degrees apart and each spans 11.25.
        double half = std::tan(kTurn / count / 4) * radius;
        c.polyPath({{0, 0}, {radius, -half}, {radius, half}});
        // Fades to nothing at the radius, which hides the straight outer edge of the triangle.
        c.fillAround(0, 0, radius, colour.fade(strength), colour.fade(0));
    }
}

// --- the stage ---------------------------------------------------------------------------------------

struct Mood
{
    // Names the machine's files and its clips, and picks the colours that differ between the two.
    const char* set;
    Colour top, bottom, light, machine;
};
const Mood kMoods[] = {{"gatya_00", 0x3b5fb5, 0x7a9fe8, 0xd8ecff, kPink},
                       {"gatya_01", 0x8a2f86, 0xf08a5a, 0xfff0a0, 0xf7b63a}};

// Drawn at half size and shown at twice.
constexpr int kStageWidth = 740, kStageHeight = 480;

void stage(Canvas& c, const Mood& mood)
{
    constexpr double w = kStageWidth, h = kStageHeight, floor = h * 0.76;
    c.boxPath(0, 0, w, h, 0);
    c.fillDown(0, h, mood.top, mood.bottom);
    rays(c, w / 2, h * 0.48, w * 0.6, 16, mood.light, 0.22);
    glow(c, w / 2, h * 0.45, h * 0.5, mood.light, 0.45);
    for (uint32_t i = 0; i < 34; ++i) {
        double x = w * chance(1, i), y = floor * chance(2, i);
        // Both radii ask for the same random number, which makes the dot a circle.
        c.ovalPath(x, y, 2 + 5 * chance(3, i), 2 + 5 * chance(3, i));
        c.fill(mood.light.fade(0.12 + 0.25 * chance(4, i)));
    }
    // The top of this oval lies at 0.75 of the height, just above the floor line at 0.76 where its
    // shading starts.
    c.ovalPath(w / 2, h * 1.02, w * 0.62, h * 0.27);
    c.fillDown(floor, h, mood.machine.light(0.55), mood.machine.dark(0.1));
    c.ovalPath(w / 2, h * 0.83, w * 0.21, h * 0.055);
    c.fill(Colour(0x3a2433, 0.22));
    // Bunting along the upper edge of what every screen shows.
    for (int side : {-1, 1}) {
        double from = w / 2, top = h * 0.17;
        std::vector<Point> cord;
        for (int i = 0; i <= 9; ++i) {
            double way = i / 9.0;
            // From the middle outward, half a sine wave lets the cord sag by up to 26 and brings
            // it back to its first height at the side.
            cord.push_back({from + side * way * w * 0.5, top + std::sin(way * kTurn / 2) * 26 - 6});
        }
        c.line(cord, 0xffffff, 1.6);
        for (int i = 0; i < 9; ++i) {
            // Ten points make nine flags; each hangs between two neighbours, with its tip 25 below
            // their middle.
            Point a = cord[static_cast<size_t>(i)], b = cord[static_cast<size_t>(i) + 1];
            c.outline(0.8);
            c.poly({a, b, {(a.x + b.x) / 2, (a.y + b.y) / 2 + 25}}, kCapsules[i % kColours]);
        }
    }
}

// --- the machine -------------------------------------------------------------------------------------

// Places on the sheet of a machine.
struct Piece
{
    // The drawing functions and the clips both use these rectangles, so a piece that moves here
    // moves in both. They must neither overlap nor leave the sheet, or parts of one piece would
    // show up with another.
    double x, y, w, h;
};
constexpr Piece kBody{0, 0, 380, 480}, kGlass{380, 0, 300, 300}, kHandle{690, 0, 40, 116};
constexpr Piece kTop{740, 0, 140, 96}, kBottom{740, 100, 140, 96}, kLight{900, 0, 460, 460};
constexpr Piece kStar{690, 210, 60, 60}, kSpark{760, 210, 60, 60}, kTicket{740, 280, 78, 78},
    kCrystal{820, 280, 78, 78};
constexpr int kSheetWidth = 1360, kSheetHeight = 560;

constexpr Piece ball(int colour)
{
    // A ball is 48 wide and the step is 50, which leaves a gap of two pixels. The seventh ends at
    // 732, before the ticket at 740.
    return {384.0 + colour * 50, 310, 48, 48};
}
constexpr Piece capsule(int colour)
{
    // The row starts at 486, below the body's end at 480. Capsules are 70 wide in steps of 72.
    return {4.0 + colour * 72, 486, 70, 70};
}

void drawBody(Canvas& c, const Colour& colour)
{
    c.outline(3);
    // The dome comes first because the body and its collar cover its lower part.
    c.oval(190, 150, 140, 136, 0xdff1fb);
    glow(c, 190, 190, 120, Colour(0xffffff), 0.8);
    c.box(60, 250, 260, 212, 26, colour);
    c.path("R72 300 66 146 16");
    c.fill(Colour(0xffffff, 0.22));
    c.box(50, 262, 280, 30, 12, colour.dark(0.14));
    // The dial on which the handle turns. Its middle at 348 and that of the chute below are what
    // kHandleY and kChuteY are reckoned from.
    c.oval(190, 348, 42, 42, 0xfff3dc);
    c.box(130, 404, 120, 48, 16, 0x5a4450);
    c.boxPath(136, 409, 108, 12, 6);
    c.fill(Colour(0x000000, 0.25));
    icon(c, "star", 98, 346, 42, kYellow);
    icon(c, "star", 282, 346, 42, kYellow);
    c.box(80, 456, 46, 16, 8, colour.dark(0.3));
    c.box(254, 456, 46, 16, 8, colour.dark(0.3));
}

// What shines in front of the balls.
void drawGlass(Canvas& c)
{
    c.path("M36 110 Q56 40 120 26 Q76 60 60 120 Z");
    c.fill(Colour(0xffffff, 0.75));
    c.path("M252 190 Q240 232 204 254 Q250 240 262 196 Z");
    c.fill(Colour(0xffffff, 0.5));
    cairo_save(c.cairo());
    cairo_rectangle(c.cairo(), 0, 0, 300, 258); // the rest of its rim is behind the collar
    cairo_clip(c.cairo());
    // The same oval as the dome, one pixel smaller. The glass hangs with its middle, 150 from its
    // own top and left, on the dome's, so the rims meet.
    c.stroke("O150 150 139 135", kInk, 3);
    cairo_restore(c.cairo());
    c.outline(3);
    c.box(114, 6, 72, 18, 9, 0xffffff);
}

void drawBall(Canvas& c, const Piece& at, const Colour& colour)
{
    // Two pixels smaller than the piece allows, so the outline is not cut off at its edge.
    double x = at.x + at.w / 2, y = at.y + at.h / 2, r = at.w / 2 - 2;
    c.outline(2);
    c.oval(x, y, r, r, colour);
    c.ovalPath(x - r * 0.3, y - r * 0.36, r * 0.32, r * 0.22);
    c.fill(Colour(0xffffff, 0.75));
}

void drawCapsule(Canvas& c, const Piece& at, const Colour& colour)
{
    // The band with its outline is a little over 72 wide; 74 units per piece leave it some room.
    Placed placed(c, at.x + at.w / 2, at.y + at.h / 2, at.w / 74);
    c.outline(2.4);
    c.shape("M-33 0 C-33 -44 33 -44 33 0 Z", colour);
    c.shape("M-33 0 C-33 44 33 44 33 0 Z", 0xffffff);
    c.box(-35, -5, 70, 10, 5, 0xfff3dc);
    c.path("M-24 -10 Q-20 -26 -6 -28 Q-14 -20 -15 -8 Z");
    c.fill(Colour(0xffffff, 0.85));
}

void drawHalves(Canvas& c, const Colour& colour)
{
    c.outline(3);
    {
        // The braces end this placement before the next begins; otherwise the lower half would be
        // shifted by both.
        Placed placed(c, kTop.x, kTop.y);
        c.shape("M6 88 C6 -22 134 -22 134 88 Z", colour);
        c.box(2, 78, 136, 15, 7, 0xfff3dc);
        c.path("M26 64 Q34 32 62 26 Q44 42 42 68 Z");
        c.fill(Colour(0xffffff, 0.85));
    }
    Placed placed(c, kBottom.x, kBottom.y);
    c.shape("M6 8 C6 118 134 118 134 8 Z", 0xffffff);
    c.box(2, 3, 136, 15, 7, 0xfff3dc);
    c.path("M98 74 Q116 58 118 30 Q124 66 98 74 Z");
    c.fill(Colour(0xc9d6e6, 0.8));
}

void drawSheet(Canvas& c, const Mood& mood)
{
    drawBody(c, mood.machine);
    {
        Placed glass(c, kGlass.x, kGlass.y);
        drawGlass(c);
    }
    c.outline(3);
    c.box(kHandle.x + 8, 6, 24, 104, 12, 0xe8eef2);
    // The knob sits at (20, 58), exactly the middle of the 40 by 116 piece, so that the handle
    // turns about it.
    c.oval(kHandle.x + 20, 58, 16, 16, mood.machine);
    for (int i = 0; i < kColours; ++i) {
        drawBall(c, ball(i), kCapsules[i]);
        drawCapsule(c, capsule(i), kCapsules[i]);
    }
    // The string_view makes this compare the letters and not the addresses of two literals.
    drawHalves(c, mood.set == std::string_view("gatya_01") ? kYellow : kPink);
    // A radius of 226 in a piece 460 wide leaves four pixels free on each side.
    rays(c, kLight.x + 230, 230, 226, 14, mood.light, 0.95);
    glow(c, kLight.x + 230, 230, 130, Colour(0xffffff), 1);
    icon(c, "star", kStar.x + 30, kStar.y + 30, 56, kYellow);
    twinkle(c, kSpark.x + 30, kSpark.y + 30, 28, 0xfff0a0);
    icon(c, "ticket", kTicket.x + 39, kTicket.y + 39, 74, kPink);
    icon(c, "crystal", kCrystal.x + 39, kCrystal.y + 39, 74, kPink);
}

// --- the show ----------------------------------------------------------------------------------------

constexpr double kMachineScale = 1.12, kMachineDrop = -16;
// With y upward and the body's middle at 240 on the sheet: the dome's middle at 150 gives 90, the
// dial at 348 gives -108, the chute at 428 gives -188. Parts hung on the body use these as they
// are. Others must apply the machine's scale and drop, as -16 - 108 * 1.12 = -136.96 for the dial.
constexpr double kDomeY = 90, kHandleY = -108, kChuteY = -188; // from the machine's middle

// The clips of one machine.
class Show
{
public:
    explicit Show(const std::string& set) : m_set(set)
    {
        // The names match the two pictures that addGacha makes for the same set.
        m_file.picture("P", set + "_sheet");
        m_file.picture("S", set + "_stage");
    }

    std::string text()
    {
        // The two openings differ only in what is paid with. Each of these calls starts a clip
        // with begin(), and the parts and keys that follow belong to that clip.
        intro("anime_1", kTicket);
        intro("anime_4", kCrystal);
        capsules();
        reveal();
        return m_file.text();
    }

private:
    void part(const std::string& name, const Piece& piece, const std::string& parent = "-")
    {
        // Pieces hang by their middle, so positions and turns in the keys refer to it.
        m_file.part(name, "P", piece.x, piece.y, piece.w, piece.h, 0.5, 0.5, parent);
    }

    void begin(const char* clip, int frames)
    {
        m_file.animation(m_set + "_00/" + clip, frames);
        m_file.part("stage", "S", 0, 0, kStageWidth, kStageHeight);
        m_file.key(0, {0, 0, 0, 2});
        part("beams", kLight);
        m_file.key(0, {0, 60, 0, 3.6, 70});
        // The angle grows with the clip's length, so the beams turn at nearly the same speed,
        // about 0.8 degrees a frame, in short and long clips.
        m_file.key(frames - 1, {0, 60, frames * 0.8, 3.6, 70});
    }

    // The machine with its balls, which tumble while it trembles, between two frames.
    void machine(int from, int to)
    {
        part("body", kBody);
        m_file.key(0, {0, kMachineDrop, 0, kMachineScale});
        // Swings to alternate sides every third frame. From 34 to 76 the swings fall on 34, 37 and
        // so on to 73, and the key at 76 puts the machine back to rest. Frame 0 is kept for the
        // resting pose.
        for (int frame = from, i = 0; frame < to; frame += 3, ++i) {
            double way = i % 2 ? 1 : -1;
            m_file.key(std::max(frame, 1), {way * 5, kMachineDrop + (i % 2) * 4.0, way * 1.6, kMachineScale});
        }
        if (to > from) {
            m_file.key(to, {0, kMachineDrop, 0, kMachineScale});
        }
        for (uint32_t i = 0; i < 17; ++i) {
            uint32_t row = i / 5;
            // Rows of five, every other one shifted by 20. The fourth has only two balls, and its
            // extra 50 brings them to -22 and 24, near the middle of the heap.
            double x = (i % 5 - 2.0) * 46 + (row % 2 ? 20 : 0) - (row == 3 ? -50 : 0);
            double y = -8 + row * 37.0;
            // As 3 and 7 share no divisor, the steps of three run through all seven colours before
            // one returns.
            part("ball" + std::to_string(i), ball(static_cast<int>(i * 3 % kColours)), "body");
            m_file.key(0, {x, y});
            if (to > from) {
                // Holds the ball in its place until the machine starts; without this key it would
                // drift from frame 0 on.
                m_file.key(std::max(from, 1), {x, y});
                // The last toss comes at least seven frames before the end, which leaves the ball
                // time to fall back into the heap.
                for (int frame = from + 5, n = 0; frame < to - 6; frame += 5, ++n) {
                    double angle = kTurn * chance(40 + i, static_cast<uint32_t>(n));
                    // The root spreads the places evenly over the disc instead of crowding them in
                    // its middle. With a reach of up to 100 and a ball of 22, nothing touches the
                    // dome's rim at 136.
                    double reach = 100 * std::sqrt(chance(70 + i, static_cast<uint32_t>(n)));
                    m_file.key(frame, {std::cos(angle) * reach, kDomeY + std::sin(angle) * reach, n * 140.0});
                }
                m_file.key(to, {x, y});
            }
        }
        part("glass", kGlass, "body");
        m_file.key(0, {0, kDomeY});
    }

    void handle(int from, int to)
    {
        part("handle", kHandle, "body");
        m_file.key(0, {0, kHandleY});
        // Equal frames mean a handle that stays still, as in capsules().
        if (to > from) {
            m_file.key(from, {0, kHandleY});
            m_file.key((from + to) / 2, {0, kHandleY, 380});
            // Two full turns, slightly more than one of them in the first half.
            m_file.key(to, {0, kHandleY, 720});
        }
    }

    void sparks(int from, int to, double y, double reach, uint32_t seed, int count)
    {
        for (int i = 0; i < count; ++i) {
            auto n = static_cast<uint32_t>(i);
            // Spread around the circle with a shift of up to 0.6 of a step, so that neighbours
            // never change places.
            double angle = kTurn * (i + chance(seed, n) * 0.6) / count;
            double far = reach * (0.55 + 0.45 * chance(seed + 1, n));
            // The seed is part of the name, so two bursts in one clip need different seeds. Every
            // third one is a spark, the others are stars.
            part("spark" + std::to_string(seed) + "_" + std::to_string(i), i % 3 ? kStar : kSpark);
            m_file.key(0, {0, y, 0, 0.2, 0});
            // Keeps the spark small and unseen until the burst begins.
            m_file.key(from, {0, y, 0, 0.2, 0});
            m_file.key(from + 1,
                       {std::cos(angle) * far * 0.15, y + std::sin(angle) * far * 0.15, 0, 0.5, 255});
            // Two thirds through the burst most of the way is done: from 22 to 38 that is frame
            // 32. The rest is a slow drift that sinks by 30 and fades.
            m_file.key((from + 2 * to) / 3, {std::cos(angle) * far * 0.85, y + std::sin(angle) * far * 0.85,
                                             200 * (i % 2 ? 1.0 : -1.0), 1.1, 255});
            m_file.key(to, {std::cos(angle) * far, y + std::sin(angle) * far - 30, 300 * (i % 2 ? 1.0 : -1.0),
                            0.5, 0});
        }
    }

    // Paid, turned, and the first capsule rolls out.
    void intro(const char* clip, const Piece& payment)
    {
        begin(clip, 90);
        // The order of events: the payment reaches the dial at 22, the handle turns from 26 to 62,
        // the balls tumble from 34 to 76 and the capsule shows at 74.
        machine(34, 76);
        handle(26, 62);
        part("payment", payment);
        m_file.key(0, {330, 250, 30, 1.3, 0});
        m_file.key(4, {300, 220, 20, 1.3, 255});
        m_file.key(16, {90, 40, -160, 1, 255});
        // The payment is not hung on the body, so the dial's place is worked out with scale and
        // drop. It shrinks into the dial and is gone one frame later, while the sparks start.
        m_file.key(22, {0, kMachineDrop + kHandleY * kMachineScale, -300, 0.4, 255});
        m_file.key(23, {0, kMachineDrop + kHandleY * kMachineScale, -300, 0.4, 0});
        sparks(22, 38, kMachineDrop + kHandleY * kMachineScale, 150, 11, 8);
        double chute = kMachineDrop + kChuteY * kMachineScale;
        // Colours 6 and 5 are yellow and pink, the same as those of the capsule that bursts in
        // reveal().
        part("capsule", capsule(m_set == "gatya_01" ? 6 : 5));
        m_file.key(0, {0, chute, 0, 0.3, 0});
        m_file.key(72, {0, chute, 0, 0.3, 0});
        m_file.key(74, {0, chute, 90, 0.7, 255});
        m_file.key(80, {0, chute - 30, 270, 1.3, 255});
        m_file.key(84, {0, chute - 18, 330, 1.4, 255});
        // Ends in exactly the pose in which capsules() starts its first capsule, so the clips join
        // without a jump.
        m_file.key(89, {0, chute - 30, 360, 1.5, 255});
    }

    // The rest of eleven, two at a time.
    void capsules()
    {
        begin("anime_2", 30);
        machine(1, 28);
        handle(0, 0);
        double chute = kMachineDrop + kChuteY * kMachineScale;
        for (int i = 0; i < 11; ++i) {
            // Places them to the left and right in turn: 0, then -92 and 92, -184 and 184, up to
            // -460 and 460.
            double x = (i % 2 ? -1 : 1) * ((i + 1) / 2) * 92.0;
            double y = chute - 30 + std::abs(x) * 0.05;
            // Each pair leaves five frames after the one before: 1, 6, 11, 16 and 21. The first
            // capsule is already there from frame 0.
            int out = i == 0 ? 0 : 1 + (i - 1) / 2 * 5;
            // The remainder of six leaves out yellow, which only the first capsule of gatya_01
            // has.
            part("capsule" + std::to_string(i), capsule(i == 0 ? (m_set == "gatya_01" ? 6 : 5) : i % 6));
            if (out > 0) {
                m_file.key(0, {0, chute, 0, 0.3, 0});
                m_file.key(out, {0, chute, 0, 0.5, 255});
                m_file.key(out + 3, {x * 0.6, chute + 90, 180, 1, 255});
            }
            m_file.key(out + (out > 0 ? 6 : 0), {x, y, 360, 1.5, 255});
            // The last pair would settle at 29, where the closing key stands, so it goes without
            // this small bounce.
            if (out > 0 && out + 8 < 29) {
                m_file.key(out + 8, {x, y + 10, 360, 1.5, 255});
            }
            m_file.key(29, {x, y, 360, 1.5, 255});
        }
    }

    // One capsule rises, trembles and bursts open in frame 33.
    void reveal()
    {
        constexpr int opened = 33;
        begin("anime_3", 48);
        part("light", kLight);
        m_file.key(0, {0, 0, 0, 0.3, 0});
        m_file.key(12, {0, 0, 20, 0.6, 90});
        m_file.key(opened - 1, {0, 0, 70, 1.5, 210});
        m_file.key(opened + 3, {0, 0, 90, 3.2, 255});
        m_file.key(47, {0, 0, 130, 5, 255});
        // The lower half is added first, so that the upper one lies over it. The side turns the
        // same keys into opposite movements.
        for (bool top : {false, true}) {
            double side = top ? 1 : -1;
            part(top ? "top" : "bottom", top ? kTop : kBottom);
            m_file.key(0, {0, -230 + side * 20, 0, 0.5});
            m_file.key(9, {0, 40 + side * 50, 0, 1.2});
            m_file.key(12, {0, side * 50, 0, 1.2});
            for (int i = 0; i < 6; ++i) {
                double way = i % 2 ? 1 : -1;
                // Six shakes from frame 15 to 30, each wider and larger than the last, and all
                // done before the capsule opens.
                m_file.key(15 + i * 3, {way * (3 + i * 2), side * (50 + i), way * (2 + i), 1.2 + i * 0.04});
            }
            m_file.key(opened, {0, side * 62, 0, 1.45});
            // The halves fly up and down, turn in opposite directions and have faded by frame 43.
            m_file.key(opened + 6, {side * 60, side * 330, side * 60, 1.6, 255});
            m_file.key(opened + 10, {side * 100, side * 480, side * 100, 1.6, 0});
        }
        sparks(opened - 1, 47, 0, 520, 21, 22);
        // The middle 200 by 200 of the light, around its centre at 230. At a scale of 14 it is
        // 2800 wide and covers the whole stage, so the clip ends in white.
        part("flash", {kLight.x + 130, 130, 200, 200});
        m_file.key(0, {0, 0, 0, 1, 0});
        m_file.key(opened - 1, {0, 0, 0, 1, 0});
        m_file.key(opened + 2, {0, 0, 0, 6, 255});
        m_file.key(opened + 8, {0, 0, 0, 8, 120});
        m_file.key(47, {0, 0, 0, 14, 255});
    }

    Ssbp m_file;
    std::string m_set;
};

// --- cards -------------------------------------------------------------------------------------------

void card(Canvas& c, const Colour& colour, bool rare)
{
    c.outline(2);
    c.box(3, 3, 178, 216, 18, colour.dark(0.08));
    c.boxPath(9, 48, 166, 124, 12);
    c.fillDown(48, 172, Colour(0xffffff), colour.light(0.6));
    // The same path again, this time as a clip: the rays reach 130 from the middle and would run
    // over the bands above and below.
    c.boxPath(9, 48, 166, 124, 12);
    cairo_save(c.cairo());
    cairo_clip(c.cairo());
    rays(c, 92, 116, 130, 14, colour, rare ? 0.6 : 0.28);
    glow(c, 92, 112, 78, Colour(0xffffff), 0.95);
    cairo_restore(c.cairo());
    c.boxPath(9, 9, 166, 36, 11);
    c.fillDown(9, 45, colour.dark(0.2), colour.dark(0.34));
    c.boxPath(9, 176, 166, 37, 11);
    c.fillDown(176, 213, colour.dark(0.34), colour.dark(0.2));
    if (rare) {
        for (auto [x, y, size] : {std::array{24.0, 62.0, 13.0}, {160.0, 78.0, 10.0}, {158.0, 158.0, 13.0}}) {
            twinkle(c, x, y, size, 0xfff0a0);
        }
    }
}

void addCards(Plan& plan)
{
    const struct
    {
        const char* name;
        Colour colour;
        bool rare;
    } cards[] = {{"gasya_icon_bg", 0x7cc474, false},
                 {"gasya_icon_bg_blue", 0x5a9fe6, true},
                 {"gasya_icon_bg_red", 0xee6480, true}};
    for (const auto& one : cards) {
        // The entry is copied into the painter, as the table is gone once this function returns.
        plan.picture(std::string("res/gasya/") + one.name, 184, 222,
                     [one](Canvas& c) { card(c, one.colour, one.rare); });
    }
    // The rim around a card, and its shadow.
    plan.picture("res/gasya/gasya_icon_bg2", 204, 244, [](Canvas& c) {
        c.boxPath(5, 9, 194, 234, 26);
        c.fill(Colour(0x3a2433, 0.25));
        c.outline(2);
        c.box(3, 3, 198, 234, 25, 0xf7c53a);
        c.boxPath(7, 7, 190, 226, 21);
        c.fillDown(7, 233, Colour(0xfff6c8), Colour(0xffdd75));
    });
    plan.picture("res/gasya/gasya_icon_bg_star", 32, 32,
                 [](Canvas& c) { icon(c, "star", 16, 16, 31, kYellow); });
    for (int i = 1; i <= 2; ++i) {
        plan.picture("res/gasya/page_arrow0" + std::to_string(i), 19, 42, [i](Canvas& c) {
            // The second arrow is the first one mirrored: x becomes 19 - x, so the tip at 16 lands
            // at 3.
            Placed turned(c, i == 2 ? 19 : 0, 0, i == 2 ? -1 : 1, 1, 0);
            c.shape("M3 4 L16 20 Q17 21 16 22 L3 38 Z", kOrange);
        });
    }
    // Behind a rare prize, shown eight times as large.
    plan.picture("res/gasya/gasya_tex_03", 128, 128, [](Canvas& c) {
        // Ends one pixel before the picture's edge, as a cut ray would be plain to see when
        // enlarged.
        rays(c, 64, 64, 63, 12, 0xfff0a0, 1);
        glow(c, 64, 64, 40, Colour(0xffffff), 0.9);
    });
}

// Lies behind the cards of a draw: light, and confetti that has come down at the sides.
void party(Canvas& c)
{
    constexpr double w = 744, h = 400;
    c.boxPath(0, 0, w, h, 16);
    cairo_save(c.cairo());
    cairo_clip(c.cairo());
    rays(c, w / 2, h * 0.42, w * 0.56, 18, kYellow, 0.4);
    glow(c, w / 2, h * 0.42, h * 0.5, Colour(0xffffff), 0.9);
    for (uint32_t i = 0; i < 90; ++i) {
        double side = chance(5, i) < 0.5 ? -1 : 1;
        // The product of two random numbers is mostly small, so the pieces crowd towards the
        // sides. None comes nearer to the middle than 0.22 of the width, about 164 pixels.
        double x = w / 2 + side * w * (0.5 - 0.28 * chance(6, i) * chance(7, i));
        Placed turned(c, x, h * chance(8, i), 0.7 + 0.5 * chance(9, i), 360 * chance(10, i));
        c.boxPath(-5, -3, 10, 6, 1.5);
        c.fill(kCapsules[i % kColours].light(0.2).fade(0.75));
    }
    cairo_restore(c.cairo());
}

// The burst from which a card turns up: a flash, a ring and stars, golden for rare ones.
void addBursts(Plan& plan)
{
    plan.picture("res/gasya/gatya_ef_00_sheet", 480, 200, [](Canvas& c) {
        // The plain burst fills the first 200 pixels and the rare one the next; the clips below
        // cut them out by the same numbers.
        for (int rare = 0; rare < 2; ++rare) {
            double x = 100 + rare * 200;
            rays(c, x, 100, 96, 10, rare ? kYellow : Colour(0xbfe8ff), 1);
            glow(c, x, 100, 64, Colour(0xffffff), 1);
        }
        icon(c, "star", 430, 40, 56, kYellow);
        twinkle(c, 430, 120, 28, 0xbfe8ff);
    });
    plan.file("res/gasya/gatya_ef_00.ssbp", [] {
        Ssbp file;
        file.picture("P", "gatya_ef_00_sheet");
        for (int rare = 0; rare < 2; ++rare) {
            int frames = rare ? 24 : 16;
            file.animation(rare ? "gatya_00_00/anime_2" : "gatya_00_00/anime_1", frames);
            file.part("light", "P", rare * 200, 0, 200, 200);
            file.key(0, {0, 0, 0, 0.2, 255});
            file.key(8, {0, 0, 40, rare ? 1.5 : 1.2, 255});
            // The light is largest in its last frame but has faded by then, 15 for a plain card
            // and 23 for a rare one.
            file.key(frames - 1, {0, 0, 80, rare ? 1.8 : 1.4, 0});
            int stars = rare ? 12 : 7;
            for (int i = 0; i < stars; ++i) {
                // Every other star flies only three quarters as far, which gives two rings.
                double angle = kTurn * i / stars + 0.3, reach = (rare ? 130 : 90) * (i % 2 ? 1 : 0.75);
                // Cuts 60 by 60 around the star at (430, 40) or the twinkle at (430, 120).
                file.part("star" + std::to_string(i), "P", 400, rare ? 10 : 90, 60, 60);
                file.key(0, {0, 0, 0, 0.2, 255});
                file.key(7, {std::cos(angle) * reach * 0.8, std::sin(angle) * reach * 0.8, 90, 0.7, 255});
                file.key(frames - 1, {std::cos(angle) * reach, std::sin(angle) * reach - 14, 180, 0.3, 0});
            }
        }
        return file.text();
    });
}

// --- the first screen --------------------------------------------------------------------------------

// A draw with what it costs.
void addButtons(Plan& plan)
{
    int crystals = 0, tickets = 1;
    for (const picojson::value& row : plan.table("master_gasha_id")) {
        // Each row replaces the values of the one before, so the last one sets the prices.
        crystals = number(row, "gasha_cristals");
        tickets = number(row, "gasha_ticket", 1);
    }
    const struct
    {
        const char* name;
        bool many, ticket;
    } buttons[] = {{"1consumption_03", false, false}, {"1consumption_04", false, true},
                   {"10consumption_01", true, false}, {"10consumption_02", true, true},
                   {"10consumption_03", true, true},  {"10consumption_04", true, false}};
    for (const auto& one : buttons) {
        // A draw of eleven costs ten single ones: at 5 crystals each that makes 50. With tickets
        // it is ten.
        int price = one.many ? 10 * (one.ticket ? 1 : crystals) : one.ticket ? tickets : crystals;
        plan.picture(std::string("res/gasya/gasya_btn_") + one.name, 176, 76, [one, price](Canvas& c) {
            Colour colour = one.ticket ? (one.many ? kBlue : kPurple) : one.many ? kOrange : kPink;
            face(c, 0, 0, 176, 76, 26, colour);
            icon(c, "capsule", 36, 36, 54);
            if (one.many) {
                icon(c, "star", 17, 18, 22, kYellow);
                icon(c, "star", 56, 55, 18, kYellow);
            }
            caption(c, one.many ? "×11" : "×1", 114, 22, 27, colour);
            c.boxPath(72, 40, 86, 26, 13);
            c.fill(Colour(0xffffff, 0.92));
            icon(c, one.ticket ? "ticket" : "crystal", 90, 53, 23, kPink);
            c.text(std::to_string(price), 124, 53, 18, 0x725a40);
        });
    }
    plan.button("res/gasya/skip_button", 140, 48, wordButton(140, 48, kBlue, "SKIP"));
}

} // namespace

void addGacha(Plan& plan)
{
    // Show refers to the sheet and the stage by name, so these three names must change together.
    for (const Mood& mood : kMoods) {
        std::string file = std::string("res/gasya/") + mood.set;
        plan.picture(file + "_stage", kStageWidth, kStageHeight, [mood](Canvas& c) { stage(c, mood); });
        plan.picture(file + "_sheet", kSheetWidth, kSheetHeight, [mood](Canvas& c) { drawSheet(c, mood); });
        plan.file(file + ".ssbp", [mood] { return Show(mood.set).text(); });
    }
    plan.picture("res/gasya/gasya_party", 744, 400, party);
    addCards(plan);
    addBursts(plan);
    addButtons(plan);
}

} // namespace art
