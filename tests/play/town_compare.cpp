#include "tests/play/town_compare.h"

#include "records/build_object.h"
#include "records/player_state.h"
#include "records/session.h"
#include "standin/desktop/driver.h"
#include "town/objects.h"

#include <picojson.h>

#include <algorithm>
#include <set>
#include <sstream>
#include <tuple>

namespace {

// id, object, grade, colour; of what stands also x, y and side
using Thing = std::tuple<int, int, int, int, int, int, int>;

// The field must exist and be a number: picojson gives a null value for an unknown name, and
// get<double>() does not accept that. Fractions are cut off.
int number(const picojson::value& row, const char* name)
{
    return int(row.get(name).get<double>());
}

// Stored things get 0 for place and side, as in inGame(), so old coordinates make no difference.
std::set<Thing> atServer(const picojson::value& list, bool stands)
{
    std::set<Thing> things;
    for (const picojson::value& row : list.get<picojson::array>()) {
        things.emplace(number(row, "instance_id"), number(row, "object_id"), number(row, "grade"),
                       number(row, "color"), stands ? number(row, "x") : 0, stands ? number(row, "y") : 0,
                       stands ? number(row, "direction") : 0);
    }
    return things;
}

// known is the server's set. It decides which standing objects count as buildings, so one with an
// id of zero or more that the server does not list is left out, not reported.
std::set<Thing> inGame(const SharedList<Build_Object>& list, const std::set<Thing>& known, bool stands)
{
    std::set<Thing> things;
    for (const auto& object : list) {
        // The city hall, its ornaments and what belongs to sites and events are no buildings to the server.
        const bool building =
            !stands || object->instance_id < 0 || std::ranges::any_of(known, [&](const Thing& thing) {
                // Only the id is matched. A building with another grade or place must still get
                // into the set, or its difference would look like a missing building.
                return std::get<0>(thing) == object->instance_id;
            });
        // Objects that still carry the client's own id have no counterpart to match by id. Custom
        // parts get object 0, just as differences() enters the server's ornaments.
        if (building && object->instance_id != kIdClientMade) {
            things.emplace(object->instance_id, isCustomPart(*object) ? 0 : object->object_id, object->grade,
                           object->color, stands ? object->grid_x : 0, stands ? object->grid_y : 0,
                           stands ? object->direction : 0);
        }
    }
    return things;
}

// A thing that differs in one part is told twice. With grade 2 here and 3 there: "building only in
// the game: 7 1 2 1 4 5 0" and "building only at the server: 7 1 3 1 4 5 0".
void compare(std::ostream& out, const char* what, const std::set<Thing>& game, const std::set<Thing>& server)
{
    const auto tell = [&](const char* where, const std::set<Thing>& has, const std::set<Thing>& lacks) {
        for (const Thing& thing : has) {
            if (!lacks.contains(thing)) {
                out << what << " only " << where << ':';
                // Unpacks the tuple; the comma fold prints its parts from left to right.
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
    // Pending coins count as the player's: 90 and 10 pending agree with 100 at the server.
    same("coins", net.coin + net.coin_pending, std::int64_t(town.get("money").get<double>()));
    // Only the sum is compared, so crystals booked as free instead of paid do not show.
    same("crystals", crystalAll(), number(town, "cristal") + number(town, "free_cristal"));
    same("recycle points", net.citymedal, number(town, "citymedal"));
    same("hall points", net.cityhall_point, number(town, "cityhall_point"));
    same("storage", net.max_storage, number(town, "max_storage"));
    for (const picojson::value& item : town.get("item").get<picojson::array>()) {
        const int id = number(item, "item_id");
        // A negative answer is raised to 0, so it agrees with a server row of volume 0. The loop
        // follows the server's list; items that only the game holds are not looked at.
        same(("item " + std::to_string(id)).c_str(), std::max(searchItemVolume(id), 0),
             number(item, "volume"));
    }
    for (const picojson::value& city : town.get("cities").get<picojson::array>()) {
        // build_objects holds only the town being shown, so the other cities have nothing to be
        // compared with.
        if (number(city, "map_id") == shown_town.map_id) {
            const auto kept = atServer(city.get("buildings"), true);
            compare(out, "building", inGame(build_objects, kept, true), kept);
        }
    }
    // The server keeps buildings and ornaments in two lists, the game in one, so they are joined
    // before comparing.
    std::set<Thing> stored = atServer(town.get("storage"), false);
    for (const picojson::value& ornament : town.get("central_object_storage").get<picojson::array>()) {
        stored.emplace(number(ornament, "instance_id"), 0, 1, 1, 0, 0,
                       0); // numbered otherwise than buildings
    }
    compare(out, "stored", inGame(strage_objects, stored, false), stored);
    return out.str();
}
