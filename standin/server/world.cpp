/*
 * Keeps the player's town in memory and applies the rules that requests share: money, items,
 * stamina, presents, maps and friends. load brings in the master tables and neighbours and then
 * the town file, the other methods change the player directly, and nothing reaches the disk until
 * save. Times come from one clock that the options can replace, and new ids come from a counter
 * stored with the player. Most changes of amounts end in a clamp, so callers that must refuse a
 * request have to check the balance first.
 */
#include "standin/server/world.h"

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

// Takes 64 bits so that callers can add before the limit applies: 999,999,990 plus 50 gives
// 999,999,999, and -5 gives 0.
int clampCount(int64_t value)
{
    return static_cast<int>(std::clamp<int64_t>(value, 0, kMaxCount));
}

} // namespace

// The options are held by reference and must outlive the World.
World::World(const ServerOptions& options) : m_options(options) {}

int64_t World::now() const
{
    return m_options.now ? m_options.now() : std::time(nullptr);
}

int64_t World::day() const
{
    // The offset is added before dividing, so the day changes at local midnight: at 54000 seconds
    // with an offset of 32400, the sum is 86400 and day 1 begins.
    return (now() + m_options.utcOffset) / 86400;
}

std::string World::date(int64_t time) const
{
    // The offset is applied by hand and the result formatted as UTC, which keeps the machine's own
    // time zone out of it. time() subtracts the same offset, so the two are inverses.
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
        // Stands for "no date"; moveTimes depends on it to leave other texts alone.
        return 0;
    }
    fields.tm_year -= 1900;
    fields.tm_mon -= 1;
    return timegm(&fields) - m_options.utcOffset;
}

int World::random(int below)
{
    // A bound of 0 or less gives 0 instead of a division by zero; otherwise the result runs from 0
    // to below - 1.
    return below > 0 ? static_cast<int>(m_random() % static_cast<unsigned>(below)) : 0;
}

void World::load()
{
    if (m_options.everyMonth) {
        m_months = monthsAround(date(now()));
    }
    master.load(m_options.masterDir, m_months);
    makeNeighbours();
    // The file is read only while no player is in memory, so loading again doesn't overwrite a
    // running town. A missing or unreadable file leaves the player as it is.
    if (player.login_id.empty() && !m_options.townFile.empty()) {
        std::ifstream in(m_options.townFile, std::ios::binary);
        std::stringstream text;
        text << in.rdbuf();
        Json json;
        if (in && picojson::parse(json, text.str()).empty()) {
            fromJson(json, player);
            const int64_t saved = std::max(player.saved_at, player.company_at);
            if (saved > now()) { // what was about to be ready would take as long as the clock went back
                // With 5000 saved and the clock now at 4000, everything moves by -1000: what was
                // due at 5300 is due at 4300, still 300 seconds away. The first fromJson was
                // needed to learn the saved time, the second takes over the moved values.
                moveTimes(json, now() - saved);
                fromJson(json, player);
            }
            m_random.seed(static_cast<unsigned>(player.last_id)); // or each start would bring the same prizes
        }
    }
}

// Times are date texts, or numbers in members that end in "_at".
void World::moveTimes(Json& json, int64_t seconds) const
{
    constexpr size_t kDateLength = 19;
    if (json.is<Array>()) {
        for (Json& element : json.get<Array>()) {
            moveTimes(element, seconds);
        }
    } else if (json.is<Object>()) {
        for (auto& [name, value] : json.get<Object>()) {
            // Zero stays zero, as it is no moment to move. Numbers inside arrays carry no name and
            // are left alone as well.
            if (value.is<double>() && name.ends_with("_at") && value.get<double>() > 0) {
                value = toJson(value.get<double>() + static_cast<double>(seconds));
            } else {
                moveTimes(value, seconds);
            }
        }
    } else if (json.is<std::string>() && json.get<std::string>().size() == kDateLength &&
               json.get<std::string>() != kOpenEnd) {
        if (const int64_t time = this->time(json.get<std::string>()); time != 0) {
            json = Json(date(time + seconds));
        }
    }
}

void World::turnCalendar()
{
    // m_months is set only with the everyMonth option; without it the tables stay as loaded. The
    // comparison limits the reload to a real change of months.
    if (m_months && *m_months != monthsAround(date(now()))) {
        m_months = monthsAround(date(now()));
        master.load(m_options.masterDir, m_months);
    }
}

void World::save()
{
    if (m_options.townFile.empty() || player.login_id.empty()) {
        return;
    }
    // load compares this with the clock to notice that time went back.
    player.saved_at = now();
    // Written beside and moved over, so that a crash never leaves half a town.
    std::string part = m_options.townFile + ".part";
    {
        std::ofstream out(part, std::ios::binary);
        out << toJson(player).serialize();
        // A failed write ends here and leaves the previous town file in place. The inner block
        // also closes the stream before the rename.
        if (!out.flush()) {
            return;
        }
    }
    std::error_code error;
    std::filesystem::rename(part, m_options.townFile, error);
}

// Takes what there is without telling the caller: 100 coins less 150 leave 0. A negative amount
// adds, which give relies on, and an unknown currency does nothing.
void World::pay(const std::string& currency, int64_t amount)
{
    if (currency == "coin") {
        player.money = std::clamp<int64_t>(player.money - amount, 0, kMaxMoney);
    } else if (currency == "cristal" || currency == "crystal") {
        // For a price of 30 with 20 free and 50 others, the 20 go first and the remaining 10 leave
        // 40.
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
        // At most 100 objects per call, since each becomes an entry with its own id: a volume of
        // 250 stores 100.
        for (int i = 0; i < std::min(volume, 100); ++i) {
            ids.push_back(newId());
            storage.push_back({ids.back(), key});
        }
    } else if (type == "cristal" || type == "crystal") {
        // Given crystals count as free ones, so pay uses them up first.
        player.free_cristal = clampCount(int64_t{player.free_cristal} + volume);
    } else {
        // Paying a negative amount adds it under the same limits. The volume is widened before the
        // sign is turned, so the negation can't overflow.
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
            // A negative volume takes items away, down to 0; the entry stays in the list with 0.
            item.volume = clampCount(int64_t{item.volume} + volume);
            return;
        }
    }
    if (itemId > 0) {
        player.item.push_back({itemId, clampCount(volume)});
    }
}

// Only puts the present in the list and announces it; the goods themselves are not credited here.
// An empty type or a volume below 1 leaves no trace.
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

void World::notify(const std::string& code, const std::string& fromUser, int externalId, int place,
                   int64_t at)
{
    Notification notice;
    notice.noification_id = newId();
    notice.notice_code = code;
    notice.disp_user_id = fromUser;
    // A sender who is no neighbour, such as the empty one that present passes, gets an empty name.
    notice.user_name = neighbour(fromUser) ? neighbour(fromUser)->nickname : "";
    notice.external_id = externalId;
    notice.notification_at = at != 0 ? at : now();
    notice.notification_date = date(notice.notification_at);
    notice.notice_place = place;
    player.notifications.push_back(notice);
    constexpr size_t kKept = 500;
    if (player.notifications.size() > kKept) {
        // One entry is added per call, so dropping the oldest one is enough to hold the list at
        // 500.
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
    // At least 1, because settleStamina divides by it.
    return std::max(1, definition("STAMINA_RECOVERY_SECOND", kDefaultStaminaPeriod));
}

// Stamina is not counted by a timer but worked out from the time since stamina_at, so this must
// run before the value is used.
void World::settleStamina()
{
    int64_t points = (now() - player.stamina_at) / staminaPeriod();
    if (player.stamina >= player.max_stamina || points < 0) { // full, or the clock was set back
        // While full, the start moves along with the clock, so that the wait for the next point
        // begins when stamina is spent.
        player.stamina_at = now();
    } else if (points > 0) {
        player.stamina = static_cast<int>(std::min<int64_t>(player.max_stamina, player.stamina + points));
        // Advances by whole periods only and keeps the rest: with a period of 180 and 500 seconds
        // gone, 2 points are added and 140 seconds count towards the third.
        player.stamina_at += points * staminaPeriod();
    }
}

void World::useStamina(int points)
{
    settleStamina();
    // The upper bound respects stamina above the maximum: 120 of 100 less 5 leaves 115, not 100.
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
    // The fallback needs at least one city in the list. Callers that must know whether the map
    // exists compare map_id, as openMap does.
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
    // Halls are numbered by their count, starting at 1, and the city below refers to its hall by
    // this number.
    hall.user_city_hall_id = static_cast<int>(player.cityhall.size()) + 1;
    // Goes through the table in turn and starts over: with 3 rows, the player's fourth hall is of
    // the first kind again.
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

// The pointer goes into a city's vector and holds only until buildings or cities are added or
// removed.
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
                // Copied before the erase, which invalidates the iterator; grade, colour and
                // direction thus survive in storage.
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
    // Level and date change even when the table has no row for the level; the maximum stamina and
    // the present need one.
    player.city_lv = level;
    player.last_levelup_at = date(now());
    Row row = master.find("master_city_lv", "city_lv", level);
    if (row) {
        player.max_stamina = std::max(1, row.number("max_stamina"));
        if (level > 1) {
            // The table's short form is turned into the name that give understands.
            std::string type =
                row.text("reward_type") == "central_o" ? "central_object" : row.text("reward_type");
            // Covers this level only, so a jump over several levels must call this once for each
            // to bring all the presents.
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
    // The first question about a user creates the entry. Growing the vector can move the others,
    // so a reference from an earlier call must not be kept across this one.
    player.relations.emplace_back().disp_user_id = dispUserId;
    return player.relations.back();
}

int World::friendCount() const
{
    return static_cast<int>(
        std::count_if(player.relations.begin(), player.relations.end(), [](const Relation& relation) {
            return relation.status == "Agree" && !relation.blocked;
        }));
}

bool World::hasRoomForFriend() const
{
    const Row limit = master.find("master_max_friend", "city_lv", player.city_lv);
    // Without a row for the city's level there is no limit; with a limit of 20, the 20th friend
    // still fits and the 21st does not.
    return !limit || friendCount() < limit.number("max_friend_num");
}

} // namespace standin
