#pragma once

#include <array>
#include <vector>

// Satisfaction by map and by id - 1.

namespace picojson {
class value;
}

inline constexpr int kMaps = 2;
inline constexpr int kSatisfactionIds = 499;
using SatisfactionTable = std::array<std::array<int, kSatisfactionIds>, kMaps>;
extern std::vector<picojson::value> array_subb; // "master_satisfaction_subcategory"
extern SatisfactionTable category_limit;
extern SatisfactionTable subcategory_limit;
extern SatisfactionTable subcategory_level;          // of the other maps
extern SatisfactionTable subcategory_level_overflow; // its part above the caps
