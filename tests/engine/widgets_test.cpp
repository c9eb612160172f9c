/*
 * Drives the engine's widgets with simulated touches, typed text and frames, then checks what
 * their handlers hear and where their contents lie. Callbacks are typically collected in a string
 * or counter, so that one comparison covers their order, their number and their arguments. Effects
 * that come with a frame rather than inside the call need frames() before they can be read. The
 * web view tests replace the fixture's network by a transport that holds requests until the test
 * answers them, while the page text test needs no fixture and runs from a table.
 */
#include "engine_test.h"

#include "engine/button.h"
#include "engine/edit_box.h"
#include "engine/pagetext.h"
#include "engine/scroll.h"
#include "engine/web_view.h"

using namespace engine;

using WidgetTest = EngineTest;

namespace {

// The parent takes a reference of its own, so the returned one may be dropped and the button lives
// on in the tree. At 100 wide it covers x 210 when placed at 200, but not x 500.
Ref<Button> plainButton(Node& parent, float x, float y)
{
    auto button = make<Button>();
    button->setSize({100, 40});
    button->setPosition(x, y);
    parent.add(button);
    return button;
}

} // namespace

// A digit stands for the phase as a number and "c" for a click. A release inside gives "02c": 0
// when the touch begins, 2 when it ends, and the click after the touch handler. A release outside
// gives "03", a different last phase and no click.
TEST_F(WidgetTest, TapsReachButtons)
{
    auto button = plainButton(*m_layer, 200, 200);
    std::string heard;
    button->onTouch([&](Widget&, TouchPhase phase) { heard += std::to_string(int(phase)); });
    button->onClick([&](Widget&) { heard += "c"; });

    // The rows share one button, so their order matters: what one row changes is still in force in
    // the next.
    struct Case
    {
        const char* what;
        std::function<void()> before;
        float releaseX;
        const char* heard;
    };
    const Case cases[] = {
        {"released inside", [] {}, 210, "02c"},
        {"released outside", [] {}, 500, "03"},
        {"dimmed still works", [&] { button->setBright(false); }, 210, "02c"},
        {"no strength still works", [&] { button->setOpacity(0); }, 210, "02c"},
        {"disabled", [&] { button->setEnabled(false); }, 210, ""},
        {"hidden", [&] { button->setEnabled(true), button->setVisible(false); }, 210, ""},
        {"not touchable", [&] { button->setVisible(true), button->setTouchable(false); }, 210, ""},
    };
    for (const Case& c : cases) {
        // A row that blocks touches in a new way first lifts the block of the row before. Without
        // setEnabled(true), the hidden row would pass merely because the button was still
        // disabled.
        c.before();
        heard.clear();
        touch(TouchPhase::Began, 200, 200);
        touch(TouchPhase::Ended, c.releaseX, 200);
        EXPECT_EQ(heard, c.heard) << c.what;
    }
}

// The touch handler hears the end of the touch before the click handler would, and here it takes
// the button out of the tree. The click that would have followed must then be dropped, hence zero
// clicks.
TEST_F(WidgetTest, HandlersMayRemoveTheirWidget)
{
    auto button = plainButton(*m_layer, 200, 200);
    int clicks = 0;
    button->onClick([&](Widget&) { ++clicks; });
    button->onTouch([&](Widget& widget, TouchPhase phase) {
        if (phase == TouchPhase::Ended) {
            widget.removeFromParent();
        }
    });
    // Gives up the test's reference, so that after the removal nothing in the test keeps the
    // button alive while its own handler is running.
    button = nullptr;
    tap(200, 200);
    EXPECT_EQ(clicks, 0);
    EXPECT_TRUE(m_layer->children().empty());
}

TEST_F(WidgetTest, CheckBoxTellsItsState)
{
    auto check = make<CheckBox>();
    check->setSize({30, 30});
    check->setPosition(100, 100);
    m_layer->add(check);
    std::string heard;
    check->onChange([&](CheckBox& box, bool ticked) {
        // The box has already changed when the handler runs, so asking it and reading the argument
        // give the same answer.
        EXPECT_EQ(box.ticked(), ticked);
        heard += ticked ? '1' : '0';
    });
    tap(100, 100);
    tap(100, 100);
    EXPECT_EQ(heard, "10");
}

// The container's y runs from view height minus inner height, 200 - 500 = -300 with the top in
// view, up to 0 with the bottom in view.
TEST_F(WidgetTest, ScrollViewKeepsItsInnerContainerInRange)
{
    auto scroll = make<ScrollView>();
    scroll->setSize({300, 200});
    scroll->setInnerSize({100, 500});
    EXPECT_EQ(scroll->innerSize(), (Size{300, 500})); // never smaller than the view
    EXPECT_EQ(scroll->innerPosition().y, -300);       // opens at its top
    scroll->jumpToBottom();
    EXPECT_EQ(scroll->innerPosition().y, 0);
    // Half of the way from -300 to 0.
    scroll->jumpToPercent(50);
    EXPECT_EQ(scroll->innerPosition().y, -150);

    auto child = make<Node>();
    // Children handed to the scroll view land in its inner container, and the lookup by name
    // searches there too.
    scroll->add(child, 0, "row");
    EXPECT_EQ(scroll->child("row"), child.get());
    EXPECT_EQ(child->parent(), &scroll->inner());
    // Empties the container but must not remove the container itself, or the next add would have
    // no place to go. The child outlives this because the test holds a reference.
    scroll->removeAllChildren();
    EXPECT_EQ(scroll->child("row"), nullptr);
    scroll->add(child); // the container is still there
    EXPECT_EQ(child->parent(), &scroll->inner());
}

TEST_F(WidgetTest, DragScrollsAndCancelsTheButtonBelow)
{
    auto list = make<ListView>();
    // With the anchor in the corner and no position set, touch coordinates on the layer are also
    // coordinates within the list.
    list->setAnchor(0, 0);
    list->setSize({300, 200});
    m_layer->add(list);
    int clicks = 0, scrolled = 0;
    // Ten rows of 50 make 500 in a view of 200, so the list opens at -300 and can be scrolled.
    for (int i = 0; i < 10; ++i) {
        auto row = make<Button>();
        row->setSize({300, 50});
        row->onClick([&](Widget&) { ++clicks; });
        list->append(row);
    }
    // Adds 1 for a Scrolling event and 0 for other kinds.
    list->onScroll([&](ScrollView&, ScrollEvent event) { scrolled += event == ScrollEvent::Scrolling; });
    EXPECT_EQ(list->innerPosition().y, -300);

    tap(50, 100);
    EXPECT_EQ(clicks, 1);
    touch(TouchPhase::Began, 50, 20);
    // A move of 5 is still too small to count as a drag; the next one, 40 from the start, does.
    // From then on the touch belongs to the list, and the row under it gets no click when the
    // finger lifts.
    touch(TouchPhase::Moved, 50, 25);
    EXPECT_EQ(scrolled, 0);
    touch(TouchPhase::Moved, 50, 60);
    touch(TouchPhase::Ended, 50, 60);
    EXPECT_EQ(clicks, 1);
    EXPECT_GT(scrolled, 0);
    EXPECT_GT(list->innerPosition().y, -300);

    // Pulled beyond its end it comes back.
    list->jumpToBottom();
    touch(TouchPhase::Began, 50, 50);
    touch(TouchPhase::Moved, 50, 150);
    EXPECT_GT(list->innerPosition().y, 0);
    // While the finger holds it the container may lie out of range. After the release, 60 frames
    // are enough to bring it back to exactly 0.
    touch(TouchPhase::Ended, 50, 150);
    frames(60);
    EXPECT_EQ(list->innerPosition().y, 0);
}

// Items are stacked from the top down with the margin between neighbours: 30 + 50 + 70 and two
// gaps of 10 make 170. The first then starts at 170 - 30 = 140 and the last at 0. Their widths
// stay as they were, and without items the inner size falls back to that of the view.
TEST_F(WidgetTest, ListPlacesItsItems)
{
    ListView list;
    list.setSize({300, 100});
    list.setItemMargin(10);
    for (float height : {30.0f, 50.0f, 70.0f}) {
        auto row = make<Panel>();
        row->setSize({200, height});
        // A position that the list must overwrite, in both directions.
        row->setPosition(77, 77);
        list.append(row);
    }
    EXPECT_EQ(list.innerSize(), (Size{300, 170}));
    EXPECT_EQ(list.item(0)->box(), (Rect{0, 140, 200, 30}));
    EXPECT_EQ(list.item(2)->box(), (Rect{0, 0, 200, 70}));
    list.removeItems();
    EXPECT_EQ(list.itemCount(), 0);
    EXPECT_EQ(list.innerSize(), list.size());
}

TEST_F(WidgetTest, EditBoxTellsInOrder)
{
    auto box = make<EditBox>(Size{200, 40}, "");
    box->setPosition(200, 200);
    // The limit counts characters, not bytes: four Japanese characters fit.
    box->setMaxLength(4);
    m_layer->add(box);
    std::string heard;
    box->onBegan = [&](EditBox&) { heard += 'b'; };
    box->onChanged = [&](EditBox& b) { heard += "c(" + b.text() + ")"; };
    box->onEnded = [&](EditBox&) { heard += 'e'; };
    box->onReturned = [&](EditBox&) { heard += 'r'; };

    tap(200, 200);
    postText("あい");
    frames(1);
    EXPECT_EQ(box->text(), "あい"); // readable while the keyboard is open
    // One batch makes one change: the backspace takes away う, えお fill the box up to four, か no
    // longer fits, and the line break closes the keyboard.
    postText("う\bえおか\n");
    frames(3);
    EXPECT_EQ(heard, "bc(あい)c(あいえお)er");

    heard.clear();
    box->open();
    EXPECT_EQ(heard, ""); // never inside the call
    frames(1);
    tap(600, 50); // elsewhere
    frames(2);
    EXPECT_EQ(heard, "ber");

    heard.clear();
    box->open();
    frames(1);
    // Removed while its keyboard is open, the box hears nothing more, neither the text nor an end,
    // although the test still holds it.
    box->removeFromParent();
    postText("x\n");
    frames(3);
    EXPECT_EQ(heard, "b");
}

// The same text is typed into each box, and the keyboard decides what gets through. The single
// line keeps it all and capitalises the first letter, the email and URL ones drop the space and
// the Japanese letter and leave the case alone, and the numeric one keeps the digit.
TEST_F(WidgetTest, KeyboardsHaveTheirKeys)
{
    const struct
    {
        Keyboard keyboard;
        const char* text;
    } cases[] = {{Keyboard::SingleLine, "A1@ あ"},
                 {Keyboard::Email, "a1@"},
                 {Keyboard::Url, "a1@"},
                 {Keyboard::Numeric, "1"}};
    for (const auto& c : cases) {
        EditBox* box = m_layer->add(make<EditBox>(Size{200, 40}, ""));
        box->setCapitalSentences(true);
        box->setKeyboard(c.keyboard);
        box->open();
        postText("a1@ あ");
        frames(1);
        EXPECT_EQ(box->text(), c.text);
    }
}

// Runs of spaces shrink to one, paragraphs are set apart by an empty line, and scripts and styles
// vanish even with a "<" inside. Unknown entities and a "<" before a space stay as text, while an
// unclosed tag or comment swallows the rest.
TEST(PageText, ShowsWhatReadersSee)
{
    const std::pair<const char*, const char*> cases[] = {
        {"<html><head><title>News</title><style>p{}</style></head><body><p>One  two</p><p>Three</p></body>",
         "News\n\nOne two\n\nThree"},
        {"a<br>b<script>if (a < b) {}</script> &amp; &#12354;&#x3044; &nothing; 1 < 2",
         "a\nb & あい &nothing; 1 < 2"},
        {"<ul><li>x</li><li>y</li></ul>", "・x\n・y"},
        {"<!-- <p>hidden", ""},
        {"text <b unclosed", "text"},
    };
    for (const auto& [html, text] : cases) {
        EXPECT_EQ(pageText(html), text) << html;
    }
}

namespace {

// Answers when the test says so.
class HeldHttp : public HttpTransport
{
public:
    // Keeps the request with its callback, so nothing is answered before answer() is called.
    void send(HttpRequest request, std::function<void(HttpResponse)> done) override
    {
        waiting.emplace_back(std::move(request), std::move(done));
    }
    // Answers the oldest request first. One must be waiting, since front() of an empty vector is
    // undefined.
    void answer(bool success)
    {
        auto [request, done] = std::move(waiting.front());
        // Taken out before the callback runs, so that a callback which sends again finds a list
        // without the answered request.
        waiting.erase(waiting.begin());
        HttpResponse response;
        response.success = success;
        response.body = "<p>Hello</p>";
        response.request = std::move(request);
        done(std::move(response));
    }
    std::vector<std::pair<HttpRequest, std::function<void(HttpResponse)>>> waiting;
};

// The transport is made together with the fixture and so exists before SetUp. Test and engine
// share it, which lets the test answer what the engine has sent.
class WebViewTest : public EngineTest
{
protected:
    std::shared_ptr<HttpTransport> transport() override { return net; }
    std::shared_ptr<HeldHttp> net = std::make_shared<HeldHttp>();
};

} // namespace

TEST_F(WebViewTest, TellsOfTheLatestPageOnly)
{
    auto view = make<WebView>();
    view->setSize({300, 200});
    m_layer->add(view);
    std::string heard;
    view->onLoaded = [&](WebView&, const std::string& address) { heard += "loaded " + address + ";"; };
    view->onFailed = [&](WebView&, const std::string& address) { heard += "failed " + address + ";"; };
    // An empty address sends no request, hence two waiting ones and not three.
    view->load("");
    view->load("http://a/");
    view->load("http://b/");
    ASSERT_EQ(net->waiting.size(), 2u);
    // This answers the first address, which the second load has already replaced, so no handler
    // hears of it.
    net->answer(true);
    net->answer(true);
    frames(2);
    EXPECT_EQ(heard, "loaded http://b/;");

    view->load("http://c/");
    net->answer(false);
    frames(2);
    EXPECT_EQ(heard, "loaded http://b/;failed http://c/;");

    heard.clear();
    view->load("http://d/");
    // The answer comes after the view has left the tree and must reach neither handler, though the
    // test keeps the view alive.
    view->removeFromParent();
    net->answer(true);
    frames(2);
    EXPECT_EQ(heard, "");
}

TEST_F(WebViewTest, LeavesItsSiblingsTouchable)
{
    int clicks = 0;
    auto button = make<Button>();
    button->setSize({100, 100});
    button->onClick([&](Widget&) { ++clicks; });
    auto view = make<WebView>();
    m_layer->add(view);
    m_layer->add(button);
    for (int i = 0; i < 4; ++i) {
        m_layer->add(make<Node>()); // with many siblings the removed one's place stays open for a while
    }
    // One tap with the view in place and one after its removal; both must reach the button.
    tap(50, 50);
    view->removeFromParent(); // from before the button
    tap(50, 50);
    EXPECT_EQ(clicks, 2);
}
