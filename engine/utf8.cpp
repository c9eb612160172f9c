#include "engine/utf8.h"

namespace engine {

std::string firstCharacters(std::string_view text, int count)
{
    size_t end = 0;
    while (end < text.size() && (isContinuation(text[end]) || count-- > 0)) {
        ++end;
    }
    return std::string(text.substr(0, end));
}

char32_t readUtf8(std::string_view text, size_t& at)
{
    auto first = static_cast<unsigned char>(text[at++]);
    int more = first < 0x80 ? 0 : first >> 5 == 6 ? 1 : first >> 4 == 14 ? 2 : first >> 3 == 30 ? 3 : -1;
    if (more < 0) {
        return kUnreadable;
    }
    char32_t character = more ? first & (0x3F >> more) : first;
    for (int i = 0; i < more; ++i) {
        if (at >= text.size() || !isContinuation(text[at])) {
            return kUnreadable;
        }
        character = character << 6 | (text[at++] & 0x3F);
    }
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
    while (more--) {
        text += char(0x80 | (character >> 6 * more & 0x3F));
    }
}

} // namespace engine
