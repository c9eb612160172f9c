/*
 * Plays the town as a whole: touches, keys, frames and the server's answers go in, and the tests
 * look at globals, widgets and the requests that were sent. Time is counted in frames, 30 to a
 * second, and moves as the test drives the game. The WaysOut tests rest on the order of requests:
 * a slow or failed user_resume comes before a bg_change that still has to go out. A test that
 * leaves or restarts the town in a loop has to bring it back before the next round.
 */
#include "engine/settings.h"
#include "net/connection.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/combine_records.h"
#include "records/dialog_kinds.h"
#include "records/effect_records.h"
#include "records/event_records.h"
#include "records/grid.h"
#include "records/localized_string.h"
#include "records/mission_records.h"
#include "records/people_object.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/camera.h"
#include "scene/game_dialog.h"
#include "scene/notice.h"
#include "scene/town_widgets.h"
#include "tests/town_player.h"

namespace {

using standin::Fault;

using Town = TownPlayer;

TEST_F(Town, OpensFromTheServersData)
{
    EXPECT_FALSE(town().child(TAG_LOADING));
    EXPECT_GT(build_objects.size(), 50u);
    EXPECT_EQ(engine::director().frameInterval(), 1.0 / 30);
    EXPECT_EQ(mynetdata->mission_list_index, int(master_mission.size()));
    // Every order of a recipe's materials.
    const auto& recipe = master_combine_data.front()->object_ids;
    // The first two entries are the same recipe of two materials, once as {a, b} and once as {b,
    // a}.
    EXPECT_EQ(master_combine_data[1]->object_ids, (std::vector<int>{recipe[1], recipe[0]}));
    // The key objects stand once.
    for (const auto& object : build_objects) {
        if (object->site_mission_id >= 0) {
            // The count includes the object itself, so 1 means that no second one of its kind
            // stands on the same cell for the same site.
            EXPECT_EQ(std::count_if(build_objects.begin(), build_objects.end(),
                                    [&](const auto& other) {
                                        return other->site_mission_id == object->site_mission_id &&
                                               other->object_id == object->object_id &&
                                               other->grid_x == object->grid_x &&
                                               other->grid_y == object->grid_y;
                                    }),
                      1);
        }
    }
}

TEST_F(Town, TheMapFollowsOneFingerAndTwoFingersZoom)
{
    const Cell under = cellAt({500, 250});
    const float x = mydata->camera_x;
    game.drag(500, 250, 440, 220, 5);
    // The finger goes 60 to the left on the screen, which is 60 / zoom on the field. The cell that
    // was under it must still be under it afterwards.
    EXPECT_FLOAT_EQ(mydata->camera_x, x - 60 / mydata->zoom);
    const Cell now = cellAt({440, 220});
    EXPECT_EQ(std::pair(now.x, now.y), std::pair(under.x, under.y));

    using engine::TouchPhase;
    const float zoom = mydata->zoom;
    const engine::Vec2 camera{mydata->camera_x, mydata->camera_y};
    game.touch(TouchPhase::Began, 0, 300, 240);
    game.touch(TouchPhase::Began, 1, 400, 240);
    game.frames(1);
    game.touch(TouchPhase::Moved, 1, 430, 240); // the other finger rests: its last way must not count again
    game.frames(1);
    game.touch(TouchPhase::Moved, 1, 460, 240);
    game.frames(1);
    // The fingers start 100 apart and end 160 apart. The zoom grows by the change of distance
    // divided by 300, here 0.2.
    EXPECT_NEAR(mydata->zoom, zoom + 60 / 300.0f, 0.001f);
    game.touch(TouchPhase::Ended, 1, 460, 240);
    game.touch(TouchPhase::Moved, 0, 100, 240); // the finger that is left no longer drags
    game.frames(1);
    EXPECT_FLOAT_EQ(mydata->camera_x, camera.x);
    game.touch(TouchPhase::Ended, 0, 100, 240);
    game.frames(1);
    EXPECT_EQ(town().touchCount, 0);

    for (float extreme : {0.01f, 9.0f}) { // the ground always fills the screen
        // 0.01 stands for the low zoom with the camera at 1000, -1000, and 9 for the high one with
        // 900000, -900000, both far outside. The field is 1322 + 218 = 1540 high, and at 0.312 the
        // screen covers 480 / 0.312, about 1538, so the low zoom just fits.
        mydata->zoom = extreme < 1 ? 0.312f : 1.5f;
        mydata->camera_x = extreme * 1e5f;
        mydata->camera_y = -extreme * 1e5f;
        limitCamera();
        const engine::Vec2 low = fieldPointAt({0, 0}), high = fieldPointAt({800, 480});
        EXPECT_GE(low.x, -2316);
        EXPECT_GE(low.y, -218);
        EXPECT_LE(high.x, 2316);
        EXPECT_LE(high.y, 1322);
    }
}

TEST_F(Town, PanelsOpenOneAtATimeAndCarryTheMarksOfTheirButtons)
{
    engine::Node* mark = town().widgets->Button_Menu->child("btn_new_shop");
    town().news_count_change(0);
    town().present_count_change(1);
    game.frames(1);
    // The menu button carries the mark on behalf of the buttons inside it, so the mark shows just
    // while the menu is closed.
    EXPECT_EQ(mark->visible(), !town().menuOpen);
    if (!town().menuOpen) {
        EXPECT_TRUE(game.tap("Button_Menu"));
        // The second tap comes too early to count; if it did, the menu would be closed again
        // below.
        EXPECT_TRUE(game.tap("Button_Menu")); // while it slides
        game.frames(10);
    }
    EXPECT_TRUE(town().menuOpen);
    EXPECT_FALSE(mark->visible());
    const float open = town().widgets->Button_Build->y();
    EXPECT_TRUE(game.tap("Button_Social"));
    game.frames(10);
    EXPECT_TRUE(town().socialOpen);
    EXPECT_FALSE(town().menuOpen);
    // Opening the social panel closes the menu, whose buttons slide down by 100.
    EXPECT_FLOAT_EQ(town().widgets->Button_Build->y(), open - 100);
    EXPECT_TRUE(mark->visible());
    for (const auto& child : town().widgets->Button_Menu->children()) {
        // The cast picks out the buttons; other children may stay on the screen. A y below 0 lies
        // under the lower edge.
        if (const auto* button = dynamic_cast<const engine::Button*>(child.get())) {
            const engine::Vec2 place = button->toStage(engine::Vec2{});
            EXPECT_TRUE(place.x > options.width || place.y < 0) << button->name() << " stays on the screen";
        }
    }
}

TEST_F(Town, BackKeyAsksOnceWhetherToLeave)
{
    game.key("back");
    game.key("back");
    // The second key finds the question already open and must not put another on top.
    EXPECT_EQ(mynetdata->dialog_count, 1);
    EXPECT_EQ(game.text("Title_text").text, "確認");
}

TEST_F(Town, CollectedCoinsRunUpDigitByDigit)
{
    const std::int64_t before = mynetdata->coin;
    mynetdata->coin_pending = 1'234'567;
    // From frame 60 on, each digit that isn't 0 yet gives one per frame: 1,111,111 first, then
    // 111,111, 11,111, 1,111, 111, 11 and 1. That makes 1,234,567 after seven steps, so six more
    // frames are enough.
    game.frames(59);
    EXPECT_EQ(mynetdata->coin, before);
    game.frames(1);
    EXPECT_EQ(mynetdata->coin, before + 1'111'111);
    game.frames(6);
    EXPECT_EQ(mynetdata->coin, before + 1'234'567);
}

// What an absence does, by its length.
TEST_F(Town, BuildingsCatchUpAfterAnAbsence)
{
    Build_Object& house = *build_objects.front();
    const struct
    {
        int seconds, frames;
        bool resumes, title;
    } cases[] = {{4, 0, false, false}, {10, 300, true, false}, {7200, 0, false, true}};
    for (const auto& absence : cases) {
        // Lets sent() below count the requests of this absence alone.
        game.server()->clearReceived();
        house.dirt_frames = 0;
        const int interval = std::exchange(house.dirt_interval, 0);
        game.background();
        game.wait(absence.seconds);
        game.foreground();
        game.frames(1);
        // 10 seconds are caught up as 300 frames. The tolerance of 31 is one second of frames plus
        // the one that has just run.
        EXPECT_NEAR(house.dirt_frames, absence.frames, 31) << absence.seconds;
        house.dirt_interval = interval;
        game.settle();
        // The flag is compared as a number, so it demands exactly one request or none.
        EXPECT_EQ(sent("user_resume"), absence.resumes) << absence.seconds;
        EXPECT_EQ(mydata->title_return_pending, int(absence.title)) << absence.seconds;
    }
}

TEST_F(Town, NewMasterDataLeadToTheTitle)
{
    game.delayAnswer("user_resume", 2);
    game_cont->user_resume();
    // Makes the version noted at login differ from the server's while the delayed request is still
    // out. Five frames are far less than its 2 seconds, so the return to the title must still be
    // waiting.
    --mynetdata->mst_version_login;
    game.frames(5);
    EXPECT_EQ(mydata->title_return_pending, 0) << "something is still on its way";
    game.settle();
    EXPECT_EQ(mydata->title_return_pending, 1);
    EXPECT_EQ(game.text("Title_text").text, "タイトル画面へ戻ります");
}

// One way to leave the town: the notice that offers it and the button that takes it. ends is true
// where the whole game stops and not just the town.
struct Way
{
    const char* name;
    Notice notice;
    const char* button;
    bool ends = false; // the game, too
};
const Way kWaysOut[] = {
    {"title", {.kind = DIALOG_TITLE_QUESTION}, "Button_dialog_ok"},
    {"window failed", {.kind = DIALOG_CONNECT_ERROR, .from_menu_queue = true}, "Button_dialog_cancel"},
    {"quit", {.kind = DIALOG_QUIT}, "Button_dialog_ok", true},
};

class WaysOut : public TownPlayer
{
protected:
    // With two deeds still to be sent.
    void leave(const Way& way, double answerTakes)
    {
        // Delays the first of the two requests, so that the bg_change behind it is still unsent
        // when the button is tapped.
        game.delayAnswer("user_resume", answerTakes);
        game_cont->user_resume();
        game_cont->bg_change(0, 0, shown_town.background_id);
        showNotice(&town(), Z_NOTICE, way.notice);
        EXPECT_TRUE(game.tap(way.button));
    }
    // A game that has ended counts as away without asking for its scene.
    bool isAway() const { return !game.running() || !gameScene::sharedGameScene(); }
    // Where just the town was left, the running game enters it again; after quitting, the game has
    // to be started anew, which kill() does.
    void comeBack()
    {
        if (game.running()) {
            enter();
        } else {
            kill();
        }
    }
};

TEST_F(WaysOut, WaitForTheLastDeeds)
{
    for (const Way& way : kWaysOut) {
        SCOPED_TRACE(way.name);
        leave(way, 8);
        // The answer comes after 8 seconds, within the 10 that leaving waits at most, so the
        // second request goes out too.
        EXPECT_TRUE(game.until([this] { return isAway(); }, 9));
        EXPECT_EQ(sent("bg_change"), 1);
        EXPECT_NE(game.running(), way.ends);
        comeBack();
    }
}

TEST_F(WaysOut, ADeadLineHoldsNobodyLongerThanTenSeconds)
{
    for (const Way& way : kWaysOut) {
        SCOPED_TRACE(way.name);
        leave(way, 30);
        // The answer would take 30 seconds. After 9 the game still waits; after 11 it has left
        // without it.
        game.frames(9 * 30);
        EXPECT_FALSE(isAway());
        game.frames(2 * 30);
        EXPECT_TRUE(isAway());
        comeBack();
    }
}

TEST_F(WaysOut, ALineThatFailsMeanwhileAsksAndIsGivenUpAtOnce)
{
    for (const Way& way : kWaysOut) {
        SCOPED_TRACE(way.name);
        for (int i = 0; i < 3; ++i) {
            // With three losses in a row the game no longer tries by itself but opens a question.
            game.server()->failNext("user_resume", {Fault::LoseRequest});
        }
        leave(way, 0);
        ASSERT_TRUE(game.until([] { return isDialogOpen(); }, 2));
        if (!way.ends) {
            // 11 seconds are more than the limit of ten, which must not run out while the question
            // is open. Quitting is left out of this check.
            game.frames(11 * 30);
            ASSERT_FALSE(isAway()) << "the question is the player's";
        }
        EXPECT_TRUE(game.tap("Button_dialog_cancel"));
        // Two frames, not ten seconds: once the player gives the line up, there is nothing left to
        // wait for.
        game.frames(2);
        EXPECT_TRUE(isAway());
        EXPECT_NE(game.running(), way.ends);
        comeBack();
    }
}

TEST_F(WaysOut, ARefusedDeedThatIsGivenUpTakesNoneAlong)
{
    // The server answers this request with an error, so giving it up must drop it alone. The
    // bg_change behind it is still sent, once, though the town is being left.
    game.server()->failNext("user_resume", {Fault::ErrorCode, 5000});
    game_cont->user_resume();
    game_cont->bg_change(0, 0, shown_town.background_id);
    ASSERT_TRUE(game.until([] { return isDialogOpen(); }, 2));
    EXPECT_TRUE(game.tap("Button_dialog_cancel"));
    EXPECT_TRUE(game.until([this] { return isAway(); }, 2));
    EXPECT_EQ(sent("bg_change"), 1);
}

TEST_F(Town, APasswordCanBeSetThoughTheAnswerToTheLastWasLost)
{
    engine::Settings& settings = engine::settings();
    // Each case goes on from the password that the one before has left. In the third, next equals
    // the password still in the settings, while the server already has secret3.
    const struct
    {
        const char *lost, *next;
    } cases[] = {
        {"secret1", "secret2"}, {"my secret", "100% new"}, {"secret3", "100% new"}}; // the old one again
    for (const auto& [lost, next] : cases) {
        const std::string old = settings.getString("password");
        game_cont->change_pass(old, lost);
        // Taken before the answer arrives, because this is what the settings would hold if it
        // never came.
        const std::string sent = settings.getString("passwords_sent");
        game.settle();
        settings.setString("password", old); // as if it hadn't come
        settings.setString("passwords_sent", sent);
        // The server has taken the first change, but the settings still name the old password. A
        // change that starts from the old one must succeed all the same.
        game_cont->change_pass(old, next);
        game.settle();
        ASSERT_TRUE(picoobj.empty()) << lost;
        EXPECT_EQ(settings.getString("password"), next);
    }
}

TEST_F(Town, TextsFollowTheLanguage)
{
    const std::string japanese = master_mission.front()->mission_name;
    const std::string raid = master_raid.front()->raid_object[0].object_name;
    // 0 comes last, so that the shared language ends as it began. The names must differ for 1 and
    // return for 0, which takes a reload of the tables each time.
    for (int language : {1, 0}) {
        gLocalizedString.initLocalizedString(language);
        town().reloadMasterString();
        EXPECT_EQ(master_mission.front()->mission_name == japanese, language == 0);
        EXPECT_EQ(master_raid.front()->raid_object[0].object_name == raid, language == 0);
    }
}

TEST_F(Town, TheStoreIsAskedOnceForTheOutcomeOfAPurchase)
{
    town().purchase_poll_armed = true;
    game.frames(149);
    EXPECT_TRUE(game.phone().calls("getResultFlag").empty());
    // 349 frames altogether. The first 149 bring no call, and a repeat at that pace would come at
    // about frame 300, so a single call shows that there is none.
    game.frames(200);
    EXPECT_EQ(game.phone().calls("getResultFlag").size(), 1u);
}

// To a friend and back, again and again: each town stands alone, and the own one is as it was.
TEST_F(Town, VisitsLeaveNothingBehind)
{
    const std::string id = booked().relations.front().disp_user_id;
    const std::size_t objects = build_objects.size(), tiles = view_grid_objects.size();
    std::size_t nodes = 0;
    for (int round = 0; round < 3; ++round) {
        visit(id);
        EXPECT_TRUE(town().isVisit());
        EXPECT_FALSE(town().widgets->Button_Menu->visible());
        EXPECT_FALSE(town().child(TAG_LOADING));
        // While the friend's town fills the globals, the player's own objects wait in ownTown().
        EXPECT_EQ(ownTown().objects.size(), objects);

        goHome();
        EXPECT_FALSE(town().isVisit());
        EXPECT_TRUE(town().widgets->Button_Menu->visible());
        EXPECT_EQ(build_objects.size(), objects);
        EXPECT_EQ(view_grid_objects.size(), tiles);
        // The number of citizens varies, so their 4 nodes each are taken out of the count.
        const std::size_t now = town().fieldLayer->children().size() - 4 * people_objects.size();
        EXPECT_LE(now, nodes ? nodes + 20 : now) << "nodes on the field";
        // Stays at the count of the first round. Compared with the round before, a few nodes left
        // behind on each visit would pass unnoticed.
        nodes = nodes ? nodes : now;
    }
}

TEST_F(Town, AnEmptiedTownLeavesNothingOnTheField)
{
    // false clears the objects, citizens and tiles but keeps the master tables, as the last check
    // shows.
    town().clearGameData(false);
    EXPECT_TRUE(build_objects.empty() && people_objects.empty() && view_grid_objects.empty());
    for (const auto& child : town().fieldLayer->children()) {
        EXPECT_LT(child->tag(), 1000) << "of an object or a citizen";
        EXPECT_NE(child->tag(), TAG_TILE);
    }
    EXPECT_FALSE(master_mission.empty());
}

TEST_F(Town, TheWayToTheTitleFreesEverything)
{
    // This reference keeps the scene alive after the town is left, so that its children can still
    // be looked at.
    const engine::Ref<gameScene> scene = &town();
    standin::leaveTown(game);
    EXPECT_EQ(mynetdata, nullptr);
    EXPECT_EQ(game_cont, nullptr);
    EXPECT_TRUE(scene->children().empty());
    EXPECT_TRUE(master_mission.empty() && buildingImageData.empty() && effect_Objects.empty());
}

class EventTown : public TownPlayer
{
protected:
    EventTown() : TownPlayer({.date = "2016-12-29 11:58:00"}) {}
    // Replaces TownPlayer::SetUp without calling it, so the town is entered by this call, at the
    // date given above.
    void SetUp() override { ASSERT_TRUE(standin::enterTown(game)); }
    // Counts the event's own building together with the parts of its factory, which come and go
    // with the event.
    static int eventObjects()
    {
        return int(std::count_if(build_objects.begin(), build_objects.end(), [](const auto& object) {
            return object->object_id == mynetdata->event_object ||
                   object->object_id == mynetdata->factory_object_id;
        }));
    }
};

TEST_F(EventTown, AnEventStandsInTheTownUntilItsEnd)
{
    mynetdata->tutorial_num = TUTORIAL_MAX;
    EXPECT_TRUE(game.until([] { return event_data.front()->event_state == EVENT_RUNNING; }));
    EXPECT_EQ(eventObjects(), 5) << "its building and four parts of the factory";
    EXPECT_TRUE(town().widgets->Button_Event->visible());
    // The announcement has to appear and then leave by itself; popup_check stands at its last
    // value once it is gone.
    EXPECT_TRUE(game.until([this] { return town().child(TAG_EVENT_START) != nullptr; }));
    EXPECT_EQ(engine::settings().getInt("now_event_id"), mynetdata->event_id);
    EXPECT_TRUE(game.until([this] { return !town().child(TAG_EVENT_START); }));
    EXPECT_EQ(mynetdata->popup_check, START_MODE_MAX);

    mynetdata->dialog_count = 0; // the guide's word on it has been read
    // Starting at 11:58, 200 seconds lead past 12:01, and the end of the event must fall within
    // that wait.
    EXPECT_TRUE(game.until([] { return event_data.front()->event_state == EVENT_WAITING; }, 200));
    EXPECT_EQ(eventObjects(), 0);
    // The objects are gone with the change of state; the button is given one more frame to follow.
    game.frames(1);
    EXPECT_FALSE(town().widgets->Button_Event->visible());
}

} // namespace
