/*
 * Plays raids through the town's own buttons and balloons and checks the game's records after each
 * stage: the lottery offers one, a tap starts it, its page is entered, helpers add points, and a
 * result page pays the reward. The fixture's helpers build on each other: start calls breakOut and
 * so offerRaid, while enterRaid goes through openRaidQuestion and tapBalloon. They share mydata,
 * mynetdata and the master tables, which they change in place. A raid therefore has to be started
 * before it is entered, and after a won one the tests set raid_next_time to 0 before they start
 * the next.
 */
#include "missions/raids_and_orders.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/shows.h"
#include "tests/town_player.h"
#include "town/master_records.h"
#include "town/objects.h"
#include "town/raid_characters.h"
#include "town/raids.h"
#include "town/town_index.h"

#include <algorithm>
#include <functional>

namespace {

// An ASSERT in one of these helpers leaves that helper alone, and the test goes on. Loops that
// call callHelper until enough points are made therefore look at HasFailure() too, or they might
// not end.
class Raids : public TownPlayer
{
protected:
    Raids() : TownPlayer({.lang = "en", .date = "2016-12-30 12:00:00"}) {} // raids, but no event
    // The lottery draws this raid with the next tap.
    void breakOut(int raid_id)
    {
        offerRaid(raid_id);
        // The standby id is -1 while nothing is offered, so 0 already counts as an offer.
        ASSERT_GE(mydata->raid_standby_id, 0);
    }
    // Leaves this raid as the only one to draw, then runs the town's own check. It asserts nothing
    // itself, because some tests use it to show that no raid is offered.
    void offerRaid(int raid_id)
    {
        for (picojson::value& row : getMasterArray("master_raid_schedule")) {
            // The number is written as a double, the type in which picojson keeps a number.
            row.get<picojson::object>()["raid_probability"] = picojson::value(10000.0);
        }
        mynetdata->hit_raid_rarity = raidById(raid_id)->flg_rare;
        for (picojson::value& row : getMasterArray("master_raid_lottery")) {
            // Both values are written on each call, so a later call for another raid brings its
            // row back: after offerRaid(1), offerRaid(3) sets the rows of 3 to 0 and those of 1 to
            // 1.
            row.get<picojson::object>()["flg_deleted"] =
                picojson::value(columnInt(row, "raid_id") == raid_id ? 0.0 : 1.0);
        }
        town().checkRaidStart();
    }
    // Null when nobody with this id is in town. The pointer is borrowed from people_objects, so
    // look the person up again once frames have run.
    static People_Object* person(int chara_id)
    {
        int index = 0;
        return searchPeopleTag(chara_id, index) ? people_objects[std::size_t(index)].get() : nullptr;
    }

    int rewards() // of raids, in the present box
    {
        constexpr int kReasonRaid = 8;
        return int(std::ranges::count(booked().presents, kReasonRaid, &standin::Present::reason_id));
    }
    static bool pageIsOpen() { return gameMissionDialog::sharedGameMissionDialog() != nullptr; }
    // False for somebody who isn't there yet, so it can be polled while the person is still to
    // come.
    static bool asks(int chara_id)
    {
        const People_Object* found = person(chara_id);
        return found && found->node->child("raid_scout");
    }
    static bool helperAsks(const MASTER_RAID& raid)
    {
        return std::ranges::any_of(raid.raid_character,
                                   [](const auto& helper) { return asks(helper.raid_character_id); });
    }
    // A raid that sits on the city hall has its balloon on the hall's sprite and under another
    // name. Whoever waits for a raid of either sort has to ask for both.
    static bool hallAsks()
    {
        const Build_Object* hall = cityHall();
        return hall && hall->sprite->child("raid_help");
    }
    // The player looks for whoever carries it first.
    void tapBalloon()
    {
        const auto carrier =
            std::ranges::find_if(people_objects, [](const auto& each) { return asks(each->chara_id); });
        // A person goes before the hall. Among several people the first in people_objects is
        // taken, so a test that needs a certain balloon must see to it that no other is up.
        const bool person = carrier != people_objects.end();
        ASSERT_TRUE(person || hallAsks());
        // The camera takes the negated position: a carrier at 300, 200 gives -300 and, with the 50
        // taken off, -250.
        mydata->camera_x = float(-(person ? (*carrier)->screen_x : cityHall()->screen_x));
        mydata->camera_y = float(-(person ? (*carrier)->screen_y : cityHall()->screen_y)) - 50;
        // The camera has to have moved before the balloon's place on the stage is worked out
        // below.
        game.frames(2);
        shot(person ? "balloon" : "hall_balloon");
        // Not by its name: others with a wish of their own may stand beside it.
        const engine::Node& balloon =
            person ? *(*carrier)->node->child("raid_scout") : *cityHall()->sprite->child("raid_help");
        // The middle is found in the balloon's own space and then converted, so the positions of
        // its parents and the camera are already in it.
        const engine::Vec2 middle =
            balloon.toStage(engine::Vec2{balloon.size().width / 2, balloon.size().height / 2});
        ASSERT_TRUE(game.tap(middle.x, middle.y));
        game.settle();
        game.frames(20);
    }
    // Takes a raid from the lottery to the closed outbreak page, with the town playable again.
    // With skips the arrival is cut short, which also checks the skip button.
    void start(int raid_id, bool skips = false)
    {
        breakOut(raid_id);
        shot("01_standby");
        ASSERT_TRUE(game.tap("Button_Raid"));
        ASSERT_TRUE(game.until([] { return town().fieldLayer->child("city_in"); }));
        game.frames(45);
        shot("02_arrival");
        if (skips) {
            ASSERT_TRUE(game.tap("no_touch_raid/skip"));
            EXPECT_TRUE(pageIsOpen());
            // This tap has to miss: the page has just opened under the finger, and a double tap on
            // SKIP would close it unread. The button answers after the frames that follow.
            EXPECT_FALSE(game.tap("Button_ok")) << "it lies where SKIP was";
            game.frames(11);
        }
        // After a skip the page is open already and this returns at once; otherwise the arrival
        // plays to its end first.
        ASSERT_TRUE(game.until(pageIsOpen));
        shot("03_outbreak");
        tap("Button_ok");
        EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
        EXPECT_FALSE(mydata->raid_starting);
    }
    // Stops at the question, before the raid is entered, so a test can change stamina or time
    // under it. It needs a running raid of the player's own, since the id comes from
    // active_raid_id.
    void openRaidQuestion()
    {
        const int id = mynetdata->active_raid_id;
        ASSERT_TRUE(game.until([=] { return asks(raidById(id)->raid_generator_id) || hallAsks(); }));
        tapBalloon();
        shot("enter_page");
        tap("Button_decide");
        shot("enter_question");
    }
    // To the page that follows the troublemaker's leaving.
    void enterRaid()
    {
        openRaidQuestion();
        ASSERT_TRUE(game.tap("Button_dialog_ok"));
        // The leaving show starts once the question is confirmed, and the page opens by itself
        // after it. Whether that is the page to go on from or the result depends on the points
        // made so far.
        ASSERT_TRUE(game.until([] { return mydata->scene_mode == SCENE_RAID_LEAVE; }));
        game.frames(30);
        shot("leaving");
        ASSERT_TRUE(game.until(pageIsOpen));
        game.frames(20);
    }
    // Waits for a helper's balloon, pays the stamina and checks that points came in. The two
    // counters are added up because the points may go to either.
    void callHelper(const MASTER_RAID& raid)
    {
        const int before = raid.raid_point + raid.raid_point_rare;
        ASSERT_TRUE(game.until([&] { return helperAsks(raid); }, 600));
        shot("helper");
        tapBalloon();
        shot("call");
        // The question announces what will be left, so it is read before the stamina is spent: 20
        // with a cost of 5 has to show 15.
        EXPECT_EQ(text("Message_text_Stamina_after"),
                  std::to_string(mynetdata->stamina - raid.raid_stamina_self));
        ASSERT_TRUE(game.tap("Button_dialog_ok"));
        game.frames(15);
        shot("flight");
        game.settle();
        EXPECT_GT(raid.raid_point + raid.raid_point_rare, before); // a friend may have come, too
    }
};

TEST_F(Raids, FriendsFollowACall)
{
    MASTER_RAID& raid = *raidById(3); // a cloud that sleeps on the city hall
    start(raid.raid_id);
    ASSERT_TRUE(game.until(hallAsks));
    enterRaid();
    // Entering takes the balloon away. It comes back when the result can be fetched, which is
    // awaited further down.
    EXPECT_FALSE(hallAsks());
    tap("Button_decide");
    const auto tapCloud = [this] { // it leads to its page at any time
        // The hall is brought into view first, because a tap needs a point on the stage.
        town().build_view_adjust(cityHall()->grid_x, cityHall()->grid_y);
        game.frames(5);
        const engine::Vec2 cloud = cityHall()->sprite->child("city_loop")->toStage(engine::Vec2{0, 150});
        EXPECT_TRUE(game.tap(cloud.x, cloud.y));
        settle();
    };
    tapCloud();
    tap("Button_ok"); // friends are asked
    shot("10_called");
    EXPECT_EQ(raid.raid_called, 1);
    tap("Button_decide");
    tapCloud();
    EXPECT_FALSE(game.tap("Button_ok")) << "once is enough";
    tap("Button_decide");
    shot("11_monster");
    // This loop looks at raid_point alone. Whether the goals are reached as a whole is checked
    // after the friends have had time to come.
    while (raid.raid_point < raid.clear_condition_count && !HasFailure()) {
        callHelper(raid);
    }
    tapCloud();
    EXPECT_EQ(text("Text_effect_lv1"), "2/2");
    tap("Button_close");
    game.frames(2100); // a friend takes his time
    tap("Button_Raid");
    shot("12_with_friends");
    EXPECT_TRUE(goalsReached(raid));
    tap("Button_close");
    // The true map is kept and put back below, before the balloon is awaited again.
    const int land = std::exchange(ownTown().raid_map, 1); // as if the player were elsewhere
    tap("Button_Raid");
    EXPECT_NE(text("Text_friend").find("New Land"), std::string::npos) << text("Text_friend");
    tap("Button_close");
    ownTown().raid_map = land;
    ASSERT_TRUE(game.until(hallAsks));
    enterRaid();
    shot("13_result");
    tap("Button_ok");
    game.frames(120);
    EXPECT_EQ(rewards(), 1);
    EXPECT_FALSE(hallAsks());

    // The number of cards isn't fixed, so the button is tapped until it stays away.
    while (game.until([this] { return game.tap("Button_decide").ok; }, 5)) { // the cards' rewards
        settle();
    }
    tap("Button_close");
    // Without this the lottery would offer nothing, since a won raid sets a waiting time.
    mynetdata->raid_next_time = 0;
    start(raid.raid_id);
    EXPECT_EQ(raid.raid_called, 0) << "friends can be called again";
}

// The icon and the cloud are laid on the same point, and one tap there has to reach the icon
// alone.
TEST_F(Raids, ARepairIconOverTheCloudTakesItsTap)
{
    start(3, true);
    ASSERT_TRUE(game.until(hallAsks));
    town().build_view_adjust(cityHall()->grid_x, cityHall()->grid_y);
    game.frames(5);
    // Any placed building will do, but the town must have one, as the result is used at once.
    Build_Object& house = **std::ranges::find_if(build_objects, [](const auto& object) {
        return object->build_type == BUILD_BUILDING && object->instance_id > 0;
    });
    house.setTexture_coinIcon(ICON_BROKEN, true);
    const engine::Vec2 cloud = cityHall()->sprite->child("city_loop")->toStage(engine::Vec2{0, 150});
    // The tap's point is turned back into the field's space, so the icon lies exactly where the
    // tap will fall.
    house.icon_sprite->setPosition(town().fieldLayer->fromStage(cloud));
    EXPECT_TRUE(game.tap(cloud.x, cloud.y));
    settle();
    EXPECT_FALSE(pageIsOpen());
    EXPECT_EQ(text("Title_text"), "Repair");
}

// Three rounds let the time run out: two in the player's own town, with one raid of each sort, and
// one that ends with a visit to a friend. None may leave a person, a balloon, an open dialog or a
// reward behind.
TEST_F(Raids, WhatIsNotFinishedInTimeIsLost)
{
    for (const auto& [id, watched] : {std::pair{1, true}, {3, true}, {1, false}}) { // 3 sits on the city hall
        const MASTER_RAID& raid = *raidById(id);
        start(id, watched);
        // Read after the start, so that a gain could come from the ending alone.
        const int points = mynetdata->cityhall_point;
        ASSERT_TRUE(game.until([&] { return asks(raid.raid_generator_id) || hallAsks(); }));
        // The waits add up to 3700 seconds. The frames after each let the town notice the new
        // time.
        game.wait(3000);
        game.frames(60);
        game.wait(700);
        game.frames(60);
        game.settle();
        if (watched) {
            tapBalloon();
            ASSERT_TRUE(pageIsOpen());
            shot("30_lost");
            EXPECT_EQ(text("Text_message"), raid.raid_failed_end_message);
            tap("Button_ok");
            game.frames(120);
        } else { // the player learns of it when he comes home
            visit("20000001");
            ASSERT_TRUE(game.until(pageIsOpen)); // the friend's order
            tap("Button_ok");
            goHome();
        }
        EXPECT_FALSE(pageIsOpen());
        EXPECT_EQ(person(raid.raid_generator_id), nullptr);
        EXPECT_FALSE(hallAsks());
        EXPECT_EQ(mynetdata->active_raid_id, 0);
        EXPECT_EQ(mynetdata->dialog_count, 0);
        EXPECT_NE(raid.raid_status, RAID_RUNNING);
        EXPECT_EQ(mynetdata->cityhall_point, points);
    }
    EXPECT_EQ(rewards(), 0);
}

// The time runs out while the question is open. Confirming it must then lead to the result and not
// into the raid.
TEST_F(Raids, OneThatEndsUnderTheQuestionTakesNoStamina)
{
    start(1, true);
    openRaidQuestion();
    for (const double seconds : {3000, 700}) {
        game.wait(seconds);
        game.frames(60);
    }
    game.settle();
    const int stamina = mynetdata->stamina;
    tap("Button_dialog_ok");
    ASSERT_TRUE(game.until(pageIsOpen, 5));
    shot("33_over_under_the_question");
    tap("Button_ok");
    game.frames(120);
    // At least as much, not equal, because stamina may recover while the frames run.
    EXPECT_GE(mynetdata->stamina, stamina);
    EXPECT_EQ(mynetdata->active_raid_id, 0);
    EXPECT_EQ(mynetdata->dialog_count, 0);
    EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
}

TEST_F(Raids, HelpersWantStamina)
{
    start(1, true);
    enterRaid();
    tap("Button_decide");
    ASSERT_TRUE(game.until([] { return helperAsks(*raidById(1)); }, 600));
    game.server()->setPlayerNumber("stamina", 0);
    tapBalloon();
    tap("Button_dialog_ok");
    shot("42_no_stamina");
    // The call without stamina must stop at the question, so the one request counted here is the
    // entry.
    EXPECT_EQ(sent("raid"), 1) << "only to enter it";
    tap("Button_dialog_cancel");
    EXPECT_EQ(mynetdata->dialog_count, 0);

    ASSERT_TRUE(game.until([] { return helperAsks(*raidById(1)); }, 600));
    tapBalloon();
    // Exactly the cost is the edge case: it has to be enough, and the question has to show 0 left.
    const int needed = raidById(1)->raid_stamina_self;
    game.server()->setPlayerNumber("stamina", needed);
    // The question is open by now, so its text has to follow the new number within the next
    // frames.
    mynetdata->stamina = needed; // it has recovered under the question
    game.frames(2);
    EXPECT_EQ(text("Message_text_Stamina_after"), "0");
    tap("Button_dialog_ok");
    EXPECT_EQ(sent("raid"), 2);
}

TEST_F(Raids, OneThatRunsOutLeavesItsPageWithWordsAndTheTownWithItsHelpers)
{
    start(1, true);
    enterRaid();
    tap("Button_decide");
    ASSERT_TRUE(game.until([] { return helperAsks(*raidById(1)); }, 600));
    tap("Button_Raid");
    const std::string left = game.text("Text_limit").text;
    game.frames(40);
    // The texts are compared as strings, which works while both have the same form: "59:08" sorts
    // before "59:09".
    EXPECT_LT(game.text("Text_limit").text, left);
    game.wait(3700);
    // Button_raid is the tab inside the window; Button_Raid, with the capital, opens the window
    // from the town.
    tap("Button_panel");
    tap("Button_raid");
    ASSERT_TRUE(game.until([] { return shown_town.raid_time == 0; }));
    game.frames(30);
    shot("31_result_over_window");
    // The result lay over the raid window, which stays open under it and must now say that there
    // is no raid.
    tap("Button_ok");
    game.frames(120);
    shot("32_window_again");
    EXPECT_TRUE(game.find("Text_empty")->visible());
    for (const auto& helper : raidById(1)->raid_character) {
        EXPECT_FALSE(person(helper.raid_character_id));
    }
}

// While the player is away his own raid is kept in my_master_raid. Points made at a friend's go
// there first and have to be in the raid's own row after the way home.
TEST_F(Raids, HelpersAreMetAtFriendsToo)
{
    const MASTER_RAID& raid = *raidById(1);
    start(raid.raid_id);
    enterRaid();
    tap("Button_decide");
    for (const char* id : {"20000001", "20000002"}) { // the second has a raid of his own
        visit(id);
        // A page doesn't open at each friend's, so the wait is short and a miss is no failure.
        if (game.until(pageIsOpen, 3)) {
            tap("Button_ok");
        }
        mynetdata->raid_help_count = 1; // nobody else carries a balloon
        // Both objects of the raid are set to something that stands in this town, so the test
        // doesn't depend on what the friend has built.
        my_master_raid.raid_object[0].raid_object_id = my_master_raid.raid_object[1].raid_object_id =
            build_objects.front()->object_id;
        const int before = my_master_raid.raid_point + my_master_raid.raid_point_rare;
        ASSERT_TRUE(game.until([] { return asks(22) || asks(23); }, 300));
        tapBalloon();
        shot("40_at_friends");
        tap("Button_dialog_ok");
        // Exactly one here, where callHelper allows for more.
        EXPECT_EQ(my_master_raid.raid_point + my_master_raid.raid_point_rare, before + 1);
        goHome();
        EXPECT_EQ(raid.raid_point + raid.raid_point_rare, before + 1);
        EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
        EXPECT_EQ(mynetdata->dialog_count, 0);
    }
}

TEST_F(Raids, NoneBreaksOutWithoutACityHallBeforeItsTimeOrInASmallTown)
{
    // Changes one figure, checks that nothing is offered, and puts the figure back. The index is
    // told both times, as it can't see a change made directly in a record.
    const auto expectNone = [&](auto& figure, auto other) {
        const auto usual = std::exchange(figure, other);
        townIndex().changed();
        offerRaid(1);
        EXPECT_EQ(mydata->raid_standby_id, -1) << other;
        figure = usual;
        townIndex().changed();
    };
    // The figure is held by reference, so it can be restored even while cityHall() no longer finds
    // the hall under its changed id.
    expectNone(cityHall()->object_id, 1);
    expectNone(mynetdata->raid_next_time, mynetdata->server_time + 60);
    expectNone(raidById(1)->unlock_level, mynetdata->city_lv + 1);
    // With all three figures restored a raid is offered again, which shows that they alone had
    // held it back.
    breakOut(1);
    town().takeObjectOut(*cityHall()); // as on the other map
    tap("Button_Raid");
    EXPECT_EQ(sent("raid_start"), 0) << "nor does one begin that was offered before";
}

TEST_F(Raids, ARefusedStartLeavesTheWayFree)
{
    constexpr int kRaidIsOver = 2218;
    breakOut(1);
    // The fault is set after the offer and before the tap, so it meets the request that starts the
    // raid.
    game.server()->failNext("raid_start", {standin::Fault::ErrorCode, kRaidIsOver});
    tap("Button_Raid");
    game.tap("Button_dialog_ok");
    game.frames(40);
    EXPECT_FALSE(mydata->raid_starting);
    EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
    EXPECT_EQ(mynetdata->dialog_count, 0);
    // The same raid must be able to break out and begin as if nothing had happened.
    start(1);
}

// Kills the game at five points of one raid. Each time it has to come back playable, with no
// dialog counted, and the raid has to go on from where it was.
TEST_F(Raids, TheGameMayEndAtAnyMoment)
{
    // Looked up at each use, because a reference might not outlive the restart in kill().
    const auto raid = []() -> MASTER_RAID& { return *raidById(1); };
    // Makes a condition for game.until. The mode is copied into it, since it is used after this
    // call has returned.
    const auto inMode = [](SceneMode mode) { return [mode] { return mydata->scene_mode == mode; }; };
    const struct
    {
        const char* when;
        // The order is fixed: each step goes on from what the one before it left, so none can be
        // moved or left out.
        std::function<void()> go;
    } moments[] = {
        {"the raid begins",
         [&] {
             breakOut(1);
             ASSERT_TRUE(game.tap("Button_Raid"));
             ASSERT_TRUE(game.until(inMode(SCENE_RAID_START)));
         }},
        {"it was entered", [&] { openRaidQuestion(), game.tap("Button_dialog_ok"), game.frames(3); }},
        {"a helper flies",
         [&] {
             while (!goalsReached(raid()) && !HasFailure()) {
                 callHelper(raid());
             }
         }},
        {"the troublemaker leaves",
         [&] {
             openRaidQuestion();
             game.tap("Button_dialog_ok");
             ASSERT_TRUE(game.until(inMode(SCENE_RAID_LEAVE)));
         }},
        {"the result is there", [&] { enterRaid(); }},
    };
    for (const auto& moment : moments) {
        SCOPED_TRACE(moment.when);
        moment.go();
        kill();
        EXPECT_EQ(mynetdata->dialog_count, 0);
        EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
        // The later moments build on this one and would fail only as a consequence.
        if (HasFailure()) {
            return;
        }
    }
    // The last kill came before the result was confirmed, yet the reward must be there, and once
    // only.
    EXPECT_EQ(rewards(), 1);
    EXPECT_EQ(mynetdata->active_raid_id, 0);
    EXPECT_EQ(mynetdata->user_panel_data.front()->panel_count, raid().open_panel_count);
    mynetdata->raid_next_time = 0;
    start(1);
}

TEST_F(Raids, OnlyFriendsAskForHelp)
{
    visit("20000002");
    ASSERT_TRUE(game.until(pageIsOpen));
    tap("Button_ok");
    // Kept as a number, so the checks below can still ask for this person after the friendship has
    // ended.
    const int troublemaker = raidById(shown_town.raid_mission)->raid_generator_id;
    for (const auto& site : master_site_mission) {
        site->scout_character_friend_rate = 10000;
    }
    const auto raidAsks = [=] { return asks(troublemaker) || hallAsks(); };
    const auto siteAsks = [] { return person(20001) != nullptr; };
    // Both kinds of asking have to be seen first, or their absence after the deletion would prove
    // nothing.
    ASSERT_TRUE(game.until([&] { return raidAsks() && siteAsks(); }, 20));
    game_cont->game_friend_del("20000002");
    EXPECT_TRUE(game.until([&] { return !raidAsks() && !siteAsks(); }, 5));
    askForRaid(town()); // as a tap on the cloud or the troublemaker does
    settle();
    EXPECT_FALSE(pageIsOpen());
}

TEST_F(Raids, AFriendIsHelpedOnce)
{
    visit("20000002");
    ASSERT_TRUE(town().isVisit());
    ASSERT_GT(shown_town.raid_mission, 0);
    MASTER_RAID& raid = *raidById(shown_town.raid_mission);
    ASSERT_TRUE(game.until(pageIsOpen));
    game.frames(20);
    shot("20_friends_raid");
    tap("Button_ok");
    // The friend's raid may be of either sort, so both places for a balloon are asked.
    ASSERT_TRUE(game.until([&] { return asks(raid.raid_generator_id) || hallAsks(); }));
    raid.clear_reward_type = "coin"; // its own, not what its kind usually gives
    tapBalloon();
    shot("21_page");
    EXPECT_EQ(text("Text_chara"), nameAndCount("Coins", raid.clear_reward_volume));
    // Exactly what the help costs, so the edge case is covered as well.
    mynetdata->stamina = raid.raid_stamina_help; // less than a raid of one's own takes
    tap("Button_decide");
    shot("22_question");
    tap("Button_dialog_ok");
    shot("23_done");
    EXPECT_EQ(mynetdata->raid_help_count, 1);
    tap("Button_dialog_ok");
    game.frames(30);
    // The balloon has to stay away for the rest of the visit, which is what limits the help to
    // once.
    EXPECT_FALSE(asks(raid.raid_generator_id) || hallAsks());
    EXPECT_EQ(mynetdata->dialog_count, 0);

    // Setting the mode is enough to run the leaving show; no request is needed for it.
    mydata->scene_mode = SCENE_RAID_LEAVE; // as after an action of one's own there
    game.frames(15);
    shot("24_friends_leaves");
    EXPECT_TRUE(town().fieldLayer->child("city_in"));
    ASSERT_TRUE(game.until(pageIsOpen));
    game.frames(20);
    shot("25_friends_result");
    tap("Button_ok");
    game.frames(120);
    EXPECT_EQ(mynetdata->dialog_count, 0);
    goHome();
    EXPECT_FALSE(town().isVisit());
    EXPECT_EQ(person(raid.raid_generator_id), nullptr);
    visit("20000003");
    EXPECT_EQ(mynetdata->raid_help_count, 0) << "the next one can be helped, too";
}

// A rare one of a type above 4 has looks of its own, and another when a strong helper drives it off.
TEST_F(Raids, ARareOneLeavesInItsOwnWay)
{
    const MASTER_RAID& raid = *raidById(5);
    start(raid.raid_id);
    // The entry's points choose between the two looks. They are set directly, so no helper has to
    // be found first.
    for (const int points : {1, 2}) {
        mydata->raid_entry_point = points;
        beginShow(SCENE_RAID_LEAVE);
        ASSERT_TRUE(game.until([] { return town().fieldLayer->child("city_in") != nullptr; }, 5));
        game.frames(20);
        shot("rare_leaves_" + std::to_string(points));
        // The figure must still be there after these frames, not just have been added for a
        // moment.
        EXPECT_TRUE(town().fieldLayer->child("city_in")) << "nothing is known by that name";
        ASSERT_TRUE(game.until(pageIsOpen));
        game.frames(20);
        tap("Button_decide");
    }
}

TEST_F(Raids, OneIsFoughtFromItsOutbreakToItsReward)
{
    MASTER_RAID& raid = *raidById(1);
    start(raid.raid_id);

    ASSERT_TRUE(game.until([&] { return asks(raid.raid_generator_id); }));
    shot("03_troublemaker");
    enterRaid();
    shot("04_continue");
    tap("Button_decide");
    EXPECT_EQ(raid.raid_step, 1);

    // Each call may bring more than one point, so the loop asks for the goals and doesn't count
    // calls.
    while (!goalsReached(raid)) {
        callHelper(raid);
        if (HasFailure()) {
            return;
        }
    }
    ASSERT_TRUE(game.until([&] { return asks(raid.raid_generator_id); }));
    // Taken before the result is fetched. The gain is checked as a difference, so panels that were
    // already open do no harm.
    const int panels = mynetdata->user_panel_data.front()->panel_count;
    enterRaid();
    shot("07_result");
    const std::string left = text("Text_limit");
    game.frames(60);
    // The time on the result page stands still: after 60 frames it must read the same.
    EXPECT_EQ(text("Text_limit"), left);
    EXPECT_EQ(text("Text_friend"), "");
    const int hallPoints = mynetdata->cityhall_point;
    tap("Button_ok");
    game.frames(120);
    shot("08_panels");
    EXPECT_EQ(mynetdata->cityhall_point, hallPoints + raid.clear_cityhall_point);
    EXPECT_EQ(mynetdata->active_raid_id, 0);
    EXPECT_EQ(person(raid.raid_generator_id), nullptr);
    EXPECT_EQ(mynetdata->user_panel_data.front()->panel_count, panels + raid.open_panel_count);
    EXPECT_EQ(rewards(), 1);
    // The lottery is set to this raid again, so it is the waiting time that holds it back.
    offerRaid(1);
    EXPECT_EQ(mydata->raid_standby_id, -1) << "the next one takes its time";
}

TEST_F(Raids, AHelperWhoseRowIsDeletedStaysAway)
{
    for (picojson::value& row : getMasterArray("master_raid_object")) {
        if (columnInt(row, "flg_rare") == 0) {
            row.get<picojson::object>()["flg_deleted"] = picojson::value(1.0);
        }
    }
    // The records were filled before the rows were changed, so they have to be read again.
    readGoals();
    for (const auto& raid : master_raid) {
        // An id of 0 marks a place without a helper.
        EXPECT_EQ(raid->raid_character[0].raid_character_id, 0) << raid->raid_id;
    }
}

} // namespace
