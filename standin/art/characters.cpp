// Citizens, walkers and trouble makers: who looks how.

#include "characters.h"

#include <sstream>

namespace art {

namespace {

// Draws people and single airborne things from two tables and fixed outlines. A Person row chooses
// hair, hat, colours and wear bits; the part painters read that row and each draw one body part
// round its own origin, looking to the left. drawSheet lays those parts side by side in the cells
// that animations move, figure joins the same parts into a standing person, and portrait chooses
// between a figure and a thing. Shapes are not sorted: later ones cover earlier ones, so the order
// of calls decides what lies in front.
const Person kPeople[] = {
    {1, Hair::bald, 0xffffff, Hat::topHat, 0xc8573f, 0xc8573f, 0x6a5a7a, kBeard | kGlasses | kWings | kTie},
    {0, Hair::crop, 0x8a5a30, Hat::cap, 0x55a5dd, 0x6fc04c, 0x5a78a8, 0},
    {2, Hair::crop, 0xa8703c, Hat::none, 0, 0xf7a13a, 0x6a8fae, 0, "bread"},
    {3, Hair::longHair, 0x4a3644, Hat::none, 0, 0x9b7bc8, 0x5a4a7a, kSkirt | kGlasses, "book"},
    {4, Hair::tail, 0xd98a3a, Hat::straw, 0xf3d58a, 0xf283a8, 0xffffff, kSkirt},
    {5, Hair::crop, 0x3a2f2a, Hat::band, 0xffffff, 0x4f7ab8, 0x4a4a5a, 0, "hammer"},
    {6, Hair::bun, 0x8a4a3a, Hat::none, 0, 0x7fd0a8, 0xf6a5c0, kSkirt | kApron, "flower"},
    {7, Hair::crop, 0x2f2a2a, Hat::band, 0xec6a5e, 0xffffff, 0xec6a5e, 0},
    {8, Hair::curls, 0xb9b2c4, Hat::none, 0, 0xffffff, 0x6a7a8a, kGlasses, "gear"},
    {9, Hair::longHair, 0xe8b84a, Hat::beret, 0xd9509a, 0x4a4a6a, 0xd9509a, kSkirt},
    {10, Hair::bald, 0x9a9a9a, Hat::straw, 0xe3c47a, 0x5a9a7a, 0x8a6a4a, kBeard, "fish"},
    {11, Hair::curls, 0xf08a5a, Hat::beret, 0xe8574f, 0xfff0cf, 0x5a9fd0, kApron, "palette"},
    {12, Hair::crop, 0x6a4a30, Hat::cap, 0x3f8a5a, 0x3f8a5a, 0x2f6a4a, kBag, "mail"},
    {13, Hair::crop, 0x7a4a2a, Hat::chef, 0xffffff, 0xffffff, 0x8a9fb4, kApron, "bread"},
    {14, Hair::crop, 0x2f2a2a, Hat::cap, 0xf7c53a, 0xffffff, 0x3f5a8a, kBag},
    {15, Hair::bun, 0x8a5a3a, Hat::nurse, 0xffffff, 0xffd5e0, 0xffffff, kSkirt | kApron},
    {16, Hair::crop, 0x4a3a2a, Hat::helmet, 0xd94a42, 0xe8803a, 0x5a5a6a, 0},
    {17, Hair::crop, 0x9a6a3a, Hat::straw, 0xf3d58a, 0xd95a4a, 0x4f7ab8, 0, "wheat"},
    {18, Hair::crop, 0x3a2f2a, Hat::chef, 0xffffff, 0xffffff, 0x4a4a5a, kTie, "cake"},
    {19, Hair::bun, 0x5a4a5a, Hat::none, 0, 0x5a8a6a, 0x7a5a4a, kSkirt | kGlasses, "book"},
    {20, Hair::curls, 0xe8574f, Hat::topHat, 0x5a4a9a, 0xf7c53a, 0x5a4a9a, kTie, "star"},
    {21, Hair::none, 0, Hat::horns, 0x7b5ea8, 0xf0705a, 0x5a4a8a, kSly, "paint", 0xb794de},
    {22, Hair::crop, 0x6a5a4a, Hat::cap, 0x4fb0a8, 0x4fb0a8, 0x3f8a84, 0, "broom"},
    {23, Hair::tail, 0x3f6a9a, Hat::beret, 0xf7a13a, 0xffffff, 0x5a7a9a, kApron, "palette"},
    {24, Hair::none, 0, Hat::bicorne, 0x3f5a9a, 0x7fb4e0, 0x4f78b8, kSly | kTie, nullptr, 0xf4fbff},
    {25, Hair::crop, 0x2f2a2a, Hat::none, 0, 0x3a3a4a, 0x2f2f3a, kApron | kTie, "tea"},
    {28, Hair::longHair, 0xdfe8f2, Hat::hood, 0x8fc4e8, 0x8fc4e8, 0x6a9fd0, kSkirt | kGlasses, "book"},
    {29, Hair::tail, 0xc8783a, Hat::hood, 0x4f9a58, 0x4f9a58, 0xc8483f, kSkirt, "star"},
    {30, Hair::crop, 0x7a5a3a, Hat::hood, 0xd94a42, 0xd94a42, 0x6a4a3a, kBag | kBeard, "gift"},
    {31, Hair::crop, 0xb98a4a, Hat::straw, 0x9a7a5a, 0x8a9a5a, 0x7a6a5a, kBag},
    {32, Hair::tail, 0xb9743a, Hat::band, 0x55a5dd, 0xffffff, 0x4f7ab8, 0, "kite"},
    {33, Hair::crop, 0x2f2a2a, Hat::band, 0xffffff, 0x3f5a9a, 0xf4f4f4, kApron, "drum"},
    {34, Hair::none, 0, Hat::leaf, 0xb9823a, 0xfff0cf, 0xd9a23a, kSly | kTie, "purse", 0xe8b84a},
    {35, Hair::longHair, 0x2f2a3a, Hat::foxMask, 0xffffff, 0xe8574f, 0xc8404a, kSkirt, "lamp"},
    {36, Hair::crop, 0x6a5a4a, Hat::cap, 0x8a6a4a, 0x7a9a6a, 0x6a5a4a, kGlasses | kBag, "picture"},
    {10001, Hair::crop, 0x5a4030, Hat::none, 0, 0x55a5dd, 0x7a6a5a, 0},
    {10002, Hair::longHair, 0x8a5a3a, Hat::none, 0, 0xf6b73c, 0xe8705c, kSkirt},
    {10003, Hair::bald, 0xdcdcdc, Hat::none, 0, 0x9a7a5a, 0x6a6a6a, kBeard | kGlasses},
    {10004, Hair::bun, 0xd8d4dc, Hat::none, 0, 0xb890c8, 0x8a6a9a, kSkirt | kGlasses, "bag"},
    {10005, Hair::crop, 0x4a3a2f, Hat::cap, 0xec6a5e, 0xffd65c, 0x4f7ab8, 0},
    {10006, Hair::tail, 0xc88a4a, Hat::none, 0, 0xf6a5c0, 0xffffff, kSkirt, "candy"},
    {10007, Hair::crop, 0x2f2a2a, Hat::none, 0, 0x5a6a8a, 0x4a5a7a, kTie | kGlasses, "paper"},
    {20001, Hair::crop, 0x5a4030, Hat::helmet, 0xf7c53a, 0xf7a13a, 0x4f6a9a, 0, "hammer"},
    {20003, Hair::crop, 0x8a5a3a, Hat::helmet, 0x6fc04c, 0x6fc04c, 0x5a6a7a, 0, "wrench"},
};

// Each kind must match a name tested in drawThing, whose last branch draws geese for any text it
// does not know. None of these ids is also in kPeople, so portrait can search this table first.
const Thing kThings[] = {
    {26, "butterfly", 26}, {27, "balloon", 16},    {10011, "plane", 70}, {10012, "hot air", 60},
    {10013, "copter", 70}, {10014, "airship", 70}, {10015, "geese", 80},
};

// Works in the head's units: y grows downwards, the chin lies near 0 and the skull's top at about
// -32. The head cells leave 54 units above the origin and 26 to each side, and a hat that needs
// more would leave its cell on the sheet. Only the cap changes when seen from behind.
void drawHat(Canvas& c, const Person& p, bool back)
{
    Colour colour = p.hatColour;
    switch (p.hat) {
    case Hat::cap:
        c.shape("M-16 -25 C-16 -46 16 -46 16 -25 Z", colour);
        // The peak points left, the way the face looks, so the head hides it from behind.
        if (!back) {
            c.shape("M-20 -24 Q-10 -31 6 -26 L4 -22 Q-10 -25 -20 -24 Z", colour.dark(0.15));
        }
        break;
    case Hat::straw:
        // Brim first, then the crown over its middle, then the ribbon over the seam between them.
        c.oval(0, -27, 24, 7, colour);
        c.shape("M-12 -28 C-12 -44 12 -44 12 -28 Q0 -24 -12 -28 Z", colour.light(0.2));
        c.stroke("M-12 -29 Q0 -25 12 -29", kRed, 3);
        break;
    case Hat::chef:
        c.box(-12, -36, 24, 12, 3, colour);
        c.shape("M-13 -34 C-24 -38 -16 -48 -9 -45 C-6 -52 8 -52 10 -45 C18 -48 24 -38 13 -34 Z", colour);
        break;
    case Hat::helmet:
        c.shape("M-17 -24 C-17 -46 17 -46 17 -24 Z", colour);
        c.box(-19, -26, 38, 4.5, 2, colour.light(0.2));
        c.stroke("M-3 -39 L-3 -28 M4 -39 L4 -28", colour.light(0.5), 2);
        break;
    case Hat::beret:
        c.shape("M-19 -30 C-18 -44 16 -46 17 -30 Q0 -24 -19 -30 Z", colour);
        c.stroke("M0 -40 L2 -44", colour.dark(0.2), 2.4);
        break;
    case Hat::nurse:
        c.shape("M-10 -33 L-12 -43 Q0 -47 12 -43 L10 -33 Q0 -36 -10 -33 Z", colour);
        c.stroke("M-3 -40 L3 -40 M0 -43 L0 -37", kRed, 2.2);
        break;
    case Hat::band:
        c.shape("M-17 -26 Q0 -32 17 -26 L17 -21 Q0 -27 -17 -21 Z", colour);
        break;
    case Hat::horns:
        c.shape("M-14 -26 L-20 -46 L-4 -35 Z", colour);
        c.shape("M14 -26 L20 -46 L4 -35 Z", colour);
        break;
    case Hat::bicorne:
        c.shape("M-24 -26 C-18 -48 18 -48 24 -26 Q0 -33 -24 -26 Z", colour);
        c.stroke("M-22 -27 Q0 -34 22 -27", kYellow, 2.4);
        c.oval(0, -36, 3.6, 3.6, kYellow);
        break;
    case Hat::topHat:
        c.oval(0, -30, 20, 5.5, colour);
        c.shape("M-12 -31 L-13 -46 Q0 -50 13 -46 L12 -31 Q0 -27 -12 -31 Z", colour);
        c.stroke("M-12 -33 Q0 -29 12 -33", kYellow, 3.2);
        break;
    case Hat::hood:
        c.shape("M-18 -18 C-20 -48 20 -48 18 -18 Q12 -30 0 -30 Q-12 -30 -18 -18 Z", colour);
        c.oval(3, -43, 4.5, 4.5, 0xffffff);
        break;
    case Hat::leaf: // on a tanuki's head, between its ears
        // The ears take hatColour, and drawHead uses the same colour for the patch round the eyes,
        // so one table value changes both. The leaf itself has a fixed green.
        c.oval(-13, -31, 6, 6.5, colour);
        c.oval(13, -31, 6, 6.5, colour);
        c.shape("M-1 -32 Q-10 -46 4 -52 Q12 -42 -1 -32 Z", 0x7fc24c);
        c.stroke("M0 -33 Q2 -42 4 -49", 0x4f8a34, 1.4);
        break;
    case Hat::foxMask: // pushed up over the hair
        c.shape("M2 -44 L5 -54 L11 -46 L19 -50 L20 -39 Q18 -27 9 -26 Q1 -32 2 -44 Z", colour);
        c.stroke("M6 -40 L10 -38 M14 -38 L18 -39 M10 -31 L13 -31", kRed, 1.8);
        break;
    case Hat::none:
        break;
    }
}

// Paints onto a finished head, from the eyes down to the mouth. The expression and the wear bits
// compete for the same places: closed eyes win over sly ones, and an open mouth wins over both
// grin and beard.
void drawFace(Canvas& c, const Person& p, Face face)
{
    // Shifts the face to the left so that the head seems half turned. Eyes and cheeks are reckoned
    // from it, giving eyes at -9 and 3, but the path texts for closed eyes, brows, glasses, beard
    // and closed mouths hold absolute numbers and must be changed along with it.
    double dx = -3;
    Colour eye{0x3a2433};
    if (face == Face::asleep) {
        c.stroke("M-12 -14 Q-9 -11 -6 -14 M1 -14 Q4 -11 7 -14", eye, 1.9);
    } else if (p.wear & kSly) {
        c.oval(dx - 6, -15, 4.2, 4.6, 0xffffff);
        c.oval(dx + 6, -15, 4.2, 4.6, 0xffffff);
        // The pupils lie at -10 and 2 while the whites are centred on -9 and 3, which gives the
        // sidelong look.
        c.ovalPath(dx - 7, -14, 1.9, 2.2);
        c.ovalPath(dx + 5, -14, 1.9, 2.2);
        c.fill(eye);
        c.stroke("M-14 -22 L-6 -18 M8 -22 L1 -18", eye, 2.2);
    } else {
        double tall = face == Face::surprised ? 4 : 2.7;
        for (double x : {dx - 6, dx + 6}) {
            c.ovalPath(x, -14, 2.1, tall);
            c.fill(eye);
            c.ovalPath(x - 0.6, -15.2, 0.8, 0.9);
            c.fill(0xffffff);
        }
        if (face == Face::surprised) {
            // People with Hair::none carry 0 as hair colour in the table, so the brows fall back
            // on the colour of the eyes.
            c.stroke("M-12 -22 Q-9 -25 -6 -22 M1 -22 Q4 -25 7 -22",
                     p.hair == Hair::none ? eye : Colour(p.hairColour).dark(0.2), 2);
        }
    }
    for (double x : {dx - 10, dx + 10}) {
        c.ovalPath(x, -8.5, 3, 1.9);
        c.fill(Colour(0xf58a7a, 0.5));
    }
    if (p.wear & kGlasses) {
        // Rings of radius 4.8 round the eye centres -9 and 3; the short line from -4 to -2 bridges
        // the gap between them.
        c.stroke("O-9 -14 4.8 4.8 M-4 -14 L-2 -14 O3 -14 4.8 4.8", 0x6a5a5a, 1.4);
    }
    if (p.wear & kBeard) {
        c.shape("M-14 -8 Q-9 -10 -3 -8 Q4 -10 9 -8 Q11 4 -1 7 Q-16 6 -14 -8 Z", p.hairColour);
        c.shape("M-3 -8 Q-11 -12 -13 -6 Q-8 -3 -3 -6 Q3 -3 7 -6 Q5 -12 -3 -8 Z",
                Colour(p.hairColour).light(0.3));
    }
    // Talking and surprised put a round mouth on top of whatever is there, a beard included.
    // Otherwise a sly face grins, and a bearded one gets no mouth because the beard already fills
    // that spot.
    if (face == Face::talking || face == Face::surprised) {
        double open = face == Face::surprised ? 3.4 : 2.7;
        c.oval(dx, -3.6, open, open, 0xb8483f);
    } else if (p.wear & kSly) {
        c.shape("M-12 -8 Q-2 -2 7 -9 Q3 2 -4 1 Q-10 0 -12 -8 Z", 0xffffff);
    } else if (!(p.wear & kBeard)) {
        c.stroke("M-6 -6 Q-3 -3.4 0 -6", 0xa8483f, 1.6);
    }
}

// Builds the head from back to front: long hair or tail, pointed ears, skull, then face and fringe
// or the back of the hair, then bun and hat. Moving a step changes what covers what; a fringe
// painted before the face, for example, would end up under the brows.
void drawHead(Canvas& c, const Person& p, Face face, bool back)
{
    Colour hair = p.hairColour;
    Colour skin = p.skin;
    // Only these two styles have hair hanging behind the skull, so it must be painted before it.
    // Their fringe, or the hair seen from behind, follows further down like that of the other
    // styles.
    if (p.hair == Hair::longHair) {
        c.shape("M-18 -20 C-18 -42 18 -42 18 -20 L20 4 Q0 10 -17 4 Z", hair);
    } else if (p.hair == Hair::tail) {
        c.shape(back ? "M-5 -28 Q-8 6 0 8 Q8 6 5 -28 Z" : "M12 -30 C28 -30 28 -4 18 0 Q20 -16 12 -20 Z",
                hair);
    }
    // Both conditions are needed: the other sly people wear a bicorne or a leaf and get no pointed
    // ears. The ears reach to 25 units, just inside the 26 that the cell allows.
    if (p.wear & kSly && p.hat == Hat::horns) {
        c.shape("M-14 -14 L-25 -20 L-16 -6 Z", skin);
        c.shape("M14 -14 L25 -20 L16 -6 Z", skin);
    }
    c.oval(0, -16, 17, 16.5, skin);
    c.ovalPath(-5, -23, 8, 6);
    c.fill(Colour(0xffffff, 0.25));
    if (back) {
        // From behind, a bald head shows only a fringe of hair round the neck, while the other
        // styles cover the whole skull with one shape.
        if (p.hair == Hair::bald) {
            c.shape("M-17 -16 Q-16 -2 0 0 Q16 -2 17 -16 Q0 -8 -17 -16 Z", hair);
        } else if (p.hair != Hair::none) {
            c.shape("M-18 -16 C-20 -42 20 -42 18 -16 Q14 2 0 1 Q-14 2 -18 -16 Z", hair);
        }
    } else {
        // Must come before drawFace, as the eyes lie on top of this dark patch.
        if (p.hat == Hat::leaf) {
            c.shape("M-17 -17 Q-9 -25 -2 -15 Q4 -25 13 -17 Q12 -6 3 -8 L-9 -8 Q-17 -6 -17 -17 Z",
                    p.hatColour);
        }
        drawFace(c, p, face);
        switch (p.hair) {
        case Hair::bald:
            c.shape("M13 -22 Q20 -16 15 -6 Q10 -12 13 -22 Z", hair);
            break;
        case Hair::curls:
            // Only the first pair names its type; the braces after it take theirs from it, so the
            // list would not compile if the first entry lost its std::pair.
            for (auto [x, y] : {std::pair{-13, -27}, {-5, -32}, {5, -32}, {13, -27}, {17, -18}, {15, -9}}) {
                c.oval(x, y, 6, 5.6, hair);
            }
            break;
        case Hair::none:
            break;
        // Serves crop, longHair, bun and tail, which share one fringe. A style added to the enum
        // lands here too unless it gets a case of its own.
        default:
            c.shape("M-17 -18 C-22 -42 20 -42 18 -14 L15 -6 Q13 -14 12 -21 Q2 -20 -4 -26 Q-8 -20 -17 -18 Z",
                    hair);
            c.stroke("M-9 -31 Q-3 -35 5 -34", hair.light(0.4), 2);
            break;
        }
    }
    if (p.hair == Hair::bun) {
        // Since the face looks left, the bun sits 7 units to the right in front view and in the
        // middle from behind. It comes before the hat, so a hat such as the nurse's cap overlaps
        // it.
        c.oval(back ? 0 : 7, -36, 7.5, 6.5, hair);
    }
    drawHat(c, p, back);
}

// The hips come first so that the top overlaps their upper edge, and what is worn lies over both.
// Apron and tie belong to the front view only, while the bag shows from both sides.
void drawBody(Canvas& c, const Person& p, bool back)
{
    Colour top = p.top;
    Colour bottom = p.bottom;
    // Seen from the front, one wing sticks out behind the right side, so it is painted before the
    // body. It explains why kBody leaves 30 units to the right of its origin but only 24 to the
    // left. The & binds more tightly than &&, so the wear bit is tested first.
    if (p.wear & kWings && !back) {
        c.shape("M7 -21 C14 -36 30 -34 27 -25 C32 -21 27 -16 23 -17 C23 -11 14 -10 8 -14 Z", 0xffffff);
    }
    if (p.wear & kSkirt) {
        c.shape("M-8 -14 L8 -14 L13 2 Q0 6 -13 2 Z", bottom);
    } else {
        c.box(-9, -8, 18, 10, 4, bottom);
    }
    c.shape("M-7 -25 Q0 -28 7 -25 Q11 -14 10 -6 Q0 -3 -10 -6 Q-11 -14 -7 -25 Z", top);
    c.path("M-6 -24 Q-9 -14 -8 -7 L-4 -6 Q-5 -16 -2 -25 Z");
    c.fill(Colour(0xffffff, 0.28));
    if (!back && p.wear & kApron) {
        c.shape("M-8 -18 L4 -18 L7 0 Q-2 3 -10 0 Z", 0xffffff);
    }
    if (!back && p.wear & kTie) {
        c.shape("M-3 -24 L-9 -27 L-9 -20 Z", kYellow);
        c.shape("M-3 -24 L3 -27 L3 -20 Z", kYellow);
    }
    if (p.wear & kBag) {
        c.stroke("M-7 -24 L8 -10", 0xa8703c, 2.4);
        c.box(4, -12, 11, 10, 2.5, 0xc98a4b);
    }
    // From behind the wings are nearest to the viewer and therefore come last, both of them. They
    // spread evenly, which is why the origin of kBodyBack lies in the middle of its 54 units.
    if (back && p.wear & kWings) {
        c.shape("M-2 -20 C-9 -35 -25 -33 -22 -24 C-27 -20 -22 -15 -18 -16 C-18 -10 -9 -9 -2 -13 Z", 0xffffff);
        c.shape("M2 -20 C9 -35 25 -33 22 -24 C27 -20 22 -15 18 -16 C18 -10 9 -9 2 -13 Z", 0xffffff);
    }
}

// The origin is the shoulder, 3 units below the sleeve's top, so that turning the part swings it
// from there. The hand starts at 10.4 and the sleeve ends at 12, so painting the hand first hides
// the seam.
void drawArm(Canvas& c, const Person& p)
{
    c.oval(0, 14, 3.4, 3.6, p.skin);
    c.box(-3.4, -3, 6.8, 15, 3.4, Colour(p.top).light(0.08));
}

// Hangs from the hip and ends with the sole at 15, a number that figure relies on to put the feet
// on the ground. Under a skirt the leg is bare skin; otherwise it has the colour of the trousers.
void drawLeg(Canvas& c, const Person& p)
{
    c.box(-3.6, -2, 7.2, 14, 3, p.wear & kSkirt ? Colour(p.skin) : Colour(p.bottom));
    c.shape("M-7 14 Q-7 9 -2 10 L4 10 L4 15 L-7 15 Z", 0x7a4a35);
}

} // namespace

// The canvas must hold kSheetWidth by kSheetHeight units times the scale, or kGuideSheetWidth
// across when guide is set, since the extra faces fill the columns from 104 to 260. The outline
// width set here stays on the canvas afterwards.
void drawSheet(Canvas& c, const Person& p, double scale, bool guide)
{
    auto put = [&](const Cell& cell, const std::function<void()>& draw) {
        // Moves the part's own 0,0 to the place where it hangs in its cell. For kLeg at scale 2
        // that is (120 + 8) * 2 = 256 across and (64 + 3) * 2 = 134 down.
        Placed placed(c, (cell.x + cell.originX) * scale, (cell.y + cell.originY) * scale, scale);
        draw();
    };
    c.outline(1.3);
    put(kHead, [&] { drawHead(c, p, Face::plain, false); });
    put(kHeadBack, [&] { drawHead(c, p, Face::plain, true); });
    put(kBody, [&] { drawBody(c, p, false); });
    put(kBodyBack, [&] { drawBody(c, p, true); });
    put(kArm, [&] { drawArm(c, p); });
    put(kLeg, [&] { drawLeg(c, p); });
    // Without a prop this cell simply repeats the plain arm, so it is filled for everyone. The
    // prop goes on after the arm and covers part of the hand, whose middle lies at 14.
    put(kPropArm, [&] {
        drawArm(c, p);
        if (p.prop) {
            icon(c, p.prop, -1, 19, 17, p.id == 21 ? kGreen : kRed);
        }
    });
    // Starts at 1 because kFaces[0] is kHead, already drawn with the plain face. The index doubles
    // as the Face value, so the order of kFaces and of the enum must agree.
    for (int i = 1; guide && i < 4; ++i) {
        put(kFaces[i], [&] { drawHead(c, p, static_cast<Face>(i), false); });
    }
}

// The span looks into a static table, so it stays valid for the whole run.
std::span<const Person> allPersons()
{
    return kPeople;
}

std::span<const Thing> allThings()
{
    return kThings;
}

// Returns a copy of the table row, or makes up a citizen when the id is not listed. An id from
// kThings is not looked up here, so it would yield such a citizen too.
Person personOf(int id)
{
    for (const Person& person : kPeople) {
        if (person.id == id) {
            return person;
        }
    }
    // The id is the seed, so an unlisted citizen looks the same each time without being stored
    // anywhere.
    auto seed = static_cast<uint32_t>(id);
    // The lengths of these two lists are repeated as 4 and 6 in the picks below; a shorter list
    // would be read past its end.
    const uint32_t hairs[] = {0x5a4030, 0x8a5a3a, 0xd9a04a, 0x2f2a2a};
    const uint32_t clothes[] = {0xec6a5e, 0x55a5dd, 0x6fc04c, 0xf7c53a, 0x9b7bc8, 0xf283a8};
    // Hair is picked from the first six values of the enum, which leaves out Hair::none at its
    // end. Prop and skin are not given and keep their defaults, so made-up citizens carry nothing.
    return {id,
            static_cast<Hair>(pick(seed, 1, 6)),
            hairs[pick(seed, 2, 4)],
            Hat::none,
            0,
            clothes[pick(seed, 3, 6)],
            0x6a7a9a,
            pick(seed, 4, 2) ? kSkirt : 0};
}

// Draws in units of its own from the top left corner, up to about 120 across for the aircraft. The
// caller places and scales it; the outline width stays at 1.4 afterwards.
void drawThing(Canvas& c, std::string_view kind)
{
    c.outline(1.4);
    if (kind == "butterfly") {
        c.shape("M40 40 C20 8 4 22 12 40 C4 54 26 60 40 44 Z", kOrange);
        c.shape("M42 40 C60 8 76 20 68 40 C74 54 56 58 42 44 Z", kYellow);
        c.box(38, 28, 5, 26, 2.5, 0x6a4a3a);
        c.stroke("M39 29 L33 20 M42 29 L47 20", 0x6a4a3a, 1.6);
    } else if (kind == "balloon") {
        c.stroke("M40 48 Q36 62 42 76", 0x8a6a4a, 1.6);
        c.oval(40, 26, 18, 22, kRed);
        c.ovalPath(33, 18, 5, 8);
        c.fill(Colour(0xffffff, 0.6));
    } else if (kind == "plane") {
        c.shape("M92 32 L112 10 L118 14 L110 40 Z", kRed.dark(0.1));
        c.shape("M8 56 C12 38 60 32 110 32 Q118 38 108 44 C70 60 30 70 12 64 Q6 62 8 56 Z", kRed);
        c.shape("M50 46 L86 74 L98 72 L76 42 Z", 0xffffff);
        c.shape("M46 40 L52 18 L62 18 L72 36 Z", 0xffffff);
        c.shape("M26 50 Q34 36 46 40 L44 48 Z", 0xbfe5f8);
        c.stroke("M7 42 L9 76", 0xe8eef2, 4);
    } else if (kind == "copter") {
        c.shape("M70 42 L116 30 L116 40 L72 58 Z", kGreen.dark(0.1));
        c.shape("M110 18 L120 18 L118 44 L112 44 Z", kYellow);
        c.oval(46, 50, 32, 22, kGreen);
        c.shape("M16 50 Q20 32 42 32 L42 52 Z", 0xbfe5f8);
        c.stroke("M24 78 L70 78 M34 70 L32 78 M58 70 L60 78", 0x5a6272, 3);
        c.stroke("M48 28 L48 18", 0x5a6272, 3.4);
        c.shape("M2 20 Q48 8 96 14 Q50 22 2 20 Z", 0xe8eef2);
    } else if (kind == "airship") {
        c.shape("M100 34 L120 18 L118 58 L98 44 Z", kBlue.dark(0.1));
        c.oval(58, 38, 52, 25, 0xfff3dc);
        c.shape("M10 30 Q58 8 106 30 L106 46 Q58 66 10 46 Q4 38 10 30 Z", kBlue.light(0.3));
        icon(c, "star", 54, 38, 26, kYellow);
        c.box(40, 62, 34, 13, 5, 0xc98a4b);
        for (double x : {45.0, 54.0, 63.0}) {
            c.box(x, 65, 6, 5, 1, 0xdff4fd);
        }
    } else if (kind == "hot air") {
        const Colour stripes[] = {kRed, kYellow, kRed, kYellow};
        const double widths[] = {32, 24, 15, 6};
        // Four envelopes of shrinking width lie on top of each other, so only the rim of each
        // wider one shows and forms a stripe. For w = 32 the sides bulge towards 60 - 32 = 28 and
        // 60 + 32 = 92, and the mouth runs from 47.2 to 72.8.
        for (int i = 0; i < 4; ++i) {
            double w = widths[i];
            std::ostringstream path;
            path << "M" << 60 - w * 0.4 << " 66 C" << 60 - w << " 50 " << 60 - w << " 4 60 4 C" << 60 + w
                 << " 4 " << 60 + w << " 50 " << 60 + w * 0.4 << " 66 Z";
            c.shape(path.str(), stripes[i]);
        }
        c.stroke("M50 66 L54 78 M70 66 L66 78", 0x8a6a4a, 1.4);
        c.box(51, 77, 18, 12, 3, 0xc98a4b);
    } else {
        // This last branch serves "geese": five copies of one bird. Each bird's Placed ends with
        // its turn of the loop, so the offsets do not add up.
        for (auto [x, y] : {std::pair{24, 40}, {48, 26}, {52, 56}, {78, 14}, {82, 70}}) {
            Placed bird(c, x, y, 0.9);
            c.shape("M0 0 Q10 -14 24 -14 Q16 -6 14 2 Z", 0xffffff);
            c.shape("M-12 2 Q0 -6 18 0 L26 -2 L18 8 Q4 12 -12 2 Z", 0xf4f8fb);
            c.shape("M-10 2 L-18 3 L-10 5 Z", kOrange);
        }
    }
}

// The point (x, y) is the ground between the feet: a leg hangs at -15 and its sole lies 15 below
// that. Props are left out, as both arms are drawn bare.
void figure(Canvas& canvas, int id, double x, double y, double scale, bool right)
{
    Person p = personOf(id);
    // The parts look left, so a negative horizontal scale mirrors the whole person for the right.
    Placed placed(canvas, x, y, right ? -scale : scale, scale, 0);
    double before = canvas.outline();
    canvas.outline(1.3);
    auto at = [&](double px, double py, const std::function<void()>& draw) {
        Placed part(canvas, px, py);
        draw();
    };
    // From far to near: the arm behind, both legs, the body, the near arm and last the head, which
    // covers the neck and shoulders.
    at(8, -38, [&] { drawArm(canvas, p); });
    at(4, -15, [&] { drawLeg(canvas, p); });
    at(-4, -14, [&] { drawLeg(canvas, p); });
    at(0, -15, [&] { drawBody(canvas, p, false); });
    at(-8, -35, [&] { drawArm(canvas, p); });
    at(-1, -37, [&] { drawHead(canvas, p, Face::plain, false); });
    // Puts back the caller's line width, which the parts drawn above had changed.
    canvas.outline(before);
}

// Fits a thing into a square of the given side round (cx, cy), or shows a person's head and
// shoulders there.
void portrait(Canvas& canvas, int id, double cx, double cy, double side)
{
    for (const Thing& thing : kThings) {
        if (thing.id == id) {
            Placed placed(canvas, cx - side / 2, cy - side * 0.38, side / 124);
            drawThing(canvas, thing.kind);
            return;
        }
    }
    // With side 62 the scale is 1 and the feet stand at cy + 58.28, well below the square's edge
    // at cy + 31. The middle of the head, 53 units above the feet, comes to cy + 5.28. The square
    // is not cut out here, so the rest of the body is drawn below it.
    figure(canvas, id, cx + side * 0.02, cy + side * 0.94, side / 62);
}

} // namespace art
