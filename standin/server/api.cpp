/*
 * Reads typed values out of JSON objects for the request handlers, going through Row for single
 * values and number lists, with the Call methods applying this to the request in `in`.
 */
#include "standin/server/api.h"

namespace standin {

int number(const Object& record, const char* member)
{
    return Row(&record).number(member);
}
std::string text(const Object& record, const char* member)
{
    return Row(&record).text(member);
}

int Call::number(const char* member) const
{
    return standin::number(in, member);
}
std::string Call::text(const char* member) const
{
    return standin::text(in, member);
}
std::vector<int> Call::numbers(const char* member) const
{
    return Row(&in).numbers(member);
}

// A missing member or one that is not a list gives an empty result.
std::vector<Object> Call::records(const char* member) const
{
    std::vector<Object> records;
    if (auto it = in.find(member); it != in.end() && it->second.is<Array>()) {
        for (const Json& element : it->second.get<Array>()) {
            // Other elements are skipped, so positions may shift.
            if (element.is<Object>()) {
                records.push_back(element.get<Object>());
            }
        }
    }
    return records;
}

void ignore(Call&) {}

} // namespace standin
