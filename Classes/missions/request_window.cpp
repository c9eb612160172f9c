/*
 * Lists the running requests and opens the details of one. The constructor loads the window, hides
 * the parts it doesn't use and has listRequests fill the rows, whose buttons call openDetail with
 * a mission_id. The detail window's shortcut calls closeForShortcut, which also clears the town's
 * child layer.
 */
#include "missions/request_window.h"

#include "missions/raids_and_orders.h"
#include "missions/request_list.h"
#include "missions/request_progress.h"
#include "records/mission_modes.h"
#include "records/scene_data.h"
#include "scene/game_scene.h"
#include "widgets/heights.h"

namespace {

constexpr const char* kNotHere[] = {
    "Panel_raid",    "Panel_raid_Copy", "Panel_raid_empty", "raid_present",
    "Button_normal", "Button_raid",     "Button_panel"}; // of the older mission window

constexpr RowList::Frame kRequestFrame{.place = {400, 230}, .size = {660, 280}, .gap = 10, .z = 10};

} // namespace

gameMissionList::gameMissionList()
{
    load("missionList.csd");
    setButton("Button_close", &gameMissionList::button_close_Action);
    for (const char* name : kNotHere) {
        show(name, false);
    }
    ++mydata->mission_window_level;
    listRequests(m_requests, *m_root, kRequestFrame, [this](int mission_id) { openDetail(mission_id); });
}

void gameMissionList::openDetail(int mission_id)
{
    // Looked up at the tap, as the row knows only the id while setMissionDetail wants the place in
    // the table.
    const int place = placeOfMission(mission_id);
    if (place < 0 || !isOpen()) {
        return;
    }
    auto detail = gameMissionDialog::create(MISSION_REQUEST_DETAIL);
    add(detail, Z_TALK);
    detail->setMissionDetail(place);
}

void gameMissionList::closeForShortcut()
{
    close();
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->removeChildLayer();
    }
}
