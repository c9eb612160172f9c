#pragma once

#include <cstdint>

// What one request takes from the player in advance. What it gives him in advance stands there below 0. The
// price waits in the queue beside its request: an answer settles it, a refusal turns it round.
struct Price
{
    std::int64_t coins = 0;
    std::int64_t crystals = 0;
    std::int64_t recycle_points = 0;
    std::int64_t cityhall_points = 0;
    int stamina = 0;
    int item = 0; // item id, and how many of it
    int items = 0;

    Price& operator+=(const Price& other); // both of one item, or one without
    Price operator*(int times) const;
};

Price priceIn(int currency, std::int64_t amount); // Currency, as the catalogue has it

// What the player lacks first, in the order in which he is told.
enum class Short { Nothing, Coins, Crystals, RecyclePoints, CityhallPoints, Items, Stamina };
Short shortOf(const Price& price);

void take(const Price& price);
void giveBack(const Price& price);
