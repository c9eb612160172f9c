/*
 * Reads the downloaded master tables in two ways. getMasterArray and searchJsonObject hand out
 * rows that can be changed and raise an error on data of the wrong type; the other readers check
 * the type first and answer with a neutral value. Numbers are read as double and pass through
 * toInt. References and pointers to rows lead into master_data, so they last only as long as the
 * table there is not replaced.
 */
#include "records/master_data.h"

#include "records/localized_string.h"

#include <cmath>
#include <limits>

std::map<std::string, picojson::value> master_data;

picojson::array& getMasterArray(const std::string& name)
{
    // The brackets add a null entry under an unknown name before get raises the error; masterRows
    // uses find and leaves the map as it is.
    return master_data[name].get<picojson::array>();
}

picojson::object& searchJsonObject(picojson::array& rows, const std::function<bool(picojson::object&)>& pred)
{
    // Shared by all failed searches: what a caller writes into it is gone at the next call.
    static picojson::object nothing;
    nothing.clear(); // a caller may have read columns of it through []
    if (pred) {
        for (picojson::value& value : rows) {
            picojson::object& row = value.get<picojson::object>();
            // Empty rows are passed over, so an empty result can only mean that nothing was found.
            if (!row.empty() && pred(row)) {
                return row;
            }
        }
    }
    return nothing;
}

bool isEnableKey(const picojson::object& row, const std::string& key)
{
    const auto found = row.find(key);
    return found != row.end() && !found->second.is<picojson::null>();
}

bool isEnableKeyAndEqualInt(const picojson::object& row, const std::string& key, int value)
{
    const auto found = row.find(key);
    // Compares after truncation, so 3.7 equals 3. A number stored as text does not match.
    return found != row.end() && found->second.is<double>() && toInt(found->second.get<double>()) == value;
}

const picojson::array& masterRows(const std::string& name)
{
    // Static, because the caller gets a reference that must outlive the call.
    static const picojson::array none;
    const auto found = master_data.find(name);
    return found != master_data.end() && found->second.is<picojson::array>()
               ? found->second.get<picojson::array>()
               : none;
}

const picojson::value* findMasterRow(const std::string& table, const std::string& column, int value)
{
    for (const picojson::value& row : masterRows(table)) {
        // A row that is no object would make get raise an error, so it is skipped.
        if (row.is<picojson::object>() &&
            isEnableKeyAndEqualInt(row.get<picojson::object>(), column, value)) {
            return &row;
        }
    }
    return nullptr;
}

int toInt(double number)
{
    // A double holds both limits of an int exactly. 3e9 becomes 2147483647 and -2.9 becomes -2;
    // NaN needs its own case, since it fails both comparisons and its cast would be undefined.
    constexpr double low = std::numeric_limits<int>::min(), high = std::numeric_limits<int>::max();
    return std::isnan(number) ? 0 : static_cast<int>(number < low ? low : number > high ? high : number);
}

namespace {
// Null stands for three cases alike: the row is no object, the column is absent, or it holds
// another type, null included.
template <class T> const T* column(const picojson::value& row, const std::string& name)
{
    if (!row.is<picojson::object>()) {
        return nullptr;
    }
    const picojson::object& columns = row.get<picojson::object>();
    const auto found = columns.find(name);
    return found != columns.end() && found->second.is<T>() ? &found->second.get<T>() : nullptr;
}
} // namespace

int columnInt(const picojson::value& row, const std::string& name, int otherwise)
{
    const double* number = column<double>(row, name);
    // A stored 0 comes back as 0; the substitute serves only where no number can be read.
    return number ? toInt(*number) : otherwise;
}

const std::string& columnText(const picojson::value& row, const std::string& name)
{
    static const std::string none;
    const std::string* text = column<std::string>(row, name);
    return text ? *text : none;
}

const std::string& columnLocalText(const picojson::value& row, const std::string& name)
{
    // If the "_en" column is absent, the text is empty; the Japanese column is not tried.
    return LocalizedString::getSelectLungType() == 0 ? columnText(row, name) : columnText(row, name + "_en");
}
