#include "tests/whole/play/town_compare.h"

#include "records/build_object.h"
#include "records/master_data.h"
#include "records/player_state.h"
#include "records/session.h"
#include "records/town.h"
#include "standin/desktop/driver.h"
#include "town/objects.h"

#include <picojson.h>

#include <algorithm>
#include <set>
#include <sstream>
#include <tuple>

namespace {

// id, object (0 = an ornament of the city hall, numbered by itself), grade,
// colour; of what stands also x, y and side
using Thing = std::tuple<int, int, int, int, int, int, int>;

int number(const picojson::value& row, const char* name)
{
    return int(row.get(name).get<double>());
}

std::set<Thing> atServer(const picojson::value& owner, const char* buildings, const char* ornaments,
                         bool stands)
{
    std::set<Thing> things;
    for (const char* list : {buildings, ornaments}) {
        const bool ornament = list == ornaments;
        for (const picojson::value& row : owner.get(list).get<picojson::array>()) {
            things.emplace(number(row, "instance_id"), ornament ? 0 : number(row, "object_id"),
                           ornament ? 1 : number(row, "grade"), ornament ? 1 : number(row, "color"),
                           stands ? number(row, "x") : 0, stands ? number(row, "y") : 0,
                           stands ? number(row, "direction") : 0);
        }
    }
    return things;
}

std::set<Thing> inGame(const SharedList<Build_Object>& list, bool stands)
{
    std::set<Thing> things;
    for (const auto& object : list) {
        if (object->instance_id != kIdClientMade) {
            things.emplace(object->instance_id, isCustomPart(*object) ? 0 : object->object_id, object->grade,
                           object->color, stands ? object->grid_x : 0, stands ? object->grid_y : 0,
                           stands ? object->direction : 0);
        }
    }
    return things;
}

void compare(std::ostream& out, const char* what, const std::set<Thing>& game, const std::set<Thing>& server)
{
    const auto tell = [&](const char* where, const std::set<Thing>& has, const std::set<Thing>& lacks) {
        for (const Thing& thing : has) {
            if (!lacks.contains(thing)) {
                out << what << " only " << where << ':';
                std::apply([&](auto... part) { ((out << ' ' << part), ...); }, thing);
                out << '\n';
            }
        }
    };
    tell("in the game", game, server);
    tell("at the server", server, game);
}

} // namespace

std::string differences(standin::Driver& game)
{
    picojson::value town;
    picojson::parse(town, game.server()->townJson());
    const MyNetData& net = *mynetdata;
    std::ostringstream out;
    const auto same = [&](const char* what, std::int64_t shown, std::int64_t kept) {
        if (shown != kept) {
            out << what << ": " << shown << ", at the server " << kept << '\n';
        }
    };
    same("coins", net.coin + net.coin_pending, std::int64_t(town.get("money").get<double>()));
    same("crystals", crystalAll(), number(town, "cristal") + number(town, "free_cristal"));
    same("recycle points", net.citymedal, number(town, "citymedal"));
    same("hall points", net.cityhall_point, number(town, "cityhall_point"));
    same("storage", net.max_storage, number(town, "max_storage"));
    for (const picojson::value& item : town.get("item").get<picojson::array>()) {
        const int id = number(item, "item_id");
        same(("item " + std::to_string(id)).c_str(), std::max(searchItemVolume(id), 0),
             number(item, "volume"));
    }
    for (const picojson::value& city : town.get("cities").get<picojson::array>()) {
        if (number(city, "map_id") == shown_town.map_id) {
            compare(out, "building", inGame(build_objects, true),
                    atServer(city, "buildings", "central_object", true));
        }
    }
    const std::set<Thing> stored = inGame(strage_objects, false);
    std::set<Thing> kept = atServer(town, "storage", "central_object_storage", false);
    std::erase_if(kept, [&](const Thing& thing) { // a complete board's prize is shown from the next start on
        return !stored.contains(thing) &&
               findMasterRow("master_raid_panel", "reward_object_id", std::get<1>(thing));
    });
    compare(out, "stored", stored, kept);
    return out.str();
}
