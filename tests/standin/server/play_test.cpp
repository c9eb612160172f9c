/*
 * Plays one town through the server's calls and checks what they leave behind. Each test has its
 * own server and a newly registered player; requests go through the client, and results are read
 * either from the reply or from a JSON copy of the server's player. The clock stands still unless
 * a test moves it, so waiting for recovery, answers or deadlines is a plain addition. After each
 * test the server must have no violations to report.
 */
#include "client.h"
#include "folders.h"
#include "standin/server/player.h"
#include "standin/server/server.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace standin;

namespace {

// A town that is played for a while: what the player does changes what the server keeps.
class PlayTest : public ::testing::Test
{
protected:
    // The options are put together in a lambda called on the spot, because the server needs them
    // when it is constructed. It must be started before the client can register.
    PlayTest()
        : server([this] {
              ServerOptions options;
              options.masterDir = BRICKHAVEN_MASTER;
              options.now = [this] { return now.load(); };
              return options;
          }())
    {
        server.start();
        client = std::make_unique<TestClient>(server.baseUrl());
        client->registerAndLogin();
    }
    // The members still exist while the destructor's body runs, so this covers everything the test
    // has done.
    ~PlayTest() override { EXPECT_EQ(server.violations(), std::vector<std::string>{}); }

    // Sends each value as text, except that one beginning with a bracket is parsed first: "0"
    // stays a string, "[12]" becomes an array. Only the data part of the reply comes back, or null
    // if there was no readable reply. Tests that need result, error or user_stamina use the client
    // directly.
    Json call(const std::string& api, std::initializer_list<std::pair<const char*, std::string>> members)
    {
        Object object;
        for (const auto& [name, value] : members) {
            Json json(value);
            if (value.starts_with('[')) {
                picojson::parse(json, value);
            }
            object[name] = json;
        }
        Json reply = client->send(api, object);
        return reply.is<Object>() ? Json(reply.get("data")) : Json();
    }

    // A copy of the moment; a test has to call it again to see what a later request changed.
    Json town() const { return toJson(server.player()); }
    double number(const std::string& member) const { return town().get(member).get<double>(); }
    // An item without a row counts as 0, so a first reward can be compared like any other.
    double item(int id) const
    {
        // Held by name because the loop below refers to an array inside it.
        Json all = town();
        for (const Json& row : all.get("item").get<Array>()) {
            if (row.get("item_id").get<double>() == id) {
                return row.get("volume").get<double>();
            }
        }
        return 0;
    }
    size_t presents() const { return town().get("presents").get<Array>().size(); }
    // Looks only at what stands in the first city. Null means that the building is not there, for
    // example because it is in storage.
    Json building(double id) const
    {
        Json all = town();
        for (const Json& row : all.get("cities").get(0).get("buildings").get<Array>()) {
            if (row.get("instance_id").get<double>() == id) {
                return row;
            }
        }
        return {};
    }
    // Builds a single house and returns its id as text for the calls that follow. The cast to int
    // matters: a double of 12 would be written as "12.000000".
    std::string buildHouse(int x, int y)
    {
        std::string at = R"([{"x":")" + std::to_string(x) + R"(","y":")" + std::to_string(y) +
                         R"(","object_direction":"1"}])";
        Json ids = call("user_build_object2", {{"map_id", "0"},
                                               {"object_shop_display_id", "1"},
                                               {"object_design_id", "1"},
                                               {"object_direction", "0"},
                                               {"locations", at},
                                               {"flg_energy", "1"},
                                               {"shop_type", "1"}})
                       .get("user_object_id");
        return std::to_string(static_cast<int>(ids.get(0).get<double>()));
    }

    // Declared before the server, whose clock reads it: members are built in this order and
    // destroyed in reverse, so it outlives the server.
    std::atomic<int64_t> now{1'481'000'000}; // event, raids and orders are under way
    GameServer server;
    std::unique_ptr<TestClient> client;
};

// Follows one house through its whole life. Each step relies on the one before, and the same id
// must stay valid from the map into storage.
TEST_F(PlayTest, HouseIsBuiltMovedStoredAndSold)
{
    double coins = number("money");
    std::string id = buildHouse(30, 20);
    EXPECT_LT(number("money"), coins);
    EXPECT_EQ(building(std::stod(id)).get("x").get<double>(), 30);

    call("user_build_design2", {{"map_id", "0"},
                                {"layout_object_data", R"([{"user_object_id":")" + id +
                                                           R"(","object_direction":"0","object_x":"28",)"
                                                           R"("object_y":"21","flg_energy":"1"}])"}});
    EXPECT_EQ(building(std::stod(id)).get("x").get<double>(), 28);

    call("user_build_upgrade", {{"user_object_id", id}, {"object_grade", "2"}});
    EXPECT_EQ(building(std::stod(id)).get("grade").get<double>(), 2);

    call("storage_in", {{"user_object_id", id}});
    EXPECT_FALSE(building(std::stod(id)).is<Object>());
    // Read again after the upgrade, so that the comparison below measures the sale alone.
    coins = number("money");
    call("user_build_sell", {{"user_object_ids", "[" + id + "]"}});
    EXPECT_GT(number("money"), coins);
    EXPECT_TRUE(town().get("storage").get<Array>().empty());
}

// The client reports what it collected, and the server has to book the coins, the dropped item and
// the timers from one entry.
TEST_F(PlayTest, CollectedCoinsDropsAndTimersAreKept)
{
    std::string id = buildHouse(30, 20);
    double coins = number("money"), tickets = item(101);
    call("collect", {{"log_id", "0"},
                     {"collect_data", R"([{"user_object_id":")" + id +
                                          R"(","coin":"25","drop_type":"item","reward_item_id":"101",)"
                                          R"("reward_item_volume":"1","clean_at":"2016-12-06 14:00:00",)"
                                          R"("repair_at":"2016-12-06 14:00:00","flg_repair":"1",)"
                                          R"("collection_at":"2016-12-06%2015:00:00"}])"}});
    EXPECT_EQ(number("money"), coins + 25);
    EXPECT_EQ(item(101), tickets + 1);
    // The time was sent with %20 for its space and must be kept decoded.
    EXPECT_EQ(building(std::stod(id)).get("collection_time").to_str(), "2016-12-06 15:00:00");
    EXPECT_EQ(building(std::stod(id)).get("flg_repair").get<double>(), 1);
}

// Recovery counts whole periods and carries the rest over. If a period were 100 seconds, 305 would
// pass: 3 points come back and the next is 95 seconds away.
TEST_F(PlayTest, StaminaComesBackWithTime)
{
    // Starts low, so that three more points have room below the limit.
    server.setPlayerNumber("stamina", 10);
    // The stamina stands beside data in the reply, where call would drop it.
    auto stamina = [&] { return client->send("user_resume", {}).get("user_stamina"); };
    Json before = stamina();
    double period = before.get("recovery_stamina_second").get<double>();
    now += static_cast<int64_t>(period * 3 + 5);
    Json after = stamina();
    EXPECT_EQ(after.get("user_stamina").get<double>(), before.get("user_stamina").get<double>() + 3);
    EXPECT_EQ(after.get("recovery_stamina_second_next").get<double>(), period - 5);
    now -= 1'000'000; // a clock set back takes nothing away
    EXPECT_EQ(stamina().get("user_stamina").get<double>(), after.get("user_stamina").get<double>());
}

// One large update must climb several levels at once, not just one, and bring a present for at
// least two of them.
TEST_F(PlayTest, GrowingTownRisesThroughItsLevels)
{
    double level = number("city_lv");
    size_t before = presents();
    Json reply =
        call("satisfaction_update",
             {{"satisfaction", "100000"}, {"main", ""}, {"sub", ""}, {"satisfaction_overflow", "0"}});
    EXPECT_GT(reply.get("city_lv").get<double>(), level + 1);
    EXPECT_GE(presents(), before + 2);
    reply = call("satisfaction_update",
                 {{"satisfaction", "1"}, {"main", ""}, {"sub", ""}, {"satisfaction_overflow", "0"}});
    EXPECT_GT(reply.get("city_lv").get<double>(), level + 1); // a level once reached stays
}

// The award supplies a present to open. Opening takes exactly that one off the list, and a second
// try with the same id must be refused.
TEST_F(PlayTest, PresentIsReceivedOnce)
{
    call("award_clear", {{"award_id", "4"}, {"achievement_value", "100000"}});
    Json list = call("present_list", {}).get("PresentList");
    ASSERT_FALSE(list.get<Array>().empty());
    std::string id = std::to_string(static_cast<int>(list.get(0).get("present_id").get<double>()));
    size_t count = presents();
    call("present_unseal", {{"log_id", "0"}, {"present_num_id", id}});
    EXPECT_EQ(presents(), count - 1);
    // Sent through the client because call does not pass on the result member.
    EXPECT_EQ(client->send("present_unseal", {{"log_id", Json("0")}, {"present_num_id", Json(id)}})
                  .get("result")
                  .to_str(),
              "false");
}

// A roll of 0 does not finish the raid, while two of 9 do. The finished raid then counts one panel
// as open.
TEST_F(PlayTest, RaidIsWonAndOpensAPanel)
{
    call("raid_start", {{"raid_id", "1"}, {"map_id", "0"}});
    EXPECT_EQ(call("raid", {{"point", "0"}, {"rarity", "0"}}).get("RaidComplete").get<double>(), 0);
    call("raid", {{"point", "9"}, {"rarity", "0"}});
    EXPECT_EQ(call("raid", {{"point", "9"}, {"rarity", "1"}}).get("RaidComplete").get<double>(), 1);
    Json panels = call("raid_end", {}).get("UserPanelData");
    EXPECT_EQ(panels.get(0).get("panel_count").get<double>(), 1);

    // A second raid is left for a day. Even a roll of 9 then comes too late and reports failure.
    call("raid_start", {{"raid_id", "1"}, {"map_id", "0"}});
    now += 86400;
    EXPECT_EQ(call("raid", {{"point", "9"}, {"rarity", "0"}}).get("raid_failed").get<double>(), 1);
}

// Windows ask for the whole player, too, and read no boards from it.
TEST_F(PlayTest, NewBoardsComeWithTheNewsAndNotBefore)
{
    server.setPlayerNumber("free_cristal", 100);
    // Opens all six panels, 0 to 5, of both boards, so that new boards are due.
    for (const char* board : {"1", "2"}) {
        for (const char* panel : {"0", "1", "2", "3", "4", "5"}) {
            call("raid_panel_open", {{"board_id", board}, {"panel_index", panel}, {"user_raid_id", "0"}});
        }
    }
    const auto first = [](const Json& data) {
        return data.get("UserPanelData").get(0).get("board_id").get<double>();
    };
    // The order of the two calls is the point: the whole player is asked for first and must still
    // show board 1, without using up the news that brings board 3.
    now += 3600;
    EXPECT_EQ(first(call("user_get", {{"map_id", "0"}})), 1);
    EXPECT_EQ(first(call("notification_get", {{"latest_notification_id", "0"}})), 3);
}

// The count of steps goes up to 3 and stays there on a further call. Completing twice must add
// only one site.
TEST_F(PlayTest, SiteOpensAfterItsSteps)
{
    size_t sites = town().get("city_site").get<Array>().size();
    for (int step : {0, 1, 2, 3, 3}) {
        EXPECT_EQ(call("unlock_site_step", {{"site_unlock_id", "1"}}).get("step_count").get<double>(), step);
    }
    call("unlock_site_complete", {{"site_unlock_id", "1"}});
    call("unlock_site_complete", {{"site_unlock_id", "1"}});
    EXPECT_EQ(town().get("city_site").get<Array>().size(), sites + 1);
}

// The offered items leave at once. Two minutes later the friend has answered, and the trade waits
// for the player's last word.
TEST_F(PlayTest, FriendAnswersATrade)
{
    double red = item(1);
    call("item_exchange_offer", {{"disp_user_id", "20000001"},
                                 {"gift_type", "0"},
                                 {"message", ""},
                                 {"item_id", "1"},
                                 {"item_volume", "2"}});
    EXPECT_EQ(item(1), red - 2);
    now += 120;
    call("notification_get", {{"latest_notification_id", "0"}});
    Json trade = call("trade_list", {}).get("TradeList").get("ToList").get(0);
    ASSERT_EQ(trade.get("trade_status").to_str(), "confirm");
    const auto answer = [&](const char* status) {
        const std::string id = std::to_string(static_cast<int>(trade.get("trade_id").get<double>()));
        return client->send("item_exchange_reply", {{"trade_id", Json(id)},
                                                    {"trade_status", Json(status)},
                                                    {"item_id", Json("1")},
                                                    {"item_volume", Json("1")},
                                                    {"message", Json("")}});
    };
    // With the friend's answer in, these replies are out of turn and must all be refused with the
    // same error; only "done" closes the trade.
    for (const char* notOurTurn : {"confirm", "fail", "stop"}) {
        EXPECT_EQ(answer(notOurTurn).get("error").get<double>(), 1250) << notOurTurn;
    }
    int theirs = std::stoi(trade.get("exchange_item_id").to_str());
    // Read after the refused replies, so that the gain of 2 can come only from closing the trade.
    double before = item(theirs);
    answer("done");
    EXPECT_EQ(item(theirs), before + 2);
}

TEST_F(PlayTest, OthersAnswerInTheirOwnWays)
{
    // Moves the clock and then asks for news, since others' answers show only once the server is
    // asked again.
    const auto later = [this](int64_t seconds) {
        now += seconds;
        return call("notification_get", {{"latest_notification_id", "0"}}).get("NotificationData");
    };
    // Counts the rows whose second column is the given code. The first row holds the column names
    // and matches none of the codes.
    const auto reports = [](const Json& table, const std::string& code) {
        const Array& rows = table.get<Array>();
        return std::count_if(rows.begin(), rows.end(),
                             [&](const Json& row) { return row.get(1).to_str() == code; });
    };
    // Returns "none" when there is no relation at all, which keeps that case apart from one with
    // an empty status.
    const auto relation = [this](const std::string& id) {
        const Json all = town();
        for (const Json& row : all.get("relations").get<Array>()) {
            if (row.get("disp_user_id").to_str() == id) {
                return row.get("status").to_str();
            }
        }
        return std::string("none");
    };
    // Friendship: most agree, some don't.
    call("friend_offer", {{"disp_user_id", "20000009"}});
    call("friend_offer", {{"disp_user_id", "20000012"}});
    // A trade that is declined brings everything back in a parcel.
    const double red = item(1);
    call("item_exchange_offer", {{"disp_user_id", "20000004"},
                                 {"gift_type", "0"},
                                 {"message", ""},
                                 {"item_id", "1"},
                                 {"item_volume", "2"}});
    // A gift can be taken back until it is opened.
    call("item_gift", {{"disp_user_id", "20000001"},
                       {"gift_type", "0"},
                       {"gift_comment", ""},
                       {"item_id", "2"},
                       {"item_volume", "1"}});
    call("bbs_write", {{"message", "Hello?"}});
    // Counted after the player's own post, so one more means that somebody replied.
    const size_t posts = town().get("posts").get<Array>().size();
    Json news = later(120);
    EXPECT_EQ(relation("20000009"), "Agree");
    EXPECT_EQ(relation("20000012"), "");
    EXPECT_EQ(reports(news, "friend_accept"), 1);
    // Within the first two minutes nobody has started anything unasked; the news holds only
    // answers.
    EXPECT_EQ(reports(news, "trade_offer"), 0);
    EXPECT_EQ(reports(news, "gift_send"), 0);
    ASSERT_EQ(reports(news, "trade_fail"), 1);
    EXPECT_EQ(town().get("posts").get<Array>().size(), posts + 1);
    // The parcel from the declined trade is the newest, so it stands last. The gift above was of
    // item 2 and does not disturb the count of item 1.
    const Json parcel = call("gift_list", {}).get("GiftList").get("FromList").get<Array>().back();
    call("gift_unseal", {{"user_gift_num", parcel.get("gift_id").serialize()}});
    EXPECT_EQ(item(1), red);

    // And they don't wait to be asked.
    const size_t before = news.get<Array>().size();
    // Asks every hour for half a day. Only the last reply is measured, so the reports have to add
    // up there, to more than ten beyond the first.
    for (int hour = 0; hour < 12; ++hour) {
        news = later(3600);
    }
    EXPECT_GT(news.get<Array>().size(), before + 10);
}

// The server learns of the five hours only when it is asked again, yet it must date each report to
// when it happened and list them in that order.
TEST_F(PlayTest, ReportsStandInTheOrderOfWhatHappened)
{
    const int64_t offered = now;
    const auto look = [this] {
        return call("notification_get", {{"latest_notification_id", "0"}}).get("NotificationData");
    };
    look();
    call("item_exchange_offer", {{"disp_user_id", "20000001"},
                                 {"gift_type", "0"},
                                 {"message", ""},
                                 {"item_id", "1"},
                                 {"item_volume", "1"}});
    now += 5 * 3600;
    const Json news = look();
    const Array& rows = news.get<Array>();
    const Array& names = rows.front().get<Array>();
    // Finds a column's place by its name in the first row, so the test does not depend on the
    // order of columns.
    const auto column = [&](const char* name) {
        return size_t(std::ranges::find(names, name, &Json::to_str) - names.begin());
    };
    const size_t code = column("notice_code"), at = column("notification_at");
    double last = 0, answered = 0;
    // Starts at 1 to pass over the row of names. The times may be equal but must not fall, and the
    // time of the trade's answer is kept on the way.
    for (size_t i = 1; i < rows.size(); ++i) {
        const double time = rows[i].get(at).get<double>();
        EXPECT_GE(time, last) << rows[i].serialize();
        last = time;
        answered = rows[i].get(code).to_str() == "trade_confirm" ? time : answered;
    }
    // The friend answered a minute after the offer, although nobody asked for five hours.
    EXPECT_EQ(answered, offered + 60);
    // Something must have happened after the answer, or the order would hardly be tested.
    EXPECT_GT(last, answered);
}

// Looks on both sides of the limit: after 29 days the present is still listed, after 31 it is
// gone.
TEST_F(PlayTest, PresentsOfTheServiceAreKeptForThirtyDays)
{
    const auto presents = [this] {
        return call("admin_present_list", {}).get("AdminPresentList").get<Array>().size();
    };
    now += 29 * 86400;
    EXPECT_EQ(presents(), 1u);
    now += 2 * 86400;
    EXPECT_EQ(presents(), 0u);
}

// A value of 600 passes silver at 500 but not gold, so the player's row must show one silver and
// no gold; bronze need only be above zero.
TEST_F(PlayTest, TrophiesStandBesideTheOwnRank)
{
    call("award_clear", {{"award_id", "4"}, {"achievement_value", "600"}}); // silver: 500
    const Json table = call("ranking_list", {{"page", "0"}, {"count", "100"}}).get("RankingList");
    const Array &rows = table.get<Array>(), &names = rows.front().get<Array>();
    const auto column = [&](const std::string& name) {
        return size_t(std::ranges::find(names, name, &Json::to_str) - names.begin());
    };
    const std::string own = town().get("disp_user_id").to_str();
    // The row of names is searched too, but its entry is the column's name and never equals the
    // player's id.
    const auto row = std::ranges::find_if(
        rows, [&](const Json& each) { return each.get(column("disp_user_id")).to_str() == own; });
    ASSERT_NE(row, rows.end());
    EXPECT_GT(row->get(column("bronze_count")).get<double>(), 0);
    EXPECT_EQ(row->get(column("silver_count")).get<double>(), 1);
    EXPECT_EQ(row->get(column("gold_count")).get<double>(), 0);
}

// Takes in one player after another until the server refuses, so the test need not know how long
// the list may be.
TEST_F(PlayTest, AFullFriendListTakesNobodyIn)
{
    const auto friends = [this] { return call("friend_list", {}).get("FriendList").get<Array>().size(); };
    // Begins as an empty object because the loop asks for a member before the first reply is
    // there.
    Json answer{Object()};
    for (int id = 20000001; id < 20000100 && !answer.contains("error"); ++id) {
        answer = client->send("friend_reply", Object{{"disp_user_id", Json(std::to_string(id))}});
    }
    // Makes sure that the loop ended with a refusal and not because it ran out of ids.
    ASSERT_TRUE(answer.contains("error"));
    EXPECT_EQ(answer.get("error").get<double>(), 1204);
    const size_t full = friends();
    // Another attempt on the full list must leave its length as it is.
    client->send("friend_reply", Object{{"disp_user_id", Json("20000099")}});
    EXPECT_EQ(friends(), full);
}

} // namespace
