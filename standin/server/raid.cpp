// Raids.
#include "standin/server/api.h"

#include <algorithm>

namespace standin {

namespace {

constexpr int64_t kDuration = 3600, kPause = 600; // of a raid; from its start to the next one
constexpr int64_t kFriendsRaid = 1800;            // how long a friend has the same one
constexpr int64_t kFollowing = 60;                // from the call to the first friend, and to each next
constexpr int kRareOneIn = 4, kBestOneIn = 10;

// Both counters must get there: goals of 10 and 3 with 12 and 2 points are not reached. The raid's
// end time plays no part here.
bool reached(const Raid& raid, const Row& row)
{
    return raid.point >= row.number("clear_condition_count") &&
           raid.point_rare >= row.number("clear_condition_count_rare");
}

// Callers write standin::row because their own variable called row hides this function.
Row row(const World& world, int raidId)
{
    return world.master.find("master_raid", "raid_id", raidId);
}

// A raid id without a master row sets the error and leaves the player's present raid as it was.
void start(Call& call)
{
    World& world = call.world;
    Row row = standin::row(world, call.number("raid_id"));
    if (!row) {
        constexpr int kErrorOver = 2218;
        call.error = kErrorOver;
        return;
    }
    Raid& raid = call.player.raid;
    // Start from a blank raid, so that points, the call to friends and a failed id of the one
    // before do not carry over.
    raid = {};
    raid.raid_id = row.number("raid_id");
    raid.user_raid_id = world.newId();
    raid.map_id = call.number("map_id");
    raid.end_at = world.now() + kDuration;
    // The best case is drawn first and the rare one only from what is left. With even draws that
    // gives rarity 2 in 10 of 100 raids, rarity 1 in 22.5 (a quarter of the other 90) and 0 in
    // 67.5.
    raid.next_rarity = world.random(kBestOneIn) == 0 ? 2 : world.random(kRareOneIn) == 0 ? 1 : 0;
    call.data["RaidData"] = object({{"raid_id", toJson(raid.raid_id)},
                                    {"user_raid_id", toJson(raid.user_raid_id)},
                                    {"clear_condition_count", toJson(row.number("clear_condition_count"))},
                                    {"raid_end_time", Json(world.date(raid.end_at))},
                                    {"hit_raid_rarity", toJson(raid.next_rarity)},
                                    {"next_raid_step_at", Json(world.date(world.now() + kPause))}});
}

// The first action enters the raid, each further one brings a helper.
void act(Call& call)
{
    World& world = call.world;
    Raid& raid = call.player.raid;
    // Settle before adding points: a raid whose time ran out becomes raid_id 0 here, so a late
    // action cannot rescue it.
    settleRaid(world);
    Row row = standin::row(world, raid.raid_id);
    bool failed = raid.raid_id == 0;
    if (!failed) {
        int points = call.number("point");
        bool rare = call.number("rarity") != 0;
        int goal = row.number(rare ? "clear_condition_count_rare" : "clear_condition_count");
        // Inside this block the name stands for the chosen counter; after it, reached is the
        // function again.
        int& reached = rare ? raid.point_rare : raid.point;
        // Points stop at the goal: 9 of 10 plus 3 gives 10.
        reached = std::min(goal, reached + points);
        raid.step = 1;
        world.useStamina(row.number("raid_stamina_self"));
    }
    call.data["raid_failed"] = toJson(failed ? 1 : 0);
    // This only reports that the goals are reached. Rewards come with raid_end, which calls
    // finishRaid.
    call.data["RaidComplete"] = toJson(!failed && reached(raid, row) ? 1 : 0);
    call.data["next_raid_step_at"] = Json(failed ? "" : world.date(world.now()));
}

void count(Call& call)
{
    World& world = call.world;
    settleRaid(world);
    // A copy, because the figures for a neighbour below must not overwrite the player's own raid.
    Raid raid = call.player.raid;
    const Neighbour* other = world.neighbour(call.text("disp_user_id"));
    if (other) { // who only lacks the help that friends can give
        raid = {};
        raid.raid_id = friendRaid(world, *other);
        raid.step = 1;
    }
    // After a failure raid_id is 0, and failed_id still finds the goals to show beside the points
    // that settleRaid kept.
    Row row = standin::row(world, raid.raid_id != 0 ? raid.raid_id : raid.failed_id);
    if (other) {
        raid.point = row.number("clear_condition_count");
        // With a rare goal of 3 a neighbour stands at 2 until the player has helped in the current
        // half hour, then at 3.
        raid.point_rare = row.number("clear_condition_count_rare") - (raidHelped(world, *other) ? 0 : 1);
    }
    call.data["RaidCountData"] =
        object({{"user_raid_id", toJson(raid.user_raid_id)},
                {"clear_condition_count", toJson(row.number("clear_condition_count"))},
                {"clear_condition_count_rare", toJson(row.number("clear_condition_count_rare"))},
                {"current_point", toJson(raid.point)},
                {"current_point_rare", toJson(raid.point_rare)},
                {"raid_step", toJson(raid.step)},
                {"raid_failed", toJson(raid.raid_id == 0 ? 1 : 0)},
                {"friend_count", toJson(world.friendCount())},
                {"next_raid_step_at", Json("")}});
}

// Helping is settled in one call: stamina is used, the reward is given and the friendship grows by
// a point. The player's own raid is not touched.
void help(Call& call)
{
    World& world = call.world;
    Relation& relation = world.relation(call.text("disp_user_id"));
    const Neighbour* other = world.neighbour(relation.disp_user_id);
    Row row = standin::row(world, other ? friendRaid(world, *other) : 0);
    // raidHelped compares the half hour of this time with the current one, so the help counts
    // until the friend's raid changes.
    relation.raid_helped_at = world.now();
    ++relation.friendship_point;
    world.useStamina(row.number("raid_stamina_help"));
    world.present(row.text("clear_reward_type"), row.number("clear_reward_id"),
                  row.number("clear_reward_volume"), kReasonRaidHelp, row.number("raid_id"));
}

void askFriends(Call& call)
{
    Raid& raid = call.player.raid;
    // Only the first call of a raid counts; a later one would move called_at and hold back the
    // friends still to come.
    if (raid.raid_id != 0 && raid.called == 0) {
        raid.called = 1;
        raid.called_at = call.world.now();
    }
}

// One friend after the other follows the call; each brings a rare helper.
void letFriendsFollow(World& world)
{
    Raid& raid = world.player.raid;
    const int goal = row(world, raid.raid_id).number("clear_condition_count_rare");
    // How many friends should have come by now: 150 seconds after the call it is 150 / 60 = 2.
    const int64_t due = raid.called != 0 ? (world.now() - raid.called_at) / kFollowing : 0;
    int place = 0;
    for (const Relation& relation : world.player.relations) {
        // place counts agreed friends only, and the first ones, as many as have followed, are
        // passed over. With followed 1 and due 3, the second and third friend come now. This needs
        // the order of relations to stay the same during a raid.
        if (relation.status != "Agree" || place++ < raid.followed) {
            continue;
        }
        // A friend who is not needed for the goal is not used up.
        if (raid.followed >= due || raid.point_rare >= goal) {
            return;
        }
        ++raid.followed;
        ++raid.point_rare;
        world.notify("raid_help", relation.disp_user_id, raid.raid_id);
    }
}

// The client says that it has shown the end.
void end(Call& call)
{
    Raid& raid = call.player.raid;
    Row row = standin::row(call.world, raid.raid_id);
    // The time is not looked at, so a raid whose goals are reached still pays out after its end.
    // One that is neither reached nor over simply goes on.
    if (row && reached(raid, row)) {
        finishRaid(call.world);
        call.data["UserPanelData"] = toJson(call.player.panels);
    } else {
        settleRaid(call.world);
    }
    // The player has now seen the result, so raid_count need not look up the failed raid again.
    raid.failed_id = 0;
}

constexpr Api kApis[] = {
    {"raid_start", "raid_id map_id", start},
    {"raid", "point rarity", act},
    {"raid_count", "disp_user_id", count},
    {"raid_call", "", askFriends},
    {"raid_help", "disp_user_id point rarity", help},
    {"raid_end", "", end},
};

} // namespace

std::span<const Api> raidApis()
{
    return kApis;
}

// The caller must have checked that the goals are reached. Rewards are read from the raid's row,
// so they come before the raid is replaced.
void finishRaid(World& world)
{
    Raid& raid = world.player.raid;
    Row row = standin::row(world, raid.raid_id);
    world.present(row.text("clear_reward_type"), row.number("clear_reward_id"),
                  row.number("clear_reward_volume"), kReasonRaid, raid.raid_id);
    world.give("cityhall_point", 0, row.number("clear_cityhall_point"));
    // At least one panel opens, even where the row says 0.
    openPanels(world, std::max(1, row.number("open_panel_count")));
    Raid next;
    // The pause runs from the start, not from the finish: a raid begun at 10:00 ends at 11:00 at
    // the latest, and the next can come from 10:10.
    next.next_step_at = raid.end_at - kDuration + kPause;
    next.next_rarity = raid.next_rarity;
    raid = next;
}

// What has happened since. A raid that ran out of time has failed; the player hears of it at the next
// occasion.
void settleRaid(World& world)
{
    Raid& raid = world.player.raid;
    // Friends come first, since a helper who is due may still complete the raid before it is
    // judged.
    letFriendsFollow(world);
    if (raid.raid_id != 0 && world.now() >= raid.end_at && !reached(raid, row(world, raid.raid_id))) {
        // The points stay for raid_count to show. With raid_id 0, settling again changes nothing.
        Raid over;
        over.failed_id = raid.raid_id;
        over.point = raid.point;
        over.point_rare = raid.point_rare;
        over.next_step_at = raid.end_at;
        over.next_rarity = raid.next_rarity;
        raid = over;
    }
}

// Half hours are counted from time 0, the same for all friends: at 4000 the slot is 2 and ends at
// 5400.
int64_t friendRaidEnd(const World& world)
{
    return (world.now() / kFriendsRaid + 1) * kFriendsRaid;
}

int friendRaid(const World& world, const Neighbour& other)
{
    const auto& raids = world.master.table("master_raid");
    // 0 means no raid. The test for an empty table also keeps the remainder below from dividing by
    // zero.
    if (!other.asksForHelp || raids.empty()) {
        return 0;
    }
    // Each half hour moves a neighbour on by one raid, and the number sets neighbours apart: slot
    // 2 and number 9 among 10 raids give place 1.
    const auto place = static_cast<size_t>(world.now() / kFriendsRaid + other.number) % raids.size();
    return raids[place].number("raid_id");
}

// Slots are compared, not the time passed: help at 3500 no longer counts at 3700, because the slot
// changed at 3600.
bool raidHelped(const World& world, const Neighbour& other)
{
    for (const Relation& relation : world.player.relations) {
        if (relation.disp_user_id == other.disp_user_id) {
            return relation.raid_helped_at / kFriendsRaid == world.now() / kFriendsRaid;
        }
    }
    return false;
}

} // namespace standin
