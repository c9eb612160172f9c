/*
 * Checks the order of work within a frame and the timing of updates, timers and actions. A frame
 * runs posted functions first, then actions, updates and timers, and the tests count calls after a
 * fixed number of frames of 1/30 s. An action shows its beginning in its first frame, so one of
 * 0.3 s needs 1 + 9 frames. Other tests remove nodes from inside their own handlers, pause them,
 * or restart the engine under a live timer.
 */
#include "engine/timers.h"
#include "engine_test.h"

using namespace engine;

namespace {

using TimeTest = EngineTest;

struct Ticker : Node
{
    std::function<void()> onUpdate;
    // Scheduling happens on construction, so the order of updates follows the order of making, not
    // of adding to the tree.
    explicit Ticker(std::function<void()> f) : onUpdate(std::move(f)) { scheduleUpdate(); }
    void update(float) override { onUpdate(); }
};

} // namespace

TEST_F(TimeTest, AFrameRunsInOrder)
{
    std::string order;
    auto first = make<Ticker>([&] { order += "u"; });
    m_layer->add(make<Ticker>([&] { order += "v"; }));
    m_layer->add(first); // scheduled first, added last
    m_layer->every(0, "t", [&](float) { order += "t"; });
    m_layer->run(repeat(sequence({call([&] { order += "a"; }), delay(1)}), 1));
    post([&] { order += "p"; });
    frames(1);
    EXPECT_EQ(order, "pauvt");
}

TEST_F(TimeTest, UpdatesScheduledDuringTheStepWaitForTheNextFrame)
{
    int late = 0, stopped = 0;
    Ref<Ticker> second = make<Ticker>([&] { ++stopped; });
    auto first = make<Ticker>([&] {
        second->unscheduleUpdate();
        if (late == 0) {
            m_layer->add(make<Ticker>([&] { ++late; }));
        }
    });
    second->unscheduleUpdate();
    // It was made first and would run first; scheduling it again puts it at the end of the line.
    second->scheduleUpdate(); // behind the first
    m_layer->add(first);
    m_layer->add(second);
    frames(1);
    EXPECT_EQ(late, 0);
    EXPECT_EQ(stopped, 0); // an earlier one had stopped it
    frames(1);
    // The first one adds another ticker in this frame too, since late is still 0 when it runs.
    // That one waits in turn, so late is 1 and not 2.
    EXPECT_EQ(late, 1);

    int early = 0;
    post([&] { m_layer->add(make<Ticker>([&] { ++early; })); });
    frames(1);
    EXPECT_EQ(early, 1); // scheduled in step 1: runs at once
}

TEST_F(TimeTest, TimersKeepTheirInterval)
{
    struct Case
    {
        float interval;
        int frames, calls;
    };
    // An interval of 0.03 is shorter than a frame and so fires once per frame, 30 times in 30. An
    // interval of 0.2 takes 6 frames, which gives 5 calls.
    for (const Case& c : {Case{0.03f, 30, 30}, {0.2f, 30, 5}, {1.0f, 90, 3}, {0, 3, 3}}) {
        int calls = 0;
        // Posted, so that the timer starts inside a frame. With an interval above 0 that frame
        // only starts the count, hence the extra one below; an interval of 0 fires in it at once.
        post([&] { m_layer->every(c.interval, "t", [&](float) { ++calls; }); });
        frames(c.frames + (c.interval > 0)); // counted from the frame that started it
        EXPECT_EQ(calls, c.calls) << c.interval;
        m_layer->stopTimer("t");
    }
    int calls = 0;
    m_layer->every(0.1f, "slow", [&](float) { ++calls; });
    frames(1);
    // Three and a half intervals pass in one frame, yet there is one call.
    frame(0.35);
    frames(1);
    EXPECT_EQ(calls, 1); // a slow frame makes up for nothing
}

TEST_F(TimeTest, KeyedTimersBelongToAnyObject)
{
    int calls = 0;
    auto owner = make<Object>();
    schedule(owner.get(), "k", [&](float) { ++calls; }, {.interval = 0.1f});
    // Same owner and key: the first function stays and the new one is dropped. The 15 frames show
    // that the interval of 0.1 is gone, and a count of 1 instead of 100 shows which function ran.
    schedule(owner.get(), "k", [&](float) { calls += 100; }, {.interval = 1}); // changes the interval only
    frames(15);
    EXPECT_EQ(calls, 0);
    frames(16);
    EXPECT_EQ(calls, 1);

    int plain = 0;
    bool during = false;
    // Any address can serve as the owner, here that of a plain int.
    schedule(&plain, "once",
             [&](float) {
                 ++plain;
                 during = isScheduled(&plain, "once");
             },
             {.calls = 1, .delay = 0.1f});
    frames(8);
    EXPECT_EQ(plain, 1);
    // During its last call the timer still counts as scheduled; it is gone only afterwards.
    EXPECT_TRUE(during);
    EXPECT_FALSE(isScheduled(&plain, "once"));

    schedule(&plain, "thrice", [&](float) { ++plain; }, {.calls = 3});
    frames(8);
    EXPECT_EQ(plain, 4);

    owner = nullptr;
    frames(60);
    EXPECT_EQ(calls, 1); // gone with its owner
}

TEST_F(TimeTest, ActionsReachTheirTargetsExactly)
{
    auto node = make<Node>();
    m_layer->add(node);
    node->setPosition(10, 20);
    node->setOpacity(200);
    // 0.1 s and 0.2 s make 0.3 s, as long as the two actions below, so all three end in the same
    // frame.
    node->run(sequence({scaleTo(0.1f, 3, 0.7f), fadeOut(0.2f)}));
    node->run(jumpBy(0.3f, {30, -5}, 50, 3));
    node->run(rotateBy(0.3f, 90));
    frames(1); // the first frame shows the beginning
    EXPECT_EQ(node->position(), (Vec2{10, 20}));
    frames(5);
    EXPECT_GT(node->y(), 20);
    // Five frames have passed since the beginning, two more than the scaling takes, and it stands
    // at exactly 3.
    EXPECT_EQ(node->scaleX(), 3);
    frames(4);
    EXPECT_EQ(node->runningActions(), 0);
    EXPECT_EQ(node->opacity(), 0);
    EXPECT_EQ(node->scaleY(), 0.7f);
    // The jump adds to the start, (10 + 30, 20 - 5), and the end value is met without a remainder.
    EXPECT_EQ(node->position(), (Vec2{40, 15}));
    EXPECT_EQ(node->rotation(), 90);
}

TEST_F(TimeTest, RepeatsAndParallels)
{
    int rounds = 0, ends = 0;
    auto node = make<Node>();
    m_layer->add(node);
    node->run(sequence({repeat(sequence({delay(0.1f), call([&] { ++rounds; })}), 4), call([&] { ++ends; })}));
    frames(11);
    // After 11 frames 10 have counted. Rounds of 3 frames end at 3, 6 and 9, and the fourth at 12.
    EXPECT_EQ(rounds, 3);
    EXPECT_EQ(ends, 0);
    frames(5);
    EXPECT_EQ(rounds, 4);
    EXPECT_EQ(ends, 1);

    node->run(sequence({parallel({scaleTo(0.1f, 2), fadeTo(0.3f, 100)}), call([&] { ++ends; })}));
    node->run(repeat(rotateBy(0.5f, 10), 4294967295u));
    frames(9);
    // Parallel actions last as long as the longest one: 0.3 s, not the 0.1 s of the scaling.
    EXPECT_EQ(ends, 1);
    frames(2);
    EXPECT_EQ(ends, 2);
    // The largest 32-bit count is as good as endless, so the rotation is the one still running.
    EXPECT_EQ(node->runningActions(), 1);
    const float angle = node->rotation();
    node->stopActions();
    frames(3);
    EXPECT_EQ(node->rotation(), angle); // stays as it is
}

// Sums of frame times fall short by rounding; no step may come a frame late for it.
TEST_F(TimeTest, StepsEndInTheirFrame)
{
    std::vector<int> reached;
    int frame = 0;
    std::vector<Ref<Action>> steps;
    for (int i = 0; i < 20; ++i) {
        steps.push_back(delay(0.1f));
        steps.push_back(call([&] { reached.push_back(frame); }));
    }
    m_layer->run(sequence(std::move(steps)));
    int rounds = 0;
    m_layer->run(repeatForever(sequence({delay(0.1f), call([&] { ++rounds; })})));
    // Frame 0 shows the beginning, and the 20 steps of 3 frames reach to frame 60, so the loop
    // includes 60.
    for (; frame <= 60; ++frame) {
        frames(1);
        EXPECT_EQ(rounds, frame / 3) << frame;
    }
    ASSERT_EQ(reached.size(), 20u);
    for (int i = 0; i < 20; ++i) {
        EXPECT_EQ(reached[size_t(i)], 3 * (i + 1));
    }
}

TEST_F(TimeTest, NoTimerOutlivesTheEngine)
{
    int calls = 0, target = 0;
    schedule(&target, "tick", [&](float) { ++calls; }, {});
    // Called by hand to restart the engine within the test. SetUp must follow, because the test
    // framework calls TearDown once more at the end.
    TearDown();
    SetUp();
    frames(3);
    EXPECT_EQ(calls, 0);
}

TEST_F(TimeTest, BounceTurnsTimeBackAcrossASequence)
{
    auto node = make<Node>();
    m_layer->add(node);
    int calls = 0;
    // The curve runs to the end of the sequence and falls back before it settles, so the scale
    // grows again after it had come down. The call in the middle must still happen only once.
    node->run(easeBounceOut(sequence({scaleTo(0.5f, 2), call([&] { ++calls; }), scaleTo(0.5f, 1)})));
    float highest = 0;
    bool back = false;
    for (int i = 0; i < 31; ++i) {
        const float before = node->scale();
        frames(1);
        highest = std::max(highest, node->scale());
        back = back || (i > 14 && node->scale() > before + 0.01f);
    }
    // The peak of 2 may fall between two frames, so a little less is enough.
    EXPECT_GT(highest, 1.8f);
    EXPECT_TRUE(back);
    EXPECT_EQ(node->scale(), 1);
    EXPECT_EQ(calls, 1);
}

// What a handler removes stays alive until it has returned.
TEST_F(TimeTest, HandlersMayRemoveTheirNode)
{
    struct Window : Node
    {
        int value = 42;
    };
    const auto check = [&](auto arrange) {
        auto window = make<Window>();
        Window* w = window.get();
        const Weak<Window> life = window;
        m_layer->add(window);
        // Now the layer holds the only reference, so removing the window inside its handler would
        // destroy it at once if the engine did not keep it.
        window = nullptr;
        int read = 0;
        arrange(*w, [w, &read] {
            w->removeFromParent();
            // Reads a member after the removal, which only works while the window is alive.
            // Afterwards life must be empty, so that nothing keeps it for good.
            read = w->value;
        });
        frames(2);
        EXPECT_EQ(read, 42);
        EXPECT_FALSE(life);
    };
    // The second call must not run, as the removal also ends the rest of the sequence.
    check([](Window& w, auto f) { w.run(sequence({call(f), call([] { ADD_FAILURE(); })})); });
    check([](Window& w, auto f) { w.every(0, "t", [f](float) { f(); }); });
    check([](Window& w, auto f) { w.add(make<Ticker>(f)); });
    check([](Window& w, auto f) {
        w.listenKeys([f](int) { f(); });
        postKey(kKeyBack);
    });
    check([](Window&, auto f) { post(f); });
}

TEST_F(TimeTest, PausedNodesRest)
{
    int calls = 0;
    auto node = make<Ticker>([&] { ++calls; });
    m_layer->add(node);
    node->every(0, "t", [&](float) { ++calls; });
    node->run(sequence({call([&] { ++calls; }), delay(1)}));
    node->pause();
    frames(5);
    EXPECT_EQ(calls, 0);
    node->resume();
    frames(1);
    // One call each from the update, the timer and the action, with nothing made up for the pause.
    EXPECT_EQ(calls, 3);
}
