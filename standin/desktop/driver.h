#pragma once

#include "engine/director.h"
#include "engine/loop.h"
#include "standin/activity/activity.h"
#include "standin/desktop/scripted_http.h"
#include "standin/server/server.h"

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <ostream>
#include <string>

namespace testing {
class AssertionResult;
}

namespace standin {

class Clock;
class TimedHttp;

struct DriverOptions
{
    bool headless = true;
    bool realTime = false;    // without a window too: nobody waits for the server, as on a phone
    int drawnEach = 0;        // so many frames, without a window; 0 only draws pictures that are asked for
    bool diagnostics = false; // on standard error
    int width = 800, height = 480;
    std::string lang = "ja";                  // ja | en
    std::string date = "2016-12-01 12:00:00"; // where the game's clock starts, Japanese time
    int64_t seed = 1;
    std::string dataDir; // the writable directory; empty = a new one that goes with the driver

    // Where the game's requests go: a script, else an address, else a stand-in server of its own.
    std::shared_ptr<ScriptedHttp> http;
    std::string configUrl;
    std::string town = "small"; // what that server gives a new player: new | small | full
    std::string masterDir;      // its tables; empty = the usual ones
    bool everyMonth = false;    // has its event there; else only December 2016
};

// Outcome of a command: fine, perhaps with a result, or refused with the reason.
struct Answer
{
    bool ok = true;
    std::string text;
    explicit operator bool() const { return ok; }
    operator testing::AssertionResult() const; // for the tests, which have it: a failed one tells why
    static Answer error(std::string reason) { return {false, std::move(reason)}; }
};
std::ostream& operator<<(std::ostream& out, const Answer& answer); // "ok …" or "error …"

// Runs the whole game, with a window or without, and does with it what a player and the phone do.
// Without a window and the real time, the game's moves only in frames and wait(), and both wait for the
// server's answers: every run is the same.
class Driver
{
public:
    explicit Driver(DriverOptions options = {});
    ~Driver();
    Driver(const Driver&) = delete;
    Driver& operator=(const Driver&) = delete;

    // --- time -----------------------------------------------------------------------------------
    Answer frames(int count);
    Answer settle(double seconds = 60); // until nothing is on the wire and nothing follows
    Answer until(const std::function<bool()>& reached, double seconds = 60);
    Answer wait(double seconds); // passes without frames
    Answer background();
    Answer foreground();
    void pass(); // one turn of the window's loop: its events and, unless in the background, a frame
    bool running() const { return m_running; } // false once the game has ended itself
    int64_t nowMillis() const;

    // --- input: takes the frames that handle it -------------------------------------------------
    // A tap answers who took it, or why nobody did.
    // A path names nodes anywhere in the running scene: "Button_Login", "window/btn_close", "#12", "row[3]".
    Answer tap(const std::string& path);
    Answer tap(float x, float y);
    Answer hold(const std::string& path, int frames);
    Answer drag(float x1, float y1, float x2, float y2, int frames);
    Answer touch(engine::TouchPhase phase, int id, float x, float y); // handled in the next frame
    Answer key(const std::string& name);                              // "back"
    Answer type(const std::string& text);                             // into the open edit box; "\n" ends

    // --- looking --------------------------------------------------------------------------------
    engine::Node* find(const std::string& path) const; // the first that is shown, else the first, else null
    template <class T> T* find(const std::string& path) const { return dynamic_cast<T*>(find(path)); }
    Answer text(const std::string& path) const;
    Answer tree(std::ostream& out, const std::string& path = {}) const;
    Answer shot(const std::string& file); // as the screen stands

    // --- the world outside ----------------------------------------------------------------------
    Activity& phone() { return *m_phone; }
    GameServer* server() { return m_server.get(); }  // null with a script or another address
    ScriptedHttp& http() { return *m_options.http; } // only with a script
    // The answer to the next request of this name comes so much later.
    Answer delayAnswer(const std::string& api, double seconds);

private:
    Answer refuse() const;
    void awaitServer();
    void step();
    double pace();
    void followTheDesk();
    void takeWindowEvents();
    Answer press(engine::Vec2 point, int frames);

    DriverOptions m_options;
    std::shared_ptr<Clock> m_clock;
    std::shared_ptr<Activity> m_phone;
    std::shared_ptr<TimedHttp> m_wire;
    std::unique_ptr<GameServer> m_server;
    std::unique_ptr<engine::Application> m_game;
    bool m_ownsDataDir = false;
    bool m_running = true;
    bool m_away = false;
    int m_undrawn = 0; // frames
    std::chrono::steady_clock::time_point m_lastFrame, m_lastDrawn;
    std::chrono::system_clock::time_point m_deskTime = std::chrono::system_clock::now();
};

} // namespace standin
