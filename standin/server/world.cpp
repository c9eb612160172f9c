#include "standin/server/world.h"

#include "standin/server/wire.h"
#include <algorithm>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace standin {

namespace {

constexpr int64_t kMaxMoney = 999'999'999'999;
constexpr int kMaxCount = 999'999'999;
constexpr int kDefaultStaminaPeriod = 180;
constexpr int kStartCoins = 5000, kStartCrystals = 30, kStartStorage = 50, kStartStorageLevel = 1;

struct Start
{
    const char* town;
    int cityLevel;
    int64_t coins;
    int crystals, medals, hallPoints, hallLevel;
    bool tutorialDone;
};
constexpr Start kStarts[] = {
    {"new", 1, kStartCoins, kStartCrystals, 0, 0, 1, false},
    {"small", 5, 30'000, 100, 300, 60, 2, true},
    {"full", 30, 5'000'000, 3000, 8000, 2000, 5, true},
};

int clampCount(int64_t value)
{
    return static_cast<int>(std::clamp<int64_t>(value, 0, kMaxCount));
}

} // namespace

World::World(const ServerOptions& options) : m_options(options) {}

int64_t World::now() const
{
    return m_options.now ? m_options.now() : std::time(nullptr);
}

int64_t World::day() const
{
    return (now() + m_options.utcOffset) / 86400;
}

std::string World::date(int64_t time) const
{
    std::time_t local = time + m_options.utcOffset;
    std::tm fields{};
    gmtime_r(&local, &fields);
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", &fields);
    return text;
}

int64_t World::time(const std::string& date) const
{
    std::tm fields{};
    if (std::sscanf(date.c_str(), "%d-%d-%d %d:%d:%d", &fields.tm_year, &fields.tm_mon, &fields.tm_mday,
                    &fields.tm_hour, &fields.tm_min, &fields.tm_sec) != 6) {
        return 0;
    }
    fields.tm_year -= 1900;
    fields.tm_mon -= 1;
    return timegm(&fields) - m_options.utcOffset;
}

int World::random(int below)
{
    return below > 0 ? static_cast<int>(m_random() % static_cast<unsigned>(below)) : 0;
}

void World::load()
{
    master.load(m_options.masterDir);
    makeNeighbours();
    if (player.login_id.empty() && !m_options.townFile.empty()) {
        std::ifstream in(m_options.townFile, std::ios::binary);
        std::stringstream text;
        text << in.rdbuf();
        Json json;
        if (in && picojson::parse(json, text.str()).empty()) {
            fromJson(json, player);
        }
    }
}

void World::save()
{
    if (m_options.townFile.empty() || player.login_id.empty()) {
        return;
    }
    // Written beside and moved over, so that a crash never leaves half a town.
    std::string part = m_options.townFile + ".part";
    {
        std::ofstream out(part, std::ios::binary);
        out << toJson(player).serialize();
        if (!out.flush()) {
            return;
        }
    }
    std::error_code error;
    std::filesystem::rename(part, m_options.townFile, error);
}

void World::newPlayer()
{
    const Start* start = std::begin(kStarts);
    for (const Start& candidate : kStarts) {
        if (candidate.town == m_options.town) {
            start = &candidate;
        }
    }
    player = {};
    player.disp_user_id = std::to_string(10'000'000 + random(80'000'000));
    player.nickname = "名無し";
    player.money = start->coins;
    player.free_cristal = start->crystals;
    player.citymedal = start->medals;
    player.cityhall_point = start->hallPoints;
    player.city_lv = 0;
    player.tutorial_progress = start->tutorialDone ? 20 : 0;
    player.max_storage = kStartStorage;
    player.storage_lv = kStartStorageLevel;
    player.user_color_id =
        std::max(1, master.find("master_user_color", "user_color_id", 1).number("user_color_id"));
    player.stamina_at = now();

    const auto& halls = master.table("master_cityhall");
    CityHall hall;
    hall.cityhall_id = halls.empty() ? 1 : halls.front().number("cityhall_id");
    hall.cityhall_lv = start->hallLevel;
    player.cityhall = {hall};
    player.max_storage += master
                              .find("master_cityhall_grade", "cityhall_id", hall.cityhall_id,
                                    "cityhall_grade", hall.cityhall_lv)
                              .number("extend_storage");

    player.city_site = {{0, 0, 0}};
    TownPlan plan;
    plan.hallObject = halls.empty() ? 0 : halls.front().number("object_id");
    plan.cityLevel = start->cityLevel;
    if (m_options.town == "full") {
        for (const Row& row : master.table("master_site_unlock_condition")) {
            Site site{row.number("map_id"), row.number("area_id"), row.number("site_id")};
            if (!siteOpen(site)) {
                player.city_site.push_back(site);
            }
        }
        plan.objects = 5000;
    } else if (m_options.town == "small") {
        plan.objects = 10;
        plan.radius = 1;
    }
    plan.sites = player.city_site;
    player.cities = {City{}};
    for (const Site& site : player.city_site) {
        openMap(site.map_id);
    }
    for (City& city : player.cities) {
        plan.mapId = city.map_id;
        city.buildings = planTown(*this, plan);
        for (Building& building : city.buildings) {
            building.instance_id = newId();
        }
    }
    while (player.city_lv < start->cityLevel) {
        reachLevel(player.city_lv + 1);
    }
    player.presents.clear(); // rewards of levels that nobody played for
    player.notifications.clear();
    player.population = master.find("master_city_lv", "city_lv", player.city_lv).number("population");
    settleStamina();
    player.stamina = player.max_stamina;
    player.last_levelup_at = date(now());

    // The first products and buildings are known from the start, the rest is unlocked by rebuilding.
    for (const auto& [id, info] : master.objects()) {
        bool rebuilt = static_cast<bool>(master.find("master_object_rebuild_condition", "object_id", id));
        if (!rebuilt) {
            player.unlocked_buildings.push_back(id);
            for (int product : info.product) {
                if (product > 0) {
                    player.unlocked_productions.push_back(product);
                }
            }
        }
    }
    if (start->tutorialDone) {
        for (int item : {1, 2, 3, 4, 5, 101, 102, 104, 105}) {
            addItem(item, item < 100 ? 5 : 3);
        }
    }
    int panelId = 0;
    for (const Row& row : master.table("master_raid_panel")) {
        Panel panel;
        panel.user_panel_id = ++panelId;
        panel.board_id = row.number("board_id");
        panel.panel_order = {3, 1, 5, 2, 6, 4};
        player.panels.push_back(panel);
        if (panelId == 2) {
            break;
        }
    }
    int friends = 0;
    for (const Neighbour& other : neighbours) {
        // Most are friends already, one asks, the rest can be found.
        const char* status = friends < 4 ? "Agree" : friends == 4 ? "Receive" : "";
        ++friends;
        player.relations.push_back(
            {other.disp_user_id, start->tutorialDone ? status : "", friends * 10, false});
    }
    if (start->tutorialDone) {
        for (const Relation& relation : player.relations) {
            if (relation.status == "Receive") {
                notify("friend", relation.disp_user_id);
            }
        }
    }
    AdminPresent welcome;
    welcome.present_id = newId();
    welcome.present_type = "crystal";
    welcome.present_volume = 10;
    welcome.present_title = "ようこそ";
    welcome.present_title_en = "Welcome";
    welcome.present_message = "町づくりをはじめたお祝いです。";
    welcome.present_message_en = "A gift for the founding of your town.";
    welcome.present_start_at = date(now());
    player.admin_presents = {welcome};
}

void World::pay(const std::string& currency, int64_t amount)
{
    if (currency == "coin") {
        player.money = std::clamp<int64_t>(player.money - amount, 0, kMaxMoney);
    } else if (currency == "cristal" || currency == "crystal") {
        int64_t free = std::min<int64_t>(amount, player.free_cristal); // free ones go first
        player.free_cristal = clampCount(player.free_cristal - free);
        player.cristal = clampCount(player.cristal - (amount - free));
    } else if (currency == "citymedal") {
        player.citymedal = clampCount(player.citymedal - amount);
    } else if (currency == "cityhall_point") {
        player.cityhall_point = clampCount(player.cityhall_point - amount);
    }
}

std::vector<int> World::give(const std::string& type, int key, int volume)
{
    std::vector<int> ids;
    if (type == "item") {
        addItem(key, volume);
    } else if (type == "object" || type == "central_object") {
        auto& storage = type == "object" ? player.storage : player.central_object_storage;
        for (int i = 0; i < std::min(volume, 100); ++i) {
            ids.push_back(newId());
            storage.push_back({ids.back(), key});
        }
    } else if (type == "cristal" || type == "crystal") {
        player.free_cristal = clampCount(int64_t{player.free_cristal} + volume);
    } else {
        pay(type, -int64_t{volume});
    }
    return ids;
}

int World::itemVolume(int itemId) const
{
    for (const Item& item : player.item) {
        if (item.item_id == itemId) {
            return item.volume;
        }
    }
    return 0;
}

void World::addItem(int itemId, int volume)
{
    for (Item& item : player.item) {
        if (item.item_id == itemId) {
            item.volume = clampCount(int64_t{item.volume} + volume);
            return;
        }
    }
    if (itemId > 0) {
        player.item.push_back({itemId, clampCount(volume)});
    }
}

void World::present(const std::string& type, int key, int volume, int reason, int param)
{
    if (type.empty() || volume <= 0) {
        return;
    }
    Present present;
    present.present_id = newId();
    present.present_type = type;
    present.present_key = key;
    present.present_volume = volume;
    present.reason_id = reason;
    present.reason_param = param;
    player.presents.push_back(present);
    notify("present", "", present.present_id);
}

void World::notify(const std::string& code, const std::string& fromUser, int externalId, int place)
{
    Notification notice;
    notice.noification_id = newId();
    notice.notice_code = code;
    notice.disp_user_id = fromUser;
    notice.user_name = neighbour(fromUser) ? neighbour(fromUser)->nickname : "";
    notice.external_id = externalId;
    notice.notification_at = now();
    notice.notification_date = date(now());
    notice.notice_place = place;
    player.notifications.push_back(notice);
    constexpr size_t kKept = 100;
    if (player.notifications.size() > kKept) {
        player.notifications.erase(player.notifications.begin());
    }
}

int World::definition(const std::string& name, int otherwise) const
{
    for (const Row& row : master.table("master_definition")) {
        if (row.text("definition_name") == name) {
            return row.number("definition_value");
        }
    }
    return otherwise;
}

int World::staminaPeriod() const
{
    return std::max(1, definition("STAMINA_RECOVERY_SECOND", kDefaultStaminaPeriod));
}

void World::settleStamina()
{
    int64_t points = (now() - player.stamina_at) / staminaPeriod();
    if (player.stamina >= player.max_stamina || points < 0) { // full, or the clock was set back
        player.stamina_at = now();
    } else if (points > 0) {
        player.stamina = static_cast<int>(std::min<int64_t>(player.max_stamina, player.stamina + points));
        player.stamina_at += points * staminaPeriod();
    }
}

void World::useStamina(int points)
{
    settleStamina();
    player.stamina = std::clamp(player.stamina - points, 0, std::max(player.stamina, player.max_stamina));
}

void World::useStaminaFor(int action, int times)
{
    useStamina(master.find("master_action", "action_id", action).number("consume_stamina") * times);
}

void World::addHallPoints(int action)
{
    give("cityhall_point", 0, master.find("master_action", "action_id", action).number("cityhall_point"));
}

City& World::city(int mapId)
{
    auto it = std::find_if(player.cities.begin(), player.cities.end(),
                           [&](const City& city) { return city.map_id == mapId; });
    return it == player.cities.end() ? player.cities.front() : *it;
}

// A new land comes with a city hall of its own.
void World::openMap(int mapId)
{
    if (city(mapId).map_id == mapId) {
        return;
    }
    const auto& halls = master.table("master_cityhall");
    CityHall hall;
    hall.user_city_hall_id = static_cast<int>(player.cityhall.size()) + 1;
    hall.cityhall_id = halls.empty() ? 1 : halls[player.cityhall.size() % halls.size()].number("cityhall_id");
    hall.map_id = mapId;
    player.cityhall.push_back(hall);
    City land;
    land.map_id = mapId;
    land.background_id =
        std::max(1, master.find("master_map", "map_id", mapId).number("default_background_id"));
    land.user_cityhall_id = hall.user_city_hall_id;
    player.cities.push_back(land);
}

Building* World::building(int instanceId)
{
    for (City& city : player.cities) {
        for (Building& building : city.buildings) {
            if (building.instance_id == instanceId) {
                return &building;
            }
        }
    }
    return nullptr;
}

Stored World::removeBuilding(int instanceId)
{
    for (City& city : player.cities) {
        for (auto it = city.buildings.begin(); it != city.buildings.end(); ++it) {
            if (it->instance_id == instanceId) {
                Stored stored{instanceId, it->object_id, it->grade, it->color, it->direction};
                city.buildings.erase(it);
                return stored;
            }
        }
    }
    return {};
}

bool World::siteOpen(const Site& site) const
{
    return std::find(player.city_site.begin(), player.city_site.end(), site) != player.city_site.end();
}

void World::reachLevel(int level)
{
    player.city_lv = level;
    player.last_levelup_at = date(now());
    Row row = master.find("master_city_lv", "city_lv", level);
    if (row) {
        player.max_stamina = std::max(1, row.number("max_stamina"));
        if (level > 1) {
            std::string type =
                row.text("reward_type") == "central_o" ? "central_object" : row.text("reward_type");
            present(type, row.number("reward_key"), row.number("reward_volume"), kReasonLevel, level);
        }
    }
}

const Neighbour* World::neighbour(const std::string& dispUserId) const
{
    for (const Neighbour& other : neighbours) {
        if (other.disp_user_id == dispUserId) {
            return &other;
        }
    }
    return nullptr;
}

Relation& World::relation(const std::string& dispUserId)
{
    for (Relation& relation : player.relations) {
        if (relation.disp_user_id == dispUserId) {
            return relation;
        }
    }
    player.relations.emplace_back().disp_user_id = dispUserId;
    return player.relations.back();
}

int World::friendCount() const
{
    return static_cast<int>(
        std::count_if(player.relations.begin(), player.relations.end(),
                      [](const Relation& relation) { return relation.status == "Agree"; }));
}

void World::makeNeighbours()
{
    struct Invented
    {
        const char *id, *name, *comment, *lang;
        int level, objects;
    };
    static constexpr Invented kPeople[] = {
        {"20000001", "こはる", "花いっぱいの町です。遊びに来てね！", "jp", 8, 60},
        {"20000002", "ゲンさん", "工場の煙が自慢です。", "jp", 14, 120},
        {"20000003", "Maple", "Welcome to my little harbour town.", "en", 11, 90},
        {"20000004", "そらまめ", "毎日ログインしています。", "jp", 6, 40},
        {"20000005", "Theo", "Looking for friends to trade with!", "en", 9, 70},
        {"20000006", "みかづき", "夜景がきれいな町をめざしています。", "jp", 17, 160},
        {"20000007", "ぽんすけ", "はじめたばかりです。", "jp", 3, 20},
        {"20000008", "Juniper", "Trees, trees and more trees.", "en", 12, 100},
    };
    const auto& halls = master.table("master_cityhall");
    neighbours.clear();
    unsigned seed = 100;
    for (const Invented& person : kPeople) {
        Neighbour other{person.id, person.name, person.comment, seed % 2 ? "red" : "blue", person.lang};
        other.city_lv = person.level;
        other.population = master.find("master_city_lv", "city_lv", person.level).number("population") + 37;
        other.friend_count = 3 + static_cast<int>(seed % 20);
        other.award_rate = person.level * 3;
        other.gold = person.level / 5;
        other.silver = person.level / 3;
        other.bronze = person.level / 2;
        other.hours_away = static_cast<int>(seed * 7 % 60);
        other.hall.cityhall_id = halls.empty() ? 1 : halls.front().number("cityhall_id");
        other.hall.cityhall_lv = 1 + person.level / 6;
        TownPlan plan;
        plan.sites = {{0, 0, 0}};
        plan.hallObject = halls.empty() ? 0 : halls.front().number("object_id");
        plan.cityLevel = person.level;
        plan.objects = person.objects;
        plan.seed = ++seed;
        other.city.buildings = planTown(*this, plan);
        int id = static_cast<int>(seed) * 10'000;
        for (Building& building : other.city.buildings) {
            building.instance_id = ++id;
        }
        neighbours.push_back(std::move(other));
    }
}

} // namespace standin
