// The gacha: draws by the odds of the master data, and the page that publishes them.
#include "standin/server/gacha.h"

#include "standin/server/api.h"
#include "standin/server/files.h"

namespace standin {

namespace {

// kTicketDraw is the use_type of a draw paid with tickets, kTicket the item id of the ticket. A
// large draw gives 11 prizes for the price of 10.
constexpr int kTicketDraw = 2, kTicket = 101, kManyDraws = 11, kManyPrice = 10;
constexpr int kErrorCrystals = 1011, kErrorTickets = 1012, kErrorOver = 2403;

// The start belongs to the period, the end does not, so of two gachas that follow each other
// without a gap just one is open at the change.
bool isOpen(const World& world, const Row& gacha)
{
    return world.now() >= world.time(gacha.text("gasha_start_at")) &&
           world.now() < world.time(gacha.text("gasha_end_at"));
}

struct Odds
{
    int rarity, weight;
};

// Keeps the order of the master table, on which the page's order depends. The numbers are weights
// and need not add up to 100. An unknown gacha gives an empty list.
std::vector<Odds> odds(const World& world, int gachaId)
{
    std::vector<Odds> all;
    for (const Row& row : world.master.table("master_gasha_rarity_lottery")) {
        if (row.number("gasha_id") == gachaId) {
            all.push_back({row.number("gasha_rarity_id"), row.number("gasha_rarity_probability")});
        }
    }
    return all;
}

int sum(const std::vector<Odds>& odds)
{
    int total = 0;
    for (const Odds& one : odds) {
        total += one.weight;
    }
    return total;
}

// The rarity by its odds, then any of its prizes.
Row drawPrize(World& world, int gachaId)
{
    const std::vector<Odds> all = odds(world, gachaId);
    // The roll is reduced by each weight until it falls below 0. With weights 70, 25 and 5, a roll
    // of 72 leaves 2, then -23, so the second rarity is drawn. The max keeps the range at 1 or
    // more when there are no odds.
    int roll = world.random(std::max(sum(all), 1)), rarity = 0;
    for (const Odds& one : all) {
        rarity = one.rarity;
        roll -= one.weight;
        if (roll < 0) {
            break;
        }
    }
    std::vector<Row> prizes;
    for (const Row& row : world.master.table("master_gasha_lottery")) {
        if (row.number("gasha_id") == gachaId && row.number("gasha_rarity_id") == rarity) {
            prizes.push_back(row);
        }
    }
    // Within the rarity each row has the same chance, so a prize listed twice comes twice as
    // often. Without a matching prize the row is empty.
    return prizes.empty() ? Row()
                          : prizes[static_cast<size_t>(world.random(static_cast<int>(prizes.size())))];
}

void drawGacha(Call& call)
{
    World& world = call.world;
    const int id = call.number("gasha_id"), kind = call.number("use_type");
    // Any count above 1 is taken as the large draw, whatever number was sent.
    const int count = call.number("gasha_count") > 1 ? kManyDraws : 1;
    const Row gacha = world.master.find("master_gasha_id", "gasha_id", id);
    // This check and those of the purse come before payment, so a refused draw costs nothing and
    // hands out nothing.
    if (!gacha || !isOpen(world, gacha)) {
        call.error = kErrorOver;
        return;
    }
    if (kind == kTicketDraw) {
        // A large draw costs 10 tickets whatever gasha_ticket says, while the crystal price below
        // is ten times the gacha's own.
        const int price = count == 1 ? gacha.number("gasha_ticket") : kManyPrice;
        if (world.itemVolume(kTicket) < price) {
            call.error = kErrorTickets;
            return;
        }
        world.addItem(kTicket, -price);
    } else {
        const int price = gacha.number("gasha_cristals") * (count == 1 ? 1 : kManyPrice);
        // Bought and free crystals count together towards the price.
        if (call.player.cristal + call.player.free_cristal < price) {
            call.error = kErrorCrystals;
            return;
        }
        world.pay("cristal", price);
    }
    Array results;
    for (int i = 0; i < count; ++i) {
        const Row prize = drawPrize(world, id);
        // The result screen promises the prizes to the present box, so none gets a storage id here.
        world.present("object", prize.number("object_id"), 1, kReasonGacha);
        results.push_back(object({{"object_id", toJson(prize.number("object_id"))},
                                  {"gasha_rarity_id", toJson(prize.number("gasha_rarity_id"))},
                                  {"user_object_id", toJson(0)}}));
    }
    call.data["use_type"] = Json(std::to_string(kind));
    call.data["gasha_result"] = Json(results);
}

constexpr Api kApis[] = {{"exec_gasha", "gasha_id gasha_count use_type", drawGacha}};

std::string percent(int weight, int total)
{
    // Hundredths of a percent, cut off and not rounded: 1 of 3 gives 3333 and so "33.33%", 5 of
    // 100 gives 500 and so "5%". The 64 bits are needed because a weight above 214,748 times
    // 10,000 no longer fits an int.
    const int hundredths = total > 0 ? int(int64_t{weight} * 10'000 / total) : 0;
    std::string text = std::to_string(hundredths / 100);
    if (hundredths % 100 != 0) {
        text += "." + std::to_string(hundredths % 100 / 10) + std::to_string(hundredths % 10);
    }
    return text + "%";
}

} // namespace

std::span<const Api> gachaApis()
{
    return kApis;
}

// Of the one that the game shows: the last whose time it is.
std::string gachaPage(const World& world, bool english)
{
    // The gacha with id 1 stands in when none is open, so the page still has something to show.
    Row gacha = world.master.find("master_gasha_id", "gasha_id", 1);
    for (const Row& row : world.master.table("master_gasha_id")) {
        if (isOpen(world, row)) {
            gacha = row;
        }
    }
    std::string text = "<p>" + gacha.text(english ? "gasha_comment_en" : "gasha_comment") + "</p>\n<p>";
    const std::vector<Odds> all = odds(world, gacha.number("gasha_id"));
    // Goes backwards, so the last rarity of the table stands at the top.
    for (auto one = all.rbegin(); one != all.rend(); ++one) {
        // Rarities count from 0, hence one star more than the number: rarity 2 shows three.
        for (int star = 0; star <= one->rarity; ++star) {
            text += "★";
        }
        text += " " + percent(one->weight, sum(all)) + "<br>\n";
    }
    text += "</p>\n";
    const std::string end = shortDate(gacha.text("gasha_end_at")).substr(0, 10);
    const std::string title = english ? "Gacha until " + end : "ガシャ（" + end + "まで）"; // always in sight
    return "<!DOCTYPE html>\n<html lang=\"" + std::string(english ? "en" : "ja") +
           "\">\n<head><meta charset=\"utf-8\"><title>" + title + "</title></head>\n<body>\n" + text +
           "</body>\n</html>\n";
}

} // namespace standin
