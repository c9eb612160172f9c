#pragma once

#include "standin/server/world.h"
#include <span>

namespace standin {

// One game request being answered.
struct Call
{
    World& world;
    Player& player;
    const Object& in; // texts already decoded
    Object data;      // the reply's "data"
    int error = 0;    // not 0: the error reply with this code

    int number(const char* member) const;
    std::string text(const char* member) const;
    std::vector<int> numbers(const char* member) const;
    std::vector<Object> records(const char* member) const;
};

int number(const Object& record, const char* member);
std::string text(const Object& record, const char* member);

// `members`: what the request must carry, blank-separated; "[]" after a list, "?" after what may be missing.
// The session and the account id are understood.
struct Api
{
    const char* name;
    const char* members;
    void (*answer)(Call&);
    enum Session { Needed, None } session = Needed;
};

void ignore(Call&);          // nothing to keep, nothing to say
void dealBoardsLater(Call&); // the next two, once both are complete

std::span<const Api> accountApis();
std::span<const Api> townApis();
std::span<const Api> harvestApis();
std::span<const Api> siteApis();
std::span<const Api> missionApis();
std::span<const Api> orderApis();
std::span<const Api> raidApis();
std::span<const Api> panelApis();
std::span<const Api> eventApis();
std::span<const Api> shopApis();
std::span<const Api> crystalApis();
std::span<const Api> gachaApis();
std::span<const Api> friendApis();
std::span<const Api> tradeApis();
std::span<const Api> boardApis();
std::span<const Api> rankingApis();

} // namespace standin
