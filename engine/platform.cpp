/*
 * Keeps the one Platform of the process and answers for clock, time zone, random numbers and
 * logging from it. Where its functions are empty, the system clock and a generator of our own step
 * in.
 */
#include "engine/platform.h"

#include <SDL_log.h>

#include <chrono>
#include <cstdarg>

namespace engine {
namespace {

Platform g_platform;
uint64_t g_seed = 0x1234ABCD330E;

} // namespace

const Platform& platform()
{
    return g_platform;
}

void setPlatform(Platform platform)
{
    g_platform = std::move(platform);
}

int64_t nowMillis()
{
    if (g_platform.nowMillis) {
        return g_platform.nowMillis();
    }
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

std::tm localTime(int64_t seconds)
{
    // The shifted time is read as UTC, so the system's own zone plays no part: with an offset of
    // 32400, second 0 is 09:00. timeFromLocal undoes this.
    time_t shifted = seconds + g_platform.utcOffset;
    std::tm time{};
    gmtime_r(&shifted, &time);
    return time;
}

int64_t timeFromLocal(std::tm time)
{
    time.tm_isdst = 0;
    return int64_t(timegm(&time)) - g_platform.utcOffset;
}

// The 48-bit linear congruential generator of the C library, seeded the same way, but our own state:
// nobody else draws from it.
int32_t random31()
{
    if (g_platform.random) {
        return int32_t(g_platform.random() & 0x7FFFFFFF);
    }
    g_seed = (g_seed * 0x5DEECE66DULL + 0xB) & 0xFFFFFFFFFFFFULL;
    // The upper 31 of 48 bits, so never negative; the low bits of such a generator repeat soonest.
    return int32_t(g_seed >> 17);
}

void seedRandom(int64_t seed)
{
    // Only the low 32 bits of the seed count.
    g_seed = ((uint64_t(seed) & 0xFFFFFFFFULL) << 16) | 0x330E;
}

void warn(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    SDL_LogMessageV(SDL_LOG_CATEGORY_APPLICATION, SDL_LOG_PRIORITY_WARN, format, arguments);
    va_end(arguments);
}

void debugLog(const char* format, ...)
{
    if (!g_platform.diagnostics) {
        return;
    }
    va_list arguments;
    va_start(arguments, format);
    SDL_LogMessageV(SDL_LOG_CATEGORY_APPLICATION, SDL_LOG_PRIORITY_INFO, format, arguments);
    va_end(arguments);
}

} // namespace engine
