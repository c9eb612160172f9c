#pragma once

#include "records/owned.h"

#include <string>

// The awards: what they count, their ranks and rewards.

inline constexpr int kTopRank = 3;

struct StMasterAward
{
    int award_id = 0;
    std::string award_name;
    std::string award_detail;
    int condition_action_type = 0;
    int award_step = 0;  // times done
    int agreed_step = 0; // of these the server knows
    int award_rank = 0;  // reached, 0 to kTopRank
    bool unread = false; // the server's count is damaged: a report might lower it
};

struct StMasterAwardCondition
{
    int award_id = 0;
    std::string award_condition_rank;
    int award_condition_id = 0;
    int award_condition_times = 0;
    std::string award_condition_text;
};

struct StMasterAwardConditionName
{
    int award_condition_id = 0;
    std::string award_condition_name;
};

struct StMasterAwardReward
{
    int award_id = 0;
    std::string award_condition_rank;
    int award_reward_num = 0;
    std::string award_reward_type;
    int award_reward_key = 0, award_reward_volume = 0;
};

struct MASTER_AWARD
{
    OwnedList<StMasterAward> awards;
    OwnedList<StMasterAwardCondition> conditions;
    OwnedList<StMasterAwardConditionName> condition_names;
    OwnedList<StMasterAwardReward> rewards;
    bool ranks_known = false; // as they were at the login; later ones are celebrated
};

extern MASTER_AWARD master_award;

extern bool popup_flg; // award popups are following each other
