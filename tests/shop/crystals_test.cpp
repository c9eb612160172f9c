#include "engine/settings.h"
#include "records/purchase.h"
#include "scene/notice.h"
#include "shop/crystal_shop.h"
#include "shop_test.h"

#include <functional>

namespace {

using standin::Store;

constexpr int kPack = 30 + 2; // the second one, with its bonus

class CrystalTest : public ShopTest
{
protected:
    void open()
    {
        tap("Button_clystal");
        ASSERT_TRUE(gameClystalShop::sharedGameClystalShop());
    }
    // Stops short of Button_ok, so a test can still set a fault or the store's behaviour before
    // the purchase really starts.
    void confirmPack()
    {
        open();
        tap("Button_buy");
        tap("Button_30pcs");
    }
    Store& store() { return game.phone().store; }
    // Looks at three things: the crystals in the game, the agreement with the server and the
    // receipts left over. With 100 before and three packs it wants 100 + 3 * 32 = 196; with no
    // packs the sum must be unchanged and no receipt may remain.
    void expectCredited(int packs, int before)
    {
        EXPECT_EQ(crystalAll(), before + packs * kPack);
        expectAgreement();
        EXPECT_TRUE(keptReceipts().empty());
    }
};

TEST_F(CrystalTest, PurchaseIsPaidAndCreditedOnceWhateverTheReplyDoes)
{
    const struct
    {
        const char* api;
        Fault fault;
    } cases[] = {
        {"", {}},
        {"cristal_prebuy", {Fault::LoseRequest}},
        {"cristal_prebuy", {Fault::LoseReply}},
        {"cristal_prebuy", {Fault::ErrorCode, 5000}},
        {"cristal_prebuy", {Fault::Garbage}},
        {"cristal_prebuy", {Fault::EmptyBody}},
        {"cristal_buy", {Fault::LoseRequest}},
        {"cristal_buy", {Fault::LoseReply}},
        {"cristal_buy", {Fault::ErrorCode, 5000}},
        {"cristal_buy", {Fault::CutBody}},
        {"cristal_buy", {Fault::EmptyBody}},
        {"cristal_buy", {Fault::Delay, 300}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(std::string(one.api) + " " + std::to_string(one.fault.kind));
        // Both are read anew for each case, since crystals and payments add up over the whole
        // loop.
        const int before = crystalAll(), paid = store().payments();
        confirmPack();
        if (*one.api) {
            game.server()->failNext(one.api, one.fault);
        }
        // The second tap must not start a second purchase, hence exactly one more payment below.
        tapTwice("Button_ok");
        clearNotices();
        EXPECT_EQ(store().payments(), paid + 1);
        expectCredited(1, before);
        EXPECT_EQ(mynetdata->dialog_count, 0);
    }
}

TEST_F(CrystalTest, PurchaseSurvivesTheEndOfTheGameAtEveryStep)
{
    // Makes a condition that holds once the named request is at the front of the queue, which lets
    // a case stop the game at that very point.
    const auto reaches = [](const char* api) {
        return [api] { return !picoobj.empty() && picoobj.front().api == api; };
    };
    const struct
    {
        const char* when;
        std::function<void()> go;
        int packs;
    } cases[] = {
        {"the pack is confirmed", [] {}, 0},
        {"the store has the money, the game doesn't know yet",
         [&] {
             // The purchase settles while the payment is still open. Then the store is told to
             // pay, and no frame runs before the kill, so only the next start can learn of the
             // money.
             store().setPlayer(Store::PaysLater);
             settle();
             store().setPlayer(Store::Pays);
         },
         1},
        {"the receipt is on its way", [&] { game.until(reaches("cristal_buy")); }, 1},
        {"the server has credited it, its answer is lost",
         [&] {
             // The server handles the request and only its answer is lost. The next start may send
             // the receipt again, and the pack must still count once.
             game.server()->failNext("cristal_buy", {Fault::LoseReply});
             game.until(reaches("cristal_buy"));
             game.frames(1);
         },
         1},
        {"all is done", [&] { settle(); }, 1},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.when);
        const int before = crystalAll();
        confirmPack();
        // Nothing settles here: the step in go decides how far the purchase gets before the game
        // is killed.
        EXPECT_TRUE(game.tap("Button_ok"));
        one.go();
        kill();
        expectCredited(one.packs, before);
    }
}

// Nobody would ask for what is paid there once the game has ended.
TEST_F(CrystalTest, AFullPhoneBuysNothingUntilItHasRoom)
{
    const int before = crystalAll();
    const std::string full = options.dataDir + "/settings.dat.new"; // no file can be written there
    std::filesystem::create_directory(full);
    confirmPack();
    tap("Button_ok");
    // The refusal has to come before the store is asked. A payment that could not be written down
    // would be lost with the end of the game.
    EXPECT_EQ(store().payments(), 0);
    EXPECT_NE(screen().find(noRoomNotice().title), std::string::npos);
    tap("Button_dialog_ok");
    std::filesystem::remove(full);
    confirmPack();
    tap("Button_ok");
    expectCredited(1, before);
}

TEST_F(CrystalTest, AReceiptThatTheServerDoesNotTakeStopsNoStart)
{
    const int before = crystalAll();
    confirmPack();
    EXPECT_TRUE(game.tap("Button_ok"));
    game.until([] { return !picoobj.empty() && picoobj.front().api == "cristal_buy"; });
    startAgain();
    game.server()->failNext("cristal_buy", {Fault::ErrorCode, 4711});
    // Each round lets 11 frames pass. Before the town exists it taps the login button and yields
    // false whatever the tap does, so only a dialog in the town ends the wait.
    ASSERT_TRUE(game.until([this] {
        game.frames(11);
        return gameScene::sharedGameScene() ? mynetdata->dialog_count > 0
                                            : game.tap("Button_Login2") && false;
    }));
    EXPECT_TRUE(game.tap("Button_dialog_cancel"));
    EXPECT_TRUE(standin::enterTown(game));
    // Refusing the receipt did not throw it away: the next start offers it again, and now it is
    // credited.
    kill();
    expectCredited(1, before);
}

TEST_F(CrystalTest, PaymentsThatTakeDaysAreCreditedWhenTheyCome)
{
    const int before = crystalAll();
    store().setPlayer(Store::Cancels);
    confirmPack();
    tap("Button_ok");
    game.frames(200);
    expectCredited(0, before);

    store().setPlayer(Store::PaysLater);
    // Two payments are left open before the game ends and a third after it. While they are open
    // nothing is credited and no receipt exists.
    for (int pack = 0; pack < 2; ++pack) {
        game.frames(200);
        confirmPack();
        tap("Button_ok");
    }
    kill();
    store().setPlayer(Store::PaysLater);
    game.frames(200);
    confirmPack();
    tap("Button_ok");
    game.frames(200);
    expectCredited(0, before);
    store().setPlayer(Store::Pays); // all three at once, and the game ends before any has been answered
    // One frame is enough for the payments to arrive and be written down, but not for an answer
    // from the server. The three receipts then survive the kill and bring 3 * 32 = 96 crystals.
    game.frames(1);
    EXPECT_EQ(keptReceipts().size(), 3u);
    kill();
    expectCredited(3, before);
}

TEST_F(CrystalTest, APurchaseWaitsForTheAccountThatHasPaid)
{
    engine::Settings& settings = engine::settings();
    const std::string buyer = settings.getString("private_user_id");
    const struct
    {
        const char* paid;
        Store::Player player;
        bool buyerKept; // not by older versions
    } cases[] = {{"before the change", Store::Pays, true},
                 {"before the change, long ago", Store::Pays, false},
                 {"after it", Store::PaysLater, true}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.paid);
        const int before = crystalAll();
        store().setPlayer(one.player);
        confirmPack();
        // Where the store pays at once, this refusal leaves a paid receipt behind for the change
        // of account. With PaysLater the payment itself comes only under the other account.
        game.server()->failNext("cristal_buy", {Fault::ErrorCode, 1011});
        tap("Button_ok");
        clearNotices();
        if (!one.buyerKept) {
            // Without this entry the receipt no longer says who bought it, and it must still wait
            // for the right account.
            settings.remove("kakin_buyer_" + std::to_string(settings.getInt("charge_log_id")));
        }
        accountLeaves();
        settings.setString("private_user_id", "another");
        settings.flush();
        kill();
        store().setPlayer(Store::Pays);
        game.frames(200);
        // Under the other account nothing may be sent and no receipt may show. Once the buyer's id
        // is back, the pack is credited to him.
        EXPECT_EQ(sent("cristal_buy"), 0);
        EXPECT_TRUE(keptReceipts().empty());
        engine::settings().setString("private_user_id", buyer);
        engine::settings().flush();
        kill();
        expectCredited(1, before);
    }
}

TEST_F(CrystalTest, ARefusedSecondPurchaseLeavesTheReceiptOfTheFirst)
{
    const int before = crystalAll();
    game.server()->failNext("cristal_buy", {Fault::ErrorCode, 1011});
    confirmPack();
    tap("Button_ok");
    clearNotices();
    EXPECT_EQ(keptReceipts().size(), 1u);
    // The second purchase fails before the store is asked, so the single receipt left below is
    // still the first one, and the next start credits just that pack.
    game.server()->failNext("cristal_prebuy", {Fault::ErrorCode, 2301});
    game.frames(200);
    confirmPack();
    tap("Button_ok");
    clearNotices();
    EXPECT_EQ(keptReceipts().size(), 1u);
    kill();
    expectCredited(1, before);
}

TEST_F(CrystalTest, PiecesBecomeCrystalsOnceWhateverTheReplyDoes)
{
    open();
    tap("Button_info");
    EXPECT_EQ(text("PayClystal_pcs"), std::to_string(booked().cristal) + "個");
    EXPECT_EQ(text("FreeClystal_pcs"), std::to_string(booked().free_cristal) + "個");
    tap("Button_dialog_close");
    tap("Button_convert");
    const Fault faults[] = {
        {Fault::Delay, 50}, {Fault::LoseReply}, {Fault::ErrorCode, 5000}, {Fault::EmptyBody}};
    for (const Fault& fault : faults) {
        SCOPED_TRACE(fault.kind);
        const int crystals = crystalAll(), sets = searchItemVolume(1);
        EXPECT_EQ(game.text("Convert_count").text, std::to_string(sets));
        // Brought down to 1 so that each round converts a single set and the crystals rise by
        // exactly one.
        while (game.text("Convert_count").text != "1") {
            tap("Button_left");
        }
        tap("Button_clystalConvert");
        game.server()->failNext("exchange_cristal", fault);
        tapTwice("Button_ok");
        clearNotices();
        game.tap("Button_dialog_ok"); // what has come of it
        EXPECT_EQ(crystalAll(), crystals + 1);
        EXPECT_EQ(searchItemVolume(5), sets - 1);
        expectAgreement();
    }
    tap("Button_close");
    tap("Button_close");
    EXPECT_FALSE(gameClystalShop::sharedGameClystalShop());
    EXPECT_EQ(mynetdata->dialog_count, 0);
}

TEST_F(CrystalTest, TheBackKeyLeavesOnePageAfterTheOther)
{
    const std::vector<std::vector<const char*>> ways{
        {"Button_info"}, {"Button_buy", "Button_30pcs"}, {"Button_convert", "Button_clystalConvert"}};
    for (const char* shop : {"Button_clystal", "Button_crystal"}) {
        for (const auto& way : ways) {
            SCOPED_TRACE(std::string(shop) + " " + way.back());
            tap(shop);
            for (const char* button : way) {
                tap(button);
            }
            // One press for each page opened and one for the shop itself: a way of two buttons
            // takes three. The shop must still be there before each press and gone after the last.
            for (std::size_t page = 0; page <= way.size(); ++page) {
                EXPECT_TRUE(gameClystalShop::sharedGameClystalShop()) << page;
                game.key("back");
                game.frames(2);
            }
            EXPECT_FALSE(gameClystalShop::sharedGameClystalShop());
        }
        // True only after the first round, which began in the town. The second round starts from
        // the build list, and the back key must not close that list along with the shop.
        if (mydata->scene_mode == SCENE_PLAY) {
            town().button_build_Action(); // its list has a way to the shop, too
            settle();
        }
    }
    EXPECT_EQ(mydata->scene_mode, SCENE_BUILD_LIST);
}

} // namespace
