// Citizens' requests and awards.
#include "standin/server/api.h"

#include <algorithm>

namespace standin {

namespace {

// Stores the progress the game reports, adding the mission if the player does not have it yet, and
// hands out the reward when it is first cleared.
void missionProgress(Call& call)
{
    int id = call.number("mission_id");
    auto& missions = call.player.mission;
    auto it = std::find_if(missions.begin(), missions.end(),
                           [&](const Mission& mission) { return mission.mission_id == id; });
    if (it == missions.end()) {
        missions.push_back({id, 0, 0, call.world.now()});
        // push_back() may move the list, so the iterator is taken afresh.
        it = missions.end() - 1;
    }
    it->progress_value = call.number("mission_value_progress");
    constexpr int kHint = 4; // done once it has been heard
    const Row mission = call.world.master.find("master_mission", "mission_id", id);
    int goal = mission.number("clear_action_value");
    // A goal of 0, also from a missing row, does not count as reached; such a mission is cleared
    // by the hint type or by the game's flg_clear.
    bool reached = mission.number("mission_type_id") == kHint || (goal > 0 && it->progress_value >= goal);
    // Testing the stored flag keeps a repeated report from paying twice.
    if ((reached || call.number("flg_clear") != 0) && it->flg_clear == 0) {
        it->flg_clear = 1;
        Row reward;
        for (const Row& row : call.world.master.table("master_mission_reward")) {
            reward = row.number("mission_id") == id ? row : reward; // the last one holds
        }
        if (reward) {
            call.world.present(reward.text("mission_reward_type"), reward.number("mission_reward_item_id"),
                               reward.number("mission_reward_volume"), kReasonMission, id);
        }
    }
}

// Pays for each condition passed since the last report. With 3 stored and 10 reported, conditions
// at 5 and 10 pay and one at 20 does not; reporting 10 again pays nothing.
void awardProgress(Call& call)
{
    int id = call.number("award_id"), value = call.number("achievement_value");
    const Master& master = call.world.master;
    auto& awards = call.player.award;
    auto it =
        std::find_if(awards.begin(), awards.end(), [&](const Award& award) { return award.award_id == id; });
    if (it == awards.end()) {
        awards.push_back({id, 0});
        it = awards.end() - 1;
    }
    int before = it->award_step;
    // A lower value never takes the step back, or the same conditions could be passed again.
    it->award_step = std::max(before, value);
    for (const Row& condition : master.table("master_award_condition")) {
        int times = condition.number("award_condition_times");
        if (condition.number("award_id") != id || times <= before || times > value) {
            continue;
        }
        Row reward = master.find("master_award_reward", "award_id", id, "award_condition_rank",
                                 condition.number("award_condition_rank"));
        call.world.present(reward.text("award_reward_type"), reward.number("award_reward_key"),
                           reward.number("award_reward_volume"), kReasonAward, id);
    }
}

// The middle column names the parameters that the handlers read through call.number().
constexpr Api kApis[] = {
    {"mission_progress", "mission_id mission_value_progress flg_clear", missionProgress},
    {"award_clear", "award_id achievement_value", awardProgress},
};

} // namespace

// The span points to a constant that lasts as long as the program.
std::span<const Api> missionApis()
{
    return kApis;
}

} // namespace standin
