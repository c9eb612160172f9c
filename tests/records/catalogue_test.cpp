/*
 * Fills the master tables with small, partly faulty rows, builds the catalogue from them and
 * checks its lookups by id and level. Some tests then add shop, reward, city hall or event
 * records, which are read without building the catalogue again. Names and picture paths are tested
 * last, as they also depend on the language, the event object and the sprite index set for an
 * object.
 */
#include "records_test.h"

#include "records/catalogue_lookups.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "widgets/pictures.h"

#include "engine/sprite.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/items.h"
#include "records/player_records.h"
#include "records/session.h"
#include "records/shop_records.h"

#include <algorithm>
#include <iterator>

class Catalogue : public RecordsTest
{
protected:
    void SetUp() override
    {
        // The base comes first and createGameData() last, because it reads the tables filled in
        // between.
        RecordsTest::SetUp();
        // The bare 7 is not an object and must be passed over without losing the rows before it.
        table("master_object", R"([
            {"object_id": 1, "object_name": "家", "object_name_en": "House", "object_w": 2, "object_h": 3,
             "satisfaction_category_id": 1, "satisfaction_subcategory_id": 4, "object_rarity": 2, "max_level": 3,
             "object_production1_id": 9, "object_production2_id": 0, "object_upgrade_type": "citymedal"},
            {"object_id": 2, "satisfaction_category_id": 6, "satisfaction_subcategory_id": 12, "max_level": 5},
            {"object_id": 15000, "satisfaction_category_id": 2, "max_level": 1},
            {"object_id": 20000, "satisfaction_category_id": 2, "max_level": 5},
            7])");
        // Object 1 has three levels, so its rows for levels 0 and 9 fall outside, and object 77 is
        // in no catalogue row. Object 20000 has rows only for levels 2 and 5, which leaves gaps
        // between.
        table("master_object_grade", R"([
            {"object_id": 1, "object_lv": 1, "object_collection_coin": 10, "object_collection_time": 60,
             "offset_x": -4, "object_break_probability": 10, "object_break_up_probability": 5,
             "object_break_max_probability": 18},
            {"object_id": 1, "object_lv": 2, "object_collection_coin": 20, "object_production1_volume": 3,
             "object_production1_time": 60, "object_production1_quantity": "4", "list_size_rate": 80},
            {"object_id": 1, "object_lv": 0, "object_collection_coin": 99},
            {"object_id": 1, "object_lv": 9, "object_collection_coin": 99},
            {"object_id": 77, "object_lv": 1},
            {"object_id": 20000, "object_lv": 2, "object_anm_pattern": 1},
            {"object_id": 20000, "object_lv": 5, "object_anm_pattern": 2, "object_collection_coin": 5}])");
        table("master_event_factory_grade",
              R"([{"object_id": 20000, "object_lv": 5, "min_volume": 2, "max_volume": 6, "min_time": 30}])");
        table("master_background",
              R"([{"background_id": 7, "background_name": "海", "background_name_en": "Sea"}])");
        createGameData();
    }
};

TEST_F(Catalogue, IsBuiltFromTheTables)
{
    // The order counts as well: an entry with id 0, the objects in table order, the storage items,
    // then the backgrounds, whose id is 6000 plus their own (7 gives 6007).
    std::vector<int> ids, expected{0, 1, 2, 15000, 20000};
    for (const auto& entry : buildingImageData) {
        ids.push_back(entry->object_id);
    }
    std::ranges::transform(storageItems(), std::back_inserter(expected), &Item::stored_as);
    expected.push_back(6007); // the background
    EXPECT_EQ(expected, ids);
    EXPECT_EQ(3, searchImageObjetPtr(1)->levels());
    // Five levels, although its row says max_level 1.
    EXPECT_EQ(5, searchImageObjetPtr(15000)->levels());
    EXPECT_EQ(BUILD_ROAD, searchImageBuildType(2));
    // Category 2 has no building type here, while searchImageBuildCategory() still gives 15000 a
    // category of its own.
    EXPECT_EQ(-1, searchImageBuildCategoryType(15000));
    EXPECT_EQ(1001, searchImageBuildCategory(15000));
    EXPECT_EQ("bg_icon_07.png", searchImageObjetPtr(6007)->image_name);

    const BuildingImageData& stepUp = *searchImageObjetPtr(20000);
    // Level n sits at index n - 1, and levels without a row read 0. The table's pattern 1 at level
    // 2 turns into 3; the 2 at level 5 stays.
    EXPECT_EQ((std::vector{0, 3, 0, 0, 2}), stepUp.object_anm_pattern);
    // 0, although the grade row for level 5 gives 5 coins.
    EXPECT_EQ(0, stepUp.object_collection_coin[4]);
    // First index 1 is the upper bound (max_volume 6), second index 4 is level 5.
    EXPECT_EQ(6, stepUp.production_volume[1][4]);
}

TEST_F(Catalogue, AnswersByIdAndLevel)
{
    // Each pair is the expected value and then the answer. A last argument of -1 makes
    // searchImageCoinIn() answer with the production volume, 3, instead of the 20 coins of level
    // 2. Unknown objects and levels give a neutral value rather than an error: 0 coins, a list
    // rate of 100, one frame, id -1. The list rate is also 100 where a row leaves it out, as at
    // level 1.
    const std::pair<int, int> cases[] = {
        {10, searchImageCoinIn(1, 1, 0)},
        {3, searchImageCoinIn(1, 2, -1)},
        {0, searchImageCoinIn(1, 4, 0)}, // above its levels
        {0, searchImageCoinIn(1, 0, 0)},
        {0, searchImageCoinIn(3, 1, 0)}, // no such object
        {1800, searchImageCreatetime(1, 1, 0)},
        {1800, searchImageCreatetime(1, 2, 0)},
        {0, searchImageProductionVolume(1, 2, 0)}, // a text where a number belongs
        {9, searchImageBegi(1, 1, 0)},
        {0, searchImageBegi(1, 1, 1)},
        {0, searchImageBegi(1, 1, 2)},
        {100, searchListRate(1, 1)},
        {80, searchListRate(1, 2)},
        {100, searchListRate(3, 1)},
        {1, searchImageAnmFrame(3, 1)},
        {180, searchImageCleanCheckTime(1, 1)},
        {CURRENCY_RECYCLE, searchImageShopType(1)},
        {9999, searchImageBuildsubCategoryToCategory(500)},
        {-1, searchImageObjetId(3)},
    };
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        // The failing case is named by its index, counted from 0.
        EXPECT_EQ(cases[i].first, cases[i].second) << "case " << i;
    }
    EXPECT_EQ(-4, searchOffset(1, 0).x);

    // The chance at level 1 is 10, plus 5 for each step of the last argument, up to 18. A draw of
    // 14 is not below 10, but it is below 15.
    m_random = 14;
    EXPECT_FALSE(searchImageLotBreak(1, 1, 0));
    EXPECT_TRUE(searchImageLotBreak(1, 1, 1));
    m_random = 18;
    // 2000000000 * 5 does not fit into 32 bits, so the limit has to hold without that product
    // wrapping round. A draw equal to the limit is no break.
    EXPECT_FALSE(searchImageLotBreak(1, 1, 2000000000)); // never above its highest
}

TEST_F(Catalogue, ReadsShopRewardsAndCityHallsWithoutTables)
{
    shopdata.push_back(std::make_unique<ShopData>(ShopData{
        .object_shop_display_id = 3, .object_id = 1, .shop_type = "cristal", .object_purchaselimit = 8}));
    // The shop record wins over the object's own upgrade type, which gives CURRENCY_RECYCLE when
    // no shop entry exists.
    EXPECT_EQ(CURRENCY_CRYSTAL, searchImageShopType(1));
    // The 3 is matched with object_shop_display_id, and the answer is the purchase limit.
    EXPECT_EQ(8, searchImageBuildCategoryToBuildLV(3));
    for (const int key : {1, 2}) {
        master_reward.push_back(std::make_unique<M_REWARD>(M_REWARD{5, "item", key, 1}));
    }
    // Two rewards share id 5; the one added last is found.
    EXPECT_EQ(2, searchReward(5)->key);
    EXPECT_EQ("res/mainmenu/cristal_peace_blue.png", searchRewardIconResName(5));
    EXPECT_EQ("empty", searchRewardIconResName(6));
    table("master_central_object", R"([{"central_object_id": 1, "object_id": 31001}])");
    // A central object is found by its own id as well as by the object id it leads to. An item
    // stands for no object and gives 0.
    for (const auto& [type, key, object] : {std::tuple{"central_object", 1, 31001},
                                            {"central_object", 31001, 31001},
                                            {"object", 1, 1},
                                            {"item", 1, 0}}) {
        EXPECT_EQ(object, objectOf({type, key})) << type << key;
    }

    EXPECT_EQ(0, searchImageCityHall(1));
    table("master_cityhall_grade",
          R"([{"cityhall_id": 1, "cityhall_grade": 2, "extend_storage": 30, "exp": "x"}])");
    EXPECT_EQ(30, searchImageCityhallStorage(1, 2));
    // The exp is text where a number belongs and reads as 0, while the storage in the same row is
    // still used.
    EXPECT_EQ(0, searchImageCityhallExp(1, 2));

    int kind = 42;
    // No event is set yet, so the answer is 0 and kind must keep its 42.
    EXPECT_EQ(0, getEventSpBuild(1, &kind));
    EXPECT_EQ(42, kind);
    mynetdata->event_id = 3;
    table("master_event_sp_object", R"([{"event_id": 2, "sp_object_id": 1, "sp_character_rate": 9},
                                        {"event_id": 3, "sp_object_id": 1, "sp_drop_rate": 1}])");
    // Both rows name object 1, but only the one for event 3 may count. Its drop rate makes the
    // kind 2; the character rate belongs to event 2.
    EXPECT_EQ(1, getEventSpBuild(1, &kind));
    EXPECT_EQ(2, kind);
}

TEST_F(Catalogue, NamesFollowTheLanguage)
{
    // Written before the language is chosen, so that the new text is there to be loaded.
    ASSERT_TRUE(engine::files().write("en.lproj_Localizable.strings", "\"ls00074\" = \"Ticket\";\n"));
    gLocalizedString.initLocalizedString(1);
    // The names are kept in the catalogue, so changing the language takes effect only with this
    // reload.
    reloadGameDataString();
    // The ticket's name comes from the strings file; house and background take theirs from the _en
    // columns of their tables.
    EXPECT_EQ("Ticket", searchImageBuildName(5004));
    EXPECT_EQ("House", searchImageBuildName(1));
    EXPECT_EQ("Sea", searchImageBuildName(6007));
    EXPECT_EQ("", searchImageBuildName(0));
    // Sets the global language back and also shows that the first names return.
    gLocalizedString.initLocalizedString(0);
    reloadGameDataString();
    EXPECT_EQ("家", searchImageBuildName(1));
    EXPECT_EQ("ガシャチケット", searchImageBuildName(5004));
}

TEST_F(Catalogue, NamesPictures)
{
    mynetdata->event_object = 20000;
    // Object 1 keeps picture 1 through level 4 and changes at 5, while the event object uses its
    // level minus one. For the road, shape 7 is written with two digits. The unknown id 3 gets the
    // dummy road.
    const std::tuple<int, int, int, int, const char*> cases[] = {
        {1, 0, 4, 2, "res/build/build_1_1_2.png"},         {1, 0, 5, 2, "res/build/build_1_5_2.png"},
        {2, 7, 1, 1, "res/build/build_2_07.png"},          {20000, 0, 5, 1, "res/build/build_20000_4_1.png"},
        {20000, 0, 6, 1, "res/build/build_20000_5_1.png"}, {6007, 0, 1, 1, "res/bg/bg_icon_07.png"},
        {3, 0, 1, 1, "res/road/road_dummy_b.png"},
    };
    std::string path;
    for (const auto& [id, road, level, color, expected] : cases) {
        searchImageName(path, id, road, level, color);
        EXPECT_EQ(expected, path);
    }

    // Set twice, and the later 56 takes the place of the object id in the path. A single removal
    // brings the object's own picture back, not 55.
    searchImageObjectIdToSpriteindex(1, 55);
    searchImageObjectIdToSpriteindex(1, 56);
    searchImageName(path, 1, 0, 1, 1);
    EXPECT_EQ("res/build/build_56_1_1.png", path);
    searchImageObjectIdToSpriteindex_remove(1, 0);
    searchImageName(path, 1, 0, 1, 1);
    EXPECT_EQ("res/build/build_1_1_1.png", path);

    searchItemName(path, 10);
    EXPECT_EQ("res/mainmenu/cristal_peace_purple.png", path);
    searchItemName(path, 7);
    EXPECT_EQ("res/mainmenu/cristal_peace_blue.png", path);
    // An unknown item and an unknown shop type both fall back to the gift icon.
    searchItemName(path, -1);
    EXPECT_EQ("res/friend/icon_gift.png", path);
    searchShopTypeIconName(path, "pebbles");
    EXPECT_EQ("res/friend/icon_gift.png", path);
}
