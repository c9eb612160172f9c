#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/master_data.h"
#include "records/shop_records.h"
#include "records/text.h"
#include "shop/premium_menu.h"
#include "shop_test.h"

namespace {

class PremiumTest : public ShopTest
{
protected:
    // The button action is repeated on every poll until the menu exists, so a scene that does not
    // take the first call yet is no failure. The settling comes after that, so a test starts with
    // the menu on show.
    void open()
    {
        ASSERT_TRUE(game.until([] {
            gameScene::sharedGameScene()->button_premium_Action();
            return gamePremiumMenu::sharedGamePremiumMenu() != nullptr;
        }));
        settle();
    }
    // Needs at least one citymedal row in shopdata, since the result of the search is dereferenced
    // unchecked. The reference points at the row itself, which its unique_ptr owns, so it outlives
    // a growing vector but not the removal of that row.
    static const ShopData& firstOffer()
    {
        return **std::ranges::find_if(shopdata,
                                      [](const auto& row) { return row->shop_type == "citymedal"; });
    }
    // The cells are tagged with their rows.
    void tapFirstOffer()
    {
        // Rows are compared by address, not by content, so an identical copy further back cannot
        // be taken for the first one. The tag is the position in the whole of shopdata, counting
        // rows of other shop types too.
        const auto row =
            std::ranges::find_if(shopdata, [](const auto& row) { return row.get() == &firstOffer(); });
        tap("#" + std::to_string(row - shopdata.begin()));
    }
    // Sets the same amount in the server's books and in the client's own field. With only one of
    // them changed, expectAgreement would fail later, or the server would judge a purchase by
    // another purse than the menu shows.
    void give(const char* member, int amount, int& own)
    {
        ASSERT_TRUE(game.server()->setPlayerNumber(member, amount));
        own = amount;
    }
};

TEST_F(PremiumTest, ServicesArePaidOnce)
{
    // Opening button, paying button, request and price. The storage extension stands here twice
    // because its price rises: 4 crystals the first time and 5 the next, so the order of these two
    // rows matters.
    const struct
    {
        const char *opens, *pays, *api;
        int crystals;
    } cases[] = {
        {"Button_extension", "Storage_extension/Button_ok", "storage_lvup", 4},
        {"Button_extension", "Storage_extension/Button_ok", "storage_lvup", 5},
        {"Button_harvest", "Button_harvest_run", "all_collect", 1},
        {"Button_storage", "Button_dialog_storage", "storage_allin", 1},
    };
    for (const auto& object : build_objects) { // nothing more gets ready meanwhile
        object->work_frames = -kFramesPerSecond * 3600;
    }
    const std::size_t stored = strage_objects.size();
    for (const auto& one : cases) {
        SCOPED_TRACE(one.api);
        const int before = crystalAll();
        open();
        // Cleared once the menu is open, so that the count below holds only what this purchase
        // sent.
        game.server()->clearReceived();
        tap(one.opens);
        // The second tap must neither send a second request nor cost again: with 50 crystals and a
        // price of 4, 46 have to remain, not 42.
        tapTwice(one.pays);
        ASSERT_TRUE(game.until([] { return mynetdata->dialog_count > 0; })); // the outcome
        tap("Button_dialog_ok");
        EXPECT_EQ(sent(one.api), 1);
        EXPECT_EQ(crystalAll(), before - one.crystals);
        expectAgreement();
        // Not every service need leave the menu open behind its notice, so it is closed only where
        // it still stands. Either way the next case must start without a menu or a waiting dialog.
        if (gamePremiumMenu::sharedGamePremiumMenu()) {
            tap("Main_panel/Button_close");
        }
        EXPECT_FALSE(gamePremiumMenu::sharedGamePremiumMenu());
        EXPECT_EQ(mynetdata->dialog_count, 0);
    }
    EXPECT_GT(strage_objects.size(), stored);

    // Nothing is left that could be stored or collected.
    const int before = crystalAll();
    // Collecting and storing run a second time, now with nothing to do. The notice still comes and
    // has to be answered, but the price of 1 crystal must not be taken.
    for (const auto& one : {cases[2], cases[3]}) {
        open();
        tap(one.opens);
        tap(one.pays);
        tap("Button_dialog_ok");
    }
    EXPECT_EQ(crystalAll(), before);
    expectAgreement();
}

TEST_F(PremiumTest, TradesArePaidOnceAndArrive)
{
    give("citymedal", 1000, mynetdata->citymedal);
    for (int i = 0; i < 20; ++i) { // more than a page holds
        // The copies go to the end, so firstOffer still finds the original row and its tag stays
        // the same.
        shopdata.push_back(std::make_unique<ShopData>(firstOffer()));
    }
    open();
    tap("Button_trade");
    const std::size_t stored = strage_objects.size();
    // Forward and back again: the first offer's cell is on the first page, which must be on show
    // before it is tapped.
    tap("ItemTrade_panel/Button_right");
    EXPECT_EQ(text("Text_45"), "2 / 2");
    tap("ItemTrade_panel/Button_left");
    const ShopData& offer = firstOffer();
    tapFirstOffer();
    // A trade made twice would show in both checks: two prices gone from the 1000 medals and two
    // more objects in storage.
    tapTwice("Button_dialog_decide");
    EXPECT_EQ(mynetdata->citymedal, 1000 - offer.object_price);
    ASSERT_EQ(strage_objects.size(), stored + 1);
    EXPECT_EQ(strage_objects.back()->object_id, offer.object_id);
    game.key("back"); // to the catalogue
    game.frames(12);
    expectAgreement();

    tap("Button_itemTicket");
    const struct
    {
        const char* cell;
        int item, price;
        // A reference into mynetdata, so reading it after a purchase gives the new amount without
        // looking up which currency the row uses.
        int& purse;
    } items[] = {
        {"#1", 102, 40, mynetdata->citymedal},
        {"#3", 104, 10, mynetdata->free_cristal},
    };
    for (const auto& one : items) {
        // As many as the purse pays for, but no more than 99: 990 medals at 40 each give 24, and
        // 5000 crystals at 10 each give 99.
        const int held = searchItemVolume(one.item), most = std::min(one.purse / one.price, 99);
        // Copied before the purchase, because one.purse itself changes with it.
        const int purse = one.purse;
        tap(one.cell);
        // The count starts at 1 and runs in a ring: left from 1 goes to the most, right from there
        // to 1, and right once more to 2. Two are then bought, which is why the checks below use
        // held + 2 and twice the price.
        tap("Panel_ticket/Button_left"); // from one to the most
        EXPECT_EQ(game.text("Text_count").text, std::to_string(most));
        tap("Panel_ticket/Button_right"); // and round again
        tap("Panel_ticket/Button_right");
        EXPECT_EQ(game.text("Text_count").text, "2");
        tapTwice("Button_dialog_decide");
        EXPECT_EQ(searchItemVolume(one.item), held + 2);
        EXPECT_EQ(one.purse, purse - 2 * one.price);
        tap("Button_dialog_ok");
        expectAgreement();
    }
}

TEST_F(PremiumTest, AnOpenStorageShowsWhatArrivesLate)
{
    give("citymedal", 1000, mynetdata->citymedal);
    open();
    tap("Button_trade");
    tapFirstOffer();
    // The answer is held back while the player confirms, closes the menu and opens the storage, so
    // the traded building arrives when its list is already on show.
    game.delayAnswer("exchange_object", 6);
    for (const char* button :
         {"Button_dialog_decide", "Button_dialog_ok", "Button_itemtrade_close", "Main_panel/Button_close"}) {
        press(button);
    }
    town().button_strage_Action();
    // Chooses the tab in which the traded building will be listed; under another tab the count
    // would not tell of its arrival.
    mydata->list_tab = storageClass(firstOffer().object_id) + TAB_STORED_BUILDINGS;
    town().refreshList();
    // Has to be read before settle lets the late answer in, or the building would already be
    // counted.
    const int before = std::stoi(text("Text_storage_cout"));
    settle();
    EXPECT_EQ(std::stoi(text("Text_storage_cout")), before + 1);
}

// The finger lay on another offer before the question came.
TEST_F(PremiumTest, WhatIsAskedForIsWhatIsTraded)
{
    give("citymedal", 10'000, mynetdata->citymedal);
    open();
    tap("Button_trade");
    std::vector<int> offers;
    for (int row = 0; row < std::ssize(shopdata) && offers.size() < 2; ++row) {
        if (shopdata[std::size_t(row)]->shop_type == "citymedal") {
            offers.push_back(row);
        }
    }
    ASSERT_EQ(offers.size(), 2);
    const ShopData& asked = *shopdata[std::size_t(offers[0])];
    const engine::Node* other = game.find("#" + std::to_string(offers[1]));
    // The middle of the other offer's cell in stage coordinates, worked out while the cell is on
    // show. Finger 7 goes down here and is lifted only after the question for the first offer is
    // open; that lifting must not change what is traded.
    const engine::Vec2 place = other->toStage().apply({other->size().width / 2, other->size().height / 2});
    game.touch(engine::TouchPhase::Began, 7, place.x, place.y);
    game.frames(2);
    tap("#" + std::to_string(offers[0]));
    EXPECT_EQ(text("Panel_build/Text_value"), std::to_string(asked.object_price));
    game.touch(engine::TouchPhase::Ended, 7, place.x, place.y);
    game.frames(2);
    tap("Button_dialog_decide");
    EXPECT_EQ(mynetdata->citymedal, 10'000 - asked.object_price);
    EXPECT_EQ(strage_objects.back()->object_id, asked.object_id);
}

TEST_F(PremiumTest, RefusedTradesCostNothing)
{
    give("citymedal", 10, mynetdata->citymedal);
    // Not cleared again until the check for 0, which thus covers both the trade with too few
    // medals and the one without room.
    game.server()->clearReceived();
    open();
    tap("Button_trade");
    tapFirstOffer();
    tap("Button_dialog_decide");
    EXPECT_TRUE(game.find("Panel_error")->visible());
    tap("Button_dialog_ok");

    give("citymedal", 1000, mynetdata->citymedal);
    // Only the client's limit is lowered, so the refusal has to come from the client itself. The
    // true limit is taken back from the server's books afterwards.
    mynetdata->max_storage = 0;
    tapFirstOffer();
    tap("Button_dialog_decide");
    tap("Button_dialog_ok"); // there is no room
    mynetdata->max_storage = booked().max_storage;
    EXPECT_EQ(sent("exchange_object"), 0);

    game.server()->failNext("exchange_object", {Fault::ErrorCode, 1010});
    tapFirstOffer();
    tap("Button_dialog_decide");
    clearNotices();
    // After a refusal by the server, no place may stay reserved for a building that will not come.
    EXPECT_EQ(mydata->pending_storage_objects[0], 0);
    expectAgreement();
}

TEST_F(PremiumTest, BrokenRowsAreNotOffered)
{
    // The rows are spoiled before the menu opens: one without an id, one without a price, one of
    // an unknown shop type. The list must leave out just these three and still show the others.
    picojson::array& rows = getMasterArray("master_item_shop");
    rows[0].get<picojson::object>().erase("item_id");
    rows[1].get<picojson::object>().erase("item_price");
    rows[2].get<picojson::object>()["shop_type"] = picojson::value("shells");
    open();
    tap("Button_trade");
    tap("Button_itemTicket");
    EXPECT_EQ(game.find<engine::ScrollView>("ScrollView_itemList")->inner().children().size(),
              rows.size() - 3);
}

TEST_F(PremiumTest, WhatIsMissingIsNamed)
{
    const struct
    {
        const char *offer, *text, *button; // cell; what tells so
    } cases[] = {{"#4", "コインが足りません。", "Button_dialog_ok"},
                 {"#3", "クリスタルが足りません。", "Button_crystal"},
                 {"#1", "リサイクルポイントが\n足りません。", "Button_dialog_ok"}};
    mynetdata->coin = mynetdata->cristal = mynetdata->free_cristal = mynetdata->citymedal = 0;
    for (const auto& one : cases) {
        SCOPED_TRACE(one.offer);
        open();
        tap("Button_trade");
        tap("Button_itemTicket");
        tap(one.offer);
        tap("Button_dialog_decide");
        // Compared as std::string, so by content; two const char pointers would be compared by
        // address. The notice about crystals is a different dialog, with its text in another node.
        const auto* name = one.button == std::string("Button_crystal") ? "Text_4" : "Text_10_Copy_Copy";
        EXPECT_EQ(game.text(name).text, one.text);
        EXPECT_TRUE(game.find(one.button));
        // Closes whatever is on top until the menu itself is gone: first the crystal question,
        // else a notice, else by the back key. The next case needs a menu opened afresh.
        while (gamePremiumMenu::sharedGamePremiumMenu()) {
            if (!game.tap("Button_crystal_cancel") && !game.tap("Button_dialog_ok")) {
                game.key("back");
            }
            game.frames(12);
        }
    }
    // So is the stamina for collecting everything.
    mynetdata->stamina = 0;
    open();
    tap("Button_harvest");
    tap("Button_harvest_run");
    EXPECT_TRUE(game.find("Button_cristal"));
}

// Nothing ready is lost, and a full storage says why the rest still stands.
TEST_F(PremiumTest, StoringEverythingTellsWhatIsLeft)
{
    // Leaves room for exactly two more objects, on both sides, so storing everything has to stop
    // before the town is empty.
    mynetdata->max_storage = int(strage_objects.size()) + 2;
    ASSERT_TRUE(game.server()->setPlayerNumber("max_storage", mynetdata->max_storage));
    open();
    tap("Button_storage");
    EXPECT_EQ(screen().find("もっと格納"), std::string::npos) << "collecting makes no room";
    tap("Button_dialog_storage");
    EXPECT_TRUE(text("Message_text").starts_with("一括格納が完了しました。"));
    EXPECT_NE(game.text("Message_text").text.find("限り"), std::string::npos);
    EXPECT_FALSE(build_objects.empty());
}

// With room left, only uncollected coins keep buildings in place. The message must first confirm
// the storing and then add the hint that collecting the coins allows more.
TEST_F(PremiumTest, StoringEverythingSaysThatItWorkedThoughCoinsWait)
{
    open();
    tap("Button_storage");
    tap("Button_dialog_storage");
    EXPECT_EQ(text("Message_text"), "一括格納が完了しました。\nコインを回収すると、もっと格納できます。");
}

} // namespace
