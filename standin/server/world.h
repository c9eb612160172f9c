#pragma once

#include "standin/server/master.h"
#include "standin/server/player.h"
#include "standin/server/server.h"
#include <random>

namespace standin {

// Another player, invented, with a town of its own.
struct Neighbour
{
    int number = 0; // from 0; the face goes by it, and the temper
    std::string disp_user_id, nickname, comment, longComment, color, lang;
    int city_lv = 1, population = 0, friend_count = 0, award_rate = 0;
    int gold = 0, silver = 0, bronze = 0;
    int hours_away = 1;       // since the last login
    bool asksForHelp = false; // with a raid and with new land
    bool friendsOnly = false; // may write on the board
    CityHall hall;
    mutable std::vector<City> cities; // see World::townOf
};

// Why a present came; the client has a text for each.
enum Reason {
    kReasonTutorial = 1,
    kReasonAward = 2,
    kReasonMission = 3,
    kReasonEventPoint = 4,
    kReasonEventRank = 5,
    kReasonLevel = 6,
    kReasonPanel = 7,
    kReasonRaid = 8,
    kReasonLoginBonus = 9,
    kReasonGacha = 10,
    kReasonGift = 11,
    kReasonRaidHelp = 13,
    kReasonOrder = 20,
    kReasonOrderHelp = 21,
};

constexpr const char* kOpenEnd = "2037-12-31 23:59:59";

// Everything the server keeps, and the rules that several requests share.
class World
{
public:
    explicit World(const ServerOptions& options);

    void load();
    void save();
    void turnCalendar(); // the tables follow the month
    void newPlayer();    // the town that a registration gets

    Master master;
    Player player;
    std::vector<Neighbour> neighbours;

    int64_t now() const;
    int64_t day() const; // of the player's calendar, since 1970
    std::string date(int64_t time) const;
    int64_t time(const std::string& date) const;
    int random(int below);
    int newId() { return ++player.last_id; }

    // "coin", "cristal" (also "crystal"), "citymedal", "cityhall_point". Nothing falls below 0.
    void pay(const std::string& currency, int64_t amount);
    // Money or a thing; objects go into the storage and their new ids come back.
    std::vector<int> give(const std::string& type, int key, int volume);
    int itemVolume(int itemId) const;
    void addItem(int itemId, int volume);
    void present(const std::string& type, int key, int volume, int reason, int param = 0);
    void notify(const std::string& code, const std::string& fromUser, int externalId = 0, int place = 0,
                int64_t at = 0); // now

    int staminaPeriod() const; // seconds for each point
    void settleStamina();
    void useStamina(int points);
    void useStaminaFor(int action, int times = 1);
    void addHallPoints(int action); // what the city hall earns from an action

    City& city(int mapId); // the first map when there is no such
    void openMap(int mapId);
    Building* building(int instanceId);
    Stored removeBuilding(int instanceId); // instance_id 0 = there was none
    bool siteOpen(const Site& site) const;
    int definition(const std::string& name, int otherwise) const;
    void reachLevel(int level);

    const Neighbour* neighbour(const std::string& dispUserId) const;
    const std::vector<City>& townOf(const Neighbour& other) const; // planned when it is first looked at
    Relation& relation(const std::string& dispUserId);
    int friendCount() const;
    bool hasRoomForFriend() const;

private:
    void makeNeighbours();
    void moveTimes(Json& json, int64_t seconds) const;

    const ServerOptions& m_options;
    std::optional<Months> m_months;
    mutable std::mt19937 m_random{20161224};
};

// Shared by the features.
Row runningEvent(const World& world);
Row runningOrders(const World& world);
Row runningRaids(const World& world);
void settleEvent(World& world);                       // one that is over ends with its result
int eventRank(const World& world, int64_t at);        // the player's
int64_t eventMoment(const World& world, int eventId); // now, or when it was over
void settleRaid(World& world);
bool raidHelped(const World& world, const Neighbour& other); // by the player, in the raid of the hour
void finishRaid(World& world);                               // cleared: its reward and its panels
void openPanels(World& world, int count);
void dealBoards(World& world);
int friendRaid(const World& world, const Neighbour& other); // the raid a friend wants help with; 0 = none
int64_t friendRaidEnd(const World& world);
Json friendOrders(const World& world, const Relation& relation);
int friendSiteSteps(const Relation& relation);

struct TownPlan
{
    int mapId = 0;
    std::vector<Site> sites;
    int hallObject = 0;
    int cityLevel = 1;
    int objects = 0;
    int radius = 100; // blocks around the city hall
    unsigned seed = 1;
};

// Fills a map with a town; `objects` is the most it may hold. Everything stands on open sites, beside roads
// that join.
std::vector<Building> planTown(const World& world, const TownPlan& plan);

} // namespace standin
