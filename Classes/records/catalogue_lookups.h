#pragma once

#include "engine/geometry.h"

#include <string>

struct BuildingImageData;
struct M_REWARD;

// Single values of the catalogue and of the master tables. An unknown id, level or slot gives 0 unless said
// otherwise.

BuildingImageData* searchImageObjetPtr(int id); // null
int searchImageObjetId(int id);                 // place in buildingImageData; -1

// --- by object and level ---
int searchImageColorCost(int id, int level);
int searchImageUpgradeCost(int id, int level);
int searchImageCoinSell(int id, int level);   // coins
int searchImagePointsSell(int id, int level); // recycle points
int searchImageElcMake(int id, int level);    // electricity
int searchImageElcUse(int id, int level);
int searchImageRepair(int id, int level);
int searchImageSatisfaction(int id, int level);
int searchImageCleanProb(int id, int level);
int searchImageCleanCheckTime(int id, int level); // seconds
int searchImageUpgradeUseStamina(int id, int level);
int searchImageAnmPattern(int id, int level);
int searchImageAnmFrame(int id, int level);             // 1
bool searchImageLotBreak(int id, int level, int count); // draws whether it breaks
int searchListRate(int id, int level);                  // percent; 100
int searchDetailRate(int id, int level);                // percent; 100
engine::Vec2 searchOffset(int id, int level);

// --- by object, level and product slot, 0 or 1 ---
int searchImageBegi(int id, int level, int slot); // product id
bool searchImageProductUnlock(int id, int level, int slot);
int searchImageProductionVolume(int id, int level, int slot);
int searchImageCoinIn(int id, int level, int slot);     // products, or coins of a building without
int searchImageCreatetime(int id, int level, int slot); // frames

// --- by object ---
std::string searchImageBuildName(int id);
std::string searchImageBuildCategoryName(int id); // of the subcategory
engine::Size searchImageGridSize(int id);         // cells
int searchImageBuildType(int id);                 // BuildType
int searchImageBuildCategory(int id);             // subcategory
int searchImageBuildCategoryType(int id);         // category
bool isDecor(int id);                             // decorations and roads, which have one level
inline constexpr int kBuildingColors = 5;
bool hasColors(int id);
int searchImageBuildCost(int id);
int searchImageBuildUseStamina(int id);
int searchImageUpgradeMax(int id);
int searchImageRare(int id);
int searchImageTab(int id);
bool searchImageSubName(int id); // another look is shown, and the own one is animated
bool searchImageBuildUnlock(int id);
bool searchFactoryUnlock(int id); // can be made from other buildings
void searchImageInBuildCost(int id, int cost);

// Currencies of shop and upgrades.
enum Currency : int {
    CURRENCY_NONE = 0,
    CURRENCY_COIN = 1,
    CURRENCY_CRYSTAL = 2,
    CURRENCY_RECYCLE = 3,
};
int searchImageUpgradeType(int id); // Currency
int searchImageShopType(int id);    // Currency
bool canRecycle(int id);            // all but what the shop sells for coins

// --- by subcategory: the first object of it ---
int searchImageBuildsubCategoryToCategory(int subcategory); // 9999
int searchImageBuildCategoryToBuildLV(int subcategory);     // 999
int searchImageBuildCategoryToShopType(int subcategory);    // Currency; 999

// --- shop, products, rewards ---
int searchImagePurchaseLimit(int object_id);
int searchShopDisplayID(int object_id);
std::string searchProductName(int production_id);
const M_REWARD* searchReward(int reward_id); // null

// --- city halls and their custom parts ---
int searchImageCityhallStorage(int cityhall_id, int grade);
int searchImageCityhallExp(int cityhall_id, int grade);
int searchImageCityHall(int cityhall_id);       // object id
int searchImageCastumID(int central_object_id); // object id
// Rate, its type and a description; the texts stay as they are for an unknown object.
int searchImageCastumRate(int object_id, std::string& rate_type, std::string& detail);

// --- events and raids: 1 = the object is special; else the outputs stay as they are ---
int getEventSpBuild(int object_id, int* kind); // 1 character, 2 drop, 3 event points, 0 none
int getRaidSpBuild(int raid_object_id, int* character_id, std::string* type_name);
