#pragma once

#include "records/owned.h"

#include <string>
#include <utility>
#include <vector>

// What the shop sells, and what a new city level brings.

struct ShopData
{
    int object_shop_display_id = 0;
    int object_id = 0;
    std::string shop_type; // "coin", "cristal" or "citymedal"
    int flg_special_tab = 0;
    int object_price = 0;
    int object_lvlimit = 0;
    int flg_object_display = 0;
    int object_purchaselimit = 0; // city level from which it is sold
    int rarity = 0;
    std::string sell_start_at;
    std::string sell_end_at;

    // The rarest first.
    static constexpr auto rared_up = [](const auto& a, const auto& b) { return a->rarity > b->rarity; };
};

// An entry of the shop's recommended tab, copied from its ShopData.
struct RecommendShopList
{
    RecommendShopList(int display_id, int object, std::string start, std::string end, int purchaselimit)
        : object_shop_display_id(display_id), object_id(object), object_purchaselimit(purchaselimit),
          sell_start_at(std::move(start)), sell_end_at(std::move(end))
    {
    }

    int object_shop_display_id;
    int object_id;
    int object_purchaselimit;
    std::string sell_start_at;
    std::string sell_end_at;

    // By the level from which they are sold.
    static constexpr auto lvl = [](const auto& a, const auto& b) {
        return a->object_purchaselimit < b->object_purchaselimit;
    };
};

// An extension of the storage that can still be bought.
struct STORAGE_LV
{
    int storage_lv = 0;
    int max_storage = 0;
    int consume_cristal = 0;
    int add_storage_volume = 0;
};

enum LevelUpEntry : int {
    LEVELUP_OBJECT = 0, // now on sale
    LEVELUP_ACTION = 1, // entry_value is the action id
    LEVELUP_POPULATION = 2,
    LEVELUP_PANEL = 10, // the second mission panel
    LEVELUP_EVENT = 11, // a prize for the points of an event
};

// A notice that waits until the town is at rest, such as those that follow a rise of the city level.
struct SHOP_LV
{
    int object_id = 0;
    std::string name;
    LevelUpEntry entry_kind = LEVELUP_OBJECT;
    int entry_value = 0;
};

extern OwnedList<ShopData> shopdata;
extern OwnedList<RecommendShopList> recommend_shop_list;
extern OwnedList<STORAGE_LV> storage_lv;
extern OwnedList<SHOP_LV> lvup_object_list;
extern std::vector<int> lvup_mission_list; // mission ids to announce
