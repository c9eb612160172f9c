#pragma once

#include "standin/server/json.h"

namespace standin {

// Events, raids, orders and the special gacha come anew each month. The tables tell of one: `month` 0.
struct Months
{
    int first = 0, last = 0;
    bool operator==(const Months&) const = default;
};

// A few months before the date and some after it, so that a game left open finds the next one.
Months monthsAround(const std::string& date);

// A copy for each month, with times and ids of its own. Returns whether the table has such rows.
bool repeatMonthly(const std::string& table, Array& rows, Months months);

} // namespace standin
