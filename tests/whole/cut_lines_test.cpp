/*
 * Drives the game from the title into town and through one purchase and one gift, once for each of
 * four moments at which the connection can break. The faults are queued at the server before the
 * first request, so the way into town meets them too. Afterwards the server's player from before
 * the two deeds is compared with the one after them, and the server's list of received requests
 * tells how often each was made and repeated.
 */
#include "net/connection.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"
#include "standin/server/player.h"

#include <gtest/gtest.h>

#include <algorithm>

using standin::Fault;

namespace {

constexpr int kShopRow = 5, kBought = 105, kCoins = 3000; // an item and its price
constexpr int kGiven = 1, kFragments = 0;                 // another and its kind
constexpr const char* kFriend = "20000001";

// An item without a row counts as 0, so a difference comes out right even if the first piece
// creates the row.
int held(const standin::Player& player, int id)
{
    const auto item = std::ranges::find(player.item, id, &standin::Item::item_id);
    return item == player.item.end() ? 0 : item->volume;
}

// A line is kept for the next request, so it may end at any moment of any of them.
TEST(CutLines, LoseNothingAndDoubleNothing)
{
    constexpr const char* kFetched[] = {"config", "get_request_data", "get_master", "master", "resource"};
    constexpr const char* kDone[] = {"register", "login", "user_get", "exchange_item", "item_gift"};
    struct
    {
        const char* when;
        Fault::Kind kind;
        bool applied; // by the server, which then hears the same again
    } const cuts[] = {{"before the next request", Fault::DropLine, false},
                      {"with the request", Fault::DropRequest, false},
                      {"before the reply", Fault::DropReply, true},
                      {"in the reply", Fault::LoseReply, true}};
    for (const auto& cut : cuts) {
        SCOPED_TRACE(cut.when);
        standin::Driver game({.date = "2016-11-01 12:00:00"});
        standin::GameServer& server = *game.server();
        // These only have to be survived; the requests of kDone are counted at the end as well.
        for (const char* request : kFetched) {
            server.failNext(request, {cut.kind});
        }
        for (const char* request : kDone) {
            server.failNext(request, {cut.kind});
        }
        // Title and download tell what has failed, and the player asks again.
        ASSERT_TRUE(game.until([&] {
            game.frames(11);
            for (const char* button : {"Button_Login2", "Button_check", "Button_dialog_ok"}) {
                game.tap(button);
            }
            return gameScene::sharedGameScene() != nullptr;
        }));
        ASSERT_TRUE(standin::enterTown(game));

        // Taken in town, when registering and logging in are over, so the differences below come
        // from the purchase and the gift alone.
        const standin::Player before = server.player();
        const Price price{.coins = kCoins};
        ASSERT_TRUE(gameScene::sharedGameScene()->pays(price));
        game_cont->exchange_item(kShopRow, 1, price);
        connection window;
        window.item_gift(kFriend, kFragments, "", kGiven, 1);
        EXPECT_TRUE(game.until([] { return picoobj.empty() && menu_picoobj.empty(); }));
        // The repeats have to happen without a question to the player.
        EXPECT_EQ(mynetdata->dialog_count, 0);

        const standin::Player after = server.player();
        EXPECT_EQ(after.money, before.money - kCoins);
        EXPECT_EQ(mynetdata->coin, after.money);
        EXPECT_EQ(held(after, kBought), held(before, kBought) + 1);
        EXPECT_EQ(held(after, kGiven), held(before, kGiven) - 1);
        const std::vector<standin::Received> heard = server.received();
        // The flag is compared as a number: with DropReply one repeat of each request is expected,
        // with DropLine none, and either way the request counts once.
        for (const std::string request : kDone) {
            const auto repeated = [&](const auto& one) { return one.repeated && one.api == request; };
            EXPECT_EQ(server.count(request), 1) << request;
            EXPECT_EQ(std::ranges::count_if(heard, repeated), cut.applied) << request;
        }
        standin::leaveTown(game);
    }
}

} // namespace
