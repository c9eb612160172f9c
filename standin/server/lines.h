#pragma once

#include <httplib.h>
#include <mutex>
#include <set>

namespace standin {

// Keeps lines open for the next request, as servers on the net do, and lets go of them when it stops.
class LineServer : public httplib::Server
{
public:
    LineServer();
    void stop();
    static void endLine(bool afterReply); // by a handler: its own, without a word about it

private:
    bool process_and_close_socket(socket_t socket) override;

    std::mutex m_lock;
    std::set<socket_t> m_lines;
    bool m_stopping = false;
};

} // namespace standin
