#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

typedef struct _TTF_Font TTF_Font;

namespace engine {

// An open font of this size and outline, kept for the next caller. An empty name is the system font; a
// font that can't be read is replaced by the game's or the system's. Null when there is none at all.
TTF_Font* openFont(std::string_view file, float size, int outline = 0);

// A line of a text, by bytes, without the blanks at its end.
struct TextLine
{
    uint32_t begin = 0, end = 0;
    float width = 0;
    bool cutsWord = false; // no room for the whole of it
};

// Breaks at '\n' and, with a width above 0, wherever a line gets longer: between words, or between
// Japanese characters, but not before closing or after opening marks.
std::vector<TextLine> breakLines(TTF_Font* font, std::string_view text, float width);

} // namespace engine
