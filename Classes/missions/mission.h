#pragma once

#include "missions/mission_pages.h"

// The notice of a request that begins or is done.
class gameMission : public MissionPages, public LiveInstance<gameMission>
{
public:
    // MISSION_REQUEST or MISSION_REQUEST_CLEARED; setMissionDetail then fills it.
    static engine::Ref<gameMission> create(int mode) { return engine::make<gameMission>(mode); }
    static gameMission* sharedGameMission() { return liveInstance(); }
    explicit gameMission(int mode);

    void close() override;
};
