/*
 * Carries connections through a local SOCKS5 proxy that holds back each piece of data, so that a
 * fast machine feels the delay of a phone's network. One thread accepts, and each accepted
 * connection gets a thread in carry(), which starts another for the way back. After the handshake
 * the two directions run on their own in pass(), each with its own queue of data under way. The
 * destructor waits for all of these threads.
 */
#include "phone_line.h"

#include <algorithm>
#include <arpa/inet.h>
#include <array>
#include <deque>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <utility>

using Clock = std::chrono::steady_clock;

namespace {

// The port must already be in network byte order. Port 0 lets the system choose one when it is
// bound.
sockaddr_in loopback(in_port_t port)
{
    return {.sin_family = AF_INET, .sin_port = port, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
}

int openSocket()
{
    const int line = socket(AF_INET, SOCK_STREAM, 0), yes = 1;
    // Small pieces go out at once; otherwise the system could hold them back and add to the delay
    // that is meant.
    setsockopt(line, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    return line;
}

// What the phone asks for, whatever its address, is a port of this machine.
int connectAsAsked(int phone)
{
    std::array<unsigned char, 258> words;
    const auto read = [&](std::size_t count) { return recv(phone, words.data(), count, MSG_WAITALL) > 0; };
    // The SOCKS5 handshake: version and number of methods, the methods, the answer that no login
    // is needed, then a request that takes ten bytes with an IPv4 address. The port is in its last
    // two bytes.
    if (!read(2) || !read(words[1]) || send(phone, "\5\0", 2, MSG_NOSIGNAL) < 0 || !read(10)) {
        return -1;
    }
    const int server = openSocket();
    // Puts the two bytes together as they came, which on a little-endian machine leaves them in
    // network order. Port 8080 arrives as 1F 90 and is stored as 1F 90.
    const sockaddr_in address = loopback(static_cast<in_port_t>(words[8] | words[9] << 8));
    const bool reached = connect(server, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
    const char answer[10] = {5, static_cast<char>(reached ? 0 : 5), 0, 1};
    send(phone, answer, sizeof answer, MSG_NOSIGNAL);
    return server;
}

// One direction: what goes in comes out so much later, but nothing sets off before the line is ready.
void pass(int from, int to, Clock::duration delay, Clock::time_point ready)
{
    std::deque<std::pair<Clock::time_point, std::string>> underWay;
    std::array<char, 65536> bytes;
    for (bool open = true; open || !underWay.empty();) {
        // Sleeps until the oldest piece is due. With nothing under way an hour stands for no
        // deadline, and a piece that is overdue gives a wait of zero.
        const auto left = underWay.empty() ? std::chrono::hours(1) : underWay.front().first - Clock::now();
        const auto nanos = std::max<long>(0, std::chrono::nanoseconds(left).count());
        const timespec wait{nanos / 1'000'000'000, nanos % 1'000'000'000};
        // After the sender has closed, a descriptor of -1 makes ppoll ignore the socket and act as
        // a timer alone until the queue is empty.
        pollfd in{open ? from : -1, POLLIN, 0};
        if (ppoll(&in, 1, &wait, nullptr) > 0) {
            const ssize_t count = recv(from, bytes.data(), bytes.size(), 0);
            open = count > 0;
            if (open) {
                // With a round trip of 100 ms, the line is ready 200 ms after it was accepted;
                // data read at 20 ms leaves at 200 + 50 = 250 ms. The due times don't decrease, so
                // the front of the queue is the next to go.
                underWay.emplace_back(std::max(Clock::now(), ready) + delay,
                                      std::string(bytes.data(), std::size_t(count)));
            }
        } else if (!underWay.empty()) {
            send(to, underWay.front().second.data(), underWay.front().second.size(), MSG_NOSIGNAL);
            underWay.pop_front();
        }
    }
    // Passes on the end of the data, after the last piece; the other direction stays open.
    shutdown(to, SHUT_WR);
}

} // namespace

PhoneLine::PhoneLine(std::chrono::milliseconds roundTrip) : m_roundTrip(roundTrip), m_door(openSocket())
{
    const sockaddr_in any = loopback(0);
    bind(m_door, reinterpret_cast<const sockaddr*>(&any), sizeof any);
    listen(m_door, SOMAXCONN);
    m_opener = std::thread([this] {
        for (int phone = 0; (phone = accept(m_door, nullptr, nullptr)) >= 0;) {
            m_lines.emplace_back([this, phone] { carry(phone); });
        }
    });
}

PhoneLine::~PhoneLine()
{
    // Wakes the thread that waits in accept(), which then fails and ends its loop. That thread is
    // joined first, so that m_lines no longer grows while it is walked.
    shutdown(m_door, SHUT_RDWR);
    m_opener.join();
    for (std::thread& line : m_lines) {
        line.join();
    }
    close(m_door);
}

std::string PhoneLine::address() const
{
    sockaddr_in own{};
    socklen_t size = sizeof own;
    getsockname(m_door, reinterpret_cast<sockaddr*>(&own), &size);
    return "socks5://127.0.0.1:" + std::to_string(ntohs(own.sin_port));
}

void PhoneLine::carry(int phone) const
{
    // Taken before the handshake, so the time that takes counts towards the two round trips.
    const Clock::time_point ready = Clock::now() + 2 * m_roundTrip;
    const int server = connectAsAsked(phone);
    // The thread refers to variables of this call, and both directions use both sockets; hence the
    // join before anything is closed.
    std::thread back([&] { pass(server, phone, m_roundTrip / 2, ready); });
    pass(phone, server, m_roundTrip / 2, ready);
    back.join();
    close(server);
    close(phone);
}
