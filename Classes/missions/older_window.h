#pragma once

#include "missions/raid_window.h"
#include "widgets/rows.h"

// The older mission window. A request begins and is done in it (request_handout.cpp); its tabs and its raids
// serve dialog kind 101 alone, which nothing raises.
class gameMission : public RaidWindow, public LiveInstance<gameMission>
{
public:
    static engine::Ref<gameMission> create(MissionMode mode) { return engine::make<gameMission>(mode); }
    static gameMission* sharedGameMission() { return liveInstance(); }
    explicit gameMission(MissionMode mode);
    void close() override;

    void button_cooperation_Action(engine::Widget* sender = nullptr); // the help counts for an award

protected:
    const MissionPage* pageOf(MissionMode mode) const override;
    void showTab(Tab tab) override;
    void showHelpers(engine::Node& page, const MASTER_RAID& raid) override;

private:
    static const MissionPage kPages[];
    static const MissionTab kTabs[];
    static const MissionLook kLook;

    void openTabs();
    void showRequests();
    void openRequest(int mission_id);
    int backToRequests();
    void showOnlyBoard();
    void showEventInformation();

    RowList m_requests;
};
