/*
 * Shows production orders and raids as pages of one window, chosen by mode. A mode is looked up in
 * kPages and then in the base's table, and its row names the layout and the step that fills it.
 * For MISSION_LIST that step wires the raid tabs, after which a tab's own step swaps the content.
 * Closing on the outbreak page also ends the announcement state that the order replies set.
 */
#include "missions/raids_and_orders.h"

#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "town/raids.h"

using Dialog = gameMissionDialog;

// showBoard takes a place, which a pointer to the method can't carry, so the two board tabs bind 1
// and 2 in lambdas.
const MissionTab gameMissionDialog::kRaidTabs[] = {
    {RaidTab, "Button_raid", "Panel_raid_empty", step<Dialog, &Dialog::showRaid>},
    {FirstBoard, "Button_panel", "Panel_raid_Copy",
     [](MissionPages& window) { static_cast<Dialog&>(window).showBoard(1); }},
    {SecondBoard, "Button_panel2", "Panel_raid_Copy",
     [](MissionPages& window) { static_cast<Dialog&>(window).showBoard(2); }},
    {RewardTab, "Button_reward_detail", "Panel_raid_brank", step<Dialog, &Dialog::showRewards>},
};

const MissionLook gameMissionDialog::kLook{
    .layout = "missionRaid.csd", .tabs = kRaidTabs, .card = "xxnot_Button_", .cards = 6};

// The help and friend pages share one panel and differ in title, steps and buttons. kLook has to
// stay above, as its layout name is read while these rows are initialised.
const MissionPage gameMissionDialog::kPages[] = {
    {.mode = MISSION_ORDER, .layout = "missionOrder.csd", .fill = step<Dialog, &Dialog::openOrderWindow>},
    {.mode = MISSION_ORDER_OUTBREAK,
     .layout = kSceneLayout,
     .panel = "Mission_order_outbreak",
     .titleKey = "ls08505",
     .title = "生産ミッション発生！",
     .fill = step<Dialog, &Dialog::showOrdersBegin>,
     .decide = step<Dialog, &Dialog::leave>},
    {.mode = MISSION_ORDER_HELP,
     .layout = kSceneLayout,
     .panel = "Mission_order_friend",
     .titleKey = "ls08506",
     .title = "ミッション協力実行！",
     .fill = step<Dialog, &Dialog::showOrderHelp>,
     .decide = step<Dialog, &Dialog::helpWithOrder>,
     .cancel = true,
     .sound = SE_POP},
    {.mode = MISSION_ORDER_FRIEND,
     .layout = kSceneLayout,
     .panel = "Mission_order_friend",
     .titleKey = "ls08504",
     .title = "生産ミッション発生中！",
     .fill = step<Dialog, &Dialog::showFriendOrder>,
     .ok = step<Dialog, &Dialog::leave>,
     .sound = SE_POP},
    {.mode = MISSION_LIST, .layout = kLook.layout, .fill = step<Dialog, &Dialog::openRaidWindow>},
};

const MissionPage* gameMissionDialog::pageOf(MissionMode mode) const
{
    const MissionPage* page = pageIn(kPages, mode);
    return page ? page : RaidWindow::pageOf(mode);
}

gameMissionDialog::gameMissionDialog(MissionMode mode) : RaidWindow(kLook)
{
    setMissionScene(mode);
}

void gameMissionDialog::close()
{
    endLive();
    gameScene* town = gameScene::sharedGameScene();
    // Comes before the base closes, while isOpen can still hold. The state changes first, so that
    // the button is updated from the idle state.
    if (m_mode == MISSION_ORDER_OUTBREAK && isOpen()) {
        mydata->order_start_state = ORDER_START_IDLE; // it has been told
        if (town) {
            town->update_mission_button();
        }
    }
    RaidWindow::close();
}

// --- raids -----------------------------------------------------------------------------------------

void gameMissionDialog::openRaidWindow()
{
    show("Panel_normal", false);
    show("raid_present", false);
    wireTabs();
    // Uses the shortcut up, so that it doesn't count again at the next opening.
    if (mynetdata->shortcut_index == kOpenRaids) {
        mynetdata->shortcut_index = -1;
    }
    showRaid();
}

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

void gameMissionDialog::setRaidPanelForceOpen(int board)
{
    // Ignored on other pages, and while panels are opening, when the board must stay put.
    if (m_mode == MISSION_LIST && !m_panelsOpening) {
        showBoard(board);
    }
}
