/*
 * Starts a game in a full town for each phone and walks in a single test through the pages of
 * pages.txt, the dialogs and the guides. Each visit is the same three steps, open, judge() and
 * goBack(), so that the next begins in the town again. Two environment variables, read once at the
 * start of the program, say which pages are wanted and whether pictures are made.
 */
#include "dialogs/kinds.h"
#include "faults.h"
#include "records/dialog_kinds.h"
#include "scene/game_scene.h"
#include "visitor.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <optional>
#include <sstream>

// Opens every window, page and dialog, and looks for texts and buttons that meet. By hand
//     WINDOWS_PICTURES=/tmp/windows build/check/tests/test_windows
// does it for all shapes of screens and leaves pictures; WINDOWS_ONLY=option takes those with that word.

namespace {

// Null unless set. Besides naming the folder it makes the game draw and adds phones to the list.
const char* const kPictures = std::getenv("WINDOWS_PICTURES");
const char* const kOnly = std::getenv("WINDOWS_ONLY");

struct Phone
{
    int width, height;
    std::string lang;
    // Names the test and its folder of pictures, so it has to differ between phones and keep to
    // letters, digits and underscores.
    std::string name() const { return std::to_string(width) + "x" + std::to_string(height) + "_" + lang; }
};

class Windows : public testing::TestWithParam<Phone>
{
protected:
    void SetUp() override
    {
        const Phone& phone = GetParam();
        // judge() measures boxes of nodes, so drawing is switched on for pictures only.
        m_visitor.emplace(standin::DriverOptions{
            .draws = kPictures != nullptr,
            .width = phone.width,
            .height = phone.height,
            .lang = phone.lang,
            .town = "full",
        });
    }

    // Plain text and not a pattern; without the variable each page is wanted.
    static bool wanted(const std::string& page) { return !kOnly || page.find(kOnly) != std::string::npos; }

    void judge(const std::string& page)
    {
        gameScene* town = gameScene::sharedGameScene();
        // Needs an open town, as its field layer is handed over to boxesOf().
        const auto items = boxesOf(*engine::director().runningScene(), town->fieldLayer);
        for (const std::string& fault : faultsOf(items, engine::director().visibleSize())) {
            // Does not end the test, so one run reports the faults of all the pages it visits.
            ADD_FAILURE() << GetParam().name() << " " << page << ": " << fault;
        }
        if (kPictures) {
            const std::string folder = std::string(kPictures) + "/" + GetParam().name() + "/";
            std::filesystem::create_directories(folder);
            m_visitor->game.shot(folder + page + ".png");
        }
    }

    // Optional because the phone it is built for is asked for in SetUp().
    std::optional<Visitor> m_visitor;
};

TEST_P(Windows, KeepTextsAndButtonsApart)
{
    std::ifstream pages(BRICKHAVEN_SOURCE "/tests/windows/pages.txt");
    for (std::string line; std::getline(pages, line);) {
        std::istringstream words(line);
        std::string page;
        words >> page;
        const std::vector<std::string> way{std::istream_iterator<std::string>(words), {}};
        // Skips empty lines and names without buttons too.
        if (way.empty() || page == "#" || !wanted(page)) {
            continue;
        }
        // If a button is missing, the test notes it and goes on with the other pages.
        EXPECT_EQ(m_visitor->open(way), "") << page;
        judge(page);
        m_visitor->goBack();
    }
    for (int kind = 0; kind < kDialogKinds; ++kind) {
        const std::string page = "dialog_" + std::to_string(kind);
        const DialogType* type = dialogType(kind);
        // A number may have no type, or a type without a layout; neither can be opened as a
        // window.
        if (type && type->layout && wanted(page)) {
            m_visitor->openDialog(kind);
            judge(page);
            m_visitor->goBack();
        }
    }
    // Modes 0 to 19.
    for (int mode = 0; mode < 20; ++mode) {
        const std::string page = "guide_" + std::to_string(mode);
        if (wanted(page)) {
            m_visitor->openGuide(mode);
            judge(page);
            m_visitor->goBack();
        }
    }
}

std::vector<Phone> phones()
{
    std::vector<Phone> phones;
    for (const char* lang : {"ja", "en"}) {
        phones.push_back({800, 480, lang});
        phones.push_back({1067, 480, lang});
        // Two sizes in two languages make 4 phones, and 8 with pictures.
        if (kPictures) {
            phones.push_back({960, 480, lang});
            phones.push_back({1024, 768, lang});
        }
    }
    return phones;
}

INSTANTIATE_TEST_SUITE_P(Phones, Windows, testing::ValuesIn(phones()),
                         [](const auto& info) { return info.param.name(); });

} // namespace
