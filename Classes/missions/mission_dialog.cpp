/*
 * Maps the mission modes of the window to the pages shown for them: one table gives a mode its
 * layout, panel, title and the steps that fill it and answer its buttons. The constructor sets the
 * scene for its mode, and a mode that the table lacks gets its page from MissionPages. What a mode
 * leaves behind in mydata is settled in close(), before the base class closes the window. A raid
 * result either closes the window or leads on to the panel board of that raid.
 */
#include "missions/mission_dialog.h"

#include "records/scene_data.h"
#include "scene/game_scene.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr float kShortcutStretch = 1.76f;

} // namespace

using Dialog = gameMissionDialog;

// The lookup stops at the first entry whose mode matches, so a second entry for the same mode
// would never be reached. Steps left out of an entry keep the defaults of MissionPage.
const MissionPage gameMissionDialog::kPages[] = {
    {.mode = MISSION_ORDER, .layout = "missionOrder.csd", .fill = step<Dialog, &Dialog::openOrderWindow>},
    {.mode = MISSION_ORDER_OUTBREAK,
     .layout = kSceneLayout,
     .panel = "Mission_order_outbreak",
     .titleKey = "ls08505",
     .title = "生産ミッション発生！",
     .fill = step<Dialog, &Dialog::showOrdersBegin>,
     .decide = step<Dialog, &Dialog::leave>},
    {.mode = MISSION_ORDER_HELP,
     .layout = kSceneLayout,
     .panel = "Mission_order_friend",
     .titleKey = "ls08506",
     .title = "ミッション協力実行！",
     .fill = step<Dialog, &Dialog::showOrderHelp>,
     .decide = step<Dialog, &Dialog::helpWithOrder>,
     .cancel = true,
     .sound = SE_POP},
    {.mode = MISSION_ORDER_FRIEND,
     .layout = kSceneLayout,
     .panel = "Mission_order_friend",
     .titleKey = "ls08504",
     .title = "生産ミッション発生中！",
     .fill = step<Dialog, &Dialog::showFriendOrder>,
     .ok = step<Dialog, &Dialog::leave>,
     .sound = SE_POP},
    {.mode = MISSION_LIST, .layout = kRaidLayout, .fill = step<Dialog, &Dialog::openRaidWindow>},
    {.mode = MISSION_PANEL_REWARD,
     .layout = kDialogLayout,
     .panel = "Mission_reward",
     .titleKey = "ls00233",
     .title = "レイドミッション報酬！",
     .fill = step<Dialog, &Dialog::showPanelReward>,
     .decide = step<Dialog, &Dialog::rewardSeen>,
     .cross = false,
     .sound = SE_FANFARE},
    {.mode = MISSION_BOARD_COMPLETE,
     .layout = kDialogLayout,
     .panel = "Mission_reward",
     .titleKey = "ls00237",
     .title = "パネルコンプリート報酬！",
     .fill = step<Dialog, &Dialog::showBoardReward>,
     .decide = step<Dialog, &Dialog::boardRewardSeen>,
     .cross = false,
     .sound = SE_FANFARE},
};

const MissionPage* gameMissionDialog::pageOf(int mode) const
{
    // MISSION_ORDER is found here, while MISSION_RAID_RESULT has no entry, so the search reaches
    // the end and the base class answers.
    const auto* page = std::ranges::find(kPages, mode, &MissionPage::mode);
    return page == std::end(kPages) ? MissionPages::pageOf(mode) : page;
}

gameMissionDialog::gameMissionDialog(int mode) : MissionPages(kShortcutStretch)
{
    setMissionScene(mode);
}

void gameMissionDialog::close()
{
    endLive();
    gameScene* town = gameScene::sharedGameScene();
    // isOpen() has to be asked before the base class closes the window; that way a repeated
    // close() doesn't reset the state again.
    if (m_mode == MISSION_ORDER_OUTBREAK && isOpen()) {
        mydata->order_start_state = 0; // it has been told
        if (town) {
            town->update_mission_button();
        }
    }
    MissionPages::close();
}

// After a raid that was cleared at home its panels open.
void gameMissionDialog::resultShown()
{
    const gameScene* town = gameScene::sharedGameScene();
    if (m_mode != MISSION_RAID_RESULT || m_raidOutcome != RAID_CLEARED || !town || town->isVisit()) {
        close();
        return;
    }
    setRaidClearPanel(m_raidIndex);
}
