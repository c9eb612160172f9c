#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <utility>
#include <vector>

struct BuildingBefore;

// What citizens' requests may want: an ActionId with the object that it was done to, 0 any → how often.
using Actions = std::map<std::pair<int, int>, int>;
Actions doneTo(int object_id, int action); // counts for any object and for this one

// What one request takes from the player in advance. What it gives him in advance stands there below 0. The
// price waits in the queue beside its request: an answer settles it, a refusal turns it round.
//     Price price{.coins = cost, .stamina = check_stamina_use(ACTION_X), .awards = {{AWARD_X, 1}}};
//     price.changes = {asItStands(building)}; // where buildings change, move, come or go
//     if (town.pays(price)) { game_cont->new_request(building.instance_id, price); … }
struct Price
{
    std::int64_t coins = 0;
    std::int64_t crystals = 0;
    std::int64_t recycle_points = 0;
    std::int64_t cityhall_points = 0;
    int stamina = 0;
    int storage = 0;             // places for buildings
    std::map<int, int> items{};  // item id → how many
    std::map<int, int> awards{}; // AwardId → how often it counts, once the server has agreed
    Actions actions{};           // the same for citizens
    std::vector<std::shared_ptr<const BuildingBefore>> changes{}; // records/before.h
    std::int64_t handler = 0; // that asked for it; a refusal closes the dialogs that the same one has opened

    bool operator==(const Price&) const = default;
    Price& operator+=(const Price& other);
    Price operator*(int times) const; // of as many alike; the changes stay
};

Price priceIn(int currency, std::int64_t amount); // Currency, as the catalogue has it

// What the player lacks first, in the order in which he is told.
enum class Short { Nothing, Coins, Crystals, RecyclePoints, CityhallPoints, Items, Stamina };
Short shortOf(const Price& price);

void take(const Price& price);
void giveBack(const Price& price);
