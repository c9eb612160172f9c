/*
 * Plays through the dialogs of buildings as a player would, in a town with a server behind it. A
 * test opens a dialog over a standing building, taps through the questions that follow and
 * compares the shared records, such as coins, stamina and grade, with what they held before.
 * Requests are counted through a helper that lets the game settle first, so that what is still on
 * its way is included. Many tests write the decisive value straight into the records, often
 * exactly at its limit. Whatever a test opens it must also close, because the teardown counts the
 * dialogs.
 */
#include "editor/combining.h"
#include "editor/edit.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/city_records.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/player_state.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "tests/town_player.h"
#include "town/harvest.h"
#include "town/objects.h"

namespace {

// These belong to two different lookups: kFactory is compared with the category type of an object,
// kCityHall with its category.
constexpr int kFactory = 2, kCityHall = 1002;

// A player's town with its server; the dialogs act on the building that a test selects.
class BuildingDialogs : public TownPlayer
{
protected:
    void SetUp() override
    {
        enter();
        for (const auto& mission : master_mission) {
            mission->sent_progress_value = 1; // the guide has explained everything
        }
    }
    void TearDown() override
    {
        // Settling comes before the count, since an answer that is still on its way can open or
        // close a dialog. A test that leaves its last notice standing fails here, which is why so
        // many end with one more press.
        game.settle();
        EXPECT_EQ(mynetdata->dialog_count, 0);
        TownPlayer::TearDown();
    }
    // The first building of which this holds, with its status on show.
    template <class Fits> Build_Object& open(Fits fits, DialogKind kind = DIALOG_BUILDING)
    {
        // The result is used as it comes, so a test may ask only for a building that the player's
        // town holds. As the search starts at the front, the same condition finds the same
        // building again while the list is unchanged.
        const auto found =
            std::ranges::find_if(build_objects, [&](const auto& object) { return fits(*object); });
        selectOnly(**found);
        auto dialog = gameDialog::create(kind, "title", "");
        dialog->buildObjectID((*found)->object_id);
        dialog->set_upgrade((*found)->grade);
        dialog->showOn(&town(), 103);
        // Twelve frames let the dialog finish appearing before a test taps it.
        game.frames(12);
        return **found;
    }
    static bool isFactory(const Build_Object& object)
    {
        // Ids above 0 are given by the server, so a building that still waits for its id isn't
        // picked.
        return searchImageBuildCategoryType(object.object_id) == kFactory && object.instance_id > 0;
    }
    static bool isShop(const Build_Object& object)
    {
        return searchImageBuildCategoryType(object.object_id) == 0 && object.instance_id > 0;
    }
    static bool isCityHall(const Build_Object& object)
    {
        return searchImageBuildCategory(object.object_id) == kCityHall;
    }
    // Taps the buttons in order, with frames in between so that the next dialog can come up. A
    // list may thus run through several dialogs, even with the same name twice: the first
    // "Button_dialog_ok" answers a question and the second dismisses the report. A missing button
    // is noted by its name and the rest are still tapped.
    void press(std::initializer_list<const char*> buttons)
    {
        for (const char* button : buttons) {
            EXPECT_TRUE(game.tap(button)) << button;
            game.frames(12);
        }
    }
    int sent(const std::string& api)
    {
        game.settle();
        return TownPlayer::sent(api);
    }
};

TEST_F(BuildingDialogs, AFactoryMakesSomethingElseAndHurries)
{
    Build_Object& factory = open(isFactory);
    factory.work_frames = 900;
    // The last argument is true while product 1 is being made, so this is the name of the product
    // that isn't. It has to be asked before the change, which turns production_type round.
    const std::string other =
        searchProductName(searchImageBegi(factory.object_id, factory.grade, factory.production_type == 1));
    press({factory.production_type == 1 ? "Button_product_b" : "Button_product_a"});
    EXPECT_EQ(text("Text_name_B"), other);
    EXPECT_NE(text("Text_category_data_a_time"), text("Text_category_data_b_time"));
    const int before = factory.production_type;
    press({"Button_dialog_ok"});
    // The types are 1 and 2, so subtracting from 3 gives the other one: 3 - 1 = 2 and 3 - 2 = 1.
    EXPECT_EQ(factory.production_type, 3 - before);
    // The work stood at 900 frames, so less than 100 proves that it began anew; the frames that
    // run during the press fit below that limit.
    EXPECT_LT(factory.work_frames, 100);
    EXPECT_NE(text("Message_text").find(other), std::string::npos);
    press({"Button_dialog_ok"});
    EXPECT_EQ(sent("production_exchange"), 1);

    // Finds the same factory as before, so the reference from above still names the one on show.
    open(isFactory);
    const int crystals = crystalAll();
    // At 30 frames a second, 108000 frames are an hour. Starting that far below zero adds the hour
    // to the work, and the price for skipping it comes to 2 crystals.
    factory.work_frames = -108000; // an hour more to go
    press({"Button_speedup", "Button_use_left"});
    EXPECT_EQ(crystalAll(), crystals - 2);
    EXPECT_EQ(sent("acceleration"), 1);
    EXPECT_GE(factory.work_frames, 108000);
}

// Under the question it gets ready: it is collected before the change, and takes no crystal.
TEST_F(BuildingDialogs, WhatGotReadyMeanwhileIsNotLost)
{
    Build_Object& factory = open(isFactory);
    // Without a leftover icon the product can't count as ready when the question opens; it is made
    // ready only afterwards, between the two presses.
    clearIcon(factory);
    press({factory.production_type == 1 ? "Button_product_b" : "Button_product_a"});
    factory.setTexture_coinIcon(ICON_PRODUCT, true);
    press({"Button_dialog_ok", "Button_dialog_ok"});
    EXPECT_EQ(sent("production_collect"), 1);
    EXPECT_EQ(sent("production_exchange"), 1);

    Build_Object& hurried = open(isFactory);
    press({"Button_speedup"});
    // The offer to hurry is already on show when the goods get ready, so accepting it must neither
    // take crystals nor send a request.
    hurried.setTexture_coinIcon(ICON_PRODUCT, true);
    const int crystals = crystalAll();
    press({"Button_use_left"});
    EXPECT_EQ(crystalAll(), crystals);
    EXPECT_EQ(sent("acceleration"), 0);
}

TEST_F(BuildingDialogs, AnUpgradeNamesTheNeighboursThatAreMissing)
{
    const Build_Object& building = open(needsRebuild);
    // The row is dereferenced directly, so needsRebuild has to pick a building that has a rebuild
    // condition. The notice is then checked against this row and not against fixed words.
    const picojson::value& wanted =
        *findMasterRow("master_object_rebuild_condition", "object_id", building.object_id);
    press({"Button_upgrade"});
    const std::string notice = text("Message_text");
    EXPECT_NE(notice.find(searchImageBuildName(columnInt(wanted, "cond_object_id_01"))), std::string::npos)
        << notice;
    EXPECT_NE(notice.find(std::to_string(columnInt(wanted, "search_range"))), std::string::npos) << notice;
    press({"Button_dialog_ok"});
    // Counts can't be negative, so a sum of 0 means that neither request went out.
    EXPECT_EQ(sent("user_build_rebuild") + sent("user_build_upgrade"), 0);
}

TEST_F(BuildingDialogs, AnUpgradeIsPaidAndReportedOnce)
{
    Build_Object& shop = open(isShop);
    const int level = shop.grade, cost = searchImageUpgradeCost(shop.object_id, level);
    // With exactly the price in hand the upgrade must go through and leave 0; a comparison that
    // wanted more than the price would refuse it here.
    mynetdata->coin = cost; // just enough
    press({"Button_upgrade", "Button_dialog_ok"});
    EXPECT_EQ(shop.grade, level + 1);
    EXPECT_EQ(mynetdata->coin, 0);
    EXPECT_EQ(text("Object_level_a_1"), std::to_string(level + 1));
    press({"Button_dialog_ok"});
    // Counted after the report is dismissed, so a second request caused by that press would show.
    EXPECT_EQ(sent("user_build_upgrade"), 1);

    // It doesn't move along with what is tapped beside the list.
    town().button_strage_Action();
    EXPECT_EQ(mydata->scene_mode, SCENE_STORAGE_LIST);
    EXPECT_FALSE(shop.moved);
    town().setModeGame();
}

TEST_F(BuildingDialogs, WhoCannotPayIsToldAndKeepsEverything)
{
    struct Case
    {
        const char* what;
        std::int64_t coins;
        int stamina;
        const char* notice; // a child of the notice
    };
    // One thing is lacking at a time: 0 coins with 50 stamina, then plenty of coins with 0
    // stamina. The refusal comes after the question is confirmed, and lacking stamina brings an
    // offer of crystals in place of a plain notice.
    for (const Case& c : {Case{"coins", 0, 50, "Message_text"}, {"stamina", 1000000, 0, "Button_cristal"}}) {
        Build_Object& shop = open(isShop);
        const int level = shop.grade;
        mynetdata->coin = c.coins;
        mynetdata->stamina = c.stamina;
        press({"Button_upgrade", "Button_dialog_ok"});
        EXPECT_TRUE(game.find(c.notice)) << c.what;
        EXPECT_EQ(shop.grade, level) << c.what;
        EXPECT_EQ(mynetdata->coin, c.coins) << c.what;
        // The notice about coins is dismissed with OK. The offer of crystals has to be cancelled,
        // so that it doesn't refill the stamina.
        press({c.stamina ? "Button_dialog_ok" : "Button_dialog_cancel"});
    }
    EXPECT_EQ(sent("user_build_upgrade"), 0);

    mynetdata->city_lv = 2; // the third allows it
    open(isShop);
    press({"Button_upgrade"});
    // A town level that is too low is refused at the first press, before any question about the
    // price. 『240人』 means 240 people.
    EXPECT_NE(text("Message_text").find("『240人』"), std::string::npos) << text("Message_text");
    press({"Button_dialog_ok"});
}

TEST_F(BuildingDialogs, CrystalsRestoreTheStamina)
{
    mynetdata->stamina = 0;
    const int crystals = crystalAll();
    // Asking for 5 stamina with none left returns false and also brings up the offer that the next
    // press accepts.
    EXPECT_FALSE(town().pays({.stamina = 5}));
    game.frames(12);
    press({"Button_cristal"});
    EXPECT_EQ(mynetdata->stamina, mynetdata->max_stamina);
    EXPECT_EQ(crystalAll(), crystals - 10);
    press({"Button_ok"});
    EXPECT_EQ(sent("stamina_recovery"), 1);

    gameDialog::create(DIALOG_STAMINA_FULL, "", "")->showOn(&town(), 103);
    game.frames(12);
    press({"Button_dialog_ok", "Button_dialog_ok"}); // there is nothing to restore
    EXPECT_EQ(sent("item_use_stamina"), 0);
}

TEST_F(BuildingDialogs, ARepairCostsCoinsAndStamina)
{
    (*std::ranges::find_if(build_objects, [](const auto& object) { return isShop(*object); }))->grade = 5;
    // The grade had to be raised beforehand, because open() hands it to the dialog through
    // set_upgrade. The search finds the same first shop, so the price on show is that of grade 5.
    Build_Object& shop = open(isShop, DIALOG_REPAIR);
    shop.setTexture_coinIcon(ICON_BROKEN, true);
    const std::int64_t coins = mynetdata->coin;
    EXPECT_EQ(text("Build_price"), formatNumber(searchImageRepair(shop.object_id, shop.grade)));
    const int stamina = mynetdata->stamina;
    press({"Button_dialog_use_coin"});
    EXPECT_EQ(shop.icon_state, ICON_NONE);
    EXPECT_EQ(mynetdata->coin, coins - searchImageRepair(shop.object_id, shop.grade));
    EXPECT_EQ(mynetdata->stamina, stamina - check_stamina_use(6));
    EXPECT_EQ(sent("user_build_repair"), 1);
}

TEST_F(BuildingDialogs, ASaleWaitsForTheTick)
{
    Build_Object& shop = open(isShop);
    shop.grade = 2; // it has become worth more
    // Id and price are copied now, since the sale takes the building out of build_objects. The
    // price is that of grade 2, set after the dialog was opened.
    const int id = shop.instance_id, price = searchImageCoinSell(shop.object_id, shop.grade);
    const std::int64_t coins = mynetdata->coin;
    press({"Button_sell"});
    // The OK button can't be tapped until the box is ticked, so this tap has to fail.
    EXPECT_FALSE(game.tap("Button_dialog_ok"));
    press({"Button_check", "Button_dialog_ok"});
    EXPECT_EQ(mynetdata->coin, coins + price);
    EXPECT_TRUE(
        std::ranges::none_of(build_objects, [id](const auto& other) { return other->instance_id == id; }));
    EXPECT_EQ(sent("user_build_sell"), 1);
}

// At other levels its card tells when the goods can be collected, not how long they take.
TEST_F(BuildingDialogs, AFactoryIsLookedThroughBeforeItIsBuilt)
{
    // Opens the card for building a new object of the same kind as one that stands in the town. It
    // passes on the object id but no grade.
    const auto look = [this](auto fits) {
        const auto found =
            std::ranges::find_if(build_objects, [&](const auto& object) { return fits(*object); });
        auto card = gameDialog::create(DIALOG_BUILD, "title", "");
        card->buildObjectID((*found)->object_id);
        card->showOn(&town(), 103);
        game.frames(12);
        return (*found)->object_id;
    };
    const int plant =
        look([](const auto& object) { return searchImageElcMake(object.object_id, object.grade) > 0; });
    // The plant that was found may have risen already, but the card offers a new one, so the
    // output at level 1 is expected.
    EXPECT_EQ(text("Text_elec"), formatNumber(searchImageElcMake(plant, 1)));
    press({"Button_dialog_cancel"});

    const int factory = look(isFactory);
    EXPECT_EQ(text("Text_stamina_true"), formatNumber(searchImageBuildUseStamina(factory)));
    EXPECT_EQ(text("Text_time_title"), localText("ls01005", ""));
    press({"Button_right"});
    EXPECT_EQ(text("Text_time_title"), localText("ls00103", ""));
    EXPECT_EQ(text("Text_42_Copy_Copy_Copy_Copy_Copy"), localText("ls07084", ""));
    press({"Button_dialog_cancel"});
    town().setModeGame();
}

TEST_F(BuildingDialogs, TheCityHallRisesAndTriesOnOtherLooks)
{
    Build_Object& hall = open(isCityHall, DIALOG_CITYHALL);
    const int level = hall.grade;
    // Without points the rise is refused after the question, and the hall keeps its grade.
    mynetdata->cityhall_point = 0;
    press({"Button_upgrade", "Button_dialog_ok"});
    EXPECT_EQ(hall.grade, level);
    press({"Button_dialog_ok"});

    const int needed = searchImageCityhallExp(shown_town.cityHallInUse().cityhall_id, level);
    mynetdata->cityhall_point = needed; // just enough
    open(isCityHall, DIALOG_CITYHALL);
    press({"Button_upgrade", "Button_dialog_ok"});
    EXPECT_EQ(hall.grade, level + 1);
    EXPECT_EQ(mynetdata->cityhall_point, 0);
    press({"Button_dialog_ok"});

    const int look = hall.object_id;
    const auto other = std::ranges::find_if(shown_town.cityhall_data, [look](const CityHall& owned) {
        // A lookup of 0 means that there is no object for that hall; such an entry can't be shown
        // as another look.
        return searchImageCityHall(owned.cityhall_id) != 0 && searchImageCityHall(owned.cityhall_id) != look;
    });
    if (other == shown_town.cityhall_data.end()) { // the player owns a single one
        shown_town.cityhall_data.push_back({.user_city_hall_id = -1, .cityhall_id = 2, .cityhall_lv = 1});
    }
    open(isCityHall, DIALOG_CITYHALL);
    press({"Button_change", "Button_arraw_right"});
    // The look changes while the player is still choosing, before anything is confirmed, so
    // cancelling has to put the old one back.
    EXPECT_NE(hall.object_id, look);
    press({"Button_dialog_cancel"});
    EXPECT_EQ(hall.object_id, look);

    open(isCityHall, DIALOG_CITYHALL);
    // Holding the answer back leaves time to see the new look and grade in place before the server
    // refuses them.
    game.delayAnswer("cityhall_change", 2);
    press({"Button_change", "Button_arraw_right", "Button_dialog_ok", "Button_dialog_ok"});
    EXPECT_NE(hall.object_id, look);
    EXPECT_EQ(hall.grade, 1) << "as high as the other one";
    game.settle();
    press({"Button_dialog_ok"}); // the server knows of a single one
    EXPECT_EQ(hall.object_id, look);
    // The refusal must bring back the grade reached above as well as the look, and not leave the
    // other hall's 1.
    EXPECT_EQ(hall.grade, level + 1);
}

TEST_F(BuildingDialogs, TheQuestionNamesTheLandOfTheChosenHall)
{
    const int own = shown_town.user_city_hall_id, other = own + 1;
    shown_town.cityhall_data.push_back(
        {.user_city_hall_id = other, .cityhall_id = 2, .cityhall_lv = 1, .map_id = 1});
    // Swapping the hall in use makes the arrow lead to the other one each time, so both questions
    // are reached with the same taps.
    for (const auto& [inUse, question] : {std::pair{own, "ls01040"}, {other, "ls01041"}}) {
        shown_town.user_city_hall_id = inUse;
        open(isCityHall, DIALOG_CITYHALL);
        press({"Button_change", "Button_arraw_right", "Button_dialog_ok"});
        EXPECT_EQ(text("Message_text"), localText(question, ""));
        press({"Button_dialog_cancel"});
    }
}

TEST_F(BuildingDialogs, NothingIsDoneForWhichPowerLacks)
{
    constexpr int kOtherHall = 2;
    shown_town.cityhall_data.push_back(
        {.user_city_hall_id = 99, .cityhall_id = kOtherHall, .cityhall_lv = 1});
    // A hall that supplies nothing would cost the town the power of the present one, so changing
    // to it has to be refused.
    searchImageObjetPtr(searchImageCityHall(kOtherHall))->object_supply_energy = {};
    const int look = cityHall()->object_id;

    const Build_Object& shop = open(isShop);
    const int level = shop.grade;
    // Consumption is listed by level from index 0, so use[0] is the present level and use[1] the
    // next one. The entry belongs to the kind of object, not to this single shop.
    int* use = &searchImageObjetPtr(shop.object_id)->object_consume_energy.at(std::size_t(level - 1));
    // Adds the surplus to the shop's own use. With 30 made, 25 used and 2 for the shop, it becomes
    // 7, and the next level asks for 8, one more than there is.
    use[0] += town().getBuildElcMake() - town().getBuildElcUse(); // all there is
    use[1] = use[0] + 1;
    press({"Button_upgrade", "Button_dialog_ok"});
    EXPECT_EQ(text("Message_text"), localText("ls00053", ""));
    EXPECT_EQ(shop.grade, level);
    press({"Button_dialog_ok"});

    open(isCityHall, DIALOG_CITYHALL);
    press({"Button_change", "Button_arraw_right", "Button_dialog_ok"});
    EXPECT_EQ(text("Message_text"), localText("ls07008", ""));
    press({"Button_dialog_ok"});
    EXPECT_EQ(cityHall()->object_id, look) << "as it was";
    EXPECT_EQ(sent("user_build_upgrade") + sent("cityhall_change"), 0);
}

} // namespace
