// The raid window: the raid that runs, the two panel boards, and what there is to win.
#include "engine/settings.h"
#include "missions/mission_dialog.h"
#include "missions/raid_texts.h"
#include "missions/raids.h"
#include "net/connection.h"
#include "records/localized_string.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr int kWebZ = 300;
constexpr float kWebInset = 20;
constexpr int kOpenRaids = 1; // shortcut_index

// In order of gameMissionDialog::Tab.
struct TabPage
{
    const char *button, *panel;
};
constexpr TabPage kTabs[] = {{"Button_raid", "Panel_raid_empty"},
                             {"Button_panel", "Panel_raid_Copy"},
                             {"Button_panel2", "Panel_raid_Copy"},
                             {"Button_reward_detail", "Panel_raid_brank"}};

std::string addressOf(const char* page)
{
    return engine::settings().getString("server_url") + searchWebSite(page) + "?lang=" + languageCode() +
           "&" + std::to_string(mynetdata->server_time); // never from a cache
}

} // namespace

void gameMissionDialog::openRaidWindow()
{
    show("Panel_normal", false);
    show("raid_present", false);
    const auto tab = [this](Tab tab, std::function<void()> open) {
        setButton(kTabs[tab].button, [this, open](engine::Widget*) {
            if (!m_panelsOpening && isOpen() && acceptTap()) {
                open();
            }
        });
    };
    tab(RaidTab, [this] { showRaid(); });
    tab(FirstBoard, [this] { showBoard(1); });
    tab(SecondBoard, [this] { showBoard(2); });
    tab(RewardTab, [this] { showRewards(); });
    wirePanels();
    if (mynetdata->shortcut_index == kOpenRaids) {
        mynetdata->shortcut_index = -1;
    }
    showRaid();
}

void gameMissionDialog::showTab(Tab tab)
{
    for (const TabPage& page : kTabs) {
        show(page.panel, false);
        if (auto* button = part<engine::Button>(page.button)) {
            button->setBright(&page != &kTabs[tab]);
        }
    }
    show("Panel_raid", false);
    show(kTabs[tab].panel, true);
    show("Text_empty", false);
    removeWebPage();
    mydata->mission_window_level = std::max(mydata->mission_window_level, 1);
}

void gameMissionDialog::showEmpty(const char* key, const char* japanese)
{
    setText("Text_empty", key, japanese);
    show("Text_empty", true);
}

// The server tells how the raid stands; its reply fills the page.
void gameMissionDialog::showRaid()
{
    showTab(RaidTab);
    setText("Title_text", "ls00226", "ミッション");
    gameScene* town = gameScene::sharedGameScene();
    if (town && m_raidIndex >= 0 && m_raidIndex < std::ssize(master_raid) &&
        master_raid[std::size_t(m_raidIndex)]->raid_status == RAID_RUNNING) {
        town->setIndicator(0);
        mynetdata->raid_view_kind = RAID_VIEW_OWN;
        game_cont->raid_count("");
    } else {
        showNoRaid();
    }
    playSound(SE_POP);
}

void gameMissionDialog::showNoRaid()
{
    if (m_mode == MISSION_LIST) {
        showEmpty("ls00245", "発生中のレイドミッションはありません。");
    }
}

void gameMissionDialog::showRunningRaid(const MASTER_RAID& raid)
{
    if (auto* page = part<engine::Node>("Panel_raid")) {
        fillRaidList(*page, raid);
        page->setVisible(true);
        show("Panel_raid_empty", false);
    }
}

// --- what there is to win: a page of the server ----------------------------------------------------

void gameMissionDialog::showRewards()
{
    showTab(RewardTab);
    setText("Title_text", "ls01995", "報酬説明");
    if (raidPeriod()) {
        showServerPage("Panel_raid_brank", "WV_RAID_MISSION_URL");
    } else {
        showEmpty("ls00245", "発生中のミッションはありません。");
    }
}

// In the place of that panel, until the next page.
void gameMissionDialog::showServerPage(const char* panel, const char* page)
{
    if (const auto* place = part<engine::Node>(panel)) {
        m_webPage = addWebPage(*m_root, *place, page);
    }
}

// The same page over a reward.
void gameMissionDialog::showRewardNotice()
{
    if (m_webPage || !acceptTap()) {
        return;
    }
    engine::Node* notice = add(loadNodeEX("noticeImportant.csd"), kWebZ);
    m_webPage = notice;
    setChildText(notice, "Title_text", localText("ls01995", "報酬説明"));
    if (const auto* place = notice->find<engine::Node>("Message_panel")) {
        addWebPage(*notice, *place, "WV_RAID_MISSION_URL");
    }
    if (auto* ok = notice->find<engine::Button>("Button_dialog_ok")) {
        wire(*ok, [this](engine::Widget*) {
            removeWebPage();
            playSound(SE_CANCEL);
        });
    }
    playSound(SE_POP);
}

engine::Node* gameMissionDialog::addWebPage(engine::Node& parent, const engine::Node& place, const char* page)
{
    auto web = engine::make<engine::WebView>();
    web->setAnchor(0.5f, 0.5f);
    web->setPosition(place.position());
    web->setSize({place.size().width - kWebInset, place.size().height - kWebInset});
    web->setFitsPage(true);
    web->onFailed = [](engine::WebView& view, const std::string&) { view.setVisible(false); };
    web->load(addressOf(page));
    return parent.add(web, kWebZ);
}

void gameMissionDialog::removeWebPage()
{
    if (m_webPage) {
        m_webPage->removeFromParent();
    }
}
