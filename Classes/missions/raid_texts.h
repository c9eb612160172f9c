#pragma once

#include "records/mission_modes.h"

namespace engine {
class Node;
}
struct MASTER_RAID;

// How a window tells about raids.
struct RaidStyle
{
    int rareFrom = 1;      // flg_rare
    bool oneCount = false; // of all helpers, of whom the rare ones count more; else each kind has its own
};

// Fill the pages of a raid.
void fillRaidList(engine::Node& page, const MASTER_RAID& raid, const RaidStyle& style); // "Panel_raid"
void fillRaidNotice(engine::Node& page, const MASTER_RAID& raid, MissionMode mode, bool forHelper,
                    const RaidStyle& style); // "Mission_raid_outbreak"
void fillRaidDetail(engine::Node& page, const MASTER_RAID& raid, MissionMode mode,
                    const RaidStyle& style); // "Mission_raid_detail"
