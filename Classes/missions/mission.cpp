/*
 * Runs the mission window's tabs on top of RaidWindow: the list of requests is its own, the boards
 * come from the base. Switching tabs removes the request list first and then lets the base do its
 * part. A tapped request leads to its detail page, and backToRequests returns to the tabs.
 */
#include "missions/mission.h"

{
    setMissionScene(mode);
}

void gameMission::close()
{
    endLive();
    RaidWindow::close();
}

// --- tabs ------------------------------------------------------------------------------------------

void gameMission::openTabs()
{
    wireTabs();
    setButton("raid_present", [this](engine::Widget*) { showEventInformation(); });
    if (mynetdata->shortcut_index == kOpenRaids) {
        // The shortcut is used up here, so the next opening starts with the requests again.
        mynetdata->shortcut_index = -1;
        showRaid();
    } else {
        showRequests();
    }
}

void gameMission::showTab(Tab tab)
{
    // The base's showTab is handed only the tab, so the request list is taken down here.
    m_requests.remove();
    RaidWindow::showTab(tab);
    // The button for event information appears on the first board alone, and only during a raid
    // period.
    show("raid_present", tab == FirstBoard && raidPeriod());
}

void gameMission::showRequests()
{
    showTab(RequestTab);
    listRequests(m_requests, *m_root, kRequestFrame, [this](int mission_id) { openRequest(mission_id); });
    playSound(SE_POP);
}

void gameMission::showOnlyBoard()
{
    showBoard();
}

void gameMission::openRequest(int mission_id)
{
    const int place = placeOfMission(mission_id);
    // A tap counts only while the list is showing in an open window; a request that is no longer
    // known is ignored.
    if (place >= 0 && m_mode == MISSION_LIST && isOpen()) {
        setMissionScene(MISSION_REQUEST_DETAIL);
        setMissionDetail(place);
    }
}

int gameMission::backToRequests()
{
    backToTabs();
    // The sound is returned for the caller to play, not played here.
    return SE_CANCEL;
}

void gameMission::showEventInformation()
{
    showWebNotice("WV_EVENT_URL", isEventOn() ? localText("ls00247", "月次イベント開催中！")
                                              : localText("ls01096", "レイドミッション発生中！"));
}

// --- a friend was helped ---------------------------------------------------------------------------

void gameMission::button_cooperation_Action(engine::Widget*)
{
    // The award is counted only from an open window, so a tap on one already closed adds nothing.
    if (isOpen()) {
        close();
        game_cont->award_add(AWARD_REWARDS, 1);
        playSound(SE_DECIDE);
    }
}
