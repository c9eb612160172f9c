#include "missions/mission.h"

namespace {

constexpr float kShortcutStretch = 0.9f;

} // namespace

gameMission::gameMission(int mode) : MissionPages(kShortcutStretch)
{
    setMissionScene(mode);
}

void gameMission::close()
{
    endLive();
    MissionPages::close();
}
