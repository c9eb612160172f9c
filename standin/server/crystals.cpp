// Crystals: bought in the phone's store, or made of their pieces.
#include "standin/server/api.h"

#include <algorithm>

namespace standin {

namespace {

constexpr int kErrorUnknownPurchase = 2301;
constexpr int kPieces = 5; // items 1 to 5

void joinPieces(Call& call)
{
    int count = std::max(call.number("exchange_num"), 0);
    for (int piece = 1; piece <= kPieces; ++piece) {
        count = std::min(count, call.world.itemVolume(piece));
    }
    for (int piece = 1; piece <= kPieces; ++piece) {
        call.world.addItem(piece, -count);
    }
    call.world.give("cristal", 0, count);
    call.data["add_count"] = toJson(count);
}

// A payment may take days, and more may be bought meanwhile.
void beginPurchase(Call& call)
{
    int pack = call.number("cristal_id");
    if (!call.world.master.find("master_cristal", "cristal_id", pack)) {
        call.error = kErrorUnknownPurchase;
        return;
    }
    call.player.charges.push_back({call.world.newId(), pack});
    call.data["charge_log_id"] = toJson(call.player.charges.back().charge_log_id);
}

// Each purchase is credited once, however often its receipt comes. The store of this stand-in is the phone's
// own: there is no maker's key to check the receipt against.
void finishPurchase(Call& call)
{
    auto& charges = call.player.charges;
    auto charge = std::find_if(charges.begin(), charges.end(), [&](const Charge& charge) {
        return charge.charge_log_id == call.number("charge_log_id");
    });
    if (charge == charges.end()) {
        call.error = kErrorUnknownPurchase;
        return;
    }
    Row pack = call.world.master.find("master_cristal", "cristal_id", charge->cristal_id);
    charges.erase(charge);
    call.player.cristal += pack.number("cristal_volume");
    call.player.free_cristal += pack.number("cristal_bonus_volume");
    call.data["add_cristal_pay"] = toJson(pack.number("cristal_volume"));
    call.data["add_cristal_free"] = toJson(pack.number("cristal_bonus_volume"));
}

constexpr Api kApis[] = {
    {"exchange_cristal", "exchange_num", joinPieces},
    {"cristal_prebuy", "cristal_id", beginPurchase},
    {"cristal_buy", "signed_data signature charge_log_id", finishPurchase},
};

} // namespace

std::span<const Api> crystalApis()
{
    return kApis;
}

} // namespace standin
