#pragma once

#include "records/mission_modes.h"

namespace engine {
class Node;
}
struct MASTER_RAID;

// Fill the pages of a raid. It is called rare from that flg_rare on.
void fillRaidList(engine::Node& page, const MASTER_RAID& raid, int rareFrom); // "Panel_raid"
void fillRaidNotice(engine::Node& page, const MASTER_RAID& raid, MissionMode mode, bool forHelper,
                    int rareFrom); // "Mission_raid_outbreak"
void fillRaidDetail(engine::Node& page, const MASTER_RAID& raid, MissionMode mode,
                    int rareFrom); // "Mission_raid_detail"
// Who is to be called, and how many of each kind have come.
void showCalled(engine::Node& page, const MASTER_RAID& raid, MissionMode mode);
