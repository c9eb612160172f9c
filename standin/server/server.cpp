#include "standin/server/server.h"

#include "standin/server/api.h"
#include "standin/server/files.h"
#include "standin/server/wire.h"
#include <algorithm>
#include <condition_variable>
#include <deque>
#include <httplib.h>
#include <mutex>
#include <sstream>
#include <thread>

namespace standin {

namespace {

constexpr int kMaintenance = 20000, kTooOld = -1, kBadRequest = 9999;
constexpr auto kSaveEvery = std::chrono::seconds(2);
constexpr int kNews = 1, kIssue = 1; // versions of the news and of the important notices

std::string bodyText(const std::string& body)
{
    constexpr const char* kForm = "param=";
    return body.starts_with(kForm) ? decodeBase64(body.substr(std::string(kForm).size())) : body;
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

struct GameServer::Impl
{
    explicit Impl(ServerOptions given) : options(std::move(given)), world(options), files(options.resourceDir)
    {
        for (auto group : {accountApis(), townApis(), harvestApis(), siteApis(), missionApis(), raidApis(),
                           eventApis(), shopApis(), friendApis(), tradeApis(), boardApis(), rankingApis()}) {
            for (const Api& api : group) {
                apis[api.name] = &api;
            }
        }
    }

    // One answered request of the chain. The next one is sent under the key that its reply carried; when
    // that reply was lost, the client still uses the old key and id.
    struct Exchange
    {
        int id = -1;
        Key key;
        std::string api, body, reply;
        bool lost = false; // the reply went astray, so the request may come again
    };

    void route();
    std::string configuration() const;
    void post(const httplib::Request& request, httplib::Response& response,
              const httplib::ContentReader& reader);
    std::string answer(const std::string& name, int requestId, const std::string& body, int forcedError);
    std::string answerPlainly(const std::string& body);
    bool readRequest(const std::string& name, const std::string& body, const Key& key, Object& members);
    void checkMembers(const Api& api, const Object& members);
    void checkSession(const Api& api, const Object& members);
    Object envelope(const Key& key, int id);
    void violate(const std::string& what) { violations.push_back(what); }
    void saveSometimes();

    std::optional<Fault> takeFault(const std::string& kind);
    void get(const std::string& kind, httplib::Response& response,
             const std::function<std::string()>& content, const char* type);
    void finish(httplib::Response& response, std::string body, const char* type,
                const std::optional<Fault>& fault);

    ServerOptions options;
    World world;
    Files files;
    std::map<std::string, const Api*> apis;

    mutable std::mutex mutex;
    std::condition_variable stopping;
    std::unique_ptr<httplib::Server> http;
    std::thread thread;
    int port = 0;
    bool running = false;

    Exchange last, next; // `next` has id and key only
    std::string sessionId, sessionKey;
    std::string inFlight, inFlightBody;
    std::deque<std::pair<std::string, Fault>> faults;
    Service service = Service::Open;
    std::vector<std::string> violations;
    std::vector<Received> received;
    std::chrono::steady_clock::time_point savedAt{};
};

void GameServer::Impl::route()
{
    using Request = httplib::Request;
    using Response = httplib::Response;
    constexpr const char *kBinary = "application/octet-stream", *kText = "text/plain";

    http->Get("/app/config", [=, this](const Request&, Response& response) {
        auto content = [this] { return configuration(); };
        get("config", response, content, kText);
    });
    http->Get(R"(/res/master/(.+)_(\d+)\.json)", [=, this](const Request& request, Response& response) {
        auto content = [&] {
            const Master::File* file = world.master.file(request.matches[1].str());
            return file ? file->part(std::atoi(request.matches[2].str().c_str())) : "";
        };
        get("master", response, content, kBinary);
    });
    http->Get(R"(/res/resource/(.+))", [=, this](const Request& request, Response& response) {
        auto content = [&] { return files.pack(request.matches[1].str()); };
        get("resource", response, content, kBinary);
    });
    http->Get(R"(/res/profile/(.+)\.jpg)", [=, this](const Request& request, Response& response) {
        auto content = [&] { return profilePicture(world, request.matches[1].str()); };
        get("profile", response, content, kText);
    });
    http->Get(R"(/(.*))", [=, this](const Request& request, Response& response) {
        bool english = request.get_param_value("lang") == "en" || request.get_param_value("la") == "en";
        auto content = [&] { return webPage(world, request.matches[1].str(), english); };
        get("page", response, content, "text/html; charset=utf-8");
    });
    http->Post(R"(/(.+))", [this](const Request& request, Response& response,
                                  const httplib::ContentReader& reader) { post(request, response, reader); });
}

// Status, game address, resource address.
std::string GameServer::Impl::configuration() const
{
    std::string base = "http://127.0.0.1:" + std::to_string(port) + "/";
    int status = 0;
    if (service != Service::Open) {
        status = service == Service::Maintenance ? kMaintenance : kTooOld;
    }
    return std::to_string(status) + "," + base + "," + base + "res/";
}

std::optional<Fault> GameServer::Impl::takeFault(const std::string& kind)
{
    for (auto it = faults.begin(); it != faults.end(); ++it) {
        if (it->first.empty() || it->first == kind) {
            Fault fault = it->second;
            faults.erase(it);
            return fault;
        }
    }
    return std::nullopt;
}

void GameServer::Impl::get(const std::string& kind, httplib::Response& response,
                           const std::function<std::string()>& content, const char* type)
{
    std::unique_lock lock(mutex);
    auto fault = takeFault(kind);
    std::string body = content();
    if (body.empty()) {
        response.status = 404;
        return;
    }
    if (fault && fault->kind == Fault::Delay) {
        stopping.wait_for(lock, std::chrono::milliseconds(fault->value), [this] { return !running; });
    }
    lock.unlock();
    finish(response, std::move(body), type, fault);
}

void GameServer::Impl::finish(httplib::Response& response, std::string body, const char* type,
                              const std::optional<Fault>& fault)
{
    auto kind = fault ? fault->kind : Fault::Delay;
    if (kind == Fault::LoseRequest) {
        response.status = 500;
        return;
    }
    if (kind == Fault::LoseReply) {
        // More is promised than ever comes: the transfer breaks off.
        response.set_content_provider(body.size() + 1, type,
                                      [](size_t, size_t, httplib::DataSink&) { return false; });
        return;
    }
    if (kind == Fault::Garbage) {
        body = "!! this is no reply !!";
    } else if (kind == Fault::CutBody) {
        body.resize(body.size() / 2);
    }
    response.set_content(std::move(body), type);
}

void GameServer::Impl::post(const httplib::Request& request, httplib::Response& response,
                            const httplib::ContentReader& reader)
{
    std::string body;
    reader([&](const char* data, size_t length) {
        body.append(data, length);
        return true;
    });
    std::string name = request.matches[1].str();

    std::unique_lock lock(mutex);
    if (name == "get_request_data") {
        // A new session may begin while an answer of the last one is still on its way.
        inFlight.clear();
    } else if (!inFlight.empty() && (inFlight != name || inFlightBody != body)) {
        violate("\"" + name + "\" was sent while \"" + inFlight + "\" was in flight");
    }
    auto fault = takeFault(name);
    if (fault && fault->kind == Fault::LoseRequest) {
        response.status = 500;
        return;
    }
    std::string reply;
    bool plain = name == "get_request_data";
    if (plain) {
        reply = answerPlainly(body);
    } else {
        int requestId =
            request.has_param("request_id") ? std::atoi(request.get_param_value("request_id").c_str()) : -1;
        int error = fault && fault->kind == Fault::ErrorCode ? fault->value
                    : service == Service::Maintenance        ? kMaintenance
                                                             : 0;
        reply = answer(name, requestId, body, error);
    }
    last.lost = fault.has_value() && fault->kind != Fault::ErrorCode;
    if (fault && fault->kind == Fault::Delay) {
        inFlight = name;
        inFlightBody = body;
        stopping.wait_for(lock, std::chrono::milliseconds(fault->value), [this] { return !running; });
        if (inFlight == name) {
            inFlight.clear();
        }
    }
    saveSometimes();
    lock.unlock();
    finish(response, std::move(reply), plain ? "application/json" : "text/plain", fault);
}

Object GameServer::Impl::envelope(const Key& key, int id)
{
    world.settleStamina();
    int period = world.staminaPeriod();
    const Player& player = world.player;
    return {
        {"result", Json("true")},
        {"key", Json(urlSafe(encodeBase64(key.key)))},
        {"iv", Json(urlSafe(encodeBase64(key.iv)))},
        {"request_id", toJson(id)},
        {"is_crystal_buy", Json("true")},
        {"res_version", toJson(kPackVersion)},
        {"mst_version", toJson(world.master.version())},
        {"server_time", toJson(world.now())},
        {"NoticeData", object({{"news", toJson(kNews)}, {"issue", toJson(kIssue)}})},
        {"user_stamina",
         object({{"user_stamina", toJson(player.stamina)},
                 {"consume_stamina_at", Json(world.date(player.stamina_at))},
                 {"recovery_stamina_second", toJson(period)},
                 {"recovery_stamina_second_next", toJson(period - (world.now() - player.stamina_at))}})},
    };
}

// The first request of a session brings the first key, in plain text.
std::string GameServer::Impl::answerPlainly(const std::string& body)
{
    Json json;
    std::string text = bodyText(body);
    if (!picojson::parse(json, text).empty() || !json.is<Object>()) {
        json = Json();
        picojson::parse(json, decrypt(text, next.key));
    }
    if (!json.is<Object>()) {
        violate("\"get_request_data\" cannot be read");
    }
    received.push_back({"get_request_data", {}, false});
    last = {};
    next = {1 + world.random(1'000'000), Key::random(), "", "", "", false};
    return Json(envelope(next.key, next.id)).serialize();
}

std::string GameServer::Impl::answer(const std::string& name, int requestId, const std::string& body,
                                     int forcedError)
{
    bool lostBefore = requestId == last.id && last.id >= 0;
    if (lostBefore && !last.lost) {
        violate("\"" + name + "\" was sent before the answer to \"" + last.api + "\" had come");
    }
    if (lostBefore && name == last.api && body == last.body) {
        received.push_back({name, {}, true});
        return last.reply;
    }
    if (!lostBefore && requestId != next.id) {
        violate("\"" + name + "\" has the request id " + std::to_string(requestId) + ", not " +
                std::to_string(next.id));
    }
    Key key = lostBefore ? last.key : next.key;
    Object members;
    int error = forcedError;
    bool readable = readRequest(name, body, key, members);
    if (!readable) {
        error = kBadRequest;
    }

    last = {requestId, key, name, body, "", false};
    next = {next.id + 1, Key::random(), "", "", "", false};
    auto api = apis.find(name);
    Call call{world, world.player, members, {}, error};
    if (readable && api == apis.end()) {
        violate("there is no \"" + name + "\"");
    } else if (readable) {
        checkMembers(*api->second, members);
        checkSession(*api->second, members);
        if (error == 0) {
            api->second->answer(call);
        }
    }
    Object reply = envelope(next.key, next.id);
    if (call.error != 0) {
        reply["result"] = Json("false");
        reply["error"] = toJson(call.error);
    } else if (auto session = call.data.find("SessionData"); session != call.data.end()) {
        sessionId = text(session->second.get<Object>(), "session_id");
        sessionKey = text(session->second.get<Object>(), "session_key");
    }
    reply["data"] = Json(std::move(call.data));
    last.reply = urlSafe(encodeBase64(encrypt(Json(std::move(reply)).serialize(), key)));
    return last.reply;
}

bool GameServer::Impl::readRequest(const std::string& name, const std::string& body, const Key& key,
                                   Object& members)
{
    Json json;
    std::string problem = picojson::parse(json, decrypt(bodyText(body), key));
    if (!problem.empty() || !json.is<Object>()) {
        violate("\"" + name + "\" cannot be read: wrong key or broken body");
        received.push_back({name, {}, false});
        return false;
    }
    members = decoded(json).get<Object>();
    Received entry{name, {}, false};
    for (const auto& [member, value] : members) {
        entry.members[member] = value.is<std::string>() ? value.get<std::string>() : value.serialize();
    }
    received.push_back(std::move(entry));
    return true;
}

void GameServer::Impl::checkMembers(const Api& api, const Object& members)
{
    std::vector<std::string> known = {"uuid", "session_id", "session_key"};
    std::istringstream list(api.members);
    for (std::string member; list >> member;) {
        bool optional = member.ends_with('?');
        member.resize(member.size() - optional);
        bool array = member.ends_with("[]");
        member.resize(member.size() - (array ? 2 : 0));
        known.push_back(member);
        auto it = members.find(member);
        if (it == members.end()) {
            if (!optional) {
                violate("\"" + std::string(api.name) + "\" lacks \"" + member + "\"");
            }
        } else if (array ? !it->second.is<Array>() : !it->second.is<std::string>()) {
            violate("\"" + member + "\" of \"" + api.name + "\" has the wrong type");
        }
    }
    for (const auto& [member, value] : members) {
        if (std::find(known.begin(), known.end(), member) == known.end()) {
            violate("\"" + std::string(api.name) + "\" has a \"" + member + "\" that nobody knows");
        }
    }
}

void GameServer::Impl::checkSession(const Api& api, const Object& members)
{
    if (api.session == Api::None) {
        return;
    }
    if (text(members, "session_id") != sessionId || text(members, "session_key") != sessionKey) {
        violate("\"" + std::string(api.name) + "\" has no valid session");
    }
    if (text(members, "uuid") != world.player.login_id) {
        violate("\"" + std::string(api.name) + "\" has the wrong \"uuid\"");
    }
}

void GameServer::Impl::saveSometimes()
{
    auto now = std::chrono::steady_clock::now();
    if (now - savedAt >= kSaveEvery) {
        savedAt = now;
        world.save();
    }
}

GameServer::GameServer(ServerOptions options) : m_impl(std::make_unique<Impl>(std::move(options)))
{
    m_impl->world.load();
}

GameServer::~GameServer()
{
    stop();
}

bool GameServer::start()
{
    Impl& impl = *m_impl;
    if (impl.thread.joinable()) {
        return true;
    }
    impl.http = std::make_unique<httplib::Server>();
    impl.http->set_keep_alive_max_count(1); // nothing lingers when the server is switched off
    impl.route();
    if (impl.port == 0) {
        impl.port = std::max(0, impl.http->bind_to_any_port("127.0.0.1"));
    } else if (!impl.http->bind_to_port("127.0.0.1", impl.port)) {
        return false;
    }
    if (impl.port == 0) {
        return false;
    }
    impl.running = true;
    impl.thread = std::thread([&impl] { impl.http->listen_after_bind(); });
    while (!impl.http->is_running()) {
        std::this_thread::yield();
    }
    return true;
}

void GameServer::stop()
{
    Impl& impl = *m_impl;
    if (!impl.thread.joinable()) {
        return;
    }
    {
        std::lock_guard lock(impl.mutex);
        impl.running = false;
        impl.last.lost = true;
        impl.world.save();
    }
    impl.stopping.notify_all();
    impl.http->stop();
    impl.thread.join();
}

std::string GameServer::baseUrl() const
{
    return "http://127.0.0.1:" + std::to_string(m_impl->port) + "/";
}
std::string GameServer::configUrl() const
{
    return baseUrl() + "app/";
}

void GameServer::failNext(const std::string& api, Fault fault)
{
    std::lock_guard lock(m_impl->mutex);
    m_impl->faults.emplace_back(api, fault);
}

void GameServer::setService(Service service)
{
    std::lock_guard lock(m_impl->mutex);
    m_impl->service = service;
}

std::vector<std::string> GameServer::violations() const
{
    std::lock_guard lock(m_impl->mutex);
    return m_impl->violations;
}

std::vector<Received> GameServer::received() const
{
    std::lock_guard lock(m_impl->mutex);
    return m_impl->received;
}

void GameServer::clearReceived()
{
    std::lock_guard lock(m_impl->mutex);
    m_impl->received.clear();
}

bool GameServer::setPlayerNumber(const std::string& member, int64_t value)
{
    std::lock_guard lock(m_impl->mutex);
    bool found = false;
    m_impl->world.player.fields([&](const std::string& name, auto& field) {
        if constexpr (std::is_arithmetic_v<std::remove_reference_t<decltype(field)>>) {
            if (name == member) {
                field = static_cast<std::remove_reference_t<decltype(field)>>(value);
                found = true;
            }
        }
    });
    return found;
}

std::string GameServer::townJson() const
{
    std::lock_guard lock(m_impl->mutex);
    return toJson(m_impl->world.player).serialize();
}

} // namespace standin
