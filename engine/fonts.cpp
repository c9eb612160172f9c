/*
 * Opens fonts and breaks texts into lines that fit a width. openFont tries the wanted file, then
 * the fallbacks, and keeps each opened font in one table by path, size and outline. breakLines
 * cuts the text at '\n' and gives each part to a Paragraph, which measures it with the font and
 * adds its lines to the common list. Inside, lines are counted in characters; what goes out are
 * byte offsets into the whole text.
 */
#include "engine/fonts.h"

#include "engine/utf8.h"

#include "engine/files.h"
#include "engine/text.h"

#include <SDL_ttf.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <string>
#include <tuple>

namespace engine {
namespace {

constexpr std::string_view kSystemFont = "fonts/system.ttf";
constexpr float kLargestSize = 400;
constexpr float kLongestLine = 8000; // SDL_ttf draws no wider ones

struct FontCloser
{
    void operator()(TTF_Font* font) const { TTF_CloseFont(font); }
};

// The key holds the resolved path rather than the name, so a name that comes to mean another file
// gets a font of its own. Sizes count in 64ths, since floats make poor keys.
struct Fonts
{
    std::map<std::tuple<std::string, int, int>, std::unique_ptr<TTF_Font, FontCloser>> open;

    TTF_Font* find(std::string_view name, int size64, int outline);
};

TTF_Font* Fonts::find(std::string_view name, int size64, int outline)
{
    const std::string path = files().fullPath(name);
    if (path.empty()) {
        return nullptr;
    }
    auto& font = open[{path, size64, outline}];
    if (!font) {
        // A size of 1 point at 72 × size dots an inch: SDL_ttf takes whole points only.
        const unsigned dpi = unsigned(std::lround(size64 * 72 / 64.0));
        font.reset(TTF_OpenFontDPI(path.c_str(), 1, dpi, dpi));
        if (font) {
            TTF_SetFontHinting(font.get(), TTF_HINTING_LIGHT_SUBPIXEL);
            TTF_SetFontOutline(font.get(), outline);
        }
    }
    return font.get();
}

struct Character
{
    char32_t code;
    uint32_t at;
};

std::vector<Character> decode(std::string_view text, uint32_t begin, uint32_t end)
{
    std::vector<Character> characters;
    characters.reserve(end - begin);
    for (size_t i = begin; i < end;) {
        const auto at = uint32_t(i);
        // readUtf8 moves i on, so the start is noted before. The text is cut at end to keep a
        // broken last character from reading into the next paragraph.
        characters.push_back({readUtf8(text.substr(0, end), i), at});
    }
    return characters;
}

bool isOneOf(char32_t code, std::u32string_view set)
{
    return set.find(code) != set.npos;
}

bool mayBreakBetween(char32_t before, char32_t after)
{
    constexpr std::u32string_view kNotFirst = U"、。，．・：；？！゛゜ヽヾゝゞ々ー’”）〕］｝〉》」』】‐～〜…"
                                              U"ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ,.!?:;)]}%％℃";
    constexpr std::u32string_view kNotLast = U"‘“（〔［｛〈《「『【([{￥＄$¥";
    constexpr char32_t kFirstIdeographic = 0x2E80;

    // Blanks are asked first and so overrule the two sets of marks.
    if (before == ' ' || after == ' ' || before == U'　') {
        return true;
    }
    if (isOneOf(after, kNotFirst) || isOneOf(before, kNotLast)) {
        return false;
    }
    // A hyphen allows a break before a letter but not before a digit: "well-known" may part, "-5"
    // stays whole.
    return before >= kFirstIdeographic || after >= kFirstIdeographic || (before == '-' && after > '9');
}

// Japanese writes its words without blanks. One mostly begins where other signs follow hiragana.
bool wordEnds(char32_t before, char32_t after)
{
    const auto hiragana = [](char32_t code) { return code >= 0x3041 && code <= 0x309F; };
    // In "食べる人" a word ends between る and 人, but not between 食 and べ. A hyphen isn't listed, so a
    // break after it is only second best.
    return before == ' ' || after == ' ' || isOneOf(before, U"　、。！？」）") ||
           (hiragana(before) && !hiragana(after) &&
            !isOneOf(before, U"おご")); // these belong to what follows
}

float widthOf(TTF_Font* font, const std::string& text)
{
    int width = 0;
    return text.empty() || TTF_SizeUTF8(font, text.c_str(), &width, nullptr) != 0 ? 0 : float(width);
}

// Lines of one paragraph. Only about a line's worth of text is measured at a time: measuring the whole
// rest for each line would take quadratic time.
class Paragraph
{
public:
    Paragraph(TTF_Font* font, std::string_view text, uint32_t begin, uint32_t end, float width)
        : m_font(font), m_text(text), m_end(end), m_width(width), m_characters(decode(text, begin, end))
    {
    }

    void breakInto(std::vector<TextLine>& lines)
    {
        size_t first = 0;
        // Runs at least once, so an empty paragraph still gives its one empty line.
        do {
            const size_t next = endOfLine(first);
            size_t last = next;
            // Blanks go only where the text was broken; those at the paragraph's very end stay and
            // count in the width.
            while (last > first && next < m_characters.size() && m_characters[last - 1].code == ' ') {
                --last;
            }
            lines.push_back({at(first), at(last), widthOf(m_font, piece(first, last)), m_cutsWord});
            first = next;
            while (first < m_characters.size() && m_characters[first].code == ' ') {
                ++first;
            }
        } while (first < m_characters.size());
    }

private:
    uint32_t at(size_t index) const { return index < m_characters.size() ? m_characters[index].at : m_end; }
    std::string piece(size_t from, size_t to) const
    {
        return std::string(m_text.substr(at(from), at(to) - at(from)));
    }

    // Returns the index after the line's last character and sets m_cutsWord. The piece measured
    // doubles until it is too wide or reaches the end of the paragraph.
    size_t endOfLine(size_t first)
    {
        const size_t all = m_characters.size();
        size_t fitting = 0;
        for (size_t length = m_guess;; length *= 2) {
            const size_t last = std::min(all, first + length);
            const std::string text = piece(first, last);
            if (widthOf(m_font, text) > m_width) {
                int extent = 0, count = 0;
                TTF_MeasureUTF8(m_font, text.c_str(), int(m_width), &extent, &count);
                // At least one character is taken even if none fits; otherwise breakInto would
                // never get on.
                fitting = std::clamp<size_t>(size_t(std::max(count, 0)), 1, last - first);
                break;
            }
            if (last == all) {
                m_cutsWord = false;
                return all;
            }
        }
        // A little more than this line held, so that the next one is mostly too wide at the first
        // try: 40 characters lead to 40 + 10 + 8 = 58.
        m_guess = fitting + fitting / 4 + 8;
        const size_t end = first + fitting, near = first + fitting / 2;
        size_t possible = 0; // the last one in the middle of a word
        // Walks back from the widest break. With 20 fitting characters, a word's end among the
        // last 10 wins at once. Further back, the walk goes on only while no break at all was
        // found, so that no line gets very short for a word's sake.
        for (size_t i = std::min(end, all - 1); i > first && (i >= near || possible == 0); --i) {
            const char32_t before = m_characters[i - 1].code, after = m_characters[i].code;
            if (mayBreakBetween(before, after)) {
                if (wordEnds(before, after)) {
                    m_cutsWord = false;
                    return i;
                }
                possible = std::max(possible, i);
            }
        }
        // Without any allowed break the line is cut where the width ends.
        m_cutsWord = possible == 0;
        return m_cutsWord ? end : possible;
    }

    TTF_Font* m_font;
    std::string_view m_text;
    uint32_t m_end;
    float m_width;
    std::vector<Character> m_characters;
    size_t m_guess = 32;
    bool m_cutsWord = false; // by the line found last
};

} // namespace

TTF_Font* openFont(std::string_view file, float size, int outline)
{
    if (!TTF_WasInit() && TTF_Init() != 0) {
        return nullptr;
    }
    static Fonts& fonts = *new Fonts; // never freed: texts may outlive any order of destruction
    // Rounded to 64ths, so that nearly equal sizes share a font: 12.3 * 64 = 787.2 becomes 787.
    const int size64 = int(std::lround(std::clamp(size, 1.0f, kLargestSize) * 64));
    for (std::string_view name : {file.empty() ? kSystemFont : file, kGameFont, kSystemFont}) {
        if (TTF_Font* font = fonts.find(name, size64, outline)) {
            return font;
        }
    }
    return nullptr;
}

std::vector<TextLine> breakLines(TTF_Font* font, std::string_view text, float width)
{
    std::vector<TextLine> lines;
    const float limit = width > 0 ? std::min(width, kLongestLine) : kLongestLine;
    // The "<=" gives "a\n" its second, empty line and an empty text its single one. After the last
    // part, begin is size + 1 and the loop ends.
    for (size_t begin = 0; begin <= text.size();) {
        const size_t end = std::min(text.find('\n', begin), text.size());
        Paragraph(font, text, uint32_t(begin), uint32_t(end), limit).breakInto(lines);
        begin = end + 1;
    }
    return lines;
}

} // namespace engine
