#pragma once

#include "engine/geometry.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// One line of a hand-written file: plain words, then key=value pairs; "…" holds blanks, \n and \".
struct KeyValueLine
{
    int indent = 0; // leading blanks
    std::vector<std::string> words;
    std::vector<std::pair<std::string, std::string>> pairs;

    const std::string& word(size_t index) const; // empty when there is none
    bool has(std::string_view flag) const;       // a plain word after the first
    const std::string* find(std::string_view key) const;
    std::string text(std::string_view key) const;
    float number(std::string_view key, float fallback = 0) const;
    Vec2 pair(std::string_view key, Vec2 fallback = {}) const; // one number counts for both
};

// Splits a file; empty lines and those that begin with # are left out.
std::vector<KeyValueLine> readKeyValueLines(std::string_view file);

// "1,2.5,30%" → 1, 2.5, 30. What is no number counts as 0.
std::vector<float> numberList(std::string_view text);

} // namespace engine
