/*
 * Checks a price against the player's balances and books it there. take does not test whether the
 * player can pay, so shortOf has to be asked before it; giveBack books the same price with its
 * signs turned. Awards, actions and changes are only added up here, take leaves them alone.
 * mynetdata must be set.
 */
#include "records/purse.h"

#include "records/catalogue_lookups.h"
#include "records/player_state.h"
#include "records/session.h"

#include <algorithm>
#include <limits>

namespace {
// A negative amount raises the purse. The sum is made in 64 bits and clamped before it is
// narrowed: 5 lowered by 8 gives 0, not -3.
template <class Purse> void lower(Purse& purse, std::int64_t by)
{
    purse = Purse(std::clamp<std::int64_t>(std::int64_t{purse} - by, 0, std::numeric_limits<Purse>::max()));
}
} // namespace

Actions doneTo(int object_id, int action)
{
    // With object_id 0 both keys are equal, and the map keeps one entry with count 1.
    return {{{action, 0}, 1}, {{action, object_id}, 1}};
}

Price& Price::operator+=(const Price& other)
{
    coins += other.coins;
    crystals += other.crystals;
    recycle_points += other.recycle_points;
    cityhall_points += other.cityhall_points;
    stamina += other.stamina;
    storage += other.storage;
    for (const auto& [item, count] : other.items) {
        // A missing key starts at 0. Counts that cancel out stay as entries of 0, which operator==
        // tells from no entry.
        items[item] += count;
    }
    for (const auto& [award, count] : other.awards) {
        awards[award] += count;
    }
    for (const auto& [action, count] : other.actions) {
        actions[action] += count;
    }
    changes.insert(changes.end(), other.changes.begin(), other.changes.end());
    return *this;
}

Price Price::operator*(int times) const
{
    Price all = *this;
    all.coins *= times;
    all.crystals *= times;
    all.recycle_points *= times;
    all.cityhall_points *= times;
    all.stamina *= times;
    all.storage *= times;
    for (auto* counts : {&all.items, &all.awards}) {
        for (auto& [id, count] : *counts) {
            count *= times;
        }
    }
    for (auto& [action, count] : all.actions) {
        count *= times;
    }
    return all;
}

Price priceIn(int currency, std::int64_t amount)
{
    switch (currency) {
    case CURRENCY_COIN:
        return {.coins = amount};
    case CURRENCY_CRYSTAL:
        return {.crystals = amount};
    case CURRENCY_RECYCLE:
        return {.recycle_points = amount};
    default:
        return {};
    }
}

Short shortOf(const Price& price)
{
    const MyNetData& net = *mynetdata;
    // Gains and zeros are never lacking, hence the test above 0 here and below.
    const auto lacks = [](const auto& item) {
        return item.second > 0 && searchItemVolume(item.first) < item.second;
    };
    return price.coins > 0 && net.coin < price.coins                                 ? Short::Coins
           : price.crystals > 0 && crystalAll() < price.crystals                     ? Short::Crystals
           : price.recycle_points > 0 && net.citymedal < price.recycle_points        ? Short::RecyclePoints
           : price.cityhall_points > 0 && net.cityhall_point < price.cityhall_points ? Short::CityhallPoints
           : std::ranges::any_of(price.items, lacks)                                 ? Short::Items
           : price.stamina > 0 && net.stamina < price.stamina                        ? Short::Stamina
                                                                                     : Short::Nothing;
}

void take(const Price& price)
{
    MyNetData& net = *mynetdata;
    net.coin -= price.coins;
    if (net.coin < 0) { // the rest is still running up
        // net.coin is negative here, so adding it takes the shortfall from the pending coins: 50
        // coins and 30 pending less 70 leave 0 and 10.
        net.coin_pending = int(std::max<std::int64_t>(net.coin_pending + net.coin, 0));
        net.coin = 0;
    }
    if (price.crystals > 0) {
        crystalSub(int(price.crystals));
    } else {
        // Crystals given come back as free ones, whichever kind was spent; a price of 0 changes
        // nothing.
        lower(net.free_cristal, price.crystals);
    }
    lower(net.citymedal, price.recycle_points);
    lower(net.cityhall_point, price.cityhall_points);
    lower(net.stamina, price.stamina);
    lower(net.max_storage, price.storage);
    for (const auto& [item, count] : price.items) {
        searchItemVolumeSub(item, count);
    }
}

void giveBack(const Price& price)
{
    take(price * -1);
}
