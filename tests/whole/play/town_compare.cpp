/*
 * Writes down where the game's records and the server's copy of the player disagree. Totals are
 * compared one by one; buildings and ornaments are turned into sets of tuples on both sides, and
 * whatever is in just one set is written out. Both sides must therefore fill the tuple by the same
 * conventions, or equal things would look different.
 */
#include "tests/whole/play/town_compare.h"

#include "records/build_object.h"
#include "records/master_data.h"
#include "records/player_state.h"
#include "records/session.h"
#include "records/town.h"
#include "standin/desktop/driver.h"
#include "standin/server/player.h"
#include "town/objects.h"

#include <algorithm>
#include <set>
#include <sstream>
#include <tuple>

namespace {

// id, object (0 = an ornament of the city hall, numbered by itself), grade,
// colour; of what stands also x, y and side
using Thing = std::tuple<int, int, int, int, int, int, int>;

void add(std::set<Thing>& things, const std::vector<standin::Building>& buildings)
{
    for (const standin::Building& one : buildings) {
        things.emplace(one.instance_id, one.object_id, one.grade, one.color, one.x, one.y, one.direction);
    }
}

// Ornaments get object 0, grade 1 and colour 1 here, so the game's own ornament must carry grade 1
// and colour 1 to match.
void add(std::set<Thing>& things, const std::vector<standin::CentralObject>& ornaments)
{
    for (const standin::CentralObject& one : ornaments) {
        things.emplace(one.instance_id, 0, 1, 1, one.x, one.y, one.direction);
    }
}

// Place and side are zero for stored things, as in inGame() with stands false, so a leftover
// position in the game's record makes no difference.
void addStored(std::set<Thing>& things, const std::vector<standin::Stored>& stored, bool ornaments)
{
    for (const standin::Stored& one : stored) {
        things.emplace(one.instance_id, ornaments ? 0 : one.object_id, ornaments ? 1 : one.grade,
                       ornaments ? 1 : one.color, 0, 0, 0);
    }
}

std::set<Thing> inGame(const SharedList<Build_Object>& list, bool stands)
{
    std::set<Thing> things;
    for (const auto& object : list) {
        // An object with the id kIdClientMade is left out, as that id can't be matched with one of
        // the server's.
        if (object->instance_id != kIdClientMade) {
            things.emplace(object->instance_id, isCustomPart(*object) ? 0 : object->object_id, object->grade,
                           object->color, stands ? object->grid_x : 0, stands ? object->grid_y : 0,
                           stands ? object->direction : 0);
        }
    }
    return things;
}

// One changed field gives two lines: a building with grade 2 in the game and 1 at the server is
// listed once for each side.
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
    const standin::Player town = game.server()->player();
    const MyNetData& net = *mynetdata;
    std::ostringstream out;
    const auto same = [&](const char* what, std::int64_t shown, std::int64_t kept) {
        if (shown != kept) {
            out << what << ": " << shown << ", at the server " << kept << '\n';
        }
    };
    // Coins still pending count as shown: 900 and 100 pending agree with 1000 at the server.
    same("coins", net.coin + net.coin_pending, town.money);
    same("crystals", crystalAll(), town.cristal + town.free_cristal);
    same("recycle points", net.citymedal, town.citymedal);
    same("hall points", net.cityhall_point, town.cityhall_point);
    same("storage", net.max_storage, town.max_storage);
    for (const standin::Item& item : town.item) {
        // A negative volume from the search counts as 0, so it agrees with an item the server
        // keeps at volume 0.
        same(("item " + std::to_string(item.item_id)).c_str(), std::max(searchItemVolume(item.item_id), 0),
             item.volume);
    }
    for (const standin::City& city : town.cities) {
        if (city.map_id == shown_town.map_id) {
            std::set<Thing> standing;
            add(standing, city.buildings);
            add(standing, city.central_object);
            compare(out, "building", inGame(build_objects, true), standing);
        }
    }
    const std::set<Thing> stored = inGame(strage_objects, false);
    std::set<Thing> kept;
    addStored(kept, town.storage, false);
    addStored(kept, town.central_object_storage, true);
    // A prize is forgiven only while the game lacks it; once the game has it, all its fields are
    // compared like any other.
    std::erase_if(kept, [&](const Thing& thing) { // a complete board's prize is shown from the next start on
        return !stored.contains(thing) &&
               findMasterRow("master_raid_panel", "reward_object_id", std::get<1>(thing));
    });
    compare(out, "stored", stored, kept);
    return out.str();
}
