/*
 * Lets the server refuse requests about raids, orders, sites and friends, one at a time, and
 * checks that the town can be played again after each. A table pairs the request's name with the
 * call that sends it, and the test runs it with six error codes, first at home and then at a
 * friend's: 16 requests make 192 refusals. After each one read() closes whatever the refusal
 * brought up, and then no dialog and no block may be left. All cases share one running game, so
 * something left behind would also disturb those that follow.
 */
#include "mission_test.h"
#include "net/connection.h"
#include "records/event_records.h"
#include "records/mission_records.h"
#include "records/people_object.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "scene/touch_gate.h"

#include <functional>

namespace {

class Refusals : public MissionTest
{
protected:
    Refusals() : MissionTest("2016-12-30 12:00:00") {}
    // Reads what is told, until nothing is.
    void read()
    {
        // The limit of 12 rounds keeps a window that won't close from hanging the test; the checks
        // after it then fail. A show without a dialog counts as something to wait for, too.
        for (int i = 0; i < 12 && (mynetdata->dialog_count > 0 || !town().isFreeOf(BLOCK_SHOW)); ++i) {
            for (const char* button : {"Button_dialog_ok", "Button_ok", "Button_decide", "Button_close"}) {
                if (game.tap(button)) {
                    // One tap a round, because closing a window may bring up the next.
                    break;
                }
            }
            game.frames(40);
            game.settle();
        }
    }
};

// The busy shield, the citizens and the show that waited for the answer are free again.
TEST_F(Refusals, LeaveTheTownToThePlayer)
{
    const int id = master_site_mission.front()->site_unlock_id;
    struct Case
    {
        // This has to be the name under which the call beside it is sent. Otherwise the fault
        // would stay armed and meet some later request.
        const char* api;
        std::function<void(const std::string& visited)> ask;
    };
    const Case cases[] = {
        {"raid_count", [](auto& friends) { game_cont->raid_count(friends); }},
        {"raid", [](auto&) { game_cont->raid("1", "0"); }},
        {"raid_call", [](auto&) { game_cont->raid_call(); }},
        {"raid_help", [](auto& friends) { game_cont->raid_help(friends, "1", "1"); }},
        {"raid_panel_open", [](auto&) { game_cont->raid_panel_open("1", "1", "0"); }},
        {"order/mission/get", [](auto&) { game_cont->order_mission_get(); }},
        {"order/mission/call", [](auto&) { game_cont->order_mission_call("1"); }},
        {"order/mission/clear", [](auto&) { game_cont->order_mission_clear("1"); }},
        {"friend/order/mission/coop",
         [](auto& friends) { game_cont->friend_order_mission_coop(friends, "1", "1"); }},
        {"event_count", [](auto&) { game_cont->event_count(); }},
        {"unlock_site_step", [=](auto&) { game_cont->unlock_site_step(id); }},
        {"unlock_site_step_count", [=](auto& friends) { game_cont->unlock_site_step_count(id, friends); }},
        {"unlock_site_step_call", [=](auto&) { game_cont->unlock_site_step_call(id); }},
        {"unlock_site_step_friend", [=](auto& friends) { game_cont->unlock_site_step_friend(id, friends); }},
        {"friend_offer", [](auto&) { game_cont->game_friend_offer("20000005"); }},
        {"friend_good", [](auto& friends) { game_cont->friend_good(0, friends); }},
    };
    // The empty id stands for the player's own town and is also what the calls receive there.
    for (const char* visited : {"", "20000002"}) {
        if (*visited) {
            visit(visited);
            game.frames(40);
            // The friend's town may greet with pages of its own, which must not be counted against
            // the first case.
            read();
        }
        for (const auto& [api, ask] : cases) {
            for (const int code : {205, 2218, 1225, 412, 2172, 9999}) {
                SCOPED_TRACE(api + std::string(" ") + std::to_string(code) + visited);
                town().setIndicator(0);
                game.server()->failNext(api, {standin::Fault::ErrorCode, code});
                ask(visited);
                game.settle();
                game.frames(40);
                read();
                EXPECT_EQ(mynetdata->dialog_count, 0);
                // The three blocks are asked for together, so one that is left is enough to fail.
                EXPECT_TRUE(town().isFreeOf(BLOCK_REPLY | BLOCK_SHOW | BLOCK_WINDOW));
            }
        }
    }
}

} // namespace
