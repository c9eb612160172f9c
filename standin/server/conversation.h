#pragma once

#include "standin/server/api.h"
#include "standin/server/wire.h"
#include <deque>

namespace standin {

// The protocol with the one client: each reply brings the key and the id for the next request. A request
// whose reply was lost comes again under the old ones; it is answered as before and not applied again.
class Conversation
{
public:
    explicit Conversation(World& world);

    std::string begin(const std::string& body); // a new session, in plain text
    // `error` not 0: that error reply, and nothing is applied.
    std::string answer(const std::string& api, int requestId, const std::string& body, int error);

    // What becomes of the latest reply, as far as the server knows.
    enum Delivery { Arrives, Delayed, Lost };
    void setDelivery(int requestId, Delivery delivery);
    void loseReplies();

    std::vector<std::string> violations;
    std::vector<Received> received;

private:
    struct Exchange
    {
        int id = -1;
        Key key;
        std::string api, body, reply;
        Delivery delivery = Arrives;
    };
    // Each program that has begun keeps its own; only the last one to log in has the session.
    struct Line
    {
        Exchange last;
        int nextId = 0;
        Key nextKey;
        std::string sessionId;
    };

    void chooseLine(int requestId);
    bool isRepeated(const std::string& api, int requestId, const std::string& body);
    bool read(const std::string& api, const std::string& body, Object& members);
    int check(const Api& api, const Object& members); // 0 or the error
    bool checkMembers(const Api& api, const Object& members);
    bool checkSession(const Object& members, const std::string& api);
    Object envelope() const;
    void violate(const std::string& api, const std::string& what);

    World& m_world;
    std::map<std::string, const Api*> m_apis;
    std::deque<Line> m_lines{1};
    Line* m_line = &m_lines.back(); // whose request is being answered
    std::string m_sessionId, m_sessionKey;
};

} // namespace standin
