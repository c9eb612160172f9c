#pragma once

#include "net/connection.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"

#include <gtest/gtest.h>

#include <string>

// A player in the small town, once the start has told its news.
class SceneTest : public testing::Test
{
protected:
    // No event runs on that day.
    explicit SceneTest(const char* date = "2016-11-01 12:00:00") : game({.date = date}) {}
    void SetUp() override
    {
        ASSERT_TRUE(standin::enterTown(game));
        game.frames(60);
        game.settle();
        ASSERT_EQ(mynetdata->popup_check, START_MODE_MAX);
        ASSERT_EQ(mynetdata->dialog_count, 0);
        game.server()->clearReceived();
    }
    void TearDown() override
    {
        EXPECT_TRUE(game.server()->violations().empty()) << game.server()->violations().front();
        standin::leaveTown(game);
    }
    static gameScene& town() { return *gameScene::sharedGameScene(); }
    // Through the server, as the windows with lists of players do it.
    void visit(const std::string& id)
    {
        connection window{0};
        window.friend_visit(id);
        window.menu_update();
        game.settle();
        arrive();
    }
    void goHome()
    {
        ASSERT_TRUE(game.tap("Button_Fri_return"));
        arrive();
    }

    standin::Driver game;

private:
    void arrive()
    {
        ASSERT_TRUE(game.until([] { return mydata->frame_step > 130; }));
        game.settle();
    }
};
