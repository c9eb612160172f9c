// Crystals made of pieces: one of each colour.
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/items.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "shop/crystal_shop.h"
#include "widgets/layout_helpers.h"

#include <algorithm>

namespace {

// Upper limit for one exchange, however many sets of pieces are held.
constexpr int kMostAtOnce = 99;

// True while an exchange request is still queued. The handlers below check it so that a second tap
// cannot ask for the same pieces again.
bool exchangeQueued()
{
    return isQueued("exchange_cristal");
}

} // namespace

// A crystal takes one piece of each colour, so the scarcest colour decides: holding 3, 5, 2, 7 and
// 4 pieces gives 2. The loop relies on the piece ids running from 1 to kPieceColors.
int gameClystalShop::crystalConvertAble()
{
    int able = kMostAtOnce;
    for (int piece = 1; piece <= kPieceColors; ++piece) {
        able = std::min(able, searchItemVolume(piece));
    }
    return std::max(able, 0);
}

void gameClystalShop::wireConversion()
{
    m_convertButton = setButtonIn(m_generatePanel, "Button_clystalConvert",
                                  &gameClystalShop::button_clystal_generate_Action);
    setButtonIn(m_generatePanel, "Button_left", &gameClystalShop::button_left_Action);
    setButtonIn(m_generatePanel, "Button_right", &gameClystalShop::button_right_Action);
    setButtonIn(m_convertLayout, "Button_ok", &gameClystalShop::button_convert_ok_Action);
    setButtonIn(m_convertLayout, "Button_dialog_close", &gameClystalShop::button_convert_cancel_Action);
}

void gameClystalShop::button_clystal_convert_Action(engine::Widget*)
{
    if (m_state == Top) {
        openConversion();
    }
}

// Offers the largest possible count first. m_convertMax has to be stored before setConvertCount,
// which compares against it for the right arrow, and the left arrow is set again afterwards
// because setConvertCount hides it at a count of 1.
void gameClystalShop::openConversion()
{
    showPage(Conversion);
    m_convertMax = crystalConvertAble();
    setConvertCount(m_convertMax);
    showIn(m_generatePanel, "Button_left", m_convertMax > 0); // with a single set it refuses
    if (m_convertButton) {
        m_convertButton->setEnabled(m_convertMax > 0);
        m_convertButton->setBright(m_convertMax > 0);
    }
    playSound(SE_POP);
}

// Does not check the range itself: callers keep count between 0 and m_convertMax. Both arrows are
// derived from it, so going through here keeps number and arrows in step.
void gameClystalShop::setConvertCount(int count)
{
    m_convertCount = count;
    setChildText(m_generatePanel, "Convert_count", formatNumber(count));
    showIn(m_generatePanel, "Button_left", count > 1);
    showIn(m_generatePanel, "Button_right", count < m_convertMax);
}

void gameClystalShop::button_left_Action(engine::Widget*)
{
    if (m_state != Conversion) {
        return;
    }
    // The count never drops below 1 here; at 1 the tap just gives the other sound.
    const bool lower = m_convertCount > 1;
    if (lower) {
        setConvertCount(m_convertCount - 1);
    }
    playSound(lower ? SE_DECIDE : SE_DECIDE2);
}

void gameClystalShop::button_right_Action(engine::Widget*)
{
    if (m_state == Conversion && m_convertCount < m_convertMax) {
        setConvertCount(m_convertCount + 1);
        playSound(SE_DECIDE);
    }
}

void gameClystalShop::button_clystal_generate_Action(engine::Widget*)
{
    if (m_state != Conversion || exchangeQueued()) {
        return;
    }
    setChildText(m_convertLayout, "Title_text", localText("ls00067", "クリスタル変換"));
    // The chosen count is copied into the text function, while the crystals owned are read each
    // time it runs. With 120 owned and 3 chosen it speaks of 120 becoming 123.
    followText(m_convertLayout, "Convert_text", [made = m_convertCount] {
        const int owned = crystalAll();
        return formatText(localText("ls01098", "クリスタルを、%d個変換します。\n%d個から%d個になります。\n"
                                               "よろしいですか？"),
                          made, formatNumber(owned), formatNumber(owned + made));
    });
    showPage(Converting);
    playSound(SE_POP);
}

// The question stays until the server has answered.
void gameClystalShop::button_convert_ok_Action(engine::Widget*)
{
    if (m_state != Converting || exchangeQueued()) {
        return;
    }
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->setIndicator(0);
    }
    game_cont->exchange_cristal(m_convertCount);
}

void gameClystalShop::button_convert_cancel_Action(engine::Widget*)
{
    // A queued exchange can no longer be taken back, so cancelling is refused until it has left
    // the queue. A connection error lifts that, or the player would be stuck on the question.
    if (m_state == Converting && (!exchangeQueued() || mynetdata->game_state == CONNECT_ERROR)) {
        showPage(Conversion);
        playSound(SE_CANCEL);
    }
}

// Does nothing on the other pages, so an answer that comes late does not pull the player back to
// the conversion.
void gameClystalShop::showConversionAgain()
{
    if (m_state == Conversion || m_state == Converting) {
        openConversion();
    }
}
