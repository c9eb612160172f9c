/*
 * Small changes to the player's balances and town lists: refunds, taking sprites off the field,
 * finding the player's own list and working off the queue of pending exchanges.
 */
#include "net/town_changes.h"

#include "engine/sprite.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/scene_data.h"
#include "records/session.h"

#include <algorithm>
#include <climits>

namespace {
int added(std::int64_t sum, std::int64_t more)
{
    // Adds in 64 bits before clamping: 2147483647 + 5 stays at INT_MAX instead of wrapping.
    return static_cast<int>(std::clamp<std::int64_t>(sum + more, INT_MIN, INT_MAX));
}
} // namespace

void payBack(int currency, std::int64_t price)
{
    MyNetData& net = *mynetdata;
    switch (currency) {
    case CURRENCY_COIN:
        net.coin += price;
        break;
    case CURRENCY_CRYSTAL:
        net.free_cristal = added(net.free_cristal, price);
        break;
    case CURRENCY_RECYCLE:
        net.citymedal = added(net.citymedal, price);
        break;
    default:
        break;
    }
}

void leaveField(const Build_Object& object)
{
    for (engine::Sprite* sprite :
         {object.sprite.get(), object.icon_sprite.get(), object.effect_sprite.get()}) {
        if (sprite) {
            sprite->removeFromParent();
        }
    }
}

SharedList<Build_Object>& ownTown()
{
    // A filled my_build_objects is the sign that the player's list has been set aside.
    return my_build_objects.empty() ? build_objects : my_build_objects;
}

int takeOldestExchange()
{
    auto& pending = mydata->pending_storage_objects; // closed up, the oldest first
    // The list must not be empty. With {7, 9, 0} this returns 7 and leaves {9, 0, 0}, keeping its
    // length.
    const int object = pending.front();
    std::rotate(pending.begin(), pending.begin() + 1, pending.end());
    pending.back() = 0;
    return object;
}
