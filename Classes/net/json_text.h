#pragma once

#include <picojson.h>

#include <string>

// False when the text is no JSON, or nested deeper than anything the server sends.
bool parseJson(const std::string& text, picojson::value& json);
