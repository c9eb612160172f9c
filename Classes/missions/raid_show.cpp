// A raid as the town sees it: it begins, sits on the city hall or walks about, and leaves.
#include "missions/raid_show.h"
#include "engine/sprite.h"
#include "missions/city_show.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/mission_modes.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "scene/shows.h"
#include "town/objects.h"
#include "town/raid_characters.h"
#include "town/raids.h"
#include "widgets/figures.h"

namespace {

constexpr int kCheckFrames = 30;
constexpr int kLastWalker = 9999;                  // character ids up to it walk; others sit on the city hall
constexpr int kAlwaysPlain = 3, kPlainLeaving = 4; // raid types up to these have one look
constexpr int kRareLook = 2;                       // flg_rare from which a raid has its own
constexpr int kStrongCall = 2;                     // points of a call that drives it off in another way
constexpr float kMonsterShift = 5, kMonsterHeight = 70;

bool walks(const MASTER_RAID& raid)
{
    return raid.raid_generator_id >= 1 && raid.raid_generator_id <= kLastWalker;
}

std::string actorOf(const MASTER_RAID& raid)
{
    return "city_rm_" + std::to_string(raid.raid_type_id);
}

std::string lookOf(const MASTER_RAID& raid, int plainTypes)
{
    const bool rare = raid.flg_rare >= kRareLook && raid.raid_type_id > plainTypes;
    return rare ? "city_rm_rare" : "city_rm_def";
}

std::string motionOf(const MASTER_RAID& raid, const std::string& motion)
{
    const std::string set = lookOf(raid, kAlwaysPlain);
    return set + "/" + set + motion;
}

std::string leavingOf(const MASTER_RAID& raid, bool cleared)
{
    std::string set = lookOf(raid, kPlainLeaving);
    if (mydata->raid_entry_point >= kStrongCall) {
        set = raid.raid_type_id <= kPlainLeaving ? "city_rm_rare" : set + "_rare";
    }
    return set + "/" + set + "_out" + (cleared ? "_clear" : "");
}

// --- on the city hall ----------------------------------------------------------------------------------

void showMonster(const MASTER_RAID& raid)
{
    const Build_Object* hall = cityHall();
    if (!hall) {
        return;
    }
    engine::Sprite& building = *hall->sprite;
    auto monster = makePlayer("res/mission/" + actorOf(raid));
    monster->play(motionOf(raid, "_loop"));
    monster->setPosition(building.size().width / 2 + kMonsterShift, kMonsterHeight);
    building.add(monster, 0, kHallMonster);
    mydata->raid_monster_shown = 1;
}

// --- coming and going ----------------------------------------------------------------------------------

const engine::Node* troublemaker(const MASTER_RAID& raid)
{
    int index = 0;
    return walks(raid) && searchPeopleTag(raid.raid_generator_id, index) != 0
               ? people_objects[std::size_t(index)]->node.get()
               : nullptr;
}

// It sits there while nothing else plays.
void keepMonster(const gameScene& town)
{
    const MASTER_RAID* raid = raidInTown(town);
    if (mydata->grid_visible) {
        removeMonster();
    } else if (raid && !walks(*raid) && mydata->raid_monster_shown == 0 && mydata->scene_mode == SCENE_PLAY &&
               isQuiet()) {
        showMonster(*raid);
    }
}

// --- what went wrong -----------------------------------------------------------------------------------

// A start that the server refused, or that a change of town cut short, leaves the way free for the next.
void checkStart(gameScene& town)
{
    if (mydata->raid_starting && mydata->scene_mode == SCENE_PLAY && mydata->shows_to_come.empty() &&
        !isQueued("raid_start")) {
        mydata->raid_starting = false;
        mydata->raid_start_id = mydata->raid_standby_id = -1;
    }
    if (mydata->raid_standby_id >= 0 && !mydata->raid_starting && mydata->frame_step % kCheckFrames == 0 &&
        !raidPeriod()) {
        mydata->raid_standby_id = -1; // nobody let it begin in time
        town.mission_raid_count_change(0);
    }
}

// Whoever causes the raid may have left the town; he comes back.
void checkTroublemaker(const gameScene& town)
{
    MASTER_RAID* raid = mydata->frame_step % kCheckFrames == 0 ? raidInTown(town) : nullptr;
    if (raid && raid->field_character_id > 0 && searchPeopleId(raid->field_character_id) == 0) {
        raid->field_character_id = -1;
    }
}

} // namespace

void runRaid(gameScene& town)
{
    keepMonster(town);
    checkStart(town);
    checkTroublemaker(town);
}

// Without the raid in sight, on the other map, the page comes at once.
void showRaidStart(gameScene& town)
{
    const MASTER_RAID* raid = raidById(mynetdata->active_raid_id);
    if (!raid || raid->raid_status != RAID_RUNNING) { // over before the player came home
        removeShow(town);
        endShow();
        return;
    }
    if (!raidInTown(town)) {
        endWithPage(town, MISSION_RAID_OUTBREAK);
        return;
    }
    playShow(town, {.page = MISSION_RAID_OUTBREAK,
                    .actor = actorOf(*raid),
                    .animation = motionOf(*raid, "_in"),
                    .banner = town.isRareRaid(raid->raid_id) ? "rare_m_start_00" : "raid_m_start_00"});
}

void showRaidLeave(gameScene& town)
{
    const bool friends = town.isVisit();
    const MASTER_RAID* raid = raidInTown(town);
    const MASTER_RAID* fought = friends ? raid : raidById(mynetdata->active_raid_id);
    const bool cleared = fought && goalsReached(*fought);
    const MissionMode page = cleared   ? MISSION_RAID_RESULT
                             : friends ? MISSION_RAID_FRIENDOUTBREAKDETAIL
                                       : MISSION_RAID_CONTINUE;
    removeMonster();
    if (!raid) {
        endWithPage(town, page);
        return;
    }
    playShow(town, {.page = page,
                    .actor = actorOf(*raid),
                    .animation = leavingOf(*raid, cleared),
                    .from = troublemaker(*raid)});
}

void endFailedRaid()
{
    if (const int id = mynetdata->raid_failed_id; id > 0) {
        game_cont->raid_end();
        takeFailedRaid();
        endRaid(id, false);
    }
}
