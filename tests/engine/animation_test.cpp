/*
 * Plays clips of a small animation written as text through ss::Player and checks frame numbers,
 * loop counts and end callbacks. The fixture writes the walker data to the test's folder and
 * registers it before a test begins; players then find it by name and advance as frames() steps
 * the engine by a thirtieth of a second. Other tests take the data away, ask for unknown clips or
 * load broken bytes, and still expect playing to go on or to end with a count.
 */
#include "engine_test.h"

#include "engine/animation.h"

using namespace engine;

namespace {

class AnimationTest : public EngineTest
{
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        file("walker.ssbp", R"(ssbp 1
picture A none.png
animation motion_dl/walk frames=4 fps=30
part body picture=A rect=0,0,10,10
key 0 x=0
key 3 x=9 hide
animation motion_dl/speak frames=10 fps=60
same motion_dr/walk as motion_dl/walk flip=x
)");
        ss::ResourceManager::getInstance()->addData("walker.ssbp");
    }
    void TearDown() override
    {
        // The manager is one shared instance, so what is registered would otherwise stay for the
        // next test.
        ss::ResourceManager::getInstance()->removeAllData();
        EngineTest::TearDown();
    }
    Ref<ss::Player> player(const char* data = "walker")
    {
        auto player = ss::Player::create();
        player->setData(data);
        m_layer->add(player);
        return player;
    }
};

} // namespace

TEST_F(AnimationTest, PlaysLoopsAndEndsOnce)
{
    auto p = player();
    EXPECT_EQ(p->getLoopCount(), 0);
    EXPECT_EQ(p->getFrameNo(), 0);
    int ends = 0;
    p->setPlayEndCallback([&](ss::Player*) { ++ends; });
    p->setFrameSkipEnabled(false);
    p->play("motion_dl/walk", 2);
    std::string seen;
    for (int i = 0; i < 12; ++i) {
        frames(1);
        seen += std::to_string(p->getFrameNo());
    }
    EXPECT_EQ(seen, "012301233333"); // every frame, the first too; then it rests on the last
    EXPECT_EQ(p->getLoopCount(), 2);
    EXPECT_EQ(ends, 1);

    p->play("walk"); // without package, endless
    EXPECT_EQ(p->getLoopCount(), 0);
    // Thirteen frames show the positions 0 to 12, and 12 / 4 makes three full rounds.
    frames(13);
    EXPECT_EQ(p->getLoopCount(), 3);
    EXPECT_EQ(ends, 1);
    // The limit includes rounds already played: three are done, so the fourth is the last.
    p->setLoop(4);
    frames(10, true);
    EXPECT_EQ(p->getLoopCount(), 4);
    EXPECT_EQ(ends, 2);
}

TEST_F(AnimationTest, RunsAtTheClipsOwnRate)
{
    auto p = player();
    p->play("motion_dl/speak");
    frames(4); // 60 a second: two each
    EXPECT_EQ(p->getFrameNo(), 6);
    ss::ResourceManager::getInstance()->removeAllData(); // playing goes on
    // Two more steps of two go from 6 to 10, the clip's length, so one round is full.
    frames(2, true);
    EXPECT_EQ(p->getLoopCount(), 1);
}

TEST_F(AnimationTest, WhatNobodyPlaysComesBackWhenItIsWanted)
{
    auto playing = player();
    playing->play("walk");
    director().dropUnusedPictures();
    frames(1);
    EXPECT_EQ(playing->frameCount(), 4);
    m_layer->removeAllChildren();
    playing = nullptr;
    director().dropUnusedPictures();
    frames(1);
    auto next = player();
    next->play("speak");
    EXPECT_EQ(next->frameCount(), 10);
}

TEST_F(AnimationTest, UnknownClipsFinish)
{
    // Zero loops mean endless for a clip that exists; an unknown one must still end, after one
    // round.
    const std::tuple<const char*, const char*, int, int> cases[] = {
        {"walker", "motion_dl/fly", 3, 3},
        {"nobody", "motion_dl/walk", 0, 1},
        {"", "", 1, 1},
    };
    for (const auto& [data, clip, loops, counted] : cases) {
        auto p = player(data);
        int ends = 0;
        p->setPlayEndCallback([&](ss::Player* player) {
            ++ends;
            // This takes the player off the layer; p still holds it for the count below.
            player->removeFromParent();
        });
        p->play(clip, loops);
        EXPECT_EQ(ends, 0); // not inside the call
        frames(3, true);
        EXPECT_EQ(ends, 1) << clip;
        EXPECT_EQ(p->getLoopCount(), counted) << clip;
    }
}

TEST_F(AnimationTest, DamagedFilesDoNoHarm)
{
    const char* cases[] = {
        "", "ssbp", "ssbp 1\nkey 3 x=1\npart a\nsame a as b\nanimation",
        "ssbp 1\nanimation a/b frames=-3 fps=nan\npart x parent=x rect=a\nkey 5\nkey 1\nkey"};
    for (const char* bytes : cases) {
        file("bad.ssbp", bytes);
        ss::ResourceManager::getInstance()->addData("bad.ssbp", "bad");
        auto p = player("bad");
        p->play("a/b", 1);
        frames(5, true);
        EXPECT_EQ(p->getLoopCount(), 1);
        ss::ResourceManager::getInstance()->removeData("bad");
    }
}
