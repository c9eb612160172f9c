// What is done about reports: ticked and deleted, withdrawn, received, answered.
#include "engine/sprite.h"
#include "net/connection.h"
#include "records/localized_string.h"
#include "records/reply_kinds.h"
#include "records/request_queues.h"
#include "records/text.h"
#include "social/friend_popups.h"
#include "social/social_window.h"
#include "social/trade_items.h"
#include "social/trades.h"
#include "social/wide_use.h"

#include <algorithm>

namespace {

constexpr const char *kAllSelect = "Button_all_select", *kDelete = "Button_del";

struct LocalText
{
    const char *key, *japanese;
};

std::string local(const LocalText& text, const std::string& nickname = {})
{
    // The nickname goes where the text has its %s. Texts without one are called with the empty
    // default.
    return formatText(localText(text.key, text.japanese), nickname);
}

constexpr LocalText kWithdrawn{"ls00201", "取り下げました。"}, kIsThatRight{"ls00203", "よろしいですか？"};

std::string orNoMessage(const std::string& message)
{
    return message.empty() ? localText("ls01115", "メッセージはありません。") : message;
}

} // namespace

// The texts of one withdrawal. The title heads both the question and the outcome. withdraw puts
// kIsThatRight after the question and kWithdrawn after done, which is why those two texts end in a
// line break.
struct socialWindow::Withdrawal
{
    LocalText title, question, done;
};

// --- ticking and deleting --------------------------------------------------------------------------

void socialWindow::setReportPanel()
{
    const int reports = m_traits.reportPanel;
    panelText(reports, "upper_text", local({"ls00005", "チェックボックスに印をつけて、「削除」を押すと、"}));
    panelText(reports, "lower_text", local({"ls00006", "報告を削除することができます。"}));
    setEmptyText(reports, local({"ls00007", "現在報告がありません。"}));
    // m_allSelected is read at the tap and not when the panel is set up, so one button ticks and
    // unticks in turn.
    panelButton(reports, kAllSelect, [this] { markAll(!m_allSelected); });
    panelButton(reports, kDelete, [this] { button_del(); });
}

void socialWindow::showReportButtons(bool shown)
{
    showIn(m_traits.reportPanel, kAllSelect, shown);
    showIn(m_traits.reportPanel, kDelete, shown);
}

void socialWindow::button_check(engine::Widget* sender)
{
    const StNotificationData* report = rowOf(m_reports, sender);
    // Found by tag and not by position: m_checkMarks may hold empty entries, and a mark's tag is
    // the place of its report in the whole list, not on the page.
    const auto mark = std::ranges::find_if(
        m_checkMarks, [&](const auto& one) { return one && one->tag() == sender->tag(); });
    if (report && mark != m_checkMarks.end()) {
        (*mark)->setVisible(!(*mark)->visible());
    }
}

// Only the page on show has ticks.
void socialWindow::markAll(bool ticked)
{
    m_allSelected = ticked;
    for (const auto& mark : m_checkMarks) {
        if (mark) {
            mark->setVisible(ticked);
        }
    }
    engine::Node* reports = panel(m_traits.reportPanel);
    // The panel or the button may be missing; the ticks and the flag are set all the same. The
    // picture shows what the next tap will do, so it offers the release once the reports are
    // ticked.
    if (auto* button = reports ? reports->find<engine::Button>(kAllSelect) : nullptr) {
        const std::string name = ticked ? "res/friend/btn_allrelease" : "res/friend/btn_allselect";
        button->setPictures(name + ".png", name + "_on.png");
    }
}

void socialWindow::button_del()
{
    const LocalText title{"ls00196", "削除確認"};
    std::vector<long> ids;
    for (const auto& mark : m_checkMarks) {
        // The tag is used as an index into m_reports, so a mark beyond the list is passed over:
        // with 3 reports, tag 3 is skipped. std::ssize keeps the comparison signed.
        if (mark && mark->visible() && mark->tag() < std::ssize(m_reports)) {
            ids.push_back(m_reports[std::size_t(mark->tag())].notification_id);
        }
    }
    if (ids.empty()) {
        tell({local(title), local({"ls00198", "チェックボックスにチェックが\n入っていません。"})});
        return;
    }
    // ids is captured by value: what gets deleted is what was ticked when the question opened,
    // even if the ticks or the list change before the player agrees.
    ask({local(title),
         local({"ls00197", "現在表示しているページの、\n選択中の報告を全て削除します。\nよろしいですか？"})},
        {local({"ls00194", "削除完了"}), local({"ls00195", "選択中の報告を全て削除しました。"})},
        [this, ids] { request(m_traits.deletion).notification_delete(ids); });
}

// It goes at once: should the game end before the player has read the outcome, nothing is left to tap.
void socialWindow::reportSettled()
{
    // The exchange leaves 0 behind, so a second call for the same report sends nothing.
    if (const int id = std::exchange(m_report.notification_id, 0)) {
        game_cont->notification_del({id});
    }
}

// By the window's own request, which the next list can't overtake; its answer asks for that.
void socialWindow::deleteReport()
{
    // Leaves 0 in m_report as well, so a later reportSettled doesn't send the same report again.
    request(m_traits.deletion).notification_delete({std::exchange(m_report.notification_id, 0)});
}

// --- questions and their outcome -------------------------------------------------------------------

void socialWindow::tell(const Announcement& notice, std::function<void()> closed)
{
    // closed may be empty, as when button_del finds no ticks, and calling an empty std::function
    // would throw. The popup's answer is ignored, since a notice has nothing to refuse.
    open(wideUsePopup::create(WIDE_NOTICE, notice.title, notice.text), [closed = std::move(closed)](bool) {
        if (closed) {
            closed();
        }
    });
}

void socialWindow::ask(const Announcement& question, const Announcement& done, std::function<void()> send)
{
    open(wideUsePopup::create(WIDE_CONFIRM, question.title, question.text),
         [this, done, send = std::move(send)](bool ok) {
             // m_done is set only on consent and before send, so that announce finds the text when
             // the reply comes. A refusal sends nothing and leaves m_done as it was.
             if (ok) {
                 m_done = done;
                 send();
             }
         });
}

// Tells what was done, if the player has asked for it, and goes on when he has read it.
void socialWindow::announce(std::function<void()> then)
{
    // Taken out and cleared at once, so an outcome is told a single time. An empty title means
    // that none is waiting; then runs straight away in that case and must not be empty.
    const Announcement done = std::exchange(m_done, {});
    if (done.title.empty()) {
        then();
    } else {
        tell(done, std::move(then));
    }
}

// --- withdrawing -----------------------------------------------------------------------------------

void socialWindow::withdraw(engine::Widget* sender, const Withdrawal& texts, std::function<void()> send)
{
    const StNotificationData* report = rowOf(m_reports, sender);
    if (!report) {
        return;
    }
    // A copy, since the row may be replaced while the question is open. The send callbacks and
    // creditWithdrawn work from m_report and not from the row.
    m_report = *report;
    const std::string name = partnerOf(sender).nickname;
    ask({local(texts.title), local(texts.question, name) + local(kIsThatRight)},
        {local(texts.title), local(texts.done, name) + local(kWithdrawn)}, std::move(send));
}

void socialWindow::button_cancel(engine::Widget* sender)
{
    withdraw(sender,
             {{"ls00199", "フレンド申請中止"},
              {"ls00202", "%sさんへのフレンド申請を取り下げます。\n"},
              {"ls00200", "%sさんへのフレンド申請を\n"}},
             [this] {
                 // friendCancelReply chooses by the source whom to tell, so it is set before the
                 // request goes out.
                 m_connection->cancel_source = CANCEL_FRIEND_WINDOW;
                 request(m_traits.lists).friend_cancel(m_report.disp_user_id);
             });
}

void socialWindow::button_trade_cancel(engine::Widget* sender)
{
    withdraw(sender,
             {{"ls03055", "トレード申請中止"},
              {"ls03057", "%sさんへの交換申請を取り下げます。\n"},
              {"ls03056", "%sさんへの交換申請を\n"}},
             [this] {
                 // Looked up when the player agrees and not at the tap, so no pointer into the
                 // trades is kept while the question is open.
                 const StTradeData* trade = tradeOf(m_report);
                 request(m_traits.tradeWithdrawal)
                     .item_exchange_reply(trade ? trade->trade_id : 0, "stop", 0, 0, "");
             });
}

void socialWindow::button_gift_cancel(engine::Widget* sender)
{
    // Uses the fixed kind REPLY_GIFT_WITHDRAW, where the trade's withdrawal takes its kind from
    // m_traits. creditWithdrawn and friendListReply both test for it.
    withdraw(sender,
             {{"ls03058", "ギフト中止"},
              {"ls03060", "%sさんへのギフトを取り下げます。\n"},
              {"ls03059", "%sさんへのギフトを\n"}},
             [this] { request(REPLY_GIFT_WITHDRAW).gift_stop(m_report.external_id); });
}

// The player gets back what the offer or the gift had taken; once, should the report stay.
void socialWindow::creditWithdrawn()
{
    // Goes by the kind on the connection, so this has to run while that is still the kind of the
    // withdrawal. Under any other kind nothing is credited.
    if (m_connection->reply_kind == m_traits.tradeWithdrawal) {
        const auto trade = std::ranges::find(m_trades, m_report.external_id, &StTradeData::trade_id);
        // The exchange sets "stop" and gives back the old status: a trade at "offer" is credited
        // on the first call, and a second call finds "stop" and adds nothing.
        if (trade != m_trades.end() && std::exchange(trade->trade_status, "stop") != "stop") {
            credit(trade->send_item_id, trade->send_volume);
        }
    } else if (m_connection->reply_kind == REPLY_GIFT_WITHDRAW) {
        const auto gift = std::ranges::find(m_sentGifts, m_report.external_id, &StGiftData::gift_id);
        if (gift != m_sentGifts.end()) {
            // Here the erased entry, and not a status, prevents a second credit. The credit must
            // come first, because erasing invalidates the iterator it reads from.
            credit(gift->gift_key, gift->gift_volume);
            m_sentGifts.erase(gift);
        }
    }
}

// --- receiving -------------------------------------------------------------------------------------

void socialWindow::showGift(const Announcement& news, std::function<void()> received)
{
    // Goes by m_report, which the caller must have set. If no gift belongs to it, no popup opens
    // and received never runs.
    const StGiftData* gift = giftOf(m_report);
    if (!gift) {
        return;
    }
    const std::string things =
        nameAndCount(tradeItem(gift->gift_key, m_traits.event).name, gift->gift_volume);
    open(wideUsePopup::create(m_traits.event ? WIDE_EVENT_GIFT : WIDE_GIFT, news.title,
                              things + "\n" + news.text, false, false, gift->gift_key,
                              orNoMessage(gift->gift_comment)),
         [received = std::move(received)](bool ok) {
             if (ok) {
                 received();
             }
         });
}

void socialWindow::button_recieve_gift(engine::Widget* sender)
{
    const StNotificationData* report = rowOf(m_reports, sender);
    if (!report) {
        return;
    }
    // Set before showGift, which finds the gift through it, and kept for the request and for
    // creditGift after that.
    m_report = *report;
    // "gift_trade" is the yield of a trade and gets the trade's wording; any other gift names the
    // partner who sent it.
    const Announcement news =
        report->notice_code == "gift_trade"
            ? Announcement{local({"ls00420", "交換結果確認"}), local({"ls00427", "交換が成立しました。"})}
            : Announcement{local({"ls00214", "ギフトが届いています"}),
                           local({"ls00215", "%sさんからもらいました！"}, partnerOf(sender).nickname)};
    showGift(news, [this] { request(m_traits.gift).gift_unseal(m_report.external_id); });
}

void socialWindow::creditGift()
{
    const auto gift = std::ranges::find(m_gifts, m_report.external_id, &StGiftData::gift_id);
    // flg_unsealed goes from 0 to 1 with the first credit. A gift already at 1, or one no longer
    // in the list, adds nothing to the stock.
    if (gift != m_gifts.end() && std::exchange(gift->flg_unsealed, 1) == 0) {
        credit(gift->gift_key, gift->gift_volume);
    }
}

// A present in return; the report has done its duty then.
void socialWindow::button_gift(engine::Widget* sender)
{
    const StNotificationData* report = rowOf(m_reports, sender);
    const StFriendData partner = partnerOf(sender);
    // Without an id there is nobody to send to, so no popup opens and the report stays.
    if (report && !partner.disp_user_id.empty()) {
        m_report = *report;
        open(friendGiftPopup::create(partner, sender->tag()), [this](bool sent) {
            // Deleted only after something was sent; if the player closes the popup without
            // sending, he can still use the report later.
            if (sent) {
                deleteReport();
            }
        });
    }
}

// --- trades ----------------------------------------------------------------------------------------

void socialWindow::button_trade_action(engine::Widget* sender)
{
    const StNotificationData* report = rowOf(m_reports, sender);
    if (!report) {
        return;
    }
    m_report = *report;
    // A trade in the list is shown by its own status. What follows is for a report without one,
    // where notice_code alone gives the outcome.
    if (const StTradeData* trade = tradeOf(*report)) {
        showTrade(*trade, partnerOf(sender));
        return;
    }
    const LocalText outcome = report->notice_code == "trade_cancel"
                                  ? LocalText{"ls00422", "交換は不成立となりました。"}
                                  : LocalText{"ls00417", "交換が却下されました。"};
    const Announcement news{local({"ls00420", "交換結果確認"}), local(outcome)};
    // If there is something to receive, the news comes in the gift popup and leads to gift_unseal.
    // Otherwise it is just told, and the report is deleted once the player has closed it.
    if (whatCanBeDone(*report) == Deed::Receive) {
        showGift(news, [this] { request(m_traits.gift).gift_unseal(m_report.external_id); });
    } else {
        tell(news, [this] { deleteReport(); });
    }
}

// What the player is offered or gets comes first.
void socialWindow::showTrade(const StTradeData& trade, const StFriendData& partner)
{
    struct Side
    {
        int item, volume;
    };
    const Side sent{trade.send_item_id, trade.send_volume};
    const Side exchanged{trade.exchange_item_id, trade.exchange_volume};
    const std::string sentMessage = orNoMessage(trade.send_message);
    // One row per status the popup can show. If 3 of item 12 were sent for 5 of item 40, "offer"
    // shows the 3 of item 12 alone, with {0, 0} as second side, while "done" puts the 5 of item 40
    // first. message refers to a local or to the trade, so the table must not outlive this call.
    const struct
    {
        std::string_view status;
        int step;
        Side first, second;
        const std::string& message;
    } looks[] = {{"offer", TRADE_OFFERED, sent, {0, 0}, sentMessage},
                 {"confirm", TRADE_CONFIRMED, sent, exchanged, trade.exchange_message},
                 {"done", TRADE_DONE, exchanged, sent, sentMessage},
                 {"cancel", TRADE_CANCELLED, exchanged, sent, sentMessage},
                 {"fail", TRADE_FAILED, sent, exchanged, trade.exchange_message}};
    for (const auto& look : looks) {
        // A status without a row opens nothing, for instance the "stop" that creditWithdrawn sets.
        if (look.status == trade.trade_status) {
            open(friendTrade2Popup::create(partner, look.step + (m_traits.event ? kEventTrade : 0),
                                           look.first.item, look.first.volume, look.message,
                                           m_report.external_id, look.second.item, look.second.volume),
                 [this, read = whatCanBeDone(m_report) == Deed::Read](bool finished) {
                     // read was worked out when the popup opened, because m_report can change
                     // before it closes: reportSettled sets its id to 0 once an answer is in. A
                     // report that was just to be read is deleted now; after any other finished
                     // deed the list is loaded afresh.
                     if (finished && read) {
                         deleteReport();
                     } else if (finished) {
                         loadReports();
                     }
                 });
        }
    }
}
