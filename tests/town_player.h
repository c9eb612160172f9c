#pragma once

#include "net/connection.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"
#include "standin/server/player.h"
#include "tests/pictures.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <optional>
#include <sstream>
#include <string>

// A player with his phone and his server. A test begins in his town, once the start has told what it has to
// tell.
class TownPlayer : public testing::Test
{
protected:
    static constexpr const char* kQuietDay = "2016-11-01 12:00:00"; // without event, raids and orders

    explicit TownPlayer(standin::DriverOptions given = {.date = kQuietDay})
        : options(std::move(given)), m_program(std::in_place, onAPhoneOfHisOwn(options))
    {
    }
    void SetUp() override { enter(); }
    void TearDown() override { standin::leaveTown(game); }

    // --- in and out -----------------------------------------------------------------------------
    void enter()
    {
        ASSERT_TRUE(standin::enterTown(game));
        ASSERT_TRUE(game.until([this] {
            const bool starting = mynetdata->popup_check < START_MODE_MAX;
            if (starting && game.tap("Button_dialog_ok")) { // the town has grown, before the news
                standin::enterTown(game);
            }
            return town().takesMenuTap();
        }));
        settle();
        game.server()->clearReceived();
    }
    // The program ends here and now, and is started again: nothing gets the chance to be put away.
    void startAgain()
    {
        m_program.reset();
        m_program.emplace(options);
    }
    void kill()
    {
        startAgain();
        enter();
    }
    // The guide tells of an event that has begun, and leads to its window.
    void hearOfEvent()
    {
        ASSERT_TRUE(game.until([] { return mynetdata->dialog_count == 1; }));
        game.frames(20);
        tap("Button_dialog_shortcut");
    }
    // Through the server, as the windows with lists of players do it.
    void visit(const std::string& id)
    {
        connection window{0};
        window.friend_visit(id);
        window.menu_update();
        arrive(true);
    }
    void goHome()
    {
        ASSERT_TRUE(game.tap("Button_Fri_return"));
        arrive(false);
    }
    void arrive(bool visiting)
    {
        constexpr int kTownShown = 130; // frame_step
        ASSERT_TRUE(game.until(
            [=] { return gameScene::isVisiting() == visiting && mydata->frame_step > kTownShown; }));
        game.settle();
    }

    // --- what he does ---------------------------------------------------------------------------
    // Until all answers are there, and windows that open or close take taps again.
    virtual void settle()
    {
        game.frames(12);
        game.settle();
        game.frames(25);
    }
    void tap(const std::string& name)
    {
        EXPECT_TRUE(game.tap(name));
        settle();
    }
    // Answers may still be on their way.
    void press(const std::string& name)
    {
        EXPECT_TRUE(game.tap(name));
        game.frames(20);
    }
    void tapTwice(const std::string& name) // before anything can answer
    {
        EXPECT_TRUE(game.tap(name));
        game.tap(name);
        settle();
    }

    // --- what he sees ---------------------------------------------------------------------------
    static gameScene& town() { return *gameScene::sharedGameScene(); }
    std::string text(const std::string& name) { return game.text(name).text; }
    std::string screen() const // with all its nodes and texts
    {
        std::ostringstream tree;
        game.tree(tree);
        return tree.str();
    }
    bool shows(const std::string& name) const
    {
        const engine::Node* node = game.find(name);
        return node && node->visible();
    }
    void shot(const std::string& name)
    {
        if (kPictures) {
            std::string test = testing::UnitTest::GetInstance()->current_test_info()->name();
            std::ranges::replace(test, '/', '-');
            EXPECT_TRUE(game.shot(std::string(kPictures) + "/" + test + "-" + name + ".png"));
        }
    }

    // --- what the server knows ------------------------------------------------------------------
    int sent(const std::string& api) { return game.server()->count(api); }
    standin::Player booked() { return game.server()->player(); }
    int bookedItem(int id)
    {
        const std::vector<standin::Item> items = booked().item;
        const auto item = std::ranges::find(items, id, &standin::Item::item_id);
        return item == items.end() ? 0 : item->volume;
    }

    standin::DriverOptions options; // of the next start

private:
    static const standin::DriverOptions& onAPhoneOfHisOwn(standin::DriverOptions& options)
    {
        options.dataDir = testing::TempDir() + "player";
        std::filesystem::remove_all(options.dataDir);
        return options;
    }

    std::optional<standin::Driver> m_program;

protected:
    standin::Driver& game = *m_program; // the one that runs
};
