/*
 * Serves an encrypted protocol in which each reply hands out the id and key for the next request.
 * begin() opens a line for a program and answers in plain text; answer() then picks the line by
 * id, decrypts, checks members and session, calls the handler found by name and encrypts the
 * reply. Each line keeps its latest exchange, so a repetition gets the stored reply and does not
 * reach the handler again. The helpers work on m_line, so chooseLine() has to come first. Breaches
 * are noted in violations, but only some of them also become an error.
 */
#include "standin/server/conversation.h"

#include "standin/server/files.h"
#include <algorithm>
#include <sstream>

namespace standin {

namespace {

constexpr int kBadRequest = 9999, kPlayedElsewhere = 104;
constexpr int kNews = 1, kIssue = 1; // versions of the news and of the important notices

std::string payload(const std::string& body)
{
    // With the prefix the rest is base64; a body without it is passed on as it came.
    constexpr std::string_view kForm = "param=";
    return body.starts_with(kForm) ? decodeBase64(body.substr(kForm.size())) : body;
}

// Texts travel percent-encoded, also those inside lists.
Json decoded(const Json& json)
{
    if (json.is<std::string>()) {
        return Json(percentDecode(json.get<std::string>()));
    }
    if (json.is<Array>()) {
        Array array;
        for (const Json& element : json.get<Array>()) {
            array.push_back(decoded(element));
        }
        return Json(array);
    }
    if (json.is<Object>()) {
        Object members;
        for (const auto& [name, value] : json.get<Object>()) {
            members[name] = decoded(value);
        }
        return Json(members);
    }
    return json;
}

} // namespace

Conversation::Conversation(World& world) : m_world(world)
{
    for (auto group : {accountApis(), townApis(), harvestApis(), siteApis(), missionApis(), orderApis(),
                       raidApis(), panelApis(), eventApis(), shopApis(), crystalApis(), gachaApis(),
                       friendApis(), tradeApis(), boardApis(), rankingApis()}) {
        for (const Api& api : group) {
            // The map points into the groups' tables, so these must outlive the conversation. Of
            // two entries with one name the later would win.
            m_apis[api.name] = &api;
        }
    }
}

std::string Conversation::begin(const std::string& body)
{
    Json json;
    std::string text = payload(body);
    // A client that still holds a key uses it; encrypted bytes may happen to read as a number.
    if (!picojson::parse(json, text).empty() || !json.is<Object>()) {
        // Which program is calling is not known yet, so the next key of each line is tried until
        // one yields an object.
        for (const Line& line : m_lines) {
            if (!json.is<Object>()) {
                picojson::parse(json, decrypt(text, line.nextKey));
            }
        }
    }
    if (!json.is<Object>()) {
        violate("get_request_data", "cannot be read");
    }
    received.push_back({"get_request_data", {}, false});
    m_world.turnCalendar();
    constexpr size_t kPrograms = 4;
    m_lines.emplace_back();
    // The line made with the conversation counts too: the fourth begin makes five and drops that
    // one. m_line may point to the dropped line, so it is set anew right after.
    if (m_lines.size() > kPrograms) {
        m_lines.pop_front();
    }
    m_line = &m_lines.back();
    m_line->nextId = 1 + m_world.random(1'000'000);
    m_line->nextKey = Key::random();
    return Json(envelope()).serialize();
}

std::string Conversation::answer(const std::string& api, int requestId, const std::string& body, int error)
{
    chooseLine(requestId);
    if (isRepeated(api, requestId, body)) {
        received.push_back({api, {}, true});
        return m_line->last.reply;
    }
    // A different request under the last id was still encrypted with that exchange's key, because
    // its sender never got the next one.
    Key key = requestId == m_line->last.id ? m_line->last.key : m_line->nextKey;
    m_line->last = {requestId, key, api, body, "", Arrives};
    // Id and key move on even if the request fails below. With nextId 500, request 500 becomes
    // last and its reply announces 501.
    ++m_line->nextId;
    m_line->nextKey = Key::random();

    Object members;
    auto found = m_apis.find(api);
    // read() adds the entry to received even when the body is unreadable; the error is written
    // into that entry below.
    int problem = read(api, body, members) ? 0 : kBadRequest;
    if (problem == 0 && found == m_apis.end()) {
        violate(api, "is unknown");
        problem = kBadRequest;
    }
    if (problem == 0) {
        problem = check(*found->second, members);
    }
    // A forced error outranks a problem found here, but the checks have run by now, so their
    // violations are noted either way.
    Call call{m_world, m_world.player, members, {}, error != 0 ? error : problem};
    if (call.error == 0) {
        found->second->answer(call);
    }
    received.back().error = call.error;

    // Built after the handler, so that the stamina in it already includes what the call has used.
    Object reply = envelope();
    if (call.error != 0) {
        reply["result"] = Json("false");
        reply["error"] = toJson(call.error);
    } else if (auto session = call.data.find("SessionData"); session != call.data.end()) {
        // The conversation's copy decides who is valid; the line's copy lets checkSession()
        // recognise a program that was logged in earlier.
        m_sessionId = m_line->sessionId = text(session->second.get<Object>(), "session_id");
        m_sessionKey = text(session->second.get<Object>(), "session_key");
    }
    reply["data"] = Json(std::move(call.data));
    // Encrypted with the key of the request, the one the client holds; the new key travels inside.
    m_line->last.reply = urlSafe(encodeBase64(encrypt(Json(std::move(reply)).serialize(), key)));
    return m_line->last.reply;
}

void Conversation::setDelivery(int requestId, Delivery delivery)
{
    for (Line& line : m_lines) {
        if (requestId == line.last.id) {
            line.last.delivery = delivery;
        }
    }
}

void Conversation::loseReplies()
{
    for (Line& line : m_lines) {
        line.last.delivery = Lost;
    }
}

void Conversation::chooseLine(int requestId)
{
    // An id that fits no line falls to the newest one, and isRepeated() then reports the mismatch.
    const auto line = std::find_if(m_lines.begin(), m_lines.end(), [requestId](const Line& each) {
        return each.nextId == requestId || each.last.id == requestId;
    });
    m_line = line == m_lines.end() ? &m_lines.back() : &*line;
}

bool Conversation::isRepeated(const std::string& api, int requestId, const std::string& body)
{
    // A fresh line has -1 as its last id, so a negative id must not count as a repetition.
    if (requestId != m_line->last.id || requestId < 0) {
        if (requestId != m_line->nextId) {
            violate(api, "has the request id " + std::to_string(requestId) + ", not " +
                             std::to_string(m_line->nextId));
        }
        return false;
    }
    bool same = api == m_line->last.api && body == m_line->last.body;
    // After Arrives any second request under the id is a violation, after Delayed only a changed
    // one, after Lost none. The result does not depend on that: the same request gets the old
    // reply, a changed one is handled as new.
    if (m_line->last.delivery == Arrives || (m_line->last.delivery == Delayed && !same)) {
        violate(api, "was sent while \"" + m_line->last.api + "\" was in flight");
    }
    return same;
}

Object Conversation::envelope() const
{
    // Brings stamina and stamina_at up to date before they are read. With a period of 180 seconds
    // and 50 gone since stamina_at, the next point is 130 seconds away.
    m_world.settleStamina();
    int period = m_world.staminaPeriod();
    const Player& player = m_world.player;
    Object stamina{{"user_stamina", toJson(player.stamina)},
                   {"consume_stamina_at", Json(m_world.date(player.stamina_at))},
                   {"recovery_stamina_second", toJson(period)},
                   {"recovery_stamina_second_next", toJson(period - (m_world.now() - player.stamina_at))}};
    return {{"result", Json("true")},
            {"key", Json(urlSafe(encodeBase64(m_line->nextKey.key)))},
            {"iv", Json(urlSafe(encodeBase64(m_line->nextKey.iv)))},
            {"request_id", toJson(m_line->nextId)},
            {"is_crystal_buy", Json("true")},
            {"res_version", toJson(kPackVersion)},
            {"mst_version", toJson(m_world.master.version())},
            {"server_time", toJson(m_world.now())},
            {"NoticeData", object({{"news", toJson(kNews)}, {"issue", toJson(kIssue)}})},
            {"user_stamina", Json(stamina)}};
}

bool Conversation::read(const std::string& api, const std::string& body, Object& members)
{
    Json json;
    std::string problem = picojson::parse(json, decrypt(payload(body), m_line->last.key));
    Received entry{api, {}, false};
    bool readable = problem.empty() && json.is<Object>();
    if (readable) {
        members = decoded(json).get<Object>();
        for (const auto& [member, value] : members) {
            entry.members[member] = value.is<std::string>() ? value.get<std::string>() : value.serialize();
        }
    } else {
        violate(api, "cannot be read: wrong key or broken body");
    }
    received.push_back(std::move(entry));
    return readable;
}

int Conversation::check(const Api& api, const Object& members)
{
    // Both checks run before either result is used, so one request can show violations of both
    // kinds; the session's error goes first.
    const bool complete = checkMembers(api, members);
    const bool valid = api.session == Api::None || checkSession(members, api.name);
    return !valid ? kPlayedElsewhere : complete ? 0 : kBadRequest;
}

bool Conversation::checkMembers(const Api& api, const Object& members)
{
    bool complete = true;
    std::vector<std::string> known = {"uuid", "session_id", "session_key"};
    std::istringstream list(api.members);
    for (std::string member; list >> member;) {
        // The question mark stands last and is cut off first: "ids[]?" becomes "ids[]", then
        // "ids", an optional array. What has no brackets must be a string.
        bool optional = member.ends_with('?');
        member.resize(member.size() - optional);
        bool array = member.ends_with("[]");
        member.resize(member.size() - (array ? 2 : 0));
        known.push_back(member);
        auto it = members.find(member);
        if (it == members.end() && !optional) {
            violate(api.name, "lacks \"" + member + "\"");
            complete = false;
        } else if (it != members.end() && (array ? !it->second.is<Array>() : !it->second.is<std::string>())) {
            violate(api.name, "has a \"" + member + "\" of the wrong type");
            complete = false;
        }
    }
    // An unknown member is only noted; the request still counts as complete.
    for (const auto& [member, value] : members) {
        if (std::find(known.begin(), known.end(), member) == known.end()) {
            violate(api.name, "has a \"" + member + "\" that nobody knows");
        }
    }
    return complete;
}

bool Conversation::checkSession(const Object& members, const std::string& api)
{
    bool valid = !m_sessionId.empty() && text(members, "session_id") == m_sessionId &&
                 text(members, "session_key") == m_sessionKey &&
                 text(members, "uuid") == m_world.player.login_id;
    const std::string& own = m_line->sessionId; // taken over by another program, for all that this one knows
    // A program that sends the session its own line was given gets the error but no violation,
    // since it cannot know of the later login.
    if (!valid && (own.empty() || text(members, "session_id") != own)) {
        violate(api, "has no valid session");
    }
    return valid;
}

void Conversation::violate(const std::string& api, const std::string& what)
{
    violations.push_back("\"" + api + "\" " + what);
}

} // namespace standin
