#pragma once

#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"

#include <gtest/gtest.h>

// A player in a town whose menu takes taps.
class MenuTest : public testing::Test
{
protected:
    void SetUp() override
    {
        ASSERT_TRUE(standin::enterTown(game));
        ASSERT_TRUE(game.until([] { return town().takesMenuTap(); }));
        game.frames(10);
    }
    void TearDown() override { standin::leaveTown(game); }
    static gameScene& town() { return *gameScene::sharedGameScene(); }
    virtual void settle()
    {
        game.frames(3);
        game.settle();
        game.frames(15);
    }
    void tap(const char* name)
    {
        EXPECT_TRUE(game.tap(name)) << name;
        settle();
    }

    standin::Driver game{{.date = "2016-11-01 12:00:00"}}; // no event runs on that day
};
