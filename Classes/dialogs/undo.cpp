// What a dialog puts back in the town when it is left without OK.
#include "dialogs/kinds.h"
#include "editor/edit.h"
#include "missions/raids_and_orders.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/mission_modes.h"
#include "records/people_object.h"
#include "records/scene_data.h"
#include "scene/game_scene.h"
#include "town/event_characters.h"
#include "town/town_index.h"

#include <algorithm>

namespace {

constexpr int kSecondPanel = 2;

void walkOn(std::initializer_list<int> states)
{
    for (const auto& person : people_objects) {
        if (std::find(states.begin(), states.end(), person->state) != states.end()) {
            person->walkOn();
        }
    }
}

// Both fields go back together: no row is chosen any more, and the list's own mode returns. For
// the build list that mode is what lets gameScene::select_buildConfirm accept a tap again.
int backToList(SceneMode mode)
{
    mydata->list_index = -1;
    mydata->scene_mode = mode;
    return SE_CANCEL;
}

} // namespace

int backToBuildList(gameDialog&)
{
    return backToList(SCENE_BUILD_LIST);
}

int backToStorageList(gameDialog&)
{
    return backToList(SCENE_STORAGE_LIST);
}

// Does the same as backToStorageList, but for a caller that takes no sound, so the result is
// dropped.
void leaveStoredObject(gameDialog&)
{
    backToList(SCENE_STORAGE_LIST);
}

void deselectBuildings(gameDialog&)
{
    deselectAll();
}

int saveDesign(gameDialog&)
{
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->build_save(true);
    }
    return SE_CANCEL;
}

int releaseEventCharacters(gameDialog&)
{
    letEventCharacterGo();
    return SE_CANCEL;
}

int releaseRaidCharacters(gameDialog&)
{
    walkOn({PEOPLE_RAID_TAPPED, PEOPLE_RAID_DIALOG, PEOPLE_RAID_FLY});
    return SE_CANCEL;
}

int releaseSiteWorkers(gameDialog&)
{
    // For each of the two states only the first person found is paused, unlike walkOn above, which
    // goes through everybody. A state that nobody has is passed over.
    for (int state : {PEOPLE_WORKER_DIALOG, PEOPLE_HELPER_DIALOG}) {
        auto worker = std::find_if(people_objects.begin(), people_objects.end(),
                                   [state](const auto& person) { return person->state == state; });
        if (worker != people_objects.end()) {
            (*worker)->state = PEOPLE_PAUSE;
        }
    }
    return SE_CANCEL;
}

int undoCityhallLook(gameDialog& dialog)
{
    if (Build_Object* hall = gameDialog::selectedBuilding()) {
        // The dialog's m_buildObjectID holds the look to return to. It is written back while the
        // hall is still selected, since deselectAll below ends the selection it was found by, and
        // the town index is told because an object id has changed.
        hall->object_id = dialog.m_buildObjectID;
        townIndex().changed();
    }
    deselectAll();
    return SE_CANCEL;
}

int resumeStorageList(gameDialog&)
{
    // Only the confirming mode falls back to the list. If something else has changed the mode
    // meanwhile, it stays.
    if (mydata->scene_mode == SCENE_STORAGE_CONFIRM) {
        mydata->scene_mode = SCENE_STORAGE_LIST;
    }
    return SE_CANCEL;
}

int openPanelPage(gameDialog&)
{
    gameScene* town = gameScene::sharedGameScene();
    if (town && !gameMissionDialog::sharedGameMissionDialog()) { // the town itself has told it
        town->openOver(gameMissionDialog::create(MISSION_LIST), Z_WINDOW);
    }
    // Asked for again rather than kept from the test above, so that a window opened just now is
    // found as well as one that was already there.
    if (gameMissionDialog* window = gameMissionDialog::sharedGameMissionDialog()) {
        window->setRaidPanelForceOpen(kSecondPanel);
    }
    return SE_DECIDE;
}

int openOrderPage(gameDialog& dialog)
{
    const bool rewards = dialog.m_type == DIALOG_ORDERS_COMPLETE;
    gameScene* town = gameScene::sharedGameScene();
    gameMissionDialog* window = gameMissionDialog::sharedGameMissionDialog();
    // The shared window may be showing another page. One without the order layout is closed, and
    // the pointer is cleared so that the branch below opens a new window instead of using the
    // closed one.
    if (window && !window->find<engine::Node>("missionOrder.csd")) {
        window->close(); // the raids' one
        town->removeChildLayer();
        window = nullptr;
    }
    if (window) {
        rewards ? window->showOrderReward(true) : window->showOrderList(true);
    } else if (town) {
        // An open window is told its page directly; for a new one the page is stored before the
        // window is created.
        gameMissionDialog::last_show_order = rewards ? ORDER_PAGE_REWARD : ORDER_PAGE_LIST;
        town->openOver(gameMissionDialog::create(MISSION_ORDER), Z_WINDOW);
    }
    return SE_DECIDE;
}
