// The panel boards: cards that raids or crystals turn over, one after the other.
#include "engine/actions.h"
#include "missions/panel_rewards.h"
#include "missions/raid_window.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/panel_records.h"
#include "records/raid_records.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_dialog.h"
#include "scene/nodes.h"
#include "town/raids.h"
#include "widgets/layout_helpers.h"

#include <algorithm>

namespace {

// A card fades for longer than the gap between two turns, so the next one starts to go while the
// last is still fading.
constexpr float kTurnSeconds = 0.5f, kFadeSeconds = 0.8f;
constexpr float kWholeSize = 100; // of master_raid_panel
constexpr const char *kShadow = "xxchild_Panel_shadow", *kRun = "panels";
constexpr const char* kDecorations[] = {"xxchild_Panel_49_Copy_Copy", kShadow, "xxnot_Sprite_item",
                                        "Text_message_Copy"};

// Places count from 0 here, while showBoard counts boards from 1. Null stands for a place the
// player has no board for.
const UserPanelData* boardAt(std::size_t place)
{
    const auto& boards = mynetdata->user_panel_data;
    return place < boards.size() ? boards[place].get() : nullptr;
}

// raid_panel_index counts the cards already turned and is also the next position in panel_order.
// It belongs to the board in play, so the answer means nothing for another board.
bool isFull(const UserPanelData& board)
{
    return mynetdata->raid_panel_index >= std::ssize(board.panel_order);
}

// Cards are numbered from 1 and flags from 0: card 5 is read from flags[4]. A number out of range
// counts as not turned.
bool isTurned(int panel)
{
    const auto& flags = mynetdata->raid_panel_flags;
    return panel >= 1 && panel <= std::ssize(flags) && flags[std::size_t(panel - 1)] != 0;
}

void setTurned(int panel)
{
    auto& flags = mynetdata->raid_panel_flags;
    if (panel >= 1 && panel <= std::ssize(flags)) {
        flags[std::size_t(panel - 1)] = 1;
    }
}

} // namespace

void RaidWindow::wirePanels()
{
    engine::Node* page = part<engine::Node>("Panel_raid_Copy");
    for (int panel = 1; page && panel <= m_look.cards; ++panel) {
        if (auto* card = dynamic_cast<engine::Button*>(cardOf(*page, panel))) {
            wire(*card, [this, panel](engine::Widget*) { choosePanel(panel); });
        }
    }
    if (page) {
        setChildText(page, "Text_message_Copy",
                     localText("ls10190", "レイドミッションを達成してカードをめくろう！"));
    }
}

// A number beyond the cards of this look gives null, so callers test the result instead of the
// number.
engine::Node* RaidWindow::cardOf(const engine::Node& page, int panel) const
{
    const bool known = panel >= 1 && panel <= m_look.cards; // the order comes from outside
    return known ? page.child(m_look.card + std::to_string(panel)) : nullptr;
}

// Place 1 or 2 asks for that board, 0 for the one in play. Without a second tab the argument is
// ignored and the board in play is shown.
void RaidWindow::showBoard(int place)
{
    const UserPanelData* inPlay = mynetdata->getChallengingPanelData();
    const bool both = hasTab(SecondBoard); // else only the one in play can be seen
    if (place == 0 || !both) {
        // inPlay is tested first because boardAt(1) is null for a player with one board; two nulls
        // would otherwise compare equal and select board 2.
        place = inPlay && inPlay == boardAt(1) ? 2 : 1;
    }
    showTab(place == 2 && both ? SecondBoard : FirstBoard);
    setText("Title_text",
            localText("ls03146", "ミッションパネル") + (both ? std::to_string(place) : std::string()));
    const UserPanelData* board = boardAt(std::size_t(place - 1));
    // While cards are turning, the board stays in view even after the raid period has ended. That
    // is why setRaidClearPanel sets m_panelsOpening before it calls showBoard.
    if (!inPlay || (!raidPeriod() && !m_panelsOpening)) {
        showEmpty("ls00245", "発生中のミッションはありません。");
        board = nullptr;
    } else if (place == 2 && board != inPlay) {
        showEmpty("ls01985", "ミッションパネル1をコンプリートすると\nミッションパネル2に挑戦できます。");
        board = nullptr;
    }
    if (engine::Node* page = part<engine::Node>("Panel_raid_Copy")) {
        drawPanels(*page, board);
    }
    playSound(SE_POP);
}

// Null draws none. A board that is no longer in play is complete.
void RaidWindow::drawPanels(engine::Node& page, const UserPanelData* board)
{
    // The index and flags describe only the board in play. Any other board that gets this far is
    // drawn as complete, without looking at them.
    const bool done = board && (board != mynetdata->getChallengingPanelData() || isFull(*board));
    for (int panel = 1; panel <= m_look.cards; ++panel) {
        if (engine::Node* card = cardOf(page, panel)) {
            // The same card nodes serve both boards, and openNextPanel leaves a turned card faded
            // out. Its fade is stopped and its opacity restored so that it can be seen on the next
            // board.
            card->stopActions();
            card->setOpacity(255);
            // A card lies on the picture only if the board's panel_order contains it and it has
            // not been turned. A complete board shows none, which leaves the whole picture open.
            card->setVisible(board && !done && !isTurned(panel) &&
                             std::ranges::count(board->panel_order, panel) > 0);
        }
    }
    for (const char* name : kDecorations) {
        showNodes({page.child(name)}, board != nullptr);
    }
    showNodes({page.child("xxnot_icon_stamp_1")}, done);
    if (engine::Node* shadow = page.child(kShadow)) {
        // rewardSeen may have faded the shadow out, so its opacity is set again for the board now
        // drawn.
        shadow->stopActions();
        shadow->setOpacity(done ? 0 : 255);
    }
    auto* picture = page.find<engine::Sprite>("xxnot_Sprite_item");
    const picojson::value* prize =
        board ? findMasterRow("master_raid_panel", "board_id", board->board_id) : nullptr;
    if (picture && prize) {
        showPrize(*picture, *prize, kWholeSize);
    }
}

// --- a card for crystals ---------------------------------------------------------------------------

void RaidWindow::choosePanel(int panel)
{
    const UserPanelData* board = mynetdata->getChallengingPanelData();
    if (m_panelsOpening || !board || !isOpen()) {
        return;
    }
    auto question = gameDialog::create(
        DIALOG_PANEL_CRYSTALS, localText("ls01982", "ミッションパネルの開放"),
        formatText(localText("ls01980",
                             "クリスタルを%d個消費して\nこのパネルをオープンします。\nよろしいですか？\n"),
                   board->consume_cristal),
        localText("ls01983", "現在、招集ミッションが発生している場合は\nクリア扱いとなります。"));
    // The dialog is given the card counted from 0, so card 5 is passed as 4, along with the price
    // that the question has just named.
    question->set_raidpanelopen(board->board_id, panel - 1, board->consume_cristal);
    question->showOn(this, Z_FRONT);
}

// --- cards turn over -------------------------------------------------------------------------------

void RaidWindow::setRaidClearPanel(int raid)
{
    if (m_mode != MISSION_LIST) {
        setMissionScene(MISSION_LIST);
    }
    setPanelsOpening(true); // also after the period of raids
    showBoard();
    // An index outside master_raid still turns one card.
    openPanels(raid >= 0 && raid < std::ssize(master_raid) ? master_raid[std::size_t(raid)]->open_panel_count
                                                           : 1);
}

// Begins a run: openNextPanel turns the cards one by one, then showNextReward goes through their
// rewards. The close button stays disabled until the run ends.
void RaidWindow::openPanels(int count)
{
    setPanelsOpening(true);
    m_panelsLeft = count;
    m_panelsOpened = m_panelsCarried = 0;
    // Must be read before the first card turns, since openNextPanel moves raid_panel_index on. It
    // marks the first card of this run, so that showPanelReward can find the rewards in the same
    // order.
    m_rewardIndex = mynetdata->raid_panel_index;
    openNextPanel();
}

// Turns one card and calls itself again after half a second, until the count is used up or the
// board is full. Board and page are looked up afresh each time rather than kept across the wait.
void RaidWindow::openNextPanel()
{
    const UserPanelData* board = mynetdata->getChallengingPanelData();
    engine::Node* page = part<engine::Node>("Panel_raid_Copy");
    if (m_panelsLeft > 0 && board && page && !isFull(*board)) {
        // The index moves on and the flag is set before the fade starts, so a redraw in the
        // meantime already leaves this card out.
        const int panel = board->panel_order[std::size_t(mynetdata->raid_panel_index++)];
        setTurned(panel);
        if (engine::Node* card = cardOf(*page, panel)) {
            card->run(engine::fadeOut(kFadeSeconds));
        }
        --m_panelsLeft;
        ++m_panelsOpened;
        playSound(SE_POP);
        once(kTurnSeconds, kRun, [this] { openNextPanel(); });
        return;
    }
    // From here m_panelsLeft counts rewards to show instead of cards to turn. With 3 to open and 2
    // cards left on the board, 1 is carried over to the next board and 2 rewards follow.
    m_panelsCarried = m_panelsLeft;
    m_panelsLeft = m_panelsOpened;
    once(kTurnSeconds, kRun, [this] { showNextReward(); });
}

// Meanwhile the window keeps what it shows.
void RaidWindow::setPanelsOpening(bool opening)
{
    m_panelsOpening = opening;
    if (auto* close = part<engine::Button>("Button_close")) {
        close->setEnabled(!opening);
        close->setBright(!opening);
    }
}
