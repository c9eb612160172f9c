#pragma once

#include <string>
#include <string_view>

namespace engine {

std::string base64Encode(std::string_view bytes);
std::string base64Decode(std::string_view text); // empty when it is no Base64

} // namespace engine
