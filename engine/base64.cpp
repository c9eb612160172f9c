/*
 * Converts bytes to Base64 and back through OpenSSL, accepting line breaks and missing padding
 * when decoding.
 */
#include "engine/base64.h"

#include <openssl/evp.h>

#include <algorithm>
#include <cstdint>
#include <iterator>

namespace engine {

std::string base64Encode(std::string_view bytes)
{
    // Five bytes give 8 characters; the closing zero that OpenSSL writes falls on the string's
    // own.
    std::string text((bytes.size() + 2) / 3 * 4, '\0');
    EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()), reinterpret_cast<const uint8_t*>(bytes.data()),
                    int(bytes.size()));
    return text;
}

std::string base64Decode(std::string_view sent)
{
    std::string text;
    std::copy_if(sent.begin(), sent.end(), std::back_inserter(text),
                 [](char c) { return c != '\r' && c != '\n'; });
    text.resize(std::min(text.size(), text.find('=')));
    const size_t digits = text.size();
    // After the first = only more of them or line breaks may follow, and one leftover digit has
    // too few bits for a byte.
    if (sent.find_first_not_of("=\r\n", std::min(sent.find('='), sent.size())) != sent.npos ||
        digits % 4 == 1 || text.find_first_of(" \t") != text.npos) { // blanks at the ends would pass
        return {};
    }
    text.resize((digits + 3) / 4 * 4, '=');
    std::string bytes(text.size() / 4 * 3, '\0');
    const int count = EVP_DecodeBlock(reinterpret_cast<uint8_t*>(bytes.data()),
                                      reinterpret_cast<const uint8_t*>(text.data()), int(text.size()));
    // OpenSSL counts padding as bytes; 7 digits really hold 5.
    bytes.resize(count < 0 ? 0 : digits * 3 / 4);
    return bytes;
}

} // namespace engine
