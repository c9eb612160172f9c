// The look shared by all windows: buttons, panels, plates and captions.
#pragma once

#include "icons.h"
#include "plan.h"

namespace art {

inline const Colour kGreen{0x6fc04c};
inline const Colour kBlue{0x55a5dd};
inline const Colour kRed{0xec6a5e};
inline const Colour kOrange{0xf7a13a};
inline const Colour kPink{0xf283a8};
inline const Colour kGrey{0xb9bec6};
inline const Colour kCream{0xfff8e8};
inline const Colour kBrown{0xb9834f};
inline const Colour kYellow{0xffd65c};
inline const Colour kPurple{0x9b7bc8};

// The colours of the crystal pieces and of paint: red, blue, green, yellow, purple, grey.
inline const Colour kPieces[] = {0xf0605a, 0x4f9fe8, 0x62c25a, 0xf7c53a, 0xa575d8, 0xa9b2bd};

// A raised button face.
void face(Canvas& canvas, double x, double y, double w, double h, double radius, const Colour& colour);
// A flat panel with a fine border.
void panel(Canvas& canvas, double x, double y, double w, double h, double radius, const Colour& colour);
// White words with a dark edge of the ground's colour.
void caption(Canvas& canvas, const std::string& words, double cx, double cy, double size,
             const Colour& ground, double maxWidth = 0);
// Round soft shadow on the ground.
void shadow(Canvas& canvas, double cx, double cy, double rx, double ry, double strength = 0.25);

// A light that fades towards its edge.
void glow(Canvas& canvas, double x, double y, double radius, const Colour& colour, double strength);

// A button with an icon, words, or both side by side.
Draw wordButton(int width, int height, const Colour& colour, const std::string& words,
                const std::string& sign = "");
// A round or square button that carries only an icon.
Draw iconButton(int size, const Colour& colour, const std::string& sign, const Colour& tint = 0xe8574f);

} // namespace art
