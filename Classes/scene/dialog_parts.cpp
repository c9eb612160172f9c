// What the builders of several kinds put into their dialogs.
#include "phone/game_sound.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/text.h"
#include "scene/game_dialog.h"
#include "scene/notice.h"
#include "widgets/celebration.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

constexpr float kRoadPictureSize = 60;

} // namespace

void gameDialog::setTexts(std::initializer_list<LocalText> texts)
{
    for (const LocalText& text : texts) {
        setText(text.name, localText(text.key, text.japanese));
    }
}

// Returns null when the dialog has no such button. The tag is set on the button itself, so a
// handler shared by several can tell them apart by their sender.
engine::Button* gameDialog::setButton(std::string_view name, KindHandler handler, int tag)
{
    engine::Button* button =
        setButton(name, [this, handler](engine::Widget* sender) { handler(*this, sender); });
    if (button) {
        button->setTag(tag);
    }
    return button;
}

void gameDialog::setUsable(std::string_view name, bool usable)
{
    if (auto* button = part<engine::Button>(name)) {
        // Enabled governs the touches and bright the look, so the two change together.
        button->setEnabled(usable);
        button->setBright(usable);
    }
}

// --- tick and count --------------------------------------------------------------------------------

void gameDialog::setCheckBox()
{
    // The parts are looked up once and kept for later taps; either may be missing. The tick is
    // shown right away, so that OK matches m_checked before the first tap.
    m_checkImage = part<engine::Widget>("Image_check");
    m_okButton = part<engine::Button>("Button_dialog_ok");
    showTick();
    setButton("Button_check", &gameDialog::button_check_Action);
}

void gameDialog::button_check_Action(engine::Widget*)
{
    // Flipped first, since both the tick and the sound go by the new state.
    m_checked = !m_checked;
    showTick();
    playSound(m_checked ? SE_DECIDE : SE_DECIDE2);
}

void gameDialog::showTick()
{
    if (m_checkImage) {
        m_checkImage->setVisible(m_checked);
    }
    if (m_okButton) {
        m_okButton->setEnabled(m_checked);
        m_okButton->setBright(m_checked);
    }
}

void gameDialog::setCountArrows(std::function<void(gameDialog&)> countChanged)
{
    // Both arrows get a copy of this step. The count wraps at its ends: with a maximum of 5, right
    // from 5 gives 1 and left from 1 gives 5.
    auto step = [this, countChanged = std::move(countChanged)](int by) {
        m_count += by;
        if (m_count < 1) {
            // Keeps the count at 1 even when the maximum is 0.
            m_count = std::max(1, m_countMax);
        } else if (m_count > m_countMax) {
            m_count = 1;
        }
        // The count and its text are already new when countChanged runs, so it can work out a
        // price from m_count.
        setText("Object_count", formatNumber(m_count));
        countChanged(*this);
        playSound(SE_DECIDE);
    };
    // Only the text is set at the start; countChanged first runs on a tap, so the caller must fill
    // in whatever else depends on the count.
    setText("Object_count", formatNumber(m_count));
    setButton("Button_left_arrow", [step](engine::Widget*) { step(-1); });
    setButton("Button_right_arrow", [step](engine::Widget*) { step(1); });
}

// --- pictures --------------------------------------------------------------------------------------

engine::Sprite* gameDialog::setObjectPicture(int object_id, int level, int color, float width, int rate,
                                             float height)
{
    // Null is returned when the dialog has no such sprite. The picture itself comes from the free
    // function of the same name, which needs the leading colons because this method hides it.
    auto* sprite = part<engine::Sprite>("Build_object");
    if (sprite) {
        ::setObjectPicture(*sprite, object_id, level, color, {width, height}, rate);
        drawRoadThumbnail(sprite, object_id, kRoadPictureSize);
    }
    return sprite;
}

void gameDialog::setCoinIcon(const std::string& name)
{
    if (auto* icon = part<engine::Sprite>(name)) {
        // Taken before the texture changes, so that the coin fills the width of the icon it
        // replaces: 60 before and 40 after give a scale of 1.5.
        const float width = icon->size().width;
        icon->setTexture("res/mainmenu/bldlist_coin.png");
        // A picture without a width would make this a division by zero.
        if (icon->size().width > 0) {
            icon->setScale(width / icon->size().width);
        }
    }
}

void gameDialog::twinkle(int stars)
{
    for (int i = 0; i < stars; ++i) {
        // The stars are named from kira_0 on; a number the layout lacks is skipped without ending
        // the loop.
        if (auto* star = part<engine::Sprite>("kira_" + std::to_string(i))) {
            ::twinkle(*star);
        }
    }
}

void gameDialog::confetti()
{
    addConfetti(*this);
}

// --- what an action can't do ---------------------------------------------------------------------------

void gameDialog::showError(const char* key, const char* japanese, DialogKind kind)
{
    // The title is the same for every error; the caller chooses the message and, through the kind,
    // the sort of dialog.
    showNotice(this, Z_FRONT,
               {.kind = kind, .title = localText("ls00068", "エラー"), .message = localText(key, japanese)});
}
