/*
 * Drives the town with fingers, taps and the back key while notices, windows, requests and modes
 * compete for the input, and checks which of them gets it. Many tests read the outcome from
 * dialog_count and scene_mode. Places on the map are turned into screen points after the camera
 * has moved, so a point is good only until the camera moves again. Frames are let pass between
 * steps because the town handles touches and changes its mode as it runs.
 */
#include "editor/placing.h"
#include "engine/director.h"
#include "engine/settings.h"
#include "engine/sprite.h"
#include "missions/raids_and_orders.h"
#include "net/connection.h"
#include "phone/bridges.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/grid.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/camera.h"
#include "scene/game_dialog.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "shop/crystal_shop.h"
#include "shop/gacha_main.h"
#include "shop/premium_menu.h"
#include "tests/town_player.h"
#include "town/objects.h"
#include "town/town_index.h"

#include <algorithm>

namespace {

// The tests tap here to set off event_result, whose answer they spoil or delay.
constexpr engine::Vec2 kProfile{106, 446};

// What can be touched in the town, whatever happens at the same time.
class Touches : public TownPlayer
{
protected:
    // Where a house stands that a finger can pick up.
    static Build_Object& home()
    {
        // The town must have a building of category 0. The first in the list is taken, so repeated
        // calls give the same house while the list stays as it is.
        return **std::ranges::find_if(
            build_objects, [](const auto& one) { return searchImageBuildCategoryType(one->object_id) == 0; });
    }
    engine::Vec2 house()
    {
        // The camera goes to the house first and gets two frames to arrive, as the screen point
        // depends on where it stands.
        const Cell cell{home().grid_x, home().grid_y};
        town().build_view_adjust(cell.x, cell.y);
        game.frames(2);
        return screenPointOf(cell);
    }
};

TEST_F(Touches, ANoticeLiesAboveTheBusyShield)
{
    struct Case
    {
        const char* name;
        std::function<void()> happens;
    };
    const Case cases[] = {
        {"a purchase under a notice",
         [&] {
             // The broken answer is settled before the purchase begins, so its notice is already
             // open when the purchase starts beneath it.
             game.server()->failNext("event_result", {standin::Fault::Garbage, 0});
             game.tap(kProfile.x, kProfile.y);
             game.settle();
             town().setCristalKakin("data", "signature", 1);
         }},
        {"back after an hour, a request under way",
         [&] {
             // The answer is held back so that the request is still under way when the game goes
             // to the background. The 4000 seconds are more than the hour of 3600.
             game.delayAnswer("event_result", 20);
             game.tap(kProfile.x, kProfile.y);
             game.background();
             game.wait(4000);
             game.foreground();
         }},
    };
    for (const Case& test : cases) {
        test.happens();
        ASSERT_TRUE(game.until([] { return mynetdata->dialog_count == 1; })) << test.name;
        game.frames(30);
        EXPECT_TRUE(game.tap("Button_dialog_ok")) << test.name;
        game.frames(60);
    }
}

// An answer fails late, when something else covers the town.
TEST_F(Touches, ANoticeLiesAboveWhatPlaysAndWhatIsOpen)
{
    struct Case
    {
        const char* name;
        std::function<void()> begins;
    };
    const Case cases[] = {
        {"the gacha", [] { engine::director().push(gachaMain::createScene(), 0.1f); }},
        {"a window of requests", [&] { town().add(gameMissionDialog::create(MISSION_ORDER), Z_TALK); }},
        {"a show", [] { mydata->scene_mode = SCENE_ORDER_START; }},
    };
    for (const Case& test : cases) {
        // Fault and delay are set before the tap that sends the request. The delay leaves time for
        // begins() to cover the town before the failure arrives.
        game.server()->failNext("event_result", {standin::Fault::ErrorCode, 1224});
        game.delayAnswer("event_result", 1);
        ASSERT_TRUE(game.tap(kProfile.x, kProfile.y)) << test.name;
        test.begins();
        // An empty queue means that the failed answer has been dealt with, so its notice can be
        // expected soon after.
        ASSERT_TRUE(game.until([] { return game_cont->get_picoobjSize() == 0; })) << test.name;
        game.frames(20);
        EXPECT_TRUE(game.tap("Button_dialog_ok")) << test.name;
        game.frames(20);
        game.key("back");
        game.frames(20);
        // The count is checked only once the town is back in play, since the show puts it in a
        // mode of its own that the back key may not end.
        if (mydata->scene_mode == SCENE_PLAY) {
            EXPECT_EQ(mynetdata->dialog_count, 0) << test.name;
        }
    }
}

// The finger was on the town first, and stays there.
TEST_F(Touches, NothingIsPickedUpUnderAWindow)
{
    // The finger stays down while the window opens over it. If the hold still counted for the
    // house, the mode would leave SCENE_PLAY.
    const engine::Vec2 place = house();
    game.touch(engine::TouchPhase::Began, 0, place.x, place.y);
    game.frames(2);
    town().button_option_Action();
    ASSERT_TRUE(town().isChildLayer());
    game.frames(20);
    EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
    game.touch(engine::TouchPhase::Ended, 0, place.x, place.y);
    game.frames(2);
}

TEST_F(Touches, ASlowTapOnAnIconPicksUpNoBuilding)
{
    // Called only to bring the house into view; the point it returns isn't needed.
    house();
    Build_Object& building = home();
    for (const IconState icon : {ICON_COIN, ICON_DIRTY, ICON_BROKEN}) {
        building.setTexture_coinIcon(icon, true);
        game.frames(2);
        const engine::Sprite& sprite = *building.icon_sprite;
        // Worked out anew for each icon, as the pictures can differ in size.
        const engine::Vec2 place = sprite.toStage({sprite.size().width / 2, sprite.size().height / 2});
        game.touch(engine::TouchPhase::Began, 0, place.x, place.y);
        game.frames(20);
        EXPECT_EQ(mydata->scene_mode, SCENE_PLAY) << icon;
        game.touch(engine::TouchPhase::Ended, 0, place.x, place.y);
        game.frames(2);
    }
}

TEST_F(Touches, TheHouseInHandStaysAndItsToolsAreOnTheScreen)
{
    const engine::Vec2 place = house();
    game.touch(engine::TouchPhase::Began, 0, place.x, place.y);
    ASSERT_TRUE(game.until([] { return mydata->scene_mode == SCENE_DESIGN_SELECTED; }, 2));
    game.touch(engine::TouchPhase::Ended, 0, place.x, place.y);
    const Cell cell{home().grid_x, home().grid_y};
    const float camera = mydata->camera_x;
    // The drag starts 250 to the right of the house, so it takes hold of the ground: the camera
    // has to move while the house keeps its cell.
    game.drag(place.x + 250, place.y, place.x + 300, place.y, 10); // beside the house
    EXPECT_NE(mydata->camera_x, camera);
    EXPECT_TRUE(home().grid_x == cell.x && home().grid_y == cell.y);

    const TownWidgets& widgets = *town().widgets;
    // Two opposite corners of the screen, where tools placed around the house would hang over the
    // edge if nothing held them in.
    for (const engine::Vec2 corner : {engine::Vec2{5, 5}, {795, 475}}) {
        const Build_Object& building = home();
        const engine::Vec2 now = screenPointOf({building.grid_x, building.grid_y});
        // The camera counts in map units, so a distance on the screen is divided by the zoom: to
        // bring a house from x 405 to x 5 at zoom 0.5, the camera moves by (5 - 405) / 0.5 = -800.
        mydata->camera_x += (corner.x - now.x) / mydata->zoom;
        mydata->camera_y += (corner.y - now.y) / mydata->zoom;
        game.frames(2);
        for (const engine::Button* tool :
             {widgets.Button_design_end, widgets.Button_design_delete, widgets.Button_design_add}) {
            EXPECT_TRUE(tool->visible() && tool->x() > 30 && tool->x() < 770 && tool->y() > 30 &&
                        tool->y() < 450)
                << tool->name() << " at " << tool->x() << ", " << tool->y();
        }
    }
}

TEST_F(Touches, RoadsHaveNoToolToTurnThem)
{
    const auto road = std::ranges::find(build_objects, BUILD_ROAD, &Build_Object::build_type);
    ASSERT_NE(road, build_objects.end());
    ASSERT_TRUE(game.tap("Button_Menu"));
    game.frames(30);
    ASSERT_TRUE(game.tap("Button_Design"));
    game.frames(30);
    // The mode is set by hand and the road selected directly, so the test doesn't depend on a
    // finger finding the road.
    mydata->scene_mode = SCENE_DESIGN_SELECTED;
    selectObject(town(), **road);
    // Button_design_add turns the page, and the loop looks at each of the three before going on.
    // Selling is offered on page 1 only, turning on none.
    for (int page = 0; page < 3; ++page) {
        EXPECT_FALSE(town().widgets->Button_design_rotate->visible()) << page;
        EXPECT_EQ(town().widgets->Button_design_sell->visible(), page == 1);
        game.frames(12);
        EXPECT_TRUE(game.tap("Button_design_add"));
    }
}

TEST_F(Touches, AFingerThatRestsUnderANoticeTapsNothing)
{
    house();
    const engine::Vec2 place = screenPointOf({23, 13});
    // One finger rests on the city hall and another near the left edge when the back key opens the
    // notice.
    game.touch(engine::TouchPhase::Began, 0, place.x, place.y);
    game.touch(engine::TouchPhase::Began, 1, 20, 300);
    game.frames(1);
    game.key("back");
    ASSERT_EQ(mynetdata->dialog_count, 1);
    game.frames(2);
    game.touch(engine::TouchPhase::Ended, 0, place.x, place.y);
    game.touch(engine::TouchPhase::Ended, 1, 20, 300);
    game.frames(11);
    // Still 1 after both fingers have gone up: neither opened something more, and neither closed
    // the notice.
    EXPECT_EQ(mynetdata->dialog_count, 1);
    ASSERT_TRUE(game.tap("Button_dialog_cancel"));
    game.frames(20);
    // The counterpart: with the notice gone, the same point does open a card, so the earlier
    // silence wasn't due to a wrong place.
    game.tap(place.x, place.y);
    EXPECT_EQ(mynetdata->dialog_count, 1) << "the city hall opens its card";
}

// Whatever else is answered, lost or refused, and whatever waits behind it.
TEST_F(Touches, TheBusyShieldStaysUntilItsOwnAnswer)
{
    using standin::Fault;
    const struct
    {
        const char* api;
        Fault fault;
    } cases[] = {{"user_resume", {Fault::Delay, 100}},     {"user_resume", {Fault::ErrorCode, 1010}},
                 {"event_count", {Fault::DropReply}},      {"event_count", {Fault::Garbage}},
                 {"event_count", {Fault::ErrorCode, 412}}, {"event_count", {Fault::ErrorCode, 1010}}};
    // Three requests stand in line: user_resume, event_count and user_option. The shield is raised
    // for the middle one, while the fault hits either that one or the one before it.
    for (const auto& [api, fault] : cases) {
        SCOPED_TRACE(api + std::to_string(fault.kind));
        game.server()->failNext(api, fault);
        game_cont->user_resume();
        game.frames(1);
        // Raised after user_resume has been queued and just before event_count, so it has to
        // outlast the first answer and go with the second.
        town().setIndicator(0);
        game_cont->event_count();
        game.frames(1);
        // Held back so that it is still queued when the shield is looked at; otherwise a shield
        // that waited for the whole queue would pass as well.
        game.delayAnswer("user_option", 3);
        game_cont->user_option(true, true, "en", 0, 0, 0, 0);
        // Checked in each frame for as long as event_count is queued. Notices are tapped away as
        // they come, so that a failure can't hold up the rest.
        while (isQueued("event_count")) {
            ASSERT_FALSE(town().isFreeOf(BLOCK_REPLY));
            game.frames(1);
            game.tap("Button_dialog_ok"); // of a notice
        }
        game.frames(1);
        EXPECT_TRUE(town().isFreeOf(BLOCK_REPLY));
        EXPECT_TRUE(isQueued("user_option"));
        settle();
        // Notices left over are closed here, or they would lie over the town in the next case.
        while (game.tap("Button_dialog_ok")) {
            settle();
        }
    }
}

TEST_F(Touches, TheBackKeyClosesNothingThatWaits)
{
    town().button_raid_mission_Action();
    game.frames(20);
    ASSERT_TRUE(town().isChildLayer());
    // The delay keeps the shield up while the back key is pressed.
    game.delayAnswer("user_resume", 1);
    town().setIndicator(0);
    game_cont->user_resume();
    game.key("back");
    game.frames(2);
    EXPECT_TRUE(town().isChildLayer());
    // The window itself counts as one, so 1 means that it wasn't closed and that no question
    // opened above it.
    EXPECT_EQ(mynetdata->dialog_count, 1);
    game.settle();
    // With the answer in, the same key closes the window, which shows that only the waiting had
    // held it back.
    game.key("back");
    game.frames(2);
    EXPECT_FALSE(town().isChildLayer());
    EXPECT_EQ(mynetdata->dialog_count, 0);
}

// What has a way out of its own isn't left by the back key.
TEST_F(Touches, TheListOfParkedBuildingsLeadsBackToPlay)
{
    town().button_design_Action();
    town().button_change_temp_Action();
    ASSERT_EQ(mydata->scene_mode, SCENE_STOCK_LIST);
    game.key("back");
    EXPECT_EQ(mydata->scene_mode, SCENE_STOCK_LIST);
    town().button_ok_Action();
    EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
}

TEST_F(Touches, TheBackKeyClosesWhatLiesInFront)
{
    for (const auto open : {&gameScene::button_premium_Action, &gameScene::button_raid_mission_Action}) {
        (town().*open)(nullptr);
        game.frames(20);
        EXPECT_EQ(mynetdata->dialog_count, 1);
        // The shop has to lie above the window just opened: inside the premium menu if that is
        // there, otherwise inside the town's child layer.
        engine::Node* window = gamePremiumMenu::sharedGamePremiumMenu();
        (window ? window : town().childLayer.get())->add(gameClystalShop::create(), Z_FRONT);
        // The first key closes the shop and leaves the window (1), the second closes the window
        // (0), and the third finds the bare town and brings up the question (1).
        for (int left : {1, 0, 1}) { // at last it asks whether to leave
            game.frames(5);
            game.key("back");
            game.frames(2);
            EXPECT_EQ(mynetdata->dialog_count, left);
        }
        game.frames(20);
        EXPECT_TRUE(game.tap("Button_dialog_cancel"));
        game.frames(20);
    }
}

TEST_F(Touches, TheLastFingerOfAPinchCollectsNothing)
{
    house();
    Build_Object& building = home();
    building.setTexture_coinIcon(ICON_COIN, true);
    game.frames(2);
    const engine::Sprite& sprite = *building.icon_sprite;
    const engine::Vec2 icon = sprite.toStage({sprite.size().width / 2, sprite.size().height / 2});
    // Two frames after each step let the town take it in before the next one comes.
    const auto touch = [&](engine::TouchPhase phase, int id, engine::Vec2 place) {
        game.touch(phase, id, place.x, place.y);
        game.frames(2);
    };
    // Both fingers start 100 away from the icon and the second leaves again. The first then slides
    // onto the icon and is lifted there, which would collect if the end of a pinch counted as a
    // tap.
    touch(engine::TouchPhase::Began, 0, icon + engine::Vec2{0, 100});
    touch(engine::TouchPhase::Began, 1, icon + engine::Vec2{50, 100});
    touch(engine::TouchPhase::Ended, 1, icon + engine::Vec2{50, 100});
    touch(engine::TouchPhase::Moved, 0, icon);
    touch(engine::TouchPhase::Ended, 0, icon);
    EXPECT_EQ(building.icon_state, ICON_COIN);
    // A plain tap on the same spot does collect, so the icon could be reached all along.
    game.tap(icon.x, icon.y);
    EXPECT_EQ(building.icon_state, ICON_NONE);
}

// Zoomed out all the way the camera has no room, yet the finger travels.
TEST_F(Touches, ADragAtTheEdgeOfTheMapIsNoTap)
{
    house();
    mydata->zoom = 0.312f;
    game.frames(2);
    const engine::Vec2 hall = screenPointOf({23, 13});
    const float camera = mydata->camera_y;
    // The finger travels 100 and is lifted on the city hall. As the camera can't follow, its
    // standing still must not be taken for a tap; the way of the finger has to count.
    game.drag(hall.x, hall.y - 100, hall.x, hall.y, 3);
    game.frames(10);
    EXPECT_FLOAT_EQ(mydata->camera_y, camera);
    EXPECT_EQ(mynetdata->dialog_count, 0);
    game.tap(hall.x, hall.y);
    game.frames(10);
    EXPECT_EQ(mynetdata->dialog_count, 1);
}

// Behind it lie a road and bare ground.
TEST_F(Touches, ATowerBelongsToItsBuilding)
{
    const Build_Object& hall = *cityHall();
    town().build_view_adjust(hall.grid_x, hall.grid_y);
    game.frames(2);
    const engine::Vec2 top =
        hall.sprite->toStage({hall.sprite->size().width / 2, hall.sprite->size().height});
    // The step from the sprite's upper edge to the tower is scaled with the zoom: at zoom 0.5 it
    // is 25 on the screen.
    const engine::Vec2 tower = top - engine::Vec2{0, 50 * mydata->zoom};
    // The cell under this point must not be the hall's, or a search by cell alone would find the
    // hall and the test would prove nothing.
    ASSERT_NE(townIndex().objectAt(cellAt(tower)), &hall);
    game.tap(tower.x, tower.y);
    game.frames(10);
    ASSERT_TRUE(gameDialog::inFront());
    EXPECT_EQ(gameDialog::inFront()->m_type, DIALOG_CITYHALL);
}

TEST_F(Touches, TheButtonsAreThoseOfTheMode)
{
    const engine::Vec2 place = house();
    game.touch(engine::TouchPhase::Began, 0, place.x, place.y);
    ASSERT_TRUE(game.until([] { return mydata->scene_mode == SCENE_DESIGN_SELECTED; }, 2));
    game.frames(1);
    EXPECT_TRUE(town().widgets->Button_design_end->visible());
    EXPECT_FALSE(town().widgets->Button_Menu->visible());
    // The mode is changed behind the town's back, with the finger still down. One frame later the
    // buttons must fit it, so they can't depend on the action that led there.
    mydata->scene_mode = SCENE_PLAY; // by whatever way
    game.frames(1);
    EXPECT_FALSE(town().widgets->Button_design_end->visible());
    EXPECT_TRUE(town().widgets->Button_Menu->visible());
    game.touch(engine::TouchPhase::Ended, 0, place.x, place.y);
    game.frames(2);
}

TEST_F(Touches, APurchaseDuringTheWayToTheTitleIsSentByTheNextTown)
{
    gameDialog::create(DIALOG_TITLE_QUESTION, "", "")->showOn(&town(), 200);
    game.frames(20);
    ASSERT_TRUE(game.tap("Button_dialog_ok"));
    game.frames(2); // the town fades away
    // The purchase arrives when the town is already on its way out. It has to be kept in the
    // settings, as checked below, until another town can send it.
    setCristalKakinCpp("data", "signature", 7);
    game.frames(60);
    EXPECT_EQ(engine::settings().getString("receipt_data"), "data");
    // Cleared so that the cristal_buy found below can only come from the next town.
    game.server()->clearReceived();
    ASSERT_TRUE(standin::enterTown(game));
    game.settle();
    const auto sent = game.server()->received();
    const auto purchase = std::ranges::find(sent, "cristal_buy", &standin::Received::api);
    // Without a match, the iterator must not be read on the next line, hence ASSERT rather than
    // EXPECT.
    ASSERT_NE(purchase, sent.end());
    EXPECT_EQ(purchase->members.at("charge_log_id"), "7");
}

} // namespace
