#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

inline constexpr char32_t kUnreadable = 0xFFFD;

// True for the bytes of a character behind its first.
inline bool isContinuation(char byte)
{
    return (static_cast<unsigned char>(byte) & 0xC0) == 0x80;
}

// At most so many characters, and none that is made of several by half: an accented letter, a flag, a family.
std::string firstCharacters(std::string_view text, int count);

// The next character; moves `at` behind it.
char32_t readUtf8(std::string_view text, size_t& at);
void appendUtf8(std::string& text, char32_t character);

} // namespace engine
