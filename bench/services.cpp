/*
 * Times the catalogue, its look-ups, the search for a free cell and the check of open land, the
 * first three beside a plain way to the same end. Services fills the shared tables and records
 * with made-up data that is the same on each run. The work is sized so that the plain loops have
 * much to walk: 2,000 objects with 5 levels each and a town without a gap. Results go into a
 * volatile variable so that the loops can't be dropped.
 */
#include "bench.h"

#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/grid.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/session.h"

// The searches of the shared services, beside the plain loops that they replace.

namespace {
constexpr int kObjects = 2000, kLevels = 5;
constexpr int kTownSide = 72; // 5,184 objects, no cell free
constexpr int kLookups = 1000000, kPlainLookups = 20000;
constexpr int kChecks = 10000;

// The same list writes the grades and reads them back plainly, so each name asked for exists. For
// 10,000 grades that makes 250,000 readings by name.
constexpr const char* kGradeColumns[] = {
    "object_collection_coin",
    "object_collection_time",
    "object_production1_volume",
    "object_production1_time",
    "object_production2_volume",
    "object_production2_time",
    "object_satisfaction_pt",
    "object_repair_coin",
    "object_sell_price",
    "object_sell_citymedal",
    "object_supply_energy",
    "object_consume_energy",
    "object_anm_pattern",
    "object_anm_frame",
    "upgrade_cost",
    "design_change_cost",
    "object_clean_probability",
    "object_break_probability",
    "object_break_up_probability",
    "object_break_max_probability",
    "list_size_rate",
    "detail_size_rate",
    "offset_x",
    "offset_y",
    "upgrade_stamina",
};

void fillTables()
{
    picojson::array objects, grades;
    for (int id = 1; id <= kObjects; ++id) {
        objects.emplace_back(picojson::object{{"object_id", picojson::value(double(id))},
                                              {"object_name", picojson::value("building")},
                                              {"max_level", picojson::value(double(kLevels))},
                                              {"satisfaction_category_id", picojson::value(1.0)}});
        for (int level = 1; level <= kLevels; ++level) {
            picojson::object grade{{"object_id", picojson::value(double(id))},
                                   {"object_lv", picojson::value(double(level))}};
            for (const char* column : kGradeColumns) {
                // Each column holds its level, so the selling price at level 3, for example, is 3.
                grade[column] = picojson::value(double(level));
            }
            grades.emplace_back(std::move(grade));
        }
    }
    master_data["master_object"] = picojson::value(std::move(objects));
    master_data["master_object_grade"] = picojson::value(std::move(grades));
}

// Each grade row looks for its object along the list, and for each column by name.
int readGradesPlainly()
{
    // Needs the catalogue to be made already, as each row's object is looked up there before its
    // columns are read.
    int sum = 0;
    for (const picojson::value& row : masterRows("master_object_grade")) {
        if (searchImageObjetId(columnInt(row, "object_id")) >= 0) {
            for (const char* column : kGradeColumns) {
                sum += columnInt(row, column);
            }
        }
    }
    return sum;
}

void buildTown()
{
    area_check.push_back(std::make_shared<AREA_DATA>(AREA_DATA{0, 1, 1}));
    for (int x = 0; x < kTownSide; ++x) {
        for (int y = 0; y < kTownSide; ++y) {
            // Coordinates are shifted by 100 in both directions: cell (2, 5) is at 102 *
            // kGridCells + 105. The grid and the list of buildings must tell the same story, so
            // each cell is marked here and gets its own building of one by one.
            view_grid_obj[std::size_t(x + 100) * kGridCells + std::size_t(y + 100)] = {1, 1, 1};
            auto object = std::make_shared<Build_Object>();
            object->object_id = 1;
            object->grid_x = x;
            object->grid_y = y;
            object->grid_w = object->grid_h = 1;
            build_objects.push_back(std::move(object));
        }
    }
}

// Holds the shared state for the length of the benchmark. The order in the constructor counts: the
// session first, then the tables, then the catalogue made from them, then the town.
struct Services
{
    Services()
    {
        mynetdata = &session;
        fillTables();
        createGameData();
        buildTown();
    }
    ~Services()
    {
        // These are globals and would outlive the benchmark. The pointer to the session is cleared
        // too, since the session goes with this object.
        build_objects.clear();
        area_check.clear();
        view_grid_obj.fill({});
        buildingImageDataMap.clear();
        buildingImageData.clear();
        master_data.clear();
        mynetdata = nullptr;
    }
    MyNetData session;
};

volatile int keep; // results that the compiler must not drop
} // namespace

BENCH(services)
{
    const Services services;

    // This is the second making; the first was in the constructor of Services.
    const double built = bench::milliseconds(createGameData);
    bench::limit("catalogue of 2,000 objects, 10,000 grades", built, 50);
    bench::compare("  beside", built, "row by row", bench::milliseconds([] { keep = readGradesPlainly(); }),
                   1);

    const double found = bench::milliseconds([] {
        int sum = 0;
        for (int i = 0; i < kLookups; ++i) {
            // The multiplication comes first, then the remainder: i = 0, 1, 2 ask for objects 1,
            // 8, 15, and i = 286 for 3. As 7 and 2,000 share no factor, all the ids come up before
            // one is repeated, and neighbouring look-ups don't ask for neighbouring objects.
            sum += searchImageCoinSell(1 + i * 7 % kObjects, 3);
        }
        keep = sum;
    });
    const double walked = bench::milliseconds([] {
        int sum = 0;
        for (int i = 0; i < kPlainLookups; ++i) {
            // Index 2 is level 3, the same price that the look-up above asks for. The search gives
            // a negative number for an unknown id, but here each id is in the list.
            sum += buildingImageData[std::size_t(searchImageObjetId(1 + i * 7 % kObjects))]
                       ->object_sell_price[2];
        }
        keep = sum;
    });
    bench::limit("1,000,000 catalogue look-ups", found, 50);
    // The plain walk does 20,000 look-ups against 1,000,000, so its time is multiplied by 50.
    bench::compare("  beside", found, "along the list", walked * kLookups / kPlainLookups, 0.1);

    const double searched = bench::milliseconds([] {
        // The middle of the town, 72 / 2. With each cell around it taken, the search can't end
        // early on a free one close by.
        int x = 36, y = 36;
        keep = findFreeCell(x, y, 2, 2, 3);
    });
    const double tried = bench::milliseconds([] {
        int free = 0;
        // Goes through each pair of offset and step without stopping at a find.
        for (const Cell& offset : offset_grid_xy) {
            for (const Cell& step : setting_grid) {
                free += checkBuildGridSize(36 + offset.x + step.x, 36 + offset.y + step.y, 2, 2, -1, -1, -1,
                                           3, false);
            }
        }
        keep = free;
    });
    bench::limit("free cell in a full town of 5,184 objects", searched, 2);
    bench::compare("  beside", searched, "cell after cell", tried, 0.2);

    bench::limit("10,000 checks of open land", bench::milliseconds([] {
                     int open = 0;
                     for (int i = 0; i < kChecks; ++i) {
                         // Walks the cells of a 70 by 70 square row by row, a little more than
                         // twice: i = 75 is cell (5, 1). A block of 3 counted upwards from 69 ends
                         // at 71, the last cell of the town.
                         open += check_grid_space(i % 70, i / 70 % 70, 3, 3, 3);
                     }
                     keep = open;
                 }),
                 2);
}
