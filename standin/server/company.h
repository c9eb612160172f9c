#pragma once

#include "standin/server/world.h"

namespace standin {

// What the other players do: they answer the player, and now and then begin something themselves.

void letPlayersAct(World& world); // all that has happened since the last look
// What nobody has opened or answered in time goes, with its report. Nobody loses what is his own: the player
// finds it when his town is read, and gifts in his present box.
void clearOld(World& world);
// What a town that is under way finds on its first day: friends, requests, gifts, offers and posts.
void meetPlayers(World& world, int friends);
void meetFirstFriend(World& world, const std::string& lang); // somebody to visit in a new town

// Towns grow, and the points of a month's ranking rise: for each player at a pace of his own.
int populationOf(const World& world, const Neighbour& other);
int monthsPoints(const World& world, const Neighbour& other, int64_t at);

// --- shared with the requests about gifts, trades and boards ---
constexpr int kFragments = 0; // gift and trade type; 1 = products of the event

int& held(Player& player, int type, int itemId); // what the player has of a tradeable thing
void write(World& world, const std::string& board, const std::string& author, const std::string& message,
           int64_t at);
std::string postOf(const Neighbour& author, int choice);              // in his own language
void forget(World& world, const std::string& notice, int externalId); // a report that is out of date
void settleRequest(World& world, const std::string& dispUserId, const char* status); // for a friendship

} // namespace standin
