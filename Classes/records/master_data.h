#pragma once

#include <picojson.h>

#include <functional>
#include <map>
#include <string>
#include <vector>

// The downloaded master tables: name → array of row objects.
extern std::map<std::string, picojson::value> master_data;

// Raises picojson's type error when the table is missing; for those who must not go on without it.
picojson::array& getMasterArray(const std::string& name);
// The first row that the predicate accepts, else one shared empty object.
picojson::object& searchJsonObject(picojson::array& rows, const std::function<bool(picojson::object&)>& pred);
bool isEnableKey(const picojson::object& row, const std::string& key); // present and not null
bool isEnableKeyAndEqualInt(const picojson::object& row, const std::string& key, int value);

// --- Reading that never fails: what is missing or of another type gives the neutral value. ---

// The rows of a table; none when it is missing.
const picojson::array& masterRows(const std::string& name);
// The first row with this number in the column, else null.
const picojson::value* findMasterRow(const std::string& table, const std::string& column, int value);

int toInt(double number); // truncated, kept within an int
int columnInt(const picojson::value& row, const std::string& name, int otherwise = 0);
const std::string& columnText(const picojson::value& row, const std::string& name);
// The column in the player's language: "name" or "name_en".
const std::string& columnLocalText(const picojson::value& row, const std::string& name);
