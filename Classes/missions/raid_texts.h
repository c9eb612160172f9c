#pragma once

namespace engine {
class Node;
}
struct MASTER_RAID;

// Fill the pages of a raid.
void fillRaidList(engine::Node& page, const MASTER_RAID& raid); // "Panel_raid"
void fillRaidNotice(engine::Node& page, const MASTER_RAID& raid, int mode,
                    bool forHelper);                                        // "Mission_raid_outbreak"
void fillRaidDetail(engine::Node& page, const MASTER_RAID& raid, int mode); // "Mission_raid_detail"
