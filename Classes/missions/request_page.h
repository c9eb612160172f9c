#pragma once

#include "missions/mission_window.h"
#include "records/mission_modes.h"

struct MASTER_MISSION;

// One request: who asks, for what, and what there is for it. Base of both windows that show such a page.
class RequestPage : public MissionWindow
{
public:
    void setMissionDetail(int index); // place in master_mission
    void button_request_Action(engine::Widget* sender = nullptr);
    void button_shortcut_Action(engine::Widget* sender = nullptr); // to where the request can be done

protected:
    // The stretch is that of the shortcut button.
    RequestPage(int mode, float shortcutStretch);
    void setTitle(const char* key, const char* japanese) { setText("Text_title", key, japanese); }
    virtual void confirm(); // the page's own button

    int m_mode; // MissionMode

private:
    void popIn();
    void placeButtons(const MASTER_MISSION& mission);

    int m_missionId = -1;
    float m_shortcutStretch;
};

// Fills "Mission_normal" or "Mission_result".
void fillRequest(engine::Node& page, const MASTER_MISSION& mission, bool rewardDelivered);
