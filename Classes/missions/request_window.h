#pragma once

#include "missions/window_base.h"
#include "widgets/rows.h"

// The list of requests that run.
class gameMissionList : public MissionWindow, public LiveInstance<gameMissionList>
{
public:
    static engine::Ref<gameMissionList> create() { return engine::make<gameMissionList>(); }
    static gameMissionList* sharedGameMissionList() { return liveInstance(); }
    gameMissionList();

    void closeForShortcut(); // at once, so that the next window may open

private:
    void openDetail(int mission_id);

    RowList m_requests;
};
