#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

// Numbers and times as texts and back, and small tools for texts. A cap of 0 or less is none.

inline constexpr int kFramesPerSecond = 30;

std::string to_stringEX(int value, int cap = 0);
std::string formatNumber(std::int64_t value, std::int64_t cap = 0); // 1,234,567; the cap limits the magnitude

// The player's wallet as the labels show it.
std::string getFormatedCrystalSmallStr();
std::string getFormatedCentralPointStr();
std::string getFormatedRecyclePointStr();
std::string getFormatedCoinStr();

std::string getStringTime(int frames);            // 00:00:00
std::string getStringTime_t(int seconds);         // 00:00:00
std::string formatDatetimeText(int seconds);      // "2d 03:04" or " 3:04:05"
int framesOf(int seconds);                        // kept within an int
int setTime(int hours, int minutes, int seconds); // frames

int stoiEX(const std::string& text); // the number at the start, 0 when there is none
std::string percentEnc(const std::string& text);
std::string trim(const std::string& text, std::string_view characters = " \t\v\r\n");
std::vector<std::string> split(const std::string& text, char separator); // one at the very end adds no piece
std::string Replace(std::string text, const std::string& from, const std::string& to);
bool checkStringLimit(const char* text, int limit); // more than `limit` characters of UTF-8

// Fills the places %d and %s of a text in order. The texts come from files that may be replaced, so places
// too many stay as they are and arguments too many are left out.
class TextArgument
{
public:
    TextArgument(std::integral auto number) : m_text(std::to_string(number)) {}
    TextArgument(std::string_view text) : m_text(text) {}
    TextArgument(const std::string& text) : m_text(text) {}
    TextArgument(const char* text) : m_text(text ? text : "") {}
    const std::string& text() const { return m_text; }

private:
    std::string m_text;
};
std::string fillText(std::string_view pattern, std::initializer_list<TextArgument> arguments);
template <class... Arguments> std::string formatText(std::string_view pattern, const Arguments&... arguments)
{
    return fillText(pattern, {TextArgument(arguments)...});
}
