#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace standin {

struct Player; // standin/server/player.h

struct ServerOptions
{
    std::string masterDir;        // NAME.json, one master table each
    std::string townFile;         // the player's town is kept here; empty = memory only
    std::string portFile;         // keeps the port, so that addresses the game has stored stay good
    std::string town = "small";   // what a new player gets: new | small | full
    std::function<int64_t()> now; // the game's clock, Unix seconds; called on server threads too
    int utcOffset = 9 * 3600;     // the player's time zone: date texts are local times
    bool everyMonth = false;      // has its event, raids, orders and gacha; else only December 2016
    std::string resourceDir;      // the app's resources; the resource pack is made from a few of them
};

// What goes wrong, once, with the next request of a kind.
struct Fault
{
    enum Kind {
        LoseRequest, // status 500, nothing is applied
        LoseReply,   // applied, but the reply breaks off
        DropRequest, // the line ends without a word, nothing is applied
        DropReply,   // applied, but the line ends before the reply
        DropLine,    // answered; then the line ends
        Delay,       // answered after `value` milliseconds
        ErrorCode,   // the error reply `value`, nothing is applied
        Garbage,     // applied, answered with text that nobody can read
        CutBody,     // applied, answered with the first half of the reply
        EmptyBody,   // applied, answered with nothing
    };
    Kind kind = LoseRequest;
    int value = 0;
};

struct Received
{
    std::string api;
    std::map<std::string, std::string> members; // texts decoded, lists as JSON
    bool repeated = false;                      // sent again after a lost reply: answered, not applied
    int error = 0;                              // 0 = done
};

// A game server for one player on 127.0.0.1. All methods may be called from any thread.
class GameServer
{
public:
    explicit GameServer(ServerOptions options);
    ~GameServer();

    bool start(); // after stop() on the same port and with the same town
    void stop();
    std::string baseUrl() const;   // game requests and web pages
    std::string configUrl() const; // the fixed address an app is built with; "config?…" follows

    // API name, or "config", "master", "resource", "profile" for what is fetched; "" = the next of any.
    void failNext(const std::string& api, Fault fault);
    void loseReplies(); // those given so far may come again: the client didn't get them
    enum class Service { Open, Maintenance, TooOld };
    void setService(Service service);

    std::vector<std::string> violations() const; // what the client did against the protocol
    // Those that nobody has asked for are told when the server goes.
    static inline std::function<void(const std::string& violation)> complain;
    std::vector<Received> received() const;  // game requests in order of arrival
    int count(const std::string& api) const; // of them, each once though it was repeated
    void clearReceived();

    // Changes the town behind the client's back (coins, items, …); `member` as in the town file,
    // or "item_101".
    bool setPlayerNumber(const std::string& member, int64_t value);
    Player player() const;

private:
    struct Impl;
    std::unique_ptr<Impl> m_impl;
};

} // namespace standin
