// What a new player finds: the town, the purse, the neighbours.
#include "standin/server/world.h"

#include <algorithm>

namespace standin {

namespace {

constexpr int kStorage = 50, kStorageLevel = 1;
constexpr int kTutorialDone = 20;
constexpr int kLargeTown = 5000; // objects at most
constexpr size_t kFriends = 4;   // of the neighbours, in order; the next one asks to become one

struct Start
{
    const char* town;
    int cityLevel, objects;
    int64_t coins;
    int crystals, medals, hallPoints, hallLevel;
    bool underWay; // tutorial done, friends made, all land open in the largest
};
constexpr Start kStarts[] = {
    {"small", 5, 10, 30'000, 100, 300, 60, 2, true},
    {"new", 1, 0, 5'000, 30, 0, 0, 1, false},
    {"full", 30, kLargeTown, 5'000'000, 3'000, 8'000, 2'000, 5, true},
};

const Start& startOf(const std::string& town)
{
    auto it = std::find_if(std::begin(kStarts), std::end(kStarts),
                           [&](const Start& start) { return start.town == town; });
    return it == std::end(kStarts) ? kStarts[0] : *it;
}

struct Invented
{
    const char *id, *name, *comment, *lang;
    int level, objects;
    bool asksForHelp;
};
constexpr Invented kPeople[] = {
    {"20000001", "こはる", "花いっぱいの町です。遊びに来てね！", "jp", 8, 60, false},
    {"20000002", "ゲンさん", "工場の煙が自慢です。", "jp", 14, 120, true},
    {"20000003", "Maple", "Welcome to my little harbour town.", "en", 11, 90, false},
    {"20000004", "そらまめ", "毎日ログインしています。", "jp", 6, 40, false},
    {"20000005", "Theo", "Looking for friends to trade with!", "en", 9, 70, false},
    {"20000006", "みかづき", "夜景がきれいな町をめざしています。", "jp", 17, 160, false},
    {"20000007", "ぽんすけ", "はじめたばかりです。", "jp", 3, 20, false},
    {"20000008", "Juniper", "Trees, trees and more trees.", "en", 12, 100, false},
};

int firstHall(const Master& master, const char* column)
{
    const auto& halls = master.table("master_cityhall");
    return halls.empty() ? 0 : halls.front().number(column);
}

void openAllLand(World& world)
{
    for (const Row& row : world.master.table("master_site_unlock_condition")) {
        Site site{row.number("map_id"), row.number("area_id"), row.number("site_id")};
        if (!world.siteOpen(site)) {
            world.player.city_site.push_back(site);
        }
    }
}

void buildTowns(World& world, const Start& start)
{
    Player& player = world.player;
    CityHall hall;
    hall.cityhall_id = firstHall(world.master, "cityhall_id");
    hall.cityhall_lv = start.hallLevel;
    player.cityhall = {hall};
    player.city_site = {{0, 0, 0}};
    if (start.objects == kLargeTown) {
        openAllLand(world);
    }
    player.cities = {City{}};
    for (const Site& site : player.city_site) {
        world.openMap(site.map_id);
    }
    for (City& city : player.cities) {
        TownPlan plan;
        plan.mapId = city.map_id;
        plan.sites = player.city_site;
        plan.hallObject = firstHall(world.master, "object_id");
        plan.cityLevel = start.cityLevel;
        plan.objects = start.objects;
        city.buildings = planTown(world, plan);
        for (Building& building : city.buildings) {
            building.instance_id = world.newId();
        }
    }
}

void fillPurse(World& world, const Start& start)
{
    Player& player = world.player;
    player.money = start.coins;
    player.free_cristal = start.crystals;
    player.citymedal = start.medals;
    player.cityhall_point = start.hallPoints;
    player.storage_lv = kStorageLevel;
    const CityHall& hall = player.cityhall.front();
    Row grade = world.master.find("master_cityhall_grade", "cityhall_id", hall.cityhall_id, "cityhall_grade",
                                  hall.cityhall_lv);
    player.max_storage = kStorage + grade.number("extend_storage");
    if (start.underWay) {
        for (int fragment : {1, 2, 3, 4, 5}) {
            world.addItem(fragment, 5);
        }
        for (int ticketOrPotion : {101, 102, 104, 105}) {
            world.addItem(ticketOrPotion, 3);
        }
        for (const Row& row : world.master.table("master_central_object")) {
            world.give("central_object", row.number("central_object_id"), 1);
            break;
        }
    }
}

void reachStartLevel(World& world, int level)
{
    Player& player = world.player;
    for (player.city_lv = 0; player.city_lv < level;) {
        world.reachLevel(player.city_lv + 1);
    }
    player.presents.clear(); // rewards of levels that nobody played for
    player.notifications.clear();
    player.population = world.master.find("master_city_lv", "city_lv", level).number("population");
    player.stamina = player.max_stamina;
}

// All but what has to be rebuilt first.
void unlockCatalogue(World& world)
{
    for (const auto& [id, info] : world.master.objects()) {
        if (!world.master.find("master_object_rebuild_condition", "object_id", id)) {
            world.player.unlocked_buildings.push_back(id);
            for (int product : info.product) {
                if (product > 0) {
                    world.player.unlocked_productions.push_back(product);
                }
            }
        }
    }
}

void layOutPanels(World& world)
{
    constexpr size_t kBoards = 2;
    for (const Row& row : world.master.table("master_raid_panel")) {
        if (world.player.panels.size() < kBoards) {
            Panel panel;
            panel.user_panel_id = static_cast<int>(world.player.panels.size()) + 1;
            panel.board_id = row.number("board_id");
            panel.panel_order = {3, 1, 5, 2, 6, 4};
            world.player.panels.push_back(panel);
        }
    }
}

void meetNeighbours(World& world, bool underWay)
{
    for (size_t i = 0; i < world.neighbours.size(); ++i) {
        Relation& relation = world.relation(world.neighbours[i].disp_user_id);
        if (underWay && i <= kFriends) {
            relation.status = i < kFriends ? "Agree" : "Receive";
            relation.friendship_point = static_cast<int>(10 * (kFriends - i));
        }
    }
    if (underWay) {
        world.notify("friend", world.neighbours[kFriends].disp_user_id);
        greetPlayer(world);
        greetOnBoard(world);
    }
}

void welcome(World& world)
{
    AdminPresent present;
    present.present_id = world.newId();
    present.present_type = "crystal";
    present.present_volume = 10;
    present.present_title = "ようこそ";
    present.present_title_en = "Welcome";
    present.present_message = "町づくりをはじめたお祝いです。";
    present.present_message_en = "A gift for the founding of your town.";
    present.present_start_at = world.date(world.now());
    world.player.admin_presents = {present};
}

} // namespace

void World::newPlayer()
{
    const Start& start = startOf(m_options.town);
    player = {};
    player.disp_user_id = std::to_string(10'000'000 + random(10'000'000));
    player.nickname = "名無し";
    player.tutorial_progress = start.underWay ? kTutorialDone : 0;
    player.stamina_at = now();
    buildTowns(*this, start);
    fillPurse(*this, start);
    reachStartLevel(*this, start.cityLevel);
    unlockCatalogue(*this);
    layOutPanels(*this);
    meetNeighbours(*this, start.underWay);
    welcome(*this);
}

void World::makeNeighbours()
{
    neighbours.clear();
    unsigned seed = 100;
    for (const Invented& person : kPeople) {
        ++seed;
        Neighbour other{person.id, person.name, person.comment, seed % 2 ? "red" : "blue", person.lang};
        other.city_lv = person.level;
        other.population = master.find("master_city_lv", "city_lv", person.level).number("population") + 37;
        other.friend_count = 3 + static_cast<int>(seed % 20);
        other.award_rate = person.level * 3;
        other.gold = person.level / 5;
        other.silver = person.level / 3;
        other.bronze = person.level / 2;
        other.hours_away = static_cast<int>(seed * 7 % 60);
        other.asksForHelp = person.asksForHelp;
        other.hall.cityhall_id = firstHall(master, "cityhall_id");
        other.hall.cityhall_lv = 1 + person.level / 6;
        TownPlan plan;
        plan.sites = {{0, 0, 0}};
        plan.hallObject = firstHall(master, "object_id");
        plan.cityLevel = person.level;
        plan.objects = person.objects;
        plan.seed = seed;
        other.city.buildings = planTown(*this, plan);
        int id = static_cast<int>(seed) * 10'000;
        for (Building& building : other.city.buildings) {
            building.instance_id = ++id;
        }
        neighbours.push_back(std::move(other));
    }
}

} // namespace standin
