/*
 * Draws prizes at the machine, with crystals or tickets, and checks that each draw is paid once
 * and its prizes land in the present box. A tap on a draw button opens the confirmation,
 * Button_gacha there sends exec_gasha, and the result shows one card for each prize. give sets the
 * player's money on both sides before a draw, and agree compares both sides after it. Some tests
 * hand prizes straight to the popups, without the server, to reach cases a normal draw would
 * rarely give.
 */
#include "shop/gacha_confirm.h"
#include "shop/gacha_loading.h"
#include "shop/gacha_main.h"
#include "shop/gacha_result.h"
#include "shop_test.h"

#include "engine/director.h"

namespace {

constexpr int kTicket = 101;

// The player stands before the machine, with money for some draws.
class GachaTest : public ShopTest
{
protected:
    void SetUp() override
    {
        enter();
        give(300, 30);
        open();
    }
    // Sets totals, it does not add. The paid crystals stay as they are and the free ones make up
    // the rest: with 20 paid, give(300, 30) makes 280 free. Tickets in the game change by the
    // difference, so 30 become 10 by adding -20. Server and game must change together, or agree
    // would fail later.
    void give(int crystals, int tickets)
    {
        const int paid = booked().cristal;
        game.server()->setPlayerNumber("free_cristal", crystals - paid);
        game.server()->setPlayerNumber("item_101", tickets);
        mynetdata->free_cristal = crystals - mynetdata->cristal;
        searchItemVolumeAdd(kTicket, tickets - searchItemVolume(kTicket));
    }
    void open()
    {
        gameScene::sharedGameScene()->button_gasha_Action();
        settle();
        ASSERT_TRUE(gachaMain::sharedgachaMain());
    }
    void agree()
    {
        expectAgreement();
        EXPECT_EQ(searchItemVolume(kTicket), bookedItem(kTicket));
    }
    int prizesInBox()
    {
        constexpr int kFromGacha = 10;
        return int(std::ranges::count(booked().presents, kFromGacha, &standin::Present::reason_id));
    }
    // Tries detail_btn0, detail_btn1 and so on until a name is missing, so the cards must be
    // numbered without a gap.
    int cards()
    {
        int count = 0;
        while (game.find("detail_btn" + std::to_string(count))) {
            ++count;
        }
        return count;
    }
    void closeResult()
    {
        // Button_ticket belongs to the result and Button_single_ticket to the machine behind it,
        // so the pair shows that only the result has closed.
        tap("Button_ok");
        EXPECT_FALSE(game.find("Button_ticket"));
        EXPECT_TRUE(game.find("Button_single_ticket"));
    }
};

TEST_F(GachaTest, DrawsArePaidOnceAndGoToThePresentBox)
{
    const struct
    {
        const char *first, *again;
        int prizes, crystals, tickets; // of both draws
    } cases[] = {{"Button_single_crystal", "Button_crystal", 1, 10, 0},
                 {"Button_single_crystal", "Button_ticket", 1, 5, 1},
                 {"Button_ren_ticket", "Button_crystal", 11, 50, 10},
                 {"Button_ren_crystal", "Button_ticket", 11, 50, 10}};
    for (const auto& one : cases) {
        SCOPED_TRACE(std::string(one.first) + " " + one.again);
        // The sums cover both draws of the case. In the last one, 50 crystals pay the first eleven
        // prizes and 10 tickets the next eleven, so both end at 0 and the box gains 22.
        give(one.crystals, one.tickets); // just enough
        game.frames(2);
        game.server()->clearReceived();
        const int before = prizesInBox();
        for (const char* button : {one.first, one.again}) {
            tap(button);
            // A double tap must count as one draw; exec_gasha is sent twice below because there
            // are two draws.
            tapTwice("Button_gacha");
            tap("Button_skip");
            EXPECT_TRUE(game.until([&] { return cards() == one.prizes; }));
            game.frames(30);
        }
        EXPECT_EQ(sent("exec_gasha"), 2);
        EXPECT_EQ(prizesInBox(), before + 2 * one.prizes);
        EXPECT_EQ(crystalAll(), 0);
        EXPECT_EQ(searchItemVolume(kTicket), 0);
        agree();
        closeResult();
    }
    mynetdata->gasha_id = 2; // the rarest come more often
    tap("Button_detal");
    EXPECT_EQ(text("parcent_1") + " " + text("res_1"), "3% 5%");
    tap("Button_ok");
    tap("Button_close");
    EXPECT_TRUE(gameScene::sharedGameScene()->takesMenuTap());
    agree();
}

TEST_F(GachaTest, WhateverTheReplyDoesNothingIsPaidTwice)
{
    const struct
    {
        Fault fault;
        // How many draws are paid in the end, at 5 crystals each: 295 are left of 300 after one,
        // and 300 after a refusal. A lost request or reply still ends in one paid draw.
        int draws;
    } cases[] = {{{Fault::LoseRequest}, 1}, {{Fault::LoseReply}, 1},       {{Fault::Delay, 300}, 1},
                 {{Fault::Garbage}, 1},     {{Fault::ErrorCode, 1011}, 0}, {{Fault::ErrorCode, 2403}, 0}};
    for (const auto& one : cases) {
        SCOPED_TRACE(std::to_string(one.fault.kind) + " " + std::to_string(one.fault.value));
        // The case before may have closed the machine.
        if (!gachaMain::sharedgachaMain()) {
            open();
        }
        give(300, 30);
        tap("Button_single_crystal");
        game.server()->failNext("exec_gasha", one.fault);
        EXPECT_TRUE(game.tap("Button_gacha"));
        // These taps and the back key come while the draw is under way. Their results are not
        // checked, since it matters only that they neither pay again nor break off the draw.
        game.tap("Button_gacha");
        game.tap("Button_dialog_close"); // too late
        game.key("back");
        game.settle();
        game.frames(10);
        if (one.fault.kind == Fault::Garbage) { // the game can't know what was booked: it starts anew
            EXPECT_TRUE(game.tap("Button_dialog_cancel"));
            game.frames(60);
            EXPECT_FALSE(gameScene::sharedGameScene());
            kill();
        } else if (one.draws == 0) {
            EXPECT_TRUE(game.tap("Button_dialog_ok"));
            game.frames(30);
            // Compares two truths: the machine must be closed after 2403 and still open after the
            // other refusal.
            EXPECT_EQ(gachaMain::sharedgachaMain() == nullptr, one.fault.value == 2403);
            game.tap("Button_dialog_close");
        } else {
            tap("Button_skip");
            game.frames(60);
            closeResult();
        }
        EXPECT_EQ(crystalAll(), 300 - 5 * one.draws);
        agree();
        game.frames(30);
    }
}

TEST_F(GachaTest, ShortOfCrystalsThePlayerBuysSomeOnTheSpot)
{
    // Too little for the draw of eleven, which costs 50 crystals, and no ticket, so the ticket
    // button must be dead as well.
    give(20, 0);
    game.frames(2);
    EXPECT_FALSE(game.find<engine::Button>("Button_single_ticket")->touchable());
    tap("Button_ren_crystal");
    EXPECT_EQ(sent("exec_gasha"), 0);
    tap("Button_crystal[2]");
    tap("Button_buy");
    tap("Button_300pcs");
    tap("Button_ok");
    // More than 300 can only be reached with the new pack, as the player had 20. The same button
    // that led to no draw before now opens the confirmation.
    EXPECT_TRUE(game.until([] { return crystalAll() > 300; }));
    settle();
    agree();
    tap("Button_crystal_cancel");
    tap("Button_ren_crystal");
    EXPECT_TRUE(gachaConfPopup::sharedInstance());
}

TEST_F(GachaTest, PrizesAreListedRarestFirst)
{
    tap("Button_old");
    EXPECT_EQ(game.text("Text_page").text, "1 / 3");
    EXPECT_FALSE(game.find("Button_left")->visible());
    tap("Button_right");
    tap("detail_btn3"); // a tree
    // A tree has no levels to leaf through, while the building below goes from level 1 to 5 in
    // four taps.
    EXPECT_FALSE(game.tap("Button_right[2]"));
    tap("Button_dialog_close");
    tap("detail_btn2"); // a building
    for (int level = 2; level <= 5; ++level) {
        tap("Button_right[2]");
    }
    EXPECT_EQ(game.text("Text_level").text, "LEVEL 5");
    tap("Button_dialog_close");
    tap("Button_left");
    // Two taps only three frames apart must both count: from page 1 they lead to page 3, where the
    // right button disappears.
    for (int quick = 0; quick < 2; ++quick) {
        game.tap("Button_right");
        game.frames(3);
    }
    EXPECT_EQ(game.text("Text_page").text, "3 / 3");
    EXPECT_FALSE(game.find("Button_right")->visible());
    game.key("back");
    game.frames(3);
    EXPECT_FALSE(game.find("Text_page"));
    EXPECT_TRUE(gachaMain::sharedgachaMain());
}

TEST_F(GachaTest, ShowsAnyNumberOfPrizes)
{
    for (const std::size_t prizes : {1, 3, 14}) {
        // All prizes are rare but the last. The result shows at most 11 cards, so 14 prizes give
        // 11.
        std::vector<StGachaInfo> drawn(prizes, {.object_id = 25, .rarity_id = 9});
        drawn.back().rarity_id = 0;
        auto* result = gachaMain::sharedgachaMain()->add(engine::make<gachaResultPopup>(drawn));
        game.frames(600);
        EXPECT_EQ(cards(), int(std::min<std::size_t>(prizes, 11)));
        // Taken away before the next round, or cards() would find the old cards too.
        result->removeFromParent();
    }
    tap("Button_single_ticket");
    // An empty answer must close the confirmation and leave the machine usable, so the next tap
    // opens a new one.
    gachaConfPopup::sharedInstance()->setServerEnd({}); // nothing was drawn
    game.frames(3);
    tap("Button_single_ticket");
    EXPECT_TRUE(gachaConfPopup::sharedInstance());
}

TEST_F(GachaTest, DrawsAgainWhileARarePrizeIsStillFlying)
{
    const StGachaInfo rare{.object_id = 25, .rarity_id = 9}, common{.object_id = 25, .rarity_id = 0};
    gachaMain::sharedgachaMain()->add(engine::make<gachaResultPopup>(std::vector{rare}));
    game.frames(12);
    EXPECT_TRUE(game.tap("Button_crystal"));
    // Hands over the prize as the server's answer would, while the first result is still moving.
    // Only the new prize may have a card at the end.
    gachaConfPopup::sharedInstance()->setServerEnd({common});
    game.frames(12);
    tap("Button_skip");
    game.frames(60);
    EXPECT_EQ(cards(), 1);
}

TEST_F(GachaTest, TheLoadingScreenLeadsIn)
{
    // The machine is closed first, so the one awaited below can only come from the loading screen.
    tap("Button_close");
    engine::director().push(gachaLoading::createScene(gachaLoading::Gacha));
    EXPECT_TRUE(game.until([] { return gachaMain::sharedgachaMain() != nullptr; }));
    settle();
    tap("Button_close");
    EXPECT_TRUE(gameScene::sharedGameScene()->takesMenuTap());
}

} // namespace
