#pragma once

#include "records/award_records.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"

#include <gtest/gtest.h>

#include <cstdlib>

// A player in a full town, once the start has told its news.
class MissionTest : public testing::Test
{
protected:
    explicit MissionTest(const char* date)
        : game({.width = std::getenv("MISSIONS_WIDTH") ? std::atoi(std::getenv("MISSIONS_WIDTH")) : 800,
                .lang = std::getenv("MISSIONS_LANG") ? std::getenv("MISSIONS_LANG") : "en",
                .date = date,
                .town = "full"})
    {
    }
    void SetUp() override
    {
        ASSERT_TRUE(standin::enterTown(game));
        master_award.conditions.clear(); // no award is celebrated in between
        ASSERT_TRUE(game.until([] { return mynetdata->popup_check == START_MODE_MAX; }));
        game.settle();
        master_award.conditions.clear(); // no award is celebrated in between
    }
    void TearDown() override
    {
        EXPECT_TRUE(game.server()->violations().empty()) << game.server()->violations().front();
        standin::leaveTown(game);
    }
    static gameScene& town() { return *gameScene::sharedGameScene(); }
    void press(const char* button)
    {
        ASSERT_TRUE(game.tap(button)) << button;
        game.frames(20);
    }
    // For a look at the windows: MISSIONS_GALLERY=folder
    void shot(const std::string& name)
    {
        if (const char* folder = std::getenv("MISSIONS_GALLERY")) {
            game.frames(10);
            EXPECT_TRUE(game.shot(std::string(folder) + "/" + name + ".png"));
        }
    }

    standin::Driver game;
};
