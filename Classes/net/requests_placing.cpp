/*
 * Queues the requests that build new objects, move placed ones and combine several into one.
 * Positions travel as lists of records inside a single request. Building and combining take their
 * price from the caller, while moving makes its own out of the objects moved.
 */
#include "net/connection.h"

#include "net/requests.h"
#include "records/actions.h"
#include "records/before.h"
#include "records/build_object.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/town.h"

// Building, moving and combining.

void connection::user_build_object(int map_id, int guard, int, int design_id, int direction,
                                   const std::vector<BuildLocation>& locations, bool energy, int shop_type,
                                   int shop_display_id, const Price& price, bool in_front)
{
    // A negative guard queues nothing, and the price isn't kept either.
    if (guard < 0) {
        return;
    }
    picojson::array places;
    for (const BuildLocation& place : locations) {
        places.push_back(record({{"x", place.x}, {"y", place.y}, {"object_direction", place.direction}}));
    }
    // The list has to be filled in this declaration: its array then lives as long as request does,
    // but would be gone after a later assignment.
    const Members request = {{"map_id", map_id},
                             {"object_shop_display_id", shop_display_id},
                             {"object_design_id", design_id},
                             {"object_direction", direction},
                             {"locations", picojson::value(std::move(places))},
                             {"flg_energy", energy},
                             {"shop_type", shop_type}};
    // Default arguments don't work through a function pointer, so the price is passed outright.
    const auto queue = in_front ? queueGameRequestInFront : queueGameRequest;
    queue("user_build_object2", request, price);
}

void connection::user_build_design2(int map_id, const std::vector<const Build_Object*>& objects,
                                    bool no_award)
{
    if (objects.empty()) {
        return;
    }
    picojson::array moved;
    Price price;
    for (const Build_Object* object : objects) {
        // One change per object, in the same order as the records.
        price.changes.push_back(asItStood(*object));
        // flg_energy is the text 0 for a road and 1 for everything else.
        moved.push_back(record({{"user_object_id", object->instance_id},
                                {"object_direction", object->direction},
                                {"object_x", object->grid_x},
                                {"object_y", object->grid_y},
                                {"flg_energy", object->build_type != BUILD_ROAD}}));
    }
    if (!no_award) {
        // Moving five objects counts five times for the award.
        price.awards = {{AWARD_MOVED, int(objects.size())}};
    }
    queueGameRequest("user_build_design2",
                     {{"map_id", map_id}, {"layout_object_data", picojson::value(std::move(moved))}}, price);
}

void connection::user_build_combine(int recipe, int x, int y, const std::vector<int>& materials,
                                    std::optional<int> shop_display_id, const Price& price)
{
    // The optional decides whether the shop member is sent, so an id of 0 still goes out.
    queueGameRequest("user_build_combine",
                     {{"object_combine_id", recipe},
                      {"map_id", shown_town.map_id},
                      {"object_direction", 0},
                      {"object_x", x},
                      {"object_y", y},
                      {"user_object_ids", numbers(materials)},
                      shop_display_id ? Member("object_shop_display_id", *shop_display_id) : kAbsent},
                     price);
}
