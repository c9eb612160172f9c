#include "missions/older_window.h"

#include "missions/request_list.h"
#include "missions/request_progress.h"
#include "net/connection.h"
#include "records/actions.h"
#include "records/event_records.h"
#include "records/localized_string.h"
#include "records/request_queues.h"
#include "records/server_time.h"
#include "records/session.h"
#include "town/raids.h"

#include <algorithm>
#include <utility>

namespace {

constexpr RowList::Frame kRequestFrame{.place = {400, 209}, .size = {660, 248}, .gap = 10, .z = 10};
constexpr int kOpenRaids = 1; // shortcut_index

bool isEventOn()
{
    return std::ranges::any_of(event_data, [](const auto& event) {
        return ServerTime::check_difftime(event->event_start_time, event->event_end_time) != -1;
    });
}

} // namespace

using Mission = gameMission;

const MissionTab gameMission::kTabs[] = {
    {RequestTab, "Button_normal", "Panel_normal", step<Mission, &Mission::showRequests>},
    {RaidTab, "Button_raid", "Panel_raid_empty", step<Mission, &Mission::showRaid>},
    {FirstBoard, "Button_panel", "Panel_raid_Copy", step<Mission, &Mission::showOnlyBoard>},
};

const MissionLook gameMission::kLook{.layout = "missionList.csd",
                                     .tabs = kTabs,
                                     .card = "xxnot_Sprite_",
                                     .cards = 16,
                                     .raids = {.rareFrom = 2, .oneCount = true}};

const MissionPage gameMission::kPages[] = {
    {.mode = MISSION_LIST, .layout = kLook.layout, .fill = step<Mission, &Mission::openTabs>},
    {.mode = MISSION_REQUEST_DETAIL,
     .layout = kSceneLayout,
     .panel = "Mission_normal",
     .titleKey = "ls00240",
     .title = "リクエスト詳細",
     .fill = step<Mission, &Mission::showTabsBehind>,
     .ok = step<Mission, &Mission::backToRequests>},
};

const MissionPage* gameMission::pageOf(MissionMode mode) const
{
    const MissionPage* page = pageIn(kPages, mode);
    return page ? page : RaidWindow::pageOf(mode);
}

gameMission::gameMission(MissionMode mode) : RaidWindow(kLook)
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
        mynetdata->shortcut_index = -1;
        showRaid();
    } else {
        showRequests();
    }
}

void gameMission::showTab(Tab tab)
{
    m_requests.remove();
    RaidWindow::showTab(tab);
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
    if (place >= 0 && m_mode == MISSION_LIST && isOpen()) {
        setMissionScene(MISSION_REQUEST_DETAIL);
        setMissionDetail(place);
    }
}

int gameMission::backToRequests()
{
    backToTabs();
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
    if (isOpen()) {
        close();
        game_cont->award_add(AWARD_REWARDS, 1);
        playSound(SE_DECIDE);
    }
}
