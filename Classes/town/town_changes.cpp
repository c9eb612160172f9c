/*
 * Takes a placed object's pictures out of the scene and pops the queue of exchanges that wait for
 * a storage id.
 */
#include "town/town_changes.h"

#include "engine/sprite.h"
#include "records/build_object.h"
#include "records/scene_data.h"

#include <algorithm>
#include <climits>

void leaveField(const Build_Object& object)
{
    for (engine::Sprite* sprite :
         {object.sprite.get(), object.icon_sprite.get(), object.effect_sprite.get()}) {
        if (sprite) {
            sprite->removeFromParent();
        }
    }
}

int takeOldestExchange()
{
    auto& pending = mydata->pending_storage_objects; // closed up, the oldest first
    const int object = pending.front();
    // The list keeps its length: 7, 9, 0 becomes 9, 0, 0. With nothing waiting the front is 0,
    // which is then the answer.
    std::rotate(pending.begin(), pending.begin() + 1, pending.end());
    pending.back() = 0;
    return object;
}
