// The pages of a raid in a mission window, and what their buttons do.
#include "engine/director.h"
#include "missions/raid_texts.h"
#include "missions/window_pages.h"
#include "net/connection.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "town/raids.h"
#include "widgets/layout_helpers.h"

#include <utility>

namespace {

// Fills the raid pages of a mission window and carries out their buttons: calling friends, asking
// before stamina is spent, and settling a raid that is over. setMissionRaidInfo chooses how to
// fill a page and keeps the raid's index in m_raidIndex, which the buttons later use to find the
// same raid. At the end showRaidResult sets m_raidOutcome, which decides texts, stamp and
// settlement. stampRaid then waits until the request to end the raid has left the queue before
// settleRaid changes the town.
constexpr float kClearedStamp = 0.5f, kFailedStamp = 0.6f;
constexpr float kAnswerPause = 0.1f; // between two looks for it

} // namespace

void MissionPages::setMissionRaidInfo(int index)
{
    const MASTER_RAID* raid = raidAt(index);
    const MissionPage* shown = pageOf(m_mode);
    // An unknown raid or mode leaves m_raidIndex alone, so the window goes on referring to the
    // raid it had before.
    if (!raid || !shown) {
        return;
    }
    m_raidIndex = index;
    engine::Node* panel = shown->panel ? part<engine::Node>(shown->panel) : nullptr;
    if (m_mode == MISSION_LIST) {
        showRunningRaid(*raid);
    } else if (panel && panel->name() == "Mission_raid_outbreak") {
        fillNotice(*panel, *raid);
        showHelpers(*panel, *raid);
    } else if (panel && panel->name() == "Mission_raid_detail") {
        fillRaidDetail(*panel, *raid, m_mode, m_look.rareFrom);
        showHelpers(*panel, *raid);
        if (auto* help = panel->find<engine::Button>("button_raid_help")) {
            wire(*help, [this](engine::Widget* sender) { button_raid_help_Action(sender); });
        }
        placeCallButton(*raid);
    }
}

void MissionPages::showHelpers(engine::Node& page, const MASTER_RAID& raid)
{
    // showCalled writes its heading into Text_effect, which on this panel already holds one of the
    // raid's captions.
    if (page.name() != "Mission_raid_outbreak") {
        showCalled(page, raid, m_mode);
    }
}

void MissionPages::fillNotice(engine::Node& page, const MASTER_RAID& raid)
{
    const bool result = m_mode == MISSION_RAID_RESULT, cleared = m_raidOutcome == RAID_CLEARED;
    if (m_mode == MISSION_RAID_OUTBREAK) {
        setChildText(&page, "Text_message", raid.raid_start_message);
    } else if (result) {
        setChildText(&page, "Text_message",
                     cleared ? raid.raid_success_end_message : raid.raid_failed_end_message);
    }
    // The reward for helpers is shown for a friend's raid and for a cleared result while visiting.
    // A result at home, or a failed one anywhere, shows the panels instead.
    const bool own = m_mode == MISSION_RAID_OUTBREAK || result;
    fillRaidNotice(page, raid, m_mode, !own || (cleared && gameScene::isVisiting()), m_look.rareFrom);
}

// Friends can be called once, while there is something left to do.
void MissionPages::placeCallButton(const MASTER_RAID& raid)
{
    auto* call = part<engine::Button>("Button_ok");
    auto* right = part<engine::Node>("Button_cancel");
    // A page that hides the button has no use for a call, so it stays hidden.
    if (!call || !call->visible()) {
        return;
    }
    call->setPictures("res/mission/btn_please_join.png", "res/mission/btn_please_join_on.png",
                      "res/mission/btn_with_black.png");
    const bool possible = raid.raid_called != 1 && raid.raid_step != 0 && !goalsReached(raid);
    call->setEnabled(possible);
    call->setBright(possible);
    // On the detail page a call that isn't possible disappears; elsewhere the button stays,
    // greyed, and takes the place of Button_cancel.
    if (m_mode == MISSION_RAID_DETAIL) {
        call->setVisible(possible);
    } else if (right) {
        call->setPosition(right->position());
    }
}

void MissionPages::showOwnRaid()
{
    setMissionRaidInfo(m_raidIndex);
}

void MissionPages::showFriendRaid()
{
    // The town knows its raid by id, while the pages work with an index. If the id isn't found,
    // the previous index stays in use.
    if (const MASTER_RAID* raid = raidById(shown_town.raid_mission)) {
        m_raidIndex = indexOf(*raid);
    }
    setMissionRaidInfo(m_raidIndex);
    auto* help = part<engine::Button>("Button_decide");
    if (help && m_mode == MISSION_RAID_FRIEND && mynetdata->raid_help_count > 0) {
        help->setBright(false); // given already
    }
}

void MissionPages::showCalledFriends()
{
    if (auto* page = part<engine::Node>("Mission_request")) {
        setChildText(page, "Text_norma_Copy_0_Copy_Copy",
                     localText("ls07018", "フレンドに協力を要請しました。"));
    }
}

// --- buttons ---------------------------------------------------------------------------------------

void MissionPages::button_raid_help_Action(engine::Widget*)
{
    gameDialog::create(DIALOG_NOTICE, localText("ls03142", "招集とはなんですか？"), localText("ls03143", ""))
        ->showOn(this, Z_FRONT);
}

// Without any the window makes way for a notice that leads to them.
bool MissionPages::hasFriends()
{
    if (ownTown().friend_count > 0) {
        return true;
    }
    // A false answer has side effects: the window is closed and the notice is up, so the caller
    // must not go on with its own step.
    close();
    showNotice(gameScene::sharedGameScene(), Z_TALK, noFriendsNotice());
    return false;
}

int MissionPages::callFriends()
{
    gameScene* town = gameScene::sharedGameScene();
    const MASTER_RAID* raid = raidAt(m_raidIndex);
    // A raid that has been called for already sends no second request.
    if (!raid || !town || raid->raid_called != 0) {
        return SE_DECIDE;
    }
    if (hasFriends()) {
        close();
        town->setIndicator(0);
        // raid_call() takes no argument, so the raid is noted here before the request is made.
        mydata->raid_call_index = m_raidIndex;
        game_cont->raid_call();
    }
    return SE_DECIDE;
}

// The stamina that it takes, or a notice that there isn't enough.
bool MissionPages::affordsRaid(int& stamina)
{
    const MASTER_RAID* raid = raidAt(m_raidIndex);
    // A visitor pays the helper's price, the owner the full one. The amount is written even when
    // the answer is false.
    stamina = !raid ? 0 : gameScene::isVisiting() ? raid->raid_stamina_help : raid->raid_stamina_self;
    const Short lack = shortOf({.stamina = stamina});
    if (raid && lack == Short::Nothing) {
        return true;
    }
    close();
    // Without a raid there is no price to explain, so the window closes with no notice.
    if (raid) {
        showNotice(gameScene::sharedGameScene(), Z_TALK, shortageNotice(lack));
    }
    return false;
}

void MissionPages::ask(DialogKind kind, const std::string& title, const std::string& message)
{
    auto question = gameDialog::create(kind, title, message);
    // The question takes the page's mode and the raid's index along in its object fields, so both
    // are still known when it is answered.
    question->buildObjectID(m_mode);
    question->buildObjectX(m_raidIndex);
    question->showOn(this, Z_FRONT);
}

int MissionPages::enterRaid()
{
    if (int stamina = 0; affordsRaid(stamina)) {
        ask(DIALOG_RAID_RUN, localText("ls01066", "レイドミッション実行"),
            formatText(localText("ls01065", "スタミナを%d消費します。\nよろしいですか？"), stamina));
    }
    return SE_DECIDE;
}

int MissionPages::helpFriend()
{
    if (int stamina = 0; affordsRaid(stamina)) {
        ask(DIALOG_RAID_HELP, localText("ls06037", "ミッション招集実行"),
            formatText(localText("ls03116", "フレンドの招集に協力します。\nよろしいですか？\n"
                                            "フレンド協力の場合はスタミナを消費しません。"),
                       stamina));
    }
    return SE_DECIDE;
}

// --- the end of a raid -----------------------------------------------------------------------------

void MissionPages::showRaidResult()
{
    MyNetData& net = *mynetdata;
    const bool failed = net.raid_failed_id > 0;
    // This has to be set before setMissionRaidInfo, because fillNotice picks the message and the
    // kind of reward by it.
    m_raidOutcome = failed ? RAID_FAILED : RAID_CLEARED;
    MASTER_RAID* raid = nullptr;
    if (failed) {
        setText("Text_title", "ls00231", "レイドミッション失敗");
        raid = takeFailedRaid();
    } else {
        // The flag is reset as it is read, so a second look finds no reward to show. A value other
        // than 1 gives no raid.
        raid = std::exchange(net.raid_reward_flg, 0) == 1 ? raidById(net.raid_id) : nullptr;
        if (raid) {
            // Both counts are raised to their goals, so a cleared raid counts as complete even if
            // the last helpers weren't recorded here.
            raid->raid_point = raid->clear_condition_count;
            raid->raid_point_rare = raid->clear_condition_count_rare;
        }
        if (!raid && gameScene::isVisiting()) {
            raid = raidById(shown_town.raid_mission);
        }
        celebrate();
    }
    // If no raid was found, the page falls back on the index the window already had.
    setMissionRaidInfo(raid ? indexOf(*raid) : m_raidIndex);
    playSound(failed ? SE_BOOING : SE_FANFARE);
    // Only the owner reports the end. A visitor sends nothing here.
    if (!gameScene::isVisiting()) {
        game_cont->raid_end();
    }
}

void MissionPages::resultRefused()
{
    // Only a cleared result closes; a failed one has no prizes to be refused and stays on screen.
    if (m_mode == MISSION_RAID_RESULT && m_raidOutcome == RAID_CLEARED) {
        close();
    }
}

// The prizes wait for the server: it may refuse the end.
int MissionPages::stampRaid()
{
    // While the request is queued nothing is stamped: the method sets a timer for itself and looks
    // again after 0.1 seconds, as often as needed.
    if (isQueued("raid_end")) {
        if (gameScene* town = gameScene::sharedGameScene()) {
            town->setIndicator(0);
        }
        once(kAnswerPause, "stamp", [this] { stampRaid(); });
        return SE_DECIDE;
    }
    stopTimer("stamp"); // a tap may come before it
    const bool cleared = m_raidOutcome == RAID_CLEARED;
    auto sprite =
        engine::make<engine::Sprite>(cleared ? "res/mission/icon_stamp.png" : "res/mission/icon_stamp02.png");
    sprite->setPosition(m_root->size().width / 2, m_root->size().height / 2);
    stamp(*m_root->add(sprite, 0, "stamp"), cleared ? kClearedStamp : kFailedStamp);
    settleRaid(cleared);
    return SE_DECIDE;
}

void MissionPages::settleRaid(bool cleared)
{
    gameScene* town = gameScene::sharedGameScene();
    // A cleared raid of the shown town is only taken off it, and its id is reset in the same step.
    // Any other end goes through endRaid.
    if (cleared && shown_town.raid_mission != 0) {
        if (const MASTER_RAID* raid = raidById(std::exchange(shown_town.raid_mission, 0))) {
            removeRaid(*raid);
        }
        game_cont->notification_get_check();
    } else {
        const MASTER_RAID* raid = raidAt(m_raidIndex);
        // If the index finds no raid, the id of the active one is used, so the raid is still
        // ended.
        endRaid(raid ? raid->raid_id : mynetdata->active_raid_id, cleared);
        if (raid && cleared && town) {
            const engine::Size visible = engine::director().visibleSize();
            // The effect starts in the middle of what the player sees. With camera_x 100, zoom 2
            // and a visible width of 960 that is 100 * 2 + 480 = 680.
            town->setEffectCentralPoint(0, 0, int(mydata->camera_x * mydata->zoom + visible.width / 2),
                                        int(mydata->camera_y * mydata->zoom + visible.height / 2),
                                        -raid->clear_cityhall_point);
        }
    }
    if (town) {
        town->update_mission_button();
    }
}
