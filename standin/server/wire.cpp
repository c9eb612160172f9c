/*
 * Turns text into the protocol's wire form and back, and supplies random keys, random hex text and
 * salted hashes. On the way out a body goes through encrypt, then encodeBase64 and, where needed,
 * urlSafe; on the way in decodeBase64 comes first and decrypt second. Both directions of the
 * encryption share one routine that works on whole blocks, so padding and its removal are left to
 * encrypt and decrypt. The functions keep no state between calls.
 */
#include "standin/server/wire.h"

#include <curl/curl.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <memory>

namespace standin {

namespace {

// The AES block size, and for AES-128 also the length of the key and of the initialisation vector.
constexpr int kBlock = 16;
// Part of the result of hashSecret: with another number, hashes stored earlier no longer match.
constexpr int kHashRounds = 1000;

// The input must be a multiple of 16 bytes. With padding off, EVP_CipherUpdate then delivers
// everything and no final call is needed; a partial last block would be missing from the output.
std::string cipher(const std::string& in, const Key& key, bool encrypting)
{
    std::string out(in.size() + kBlock, '\0');
    int length = 0;
    EVP_CIPHER_CTX* context = EVP_CIPHER_CTX_new();
    EVP_CipherInit_ex(context, EVP_aes_128_cbc(), nullptr, reinterpret_cast<const uint8_t*>(key.key.data()),
                      reinterpret_cast<const uint8_t*>(key.iv.data()), encrypting);
    EVP_CIPHER_CTX_set_padding(context, 0);
    EVP_CipherUpdate(context, reinterpret_cast<uint8_t*>(out.data()), &length,
                     reinterpret_cast<const uint8_t*>(in.data()), static_cast<int>(in.size()));
    EVP_CIPHER_CTX_free(context);
    out.resize(static_cast<size_t>(length));
    return out;
}

std::string randomBytes(int count)
{
    std::string bytes(static_cast<size_t>(count), '\0');
    RAND_bytes(reinterpret_cast<uint8_t*>(bytes.data()), count);
    return bytes;
}

std::string hex(const std::string& bytes)
{
    std::string text;
    // The bytes are read as unsigned so that the shift gives 0 to 15: 0xAF becomes "af", where a
    // signed value would index before the digits.
    for (unsigned char c : bytes) {
        text += "0123456789abcdef"[c >> 4];
        text += "0123456789abcdef"[c & 15];
    }
    return text;
}

} // namespace

std::string encodeBase64(const std::string& bytes)
{
    // EVP_EncodeBlock also writes a closing zero, hence the + 1: 5 bytes need 8 characters and a
    // buffer of 9. The returned length leaves the zero out.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    int length =
        EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()),
                        reinterpret_cast<const uint8_t*>(bytes.data()), static_cast<int>(bytes.size()));
    text.resize(static_cast<size_t>(length));
    return text;
}

std::string decodeBase64(std::string text)
{
    std::replace(text.begin(), text.end(), '-', '+');
    std::replace(text.begin(), text.end(), '_', '/');
    std::string bytes(text.size() / 4 * 3 + 3, '\0');
    int length =
        EVP_DecodeBlock(reinterpret_cast<uint8_t*>(bytes.data()),
                        reinterpret_cast<const uint8_t*>(text.data()), static_cast<int>(text.size()));
    // EVP reports a negative length for characters outside the alphabet or a length that is no
    // multiple of 4.
    if (length < 0) {
        return {};
    }
    // EVP counts the padding as bytes.
    auto padding =
        std::count(text.end() - std::min<long>(2, static_cast<long>(text.size())), text.end(), '=');
    // For "QUI=" EVP reports 3 bytes; less one padding sign, the 2 bytes "AB" remain.
    bytes.resize(static_cast<size_t>(length - padding));
    return bytes;
}

// Swaps only the two signs that differ and keeps the "=" padding, which decodeBase64 relies on.
std::string urlSafe(std::string base64)
{
    std::replace(base64.begin(), base64.end(), '+', '-');
    std::replace(base64.begin(), base64.end(), '/', '_');
    return base64;
}

Key Key::random()
{
    return {randomBytes(kBlock), randomBytes(kBlock)};
}

std::string encrypt(const std::string& text, const Key& key)
{
    if (key.key.empty()) {
        return text;
    }
    std::string padded = text;
    // 14 characters fill 16 bytes, but 15 already take 32, and an empty text takes 16.
    padded.resize(((text.size() + 1) / kBlock + 1) * kBlock, '\0'); // always ends in a zero byte
    return cipher(padded, key, true);
}

std::string decrypt(const std::string& bytes, const Key& key)
{
    if (key.key.empty()) {
        return bytes;
    }
    if (bytes.empty() || bytes.size() % kBlock != 0) {
        return {};
    }
    std::string text = cipher(bytes, key, false);
    // Cuts at the first zero byte, so a text that contains one itself does not survive the round
    // trip. Without a zero, find returns npos and min keeps the full length.
    text.resize(std::min(text.size(), text.find('\0')));
    return text;
}

std::string percentDecode(const std::string& text)
{
    int length = 0;
    // The buffer belongs to curl and must be released with curl_free. Its length is passed on
    // because a decoded %00 may stand in the middle; a "+" stays a "+".
    const std::unique_ptr<char, decltype(&curl_free)> decoded(
        curl_easy_unescape(nullptr, text.c_str(), int(text.size()), &length), curl_free);
    return std::string(decoded.get(), size_t(length));
}

std::string randomHex(int bytes)
{
    return hex(randomBytes(bytes));
}

// The same secret and salt give the same 64 hex characters, so a secret is checked by hashing it
// again.
std::string hashSecret(const std::string& secret, const std::string& salt)
{
    std::string hash(32, '\0');
    PKCS5_PBKDF2_HMAC(secret.data(), static_cast<int>(secret.size()),
                      reinterpret_cast<const uint8_t*>(salt.data()), static_cast<int>(salt.size()),
                      kHashRounds, EVP_sha256(), static_cast<int>(hash.size()),
                      reinterpret_cast<uint8_t*>(hash.data()));
    return hex(hash);
}

} // namespace standin
