// What a turned card and a complete board give; then the run goes on.
#include "missions/panel_rewards.h"

#include "engine/actions.h"
#include "missions/raid_window.h"
#include "missions/rewards.h"
#include "net/connection.h"
#include "records/actions.h"
#include "records/dialog_kinds.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/panel_records.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "scene/game_dialog.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float kButtonsApart = 150; // each from the middle
// The pictures here are drawn larger than on the board, where drawPanels divides by 100.
constexpr float kRewardSize = 160;   // of master_raid_panel
constexpr float kNextSeconds = 0.5f, kShadowGoes = 0.33f, kFadeSeconds = 0.8f, kPictureShown = 1.33f;
constexpr const char* kRun = "panels";

} // namespace

void showPrize(engine::Sprite& picture, const picojson::value& board, float wholeSize)
{
    setObjectPicture(picture, columnInt(board, "reward_object_id"), columnInt(board, "reward_object_lv"));
    // The row's size is relative to wholeSize: a size of 80 gives a scale of 0.8 for 100 and 0.5
    // for 160.
    picture.setScale(float(columnInt(board, "size")) / wholeSize);
}

// --- pages -----------------------------------------------------------------------------------------

engine::Node* RaidWindow::layOutReward()
{
    showTabsBehind();
    celebrate();
    const float middle = m_root->size().width / 2;
    auto* ok = part<engine::Node>("Button_decide");
    auto* about = part<engine::Node>("Button_decide_sub");
    // With a second button the two stand 150 to either side of the middle. Otherwise the first one
    // keeps its place.
    if (ok && about && hasTab(RewardTab)) { // the same can be read beside the reward
        about->setVisible(true);
        ok->setPosition(middle - kButtonsApart, ok->y());
        about->setPosition(middle + kButtonsApart, about->y());
        setButton("Button_decide_sub", [this](engine::Widget*) {
            showWebNotice("WV_RAID_MISSION_URL", localText("ls01995", "報酬説明"));
        });
    }
    return part<engine::Node>("Mission_reward");
}

void RaidWindow::showPanelReward()
{
    engine::Node* page = layOutReward();
    const auto& rewards = masterRows("master_raid_panel_detail");
    // panel_index is matched against the position in the order of turning, counted from 0, and not
    // against the number on the card.
    const auto reward = std::ranges::find_if(rewards, [this](const picojson::value& row) {
        return columnInt(row, "board_id") == mynetdata->raid_board_0 &&
               columnInt(row, "panel_index") == m_rewardIndex;
    });
    auto* picture = page ? page->find<engine::Sprite>("Sprite_get") : nullptr;
    if (!picture || reward == rewards.end()) {
        return;
    }
    // Moves on to the next card of the run, so each visit to this page shows the following reward.
    ++m_rewardIndex;
    const std::string name =
        showReward(*picture, {columnText(*reward, "reward_type"), columnInt(*reward, "reward_item_id"),
                              columnInt(*reward, "reward_volume")});
    setChildText(page, "Text_header", localText("ls00234", "レイドミッションクリアおめでとうございます！"));
    setChildText(page, "Text_body", received(name, "ls00235", "を受け取りました。"));
    setChildText(page, "Text_footer",
                 localText("ls01075", "受け取ったアイテムは、プレゼントBOXへ格納されました。"));
    game_cont->award_add(AWARD_REWARDS, 1);
    game_cont->notification_get_check();
}

void RaidWindow::showBoardReward()
{
    engine::Node* page = layOutReward();
    const picojson::value* board = findMasterRow("master_raid_panel", "board_id", mynetdata->raid_board_0);
    auto* picture = page ? page->find<engine::Sprite>("Sprite_get") : nullptr;
    if (!picture || !board) {
        return;
    }
    showPrize(*picture, *board, kRewardSize);
    const std::string name = columnLocalText(*board, "board_name");
    setChildText(page, "Text_header", localText("ls00238", "パネルコンプリートおめでとうございます！"));
    setChildText(page, "Text_body", received(name, "ls00239", "を受け取りました"));
    setChildText(page, "Text_footer", localText("ls02199", "受け取ったアイテムは、倉庫へ格納されました。"));
    game_cont->notification_get_check();
}

// --- what follows ----------------------------------------------------------------------------------

void RaidWindow::showNextReward()
{
    // The reward is counted off before its page opens, so rewardSeen finds only those still to
    // come. With none left the run ends, the close button works again and the board is drawn.
    if (m_panelsLeft > 0) {
        --m_panelsLeft;
        setMissionScene(MISSION_PANEL_REWARD);
        return;
    }
    setPanelsOpening(false);
    showBoard();
}

// Decides what follows a card's reward: the next reward, the end of the run, or the page for a
// complete board. The last comes only when all rewards of the run have been seen and the board is
// full.
int RaidWindow::rewardSeen()
{
    backToTabs();
    const UserPanelData* board = mynetdata->getChallengingPanelData();
    const bool full = board && mynetdata->raid_panel_index >= std::ssize(board->panel_order);
    if (m_panelsLeft > 0 || !full) {
        // With no reward left there is nothing to wait for, and showNextReward then closes the
        // run.
        once(m_panelsLeft > 0 ? kNextSeconds : 0, kRun, [this] { showNextReward(); });
        return SE_DECIDE;
    }
    // The whole picture can be seen for a moment.
    engine::Node* page = part<engine::Node>("Panel_raid_Copy");
    if (engine::Node* shadow = page ? page->child("xxchild_Panel_shadow") : nullptr) {
        shadow->run(engine::sequence({engine::delay(kShadowGoes), engine::fadeOut(kFadeSeconds)}));
    }
    // The page follows after 0.33 + 1.33 = 1.66 seconds. The shadow is gone after 0.33 + 0.8 =
    // 1.13, which leaves about half a second for the bare picture.
    once(kShadowGoes + kPictureShown, kRun, [this] { setMissionScene(MISSION_BOARD_COMPLETE); });
    return SE_DECIDE;
}

// Ends the run of the complete board and, if a second board is still open, makes that one current.
// Turns that did not fit on the first board are then used up there.
int RaidWindow::boardRewardSeen()
{
    connection().award_get(); // the whole player, and with him the prize in his storage
    backToTabs();
    setPanelsOpening(false);
    MyNetData& net = *mynetdata;
    const auto& boards = net.user_panel_data;
    // The switch is made only from the first board to an unfinished second one. In all other cases
    // a board is just shown, and index and flags stay as they are.
    if (boards.size() < 2 || boards[0]->board_id != net.raid_board_0 || boards[1]->is_complete != "false") {
        showBoard(boards.size() < 2 ? 1 : 2);
        return SE_DECIDE;
    }
    net.raid_board_0 = boards[1]->board_id;
    // Index and flags have to be reset together with the board id: left over from the first board,
    // they would make the second look full and its cards turned.
    net.raid_panel_index = 0;
    net.raid_panel_flags = {};
    // Taken out before openPanels runs, which sets the member to 0 itself. The local copy is also
    // what the notice below captures for later.
    const int carried = std::exchange(m_panelsCarried, 0);
    // With turns carried over the second board comes into view, since its cards are about to turn;
    // otherwise the first stays in front.
    showBoard(carried > 0 ? 2 : 1);
    // Without a second tab no notice is shown, so the carried turns start at once.
    if (!hasTab(SecondBoard)) {
        if (carried > 0) {
            openPanels(carried);
        }
        return SE_DECIDE;
    }
    auto notice = gameDialog::create(DIALOG_PANEL_OPENED, localText("ls01970", "ミッションパネル2開放!"),
                                     localText("ls01971", "ミッションパネル２\nがオープンされました。"));
    // What was left over opens there once the player has read it.
    notice->m_okCallback = notice->m_cancelCallback = [this, carried](engine::Widget*) {
        // Either way of closing the notice gets here, so cancelling does not lose the carried
        // turns.
        if (carried > 0) {
            openPanels(carried);
        }
        return false;
    };
    notice->showOn(this, Z_FRONT);
    return SE_DECIDE;
}
