/*
 * Runs one step of an item trade between friends as a single popup whose texts, buttons and item
 * slots come from a table indexed by m_step. A button either moves to another step, opens a
 * further popup on top, or sends a request and waits. When setServerEnd() reports success, the
 * player's local stock is corrected first, then a notice is shown, and reading it closes the
 * popup. The result passed to pop_end becomes true once the trade has moved on, so that popups
 * underneath can close as well.
 */
#include "engine/sprite.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/event_records.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "social/text_input.h"
#include "social/trades.h"
#include "social/wide_use.h"

#include <algorithm>

namespace {

constexpr int kPopupZ = 2;

struct LocalText
{
    const char *key, *japanese;
    std::string text() const { return localText(key, japanese); }
};

constexpr const char* kEveryButton[] = {"Button_dialog_ok",     "Button_dialog_ok_L",     "Button_dialog_ok2",
                                        "Button_dialog_cancel", "Button_dialog_cancel_R", "Button_comment",
                                        "Button_close"};
// Bit i belongs to kEveryButton[i], which setStep() relies on: COMMENT is 32, or 1 << 5, and entry
// 5 is "Button_comment". Reorder both together.
enum Buttons : unsigned { // in that order
    OK = 1,
    OK_LEFT = 2,
    AGREE = 4,
    REFUSE = 8,
    CANCEL = 16,
    COMMENT = 32,
    CLOSE = 64,
};

// What a step shows.
struct Look
{
    LocalText title, message;
    unsigned buttons;
    bool twoItems;
};

constexpr LocalText kOffer{"ls00414", "交換申請確認"}, kReceived{"ls00418", "交換受付確認"},
    kOutcome{"ls00420", "交換結果確認"};
constexpr LocalText kSendIt{"ls00415", "交換申請を行います。よろしいですか？"},
    kOffered{"ls00419", "上記アイテムが提示されています。"};

// Read by step without a range check, so it needs one row for each TradeStep, in the enum's order.
// asks() and showSlots() depend on it too.
const Look kLooks[] = {
    // by TradeStep
    {kOffer, kSendIt, OK_LEFT | CANCEL | COMMENT, false},
    {kReceived, kOffered, AGREE | REFUSE | CLOSE, false},
    {kOffer, kSendIt, OK_LEFT | CANCEL | COMMENT, true},
    {kReceived, kOffered, AGREE | REFUSE | CLOSE, true},
    {kReceived, {"ls00430", "交換が不成立となります。よろしいですか？"}, OK | COMMENT | CLOSE, true},
    {kReceived, {"ls00425", "交換を承認します。よろしいですか？"}, OK | COMMENT | CLOSE, true},
    {kOutcome,
     {"ls00421", "交換が成立しました。\n交換で得たアイテムは倉庫へ格納されます。"},
     OK | CLOSE,
     true},
    {kOutcome, {"ls00422", "交換は不成立となりました。"}, OK | CLOSE, true},
    {kOffer, {"ls00417", "交換が却下されました。"}, OK | CLOSE, false},
};

// The notice after a step's reply.
struct Notice
{
    LocalText title, text;
};
Notice noticeAfter(int step)
{
    switch (step) {
    case TRADE_OFFERED:
        return {{"ls00428", "交換拒否確認"}, {"ls00429", "交換を拒否しました。"}};
    case TRADE_CANCEL:
        return {kOutcome, {"ls00426", "交換が不成立となりました。"}};
    case TRADE_APPROVE:
        return {kOutcome, {"ls00427", "交換が成立しました。"}};
    // Serves the two steps that send an item, TRADE_PROPOSE and TRADE_ANSWER.
    default:
        return {{"ls00423", "交換申請完了"}, {"ls00424", "交換申請を行いました。"}};
    }
}

bool asks(int step) // and takes a comment
{
    return kLooks[step].buttons & COMMENT;
}

} // namespace

// mode carries two values: 11 is 9 + 2, so event products at TRADE_ANSWER. The class must keep
// m_event declared before m_item and m_otherItem, since members are initialised in that order and
// both lookups use it.
friendTrade::friendTrade(const StFriendData& other, int mode, int itemId, int volume,
                         const std::string& message, int tradeId, int otherItemId, int otherVolume)
    : m_friend(other), m_event(mode >= kEventTrade), m_item(tradeItem(itemId, m_event)),
      m_otherItem(tradeItem(otherItemId, m_event)), m_volume(volume), m_otherVolume(otherVolume),
      m_tradeId(tradeId), m_partnerMessage(message)
{
    load("friendTradePopup.csd");
    setButton("Button_dialog_ok", &friendTrade::button_ok);
    setButton("Button_dialog_ok_L", &friendTrade::button_ok);
    setButton("Button_dialog_ok2", &friendTrade::button_ok2);
    setButton("Button_dialog_cancel", &friendTrade::button_cancel);
    setButton("Button_dialog_cancel_R", &friendTrade::button_cancel);
    setButton("Button_comment", &friendTrade::button_comment);
    setCloseButton("Button_close", &friendTrade::button_close);
    setText("Message_text_Emoji", "ls01620", "※絵文字は使用しないでください。");
    // The remainder is already below 9, so the clamp only matters for a negative mode, which
    // becomes TRADE_PROPOSE.
    setStep(std::clamp(mode % kEventTrade, int(TRADE_PROPOSE), int(TRADE_FAILED)));
    fadeIn();
}

// --- what a step shows -----------------------------------------------------------------------------

void friendTrade::setStep(int step)
{
    m_step = step;
    const Look& look = kLooks[step];
    setText("Title_text", look.title.text());
    setText("Message_text_Title", look.message.text());
    for (unsigned i = 0; i < std::size(kEveryButton); ++i) {
        if (auto* button = part<engine::Button>(kEveryButton[i])) {
            const bool shown = look.buttons & (1u << i);
            button->setVisible(shown);
            button->setEnabled(shown);
        }
    }
    show("Message_text_Emoji", asks(step));
    showSlots();
    showComment();
}

// One item stands in the middle; of two, the player's own is the left one.
void friendTrade::showSlots()
{
    const bool two = kLooks[m_step].twoItems;
    const bool answering = m_step == TRADE_ANSWER;
    for (int slot = 1; slot <= 3; ++slot) {
        for (const char* name : {"GiftName_Text", "Num_text", "Gift_win", "Gift_img"}) {
            // Slot 1 compares false with two, slots 2 and 3 compare true with it: a single item
            // shows slot 1 alone, a pair shows 2 and 3.
            show(name + std::to_string(slot), (slot != 1) == two);
        }
    }
    show("Sprite_arrow", two);
    if (two) {
        // In TRADE_ANSWER m_item is the friend's offer and m_otherItem what the player gives for
        // it, so the two change places to keep the player's own on the left.
        answering ? showSlot(2, m_otherItem, m_otherVolume) : showSlot(2, m_item, m_volume);
        answering ? showSlot(3, m_item, m_volume) : showSlot(3, m_otherItem, m_otherVolume);
    } else {
        showSlot(1, m_item, m_volume);
    }
}

void friendTrade::showSlot(int slot, const TradeItem& item, int volume)
{
    const std::string number = std::to_string(slot);
    setText("GiftName_Text" + number, item.name);
    setText("Num_text" + number, localText("ls03094", "×") + formatNumber(volume));
    if (auto* picture = part<engine::Sprite>("Gift_img" + number)) {
        picture->setTexture(item.picture);
    }
}

void friendTrade::showComment()
{
    // A step that takes a comment shows the player's own words or the hint; the others show what
    // the partner wrote.
    if (asks(m_step)) {
        setText("Message_comment", m_comment.empty() ? commentHint() : m_comment);
    } else {
        setText("Message_comment", m_partnerMessage.empty() ? localText("ls01115", "メッセージはありません。")
                                                            : m_partnerMessage);
    }
}

// --- buttons ---------------------------------------------------------------------------------------

void friendTrade::button_ok(engine::Widget*)
{
    switch (m_step) {
    case TRADE_PROPOSE:
        // Set ahead of the request, so that the kind is in place when the reply is handled.
        m_connection->reply_kind = m_event ? REPLY_EVENT_TRADE_OFFER : REPLY_TRADE_OFFER;
        m_connection->item_exchange(m_friend.disp_user_id, m_event, m_comment, m_item.id, m_volume);
        awaitReply();
        break;
    case TRADE_ANSWER:
        answer("confirm", REPLY_TRADE_CONFIRM, m_otherItem.id, m_otherVolume);
        break;
    case TRADE_CANCEL:
        answer("cancel", REPLY_TRADE_CANCEL);
        break;
    case TRADE_APPROVE:
        answer("done", REPLY_TRADE_DONE);
        break;
    // TRADE_DONE, TRADE_CANCELLED and TRADE_FAILED: nothing is left to send. TRADE_OFFERED and
    // TRADE_CONFIRMED show no OK button.
    default: // read
        m_result = true;
        close_scene();
        break;
    }
    playSound(SE_DECIDE);
}

// Agrees: to look for something in return, or to what the friend gives.
void friendTrade::button_ok2(engine::Widget*)
{
    if (m_step == TRADE_OFFERED) {
        auto choice = friendTradePopup::create(m_friend, TRADE_OFFERED + (m_event ? kEventTrade : 0),
                                               m_item.id, m_volume, m_partnerMessage, m_tradeId);
        // Success travels down the stack: once the answer is sent, the choice closes with true and
        // this offer follows. On false the offer stays open for another decision.
        choice->pop_end = [this](bool sent) {
            if (sent) {
                m_result = true;
                close_scene();
            }
        };
        add(choice, kPopupZ);
    } else {
        // Nothing is sent yet. The same popup turns into the question, and its OK button then
        // sends "done".
        setStep(TRADE_APPROVE);
    }
    playSound(SE_DECIDE);
}

void friendTrade::button_cancel(engine::Widget*)
{
    if (m_step == TRADE_OFFERED) {
        // Refusing an offer goes out at once, while refusing the friend's answer first asks again
        // in TRADE_CANCEL.
        answer("fail", REPLY_TRADE_REFUSE);
    } else if (m_step == TRADE_CONFIRMED) {
        setStep(TRADE_CANCEL);
    } else {
        close_scene();
    }
    playSound(SE_DECIDE);
}

void friendTrade::button_comment(engine::Widget*)
{
    auto input = socialInputDialog::create(commentHint(), m_comment, INPUT_COMMENT);
    input->pop_end = [this](const std::string& text) {
        m_comment = text;
        showComment();
    };
    add(input, kPopupZ);
    playSound(SE_DECIDE);
}

void friendTrade::button_close(engine::Widget*)
{
    close_scene();
    playSound(SE_CANCEL);
}

// --- requests and replies --------------------------------------------------------------------------

void friendTrade::answer(const char* status, ReplyKind reply, int itemId, int volume)
{
    // Event replies are found by a fixed distance, so each plain trade kind passed in needs its
    // event twin at that same offset in ReplyKind.
    constexpr int kEventKinds = REPLY_EVENT_TRADE_OFFER - REPLY_TRADE_OFFER;
    m_connection->reply_kind = ReplyKind(reply + (m_event ? kEventKinds : 0));
    m_connection->item_exchange_reply(m_tradeId, status, itemId, volume, m_comment);
    awaitReply();
}

// For awards and missions.
void friendTrade::countTrade()
{
    game_cont->award_add(AWARD_TRADED, m_volume);
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->checkMissionAction(ACTION_TRADE, 0, 1);
    }
}

// The server may refuse an answer because the offer is over: whoever lists it looks again then.
void friendTrade::update(float seconds)
{
    // A proposal has trade id 0, so an error leaves its result alone and the player can try again.
    // Once true, the result stays true even if menu_state changes before the popup closes.
    m_result = m_result || (m_tradeId != 0 && mynetdata->menu_state == CONNECT_ERROR);
    friendTrade::gamePopup::update(seconds);
}

void friendTrade::setServerEnd(ServerEnd kind)
{
    if (kind != SERVER_END_SENT && kind != SERVER_END_ANSWERED) {
        return;
    }
    // Booking and notice both go by m_step, which must still be the step whose request was sent.
    bookResult();
    m_result = true;
    const Notice notice = noticeAfter(m_step);
    tellPlayer(*this, notice.title.text(), notice.text.text(), [this] { close_scene(); });
}

// What was sent leaves, what comes back or is received arrives.
void friendTrade::bookResult()
{
    // Items leave when they are sent, not when the trade is concluded: 3 pieces offered are taken
    // off at TRADE_PROPOSE and added again at TRADE_CANCEL. Refusing an offer at TRADE_OFFERED
    // books nothing, as the player had given nothing.
    switch (m_step) {
    case TRADE_PROPOSE:
        lose(m_item, m_volume);
        break;
    case TRADE_ANSWER:
        lose(m_otherItem, m_otherVolume);
        break;
    case TRADE_CANCEL:
        gain(m_item, m_volume);
        break;
    case TRADE_APPROVE:
        gain(m_otherItem, m_otherVolume);
        countTrade();
        break;
    default:
        break;
    }
}

void friendTrade::lose(const TradeItem& item, int volume)
{
    if (!m_event) {
        searchItemVolumeSub(item.id, volume);
    } else if (EVENT_PRODUCTS* held = heldEventProduct(item.id)) {
        held->volume -= volume;
    }
}

void friendTrade::gain(const TradeItem& item, int volume)
{
    if (!m_event) {
        searchItemVolumeAdd(item.id, volume);
        return;
    }
    if (EVENT_PRODUCTS* held = heldEventProduct(item.id)) {
        held->volume += volume;
    } else {
        // Without a record there is no count to raise, so a new one starts at volume.
        event_products.push_back(std::make_unique<EVENT_PRODUCTS>(EVENT_PRODUCTS{item.id, volume}));
    }
    // Reached for event products only, since the fragments return above.
    game_cont->event_collect(mynetdata->event_id, 1, 0, 0, 0, 0, {});
}
