/*
 * Paints the shared parts of the windows in layers, from the back to the front, with shades
 * derived from one given colour. The drawing functions paint at once on the canvas they get. The
 * two button makers instead return a Draw that paints later: it lays down a face first, then the
 * icon and any words on top.
 */
#include "look.h"

#include <algorithm>

namespace art {

void face(Canvas& canvas, double x, double y, double w, double h, double radius, const Colour& colour)
{
    // The radius stays below half the height, so the corners can't meet.
    double r = std::min(radius, h / 2 - 1);
    // The front stops this far above the lower edge, where the darker layer shows as the button's
    // thickness: 3 pixels at a height of 30, never more than 4.
    double depth = std::min(4.0, h * 0.1);
    canvas.boxPath(x + 1, y + 2, w - 2, h - 2, r);
    canvas.fill(Colour(0x3a2433, 0.18));
    canvas.box(x + 1.5, y + 1.5, w - 3, h - 4, r, colour.dark(0.28));
    canvas.boxPath(x + 2.5, y + 2.5, w - 5, h - 6 - depth, r - 1);
    canvas.fillDown(y, y + h, colour.light(0.3), colour.mix(colour.dark(0.1), 0.4));
    canvas.boxPath(x + 5.5, y + 4, w - 11, (h - depth) * 0.34, r * 0.7);
    canvas.fillDown(y + 3, y + h * 0.42, Colour(0xffffff, 0.55), Colour(0xffffff, 0.05));
}

void panel(Canvas& canvas, double x, double y, double w, double h, double radius, const Colour& colour)
{
    canvas.boxPath(x + 0.75, y + 0.75, w - 1.5, h - 1.5, radius);
    canvas.fill(colour.dark(0.3));
    canvas.boxPath(x + 2, y + 2, w - 4, h - 4, radius - 1);
    canvas.fill(colour.light(0.45));
    // The radius shrinks with each inset, which keeps the borders even round the corners.
    canvas.boxPath(x + 3.25, y + 3.5, w - 6.5, h - 6.5, radius - 2);
    canvas.fill(colour);
}

void caption(Canvas& canvas, const std::string& words, double cx, double cy, double size,
             const Colour& ground, double maxWidth)
{
    canvas.text(words, cx, cy, size, 0xffffff, ground.mix(0x4a2a20, 0.62), size * 0.11 + 0.6, maxWidth);
}

void shadow(Canvas& canvas, double cx, double cy, double rx, double ry, double strength)
{
    // A circle is squashed to the oval, so its fading fill is squashed too; rx = 30 and ry = 12
    // give 0.4. rx must not be zero.
    Placed flat(canvas, cx, cy, 1, ry / rx, 0);
    canvas.ovalPath(0, 0, rx, rx);
    canvas.fillAround(0, 0, rx, Colour(0x2a3a2a, strength), Colour(0x2a3a2a, 0));
}

void glow(Canvas& c, double x, double y, double radius, const Colour& colour, double strength)
{
    c.ovalPath(x, y, radius, radius);
    c.fillAround(x, y, radius, colour.fade(strength), colour.fade(0));
}

Draw wordButton(int width, int height, const Colour& colour, const std::string& words,
                const std::string& sign)
{
    // Copies the arguments, so the caller's strings may be gone when it draws.
    return [=](Canvas& canvas) {
        face(canvas, 0, 0, width, height, height * 0.42, colour);
        double left = 8;
        if (!sign.empty()) {
            double side = height * 0.62;
            icon(canvas, sign, words.empty() ? width / 2.0 : 8 + side / 2, height / 2.0 - 1, side);
            left += side;
        }
        if (!words.empty()) {
            // A button of 120 by 40 with a sign has left = 32.8, so the words are centred at 73.4,
            // at size 18.4 and at most 75.2 wide.
            double size = std::min({height * 0.46, width * 0.25, 22.0});
            caption(canvas, words, (left + width - 6) / 2.0, height / 2.0 - 1, size, colour,
                    width - left - 12);
        }
    };
}

Draw iconButton(int size, const Colour& colour, const std::string& sign, const Colour& tint)
{
    return [=](Canvas& canvas) {
        face(canvas, 1, 1, size - 2, size - 2, size * 0.3, colour);
        icon(canvas, sign, size / 2.0, size * 0.475, size * 0.62, tint);
    };
}

} // namespace art
