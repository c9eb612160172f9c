/*
 * Turns catalogue figures and player records into the short texts that building dialogs share, and
 * sorts out producers and their chosen product.
 */
#include "town/building_texts.h"

#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/player_records.h"
#include "records/text.h"

#include <algorithm>

bool isProducer(int object_id)
{
    // Either test is enough: a factory by category counts whatever its subcategory.
    return searchImageBuildCategoryType(object_id) == CATEGORY_FACTORY ||
           searchImageBuildCategory(object_id) == SUBCATEGORY_PRODUCER;
}

int slotOf(const Build_Object& building)
{
    // production_type counts from one, so 3 gives 2. Both 0 and 1 give 0, so the result can't tell
    // "no choice" from the first product.
    return std::max(building.production_type - 1, 0);
}

std::string incomeText(int coins)
{
    return coins < 1 ? "-" : formatNumber(coins);
}

std::string timeText(int frames)
{
    return frames < 1 ? "--:--:--" : getStringTime(frames);
}

std::string sizeText(int object_id)
{
    const engine::Size size = searchImageGridSize(object_id);
    return formatNumber(int(size.width)) + localText("ls00072", "×") + formatNumber(int(size.height));
}

std::string levelText(int level, int object_id)
{
    return formatNumber(level) + " / " + formatNumber(searchImageUpgradeMax(object_id));
}

std::string ofCrystals(int price)
{
    return formatNumber(price) + " / " + getFormatedCrystalSmallStr();
}

std::string lockedText(int action_id)
{
    const auto action = std::ranges::find_if(
        action_data, [action_id](const auto& row) { return row->action_id == action_id; });
    // An unknown action gives an empty text.
    if (action == action_data.end()) {
        return {};
    }
    // The city row whose level unlocks the action supplies the population; without such a row 0 is
    // shown.
    const picojson::value* city = findMasterRow("master_city_lv", "city_lv", (*action)->unlock_level);
    return formatText(localText("ls06009", "%sの機能はロックされています。\n街の人口『%s"),
                      (*action)->action_name, formatNumber(city ? columnInt(*city, "population") : 0)) +
           localText("ls06010", "人』達成で解放されます。");
}
