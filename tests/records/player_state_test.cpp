/*
 * Checks the functions that change what the player owns: crystals, prices of several kinds, items
 * and storage. They work on global state, mynetdata for the balances and lists such as
 * item_objects for the rest, so a test fills what it needs and RecordsTest empties those lists
 * afterwards. The edges matter most here: spending the exact balance, asking for one more, and ids
 * that are not listed.
 */
#include "records_test.h"

#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/localized_string.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/purse.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"

using PlayerState = RecordsTest;

TEST_F(PlayerState, SpendsFreeCrystalsFirst)
{
    mynetdata->free_cristal = 3;
    mynetdata->cristal = 5;
    EXPECT_FALSE(crystalSub(9));
    EXPECT_EQ(8, crystalAll());
    // The 3 free ones go first, then 1 of the 5 others, which leaves 0 and 4. The 9 before were
    // refused as a whole, without taking the 8 that were there.
    EXPECT_TRUE(crystalSub(4));
    EXPECT_EQ(0, mynetdata->free_cristal);
    EXPECT_EQ(4, mynetdata->cristal);
    // A negative amount succeeds but adds nothing: the balance stays 4.
    EXPECT_TRUE(crystalSub(-1));
    EXPECT_EQ(4, crystalAll());

    // Together 4,000,000,000, more than a 32-bit int holds; the short form stops at 9,999.
    mynetdata->cristal = mynetdata->free_cristal = 2000000000;
    EXPECT_EQ("9,999", getFormatedCrystalSmallStr());
}

TEST_F(PlayerState, PaysWithTheLastOfEverything)
{
    const Price price{.coins = 1,
                      .crystals = 2,
                      .recycle_points = 3,
                      .cityhall_points = 4,
                      .stamina = 5,
                      .items = {{104, 6}}};
    item_objects.push_back(std::make_unique<Item_Object>(Item_Object{.item_id = 104}));
    mynetdata->cristal = mynetdata->stamina = 0;
    // The balance now covers the price exactly, so nothing is short. After paying, a single unit
    // of each kind is already too much.
    giveBack(price);
    EXPECT_EQ(shortOf(price), Short::Nothing);
    take(price);
    for (const auto& [part, lack] : {std::pair{Price{.coins = 1}, Short::Coins},
                                     {{.crystals = 1}, Short::Crystals},
                                     {{.recycle_points = 1}, Short::RecyclePoints},
                                     {{.cityhall_points = 1}, Short::CityhallPoints},
                                     {{.stamina = 1}, Short::Stamina},
                                     {{.items = {{104, 1}}}, Short::Items}}) {
        EXPECT_EQ(shortOf(part), lack);
    }
}

TEST_F(PlayerState, ActionsAndItems)
{
    action_data.push_back(
        std::make_unique<ACTION_DATA>(ACTION_DATA{.action_id = 3, .consume_stamina = 4, .unlock_level = 10}));
    mynetdata->city_lv = 9;
    EXPECT_FALSE(UnlockCheck(3));
    EXPECT_TRUE(UnlockCheck(4));
    EXPECT_EQ(4, check_stamina_use(3));
    EXPECT_EQ(0, check_stamina_use(4));

    item_objects.push_back(std::make_unique<Item_Object>(Item_Object{104, 1, "薬", "Potion", "", "", 5}));
    // Taking 7 stops at 0 instead of going below. Adding to 105, which has no entry, creates none,
    // and -1 tells that apart from a stock of 0.
    searchItemVolumeSub(104, 7);
    searchItemVolumeAdd(105, 7);
    EXPECT_EQ(0, searchItemVolume(104));
    EXPECT_EQ(-1, searchItemVolume(105));
    std::string name = "x";
    gLocalizedString.initLocalizedString(1);
    searchItemNameStr(name, 104);
    EXPECT_EQ("Potion", name);
    searchItemNameStr(name, 105);
    EXPECT_EQ("", name);
    gLocalizedString.initLocalizedString(0);
}

TEST_F(PlayerState, StorageHasRoomForSoMuch)
{
    table("master_object", R"([{"object_id": 1, "satisfaction_category_id": 1},
                               {"object_id": 2, "satisfaction_category_id": 6}])");
    createGameData();
    mynetdata->max_storage = 50;
    EXPECT_FALSE(checkStorageEnable(51, 0, 0, 0)); // also while nothing is stored
    const auto store = [](int object_id, int count) {
        for (int i = 0; i < count; ++i) {
            strage_objects.push_back(std::make_shared<Build_Object>());
            strage_objects.back()->object_id = object_id;
        }
    };
    store(1, 49);
    store(2, 999);
    // The 999 objects of category 6 take no room: 49 + 1 just fills the 50, 49 + 2 does not fit.
    EXPECT_TRUE(checkStorageEnable(1, 0, 0, 0));
    EXPECT_FALSE(checkStorageEnable(2, 0, 0, 0));
    EXPECT_FALSE(checkStorageEnable(0, 0, 1, 0));
    mydata->pending_storage_objects[0] = 1; // traded, without an id as yet
    EXPECT_FALSE(checkStorageEnable(1, 0, 0, 0));
    mydata->pending_storage_objects[0] = 0;

    serchBuildcountAdd(5001, 1);
    serchBuildcountAdd(5001, 1);
    // Adding 0 just reads the count: 1 + 1, kept under a single entry.
    EXPECT_EQ(2, serchBuildcountAdd(5001, 0));
    EXPECT_EQ(1u, build_counts.size());
}
