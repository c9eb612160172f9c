// What is to be made: named files, each with the function that makes it. They are made side by side.
#pragma once

#include "canvas.h"

#include <picojson.h>

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace art {

// Below it lie the English twins of pictures with words; only the resource packs carry them to the game.
inline constexpr const char* kEnglishPack = "packs/en/";

using Draw = std::function<void(Canvas&)>;

class Plan
{
public:
    explicit Plan(std::string masterFolder) : m_masterFolder(std::move(masterFolder)) {}

    // The first picture of a name stays: subjects with a better hand come first.
    void picture(const std::string& name, int width, int height, Draw draw);
    // A button with its pressed look, NAME.png and NAME_on.png: the picture moved down and darkened.
    void button(const std::string& name, int width, int height, const Draw& draw,
                const std::string& pressedSuffix = "_on");
    void file(const std::string& name, std::function<std::string()> make);
    bool has(const std::string& name) const { return m_jobs.contains(name); }

    // Makes everything below a folder on all processors; throws the first failure.
    void run(const std::string& folder) const;

    // The rows of a master table; none when the file is missing.
    picojson::array table(const std::string& name) const;

private:
    struct Job
    {
        int width = 0;
        int height = 0;
        Draw draw;
        std::function<std::string()> make;
    };
    std::string m_masterFolder;
    std::map<std::string, Job> m_jobs;
};

int number(const picojson::value& row, const char* column, int missing = 0);
std::string word(const picojson::value& row, const char* column);

// One function a subject; each adds its files.
void addUi(Plan& plan);
void addMenus(Plan& plan);
void addMissions(Plan& plan);
void addWindows(Plan& plan);
void addItems(Plan& plan);
void addBuildings(Plan& plan);
void addRoads(Plan& plan);
void addField(Plan& plan);
void addPeople(Plan& plan);
void addFaces(Plan& plan);
void addEffects(Plan& plan);
void addShows(Plan& plan);
void addGacha(Plan& plan);
void addRaids(Plan& plan);
void addTitle(Plan& plan);
void addSounds(Plan& plan);

} // namespace art
