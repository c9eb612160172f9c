#pragma once

#include <functional>
#include <string_view>

namespace engine {

// Lets a map with strings for keys be searched for any text.
struct TextHash
{
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

} // namespace engine
