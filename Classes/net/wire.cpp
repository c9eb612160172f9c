/*
 * Builds the HTTP request for a call and reads its reply back into JSON. Both directions use the
 * key and IV in mynetdata, so these must not change between sending a request and decoding its
 * answer.
 */
#include "net/wire.h"

#include "engine/base64.h"
#include "engine/settings.h"
#include "net/json_text.h"
#include "phone/cipher.h"
#include "records/session.h"
#include "records/text.h"

#include <algorithm>
#include <stdexcept>

namespace {

void exchange(std::string& text, char from1, char to1, char from2, char to2)
{
    std::replace(text.begin(), text.end(), from1, to1);
    std::replace(text.begin(), text.end(), from2, to2);
}

bool namesThePlayer(const std::string& api, Sender sender)
{
    // A Menu sender is named for every request. The others skip "register" and "login_migration",
    // and Login also skips the opening request.
    return sender == Sender::Menu || (api != "register" && api != "login_migration" &&
                                      (api != kOpeningRequest || sender != Sender::Login));
}

bool isPlainJson(const std::string& headers)
{
    return headers.find("Content-Type: application/json") != std::string::npos ||
           headers.find("Content-Type:application/json") != std::string::npos;
}
} // namespace

engine::HttpRequest requestFor(const std::string& api, picojson::object members, Sender sender)
{
    if (namesThePlayer(api, sender)) {
        // emplace keeps a "uuid" that the caller has already put in.
        members.emplace("uuid", percentEnc(engine::settings().getString("login_id")));
    }
    // After an empty reply the id is still the same: a deed like the last one would be taken for its repeat.
    const std::string blanks(std::size_t(mynetdata->empty_replies), ' ');
    // The blanks follow the JSON text, where a parser ignores them, yet they change the encrypted
    // bytes.
    const std::string cipher = rijndaelEncrypt(picojson::value(std::move(members)).serialize() + blanks,
                                               mynetdata->aes_key, mynetdata->aes_iv);

    engine::HttpRequest request;
    request.method = engine::HttpRequest::Post;
    request.tag = api;
    request.url = mynetdata->server_url + api;
    if (api != kOpeningRequest || sender == Sender::Menu) {
        request.url += "?request_id=" + std::to_string(mynetdata->request_id);
    }
    // The opening request from Login goes out as raw bytes; the rest become URL-safe Base64 behind
    // "param=".
    if (api == kOpeningRequest && sender == Sender::Login) {
        request.body = cipher;
    } else {
        request.body = engine::base64Encode(cipher);
        exchange(request.body, '+', '-', '/', '_');
        request.body.insert(0, "param=");
    }
    return request;
}

bool arrived(const engine::HttpResponse& response)
{
    return response.success && response.status == 200;
}

Decoded decode(const engine::HttpResponse& response)
{
    Decoded decoded;
    decoded.encrypted = !isPlainJson(response.headers);
    bool readable = false;
    if (decoded.encrypted) {
        std::string text = response.body;
        // Undoes the URL-safe letters first, because the decoder gets the standard alphabet.
        exchange(text, '-', '+', '_', '/');
        readable = parseJson(
            rijndaelDecrypt(engine::base64Decode(text), mynetdata->aes_key, mynetdata->aes_iv), decoded.json);
    } else {
        readable = parseJson(response.body, decoded.json);
    }
    // An empty decryption result also ends here, since empty text is no JSON.
    if (!readable) {
        throw std::runtime_error("reply is no JSON");
    }
    return decoded;
}
