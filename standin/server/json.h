/*
 * Converts records to and from picojson values, led by the member list that a record hands to
 * STANDIN_FIELDS. toJson(), fromJson() and toTable() choose a branch by type at compile time and
 * call themselves for what vectors, optionals and records hold. A type that matches none of the
 * earlier branches is taken for a record and must have fields(). Writing puts out each listed
 * member, while reading leaves alone what it cannot use.
 */
#pragma once

#include <optional>
#include <picojson.h>
#include <string>
#include <type_traits>
#include <vector>

namespace standin {

using Json = picojson::value;
using Object = picojson::object;
using Array = picojson::array;

template <class T> struct IsVector : std::false_type
{
};
template <class T> struct IsVector<std::vector<T>> : std::true_type
{
};
template <class T> struct IsOptional : std::false_type
{
};
template <class T> struct IsOptional<std::optional<T>> : std::true_type
{
};

// Cuts the macro's argument text at commas and drops the blanks: "id, x" gives {"id", "x"}. The
// order is that of the members, which fields() relies on when it pairs both by position.
inline std::vector<std::string> fieldNames(const char* list)
{
    std::vector<std::string> names(1);
    for (; *list; ++list) {
        if (*list == ',') {
            names.emplace_back();
        } else if (*list != ' ') {
            names.back() += *list;
        }
    }
    return names;
}

// A record lists its members once; town file, object lists and tables all come from that.
#define STANDIN_FIELDS(...)                                                                                  \
    template <class F> void fields(F&& f)                                                                    \
    {                                                                                                        \
        static const std::vector<std::string> kNames = standin::fieldNames(#__VA_ARGS__);                    \
        auto name = kNames.begin();                                                                          \
        auto each = [&](auto&... members) { (f(*name++, members), ...); };                                   \
        each(__VA_ARGS__);                                                                                   \
    }

template <class T> Json toJson(const T& value)
{
    if constexpr (std::is_same_v<T, Json> || std::is_same_v<T, bool> || std::is_same_v<T, std::string>) {
        return Json(value);
    } else if constexpr (std::is_arithmetic_v<T>) {
        // Numbers travel as double, so integers beyond 2^53 lose their last digits.
        return Json(static_cast<double>(value));
    } else if constexpr (IsOptional<T>::value) {
        return value ? toJson(*value) : Json();
    } else if constexpr (IsVector<T>::value) {
        Array array;
        array.reserve(value.size());
        for (const auto& element : value) {
            array.push_back(toJson(element));
        }
        return Json(std::move(array));
    } else {
        Object object;
        // fields() is not const because fromJson() writes through it; the lambda here just reads,
        // so the record stays as it was.
        const_cast<T&>(value).fields(
            [&](const std::string& name, auto& member) { object[name] = toJson(member); });
        return Json(std::move(object));
    }
}

// Members that are missing or of another type keep their value.
template <class T> void fromJson(const Json& json, T& value)
{
    if constexpr (std::is_same_v<T, Json>) {
        value = json;
    } else if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, std::string>) {
        if (json.is<T>()) {
            value = json.get<T>();
        }
    } else if constexpr (std::is_arithmetic_v<T>) {
        if (json.is<double>()) {
            value = static_cast<T>(json.get<double>());
        }
    } else if constexpr (IsOptional<T>::value) {
        // An optional does not keep its old value. Null leaves it empty; anything else first makes
        // a default value, which stays if the type does not fit.
        value.reset();
        if (!json.is<picojson::null>()) {
            fromJson(json, value.emplace());
        }
    } else if constexpr (IsVector<T>::value) {
        if (json.is<Array>()) {
            // The old elements go, and each new one gets a place even if its type is wrong: [1,
            // "x", 3] read as integers gives 1, 0, 3.
            value.clear();
            for (const Json& element : json.get<Array>()) {
                fromJson(element, value.emplace_back());
            }
        }
    } else if (json.is<Object>()) {
        const Object& object = json.get<Object>();
        value.fields([&](const std::string& name, auto& member) {
            if (auto it = object.find(name); it != object.end()) {
                fromJson(it->second, member);
            }
        });
    }
}

// The protocol's table form: a row of column names, then one row of values for each record.
template <class T> Json toTable(const std::vector<T>& records)
{
    Array rows, header;
    // A default record supplies the column names, so an empty list still yields its header row.
    T first{};
    first.fields([&](const std::string& name, auto&) { header.emplace_back(name); });
    rows.reserve(records.size() + 1);
    rows.emplace_back(std::move(header));
    for (const T& record : records) {
        Array row;
        const_cast<T&>(record).fields(
            [&](const std::string&, auto& member) { row.push_back(toJson(member)); });
        rows.emplace_back(std::move(row));
    }
    return Json(std::move(rows));
}

inline Json object(Object members)
{
    return Json(std::move(members));
}

} // namespace standin
