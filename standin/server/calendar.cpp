/*
 * Turns the one month described by the schedule tables into a row of months around a given date.
 * monthsAround expresses the range as offsets from that month, and repeatMonthly applies it to the
 * tables listed in kMonthly. Rows that stand are kept once; the others are copied by inMonth,
 * which moves dates, ids and event names together. An id depends on the original id and the
 * calendar month alone, so a month keeps its ids when the range around it moves.
 */
#include "standin/server/calendar.h"

#include <algorithm>
#include <chrono>
#include <cstdio>

namespace standin {

namespace {

// Months are counted as year * 12 plus a month from 0 to 11, which makes this 24203.
constexpr int kToldMonth = 2016 * 12 + 11; // December 2016, the one the tables tell of
constexpr int kFirstMonth = 2000 * 12;     // ids count from here
// Both ends are included, so the range spans ten months.
constexpr int kBefore = 7, kAfter = 2;     // the rankings look back at six events

// A `standing` other than 0 needs an `id`, because stands() looks the column up by it.
struct MonthlyTable
{
    const char *table, *id; // no id: only the times differ
    int standing = 0;       // the row with this id stays as it is
};
constexpr MonthlyTable kMonthly[] = {
    {"master_event", "event_id"},
    {"master_event_character", "event_id"},
    {"master_event_color_probability", "event_id"},
    {"master_event_factory_grade", "event_id"},
    {"master_event_manual", "event_id"},
    {"master_event_object_grade", "event_id"},
    {"master_event_point_reward", "event_id"},
    {"master_event_production", "event_id"},
    {"master_event_ranking_bonus", "event_id"},
    {"master_event_sp_object", "event_id"},
    {"master_raid_schedule", nullptr},
    {"master_order_mission_event", "order_mission_event_id"},
    {"master_order_mission_list", "order_mission_event_id"},
    {"master_order_mission_coop_reward", "order_mission_event_id"},
    {"master_gasha_id", "gasha_id", 1},
    {"master_gasha_lottery", "gasha_id", 1},
    {"master_gasha_rarity_lottery", "gasha_id", 1},
    {"master_cristal_schedule", nullptr},
};

// "2016-12-05" gives 24203. Text that cannot be read leaves the starting values and gives 0.
int monthOf(const std::string& date)
{
    int year = 0, month = 1;
    std::sscanf(date.c_str(), "%d-%d", &year, &month);
    return year * 12 + month - 1;
}

// The 31st of a short month is its last day.
std::string shifted(const std::string& date, int months)
{
    // Positions in "YYYY-MM-DD hh:mm:ss"; the text from kHour on, blank included, is carried over
    // unchanged.
    constexpr size_t kDay = 8, kHour = 10;
    const int month = monthOf(date) + months;
    // "2016-12-31 10:00:00" moved by 2 is month 24205, February 2017, so the day drops from 31 to
    // 28.
    const auto last = std::chrono::year(month / 12) / (month % 12 + 1) / std::chrono::last;
    char text[32];
    std::snprintf(text, sizeof text, "%04d-%02d-%02d", month / 12 % 10000, month % 12 + 1,
                  std::min(std::atoi(date.c_str() + kDay), int(unsigned(last.day()))));
    return text + date.substr(kHour);
}

// Goes by shape alone: nineteen characters with a dash after the first four.
bool isDate(const Json& value)
{
    constexpr size_t kLength = 19;
    return value.is<std::string>() && value.get<std::string>().size() == kLength &&
           value.get<std::string>()[4] == '-';
}

// Numbers, but texts in some tables.
Json raised(const Json& id, int by)
{
    // The result keeps the kind it had, so "5" raised by 203 becomes the text "208".
    return id.is<std::string>() ? Json(std::to_string(std::atoi(id.get<std::string>().c_str()) + by))
                                : Json(id.get<double>() + by);
}

// "December Lantern Fair": the events of a year can be told apart.
void nameMonth(Object& event, int month)
{
    constexpr const char* kNames[] = {"January", "February", "March",     "April",   "May",      "June",
                                      "July",    "August",   "September", "October", "November", "December"};
    event["event_name"] =
        Json(std::to_string(month % 12 + 1) + "月の" + event["event_name"].get<std::string>());
    event["event_name_en"] =
        Json(std::string(kNames[month % 12]) + " " + event["event_name_en"].get<std::string>());
}

// Works on its own copy of the row, as the original is needed again for the next month.
Json inMonth(const MonthlyTable& monthly, Object row, int months)
{
    for (auto& [column, value] : row) {
        if (isDate(value)) {
            value = Json(shifted(value.get<std::string>(), months));
        }
    }
    const int month = kToldMonth + months;
    if (monthly.id) {
        // Offset 0 changes ids too: December 2016 adds 24203 - 24000 = 203.
        row[monthly.id] = raised(row[monthly.id], month - kFirstMonth);
    }
    if (row.contains("event_name")) {
        nameMonth(row, month);
    }
    return Json(std::move(row));
}

// A row with a column beginning "2037-" also stays, so it appears once with its dates unmoved.
bool stands(const MonthlyTable& monthly, const Object& row)
{
    return (monthly.standing != 0 && row.at(monthly.id).get<double>() == monthly.standing) ||
           std::any_of(row.begin(), row.end(),
                       [](const auto& column) { return column.second.to_str().starts_with("2037-"); });
}

} // namespace

// "2017-03-15" is offset 3 and gives -4 to 5.
Months monthsAround(const std::string& date)
{
    const int month = monthOf(date) - kToldMonth;
    return {month - kBefore, month + kAfter};
}

bool repeatMonthly(const std::string& table, Array& rows, Months months)
{
    const auto monthly = std::find_if(std::begin(kMonthly), std::end(kMonthly),
                                      [&](const MonthlyTable& each) { return table == each.table; });
    if (monthly == std::end(kMonthly)) {
        // The rows are left untouched for a table that does not repeat.
        return false;
    }
    // Built apart because each month reads the original rows again; they are replaced at the end.
    Array all;
    for (const Json& row : rows) {
        if (stands(*monthly, row.get<Object>())) {
            all.push_back(row);
        }
    }
    for (int month = months.first; month <= months.last; ++month) {
        for (const Json& row : rows) {
            if (!stands(*monthly, row.get<Object>())) {
                all.push_back(inMonth(*monthly, row.get<Object>(), month));
            }
        }
    }
    rows = std::move(all);
    return true;
}

} // namespace standin
