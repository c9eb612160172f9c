// The dialogs of the missions' panels and raid pages.
#include "dialogs/kinds.h"
#include "missions/older_window.h"
#include "net/connection.h"
#include "records/mission_modes.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"

// Paid when the server has opened it.
int openPanelForCrystals(gameDialog& dialog)
{
    // Only tests whether the crystals suffice and takes none; a failed request therefore costs
    // nothing here.
    if (dialog.m_scene && dialog.affords({.crystals = mynetdata->raid_panel_cost})) {
        dialog.m_scene->setIndicator(0);
        game_cont->raid_panel_open(std::to_string(dialog.m_boardID), std::to_string(dialog.m_panelIndex),
                                   mynetdata->user_raid_id);
    }
    return SE_DECIDE;
}

int openRaidPage(gameDialog& dialog)
{
    if (dialog.m_scene) {
        auto window = gameMission::create(MissionMode(dialog.m_buildObjectID));
        dialog.m_scene->add(window, Z_TALK);
        // The raid's info is set only while a raid mission is there, and not for the plain list.
        if (shown_town.raid_mission != 0 && dialog.m_buildObjectID != MISSION_LIST) {
            window->setMissionRaidInfo(dialog.m_buildObjectX);
        }
    }
    return SE_DECIDE;
}
