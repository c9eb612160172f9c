#pragma once

#include "records/owned.h"

#include <string>
#include <vector>

// The citizens' requests, and the sites of the land with their conditions.

enum MissionStatus : int {
    MISSION_LOCKED = 0,
    MISSION_AVAILABLE = 1,
    MISSION_OFFERED = 2,
    MISSION_RUNNING = 3,
    MISSION_REACHED = 4,
    MISSION_CLEARED = 5,
};

enum RequestType : int { // mission_type_id
    REQUEST_COUNTED = 2,
    REQUEST_HINT = 4,
    REQUEST_SELF_STARTING = 5,
};

// What the guide explains once, when the player first comes to it: gameScene::setOneMissionTenma.
enum GuideMission : int {
    GUIDE_ROADS = 10022,
    GUIDE_UPGRADE = 10023,
    GUIDE_COLOR = 10024,
    GUIDE_COMBINE = 10025,
    GUIDE_REBUILD = 10026,
};

enum SiteStatus : int {
    SITE_LOCKED = 0,
    SITE_ANNOUNCED = 1,
    SITE_OPEN = 2,
};

// A citizen's request, or in master_site_mission the condition that opens a site.
struct MASTER_MISSION
{
    int mission_id = -1;
    int mission_rarity = 0;
    int mission_city_lv = 0;
    int mission_citizen_id = 0;
    int mission_type_id = 0; // RequestType
    std::string citizen_name;
    std::string mission_name;
    std::string mission_clear_condition_text;
    std::string citizen_start_message;
    std::string citizen_end_message;
    int status = 0;            // MissionStatus; SiteStatus of a site
    int citizen_tag = -1;      // node of the citizen with the balloon
    int offer_ticks = 0;       // checks since the offer
    int occur_provability = 0; // per 10,000
    int recur_probability = 0; // per 10,000
    int clear_action_id = -1;
    int clear_action_key = -1;
    int sent_progress_value = -1;
    int progress_value = -1;
    int clear_action_value = 0;
    int cleared_mission_id = -1; // must be cleared first
    std::string mission_reward_type;
    int mission_reward_item_id = 0;
    int mission_reward_volume = 0;
    int start_condition_type = 0;
    std::string start_condition_method;
    int start_condition_value = 0;
    int fixed_mission = 0;
    int mission_at = 0; // server time of the start

    // Sites only
    int site_unlock_id = 0; // mission_id too
    int step_count = -1;    // done; -1 none
    int step_num = 0;       // needed
    int consume_stamina = 0;
    int cooperate_stamina = 0; // while visiting
    int map_id = 0, area_id = 0, site_id = 0;
    int base_map_id = 0, base_area_id = 0, base_site_id = 0; // must be open first
    int scout_character_rate = 0;
    int scout_character_friend_rate = 0;
    int scout_character_my_rate_on_friend_city = 0;
    int scout_character_my_rate_on_other_city = 0;
    int scout_rare_character_rate = 0;

    // Orders of a list.
    static constexpr auto based = [](const auto& a, const auto& b) { return a->mission_id < b->mission_id; };
    static constexpr auto timed = [](const auto& a, const auto& b) { return a->mission_at < b->mission_at; };
};

// An open site; (map, 0, 0) is a whole map.
struct AREA_DATA
{
    int map_id = 0;
    int area_id = 0;
    int site_id = 0;
};

struct SITE_UNLOCK
{
    int site_unlock_id = 0;
    int step_count = 0;
};

extern OwnedList<MASTER_MISSION> master_mission;
extern SharedList<AREA_DATA>& area_check;               // open sites
extern SharedList<MASTER_MISSION>& master_site_mission; // conditions of the sites
extern OwnedList<SITE_UNLOCK>& site_unlock_check;       // steps done
