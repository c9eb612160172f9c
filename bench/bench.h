#pragma once

#include <algorithm>
#include <chrono>
#include <ctime>
#include <string>
#include <vector>

// A measurement: BENCH(name) { … bench::compare(…); }. All lines make up the table at the end. One that is
// named BENCH_ON_REQUEST only runs when it is asked for.
namespace bench {

// "figure" against the unavoidable work done by "other"; the goal is the highest ratio.
void compare(const std::string& name, double figure, const std::string& otherName, double other, double goal);
// A figure with a limit of its own.
void limit(const std::string& name, double figure, double goal, const std::string& unit = "ms");

inline double workOfThisThread() // milliseconds so far, without the waiting for others
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

template <class Work> double milliseconds(Work work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

inline double median(std::vector<double> values)
{
    std::nth_element(values.begin(), values.begin() + long(values.size() / 2), values.end());
    return values[values.size() / 2];
}

struct Entry
{
    Entry(const char* name, void (*run)(), bool onRequest);
};

} // namespace bench

#define BENCH_ENTRY(name, ...)                                                                               \
    static void name();                                                                                      \
    static const bench::Entry name##Entry(#name, name, __VA_ARGS__);                                         \
    static void name()
#define BENCH(name) BENCH_ENTRY(name, false)
#define BENCH_ON_REQUEST(name) BENCH_ENTRY(name, true)
