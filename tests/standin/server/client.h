/*
 * Speaks the game's protocol for the tests: members go out as encrypted JSON in a form field, and
 * the decrypted reply comes back. Each readable reply brings the key and the request id for the
 * next request, so calls form a chain and must run one after another. begin starts the chain,
 * login adds the session, and send then works for the player.
 */
#pragma once

#include "standin/server/json.h"
#include "standin/server/wire.h"
#include <httplib.h>

// A bare client of the game server: one session, no queues.
class TestClient
{
public:
    // Drops the last character, the slash that ends the base URL, because the paths bring their
    // own leading one.
    explicit TestClient(const std::string& baseUrl) : m_address(baseUrl.substr(0, baseUrl.size() - 1)) {}

    // A failed transfer and any status but 200 both give an empty text, so a search in the page
    // simply finds nothing.
    std::string get(const std::string& path)
    {
        auto response = http().Get(path);
        return response && response->status == 200 ? response->body : "";
    }

    // This reply is read without decrypting, as there is no key yet. The old key is cleared first
    // and does not outlive a reply that cannot be read.
    void begin()
    {
        auto response = http().Post("/get_request_data", R"({"session_id":"","session_key":""})", "");
        m_key = {};
        take(response->body);
    }

    // The reply, or null when the transfer failed or the body cannot be read; then the same call repeats the
    // request as it was.
    standin::Json send(const std::string& api, standin::Object members)
    {
        if (!session.empty()) {
            // Inserting keeps a member the caller has set, so the session only fills in names that
            // are absent.
            members.insert(session.begin(), session.end());
        }
        std::string text = standin::Json(members).serialize();
        std::string body = "param=" + standin::urlSafe(standin::encodeBase64(standin::encrypt(text, m_key)));
        auto response = http().Post("/" + api + "?request_id=" + std::to_string(requestId), body,
                                    "application/x-www-form-urlencoded");
        if (!response || response->status != 200) {
            return {};
        }
        // The reply is decrypted with the key of its own request; only then does take replace it.
        return take(standin::decrypt(standin::decodeBase64(response->body), m_key));
    }

    void registerAndLogin()
    {
        begin();
        auto account = send("register", {{"name", text("1")},
                                         {"birthday", text("20150101")},
                                         {"user_os", text("Android")},
                                         {"profile_avatar_id", text("0")},
                                         {"password", text("")},
                                         {"is_japanese", text("true")},
                                         {"country", text("JP")}});
        uuid = account.get("data").get("RegisterData").get("uuid").to_str();
        secret = account.get("data").get("RegisterData").get("application_id").to_str();
        login();
    }

    void login()
    {
        begin();
        // The login itself must go out without the members of an earlier session. If it is
        // refused, the session stays empty.
        session.clear();
        auto reply = send("login", {{"uuid", text(uuid)}, {"application_id", text(secret)}});
        if (reply.get("result").to_str() != "true") {
            return;
        }
        auto data = reply.get("data").get("SessionData");
        session = {{"session_id", data.get("session_id")},
                   {"session_key", data.get("session_key")},
                   {"uuid", text(uuid)}};
    }

    static standin::Json text(const std::string& value) { return standin::Json(value); }

    standin::Object session;
    std::string uuid, secret;
    int requestId = 0;

private:
    httplib::Client http() const
    {
        httplib::Client client(m_address);
        client.set_read_timeout(60); // seconds; a full town takes a while under the memory checks
        return client;
    }

    // An empty text from the parser means success. For anything but an object it leaves key and
    // request id alone, which is what lets send repeat a request.
    standin::Json take(const std::string& body)
    {
        standin::Json json;
        if (!picojson::parse(json, body).empty() || !json.is<standin::Object>()) {
            return {};
        }
        m_key = {standin::decodeBase64(json.get("key").to_str()),
                 standin::decodeBase64(json.get("iv").to_str())};
        requestId = static_cast<int>(json.get("request_id").get<double>());
        return json;
    }

    std::string m_address;
    standin::Key m_key;
};
