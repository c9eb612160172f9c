/*
 * Checks the client's two request queues against HTTP answers that the test hands out itself. A
 * test queues requests through a connection, lets turns pass so that the head goes out, supplies a
 * reply, an error or a failed transfer, and then looks at what was sent, what still waits and
 * which dialogs appeared. The outcome is read from shared globals such as picoobj and mynetdata,
 * so the order of queueing, turning and answering is part of each case.
 */
#include "engine/base64.h"
#include "net_test.h"

#include "phone/cipher.h"
#include "records/actions.h"
#include "records/award_records.h"
#include "records/panel_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"

namespace {

constexpr const char* kKey = "MDEyMzQ1Njc4OWFiY2RlZg==";
constexpr const char* kIv = "ZmVkY2JhOTg3NjU0MzIxMA==";

// Undoes the packing of a request body: cuts off "param=", turns the URL-safe Base64 letters back
// and decrypts. It uses the key that mynetdata holds now, so call it before a reply brings another
// key.
std::string parameter(const engine::HttpRequest& request)
{
    EXPECT_EQ(request.body.substr(0, 6), "param=");
    std::string text = request.body.substr(6);
    for (char& c : text) {
        c = c == '-' ? '+' : c == '_' ? '/' : c;
    }
    return rijndaelDecrypt(engine::base64Decode(text), mynetdata->aes_key, mynetdata->aes_iv);
}

picojson::value parameters(const engine::HttpRequest& request)
{
    picojson::value json;
    EXPECT_EQ(picojson::parse(json, parameter(request)), "");
    return json;
}

// --- form -------------------------------------------------------------------------------------------

TEST_F(NetTest, ARequestCarriesSessionPlayerAndIdUnderTheLastKey)
{
    engine::settings().setString("session_id", "a b");
    engine::settings().setString("login_id", "me");
    mynetdata->aes_key = kKey;
    mynetdata->aes_iv = kIv;
    // The id goes out as it stands, 41 and not 42; the next one comes with the reply.
    mynetdata->request_id = 41;
    // The player id "f/1" and the session "a b" hold characters that must be percent-encoded
    // inside the JSON, while -5 has to survive as a negative number.
    game_cont->clean_help(0, 0, 2, -5, "2016-12-01 09:00:00", "f/1", "item", 1, 1, {});
    turn();
    const engine::HttpRequest request = m_http->requests().at(0);
    EXPECT_EQ(request.url, "http://game/clean_help?request_id=41");
    const picojson::value json = parameters(request);
    EXPECT_EQ(json.get("session_id").to_str(), "a%20b");
    EXPECT_EQ(json.get("uuid").to_str(), "me");
    EXPECT_EQ(json.get("next_clean_user_object_id").to_str(), "-5");
    EXPECT_EQ(json.get("disp_user_id").to_str(), "f%2F1");
}

TEST_F(NetTest, TheFirstRequestOfTheLoginIsPlainAndNamesNobody)
{
    m_layer->add(engine::make<gameLogin>());
    connection login;
    engine::settings().setString("login_id", "me");
    login.get_request_data();
    login.login();
    login.update();
    EXPECT_EQ(m_http->requests().at(0).url, "http://game/get_request_data");
    // Compares the whole body, so a login_id slipping in would fail even though it is set to "me"
    // above.
    EXPECT_EQ(m_http->requests().at(0).body, R"({"session_id":"","session_key":""})");
    // The key and iv of this reply are what parameters decrypts the second request with. If the
    // client went on using anything else, the parse would fail.
    m_http->answer(std::string(R"({"result":"true","key":")") + kKey + R"(","iv":")" + kIv +
                   R"(","request_id":1})");
    m_http->deliver();
    frames(1);
    login.update();
    login.update();
    EXPECT_EQ(parameters(m_http->requests().at(1)).get("uuid").to_str(), "me");
}

// --- game queue -------------------------------------------------------------------------------------

TEST_F(NetTest, ALoginNeverLeavesWithoutAKey)
{
    connection title;
    title.get_request_data();
    title.login();
    title.update();
    m_http->answer(""); // brings no key
    m_http->deliver();
    frames(1);
    // Several updates give the login every chance to leave. It must be gone from the queue as
    // well, not just held back.
    for (int i = 0; i < 5; ++i) {
        title.update();
    }
    EXPECT_EQ(sent(), "get_request_data");
    EXPECT_EQ(queued(), "");
}

TEST_F(NetTest, NeedlessRequestsAreFoldedBeforeTheHeadGoesOut)
{
    // Only the item and the places differ between the orders, so these two decide what can be
    // joined.
    const auto place = [](int item, std::vector<BuildLocation> at) {
        game_cont->user_build_object(0, 1, 0, 1, 0, at, true, 1, item, {});
    };
    place(7, {});
    game_cont->award_add(5, 10);
    place(7, {{1, 2, 0}});
    place(9, {{5, 5, 0}});
    place(7, {{3, 4, 1}});
    game_cont->clean(1, {});
    // Stays on its own because clean stands between it and the earlier orders for item 7. Those
    // three become one at the position of the first: the empty order adds nothing, and (1,2) and
    // (3,4) end up in one list. The award and the order for item 9 in between don't prevent that.
    place(7, {{8, 8, 0}});
    turn();
    EXPECT_EQ(queued(), "user_build_object2 award_clear user_build_object2 clean user_build_object2");
    EXPECT_EQ(parameters(m_http->requests().at(0)).get("locations").serialize(),
              R"([{"object_direction":"0","x":"1","y":"2"},{"object_direction":"1","x":"3","y":"4"}])");

    connection::clearQueues();
    game_cont->notification_get_check();
    game_cont->clean(1, {});
    // Repeats of a request that already waits vanish, even across the clean in between, and the
    // first keeps its place.
    game_cont->notification_get_check();
    game_cont->notification_get_check();
    turn();
    EXPECT_EQ(queued(), "notification_get clean");

    connection::clearQueues();
    game_cont->award_add(5, 10);
    game_cont->clean(1, {});
    // The later report of award 5 replaces the earlier one instead of adding to it: 12 is sent,
    // not 22, and from behind the clean. Award 6 is another award and keeps its own request.
    game_cont->award_add(5, 12);
    game_cont->award_add(6, 1);
    turn();
    EXPECT_EQ(queued(), "clean award_clear award_clear");
    EXPECT_EQ(picoobj.at(1).members.at("achievement_value").to_str(), "12");
}

TEST_F(NetTest, AGameRequestIsSentAgainUntilItIsAnswered)
{
    game_cont->clean(1, {});
    game_cont->clean(2, {});
    turn();
    // Two failures are repeated without a word, which makes three sendings. The third failure
    // brings the dialog and stops the repeats.
    m_http->fail();
    m_http->fail();
    turn(3);
    EXPECT_EQ(sent(), "clean clean clean");
    EXPECT_TRUE(dialogs(*m_town).empty());
    m_http->fail();
    turn(3);
    const auto shown = dialogs(*m_town);
    ASSERT_EQ(shown.size(), 1u);
    EXPECT_EQ(shown[0]->m_type, 26);
    EXPECT_EQ(shown[0]->z(), 1010);
    EXPECT_EQ(sent(), "") << "waits for the player";

    // Releases the queue as the player's consent would. The first clean goes out again, and its
    // reply makes room for the second, which is the one still queued below.
    connection::freeQueues();
    turn();
    answer(reply());
    turn(2);
    EXPECT_EQ(sent(), "clean clean");
    EXPECT_EQ(queued(), "clean");
    EXPECT_EQ(mynetdata->request_id, 7);
    EXPECT_EQ(mynetdata->server_time, 1000);
    EXPECT_EQ(mynetdata->news, 5);
    EXPECT_EQ(mynetdata->mst_version, 9);
}

TEST_F(NetTest, StaminaLeavesOutWhatStillWaits)
{
    const std::string stamina =
        R"("user_stamina":{"user_stamina":33,"recovery_stamina_second":180,"recovery_stamina_second_next":60},)";
    game_cont->clean(1, {});
    // Costs 3 stamina that the server can't know about while this request waits. The first reply
    // says 33, so the client shows 33 - 3 = 30; once this one is answered too, the full 33 counts.
    game_cont->clean(2, {.stamina = 3});
    turn();
    answer(reply("{}", stamina));
    EXPECT_EQ(mynetdata->stamina, 30);
    turn();
    answer(reply("{}", stamina));
    EXPECT_EQ(mynetdata->stamina, 33);
    // The next point is due 60 seconds after the server time 1000 and a point takes 180, so the
    // last one came at 1000 + 60 - 180 = 880.
    EXPECT_EQ(mynetdata->stamina_recovered_at, 1000 + 60 - 180);
}

// Whatever comes instead of a reply: the request stays and the player may send it again.
TEST_F(NetTest, UnreadableRepliesKeepTheRequest)
{
    // Nesting this deep would exhaust the stack of a parser that recurses without a limit. It has
    // to end as one more unreadable reply.
    std::string nested;
    for (int i = 0; i < 100000; ++i) {
        nested += R"({"a":)";
    }
    const std::string whole = reply();
    // Runs from text that isn't JSON, through wrong shapes and a reply cut in half, to well-formed
    // replies with one bad value: a boolean result, a key of the wrong length, an error that isn't
    // a number, and data of the wrong type.
    const std::string bodies[] = {
        "Bad gateway",
        "[]",
        "{}",
        nested,
        whole.substr(0, whole.size() / 2),
        R"({"result":true,"key":"","iv":"","request_id":1})",
        R"({"result":"true","key":"short","iv":"","request_id":1})",
        R"({"result":"false","error":"?"})",
        reply("3"),
        reply(R"({"UserPanelData":3})"),
    };
    game_cont->clean(1, {});
    turn();
    for (const std::string& body : bodies) {
        m_http->answer(body);
        turn(2);
        EXPECT_EQ(queued(), "clean") << body.substr(0, 60);
        EXPECT_EQ(mynetdata->game_state, CONNECT_ERROR) << body.substr(0, 60);
        EXPECT_EQ(dialogs(*m_town).size(), 1u) << body.substr(0, 60);
        // Releases the request and sends it again, so that the next body has something to answer.
        connection::freeQueues();
        turn();
    }
    // The reply with the key "short" was turned down as a whole; its key wasn't stored.
    EXPECT_EQ(mynetdata->aes_key, "");

    // With a key set, the body is Base64 text that doesn't decrypt to a reply. The request has to
    // stay here as well.
    mynetdata->aes_key = kKey;
    mynetdata->aes_iv = kIv;
    m_http->answer(standin::ScriptedHttp::text("bm90IGVuY3J5cHRlZA=="));
    turn(2);
    EXPECT_EQ(queued(), "clean");
}

// It is taken for agreement, but where something was paid.
TEST_F(NetTest, AServerThatAnswersWithNothingHoldsNothingUp)
{
    game_cont->satisfaction_update(1, "", "", 0);
    game_cont->raid_end();
    game_cont->present_box();
    // The one request of the four with a price. An empty answer can't prove that the coins were
    // taken, so it is kept while the other three are dropped.
    game_cont->cityhall_upgrade(1, 2, {.coins = 5});
    turn();
    // The check comes before each answer, so the passes after the first prove that the preceding
    // empty answers raised no dialog.
    for (int i = 0; i < 4; ++i) {
        EXPECT_TRUE(dialogs(*m_town).empty());
        m_http->answer("");
        turn(2);
    }
    EXPECT_EQ(dialogs(*m_town).size(), 1u);
    EXPECT_EQ(queued(), "cityhall_upgrade");
}

TEST_F(NetTest, ErrorCodesDecideWhatBecomesOfTheRequest)
{
    // The same code can end differently: 205 drops a clean with a plain notice, but user_get is
    // kept and may be sent again. Codes 20000 and 20001 drop the request in either case shown.
    struct
    {
        const char* what;
        int code;
        int kind; // of the dialog, -1 none
        int z;
        bool kept;
    } const cases[] = {
        {"clean", 20000, 105, 1010, false}, {"clean", 2172, 1, 1000, false},
        {"clean", 1225, -1, 0, false},      {"clean", 1224, 1, 300, false},
        {"clean", 2301, -1, 0, false},      {"clean", 412, -1, 0, false},
        {"clean", 205, 1, 1010, false},     {"clean", 4711, 26, 1010, true},
        {"user_get", 205, 26, 1010, true},  {"user_get", 20001, 105, 1010, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.what) + " " + std::to_string(c.code));
        connection::clearQueues();
        c.what == std::string("clean") ? game_cont->clean(1, {}) : game_cont->user_get();
        // The maintenance notice asks for a page besides.
        m_http->respond = [&](const engine::HttpRequest& request) {
            return request.method == engine::HttpRequest::Post ? m_http->json(error(c.code))
                                                               : engine::HttpResponse{};
        };
        turn(2);
        EXPECT_EQ(queued(), c.kept ? c.what : "");
        EXPECT_EQ(mynetdata->game_state == CONNECT_ERROR, c.kept);
        const auto shown = dialogs(*m_town);
        ASSERT_EQ(shown.size(), c.kind < 0 ? 0u : 1u);
        if (!shown.empty()) {
            EXPECT_EQ(shown[0]->m_type, c.kind);
            EXPECT_EQ(shown[0]->z(), c.z);
            // A code without a text of its own is shown as the bare number.
            if (c.code == 4711) { // has no text
                EXPECT_EQ(shown[0]->m_message, "4711");
            }
        }
        turn();
    }
}

// --- both queues ------------------------------------------------------------------------------------

TEST_F(NetTest, OnlyOneRequestOfBothQueuesIsOnTheWire)
{
    Window* window = m_layer->add(engine::make<Window>());
    game_cont->clean(1, {});
    turn();
    // A result left by an earlier window. Queueing must reset it to CONNECT_IDLE, or the new
    // window could take it for its own.
    mynetdata->menu_state = CONNECT_END; // of some window before
    window->net.friend_list();
    window->net.gift_list();
    game_cont->clean(2, {});
    EXPECT_EQ(sent(), "clean");
    EXPECT_TRUE(window->net.is_visible_indicator());
    EXPECT_EQ(mynetdata->menu_state, CONNECT_IDLE);

    // One reply frees the wire, and friend_list goes ahead of the second clean, which was queued
    // after it.
    answer(reply());
    EXPECT_EQ(sent(), "friend_list") << "waits for one deed, not for all";
    // Everything goes out in the end, one after the other.
    for (int i = 0; i < 300; ++i) {
        EXPECT_LE(m_http->waiting(), 1);
        if (m_http->waiting() && i % 3 == 0) {
            m_http->answer(reply(R"({"FriendList":[],"GiftList":[],"GiftData":[]})"));
        }
        turn();
    }
    EXPECT_EQ(queued(), "");
    EXPECT_EQ(connection::get_picomenuobjSize(), 0);
    EXPECT_FALSE(window->net.is_visible_indicator());
    std::string names = sent();
    // One space means two names: gift_list and the second clean, in either order. friend_list was
    // already taken by the earlier call of sent.
    EXPECT_EQ(std::count(names.begin(), names.end(), ' '), 1) << names;
}

TEST_F(NetTest, WhatAWindowSpendsWaitsForTheDeedsThatMayBringIt)
{
    // Requests that spend something. Unlike friend_list, they wait for both deeds queued before
    // them, since a deed may bring the very thing to be spent.
    const std::pair<std::string, void (*)(connection&)> requests[] = {
        {"exec_gasha", [](connection& window) { window.exec_gasha(1, 1, 2); }},
        {"item_gift", [](connection& window) { window.item_gift("a", 0, "", 1, 1); }},
        {"item_exchange_offer", [](connection& window) { window.item_exchange("a", 0, "", 1, 1); }},
        {"item_exchange_reply",
         [](connection& window) { window.item_exchange_reply(1, "confirm", 1, 1, ""); }}};
    for (const auto& [api, ask] : requests) {
        game_cont->clean(1, {});
        game_cont->drop_item("item", 1, 1, {});
        turn();
        ask(m_layer->add(engine::make<Window>())->net);
        answer(reply());
        turn(60);
        answer(reply());
        EXPECT_EQ(sent(), "clean drop_item " + api);

        // This clean waits while the window's request fails, and it must not use the pause before
        // the repeat.
        game_cont->clean(2, {});
        m_http->fail();
        turn(2);
        EXPECT_EQ(sent(), api) << "nothing comes between it and its repeat";
        // Empties the game queue before the window's request is answered, so that the waiting
        // clean doesn't go out and spill into the next case.
        connection::json_clear();
        answer(error(205));
        connection::clearQueues();
    }
}

TEST_F(NetTest, AWindowHearsOfItsRequest)
{
    struct
    {
        const char* body; // null = the transfer fails
        int state;
        int kind; // of the dialog on the window, -1 none
    } const cases[] = {
        {R"({"result":"true","key":"","iv":"","request_id":9,"server_time":5,"data":{}})", CONNECT_END, -1},
        {R"({"result":"false","key":"","iv":"","request_id":9,"error":77})", CONNECT_ERROR, 1},
        {"Bad gateway", CONNECT_ERROR, 26},
        {nullptr, CONNECT_ERROR, 26},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.body ? c.body : "failed");
        Window* window = m_layer->add(engine::make<Window>());
        window->net.mng_notification("a", "b", 1);
        // A failed transfer is repeated twice before the client gives up, so it takes three
        // failures to reach the result that a single body brings. Together the four cases make 1 +
        // 1 + 1 + 3 = 6 sendings, as counted at the end.
        for (int i = 0; i < (c.body ? 1 : 3); ++i) {
            c.body ? m_http->answer(c.body) : m_http->fail();
        }
        turn(4);
        EXPECT_EQ(mynetdata->menu_state, c.state);
        // The request leaves the menu queue whatever happened to it. Town requests, by contrast,
        // stay queued after an unreadable reply.
        EXPECT_EQ(connection::get_picomenuobjSize(), 0);
        EXPECT_FALSE(window->net.is_visible_indicator());
        const auto shown = dialogs(*window);
        ASSERT_EQ(shown.size(), c.kind < 0 ? 0u : 1u);
        EXPECT_TRUE(shown.empty() || (shown[0]->m_type == c.kind && shown[0]->m_menuQueueError));
        connection::freeQueues();
        window->removeFromParent();
        turn();
    }
    EXPECT_EQ(sent(), "mng_notification mng_notification mng_notification mng_notification mng_notification "
                      "mng_notification");
}

// The server knows a repeat by its id and its bytes.
TEST_F(NetTest, NothingLeavesBeforeTheRepeatOfATownRequest)
{
    // The second body is proper JSON but incomplete. Its id 99 must not be adopted, or the repeat
    // would go out under another number than 41.
    const char* const unreadable[] = {"Bad gateway", R"({"result":"true","key":"","iv":"","request_id":99})"};
    for (const char* body : unreadable) {
        SCOPED_TRACE(body);
        mynetdata->request_id = 41;
        Window* window = m_layer->add(engine::make<Window>());
        game_cont->award_add(5, 1);
        turn();
        sent();
        m_http->answer(body);
        turn();
        window->net.friend_list();
        game_cont->award_add(5, 2); // would take the place of the first
        turn(60);
        EXPECT_EQ(sent(), "") << "the notice stands";
        dialogs(*m_town).at(0)->button_dialog_ok_Action();
        turn();
        EXPECT_EQ(sent(), "award_clear");
        const auto& requests = m_http->requests();
        EXPECT_EQ(requests.back().url, "http://game/award_clear?request_id=41");
        // The last two sendings are the original and its repeat. Equal bytes show that the second
        // award_add didn't alter the request already sent.
        EXPECT_EQ(requests.back().body, requests[requests.size() - 2].body);
        // Takes over for what follows the repeat: the second award report gets a proper reply,
        // anything else error 205.
        m_http->respond = [&](const engine::HttpRequest& request) {
            return m_http->json(request.tag == "award_clear" ? reply() : error(205));
        };
        answer(reply());
        turn(100);
        // The space in front lets the name match at the very start of the list too.
        EXPECT_NE((" " + sent()).find(" friend_list"), std::string::npos);
        // The next round hands out its answers by hand again.
        m_http->respond = nullptr;
        window->removeFromParent();
        connection::clearQueues();
        dialogs(*m_town);
    }
}

TEST_F(NetTest, RequestsOfAClosedWindowRunOnUnseen)
{
    Window* window = m_layer->add(engine::make<Window>());
    window->net.bbs_write("one");
    window->net.bbs_write("two");
    window->removeFromParent();
    Window* next = m_layer->add(engine::make<Window>());
    turn();
    // Error 77 would open a dialog on an open window. The sender is gone, so neither the next
    // window nor the town shows one, yet the new request id 8 is taken over and the second message
    // still goes out.
    m_http->answer(error(77));
    turn(60);
    EXPECT_EQ(sent(), "bbs_write bbs_write");
    EXPECT_EQ(mynetdata->request_id, 8);
    m_http->answer(reply());
    turn();
    EXPECT_EQ(mynetdata->request_id, 7);
    EXPECT_EQ(mynetdata->menu_state, CONNECT_IDLE);
    EXPECT_TRUE(dialogs(*next).empty());
    EXPECT_TRUE(dialogs(*m_town).empty());
}

TEST_F(NetTest, AFailedVisitBringsTheTownBack)
{
    Window* window = m_layer->add(engine::make<Window>());
    shown_town.map_id = 1;
    // A value that the visit must hand back when it fails, like the map id above.
    mydata->frame_step = 500;
    window->net.friend_visit("friend");
    EXPECT_EQ(mynetdata->friend_visit_flag, 1);
    // With the window closed, the notice of the failed visit goes to the town. It isn't swallowed,
    // because the player is waiting for the other town to appear.
    window->removeFromParent();
    answer(error(77));
    EXPECT_EQ(shown_town.map_id, 1);
    EXPECT_EQ(mynetdata->friend_visit_flag, 0);
    EXPECT_EQ(mydata->frame_step, 500);
    EXPECT_EQ(m_town->child(21), nullptr);
    EXPECT_EQ(dialogs(*m_town).size(), 1u);
}

TEST_F(NetTest, RepliesOfAPastSessionChangeNothing)
{
    Window* window = m_layer->add(engine::make<Window>());
    game_cont->clean(1, {});
    turn();
    // The first clean is still on the wire when the session ends and mynetdata is replaced. Its
    // late reply carries id 7, but the new data keeps 0, and the reply isn't mistaken for an
    // answer to the second clean.
    endSession();
    mynetdata = new MyNetData;
    window->net.friend_list();
    game_cont->clean(2, {});
    m_http->answer(reply());
    turn();
    EXPECT_EQ(mynetdata->request_id, 0);
    EXPECT_EQ(queued(), "clean");
    EXPECT_EQ(mynetdata->menu_state, CONNECT_BUSY);
}

// --- builders that do more than queue ---------------------------------------------------------------

TEST_F(NetTest, AStrokeOfTheFingerIsOneRequest)
{
    mynetdata->tutorial_num = 6;
    // Each collect adds an entry and one coin award to the gathered list without queueing
    // anything. Sending makes a single request of the three; the second send_collected finds the
    // list empty and does nothing.
    for (int id : {1, 2, 3}) {
        game_cont->collect(id, 10, "item", 0, 0, "", "", "", 0);
        mynetdata->collect_list.price += {.awards = {{AWARD_COINS, 1}}};
    }
    EXPECT_EQ(queued(), "");
    game_cont->send_collected();
    game_cont->send_collected();
    EXPECT_EQ(queued(), "collect");
    EXPECT_EQ(picoobj[0].members.at("collect_data").get<picojson::array>().size(), 3u);
    // One past the tutorial_num of 6 set above.
    EXPECT_EQ(picoobj[0].members.at("tutorial_progress").to_str(), "7");
    turn();
    answer(reply());
    // The awards are reported only once the collect has been answered, summed up to 3 x 1 = 3 in
    // one request.
    ASSERT_EQ(queued(), "award_clear");
    EXPECT_EQ(picoobj[0].members.at("achievement_value").to_str(), "3");
}

TEST_F(NetTest, AwardsAreAddedUpOrReportedWhenBeaten)
{
    struct
    {
        bool add;
        int value;
        const char* sent; // "" = nothing
        int first, second;
    } const cases[] = {
        {true, 2, "22", 22, 5}, {false, 30, "30", 30, 5}, {false, 10, "10", 20, 10}, {false, 5, "", 20, 5}};
    // Two entries of the same award, at 20 and 5. Adding 2 raises the first to 22. A best of 30
    // beats the first; 10 beats only the second and is stored there; 5 equals the second without
    // beating it, so nothing is sent.
    for (const auto& c : cases) {
        connection::json_clear();
        // Built afresh for each case, because the calls write the new values back into these
        // entries.
        master_award.awards.clear();
        for (const int step : {20, 5}) {
            master_award.awards.push_back(std::make_unique<StMasterAward>());
            master_award.awards.back()->award_id = 3;
            master_award.awards.back()->award_step = step;
        }
        c.add ? game_cont->award_add(3, c.value) : game_cont->award_best(3, c.value);
        EXPECT_EQ(picoobj.empty() ? "" : picoobj[0].members.at("achievement_value").to_str(), c.sent);
        EXPECT_EQ(master_award.awards[0]->award_step, c.first);
        EXPECT_EQ(master_award.awards[1]->award_step, c.second);
    }
    // The table is global and would otherwise carry these entries into later tests.
    master_award.awards.clear();
}

} // namespace
