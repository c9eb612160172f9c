/*
 * Builds the catalogue of buildings, roads, storage items and backgrounds from the master tables,
 * with one value per level in its lists. createGameData adds the objects first, fills their levels
 * from the grade tables, then appends items, backgrounds and products, and last indexes the
 * entries by id. kGradeColumns ties column names to lists and serves both for sizing the lists and
 * for reading rows. reloadGameDataString renews names in place and leaves the rest alone.
 */
#include "records/catalogue.h"

#include "records/build_object.h"
#include "records/items.h"
#include "records/master_data.h"
#include "records/text.h"

#include <algorithm>
#include <cstdio>
#include <iterator>

OwnedList<BuildingImageData> buildingImageData;
// Borrows from buildingImageData, which owns the entries, so the pointers die when that list is
// cleared. Where entries share an id, the last one stands here.
std::unordered_map<int, BuildingImageData*> buildingImageDataMap;
OwnedList<ProductionImageData> productionImagedata;

namespace {
using Levels = BuildingImageData::Levels;
using Slots = BuildingImageData::Slots;

// Must match the number of values in the lists of makeFixedEntry.
constexpr int kItemLevels = 5;
constexpr int kMaxLevels = 1000; // more than that is a damaged table
constexpr int kCleanCheckSeconds = 180;
constexpr int kObjectCost = 10; // until the shop's price is known

// Where a column of "master_object_grade" goes: into a list of levels, or into a slot of a product list.
struct GradeColumn
{
    std::string_view name;
    Levels BuildingImageData::*levels = nullptr;
    Slots BuildingImageData::*slots = nullptr;
    int slot = 0;

    // Exactly one of the two member pointers is set in a row of the table; slot counts only when
    // it is slots.
    Levels& of(BuildingImageData& object) const { return levels ? object.*levels : (object.*slots)[slot]; }
};
// In the order of the names, as the columns of a row are.
constexpr GradeColumn kGradeColumns[] = {
    {"design_change_cost", &BuildingImageData::design_change_cost},
    {"detail_size_rate", &BuildingImageData::detail_size_rate},
    {"list_size_rate", &BuildingImageData::list_size_rate},
    {"object_anm_frame", &BuildingImageData::object_anm_frame},
    {"object_anm_pattern", &BuildingImageData::object_anm_pattern},
    {"object_break_max_probability", &BuildingImageData::object_break_max_probability},
    {"object_break_probability", &BuildingImageData::object_break_probability},
    {"object_break_up_probability", &BuildingImageData::object_break_up_probability},
    {"object_clean_probability", &BuildingImageData::object_clean_probability},
    {"object_collection_coin", &BuildingImageData::object_collection_coin},
    {"object_collection_time", &BuildingImageData::collection_time},
    {"object_consume_energy", &BuildingImageData::object_consume_energy},
    {"object_production1_quantity", nullptr, &BuildingImageData::production_quantity, 0},
    {"object_production1_time", nullptr, &BuildingImageData::production_time, 0},
    {"object_production1_volume", nullptr, &BuildingImageData::production_volume, 0},
    {"object_production2_quantity", nullptr, &BuildingImageData::production_quantity, 1},
    {"object_production2_time", nullptr, &BuildingImageData::production_time, 1},
    {"object_production2_volume", nullptr, &BuildingImageData::production_volume, 1},
    {"object_repair_coin", &BuildingImageData::object_repair_coin},
    {"object_satisfaction_pt", &BuildingImageData::object_satisfaction_pt},
    {"object_sell_citymedal", &BuildingImageData::object_sell_citymedal},
    {"object_sell_price", &BuildingImageData::object_sell_price},
    {"object_supply_energy", &BuildingImageData::object_supply_energy},
    {"offset_x", &BuildingImageData::offset_x},
    {"offset_y", &BuildingImageData::offset_y},
    {"upgrade_cost", &BuildingImageData::upgrade_cost},
    {"upgrade_stamina", &BuildingImageData::upgrade_stamina},
};
// readGrade goes through the columns in one pass and doesn't turn back. A name out of order would
// be missed in the row and read as 0, so a wrong order stops the build here.
static_assert(std::ranges::is_sorted(kGradeColumns, {}, &GradeColumn::name));

// First entry of each id: grade rows belong to it, also when an item of the same id follows.
using FirstById = std::unordered_map<int, BuildingImageData*>;

std::string backgroundPicture(int background_id)
{
    char name[32];
    // Pads to two digits: id 7 gives "bg_icon_07.png", id 123 gives "bg_icon_123.png".
    std::snprintf(name, sizeof name, "bg_icon_%02d.png", background_id);
    return name;
}

std::unique_ptr<BuildingImageData> makeFixedEntry(int object_id)
{
    // The constructor sizes the lists to five levels. Those not assigned below keep their zeros,
    // and the production ids their -1.
    auto entry = std::make_unique<BuildingImageData>(object_id, kItemLevels);
    entry->object_sell_price = entry->object_sell_citymedal = {10, 20, 30, 40, 50};
    entry->object_collection_coin = {50, 100, 200, 300, 400};
    entry->object_repair_coin = {100, 200, 300, 400, 500};
    entry->collection_time = {setTime(0, 0, 15), setTime(0, 0, 30), setTime(0, 1, 0), setTime(0, 5, 0),
                              setTime(0, 10, 0)};
    return entry;
}

void addDummyRoad()
{
    // Takes id 0 as the first entry of the catalogue.
    auto road = makeFixedEntry(0);
    road->image_dir = "res/road/";
    road->image_name = "road_dummy.png";
    road->build_type = BUILD_OTHER;
    road->subcategory = SUBCATEGORY_DUMMY_ROAD;
    buildingImageData.push_back(std::move(road));
}

void addItem(int object_id, const char* folder, std::string picture, std::string name)
{
    auto item = makeFixedEntry(object_id);
    item->image_dir = folder;
    item->image_name = std::move(picture);
    item->object_name = std::move(name);
    item->build_type = BUILD_ITEM;
    item->subcategory = SUBCATEGORY_ITEM;
    item->object_consume_energy = {1, 2, 3, 4, 5};
    buildingImageData.push_back(std::move(item));
}

void addObjects()
{
    int levels = 0; // the most so far: every object has at least as many
    for (const picojson::value& row : masterRows("master_object")) {
        if (!row.is<picojson::object>()) {
            continue;
        }
        const int id = columnInt(row, "object_id"), max_level = columnInt(row, "max_level");
        // The count runs on from row to row: max_level 3, 5, 2 gives lists of 3, 5 and 5 levels,
        // while the third object's max_level stays 2. A max_level of 5000 gets lists of at most
        // 1000.
        levels = std::max(levels, std::min(max_level, kMaxLevels));

        auto object = std::make_unique<BuildingImageData>(id, levels);
        object->image_dir = "res/build/";
        object->image_name = "build_" + std::to_string(id);
        object->object_name = columnLocalText(row, "object_name");
        object->object_w = columnInt(row, "object_w");
        object->object_h = columnInt(row, "object_h");
        // The table counts categories and subcategories from 1, the code from 0.
        object->category = columnInt(row, "satisfaction_category_id") - 1;
        object->subcategory = columnInt(row, "satisfaction_subcategory_id") - 1;
        object->build_type = object->category == CATEGORY_ROAD ? BUILD_ROAD : BUILD_BUILDING;
        // Ids 10000 to 19999 are land, unless the table calls them roads. The build type has to be
        // settled first, because it is read from the category that is overwritten here.
        if (object->build_type == BUILD_BUILDING && id >= 10000 && id <= 19999) {
            object->category = -1;
            object->subcategory = SUBCATEGORY_LAND;
        }
        const int products[] = {columnInt(row, "object_production1_id"),
                                columnInt(row, "object_production2_id")};
        for (int slot = 0; slot < 2; ++slot) {
            // A product id of 0 means none and becomes -1, the value resizeLevels also fills in.
            // The same product holds for all levels of the object.
            object->production_id[slot].assign(levels, products[slot] ? products[slot] : -1);
        }
        object->build_cost = kObjectCost;
        object->object_rarity = columnInt(row, "object_rarity");
        object->max_level = max_level;
        object->object_upgrade_type = columnText(row, "object_upgrade_type");
        object->build_consume_stamina = columnInt(row, "build_consume_stamina");
        buildingImageData.push_back(std::move(object));
    }
}

// Some objects move although the table says otherwise.
void correctAnimation(BuildingImageData& object, int level)
{
    // Level counts from 1. Object 20000 gets pattern 1 at level 1 and pattern 3 at levels 2 to 4;
    // from level 5 on the table's values stand. The ids in kAlways get pattern 3 at any level.
    constexpr int kAlways[] = {10100, 10300, 11100, 11300, 20100};
    constexpr int kStepUp = 20000;
    int pattern = 0;
    if (std::ranges::find(kAlways, object.object_id) != std::end(kAlways)) {
        pattern = 3;
    } else if (object.object_id == kStepUp && level <= 4) {
        pattern = level == 1 ? 1 : 3;
    }
    if (pattern) {
        object.object_anm_pattern[level - 1] = pattern;
        object.object_anm_frame[level - 1] = 10;
    }
}

// Walks the columns of the row and the table above side by side; both are sorted.
void readGrade(BuildingImageData& object, int level, const picojson::object& row)
{
    // The row is a std::map and so sorted by name. Take a row with "design_change_cost",
    // "object_id" and "offset_x": for "detail_size_rate" the walk passes the first cell and stops
    // at "object_id", which sorts later. The column gets 0, and the cell waits for the columns
    // after it.
    auto cell = row.begin();
    for (const GradeColumn& column : kGradeColumns) {
        int order = 1;
        while (cell != row.end() && (order = column.name.compare(cell->first)) > 0) {
            ++cell;
        }
        // A missing column or one that holds no number sets the level to 0, so nothing from an
        // earlier row of the same level is left.
        const bool there = cell != row.end() && order == 0 && cell->second.is<double>();
        column.of(object)[level - 1] = there ? toInt(cell->second.get<double>()) : 0;
    }
    // Has to follow the loop, which has just stored the table's value. The production times are
    // kept as read.
    object.collection_time[level - 1] = framesOf(object.collection_time[level - 1]);
    object.clean_check_time[level - 1] = kCleanCheckSeconds;
}

// Calls `apply` for each row that names an object and a level of the catalogue.
template <class Apply> void forEachGrade(const char* table, const FirstById& objects, Apply apply)
{
    for (const picojson::value& row : masterRows(table)) {
        // A row without an id asks for -1 and not for 0, which would find the dummy road.
        const auto found = objects.find(columnInt(row, "object_id", -1));
        const int level = columnInt(row, "object_lv");
        // The callbacks write to index level - 1 without a check of their own, so levels outside
        // the object's lists must be dropped here.
        if (found != objects.end() && level >= 1 && level <= found->second->levels()) {
            apply(*found->second, level, row);
        }
    }
}

void readGrades()
{
    FirstById objects;
    for (const auto& entry : buildingImageData) {
        // emplace leaves an id that is already there alone, which is what keeps the first entry.
        objects.emplace(entry->object_id, entry.get());
    }
    forEachGrade("master_object_grade", objects, [](BuildingImageData& object, int level, const auto& row) {
        readGrade(object, level, row.template get<picojson::object>());
        // Must come after readGrade, which would overwrite the corrected pattern with the table's.
        correctAnimation(object, level);
    });
    // Event factories yield products only, between a least and a most in the two slots.
    forEachGrade(
        "master_event_factory_grade", objects, [](BuildingImageData& object, int level, const auto& row) {
            // Runs after the common grades and clears what they may have set for this level:
            // coins, costs, energy and satisfaction.
            for (const auto list :
                 {&BuildingImageData::object_collection_coin, &BuildingImageData::collection_time,
                  &BuildingImageData::object_repair_coin, &BuildingImageData::object_sell_price,
                  &BuildingImageData::object_supply_energy, &BuildingImageData::object_consume_energy,
                  &BuildingImageData::object_sell_citymedal, &BuildingImageData::object_satisfaction_pt}) {
                (object.*list)[level - 1] = 0;
            }
            // The slots hold bounds here, not two products: min_volume 2 and max_volume 6 put 2
            // into slot 0 and 6 into slot 1. The times follow the same pattern.
            object.production_volume[0][level - 1] = columnInt(row, "min_volume");
            object.production_volume[1][level - 1] = columnInt(row, "max_volume");
            object.production_time[0][level - 1] = columnInt(row, "min_time");
            object.production_time[1][level - 1] = columnInt(row, "max_time");
        });
}

void addItemsAndBackgrounds()
{
    for (const Item& item : storageItems()) {
        addItem(item.stored_as, "", item.picture, nameOf(item));
    }
    for (const picojson::value& row : masterRows("master_background")) {
        if (row.is<picojson::object>()) {
            const int id = columnInt(row, "background_id");
            // Backgrounds are shifted by kBackgroundIds to share the id space of the catalogue.
            // reloadGameDataString builds the same sum to find them again, so the two must change
            // together.
            addItem(kBackgroundIds + id, "res/bg/", backgroundPicture(id),
                    columnLocalText(row, "background_name"));
        }
    }
}

void addProducts()
{
    // Products go to a list of their own, outside buildingImageDataMap, so their ids may equal
    // those of buildings.
    for (const picojson::value& row : masterRows("master_production")) {
        if (row.is<picojson::object>()) {
            const int id = columnInt(row, "production_id");
            productionImagedata.push_back(std::make_unique<ProductionImageData>(
                ProductionImageData{id, id, columnLocalText(row, "production_name")}));
        }
    }
}
} // namespace

BuildingImageData::BuildingImageData(int object_id, int levels) : object_id(object_id)
{
    resizeLevels(levels);
}

void BuildingImageData::resizeLevels(int n)
{
    // Lists named in the table are sized here without further code. The check time and the
    // production ids are not in it and need their own lines; a list left unsized would be written
    // past its end when grades are read.
    for (const GradeColumn& column : kGradeColumns) {
        column.of(*this).resize(n);
    }
    clean_check_time.resize(n);
    for (Levels& product : production_id) {
        product.resize(n, -1);
    }
}

void createGameData()
{
    // The map goes first, as its pointers would dangle once the list is cleared. Pointers to
    // entries that others took before this call are no longer valid after it.
    buildingImageDataMap.clear();
    buildingImageData.clear();
    productionImagedata.clear();

    addDummyRoad();
    addObjects();
    // Needs the objects in place, and runs before items are added, so grade rows can reach objects
    // and the dummy road only.
    readGrades();
    addItemsAndBackgrounds();
    addProducts();

    // Done last, when the entries of all tables are in the list. Assignment lets a later entry
    // replace an earlier one of the same id.
    for (const auto& entry : buildingImageData) {
        buildingImageDataMap[entry->object_id] = entry.get();
    }
}

void reloadGameDataString()
{
    // Gathers the names by id first, so that the catalogue is gone through once.
    std::unordered_map<int, std::string> names;
    for (const picojson::value& row : masterRows("master_object")) {
        names.emplace(columnInt(row, "object_id"), columnLocalText(row, "object_name"));
    }
    for (const Item& item : storageItems()) {
        names.emplace(item.stored_as, nameOf(item));
    }
    for (const picojson::value& row : masterRows("master_background")) {
        names.emplace(kBackgroundIds + columnInt(row, "background_id"),
                      columnLocalText(row, "background_name"));
    }
    for (const auto& entry : buildingImageData) {
        // Entries are changed where they stand, so pointers in buildingImageDataMap stay valid. An
        // id without a name in the tables keeps the one it had.
        if (const auto found = names.find(entry->object_id); found != names.end()) {
            entry->object_name = found->second;
        }
    }
}
