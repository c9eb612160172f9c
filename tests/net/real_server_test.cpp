/*
 * Runs the client's own requests against a game server in the same process, over real HTTP. SetUp
 * registers a player, logs in and loads the master tables, in the order in which each step needs
 * the one before. run() then alternates sending and receiving until both queues are empty, and the
 * server's list of violations tells whether the client kept to the protocol.
 */
#include "net_test.h"

#include "folders.h"
#include "records/master_data.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "standin/desktop/timed_http.h"
#include "standin/server/server.h"

namespace {

// The client's requests before the game server, over a real connection.
class ServerTest : public NetTest
{
protected:
    ServerTest()
        : m_server({.masterDir = BRICKHAVEN_MASTER, .now = [] { return std::int64_t{1'481'000'000}; }})
    {
        // The server must be up before SetUp, which asks for its address.
        m_server.start();
    }
    void SetUp() override
    {
        NetTest::SetUp();
        mynetdata->server_url = m_server.baseUrl();
        mynetdata->server_url_res = m_server.baseUrl() + "res/";
        // Registration and login use their own connection, driven by update(); from get_master on,
        // game_cont sends.
        connection title;
        title.get_request_data();
        title._register("", "20150101", "", 0, "");
        run([&] { title.update(); });
        title.get_request_data();
        title.login();
        run([&] { title.update(); });
        game_cont->get_master();
        town();
    }
    void TearDown() override
    {
        // The wire is closed before the session and connection that its replies would reach are
        // deleted.
        m_wire->close();
        NetTest::TearDown();
    }
    std::shared_ptr<engine::HttpTransport> transport() override
    {
        // Kept in m_wire too, since nextFrame() has to wait for and deliver the replies itself.
        m_wire = std::make_shared<standin::TimedHttp>(engine::makeHttpTransport(m_folder + "/cookies.txt"));
        return m_wire;
    }
    void nextFrame()
    {
        m_wire->await();
        m_wire->deliver();
        frames(1);
    }

    // Until both queues are empty. What the server refuses is dropped.
    template <class Sender> void run(Sender&& send)
    {
        // The limit turns a request that never finishes into a failed check below instead of an
        // endless test.
        for (int i = 0; i < 20000 && (!picoobj.empty() || !menu_picoobj.empty()); ++i) {
            send();
            nextFrame();
            if (mynetdata->game_state == CONNECT_ERROR) {
                connection::dropRefusedRequest();
            }
        }
        ASSERT_EQ(queued(), "");
        ASSERT_TRUE(menu_picoobj.empty());
    }
    void town()
    {
        run([] { game_cont->game_update(); });
    }

    standin::GameServer m_server;
    std::shared_ptr<standin::TimedHttp> m_wire;
};

TEST_F(ServerTest, MasterTablesComeOverTheLine)
{
    EXPECT_GT(master_data.size(), 50u);
    EXPECT_EQ(m_server.violations(), std::vector<std::string>{});
}

TEST_F(ServerTest, ARequestWhoseReplyIsLostCountsOnce)
{
    // Only the next profile_name is disturbed, so the second try gets through. The server must see
    // exactly two requests, the second marked as repeated, which lets it tell a retry from a new
    // order.
    const auto loseReply = [&](standin::Fault::Kind kind) {
        m_server.failNext("profile_name", {kind});
        m_server.clearReceived();
        game_cont->profile_name("name");
        // This loop doesn't use run(), which would drop the request on an error; here it has to
        // stay queued and be sent again.
        for (int i = 0; i < 2000 && !picoobj.empty(); ++i) {
            game_cont->game_update();
            nextFrame();
            if (mynetdata->game_state == CONNECT_ERROR) {
                connection::freeQueues(); // the player's OK
            }
        }
        return m_server.received();
    };
    for (const auto kind : {standin::Fault::LoseReply, standin::Fault::Garbage, standin::Fault::CutBody}) {
        const auto received = loseReply(kind);
        ASSERT_EQ(received.size(), 2u);
        EXPECT_FALSE(received[0].repeated);
        EXPECT_TRUE(received[1].repeated);
    }
    EXPECT_EQ(m_server.violations(), std::vector<std::string>{});
}

} // namespace
