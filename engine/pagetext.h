#pragma once

#include <string>
#include <string_view>

namespace engine {

// What a reader sees of a web page: its title and its text, paragraph by paragraph.
std::string pageText(std::string_view html);

} // namespace engine
