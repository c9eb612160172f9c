/*
 * Gives typed access to a parsed reply, whether the data is an object or a table row. The getters
 * go through value(), which finds a member by its name or by its column and returns kAbsent if
 * there is none. picojson's get then raises on a wrong type, and so on a missing member too. Only
 * GameReply::asked looks at the request instead of the reply.
 */
#include "net/replies.h"

#include "engine/utf8.h"
#include "records/master_data.h"
#include "records/request_queues.h"
#include "records/text.h"

#include <algorithm>

namespace {
// A null value whose address means "missing": has() sees the null, contains() compares the address
// and so tells it from a null that was sent.
const picojson::value kAbsent;
}

// Raises if the value is no object.
ReplyObject::ReplyObject(const picojson::value& object) : m_object(&object.get<picojson::object>()) {}

ReplyObject::ReplyObject(std::shared_ptr<const Columns> columns, const picojson::array& row)
    : m_columns(std::move(columns)), m_row(&row)
{
}

const picojson::value& ReplyObject::value(const char* name) const
{
    if (m_object) {
        const auto member = m_object->find(name);
        return member == m_object->end() ? kAbsent : member->second;
    }
    const auto column = m_columns->find(name);
    // A row may be shorter than the first one: with columns id and name, the row [1] has no name.
    return column == m_columns->end() || column->second >= m_row->size() ? kAbsent : (*m_row)[column->second];
}

bool ReplyObject::has(const char* name) const
{
    return !value(name).is<picojson::null>();
}

bool ReplyObject::contains(const char* name) const
{
    return &value(name) != &kAbsent;
}

int ReplyObject::number(const char* name) const
{
    return toInt(real(name));
}

std::int64_t ReplyObject::longNumber(const char* name) const
{
    constexpr double kLimit = 1LL << 62;
    // A double outside the range of the integer must not be cast; 2^62 fits both types exactly.
    return static_cast<std::int64_t>(std::clamp(real(name), -kLimit, kLimit));
}

double ReplyObject::real(const char* name) const
{
    return value(name).get<double>();
}

const std::string& ReplyObject::text(const char* name) const
{
    return value(name).get<std::string>();
}

std::string ReplyObject::text(const char* name, int longest) const
{
    std::string line = engine::firstCharacters(text(name), longest);
    // One byte replaces one byte, so the line keeps the length it was cut to.
    std::ranges::replace(line, '\n', ' ');
    return line;
}

ReplyObject ReplyObject::object(const char* name) const
{
    return ReplyObject(value(name));
}

const picojson::array& ReplyObject::list(const char* name) const
{
    return value(name).get<picojson::array>();
}

std::vector<int> ReplyObject::numbers(const char* name) const
{
    std::vector<int> numbers;
    for (const picojson::value& element : list(name)) {
        numbers.push_back(toInt(element.get<double>()));
    }
    return numbers;
}

std::vector<int> ReplyObject::numbersAmong(const char* name) const
{
    std::vector<int> numbers;
    for (const picojson::value& element : list(name)) {
        // [1, null, "2", 3] gives 1 and 3; numbers() would raise on it.
        if (element.is<double>()) {
            numbers.push_back(toInt(element.get<double>()));
        }
    }
    return numbers;
}

std::vector<ReplyObject> ReplyObject::objects(const char* name) const
{
    // Static, because the rows keep pointers to it. A broken element still gets a row, so
    // positions match the list.
    static const picojson::value nothing{picojson::object()}; // whoever reads the row finds it broken
    std::vector<ReplyObject> rows;
    for (const picojson::value& element : list(name)) {
        rows.emplace_back(element.is<picojson::object>() ? element : nothing);
    }
    return rows;
}

std::vector<ReplyObject> ReplyObject::table(const char* name) const
{
    const picojson::array& elements = list(name);
    std::vector<ReplyObject> rows;
    if (elements.empty()) {
        return rows;
    }
    auto columns = std::make_shared<Columns>();
    const picojson::array& names = elements.front().get<picojson::array>();
    for (std::size_t i = 0; i < names.size(); ++i) {
        // The keys are views of the strings in the reply, not copies. For id, name, id the column
        // of id is 0.
        columns->try_emplace(names[i].get<std::string>(), i); // of equal names the first counts
    }
    rows.reserve(elements.size() - 1);
    for (std::size_t i = 1; i < elements.size(); ++i) {
        static const picojson::array none; // likewise
        rows.emplace_back(columns,
                          elements[i].is<picojson::array>() ? elements[i].get<picojson::array>() : none);
    }
    return rows;
}

int GameReply::asked(const char* name) const
{
    // Reads the head of the queue, so it must be called before the request is removed. A missing
    // member raises; 5 and "5" both give 5.
    return stoiEX(picoobj.front().members.at(name).to_str());
}
