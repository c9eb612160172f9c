#pragma once

#include "records/list_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"

#include <gtest/gtest.h>
#include <picojson.h>

#include <algorithm>
#include <map>
#include <string>

// One of the two windows, opened in a town whose friends have sent a gift, a trade and a request.
class SocialTest : public testing::Test
{
protected:
    enum Season { Quiet, Event };
    explicit SocialTest(Season season)
        : game({.date = season == Event ? "2016-12-01 12:00:00" : "2016-11-01 12:00:00"}), m_season(season)
    {
    }
    void TearDown() override { standin::leaveTown(game); }

    void enter()
    {
        ASSERT_TRUE(standin::enterTown(game));
        if (m_season == Event) { // the talk that opens it leads to its window
            ASSERT_TRUE(game.until(
                [] { return mynetdata->popup_check == START_MODE_MAX && mynetdata->dialog_count == 1; }));
            game.frames(20);
            game.tap("Button_dialog_shortcut");
        } else {
            ASSERT_TRUE(game.until([] { return gameScene::sharedGameScene()->takesMenuTap(); }));
        }
        settle();
    }
    // Until all lists are there and buttons take taps again.
    void settle()
    {
        game.frames(12);
        game.settle();
        game.frames(25);
    }
    void tap(const std::string& name)
    {
        EXPECT_TRUE(game.tap(name)) << name;
        settle();
    }
    std::string text(const std::string& name) { return game.text(name).text; }
    int sent(const std::string& api) { return game.server()->count(api); }
    // Somebody who is "Agree" a friend, "Receive" asking, or "" neither.
    std::string somebody(const std::string& status)
    {
        picojson::value town;
        picojson::parse(town, game.server()->townJson());
        for (const picojson::value& relation : town.get("relations").get<picojson::array>()) {
            if (relation.get("status").get<std::string>() == status) {
                return relation.get("disp_user_id").get<std::string>();
            }
        }
        return {};
    }
    StNotificationData report(const std::string& code, int external_id = 0, int place = 0,
                              const std::string& from = {})
    {
        StNotificationData report;
        report.notification_id = ++m_lastId;
        report.notice_code = code;
        report.notice_place = place;
        report.disp_user_id = from.empty() ? somebody("Agree") : from;
        report.external_id = external_id;
        return report;
    }
    // The player's things as the server counts them.
    std::map<int, int> held(const char* list, const char* id)
    {
        picojson::value town, items;
        picojson::parse(town, game.server()->townJson());
        items = std::string(list) == "item" ? town.get(list) : town.get("event").get(list);
        std::map<int, int> held;
        for (const picojson::value& item : items.get<picojson::array>()) {
            held[int(item.get(id).get<double>())] = int(item.get("volume").get<double>());
        }
        return held;
    }
    // How many rows show this button; in rows of the game the buttons are called like their pictures.
    int rowsWith(const std::string& button)
    {
        int rows = 0;
        while (game.find(button + "[" + std::to_string(rows + 1) + "]")) {
            ++rows;
        }
        return rows;
    }

    standin::Driver game;

private:
    Season m_season;
    int m_lastId = 1'000'000;
};
