#include "shop/gacha_main.h"

#include "engine/animation.h"
#include "engine/director.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/master_data.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/screen.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "shop/crystal_shop.h"
#include "shop/gacha_confirm.h"
#include "shop/gacha_effect.h"
#include "shop/gacha_lineup.h"
#include "shop/gacha_popups.h"
#include "shop/gacha_prizes.h"
#include "shop/gacha_result.h"
#include "widgets/pictures.h"

namespace {

constexpr int kStandardGacha = 1;
constexpr int kPopupZ = 1;
constexpr float kPageDelay = 0.2f;
constexpr engine::Vec2 kPagePlace{214, 239};
constexpr engine::Size kPageSize{308, 268};
constexpr int kMostTickets = 999, kMostCrystals = 9999; // shown

void countDown(int& frames)
{
    if (frames > 0) {
        --frames;
    }
}

void sound(int id)
{
    gameSound::getInstance()->playSe(id);
}

} // namespace

gachaMain::gachaMain()
{
    load("gachaMain.csd");
    hideSparkles(m_root);
    setText("Text_text", "ls00028", "ガシャ");
    chooseGacha();

    setPopupButton("Button_single_crystal", [this] { askToDraw(GACHA_CRYSTALS, 1); });
    setPopupButton("Button_ren_crystal", [this] { askToDraw(GACHA_CRYSTALS, kElevenDraws); });
    setPopupButton("Button_single_ticket", [this] { askToDraw(GACHA_TICKETS, 1); });
    setPopupButton("Button_ren_ticket", [this] { askToDraw(GACHA_TICKETS, kElevenDraws); });
    setPopupButton("Button_detal",
                   [this] { cover(engine::make<gachaOfferPopup>())->pop_end = [this] { uncover(); }; });
    setPopupButton("Button_old", [this] {
        cover(engine::make<gachaResultHistoryPopup>())->pop_end = [this] { uncover(); };
    });
    setPopupButton("Button_crystal", [this] { openCrystalShop(); });
    setButton("Button_close", &gachaMain::button_close);

    setGachaBtn();
    ++mydata->open_window_count;
    once(kPageDelay, "page", [this] { webShow(); });
    scheduleUpdate();
}

// The last one whose time it is.
void gachaMain::chooseGacha()
{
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
    page->setSize(kPageSize);
    page->setVisible(!m_popupOpen);
    page->load(mynetdata->server_url + searchWebSite("WV_GASHA_URL") +
               (mynetdata->lang_type == 0 ? "?lang=jp" : "?lang=en") + "&h_rate=" +
               std::to_string(int(g_windowHeightRate)) + "&w_rate=" + std::to_string(int(g_windowWidhRate)) +
               "&time=" + std::to_string(mynetdata->server_time));
    m_webView = m_root->add(page);
}

void gachaMain::setGachaBtn()
{
    showPayable(part<engine::Button>("Button_single_crystal"), GACHA_CRYSTALS, 1);
    showPayable(part<engine::Button>("Button_ren_crystal"), GACHA_CRYSTALS, kElevenDraws);
    showPayable(part<engine::Button>("Button_single_ticket"), GACHA_TICKETS, 1);
    showPayable(part<engine::Button>("Button_ren_ticket"), GACHA_TICKETS, kElevenDraws);
    m_crystals = crystalAll();
    setText("ticket_num", formatNumber(searchItemVolume(kGachaTicket), kMostTickets));
    setText("crystal_num", formatNumber(m_crystals, kMostCrystals));
}

// --- popups ----------------------------------------------------------------------------------------

void gachaMain::setPopupButton(const char* name, std::function<void()> tapped)
{
    setButton(name, [this, tapped = std::move(tapped)](engine::Widget*) {
        if (mynetdata->button_count > 0) {
            return;
        }
        mynetdata->button_count = kTapLock;
        if (!m_popupOpen) {
            tapped();
            sound(SE_POP);
        }
    });
}

template <class Popup> Popup* gachaMain::cover(const engine::Ref<Popup>& popup)
{
    m_popupOpen = true;
    if (m_webView) {
        m_webView->setVisible(false);
    }
    return add(popup, kPopupZ, kPopupZ);
}

void gachaMain::uncover()
{
    m_popupOpen = false;
    if (m_webView) {
        m_webView->setVisible(true);
    }
    setGachaBtn();
}

void gachaMain::openCrystalShop()
{
    if (const engine::Ref<gameClystalShop> shop = gameClystalShop::create()) {
        m_shop = cover(shop);
        m_shopOpen = true;
    }
}

void gachaMain::askToDraw(GachaPayment payment, int draws)
{
    if (payment == GACHA_CRYSTALS && crystalAll() < gachaCrystals(draws)) {
        cover(engine::make<gachaNotEnoughPopup>())->pop_end = [this] { uncover(); };
        return;
    }
    cover(engine::make<gachaConfPopup>(payment, draws))->pop_end = [this](std::vector<StGachaInfo> prizes) {
        if (prizes.empty()) {
            uncover();
        } else {
            play(prizes);
        }
    };
}

void gachaMain::play(const std::vector<StGachaInfo>& prizes)
{
    cover(engine::make<gachaEffectScene>(prizes))->pop_end = [this, prizes] {
        cover(engine::make<gachaResultPopup>(prizes))->pop_end = [this] { uncover(); };
    };
}

// --- every frame, and the way out ------------------------------------------------------------------

// The town, which does this else, stands still under this screen. A purchase made here needs its requests.
void gachaMain::update(float)
{
    countDown(mynetdata->button_count);
    countDown(mynetdata->window_button_count);
    mydata->back_key_latch = false;
    game_cont->game_update();
    if (m_shopOpen && (!m_shop || m_shop->children().empty())) { // a purchase empties it without a word
        m_shopOpen = false;
        uncover();
    }
    if (m_crystals != crystalAll()) {
        setGachaBtn();
    }
}

void gachaMain::button_close(engine::Widget*)
{
    if (mynetdata->button_count > 0) {
        return;
    }
    mynetdata->button_count = kTapLock;
    for (const char* name : {"gatya_00", "gatya_01"}) {
        ss::ResourceManager::getInstance()->removeData(name);
    }
    engine::director().pop();
    mydata->open_window_count = 0;
    game_cont->notification_get_check();
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->touchCount = 0;
        for (const auto& child : town->Button_Menu->children()) {
            if (engine::Widget* button = child->asWidget()) { // the tap that led here has left its mark
                button->stopActions();
                button->setScale(1);
                button->setBright(true);
            }
        }
    }
    sound(SE_CANCEL);
}
