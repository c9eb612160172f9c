/*
 * Reads and writes UTF-8 one code point at a time, and cuts text without splitting what is seen as
 * one character. firstCharacters walks the text with readUtf8, which moves the shared position
 * `at`, and copies the original bytes, so malformed ones pass through unchanged. readUtf8 answers
 * those with kUnreadable but still moves on, so a loop over it ends.
 */
#include "engine/utf8.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {
constexpr char32_t kJoiner = 0x200D;

// Changes the character before it: an accent, a voiced sound mark, a frame, another look, a tone of skin.
bool belongsToLast(char32_t c)
{
    constexpr std::pair<char32_t, char32_t> kMarks[] = {
        {0x300, 0x36F},   {0x3099, 0x309A},   {kJoiner, kJoiner}, {0x20D0, 0x20FF},
        {0xFE00, 0xFE0F}, {0x1F3FB, 0x1F3FF}, {0xE0020, 0xE007F}};
    return std::ranges::any_of(kMarks, [c](const auto& mark) { return mark.first <= c && c <= mark.second; });
}

bool isFlagLetter(char32_t c)
{
    return c >= 0x1F1E6 && c <= 0x1F1FF;
}
} // namespace

// The count is of code points, and `whole` is where the latest visible character began; one that
// crosses the limit is dropped entirely. An "e" followed by U+0301 gives "" for a count of 1 and
// both for 2.
std::string firstCharacters(std::string_view text, int count)
{
    size_t whole = 0, at = 0;
    char32_t last = 0;
    for (int flagLetters = 0; at < text.size(); --count) {
        const size_t begin = at;
        const char32_t next = readUtf8(text, at);
        // Flag letters go in pairs: of three in a row, the third starts a new flag.
        if (last != kJoiner && !belongsToLast(next) && !(isFlagLetter(next) && flagLetters % 2 == 1)) {
            whole = begin;
        }
        if (count <= 0) {
            return std::string(text.substr(0, whole));
        }
        flagLetters = isFlagLetter(next) ? flagLetters + 1 : 0;
        last = next;
    }
    return std::string(text);
}

char32_t readUtf8(std::string_view text, size_t& at)
{
    auto first = static_cast<unsigned char>(text[at++]);
    int more = first < 0x80 ? 0 : first >> 5 == 6 ? 1 : first >> 4 == 14 ? 2 : first >> 3 == 30 ? 3 : -1;
    if (more < 0) {
        return kUnreadable;
    }
    // The mask strips the length bits: E2 82 AC starts with 0xE2 & 0x0F = 2 and ends as 0x20AC.
    char32_t character = more ? first & (0x3F >> more) : first;
    for (int i = 0; i < more; ++i) {
        // The byte that breaks the sequence is not consumed, so the next call reads it as a first
        // byte.
        if (at >= text.size() || !isContinuation(text[at])) {
            return kUnreadable;
        }
        character = character << 6 | (text[at++] & 0x3F);
    }
    // Rejects forms longer than needed: C0 80 decodes to 0, which is below the 0x80 that two bytes
    // must reach.
    constexpr char32_t kShortest[] = {0, 0x80, 0x800, 0x10000};
    bool half = character >= 0xD800 && character < 0xE000;
    return half || character > 0x10FFFF || character < kShortest[more] ? kUnreadable : character;
}

void appendUtf8(std::string& text, char32_t character)
{
    if (character < 0x80) {
        text += char(character);
        return;
    }
    int more = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    constexpr char32_t kLead[] = {0, 0xC0, 0xE0, 0xF0};
    text += char(kLead[more] | character >> 6 * more);
    // The test lowers `more` before the body uses it, so the last byte is shifted by 0.
    while (more--) {
        text += char(0x80 | (character >> 6 * more & 0x3F));
    }
}

} // namespace engine
