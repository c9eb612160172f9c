#pragma once

#include <chrono>
#include <string>
#include <thread>
#include <vector>

// The way to the net as a phone has it: a SOCKS proxy on the loopback that is one round trip away. Opening a
// line takes one for TCP and one for TLS; how much a line carries isn't limited.
class PhoneLine
{
public:
    explicit PhoneLine(std::chrono::milliseconds roundTrip);
    ~PhoneLine(); // once its users are gone
    PhoneLine(const PhoneLine&) = delete;
    PhoneLine& operator=(const PhoneLine&) = delete;
    std::string address() const;

private:
    void carry(int phone) const;

    const std::chrono::milliseconds m_roundTrip;
    int m_door = -1;
    std::vector<std::thread> m_lines;
    std::thread m_opener;
};
