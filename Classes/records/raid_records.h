#pragma once

#include "records/owned.h"

#include <array>
#include <string>

// Raids: their troublemakers, what they take and what they give.

// A trouble character of a raid.
struct RaidCharacter
{
    int raid_character_id = 0;
    std::string citizen_name;
    int raid_character_rate = 0;
    int raid_character_probability = 0;
    int others_raid_character_probability = 0;
    int friend_raid_character_probability = 0;
};

struct RaidObject
{
    int raid_object_id = 0;
    std::string object_name;
};

enum RaidStatus : int {
    RAID_IDLE = 0,
    RAID_RUNNING = 1,
    RAID_OVER = 2,
};

struct MASTER_RAID
{
    int raid_id = -1;
    int raid_type_id = 0;
    RaidStatus raid_status = RAID_IDLE;
    int raid_explain_character_id = 0;
    int field_character_id = -1; // walking in the town; -1 not placed, 0 the raid has none
    int raid_generator_id = 0;   // its character id
    std::string raid_name;
    std::string raid_detail;
    std::string raid_start_message;
    std::string raid_success_end_message;
    std::string raid_failed_end_message;
    std::string raid_caption_01;
    std::string raid_caption_02;
    std::string raid_caption_03;
    std::string raid_character_detail;
    std::string clear_reward_type;
    int clear_reward_id = 0;
    int clear_reward_volume = 0;
    int open_panel_count = 0;
    int flg_rare = 0;
    std::string raid_sp_effect_message;
    std::array<RaidCharacter, 2> raid_character; // normal, rare
    std::array<RaidObject, 2> raid_object;       // normal, rare
    int raid_called = 0;                         // 1 = friends were called
    int raid_step = 0;                           // call: 0 not begun, 1 under way, 2 done
    int raid_stamina_self = 0;
    int raid_stamina_help = 0;
    int raid_point = 0;
    int raid_point_rare = 0;
    int clear_condition_count = 0;
    int clear_condition_count_rare = 0;
    int unlock_level = 9999;
    int unlock_level_limit = 100;
    int raid_group_id = 0;    // of the last lottery
    int raid_probability = 0; // of the last lottery
    int clear_cityhall_point = 10;
};

extern OwnedList<MASTER_RAID> master_raid;
extern MASTER_RAID my_master_raid;
