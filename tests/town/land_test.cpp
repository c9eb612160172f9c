#include "net/connection.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/mission_records.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/town_widgets.h"
#include "tests/town_player.h"
#include "town/land.h"

#include <algorithm>

namespace {

using Land = TownPlayer;

TEST_F(Land, ASiteIsStartedFinishedWithCrystalsAndOpened)
{
    // A building belongs to a site when its mission id is not negative; the help icon on it marks
    // one that can be worked on now.
    const auto icon = std::find_if(build_objects.begin(), build_objects.end(), [](const auto& object) {
        return object->site_mission_id >= 0 && object->sprite->child("help");
    });
    ASSERT_NE(icon, build_objects.end());
    const int site = (*icon)->site_mission_id, tag = (*icon)->node_tag;
    const int crystals = int(crystalAll());
    const std::size_t open = area_check.size();

    town().setAreaBuild(tag);
    game.settle();
    EXPECT_EQ(game.text("Title_text").text, searchImageBuildName((*icon)->object_id));
    tap("Button_dialog_ok"); // the site
    tap("Button_dialog_ok"); // its stamina
    EXPECT_EQ(siteOf(site)->step_count, 0);
    tap("Button_dialog_ok");      // started: workers are missing
    tap("Button_dialog_crystal"); // or crystals
    tap("Button_dialog_ok");
    EXPECT_EQ(siteOf(site)->status, SITE_OPEN);
    // No worker had come, so each step costs one crystal: a site of 3 steps takes 3.
    EXPECT_EQ(crystalAll(), crystals - siteOf(site)->step_num);
    EXPECT_EQ(area_check.size(), open + 1);
    tap("Button_dialog_ok"); // the guide is pleased
    // No dialog, mission or special mode may remain, or the town would not take the next tap.
    EXPECT_EQ(mynetdata->dialog_count, 0);
    EXPECT_EQ(mydata->mission_counter, 0);
    EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
}

TEST_F(Land, OpeningASiteWithAllItsWorkersTakesStamina)
{
    const auto key = std::find_if(build_objects.begin(), build_objects.end(), [](const auto& object) {
        return object->site_mission_id >= 0 && object->sprite->child("help");
    });
    ASSERT_NE(key, build_objects.end());
    const int id = (*key)->site_mission_id, tag = (*key)->node_tag;
    // Runs once more than the site has steps: with 3 steps, for 0, 1, 2 and 3.
    for (int step = 0; step <= siteOf(id)->step_num; ++step) {
        game_cont->unlock_site_step(id);
    }
    game.settle();
    town().setAreaBuild(tag);
    game.settle();
    tap("Button_dialog_ok"); // the site
    // Read while the dialog is open, before the next tap spends the stamina.
    const int stamina = mynetdata->stamina, cost = siteOf(id)->consume_stamina;
    EXPECT_NE(game.text("Message_text").text.find(std::to_string(cost)), std::string::npos);
    tap("Button_dialog_ok");
    EXPECT_EQ(siteOf(id)->status, SITE_OPEN);
    EXPECT_EQ(mynetdata->stamina, stamina - cost);
}

TEST_F(Land, AWorkerWalksTheTownUntilHeIsCalled)
{
    const auto key = std::find_if(build_objects.begin(), build_objects.end(), [](const auto& object) {
        return object->site_mission_id >= 0 && object->sprite->child("help");
    });
    ASSERT_NE(key, build_objects.end());
    const int site = (*key)->site_mission_id;
    town().setAreaBuild((*key)->node_tag);
    game.settle();
    tap("Button_dialog_ok");
    tap("Button_dialog_ok");
    tap("Button_dialog_ok");
    tap("Button_dialog_ok"); // workers are missing
    ASSERT_EQ(siteOf(site)->step_count, 0);

    // Workers come once the guide has told of the site.
    const auto hint = std::find_if(master_mission.begin(), master_mission.end(), [&](const auto& mission) {
        // The guide's mission for this site is the one whose key is the building's object id.
        return mission->clear_action_id == -1 && mission->clear_action_key == (*key)->object_id;
    });
    ASSERT_NE(hint, master_mission.end());
    town().setCharaTalkEvent3(0, (*hint)->mission_id, 0);
    tap("Button_dialog_ok");

    siteOf(site)->scout_character_rate = 10000;
    game.frames(60);
    int index = 0;
    // Gives 0 when the character is not in town; otherwise index is set to his place in
    // people_objects.
    ASSERT_NE(searchPeopleTag(20001, index), 0);
    const int tag = people_objects[std::size_t(index)]->tag;
    town().setCharaTalkEvent4(tag);
    game.frames(30);
    // The dialog already counts the worker who is being asked: none has come yet, he would be the
    // first of 3.
    EXPECT_EQ(game.text("Message_text_2").text, "1 / 3");
    // With the rate at 0 no other worker follows, so the wait for this one to leave is clear.
    siteOf(site)->scout_character_rate = 0;
    const int stamina = mynetdata->stamina;
    ASSERT_TRUE(game.tap("Button_dialog_ok"));
    EXPECT_TRUE(game.until([&] { return searchPeopleTagtoi(tag) < 0; }, 20));
    game.settle();
    game.frames(40);
    EXPECT_EQ(siteOf(site)->step_count, 1);
    EXPECT_LT(mynetdata->stamina, stamina);
    EXPECT_EQ(mydata->mission_counter, 0);
}

TEST_F(Land, AFriendIsVisitedAndLeft)
{
    const std::size_t own = build_objects.size();
    visit("20000001");
    ASSERT_TRUE(town().isVisit());
    EXPECT_FALSE(town().widgets->Button_Menu->visible());
    EXPECT_EQ(mynetdata->visit_friend.friend_request_status, "Agree");
    EXPECT_EQ(text("visit_maeesage"), shown_town.profile_comment);

    // Emptied so that the count below covers the profile alone.
    game.server()->clearReceived();
    tap("Button_Profile_dummy");
    ASSERT_EQ(sent("event_result"), 1);
    EXPECT_EQ(game.server()->received().front().members.at("disp_user_id"), shown_town.disp_user_id);
    tap("Button_close");

    // A worker whom the player sends home leaves the friend's site as it is.
    mynetdata->area_step = 0;
    // The unlock call names one of the friend's sites; its steps must read the same afterwards.
    const int steps = master_site_mission.front()->step_count;
    game_cont->unlock_site_step(master_site_mission.front()->site_unlock_id);
    game.settle();
    EXPECT_EQ(master_site_mission.front()->step_count, steps);

    const int left = mynetdata->poke_count;
    tap("Button_Fri_good");
    EXPECT_EQ(mynetdata->poke_count, left - 1);
    // The notice is still open, so the way home must not start from here.
    EXPECT_FALSE(game.tap("Button_Fri_return") && mynetdata->friend_visit_flag == 2); // the notice first
    tap("Button_dialog_ok");

    tap("Button_Fri_refuse");
    tap("Button_dialog_ok");
    EXPECT_EQ(mynetdata->visit_friend.friend_request_status, "");
    EXPECT_TRUE(town().widgets->Button_Fri_share->visible());
    tap("Button_dialog_ok");

    // With no pokes left the tap brings a dialog and sends nothing to the server.
    mynetdata->poke_count = 0;
    game.server()->clearReceived();
    tap("Button_Fri_good");
    tap("Button_dialog_ok");
    EXPECT_EQ(sent("friend_good"), 0);
    mynetdata->poke_counted_at -= 24 * 3600; // midnight has passed

    // An answer that comes late says nothing at home: it would seem to be about the own town.
    game.delayAnswer("friend_good", 2);
    // Pressed while the answer is held back for two seconds, so the journey home overtakes it.
    press("Button_Fri_good");
    goHome();
    // Two pokes reached the server, the first and the delayed one. The one refused at 0 does not
    // count: from 5 it goes to 3.
    EXPECT_EQ(mynetdata->poke_count, left - 2);
    EXPECT_EQ(mynetdata->dialog_count, 0);
    EXPECT_FALSE(town().isVisit());
    EXPECT_TRUE(town().widgets->Button_Menu->visible());
    EXPECT_EQ(build_objects.size(), own);
}

TEST_F(Land, AWorkerIsCalledForAFriendAndTheThanksCannotGetLost)
{
    visit("20000002");
    ASSERT_TRUE(shown_town.unlock_called);
    tap("Button_ok"); // he has a raid, too
    const auto shortage = gameDialog::create(DIALOG_STAMINA_SHORT, "", "");
    shortage->showOn(&town(), Z_FRONT);
    game.frames(20);
    EXPECT_FALSE(shortage->part<engine::Button>("Button_stamina")->bright()) << "drinks lie at home";
    tap("Button_dialog_cancel");

    // Set on every site of the friend's, as any of them may be the one that calls the worker.
    for (const auto& site : master_site_mission) {
        site->scout_character_friend_rate = 10000;
    }
    int index = 0;
    ASSERT_TRUE(game.until([&] { return searchPeopleTag(20001, index) != 0; }, 20));
    const int tickets = searchItemVolume(102);
    game.server()->clearReceived();
    town().setCharaTalkEvent4(people_objects[std::size_t(index)]->tag);
    game.frames(30);
    tap("Button_dialog_ok");
    ASSERT_TRUE(game.tap("Button_dialog_ok"));
    // He leaves the friend's town once he has been sent, which ends the wait.
    EXPECT_TRUE(game.until([&] { return searchPeopleId(20001) == 0; }, 20));
    game.settle();
    EXPECT_EQ(searchItemVolume(102), tickets + 1);
    std::string asked;
    // Other requests are left out. The text then shows both order and number: the item is asked
    // for first, then the step, and a repeat of either would add a word.
    for (const auto& one : game.server()->received()) {
        asked += one.api == "drop_item" || one.api == "unlock_site_step_friend" ? one.api + " " : "";
    }
    EXPECT_EQ(asked, "drop_item unlock_site_step_friend ");
    EXPECT_EQ(mynetdata->dialog_count, 0);
    EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
}

TEST_F(Land, FriendsCanBeCalledAgainOnceOneHasCome)
{
    const auto key = std::find_if(build_objects.begin(), build_objects.end(), [](const auto& object) {
        return object->site_mission_id >= 0 && object->sprite->child("help");
    });
    ASSERT_NE(key, build_objects.end());
    const int tag = (*key)->node_tag, site = (*key)->site_mission_id;
    // Opens the site's dialog afresh, so that it shows the steps as they stand after the last
    // answer.
    const auto open = [&] {
        town().setAreaBuild(tag);
        game.settle();
        game.frames(30);
    };
    open();
    tap("Button_dialog_ok"); // the site
    tap("Button_dialog_ok"); // its stamina
    tap("Button_dialog_help");
    tap("Button_dialog_ok"); // friends are asked
    ASSERT_TRUE(shown_town.unlock_called);
    open(); // one has followed
    EXPECT_EQ(siteOf(site)->step_count, 1);
    // Friends can be asked again although the first call has been answered by one of them.
    EXPECT_TRUE(game.find<engine::Button>("Button_dialog_help")->bright());
    tap("Button_dialog_ok");
    tap("Button_dialog_ok"); // more are missing

    // So do workers whom he meets on his way from friend to friend.
    for (const char* next : {"2 / 3", "3 / 3"}) {
        // One step is done, so the worker at the first friend's makes 2 of 3 and the one at the
        // second friend's 3 of 3. The rate is set before each visit, while the player's own site
        // is looked up by its id.
        siteOf(site)->scout_character_my_rate_on_friend_city = 10000;
        visit(*next == '2' ? "20000001" : "20000003");
        int index = 0;
        ASSERT_TRUE(game.until([&] { return searchPeopleTag(20003, index) != 0; }, 20));
        town().setCharaTalkEvent5(people_objects[std::size_t(index)]->tag);
        game.frames(30);
        EXPECT_EQ(text("Message_text_2"), next);
        tap("Button_dialog_ok");
    }
}

TEST_F(Land, TheClockIsRightAgainAfterASleepAtAFriends)
{
    visit("20000001");
    game.background();
    game.wait(600);
    game.foreground();
    game.frames(5);
    game.settle();
    // The server time is in seconds. A clock that had stood still during the sleep would be 600
    // behind, far beyond the 2 allowed.
    EXPECT_NEAR(double(mynetdata->server_time), double(game.nowMillis()) / 1000, 2);
}

TEST_F(Land, WhatWasCollectedAtHomeIsToldAtAFriendsToo)
{
    connection window{0}; // its answer comes in the middle of it
    window.friend_visit("20000001");
    window.menu_update();
    // Asked for while the visit is already under way, so its answer meets the friend's town.
    ASSERT_TRUE(town().get_all_item({}));
    game.settle();
    arrive(true);
    ASSERT_TRUE(game.until([] { return mynetdata->dialog_count > 0; }));
    tap("Button_dialog_ok");
    // The button answers again, so the message has left nothing open over the friend's town.
    tap("Button_Fri_good");
}

TEST_F(Land, AVisitEndsOnTheLandWhereItBegan)
{
    constexpr int kNewLand = 1;
    // The visit starts from land 1, and the friend's town then overwrites map_id with 0. The way
    // back must therefore come from somewhere other than shown_town.
    shown_town.map_id = kNewLand;
    visit("20000001");
    ASSERT_EQ(shown_town.map_id, 0);
    goHome();
    const auto received = game.server()->received();
    // Searched from the end, because earlier requests for a town may have named another land.
    const auto home =
        std::ranges::find(received.rbegin(), received.rend(), "user_get", &standin::Received::api);
    ASSERT_NE(home, received.rend());
    EXPECT_EQ(home->members.at("map_id"), std::to_string(kNewLand));
}

} // namespace
