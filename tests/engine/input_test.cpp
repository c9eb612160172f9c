/*
 * Posts touches and keys to small scenes and checks who hears them, in which order, and who is
 * refused. box() makes panels that add their name and phase to m_heard; heard() returns that text
 * and empties it, so each check sees only what came since the last one. The phases are 0 for a
 * finger that comes down, 1 moved, 2 lifted and 3 cancelled. Taps are kept kPause frames apart
 * where the guard against double taps must not step in.
 */
#include "engine_test.h"

#include "engine/scroll.h"

using namespace engine;

namespace {

constexpr int kPause = 11; // frames after which a tap is one of its own

class InputTest : public EngineTest
{
protected:
    // A touchable box that notes its phases, as "a0 a2".
    Panel* box(Node& parent, const char* name, Rect place, int z = 0)
    {
        auto panel = make<Panel>();
        panel->setPosition(place.x, place.y);
        panel->setSize({place.width, place.height});
        panel->setTouchable(true);
        panel->onTouch(
            [this, name](Widget&, TouchPhase phase) { m_heard += name + std::to_string(int(phase)) + " "; });
        return parent.add(panel, z, name);
    }
    std::string heard() { return std::exchange(m_heard, {}); }
    std::string m_heard;
};

} // namespace

TEST_F(InputTest, TheFrontMostWidgetTakesTheTouch)
{
    Panel* back = box(*m_layer, "a", {0, 0, 200, 200});
    Panel* front = box(*m_layer, "b", {100, 100, 200, 200}, 1);
    Panel* inside = box(*front, "c", {0, 0, 50, 50});
    struct Case
    {
        std::function<void()> change;
        float x, y;
        const char* heard;
    };
    // The changes add up from case to case, so their order counts: back, once raised to z 2, stays
    // in front until it turns untouchable. Flipped, front covers x from -100 to 100, which is why
    // (40, 250) finds it.
    const Case cases[] = {
        {[] {}, 50, 50, "a0 a2 "},
        {[] {}, 180, 180, "b0 b2 "},
        {[] {}, 110, 110, "c0 c2 "},                          // children before parents
        {[&] { inside->setOpacity(0); }, 110, 110, "c0 c2 "}, // clear is not hidden
        {[&] { inside->setEnabled(false); }, 110, 110, "b0 b2 "},
        {[&] { front->setVisible(false); }, 110, 110, "a0 a2 "},
        {[&] { front->setVisible(true), inside->setEnabled(true); }, 110, 110, "c0 c2 "},
        {[&] { inside->setSwallowsTouches(false); }, 110, 110, "c0 b0 c2 b2 "},
        {[&] { back->setZ(2); }, 110, 110, "a0 a2 "},
        {[&] { back->setTouchable(false), front->setScale(-1, 1); }, 40, 250,
         "b0 b2 "}, // flipped to the left
        {[&] { front->setScale(0, 1); }, 100, 150, ""},
        {[] {}, 700, 400, ""},
    };
    for (const Case& c : cases) {
        c.change();
        frames(kPause);
        tap(c.x, c.y);
        EXPECT_EQ(heard(), c.heard) << &c - cases;
    }
}

TEST_F(InputTest, WhoIsHiddenMeanwhileHearsNoMore)
{
    Panel* panel = box(*m_layer, "a", {0, 0, 200, 200});
    touch(TouchPhase::Began, 10, 10);
    EXPECT_TRUE(panel->pressed());
    m_layer->setVisible(false);
    touch(TouchPhase::Ended, 10, 10);
    // Neither the lift nor a cancel reaches the hidden panel; it just stops being pressed.
    EXPECT_EQ(heard(), "a0 ");
    EXPECT_FALSE(panel->pressed());
    m_layer->setVisible(true);
    tap(10, 10);
    EXPECT_EQ(heard(), "a0 a2 ");
}

TEST_F(InputTest, WhoIsCoveredMeanwhileIsNotTapped)
{
    box(*m_layer, "a", {0, 0, 200, 200});
    touch(TouchPhase::Began, 10, 10);
    box(*m_layer, "b", {0, 0, 100, 100}, 1); // small ones are for this finger
    frames(1);
    EXPECT_EQ(heard(), "a0 ");
    // b lay over the finger too and changed nothing. The wider c makes a hear its cancel, and the
    // lift then tells nobody.
    box(*m_layer, "c", {0, 0, 400, 100}, 1);
    frames(1);
    EXPECT_EQ(heard(), "a3 ");
    touch(TouchPhase::Ended, 10, 10);
    EXPECT_EQ(heard(), "");
}

// A button opens or closes a page; the next tap comes so many frames later, so far beside.
TEST_F(InputTest, TheSecondHalfOfADoubleTapDoesNothing)
{
    Panel* back = box(*m_layer, "back", {0, 0, 800, 480});
    struct Case
    {
        const char* name;
        std::function<void()> tapped;
        int pause;
        float beside;
        const char* second;
    };
    Panel* page = nullptr;
    const auto open = [&] { page = box(*m_layer, "page", {0, 0, 800, 480}, 1); };
    const auto openMiddle = [&] { page = box(*m_layer, "page", {200, 120, 400, 240}, 1); };
    const Case cases[] = {
        {"nothing changes", [] {}, 1, 0, "button0 button2 "},
        {"a page opens", open, 1, 0, ""},
        {"a page opens beside the finger", openMiddle, 1, 0, ""},
        {"a page of another app opens", [] { openedOutside(); }, 1, 0, ""},
        {"somewhere else", open, 1, 60, "page0 page2 "},
        {"later", open, kPause, 0, "page0 page2 "},
        {"what was tapped goes", [&] { m_layer->child("button")->removeFromParent(); }, 7, 20, ""},
    };
    for (const Case& c : cases) {
        frames(kPause);
        const Ref<Panel> button = box(*m_layer, "button", {0, 0, 100, 100}); // held: it may go
        button->onClick([&](Widget&) { c.tapped(); });
        tap(20, 20);
        heard();
        // The first tap has done its work; without the handler the second one can't open a page
        // again.
        button->onClick({});
        // tap() runs a frame for the touch itself, so a pause of 1 adds none here.
        frames(c.pause - 1);
        tap(20 + c.beside, 20);
        EXPECT_EQ(heard(), c.second) << c.name;
        // Some cases open no page or have removed the button themselves, so both are looked at
        // before they are taken away.
        for (Panel* done : {page, button.get()}) {
            if (done && done->parent()) {
                done->removeFromParent();
            }
        }
        page = nullptr;
    }
    EXPECT_TRUE(back->onStage());
}

// Who goes on tapping is heard after a second at the latest.
TEST_F(InputTest, GoingOnTappingHelps)
{
    box(*m_layer, "a", {0, 0, 800, 480})->onClick([&](Widget&) { box(*m_layer, "b", {0, 0, 800, 480}); });
    int taps = 0;
    // A round is five frames, two in tap() and three here, or a sixth of a second, so the 6 to 11
    // taps allowed below are about one to two seconds. The 30 ends the loop if b is not reached at
    // all.
    while (heard().find("b0") == std::string::npos && ++taps < 30) {
        tap(20, 20);
        frames(3);
    }
    EXPECT_GT(taps, 5);
    EXPECT_LT(taps, 12);
}

TEST_F(InputTest, AWindowThatWaitsOnlyScrolls)
{
    class Window : public Panel
    {
    public:
        // A reason instead of null makes the window deaf, and lastTouch() then gives that text as
        // the refusal.
        const char* whyDeaf() const override { return waits ? "it waits" : nullptr; }
        bool waits = true;
    };
    std::string keys;
    m_layer->listenKeys([&](int) { keys += "town "; });
    box(*m_layer, "town", {0, 0, 800, 480});
    auto window = make<Window>();
    window->setSize({800, 480});
    window->setTouchable(true);
    window->listenKeys([&](int) { keys += "window "; });
    m_layer->add(window, 1);
    auto list = make<ScrollView>();
    list->setSize({800, 480});
    list->setInnerSize({800, 960});
    list->onClick([&](Widget&) { m_heard += "list "; });
    window->add(list);
    box(*list, "row", {0, 0, 800, 960});
    const float top = list->innerPosition().y;

    tap(300, 300);
    EXPECT_EQ(lastTouch().refusal, "it waits");
    postKey(kKeyBack);
    touch(TouchPhase::Began, 300, 100);
    // No panel hears of the drag, yet the list follows the finger: its content moves up with it.
    touch(TouchPhase::Moved, 300, 200);
    touch(TouchPhase::Ended, 300, 200);
    EXPECT_EQ(heard() + keys, "");
    EXPECT_GT(list->innerPosition().y, top);

    frames(kPause * 3);
    window->waits = false;
    postKey(kKeyBack);
    tap(300, 400);
    EXPECT_EQ(heard(), "row0 row2 ");
    EXPECT_EQ(lastTouch().taker, "row");
    // The window keeps the key from the town behind it, while it waits as well as now.
    EXPECT_EQ(keys, "window ");
}

TEST_F(InputTest, TheBackgroundCancelsFingersThatAreDown)
{
    box(*m_layer, "a", {0, 0, 200, 200});
    postTouches(TouchPhase::Began, {{1, 50, 50}});
    frame(1.0 / 30);
    // Qualified, since the fixture's own toBackground() hides the engine's. The cancel comes
    // inside the call, without a frame.
    engine::toBackground();
    EXPECT_EQ(heard(), "a0 a3 ");
    engine::toForeground();
    // The finger has been given up, so its late end reaches nobody.
    postTouches(TouchPhase::Ended, {{1, 50, 50}});
    frame(1.0 / 30);
    EXPECT_EQ(heard(), "");
}

TEST_F(InputTest, TheTownHearsOnlyWhatNobodySwallowed)
{
    box(*m_layer, "a", {0, 0, 100, 100}, 5);
    std::string town;
    const auto note = [&](const char* what) {
        return [&town, what](const Touches& touches) {
            town += what;
            for (const Touch& t : touches) {
                town += std::to_string(t.id);
            }
        };
    };
    m_layer->listen(AllTouchesListener{note("b"), note("m"), note("e"), note("c")});
    // Ids are handed on as small numbers: 17, 4 and 9 become 0, 1 and 2. The panel swallows 0, so
    // the town hears of 1 and 2; later 9 comes down alone and is 0.
    postTouches(TouchPhase::Began, {{17, 50, 50}, {4, 300, 300}, {9, 310, 300}});
    postTouches(TouchPhase::Moved, {{17, 60, 50}, {4, 300, 300}, {9, 320, 300}}); // the middle one rests
    postTouches(TouchPhase::Ended, {{17, 60, 50}});
    postTouches(TouchPhase::Ended, {{4, 300, 300}, {9, 320, 300}});
    postTouches(TouchPhase::Began, {{9, 300, 300}});
    postTouches(TouchPhase::Cancelled, {{9, 300, 300}});
    frames(1);
    EXPECT_EQ(town, "b12m2e12b0c0");
    EXPECT_EQ(heard(), "a0 a1 a2 ");
}

TEST_F(InputTest, SingleListenersClaimAndSwallow)
{
    box(*m_layer, "a", {0, 0, 800, 480});
    auto front = make<Node>();
    m_layer->add(front, 9);
    std::string own;
    // Returning true claims the finger and, as the last field is set, keeps it from the panel
    // behind. "b" is noted before the answer, so the tap at x = 200 leaves its mark without being
    // claimed.
    TouchListener listener{[&](const Touch& t) { return own += "b", t.location.x < 100; },
                           [&](const Touch& t) { own += t.previous.x < t.location.x ? "m" : "?"; },
                           [&](const Touch& t) { own += t.start.x == 10 ? "e" : "?"; },
                           {},
                           true};
    front->listen(listener);
    touch(TouchPhase::Began, 10, 10);
    touch(TouchPhase::Moved, 20, 10);
    touch(TouchPhase::Ended, 20, 10);
    EXPECT_EQ(own, "bme");
    EXPECT_EQ(heard(), "");
    tap(200, 10); // not claimed
    EXPECT_EQ(own, "bmeb");
    EXPECT_EQ(heard(), "a0 a2 ");
}

// Children that nothing can reach are passed over, only as long as that holds.
TEST_F(InputTest, WhoBeginsToListenIsHeardOf)
{
    Node* group = m_layer->add(make<Node>());
    // Nothing in the group can be reached yet, so it may be passed over; the box added next has to
    // end that.
    tap(10, 10);
    box(*group, "a", {0, 0, 100, 100});
    frames(kPause);
    tap(10, 10);
    EXPECT_EQ(heard(), "a0 a2 ");
    group->removeAllChildren();
    frames(kPause);
    tap(10, 10);
    EXPECT_EQ(heard(), "");
    // Returns false, so it hears of the touch without claiming it.
    group->listen(TouchListener{[&](const Touch&) { return m_heard += "group", false; }, {}, {}, {}});
    frames(kPause);
    tap(10, 10);
    EXPECT_EQ(heard(), "group");
    group->stopListening();
    frames(kPause);
    tap(10, 10);
    EXPECT_EQ(heard(), "");
}

TEST_F(InputTest, KeysGoFrontToBackToEverybody)
{
    std::string order;
    Node* front = m_layer->add(make<Node>(), 2);
    Node* back = m_layer->add(make<Node>(), 1);
    Ref<Node> never = make<Node>();
    never->listenKeys([&](int) { order += "never"; });
    m_layer->listenKeys([&](int) { order += "town"; });
    back->listenKeys([&](int) { order += "back "; });
    // Keys go by z, and to the layer after its children. back is gone before its turn and hears
    // nothing, nor does never, which isn't on the stage.
    front->listenKeys([&](int key) {
        order += std::to_string(key) + " ";
        back->removeFromParent(); // in the same dispatch
    });
    postKey(kKeyBack);
    frames(1);
    EXPECT_EQ(order, "6 town");
}

TEST_F(InputTest, ClippedPartsTakeNothing)
{
    auto view = make<ScrollView>();
    view->setSize({100, 100});
    view->setInnerSize({100, 300});
    m_layer->add(view);
    box(*view, "a", {0, 0, 300, 300});
    tap(50, 50);
    EXPECT_EQ(heard(), "a0 a2 ");
    // Inside the box, which is 300 high, but above the view's 100, where clipping cuts it off.
    tap(50, 150);
    EXPECT_EQ(heard(), "");
    EXPECT_EQ(touchTarget({50, 50}), view->child("a"));
    EXPECT_EQ(touchTarget({50, 150}), nullptr);
}
