// The windows with tabs: the raid that runs, and pages of the server.
#include "missions/raid_window.h"

#include "engine/settings.h"
#include "engine/web_view.h"
#include "missions/older_window.h"
#include "missions/raid_texts.h"
#include "missions/raids_and_orders.h"
#include "net/connection.h"
#include "records/localized_string.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "town/raids.h"
#include "widgets/heights.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

// Runs the mission windows that have tabs: it switches between them, shows the running raid, and
// lays web pages over the window. MISSION_LIST as the mode means that the tabs are in front, and
// other code finds such a window through withTabsOpen. Choosing the raid's tab only asks the
// server; showRunningRaid fills the page later. m_webPage stands for the one web page or notice on
// show, and each change of tab removes it.
constexpr float kWebInset = 20;

std::string addressOf(const char* page)
{
    return engine::settings().getString("server_url") + searchWebSite(page) + "?lang=" + languageCode() +
           "&" + std::to_string(mynetdata->server_time); // never from a cache
}

} // namespace

// Both entries use the same panel and differ in title and in the steps that fill and leave it.
const MissionPage RaidWindow::kPages[] = {
    {.mode = MISSION_PANEL_REWARD,
     .layout = kDialogLayout,
     .panel = "Mission_reward",
     .titleKey = "ls00233",
     .title = "レイドミッション報酬！",
     .fill = step<RaidWindow, &RaidWindow::showPanelReward>,
     .decide = step<RaidWindow, &RaidWindow::rewardSeen>,
     .cross = false,
     .sound = SE_FANFARE},
    {.mode = MISSION_BOARD_COMPLETE,
     .layout = kDialogLayout,
     .panel = "Mission_reward",
     .titleKey = "ls00237",
     .title = "パネルコンプリート報酬！",
     .fill = step<RaidWindow, &RaidWindow::showBoardReward>,
     .decide = step<RaidWindow, &RaidWindow::boardRewardSeen>,
     .cross = false,
     .sound = SE_FANFARE},
};

const MissionPage* RaidWindow::pageOf(MissionMode mode) const
{
    // The window's own table is searched first, so an entry here takes precedence over one of
    // MissionPages for the same mode.
    const MissionPage* page = pageIn(kPages, mode);
    return page ? page : MissionPages::pageOf(mode);
}

RaidWindow* RaidWindow::withTabsOpen()
{
    // The casts aren't checked at run time: both shared windows have to be RaidWindows. A missing
    // one stays null and is passed over, and the dialog is asked before the scene.
    for (RaidWindow* window : {static_cast<RaidWindow*>(gameMissionDialog::sharedGameMissionDialog()),
                               static_cast<RaidWindow*>(gameMission::sharedGameMission())}) {
        if (window && window->m_mode == MISSION_LIST) {
            return window;
        }
    }
    return nullptr;
}

// After a raid that was cleared at home its panels open.
void RaidWindow::resultShown()
{
    const gameScene* town = gameScene::sharedGameScene();
    // Only a raid cleared at home goes on to the panels; a failed one, or one seen on a visit,
    // ends with the window closing.
    if (m_mode != MISSION_RAID_RESULT || m_raidOutcome != RAID_CLEARED || !town || town->isVisit()) {
        close();
        return;
    }
    setRaidClearPanel(m_raidIndex);
}

// --- tabs ------------------------------------------------------------------------------------------

void RaidWindow::wireTabs()
{
    for (const MissionTab& tab : m_look.tabs) {
        // show is copied into the handler, which runs long after the loop. Taps are ignored while
        // panels are opening, so the tab can't change under them.
        setButton(tab.button, [this, show = tab.show](engine::Widget*) {
            if (!m_panelsOpening && isOpen()) {
                show(*this);
            }
        });
    }
    wirePanels();
}

bool RaidWindow::hasTab(Tab tab) const
{
    return std::ranges::find(m_look.tabs, int(tab), &MissionTab::tab) != m_look.tabs.end();
}

void RaidWindow::showTab(Tab tab)
{
    // Everything is hidden before anything is shown. In a single pass a later tab with the same
    // panel would hide it again. The button of the chosen tab is the dimmed one.
    for (const MissionTab& each : m_look.tabs) {
        show(each.panel, false);
        if (auto* button = part<engine::Button>(each.button)) {
            button->setBright(each.tab != tab);
        }
    }
    for (const MissionTab& each : m_look.tabs) { // two may share a panel
        if (each.tab == tab) {
            show(each.panel, true);
        }
    }
    show("Panel_raid", false);
    show("Text_empty", false);
    removeWebPage();
    // This raises the level to at least 1 and leaves a higher one as it is.
    mydata->mission_window_level = std::max(mydata->mission_window_level, 1);
}

void RaidWindow::showEmpty(const char* key, const char* japanese)
{
    setText("Text_empty", key, japanese);
    show("Text_empty", true);
}

void RaidWindow::showTabsBehind()
{
    if (engine::Node* tabs = child(m_look.layout)) {
        tabs->setVisible(true);
    }
}

void RaidWindow::backToTabs()
{
    for (const char* layout : {kSceneLayout, kDialogLayout}) {
        if (engine::Node* page = child(layout)) {
            page->removeFromParent(); // the next one begins anew
        }
    }
    endCelebration();
    // From here on withTabsOpen finds this window again, and setMissionRaidInfo fills the list
    // instead of a page.
    m_mode = MISSION_LIST;
    showLayout(m_look.layout);
}

// --- the raid that runs ----------------------------------------------------------------------------

// The server tells how the raid stands; its reply fills the page.
void RaidWindow::showRaid()
{
    showTab(RaidTab);
    setText("Title_text", "ls00226", "ミッション");
    gameScene* town = gameScene::sharedGameScene();
    const MASTER_RAID* raid = raidAt(m_raidIndex);
    if (town && raid && raid->raid_status == RAID_RUNNING) {
        town->setIndicator(0);
        // The kind of view is set before the request, so it already holds when the reply comes;
        // setStamina reads it too.
        mynetdata->raid_view_kind = RAID_VIEW_OWN;
        game_cont->raid_count("");
    } else {
        // Without a town, a raid or the running state no request is sent, since no reply could
        // fill the page.
        showNoRaid();
    }
    playSound(SE_POP);
}

void RaidWindow::showNoRaid()
{
    showEmpty("ls00245", "発生中のレイドミッションはありません。");
}

void RaidWindow::showRunningRaid(const MASTER_RAID& raid)
{
    if (auto* page = part<engine::Node>("Panel_raid")) {
        fillRaidList(*page, raid, m_look.rareFrom);
        showHelpers(*page, raid);
        // showTab has hidden this panel, so it appears only once it is filled and never with the
        // texts of an earlier raid.
        page->setVisible(true);
        show("Panel_raid_empty", false);
    }
}

// --- pages of the server ---------------------------------------------------------------------------

// Until the next page.
void RaidWindow::showServerPage(const char* panel, const char* page)
{
    if (const auto* place = part<engine::Node>(panel)) {
        m_webPage = addWebPage(*m_root, *place, page);
    }
}

void RaidWindow::showWebNotice(const char* page, const std::string& title)
{
    // A page that is already open wins: the new notice is dropped, not queued.
    if (m_webPage) {
        return;
    }
    m_webNotice.open();
    engine::Node* notice = add(loadNodeEX("noticeImportant.csd"), Z_OUTCOME);
    // The whole notice is kept here, not the web view inside it, so removeWebPage takes both away
    // at once.
    m_webPage = notice;
    setChildText(notice, "Title_text", title);
    if (const auto* place = notice->find<engine::Node>("Message_panel")) {
        addWebPage(*notice, *place, page);
    }
    if (auto* ok = notice->find<engine::Button>("Button_dialog_ok")) {
        wire(*ok, [this](engine::Widget*) {
            removeWebPage();
            playSound(SE_CANCEL);
        });
    }
    playSound(SE_POP);
}

engine::Node* RaidWindow::addWebPage(engine::Node& parent, const engine::Node& place, const char* page)
{
    auto web = engine::make<engine::WebView>();
    web->setAnchor(0.5f, 0.5f);
    web->setPosition(place.position());
    // The inset is for both sides together: a place of 600 by 400 gets a view of 580 by 380.
    web->setSize({place.size().width - kWebInset, place.size().height - kWebInset});
    // A page that fails to load is hidden, so the window behind it shows instead of an error.
    web->onFailed = [](engine::WebView& view, const std::string&) { view.setVisible(false); };
    web->load(addressOf(page));
    return parent.add(web, Z_OUTCOME);
}

void RaidWindow::removeWebPage()
{
    // This happens even without a page on show, so showTab can call the method on every change of
    // tab.
    m_webNotice.close();
    if (m_webPage) {
        m_webPage->removeFromParent();
    }
}
