#pragma once

#include "records/build_object.h"
#include "records/mission_records.h"
#include "records/people_object.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

// One that the mayor owns; each of his maps uses one of them.
struct CityHall
{
    int user_city_hall_id = 0;
    int cityhall_id = 0; // master id
    int cityhall_lv = 0;
    int cityhall_direction = 0;
    int map_id = 0; // it came with
};

inline constexpr int kLastEventLevel = 6; // of the step-up building: all five steps are done

// A town: what stands in it, who lives there and whose it is. Made new, it is empty.
struct Town
{
    SharedList<Build_Object> objects;
    SharedList<People_Object> people;
    SharedList<AREA_DATA> open_sites;
    SharedList<MASTER_MISSION> sites;
    OwnedList<SITE_UNLOCK> site_steps; // done

    std::string nickname, disp_user_id; // of its mayor
    std::string profile_comment;
    std::string profile_image; // picture version, follows ".jpg?v="
    int profile_color = 0;     // frame colour: 0 blue, 1 red
    int friend_count = 0;
    int population = 0;

    bool in_event = true; // its mayor takes part in the one that runs
    int event_level = 0;  // of the step-up building, up to kLastEventLevel

    int raid_map = -1;         // where his raid runs; -1 none
    int raid_time = 0;         // server time of its next action; 0 none, 1 just started
    std::string raid_end_date; // date and time

    bool unlock_called = false; // friends were called to the site
    int site_next_step_at = 0;  // server time

    int map_id = 0; // 0 old world, 1 new land
    int background_id = 0;
    std::map<int, int> background_by_map; // map id → background id, as the server has it

    bool town_is_whole = false; // every building was read; else no satisfaction is reported
    int energy_supply = 0;      // electricity made
    int energy_use = 0;         // counted once in a round of the buildings

    std::vector<CityHall> cityhall_data;
    int user_city_hall_id = 0; // in use here
    int cityhall_index = 0;    // the one that the player looks at while he chooses
    CityHall cityHallInUse() const;
    void setCityHallLevel(int user_city_hall_id, int level);

    // Of a friend's only; the player's own stand in his session.
    int city_lv = 0;
    int award_rate = 0; // percent
    bool board_for_friends = false;
    int flg_cooperated = 0; // the player has already helped on its site
    int raid_mission = 0;   // his raid, open for help; 0 none
};

extern Town shown_town;               // on show
extern std::optional<Town> kept_town; // the player's own, while he is away

Town& ownTown();    // the player's, wherever it is
void keepOwnTown(); // when a visit begins: an empty one takes its place
void comeHome();    // an empty one on the map from which the visit set out
