// Trades for points, and both present boxes.
#include "standin/server/api.h"

#include <algorithm>

namespace standin {

namespace {

// Sells items and objects for points and empties two present boxes. Each handler reads its
// arguments from the Call and changes the player's state. Trades look up a shop row, pay in the
// currency that row names, then give the goods. The ordinary box drops a present once it is
// opened, while the other keeps it with a flag until it is too old. The table at the end ties
// request names and their members to the handlers.
constexpr int kErrorNoPresent = 2040;

// The price is widened before the multiplication: 30'000 times 100'000 is 3'000'000'000, too much
// for a 32-bit int.
void tradeItem(Call& call)
{
    Row row = call.world.master.find("master_item_shop", "item_shop_display_id",
                                     call.number("item_shop_display_id"));
    int count = call.number("item_volume");
    call.world.pay(row.text("shop_type"), int64_t{row.number("item_price")} * count);
    call.world.give("item", row.number("item_id"), count);
}

void tradeObject(Call& call)
{
    Row row = call.world.master.find("master_object_shop", "object_shop_display_id",
                                     call.number("object_shop_display_id"));
    int count = call.number("object_volume");
    call.world.pay(row.text("shop_type"), int64_t{row.number("object_price")} * count);
    call.data["user_object_id"] = toJson(call.world.give("object", row.number("object_id"), count));
}

void unseal(Call& call)
{
    auto& presents = call.player.presents;
    int id = call.number("present_num_id");
    auto it = std::find_if(presents.begin(), presents.end(),
                           [&](const Present& present) { return present.present_id == id; });
    if (it == presents.end()) {
        call.error = kErrorNoPresent;
        return;
    }
    // A copy, because erase() ends the life of the element and the gift is handed over only
    // afterwards.
    Present present = *it;
    presents.erase(it);
    call.data["PresentData"] = object(
        {{"present_type", Json(present.present_type)},
         {"user_object_id",
          toJson(call.world.give(present.present_type, present.present_key, present.present_volume))}});
}

void listAdmin(Call& call)
{
    constexpr int64_t kKept = 30 * 86400; // as the list says
    // Old presents go whether received or not. One that started exactly 30 days ago still stays,
    // as the comparison is strict.
    std::erase_if(call.player.admin_presents, [&](const AdminPresent& present) {
        return call.world.time(present.present_start_at) + kKept < call.world.now();
    });
    call.data["AdminPresentList"] = toJson(call.player.admin_presents);
}

void unsealAdmin(Call& call)
{
    for (AdminPresent& present : call.player.admin_presents) {
        // The flag stops a second gift: a repeated request finds it set and gives nothing, without
        // an error.
        if (present.present_id == call.number("present_num_id") && present.flg_present_receive == 0) {
            present.flg_present_receive = 1;
            call.world.give(present.present_type, present.present_key, present.present_volume);
        }
    }
}

constexpr Api kApis[] = {
    {"exchange_item", "item_shop_display_id item_volume", tradeItem},
    {"exchange_object", "object_shop_display_id object_volume", tradeObject},
    {"present_list", "", [](Call& call) { call.data["PresentList"] = toJson(call.player.presents); }},
    {"present_unseal", "log_id present_num_id", unseal},
    {"admin_present_list", "", listAdmin},
    {"admin_present_unseal", "present_num_id", unsealAdmin},
};

} // namespace

std::span<const Api> shopApis()
{
    return kApis;
}

} // namespace standin
