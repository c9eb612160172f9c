#pragma once

#include "engine/node.h"
#include "shell/live_instance.h"

// The mission window.
class gameMissionDialog : public engine::Layer, public LiveInstance<gameMissionDialog>
{
public:
    static engine::Ref<gameMissionDialog> create(int) { return {}; }
    static gameMissionDialog* sharedGameMissionDialog() { return liveInstance(); }
    void setMissionRaidInfo(int) {}    // place in master_raid
    void setRaidClearPanel(int) {}     // opens the panels of that raid, -1: one for crystals
    void setRaidPanelForceOpen(int) {} // the panel page, on that panel
    void showOrderList(bool) {}
    void showOrderReward(bool) {}
};
