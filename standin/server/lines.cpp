#include "standin/server/lines.h"

#include <array>
#include <string_view>
#include <sys/socket.h>
#include <unistd.h>

namespace standin {

namespace {

constexpr size_t kMostLines = 16; // more than the game keeps

thread_local socket_t served = INVALID_SOCKET; // each line has a thread of its own

class Line : public httplib::Stream
{
public:
    bool is_readable() const override { return true; } // else read() tells
    bool is_writable() const override { return true; }
    ssize_t read(char* bytes, size_t size) override // headers are asked for byte by byte
    {
        if (m_waiting.empty()) {
            const ssize_t count = recv(served, m_block.data(), m_block.size(), 0);
            if (count <= 0) {
                return count;
            }
            m_waiting = {m_block.data(), size_t(count)};
        }
        size = m_waiting.copy(bytes, size);
        m_waiting.remove_prefix(size);
        return ssize_t(size);
    }
    ssize_t write(const char* bytes, size_t size) override { return send(served, bytes, size, MSG_NOSIGNAL); }
    void get_remote_ip_and_port(std::string&, int&) const override {}
    void get_local_ip_and_port(std::string&, int&) const override {}
    socket_t socket() const override { return served; }

private:
    std::array<char, 4096> m_block;
    std::string_view m_waiting; // in it
};

} // namespace

LineServer::LineServer()
{
    new_task_queue = [] { return new httplib::ThreadPool(kMostLines); };
    set_tcp_nodelay(true); // else the end of a reply waits for a word from the other side
}

// A request that has begun is still answered.
void LineServer::stop()
{
    Server::stop();
    std::lock_guard guard(m_lock);
    m_stopping = true;
    for (socket_t line : m_lines) {
        shutdown(line, SHUT_RD);
    }
}

void LineServer::endLine(bool afterReply)
{
    shutdown(served, afterReply ? SHUT_RD : SHUT_RDWR);
}

bool LineServer::process_and_close_socket(socket_t socket)
{
    {
        std::lock_guard guard(m_lock);
        m_lines.insert(socket);
        if (m_stopping) {
            shutdown(socket, SHUT_RD);
        }
    }
    served = socket;
    Line line;
    bool closed = false;
    while (!closed && process_request(line, false, closed, nullptr)) {
    }
    std::lock_guard guard(m_lock);
    m_lines.erase(socket);
    shutdown(socket, SHUT_RDWR);
    return close(socket) == 0;
}

} // namespace standin
