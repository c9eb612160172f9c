/*
 * Turns up the prizes of a draw card by card and lets the player draw again in the same popup.
 * setLayout() creates one burst animation per prize, startCard() starts the next, with a flight
 * across the screen first for a rare one, and update() drives both by frames until the bursts are
 * over and then unschedules itself. m_places runs parallel to m_prizes and points to bursts held
 * by m_cardLayer, so places and layer are emptied together. m_covered locks the buttons while
 * another popup is on top, and uncover() releases them.
 */
#include "shop/gacha_result.h"

#include "engine/animation.h"
#include "engine/sprite.h"
#include "phone/game_sound.h"
#include "records/catalogue_lookups.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "shop/gacha_confirm.h"
#include "shop/gacha_detail.h"
#include "shop/gacha_effect.h"
#include "shop/gacha_popups.h"
#include "widgets/celebration.h"

#include <algorithm>

namespace {

constexpr int kRaysZ = 3, kBurstZ = 4, kPopupZ = 1;
constexpr int kNextCard = 2, kCardTurns = 9; // frames of a burst

// A rare prize drops in, stands before its rays and leaves downwards.
constexpr int kFlashLanded = 5, kFlashLeaves = 25, kFlashEnds = 30; // frames
constexpr float kFlashTop = 800, kFlashMiddle = 240, kFlashSpeed = 200;
constexpr float kFlashScale = 1.4f, kRaysScale = 8, kRaysTurn = 15;
constexpr int kRaysOpacity = 128;

struct CardPlace
{
    engine::Vec2 middle;
    float scale;
};

// A single card stands in full size near the middle. Otherwise five go in the upper row and the
// rest below, at half size: place 7 is column 2 of the lower row, at x 125 + 2 · 110 = 345 and y
// 206.
CardPlace cardPlace(std::size_t place, std::size_t count)
{
    constexpr std::size_t kUpperRow = 5;
    const float column = float(place < kUpperRow ? place : place - kUpperRow);
    const engine::Vec2 middle = count == 1          ? engine::Vec2{400, 266}
                                : place < kUpperRow ? engine::Vec2{160 + column * 120, 326}
                                                    : engine::Vec2{125 + column * 110, 206};
    return {middle, count == 1 ? 1 : 0.5f};
}

} // namespace

gachaResultPopup::gachaResultPopup(std::vector<StGachaInfo> prizes) : m_prizes(std::move(prizes))
{
    load("gachaResultPopup.csd");
    hideSparkles(m_root);
    setText("Text_text", "ls00027", "ガシャ結果");
    setButton("Button_ok", [this](engine::Widget*) {
        // OK waits until the last of eleven cards is on its way, whereas the close button doesn't.
        if (!endGachaEffect()) {
            close(SE_DECIDE);
        }
    });
    setCloseButton("Button_close", [this](engine::Widget*) { close(SE_CANCEL); });
    for (const auto& [name, payment, picture] :
         {std::tuple("Button_ticket", GACHA_TICKETS, "res/gasya/gasya_btn_10consumption_02.png"),
          {"Button_crystal", GACHA_CRYSTALS, "res/gasya/gasya_btn_10consumption_01.png"}}) {
        auto* button = setButton(name, [this, payment = payment](engine::Widget*) { askToDraw(payment); });
        if (button && m_prizes.size() > 1) {
            button->setPictures(picture, picture);
        }
    }
    // Has to be loaded before setLayout(), whose players look up their data by the name
    // gatya_ef_00.
    ss::ResourceManager::getInstance()->addData("res/gasya/gatya_ef_00.ssbp");
    m_cardLayer = m_root->add(engine::make<engine::Node>());
    setLayout();
}

// --- turning up the cards --------------------------------------------------------------------------

void gachaResultPopup::setLayout()
{
    setText("Text_des", "");
    setGachaBtn();
    m_cardLayer->removeAllChildren();
    m_places.clear();
    // The list must not be empty, as startCard() reads the first prize; gachaMain and drawn() both
    // turn empty lists away. Prizes beyond the eleventh get no card.
    const std::size_t count = std::min<std::size_t>(m_prizes.size(), kElevenDraws);
    for (std::size_t i = 0; i < count; ++i) {
        auto burst = ss::Player::create();
        burst->setData("gatya_ef_00");
        burst->setFrameSkipEnabled(false);
        burst->setPosition(cardPlace(i, count).middle);
        m_places.push_back({m_cardLayer->add(burst, kBurstZ)});
    }
    m_current = 0;
    m_flashFrame = 0; // the one before may still have been flying
    startCard();
    scheduleUpdate();
}

void gachaResultPopup::startCard()
{
    if (m_prizes[m_current].rarity_id < kRarePrize) {
        startBurst();
    } else {
        rare_start();
    }
}

void gachaResultPopup::startBurst()
{
    const bool rare = m_prizes[m_current].rarity_id >= kRarePrize;
    m_places[m_current].burst->play(rare ? "gatya_00_00/anime_2" : "gatya_00_00/anime_1", 1);
    playSound(SE_DROP);
}

void gachaResultPopup::rare_start()
{
    auto flash = engine::make<engine::Node>();
    flash->setScale(kFlashScale);
    flash->add(prizeCard(m_prizes[m_current]))->setTouchable(false);
    flash->setPosition(kFlashMiddle, kFlashTop);
    m_flash = m_cardLayer->add(flash, kBurstZ);

    auto rays = engine::make<engine::Sprite>("res/gasya/gasya_tex_03.png");
    rays->setScale(kRaysScale);
    rays->setOpacity(kRaysOpacity);
    rays->setVisible(false);
    m_rays = m_cardLayer->add(rays, kRaysZ);
    // From here on update() calls moveFlash() instead of watching the burst, which hasn't started
    // yet.
    m_flashFrame = 1;
}

// Frames 1 to 4 fall from 600 over 400 to 240, where max() stops them; the card stands until frame
// 24, with the rays turning from frame 5; frames 25 to 29 go down from 40 to -760. Then card and
// rays are removed and the burst at the card's own place begins.
void gachaResultPopup::moveFlash()
{
    const engine::Vec2 middle{400, kFlashMiddle};
    float y = kFlashMiddle;
    if (m_flashFrame < kFlashLanded) {
        y = std::max(kFlashTop - float(m_flashFrame) * kFlashSpeed, kFlashMiddle);
    } else if (m_flashFrame >= kFlashLeaves) {
        y -= float(m_flashFrame - kFlashLeaves + 1) * kFlashSpeed;
    }
    if (m_flashFrame == kFlashLanded) {
        playSound(SE_FANFARE);
    }
    m_flash->setPosition(middle.x, y);
    m_rays->setPosition(middle);
    m_rays->setRotation(float(m_flashFrame) * kRaysTurn);
    m_rays->setVisible(m_flashFrame >= kFlashLanded && m_flashFrame < kFlashLeaves);
    if (++m_flashFrame == kFlashEnds) {
        m_flashFrame = 0;
        m_flash->removeFromParent();
        m_rays->removeFromParent();
        startBurst();
    }
}

void gachaResultPopup::update(float)
{
    if (m_flashFrame > 0) {
        moveFlash();
    } else if (m_current < m_places.size()) {
        const ss::Player& burst = *m_places[m_current].burst;
        // The next card starts once this burst is past frame 2, so bursts overlap; the loop count
        // catches one that ended in the meantime. The last increment takes m_current to the number
        // of places, for which startCard() must not run.
        if ((burst.getFrameNo() > kNextCard || burst.getLoopCount() > 0) && ++m_current < m_places.size()) {
            startCard();
        }
    }
    bool revealed = m_current == m_places.size();
    for (std::size_t i = 0; i < m_places.size(); ++i) {
        Place& place = m_places[i];
        const bool over = place.burst->getLoopCount() > 0;
        // The card appears under its burst while that is still running, past frame 9; the shown
        // flag keeps later frames from adding it again.
        if (!place.shown && (over || place.burst->getFrameNo() > kCardTurns)) {
            showCard(i);
        }
        place.burst->setVisible(!over);
        revealed = revealed && over;
    }
    if (revealed) {
        unscheduleUpdate();
    }
}

void gachaResultPopup::showCard(std::size_t place)
{
    const auto [middle, scale] = cardPlace(place, m_places.size());
    auto holder = engine::make<engine::Node>();
    holder->setPosition(middle);
    holder->setScale(scale);
    const StGachaInfo prize = m_prizes[place];
    engine::Button* card = holder->add(prizeCard(prize), 0, "detail_btn" + std::to_string(place));
    // The handler holds its own copy of the prize, because drawn() replaces m_prizes.
    wire(*card, [this, prize](engine::Widget*) { button_detail(prize); });
    m_cardLayer->add(holder);
    m_places[place].shown = true;

    const std::string first = searchImageBuildName(m_prizes.front().object_id);
    if (m_places.size() == 1) {
        setText("Text_des",
                first + localText("ls00041", "が当たりました！\n"
                                             "獲得した建物や装飾品はプレゼントBOXへ格納されます。"));
    } else {
        setText("Text_des",
                first + localText("ls00042", "含む11個が当たりました！\n"
                                             "獲得した建物や装飾品はプレゼントBOXへ格納されます。"));
    }
}

// Turns false when the last burst has passed frame 2, though its card may not be visible yet; for
// a single prize it is false throughout.
bool gachaResultPopup::endGachaEffect() const
{
    return m_places.size() > 1 && m_current < m_places.size();
}

// --- buttons ---------------------------------------------------------------------------------------

void gachaResultPopup::setGachaBtn()
{
    const int draws = m_prizes.size() > 1 ? kElevenDraws : 1;
    showPayable(part<engine::Button>("Button_ticket"), GACHA_TICKETS, draws);
    showPayable(part<engine::Button>("Button_crystal"), GACHA_CRYSTALS, draws);
}

template <class Popup> Popup* gachaResultPopup::cover(const engine::Ref<Popup>& popup, int z)
{
    m_covered = true;
    return add(popup, z, z);
}

void gachaResultPopup::uncover()
{
    m_covered = false;
    // Crystals or tickets may have changed under the popup, so the draw buttons are set anew.
    setGachaBtn();
}

void gachaResultPopup::button_detail(const StGachaInfo& prize)
{
    // Stricter than endGachaEffect(): details open only when each burst has played through, for a
    // single card too.
    const bool turning = std::any_of(m_places.begin(), m_places.end(),
                                     [](const Place& place) { return place.burst->getLoopCount() == 0; });
    if (!m_covered && !turning) {
        cover(engine::make<gachaHistoryDetailPopup>(prize), kPopupZ)->pop_end = [this] { uncover(); };
        playSound(SE_DECIDE);
    }
}

void gachaResultPopup::askToDraw(GachaPayment payment)
{
    if (m_covered || endGachaEffect()) {
        return;
    }
    const int draws = m_prizes.size() > 1 ? kElevenDraws : 1;
    if (payment == GACHA_CRYSTALS && crystalAll() < gachaCrystals(draws)) {
        cover(engine::make<gachaNotEnoughPopup>(), kPopupZ)->pop_end = [this] { uncover(); };
    } else {
        cover(engine::make<gachaConfPopup>(payment, draws), kPopupZ)->pop_end =
            [this](const std::vector<StGachaInfo>& prizes) { drawn(prizes); };
    }
    playSound(SE_DECIDE);
}

// Without a new draw the old result has had its time as well.
void gachaResultPopup::drawn(const std::vector<StGachaInfo>& prizes)
{
    // Must come first, since close() does nothing while m_covered is set.
    uncover();
    if (prizes.empty()) {
        close(SE_CANCEL);
        return;
    }
    m_prizes = prizes;
    // Cards and bursts go before the effect starts, and update() must rest until setLayout() has
    // built new ones from the new prizes.
    m_cardLayer->removeAllChildren();
    m_places.clear();
    unscheduleUpdate();
    cover(engine::make<gachaEffectScene>(prizes), kPopupZ)->pop_end = [this] {
        uncover();
        setLayout();
    };
}

void gachaResultPopup::close(int soundId)
{
    if (!m_covered) {
        // Stays set, so that a second tap can neither end the popup twice nor open another one.
        m_covered = true;
        end();
        playSound(soundId);
    }
}
