/*
 * Plays the game client against a server living in the same process. SetUp sets the clock, loads
 * the master tables into the global master_data, opens a town and logs a player in, with serve
 * answering the POSTs from m_server. A test then queues requests and calls run, which pumps
 * transfers, frames and queues until nothing waits.
 */
#pragma once

#include "net_test.h"

#include "folders.h"
#include "net/wire.h"
#include "records/catalogue.h"
#include "records/dialog_kinds.h"
#include "records/master_data.h"
#include "records/request_queues.h"
#include "standin/server/conversation.h"
#include "town/master_records.h"

// A logged-in player whose requests the game server answers, without a line in between. A test may change a
// reply on its way.
class ReplyTest : public NetTest
{
protected:
    // m_world is built from m_options and m_server from m_world. Members are initialised in the
    // order of their declaration, so these three fields must keep theirs.
    explicit ReplyTest(std::string town = "small")
        : m_options{.masterDir = BRICKHAVEN_MASTER,
                    .town = std::move(town),
                    .now = [] { return engine::now(); }},
          m_world(m_options), m_server(m_world)
    {
    }
    void SetUp() override
    {
        NetTest::SetUp();
        engine::Platform platform = engine::platform();
        // Reads m_now at each call, so a test that raises it moves the clock. m_now counts
        // seconds, hence the factor.
        platform.nowMillis = [this] { return m_now * 1000; };
        engine::setPlatform(std::move(platform));
        m_world.load();
        for (const auto& file : m_world.master.files()) {
            picojson::value table;
            ASSERT_EQ(picojson::parse(table, file.content), "");
            // A table that comes up in two files keeps the rows of the later one.
            for (const auto& [name, rows] : table.get<picojson::object>()) {
                master_data[name] = rows;
            }
        }
        openTown();
        m_http->respond = [this](const engine::HttpRequest& request) { return serve(request); };
        m_login = m_layer->add(engine::make<gameLogin>());
        connection title;
        title.get_request_data();
        title._register("", "20000101", "", 0, "");
        run(title);
        title.get_request_data();
        title.login();
        run(title);
        m_login->removeFromParent();
    }
    void TearDown() override
    {
        gameScene::sharedGameScene()->clearGameData(true);
        master_data.clear();
        NetTest::TearDown();
    }

    // Until both queues are empty.
    void run(connection& sender)
    {
        // The bound turns a request that can't finish into a failed assertion instead of a hang.
        for (int i = 0; i < 500 && !(picoobj.empty() && menu_picoobj.empty()); ++i) {
            m_http->deliver();
            frames(1);
            sender.mode == 1 ? sender.game_update() : sender.update();
        }
        ASSERT_EQ(queued(), "");
    }
    void run() { run(*game_cont); }
    // The server does what is asked next, but its answer is empty.
    void emptyNextAnswer()
    {
        m_http->respond = [this, next = true](const engine::HttpRequest& request) mutable {
            // The server has carried the request out before its answer is thrown away. A request
            // that serve leaves unanswered doesn't use up the empty answer.
            const auto answer = serve(request);
            return answer && std::exchange(next, false) ? standin::ScriptedHttp::text("") : answer;
        };
    }
    // The player is told of it, and taps OK.
    void runAskingAgain()
    {
        emptyNextAnswer();
        turn(3);
        auto told = dialogs(*m_town);
        ASSERT_FALSE(told.empty());
        EXPECT_EQ(told.back()->m_type, DIALOG_CONNECT_ERROR);
        told.clear();
        connection::freeQueues();
        run();
    }
    void openTown()
    {
        m_town->fieldLayer = m_town->add(
            engine::make<engine::ColorLayer>(engine::kWhite, engine::Size{kFieldSize, kFieldSize}));
        createGameData();
        readGoals();
        readMarket();
    }
    void loadTown()
    {
        game_cont->user_get();
        run();
    }

    void visit(const standin::Neighbour& owner)
    {
        // The request belongs to the window's connection, but run waits for both queues.
        m_layer->add(engine::make<Window>())->net.friend_visit(owner.disp_user_id);
        run();
    }

    std::optional<engine::HttpResponse> serve(const engine::HttpRequest& request)
    {
        const std::size_t id = request.url.find("?request_id=");
        if (request.method != engine::HttpRequest::Post) {
            return std::nullopt;
        }
        if (id == std::string::npos) {
            return standin::ScriptedHttp::json(m_server.begin(request.body));
        }
        // Decoded here so that m_change edits plain JSON, which is also what the client receives.
        // 12 is the length of "?request_id=", so "?request_id=41" leaves "41" for stoi.
        Decoded reply = decode(standin::ScriptedHttp::text(
            m_server.answer(request.tag, std::stoi(request.url.substr(id + 12)), request.body, 0)));
        if (m_change) {
            m_change(request.tag, reply.json.get<picojson::object>());
        }
        return standin::ScriptedHttp::json(reply.json.serialize());
    }

    std::int64_t m_now = 1'481'000'000; // 6 December 2016: event, raids and orders run
    standin::ServerOptions m_options;
    standin::World m_world;
    standin::Conversation m_server;
    // Left empty, replies pass unchanged. Answers of begin don't come through it.
    std::function<void(const std::string& api, picojson::object& reply)> m_change;
    gameLogin* m_login = nullptr;
};
