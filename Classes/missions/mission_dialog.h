#pragma once

#include "missions/request_page.h"
#include "records/mission_modes.h"

// The mission window. So far it shows a request of the list.
class gameMissionDialog : public RequestPage, public LiveInstance<gameMissionDialog>
{
public:
    // Null for the pages that the game can't show yet.
    static engine::Ref<gameMissionDialog> create(int mode)
    {
        return mode == MISSION_REQUEST_DETAIL ? engine::make<gameMissionDialog>(mode)
                                              : engine::Ref<gameMissionDialog>{};
    }
    static gameMissionDialog* sharedGameMissionDialog() { return liveInstance(); }
    explicit gameMissionDialog(int mode);

    void setMissionRaidInfo(int) {}    // place in master_raid
    void setRaidClearPanel(int) {}     // opens the panels of that raid, -1: one for crystals
    void setRaidPanelForceOpen(int) {} // the panel page, on that panel
    void showOrderList(bool) {}
    void showOrderReward(bool) {}
};
