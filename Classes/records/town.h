#pragma once

#include "records/build_object.h"
#include "records/mission_records.h"
#include "records/people_object.h"

#include <map>
#include <optional>
#include <string>

// A town: what stands in it, who lives there and whose it is. Made new, it is empty.
struct Town
{
    SharedList<Build_Object> objects;
    SharedList<People_Object> people;
    SharedList<AREA_DATA> open_sites;
    SharedList<MASTER_MISSION> sites;
    OwnedList<SITE_UNLOCK> site_steps; // done

    std::string nickname, disp_user_id; // of its mayor
    int friend_count = 0;
    int population = 0;
    int event_level = 0; // of the step-up building

    int map_id = 0; // 0 old world, 1 new land
    int background_id = 0;
    std::map<int, int> background_by_map; // map id → background id

    // Of a friend's only; the player's own stand in his session.
    int city_lv = 0;
    int award_rate = 0; // percent
    bool board_for_friends = false;
    int flg_cooperated = 0; // the player has already helped on its site
};

extern Town shown_town;               // on show
extern std::optional<Town> kept_town; // the player's own, while he is away

Town& ownTown();    // the player's, wherever it is
void keepOwnTown(); // when a visit begins: an empty one takes its place
void comeHome();    // an empty one on the map from which the visit set out
