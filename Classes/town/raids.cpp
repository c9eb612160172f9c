/*
 * Finds raids in master_raid and carries out their end. endRaid releases the player's active raid,
 * marks the record as over and has removeRaid clear the streets and the city hall. The pointers
 * handed out belong to master_raid, so callers must not delete them. Separate lookups tell which
 * raid has failed and which period of the schedule is on.
 */
#include "town/raids.h"

#include "records/build_object.h"
#include "records/master_data.h"
#include "records/people_object.h"
#include "records/raid_records.h"
#include "records/server_time.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "town/raid_characters.h"

#include <algorithm>
#include <utility>

namespace {

const std::string kSchedule = "master_raid_schedule";

bool belongsTo(const MASTER_RAID& raid, const People_Object& person)
{
    return person.chara_id == raid.raid_generator_id ||
           std::any_of(raid.raid_character.begin(), raid.raid_character.end(),
                       [&](const auto& character) { return character.raid_character_id == person.chara_id; });
}

} // namespace

MASTER_RAID* raidById(int raid_id)
{
    const auto raid =
        std::ranges::find_if(master_raid, [=](const auto& row) { return row->raid_id == raid_id; });
    return raid == master_raid.end() ? nullptr : raid->get();
}

MASTER_RAID* raidAt(int index)
{
    return index >= 0 && index < std::ssize(master_raid) ? master_raid[std::size_t(index)].get() : nullptr;
}

// Compares addresses, not ids, so the raid must be the very one kept in master_raid. For a copy
// the result is the size of the list, which raidAt answers with null.
int indexOf(const MASTER_RAID& raid)
{
    return int(std::ranges::find_if(master_raid, [&](const auto& row) { return row.get() == &raid; }) -
               master_raid.begin());
}

// Both goals must be met: 5 of 5 normal points with 1 of 2 rare ones is not enough.
bool goalsReached(const MASTER_RAID& raid)
{
    return raid.raid_point >= raid.clear_condition_count &&
           raid.raid_point_rare >= raid.clear_condition_count_rare;
}

bool rare_object_present(const MASTER_RAID& raid)
{
    // Entry 1 of raid_object is the rare one.
    return std::ranges::any_of(ownTown().objects, [&](const auto& object) {
        return object->object_id == raid.raid_object[1].raid_object_id;
    });
}

void removeRaid(const MASTER_RAID& raid)
{
    std::erase_if(people_objects, [&](const auto& person) {
        // People who aren't attached to a scene are left in the list.
        if (!person->node || !person->node->parent() || !belongsTo(raid, *person)) {
            return false;
        }
        if (raid.raid_generator_id == 0) { // nobody to leave the streets: its helpers stay, unasked
            if (engine::Node* balloon = person->node->child("raid_scout")) {
                balloon->removeFromParent();
            }
            return false;
        }
        person->node->removeFromParent();
        return true;
    });
    removeMonster();
}

void endRaid(int raid_id, bool cleared)
{
    MyNetData& net = *mynetdata;
    if (net.active_raid_id == 0 || net.active_raid_id == raid_id) { // else the next one runs already
        net.active_raid_id = 0;
        net.user_raid_id = "0";
        ownTown().raid_map = -1;
    }
    // Done even if another raid is active by now, so the old one's status and characters are still
    // cleared up.
    if (MASTER_RAID* raid = raidById(raid_id)) {
        raid->raid_status = RAID_OVER;
        if (cleared) {
            take({.cityhall_points = -raid->clear_cityhall_point});
        }
        removeRaid(*raid);
    }
}

MASTER_RAID* takeFailedRaid()
{
    MyNetData& net = *mynetdata;
    // The id is set to 0 while it is read, so a failure is handed out once.
    MASTER_RAID* raid = raidById(std::exchange(net.raid_failed_id, 0));
    if (raid) {
        raid->raid_point = net.raid_current_point;
        raid->raid_point_rare = net.current_point_rare;
    }
    return raid;
}

const picojson::value* raidPeriod()
{
    const auto& schedule = masterRows(kSchedule);
    const auto now = std::ranges::find_if(schedule, [](const picojson::value& row) {
        // Any result but -1 counts as inside the period, and the first such row wins. The pointer
        // leads into the table itself.
        return ServerTime::check_difftime(columnText(row, "raid_start_at"), columnText(row, "raid_end_at")) !=
               -1;
    });
    return now == schedule.end() ? nullptr : &*now;
}
