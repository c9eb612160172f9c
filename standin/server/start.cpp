// What a new player finds: the town, the purse, the neighbours.
#include "standin/server/company.h"

#include <algorithm>

namespace standin {

namespace {

// Sets up a new player from one of three presets, chosen by the town name in the options.
// World::newPlayer empties the player and then runs the steps in order: land, hall and buildings,
// purse and storage, city level, catalogue, boards, acquaintances and a welcome present. Later
// steps read what earlier ones wrote, such as the hall that decides the storage size, so the order
// matters.
constexpr int kStorage = 50, kStorageLevel = 1;
constexpr int kTutorialDone = 20;
constexpr int kPopulationAward = 1;
constexpr int kLargeTown = 5000; // objects at most

// The presets below fill this by position, so a new or moved field means changing each row there
// too.
struct Start
{
    const char* town;
    int cityLevel, objects;
    int people; // that its homes hold; 0: as many as the level begins with
    int64_t coins;
    int crystals, medals, hallPoints, hallLevel;
    int friends;
    bool underWay; // tutorial done, all land open in the largest
};
// The first row doubles as the fallback for unknown town names.
constexpr Start kStarts[] = {
    {"small", 5, 10, 563, 30'000, 100, 300, 60, 2, 4, true},
    {"new", 1, 0, 0, 1'500, 30, 0, 0, 1, 0, false},
    {"full", 30, kLargeTown, 0, 5'000'000, 3'000, 8'000, 2'000, 5, 64, true},
};

const Start& startOf(const std::string& town)
{
    auto it = std::find_if(std::begin(kStarts), std::end(kStarts),
                           [&](const Start& start) { return start.town == town; });
    return it == std::end(kStarts) ? kStarts[0] : *it;
}

// Gives 0 if the table has no rows, as front() must not be called on an empty one.
int firstHall(const Master& master, const char* column)
{
    const auto& halls = master.table("master_cityhall");
    return halls.empty() ? 0 : halls.front().number(column);
}

// Sites are added only if they aren't open yet, so the start site or a repeated row doesn't appear
// twice.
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
    // The one site that each preset begins with; the largest town adds the rest.
    player.city_site = {{0, 0, 0}};
    // The object limit serves as the mark of the largest town, so another preset with the same
    // number would get all land too.
    if (start.objects == kLargeTown) {
        openAllLand(world);
    }
    player.cities = {City{}};
    // Maps are opened before the loop over the cities, so that the plans are made for the list of
    // cities as it stands after that.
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
        // The plan's buildings get their ids here, from the same source as those built later.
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
    // Needs the hall that buildTowns has set: front() on an empty list is undefined.
    const CityHall& hall = player.cityhall.front();
    Row grade = world.master.find("master_cityhall_grade", "cityhall_id", hall.cityhall_id, "cityhall_grade",
                                  hall.cityhall_lv);
    // The hall's bonus comes on top of the base: with extend_storage 20 the limit is 70.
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
            // Only the first decoration of the table is given; an empty table gives none.
            break;
        }
    }
}

void reachStartLevel(World& world, const Start& start)
{
    Player& player = world.player;
    // Climbs one level at a time from 0, so that reachLevel runs for each level on the way: 1 to 5
    // for the small town. The loop ends only because that call raises city_lv.
    for (player.city_lv = 0; player.city_lv < start.cityLevel;) {
        world.reachLevel(player.city_lv + 1);
    }
    if (player.presents.size() > 1) { // the last level's reward waits, the others were taken
        // With five presents the first four go. The check for more than one also keeps end() - 1
        // from being used on an empty list.
        player.presents.erase(player.presents.begin(), player.presents.end() - 1);
    }
    player.notifications.clear();
    // The small town has its fixed 563 people; a preset with 0 takes the population that the
    // master row of its level asks for.
    player.population =
        start.people > 0
            ? start.people
            : world.master.find("master_city_lv", "city_lv", start.cityLevel).number("population");
    player.award = {{kPopulationAward, player.population}};
    // Filled after the climb, so that it matches max_stamina as the levels have left it.
    player.stamina = player.max_stamina;
}

// All but what has to be rebuilt first.
void unlockCatalogue(World& world)
{
    for (const auto& [id, info] : world.master.objects()) {
        // Objects with a rebuild condition stay locked until a rebuild request adds them or, for a
        // factory, its products.
        if (!world.master.find("master_object_rebuild_condition", "object_id", id)) {
            world.player.unlocked_buildings.push_back(id);
            // Product slots of 0 or less are empty and are left out.
            for (int product : info.product) {
                if (product > 0) {
                    world.player.unlocked_productions.push_back(product);
                }
            }
        }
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
    present.present_message_en = "A present to celebrate your new town.";
    present.present_start_at = world.date(world.now());
    // Replaces the whole list. Dated now, the present stays listed for the 30 days that the
    // present box allows.
    world.player.admin_presents = {present};
}

} // namespace

void World::newPlayer()
{
    const Start& start = startOf(m_options.town);
    // Clears everything first, so that nothing of an earlier player remains when the town is made
    // anew.
    player = {};
    player.disp_user_id = std::to_string(10'000'000 + random(10'000'000));
    player.nickname = "名無し";
    player.tutorial_progress = start.underWay ? kTutorialDone : 0;
    player.stamina_at = now();
    buildTowns(*this, start);
    fillPurse(*this, start);
    reachStartLevel(*this, start);
    unlockCatalogue(*this);
    dealBoards(*this);
    for (const Neighbour& other : neighbours) {
        relation(other.disp_user_id);
    }
    // The preset without friends skips this and keeps only the fixed neighbours.
    if (start.friends > 0) {
        meetPlayers(*this, start.friends);
    }
    welcome(*this);
}

} // namespace standin
