/*
 * Collects the measurements, runs each in a child process and prints one table. The BENCH macros
 * register their functions through static Entry objects before main() starts; runApart() forks,
 * the child writes its lines as tab-separated text into a pipe, and the parent reads them into its
 * own list. The exit code tells whether a measurement broke off; a missed goal is only marked in
 * the table.
 */
#include "bench.h"

#include <cstdio>
#include <map>

#include <sys/wait.h>
#include <unistd.h>

namespace {

struct Line
{
    std::string name, otherName, unit;
    double figure, other, goal;
};

std::vector<Line>& lines()
{
    static std::vector<Line> all;
    return all;
}

struct Measurement
{
    void (*run)();
    bool onRequest;
};

std::map<std::string, Measurement>& entries()
{
    // Made on first use, because the Entry objects of other files may be constructed before this
    // file's globals.
    static std::map<std::string, Measurement> all;
    return all;
}

} // namespace

namespace bench {

Entry::Entry(const char* name, void (*run)(), bool onRequest)
{
    entries()[name] = {run, onRequest};
}

void compare(const std::string& name, double figure, const std::string& otherName, double other, double goal)
{
    lines().push_back({name, otherName, "ms", figure, other, goal});
}

void limit(const std::string& name, double figure, double goal, const std::string& unit)
{
    lines().push_back({name, {}, unit, figure, 0, goal});
}

} // namespace bench

// The game's lists are global, so each measurement has a process of its own and sends its lines back.
static bool runApart(void (*run)())
{
    int ends[2];
    if (pipe(ends) != 0) {
        return false;
    }
    const pid_t child = fork();
    if (child == 0) {
        close(ends[0]);
        // The child starts with a copy of the lines gathered so far and would send them a second
        // time.
        lines().clear();
        run();
        std::FILE* out = fdopen(ends[1], "w");
        for (const Line& line : lines()) {
            // 17 digits bring a double back unchanged. Names may hold neither tab nor line break,
            // and a line has to fit the reader's 256 characters.
            std::fprintf(out, "%s\t%s\t%s\t%.17g\t%.17g\t%.17g\n", line.name.c_str(), line.otherName.c_str(),
                         line.unit.c_str(), line.figure, line.other, line.goal);
        }
        std::fclose(out);
        std::fflush(stdout);
        // Leaves without running static destructors or flushing streams, which is why both streams
        // are dealt with just before.
        _exit(0);
    }
    // While the parent held this end open, the reading below would never meet the end of the pipe.
    close(ends[1]);
    std::FILE* in = fdopen(ends[0], "r");
    char text[256];
    // Everything is read before the wait, since a child facing a full pipe would block and never
    // end.
    while (std::fgets(text, sizeof text, in)) {
        const std::string line = text;
        // A line made by limit() has an empty second field: two tabs in a row give a length of 0.
        const size_t name = line.find('\t'), other = line.find('\t', name + 1),
                     unit = line.find('\t', other + 1);
        Line read{line.substr(0, name),
                  line.substr(name + 1, other - name - 1),
                  line.substr(other + 1, unit - other - 1),
                  0,
                  0,
                  0};
        std::sscanf(text + unit, "%lf %lf %lf", &read.figure, &read.other, &read.goal);
        lines().push_back(read);
    }
    std::fclose(in);
    int status = 0;
    // A crash or signal gives a status other than 0 and counts as broken off.
    return waitpid(child, &status, 0) == child && status == 0;
}

// Runs all measurements, or those whose name contains the argument.
int main(int count, char** arguments)
{
    bool whole = true;
    for (const auto& [name, measurement] : entries()) {
        // With an argument, the measurements made on request run as well if their name contains
        // it.
        if (count < 2 ? !measurement.onRequest : name.find(arguments[1]) != std::string::npos) {
            if (!runApart(measurement.run)) {
                std::printf("%s broke off\n", name.c_str());
                whole = false;
            }
        }
    }
    std::printf("\n%-44s %12s  %-30s %7s  %s\n", "measure", "figure", "compared with", "ratio", "goal");
    for (const Line& line : lines()) {
        char other[64] = "", ratio[16] = "", goal[32];
        bool reached = line.figure <= line.goal;
        if (line.otherName.empty()) {
            std::snprintf(goal, sizeof goal, "%g %s", line.goal, line.unit.c_str());
        } else {
            std::snprintf(other, sizeof other, "%s %.3f ms", line.otherName.c_str(), line.other);
            std::snprintf(ratio, sizeof ratio, "%.2f", line.figure / line.other);
            std::snprintf(goal, sizeof goal, "%g", line.goal);
            // 6.3 ms against 5 ms shows a ratio of 1.26 and misses a goal of 1.2, which allows 6
            // ms.
            reached = line.figure <= line.goal * line.other;
        }
        std::printf("%-44s %9.3f %-2s  %-30s %7s  %s%s\n", line.name.c_str(), line.figure, line.unit.c_str(),
                    other, ratio, goal, reached ? "" : "  MISSED");
    }
    return whole ? 0 : 1;
}
