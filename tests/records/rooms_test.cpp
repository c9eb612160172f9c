/*
 * Reads the source tree as text and checks its structure: which folders include which, and whether
 * the town's header lists its methods under the file that defines them. kFloors is the list to
 * edit when a folder is added or moved. The include checks go through includesOf, which sees just
 * the lines that begin with #include and a quote. BRICKHAVEN_SOURCE must be a string literal,
 * since paths are joined to it at compile time.
 */
#include "folders.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <string>
#include <vector>

namespace {

// The floors of the game, from the ground up. A folder may include its own files and those of lower floors;
// folders on one floor don't know each other.
const std::vector<std::vector<std::string>> kFloors = {
    {"records"},
    {"phone"},
    {"net"},
    {"widgets"},
    {"scene"},
    {"town"},
    {"editor", "missions", "menus", "shop", "start"},
    {"social"},
    {"game", "dialogs"},
};

std::vector<std::string> includesOf(const std::filesystem::path& file)
{
    std::vector<std::string> names;
    std::ifstream code(file);
    for (std::string line; std::getline(code, line);) {
        if (line.starts_with("#include \"")) {
            // For #include "a/b.h", 16 characters long, this takes the 5 from position 10: a/b.h.
            // The closing quote must be the last character of the line.
            names.push_back(line.substr(10, line.size() - 11));
        }
    }
    return names;
}

TEST(Rooms, KnowOnlyWhatLiesBelowThem)
{
    std::vector<std::string> below = {"engine"};
    for (const auto& floor : kFloors) {
        for (const std::string& room : floor) {
            for (const auto& file :
                 std::filesystem::directory_iterator(BRICKHAVEN_SOURCE "/Classes/" + room)) {
                for (const std::string& name : includesOf(file.path())) {
                    // Without a slash the whole name counts as the folder, so an include of a bare
                    // file name is reported.
                    const std::string folder = name.substr(0, name.find('/'));
                    EXPECT_TRUE(folder == room || std::ranges::find(below, folder) != below.end())
                        << file.path() << " includes " << name;
                }
            }
        }
        // Added after the whole floor is checked; any earlier, folders of one floor could include
        // each other unnoticed.
        below.insert(below.end(), floor.begin(), floor.end());
    }
}

TEST(Rooms, AllHaveTheirFloor)
{
    for (const auto& room : std::filesystem::directory_iterator(BRICKHAVEN_SOURCE "/Classes")) {
        const std::string name = room.path().filename();
        EXPECT_TRUE(!room.is_directory() || std::ranges::any_of(kFloors, [&](const auto& floor) {
            return std::ranges::find(floor, name) != floor.end();
        })) << name;
    }
}

TEST(Rooms, TheEngineKnowsNoGame)
{
    for (const auto& file : std::filesystem::directory_iterator(BRICKHAVEN_SOURCE "/engine")) {
        for (const std::string& name : includesOf(file.path())) {
            EXPECT_TRUE(name.starts_with("engine/")) << file.path() << " includes " << name;
        }
    }
}

// The class of the town lives in many files; its header has a part for each.
TEST(Rooms, TheTownsHeaderTellsWhereItsMethodsLive)
{
    const std::filesystem::path classes = BRICKHAVEN_SOURCE "/Classes";
    // A definition starts in the first column and has no semicolon on its line, which keeps
    // indented calls and plain statements out. From "void gameScene::open(int id)" group 2 takes
    // "open".
    const std::regex heading(R"( *// --- (\S+) ---)"), method(R"((\w.*\W)?gameScene::(~?\w+)\([^;]*)");
    std::smatch found;
    std::map<std::string, std::string> parts; // by the file that a heading names
    std::ifstream header(classes / "scene/game_scene.h");
    for (std::string line, file; std::getline(header, line);) {
        if (std::regex_match(line, found, heading)) {
            file = found[1];
            EXPECT_TRUE(std::filesystem::exists(classes / file)) << "game_scene.h names " << file;
        }
        // file keeps the last heading, so a line joins the part it stands under; lines above the
        // first heading go to the empty name.
        parts[file] += line;
    }
    for (const auto& entry : std::filesystem::recursive_directory_iterator(classes)) {
        const std::string file = entry.path().lexically_relative(classes);
        std::ifstream code(entry.path());
        for (std::string line; file.ends_with(".cpp") && std::getline(code, line);) {
            if (std::regex_match(line, found, method)) {
                // A file without a heading has an empty part here, so its definitions are
                // reported. The leading space keeps "open(" from being found inside "reopen(".
                EXPECT_NE(parts[file].find(" " + found.str(2) + "("), std::string::npos)
                    << "Declare " << found[2] << " in game_scene.h below \"// --- " << file << " ---\"";
            }
        }
    }
}

} // namespace
