#pragma once

#include <string>

// AES-128-CBC for requests and replies. Key and IV are Base64 as the server sends them; with an empty key
// the bytes pass as they are. With anything unfit (key, IV, length) the result is empty, never plain text.

std::string rijndaelEncrypt(const std::string& text, const std::string& key, const std::string& iv);
std::string rijndaelDecrypt(const std::string& bytes, const std::string& key,
                            const std::string& iv); // ends in a NUL
