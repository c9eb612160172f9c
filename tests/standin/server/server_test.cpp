/*
 * Runs the server inside the test process and talks to it through TestClient, to check addresses,
 * downloads, saved towns, sessions, injected faults and the noting of protocol errors. Each test
 * takes its options from the fixture, starts a GameServer, builds a client on its baseUrl() and,
 * where the game's requests are sent, registers or logs in first. The server keeps its town in the
 * fixture's file, so a second server started in the same test carries on with the town of the
 * first. Results are read from replies, player() and violations().
 */
#include "client.h"
#include "folders.h"
#include "standin/server/player.h"
#include "standin/server/server.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <set>
#include <thread>
#include <unistd.h>

using namespace standin;

namespace {

constexpr int64_t kNow = 1'480'000'000;

class ServerTest : public ::testing::Test
{
protected:
    // The process id keeps test processes that run at the same time off each other's town. The
    // file is removed before the test as well, since a server loads a town that it finds there,
    // whatever kind the options ask for.
    ServerTest() : m_file(::testing::TempDir() + "town-" + std::to_string(getpid()) + ".json")
    {
        std::filesystem::remove(m_file);
    }
    ~ServerTest() override { std::filesystem::remove(m_file); }

    ServerOptions options(const std::string& town)
    {
        ServerOptions options;
        options.masterDir = BRICKHAVEN_MASTER;
        options.resourceDir = BRICKHAVEN_RESOURCES;
        options.townFile = m_file;
        options.town = town;
        // The clock refers to the fixture, so no server may outlive it; those here are locals of
        // the test bodies.
        options.now = [this] { return now.load(); };
        return options;
    }

    static Json text(int value) { return Json(std::to_string(value)); }
    static Json status(TestClient& client)
    {
        return client.send("user_get", {{"map_id", text(0)}}).get("data").get("UserStatusData");
    }

    std::atomic<int64_t> now{kNow};
    std::string m_file;
};

// The reply is a line divided by commas, in normal service a 0 and two addresses. It begins with
// 20000 during maintenance and with -1 for a program that is too old; setService() changes this
// while the server runs.
TEST_F(ServerTest, ConfigurationNamesTheAddressesAndTheStateOfTheService)
{
    GameServer server(options("small"));
    ASSERT_TRUE(server.start());
    TestClient client(server.baseUrl());
    std::string path = "/app/config?version=10301&os=Android";
    EXPECT_EQ(client.get(path), "0," + server.baseUrl() + "," + server.baseUrl() + "res/");
    server.setService(GameServer::Service::Maintenance);
    EXPECT_TRUE(client.get(path).starts_with("20000,"));
    server.setService(GameServer::Service::TooOld);
    EXPECT_TRUE(client.get(path).starts_with("-1,"));
    for (const char* base : {"/", "/app/"}) { // that of the game, and that of a first start
        EXPECT_NE(client.get(std::string(base) + "webview/important/?lang=en&t=1").find("<title>"),
                  std::string::npos);
    }
    EXPECT_TRUE(server.violations().empty());
}

// It opens by itself at each start.
TEST_F(ServerTest, TheImportantPageTellsAnOldMayorOfTheNextEvent)
{
    GameServer server(options("full"));
    ASSERT_TRUE(server.start());
    TestClient client(server.baseUrl());
    client.registerAndLogin();
    EXPECT_NE(client.get("/webview/important/?lang=en").find("Lantern Fair begins"), std::string::npos);
}

TEST_F(ServerTest, ThePortIsKeptButNeverShared)
{
    ServerOptions kept = options("small");
    // The port has a file of its own, which the fixture does not remove; hence the removal at the
    // end.
    kept.portFile = m_file + ".port";
    std::string address;
    {
        // This server has to be gone before the next one starts, or its port would still be taken.
        GameServer server(kept);
        ASSERT_TRUE(server.start());
        address = server.baseUrl();
    }
    GameServer server(kept), copy(kept);
    // The && starts `server` first, so that one gets the kept port and `copy`, started while it is
    // in use, has to take another.
    ASSERT_TRUE(server.start() && copy.start());
    EXPECT_EQ(server.baseUrl(), address);
    EXPECT_NE(copy.baseUrl(), address);
    std::filesystem::remove(kept.portFile);
}

TEST_F(ServerTest, ResourcePackComesInParts)
{
    GameServer server(options("small"));
    ASSERT_TRUE(server.start());
    TestClient client(server.baseUrl());
    const std::string button = "res/mission/btn_detail.png"; // one name, words of either language
    // In a zip directory entry the name begins at byte 46 and the checksum at byte 16, and 46 - 16
    // = 30.
    constexpr size_t kChecksum = 30;                         // bytes before the name in the directory
    std::set<std::string> checksums;
    for (std::string folder : {"/res/resource/load171", "/res/resource/load171_en"}) {
        int parts = std::atoi(client.get(folder + "/load.dat").c_str());
        ASSERT_GT(parts, 1);
        std::string zip;
        for (int i = 1; i <= parts; ++i) {
            zip += client.get(folder + "/load.zip.00" + std::to_string(i));
        }
        EXPECT_TRUE(zip.starts_with("PK"));
        EXPECT_EQ(zip.substr(zip.size() - 22, 2), "PK"); // the directory's end
        // The name stands twice in a zip, before the file's data and again in the directory at the
        // end. rfind() finds the latter, the one that kChecksum is measured from.
        size_t name = zip.rfind(button);
        ASSERT_NE(name, zip.npos) << folder;
        checksums.insert(zip.substr(name - kChecksum, 4));
    }
    // Two different checksums show that each language has its own picture under the same name.
    EXPECT_EQ(checksums.size(), 2u);
    EXPECT_EQ(client.get("/res/resource/load172/load.dat"), "");
}

TEST_F(ServerTest, MasterTablesJoinFromTheirParts)
{
    GameServer server(options("small"));
    ASSERT_TRUE(server.start());
    TestClient client(server.baseUrl());
    client.registerAndLogin();
    Json tables = client.send("get_master", {}).get("data").get("Master");
    ASSERT_TRUE(tables.is<Array>());
    EXPECT_FALSE(tables.get<Array>().empty());
    for (const Json& table : tables.get<Array>()) {
        std::string content, name = table.get("table_name").to_str();
        // Parts count from 1. A part need not be valid JSON by itself, so only the joined text is
        // parsed.
        for (int i = 1; i <= static_cast<int>(table.get("split_count").get<double>()); ++i) {
            content += client.get("/res/master/" + name + "_" + std::to_string(i) + ".json?v=1");
        }
        Json json;
        EXPECT_EQ(picojson::parse(json, content), "") << name;
        // parse() returns an empty string on success but stops after the first value, so the last
        // character is checked too.
        EXPECT_EQ(content.back(), '}') << name;
    }
    EXPECT_EQ(server.violations(), std::vector<std::string>{});
}

TEST_F(ServerTest, EveryKindOfTownCanBePlayed)
{
    struct
    {
        const char* town;
        // The number of rows must exceed this: a "small" town needs at least 21, and even a "new"
        // one needs 1.
        size_t atLeast;
        double tutorial;
    } cases[] = {{"new", 0, 0}, {"small", 20, 20}, {"full", 1000, 20}};
    for (const auto& c : cases) {
        // Otherwise the second round would load the town saved by the first.
        std::filesystem::remove(m_file);
        GameServer server(options(c.town));
        ASSERT_TRUE(server.start());
        TestClient client(server.baseUrl());
        client.registerAndLogin();
        Json town = status(client);
        ASSERT_TRUE(town.is<Object>()) << c.town;
        EXPECT_EQ(town.get("tutorial_progress").get<double>(), c.tutorial);
        const Array& rows = town.get("city_all").get(0).get("bullding").get<Array>();
        EXPECT_GT(rows.size(), c.atLeast) << c.town;
        EXPECT_LE(rows.size(), 5001u) << c.town;
        EXPECT_EQ(server.violations(), std::vector<std::string>{});
    }
}

TEST_F(ServerTest, TownOutlivesTheServer)
{
    std::string uuid, secret;
    Json before;
    {
        GameServer server(options("small"));
        ASSERT_TRUE(server.start());
        TestClient client(server.baseUrl());
        client.registerAndLogin();
        // The name travels percent-encoded: E3 81 82 are the UTF-8 bytes of the あ expected below.
        client.send("profile_name", {{"name", Json("%E3%81%82")}});
        uuid = client.uuid;
        secret = client.secret;
        before = toJson(server.player());
    }
    // Asks for a "full" town on purpose: the saved "small" one has to win.
    GameServer server(options("full"));
    ASSERT_TRUE(server.start());
    EXPECT_EQ(toJson(server.player()), before);
    TestClient client(server.baseUrl());
    client.uuid = uuid;
    client.secret = secret;
    client.login();
    EXPECT_EQ(status(client).get("nickname").to_str(), "あ");
    client.secret = "guessed";
    client.login();
    EXPECT_TRUE(client.session.empty());
}

TEST_F(ServerTest, EachStartBringsOtherPrizes)
{
    std::set<std::string> draws;
    std::string uuid, secret;
    for (int start = 0; start < 3; ++start) {
        GameServer server(options("full"));
        ASSERT_TRUE(server.start());
        TestClient client(server.baseUrl());
        if (start == 0) {
            client.registerAndLogin();
            uuid = client.uuid;
            secret = client.secret;
            // The first start only creates the player; the draws of the two later starts are
            // compared, hence the 2 below.
            continue;
        }
        client.uuid = uuid;
        client.secret = secret;
        client.login();
        const Json drawn = client.send(
            "exec_gasha", {{"gasha_id", text(1)}, {"gasha_count", text(11)}, {"use_type", text(1)}});
        std::string prizes;
        for (const Json& prize : drawn.get("data").get("gasha_result").get<Array>()) {
            prizes += prize.get("object_id").serialize() + " ";
        }
        draws.insert(prizes);
    }
    EXPECT_EQ(draws.size(), 2u);
}

TEST_F(ServerTest, RequestWhoseReplyWasLostIsAppliedOnce)
{
    GameServer server(options("small"));
    ASSERT_TRUE(server.start());
    TestClient client(server.baseUrl());
    client.registerAndLogin();
    server.setPlayerNumber("free_cristal", 100);
    for (auto kind : {Fault::LoseReply, Fault::Garbage, Fault::CutBody}) {
        server.failNext("stamina_recovery", {kind});
        // Each of these faults spoils the reply after the server has done the work, so the second
        // send has to fetch an answer without paying again.
        EXPECT_FALSE(client.send("stamina_recovery", {}).is<Object>());
        EXPECT_TRUE(client.send("stamina_recovery", {}).is<Object>());
    }
    server.failNext("", {Fault::LoseRequest});
    EXPECT_FALSE(client.send("stamina_recovery", {}).is<Object>());
    // 100 less three recoveries at 10 each. Had the repeated requests been applied again, there
    // would be six and only 40 left. The lost request costs nothing, as it is not sent again.
    EXPECT_EQ(status(client).get("free_cristal").get<double>(), 70);
    EXPECT_EQ(server.violations(), std::vector<std::string>{});
}

TEST_F(ServerTest, AnOldProgramLeavesTheNewOneAlone)
{
    GameServer server(options("small"));
    ASSERT_TRUE(server.start());
    TestClient before(server.baseUrl());
    before.registerAndLogin();
    TestClient after(server.baseUrl());
    after.uuid = before.uuid;
    after.secret = before.secret;
    after.login();
    ASSERT_FALSE(after.session.empty());
    // Taking turns shows that refused requests of the old session do not end the new one.
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(before.send("user_resume", {}).get("error").get<double>(), 104);
        EXPECT_EQ(after.send("user_resume", {}).get("result").to_str(), "true");
    }
}

TEST_F(ServerTest, ErrorRepliesCarryTheCodeAndChangeNothing)
{
    GameServer server(options("small"));
    ASSERT_TRUE(server.start());
    TestClient client(server.baseUrl());
    client.registerAndLogin();
    const Json before = toJson(server.player());
    server.failNext("stamina_recovery", {Fault::ErrorCode, 1010});
    Json reply = client.send("stamina_recovery", {});
    EXPECT_EQ(reply.get("result").to_str(), "false");
    EXPECT_EQ(reply.get("error").get<double>(), 1010);
    EXPECT_EQ(toJson(server.player()), before);
}

TEST_F(ServerTest, ProtocolErrorsAreNoted)
{
    GameServer server(options("small"));
    ASSERT_TRUE(server.start());
    TestClient client(server.baseUrl());
    client.registerAndLogin();
    ASSERT_TRUE(server.violations().empty());
    struct
    {
        const char *api, *says;
        Object members;
    } cases[] = {{"no_such_thing", "is unknown", {}},
                 {"tutorial_prize", "lacks \"progress\"", {}},
                 {"user_resume", "nobody knows", {{"speed", text(9)}}},
                 {"notification_delete", "wrong type", {{"notification_ids", text(1)}}}};
    size_t count = 0;
    for (const auto& c : cases) {
        client.send(c.api, c.members);
        // Each case must add exactly one violation. ASSERT stops at a wrong count, as back() might
        // then belong to another case.
        ASSERT_EQ(server.violations().size(), ++count) << c.api;
        EXPECT_NE(server.violations().back().find(c.says), std::string::npos) << server.violations().back();
    }
    // A second request while the first still waits for its answer.
    server.failNext("user_resume", {Fault::Delay, 60'000}); // or as long as the server runs
    // A copy has the same session but can be used here while the other thread is busy with
    // `client`.
    TestClient impatient = client;
    std::thread first([&] { client.send("user_resume", {}); });
    // Waits until the server has the first request, or the second could overtake it. The table
    // above ends with notification_delete, so user_resume as the last one received is the delayed
    // request.
    while (server.received().back().api != "user_resume") {
        std::this_thread::yield();
    }
    impatient.send("stamina_recovery", {});
    // Stopping the server ends the delay; a join() before it would wait for the whole of it.
    server.stop();
    first.join();
    ASSERT_EQ(server.violations().size(), count + 1);
    EXPECT_NE(server.violations().back().find("in flight"), std::string::npos);
}

} // namespace
