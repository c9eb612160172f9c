/*
 * Takes snapshots of a building before a request changes it, and tells whether two snapshots mean
 * the same one. The owner is searched by address in the town, the storage and the temporary stock;
 * it is null if none holds the object.
 */
#include "records/before.h"

#include "records/scene_data.h"

#include <algorithm>

namespace {

std::shared_ptr<Build_Object> ownerOf(const Build_Object& object)
{
    for (const auto* list : {&build_objects, &strage_objects, &tmpstock_objects}) {
        const auto found = std::ranges::find(*list, &object, [](const auto& other) { return other.get(); });
        if (found != list->end()) {
            return *found;
        }
    }
    return nullptr;
}

void useSavedPlace(BuildingBefore& before)
{
    before.data.grid_x = before.data.saved_grid_x;
    before.data.grid_y = before.data.saved_grid_y;
    before.data.direction = before.data.saved_direction;
}

} // namespace

Before asItStands(const Build_Object& object)
{
    const std::shared_ptr<Build_Object> owner = ownerOf(object);
    const bool stored = owner && std::ranges::find(strage_objects, owner) != strage_objects.end();
    auto before = std::make_shared<BuildingBefore>(owner, object, stored);
    if (object.moved && (mydata->design_moved || mydata->design_rotated)) { // the server knows nothing of it
        // During a design move the grid place is still a trial, so the snapshot takes the saved
        // one.
        useSavedPlace(*before);
    }
    return before;
}

Before asItStood(const Build_Object& object)
{
    // Copies the snapshot first, since a Before is const.
    auto before = std::make_shared<BuildingBefore>(*asItStands(object));
    useSavedPlace(*before);
    return before;
}

bool sameBuilding(const BuildingBefore& a, const BuildingBefore& b)
{
    // Negative ids such as kIdBuilt (-100) can be shared by several unnamed buildings, so they
    // prove nothing; only ids from 0 are compared.
    return a.object == b.object || (a.data.instance_id >= 0 && a.data.instance_id == b.data.instance_id);
}
