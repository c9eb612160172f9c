#include "engine/settings.h"
#include "records/dialog_kinds.h"
#include "records/effect_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "standin/desktop/way_in.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <unistd.h>

namespace {

// What outlasts the town: marks that nobody has looked at, a night away, a harvest that was told.
class Marks : public testing::Test
{
protected:
    ~Marks() override
    {
        standin::leaveTown(*game);
        game.reset();
        std::filesystem::remove_all(m_folder);
    }
    void start()
    {
        game.reset();
        game = std::make_unique<standin::Driver>(
            standin::DriverOptions{.date = "2016-11-01 12:00:00", .dataDir = m_folder});
        ASSERT_TRUE(standin::enterTown(*game));
        ASSERT_TRUE(game->until([] { return gameScene::sharedGameScene()->takesMenuTap(); }));
        game->frames(20);
    }
    gameScene& town() { return *gameScene::sharedGameScene(); }
    static bool marked(const engine::Node* button) { return button->child("btn_new_shop")->visible(); }

    std::unique_ptr<standin::Driver> game;

private:
    std::string m_folder = testing::TempDir() + "marks-" + std::to_string(getpid());
};

TEST_F(Marks, StayOverARestartUntilThePlayerHasLooked)
{
    start();
    town().message_count_change(1);
    town().present_count_change(1);
    town().button_news_Action();
    start();
    EXPECT_EQ(mynetdata->news_version, mynetdata->news) << "they were read";
    EXPECT_TRUE(marked(town().widgets->Button_Message));
    EXPECT_TRUE(marked(town().widgets->Button_Present));
    town().button_message_Action();
    EXPECT_EQ(engine::settings().getInt("new_message"), 0);
    EXPECT_EQ(engine::settings().getInt("new_present"), 1);
}

TEST_F(Marks, ANightAwayFromANoticeLeadsToANewLogin)
{
    constexpr double kNight = 10 * 3600;
    start();
    showNotice(&town(), Z_CARD, {.kind = DIALOG_NOTICE});
    game->frames(20);
    game->background();
    game->wait(kNight);
    game->foreground();
    game->frames(40);
    EXPECT_EQ(mydata->title_return_pending, 0);
    ASSERT_TRUE(game->tap("Button_dialog_ok"));
    EXPECT_TRUE(game->until([] { return mydata->title_return_pending != 0; }, 10));
}

TEST_F(Marks, AHarvestIsToldInItsOwnTownOnly)
{
    start();
    all_harvest.active = true;
    standin::leaveTown(*game);
    EXPECT_FALSE(all_harvest.active);
}

} // namespace
