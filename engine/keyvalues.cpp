/*
 * Reads hand-written text files into lines of words and key=value pairs, and turns values into
 * numbers. readKeyValueLines() cuts the file into lines, readLine() splits each of them, and
 * takeValue() removes quotes and escapes. Numbers stay text until number() or pair() asks for them
 * through numberList(). Nothing is reported as an error: damaged input ends as an empty text, a
 * fallback or 0.
 */
#include "engine/keyvalues.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace engine {
namespace {

// Lives as long as the program, so that word() can return a reference even when there is no such
// word.
const std::string kEmpty;

// Takes one value off the text, up to the next blank outside quotes.
std::string takeValue(std::string_view& rest)
{
    // Quotes may open and close in the middle of a value: a"b c"d gives ab cd. A backslash means
    // something only inside them, and a quote that is never closed takes the rest of the line.
    std::string value;
    bool quoted = false;
    size_t i = 0;
    for (; i < rest.size(); ++i) {
        const char c = rest[i];
        if (c == '"') {
            quoted = !quoted;
        } else if (quoted && c == '\\' && i + 1 < rest.size()) {
            const char next = rest[++i];
            value += next == 'n' ? '\n' : next;
        } else if (!quoted && (c == ' ' || c == '\t')) {
            break;
        } else {
            value += c;
        }
    }
    rest.remove_prefix(i);
    return value;
}

KeyValueLine readLine(std::string_view line)
{
    KeyValueLine result;
    while (!line.empty()) {
        const size_t blanks = std::min(line.find_first_not_of(" \t"), line.size());
        if (result.words.empty()) {
            // Set until the first word is there, so it counts the blanks before that word; a tab
            // counts as one.
            result.indent = int(blanks);
        }
        line.remove_prefix(blanks);
        if (line.empty()) {
            break;
        }
        // What comes first decides: = makes a pair, a blank or a quote makes a word. In "text
        // title at=10,20" two words are followed by the pair at → 10,20. The first word of a line
        // is never split at =, so it is there for each line that is kept.
        const size_t stop = line.find_first_of(" \t=\"");
        if (stop != std::string_view::npos && line[stop] == '=' && !result.words.empty()) {
            std::string key(line.substr(0, stop));
            line.remove_prefix(stop + 1);
            result.pairs.emplace_back(std::move(key), takeValue(line));
        } else {
            result.words.push_back(takeValue(line));
        }
    }
    return result;
}

} // namespace

const std::string& KeyValueLine::word(size_t index) const
{
    return index < words.size() ? words[index] : kEmpty;
}

bool KeyValueLine::has(std::string_view flag) const
{
    // The size is tested first, as begin() + 1 would be past the end of an empty list.
    return words.size() > 1 && std::find(words.begin() + 1, words.end(), flag) != words.end();
}

const std::string* KeyValueLine::find(std::string_view key) const
{
    // The first of two equal keys wins.
    for (const auto& [name, value] : pairs) {
        if (name == key) {
            return &value;
        }
    }
    return nullptr;
}

std::string KeyValueLine::text(std::string_view key) const
{
    const std::string* value = find(key);
    return value ? *value : kEmpty;
}

float KeyValueLine::number(std::string_view key, float fallback) const
{
    const std::string* value = find(key);
    // An empty value gives the fallback, but one that is no number gives 0.
    return value && !value->empty() ? numberList(*value)[0] : fallback;
}

Vec2 KeyValueLine::pair(std::string_view key, Vec2 fallback) const
{
    const std::string* value = find(key);
    if (!value) {
        return fallback;
    }
    const std::vector<float> numbers = numberList(*value);
    // numbers[0] is there even for an empty value, because numberList() returns at least one
    // number.
    return {numbers[0], numbers.size() > 1 ? numbers[1] : numbers[0]};
}

std::vector<KeyValueLine> readKeyValueLines(std::string_view file)
{
    std::vector<KeyValueLine> lines;
    while (!file.empty()) {
        const size_t end = std::min(file.find('\n'), file.size());
        std::string_view line = file.substr(0, end);
        file.remove_prefix(std::min(end + 1, file.size()));
        if (!line.empty() && line.back() == '\r') {
            line.remove_suffix(1);
        }
        // Only a # in the first column makes a comment; after blanks it is an ordinary word.
        if (line.empty() || line[0] == '#') {
            continue;
        }
        KeyValueLine parsed = readLine(line);
        if (!parsed.words.empty()) {
            lines.push_back(std::move(parsed));
        }
    }
    return lines;
}

std::vector<float> numberList(std::string_view text)
{
    constexpr float kLimit = 1e6f; // anything larger comes from a damaged file
    std::vector<float> numbers;
    for (;;) {
        const size_t comma = text.find(',');
        // strtof() needs a terminating zero, which a view lacks. It stops at the first character
        // that doesn't fit, so "30%" gives 30.
        const std::string part(text.substr(0, comma));
        const float value = std::strtof(part.c_str(), nullptr);
        // 5000000 becomes 1000000, while infinity and NaN become 0.
        numbers.push_back(std::isfinite(value) ? std::clamp(value, -kLimit, kLimit) : 0);
        if (comma == std::string_view::npos) {
            return numbers;
        }
        text.remove_prefix(comma + 1);
    }
}

} // namespace engine
