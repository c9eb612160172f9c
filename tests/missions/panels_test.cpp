#include "missions/mission_dialog.h"
#include "net/connection.h"
#include "engine/sprite.h"
#include "records/build_object.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace {

class MissionWindows : public testing::Test
{
protected:
    void SetUp() override
    {
        ASSERT_TRUE(standin::enterTown(game));
        ASSERT_TRUE(game.until([] { return mynetdata->popup_check == START_MODE_MAX; }));
        game.settle();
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

    standin::Driver game{
        {.lang = std::getenv("MISSIONS_LANG") ? std::getenv("MISSIONS_LANG") : "en",
         .date = "2016-12-26 12:00:00", // raids and orders, but no event
         .town = "full"}};
};

TEST_F(MissionWindows, Pages)
{
    for (int raid : {0, 1}) {
        for (int mode : {1, 2, 3, 4, 5, 6, 7, 8, 9, 14, 17}) {
            master_raid[raid]->raid_status = RAID_RUNNING;
            master_raid[raid]->raid_step = mode == 2 ? 0 : 1;
            mynetdata->raid_mission = mode == 3 || mode == 4 || mode == 5 || mode == 8 ? raid + 1 : 0;
            mynetdata->raid_end_time = mynetdata->raid_end_date = "2016-12-26 18:00:00";
            auto window = gameMissionDialog::create(mode);
            window->setMissionRaidInfo(raid);
            town().add(window, 200);
            game.frames(20);
            shot("raid" + std::to_string(raid) + "_" + std::to_string(mode));
            window->close();
            window = nullptr;
            game.frames(5);
            EXPECT_EQ(mynetdata->dialog_count, 0) << mode;
        }
        master_raid[raid]->raid_status = RAID_IDLE;
    }
    mynetdata->raid_mission = 0;
}

TEST_F(MissionWindows, Board)
{
    town().button_raid_mission_Action(nullptr);
    game.frames(20);
    shot("board_0");
    press("Button_panel");
    shot("board_1");
    press("Button_panel2");
    shot("board_2");
    press("Button_reward_detail");
    game.settle();
    shot("board_3");
    press("Button_panel");
    press("xxnot_Button_3");
    shot("board_4");
    press("Button_dialog_cancel");
    gameMissionDialog::sharedGameMissionDialog()->setRaidClearPanel(1);
    game.frames(18);
    shot("board_5");
    game.frames(40);
    shot("board_6");
    press("Button_decide");
    game.frames(30);
    shot("board_7");
}

TEST_F(MissionWindows, Friend)
{
    connection window(0, nullptr);
    window.friend_visit("20000001");
    game.settle();
    game.frames(90);
    game.settle();
    shot("f_0");
    press("Button_ok");
    for (const auto& object : build_objects) {
        if (object->icon_state == ICON_ORDER) {
            const engine::Vec2 at = object->icon_sprite->toStage({20, 20});
            game.tap(at.x, at.y);
            break;
        }
    }
    game.frames(20);
    shot("f_1");
    press("Button_decide");
    game.settle();
    shot("f_2");
}

TEST_F(MissionWindows, Orders)
{
    game_cont->order_mission_get();
    ASSERT_TRUE(game.until([] { return gameMissionDialog::sharedGameMissionDialog() != nullptr; }));
    shot("o_0");
    press("Button_decide");
    press("Button_Order");
    shot("o_1");
    press("Tab_order_list");
    shot("o_2");
    press("Button_order_1");
    shot("o_3");
    press("Button_dialog_cancel");
    press("Button_order_call");
    game.settle();
    shot("o_4");
    press("Button_dialog_ok");
    shot("o_5");
    press("Tab_order_reward");
    game.settle();
    shot("o_6");
    press("Tab_order_list");
    press("Button_order_1");
    press("Button_dialog_ok");
    game.settle();
    shot("o_7");
    press("Button_decide");
    game.frames(40);
    shot("o_8");
    press("Button_ok");
    shot("o_9");
}
} // namespace
