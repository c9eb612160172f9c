/*
 * Brings the rows of presents, awards, missions and events into one form, Goods, and tells what
 * such goods are called, how they look and how their amount reads. The type word decides: moneyOf
 * looks it up in kMoney first, then come items and objects, and an unknown word ends in empty text
 * or 0. receive goes the same way to credit money and items through giveBack.
 */
#include "records/goods.h"

#include "records/award_records.h"
#include "records/catalogue_lookups.h"
#include "records/event_records.h"
#include "records/items.h"
#include "records/localized_string.h"
#include "records/mission_records.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/purse.h"
#include "records/text.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr int kMostThings = 999; // shown

struct Money
{
    const char *type, *picture, *key, *japanese;
    std::int64_t Price::*purse;
    int most;   // shown
    bool times; // "×" before the number
};
// Both spellings of the crystal lead to Price::crystals, so either word is credited alike.
// Picture, name, amount and purse are all read from the row, so a new kind of money needs only a
// row here.
constexpr Money kMoney[] = {
    {"coin", "res/mainmenu/bldlist_coin.png", "ls00337", "コイン", &Price::coins, 99'999'999, false},
    {"citymedal", "res/premium/icon_recyclepoint.png", "ls00338", "リサイクルポイント",
     &Price::recycle_points, 99'999'999, false},
    {"cristal", "res/mainmenu/big_crystal.png", "ls00063", "クリスタル", &Price::crystals, 9'999, true},
    {"crystal", "res/mainmenu/big_crystal.png", "ls00063", "クリスタル", &Price::crystals, 9'999, true},
    {"cityhall_point", "res/mission/icon_services.png", "ls01137", "貢献度", &Price::cityhall_points,
     9'999'999, false},
};

const Money* moneyOf(const Goods& goods)
{
    const auto* row =
        std::ranges::find(kMoney, goods.type, [](const Money& money) { return std::string(money.type); });
    return row == std::end(kMoney) ? nullptr : row;
}

bool isThing(const Goods& goods)
{
    return goods.type == "object" || goods.type == "central_object" || goods.type == "item";
}

} // namespace

Goods goodsOf(const PRESENT_LIST& present)
{
    return {present.present_type, present.present_key, present.present_volume};
}

Goods goodsOf(const StMasterAwardReward& reward)
{
    return {reward.award_reward_type, reward.award_reward_key, reward.award_reward_volume};
}

Goods goodsOf(const MASTER_MISSION& request)
{
    return {request.mission_reward_type, request.mission_reward_item_id, request.mission_reward_volume};
}

Goods goodsOf(const M_REWARD& reward)
{
    return {reward.type, reward.key, reward.volume};
}

// The crystals of events are pieces, which are items.
Goods goodsOf(const M_EVENT_EVENT_POINT_REWARD& reward)
{
    // Left as "crystal", the reward would go to the purse as whole crystals. As an item its key
    // picks the piece, for example 1 for ITEM_RED_PIECE.
    return {reward.reward_type == "crystal" ? "item" : reward.reward_type, reward.reward_key,
            reward.reward_volume};
}

Goods goodsOf(const M_EVENT_RANKING_BONUS& bonus)
{
    const std::string& type = bonus.event_ranking_bonus_type;
    return {type == "cristal" ? "item" : type, bonus.event_ranking_bonus_id,
            bonus.event_ranking_bonus_volume};
}

// Presents name a decoration of the city hall by its place in the table of those, missions by the object
// itself.
int objectOf(const Goods& goods)
{
    if (goods.type != "object" && goods.type != "central_object") {
        return 0;
    }
    // Only a central_object is looked up, since the key of a plain object could equal a place in
    // that table. When the look-up gives 0, the key is taken as the object's own id.
    const int decoration = goods.type == "central_object" ? searchImageCastumID(goods.key) : 0;
    return decoration != 0 ? decoration : goods.key;
}

std::string pictureOf(const Goods& goods)
{
    const Money* money = moneyOf(goods);
    // itemOf returns a temporary, but its picture points to a string literal, so it can still be
    // copied from here.
    return money ? money->picture : goods.type == "item" ? itemOf(goods.key).picture : "";
}

std::string nameOf(const Goods& goods)
{
    std::string name;
    if (const Money* money = moneyOf(goods)) {
        name = localText(money->key, money->japanese);
    } else if (goods.type == "item") {
        searchItemNameStr(name, goods.key);
    } else if (isThing(goods)) {
        name = searchImageBuildName(objectOf(goods));
    }
    return name;
}

std::string nameAndCount(const Goods& goods)
{
    // This calls the overload for a name and a number, not itself.
    return goods.count > 1 ? nameAndCount(nameOf(goods), goods.count) : nameOf(goods);
}

std::string amountOf(const Goods& goods)
{
    const Money* money = moneyOf(goods);
    if (!money && !isThing(goods)) {
        return "";
    }
    // Things and crystals get the sign, so three read "×3", while 1000 coins read "1,000".
    return (money && !money->times ? "" : localText("ls00072", "×")) +
           formatNumber(goods.count, money ? money->most : kMostThings);
}

void receive(const Goods& goods)
{
    Price given;
    if (const Money* money = moneyOf(goods)) {
        given.*money->purse = goods.count;
    } else if (goods.type == "item") {
        given.items = {{goods.key, goods.count}};
    }
    // For objects and unknown types no field of the price was set above, so nothing is credited
    // for them.
    giveBack(given);
}
