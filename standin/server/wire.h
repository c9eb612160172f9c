#pragma once

#include <string>

namespace standin {

// The protocol's wire form: AES-128-CBC with zero padding, keys and bodies in URL-safe Base64.
std::string encodeBase64(const std::string& bytes);
std::string decodeBase64(std::string text); // either alphabet; empty when it is no Base64
std::string urlSafe(std::string base64);

struct Key
{
    std::string key, iv; // 16 bytes each; empty = plain text
    static Key random();
};

std::string encrypt(const std::string& text, const Key& key);
std::string decrypt(const std::string& bytes, const Key& key);

std::string percentDecode(const std::string& text);
std::string randomHex(int bytes);
std::string hashSecret(const std::string& secret, const std::string& salt);

} // namespace standin
