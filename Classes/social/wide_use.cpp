/*
 * A general popup for questions, notices, rules, terms and gifts, where the type picks a layout
 * and the extra parts that are set up. The buttons and the back key record what was pressed and go
 * through close_scene(), which turns it into the answer that fits the type. Types with a comment
 * answer through pop_end_ex with the text as well, the others through finish() with a bool.
 * askPlayer() and tellPlayer() wrap the two plain cases so that callers only supply a callback.
 */
#include "social/wide_use.h"

#include "engine/scroll.h"
#include "engine/sprite.h"
#include "phone/game_sound.h"
#include "records/localized_string.h"
#include "social/text_input.h"
#include "social/trade_items.h"
#include "widgets/layout_helpers.h"
#include "widgets/scroll_bar.h"

namespace {

struct Form
{
    const char* layout;
    bool cancel = false;
    const char* picture = nullptr; // the sprite for an item
};
// Indexed by WideUseType without a range check, so rows and enum must stay in step. cancel decides
// both whether the cancel button is wired up and what the back key does.
constexpr Form kForms[] = {
    {"wideUsePopupType1.csd", true},
    {"wideUsePopupType2.csd"},
    {"wideUsePopupType3.csd"},
    {"wideUsePopupType2.csd"},
    {"termsOfUsePopup.csd", true},
    {"wideUsePopupTypeMsg.csd", true, "img_gift"},
    {"wideUsePopupTypeMsg2.csd", true, "img_trade"},
    {"wideUsePopupGift.csd", false, "img_gift"},
    {"wideUsePopupGift.csd", false, "img_gift"},
};

constexpr float kScrolledFont = 20, kRulesFont = 15;
constexpr engine::Color kGrey{128, 128, 128, 255}, kBrown{114, 90, 64, 255};

// A gift's words, and the text above them when there are some.
constexpr engine::Vec2 kGiftMessagePlace{400, 196}, kMessageAbove{400, 142};

constexpr int kOverZ = 2;

bool hasComment(WideUseType type)
{
    return type == WIDE_COMMENT || type == WIDE_COMMENT_NAMED;
}

} // namespace

std::string commentHint()
{
    return localText("ls00416", "メッセージは30文字まで書き込むことができます。");
}

wideUsePopup::wideUsePopup(WideUseType type, const std::string& title, const std::string& message,
                           bool useScroll, bool needCheck, int itemId, const std::string& giftMessage)
    : m_popupType(type), m_needCheck(needCheck)
{
    const Form& form = kForms[m_popupType];
    load(form.layout);
    m_okButton = setButton("Button_dialog_ok", &wideUsePopup::button_ok);
    if (form.cancel) {
        setButton("Button_dialog_cancel", &wideUsePopup::button_cancel);
    }
    show("Button_dialog_close", false);
    setText("Title_text", title);
    setMessage(message, useScroll);
    if (m_popupType == WIDE_TERMS) {
        setCheckBox();
    } else if (hasComment(m_popupType)) {
        setComment();
    }
    if (form.picture) {
        setPicture(itemId, giftMessage);
    }
    // Where there is no cancel button, back counts as OK.
    listenBackKey([this] { kForms[m_popupType].cancel ? button_cancel(nullptr) : button_ok(nullptr); });
    fadeIn();
}

void wideUsePopup::setMessage(const std::string& message, bool scrolled)
{
    auto* text = part<engine::Text>("Message_text");
    auto* view = part<engine::ScrollView>("ScrollView_");
    // Both parts are needed even though only one is shown; without either, no message is set.
    if (!text || !view) {
        return;
    }
    text->setVisible(!scrolled);
    view->setVisible(scrolled);
    if (!scrolled) {
        text->setText(message);
        return;
    }
    const bool rules = m_popupType == WIDE_RULES || m_popupType == WIDE_TERMS;
    auto body = engine::make<engine::Text>(message, rules ? kRulesFont : kScrolledFont);
    body->setTextColor(kBrown);
    // A height of 0 leaves the text free to grow downwards at the view's width. Font and area must
    // be set before its size is read for the inner height below.
    body->setArea({view->size().width, 0});
    body->setAlign(rules ? engine::Align::Left : engine::Align::Center);
    body->setAnchor(0, 1);
    view->setInnerSize({view->size().width, body->size().height});
    // The height is read back from the view, so the text, anchored at its top left corner, starts
    // at the upper edge even if the view keeps an inner height other than the one asked for.
    body->setPosition(0, view->innerSize().height);
    view->add(body);
    view->jumpToTop();
    m_scrollBar = ScrollBarView::create(view, 0, 0);
    view->onScroll([this](engine::ScrollView&, engine::ScrollEvent event) {
        if (event == engine::ScrollEvent::Scrolling && m_scrollBar) {
            m_scrollBar->refresh();
        }
    });
}

// --- the terms ---

void wideUsePopup::setCheckBox()
{
    auto* panel = part<engine::Node>("Message_panel");
    auto* box = panel ? panel->find<engine::CheckBox>("CheckBox_") : nullptr;
    if (!box) {
        return;
    }
    box->setVisible(m_needCheck);
    if (engine::Text* rule =
            setChildText(panel, "Text_rule", localText("ls00433", "利用規約に同意しました。"))) {
        rule->setVisible(m_needCheck);
    }
    // Without needCheck the terms are only displayed: the box is hidden, OK stays usable and the
    // answer is false. With it, OK starts out blocked until the box is ticked.
    if (m_needCheck) {
        box->onChange([this](engine::CheckBox& sender, bool ticked) {
            sender.setBright(ticked);
            check_select(ticked);
            playSound(SE_DECIDE);
        });
        box->setBright(false);
        check_select(false);
    }
}

void wideUsePopup::check_select(bool ticked)
{
    m_checked = ticked;
    if (m_okButton) {
        m_okButton->setTouchable(ticked);
        m_okButton->setColor(ticked ? engine::kWhite : kGrey);
    }
}

// --- gifts: pictures and comments ---

void wideUsePopup::setPicture(int itemId, const std::string& giftMessage)
{
    // The type, not the id, tells which kind of item is meant, so the same number can stand for a
    // fragment or an event product.
    const TradeItem item = tradeItem(itemId, m_popupType == WIDE_EVENT_GIFT);
    if (auto* picture = part<engine::Sprite>(kForms[m_popupType].picture)) {
        picture->setTexture(item.picture);
    }
    if (m_popupType == WIDE_COMMENT_NAMED) {
        setText("Message_text2", item.name);
    }
    // Uses the same text part as the item name above, so a gift message would replace the name.
    if (!giftMessage.empty()) {
        auto back = engine::make<engine::Sprite>("res/friend/gift_message_bg.png");
        back->setPosition(kGiftMessagePlace);
        m_root->add(back);
        if (engine::Text* words = setText("Message_text2", giftMessage)) {
            // The background sprite has just been added to the root, so the words are raised to be
            // drawn over it.
            words->setZ(1);
        }
        if (auto* text = part<engine::Node>("Message_text")) {
            text->setPosition(kMessageAbove);
        }
    }
}

void wideUsePopup::setComment()
{
    if (m_popupType == WIDE_COMMENT) {
        setText("Message_text_Emoji", "ls01620", "※絵文字は使用しないでください。");
    }
    setButton("Button_comment", &wideUsePopup::button_comment);
    // Kept so that button_comment() can swap the hint for the typed text.
    m_commentText = setChildText(m_root, "Message_comment", commentHint());
}

void wideUsePopup::button_comment(engine::Widget*)
{
    auto input = socialInputDialog::create(commentHint(), m_comment, INPUT_COMMENT);
    input->pop_end = [this](const std::string& text) {
        // m_comment stays empty when nothing is typed. The hint is only displayed and does not
        // reach the caller as a comment.
        m_comment = text;
        if (m_commentText) {
            m_commentText->setText(text.empty() ? commentHint() : text);
        }
    };
    add(input, kOverZ);
    playSound(SE_DECIDE);
}

// --- closing ---

void wideUsePopup::button_ok(engine::Widget*)
{
    m_okPressed = true;
    close_scene();
    playSound(SE_DECIDE);
}

void wideUsePopup::button_cancel(engine::Widget*)
{
    // Unticks first, since the terms answer by m_checked: a ticked box followed by cancel must
    // still give false.
    m_checked = false;
    close_scene();
    playSound(SE_CANCEL);
}

// Notices and rules always answer false, the terms whether they were agreed to.
void wideUsePopup::close_scene()
{
    if (hasComment(m_popupType)) {
        fadeOut([this] {
            // Emptying pop_end_ex before the call means the caller is told once, even if closing
            // is triggered again during the fade. On cancel the comment is passed too, with
            // m_okPressed false, so the caller has to check the flag.
            if (auto told = std::exchange(pop_end_ex, nullptr)) {
                told(m_okPressed, m_comment);
            }
            removeFromParent();
        });
        return;
    }
    const bool agreed = m_needCheck && m_checked;
    const bool answersOk =
        m_popupType == WIDE_CONFIRM || m_popupType == WIDE_GIFT || m_popupType == WIDE_EVENT_GIFT;
    // For the types in answersOk the OK button decides. With the others, OK alone is not enough:
    // the answer also needs needCheck and a ticked box.
    finish(answersOk ? m_okPressed : agreed);
}

// --- questions and notices ---

void askPlayer(engine::Node& over, const std::string& title, const std::string& question,
               std::function<void()> onOk)
{
    auto popup = wideUsePopup::create(WIDE_CONFIRM, title, question);
    // Cancelling drops the question silently. onOk is called without a test, so it must not be
    // empty, as calling an empty std::function throws.
    popup->pop_end = [onOk = std::move(onOk)](bool ok) {
        if (ok) {
            onOk();
        }
    };
    over.add(popup, kOverZ);
}

void tellPlayer(engine::Node& over, const std::string& title, const std::string& message,
                std::function<void()> onRead)
{
    auto popup = wideUsePopup::create(WIDE_NOTICE, title, message);
    // The bool is ignored because a notice answers false however it is closed. onRead may be empty
    // for a notice that needs no follow-up.
    popup->pop_end = [onRead = std::move(onRead)](bool) {
        if (onRead) {
            onRead();
        }
    };
    over.add(popup, kOverZ);
}
