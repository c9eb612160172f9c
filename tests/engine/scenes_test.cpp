/*
 * Checks how the director hands frames, keys and touches to scenes that are pushed, popped,
 * replaced or faded. Counting scenes record what reaches them, and the tests compare these counts
 * after a known number of frames. A covered scene keeps its state but gets nothing until it is on
 * top again. The last tests cover the size of the view and time spent in the background.
 */
#include "engine/timers.h"
#include "engine_test.h"

using namespace engine;

namespace {

// A scene that counts what reaches it.
struct Counting : Scene
{
    int updates = 0, timers = 0, keys = 0, began = 0, over = 0;
    Counting()
    {
        scheduleUpdate();
        // An interval of 0 fires once in each frame, so timers should keep step with updates.
        every(0, "t", [this](float) { ++timers; });
        listenKeys([this](int) { ++keys; });
        // Ended and cancelled touches share one count, since either way the finger is gone.
        const auto end = [this](const Touches& touches) { over += int(touches.size()); };
        listen(AllTouchesListener{.began = [this](const Touches& touches) { began += int(touches.size()); },
                                  .ended = end,
                                  .cancelled = end});
    }
    void update(float) override { ++updates; }
};

using ScenesTest = EngineTest;

} // namespace

TEST_F(ScenesTest, ACoveredSceneRestsAndGoesOn)
{
    auto below = make<Counting>(), above = make<Counting>();
    director().replace(below);
    frames(3);
    EXPECT_EQ(below->updates, 3);
    // Posted work runs at the start of the next frame, which is the one that touch() runs.
    post([&] { director().push(above); });
    touch(TouchPhase::Began, 5, 5); // reaches the new scene: it came after the push
    frames(4);
    postKey(kKeyBack);
    frames(1);
    EXPECT_EQ(below->updates, 3);
    EXPECT_EQ(below->timers, 3);
    EXPECT_EQ(below->keys, 0);
    EXPECT_EQ(above->keys, 1);
    // One frame from touch(), four from frames(4) and one for the key make 6.
    EXPECT_EQ(above->updates, 6);
    EXPECT_FALSE(below->onStage());
    director().pop();
    frames(1);
    EXPECT_EQ(below->updates, 4);
    EXPECT_EQ(below->timers, 4);
    EXPECT_EQ(above->updates, 6);
}

TEST_F(ScenesTest, FingersAreCountedDownAcrossScenes)
{
    auto town = make<Counting>();
    director().replace(town);
    touch(TouchPhase::Began, 5, 5);
    EXPECT_EQ(town->began, 1);
    director().push(make<Scene>());
    touch(TouchPhase::Ended, 5, 5); // lifted while the town is covered
    EXPECT_EQ(town->over, 0);
    director().pop();
    frames(1);
    // The end of the touch is made up for when the town returns, so began and over balance and no
    // finger seems to stay down.
    EXPECT_EQ(town->over, 1);
}

TEST_F(ScenesTest, AFadeRunsTheNewSceneWithoutInput)
{
    auto before = make<Counting>(), after = make<Counting>();
    director().replace(before);
    frames(1);
    before->run(call([&] { director().replace(after, 0.5f); })); // from inside the leaving scene
    frames(1, true);
    // Actions run before updates, so the leaving scene is replaced before its second update.
    EXPECT_EQ(before->updates, 1);
    EXPECT_EQ(director().runningScene(), after.get());
    for (int i = 0; i < 14; ++i) {
        postKey(kKeyBack);
        frames(1, true);
    }
    // One frame above and 14 in the loop: 15 frames of 1/30 s fill the fade of 0.5 s.
    EXPECT_EQ(after->updates, 15); // from the first frame of the fade
    EXPECT_EQ(after->keys + before->keys, 0);
    frames(1);
    postKey(kKeyBack);
    frames(1);
    EXPECT_EQ(after->keys, 1);
    EXPECT_EQ(before->updates, 1);
    EXPECT_EQ(before->referenceCount(), 1); // only ours is left
}

TEST_F(ScenesTest, TheViewIsAsWideAsDesigned)
{
    Platform other = platform();
    other.windowWidth = 1920;
    other.windowHeight = 1080;
    setPlatform(other);
    // The width stays at 800 and the height follows the window: 800 * 1080 / 1920 = 450.
    EXPECT_EQ(director().visibleSize(), (Size{800, 450}));
    EXPECT_EQ(make<Layer>()->size(), (Size{800, 450}));
}

TEST_F(ScenesTest, TheBackgroundCountsForNothing)
{
    int calls = 0;
    m_layer->every(1, "t", [&](float) { ++calls; });
    director().stopAnimation();
    frames(40);
    director().startAnimation();
    // The hour since the last frame must not reach the timer, which would otherwise fire here.
    frame(3600);
    EXPECT_EQ(calls, 0);
    // One frame more than the 30 that make a second, and far too few for a second call.
    frames(31);
    EXPECT_EQ(calls, 1);
}
