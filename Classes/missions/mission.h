#pragma once

#include "missions/request_page.h"
#include "records/mission_modes.h"

// The notice of a request that begins or is done.
class gameMission : public RequestPage, public LiveInstance<gameMission>
{
public:
    // MISSION_REQUEST or MISSION_REQUEST_CLEARED; setMissionDetail then fills it.
    static engine::Ref<gameMission> create(int mode) { return engine::make<gameMission>(mode); }
    static gameMission* sharedGameMission() { return liveInstance(); }
    explicit gameMission(int mode);

    void update(float seconds) override;

protected:
    void confirm() override;
    bool obeysBackKey() const override { return m_mode < MISSION_REQUEST_CLEARED; }

private:
    void celebrate();
    void update_result();

    bool m_resultRunning = false;
    int m_resultFrame = 0;
};
