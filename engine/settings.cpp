/*
 * Keeps typed values in a map and carries them to disk and back as records with their lengths in
 * front. Getters convert on the way out, and setters touch memory alone. flush() writes the whole
 * map to a new file and moves the previous one aside, while keep() appends one record to a side
 * file. open() reads the main file or, failing that, the older one, then replays the side file
 * over it. It has to come before keep() and flush(), which return false without a path, and it
 * drops values set earlier.
 */
#include "engine/settings.h"

#include "engine/platform.h"

#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <limits>
#include <sstream>

#include <fcntl.h>
#include <unistd.h>

namespace engine {
namespace {

// File: this line, then for each value its kind letter, the lengths of key and value, and both as bytes.
constexpr std::string_view kHeader = "brickhaven settings 1\n";
constexpr const char* kBefore = ".old";  // the file that the newest one has replaced
constexpr const char* kSince = ".since"; // records kept after it was written
constexpr int kMostSince = 1 << 16;      // bytes of them

// Without a precision, to_chars gives the shortest text that reads back as the same number,
// whatever the locale; 40 characters hold any int or double.
template <class Number> std::string exactText(Number number)
{
    char text[40];
    auto end = std::to_chars(text, text + sizeof text, number).ptr;
    return {text, end};
}

// The whole text must be the number: "12" passes, while "12a", " 12" and an empty text fail.
template <class Number> bool fromText(std::string_view text, Number& number)
{
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

std::string contentOf(const std::string& path)
{
    std::ifstream file(path, std::ios::binary);
    std::stringstream whole;
    whole << file.rdbuf();
    return std::move(whole).str();
}

bool fitsInt(double value)
{
    return value >= std::numeric_limits<int>::min() && value <= std::numeric_limits<int>::max();
}

} // namespace

const Settings::Value* Settings::find(std::string_view key) const
{
    auto found = m_values.find(key);
    return found == m_values.end() ? nullptr : &found->second;
}

double Settings::getDouble(std::string_view key, double otherwise) const
{
    const Value* value = find(key);
    if (!value) {
        return otherwise;
    }
    if (auto* number = std::get_if<double>(value)) {
        return *number;
    }
    if (auto* number = std::get_if<int>(value)) {
        return *number;
    }
    if (auto* flag = std::get_if<bool>(value)) {
        return *flag;
    }
    double number = 0;
    auto* text = std::get_if<std::string>(value);
    return text && fromText(*text, number) && std::isfinite(number) ? number : otherwise;
}

int Settings::getInt(std::string_view key, int otherwise) const
{
    // A double holds every int exactly, so nothing is lost on the way; a stored 3.9 becomes 3, and
    // 3e9 gives the default.
    double number = getDouble(key, otherwise);
    return fitsInt(number) ? int(number) : otherwise;
}

bool Settings::getBool(std::string_view key, bool otherwise) const
{
    const Value* value = find(key);
    // The two words are caught here because getDouble() cannot read them. Other text goes through
    // it, so "0" is false, "2" is true and "yes" gives the default.
    if (auto* text = value ? std::get_if<std::string>(value) : nullptr) {
        if (*text == "true" || *text == "false") {
            return *text == "true";
        }
    }
    return getDouble(key, otherwise) != 0;
}

std::string Settings::getString(std::string_view key, std::string_view otherwise) const
{
    const Value* value = find(key);
    if (!value || std::holds_alternative<Data>(*value)) {
        return std::string(otherwise);
    }
    if (auto* flag = std::get_if<bool>(value)) {
        return *flag ? "true" : "false";
    }
    if (auto* number = std::get_if<int>(value)) {
        return exactText(*number);
    }
    if (auto* number = std::get_if<double>(value)) {
        return exactText(*number);
    }
    return std::get<std::string>(*value);
}

std::string Settings::getData(std::string_view key, std::string_view otherwise) const
{
    const Value* value = find(key);
    auto* data = value ? std::get_if<Data>(value) : nullptr;
    return data ? data->bytes : std::string(otherwise);
}

void Settings::setInt(std::string_view key, int value)
{
    m_values.insert_or_assign(std::string(key), value);
}

void Settings::setDouble(std::string_view key, double value)
{
    m_values.insert_or_assign(std::string(key), value);
}

void Settings::setBool(std::string_view key, bool value)
{
    m_values.insert_or_assign(std::string(key), value);
}

void Settings::setString(std::string_view key, std::string_view value)
{
    m_values.insert_or_assign(std::string(key), std::string(value));
}

void Settings::setData(std::string_view key, std::string_view bytes)
{
    m_values.insert_or_assign(std::string(key), Data{std::string(bytes)});
}

void Settings::remove(std::string_view key)
{
    // Memory alone changes: a key already on disk is back at the next open() unless flush() has
    // run in between.
    if (auto found = m_values.find(key); found != m_values.end()) {
        m_values.erase(found);
    }
}

bool Settings::has(std::string_view key) const
{
    return find(key) != nullptr;
}

void Settings::open(const std::string& path)
{
    m_path = path;
    if (!read(path)) {
        // What was read before the damage. It comes back if the older file is unreadable too,
        // because read() clears the map.
        const auto rest = m_values;
        if (!read(path + kBefore)) {
            m_values = rest;
            if (access(path.c_str(), F_OK) == 0 || access((path + kBefore).c_str(), F_OK) == 0) {
                setBool(kLost, true);
            }
        } else {
            std::remove(path.c_str()); // the next one comes to lie beside the good one
        }
    }
    if (const std::string since = contentOf(path + kSince); !since.empty()) {
        // Replayed last, since setters overwrite: a kept value beats the one in the file, and of
        // two records of a key the later one wins.
        readRecords(since);
        flush(); // whatever its end is like, the next record begins a new one
    }
}

bool Settings::read(const std::string& path)
{
    m_values.clear();
    const std::string content = contentOf(path);
    return content.starts_with(kHeader) && readRecords(std::string_view(content).substr(kHeader.size()));
}

bool Settings::readRecords(std::string_view rest)
{
    while (!rest.empty()) {
        char kind = 0;
        unsigned keyLength = 0, valueLength = 0;
        int used = 0;
        size_t lineEnd = rest.find('\n');
        std::string line(rest.substr(0, lineEnd));
        // %n is not counted, so 3 means that the letter and both lengths were read. The lengths
        // must fit into what is left, or the substr below could start past the end and throw.
        if (lineEnd == rest.npos ||
            std::sscanf(line.c_str(), "%c %u %u%n", &kind, &keyLength, &valueLength, &used) != 3 ||
            rest.size() - lineEnd - 1 < size_t(keyLength) + valueLength) {
            debugLog("settings: damaged after %zu values", m_values.size());
            return false;
        }
        std::string key(rest.substr(lineEnd + 1, keyLength));
        std::string_view value = rest.substr(lineEnd + 1 + keyLength, valueLength);
        rest.remove_prefix(lineEnd + 1 + keyLength + valueLength);
        int whole = 0;
        double real = 0;
        if (kind == 'i' && fromText(value, whole)) {
            setInt(key, whole);
        } else if (kind == 'd' && fromText(value, real)) {
            setDouble(key, real);
        } else if (kind == 'b') {
            setBool(key, value == "1");
        } else if (kind == 's') {
            setString(key, value);
        } else if (kind == 'x') {
            setData(key, value);
        }
    }
    return true;
}

std::string Settings::recordOf(std::string_view key) const
{
    // In the order of the alternatives of Value, because index() picks the letter; reordering one
    // without the other would mix up the kinds in the file.
    static constexpr char kKinds[] = {'i', 'd', 'b', 's', 'x'};
    const Value& value = *find(key);
    const std::string text = std::holds_alternative<Data>(value)   ? std::get<Data>(value).bytes
                             : std::holds_alternative<bool>(value) ? (std::get<bool>(value) ? "1" : "0")
                                                                   : getString(key);
    // The parentheses make a string first, as two chars added would be an int. The key "coins"
    // with the int 250 gives "i 5 3", a line break and "coins250".
    return kKinds[value.index()] + (' ' + std::to_string(key.size())) + ' ' + std::to_string(text.size()) +
           '\n' + std::string(key) + text;
}

bool Settings::keep(std::string_view key)
{
    if (m_path.empty() || !has(key)) {
        return false;
    }
    const int file = ::open((m_path + kSince).c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600);
    if (file < 0) {
        return false;
    }
    const std::string record = recordOf(key);
    // Past 65536 bytes nothing is appended; flush() then writes everything, this value included,
    // and removes the side file.
    const bool full = lseek(file, 0, SEEK_END) > kMostSince;
    const bool written = !full && ::write(file, record.data(), record.size()) == ssize_t(record.size());
    close(file);
    return full ? flush() : written;
}

bool Settings::flush()
{
    if (m_path.empty()) {
        return false;
    }
    std::string content(kHeader);
    for (const auto& [key, value] : m_values) {
        content += recordOf(key);
    }

    // Written under another name and synced first, so the current file is untouched until the
    // renames and an early return loses nothing.
    std::string fresh = m_path + ".new";
    int file = ::open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
    if (file < 0) {
        return false;
    }
    bool written =
        ::write(file, content.data(), content.size()) == ssize_t(content.size()) && fsync(file) == 0;
    if (close(file) != 0 || !written) {
        return false;
    }
    // The result is not checked, because on the first flush there is no file to move. If the next
    // rename fails, open() falls back to the file moved here.
    std::rename(m_path.c_str(), (m_path + kBefore).c_str());
    if (std::rename(fresh.c_str(), m_path.c_str()) != 0) {
        return false;
    }
    // Comes last, when the new file holds these values under its final name; after the failures
    // above the side file stays and can be replayed.
    std::remove((m_path + kSince).c_str());
    return true;
}

Settings& settings()
{
    static Settings settings;
    return settings;
}

} // namespace engine
