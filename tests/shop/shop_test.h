#pragma once

#include "net/connection.h"
#include "records/award_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"

#include <gtest/gtest.h>
#include <picojson.h>

#include <filesystem>
#include <optional>
#include <unistd.h>

// A player in the small town who can close the game at any moment and start it again.
class ShopTest : public testing::Test
{
protected:
    using Fault = standin::Fault;

    void SetUp() override
    {
        std::filesystem::remove_all(m_data);
        start();
    }
    void TearDown() override
    {
        standin::leaveTown(*game);
        game.reset();
        std::filesystem::remove_all(m_data);
    }

    void start()
    {
        game.emplace(standin::DriverOptions{.date = "2016-11-01 12:00:00", .dataDir = m_data});
        ASSERT_TRUE(standin::enterTown(*game));
        ASSERT_TRUE(game->until([this] {
            game->tap("Button_dialog_ok"); // the town has grown meanwhile, before the news
            standin::enterTown(*game);
            return gameScene::sharedGameScene()->takesMenuTap();
        }));
        settle();
    }
    // Nothing gets the chance to be put away.
    void kill()
    {
        game.reset();
        start();
    }
    void settle()
    {
        game->frames(3);
        game->settle();
        game->frames(12);
        while (popup_flg && game->tap("Button_ok")) { // an award was earned on the way
            game->frames(12);
        }
    }
    void tap(const char* name)
    {
        EXPECT_TRUE(game->tap(name)) << name;
        settle();
    }
    // Before anything can answer.
    void tapTwice(const char* name)
    {
        EXPECT_TRUE(game->tap(name)) << name;
        game->tap(name);
    }
    // Error notices are answered until the road is clear again.
    void clearNotices()
    {
        for (int i = 0; i < 10 && (!picoobj.empty() || mynetdata->dialog_count > 0); ++i) {
            settle();
            game->tap("Button_dialog_ok");
        }
        settle();
    }
    int count(const char* api) { return game->server()->count(api); }
    int onServer(const char* member)
    {
        picojson::value town;
        picojson::parse(town, game->server()->townJson());
        return int(town.get(member).get<double>());
    }
    void expectAgreement()
    {
        EXPECT_EQ(crystalAll(), onServer("cristal") + onServer("free_cristal"));
        EXPECT_EQ(mynetdata->coin, onServer("money"));
        EXPECT_EQ(mynetdata->citymedal, onServer("citymedal"));
        EXPECT_EQ(mynetdata->cityhall_point, onServer("cityhall_point"));
        EXPECT_EQ(mynetdata->max_storage, onServer("max_storage"));
        EXPECT_TRUE(game->server()->violations().empty());
    }

    std::optional<standin::Driver> game;
    const std::string m_data = testing::TempDir() + "shop_" + std::to_string(getpid());
};
