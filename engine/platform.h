#pragma once

#include <cstdint>
#include <ctime>
#include <functional>
#include <memory>
#include <string>

namespace engine {

class HttpTransport;
class HostActivity;

// Everything that comes from outside, handed in once at the start. The desktop passes the real things,
// a test its own; the game asks nobody else.
struct Platform
{
    std::function<int64_t()> nowMillis; // wall clock since 1970; empty = the system's
    int utcOffset = 9 * 3600;           // the device's time zone, seconds; no daylight saving
    std::function<int64_t()> random;    // 0 to 2^31 - 1; empty = a generator that seedRandom seeds
    std::string writableDir;
    std::string resourceDir;
    std::string language = "ja"; // "ja" or "en"
    std::string country = "JP";
    std::shared_ptr<HttpTransport> http; // empty = libcurl
    std::shared_ptr<HostActivity> host;  // empty = nothing answers
    int windowWidth = 800, windowHeight = 480;
    bool headless = false;
    bool silent = false;      // no sound device
    bool diagnostics = false; // debugLog prints
};

const Platform& platform();
void setPlatform(Platform platform); // called by start()

int64_t nowMillis();
inline int64_t now()
{
    return nowMillis() / 1000;
}
std::tm localTime(int64_t seconds);
int64_t timeFromLocal(std::tm time); // fields out of range are carried over
int32_t random31();                  // 0 to 2^31 - 1
inline int32_t randomBelow(int32_t limit)
{
    return random31() % limit;
}
void seedRandom(int64_t seed);

void warn(const char* format, ...) __attribute__((format(printf, 1, 2)));     // always
void debugLog(const char* format, ...) __attribute__((format(printf, 1, 2))); // for developers only

} // namespace engine
