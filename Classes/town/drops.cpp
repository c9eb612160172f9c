/*
 * Draws what a collected building or a tapped citizen gives, puts it into the town as a sprite and
 * books it for the player. setDropitem() lets drawDrop() choose from the master tables, hands a
 * hit to addDrop() and then reports the collection through game_cont, with or without a drop.
 * click_announce_icon() makes a single draw for the citizen's gift and shows a tip if it fails.
 * auto_itemget() comes later and sends a waiting drop flying to its counter.
 */
#include "engine/platform.h"
#include "engine/sprite.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/effect_records.h"
#include "records/items.h"
#include "records/lessons.h"
#include "records/master_data.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "town/advice.h"
#include "town/effect_pool.h"
#include "town/harvest.h"
#include "town/objects.h"
#include "town/town_index.h"

#include <algorithm>

// What collecting and chatting bring besides coins, and picking it up.

namespace {

// Probabilities are in ten-thousandths: 250 means 2.5 percent.
constexpr int kOdds = 10000;
constexpr int kGridSide = 48, kNearest = 2000;

bool wins(std::int64_t odds)
{
    return engine::random31() % kOdds < odds;
}

// The default is the empty result; setDropitem() still reports its type and id, with a volume of
// 0.
struct Drop
{
    const char* type = "item";
    int id = 0;
    int volume = 0; // 0 nothing
};

struct Odds
{
    int item = 0, piece = 0, crystal = 0;
    int object_id = 0; // whose items may come: 0 those of all buildings
};

// Rows with object_id 0 hold for all buildings, and a later row overwrites an earlier one of the
// same type. If a general row sets item to 500 and a later row for building 12 sets 800, building
// 12 gets 800 and the others 500; own rows therefore belong after the general ones.
Odds oddsOf(int object_id)
{
    Odds odds;
    for (const picojson::value& row : masterRows("master_drop_object")) {
        const int id = columnInt(row, "object_id");
        if (id != 0 && id != object_id) {
            continue;
        }
        // One row of its own is enough to tie the building to its own list of items.
        odds.object_id = id != 0 ? id : odds.object_id;
        // The chain below picks the field to write; any type other than item and cristal lands in
        // piece.
        const std::string& type = columnText(row, "drop_type");
        (type == "item"      ? odds.item
         : type == "cristal" ? odds.crystal
                             : odds.piece) = columnInt(row, "drop_probability");
    }
    return odds;
}

// Expects the id that oddsOf() chose, which is 0 for a building on the general list.
bool mayGiveTicket(int object_id)
{
    const auto& rows = masterRows("master_drop_object_item");
    return std::any_of(rows.begin(), rows.end(), [&](const picojson::value& row) {
        return columnInt(row, "object_id") == object_id && columnInt(row, "item_id") == ITEM_SCOUT_TICKET;
    });
}

// Expects the number that already fell within the item range and reuses it to choose the item.
// With rows of 300 and 200, 299 gives the first, 300 the second, and 500 nothing.
Drop drawItem(int object_id, int drawn)
{
    int sum = 0;
    for (const picojson::value& row : masterRows("master_drop_object_item")) {
        const int item = columnInt(row, "item_id");
        const bool counts = columnInt(row, "object_id") == object_id;
        if (searchItemVolume(item) >= kMostItems ||
            (counts && item == ITEM_SCOUT_TICKET && !tutorialDone())) {
            return {};
        }
        // sum grows just for rows that count, because the && skips the addition for the others.
        if (counts && drawn < (sum += columnInt(row, "drop_item_probability"))) {
            return {"item", item, 1};
        }
    }
    return {};
}

// The player's own colour comes most often.
Drop drawPiece()
{
    // Colour 1 is also the result when the player's colour has no row.
    int piece = 1;
    if (const picojson::value* row =
            findMasterRow("master_user_color", "user_color_id", mynetdata->user_color_id)) {
        int drawn = engine::random31() % kOdds;
        // Each colour's share is taken off until the number falls below 0. With shares of 6000 and
        // 1000, 6500 becomes 500 and then -500, which gives piece 2. The last colour takes
        // whatever is left, so its own share is never read.
        while (piece < kPieceColors &&
               (drawn -= columnInt(*row, "color_probability_" + std::to_string(piece))) >= 0) {
            ++piece;
        }
    }
    return searchItemVolume(piece) < kMostItems ? Drop{"item", piece, 1} : Drop{};
}

// One number decides among neighbouring ranges. With odds of 600, 300 and 100, 0 to 599 is an
// item, 600 to 899 a piece, 900 to 999 a crystal and the rest nothing. Should the sum pass 10000,
// crystals are cut off first.
Drop drawDrop(int object_id)
{
    Odds odds = oddsOf(object_id);
    const std::int64_t bonus = mynetdata->bonus_drop;
    // The bonus is a percentage of the odds themselves: 500 with a bonus of 20 becomes 600, not
    // 2500.
    std::int64_t item = odds.item + bonus * odds.item / 100;
    const std::int64_t piece = odds.piece + bonus * odds.piece / 100;
    const std::int64_t crystal = odds.crystal + bonus * odds.crystal / 100;
    // An event widens just the item range, and only if the list in use holds a scout ticket.
    if (const int rate = eventRate("sp_drop_rate"); rate > 100 && mayGiveTicket(odds.object_id)) {
        item = item * rate / 100;
    }
    const int drawn = engine::random31() % kOdds;
    if (drawn < item) {
        return drawItem(odds.object_id, drawn);
    }
    if (drawn < item + piece) {
        return drawPiece();
    }
    return drawn < item + piece + crystal ? Drop{"cristal", 0, 1} : Drop{};
}

} // namespace

// Starts at 100 percent and adds the column of each row of the running event whose object stands
// in the town. Rows of 50 and 30 give 180; a second copy of the same object adds nothing.
int eventRate(const std::string& column)
{
    int rate = 100;
    for (const picojson::value& row : masterRows("master_event_sp_object")) {
        if (columnInt(row, "event_id") == mynetdata->event_id &&
            townIndex().withObjectId(columnInt(row, "sp_object_id"))) {
            rate += columnInt(row, column);
        }
    }
    return rate;
}

int dropDepth(int gx, int gy)
{
    // A step in gy weighs as much as 48 in gx, so cells are ordered row by row: (10, 20) gives 28
    // * 48 + 2000 + 38 = 3382, and smaller coordinates give a higher z.
    return (kGridSide - gy) * kGridSide + kNearest + (kGridSide - gx);
}

Price addDrop(gameScene& town, int type, int gx, int gy, int z, int volume)
{
    const int tag = mydata->tag_counter++ + kGhostTag;
    auto& drop = *item_effect_objects.emplace_back(std::make_unique<item_effect_Object>(type, gx, gy, tag));
    drop.volume = volume;
    town.fieldLayer->add(drop.sprite, z, tag);
    // A Price says what is given up, so a gain is negative and take() adds it to the stock. The
    // caller gets the same Price back.
    const Price got = type == ITEM_CRYSTAL ? Price{.crystals = -volume} : Price{.items = {{type, -volume}}};
    take(got);
    return got;
}

// Returns what was gained as a negative Price, or an empty one if nothing dropped, on a visit, or
// when there is no building at index.
Price gameScene::setDropitem(int index, int coins, int rate, std::vector<picojson::value>* batch)
{
    const Build_Object* building = objectAt(index);
    if (isVisit() || !building) {
        return {};
    }
    const Build_Object& object = *building;
    const Drop drop = drawDrop(object.object_id);
    Price got;
    if (drop.volume > 0) {
        got = addDrop(*this, drop.id, object.grid_x, object.grid_y, dropDepth(object.grid_x, object.grid_y),
                      drop.volume);
    }
    const std::string tended = dirtDate(object), ready = readyDate(object, 0);
    const bool broken = object.icon_state == ICON_BROKEN;
    // With a batch the report joins the caller's list; without one it goes through collect() by
    // itself.
    if (batch) {
        game_cont->all_collectArray(batch, object.instance_id, coins, drop.type, drop.id, drop.volume, tended,
                                    tended, ready, broken);
    } else {
        game_cont->collect(object.instance_id, coins, drop.type, drop.id, drop.volume, tended, tended, ready,
                           broken);
    }
    // The first match wins: a drop outranks the rest, then no coins means cleaning, and rate just
    // chooses between the two collecting sounds.
    playSound(drop.volume > 0 ? SE_DROP : coins == 0 ? SE_CLEANING : rate > 0 ? SE_COLLECT2 : SE_COLLECT);
    return got;
}

void gameScene::auto_itemget(int index)
{
    // index isn't checked, so it must name an existing drop.
    const item_effect_Object& drop = *item_effect_objects[std::size_t(index)];
    const bool item = itemOf(drop.type).use != ItemUse::Piece;
    startEffect(effect_Objects, EFFECT_DROP_TAKEN, drop.x, drop.y);
    const bool flies =
        startFlight(EFFECT_DROP_FLIGHT, item ? FLIGHT_TO_STORAGE : FLIGHT_TO_CRYSTALS,
                    fieldLayer->toStage(engine::Vec2{float(drop.x), float(drop.y)} + kFieldOffset));
    // Normally easeTo() in effect_motion.cpp raises the count when the flight ends. Without a
    // flight nothing would, so it is done here.
    if (item && !flies) { // many coins are in the air
        storage_count_change(1);
    }
}

void gameScene::click_announce_icon(int citizen_id)
{
    const auto found = std::find_if(people_objects.begin(), people_objects.end(),
                                    [&](const auto& citizen) { return citizen->id == citizen_id; });
    // The citizen may have gone since the icon was tapped.
    if (found == people_objects.end()) {
        return;
    }
    const People_Object& citizen = **found;
    if (engine::Node* balloon = citizen.node->child("help")) {
        balloon->removeFromParent();
    }
    const picojson::value* gift = findMasterRow("master_citizen_drop", "citizen_id", citizen.chara_id);
    // The event rate scales the chance: 2000 at a rate of 150 becomes 3000 of 10000. A citizen
    // without a row gives a tip at once.
    if (!gift ||
        !wins(std::int64_t{columnInt(*gift, "drop_item_probability")} * eventRate("sp_drop_rate") / 100)) {
        tellTip(*this, citizen.chara_id);
        return;
    }
    const int volume = columnInt(*gift, "drop_item_volume");
    const bool crystal = columnText(*gift, "drop_type") == "cristal";
    const int item = crystal ? 0 : columnInt(*gift, "drop_item_id");
    const Price got = addDrop(*this, item, citizen.grid_x, citizen.grid_y,
                              dropDepth(citizen.grid_y, citizen.grid_x), volume);
    game_cont->drop_item(crystal ? "cristal" : "item", item, volume, got);
    playSound(SE_DROP);
}
