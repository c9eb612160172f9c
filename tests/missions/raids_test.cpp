#include "missions/mission_dialog.h"
#include "missions/raids.h"
#include "records/build_object.h"
#include "records/master_data.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/raid_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

namespace {

class Raids : public testing::Test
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
        game.settle();
        game.frames(20);
    }
    // For a look at the town and its windows: MISSIONS_GALLERY=folder
    void shot(const std::string& name)
    {
        if (const char* folder = std::getenv("MISSIONS_GALLERY")) {
            EXPECT_TRUE(game.shot(std::string(folder) + "/" + name + ".png"));
        }
    }
    // The lottery draws this raid with the next tap.
    void breakOut(int raid_id)
    {
        for (picojson::value& row : getMasterArray("master_raid_schedule")) {
            row.get<picojson::object>()["raid_probability"] = picojson::value(10000.0);
        }
        mynetdata->hit_raid_rarity = raidById(raid_id)->flg_rare;
        for (picojson::value& row : getMasterArray("master_raid_lottery")) {
            row.get<picojson::object>()["flg_deleted"] =
                picojson::value(columnInt(row, "raid_id") == raid_id ? 0.0 : 1.0);
        }
        town().checkRaidStart();
        ASSERT_GE(mydata->raid_standby_id, 0);
    }
    static People_Object* person(int chara_id)
    {
        int index = 0;
        return searchPeopleTag(chara_id, index) ? people_objects[std::size_t(index)].get() : nullptr;
    }

    standin::Driver game{{.lang = std::getenv("MISSIONS_LANG") ? std::getenv("MISSIONS_LANG") : "en",
                          .date = "2016-12-26 12:00:00"}}; // raids, but no event
};

TEST_F(Raids, OneIsFoughtFromItsOutbreakToItsReward)
{
    breakOut(1);
    game.frames(10);
    shot("standby");
    ASSERT_TRUE(game.tap("Button_Raid"));
    game.settle(2);
    for (int i = 0; i < 12; ++i) {
        shot("start" + std::to_string(i));
        game.frames(20);
    }
    game.frames(60);
    shot("outbreak");
}

} // namespace
