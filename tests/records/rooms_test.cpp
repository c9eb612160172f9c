#include "folders.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

namespace {

// Who may include whom, by the beginning of the name. All other folders of the game may use any of it.
TEST(Rooms, KnowOnlyWhatLiesBelowThem)
{
    const struct
    {
        std::string folder;
        std::vector<std::string> known;
    } rooms[] = {
        {"engine", {"engine/"}},
        {"Classes/records", {"records/", "engine/"}},
        {"Classes/phone", {"phone/", "records/", "net/connection.h", "engine/"}},
        {"Classes/widgets", {"widgets/", "records/", "net/connection.h", "engine/"}},
    };
    for (const auto& room : rooms) {
        for (const auto& file : std::filesystem::directory_iterator(BRICKHAVEN_SOURCE "/" + room.folder)) {
            std::ifstream code(file.path());
            for (std::string line; std::getline(code, line);) {
                if (!line.starts_with("#include \"")) {
                    continue;
                }
                const std::string name = line.substr(10);
                EXPECT_TRUE(std::ranges::any_of(
                    room.known, [&](const std::string& known) { return name.starts_with(known); }))
                    << file.path() << ": " << line;
            }
        }
    }
}

} // namespace
