#pragma once

#include "records/city_records.h"

class gameScene;

// What the buildings give to the satisfaction, by map and by category or subcategory. "raw" is without the
// caps of the city's level; the overflow is what the caps have cut off.
struct Satisfaction
{
    SatisfactionTable category{}, rawCategory{};
    SatisfactionTable subcategory = subcategory_level, rawSubcategory = subcategory_level;
    SatisfactionTable overflow = subcategory_level_overflow;
};

Satisfaction countSatisfaction(gameScene& town);
// The server hears of every change. False while the town is too busy to count.
bool reportSatisfaction(const Satisfaction& satisfaction);
