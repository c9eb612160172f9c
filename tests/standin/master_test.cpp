/*
 * Checks the master tables for contradictions: broken references, falling growth, prices that
 * don't match, land out of reach. rows() parses a table at its first use and keeps it for the
 * whole run, so the tests share the parsed rows and can hold references to them. column() gives a
 * cell of whatever type, number() insists on a JSON number, and idsOf() and holds() compare ids as
 * text. The tests don't need a certain order, but some leave a fault to the test that is made for
 * it, such as an unknown id to the one for references.
 */
#include "folders.h"
#include "records/items.h"

#include <algorithm>
#include <array>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <picojson.h>
#include <regex>
#include <set>
#include <sstream>

namespace {

using Row = picojson::object;
using Rows = std::vector<Row>;

// Each name serves as the file name and as the key of the array inside the file. Only the first
// test goes through this list; the others name their tables themselves, so a new table needs an
// entry here to have its shape checked.
constexpr const char* kTables[] = {"master_action",
                                   "master_award",
                                   "master_award_condition",
                                   "master_award_condition_name",
                                   "master_award_reward",
                                   "master_background",
                                   "master_central_object",
                                   "master_citizen",
                                   "master_citizen_advice_instruction",
                                   "master_citizen_advice_message",
                                   "master_citizen_advice_setting",
                                   "master_citizen_appear",
                                   "master_citizen_drop",
                                   "master_citizen_message",
                                   "master_city_lv",
                                   "master_city_lv_satisfaction_category",
                                   "master_city_lv_satisfaction_subcategory",
                                   "master_cityhall",
                                   "master_cityhall_grade",
                                   "master_cristal",
                                   "master_cristal_schedule",
                                   "master_definition",
                                   "master_drop_object",
                                   "master_drop_object_item",
                                   "master_error",
                                   "master_event",
                                   "master_event_character",
                                   "master_event_color_probability",
                                   "master_event_factory_grade",
                                   "master_event_layout",
                                   "master_event_manual",
                                   "master_event_object_grade",
                                   "master_event_point_reward",
                                   "master_event_production",
                                   "master_event_ranking_bonus",
                                   "master_event_sp_object",
                                   "master_gasha_id",
                                   "master_gasha_lottery",
                                   "master_gasha_rarity_lottery",
                                   "master_item",
                                   "master_item_shop",
                                   "master_key_object",
                                   "master_loading_tips",
                                   "master_local_communication",
                                   "master_login_bonus",
                                   "master_manual",
                                   "master_map",
                                   "master_map_grid",
                                   "master_max_friend",
                                   "master_mission",
                                   "master_mission_reward",
                                   "master_mission_start_condition",
                                   "master_ng_word",
                                   "master_object",
                                   "master_object_combine",
                                   "master_object_grade",
                                   "master_object_influence",
                                   "master_object_rebuild_condition",
                                   "master_object_shop",
                                   "master_order_mission",
                                   "master_order_mission_coop_reward",
                                   "master_order_mission_event",
                                   "master_order_mission_force_clear",
                                   "master_order_mission_list",
                                   "master_order_mission_production",
                                   "master_production",
                                   "master_raid",
                                   "master_raid_lottery",
                                   "master_raid_object",
                                   "master_raid_panel",
                                   "master_raid_panel_detail",
                                   "master_raid_schedule",
                                   "master_raid_type",
                                   "master_reward",
                                   "master_satisfaction_subcategory",
                                   "master_site_unlock_condition",
                                   "master_static_text",
                                   "master_storage_lv",
                                   "master_tutorial",
                                   "master_tutorial_reward",
                                   "master_tutorial_tips",
                                   "master_user_color"};

// Gives the bytes just as they are in the file, because the first test looks at the very first and
// last one. A file that can't be opened gives an empty text, which that test reports.
std::string contentOf(const std::string& table)
{
    std::ifstream in(std::string(BRICKHAVEN_MASTER) + "/" + table + ".json", std::ios::binary);
    std::stringstream text;
    text << in.rdbuf();
    return text.str();
}

// The cache lives until the program ends and nothing is removed from it. References into a
// std::map survive later insertions, so a row stays valid while other tables are loaded;
// theDearerBuildingIsTheBetterOne keeps pointers to rows and needs this. A table's vector is
// filled on its first call only, since growing it later could move its rows.
const Rows& rows(const std::string& table)
{
    static std::map<std::string, Rows> cache;
    auto [it, isNew] = cache.try_emplace(table);
    if (isNew) {
        picojson::value json;
        picojson::parse(json, contentOf(table));
        if (json.get(table).is<picojson::array>()) {
            for (const auto& row : json.get(table).get<picojson::array>()) {
                it->second.push_back(row.get<Row>());
            }
        }
    }
    return it->second;
}

// A missing column gives a null value rather than an exception. Its to_str() is "null", so
// comparisons as text fail in the normal way, and number() reports it. The value is static because
// a reference to it is returned.
const picojson::value& column(const Row& row, const std::string& name)
{
    static const picojson::value kMissing;
    auto it = row.find(name);
    return it == row.end() ? kMissing : it->second;
}

// A text such as "5" is reported and counts as 0; the test goes on, as EXPECT doesn't leave the
// function. ASSERT couldn't be used here, since it needs a function that returns void. Where a
// number may be written as text, the tests use std::stoi() on to_str() instead.
int number(const Row& row, const std::string& name)
{
    const auto& value = column(row, name);
    EXPECT_TRUE(value.is<double>()) << name;
    return value.is<double>() ? static_cast<int>(value.get<double>()) : 0;
}

// Ids may be numbers or texts: both sides are compared as written.
std::set<std::string> idsOf(const std::string& table, const std::string& name)
{
    // picojson writes a whole number without decimals, so the number 12 and the text "12" both end
    // up as "12" and count as one id.
    std::set<std::string> ids;
    for (const Row& row : rows(table)) {
        ids.insert(column(row, name).to_str());
    }
    return ids;
}

// The first one; of a building's grades its lowest.
const Row& rowOf(const std::string& table, const std::string& name, int id)
{
    // Returned by reference when nothing matches, so it has to outlive the call. It has no
    // columns: number() on it reports the missing column and gives 0.
    static const Row kNone;
    const auto row = std::find_if(rows(table).begin(), rows(table).end(),
                                  [&](const Row& row) { return number(row, name) == id; });
    return row == rows(table).end() ? kNone : *row;
}

bool holds(const std::string& table, const std::string& name, int id)
{
    return idsOf(table, name).count(std::to_string(id)) > 0;
}

} // namespace

TEST(MasterData, everyTableIsOneObjectOfRowsWithSteadyColumns)
{
    for (const std::string table : kTables) {
        SCOPED_TRACE(table);
        std::string content = contentOf(table);
        // This has to end the test, not just report: front() and back() below are undefined for an
        // empty string.
        ASSERT_FALSE(content.empty());
        // The game joins the files by their first and last byte.
        EXPECT_EQ(content.front(), '{');
        EXPECT_EQ(content.back(), '}');
        picojson::value json;
        // parse() returns its error message, so an empty text means success.
        ASSERT_EQ(picojson::parse(json, content), "");
        ASSERT_TRUE(json.get(table).is<picojson::array>());
        for (const Row& row : rows(table)) {
            // Each row is measured against the first. Equal sizes, together with each name being
            // found there, mean the same set of columns, so missing ones need no look of their
            // own.
            const Row& first = rows(table).front();
            ASSERT_EQ(row.size(), first.size()) << picojson::value(row).serialize();
            for (const auto& [name, value] : row) {
                ASSERT_TRUE(first.count(name)) << name;
                if (name != "definition_value") { // addresses and numbers
                    ASSERT_EQ(value.is<std::string>(), first.at(name).is<std::string>()) << name;
                }
                // For a column "title" with a partner "title_en", both must be empty or both
                // filled, so neither language lacks a text that the other has. Columns without
                // such a partner are passed over.
                if (auto english = row.find(name + "_en"); english != row.end()) {
                    ASSERT_EQ(value.get<std::string>().empty(), english->second.get<std::string>().empty())
                        << name;
                }
            }
        }
    }
}

// Sorts the rows of a table into sequences, one for each value column and each combination of the
// "of" columns, and checks that no sequence goes down as its step rises.
TEST(MasterData, nothingFallsFromOneStepToTheNext)
{
    struct Growth
    {
        const char *table, *step;
        std::vector<std::string> of, values; // each has steps of its own
    };
    // An empty third entry means that the whole table is one sequence. master_city_lv stands here
    // twice because its population is followed over all rows, while reward volumes are only
    // compared within the same type and key of reward.
    const Growth growths[] = {
        {"master_city_lv", "city_lv", {}, {"population", "max_stamina"}},
        {"master_city_lv", "city_lv", {"reward_type", "reward_key"}, {"reward_volume"}},
        {"master_city_lv_satisfaction_category",
         "city_lv",
         {"map_id", "satisfaction_category_id"},
         {"satisfaction_category_value"}},
        {"master_city_lv_satisfaction_subcategory",
         "city_lv",
         {"map_id", "satisfaction_subcategory_id"},
         {"satisfaction_subcategory_limit_value"}},
        {"master_max_friend", "city_lv", {}, {"max_friend_num"}},
        {"master_storage_lv", "storage_lv", {}, {"max_storage", "consume_cristal"}},
        {"master_cityhall_grade", "cityhall_grade", {"cityhall_id"}, {"extend_storage"}},
        {"master_award_condition", "award_condition_rank", {"award_id"}, {"award_condition_times"}},
        {"master_login_bonus", "day_count", {"month", "bonus_type", "bonus_id"}, {"bonus_volume"}},
        {"master_event_point_reward", "achieve_step", {"event_id"}, {"achieve_point"}},
        {"master_event_object_grade",
         "event_object_lv",
         {"event_id", "event_production_id"},
         {"event_production_volume"}},
        {"master_event_factory_grade",
         "object_lv",
         {"event_id"},
         {"unlock_hour_count", "condition_count", "condition_crystal_volume", "min_volume", "max_volume",
          "drop_rate"}},
        {"master_object_grade",
         "object_lv",
         {"object_id"},
         {"object_collection_coin", "object_production1_volume", "object_production2_volume",
          "object_satisfaction_pt", "object_supply_energy", "object_sell_price", "object_sell_citymedal"}},
    };
    for (const auto& [table, step, of, values] : growths) {
        for (const std::string& value : values) {
            std::map<std::string, std::map<int, int>> columns;
            for (const Row& row : rows(table)) {
                std::string name = value;
                // The key gets the cells of the "of" columns: for object_sell_price and an
                // object_id of 3 it is "object_sell_price 3". It also names the sequence in the
                // failure message.
                for (const std::string& part : of) {
                    name += " " + column(row, part).to_str();
                }
                // The inner map sorts by step as a number, so step 10 comes after 9 whatever the
                // order of the rows. A step that occurs twice in a sequence keeps its last value.
                // std::stoi() takes steps written as numbers or as texts.
                columns[name][std::stoi(column(row, step).to_str())] = number(row, value);
            }
            for (const auto& [name, steps] : columns) {
                // With "<" as the comparison, is_sorted() objects only to a real fall: 5, 5, 8
                // passes and 5, 4 fails.
                EXPECT_TRUE(std::is_sorted(steps.begin(), steps.end(),
                                           [](const auto& a, const auto& b) { return a.second < b.second; }))
                    << table << " " << name;
            }
        }
    }
}

// Of what is sold for the same money, serves the same purpose and takes the same room.
TEST(MasterData, theDearerBuildingIsTheBetterOne)
{
    constexpr const char* kYields[] = {"object_collection_coin", "object_production1_volume",
                                       "object_supply_energy", "object_sell_price"};
    std::map<std::string, std::map<int, int>> kinds; // price -> object
    for (const Row& sold : rows("master_object_shop")) {
        const Row& object = rowOf("master_object", "object_id", number(sold, "object_id"));
        // The key joins money, category and object_w, such as "coin 3 2", so only like is compared
        // with like. Inside a kind the map sorts by price. Two objects of one kind at the same
        // price share an entry, and the later row wins.
        kinds[column(sold, "shop_type").to_str() + " " + column(object, "satisfaction_category_id").to_str() +
              " " + column(object, "object_w").to_str()][number(sold, "object_price")] =
            number(sold, "object_id");
    }
    for (const auto& [kind, objects] : kinds) {
        const Row* cheaper = nullptr;
        for (const auto& [price, id] : objects) {
            const Row& grade = rowOf("master_object_grade", "object_id", id);
            for (const char* yield : kYields) {
                // The yield must be higher than that of the cheaper object, unless both are 0
                // because neither yields it at all. After 20, a 30 passes and 20 or 0 fails; after
                // 0, another 0 passes. The cheapest object has nothing to beat.
                EXPECT_TRUE(!cheaper || number(grade, yield) > number(*cheaper, yield) ||
                            number(grade, yield) + number(*cheaper, yield) == 0)
                    << id << " for " << price << ": " << yield;
            }
            EXPECT_TRUE(!cheaper ||
                        number(grade, "object_satisfaction_pt") >= number(*cheaper, "object_satisfaction_pt"))
                << id;
            // Moves on by one object, so each is compared with its direct neighbour in price. The
            // pointer stays good because rowOf() returns a row of the cache or a static one.
            cheaper = &grade;
        }
    }
}

TEST(MasterData, aPriceIsTheSameWhereverItIsAsked)
{
    // Gives the crystal price of the first matching offer, 0 when the item isn't sold for
    // crystals.
    const auto inShop = [](int item) {
        for (const Row& row : rows("master_item_shop")) {
            if (number(row, "item_id") == item && column(row, "shop_type").to_str() == "cristal") {
                return number(row, "item_price");
            }
        }
        return 0;
    };
    std::ifstream layout(BRICKHAVEN_SOURCE "/standin/resources/layouts/dialogNoStamina.csb");
    const std::string text{std::istreambuf_iterator<char>(layout), {}};
    std::smatch price;
    // The dot doesn't match a line break, so the button and its price must be on one line of the
    // layout. The test ends here without a match, because std::stoi() would throw on an empty one.
    ASSERT_TRUE(std::regex_search(text, price, std::regex("Button_cristal .*text=\"♦ ×(\\d+)\"")));
    EXPECT_EQ(inShop(ITEM_DRINK), std::stoi(price[1]));
    for (const Row& gacha : rows("master_gasha_id")) {
        // Paying with tickets must cost as much as paying directly: if a ticket costs 10 crystals
        // and gasha_ticket is 5, gasha_cristals has to be 50.
        EXPECT_EQ(inShop(ITEM_GACHA_TICKET) * number(gacha, "gasha_ticket"), number(gacha, "gasha_cristals"));
    }
    // The price falls by one with each hire, and an upgrade that isn't earned yet isn't free.
    for (const Row& grade : rows("master_event_factory_grade")) {
        EXPECT_EQ(number(grade, "condition_crystal_volume"), number(grade, "condition_count"));
    }
}

TEST(MasterData, everyObjectHasItsGrades)
{
    std::map<int, std::set<int>> grades;
    for (const Row& row : rows("master_object_grade")) {
        EXPECT_TRUE(grades[number(row, "object_id")].insert(number(row, "object_lv")).second);
    }
    // Has to come before the loop below, whose grades[...] would add an empty entry for an object
    // without grades. The equal count also helps to find grades that belong to no object, which
    // that loop never looks at.
    EXPECT_EQ(grades.size(), rows("master_object").size());
    for (const Row& object : rows("master_object")) {
        std::set<int> expected;
        // Levels count from 1 without gaps: a max_level of 3 expects exactly 1, 2 and 3.
        for (int level = 1; level <= number(object, "max_level"); ++level) {
            expected.insert(level);
        }
        EXPECT_EQ(grades[number(object, "object_id")], expected) << picojson::value(object).serialize();
    }
}

TEST(MasterData, coloursAndUpgradesAreInKeepingWithTheBuilding)
{
    for (const Row& sold : rows("master_object_shop")) {
        const int id = number(sold, "object_id"), price = number(sold, "object_price");
        const auto& objects = rows("master_object");
        const auto object = std::find_if(objects.begin(), objects.end(),
                                         [&](const Row& row) { return number(row, "object_id") == id; });
        ASSERT_NE(object, objects.end());
        const std::string currency = column(*object, "object_upgrade_type").to_str();
        if (currency != column(sold, "shop_type").to_str()) {
            // Price and costs are in different money here, so the limit below can't apply. An
            // object sold for crystals may ask coins for its upgrades, but one sold for coins may
            // not ask crystals. An empty type is fine with either.
            EXPECT_TRUE(currency == "coin" || currency.empty())
                << id << " asks coin-sized prices in crystals";
            continue;
        }
        for (const Row& grade : rows("master_object_grade")) {
            if (number(grade, "object_id") == id) {
                // Neither cost may exceed five times the shop price on any level: at a price of
                // 200, up to 1000 is fine.
                EXPECT_LE(number(grade, "design_change_cost"), 5 * price) << id;
                EXPECT_LE(number(grade, "upgrade_cost"), 5 * price) << id;
            }
        }
    }
}

// A bonus draws beyond the usual range, and finds items there too.
TEST(MasterData, itemsAreThereForABonus)
{
    int usual = 0, items = 0;
    for (const Row& row : rows("master_drop_object")) {
        // Rows of other drop types add 0. With usual at 30, the items table has to offer at least
        // 60 in total.
        usual += column(row, "drop_type").to_str() == "item" ? number(row, "drop_probability") : 0;
    }
    for (const Row& row : rows("master_drop_object_item")) {
        items += number(row, "drop_item_probability");
    }
    EXPECT_GE(items, 2 * usual);
}

// A piece of road takes a tenth of what building takes, whatever its own row says.
TEST(MasterData, roadsNameTheStaminaThatTheyTake)
{
    constexpr int kBuild = 1, kRoads = 12;
    int building = 0;
    for (const Row& row : rows("master_action")) {
        if (number(row, "action_id") == kBuild) {
            building = std::stoi(column(row, "consume_stamina").to_str());
        }
    }
    for (const Row& row : rows("master_object")) {
        if (number(row, "satisfaction_subcategory_id") == kRoads) {
            // Integer division with a floor of 1: if building takes 25, a road takes 2, and if it
            // takes 5, a road takes 1. Roads are free only when building is, or when its action
            // isn't listed and the value stays 0.
            EXPECT_EQ(number(row, "build_consume_stamina"), building > 0 ? std::max(building / 10, 1) : 0)
                << number(row, "object_id");
        }
    }
}

// The event page counts the steps that follow the first look, the building's own card its levels.
TEST(MasterData, eventBuildingsHaveALevelForEachStep)
{
    std::map<int, int> last;
    for (const Row& step : rows("master_event_object_grade")) {
        int& level = last[number(step, "event_object_id")];
        level = std::max(level, number(step, "event_object_lv"));
    }
    for (const Row& object : rows("master_object")) {
        if (const auto building = last.find(number(object, "object_id")); building != last.end()) {
            // One less than the highest step: with event_object_lv going up to 6, max_level has to
            // be 5. Objects without event steps aren't looked at.
            EXPECT_EQ(number(object, "max_level"), building->second - 1);
        }
    }
}

TEST(MasterData, referencesLeadSomewhere)
{
    struct Reference
    {
        // Each value of table.column has to occur in target.targetColumn. A table may point to
        // itself, as master_mission does with cleared_mission_id.
        const char *table, *column, *target, *targetColumn;
        bool optional = false; // 0 = none
    };
    constexpr Reference kReferences[] = {
        {"master_object", "satisfaction_subcategory_id", "master_satisfaction_subcategory", "subcategory_id"},
        {"master_object", "object_production1_id", "master_production", "production_id", true},
        {"master_object", "object_production2_id", "master_production", "production_id", true},
        {"master_object_grade", "object_id", "master_object", "object_id"},
        {"master_object_shop", "object_id", "master_object", "object_id"},
        {"master_object_shop", "object_purchaselimit", "master_city_lv", "city_lv"},
        {"master_object_combine", "result_object_id", "master_object", "object_id"},
        {"master_object_rebuild_condition", "object_id", "master_object", "object_id"},
        {"master_object_rebuild_condition", "cond_object_id_01", "master_object", "object_id", true},
        {"master_object_rebuild_condition", "cond_object_id_02", "master_object", "object_id", true},
        {"master_object_rebuild_condition", "cond_object_id_03", "master_object", "object_id", true},
        {"master_object_rebuild_condition", "cond_object_id_04", "master_object", "object_id", true},
        {"master_central_object", "object_id", "master_object", "object_id"},
        {"master_cityhall", "object_id", "master_object", "object_id"},
        {"master_cityhall_grade", "cityhall_id", "master_cityhall", "cityhall_id"},
        {"master_key_object", "object_id", "master_object", "object_id"},
        {"master_key_object", "site_unlock_id", "master_site_unlock_condition", "site_unlock_id"},
        {"master_map", "default_background_id", "master_background", "background_id"},
        {"master_map_grid", "map_id", "master_map", "map_id"},
        {"master_mission", "mission_citizen_id", "master_citizen", "citizen_id"},
        {"master_mission", "mission_city_lv", "master_city_lv", "city_lv"},
        {"master_mission", "cleared_mission_id", "master_mission", "mission_id", true},
        {"master_mission_reward", "mission_id", "master_mission", "mission_id"},
        {"master_mission_start_condition", "mission_id", "master_mission", "mission_id"},
        {"master_citizen_appear", "object_id", "master_object", "object_id"},
        {"master_citizen_appear", "citizen_id", "master_citizen", "citizen_id"},
        {"master_citizen_message", "citize_id", "master_citizen", "citizen_id"},
        {"master_gasha_lottery", "object_id", "master_object", "object_id"},
        {"master_gasha_lottery", "gasha_id", "master_gasha_id", "gasha_id"},
        {"master_gasha_rarity_lottery", "gasha_id", "master_gasha_id", "gasha_id"},
        {"master_item_shop", "item_id", "master_item", "item_id"},
        {"master_drop_object_item", "item_id", "master_item", "item_id"},
        {"master_login_bonus", "bonus_id", "master_item", "item_id", true},
        {"master_award_condition", "award_id", "master_award", "award_id"},
        {"master_award_condition", "award_condition_id", "master_award_condition_name", "award_condition_id"},
        {"master_award_reward", "award_id", "master_award", "award_id"},
        {"master_event", "event_character_id", "master_citizen", "citizen_id"},
        {"master_event", "event_friend_character_id", "master_citizen", "citizen_id"},
        {"master_event", "sp_object_id", "master_object", "object_id"},
        {"master_event", "clear_reward_object_id", "master_object", "object_id"},
        {"master_event_object_grade", "event_object_id", "master_object", "object_id"},
        {"master_event_factory_grade", "object_id", "master_object", "object_id"},
        {"master_event_sp_object", "sp_object_id", "master_object", "object_id"},
        {"master_raid", "raid_type_id", "master_raid_type", "raid_type_id"},
        {"master_raid", "raid_generator_id", "master_citizen", "citizen_id", true},
        {"master_raid_object", "raid_type_id", "master_raid_type", "raid_type_id"},
        {"master_raid_object", "raid_character_id", "master_citizen", "citizen_id"},
        {"master_raid_object", "raid_object_id", "master_object", "object_id"},
        {"master_raid_lottery", "raid_id", "master_raid", "raid_id"},
        {"master_raid_lottery", "raid_group_id", "master_raid_schedule", "raid_group_id"},
        {"master_raid_panel", "reward_object_id", "master_object", "object_id"},
        {"master_raid_panel_detail", "board_id", "master_raid_panel", "board_id"},
        {"master_order_mission", "clear_reward_id", "master_reward", "reward_id"},
        {"master_order_mission_list", "order_mission_id", "master_order_mission", "order_mission_id"},
        {"master_order_mission_list", "order_mission_event_id", "master_order_mission_event",
         "order_mission_event_id"},
        {"master_order_mission_list", "order_mission_force_clear_id", "master_order_mission_force_clear",
         "order_mission_force_clear_id"},
        {"master_order_mission_production", "order_mission_id", "master_order_mission", "order_mission_id"},
        {"master_order_mission_production", "production_id", "master_production", "production_id"},
    };
    for (const Reference& reference : kReferences) {
        auto ids = idsOf(reference.target, reference.targetColumn);
        // Without rows the loop below would pass without having checked a thing.
        EXPECT_FALSE(rows(reference.table).empty()) << reference.table;
        for (const Row& row : rows(reference.table)) {
            std::string id = column(row, reference.column).to_str();
            // A 0 stands for none only where the entry says optional; elsewhere it has to be an id
            // that the target really contains.
            EXPECT_TRUE(ids.count(id) || (reference.optional && id == "0"))
                << reference.table << " " << reference.column << " " << id;
        }
    }
    // The objects that go into a recipe are an array in one cell, which the list above can't
    // express, so they are followed here one by one. The result of a recipe is covered above.
    for (const Row& recipe : rows("master_object_combine")) {
        for (const auto& id : column(recipe, "object_ids").get<picojson::array>()) {
            EXPECT_TRUE(holds("master_object", "object_id", static_cast<int>(id.get<double>())));
        }
    }
}

// What the player is given; "type" says what the key means.
struct Reward
{
    const char *table, *type, *key;
};
// Shared by rewardsExist and whatIsGivenCanBeUsed, so a table with rewards that is added here
// comes under both checks.
constexpr Reward kRewards[] = {
    {"master_reward", "type", "key"},
    {"master_city_lv", "reward_type", "reward_key"},
    {"master_mission_reward", "mission_reward_type", "mission_reward_item_id"},
    {"master_raid", "clear_reward_type", "clear_reward_id"},
    {"master_raid_panel_detail", "reward_type", "reward_item_id"},
    {"master_award_reward", "award_reward_type", "award_reward_key"},
    {"master_event_point_reward", "reward_type", "reward_key"},
    {"master_event_ranking_bonus", "event_ranking_bonus_type", "event_ranking_bonus_id"},
    {"master_tutorial_reward", "reward_type", "reward_item_key"},
    {"master_login_bonus", "bonus_type", "bonus_id"},
    {"master_citizen_drop", "drop_type", "drop_item_id"},
};

TEST(MasterData, rewardsExist)
{
    for (const Reward& reward : kRewards) {
        for (const Row& row : rows(reward.table)) {
            std::string type = column(row, reward.type).to_str();
            int key = number(row, reward.key);
            // The type picks the table in which the key has to exist. Types other than these three
            // have nothing to look up, and their key must be 0: "coin" with 0 passes, "coin" with
            // 5 fails.
            bool exists = type == "item"     ? holds("master_item", "item_id", key)
                          : type == "object" ? holds("master_object", "object_id", key)
                          : type == "central_object"
                              ? holds("master_central_object", "central_object_id", key)
                              : key == 0;
            EXPECT_TRUE(exists) << reward.table << " " << type << " " << key;
        }
    }
}

TEST(MasterData, whatIsGivenCanBeUsed)
{
    std::set<int> items;
    for (const Reward& reward : kRewards) {
        for (const Row& row : rows(reward.table)) {
            if (column(row, reward.type).to_str() == "item") {
                items.insert(number(row, reward.key));
            }
        }
    }
    for (const char* table : {"master_drop_object_item", "master_item_shop"}) {
        for (const Row& row : rows(table)) {
            items.insert(number(row, "item_id"));
        }
    }
    for (const int id : items) {
        const ItemUse use = itemOf(id).use;
        // For a piece, the id must also lie within the colours, up to and including kPieceColors.
        // For other items it is enough that they have a use.
        EXPECT_TRUE(use == ItemUse::Piece ? id <= kPieceColors : use != ItemUse::None) << id;
    }
}

TEST(MasterData, everyBuildingCanBeHad)
{
    constexpr int kFirstOfTheLand = 10000; // from here on they come with a site, the event or the city hall
    std::set<std::string> had;
    // The first entry spells out std::pair, which settles the type of the list; the others can
    // then do with braces alone.
    for (const auto& [table, id] : {std::pair("master_object_shop", "object_id"),
                                    {"master_gasha_lottery", "object_id"},
                                    {"master_object_combine", "result_object_id"},
                                    {"master_raid_panel", "reward_object_id"},
                                    {"master_event", "clear_reward_object_id"}}) {
        had.merge(idsOf(table, id));
    }
    for (const Row& object : rows("master_object")) {
        // An id of 9999 needs one of the sources above, 10000 doesn't.
        EXPECT_TRUE(number(object, "object_id") >= kFirstOfTheLand ||
                    had.count(column(object, "object_id").to_str()))
            << picojson::value(object).serialize();
    }
}

// A site can only be reached when its base, its land and the place of its key objects fit together.
TEST(MasterData, sitesOpenLandStepByStep)
{
    using Site = std::array<int, 3>;
    // Says which site owns a square. A Site is map_id, area_id and site_id in this order, the same
    // as in the unlock rows further down.
    std::map<std::array<int, 3>, Site> cells; // map, x, y -> site
    std::set<Site> land;
    for (const Row& row : rows("master_map_grid")) {
        Site site{number(row, "map_id"), number(row, "area_id"), number(row, "site_id")};
        // emplace() refuses a square that is already there, so this finds two rows that claim the
        // same square of one map.
        EXPECT_TRUE(
            cells.emplace(std::array{site[0], number(row, "grid_x"), number(row, "grid_y")}, site).second);
        land.insert(site);
    }
    // The site that is open from the start; the chain of unlocks has to begin there.
    std::set<Site> open{{0, 0, 0}};
    std::map<int, Site> opens;
    const std::set<std::string> keys = idsOf("master_key_object", "site_unlock_id");
    for (const Row& row : rows("master_site_unlock_condition")) {
        EXPECT_TRUE(keys.count(column(row, "site_unlock_id").to_str())) << "nothing to tap";
        Site base{number(row, "base_map_id"), number(row, "base_area_id"), number(row, "base_site_id")};
        Site site{number(row, "map_id"), number(row, "area_id"), number(row, "site_id")};
        // The order of the rows counts: a base has to be opened by an earlier row. {0, 0, 0} may
        // open {0, 0, 1}, which may then be the base of {0, 1, 1}; with these two rows swapped,
        // the base isn't open yet and the check fails.
        EXPECT_TRUE(open.count(base)) << number(row, "site_unlock_id");
        EXPECT_TRUE(land.count(site)) << number(row, "site_unlock_id");
        EXPECT_TRUE(open.insert(site).second);
        opens[number(row, "site_unlock_id")] = site;
    }
    constexpr int kBelowTheHall = 10;
    // Each site that owns squares must have been opened, apart from those with the site_id 10,
    // which need no unlock row.
    for (const Site& site : land) {
        EXPECT_TRUE(open.count(site) || site[2] == kBelowTheHall) << testing::PrintToString(site);
    }
    for (const Row& row : rows("master_key_object")) {
        // An unknown site_unlock_id gives {0, 0, 0} and is passed over below;
        // referencesLeadSomewhere reports it.
        const Site& site = opens[number(row, "site_unlock_id")];
        if (site[2] != 0) { // a pond lies on the land that it hides
            std::array<int, 3> cell{site[0], number(row, "x"), number(row, "y")};
            // A square outside the land gives {0, 0, 0}, which can't equal a site whose last
            // number isn't 0, so a key object off the land fails as well.
            EXPECT_EQ(cells[cell], site) << number(row, "site_unlock_id");
        }
    }
}

// The lessons of the tutorial name these buildings and count on their tabs and prices.
TEST(MasterData, tutorialCanBePlayed)
{
    std::map<int, int> categories{{1, 1}, {27, 3}, {53, 5}};
    for (const Row& row : rows("master_object")) {
        if (auto it = categories.find(number(row, "object_id")); it != categories.end()) {
            EXPECT_EQ(number(row, "satisfaction_category_id"), it->second);
        }
    }
    int people = 0;
    // Object id to how many of it count. If level 1 gives 30, 25 and 20 points for the three, the
    // sum is 2 * 30 + 25 + 20 = 105, enough for the 100 asked below.
    std::map<int, int> houses{{1, 2}, {27, 1}, {53, 1}};
    for (const Row& row : rows("master_object_grade")) {
        if (auto it = houses.find(number(row, "object_id"));
            it != houses.end() && number(row, "object_lv") == 1) {
            people += it->second * number(row, "object_satisfaction_pt");
        }
    }
    EXPECT_GE(people, 100); // the last house brings city level 2
    for (const Row& row : rows("master_object_shop")) {
        // Here categories only serves as the list of the three objects. The limit is a city level,
        // as the references above show, so they must be on sale at level 1.
        if (categories.count(number(row, "object_id"))) {
            EXPECT_EQ(number(row, "object_purchaselimit"), 1);
            EXPECT_EQ(column(row, "shop_type").to_str(), "coin");
        }
    }
    for (int line : {10, 20, 21, 22, 23, 24, 25, 30, 31, 40, 41,  42,  50,
                     60, 61, 70, 71, 80, 81, 82, 90, 91, 92, 100, 101, 102}) {
        bool found =
            std::any_of(rows("master_tutorial").begin(), rows("master_tutorial").end(), [&](const Row& row) {
                // Step and index in one number: 21 is step 2 with index 1, 102 is step 10 with
                // index 2.
                return number(row, "tutorial_step") * 10 + number(row, "tutorial_index") == line;
            });
        EXPECT_TRUE(found) << line;
    }
}
