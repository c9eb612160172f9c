/*
 * Runs the game server at chosen dates and checks what a new month, a year that starts over or a
 * clock set back does to the town it keeps. Each visit starts a server on one town file, logs the
 * same player in over HTTP and hands server and client to the test. What a later visit finds has
 * therefore come through that file or been worked out since the start. The server reads the time
 * through a callback, so it moves only when a test writes it. The first test needs no server and
 * reads the master tables directly.
 */
#include "client.h"
#include "folders.h"
#include "standin/server/player.h"
#include "standin/server/server.h"
#include "standin/server/world.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <set>
#include <unistd.h>

using namespace standin;

namespace {

// Asks a World with default options for the number behind a date text, so that setting the clock
// and comparing end times rest on one conversion.
std::int64_t at(const std::string& date)
{
    return World(ServerOptions{}).time(date);
}

// A player who comes back: each visit is a run of the server on the same town.
class CalendarTest : public ::testing::Test
{
protected:
    // The process id in the name keeps test processes that run side by side from sharing a town. A
    // file left under the same name is removed first, or the first visit would find an old town
    // instead of founding one.
    CalendarTest() : m_file(::testing::TempDir() + "calendar-" + std::to_string(getpid()) + ".json")
    {
        std::filesystem::remove(m_file);
    }
    ~CalendarTest() override { std::filesystem::remove(m_file); }

    // The first visit registers a player and keeps the login; later ones log in with it and so
    // meet the town that was left behind. A failed start ends only this visit, as the assertion
    // returns from here and not from the test.
    void visit(const std::string& date, const std::function<void(GameServer&, TestClient&)>& play)
    {
        ServerOptions options;
        options.masterDir = BRICKHAVEN_MASTER;
        options.townFile = m_file;
        options.everyMonth = true;
        // Read anew at each call, so play can write now and move the time while the server runs.
        options.now = [this] { return now.load(); };
        // Set before the server exists, so that neither its start nor the login sees the time of
        // the previous visit.
        now = at(date);
        GameServer server(options);
        ASSERT_TRUE(server.start());
        TestClient client(server.baseUrl());
        if (m_uuid.empty()) {
            client.registerAndLogin();
            m_uuid = client.uuid;
            m_secret = client.secret;
        } else {
            client.uuid = m_uuid;
            client.secret = m_secret;
            client.login();
        }
        play(server, client);
        EXPECT_EQ(server.violations(), std::vector<std::string>{});
    }
    static Json town(const GameServer& server) { return toJson(server.player()); }
    // Sends the request that names the running event and returns its id. JSON numbers are read as
    // double, hence the cast.
    static int beginEvent(TestClient& client)
    {
        const Json data = client.send("event_init", {}).get("data");
        return static_cast<int>(data.get("EventInit").get("ActiveEventId").get<double>());
    }
    // The event id sent is a fixed 1, whatever id beginEvent returned; the tests look for the
    // points on the town's current event.
    static void earnPoints(TestClient& client, const char* points)
    {
        client.send("event_collect", {{"event_id", Json("1")},
                                      {"factory_id", Json("1")},
                                      {"event_point", Json(points)},
                                      {"product_volume", Json("3")},
                                      {"item_id", Json("0")},
                                      {"item_volume", Json("0")}});
    }

    // Counts seconds, so a day is 86400. It is atomic because the server answers on another thread
    // while the test waits for the reply.
    std::atomic<int64_t> now{0};

private:
    std::string m_file, m_uuid, m_secret;
};

// Loads the tables around February 2012 and looks at one day each in January, February and March:
// something must be running, and under a different id each month.
TEST_F(CalendarTest, EachMonthHasItsOwn)
{
    struct Table
    {
        const char *name, *id, *start, *end;
    };
    // The raid schedule has no id column here, so only its running is checked and not that its ids
    // differ.
    constexpr Table kTables[] = {
        {"master_event", "event_id", "event_start_at", "event_end_at"},
        {"master_order_mission_event", "order_mission_event_id", "start_at", "end_at"},
        {"master_raid_schedule", nullptr, "raid_start_at", "raid_end_at"},
        {"master_gasha_id", "gasha_id", "gasha_start_at", "gasha_end_at"},
    };
    Master master;
    master.load(BRICKHAVEN_MASTER, monthsAround("2012-02-10 00:00:00"));
    for (const Table& table : kTables) {
        std::set<int> ids;
        for (const char* day : {"2012-01-31 11:00:00", "2012-02-28 11:00:00", "2012-03-01 11:00:00"}) {
            const Row* running = nullptr;
            for (const Row& row : master.table(table.name)) {
                // Dates written year first with fixed width sort as text in the order of time. The
                // start belongs to the span and the end does not.
                if (row.text(table.start) <= day && day < row.text(table.end)) {
                    running = &row;
                }
            }
            // Only the event table may be idle, and only on the January day: "2012-01-31 11:00:00"
            // sorts before "2012-02", the other two days after it.
            const bool rests = table.name == std::string("master_event") && std::string(day) < "2012-02";
            ASSERT_EQ(running != nullptr, !rests) << table.name << " " << day;
            if (running && table.id) {
                // The insertion fails for an id that is already in the set, which would mean two
                // months share one entry.
                EXPECT_TRUE(ids.insert(running->number(table.id)).second) << table.name << " " << day;
            }
        }
    }
    for (const Row& offer : master.table("master_object_shop")) {
        // Any date within 2005 sorts after the bare "2005", so the latest start that passes lies
        // in 2004.
        EXPECT_LT(offer.text("sell_start_at"), "2005") << "a first start may lead that far back";
    }
    for (const Row& event : master.table("master_event")) {
        EXPECT_TRUE(master.find("master_event_object_grade", "event_id", event.number("event_id")));
    }
}

// Wherever in the month the visit falls, the term ends at the first instant of the next one.
// October is tried an hour before its end, and December must carry over into 2013.
TEST_F(CalendarTest, RankingsRunToTheMonthsEnd)
{
    constexpr const char* kCases[][2] = {{"2012-02-01 00:00:00", "2012-03-01 00:00:00"},
                                         {"2012-10-31 23:00:00", "2012-11-01 00:00:00"},
                                         {"2012-12-15 12:00:00", "2013-01-01 00:00:00"}};
    for (const auto& [date, end] : kCases) {
        visit(date, [end](GameServer&, TestClient& client) {
            const Json data =
                client.send("good_ranking", {{"page", Json("0")}, {"count", Json("100")}}).get("data");
            EXPECT_EQ(data.get("RankingSetting").get("ranking_term_at").get<std::string>(), end);
        });
    }
}

// Adds up the points of all relations on three dates. The sum a new town starts with must still
// stand on February 29, the last day of that leap year, and be zero a day later.
TEST_F(CalendarTest, FriendPointsBeginAnewEachMonth)
{
    const auto pointsOn = [this](const std::string& date) {
        int sum = 0;
        visit(date, [&sum](const GameServer& server, TestClient&) {
            for (const Relation& relation : server.player().relations) {
                sum += relation.friendship_point;
            }
        });
        return sum;
    };
    const int given = pointsOn("2012-02-10 12:00:00");
    EXPECT_GT(given, 0);
    EXPECT_EQ(pointsOn("2012-02-29 12:00:00"), given);
    EXPECT_EQ(pointsOn("2012-03-01 12:00:00"), 0);
}

// The game's date is today's, whole years ago, but never later than the service's last day.
TEST_F(CalendarTest, WhatRunsGoesOnWhenTheYearStartsOver)
{
    // Orders are asked for before the event, so both visits set the same things going in the same
    // order.
    const auto play = [](TestClient& client) {
        client.send("order/mission/get", {});
        return beginEvent(client);
    };
    int last = 0;
    visit("2017-01-10 12:00:00", [&](GameServer&, TestClient& client) {
        last = play(client);
        earnPoints(client, "50");
    });
    // By the calendar this is one day after the first visit, though the year is one less. The
    // event has a lower id than before, yet the 50 points stay.
    visit("2016-01-11 12:00:00", [&](GameServer& server, TestClient& client) {
        EXPECT_LT(play(client), last);
        EXPECT_EQ(town(server).get("event").get("event_point").get<double>(), 50);
        // The end is dated in the year now shown, 18 days after this visit, and not in 2017 where
        // the event began.
        EXPECT_EQ(town(server).get("event").get("ends").get<double>(), double(at("2016-01-29 12:00:00")));
    });
}

TEST_F(CalendarTest, AnEventEndsWithItsResult)
{
    int first = 0;
    visit("2012-02-10 12:00:00", [&](GameServer&, TestClient& client) {
        first = beginEvent(client);
        earnPoints(client, "50000");
    });
    // The result must be there right after the login, before anything asks for the March event.
    visit("2012-03-21 12:00:00", [&](GameServer& server, TestClient& client) {
        const Json result = town(server).get("event_results").get(0);
        EXPECT_EQ(result.get("event_id").get<double>(), first);
        EXPECT_EQ(result.get("ranking").get<double>(), 1);
        // Counts the results the server reports for a player: one for the player who took part,
        // none for the first friend.
        const auto resultsOf = [&client](const std::string& player) {
            return client.send("event_result", {{"disp_user_id", Json(player)}})
                .get("data")
                .get("EVENT_RESULT")
                .get<Array>()
                .size();
        };
        EXPECT_EQ(resultsOf(server.player().disp_user_id), 1u);
        EXPECT_EQ(resultsOf(server.player().relations.front().disp_user_id), 0u);
        const Array presents = town(server).get("presents").get<Array>();
        // Exactly one, so the reward for the rank is neither lost nor given twice.
        EXPECT_EQ(std::count_if(presents.begin(), presents.end(),
                                [](const Json& present) {
                                    return present.get("reason_id").get<double>() == double(kReasonEventRank);
                                }),
                  1);
        EXPECT_NE(client.get("/webview/important/?lang=en").find("February Lantern Fair"), std::string::npos);
        EXPECT_NE(client.get("/webview/event/?lang=en").find("March Lantern Fair"), std::string::npos);
        // Asked for last, because the checks above are about the event that ended. The new one has
        // the next id and starts without points.
        EXPECT_EQ(beginEvent(client), first + 1);
        EXPECT_EQ(town(server).get("event").get("event_point").get<double>(), 0);
    });
}

// A factory level needs both enough hires and enough days. Hiring ahead is allowed, and the levels
// follow as the days pass.
TEST_F(CalendarTest, HiresCountOnceTheFactoryMayRise)
{
    const auto status = [](TestClient& client, const char* member) {
        const Json data = client.send("event_count", {{"disp_user_id", Json("")}}).get("data");
        return data.get(member).get<double>();
    };
    visit("2012-02-01 12:00:00", [&](GameServer&, TestClient& client) {
        beginEvent(client);
        // Seven hires are more than level 3 needs, but no time passes in the loop, so none of them
        // may raise the level.
        for (int hires = 1; hires <= 7; ++hires) { // 3 for level 2 after a day, 6 for level 3 after three
            const Json data =
                client.send("event_character", {{"event_id", Json("1")}, {"disp_user_id", Json("")}})
                    .get("data");
            EXPECT_EQ(data.get("upgrade").get<double>(), 0) << hires;
        }
        EXPECT_EQ(status(client, "factory_level"), 1);
    });
    visit("2012-02-02 12:00:00", [&](GameServer& server, TestClient& client) {
        EXPECT_EQ(server.player().event.factory_lv, 2) << "the login brings it";
        // Kept before the clock moves, to show below that the next level also raises the product's
        // volume.
        const int volume = server.player().event.factory.front().product1_volume;
        // Exactly three days after the event began. The level rises within the running server,
        // without another login.
        now = at("2012-02-04 12:00:00");
        EXPECT_EQ(status(client, "factory_level"), 3);
        EXPECT_GT(server.player().event.factory.front().product1_volume, volume);
    });
}

TEST_F(CalendarTest, BetweenTwoEventsTheirPageTellsOfWhatGoesOn)
{
    const struct
    {
        const char* date;
        bool hasOrders; // they begin when the game asks for them
        const char* text;
    } cases[] = {{"2012-03-31 11:00:00", false, "Complete a raid"},
                 {"2012-03-31 11:10:00", true, "Fill an order"},
                 {"2012-03-31 13:00:00", true, "Complete a raid"}};
    for (const auto& [date, hasOrders, text] : cases) {
        // All three visits use one town within two hours, so a later case also finds what the
        // earlier ones began.
        visit(date, [hasOrders = hasOrders, text = text](GameServer&, TestClient& client) {
            if (hasOrders) {
                client.send("order/mission/get", {});
            }
            const std::string page = client.get("/webview/event/?lang=en");
            EXPECT_NE(page.find(text), std::string::npos) << page;
            // Searched as one text with its line break, so the April fair must come directly under
            // the heading and not just somewhere on the page.
            EXPECT_NE(page.find("<p>Events</p>\n<p>The April Lantern Fair begins"), std::string::npos)
                << page;
        });
    }
}

TEST_F(CalendarTest, GiftsAndTradesGoAfterAWeek)
{
    double red = 0;
    const auto redOf = [](const GameServer& server) {
        // The copy needs a name: the loop walks an array inside it, which a temporary would take
        // with it.
        const Json all = town(server);
        for (const Json& item : all.get("item").get<Array>()) {
            if (item.get("item_id").get<double>() == 1) {
                return item.get("volume").get<double>();
            }
        }
        return 0.0;
    };
    visit("2012-02-10 12:00:00", [&](GameServer& server, TestClient& client) {
        red = redOf(server);
        EXPECT_FALSE(town(server).get("gifts").get<Array>().empty());
        client.send("item_exchange_offer", {{"disp_user_id", Json("20000004")}, // who declines
                                            {"gift_type", Json("0")},
                                            {"message", Json("")},
                                            {"item_id", Json("1")},
                                            {"item_volume", Json("2")}});
        now += 120;
        client.send("notification_get", {{"latest_notification_id", Json("0")}});
        const int offered = server.player().trades.front().trade_id; // by a friend, who never closes the deal
        client.send("item_exchange_reply", {{"trade_id", Json(std::to_string(offered))},
                                            {"trade_status", Json("confirm")},
                                            {"item_id", Json("1")},
                                            {"item_volume", Json("1")},
                                            {"message", Json("")}});
        // Two were offered and one was given in the answer, which makes the 3 missing below. After
        // nine days both have lapsed, but a running game does not get them back yet.
        now += 9 * 86400;
        client.send("user_get", {{"map_id", Json("0")}});
        EXPECT_EQ(redOf(server), red - 3) << "the game has loaded its items already";
    });
    // The new login brings back the 2 and the 1, so the volume is what it was at first. Gifts and
    // trades still listed must all lapse later than now.
    visit("2012-02-20 12:00:00", [&](GameServer& server, TestClient& client) {
        client.send("user_get", {{"map_id", Json("0")}});
        EXPECT_EQ(redOf(server), red) << "what came back unopened, and what he had answered with";
        const Json all = town(server);
        for (const Json& gift : all.get("gifts").get<Array>()) {
            EXPECT_GT(gift.get("gift_retention").to_str(), "2012-02-20 12:00:00");
        }
        for (const Json& trade : all.get("trades").get<Array>()) {
            EXPECT_GT(trade.get("send_retention_at").to_str(), "2012-02-20 12:00:00");
        }
    });
}

// The town is founded in 2016 and then visited ten years earlier. No building in the first city
// may carry a date still to come, or it would have to wait for years.
TEST_F(CalendarTest, AClockSetBackDelaysNothing)
{
    visit("2016-12-01 12:00:00", [](GameServer&, TestClient&) {});
    visit("2006-12-26 12:00:00", [&](GameServer& server, TestClient&) {
        const Json all = town(server);
        for (const Json& building : all.get("cities").get(0).get("buildings").get<Array>()) {
            EXPECT_LT(building.get("buiid_at").to_str(), "2006-12-26 12:00:00");
        }
    });
}

} // namespace
