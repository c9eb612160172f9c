// Rows of reports: which are listed, what each one says and offers, which can be ticked.
#include "engine/settings.h"
#include "engine/sprite.h"
#include "records/localized_string.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/text.h"
#include "social/social_window.h"

#include <algorithm>
#include <ranges>

namespace {

constexpr float kMiddle = 29, kIconX = 481, kTickX = 25;
constexpr float kFirstButtonX = 537, kSecondButtonX = 607, kSingleButtonX = 570;
constexpr engine::Vec2 kNewMark{20.5f, 44.5f};
constexpr engine::Color kNameInk{245, 255, 139, 255}, kInk{114, 90, 64, 255};
constexpr int kMostPages = 9; // of the friend window
constexpr int kEventType = 1; // of gifts and trades

} // namespace

// --- what a report is about ------------------------------------------------------------------------

const StGiftData* socialWindow::giftOf(const StNotificationData& report) const
{
    const auto found = std::ranges::find(m_gifts, report.external_id, &StGiftData::gift_id);
    return found == m_gifts.end() ? nullptr : &*found;
}

const StTradeData* socialWindow::tradeOf(const StNotificationData& report) const
{
    const auto found = std::ranges::find(m_trades, report.external_id, &StTradeData::trade_id);
    return found == m_trades.end() ? nullptr : &*found;
}

// Friend requests look different on either side, gifts before and after they were opened.
std::string socialWindow::lookCode(const StNotificationData& report, const StFriendData& sender) const
{
    const StGiftData* gift = giftOf(report);
    const bool opened = gift && gift->flg_unsealed == 1;
    return report.notice_code == "friend"                              ? sender.friend_request_status
           : report.notice_code == "gift" && opened && !m_traits.event ? "gift_opened"
                                                                       : report.notice_code;
}

// Nothing can be done about it any more. A trade that was refused is told in any case.
bool socialWindow::isOutdated(const StNotificationData& report, const ReportLook& look) const
{
    const StGiftData* gift = giftOf(report);
    const StTradeData* trade = tradeOf(report);
    switch (look.about) {
    case ReportLook::Nothing:
        return true;
    case ReportLook::Trade:
        return trade ? trade->trade_status == "stop" : !m_traits.event;
    case ReportLook::Gift:
        return gift ? report.notice_code == "gift_trade" && gift->flg_unsealed == 1
                    : !m_traits.event && report.notice_code != "trade_fail";
    default:
        return false;
    }
}

// Gifts and trades of event items are told by the event window, all others by the friend window.
bool socialWindow::belongsHere(const StNotificationData& report, const ReportLook& look) const
{
    const StTradeData* trade = tradeOf(report);
    const StGiftData* gift = giftOf(report);
    switch (look.about) {
    case ReportLook::Trade:
        return trade && (trade->trade_type == kEventType) == m_traits.event;
    case ReportLook::Gift:
        return gift ? (gift->gift_type == kEventType) == m_traits.event : !m_traits.event;
    default:
        return true;
    }
}

// --- the list --------------------------------------------------------------------------------------

// The newest report comes last in the list and first on the screen.
void socialWindow::showReports()
{
    m_checkMarks.clear();
    markAll(false);
    engine::ListView& list = beginRows();
    const int first = pages().page() * kPageRows;
    double& newestSeen = mynetdata->*m_traits.seenReport;
    double newest = newestSeen;
    int counted = 0, shown = 0;
    std::vector<long> outdated;
    for (StNotificationData& report : std::views::reverse(m_reports)) {
        const StFriendData* sender = senderOf(report);
        if (!sender) {
            continue;
        }
        if (counted < first || shown == kPageRows) {
            ++counted;
            continue;
        }
        const ReportLook* look = lookOf(lookCode(report, *sender));
        if (look && isOutdated(report, *look)) {
            if (report.notification_id != 0) {
                outdated.push_back(std::exchange(report.notification_id, 0)); // once
            }
        } else if (!look || !belongsHere(report, *look)) {
            counted += m_traits.event; // the event window keeps its place free
        } else {
            ++counted;
            ++shown;
            newest = std::max(newest, double(report.notification_id));
            list.append(reportRow(report, *look, *sender));
        }
    }
    m_rows.end();
    showEmptyText(shown == 0);
    showReportButtons(shown > 0);
    if (pages().pages() == 0 && shown > 0) {
        const int pageCount = (counted + kPageRows - 1) / kPageRows;
        pages().count(m_traits.event ? pageCount : std::min(pageCount, kMostPages));
    }
    if (!outdated.empty()) {
        game_cont->notification_del(outdated);
    }
    if (newest > newestSeen) {
        newestSeen = newest;
        engine::settings().setDouble(m_traits.seenReportKey, newest);
        engine::settings().flush();
    }
}

engine::Ref<engine::Node> socialWindow::reportRow(const StNotificationData& report, const ReportLook& look,
                                                  const StFriendData& sender)
{
    auto row = emptyRow(sender);
    const int place = int(&report - m_reports.data());
    const TextLook left{.anchor = {0, 0.5f}, .align = engine::Align::Left};
    TextLook name = left, text = left;
    name.color = kNameInk;
    name.font = "";
    text.color = kInk;
    text.area = {340, 20};
    text.size = !inEnglish() ? 14.0f : 12.0f;
    addText(*row, sender.nickname + "   " + report.notification_date, {133, 46}, name);
    addText(*row, reportText(report, look, sender), {126, 17}, text);
    if (report.notice_code == "gift") {
        addSprite(*row, "res/friend/icon_gift.png", {kIconX, kMiddle});
    } else if (!m_traits.event) {
        addRelation(*row, sender);
    }
    if (look.second.picture) {
        addRowButton(*row, look.first, kFirstButtonX, place);
        addRowButton(*row, look.second, kSecondButtonX, place);
    } else {
        addRowButton(*row, look.first, kSingleButtonX, place);
    }
    const StGiftData* gift = giftOf(report);
    if (IsCheckMark(report.notice_code, gift && gift->flg_unsealed != 0)) {
        addCheckBox(*row, place);
    }
    if (report.notification_id > mynetdata->*m_traits.seenReport) {
        addSprite(*row, "res/Bulletin_board/bulletin_icon_new.png", kNewMark).setZ(1);
    }
    return row;
}

std::string socialWindow::reportText(const StNotificationData& report, const ReportLook& look,
                                     const StFriendData& sender) const
{
    if (!look.key) {
        return sender.profile_comment;
    }
    std::string text = localText(look.key, look.japanese);
    const StGiftData* gift = giftOf(report);
    if (look.about != ReportLook::Gift || !gift) {
        return text;
    }
    const std::string name = giftName(gift->gift_key);
    const char* times = !inEnglish() ? "" : " ×";
    return report.notice_code == "gift" ? formatText(text, name, gift->gift_volume)
                                        : formatText(text, name + times + formatNumber(gift->gift_volume));
}

// --- ticks -----------------------------------------------------------------------------------------

// What still waits for an answer can't be ticked away.
bool socialWindow::IsCheckMark(const std::string& code, bool opened) const
{
    constexpr std::string_view kWaiting[] = {"gift_send",  "trade_offer",  "trade_request", "trade_confirm",
                                             "trade_done", "trade_cancel", "trade_fail",    "gift_trade"};
    return code == "gift" ? m_traits.event || opened
                          : std::ranges::find(kWaiting, code) == std::end(kWaiting);
}

void socialWindow::addCheckBox(engine::Node& row, int tag)
{
    constexpr const char* kFrame = "res/common/icon_checkframe.png";
    auto frame = engine::make<engine::Button>(kFrame, kFrame);
    frame->setAnchor(0.5f, 0.5f);
    frame->setPosition(kTickX, kMiddle);
    wire(*frame, [this](engine::Widget* sender) { button_check(sender); });
    frame->setName("icon_checkframe");
    row.add(frame, 0, tag);
    engine::Sprite& mark = addSprite(row, "res/common/icon_check.png", {kTickX, kMiddle});
    mark.setTag(tag);
    mark.setVisible(false);
    m_checkMarks.push_back(&mark);
}
