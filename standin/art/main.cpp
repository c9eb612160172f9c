// Draws the pictures and animations and makes the sounds that the game loads.

#include "plan.h"

#include <fontconfig/fontconfig.h>

#include <filesystem>
#include <iostream>
#include <stdexcept>
#include <utility>

namespace {

// The game's own face, and the one that stands for the phone's system font.
const std::pair<const char*, const char*> kFonts[] = {
    {"fonts/FOT-KurokaneStd-EB.ttf", "MigMix 1P:bold"},
    {"fonts/system.ttf", "MigMix 1P:regular"},
};

std::string findFont(const char* pattern)
{
    FcPattern* wanted = FcNameParse(reinterpret_cast<const FcChar8*>(pattern));
    // Fontconfig expects both substitutions before a match.
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result = FcResultNoMatch;
    FcPattern* found = FcFontMatch(nullptr, wanted, &result);
    FcChar8* file = nullptr;
    std::string path;
    if (found && FcPatternGetString(found, FC_FILE, 0, &file) == FcResultMatch) {
        // The name belongs to the found pattern, so it is copied before that is destroyed.
        path = reinterpret_cast<const char*>(file);
    }
    if (found) {
        FcPatternDestroy(found);
    }
    FcPatternDestroy(wanted);
    // Fontconfig offers the nearest font when the wanted one isn't installed, so a match alone
    // proves nothing; the path has to contain "migmix" in lower case. An empty path fails here
    // too.
    if (path.find("migmix") == std::string::npos) {
        throw std::runtime_error("the font MigMix 1P is missing (Debian package fonts-migmix)");
    }
    return path;
}

} // namespace

int main(int argc, char** argv)
{
    // A wrong call returns 2, a failure while working returns 1.
    if (argc != 3) {
        std::cerr << "usage: brickhaven-art MASTER_DIR OUT_DIR\n";
        return 2;
    }
    try {
        namespace fs = std::filesystem;
        // Copying a file doesn't create its directory, so this comes first. It makes OUT_DIR too
        // if needed.
        fs::create_directories(fs::path(argv[2]) / "fonts");
        for (const auto& [name, pattern] : kFonts) {
            // Fonts are settled before the plan is built, so a missing one ends the run early.
            // Overwriting lets the program run again into the same directory.
            fs::copy_file(findFont(pattern), fs::path(argv[2]) / name, fs::copy_options::overwrite_existing);
        }

        art::Plan plan(argv[1]);
        art::addUi(plan);
        art::addMenus(plan);
        art::addMissions(plan);
        art::addWindows(plan);
        art::addItems(plan);
        art::addBuildings(plan);
        art::addRoads(plan);
        art::addField(plan);
        art::addPeople(plan);
        art::addFaces(plan);
        art::addEffects(plan);
        art::addShows(plan);
        art::addGacha(plan);
        art::addRaids(plan);
        art::addTitle(plan);
        art::addSounds(plan);
        // Comes last, once the calls above have added their entries to the one shared plan.
        plan.run(argv[2]);
    } catch (const std::exception& error) {
        std::cerr << "brickhaven-art: " << error.what() << '\n';
        return 1;
    }
    return 0;
}
