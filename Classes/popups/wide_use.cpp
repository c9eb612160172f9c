/*
 * One dialog serves confirmations, notices, rules, terms, gifts and gifts with a comment; the type
 * picks the layout and what is set up on it. The buttons record the player's choice in m_okPressed
 * and m_checked, and close_scene turns these into the answer. Types with a comment answer through
 * pop_end_ex with the text, the others through finish with a single bool.
 */
#include "popups/wide_use.h"

#include "engine/sprite.h"
#include "records/localized_string.h"
#include "phone/game_sound.h"
#include "popups/text_input.h"
#include "popups/trade_items.h"
#include "widgets/layout_helpers.h"
#include "widgets/scroll_bar.h"

#include <algorithm>

namespace {

// Indexed by the popup type, so the order must follow the WIDE_ values. The constructor clamps the
// type to WIDE_CONFIRM..WIDE_EVENT_GIFT before it is used here.
constexpr const char* kLayouts[] = {
    "wideUsePopupType1.csd",    "wideUsePopupType2.csd", "wideUsePopupType3.csd",
    "wideUsePopupType2.csd",    "termsOfUsePopup.csd",   "wideUsePopupTypeMsg.csd",
    "wideUsePopupTypeMsg2.csd", "wideUsePopupGift.csd",  "wideUsePopupGift.csd"};

constexpr float kScrolledFont = 20, kRulesFont = 10.8f;
constexpr int kCommentFont = 12, kNamedCommentFont = 15;
constexpr engine::Color kWhite{255, 255, 255, 255}, kGrey{128, 128, 128, 255}, kBrown{114, 90, 64, 255};

// A gift's words, and the text above them when there are some.
constexpr engine::Vec2 kGiftMessagePlace{400, 175}, kMessageAbove{400, 140};

constexpr int kInputZ = 2, kInputTag = 2;

bool hasComment(int type)
{
    return type == WIDE_COMMENT || type == WIDE_COMMENT_NAMED;
}

std::string commentHint()
{
    return localText("ls00416", "メッセージは30文字まで書き込むことができます。");
}

} // namespace

wideUsePopup::wideUsePopup(int type, const std::string& title, const std::string& message, bool useScroll,
                           bool needCheck, int itemId, const std::string& giftMessage)
    : m_popupType(std::clamp<int>(type, WIDE_CONFIRM, WIDE_EVENT_GIFT)), m_needCheck(needCheck)
{
    load(kLayouts[m_popupType]);
    // Kept before setCheckBox runs, since check_select greys this button until the terms are
    // ticked.
    m_okButton = setButton("Button_dialog_ok", &wideUsePopup::button_ok);
    setButton("Button_dialog_cancel", &wideUsePopup::button_cancel);
    setButton("Button_dialog_close", &wideUsePopup::button_cancel);
    // The close button is wired like cancel but starts hidden; whoever shows it needs no handler
    // of his own.
    show("Button_dialog_close", false);
    setText("Title_text", title);
    setMessage(message, useScroll);
    if (m_popupType == WIDE_TERMS) {
        setCheckBox();
    } else if (hasComment(m_popupType)) {
        setComment();
    }
    setPicture(itemId, giftMessage);
    fadeIn();
}

void wideUsePopup::setMessage(const std::string& message, bool scrolled)
{
    auto* text = part<engine::Text>("Message_text");
    auto* view = part<engine::ScrollView>("ScrollView_");
    // Both parts are needed even for a plain message; if one is missing, the layout's own text
    // stays as it is.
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
    body->setAlign(rules ? engine::Align::Left : engine::Align::Center);
    // With the anchor at its top left corner, the text is placed at the inner height and so hangs
    // down from the top edge. The inner size must be set before that height is read.
    body->setAnchor(0, 1);
    view->setInnerSize({view->size().width, body->size().height});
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
    // Without m_needCheck the box and its words are hidden and the OK button stays usable, but
    // close_scene then answers false even after OK.
    box->setVisible(m_needCheck);
    if (engine::Text* rule =
            setChildText(panel, "Text_rule", localText("ls00433", "利用規約に同意しました。"))) {
        rule->setVisible(m_needCheck);
    }
    if (m_needCheck) {
        box->onChange([this](engine::CheckBox& sender, bool ticked) {
            sender.setBright(ticked);
            check_select(ticked);
            gameSound::getInstance()->playSe(SE_DECIDE);
        });
        box->setBright(false);
        // Starts the terms as not agreed to: OK is grey and takes no touch until the box is
        // ticked.
        check_select(false);
    }
}

void wideUsePopup::check_select(bool ticked)
{
    m_checked = ticked;
    if (m_okButton) {
        m_okButton->setTouchable(ticked);
        m_okButton->setColor(ticked ? kWhite : kGrey);
    }
}

// --- gifts: pictures and comments ---

void wideUsePopup::setPicture(int itemId, const std::string& giftMessage)
{
    // Layouts without the sprite end here, and a gift message given to them is not shown either.
    // The named comment type has its sprite under another name and also shows the item's name.
    const bool named = m_popupType == WIDE_COMMENT_NAMED;
    auto* picture = part<engine::Sprite>(named ? "img_trade" : "img_gift");
    if (!picture) {
        return;
    }
    const TradeItem item = tradeItem(itemId, m_popupType == WIDE_EVENT_GIFT);
    if (!item.picture.empty()) {
        picture->setTexture(item.picture);
    }
    if (named) {
        setText("Message_text2", item.name);
    }
    if (!giftMessage.empty()) {
        auto back = engine::make<engine::Sprite>("res/friend/gift_message_bg.png");
        back->setPosition(kGiftMessagePlace.x, calcScreenScaleHeight(kGiftMessagePlace.y));
        m_root->add(back);
        // This is the same label that takes the item's name above, so for the named type a gift
        // message replaces the name.
        setText("Message_text2", giftMessage);
        if (auto* text = part<engine::Node>("Message_text")) {
            text->setPosition(kMessageAbove.x, calcScreenScaleHeight(kMessageAbove.y));
        }
    }
}

void wideUsePopup::setComment()
{
    setText("Message_text_Emoji", "ls01620", "※絵文字は使用しないでください。");
    setButton("Button_comment", &wideUsePopup::button_comment);
    // The hint stands in the label only. m_comment is not set to it, so an untouched comment is
    // not answered with the hint's words.
    m_commentText = setChildText(m_root, "Message_comment", commentHint(),
                                 m_popupType == WIDE_COMMENT ? kCommentFont : kNamedCommentFont);
}

void wideUsePopup::button_comment(engine::Widget*)
{
    if (!acceptTap()) {
        return;
    }
    // Opened with the comment so far, so a second tap edits it instead of starting over.
    auto input = socialInputDialog::create(commentHint(), m_comment, INPUT_COMMENT);
    input->pop_end = [this](const std::string& text) {
        m_comment = text;
        if (m_commentText) {
            // An emptied comment brings the hint back on screen, while m_comment stays empty.
            m_commentText->setText(text.empty() ? commentHint() : text);
        }
    };
    add(input, kInputZ, kInputTag);
    gameSound::getInstance()->playSe(SE_DECIDE);
}

// --- closing ---

void wideUsePopup::button_ok(engine::Widget*)
{
    if (acceptTap(kLongTapLock)) {
        // Must be set before close_scene, which may read it at once for the answer.
        m_okPressed = true;
        close_scene();
        gameSound::getInstance()->playSe(SE_DECIDE);
    }
}

void wideUsePopup::button_cancel(engine::Widget*)
{
    if (acceptTap(kLongTapLock)) {
        // Takes back a ticked box: terms that were ticked and then cancelled answer false.
        // m_okPressed is left unset, which gives the other types their false.
        m_checked = false;
        close_scene();
        gameSound::getInstance()->playSe(SE_CANCEL);
    }
}

// Notices and rules always answer false, the terms whether they were agreed to.
void wideUsePopup::close_scene()
{
    if (hasComment(m_popupType)) {
        fadeOut([this] {
            // The callback is emptied before it is called, so it is told at most once even if
            // closing runs twice. It hears after the fade but before the popup leaves its parent,
            // and gets the comment on cancel too, with false.
            if (auto told = std::exchange(pop_end_ex, nullptr)) {
                told(m_okPressed, m_comment);
            }
            removeFromParent();
        });
        return;
    }
    // Terms ticked and closed with OK give true.
    const bool agreed = m_needCheck && m_checked;
    const bool answersOk =
        m_popupType == WIDE_CONFIRM || m_popupType == WIDE_GIFT || m_popupType == WIDE_EVENT_GIFT;
    finish(answersOk ? m_okPressed : agreed);
}
