/*
 * Keeps the town's requests in picoobj, whose front is the next to be sent. Before a head first
 * goes out, placements are folded into one and repeated reports are thinned out; once sent it has
 * to stay as it is, which head_sent records. Dropping the head clears that mark for the next one.
 * The rest empties the queues or resets their states.
 */
#include "net/game_queue.h"

#include "net/connection.h"
#include "net/game.h"
#include "net/menu_queue.h"
#include "records/player_records.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/text.h"

#include <picojson.h>

#include <utility>

// The requests of the town, in order. What a newer one makes needless is taken out before it is sent.

namespace {
constexpr const char* kPlacement = "user_build_object2";

std::string textOf(const picojson::object& request, const char* name)
{
    const auto member = request.find(name);
    return member == request.end() ? "" : member->second.to_str();
}

int numberOf(const picojson::object& request, const char* name)
{
    return stoiEX(textOf(request, name));
}

const picojson::array& locationsOf(const picojson::object& placement)
{
    static const picojson::array none;
    const auto member = placement.find("locations");
    return member != placement.end() && member->second.is<picojson::array>()
               ? member->second.get<picojson::array>()
               : none;
}

// A placement without a place of its own gathers those of the same item that wait behind it.
void foldPlacements()
{
    // A copy, since the head itself is dropped below while its members are still needed for the
    // merged request.
    const picojson::object head = picoobj.front().members;
    const int design = numberOf(head, "object_design_id");
    if (!locationsOf(head).empty() || design < 0) {
        return;
    }
    const int item = numberOf(head, "object_shop_display_id");
    const auto same = [&](std::size_t i) {
        return picoobj[i].api == kPlacement && numberOf(picoobj[i].members, "object_shop_display_id") == item;
    };

    std::vector<BuildLocation> locations;
    std::size_t end = 0;
    // Looks past placements of other items, notification_get and award_clear, and stops at
    // anything else. For A, notification_get, A, raid it stops at 3; then places 2 and 0 are
    // dropped and notification_get stays.
    for (; end < picoobj.size(); ++end) {
        const std::string& api = picoobj[end].api;
        if (api != kPlacement && api != "notification_get" && api != "award_clear") {
            break;
        }
        if (!same(end)) {
            continue;
        }
        for (const picojson::value& place : locationsOf(picoobj[end].members)) {
            if (place.is<picojson::object>()) {
                const auto& cell = place.get<picojson::object>();
                locations.push_back(
                    {numberOf(cell, "x"), numberOf(cell, "y"), numberOf(cell, "object_direction")});
            }
        }
    }
    const std::int64_t handler = picoobj.front().handler;
    Price price;
    // From the back, so that places still to be visited don't shift. The head goes too, with its
    // price in the sum.
    while (end-- > 0) {
        if (same(end)) {
            price += picoobj[end].price;
            dropGameRequest(end);
        }
    }
    constexpr int kMergedDesign = 1;
    connection().user_build_object(
        numberOf(head, "map_id"), design, 0, kMergedDesign, numberOf(head, "object_direction"), locations,
        numberOf(head, "flg_energy") != 0, numberOf(head, "shop_type"), item, price, true);
    // The merged request has to be at the front by now: it takes over the old head's handler.
    picoobj.front().handler = handler;
}

// Of all reports with the head's id only the newest stays, at its place.
void keepNewest(const char* api, const char* id_name)
{
    if (picoobj.empty() || picoobj.front().api != api) {
        return;
    }
    const std::string id = textOf(picoobj.front().members, id_name);
    bool newest_met = false;
    // From newest to oldest: exchange gives false for the first match and true for older ones. Ids
    // 7, 8, 7 leave 8, 7, so another report may be the head afterwards.
    for (std::size_t i = picoobj.size(); i-- > 0;) {
        if (picoobj[i].api == api && textOf(picoobj[i].members, id_name) == id &&
            std::exchange(newest_met, true)) {
            dropGameRequest(i);
        }
    }
}
} // namespace

// The queue must not be empty here.
void thinOutGameQueue()
{
    if (picoobj.front().api == kPlacement) {
        foldPlacements();
    }
    if (picoobj.front().api == "notification_get") {
        // Stops short of place 0, so the head survives.
        for (std::size_t i = picoobj.size(); --i > 0;) {
            if (picoobj[i].api == "notification_get") {
                dropGameRequest(i);
            }
        }
    }
    keepNewest("award_clear", "award_id");
    keepNewest("order/mission/clear", "order_mission_id");
}

void dropGameRequest(std::size_t place)
{
    picoobj.erase(picoobj.begin() + static_cast<std::ptrdiff_t>(place));
}

void dropGameHead()
{
    if (picoobj.empty()) {
        return;
    }
    if (picoobj.front().api == "satisfaction_update") {
        mynetdata->satisfaction_dirty = false;
    }
    mynetdata->head_sent = false;
    dropGameRequest(0);
}

int connection::get_picoobjSize()
{
    return static_cast<int>(picoobj.size());
}

void connection::json_clear()
{
    picoobj.clear();
    asked_presents.clear();
    if (mynetdata) {
        mynetdata->head_sent = false;
    }
}

void connection::clearQueues()
{
    json_clear();
    clearMenuQueue();
    if (mynetdata) {
        // Unlike freeQueues, this resets a busy state too.
        mynetdata->game_state = CONNECT_IDLE;
        mynetdata->menu_state = CONNECT_IDLE;
        mynetdata->satisfaction_dirty = false;
    }
}

// A head that failed is still queued, so an idle state lets it go out again. A busy one is left
// for its reply to settle.
void connection::freeQueues()
{
    for (ConnectState* state : {&mynetdata->game_state, &mynetdata->menu_state}) {
        if (*state != CONNECT_BUSY) {
            *state = CONNECT_IDLE;
        }
    }
}

// Does nothing while a game request is on the wire.
void connection::dropRefusedRequest()
{
    if (mynetdata->game_state != CONNECT_BUSY) {
        refuseGameHead();
        mynetdata->game_state = CONNECT_IDLE;
    }
}
