/*
 * Plays orders from their notice to the last reward, with harvests, help between friends and
 * payment in crystals. A harvest is a tap on a factory's icon; it goes to the server as a request,
 * and the progress is kept in user_order_mission. Tests that need an event to be over set its ID
 * to 0 with std::exchange and later put the old value back. Counting sent requests then shows
 * whether the window noticed by itself, before asking the server.
 */
#include "mission_test.h"
#include "missions/raids_and_orders.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/order_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "start/login.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int kWheat = 1;

class Orders : public MissionTest
{
protected:
    Orders() : MissionTest("2016-12-30 12:00:00") {}
    // The icon of a factory in the middle of the screen.
    void harvest(int product, bool waits = true)
    {
        // What a factory makes depends on its grade too, so both go into the lookup.
        const auto factory = std::ranges::find_if(build_objects, [=](const auto& object) {
            return object->production_type == 1 &&
                   searchImageBegi(object->object_id, object->grade, 0) == product;
        });
        ASSERT_NE(factory, build_objects.end());
        // Takes the icon from the other buildings, so that the tap can't land on a neighbour's.
        for (const auto& object : build_objects) {
            object->setTexture_coinIcon(ICON_PRODUCT, object == *factory);
            object->icon_state = object == *factory ? ICON_PRODUCT : ICON_NONE;
        }
        ASSERT_TRUE(tapIcon(**factory));
        if (waits) {
            game.settle();
        }
    }
    standin::Answer tapIcon(const Build_Object& factory)
    {
        // The icon must be on the screen to be hit, and its place is worked out only after the
        // view has had some frames to move.
        town().build_view_adjust(factory.grid_x, factory.grid_y);
        game.frames(5);
        const engine::Sprite& icon = *factory.icon_sprite;
        // The middle of the icon in its own coordinates, turned into those of the stage where the
        // tap is made.
        const engine::Vec2 at = icon.toStage({icon.size().width / 2, icon.size().height / 2});
        return game.tap(at.x, at.y);
    }
};

TEST_F(Orders, DeliveriesAreShownOneByOne)
{
    // The order wants three pieces. A count of 2 reads 2/3, one of 9 is held at 3/3, and an order
    // that isn't known reads 0/0 rather than stopping the queue.
    const int product = 1, unknown = 99;
    town().addOrderProgressViewQueue(1, product, 2);
    town().addOrderProgressViewQueue(1, product, 9);
    town().addOrderProgressViewQueue(unknown, product, 5);
    for (const char* delivered : {"2/3", "3/3", "0/0"}) {
        EXPECT_TRUE(game.until([&] { return game.text("Text_progress_value").text == delivered; }, 3));
        game.frames(12);
        shot("delivered");
        EXPECT_TRUE(game.find("Panel_order_progress")->visible());
    }
    // An entry must leave the queue once shown, or it would come up again.
    EXPECT_TRUE(town().order_progress.empty());
}

TEST_F(Orders, AFriendsOrderIsOfferedAlsoDuringARaidOfOnesOwn)
{
    // A raid with ten minutes left in the player's own town; it must not keep the friend's order
    // from being offered.
    shown_town.raid_time = mynetdata->server_time + 600;
    visit("20000001");
    EXPECT_EQ(shown_town.raid_mission, 0);
    EXPECT_TRUE(gameMissionDialog::sharedGameMissionDialog());

    game.frames(20);
    shot("offer");
    press("Button_ok");
    // Finds the first building with an order icon. The end of the list means that no wish is left,
    // so the result has to be compared afresh after each change of the town.
    const auto wanted = [] {
        return std::ranges::find(build_objects, ICON_ORDER,
                                 [](const auto& object) { return object->icon_state; });
    };
    ASSERT_TRUE(game.until([&] { return wanted() != build_objects.end(); }));
    auto& product = *mynetdata->friend_order_mission->friend_order_mission_production_data.front();
    // Fills up the friends' share to force the refusal and keeps the true amount, which is put
    // back before the next try.
    const int given =
        std::exchange(product.friend_production_quantity, product.friend_production_quantity_max);
    tapIcon(**wanted());
    game.frames(20);
    shot("enough");
    press("Button_dialog_ok"); // friends have given all that they may
    product.friend_production_quantity = given;
    tapIcon(**wanted());
    game.frames(20);
    const int event = std::exchange(product.order_mission_event_id, 0); // over, while the page is open
    press("Button_decide");
    press("Button_dialog_ok");
    // The open page has to check the event again when the button is pressed, so no request may
    // have gone out.
    EXPECT_EQ(sent("friend/order/mission/coop"), 0);
    product.order_mission_event_id = event;
    // The wish must still be there after the refusals, as nothing has been given yet.
    ASSERT_TRUE(game.until([&] { return wanted() != build_objects.end(); }));
    tapIcon(**wanted());
    game.frames(20);
    shot("help");
    press("Button_decide");
    game.settle();
    shot("helped");
    EXPECT_EQ(sent("friend/order/mission/coop"), 1);
    // One help gives one piece, counted from the amount that was put back above.
    EXPECT_EQ(product.friend_production_quantity, given + 1);
    press("Button_dialog_ok");
    EXPECT_EQ(wanted(), build_objects.end());
}

TEST_F(Orders, AFriendsWishesGoWithTheFriendship)
{
    const auto wishes = [] {
        return std::ranges::count(build_objects, ICON_ORDER,
                                  [](const auto& object) { return object->icon_state; });
    };
    visit("20000001");
    tap("Button_ok");
    ASSERT_TRUE(game.until([&] { return wishes() > 0; }));
    // Opens the help page while the friendship still stands, so that its button outlives the
    // friend's wishes.
    town().openOrderHelp();
    game_cont->game_friend_del("20000001");
    EXPECT_TRUE(game.until([&] { return wishes() == 0; }, 5)) << "he is no friend any more";
    tap("Button_dialog_ok");
    tap("Button_decide"); // to the help that was offered before
    // The page is out of date by now, and its button must not send help to someone who is no
    // friend.
    EXPECT_EQ(sent("friend/order/mission/coop"), 0);
}

TEST_F(Orders, TheLastDeliveryCountsThoughTheGameEndsRightThen)
{
    town().checkOrderStart();
    ASSERT_TRUE(game.until([this] { return game.find("Mission_order_outbreak") != nullptr; }, 20));
    game.frames(20);
    press("Button_decide");
    // No friend has been called here, so the three pieces take three harvests: two that are waited
    // for, and the last one below.
    for (int i = 0; i < 2; ++i) {
        harvest(kWheat);
    }
    harvest(kWheat, false);
    // Goes on as soon as the delivery has left the queue, before the game can tell that the order
    // is cleared.
    ASSERT_TRUE(game.until([] { return picoobj.empty() || picoobj.front().api == "order/mission/get"; }, 5));
    standin::leaveTown(game);
    // A fresh login has nothing left of the old scene, so the notice of the cleared order has to
    // come from what the server knows.
    engine::director().replace(gameLogin::createScene());
    ASSERT_TRUE(standin::enterTown(game));
    ASSERT_TRUE(game.until([this] { return game.find("Order_clear") != nullptr; }, 10));
}

TEST_F(Orders, AnOrderFromItsNoticeToItsReward)
{
    town().checkOrderStart();
    ASSERT_TRUE(game.until([this] { return game.find("Mission_order_outbreak") != nullptr; }, 20));
    game.frames(20);
    shot("notice");
    press("Button_shortcut");
    // The shortcut also settles the notice, which otherwise would be due again.
    EXPECT_EQ(mydata->order_start_state, 0);
    shot("list");
    press("Button_order_2"); // still locked
    press("Button_dialog_ok");
    int& event = mynetdata->user_order_mission->active_order_mission_event_id;
    const int running = std::exchange(event, 0); // over, while the list is open
    press("Button_order_call");
    press("Button_dialog_ok");
    // With the event over, the call must end in a message and not in a request.
    EXPECT_EQ(sent("order/mission/call"), 0);
    event = running;
    press("Button_order_call");
    game.settle();
    press("Button_dialog_ok");
    shot("called");
    EXPECT_FALSE(game.find("Button_order_call")) << "once is enough";
    press("Tab_order_mission");
    EXPECT_TRUE(text("Text_time_limit_date").starts_with("23:59")) << text("Text_time_limit_date");
    press("Tab_order_reward");
    game.settle();
    shot("rewards");
    press("Button_close");
    EXPECT_EQ(mynetdata->dialog_count, 0);

    // Three pieces; a friend has made one of them, which counts with the first harvest.
    harvest(kWheat, false);
    // Read before the answer has come: the friend's piece is used up at once, so a quick second
    // harvest can't add it again.
    EXPECT_TRUE(mynetdata->user_order_mission->friend_coop_data.empty()) << "nor with the next one";
    game.settle();
    // One piece from the friend and two harvests make the three that clear the order.
    harvest(kWheat);
    ASSERT_TRUE(game.until([this] { return game.find("Order_clear") != nullptr; }, 5));
    game.frames(20);
    shot("cleared");
    press("Button_decide");
    // The result is left unchecked, because the button may already be gone; a second press only
    // must not spoil what follows.
    game.tap("Button_decide"); // once is enough
    game.frames(40);
    shot("reward");
    press("Button_cancel"); // to the list
    shot("next");
    EXPECT_EQ(mynetdata->user_order_mission->active_order_mission_id, 2);
    EXPECT_EQ(mynetdata->dialog_count, 1);
    press("Button_close");

    // The list also takes the place of the raids' window.
    press("Button_Raid");
    // Opens the reward page over the raids' window. Cancel has to leave the orders' list as the
    // only window, not a list on top of the raids.
    gameDialog::create(DIALOG_ORDER_REWARD, "", "")->showOn(&town(), 200);
    game.frames(20);
    press("Button_cancel");
    EXPECT_EQ(mynetdata->dialog_count, 1);
    EXPECT_TRUE(game.find("Button_order_2"));

    for (int id = 2; id <= 10; ++id) {
        // The price is read before paying, because clearing an order moves the active one on, and
        // clearPrice belongs to the active order.
        const int crystals = crystalAll(), price = mynetdata->user_order_mission->clearPrice();
        press("Button_order_" + std::to_string(id));
        press("Button_dialog_ok");
        game.settle();
        EXPECT_EQ(crystalAll(), crystals - price);
        press("Button_decide");
        game.frames(40);
        // Orders 2 to 9 lead on to the next one; after the tenth there is none, so that button
        // isn't pressed.
        if (id < 10) {
            press("Button_ok");
        }
    }
    shot("last");
    press("Button_decide");
    shot("all");
    press("Button_dialog_ok_sub"); // to what there is to win
    // The page is kept in a static member, which tells where the window was sent even though it is
    // opened anew.
    EXPECT_EQ(gameMissionDialog::last_show_order, int(ORDER_PAGE_REWARD));
    press("Button_close");
    EXPECT_EQ(mynetdata->dialog_count, 0);
}

} // namespace
