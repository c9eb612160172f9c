/*
 * Answers a game over HTTP on the local machine. GET requests fetch the configuration, master
 * data, resources, pictures and pages, while POST requests go to a Conversation that works on the
 * one World. Both paths take the same mutex, use up a planned fault if one fits, and leave it to
 * finish to send, spoil or drop the reply. Faults are queued by failNext and serve once. A port is
 * bound before the listening thread starts; stopping saves the world and wakes delayed replies
 * before the thread is joined.
 */
#include "standin/server/server.h"

#include "standin/server/conversation.h"
#include "standin/server/files.h"
#include "standin/server/lines.h"
#include <algorithm>
#include <condition_variable>
#include <deque>
#include <fstream>
#include <mutex>
#include <thread>

namespace standin {

namespace {

// The maintenance number serves twice, as the status in the configuration and as the error given
// to API calls.
constexpr int kMaintenance = 20000, kTooOld = -1;
constexpr auto kSaveEvery = std::chrono::seconds(2);

} // namespace

struct GameServer::Impl
{
    using Request = httplib::Request;
    using Response = httplib::Response;

    explicit Impl(ServerOptions given)
        : options(std::move(given)), world(options), conversation(world), files(options.resourceDir)
    {
    }

    void route();
    std::string configuration() const;
    void get(const std::string& kind, Response& response, const std::function<std::string()>& content,
             const char* type);
    void post(const Request& request, Response& response, const httplib::ContentReader& reader);
    std::optional<Fault> takeFault(const std::string& kind);
    void wait(std::unique_lock<std::mutex>& lock, const std::optional<Fault>& fault);
    void finish(Response& response, std::string body, const char* type, const std::optional<Fault>& fault);
    void saveSometimes();

    // The order of these four matters, because members are built in the order of declaration:
    // world and files need options, and conversation needs world.
    ServerOptions options;
    World world;
    Conversation conversation;
    Files files;

    // How many of them violations() has handed out already; the destructor complains about the
    // rest. It may change in a const method because it lies behind the pointer.
    std::size_t heard = 0; // violations

    mutable std::mutex mutex; // over everything but the HTTP server itself
    // Wakes the replies that wait out a delay once running turns false.
    std::condition_variable stopping;
    std::unique_ptr<LineServer> http;
    std::thread thread;
    bool bind();
    // 0 until a port is bound, then kept over stop and start so that the address stays the same.
    int port = 0;
    bool running = false;
    // The name of the API or kind of page with its fault, in the order planned.
    std::deque<std::pair<std::string, Fault>> faults;
    Service service = Service::Open;
    std::chrono::steady_clock::time_point savedAt{};
};

// The HTTP server takes the first pattern that matches, so the one for pages, which fits nearly
// any path, has to come after the other GET routes.
void GameServer::Impl::route()
{
    constexpr const char *kBinary = "application/octet-stream", *kText = "text/plain";

    http->Get("/app/config", [=, this](const Request&, Response& response) {
        auto content = [this] { return configuration(); };
        get("config", response, content, kText);
    });
    http->Get(R"(/res/master/(.+)_(\d+)\.json)", [=, this](const Request& request, Response& response) {
        auto content = [&] {
            // The first group is greedy and the number is what follows the last underscore:
            // master_raid_2.json asks for part 2 of master_raid. An unknown file gives an empty
            // text, which get answers with 404.
            const Master::File* file = world.master.file(request.matches[1].str());
            return file ? file->part(std::atoi(request.matches[2].str().c_str())) : "";
        };
        get("master", response, content, kText);
    });
    http->Get(R"(/res/resource/(.+))", [=, this](const Request& request, Response& response) {
        auto content = [&] { return files.pack(request.matches[1].str()); };
        get("resource", response, content, kBinary);
    });
    http->Get(R"(/res/profile/(.+)\.jpg)", [=, this](const Request& request, Response& response) {
        auto content = [&] { return files.profilePicture(world, request.matches[1].str()); };
        get("profile", response, content, kText);
    });
    // Before its first login the game knows the configuration address only, and asks there for its news.
    http->Get(R"(/(?:app/)?(.*))", [=, this](const Request& request, Response& response) {
        // The language may come under either name; anything but en counts as not English.
        bool english = request.get_param_value("lang") == "en" || request.get_param_value("la") == "en";
        auto content = [&] { return webPage(world, request.matches[1].str(), english); };
        get("page", response, content, "text/html; charset=utf-8");
    });
    // With a content reader the body is left for post to read, as it was sent.
    http->Post(R"(/(.+))", [this](const Request& request, Response& response,
                                  const httplib::ContentReader& reader) { post(request, response, reader); });
}

// Status, game address, resource address; for an app that is too old the last one is the way to a new one.
std::string GameServer::Impl::configuration() const
{
    std::string base = "http://127.0.0.1:" + std::to_string(port) + "/";
    switch (service) {
    case Service::Maintenance:
        return std::to_string(kMaintenance) + "," + base + "," + base + "res/";
    case Service::TooOld:
        return std::to_string(kTooOld) + "," + base + "," + base + "webview/update/";
    default:
        return "0," + base + "," + base + "res/";
    }
}

// The lock is held while the content is made, since that reads the world and the service, but not
// while the reply is handed over.
void GameServer::Impl::get(const std::string& kind, Response& response,
                           const std::function<std::string()>& content, const char* type)
{
    std::unique_lock lock(mutex);
    // The fault is used up even if there turns out to be no content, and then has no effect.
    auto fault = takeFault(kind);
    std::string body = content();
    if (body.empty()) {
        response.status = 404;
        return;
    }
    wait(lock, fault);
    lock.unlock();
    finish(response, std::move(body), type, fault);
}

void GameServer::Impl::post(const Request& request, Response& response, const httplib::ContentReader& reader)
{
    std::string body;
    // The whole body is read before the lock is taken, so a slow sender does not hold up other
    // requests.
    reader([&](const char* data, size_t length) {
        body.append(data, length);
        return true;
    });
    std::string api = request.matches[1].str();

    std::unique_lock lock(mutex);
    auto fault = takeFault(api);
    // A lost request must not reach the conversation: the world stays as it was. With a lost
    // reply, the call has been carried out.
    if (fault && (fault->kind == Fault::LoseRequest || fault->kind == Fault::DropRequest)) {
        finish(response, {}, "text/plain", fault);
        return;
    }
    // The conversation starts here, without a request id, so no delivery is noted and a delay has
    // no effect.
    if (api == "get_request_data") {
        finish(response, conversation.begin(body), "application/json", fault);
        return;
    }
    int id = request.has_param("request_id") ? std::atoi(request.get_param_value("request_id").c_str()) : -1;
    int error = service == Service::Maintenance ? kMaintenance : 0;
    // A planned error replaces that of maintenance. The fault is then cleared, so that the reply
    // with the error arrives whole and is not marked as lost.
    if (fault && fault->kind == Fault::ErrorCode) {
        error = fault->value;
        fault.reset();
    }
    std::string reply = conversation.answer(api, id, body, error);
    if (fault) {
        // This must be noted before waiting: the wait gives up the lock, and the game may repeat
        // the request meanwhile. Any fault but a delay counts as lost at once.
        conversation.setDelivery(id,
                                 fault->kind == Fault::Delay ? Conversation::Delayed : Conversation::Lost);
        wait(lock, fault);
        conversation.setDelivery(id, Conversation::Lost); // who waited too long may ask again
    }
    saveSometimes();
    lock.unlock();
    finish(response, std::move(reply), "text/plain", fault);
}

// The first planned fault that fits is taken, and an empty name fits everything. With one for raid
// and then one for any name, a request for config takes the second and leaves the first. The
// caller holds the lock.
std::optional<Fault> GameServer::Impl::takeFault(const std::string& kind)
{
    auto it = std::find_if(faults.begin(), faults.end(), [&](const auto& planned) {
        return planned.first.empty() || planned.first == kind;
    });
    if (it == faults.end()) {
        return std::nullopt;
    }
    // Copied first, since erasing ends the life of the entry.
    Fault fault = it->second;
    faults.erase(it);
    return fault;
}

void GameServer::Impl::wait(std::unique_lock<std::mutex>& lock, const std::optional<Fault>& fault)
{
    // Waiting releases the lock, so other requests are answered in the meantime, and takes it
    // again before returning. stop() cuts the delay short.
    if (fault && fault->kind == Fault::Delay) {
        stopping.wait_for(lock, std::chrono::milliseconds(fault->value), [this] { return !running; });
    }
}

void GameServer::Impl::finish(Response& response, std::string body, const char* type,
                              const std::optional<Fault>& fault)
{
    // No fault is treated like a delay, which is over by now: both reach the default and send the
    // body unchanged.
    switch (fault ? fault->kind : Fault::Delay) {
    case Fault::LoseRequest:
        response.status = 500;
        return;
    case Fault::LoseReply:
        // More is promised than ever comes: the transfer breaks off.
        response.set_content_provider(body.size() + 1, type,
                                      [](size_t, size_t, httplib::DataSink&) { return false; });
        return;
    case Fault::DropRequest:
    case Fault::DropReply:
        LineServer::endLine(false);
        return;
    case Fault::DropLine:
        // Unlike the two drops above, this one goes on to send the reply.
        LineServer::endLine(true);
        break;
    case Fault::Garbage:
        body = "!! this is no reply !!";
        break;
    case Fault::CutBody:
        // Half is rounded down, so 101 bytes become 50.
        body.resize(body.size() / 2);
        break;
    case Fault::EmptyBody:
        body.clear();
        break;
    default:
        break;
    }
    response.set_content(std::move(body), type);
}

// Runs with the lock held, after API calls only. Following a save, a call 1 second later writes
// nothing and one after 2 seconds does; what changed since the last save is written by stop().
void GameServer::Impl::saveSometimes()
{
    auto now = std::chrono::steady_clock::now();
    if (now - savedAt >= kSaveEvery) {
        savedAt = now;
        world.save();
    }
}

// On the port it had before; a new one only when another program has taken that between two runs.
bool GameServer::Impl::bind()
{
    if (port != 0) {
        // A restart takes the same port or fails, because the game may still hold the old address.
        return http->bind_to_port("127.0.0.1", port);
    }
    // Without a readable number the port stays 0, and a free one is sought below.
    std::ifstream(options.portFile) >> port;
    if (port <= 0 || !http->bind_to_port("127.0.0.1", port)) {
        // A failure is reported as a negative number; as 0 it means unbound, so a later start
        // begins the search again.
        port = std::max(0, http->bind_to_any_port("127.0.0.1"));
    }
    if (port != 0 && !options.portFile.empty()) {
        std::ofstream(options.portFile) << port << '\n';
    }
    return port != 0;
}

GameServer::GameServer(ServerOptions options) : m_impl(std::make_unique<Impl>(std::move(options)))
{
    m_impl->world.load();
}

GameServer::~GameServer()
{
    // After this no handler runs any more, so the violations can be read without the lock.
    stop();
    const std::vector<std::string>& violations = m_impl->conversation.violations;
    for (std::size_t i = m_impl->heard; complain && i < violations.size(); ++i) {
        complain(violations[i]);
    }
}

bool GameServer::start()
{
    Impl& impl = *m_impl;
    // Already started, so a second call does no harm and keeps the port.
    if (impl.thread.joinable()) {
        return true;
    }
    // Each start gets a new HTTP server, so the routes are not added twice.
    impl.http = std::make_unique<LineServer>();
    impl.http->set_socket_options([](socket_t socket) { // by default two games would share a port
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    impl.route();
    if (!impl.bind()) {
        // No thread has been started yet, so start may be tried again.
        return false;
    }
    // Set before the thread starts, or a first delayed reply would take the server for stopped and
    // not wait.
    impl.running = true;
    impl.thread = std::thread([&impl] { impl.http->listen_after_bind(); });
    // Return only when the server is listening: a stop() straight after this would otherwise find
    // nothing to stop and then wait for the thread.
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
        // The lock ends with this block, before the thread is joined. Handlers need it to finish,
        // so joining with it held would never end.
        std::lock_guard lock(impl.mutex);
        // Changed under the lock, so that a reply just about to wait cannot miss the wake-up.
        impl.running = false;
        impl.conversation.loseReplies(); // one may have been on its way
        impl.world.save();
    }
    // Waiting replies are woken first, since the thread ends only after its handlers have.
    impl.stopping.notify_all();
    impl.http->stop();
    impl.thread.join();
}

// Useful only after a successful start; before that the port is 0. It stays the same after stop().
std::string GameServer::baseUrl() const
{
    return "http://127.0.0.1:" + std::to_string(m_impl->port) + "/";
}

std::string GameServer::configUrl() const
{
    return baseUrl() + "app/";
}

// Several faults for the same name strike one request each, in the order they were added.
void GameServer::failNext(const std::string& api, Fault fault)
{
    std::lock_guard lock(m_impl->mutex);
    m_impl->faults.emplace_back(api, fault);
}

void GameServer::loseReplies()
{
    std::lock_guard lock(m_impl->mutex);
    m_impl->conversation.loseReplies();
}

// Maintenance also makes API calls fail, while TooOld shows in the configuration only.
void GameServer::setService(Service service)
{
    std::lock_guard lock(m_impl->mutex);
    m_impl->service = service;
}

std::vector<std::string> GameServer::violations() const
{
    std::lock_guard lock(m_impl->mutex);
    // What is handed out here is not complained about again at the end.
    m_impl->heard = m_impl->conversation.violations.size();
    return m_impl->conversation.violations;
}

std::vector<Received> GameServer::received() const
{
    std::lock_guard lock(m_impl->mutex);
    return m_impl->conversation.received;
}

int GameServer::count(const std::string& api) const
{
    // received() takes the lock itself, and the mutex cannot be taken twice by one thread, so none
    // is taken here. Repeated requests are not counted.
    const std::vector<Received> all = received();
    return int(std::count_if(all.begin(), all.end(),
                             [&](const Received& one) { return one.api == api && !one.repeated; }));
}

void GameServer::clearReceived()
{
    std::lock_guard lock(m_impl->mutex);
    m_impl->conversation.received.clear();
}

constexpr std::string_view kItem = "item_";

// Sets either an item's volume, as in item_12, or a number of the player by its field name. It
// returns false when no numeric field has that name.
bool GameServer::setPlayerNumber(const std::string& member, int64_t value)
{
    std::lock_guard lock(m_impl->mutex);
    World& world = m_impl->world;
    if (member.starts_with(kItem)) {
        const int item = std::atoi(member.c_str() + kItem.size());
        // addItem takes a difference: to get from 5 to 3 it is given -2.
        world.addItem(item, static_cast<int>(value) - world.itemVolume(item));
        return item > 0;
    }
    bool found = false;
    world.player.fields([&](const std::string& name, auto& field) {
        using Field = std::remove_reference_t<decltype(field)>;
        // The lambda is compiled for every type of field, and the cast would not compile for texts
        // and lists, so those are left out at compile time.
        if constexpr (std::is_arithmetic_v<Field>) {
            if (name == member) {
                field = static_cast<Field>(value);
                found = true;
            }
        }
    });
    return found;
}

// A copy taken under the lock, so it stays as it is while the game plays on.
Player GameServer::player() const
{
    std::lock_guard lock(m_impl->mutex);
    return m_impl->world.player;
}

} // namespace standin
