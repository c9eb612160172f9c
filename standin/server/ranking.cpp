// Rankings: the player among the neighbours and some strangers.
#include "standin/server/api.h"
#include "standin/server/company.h"

#include <algorithm>
#include <functional>

namespace standin {

namespace {

// ranking() fills these rows by position, so the order of the fields must match the lists there.
struct RankRow
{
    int rank = 0;
    std::string profile_avatar_image, user_name, disp_user_id;
    int ranking_point = 0, gold_count = 0, silver_count = 0, bronze_count = 0;
    std::string profile_color, friend_request_status;

    STANDIN_FIELDS(rank, profile_avatar_image, user_name, disp_user_id, ranking_point, gold_count,
                   silver_count, bronze_count, profile_color, friend_request_status)
};

// The world list of the event ranking has its numbers as texts.
struct EventRankRow
{
    // Names and order are those of RankRow; only the numbers change their type, so a field added
    // there is needed here too, in the constructor as well.
    std::string rank, profile_avatar_image, user_name, disp_user_id, ranking_point, gold_count, silver_count;
    std::string bronze_count, profile_color, friend_request_status;

    STANDIN_FIELDS(rank, profile_avatar_image, user_name, disp_user_id, ranking_point, gold_count,
                   silver_count, bronze_count, profile_color, friend_request_status)

    explicit EventRankRow(const RankRow& row = {})
        : rank(std::to_string(row.rank)), profile_avatar_image(row.profile_avatar_image),
          user_name(row.user_name), disp_user_id(row.disp_user_id),
          ranking_point(std::to_string(row.ranking_point)), gold_count(std::to_string(row.gold_count)),
          silver_count(std::to_string(row.silver_count)), bronze_count(std::to_string(row.bronze_count)),
          profile_color(row.profile_color), friend_request_status(row.friend_request_status)
    {
    }
};

using Points = std::function<int(const World&, const Neighbour*, const Relation*)>; // null = the player

int population(const World& world, const Neighbour* other, const Relation*)
{
    return other ? populationOf(world, *other) : world.player.population;
}
// The player's own figure is a constant, while a neighbour's depends on the present moment.
int goods(const World& world, const Neighbour* other, const Relation*)
{
    return other ? other->friend_count + monthsPoints(world, *other, world.now()) : 2;
}
// The player gets the sum over all relations, a neighbour double the points of the one relation:
// with 3 and 5 the player has 8, the neighbours 6 and 10.
int friendship(const World& world, const Neighbour*, const Relation* relation)
{
    int sum = 0;
    for (const Relation& each : world.player.relations) {
        sum += each.friendship_point;
    }
    return relation ? relation->friendship_point * 2 : sum;
}

// A recorded result goes before the running event. An event found in neither place counts as 0.
int pointsOfPlayer(const Player& player, int eventId)
{
    for (const EventResult& result : player.event_results) {
        if (result.event_id == eventId) {
            return result.event_point;
        }
    }
    return player.event.event_id == eventId ? player.event.event_point : 0;
}

// The returned function outlives this call, so it keeps copies of the event and the moment. A
// neighbour in a city of level 5 gets 150 plus the month's points at that moment; the player's
// points do not depend on it.
Points eventPoints(int eventId, int64_t at)
{
    return [=](const World& world, const Neighbour* other, const Relation*) {
        return other ? other->city_lv * 30 + monthsPoints(world, *other, at)
                     : pointsOfPlayer(world.player, eventId);
    };
}

// Every condition met counts, not just the highest one. An award at step 3 with conditions at 1, 2
// and 3 of ranks 1, 2 and 3 adds one bronze, one silver and one gold.
void countTrophies(const World& world, RankRow& own)
{
    for (const Row& condition : world.master.table("master_award_condition")) {
        const auto reached = [&](const Award& award) {
            return award.award_id == condition.number("award_id") &&
                   award.award_step >= condition.number("award_condition_times");
        };
        if (std::ranges::any_of(world.player.award, reached)) {
            const int rank = condition.number("award_condition_rank");
            ++(rank == 1 ? own.bronze_count : rank == 2 ? own.silver_count : own.gold_count);
        }
    }
}

// The player is always in the list, also in the one for friends only. Relations without a known
// neighbour are left out.
std::vector<RankRow> ranking(const World& world, const Points& points, bool friendsOnly)
{
    const Player& player = world.player;
    std::vector<RankRow> rows;
    RankRow own{0, player.profile_image, player.nickname, player.disp_user_id,
                points(world, nullptr, nullptr)};
    own.profile_color = player.profile_color;
    countTrophies(world, own);
    // The own row goes in first and the sort is stable, so the player stands ahead of anyone with
    // equal points. With 50 against 50 and 70 the player is second.
    rows.push_back(own);
    for (const Relation& relation : player.relations) {
        const Neighbour* other = world.neighbour(relation.disp_user_id);
        if (other && (!friendsOnly || relation.status == "Agree")) {
            rows.push_back({0, "1", other->nickname, other->disp_user_id, points(world, other, &relation),
                            other->gold, other->silver, other->bronze, other->color, relation.status});
        }
    }
    std::stable_sort(rows.begin(), rows.end(),
                     [](const RankRow& a, const RankRow& b) { return a.ranking_point > b.ranking_point; });
    // Equal points still get different ranks, one after the other.
    for (size_t i = 0; i < rows.size(); ++i) {
        rows[i].rank = static_cast<int>(i) + 1;
    }
    return rows;
}

// The list must come from ranking(), which puts the player in; the search result is used without a
// test for the end. The reference lives only as long as the list.
const RankRow& ownRow(const World& world, const std::vector<RankRow>& all)
{
    return *std::find_if(all.begin(), all.end(),
                         [&](const RankRow& row) { return row.disp_user_id == world.player.disp_user_id; });
}

std::string nextMonth(const World& world)
{
    constexpr int kLongest = 31, kDaySeconds = 86400;
    const int day = std::stoi(world.date(world.now()).substr(8, 2));
    // Adding 32 minus the day lands on what would be day 32 of this month, which is one of the
    // first four days of the next, whatever the month's length. From 30 January it is 2 days to 1
    // February, from 20 February in a common year 12 days to 4 March. The day is then replaced by
    // 01.
    return world.date(world.now() + (kLongest + 1 - day) * kDaySeconds).substr(0, 8) + "01 00:00:00";
}

// Everything beside the world list, which comes in two forms.
std::vector<RankRow> answer(Call& call, const Points& points)
{
    const World& world = call.world;
    auto all = ranking(world, points, false);
    // A copy, so that it does not depend on the list, which may be emptied below.
    const RankRow own = ownRow(world, all);
    // Friends are ranked anew among themselves, so the player's rank here can be better than in
    // UserRank, which comes from the whole list.
    call.data["FriendRankingList"] = toTable(ranking(world, points, true));
    call.data["UserRank"] =
        object({{"rank", toJson(own.rank)}, {"ranking_point", toJson(own.ranking_point)}});
    call.data["RankingStatus"] = object({{"ranking_at", Json(world.date(world.now()))}});
    call.data["RankingSetting"] = object({{"ranking_term_at", Json(nextMonth(world))}});
    if (call.number("page") > 0) {
        // Later pages get an empty world list, but the other tables are still filled in.
        all.clear(); // there is one page only
    }
    return all;
}

void eventRanking(Call& call)
{
    std::vector<EventRankRow> rows;
    const int event = call.number("event_id");
    // The moment comes from the event and not from the clock here, so neighbours' points are taken
    // at the time eventMoment gives.
    for (const RankRow& row : answer(call, eventPoints(event, eventMoment(call.world, event)))) {
        rows.emplace_back(row);
    }
    call.data["RankingList"] = toTable(rows);
}

// Taking the points function as a template argument makes a separate plain handler for each
// ranking, which the table below can name directly.
template <int points(const World&, const Neighbour*, const Relation*)> void plainRanking(Call& call)
{
    call.data["RankingList"] = toTable(answer(call, points));
}

constexpr Api kApis[] = {
    {"ranking_list", "page count", plainRanking<population>},
    {"good_ranking", "page count", plainRanking<goods>},
    {"friendship_ranking", "page count", plainRanking<friendship>},
    {"event_ranking", "event_id page count", eventRanking},
    {"event_get_ranking_reward", "event_id", [](Call& call) { call.data["message"] = Json(""); }},
};

} // namespace

std::span<const Api> rankingApis()
{
    return kApis;
}

int eventRank(const World& world, int64_t at)
{
    // The list is a temporary that lasts until the end of this statement, so the rank has to be
    // read out within it.
    return ownRow(world, ranking(world, eventPoints(world.player.event.event_id, at), false)).rank;
}

} // namespace standin
