#pragma once

namespace picojson {
class value;
}
struct MASTER_RAID;

// What the raids' windows share with the town and the replies.
MASTER_RAID* raidById(int raid_id);   // null: there is none
int indexOf(const MASTER_RAID& raid); // its place in master_raid
MASTER_RAID* raidAt(int index);       // at that place; null: there is none
bool goalsReached(const MASTER_RAID& raid);
bool rare_object_present(const MASTER_RAID& raid); // in the player's own town
void removeRaid(const MASTER_RAID& raid);          // its characters and its monster leave the town
void endRaid(int raid_id, bool cleared);           // the player's own; another may break out
MASTER_RAID* takeFailedRaid();       // that ran out of time, as far as it had come; null: there is none
const picojson::value* raidPeriod(); // the row of the schedule that counts today; null: no raids now
