/*
 * Reads single values out of the catalogue, the shop rows, the unlock lists and the rewards, and
 * turns failed searches into plain fallback values. A question about an object first finds its
 * entry through searchImageObjetPtr, is then usually checked against the object's highest level,
 * and ends in a bounds-checked read of one list. The helpers at the top take pointers to members,
 * so the many public functions differ mainly in the field that they name. The tables are shared
 * globals and have to be filled before the first question. Only two functions write:
 * searchImageObjetPtr completes the index, and searchImageInBuildCost changes a price.
 */
#include "records/catalogue_lookups.h"

#include "engine/platform.h"
#include "records/catalogue.h"
#include "records/player_records.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/text.h"

#include <algorithm>

namespace {
// Break chances count in ten-thousandths: 250 means 2.5 percent.
constexpr int kLotteryRange = 10000;

// Levels start at 1, so level 1 reads element 0. With five elements level 5 reads element 4, while
// levels 0, 6 and below zero give the fallback.
template <class T> T valueAt(const std::vector<T>& list, int level, T otherwise = {})
{
    return level >= 1 && level <= static_cast<int>(list.size()) ? list[level - 1] : otherwise;
}

int valueOf(int id, int BuildingImageData::*field)
{
    const BuildingImageData* object = searchImageObjetPtr(id);
    return object ? object->*field : 0;
}

// The object, if it has this level.
const BuildingImageData* withLevel(int id, int level)
{
    // Levels of 0 and below pass here; valueAt turns them away afterwards.
    const BuildingImageData* object = searchImageObjetPtr(id);
    return object && level <= object->max_level ? object : nullptr;
}

// Two limits apply: the object's max_level and the length of the list. A list may hold more
// elements than the object has levels, and those beyond max_level read as 0.
int levelValue(int id, int level, BuildingImageData::Levels BuildingImageData::*list)
{
    const BuildingImageData* object = withLevel(id, level);
    return object ? valueAt(object->*list, level) : 0;
}

int slotValue(const BuildingImageData& object, BuildingImageData::Slots BuildingImageData::*list, int slot,
              int level)
{
    // A negative slot counts as the first one. Callers for which it means "no slot" have to test
    // it before.
    slot = std::max(slot, 0);
    return slot < 2 ? valueAt((object.*list)[slot], level) : 0;
}

// Takes level 0 as level 1 and doesn't check max_level. A missing, zero or negative rate becomes
// 100, so the result is always positive.
int sizeRate(int id, int level, BuildingImageData::Levels BuildingImageData::*list)
{
    const BuildingImageData* object = searchImageObjetPtr(id);
    const int rate = object ? valueAt(object->*list, level == 0 ? 1 : level) : 0;
    return rate > 0 ? rate : 100;
}

// CURRENCY_NONE is 0, which lets callers use the result directly as a condition.
int currency(const std::string& word)
{
    return word == "coin"        ? CURRENCY_COIN
           : word == "cristal"   ? CURRENCY_CRYSTAL
           : word == "citymedal" ? CURRENCY_RECYCLE
                                 : CURRENCY_NONE;
}

// Currency of the first shop row of the object that has one.
int shopCurrency(int object_id)
{
    // Rows with an unknown currency word are passed over, so a later row of the same object can
    // still decide.
    for (const auto& row : shopdata) {
        if (row->object_id == object_id && currency(row->shop_type)) {
            return currency(row->shop_type);
        }
    }
    return CURRENCY_NONE;
}

// Takes the first row whatever its currency, so it can be another row than the one that
// shopCurrency reads.
const ShopData* firstShopRow(int object_id)
{
    const auto found = std::ranges::find(shopdata, object_id, [](const auto& row) { return row->object_id; });
    return found == shopdata.end() ? nullptr : found->get();
}

const BuildingImageData* firstOfSubcategory(int subcategory)
{
    const auto found = std::ranges::find(buildingImageData, subcategory,
                                         [](const auto& object) { return object->subcategory; });
    return found == buildingImageData.end() ? nullptr : found->get();
}
} // namespace

// Asks the index first and falls back to the list. The index keeps plain pointers, so an entry has
// to stay alive for as long as it is indexed.
BuildingImageData* searchImageObjetPtr(int id)
{
    if (const auto found = buildingImageDataMap.find(id); found != buildingImageDataMap.end()) {
        return found->second;
    }
    // Entries added behind the index are taken into it when first asked for.
    if (buildingImageDataMap.size() < buildingImageData.size()) {
        // Runs from the back, so of equal ids the one added last is found. The hit goes into the
        // index and the next call needs no search.
        for (auto entry = buildingImageData.rbegin(); entry != buildingImageData.rend(); ++entry) {
            if ((*entry)->object_id == id) {
                return buildingImageDataMap[id] = entry->get();
            }
        }
    }
    return nullptr;
}

// Searches from the front without the index, so of equal ids it gives the place of the first.
int searchImageObjetId(int id)
{
    const auto found =
        std::ranges::find(buildingImageData, id, [](const auto& object) { return object->object_id; });
    return found == buildingImageData.end() ? -1 : static_cast<int>(found - buildingImageData.begin());
}

int searchImageColorCost(int id, int level)
{
    return levelValue(id, level, &BuildingImageData::design_change_cost);
}

int searchImageUpgradeCost(int id, int level)
{
    return levelValue(id, level, &BuildingImageData::upgrade_cost);
}

int searchImageCoinSell(int id, int level)
{
    return levelValue(id, level, &BuildingImageData::object_sell_price);
}

int searchImagePointsSell(int id, int level)
{
    return levelValue(id, level, &BuildingImageData::object_sell_citymedal);
}

int searchImageElcMake(int id, int level)
{
    return levelValue(id, level, &BuildingImageData::object_supply_energy);
}

int searchImageElcUse(int id, int level)
{
    return levelValue(id, level, &BuildingImageData::object_consume_energy);
}

int searchImageRepair(int id, int level)
{
    return levelValue(id, level, &BuildingImageData::object_repair_coin);
}

int searchImageSatisfaction(int id, int level)
{
    return levelValue(id, level, &BuildingImageData::object_satisfaction_pt);
}

int searchImageCleanProb(int id, int level)
{
    return levelValue(id, level, &BuildingImageData::object_clean_probability);
}

int searchImageCleanCheckTime(int id, int level)
{
    return levelValue(id, level, &BuildingImageData::clean_check_time);
}

int searchImageUpgradeUseStamina(int id, int level)
{
    return levelValue(id, level, &BuildingImageData::upgrade_stamina);
}

int searchImageAnmPattern(int id, int level)
{
    // The event's building has one picture less than it has levels.
    const bool stepUp = id == mynetdata->event_object && level > 4;
    // For the event's building above level 4 the max_level check is left out and the level before
    // is read: level 5 shows the pattern of level 4, level 6 that of level 5. While another look
    // is shown, the result is 0.
    const BuildingImageData* object = stepUp ? searchImageObjetPtr(id) : withLevel(id, level);
    return object && object->saved_image_name.empty()
               ? valueAt(object->object_anm_pattern, stepUp ? level - 1 : level)
               : 0;
}

int searchImageAnmFrame(int id, int level)
{
    const BuildingImageData* object = searchImageObjetPtr(id);
    // Level 6 shares the frame value of level 5. The 1 stands in for a missing element only; a
    // stored 0 is returned as it is.
    return object ? valueAt(object->object_anm_frame, level == 6 ? 5 : level, 1) : 1;
}

bool searchImageLotBreak(int id, int level, int count)
{
    const BuildingImageData* object = searchImageObjetPtr(id);
    if (!object) {
        return false;
    }
    // The chance grows with count up to a cap. With a base of 100, a step of 50 and a count of 4
    // it is 300; a cap of 250 then leaves 250 in 10000. The sum is made in 64 bits because count
    // times step could overflow an int.
    const std::int64_t chance = valueAt(object->object_break_probability, level) +
                                std::int64_t{count} * valueAt(object->object_break_up_probability, level);
    const std::int64_t highest = valueAt(object->object_break_max_probability, level);
    return engine::random31() % kLotteryRange < std::min(chance, highest);
}

int searchListRate(int id, int level)
{
    return sizeRate(id, level, &BuildingImageData::list_size_rate);
}

int searchDetailRate(int id, int level)
{
    return sizeRate(id, level, &BuildingImageData::detail_size_rate);
}

// Level 0 uses the offsets of level 1, as the size rates do.
engine::Vec2 searchOffset(int id, int level)
{
    const BuildingImageData* object = searchImageObjetPtr(id);
    if (!object) {
        return {};
    }
    level = level == 0 ? 1 : level;
    return {static_cast<float>(valueAt(object->offset_x, level)),
            static_cast<float>(valueAt(object->offset_y, level))};
}

int searchImageBegi(int id, int level, int slot)
{
    // A negative slot is refused here, since slotValue would read it as the first. The -1 of an
    // empty slot becomes 0.
    const BuildingImageData* object = slot >= 0 ? withLevel(id, level) : nullptr;
    return object ? std::max(slotValue(*object, &BuildingImageData::production_id, slot, level), 0) : 0;
}

// An empty or unknown slot is looked up as product 0, so it counts as locked as long as the unlock
// list holds no 0.
bool searchImageProductUnlock(int id, int level, int slot)
{
    const int product = searchImageBegi(id, level, slot);
    return std::ranges::find(unlock_product_id, product) != unlock_product_id.end();
}

// Reads production_quantity; the field production_volume is what searchImageCoinIn returns.
int searchImageProductionVolume(int id, int level, int slot)
{
    const BuildingImageData* object = withLevel(id, level);
    return object ? slotValue(*object, &BuildingImageData::production_quantity, slot, level) : 0;
}

int searchImageCoinIn(int id, int level, int slot)
{
    const BuildingImageData* object = withLevel(id, level);
    if (!object) {
        return 0;
    }
    // A volume of 0 marks a slot without a product, and the coins of the level are returned in its
    // place.
    const int volume = slotValue(*object, &BuildingImageData::production_volume, slot, level);
    return volume ? volume : valueAt(object->object_collection_coin, level);
}

int searchImageCreatetime(int id, int level, int slot)
{
    const BuildingImageData* object = withLevel(id, level);
    if (!object) {
        return 0;
    }
    // Uses the same test as searchImageCoinIn, so amount and time belong to the same output.
    // Production times are stored in seconds and need converting; collection_time is in frames
    // already.
    return slotValue(*object, &BuildingImageData::production_volume, slot, level)
               ? framesOf(slotValue(*object, &BuildingImageData::production_time, slot, level))
               : valueAt(object->collection_time, level);
}

std::string searchImageBuildName(int id)
{
    const BuildingImageData* object = searchImageObjetPtr(id);
    return object ? object->object_name : "";
}

engine::Size searchImageGridSize(int id)
{
    const BuildingImageData* object = searchImageObjetPtr(id);
    return object ? engine::Size{static_cast<float>(object->object_w), static_cast<float>(object->object_h)}
                  : engine::Size{};
}

int searchImageBuildType(int id)
{
    return valueOf(id, &BuildingImageData::build_type);
}

int searchImageBuildCategory(int id)
{
    return valueOf(id, &BuildingImageData::subcategory);
}

// An unknown id gives 0, which is also CATEGORY_HOUSE. Callers that must tell them apart have to
// check the id first.
int searchImageBuildCategoryType(int id)
{
    return valueOf(id, &BuildingImageData::category);
}

bool isDecor(int id)
{
    const int category = searchImageBuildCategoryType(id);
    return category == CATEGORY_DECORATION || category == CATEGORY_ROAD;
}

// Needs a known id: an unknown one reads as category 0 and subcategory 0, which passes every test
// here.
bool hasColors(int id)
{
    const int category = searchImageBuildCategoryType(id);
    return !isDecor(id) && category != CATEGORY_CITYHALL && category != CATEGORY_CUSTOM_PART &&
           searchImageBuildCategory(id) != SUBCATEGORY_ITEM;
}

int searchImageBuildCost(int id)
{
    return valueOf(id, &BuildingImageData::build_cost);
}

int searchImageBuildUseStamina(int id)
{
    return valueOf(id, &BuildingImageData::build_consume_stamina);
}

int searchImageUpgradeMax(int id)
{
    return valueOf(id, &BuildingImageData::max_level);
}

int searchImageRare(int id)
{
    return valueOf(id, &BuildingImageData::object_rarity);
}

int searchImageTab(int id)
{
    return valueOf(id, &BuildingImageData::tab);
}

int searchImageUpgradeType(int id)
{
    const BuildingImageData* object = searchImageObjetPtr(id);
    return object ? currency(object->object_upgrade_type) : CURRENCY_NONE;
}

// Reads the pattern list directly, because searchImageAnmPattern gives 0 as long as
// saved_image_name is set.
bool searchImageSubName(int id)
{
    const BuildingImageData* object = searchImageObjetPtr(id);
    return object && !object->saved_image_name.empty() && valueAt(object->object_anm_pattern, 1) > 0;
}

bool searchImageBuildUnlock(int id)
{
    return std::ranges::find(unlock_build_id, id) != unlock_build_id.end();
}

// Changes the shared entry, so every later searchImageBuildCost for this id sees the new price.
// Unknown ids are ignored.
void searchImageInBuildCost(int id, int cost)
{
    if (BuildingImageData* object = searchImageObjetPtr(id)) {
        object->build_cost = cost;
    }
}

// The shop's currency goes first; the upgrade currency serves objects without a usable shop row.
int searchImageShopType(int id)
{
    const int type = shopCurrency(id);
    return type ? type : searchImageUpgradeType(id);
}

// An object without a shop row has CURRENCY_NONE and can be recycled. With several rows the first
// known currency decides.
bool canRecycle(int id)
{
    return shopCurrency(id) != CURRENCY_COIN;
}

// The fallback is 9999 because 0 is a valid category.
int searchImageBuildsubCategoryToCategory(int subcategory)
{
    const BuildingImageData* object = firstOfSubcategory(subcategory);
    return object ? object->category : 9999;
}

// 999 means that no object has this subcategory; if the first one has no shop row, the result is
// 0.
int searchImageBuildCategoryToBuildLV(int subcategory)
{
    const BuildingImageData* object = firstOfSubcategory(subcategory);
    return object ? searchImagePurchaseLimit(object->object_id) : 999;
}

// Goes on past objects without a shop currency, so the answer can come from a later object than
// the first of the subcategory.
int searchImageBuildCategoryToShopType(int subcategory)
{
    for (const auto& object : buildingImageData) {
        if (object->subcategory == subcategory) {
            if (const int type = shopCurrency(object->object_id)) {
                return type;
            }
        }
    }
    return 999;
}

// A result of 0 can mean no shop row as well as a stored 0.
int searchImagePurchaseLimit(int object_id)
{
    const ShopData* row = firstShopRow(object_id);
    return row ? row->object_purchaselimit : 0;
}

int searchShopDisplayID(int object_id)
{
    const ShopData* row = firstShopRow(object_id);
    return row ? row->object_shop_display_id : 0;
}

std::string searchProductName(int production_id)
{
    const auto found = std::ranges::find(productionImagedata, production_id,
                                         [](const auto& product) { return product->production_id; });
    return found == productionImagedata.end() ? "" : (*found)->production_name;
}

// Searches from the back, so of equal ids the later reward counts. The pointer refers into
// master_reward and must not be kept beyond its entry.
const M_REWARD* searchReward(int reward_id)
{
    const auto found = std::find_if(master_reward.rbegin(), master_reward.rend(),
                                    [&](const auto& reward) { return reward->reward_id == reward_id; });
    return found == master_reward.rend() ? nullptr : found->get();
}
