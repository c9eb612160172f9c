#pragma once

#include "records/award_records.h"
#include "records/list_records.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"

#include <gtest/gtest.h>
#include <picojson.h>

#include <optional>
#include <string>

// A popup over the town, with the other players of the server behind it.
class PopupTest : public testing::Test
{
protected:
    using Fault = standin::Fault;

    void SetUp() override
    {
        ASSERT_TRUE(standin::enterTown(game));
        master_award.conditions.clear(); // no award is celebrated in between
        ASSERT_TRUE(game.until([] { return gameScene::sharedGameScene()->takesMenuTap(); }));
        settle();
        other.disp_user_id = "20000001";
        other.nickname = "けんた";
        game.server()->clearReceived();
    }
    void TearDown() override
    {
        EXPECT_TRUE(game.server()->violations().empty());
        standin::leaveTown(game);
    }

    // Adds a popup as its opener does; `result` is what it tells in the end.
    template <class Popup> engine::Weak<Popup> open(const engine::Ref<Popup>& popup)
    {
        result.reset();
        popup->pop_end = [this](bool told) { result = told; };
        gameScene::sharedGameScene()->add(popup, 100);
        settle();
        return popup;
    }
    void settle()
    {
        game.frames(12);
        game.settle();
        game.frames(24);
    }
    void tap(const std::string& name)
    {
        EXPECT_TRUE(game.tap(name)) << name;
        settle();
    }
    void tapTwice(const std::string& name) // before anything can answer
    {
        EXPECT_TRUE(game.tap(name)) << name;
        game.tap(name);
        settle();
    }
    int count(const std::string& api) { return game.server()->count(api); }
    std::string sent(const std::string& api, const std::string& member)
    {
        std::string last;
        for (const auto& request : game.server()->received()) {
            if (const auto found = request.members.find(member);
                request.api == api && found != request.members.end()) {
                last = found->second;
            }
        }
        return last;
    }
    picojson::value town()
    {
        picojson::value town;
        picojson::parse(town, game.server()->townJson());
        return town;
    }
    int onServer(int item)
    {
        const picojson::value now = town();
        for (const picojson::value& row : now.get("item").get<picojson::array>()) {
            if (row.get("item_id").get<double>() == item) {
                return int(row.get("volume").get<double>());
            }
        }
        return 0;
    }

    standin::Driver game{{.date = "2016-11-01 12:00:00"}};
    StFriendData other;
    std::optional<bool> result;
};
