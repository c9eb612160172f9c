#pragma once

#include "records/owned.h"

#include <array>
#include <string>
#include <unordered_map>
#include <vector>

// BuildingImageData::category and subcategory: ids of the master tables - 1.
enum ObjectCategory : int {
    CATEGORY_HOUSE = 0,
    CATEGORY_SHOP = 1,
    CATEGORY_FACTORY = 2,
    CATEGORY_PUBLIC = 3,
    CATEGORY_DECORATION = 4,
    CATEGORY_ROAD = 5,  // the last one that satisfies the citizens
    CATEGORY_PLANT = 6, // makes electricity
    CATEGORY_EVENT = 7,
    CATEGORY_CITYHALL = 8,
    CATEGORY_CUSTOM_PART = 9,
};
enum ObjectSubcategory : int {
    SUBCATEGORY_DUMMY_ROAD = 11,
    SUBCATEGORY_ITEM = 1000, // backgrounds and roads too
    SUBCATEGORY_LAND = 1001, // ponds and other key objects of sites
    SUBCATEGORY_CITYHALL = 1002,
    SUBCATEGORY_CUSTOM_ZONE = 1003, // decorations that stand in the city hall's zone only
    SUBCATEGORY_EVENT = 1004,       // the event's building
    SUBCATEGORY_PRODUCER = 1005,    // products, though of another category: the event's factory
};

inline constexpr int kBackgroundIds = 6000; // object id of a background: this and its own

// Everything that the player can place, own or count, with its values level by level: element L - 1
// belongs to level L. Read them through catalogue_lookups.h, which knows the limits.
struct BuildingImageData
{
    using Levels = std::vector<int>;
    using Slots = std::array<Levels, 2>; // first and second product

    BuildingImageData(int object_id, int levels);

    // Gives every list n levels; new ones are 0.
    void resizeLevels(int n);
    int levels() const { return static_cast<int>(object_collection_coin.size()); }

    int object_id;
    std::string image_dir;        // ends in "/"
    std::string image_name;       // objects: without level, pattern and ending
    std::string saved_image_name; // the own one while another look is shown
    std::string object_name;
    int object_w = 1, object_h = 1;
    int build_type = 0;              // BuildType
    int subcategory = 0;             // ObjectSubcategory, else master id - 1
    int category = -1;               // ObjectCategory: master id - 1
    std::string object_upgrade_type; // "coin", "cristal" or "citymedal"
    int build_cost = 0;
    int tab = 15;
    int object_rarity = 0;
    int max_level = 1;
    int build_consume_stamina = 0;

    Levels design_change_cost;
    Levels upgrade_cost;
    Levels object_sell_price;
    Levels object_sell_citymedal;
    Levels object_collection_coin;
    Levels object_supply_energy;
    Levels object_consume_energy;
    Levels collection_time; // frames
    Levels object_repair_coin;
    Levels object_satisfaction_pt;
    Levels object_anm_pattern;
    Levels object_anm_frame;
    Levels object_clean_probability;
    Levels clean_check_time; // seconds
    Levels object_break_probability;
    Levels object_break_up_probability;
    Levels object_break_max_probability;
    Levels list_size_rate;   // percent
    Levels detail_size_rate; // percent
    Levels offset_x;
    Levels offset_y;
    Levels upgrade_stamina;
    Slots production_id; // -1 = empty slot
    Slots production_volume;
    Slots production_time; // seconds
    Slots production_quantity;
};

struct ProductionImageData
{
    int production_id = 0;
    int icon_id = 0;
    std::string production_name;
};

extern OwnedList<BuildingImageData> buildingImageData;
extern std::unordered_map<int, BuildingImageData*> buildingImageDataMap; // of two equal ids the later
extern OwnedList<ProductionImageData> productionImagedata;

// Builds the catalogue and the product list from the master tables.
void createGameData();
// Names again, after a change of language.
void reloadGameDataString();
