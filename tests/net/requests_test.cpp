/*
 * Calls a long list of request builders with small made-up arguments and lets the in-process
 * server judge the form of what arrives. The calls go in batches, each followed by send, which
 * pumps until both queues are empty. Whether the server grants a request doesn't matter: a refused
 * one is dropped, and the test looks at the recorded violations and the number of different
 * request names.
 */
#include "records/request_queues.h"
#include "records/session.h"
#include "replies_test.h"

#include <set>

namespace {

class RequestTest : public ReplyTest
{
protected:
    void SetUp() override
    {
        // The base class logs in through its own responder, which also answers requests without an
        // id. The responder below replaces it only after that.
        ReplyTest::SetUp();
        // Encrypted as they are: only then an error reply brings the next key.
        m_http->respond = [this](const engine::HttpRequest& request) -> std::optional<engine::HttpResponse> {
            if (request.method != engine::HttpRequest::Post) {
                return std::nullopt;
            }
            // Relies on an id in the URL. Without a '=' the search yields npos, npos + 1 wraps to
            // 0, and stoi would throw on the start of the address.
            const int id = std::stoi(request.url.substr(request.url.find('=') + 1));
            return standin::ScriptedHttp::text(m_server.answer(request.tag, id, request.body, 0));
        };
    }
    // Until both queues are empty. What the server refuses is dropped.
    void send()
    {
        // The limit is far higher than in run because a whole batch of requests goes out here, one
        // after the other.
        for (int i = 0; i < 20000 && !(picoobj.empty() && menu_picoobj.empty()); ++i) {
            turn();
            // A refused request that the client keeps would hold the queue until the player
            // reacts. Nobody taps here, so it is taken out and the next one can leave.
            if (mynetdata->game_state == CONNECT_ERROR) {
                connection::dropRefusedRequest();
            }
        }
        ASSERT_EQ(queued(), "");
        ASSERT_TRUE(menu_picoobj.empty());
    }
};

TEST_F(RequestTest, TheServerUnderstandsEveryRequest)
{
    loadTown();
    // Forgets what the login and the loading of the town sent, so that the count at the end covers
    // the calls below.
    m_server.received.clear();
    // Town requests go through c, the game's own connection; those of menus go through w, the
    // connection of a window that stays open for the whole test.
    connection& c = *game_cont;
    Window* window = m_layer->add(engine::make<Window>());
    connection& w = window->net;
    const std::string id = "friend";
    const std::string date = "2016-12-06 12:00:00";

    c.change_pass("a", "b"), c.user_resume(), c.user_get(), c.stamina_recovery({}),
        c.item_use_stamina("FULL");
    c.tutorial_prize(1), c.notification_get_check(), c.notification_del({1, 2});
    c.strage_in(1, {}), c.strage_out(1, 0, 1, 1, 0, 3, 3, true, {}), c.storage_lvup(1, {}),
        c.strage_allin({1}, {});
    c.user_build_upgrade(1, 2, {}), c.user_build_rebuild(1, 2, {}), c.user_build_repair(1, {});
    c.user_build_setclean(1, date), c.user_build_color(1, 2, {}), c.user_build_sell({1}, {}),
        c.user_build_rpoint({1}, {});
    c.cityhall_upgrade(1, 2, {}), c.cityhall_change(1, 0, {}), c.cityhall_direction(1, 1, {});
    c.central_storage_out(0, 1, 2, 2, 0, {}), c.central_storage_in(1, {}), c.bg_change(0, 0, 1),
        c.acceleration(1, 1, 1, {});
    c.satisfaction_update(10, "1=120#", "1=120#", 0);
    c.user_build_object(0, 1, 0, 1, 0, {{30, 20, 0}}, true, 1, 1, {});
    send();
    c.collect(1, 1, "coin", 0, 0, date, date, date, 0);
    c.production_collect(1, 1, "coin", 0, 0, date, date, date, 1, 1, 1, 0);
    // The two calls above only gather what was collected. Without this line nothing of them would
    // be queued.
    c.send_collected();
    std::vector<picojson::value> records;
    // Both Array calls write into records, and all_collect then sends the list. They must come
    // before it.
    c.all_collectArray(&records, 1, 1, "coin", 0, 0, date, date, date, 0);
    c.all_productcollectArray(&records, 1, 1, "coin", 0, 0, date, date, date, 1, 1, 1, 0);
    c.all_collect(&records, {}), c.clean(1, {}), c.clean_help(0, 0, 1, 1, date, id, "coin", 0, 0, {}),
        c.drop_item("item", 1, 1, {});
    c.production_exchange(0, 1, 1, {});
    send();
    c.event_init(), c.event_count(), c.event_character(1, id, {}), c.event_result(id),
        c.event_factory_info(1);
    c.event_factory_upgrade("1", {}), c.event_factory_reset("1", "1", "1", {}),
        c.event_factory_savetime(1, 1, {});
    c.event_collect(1, 1, 1, 1, 1, 1, {}), c.unlock_site_step(1), c.unlock_site_step_crystal(1, {});
    c.unlock_site_step_friend(1, id), c.unlock_site_step_count(1, id), c.unlock_site_step_call(1);
    c.unlock_site_complete(1, {});
    send();
    c.raid_call(), c.raid_help(id, "1", "1"), c.raid("1", "1"), c.raid_start(1, 0), c.raid_count(id),
        c.raid_end();
    c.raid_panel_open("1", "1", "1"), c.mission_progress(1, 1, 0), c.order_mission_get();
    c.order_mission_clear("1"), c.order_mission_force_clear("1", {}), c.order_mission_call("1");
    c.friend_order_mission_coop(id, "1", "1"), c.award_add(1, 1);
    send();
    c.friend_good(0, id), c.friend_get(id), c.game_friend_offer(id), c.game_friend_cancel(id);
    c.game_friend_refuse(id), c.game_friend_del(id), c.game_friend_reply(id), c.present_box();
    c.present_unseal(0, 1), c.admin_present_list(), c.admin_present_unseal(1), c.exchange_item(1, 1, {});
    c.exchange_object(1, 1, {}), c.exchange_cristal(1), c.cristal_prebuy(1), c.cristal_buy("a", "b", 1);
    c.profile_name("a"), c.profile_comment("b"), c.profile_image("", 1), c.profile_color("1");
    c.user_option(true, true, "jp", 0, 0, 1, 0);
    send();
    w.friend_offer(id), w.friend_reply(id), w.friend_list(), w.friend_del(id), w.friend_refuse(id);
    w.friend_cancel(id), w.friend_detail(id), w.friend_search_id(id), w.friend_search_condition(1, "jp", "");
    w.friend_search_name(id), w.get_nglist(), w.nglist_set(id), w.nglist_del(id), w.bbs_getlist();
    w.bbs_getlistother(id), w.bbs_get(1), w.bbs_write("a"), w.bbs_del(1), w.bbs_rply(id, "a");
    w.notification_get(), w.notification_delete({1}), w.mng_notification(id, "a", 1), w.gift_unseal(1);
    w.gift_stop(1), w.gift_list(), w.trade_list(), w.item_gift(id, 1, "a", 1, 1),
        w.item_exchange(id, 1, "a", 1, 1);
    w.item_exchange_reply(1, "confirm", 1, 1, "a"), w.ranking_list(1), w.good_ranking(1), w.friend_ranking(1);
    w.event_ranking(1, 1), w.event_friend_list(1), w.event_get_ranking_reward(1), w.award_get();
    w.exec_gasha(1, 1, 1);
    send();

    // Compared with an empty list rather than tested with empty(), so a failure prints the
    // violations themselves.
    EXPECT_EQ(m_server.violations, std::vector<std::string>{});
    // A set, because a name may arrive more than once: exchange_object and the like count once
    // however often they are sent. Exactly 100 names would still fail.
    std::set<std::string> apis;
    for (const standin::Received& request : m_server.received) {
        apis.insert(request.api);
    }
    EXPECT_GT(apis.size(), 100u);
}

} // namespace
