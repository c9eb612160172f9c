/*
 * Writes small layout files, loads them with loadLayout and checks the tree of nodes that comes
 * back. The tests hand text to file() under a name, load that name, then look nodes up by name or
 * tag and compare place, size and state. Percentages are measured against the parent, so expected
 * numbers are worked out from the root downwards. Later tests feed in damaged files and check that
 * a usable root, or the app's own copy, still comes back.
 */
#include "engine_test.h"

#include "engine/button.h"
#include "engine/layout.h"
#include "engine/scroll.h"

using namespace engine;

using LayoutTest = EngineTest;

TEST_F(LayoutTest, BuildsWhatTheFileSays)
{
    // Indentation makes the tree: btn_new lies in Button_ok, which lies in Panel_main. A length
    // may join a percentage and a fixed part, so 100%-20 in a parent 400 wide gives 380. The last
    // button has a dash for a name and is found by its tag.
    file("window.csb", R"(layout 800 480
# a comment
panel Panel_main at=50%,50% size=400,50% anchor=0.5,0.5 touch
  button Button_ok tag=52 at=100,20 size=80,30 text="a \"b\"\nc" font=18
    sprite btn_new hidden
  panel Bar at=50%,100%-30 size=100%-20,40
  text Text_1 at=10,90% anchor=0,1 text="Hi there" opacity=100 textcolor=#ff8000
scroll List at=0,0 anchor=0,0 size=100,100 inner=100,300 dir=both
  check Check ticked size=20,20
button - tag=7 notouch
)");
    const Ref<Node> root = loadLayout("window.csb");
    const Size screen = director().visibleSize();
    EXPECT_EQ(root->size(), screen);
    auto* panel = root->find<Panel>("Panel_main");
    ASSERT_TRUE(panel);
    EXPECT_EQ(panel->position(), (Vec2{400, screen.height / 2}));
    EXPECT_EQ(panel->size(), (Size{400, screen.height / 2}));
    EXPECT_TRUE(panel->touchable());
    EXPECT_EQ(panel->child("Bar")->position(), (Vec2{200, panel->size().height - 30}));
    EXPECT_EQ(panel->child("Bar")->size(), (Size{380, 40}));

    auto* button = panel->find<Button>(52);
    ASSERT_TRUE(button);
    EXPECT_EQ(button->title(), "a \"b\"\nc");
    EXPECT_FALSE(button->child("btn_new")->visible());
    auto* text = panel->find<Text>("Text_1");
    ASSERT_TRUE(text);
    // The name exists in the panel but belongs to a Text, so asking for a Button of that name
    // gives null.
    EXPECT_EQ(panel->find<Button>("Text_1"), nullptr);
    EXPECT_EQ(text->text(), "Hi there");
    EXPECT_EQ(text->opacity(), 100);
    // Two hex digits per channel: ff is 255, 80 is 128. The file names no alpha, which then is
    // 255.
    EXPECT_EQ(text->textColor(), (Color{255, 128, 0, 255}));
    EXPECT_EQ(text->position(), (Vec2{10, panel->size().height * 0.9f}));

    auto* list = root->find<ScrollView>("List");
    ASSERT_TRUE(list);
    // The content starts with its top edge in view: 100 high outside less 300 inside gives -200.
    EXPECT_EQ(list->innerPosition().y, -200);
    EXPECT_TRUE(list->find<CheckBox>("Check")->ticked());
    EXPECT_FALSE(root->find<Button>(7)->touchable());

    // Shares follow the parent; what is fixed stays.
    root->setSize({800, 600});
    // Works on the nodes in place, so the pointers found above still hold.
    layOutAgain(*root);
    EXPECT_EQ(panel->size(), (Size{400, 300}));
    EXPECT_EQ(panel->position(), (Vec2{400, 300}));
    EXPECT_EQ(text->position(), (Vec2{10, 270}));
}

TEST_F(LayoutTest, AWindowIsFittedToTheScreenAsAWhole)
{
    // The two files differ only in Shield, which is larger than its layout. With it the root keeps
    // the design size and is scaled as a whole; without it the root takes the size of the screen.
    file("window.csb",
         "layout 800 640\npanel Shield at=50%,50% size=200%,200%\npanel Top at=50%,100% size=50%,40\n");
    file("screen.csb", "layout 800 640\npanel Top at=50%,100% size=50%,40\n");
    director().setDesignSize(800, 640); // on a screen of 800 × 480
    const Ref<Node> window = loadLayout("window.csb"), screen = loadLayout("screen.csb");
    EXPECT_EQ(window->size(), (Size{800, 640}));
    // Scaled by 480 / 640 = 0.75, the window is 600 wide and centred, which leaves 100 on the
    // left. Top's left edge lies at 400 - 200 = 200, so it lands on 200 * 0.75 + 100 = 250.
    EXPECT_EQ(window->child("Top")->toStage({0, 20}), (Vec2{250, 480}));
    EXPECT_EQ(screen->size(), (Size{800, 480}));
    EXPECT_EQ(screen->child("Top")->toStage({0, 20}), (Vec2{200, 480}));
}

TEST_F(LayoutTest, OnlyPicturesWithCapsAreStretched)
{
    file("window.csb", R"(layout 800 480
button Kept at=0,0 size=100,100 picture=res/ui/close.png
button Wide at=0,0 size=100,50 picture=res/ui/close.png caps=4,4,4,4
sprite Icon at=0,0 size=100,50 picture=res/ui/close.png
)");
    const Ref<Node> root = loadLayout("window.csb");
    const Size own = Sprite("res/ui/close.png").size(), kept = root->child("Kept")->size();
    // Without caps the box of 100 by 100 is only a limit: the picture keeps its proportions and
    // its longer side becomes 100.
    EXPECT_FLOAT_EQ(kept.width / kept.height, own.width / own.height);
    EXPECT_FLOAT_EQ(std::max(kept.width, kept.height), 100);
    EXPECT_EQ(root->child("Wide")->size(), (Size{100, 50}));
    EXPECT_EQ(root->child("Icon")->scaleX(), root->child("Icon")->scaleY());
}

TEST_F(LayoutTest, NodesAreNewAndFilesAreReadAnew)
{
    file("a.csb", "layout 800 480\nnode One");
    const Ref<Node> first = loadLayout("a.csb"), second = loadLayout("a.csb");
    // Both roots are held here, so equal addresses could only mean a shared node.
    EXPECT_NE(first->child("One"), second->child("One"));
    file("a.csb", "layout 800 480\nnode Other");
    EXPECT_TRUE(loadLayout("a.csb")->child("Other"));
}

TEST_F(LayoutTest, DamagedFilesDoNoHarm)
{
    const char* cases[] = {
        "",
        "\0\1\2\xff",
        "layout",
        "panel Late at=1",
        "layout 800 480\n        node Deep size=nan,inf at=%%,\n  = = =\nbutton\nbutton X size=1e99,-5 "
        "caps=, tag=zz font=",
        "layout 800 480\ntext T text=\"never closed \\",
        "layout 800 480\ntext T text=large font=1e9 area=20,20",
    };
    for (const char* bytes : cases) {
        file("bad.csb", bytes);
        const Ref<Node> root = loadLayout("bad.csb");
        ASSERT_TRUE(root) << bytes;
        // Even when nothing in the file can be read, there is a root as large as the screen, so
        // callers need no null check.
        EXPECT_EQ(root->size(), director().visibleSize()) << bytes;
        m_layer->add(root);
        frames(1, true);
        root->removeFromParent();
    }
    EXPECT_TRUE(loadLayout("missing.csb")->children().empty());
}

TEST_F(LayoutTest, CountsNamesThatNoLayoutHas)
{
    file("a.csb", "layout 800 480\npanel Panel\n  node Inside");
    const Ref<Node> root = loadLayout("a.csb");
    // Switched on after loading, so that only the look-ups below are noted; switched off at the
    // end.
    noteMissedLayoutNames(true);
    auto* panel = root->find<Panel>("Panel");
    ASSERT_TRUE(panel);
    panel->child("Inside");
    panel->child("Outside");
    panel->add(make<Node>(), 0, "Made")->child("Nothing"); // made in code: no layout's fault
    EXPECT_EQ(missedLayoutNames(), std::vector<std::string>{"a.csb: Outside"});
    noteMissedLayoutNames(false);
}

// A pack may arrive damaged, and nothing else would fetch it again.
TEST_F(LayoutTest, ADamagedDownloadGivesWayToTheAppsOwn)
{
    // Measured before the damaged copy is written, as the size to expect from the app's own
    // picture.
    const Size picture = make<Sprite>("res/login/login.png")->size();
    file("loginScene.csb", "no layout");
    file("res_login_login.png", "no picture");
    EXPECT_TRUE(loadLayout("loginScene.csb")->child("Button_Login"));
    EXPECT_EQ(make<Sprite>("res/login/login.png")->size(), picture);
    file("loginScene.csb", "layout 800 480\nnode New\n");
    EXPECT_TRUE(loadLayout("loginScene.csb")->child("New"));
    // A good copy was in use a moment ago; once damaged, it must not hide the app's own layout.
    file("loginScene.csb", "damaged again");
    EXPECT_TRUE(loadLayout("loginScene.csb")->child("Button_Login"));
    // A file that arrives by renaming must be noticed just like one that was written directly.
    file("load.part", "layout 800 480\nnode Newer\n");
    EXPECT_TRUE(files().rename("load.part", "loginScene.csb"));
    EXPECT_TRUE(loadLayout("loginScene.csb")->child("Newer"));
}
