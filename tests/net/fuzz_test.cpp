/*
 * Collects one successful reply per request name and queue from the scripted world, then feeds
 * randomly damaged copies of them to the handlers. collect() fills m_samples; answerOnce() takes
 * one sample, damages it, sets the session to random values, queues the matching request and lets
 * the reply arrive. What must hold afterwards is that a connection is busy only if a request is
 * still waiting. startAgain() replaces session, connection and town from time to time, and the
 * text under way is kept in a file that outlives a crash.
 */
#include "replies_test.h"

#include "engine/settings.h"
#include "net/requests.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <random>

#include <unistd.h>

// Whatever arrives: genuine replies of the game server, damaged in every way, before all handlers.
// FUZZ_REPLIES=1000000 build/check/tests/test_net --gtest_filter='ReplyFuzz*' tries more of them.

namespace {

constexpr int kReplies = 12'000; // without FUZZ_REPLIES
constexpr int kResetEvery = 400; // replies, so that a ruined town doesn't hide the rest

class ReplyFuzz : public ReplyTest
{
protected:
    // The name alone is no key: friend_reply, for one, is sampled for the game's queue and for a
    // window's, and these are answered through different connections.
    struct Sample
    {
        std::string api;
        bool menu;
        picojson::value reply;
    };

    // One genuine reply of every kind.
    void collect();
    // The first successful reply for a pair of name and queue wins; later ones and refusals are
    // dropped. A reply without "result" would throw at at().
    void add(const std::string& api, bool menu, const picojson::object& reply)
    {
        const bool known = std::ranges::any_of(
            m_samples, [&](const Sample& sample) { return sample.api == api && sample.menu == menu; });
        if (!known && reply.at("result").to_str() == "true") {
            m_samples.push_back({api, menu, picojson::value(reply)});
        }
    }

    // Gives 0 to limit - 1, so below(4) is 0, 1, 2 or 3. The limit must be above zero, as it is
    // the divisor; callers with a possibly empty text therefore add 1.
    int below(int limit) { return int(m_random() % unsigned(limit)); }
    picojson::value strange();
    void damage(picojson::value& value);
    std::string damagedText(std::string text);
    void answerOnce(const Sample& sample);
    void startAgain();

    std::vector<Sample> m_samples;
    // The fixed seed repeats the same choices on every run, so a failure can be met again with the
    // same samples.
    std::mt19937 m_random{20161206};
    // The process number keeps test processes that run at the same time from overwriting each
    // other's file.
    const std::string m_underWay = testing::TempDir() + "fuzz-reply-" + std::to_string(getpid());
};

void ReplyFuzz::collect()
{
    // The reply doesn't say which queue it belongs to; a busy menu connection is taken as the sign
    // that a window asked.
    m_change = [this](const std::string& api, const picojson::object& reply) {
        add(api, mynetdata->menu_state == CONNECT_BUSY, reply);
    };
    m_world.player.free_cristal = 1000;
    m_world.present("coin", 0, 1, 1);
    loadTown();
    Window* window = m_layer->add(engine::make<Window>());
    // w lives inside the window, so the window may leave the layer only after the last use of w.
    connection &c = *game_cont, &w = window->net;
    const std::string id = m_world.neighbours[0].disp_user_id, asking = m_world.neighbours[4].disp_user_id;
    const std::string stranger = m_world.neighbours.back().disp_user_id;
    const int hall = m_world.player.cityhall.front().user_city_hall_id;

    c.user_resume(), c.item_use_stamina("FULL"), c.notification_get_check(), c.award_add(1, 1);
    c.satisfaction_update(10, "1=120#", "1=120#", 0), c.collect(0, 0, "item", 0, 0, "", "", "", 0);
    c.send_collected();
    c.user_build_object(0, 0, 0, 1, 0, {{50, 50, 0}}, true, 1, 71, {});
    // Each batch is run to its end before the next is queued, since later calls build on what
    // earlier ones left behind: object 71, built above, is exchanged in the next batch.
    run();
    c.exchange_object(71, 1, {}), c.cityhall_upgrade(hall, 2, {}), c.cityhall_direction(hall, 1, {});
    c.unlock_site_step(1), c.unlock_site_step_count(1, ""), c.unlock_site_step_call(1);
    c.unlock_site_step_friend(1, id), c.unlock_site_step_crystal(1, {});
    run();
    c.event_init(), c.event_count(), c.event_factory_info(1), c.event_character(1, "", {});
    c.event_collect(1, 1, 1, 1, 1, 1, {}), c.event_factory_upgrade("1", {}), c.event_result("");
    run();
    c.raid_start(1, 0), c.raid("1", "0"), c.raid_count(""), c.raid_call(), c.raid_help(id, "1", "1");
    c.raid_panel_open("1", "1", "1");
    run();
    c.order_mission_get(), c.order_mission_call("1"), c.friend_order_mission_coop(id, "1", "1");
    c.order_mission_force_clear("1", {}), c.order_mission_clear("1");
    run();
    c.present_box(), c.admin_present_list(), c.exchange_cristal(1), c.cristal_prebuy(10);
    run();
    // The arguments are read when these lines run, after the batch with present_box and
    // cristal_prebuy has been through run().
    c.cristal_buy("a", "b", mynetdata->charge_log_id);
    c.present_unseal(0, m_world.player.presents.front().present_id);
    c.admin_present_unseal(m_world.player.admin_presents.front().present_id);
    c.profile_name("a"), c.profile_comment("b"), c.profile_image("", 1), c.friend_good(0, id);
    c.change_pass("", "secret");
    c.game_friend_offer(stranger), c.game_friend_cancel(stranger);
    run();
    w.friend_list(), w.friend_search_id(id), w.friend_search_name("a"), w.friend_offer(stranger);
    w.friend_cancel(stranger), w.friend_reply(asking), w.get_nglist(), w.bbs_getlist(), w.bbs_write("a");
    w.notification_get(), w.gift_list(), w.trade_list(), w.item_gift(id, 1, "a", 1, 1);
    w.item_exchange(id, 1, "a", 1, 1), w.ranking_list(1), w.good_ranking(1), w.event_ranking(1, 1);
    w.event_friend_list(1), w.event_get_ranking_reward(1), w.award_get(), w.exec_gasha(1, 11, 1);
    run();
    c.friend_get(id), w.friend_visit(id);
    run();
    // The title's requests go through a connection of their own, which run() has to be given.
    connection title;
    title.get_request_data(), title.login();
    run(title);
    title.get_request_data();
    title.login_migration(m_world.player.private_user_id, engine::settings().getString("password"));
    run(title);
    title.get_request_data(), title._register("", "20000101", "", 0, "");
    run(title);
    window->removeFromParent();
    // Sampling ends here. The hook would otherwise add to m_samples during the damaged replies,
    // which come from answerOnce() instead of the scripted world.
    m_change = nullptr;
    m_http->respond = nullptr;

    // Those that only say "done" are alike.
    picojson::object done = m_samples.front().reply.get<picojson::object>();
    // The copied reply keeps its "result" of "true", as add() lets in no other, and so passes
    // add() again below. Names already sampled for the same queue keep their genuine reply.
    done["data"] = picojson::value(picojson::object{});
    for (const char* api : {"change_pass", "collect", "production_collect", "friend_del", "friend_refuse",
                            "friend_reply", "user_build_combine"}) {
        add(api, false, done);
    }
    for (const char* api :
         {"bbs_del", "bbs_get", "bbs_rply", "friend_del", "friend_detail", "friend_refuse", "gift_stop",
          "gift_unseal", "item_exchange_offer", "item_exchange_reply", "nglist_set", "notification_delete"}) {
        add(api, true, done);
    }
}

picojson::value ReplyFuzz::strange()
{
    // Values of the wrong type, at the edge of int or beyond it, and texts that are overlong, no
    // valid date or no valid UTF-8. The one with a zero byte needs its length of 4, or it would
    // end after two bytes.
    static const picojson::value values[] = {
        picojson::value(),
        picojson::value(true),
        picojson::value(-1.0),
        picojson::value(0.0),
        picojson::value(1e300),
        picojson::value(-2147483648.0),
        picojson::value(2147483647.0),
        picojson::value(0.5),
        picojson::value(""),
        picojson::value("%s%n%d"),
        picojson::value("9999-99-99 99:99:99"),
        picojson::value(std::string(5000, 'a')),
        picojson::value(std::string("\xff\xfe\0x", 4)),
        picojson::value(picojson::array{}),
        picojson::value(picojson::array{picojson::value(picojson::array{})}),
        picojson::value(picojson::object{}),
    };
    return values[below(int(std::size(values)))];
}

// Walks to some place in the reply and changes what it finds.
void ReplyFuzz::damage(picojson::value& value)
{
    // Five times in six the walk goes one level deeper, otherwise the whole object or array is
    // replaced. Empty ones are replaced at once, since below(0) would divide by zero. The
    // recursion ends because a reply has finite depth.
    if (value.is<picojson::object>() && !value.get<picojson::object>().empty() && below(6) > 0) {
        picojson::object& object = value.get<picojson::object>();
        const auto member = std::next(object.begin(), below(int(object.size())));
        // One member in twelve vanishes, to try handlers on a missing key; the others are damaged
        // further down.
        below(12) == 0 ? void(object.erase(member)) : damage(member->second);
    } else if (value.is<picojson::array>() && !value.get<picojson::array>().empty() && below(6) > 0) {
        picojson::array& array = value.get<picojson::array>();
        const auto place = array.begin() + below(int(array.size()));
        switch (below(12)) {
        case 0:
            array.erase(place);
            break;
        case 1:
            array.push_back(picojson::value(*place));
            break;
        default:
            damage(*place);
            break;
        }
    } else if (value.is<double>() && below(2)) {
        // Half of the numbers stay numbers, from -1000 to 999, and so get past type checks to the
        // code that uses them as index or count.
        value = picojson::value(double(below(2000) - 1000));
    } else {
        value = strange();
    }
}

std::string ReplyFuzz::damagedText(std::string text)
{
    // Cuts the text at any length from 0 to whole, overwrites one to eight bytes, or inserts up to
    // 49 copies of one character that matters to a JSON parser.
    switch (below(3)) {
    case 0:
        text.resize(below(int(text.size()) + 1));
        break;
    case 1:
        for (int i = below(8); i >= 0 && !text.empty(); --i) {
            text[below(int(text.size()))] = char(below(256));
        }
        break;
    default:
        text.insert(below(int(text.size()) + 1), std::string(below(50), "{[\"\\,0"[below(6)]));
        break;
    }
    return text;
}

void ReplyFuzz::answerOnce(const Sample& sample)
{
    picojson::value reply = sample.reply;
    // One reply in four stays whole, so that random town states also meet genuine data. The others
    // are damaged one to four times, until the reply itself is no longer an object and has no
    // members to reach.
    if (below(4) > 0) {
        for (int i = below(4); i >= 0 && reply.is<picojson::object>(); --i) {
            // Seven times in eight the damage goes into "data", past the outer members; aimed at
            // the whole reply, it would often stop at those. If "data" was erased before, the
            // brackets put a null there.
            damage(below(8) ? reply.get<picojson::object>()["data"] : reply);
        }
    }
    std::string body = reply.serialize();
    // Damage to the values still leaves valid JSON; only this step reaches the parser with broken
    // text.
    if (below(20) == 0) {
        body = damagedText(std::move(body));
    }
    // The town may be in any state.
    MyNetData& net = *mynetdata;
    net.raid_view_kind = RaidViewKind(below(4));
    net.event_tap_state = EventTap(below(6));
    // Minus one is among the values on purpose: below(4) - 1 gives -1 to 2, so an index may also
    // point at nothing.
    net.area_step = below(4) - 1;
    net.tutorial_num = below(23);
    net.visit_from = VisitFrom(below(5));
    mydata->raid_call_index = below(4) - 1;
    mydata->mission_window_level = below(3) - 1;
    mydata->present_receive_index = below(4) - 1;
    mydata->present_receive_all = below(2);

    engine::HttpResponse response = standin::ScriptedHttp::json(body);
    if (below(20) == 0) {
        response = standin::ScriptedHttp::text(body); // to be decrypted
    }
    std::ofstream(m_underWay) << sample.api << "\n" << body; // closed: a crash leaves it whole
    m_http->answer(std::move(response));
    Window* window = nullptr;
    if (sample.menu) {
        window = m_layer->add(engine::make<Window>());
        // The kind is drawn without regard to the request, so a reply may meet a window that
        // expects another.
        window->net.reply_kind = ReplyKind(below(28));
        queueMenuRequest(sample.api.c_str());
        window->net.menu_update();
        // One window in five is closed after its request went out, and the reply finds it gone.
        // The pointer is cleared so that it isn't removed twice below.
        if (below(5) == 0) {
            window->removeFromParent();
            window = nullptr;
        }
    } else {
        queueGameRequest(sample.api.c_str());
    }
    // A game request is sent at the end of the first turn and answered in the second. A menu
    // request is already out and is answered in the first.
    turn(2);
    if (window) {
        window->removeFromParent();
    }
    // Busy with a follow-up request only.
    ASSERT_LE((net.game_state == CONNECT_BUSY) + (net.menu_state == CONNECT_BUSY), m_http->waiting())
        << sample.api;
    // Nothing may be left for the next sample: queued requests, open dialogs and waiting answers
    // all go.
    connection::clearQueues();
    dialogs(*m_town);
    m_http->close();
}

void ReplyFuzz::startAgain()
{
    m_town->clearGameData(true); // ends the session too
    m_town->removeFromParent();
    // The order is that of NetTest::SetUp: session, connection, records, then the town that uses
    // them.
    mynetdata = new MyNetData;
    game_cont = new connection(1);
    *mydata = {};
    m_town = m_layer->add(engine::make<QuietTown>());
    openTown();
}

TEST_F(ReplyFuzz, NothingThatArrivesBreaksTheGame)
{
    collect();
    // Guards against a collect() that quietly gathers little and leaves most handlers untried.
    EXPECT_GE(m_samples.size(), 90u);
    const char* asked = std::getenv("FUZZ_REPLIES");
    // A value that is no number counts as 0, and then only collect() is tested.
    const int replies = asked ? std::atoi(asked) : kReplies;
    std::printf("the reply under way is in %s\n", m_underWay.c_str());
    // Without the flush a crash could swallow the line that tells where the reply is.
    std::fflush(stdout);
    for (int count = 0; count < replies && !HasFatalFailure(); ++count) {
        answerOnce(m_samples[below(int(m_samples.size()))]);
        // True for count 0 as well: 12,000 replies give 30 fresh towns, after replies 0, 400 and
        // so on to 11,600.
        if (count % kResetEvery == 0) {
            startAgain();
        }
    }
    if (!HasFatalFailure()) {
        // After a fatal failure the file stays, as it holds the reply that caused it.
        std::filesystem::remove(m_underWay);
    }
}

} // namespace
