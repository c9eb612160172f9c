#pragma once

#include "records/purse.h"

#include <picojson.h>

#include <initializer_list>
#include <string>
#include <vector>

// What the request builders are made of.

// One member of a request or of a record in it. Numbers and texts travel as percent-encoded strings; what is
// null is left out.
struct Member
{
    Member(const char* name, int number);
    Member(const char* name, const std::string& text);
    Member(const char* name, const char* text) : Member(name, std::string(text)) {}
    Member(const char* name, picojson::value as_it_is) : name(name), value(std::move(as_it_is)) {}

    const char* name;
    picojson::value value;
};
using Members = std::initializer_list<Member>;
inline const Member kAbsent("", picojson::value()); // stands for a member that this request doesn't have

picojson::value record(Members members);
template <class Number> picojson::value numbers(const std::vector<Number>& list)
{
    picojson::array array;
    for (const Number number : list) {
        array.emplace_back(static_cast<double>(number));
    }
    return picojson::value(std::move(array));
}

// Queue the request together with the keys of the session. What was taken for it waits beside it.
void queueGameRequest(const char* api, Members members = {}, const Price& price = {});
void queueGameRequestInFront(const char* api, Members members,
                             const Price& price); // of others folded into it
void queueMenuRequest(const char* api, Members members = {});
// The keys of the session are part of a request unless it opens one.
void queueSessionlessRequest(const char* api, Members members);
