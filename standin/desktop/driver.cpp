/*
 * Runs the game inside this process, with a clock, a phone and a network that the driver controls.
 * The constructor ties them together in an engine::Platform, starts the engine and launches the
 * game; the destructor takes them down again in a fixed order. frames() runs pass(), which runs
 * step(), and step() delivers answers from the network, moves the clock and lets the engine do one
 * frame. Input is posted to the engine first and handled by the frames that follow. Once the game
 * has ended or is in the background, frames() refuses, and the calls built on it pass that answer
 * on.
 */
#include "standin/desktop/driver.h"

#include "engine/button.h"
#include "engine/http.h"
#include "engine/platform.h"
#include "folders.h"
#include "standin/desktop/node_paths.h"
#include "standin/desktop/timed_http.h"
#include "start/launch.h"

#include <atomic>
#include <cmath>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <iomanip>
#include <sstream>
#include <thread>
#include <utility>

namespace standin {

using engine::Node;
using engine::TouchPhase;
using engine::Vec2;
using engine::Widget;

namespace {

// Seconds. secondsOf takes it off, and the engine and the server get it as their UTC offset; the
// three must agree, or the game would show another hour than the date in the options.
constexpr int kJapanOffset = 9 * 3600;
constexpr int kQuietFrames = 10;           // a request follows another within so many frames
constexpr double kDrawInterval = 1.0 / 60; // seconds, with a window
constexpr double kAwaySleep = 0.05;
constexpr const char *kTownFile = "server_town.json", *kPortFile = "server_port"; // in the data directory
constexpr const char* kStoreFile = "phone_store.txt";

// timegm reads the fields as UTC whatever the machine's own time zone is, and the offset then
// makes them Japanese time: "2016-12-01 12:00:00" becomes 03:00 UTC, 1480561200.
int64_t secondsOf(const std::string& date)
{
    std::tm time{};
    std::istringstream(date) >> std::get_time(&time, "%Y-%m-%d %H:%M:%S");
    return int64_t(timegm(&time)) - kJapanOffset;
}

std::string newFolder()
{
    // mkdtemp writes over the six X in this string's own buffer and creates the directory, so name
    // holds the real path afterwards.
    std::string name = (std::filesystem::temp_directory_path() / "brickhaven-XXXXXX").string();
    return mkdtemp(name.data()) ? name : std::string();
}

Vec2 centreOf(const Node& node)
{
    return node.toStage(Vec2{node.size().width / 2, node.size().height / 2});
}

// Why a finger can't reach the node; empty when it can.
std::string obstacle(const Node& node)
{
    // The tests run from the plainest reason to the subtlest, and the first that applies is the
    // answer.
    if (!node.shown()) {
        return "hidden";
    }
    auto* widget = dynamic_cast<const Widget*>(&node);
    // A button that takes no touches counts as disabled. Another widget that takes none may still
    // be worth pressing, for instance a label on a button, so it goes on to the tests below.
    if (widget &&
        (!widget->enabled() || (dynamic_cast<const engine::Button*>(widget) && !widget->touchable()))) {
        return "disabled";
    }
    // Only the centre matters, because that is where hold() puts the finger. A node that is partly
    // off the screen passes if its centre is on it.
    Vec2 point = centreOf(node);
    if (!engine::Rect{0, 0, engine::director().visibleSize().width, engine::director().visibleSize().height}
             .contains(point)) {
        return "off the screen";
    }
    const Widget* target = engine::touchTarget(point);
    // A touchable widget has to be the target itself. For other nodes it is enough that nothing
    // takes the touch there, or that the taker lies inside the node or around it.
    bool reached = widget && widget->touchable() ? target == widget
                                                 : !target || target->liesIn(node) || node.liesIn(*target);
    return reached ? "" : "covered";
}

} // namespace

// Read by the server's threads too.
class Clock
{
public:
    explicit Clock(int64_t start) : m_start(start), m_millis(start) {}
    int64_t millis() const { return m_millis; }
    // Adds up the seconds and rounds the sum, not each step: 60 frames of 1/60 second make 1000
    // ms, where steps rounded to 17 ms would make 1020. Only m_millis is atomic, so advance()
    // belongs to one thread.
    void advance(double seconds)
    {
        m_seconds += seconds;
        m_millis = m_start + std::llround(m_seconds * 1000);
    }

private:
    const int64_t m_start;
    double m_seconds = 0;
    std::atomic<int64_t> m_millis;
};

std::ostream& operator<<(std::ostream& out, const Answer& answer)
{
    return out << (answer.ok ? "ok" : "error") << (answer.text.empty() ? "" : " ") << oneLine(answer.text);
}

// m_options must be initialised before m_clock, which reads the date from it; the order of the
// members in the class sees to that.
Driver::Driver(DriverOptions options)
    : m_options(std::move(options)), m_clock(std::make_shared<Clock>(secondsOf(m_options.date) * 1000)),
      m_phone(std::make_shared<Activity>())
{
    // A window always means real time.
    m_options.realTime |= !m_options.headless;
    if (m_options.dataDir.empty()) {
        m_options.dataDir = newFolder();
        // Remembered so that the destructor deletes only a folder made here, never one the caller
        // named.
        m_ownsDataDir = true;
    }
    std::filesystem::create_directories(m_options.dataDir);

    engine::Platform platform;
    platform.nowMillis = [clock = m_clock] { return clock->millis(); };
    platform.utcOffset = kJapanOffset;
    // Ends in a slash because file names are simply appended to it.
    platform.writableDir = std::filesystem::absolute(m_options.dataDir).string() + '/';
    platform.resourceDir = BRICKHAVEN_RESOURCES "/";
    platform.language = m_options.lang;
    platform.country = m_options.lang == "en" ? "US" : "JP";
    platform.host = m_phone;
    platform.windowWidth = m_options.width;
    platform.windowHeight = m_options.height;
    platform.headless = platform.silent = m_options.headless;
    platform.diagnostics = m_options.diagnostics;

    // With a script m_wire stays null, and with a script or a given address m_server does too;
    // code further down has to test for that.
    if (m_options.http) {
        platform.http = m_options.http;
    } else {
        m_wire = std::make_shared<TimedHttp>(engine::makeHttpTransport(platform.writableDir + "cookies.txt"));
        platform.http = m_wire;
        if (m_options.configUrl.empty()) {
            m_server = std::make_unique<GameServer>(ServerOptions{
                .masterDir = m_options.masterDir.empty() ? BRICKHAVEN_MASTER : m_options.masterDir,
                .townFile = platform.writableDir + kTownFile,
                .portFile = platform.writableDir + kPortFile,
                .town = m_options.town,
                .now = [clock = m_clock] { return clock->millis() / 1000; },
                .utcOffset = kJapanOffset,
                .everyMonth = m_options.everyMonth,
                .resourceDir = platform.resourceDir,
            });
            // Holds a bare pointer to the server, so the server has to outlive the wire's work.
            // The destructor closes the wire first for that reason.
            m_wire->gaveUp = [server = m_server.get()] { server->loseReplies(); };
            m_server->start();
            m_options.configUrl = m_server->configUrl();
            support_server = m_server->baseUrl();
        }
    }
    if (!m_options.configUrl.empty()) {
        config_server = m_options.configUrl;
    }

    // Has to come before engine::start, which is handed the platform by move; writableDir can't be
    // relied on afterwards.
    m_phone->store.open(platform.writableDir + kStoreFile);
    engine::start(std::move(platform));
    // Seeded before the launch, so that random numbers drawn while the game starts up follow from
    // the seed too.
    engine::seedRandom(m_options.seed);
    m_game = std::make_unique<AppShell>();
    engine::launch(*m_game);
    // Lets pace() measure the first frame from the end of the launch.
    m_lastFrame = m_lastDrawn = std::chrono::steady_clock::now();
}

// The network closes first, then the engine stops and lets go of the platform, then the server
// goes. The folder comes last because the server's files are in it. remove_all gets an error code
// so that a failure doesn't throw out of the destructor.
Driver::~Driver()
{
    if (m_wire) {
        m_wire->close();
    }
    if (m_options.http) {
        m_options.http->close();
    }
    engine::stop();
    engine::setPlatform({});
    m_server.reset();
    if (m_ownsDataDir) {
        std::error_code ignored;
        std::filesystem::remove_all(m_options.dataDir, ignored);
    }
}

int64_t Driver::nowMillis() const
{
    return m_clock->millis();
}

// --- time --------------------------------------------------------------------------------------------

Answer Driver::refuse() const
{
    // Callers come here when the game has ended or is away; if both are true, the end is what
    // counts.
    return Answer::error(m_running ? "the game is in the background" : "the game has ended");
}

// Where time is the game's own, nothing is under way between two calls: what a test then does to the clock
// and the server meets the same requests on every machine.
void Driver::awaitServer()
{
    if (m_wire && !m_options.realTime) {
        m_wire->await();
    }
}

void Driver::step()
{
    // The wait before the frame lets answers to earlier requests arrive in time for deliver(). The
    // one after it covers requests sent by the frame itself, before the caller can touch the clock
    // or the server.
    awaitServer();
    double seconds = m_options.realTime ? pace() : engine::director().frameInterval();
    if (m_options.http) {
        m_options.http->deliver();
    } else {
        m_wire->deliver();
    }
    auto now = std::chrono::steady_clock::now();
    // Without a window frames are counted: with drawnEach at 3, every third is drawn, and at 0
    // none is. With a window the time since the last drawing decides, so faster frames don't all
    // draw.
    bool draw = m_options.headless
                    ? m_options.drawnEach > 0 && ++m_undrawn >= m_options.drawnEach
                    : std::chrono::duration<double>(now - m_lastDrawn).count() >= kDrawInterval;
    if (draw) {
        m_undrawn = 0;
        m_lastDrawn = now;
    }
    // In real time followTheDesk() has already moved the clock; doing it here as well would count
    // the time twice.
    if (!m_options.realTime) {
        m_clock->advance(seconds);
    }
    m_running = engine::frame(seconds, draw);
    awaitServer();
}

// Sleeps until the next frame is due and returns the time since the last one. A late frame is not made
// up for by another.
double Driver::pace()
{
    using Duration = std::chrono::steady_clock::duration;
    auto interval = std::chrono::duration_cast<Duration>(
        std::chrono::duration<double>(engine::director().frameInterval()));
    auto due = m_lastFrame + interval;
    std::this_thread::sleep_until(due);
    auto now = std::chrono::steady_clock::now();
    // A frame late by less than an interval counts as on time, which keeps the rhythm. At 60
    // frames a second, waking 5 ms late still returns 16.7 ms; waking 40 ms late returns 56.7 ms,
    // and the next frame is due a full interval from now.
    auto frame = now - due < interval ? due : now;
    return std::chrono::duration<double>(frame - std::exchange(m_lastFrame, frame)).count();
}

// The town goes on while frames are slow and while the machine sleeps.
void Driver::followTheDesk()
{
    // Uses the system clock because a steady clock may stand still while the machine sleeps.
    auto now = std::chrono::system_clock::now();
    auto passed = now - std::exchange(m_deskTime, now);
    // If the desk's clock was set back, no time passes, and counting goes on from the new time.
    m_clock->advance(std::max(0.0, std::chrono::duration<double>(passed).count()));
}

void Driver::pass()
{
    if (m_options.realTime) {
        followTheDesk();
    }
    if (!m_options.headless) {
        takeWindowEvents();
    }
    if (m_away) {
        std::this_thread::sleep_for(std::chrono::duration<double>(kAwaySleep));
        // Without this, the first frame after the return would get the whole absence as its
        // length.
        m_lastFrame = std::chrono::steady_clock::now();
    } else if (m_running) {
        step();
    }
}

Answer Driver::frames(int count)
{
    for (int i = 0; i < count; ++i) {
        // Asked before each frame, since the one before may have ended the game. A game that ends
        // in the last frame still answers ok.
        if (!m_running || m_away) {
            return refuse();
        }
        pass();
    }
    return {};
}

Answer Driver::until(const std::function<bool()>& reached, double seconds)
{
    // The limit is in the game's time, not the caller's. The condition is tested before the limit,
    // so one that already holds succeeds without a frame, even with 0 seconds.
    int64_t end = nowMillis() + std::llround(seconds * 1000);
    while (!reached()) {
        if (nowMillis() >= end) {
            return Answer::error("time is over");
        }
        if (Answer answer = frames(1); !answer) {
            return answer;
        }
    }
    return {};
}

Answer Driver::settle(double seconds)
{
    // Counts checks in a row with no request under way; a single request sets it back to 0. With
    // nothing on the wire from the start, the eleventh check succeeds, after ten frames.
    int quiet = 0;
    return until([&] { return (quiet = engine::http().underWay() ? 0 : quiet + 1) > kQuietFrames; }, seconds);
}

Answer Driver::wait(double seconds)
{
    // Requests already sent are answered at the old time before the clock jumps. The game notices
    // the jump only in its next frame.
    awaitServer();
    m_clock->advance(seconds);
    return {};
}

Answer Driver::background()
{
    if (!m_running || m_away) {
        return refuse();
    }
    m_away = true;
    engine::toBackground();
    return {};
}

Answer Driver::foreground()
{
    if (!m_away) {
        return Answer::error("the game is not in the background");
    }
    m_away = false;
    engine::toForeground();
    return {};
}

// --- input -------------------------------------------------------------------------------------------

Answer Driver::press(Vec2 point, int count)
{
    touch(TouchPhase::Began, 0, point.x, point.y);
    Answer answer = frames(count);
    // The finger is lifted even when the frames were refused, so that no touch stays down. The
    // extra frame below lets the game handle the release before lastTouch() is read.
    touch(TouchPhase::Ended, 0, point.x, point.y);
    if (answer) {
        answer = frames(1);
    }
    const engine::TouchAnswer& touched = engine::lastTouch();
    return !answer                   ? answer
           : touched.refusal.empty() ? Answer{true, touched.taker}
                                     : Answer::error("refused: " + touched.refusal);
}

Answer Driver::tap(float x, float y)
{
    return press({x, y}, 1);
}

Answer Driver::tap(const std::string& path)
{
    return hold(path, 1);
}

// Of several nodes with the name, the first that a finger can reach.
Answer Driver::hold(const std::string& path, int count)
{
    std::string reason = "not found";
    if (Node* scene = engine::director().runningScene()) {
        for (Node* node : findNodes(*scene, path)) {
            std::string why = obstacle(*node);
            if (why.empty()) {
                return press(centreOf(*node), count);
            }
            // Keeps the first reason that says more than "hidden": for nodes that are hidden,
            // covered and disabled, in that order, the answer is "covered".
            reason = reason == "not found" || reason == "hidden" ? why : reason;
        }
    }
    return Answer::error(path + " is " + reason);
}

Answer Driver::drag(float x1, float y1, float x2, float y2, int count)
{
    touch(TouchPhase::Began, 0, x1, y1);
    // Each turn runs a frame before it posts the next move, so the press is handled on its own
    // first. From 0 to 100 in 10 frames the finger stops at 10, 20 and so on up to 100.
    for (int i = 1; i <= count; ++i) {
        if (Answer answer = frames(1); !answer) {
            return answer;
        }
        float share = float(i) / float(count);
        touch(TouchPhase::Moved, 0, x1 + (x2 - x1) * share, y1 + (y2 - y1) * share);
    }
    // Gives the last move a frame of its own before the finger goes up.
    frames(1);
    touch(TouchPhase::Ended, 0, x2, y2);
    return frames(1);
}

Answer Driver::touch(TouchPhase phase, int id, float x, float y)
{
    engine::postTouches(phase, {{id, x, y}});
    return {};
}

Answer Driver::key(const std::string& name)
{
    if (name != "back") {
        return Answer::error("the phone has no key " + name);
    }
    engine::postKey(engine::kKeyBack);
    return frames(1);
}

Answer Driver::type(const std::string& text)
{
    engine::postText(text);
    return frames(1);
}

// --- looking -----------------------------------------------------------------------------------------

Node* Driver::find(const std::string& path) const
{
    Node* scene = engine::director().runningScene();
    if (!scene) {
        return nullptr;
    }
    std::vector<Node*> found = findNodes(*scene, path);
    for (Node* node : found) {
        if (node->shown()) {
            return node;
        }
    }
    return found.empty() ? nullptr : found.front();
}

Answer Driver::text(const std::string& path) const
{
    Node* node = find(path);
    if (!node) {
        return Answer::error(path + " is not found");
    }
    auto text = textOf(*node);
    // An empty text is still a result; only a node without any text is an error.
    return text ? Answer{true, *text} : Answer::error(path + " has no text");
}

Answer Driver::tree(std::ostream& out, const std::string& path) const
{
    Node* node = find(path);
    if (!node) {
        return Answer::error(path.empty() ? "no scene is running" : path + " is not found");
    }
    printTree(out, *node);
    return {};
}

Answer Driver::shot(const std::string& file)
{
    return engine::savePicture(file) ? Answer{} : Answer::error("can't write " + file);
}

Answer Driver::delayAnswer(const std::string& api, double seconds)
{
    // Null only with a script, so a delay works for a given address as well.
    if (!m_wire) {
        return Answer::error("there is no server");
    }
    m_wire->delayNext(api, std::llround(seconds * 1000));
    return {};
}

} // namespace standin
