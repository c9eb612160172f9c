/*
 * Turns numbers, the wallet and times into label texts, reads numbers back, and cuts, encodes and
 * fills strings. The wallet functions all go through formatNumber, each with a cap, and the clock
 * texts through one small snprintf helper. Times come either in seconds or in frames,
 * kFramesPerSecond to the second, so a caller must pick the function that fits its unit. Only the
 * wallet functions read the player's state; the others depend on nothing but their arguments.
 */
#include "records/text.h"

#include "records/player_state.h"
#include "records/session.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <limits>

namespace {
constexpr int kCrystalCap = 9999;
constexpr int kPointCap = 9999999;
constexpr int kCoinCap = 999999999;

// The format must take exactly three ints. A result over 39 characters would be cut, but the
// longest time below has far fewer.
std::string printed(const char* format, int a, int b, int c)
{
    char text[40];
    std::snprintf(text, sizeof text, format, a, b, c);
    return text;
}
} // namespace

std::string to_stringEX(int value, int cap)
{
    // The cap limits only upwards: with a cap of 99, 120 becomes "99" while -120 stays "-120".
    return std::to_string(cap > 0 ? std::min(value, cap) : value);
}

std::string formatNumber(std::int64_t value, std::int64_t cap)
{
    // Unsigned, so that the lowest number has a magnitude too.
    auto magnitude = value < 0 ? 0 - static_cast<std::uint64_t>(value) : static_cast<std::uint64_t>(value);
    if (cap > 0) {
        // The sign is put back at the end, so -12000 with a cap of 9999 gives "-9,999".
        magnitude = std::min(magnitude, static_cast<std::uint64_t>(cap));
    }
    std::string text = std::to_string(magnitude);
    // Goes from the right, so that a comma already set doesn't shift the places still to come:
    // 1234567 gets one at 4, then one at 1. Three digits start at place 0 and get none.
    for (auto place = static_cast<int>(text.size()) - 3; place > 0; place -= 3) {
        text.insert(place, 1, ',');
    }
    return value < 0 ? "-" + text : text;
}

std::string getFormatedCrystalSmallStr()
{
    return formatNumber(crystalAll(), kCrystalCap);
}

std::string getFormatedCentralPointStr()
{
    return formatNumber(mynetdata->cityhall_point, kPointCap);
}

std::string getFormatedRecyclePointStr()
{
    return formatNumber(mynetdata->citymedal, kPointCap);
}

std::string getFormatedCoinStr()
{
    return formatNumber(mynetdata->coin, kCoinCap);
}

std::string getStringTime(int frames)
{
    // A begun second is dropped: 59 frames show as one second.
    return getStringTime_t(frames / kFramesPerSecond);
}

std::string getStringTime_t(int seconds)
{
    seconds = std::max(seconds, 0);
    // Hours don't wrap into days: 90000 seconds give "25:00:00".
    return printed("%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

std::string formatDatetimeText(int seconds)
{
    seconds = std::max(seconds, 0);
    // From a full day on, the seconds give way to the days: 183840 is "2d 03:04", while 11045 is "
    // 3:04:05".
    const int days = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
    return days > 0 ? printed("%dd %02d:%02d", days, hours, minutes)
                    : printed("%2d:%02d:%02d", hours, minutes, seconds % 60);
}

int framesOf(int seconds)
{
    // The clamp has to come before the multiplication, which would otherwise overflow. The limit
    // is 71582788 seconds, about 828 days.
    constexpr int most = std::numeric_limits<int>::max() / kFramesPerSecond;
    return std::clamp(seconds, -most, most) * kFramesPerSecond;
}

int setTime(int hours, int minutes, int seconds)
{
    return ((hours * 60 + minutes) * 60 + seconds) * kFramesPerSecond;
}

int stoiEX(const std::string& text)
{
    auto first = text.find_first_not_of(" \t\n\v\f\r");
    if (first == std::string::npos) {
        return 0;
    }
    // The sign is taken off by hand because from_chars reads none into an unsigned number. A
    // second sign therefore counts as no number, and "--5" gives 0.
    const bool negative = text[first] == '-';
    if (negative || text[first] == '+') {
        ++first;
    }
    std::uint32_t magnitude = 0;
    const auto [end, error] = std::from_chars(text.data() + first, text.data() + text.size(), magnitude);
    // One more for negative numbers, since an int reaches down to -2147483648 but up only to
    // 2147483647.
    const std::uint32_t highest = std::numeric_limits<int>::max() + std::uint32_t{negative};
    // On overflow from_chars leaves the magnitude at 0, so the limit is set here. "-3000000000"
    // still fits 32 unsigned bits and is cut by the min below.
    if (error == std::errc::result_out_of_range) {
        magnitude = highest;
    }
    const auto value = static_cast<std::int64_t>(std::min(magnitude, highest));
    return static_cast<int>(negative ? -value : value);
}

std::string percentEnc(const std::string& text)
{
    constexpr std::string_view plain = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz._-~";
    constexpr std::string_view digits = "0123456789ABCDEF";
    std::string encoded;
    for (const char c : std::string_view(text.c_str())) { // ends at a NUL
        if (plain.find(c) != std::string_view::npos) {
            encoded += c;
        } else {
            // A char may be signed, and a negative one would give a wrong index after the shift.
            // The byte C3 becomes "%C3", a space "%20".
            const auto byte = static_cast<unsigned char>(c);
            encoded += {'%', digits[byte >> 4], digits[byte & 15]};
        }
    }
    return encoded;
}

std::string trim(const std::string& text, std::string_view characters)
{
    const auto first = text.find_first_not_of(characters);
    if (first == std::string::npos) {
        return {};
    }
    // The search from the end can't fail here, as at least one character to keep was found.
    return text.substr(first, text.find_last_not_of(characters) - first + 1);
}

std::vector<std::string> split(const std::string& text, char separator)
{
    std::vector<std::string> pieces;
    for (std::size_t start = 0; start < text.size();) {
        // Without a further separator the piece runs to the end of the text. "a,,b," gives "a", an
        // empty piece and "b"; an empty text gives no pieces.
        std::size_t end = std::min(text.find(separator, start), text.size());
        pieces.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return pieces;
}

std::string Replace(std::string text, const std::string& from, const std::string& to)
{
    // An empty text is found at every place, so the loop below would never end.
    if (from.empty()) {
        return text;
    }
    // The search goes on behind the inserted text, so "a" can be replaced by "aa" without the new
    // ones being replaced again.
    for (auto at = text.find(from); at != std::string::npos; at = text.find(from, at + to.size())) {
        text.replace(at, from.size(), to);
    }
    return text;
}

bool checkStringLimit(const char* text, int limit)
{
    if (!text) {
        return false;
    }
    std::string_view rest(text);
    // A byte order mark is no visible character and doesn't count.
    if (rest.starts_with("\xEF\xBB\xBF")) {
        rest.remove_prefix(3);
    }
    int characters = 0;
    for (std::size_t at = 0; at < rest.size(); ++characters) {
        const auto lead = static_cast<unsigned char>(rest[at++]);
        // Each bit that follows the top one stands for a further byte.
        for (unsigned bit = 0x40; lead >= 0x80 && bit >= 0x04 && (lead & bit); bit >>= 1) {
            // A lead byte of E3 has two such bits, so its three bytes count as one character. A
            // text cut short may carry the index past the end, which just ends the loop.
            ++at;
        }
    }
    return characters > limit;
}

std::string fillText(std::string_view pattern, std::initializer_list<TextArgument> arguments)
{
    std::string text;
    auto argument = arguments.begin();
    while (!pattern.empty()) {
        // Either place takes any argument, whatever its kind. Inserted text isn't searched again,
        // so a "%d" within a name stays. "%d/%d" with only 3 gives "3/%d".
        if (argument != arguments.end() && (pattern.starts_with("%d") || pattern.starts_with("%s"))) {
            text += (argument++)->text();
            pattern.remove_prefix(2);
        } else {
            text += pattern.front();
            pattern.remove_prefix(1);
        }
    }
    return text;
}
