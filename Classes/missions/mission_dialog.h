#pragma once

#include "missions/mission_pages.h"

// The mission window: raids with their panels, production orders, a request of the list.
class gameMissionDialog : public MissionPages, public LiveInstance<gameMissionDialog>
{
public:
    static engine::Ref<gameMissionDialog> create(int mode) { return engine::make<gameMissionDialog>(mode); }
    static gameMissionDialog* sharedGameMissionDialog() { return liveInstance(); }
    explicit gameMissionDialog(int mode);
    void close() override;

    void setRaidClearPanel(int) {}     // opens the panels of that raid, -1: one for crystals
    void setRaidPanelForceOpen(int) {} // the panel page, on that panel
    void showOrderList(bool) {}
    void showOrderReward(bool) {}
};
