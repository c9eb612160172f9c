#include "bench.h"

#include <cstdio>
#include <cstring>
#include <map>

namespace {

struct Line
{
    std::string name, otherName;
    double figure, other, goal;
};

std::vector<Line>& lines()
{
    static std::vector<Line> all;
    return all;
}

std::map<std::string, void (*)()>& entries()
{
    static std::map<std::string, void (*)()> all;
    return all;
}

} // namespace

namespace bench {

Entry::Entry(const char* name, void (*run)())
{
    entries()[name] = run;
}

void compare(const std::string& name, double figure, const std::string& otherName, double other, double goal)
{
    lines().push_back({name, otherName, figure, other, goal});
}

void limit(const std::string& name, double figure, double goal)
{
    lines().push_back({name, {}, figure, 0, goal});
}

} // namespace bench

// Runs all measurements, or those whose name contains the argument.
int main(int count, char** arguments)
{
    for (const auto& [name, run] : entries()) {
        if (count < 2 || name.find(arguments[1]) != std::string::npos) {
            run();
        }
    }
    std::printf("\n%-44s %12s  %-30s %7s  %s\n", "measure", "figure", "compared with", "ratio", "goal");
    for (const Line& line : lines()) {
        char other[64] = "", ratio[16] = "", goal[32];
        bool reached = line.figure <= line.goal;
        if (line.otherName.empty()) {
            std::snprintf(goal, sizeof goal, "%g ms", line.goal);
        } else {
            std::snprintf(other, sizeof other, "%s %.3f ms", line.otherName.c_str(), line.other);
            std::snprintf(ratio, sizeof ratio, "%.2f", line.figure / line.other);
            std::snprintf(goal, sizeof goal, "%g", line.goal);
            reached = line.figure <= line.goal * line.other;
        }
        std::printf("%-44s %9.3f ms  %-30s %7s  %s%s\n", line.name.c_str(), line.figure, other, ratio, goal,
                    reached ? "" : "  MISSED");
    }
}
