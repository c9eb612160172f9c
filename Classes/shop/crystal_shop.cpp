/*
 * Runs the crystal shop as one layer whose pages are shown and hidden by showPage, with m_state
 * naming the current one. Button handlers check m_state before they act, and the back key is
 * routed to the handler that leaves the current page. The amounts owned are written anew on each
 * update while the layer has children. Closing empties the layer but keeps it, so that its update
 * can go on driving the request queue; the next shop to be built removes it.
 */
#include "shop/crystal_shop.h"

#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/items.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "widgets/celebration.h"
#include "widgets/layout_helpers.h"
#include "widgets/scroll_bar.h"

#include <algorithm>
#include <cstdio>
#include <span>
#include <utility>

namespace {

constexpr int kSparkles = 26;
// Colour of each display slot: slot 0 fills the widget numbered 1, and so on.
constexpr int kPieceOrder[kPieceColors] = {ITEM_RED_PIECE, ITEM_YELLOW_PIECE, ITEM_GREEN_PIECE,
                                           ITEM_BLUE_PIECE, ITEM_PURPLE_PIECE};
constexpr int kMostPieces = 999, kMostInfo = 999'999;
constexpr int kOpensConversion = 0; // shortcut_index

// The last one closed; its empty layer goes when the next one comes.
engine::Weak<engine::Node> closedShop;

// Pads to three digits, so 7 becomes "007". The buffer has room for the longest int with its sign.
std::string pieces(int held)
{
    char digits[16];
    std::snprintf(digits, sizeof digits, "%03d", held);
    return digits;
}

std::string crystals(int count)
{
    return formatNumber(count, kMostInfo) + localText("ls00064", "個");
}

} // namespace

// Layouts are loaded before their parts are looked up, and the buttons and panels are in place
// before clystalUserInfo and showPage use them. Opening the conversion comes last, since it
// replaces the Top page set just before.
gameClystalShop::gameClystalShop()
{
    if (closedShop) {
        closedShop->removeFromParent();
    }
    load("clystalScene.csd");
    m_infoLayout = load("dialogClystalBuyInfo.csd");
    m_convertLayout = load("dialogClystalConvert.csd");
    m_piecesPanel = part<engine::Node>("Panel_clystalPieces");
    m_generatePanel = part<engine::Node>("Panel_clystalGenerate");
    m_arrowPanel = part<engine::Node>("Panel_arrow");
    m_confirmPanel = part<engine::Node>("Panel_buy_confirm");
    for (int i = 1; i <= kSparkles; ++i) {
        show("Sprite_" + std::to_string(i), false);
    }

    setButton("Button_close", &gameClystalShop::button_close_Action);
    listenBackKey([this] { goBack(); });
    m_topButtons = {setButton("Button_buy", &gameClystalShop::button_clystal_buy_Action),
                    setButton("Button_convert", &gameClystalShop::button_clystal_convert_Action),
                    setButton("Button_info", &gameClystalShop::button_purchase_info_Action)};
    fillPacks();
    for (const std::span<engine::Button*> buttons :
         {std::span<engine::Button*>(m_topButtons), {m_packButtons}}) {
        for (engine::Button* button : buttons) {
            hideSparkles(button);
        }
    }
    wireConversion();
    clystalUserInfo();
    showPage(Top);

    m_asDialog.open();
    scheduleUpdate();
    // The shortcut is used up here; left in place, it would open the conversion again the next
    // time the shop is built.
    if (mynetdata->shortcut_index == kOpensConversion) {
        mynetdata->shortcut_index = -1;
        openConversion();
    }
}

// The town stands still under another scene; what the shop asks for must leave all the same.
void gameClystalShop::update(float)
{
    // After leave() the children are gone and the stored widget pointers must not be used, so a
    // closed shop skips the display and goes on to the requests.
    if (!children().empty()) {
        clystalUserInfo();
    }
    if (mydata->townStands() && game_cont) {
        game_cont->game_update();
    }
}

// The one place that changes m_state, so state and visible parts cannot drift apart. A dialog page
// keeps the page beneath it visible: Info still shows the top buttons, Confirming the packs,
// Converting the panels of the conversion. Handlers behind a dialog therefore need their own check
// of m_state.
void gameClystalShop::showPage(Page page)
{
    m_state = page;
    const bool top = page == Top || page == Info, packs = page == Packs || page == Confirming;
    const bool conversion = page == Conversion || page == Converting;
    const auto showAll = [](const auto& nodes, bool shown) {
        for (engine::Node* node : nodes) {
            if (node) {
                node->setVisible(shown);
            }
        }
    };
    showAll(m_topButtons, top);
    showAll(m_packButtons, packs);
    showAll(std::array{m_piecesPanel, m_generatePanel, m_arrowPanel}, conversion);
    showAll(std::array{m_confirmPanel}, page == Confirming);
    showAll(std::array{m_infoLayout}, page == Info);
    showAll(std::array{m_convertLayout}, page == Converting);
    // The scroll bar belongs to the confirmation page alone. The weak pointer turns empty once the
    // bar is gone, so later page changes skip this.
    if (page != Confirming && m_scrollBar) {
        m_scrollBar->removeFromParent();
    }
    setText("Title_text", top     ? localText("ls00063", "クリスタル")
                          : packs ? localText("ls00066", "クリスタル購入")
                                  : localText("ls00067", "クリスタル変換"));
}

void gameClystalShop::clystalUserInfo()
{
    setChildText(m_topButtons[0], "xxchild_Clystal_count", getFormatedCrystalSmallStr());
    for (int slot = 0; slot < kPieceColors; ++slot) {
        // The limit keeps the padded number at three digits: 1200 pieces show as 999. It affects
        // the display only, not what can be converted.
        const int held = std::clamp(searchItemVolume(kPieceOrder[slot]), 0, kMostPieces);
        const std::string name = "Clystal_pieces_" + std::to_string(slot + 1);
        setChildText(m_topButtons[1], "xxchild_" + name, pieces(held));
        setChildText(m_piecesPanel, name, localText("ls00072", "×") + formatNumber(held));
    }
}

void gameClystalShop::button_clystal_buy_Action(engine::Widget*)
{
    // The button stays visible behind the Info dialog, where this check makes it do nothing.
    if (m_state == Top) {
        showPage(Packs);
        playSound(SE_POP);
    }
}

// Which of the crystals were paid for.
void gameClystalShop::button_purchase_info_Action(engine::Widget*)
{
    if (m_state != Top) {
        return;
    }
    setChildText(m_infoLayout, "Title_text", localText("ls05053", "所持情報"));
    setChildText(m_infoLayout, "text", localText("ls02054", "有料クリスタル所持個数："));
    setChildText(m_infoLayout, "text2", localText("ls02055", "無料クリスタル所持個数："));
    followText(m_infoLayout, "PayClystal_pcs", [] { return crystals(mynetdata->cristal); });
    followText(m_infoLayout, "FreeClystal_pcs", [] { return crystals(mynetdata->free_cristal); });
    setButtonIn(m_infoLayout, "Button_dialog_close", &gameClystalShop::button_crystalInfo_close_Action);
    showPage(Info);
    playSound(SE_POP);
}

void gameClystalShop::button_crystalInfo_close_Action(engine::Widget*)
{
    showPage(Top);
    playSound(SE_DECIDE);
}

// Goes back one step: from Packs or Conversion to Top, from Top out of the shop. The dialog pages
// are turned away without a sound, as they have their own buttons.
void gameClystalShop::button_close_Action(engine::Widget*)
{
    if (m_state == Top) {
        // The callback is taken out first and called after leave(), so the owner is told once and
        // finds the shop already torn down.
        const auto closed = std::exchange(pop_end, nullptr);
        leave();
        if (closed) {
            closed();
        }
    } else if (m_state == Packs || m_state == Conversion) {
        showPage(Top);
    } else {
        return;
    }
    playSound(SE_CANCEL);
}

// The back key: each page by its own way out.
void gameClystalShop::goBack()
{
    switch (m_state) {
    case Info:
        button_crystalInfo_close_Action(nullptr);
        break;
    case Confirming:
        button_buyconfirm_cancel_Action(nullptr);
        break;
    case Converting:
        button_convert_cancel_Action(nullptr);
        break;
    // Top, Packs and Conversion share the close button's handler, which tells them apart itself.
    default:
        button_close_Action(nullptr);
        break;
    }
}

// Empties the layer without removing it from its parent. Having no children is what tells update()
// that the shop is closed, and closedShop lets the next constructor remove the layer.
void gameClystalShop::leave()
{
    endLive();
    stopListening();
    removeAllChildren();
    closedShop = this;
    m_asDialog.close();
}
