/*
 * Encrypts and decrypts with AES-128-CBC through OpenSSL. Both public functions share one helper
 * and do the zero filling themselves, because OpenSSL's own padding is switched off.
 */
#include "phone/cipher.h"

#include "engine/base64.h"

#include <openssl/evp.h>

#include <memory>

namespace {
constexpr std::size_t kBlock = 16;

std::string aes(const std::string& input, const std::string& key, const std::string& iv, bool encrypt)
{
    const std::string keyBytes = engine::base64Decode(key), ivBytes = engine::base64Decode(iv);
    // Without padding the cipher takes whole blocks only, and key and IV must each be 16 bytes
    // once decoded.
    if (keyBytes.size() != kBlock || ivBytes.size() != kBlock || input.empty() ||
        input.size() % kBlock != 0) {
        return {};
    }
    const auto bytes = [](const std::string& s) { return reinterpret_cast<const unsigned char*>(s.data()); };
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(),
                                                                             EVP_CIPHER_CTX_free);
    // One block of room beyond the input; the length is cut to what was written afterwards.
    std::string output(input.size() + kBlock, '\0');
    int length = 0;
    if (!context ||
        !EVP_CipherInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, bytes(keyBytes), bytes(ivBytes),
                           encrypt) ||
        !EVP_CIPHER_CTX_set_padding(context.get(), 0) ||
        !EVP_CipherUpdate(context.get(), reinterpret_cast<unsigned char*>(output.data()), &length,
                          bytes(input), static_cast<int>(input.size()))) {
        return {};
    }
    output.resize(length);
    return output;
}
} // namespace

std::string rijndaelEncrypt(const std::string& text, const std::string& key, const std::string& iv)
{
    if (key.empty()) {
        return text;
    }
    // The other side reads up to the first zero byte, so there is always one.
    std::string padded(text.c_str());
    // Text of 14 bytes fills up to 16, but 15 bytes become 32: the 15 + 1 already make a full
    // block and the formula adds another. Text after an embedded zero was dropped above.
    padded.resize(kBlock * ((padded.size() + 1) / kBlock + 1), '\0');
    return aes(padded, key, iv, true);
}

std::string rijndaelDecrypt(const std::string& bytes, const std::string& key, const std::string& iv)
{
    if (key.empty()) {
        return bytes;
    }
    std::string text = aes(bytes, key, iv, false);
    // A failed decryption stays empty. Otherwise the filling goes and exactly one zero is put
    // back.
    if (!text.empty()) {
        std::erase(text, '\0');
        text += '\0';
    }
    return text;
}
