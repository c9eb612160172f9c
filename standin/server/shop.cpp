// Crystals, trades for points, the gacha, and both present boxes.
#include "standin/server/api.h"

#include <algorithm>

namespace standin {

namespace {

constexpr int kTicketDraw = 2, kGachaTicket = 101, kManyDraws = 11, kManyPrice = 10;
constexpr int kErrorNoPresent = 2040, kErrorGachaOver = 2403, kErrorUnknownPurchase = 2301;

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

void joinFragments(Call& call)
{
    int count = call.number("exchange_num");
    for (int colour = 1; colour <= 5; ++colour) {
        count = std::min(count, call.world.itemVolume(colour));
    }
    for (int colour = 1; colour <= 5; ++colour) {
        call.world.addItem(colour, -count);
    }
    call.world.give("cristal", 0, count);
    call.data["add_count"] = toJson(count);
}

void beginPurchase(Call& call)
{
    call.player.charge_cristal_id = call.number("cristal_id");
    call.player.charge_log_id = call.world.newId();
    call.data["charge_log_id"] = toJson(call.player.charge_log_id);
}

// The store of this stand-in is the phone's own: there is no maker's key to check the receipt against.
void finishPurchase(Call& call)
{
    Player& player = call.player;
    if (player.charge_log_id == 0 || call.number("charge_log_id") != player.charge_log_id) {
        call.error = kErrorUnknownPurchase;
        return;
    }
    Row pack = call.world.master.find("master_cristal", "cristal_id", player.charge_cristal_id);
    player.cristal += pack.number("cristal_volume");
    player.free_cristal += pack.number("cristal_bonus_volume");
    player.charge_log_id = player.charge_cristal_id = 0;
    call.data["add_cristal_pay"] = toJson(pack.number("cristal_volume"));
    call.data["add_cristal_free"] = toJson(pack.number("cristal_bonus_volume"));
}

Row drawPrize(World& world, int gachaId)
{
    int roll = world.random(10'000), rarity = 1;
    for (const Row& row : world.master.table("master_gasha_rarity_lottery")) {
        if (row.number("gasha_id") == gachaId) {
            rarity = row.number("gasha_rarity_id");
            roll -= row.number("gasha_rarity_probability");
            if (roll < 0) {
                break;
            }
        }
    }
    std::vector<Row> prizes;
    for (const Row& row : world.master.table("master_gasha_lottery")) {
        if (row.number("gasha_id") == gachaId && row.number("gasha_rarity_id") == rarity) {
            prizes.push_back(row);
        }
    }
    return prizes.empty() ? Row()
                          : prizes[static_cast<size_t>(world.random(static_cast<int>(prizes.size())))];
}

void drawGacha(Call& call)
{
    World& world = call.world;
    int id = call.number("gasha_id"), kind = call.number("use_type");
    int count = call.number("gasha_count") > 1 ? kManyDraws : 1;
    Row gacha = world.master.find("master_gasha_id", "gasha_id", id);
    if (!gacha || world.now() >= world.time(gacha.text("gasha_end_at"))) {
        call.error = kErrorGachaOver;
        return;
    }
    if (kind == kTicketDraw) {
        world.addItem(kGachaTicket, -(count == 1 ? gacha.number("gasha_ticket") : kManyPrice));
    } else {
        world.pay("cristal", gacha.number("gasha_cristals") * (count == 1 ? 1 : kManyPrice));
    }
    Array results;
    for (int i = 0; i < count; ++i) {
        Row prize = drawPrize(world, id);
        // The result screen promises the prizes to the present box, so none gets a storage id here.
        world.present("object", prize.number("object_id"), 1, kReasonGacha);
        results.push_back(object({{"object_id", toJson(prize.number("object_id"))},
                                  {"gasha_rarity_id", toJson(prize.number("gasha_rarity_id"))},
                                  {"user_object_id", toJson(0)}}));
    }
    call.data["use_type"] = Json(std::to_string(kind));
    call.data["gasha_result"] = Json(results);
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
    Present present = *it;
    presents.erase(it);
    call.data["PresentData"] = object(
        {{"present_type", Json(present.present_type)},
         {"user_object_id",
          toJson(call.world.give(present.present_type, present.present_key, present.present_volume))}});
}

void unsealAdmin(Call& call)
{
    for (AdminPresent& present : call.player.admin_presents) {
        if (present.present_id == call.number("present_num_id") && present.flg_present_receive == 0) {
            present.flg_present_receive = 1;
            call.world.give(present.present_type, present.present_key, present.present_volume);
        }
    }
}

constexpr Api kApis[] = {
    {"exchange_item", "item_shop_display_id item_volume", tradeItem},
    {"exchange_object", "object_shop_display_id object_volume", tradeObject},
    {"exchange_cristal", "exchange_num", joinFragments},
    {"cristal_prebuy", "cristal_id", beginPurchase},
    {"cristal_buy", "signed_data signature charge_log_id", finishPurchase},
    {"exec_gasha", "gasha_id gasha_count use_type", drawGacha},
    {"present_list", "", [](Call& call) { call.data["PresentList"] = toJson(call.player.presents); }},
    {"present_unseal", "log_id present_num_id", unseal},
    {"admin_present_list", "",
     [](Call& call) { call.data["AdminPresentList"] = toJson(call.player.admin_presents); }},
    {"admin_present_unseal", "present_num_id", unsealAdmin},
};

} // namespace

std::span<const Api> shopApis()
{
    return kApis;
}

} // namespace standin
