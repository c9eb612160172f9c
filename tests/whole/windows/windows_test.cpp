/*
 * Plays the game on one simulated phone per test and fails for each fault that faultsOf() finds
 * among the boxes on the screen. A test calls start() first, which fills m_names and m_visitor;
 * look() then opens a page, measures it, photographs it if asked and goes back to the town, so the
 * pages of one test share a running game. The lists of phones at the end say on which sizes,
 * languages and name lengths each suite runs, and kPictures makes them longer.
 */
#include "faults.h"
#include "folders.h"
#include "long_names.h"
#include "records/lessons.h"
#include "records/mission_modes.h"
#include "scene/dialog_type.h"
#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"
#include "tests/pictures.h"
#include "visitor.h"

#include <SDL_image.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <optional>
#include <regex>
#include <sstream>

// Opens every window, page and dialog, and looks for texts and buttons that meet. By hand
//     TEST_PICTURES=/tmp/windows build/check/tests/test_whole --gtest_filter='Phones*'
// does it for all shapes of screens and leaves pictures; TEST_PICTURES_ONLY="option|gacha" takes those alone.

namespace {

struct Phone
{
    int width, height;
    std::string lang;
    bool longNames;
    std::string name() const
    {
        // Gives for example 800x480_ja_long. It is both the suffix of the test's name, where gtest
        // takes only letters, digits and underscores and no name twice, and the folder of the
        // pictures.
        return std::to_string(width) + "x" + std::to_string(height) + "_" + lang + (longNames ? "_long" : "");
    }
};

class Windows : public testing::TestWithParam<Phone>
{
protected:
    // Has to run before anything that uses m_visitor, which is empty until then. It is no SetUp()
    // because the tests differ in the town they need.
    void start(const char* town)
    {
        const Phone& phone = GetParam();
        if (phone.longNames) {
            // Comes before the visitor, whose masterDir is taken from here; with short names that
            // stays empty.
            m_names.emplace();
        }
        m_visitor.emplace(standin::DriverOptions{
            .width = phone.width,
            .height = phone.height,
            .lang = phone.lang,
            .town = town,
            .masterDir = m_names ? m_names->folder : "",
        });
    }

    // The filter is asked before open() runs, so a page left out is never opened and needs no way
    // back.
    void look(const std::string& page, const std::function<void()>& open)
    {
        if (kPicturesOnly && !std::regex_search(page, std::regex(kPicturesOnly))) {
            return;
        }
        open();
        // Asked for after open(), as that may change the scene. Without a town there is no field
        // layer to pass on and nothing to go back from.
        const gameScene* town = gameScene::sharedGameScene();
        const auto items = boxesOf(*engine::director().runningScene(), town ? town->fieldLayer : nullptr);
        for (const std::string& fault : faultsOf(items, engine::director().visibleSize())) {
            ADD_FAILURE() << GetParam().name() << " " << page << ": " << fault;
        }
        // Before goBack(), while the page is still on the screen.
        if (kPictures) {
            photograph(page);
        }
        if (town) {
            m_visitor->goBack();
        }
    }

    void photograph(const std::string& page)
    {
        const std::string folder = std::string(kPictures) + "/" + GetParam().name() + "/";
        std::filesystem::create_directories(folder);
        m_visitor->game.shot(folder + page + ".png");
    }

    void lookAtPages()
    {
        std::ifstream file(BRICKHAVEN_SOURCE "/tests/whole/windows/pages.txt");
        // A line holds the page's name and then the buttons that lead to it, parted by blanks. A #
        // counts as a comment only when it stands alone as the first word.
        for (std::string line; std::getline(file, line);) {
            std::istringstream words(line);
            std::string page;
            words >> page;
            if (page != "#") {
                const std::vector<std::string> way{std::istream_iterator<std::string>(words), {}};
                look(page, [&] { EXPECT_EQ(m_visitor->open(way), "") << page; });
            }
        }
    }

    // Declared before m_visitor and so destroyed after it, because the game was given this folder.
    std::optional<LongNames> m_names;
    std::optional<Visitor> m_visitor;
};

TEST_P(Windows, KeepTextsAndButtonsApart)
{
    start("full");
    m_visitor->game.shot("/dev/null"); // pictures are only measured once something was drawn
    // Only possible before enterTown().
    look("title", [&] { m_visitor->waitForTitle(); });
    m_visitor->enterTown();
    for (const DialogType& type : dialogTypes()) {
        look("dialog_" + std::to_string(type.kind), [&] { m_visitor->openDialog(type.kind); });
    }
    // MISSION_BOARD_COMPLETE itself is included.
    for (int page = 0; page <= MISSION_BOARD_COMPLETE; ++page) {
        look("guide_" + std::to_string(page), [&] { m_visitor->openGuide(MissionMode(page)); });
    }
    lookAtPages();
}

// A class of its own, since gtest ties phones to a suite by its class: these tests run on the
// extra wide screens alone.
class LongPhones : public Windows
{
};

TEST_P(LongPhones, KeepTheButtonsOfTheTownApart)
{
    start("full");
    m_visitor->enterTown();
    // The empty string is the bare town, which is measured without opening anything.
    for (const char* button : {"", "Button_Menu", "Button_Social", "Button_Design"}) {
        look(std::string("town") + button, [&] {
            if (*button) {
                EXPECT_EQ(m_visitor->open({button}), "");
            }
        });
    }
}

TEST_P(LongPhones, FillTheScreenWithTheGachasShow)
{
    start("full");
    m_visitor->enterTown();
    ASSERT_EQ(m_visitor->open({"Button_Gasha", "Button_single_crystal", "Button_gacha"}), "");
    const std::string file = testing::TempDir() + GetParam().name() + ".png";
    ASSERT_TRUE(m_visitor->game.shot(file));
    SDL_Surface* picture = IMG_Load(file.c_str());
    ASSERT_TRUE(picture);
    // First byte of the middle row: in a picture 480 high, 240 rows down. Rows are pitch bytes
    // apart, which can be more than their pixels take.
    const auto* leftEdge = static_cast<const Uint8*>(picture->pixels) + picture->h / 2 * picture->pitch;
    EXPECT_GT(*leftEdge, 0) << "black";
    SDL_FreeSurface(picture);
}

class Lessons : public Windows
{
};

// By hand only: the arrow and what it points at, to be looked at.
TEST_P(Lessons, ShowTheirArrow)
{
    start("new");
    standin::enterTown(m_visitor->game, false);
    // Ends the loop when a lesson no longer moves on; the check after it then fails instead of the
    // test running forever.
    constexpr int kMostTaps = 200;
    for (int tap = 0; tap < kMostTaps && !tutorialDone(); ++tap) {
        if (gameScene::sharedGameScene()->tutorialArrow->visible()) {
            // With 100 added, taps 0 to 199 become 100 to 299, so the pictures sort by name in the
            // order they were taken.
            photograph("lesson_" + std::to_string(100 + tap));
        }
        standin::followGuide(m_visitor->game);
    }
    EXPECT_TRUE(tutorialDone());
}

std::vector<Phone> phones()
{
    std::vector<Phone> phones;
    for (const char* lang : {"ja", "en"}) {
        for (bool longNames : {false, true}) {
            phones.push_back({800, 480, lang, longNames});
            phones.push_back({1067, 480, lang, longNames});
            // Two languages with two kinds of names make 8 phones, and 20 with these three sizes.
            if (kPictures) {
                phones.push_back({960, 480, lang, longNames});
                phones.push_back({1200, 480, lang, longNames});
                phones.push_back({1024, 768, lang, longNames});
            }
        }
    }
    return phones;
}

INSTANTIATE_TEST_SUITE_P(Phones, Windows, testing::ValuesIn(phones()),
                         [](const auto& info) { return info.param.name(); });
INSTANTIATE_TEST_SUITE_P(Phones, LongPhones,
                         testing::Values(Phone{1120, 480, "ja", false}, Phone{1200, 480, "en", false}),
                         [](const auto& info) { return info.param.name(); });
// Without pictures the list below is empty, and gtest fails a parameterized suite with no
// instances unless it is allowed here.
GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(Lessons);
INSTANTIATE_TEST_SUITE_P(Phones, Lessons, testing::ValuesIn(kPictures ? phones() : std::vector<Phone>()),
                         [](const auto& info) { return info.param.name(); });

} // namespace
