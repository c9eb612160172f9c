/*
 * Lets an event or its orders run out while a question, a visit or a journey is under way, then
 * checks that the player is told and that nothing is charged. The tests begin at 11:40 and move
 * the clock on by an hour, mostly through passTheEnd, which also fetches the server's news.
 * Whether the event is still there is read from build_objects, the buildings of the town on the
 * screen.
 */
#include "mission_test.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/event_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "scene/game_dialog.h"

#include <algorithm>

namespace {

// An event or its orders end while the player does something else.
class Ends : public MissionTest
{
protected:
    explicit Ends(const char* date = "2016-12-29 11:40:00") : MissionTest(date) {}
    // To a moment after the end of what ends within the hour.
    void passTheEnd()
    {
        // An hour from 11:40 leads to 12:40, but the game learns of it only through the request
        // that follows.
        game.wait(3600);
        game_cont->notification_get_check(); // the answer sets the clock
        game.settle();
        game.frames(30);
    }
    // What the start tells of the event.
    void readNews()
    {
        hearOfEvent();
        game.key("back");
        game.frames(40);
    }
    // True while either of the two event buildings stands, so a false result means that both are
    // gone.
    static bool eventStands()
    {
        return std::ranges::any_of(build_objects, [](const auto& object) {
            return object->object_id == mynetdata->event_object ||
                   object->object_id == mynetdata->factory_object_id;
        });
    }
};

TEST_F(Ends, AnEventThatIsOverTakesNoTicketAndNoCrystal)
{
    readNews();
    ASSERT_TRUE(eventStands());
    const int tickets = searchItemVolume(102);
    const auto crystals = crystalAll();
    // The scout question is open when the end comes, while the other two are asked after it. So
    // both orders of events are covered.
    for (const DialogKind kind : {DIALOG_SCOUT, DIALOG_FACTORY_UPGRADE, DIALOG_FACTORY_SPEEDUP}) {
        auto question = gameDialog::create(kind, "", "");
        question->showOn(&town(), 103);
        if (kind == DIALOG_SCOUT) {
            passTheEnd();
        }
        game.frames(15);
        press(kind == DIALOG_FACTORY_SPEEDUP ? "Button_use_left" : "Button_dialog_ok");
        shot("over_" + std::to_string(kind));
        if (kind == DIALOG_SCOUT) {
            press("Button_dialog_ok"); // that it is over
        }
        // Checked in each round, since a question left open would take the next one's button
        // presses.
        EXPECT_EQ(mynetdata->dialog_count, 0) << kind;
    }
    EXPECT_FALSE(eventStands());
    EXPECT_EQ(searchItemVolume(102), tickets);
    EXPECT_EQ(crystalAll(), crystals);
}

TEST_F(Ends, TheEndOfAnEventIsToldOnAVisitToo)
{
    readNews();
    visit("20000001");
    press("Button_ok"); // the friend's order
    // Without this the later check that the buildings have gone would prove nothing.
    ASSERT_TRUE(eventStands());
    passTheEnd();
    shot("over_at_friends");
    press("Button_dialog_ok");
    EXPECT_FALSE(eventStands());
    goHome();
    // The way home brings up the player's own buildings, which must have lost the event too.
    EXPECT_FALSE(eventStands());
    EXPECT_EQ(mynetdata->dialog_count, 0);
}

TEST_F(Ends, TheEndOfAnEventIsToldAfterTheWayToAnotherTown)
{
    readNews();
    connection window{0};
    window.friend_visit("20000001");
    window.menu_update();
    // The hour has to pass after the visit has begun and before the town is reached, so the test
    // waits for the visiting state with few frames gone.
    ASSERT_TRUE(game.until([] { return gameScene::isVisiting() && mydata->frame_step < 100; }));
    game.wait(3600);
    arrive(true);
    press("Button_ok"); // the friend's order
    EXPECT_EQ(game.text("Message_text").text, "The event is over.");
}

class OrdersEnd : public Ends
{
protected:
    OrdersEnd() : Ends("2016-12-31 11:40:00") {}
};

TEST_F(OrdersEnd, NoCrystalsAreTakenForThem)
{
    town().checkOrderStart();
    ASSERT_TRUE(game.until([this] { return game.find("Mission_order_outbreak") != nullptr; }, 20));
    game.frames(20);
    press("Button_shortcut");
    press("Button_order_1");
    // Counted while the question about order 1 is still open, before anything could be paid.
    const auto crystals = crystalAll();
    passTheEnd();
    // Agrees to pay once the orders are over; the next press closes the notice that comes instead
    // of a purchase.
    press("Button_dialog_ok");
    shot("orders_over");
    press("Button_dialog_ok");
    press("Button_close");
    EXPECT_EQ(crystalAll(), crystals);
    EXPECT_EQ(mynetdata->dialog_count, 0);
    game.frames(40);
    shot("orders_over_town");
    EXPECT_FALSE(game.find("Button_Order")->visible());
}

} // namespace
