/*
 * Loads the pages of the layouts in Japanese and English and saves a picture of each over a plain
 * backdrop, to be compared by eye. The fixture takes the screen height in its constructor, since
 * SetUp() hands it to the platform right afterwards. Without a picture folder the test is skipped.
 */
#include "engine/widget.h"
#include "layouts.h"
#include "tests/pictures.h"

#include <cstdlib>

using namespace engine;

namespace {

constexpr const char* kHeight = "BRICKHAVEN_HEIGHT"; // of the screen, 480 if absent

class Gallery : public Layouts
{
protected:
    Gallery()
    {
        if (const char* height = std::getenv(kHeight)) {
            m_screenHeight = std::atoi(height);
        }
        noteMissedLayoutNames(false); // not each layout has a veil
    }
    static void photograph(const std::string& layout, const Page& page, bool inEnglish)
    {
        setLayoutLanguage(inEnglish ? "en" : "ja");
        const Ref<Node> root = loadLayout(layout + ".csb");
        show(*root, layout, page);
        if (inEnglish) {
            translate(*root);
        }
        if (Node* veil = root->child("Black_bg")) {
            veil->setScale(2); // as the dialogs do
        }
        const auto back = make<Panel>();
        back->setSize(director().visibleSize());
        back->setFill({120, 170, 90, 255}); // about what the town looks like
        const auto layer = make<Layer>();
        layer->add(back);
        layer->add(root);
        director().replace(Scene::with(layer));
        frame(1.0 / 30);
        frame(1.0 / 30);
        const std::string name =
            layout + (page.name.empty() ? "" : "." + page.name) + (inEnglish ? ".en" : ".ja");
        EXPECT_TRUE(savePicture(std::string(kPictures) + "/" + name + ".png")) << name;
    }
};

// Draws every page of every layout in both languages, for looking at.
TEST_F(Gallery, PhotographsEveryLayout)
{
    if (!kPictures) {
        GTEST_SKIP() << "set TEST_PICTURES to a folder to get pictures of all layouts";
    }
    for (const std::string& layout : names()) {
        // Part of a name is enough: "dialog" picks all layouts with that in their names.
        if (kPicturesOnly && layout.find(kPicturesOnly) == layout.npos) {
            continue;
        }
        for (const Page& page : pages(layout)) {
            // The page itself gets no picture, but show() still reads its list and switches those
            // nodes off on pages that don't name them.
            if (page.name != "hidden") {
                photograph(layout, page, false);
                photograph(layout, page, true);
            }
        }
    }
}

} // namespace
