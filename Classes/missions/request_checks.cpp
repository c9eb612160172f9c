// The requests' step of the town's frame: what has become available, lapsed or done.
#include "missions/raid_show.h"
#include "missions/request_progress.h"
#include "net/connection.h"
#include "records/effect_records.h"
#include "records/lessons.h"
#include "records/mission_records.h"
#include "records/order_records.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"

namespace {

constexpr int kCheckFrames = 30, kOfferChecks = 300;
constexpr int kStartShown = 130; // frame_step above which the start's notices go on

bool checksMissions(const gameScene& town)
{
    // One that was handed in to its citizen doesn't wait for the next round.
    const bool due = mydata->frame_step % kCheckFrames == 0 ||
                     (mynetdata->mission_request && !isQueued("mission_progress"));
    return !town.isVisit() && due && mydata->scene_mode >= SCENE_PLAY &&
           mydata->scene_mode <= SCENE_BUILD_PLACE && town.isFreeOf(BLOCK_WINDOW | BLOCK_DIALOG) &&
           lvup_mission_list.empty() && !all_harvest.active && !mydata->raid_starting &&
           mydata->raid_start_id == -1;
}

// Nobody has answered: the citizen goes on and asks again some other time.
void withdrawOffer(const gameScene& town, MASTER_MISSION& mission)
{
    mission.offer_ticks = 0;
    mission.status = MISSION_AVAILABLE;
    removeOffer(town, mission);
    int index = 0;
    if (const int tag = searchPeopleTag(mission.mission_citizen_id, index)) {
        setPeopleState(tag, PEOPLE_WALK);
    }
}

void checkMissions(gameScene& town)
{
    for (int i = 0; i < int(master_mission.size()) && !isDialogOpen(); ++i) {
        MASTER_MISSION& mission = *master_mission[std::size_t(i)];
        if (town.checkMissionStartCondition(i)) {
            mission.status = MISSION_AVAILABLE;
        }
        if (mission.status == MISSION_OFFERED && ++mission.offer_ticks > kOfferChecks) {
            withdrawOffer(town, mission);
        }
        if (mission.status == MISSION_REACHED && mydata->mission_clear_on == 0 &&
            !isQueued("mission_progress")) {
            clearMission(town, i);
        }
    }
}

} // namespace

void gameScene::update_mission()
{
    if (!tutorialDone() || isSwiping()) {
        return;
    }
    if (checksMissions(*this)) {
        checkMissions(*this);
    }
    runRaid(*this);
    if (mydata->login_bonus_open == 0 && mydata->frame_step > kStartShown &&
        mydata->scene_mode == SCENE_PLAY && !isDialogOpen()) {
        StartStep& start = mynetdata->popup_check;
        if (start == START_REQUESTS || start == START_MODE_MAX) {
            endFailedRaid();
        }
        const auto& orders = mynetdata->user_order_mission;
        // One may have been completed just before the end of the last play.
        if (start == START_REQUESTS && orders && orders->isOrderMissionEventEnable()) {
            game_cont->order_mission_get();
        }
        start = start == START_REQUESTS ? START_BANNER : start;
    }
}
