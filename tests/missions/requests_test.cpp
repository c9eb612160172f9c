/*
 * Follows citizens' requests from the offer to the reward, and checks when they may be offered,
 * what counts towards them and what a refusal by the server does. The tests work on the game's own
 * mission records: they set chances, status or conditions there, let frames run or call the town
 * directly, and then read status, progress and the number of open dialogs. A request goes from
 * available to offered, running and cleared. Its last step is confirmed by the server, so that is
 * awaited and not checked at once.
 */
#include "engine/settings.h"
#include "mission_test.h"
#include "missions/request_progress.h"
#include "records/build_object.h"
#include "records/mission_records.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/scene_data.h"
#include "records/town.h"
#include "town/balloons.h"

#include <algorithm>
#include <functional>

namespace {

// The first is an action, as checkMissionAction takes it; the others are ids of missions.
constexpr int kCollect = 21, kWheat = 4, kCoins = 1, kBread = 101, kUpgrades = 113, kStation = 201;

class Requests : public MissionTest
{
protected:
    Requests() : MissionTest("2016-11-01 12:00:00", "full") {} // no event on that day
    // The id must exist, as the result is used without a check. Changes go into the game's own
    // record.
    static MASTER_MISSION& mission(int id) { return *missionWithId(id); }
};

TEST_F(Requests, ACitizensRequestIsTakenListedDoneAndRewarded)
{
    MASTER_MISSION& request = mission(kUpgrades);
    for (const auto& other : master_mission) { // nobody else asks, and this one surely does
        other->occur_provability = other.get() == &request ? 10000 : 0;
        other->recur_probability = 0;
    }
    ASSERT_TRUE(game.until([&] { return request.status == MISSION_OFFERED; }, 300));
    game.frames(6);
    // The last argument tells the two talks apart: 0 takes the request, 1 hands in what it asked
    // for.
    town().setCharaTalkEvent3(request.citizen_tag, kUpgrades, 0);
    game.frames(20);
    shot("taken");
    EXPECT_EQ(request.status, MISSION_RUNNING);
    press("Button_dialog_ok");

    // The mark for something new stays until the list has been opened.
    EXPECT_EQ(engine::settings().getInt("new_mission"), 1);
    press("Button_Mission");
    EXPECT_EQ(engine::settings().getInt("new_mission"), 0);
    shot("list");
    press("Button_detail_113");
    shot("detail");
    // The detail lies over the list and both are counted, so closing them goes from 2 to 1 to 0.
    EXPECT_EQ(mynetdata->dialog_count, 2);
    press("Button_ok");
    EXPECT_EQ(mynetdata->dialog_count, 1);
    press("Button_close");
    EXPECT_EQ(mynetdata->dialog_count, 0);
    EXPECT_FALSE(town().isChildLayer());

    const int cleared = mynetdata->mission_count;
    town().checkMissionAction(request.clear_action_id, request.clear_action_key, 5);
    EXPECT_EQ(request.progress_value, request.clear_action_value);
    // The progress is complete at once, but the status changes later and has to be awaited.
    ASSERT_TRUE(game.until([&] { return request.status == MISSION_CLEARED; }));
    game.settle();
    shot("cleared");
    EXPECT_EQ(mynetdata->mission_count, cleared + 1);
    EXPECT_EQ(text("Mission_result/Text_message"), request.citizen_end_message);
    press("Button_ok");
    shot("stamped");
    game.frames(60);
    EXPECT_EQ(mynetdata->dialog_count, 0);
    EXPECT_EQ(mydata->mission_clear_on, 0);

    press("Button_Menu");
    press("Button_Present");
    game.settle();
    shot("presents");
    // Read before the presents are taken, so that the gain can be told from what was there.
    const int item = request.mission_reward_item_id, held = searchItemVolume(item);
    press("Button_all_receive");
    game.settle();
    EXPECT_GE(searchItemVolume(item), held + request.mission_reward_volume); // awards give some too
}

// The last step is tried by an action and by handing something in. Each time the first answer is a
// refusal, after which nothing may be counted, and the second try has to succeed.
TEST_F(Requests, ARefusedLastStepIsNotCelebratedAndCanBeTakenAgain)
{
    const std::pair<int, std::function<void()>> ways[] = {
        {kCoins, [] { town().checkMissionAction(kCollect, 0, mission(kCoins).clear_action_value); }},
        {kBread, [] { town().setCharaTalkEvent3(0, kBread, 1); }}}; // handed in to its citizen
    // The bread request can be handed in only with something to hand over, so one is added before
    // the loop.
    serchBuildcountAdd(mission(kBread).clear_action_key, 1);
    for (const auto& [id, finish] : ways) {
        SCOPED_TRACE(id);
        const int cleared = mynetdata->mission_count;
        // The requests of the round before are forgotten, so the count of 1 below is this round's
        // own.
        game.server()->clearReceived();
        game.server()->failNext("mission_progress", {standin::Fault::ErrorCode, 1010});
        // The answer is held back so that the 60 frames pass without it; a celebration that came
        // too early would show in them.
        game.delayAnswer("mission_progress", 3);
        finish();
        game.frames(60);
        EXPECT_EQ(mynetdata->dialog_count, 0) << "the answer is awaited";
        settle();
        press("Button_dialog_ok"); // refused
        game.frames(120);
        ASSERT_EQ(mynetdata->dialog_count, 0);
        EXPECT_EQ(mynetdata->mission_count, cleared);
        // Checked after another 120 frames, which would have given a repetition time to be sent.
        EXPECT_EQ(sent("mission_progress"), 1) << "it isn't repeated";

        // The fault was used up by the first try, so the same step now goes through.
        finish();
        ASSERT_TRUE(game.until([&] { return mynetdata->mission_count == cleared + 1; }, 5));
        settle();
        press("Button_ok");
        game.frames(60);
    }
}

TEST_F(Requests, AnActionCountsOnlyForWhatItIsAbout)
{
    MASTER_MISSION& any = mission(kCoins);
    MASTER_MISSION& wheat = mission(kWheat);
    // Both must be listed, or a progress of 0 would prove nothing.
    ASSERT_TRUE(isListed(any) && isListed(wheat));
    any.progress_value = wheat.progress_value = 0;
    // The key has to fit as well as the action: 7 leaves the progress at 0, and then 0 with a
    // count of 2 brings it to 2.
    town().checkMissionAction(kCollect, 7, 1);
    EXPECT_EQ(any.progress_value, 0);
    town().checkMissionAction(kCollect, 0, 2);
    EXPECT_EQ(any.progress_value, 2);
    // One level above the player's, so the same action no longer counts and the progress stays at
    // 2.
    any.mission_city_lv = mynetdata->city_lv + 1;
    town().checkMissionAction(kCollect, 0, 1);
    EXPECT_EQ(any.progress_value, 2);
    EXPECT_EQ(wheat.progress_value, 0);
}

TEST_F(Requests, ATipMakesRoomForARequest)
{
    for (const auto& citizen : people_objects) {
        // Each citizen carries a tip, so a request can be offered only if a tip gives way to it.
        citizen->talk_type = TALK_ANNOUNCEMENT;
        addBalloon(*citizen->node, "res/mission/icon_announce.png", kCallBalloon, [] {});
    }
    for (const auto& request : master_mission) {
        request->occur_provability = 10000;
    }
    game.frames(900);
    EXPECT_TRUE(std::ranges::any_of(master_mission,
                                    [](const auto& each) { return each->status == MISSION_OFFERED; }));
}

TEST_F(Requests, TheGuideTellsOnlyOfLandThatIsLeft)
{
    // With the other chances at 0 the hint has no rival, and its status depends on the land alone.
    for (const auto& request : master_mission) {
        request->occur_provability = request->recur_probability = 0;
    }
    for (const auto& citizen : people_objects) { // nor has anybody asked before
        citizen->node->removeChild(citizen->node->child("help"));
    }
    MASTER_MISSION& hint = mission(kStation);
    hint.status = MISSION_AVAILABLE;
    hint.occur_provability = 10000;
    game.frames(900); // everything here is open
    // Even with its chance at 10000 the hint must not be offered while no land is left.
    EXPECT_EQ(hint.status, MISSION_AVAILABLE);

    MASTER_MISSION& site = *master_site_mission.front();
    // One locked site is enough to make the hint true, and the same number of frames must now
    // bring it.
    site.status = SITE_LOCKED;
    site.site_id = 99; // one more
    game.frames(900);
    EXPECT_EQ(hint.status, MISSION_OFFERED);
}

TEST_F(Requests, StartConditions)
{
    // The check takes a place in the list and not an id, hence the iterator.
    const auto place = std::find_if(master_mission.begin(), master_mission.end(),
                                    [](const auto& each) { return each->mission_id == kBread; });
    MASTER_MISSION& request = **place;
    const int stands = build_objects.front()->object_id, people = shown_town.population;
    struct Case
    {
        int type;
        const char* method;
        int value;
        bool met;
    };
    // Equality counts for above and below: with the present population as the value both are met,
    // and one more fails above. The method is matched by its exact spelling, so Equal with a
    // capital is not met.
    for (const Case& each : {Case{1, "above", people, true},
                             {1, "above", people + 1, false},
                             {1, "below", people, true},
                             {1, "not", people, false},
                             {1, "Equal", people, false},
                             {5, "equal", stands, true},
                             {5, "not", stands, false},
                             {5, "above", stands, false},
                             {4, "not", 987654, true},
                             {3, "not", -1, false},
                             {0, "equal", 0, false}}) {
        // Set back for each case, so none depends on what the one before it did to the status.
        request.status = MISSION_LOCKED;
        request.start_condition_type = each.type;
        request.start_condition_method = each.method;
        request.start_condition_value = each.value;
        EXPECT_EQ(town().checkMissionStartCondition(int(place - master_mission.begin())), each.met)
            << each.type << each.method << each.value;
    }
}

TEST_F(Requests, TheGuideExplainsOnce)
{
    // The first round expects the dialog, the second expects none for the same mission.
    for (const int dialogs : {1, 0}) {
        town().setOneMissionTenma(10023);
        game.frames(10);
        EXPECT_EQ(mynetdata->dialog_count, dialogs);
        // In the second round there is nothing to tap, so the result isn't checked.
        game.tap("Button_dialog_ok");
        game.frames(20);
    }
    // The status alone has to keep the guide quiet, since this mission hasn't been explained in
    // this test.
    mission(10024).status = MISSION_CLEARED; // as the server tells after the next start
    town().setOneMissionTenma(10024);
    EXPECT_EQ(mynetdata->dialog_count, 0);
}

TEST_F(Requests, TheShortcutLeavesBothWindows)
{
    MASTER_MISSION& request = mission(kBread);
    request.status = MISSION_RUNNING;
    press("Button_Mission");
    press("Button_detail_101");
    press("Button_shortcut");
    // The shortcut is pressed in the upper of two windows, so both have to be taken off the count
    // before the build list opens.
    EXPECT_EQ(mynetdata->dialog_count, 0);
    EXPECT_FALSE(town().isChildLayer());
    EXPECT_EQ(mydata->scene_mode, SCENE_BUILD_LIST);
    shot("shortcut");
}

} // namespace
