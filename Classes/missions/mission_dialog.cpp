#include "missions/mission_dialog.h"

namespace {

constexpr float kShortcutStretch = 1.76f;

} // namespace

gameMissionDialog::gameMissionDialog(int mode) : MissionPages(kShortcutStretch)
{
    setMissionScene(mode);
}

void gameMissionDialog::close()
{
    endLive();
    MissionPages::close();
}
