/*
 * Counts what the town's buildings give to the satisfaction and tells the server when the sum has
 * changed. countSatisfaction starts from the levels that the reply gave for the other maps, adds
 * the objects of the map on show, and caps twice: by subcategory, then by category.
 * reportSatisfaction adds up all maps and holds back a new message while satisfaction_dirty marks
 * one as under way.
 */
#include "town/satisfaction.h"

#include "net/connection.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/master_data.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "widgets/dialog_count.h"

#include <algorithm>
#include <limits>

namespace {

constexpr int kCategories = 6; // with caps

// The map id is used as an index, so one outside the range falls to the nearest map.
int shownMap()
{
    return std::clamp(shown_town.map_id, 0, kMaps - 1);
}

void cut(int& value, int limit, int& overflow)
{
    // Adds to the overflow and never takes from it: 120 with a limit of 100 and an overflow of 5
    // becomes 100 and 25.
    if (value > limit) {
        overflow += value - limit;
        value = limit;
    }
}

// Categories by subcategory; asking for one searches the catalogue.
class Categories
{
public:
    bool isBuilding(int subcategory)
    {
        // 0 is not asked yet, 1 a building or road, -1 something else. The caller must have
        // checked the range, as it is the index.
        int& known = m_known[std::size_t(subcategory)];
        if (known == 0) {
            known = searchImageBuildsubCategoryToCategory(subcategory) <= CATEGORY_ROAD ? 1 : -1;
        }
        return known > 0;
    }

private:
    std::array<int, kSatisfactionIds> m_known{};
};

int total(const SatisfactionTable& table)
{
    // Summed in 64 bits and then held at the largest int, so large tables can't wrap to a negative
    // total.
    std::int64_t sum = 0;
    for (const auto& map : table) {
        for (const int value : map) {
            sum += value;
        }
    }
    return int(std::min<std::int64_t>(sum, std::numeric_limits<int>::max()));
}

// Numbers count from 1 and cover the map on show alone: values 20 and 0 give "1=20#2=0#".
std::string listed(const SatisfactionTable& table, int count)
{
    std::string text;
    for (int i = 0; i < count; ++i) {
        text += std::to_string(i + 1) + "=" + std::to_string(table[std::size_t(shownMap())][std::size_t(i)]) +
                "#";
    }
    return text;
}

// With one of the tables empty, every town would count as one without people.
bool hasTables()
{
    return !array_subb.empty() && total(category_limit) > 0 && total(subcategory_limit) > 0;
}

bool townIsBusy()
{
    return mydata->mission_window_level > 0 || mydata->result_effect || isDialogOpen() ||
           mydata->raid_starting || mydata->scene_mode == SCENE_RAID_START;
}

} // namespace

void gameScene::checkSatisfaction(int type, int value)
{
    auto& shown = mynetdata->category_satisfaction;
    if (type >= 0 && type < int(shown.size())) {
        shown[std::size_t(type)] = value;
    }
}

Satisfaction countSatisfaction(gameScene& town)
{
    Satisfaction result;
    Categories categories;
    const std::size_t map = std::size_t(shownMap());
    for (const auto& object : build_objects) {
        const int subcategory = searchImageBuildCategory(object->object_id);
        if (subcategory < 0 || subcategory >= kSatisfactionIds || !categories.isBuilding(subcategory)) {
            continue;
        }
        const std::size_t i = std::size_t(subcategory);
        const int points = searchImageSatisfaction(object->object_id, object->grade);
        // Raw points go in uncapped next to the capped ones. With a limit of 100, a level of 90
        // and 30 points, the capped table holds 100 and the overflow gains 20.
        result.rawSubcategory[map][i] += points;
        result.subcategory[map][i] += points;
        cut(result.subcategory[map][i], subcategory_limit[map][i], result.overflow[map][i]);
    }
    static const std::string categoryColumn = "category_id", subcategoryColumn = "subcategory_id";
    for (std::size_t k = 0; k < kMaps; ++k) {
        for (const picojson::value& row : array_subb) {
            // The table counts both ids from 1, the arrays from 0; a missing or unfit id is caught
            // by the range test.
            const int category = columnInt(row, categoryColumn) - 1;
            const int subcategory = columnInt(row, subcategoryColumn) - 1;
            if (category < 0 || category >= kCategories || subcategory < 0 ||
                subcategory >= kSatisfactionIds) {
                continue;
            }
            const std::size_t c = std::size_t(category), s = std::size_t(subcategory);
            result.rawCategory[k][c] += result.rawSubcategory[k][s];
            result.category[k][c] += result.subcategory[k][s];
            // What the category's cap cuts off is booked under the subcategory just added. With a
            // limit of 150, subcategories of 100 and 80 leave 150, and 30 go to the second one's
            // overflow.
            cut(result.category[k][c], category_limit[k][c], result.overflow[k][s]);
            town.checkSatisfaction(category, result.category[k][c]);
        }
    }
    return result;
}

bool reportSatisfaction(const Satisfaction& satisfaction)
{
    MyNetData& net = *mynetdata;
    shown_town.population = std::max(shown_town.population, 0);
    if (townIsBusy() || !shown_town.town_is_whole || !hasTables()) {
        return false;
    }
    const int capped = total(satisfaction.category), overflow = total(satisfaction.overflow);
    const int sum =
        int(std::min<std::int64_t>(std::int64_t{capped} + overflow, std::numeric_limits<int>::max()));
    game_cont->award_best(AWARD_POPULATION, shown_town.population);
    // Stores the new sum and compares the old one in a single step. True therefore means counted,
    // not sent.
    if (std::exchange(net.satisfaction_total, sum) == sum) {
        return true;
    }
    if (net.satisfaction_dirty) {
        // No sum of points is -1, so the next count differs even if the town hasn't changed, and
        // the change held back here isn't forgotten.
        net.satisfaction_total = -1; // sent with the first count after the reply
    } else {
        game_cont->satisfaction_update(capped, listed(satisfaction.rawCategory, kCategories),
                                       listed(satisfaction.rawSubcategory, kSatisfactionIds), overflow);
        net.satisfaction_dirty = true;
    }
    return true;
}
