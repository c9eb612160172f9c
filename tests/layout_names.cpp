#include "engine/layout.h"
#include "folders.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

// Dialogs look for the same parts in all their layouts, each of which has some.
bool mayLack(const std::string& layout, const std::string& child)
{
    const bool dialog = layout.starts_with("dialog") || layout == "gachaNotEnoughPopup.csb";
    const bool shared = layout == "missionDialog.csb"; // with the mission window
    return ((dialog || shared) && child.starts_with("Button_")) ||
           (shared && (child == "Black_bg" || child == "Title_text"));
}

// Part of every test program: the game skips a child that a layout lacks, a test fails on it.
class LayoutNames : public testing::Environment
{
    void SetUp() override { engine::noteMissedLayoutNames(true); }
    void TearDown() override
    {
        for (const std::string& missed : engine::missedLayoutNames()) {
            size_t colon = missed.find(": ");
            std::string layout = missed.substr(0, colon);
            bool ours = std::filesystem::exists(BRICKHAVEN_RESOURCES "/" + layout);
            if (ours && !mayLack(layout, missed.substr(colon + 2))) {
                ADD_FAILURE() << "asked for, but not in the layout: " << missed;
            }
        }
    }
};

[[maybe_unused]] testing::Environment* const environment = testing::AddGlobalTestEnvironment(new LayoutNames);

} // namespace
