// What the player sees when a request begins or is done.
#include "missions/older_window.h"
#include "missions/request_progress.h"
#include "net/connection.h"
#include "records/dialog_kinds.h"
#include "records/mission_modes.h"
#include "records/mission_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"

namespace {

// The constructor of gameMissionList adds one to this level, so a list built right after finds it
// at 0.
constexpr int kFirstLook = -1; // mission_window_level

// Null for an index outside the table, which the callers use as their range check. The pointer
// stays owned by master_mission.
MASTER_MISSION* missionAt(int index)
{
    return index >= 0 && index < int(master_mission.size()) ? master_mission[std::size_t(index)].get()
                                                            : nullptr;
}

void showRequest(gameScene& town, MissionMode mode, int index)
{
    town.add(gameMission::create(mode), Z_FRONT)->setMissionDetail(index);
}

} // namespace

void gameScene::setNormalMission(int index, bool openWindow)
{
    MASTER_MISSION* mission = missionAt(index);
    if (!mission) {
        return;
    }
    // Both branches only tell the player. The request starts below either way.
    if (openWindow) {
        showRequest(*this, MISSION_REQUEST, index);
    } else {
        auto dialog =
            gameDialog::create(DIALOG_CITIZEN_TALK, mission->citizen_name, mission->citizen_start_message,
                               "chara_" + std::to_string(mission->mission_citizen_id));
        dialog->buildObjectID(mission->mission_citizen_id);
        dialog->showOn(this, Z_FRONT);
    }
    // startMission lifts negative counts to 0, stamps the time and reports to the server.
    // removeOffer then takes away the balloon, so the citizen stops offering what was just
    // accepted.
    startMission(*mission);
    removeOffer(*this, *mission);
}

void gameScene::setClearMission(int index)
{
    if (missionAt(index)) {
        showRequest(*this, MISSION_REQUEST_CLEARED, index);
    }
}

// The visited friend has a raid: asks how it stands, the reply shows it.
void gameScene::setFriendRaid()
{
    // Set before the call, so that the kind of view is already in place when the reply comes.
    mynetdata->raid_view_kind = RAID_VIEW_OWN;
    game_cont->raid_count(shown_town.disp_user_id);
    mydata->mission_window_level = kFirstLook;
}

// The first time that the player does something, the guide explains it.
void gameScene::setOneMissionTenma(int mission_id)
{
    const int place = placeOfMission(mission_id);
    if (place < 0) {
        return;
    }
    MASTER_MISSION& mission = *master_mission[std::size_t(place)];
    // The sent progress doubles as the mark that the guide has spoken: 0 or less lets the dialog
    // through, and the 1 stored below stops the next call.
    if (mission.sent_progress_value > 0 || mission.status == MISSION_CLEARED) {
        return;
    }
    auto dialog = gameDialog::create(DIALOG_GUIDE_TALK, mission.mission_name, mission.citizen_start_message);
    // The dialog gets the place counted from 1, not the mission_id: the first entry of the table
    // gives 1.
    dialog->buildObjectID(place + 1);
    dialog->showOn(this, Z_TALK);
    mission.sent_progress_value = 1;
    game_cont->mission_progress(mission_id, 1, 0);
}
