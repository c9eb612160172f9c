#include "records/build_object.h"
#include "records/people_object.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "tests/town_player.h"

#include <algorithm>

namespace {

using Talk = TownPlayer;

class EventTalk : public TownPlayer
{
protected:
    EventTalk() : TownPlayer({.date = "2016-12-01 12:00:00"}) {}
    void SetUp() override { ASSERT_TRUE(standin::enterTown(game)); }
};

// The guide explains the event that has begun, and leads there.
TEST_F(EventTalk, OpensTheMenus)
{
    ASSERT_TRUE(game.until([] { return town().child(TAG_EVENT_START) != nullptr; }));
    game.key("back"); // a question now would lie under his words
    ASSERT_TRUE(
        game.until([] { return mynetdata->popup_check == START_MODE_MAX && mynetdata->dialog_count == 1; }));
    game.frames(20);
    EXPECT_FALSE(game.tap("Button_Mission")) << "he is heard first";
    ASSERT_TRUE(game.tap("Button_dialog_shortcut"));
    game.frames(10);
    EXPECT_EQ(mynetdata->dialog_count, 0);
    EXPECT_TRUE(town().isChildLayer()) << "the page that he told of";
}

TEST_F(EventTalk, CoversNoQuestion)
{
    ASSERT_TRUE(game.until([] { return town().child(TAG_EVENT_START) != nullptr; }));
    // The damaged reply makes the game ask whether to try again while the guide is about to speak.
    // His talk has to give way, so dialog_count is 1 and not 2, and his button works only after
    // the question is answered.
    game.server()->failNext("notification_get", {standin::Fault::Garbage});
    game_cont->notification_get_check();
    ASSERT_TRUE(game.until([] { return !town().child(TAG_EVENT_START); }));
    game.frames(20);
    EXPECT_EQ(mynetdata->dialog_count, 1) << "whether to try again";
    ASSERT_TRUE(game.tap("Button_dialog_ok"));
    game.frames(20);
    EXPECT_TRUE(game.tap("Button_dialog_shortcut")) << "now he is heard";
}

TEST_F(Talk, CitizensAnswerATap)
{
    const auto citizen = std::find_if(people_objects.begin(), people_objects.end(),
                                      [](const auto& one) { return one->kind == PEOPLE_WALKER; });
    ASSERT_NE(citizen, people_objects.end());
    People_Object& guide = **citizen;
    // This silences the guide as well, so his own talk_type has to be set after the loop.
    for (const auto& passer : people_objects) { // may stand before the guide
        passer->talk_type = TALK_NONE;
    }
    guide.talk_type = TALK_ADVICE;
    guide.talk_tag = guide.tag;
    town().build_view_adjust(guide.grid_x, guide.grid_y);
    game.frames(10);
    const auto tap = [&] {
        const engine::Vec2 feet = town().fieldLayer->toStage(
            engine::Vec2{float(guide.screen_x), float(guide.screen_y)} + kFieldOffset);
        // With start and current camera equal, the tap carries no camera movement.
        mydata->camera_start_x = mydata->camera_x;
        mydata->camera_start_y = mydata->camera_y;
        return town().select_peopleObject(int(feet.x), int(feet.y) + 20);
    };
    EXPECT_TRUE(tap());
    EXPECT_EQ(mynetdata->dialog_count, 1);
    ASSERT_TRUE(game.tap("Button_dialog_ok"));
    game.frames(10);
    EXPECT_EQ(mynetdata->dialog_count, 0);
    // The second tap still hits him, hence true, but his advice is given once and no dialog opens.
    EXPECT_TRUE(tap());
    EXPECT_EQ(mynetdata->dialog_count, 0);
}

} // namespace
