#include "net/requests.h"

#include "engine/settings.h"
#include "records/request_queues.h"
#include "records/text.h"

namespace {
picojson::object objectOf(Members members)
{
    picojson::object object;
    for (const Member& member : members) {
        object.emplace(member.name, member.value);
    }
    return object;
}

picojson::object withSession(Members members)
{
    picojson::object request = objectOf(members);
    for (const char* key : {"session_id", "session_key"}) {
        request.emplace(key, Member(key, engine::settings().getString(key)).value);
    }
    return request;
}
} // namespace

Member::Member(const char* name, int number) : Member(name, to_stringEX(number)) {}

Member::Member(const char* name, const std::string& text) : name(name), value(percentEnc(text)) {}

picojson::value record(Members members)
{
    return picojson::value(objectOf(members));
}

void queueGameRequest(const char* api, Members members, const Price& price, bool in_front)
{
    picoobj.insert(in_front ? picoobj.begin() : picoobj.end(), withSession(members));
    api_title.insert(in_front ? api_title.begin() : api_title.end(), api);
    api_price.insert(in_front ? api_price.begin() : api_price.end(), price);
}

void queueMenuRequest(const char* api, Members members)
{
    menu_picoobj.push_back(withSession(members));
    menu_title.emplace_back(api);
}

void queueSessionlessRequest(const char* api, Members members)
{
    picoobj.push_back(objectOf(members));
    api_title.emplace_back(api);
    api_price.emplace_back();
}
