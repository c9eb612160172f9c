#include "missions/mission_dialog.h"

#include "records/raid_records.h"
#include "scene/game_scene.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr float kShortcutStretch = 1.76f;

} // namespace

using Dialog = gameMissionDialog;

const MissionPage gameMissionDialog::kPages[] = {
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
    backToBoard();
    setRaidClearPanel(m_raidIndex);
}
