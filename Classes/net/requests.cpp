/*
 * Builds request objects out of member lists and puts them in the lines picoobj and menu_picoobj.
 * Game requests wait with their price and the current handler number, while menu requests wait
 * with neither. Nothing is sent from here.
 */
#include "net/requests.h"

#include "engine/lifetime.h"
#include "engine/settings.h"
#include "net/connection.h"
#include "records/request_queues.h"
#include "records/text.h"

namespace {
picojson::object objectOf(Members members)
{
    picojson::object object;
    for (const Member& member : members) {
        if (!member.value.is<picojson::null>()) {
            // emplace keeps the first of two members that share a name.
            object.emplace(member.name, member.value);
        }
    }
    return object;
}

picojson::object withSession(Members members)
{
    picojson::object request = objectOf(members);
    for (const char* key : {"session_id", "session_key"}) {
        // A session key that the caller has already given as a member stays as it is.
        request.emplace(key, Member(key, engine::settings().getString(key)).value);
    }
    return request;
}

void queue(std::size_t place, const char* api, picojson::object request, const Price& price)
{
    // The place must not exceed picoobj.size(): 0 goes in front, size() goes last.
    picoobj.insert(picoobj.begin() + std::ptrdiff_t(place),
                   {api, std::move(request), price, engine::HandlerScope::number()});
}
} // namespace

Member::Member(const char* name, int number) : Member(name, to_stringEX(number)) {}

Member::Member(const char* name, const std::string& text) : name(name), value(percentEnc(text)) {}

picojson::value record(Members members)
{
    return picojson::value(objectOf(members));
}

void queueGameRequest(const char* api, Members members, const Price& price)
{
    queue(picoobj.size(), api, withSession(members), price);
    if (price != Price{}) { // else it is a report, and what is on the screen doesn't tell of it
        // back() is the request just appended, so nothing may be queued in between.
        picoobj.back().price.handler = engine::HandlerScope::number();
    }
}

void queueGameRequestInFront(const char* api, Members members, const Price& price)
{
    queue(0, api, withSession(members), price);
}

void queueMenuRequest(const char* api, Members members)
{
    menu_picoobj.push_back({api, withSession(members)});
}

void queueSessionlessRequest(const char* api, Members members)
{
    queue(picoobj.size(), api, objectOf(members), {});
}
