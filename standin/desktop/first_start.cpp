/*
 * Chooses the language and the date for the game, where gameDate moves today's local date back by
 * the number of years that yearsBack reads from the data directory or, on the first start, works
 * out and stores there.
 */
#include "standin/desktop/first_start.h"

#include <SDL.h>
#include <ctime>
#include <filesystem>
#include <fstream>

namespace standin {
namespace {

constexpr const char* kYearsFile = "years_back";
constexpr int kLastStart = 2006; // ten years before the last one
constexpr int kLeap = 4;         // years; so that 29 February stays one

int yearsBack(const std::string& dataDir, int thisYear)
{
    const std::string path = (std::filesystem::path(dataDir) / kYearsFile).string();
    int years = 0;
    // A stored number wins, so the distance to the real date stays the same in later years.
    if (std::ifstream(path) >> years) {
        return years;
    }
    // In 2024 this stops at 20, since 2004 is the first year in steps of four that isn't after
    // 2006.
    while (thisYear - years > kLastStart) {
        years += kLeap;
    }
    std::error_code ignored;
    std::filesystem::create_directories(dataDir, ignored);
    std::ofstream(path) << years << '\n';
    return years;
}

} // namespace

std::string systemLanguage()
{
    SDL_Locale* wanted = SDL_GetPreferredLocales();
    const bool japanese = wanted && wanted->language && std::string(wanted->language) == "ja";
    SDL_free(wanted);
    return japanese ? "ja" : "en";
}

std::string gameDate(const std::string& dataDir)
{
    constexpr int kFirstYear = 1900;
    const std::time_t now = std::time(nullptr);
    std::tm date{};
    localtime_r(&now, &date);
    date.tm_year -= yearsBack(dataDir, date.tm_year + kFirstYear);
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", &date);
    return text;
}

} // namespace standin
