// Whether a raid breaks out, and which.
#include "engine/platform.h"
#include "missions/city_show.h"
#include "records/master_data.h"
#include "records/panel_records.h"
#include "records/raid_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "town/objects.h"
#include "town/raids.h"

#include <algorithm>
#include <cstdint>

namespace {

// After a tap, this decides whether a raid breaks out: the town and its boards must allow one, and
// a roll must succeed against the period's chance. It then draws one raid of the period's group by
// weight. readWeights copies the weights into the shared master_raid records, so it has to run
// before drawRaid. The winner's place goes into raid_standby_id; nothing here starts the raid.
constexpr std::size_t kBoards = 2; // one of them in play, or nothing breaks out

bool mayBreakOut(const gameScene& town)
{
    const MyNetData& net = *mynetdata;
    return mayBegin(town) && cityHall() && net.active_raid_id == 0 && net.raid_next_time <= net.server_time;
}

bool hasRoomOnBoards()
{
    // The size is tested first because begin() + kBoards would run past the end of a shorter list.
    const auto& boards = mynetdata->user_panel_data;
    return boards.size() >= kBoards &&
           std::any_of(boards.begin(), boards.begin() + kBoards,
                       [](const auto& board) { return board->panel_count <= kMostPanels; });
}

// The weights that the lottery gives the group's raids.
void readWeights(int group)
{
    for (const picojson::value& row : masterRows("master_raid_lottery")) {
        MASTER_RAID* raid =
            columnInt(row, "raid_group_id") == group ? raidById(columnInt(row, "raid_id")) : nullptr;
        if (raid) {
            raid->raid_group_id = group;
            // Deleted rows and negative values weigh 0, so the countdown in drawRaid can't rise
            // again.
            raid->raid_probability =
                columnInt(row, "flg_deleted") != 0 ? 0 : std::max(columnInt(row, "raid_probability"), 0);
        }
    }
}

int weightOf(const MASTER_RAID& raid, int group)
{
    const MyNetData& net = *mynetdata;
    const bool eligible = raid.raid_group_id == group && raid.flg_rare == net.hit_raid_rarity &&
                          raid.unlock_level <= net.city_lv && net.city_lv <= raid.unlock_level_limit;
    return eligible ? raid.raid_probability : 0;
}

// Place in master_raid; -1 none.
int drawRaid(int group)
{
    std::int64_t sum = 0;
    for (const auto& raid : master_raid) {
        sum += weightOf(*raid, group);
    }
    // With weights 30, 0 and 70 a hit of 30 falls to 0, stays 0, then drops to -70, so the third
    // raid wins. With no weight at all it never goes below 0 and -1 comes back.
    std::int64_t hit = sum > 0 ? engine::random31() % sum : 0;
    for (std::size_t i = 0; i < master_raid.size(); ++i) {
        hit -= weightOf(*master_raid[i], group);
        if (hit < 0) {
            return int(i);
        }
    }
    return -1;
}

} // namespace

// After each tap that the town has answered.
void gameScene::checkRaidStart()
{
    const picojson::value* period = mayBreakOut(*this) && hasRoomOnBoards() ? raidPeriod() : nullptr;
    // The chance is in ten-thousandths: 250 lets the rolls 0 to 249 through, which is 2.5 percent.
    if (!period || engine::random31() % 10000 >= columnInt(*period, "raid_probability")) {
        return;
    }
    const int group = columnInt(*period, "raid_group_id");
    readWeights(group);
    if (const int raid = drawRaid(group); raid >= 0) {
        mydata->raid_standby_id = raid;
        mission_raid_count_change(1);
    }
}

bool gameScene::isRareRaid(int raid_id)
{
    const MASTER_RAID* raid = raidById(raid_id);
    return raid && raid->flg_rare != 0;
}
