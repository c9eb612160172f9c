#pragma once

#include "missions/mission_window.h"

class ScrollBarView;
struct MASTER_MISSION;

// The list of requests that run, the latest first.
class gameMissionList : public MissionWindow, public LiveInstance<gameMissionList>
{
public:
    static engine::Ref<gameMissionList> create() { return engine::make<gameMissionList>(); }
    static gameMissionList* sharedGameMissionList() { return liveInstance(); }
    gameMissionList();

    void closeForShortcut(); // at once, so that the next window may open

private:
    void setMissionList();
    engine::Ref<engine::Node> makeRow(const MASTER_MISSION& mission);
    void openDetail(int mission_id);

    engine::ListView* m_listView = nullptr;
    ScrollBarView* m_scrollBar = nullptr;
};
