/*
 * Runs the first gacha screen: it picks the gacha that is on, shows its web page and offers one or
 * eleven draws for crystals or tickets. A tap goes from askToDraw() to a confirmation popup, whose
 * prizes go on through play() to the effect and then to the result. Popups are laid beside the
 * layout, where isCovered() looks for them; that blocks further popup taps and hides the web page.
 * The town refers to this screen through screenOver from the constructor until close_scene().
 */
#include "shop/gacha_main.h"

#include "engine/director.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/items.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/screen.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/town_widgets.h"
#include "shop/crystal_shop.h"
#include "shop/gacha_confirm.h"
#include "shop/gacha_effect.h"
#include "shop/gacha_lineup.h"
#include "shop/gacha_popups.h"
#include "shop/gacha_prizes.h"
#include "shop/gacha_result.h"
#include "widgets/celebration.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

constexpr int kStandardGacha = 1;
constexpr float kPageDelay = 0.2f;
constexpr engine::Vec2 kPagePlace{214, 239};
constexpr engine::Size kPageSize{308, 268};
constexpr int kMostTickets = 999;           // shown
constexpr float kAboveShop = 62, kRow = 77; // of the draws

// Dialogs for the town lie here meanwhile.
void hideTownBehind(engine::Node* screen)
{
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->screenOver = screen;
    }
}

} // namespace

gachaMain::gachaMain()
{
    hideTownBehind(this);
    load("gachaMain.csd");
    hideSparkles(m_root);
    setText("Text_text", "ls00028", "ガシャ");
    // Comes before setGachaBtn(), because gachaCrystals() looks up the price by the gasha_id
    // chosen here.
    chooseGacha();

    setPopupButton("Button_single_crystal", [this] { askToDraw(GACHA_CRYSTALS, 1); });
    setPopupButton("Button_ren_crystal", [this] { askToDraw(GACHA_CRYSTALS, kElevenDraws); });
    setPopupButton("Button_single_ticket", [this] { askToDraw(GACHA_TICKETS, 1); });
    setPopupButton("Button_ren_ticket", [this] { askToDraw(GACHA_TICKETS, kElevenDraws); });
    setPopupButton("Button_detal", [this] { cover(engine::make<gachaOfferPopup>()); });
    setPopupButton("Button_old", [this] { cover(engine::make<gachaResultHistoryPopup>()); });
    setPopupButton("Button_crystal", [this] { cover(gameClystalShop::create()); });
    setButton("Button_close", &gachaMain::button_close);
    listenKeys([this](int key) {
        if (!isCovered() && takeBackKey(key)) {
            button_close(nullptr);
        }
    });
    placeDraws();

    setGachaBtn();
    once(kPageDelay, "page", [this] { webShow(); });
    scheduleUpdate();
}

// Higher on tall screens; on very long ones they just have room above the way to the shop.
void gachaMain::placeDraws()
{
    const auto* shop = part<engine::Button>("Button_crystal");
    // The floor for the row of eleven, 62 above the shop button. The single draws get 77 more:
    // with the shop at y 40 the floors are 102 and 179.
    float lowest = shop ? shop->y() + kAboveShop : 0;
    for (const char* draws : {"Button_ren_", "Button_single_"}) {
        for (const char* payment : {"crystal", "ticket"}) {
            if (auto* button = part<engine::Button>(std::string(draws) + payment)) {
                // A button 70 high moves up by 14 at a rate of 1.2; below a rate of 1 it would
                // move down, where the floor holds it.
                const float y = button->y() + button->size().height * (g_windowHeightRate - 1);
                button->setPosition(button->x(), std::max(y, lowest));
            }
        }
        lowest += kRow;
    }
}

// The last one whose time it is.
void gachaMain::chooseGacha()
{
    // Stands if no row is running, so that gasha_id is set in either case.
    mynetdata->gasha_id = kStandardGacha;
    for (const picojson::value& row : masterRows("master_gasha_id")) {
        if (gameScene::check_difftime(columnText(row, "gasha_start_at"), columnText(row, "gasha_end_at")) >=
            0) {
            mynetdata->gasha_id = columnInt(row, "gasha_id");
        }
    }
}

void gachaMain::webShow()
{
    auto page = engine::make<engine::WebView>();
    page->setAnchor(0.5f, 0.5f);
    page->setPosition(kPagePlace.x * g_windowWidhRate, kPagePlace.y * g_windowHeightRate);
    // on flat screens it would lie over the buttons below it
    page->setSize({kPageSize.width, kPageSize.height * std::min(g_windowHeightRate, 1.0f)});
    // A popup may have been opened during the delay of 0.2 seconds, so the page can't simply start
    // visible.
    page->setVisible(!isCovered());
    page->load(mynetdata->server_url + searchWebSite("WV_GASHA_URL") + "?lang=" + languageCode() +
               "&h_rate=" + std::to_string(int(g_windowHeightRate)) + "&w_rate=" +
               std::to_string(int(g_windowWidhRate)) + "&time=" + std::to_string(mynetdata->server_time));
    m_webView = m_root->add(page);
}

void gachaMain::setGachaBtn()
{
    showPayable(part<engine::Button>("Button_single_crystal"), GACHA_CRYSTALS, 1);
    showPayable(part<engine::Button>("Button_ren_crystal"), GACHA_CRYSTALS, kElevenDraws);
    showPayable(part<engine::Button>("Button_single_ticket"), GACHA_TICKETS, 1);
    showPayable(part<engine::Button>("Button_ren_ticket"), GACHA_TICKETS, kElevenDraws);
    // Remember what the buttons and counts were built from; update() compares with these and
    // rebuilds only on a change.
    m_crystals = crystalAll();
    m_tickets = searchItemVolume(ITEM_GACHA_TICKET);
    setText("ticket_num", formatNumber(m_tickets, kMostTickets));
    setText("crystal_num", getFormatedCrystalSmallStr());
}

// --- popups ----------------------------------------------------------------------------------------

void gachaMain::setPopupButton(const char* name, std::function<void()> tapped)
{
    // The action moves into the button's handler, as it must outlive this call.
    setButton(name, [this, tapped = std::move(tapped)](engine::Widget*) {
        if (!isCovered()) {
            tapped();
            playSound(SE_POP);
        }
    });
}

// Popups, the shop and notices lie beside the layout; closed ones may leave an empty layer.
bool gachaMain::isCovered() const
{
    return std::any_of(children().begin(), children().end(), [this](const engine::Ref<engine::Node>& child) {
        return child.get() != m_root && !child->children().empty();
    });
}

void gachaMain::askToDraw(GachaPayment payment, int draws)
{
    // Only crystals are checked here: showPayable() leaves their button tappable when they run
    // short, but switches the ticket button off. With 250 crystals and a price of 300 the popup
    // that leads to the shop opens instead.
    if (payment == GACHA_CRYSTALS && crystalAll() < gachaCrystals(draws)) {
        cover(engine::make<gachaNotEnoughPopup>());
        return;
    }
    cover(engine::make<gachaConfPopup>(payment, draws))->pop_end =
        [this](const std::vector<StGachaInfo>& prizes) {
            // With an empty list there is nothing to play, and the player stays on this screen.
            if (!prizes.empty()) {
                play(prizes);
            }
        };
}

void gachaMain::play(const std::vector<StGachaInfo>& prizes)
{
    // The list is captured by copy, because the effect ends when the reference passed in may be
    // long gone, and the result popup needs the same prizes.
    cover(engine::make<gachaEffectScene>(prizes))->pop_end = [this, prizes] {
        cover(engine::make<gachaResultPopup>(prizes));
    };
}

// --- every frame, and the way out ------------------------------------------------------------------

// The town, which does this else, stands still under this screen. A purchase made here needs its requests.
void gachaMain::update(float)
{
    mydata->back_key_latch = false;
    game_cont->game_update();
    // Empty for the first 0.2 seconds, until webShow() has run.
    if (m_webView) {
        m_webView->setVisible(!isCovered()); // it would cover them
    }
    if (m_crystals != crystalAll() || m_tickets != searchItemVolume(ITEM_GACHA_TICKET)) {
        setGachaBtn();
    }
}

void gachaMain::close_scene()
{
    endLive();
    // The town must let go of this screen before the pop, which can destroy it.
    hideTownBehind(nullptr);
    engine::director().pop();
}

void gachaMain::button_close(engine::Widget*)
{
    engine::director().dropUnusedPictures();
    close_scene();
    game_cont->notification_get_check();
    if (gameScene* town = gameScene::sharedGameScene()) {
        // The menu buttons get back their normal size and colour; running actions are stopped
        // first, as they could change the scale again afterwards.
        town->touchCount = 0;
        for (const auto& child : town->widgets->Button_Menu->children()) {
            if (engine::Widget* button = child->asWidget()) { // the tap that led here has left its mark
                button->stopActions();
                button->setScale(1);
                button->setBright(true);
            }
        }
    }
    playSound(SE_CANCEL);
}
