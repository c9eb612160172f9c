// Rows of reports: which are listed, what each one says and offers, which can be ticked.
#include "engine/settings.h"
#include "engine/sprite.h"
#include "net/connection.h"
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
// With kPageRows at 20 this makes 180 reports at most. The event window has no such limit.
constexpr int kMostPages = 9;  // of the friend window
constexpr int kOfTheEvent = 1; // notice_place, gift_type, trade_type

// Finds the row whose id, given as a pointer to member, equals the report's external_id. The
// result points into the list and is good only until that list is set again.
template <class Row>
const Row* subjectIn(const std::vector<Row>& rows, int Row::*id, const StNotificationData& report)
{
    const auto found = std::ranges::find(rows, report.external_id, id);
    return found == rows.end() ? nullptr : &*found;
}

} // namespace

// --- what a report is about ------------------------------------------------------------------------

const StGiftData* socialWindow::giftOf(const StNotificationData& report) const
{
    // The kind decides which list is searched, as the external_id alone doesn't say whether it
    // means a received gift, a sent one or a trade.
    const ReportKind kind = kindOf(report);
    return kind == ReportKind::Gift       ? subjectIn(m_gifts, &StGiftData::gift_id, report)
           : kind == ReportKind::SentGift ? subjectIn(m_sentGifts, &StGiftData::gift_id, report)
                                          : nullptr;
}

const StTradeData* socialWindow::tradeOf(const StNotificationData& report) const
{
    return kindOf(report) == ReportKind::Trade ? subjectIn(m_trades, &StTradeData::trade_id, report)
                                               : nullptr;
}

Deed socialWindow::whatCanBeDone(const StNotificationData& report) const
{
    // Someone unknown gives an empty status, and the friendship is then judged by that.
    const StFriendData* other = get_frienddata(report.disp_user_id);
    return deedOf(report, {tradeOf(report), giftOf(report),
                           other ? std::string_view(other->friend_request_status) : ""});
}

// Gifts and trades are told whoever the other one is; what isn't known of him stays empty.
std::optional<StFriendData> socialWindow::senderOf(const StNotificationData& report) const
{
    const ReportKind kind = kindOf(report);
    // A Plain report needs a friend: help from somebody who is no longer one isn't listed. The
    // other kinds take anyone whom get_frienddata knows.
    const StFriendData* known =
        kind == ReportKind::Plain ? friendOf(report.disp_user_id) : get_frienddata(report.disp_user_id);
    if (known) {
        return *known;
    }
    if (kind == ReportKind::Plain || kind == ReportKind::Friendship) {
        return std::nullopt;
    }
    // Only the id and the name come from the report. That is enough for the row's text and for
    // knowing whom it concerns.
    StFriendData stranger;
    stranger.disp_user_id = report.disp_user_id;
    stranger.nickname = report.user_name;
    return stranger;
}

// Gifts and trades of event items are told by the event window, all others by the friend window.
bool socialWindow::belongsHere(const StNotificationData& report) const
{
    // The trade or gift itself says where it belongs. The report's notice_place counts only when
    // neither is found, as with Plain and Friendship reports or when the thing is gone.
    const StTradeData* trade = tradeOf(report);
    const StGiftData* gift = giftOf(report);
    const int place = trade ? trade->trade_type : gift ? gift->gift_type : report.notice_place;
    // A place of 1 goes to the event window and any other value to the friend window, so no report
    // is listed in both.
    return (place == kOfTheEvent) == m_traits.event;
}

// --- the list --------------------------------------------------------------------------------------

// The newest report comes last in the list and first on the screen.
std::vector<socialWindow::ToldReport> socialWindow::toldReports() const
{
    // Each entry refers to its report in m_reports instead of copying it, so the result must not
    // be kept beyond the next setNotificationList.
    std::vector<ToldReport> told;
    for (const StNotificationData& report : std::views::reverse(m_reports)) {
        const ReportLook* look = lookOf(report.notice_code, whatCanBeDone(report));
        const std::optional<StFriendData> sender = senderOf(report);
        // The walk goes from new to old, so a friendship report already told is the newer one. If
        // a player has two, the later gets the row and the earlier is skipped.
        const auto asksToo = [&report](const ToldReport& newer) {
            return kindOf(newer.report) == ReportKind::Friendship &&
                   newer.report.disp_user_id == report.disp_user_id;
        };
        const bool repeated = kindOf(report) == ReportKind::Friendship && std::ranges::any_of(told, asksToo);
        if (look && sender && belongsHere(report) && !repeated) {
            told.push_back({report, *look, *sender});
        }
    }
    return told;
}

int socialWindow::getNotificationCnt() const
{
    return int(std::ranges::count_if(toldReports(), [this](const ToldReport& told) {
        // Strictly greater, so the newest report already shown doesn't count as new again.
        return told.report.notification_id > mynetdata->*m_traits.seenReport;
    }));
}

void socialWindow::showReports()
{
    // The marks belong to the rows that are about to be replaced. addCheckBox fills the list again
    // with those of the new page.
    m_checkMarks.clear();
    markAll(false);
    const std::vector<ToldReport> told = toldReports();
    const int count = int(told.size()), first = pages().page() * kPageRows;
    // Rounds up: 41 reports give (41 + 19) / 20 = 3 pages, and none give 0.
    const int pageCount = (count + kPageRows - 1) / kPageRows;
    pages().count(m_traits.event ? pageCount : std::min(pageCount, kMostPages));
    engine::ListView& list = beginRows();
    const double seen = mynetdata->*m_traits.seenReport;
    double newest = seen;
    // Only the page on show is built, for instance places 20 to 39 on page 1, and only its reports
    // can raise the seen mark.
    for (int place = first; place < std::min(first + kPageRows, count); ++place) {
        newest = std::max(newest, double(told[std::size_t(place)].report.notification_id));
        list.append(reportRow(told[std::size_t(place)]));
    }
    m_rows.end();
    showEmptyText(count == 0);
    showReportButtons(count > 0);
    // The mark goes up only after all rows are built, because reportRow compares with the old
    // value to place the "new" picture. Raised earlier, it would hide that picture. Without
    // anything newer the settings aren't written.
    if (newest > seen) {
        mynetdata->*m_traits.seenReport = newest;
        engine::settings().setDouble(m_traits.seenReportKey, newest);
        engine::settings().flush();
    }
}

// Asked for when the lists are whole. The request of a blocked player is missing there too, and waits.
void socialWindow::dropSettledReports()
{
    // Goes through all reports, also those that the other window would tell. m_reports itself
    // stays as it is, and the settled ones get no row since they have no look.
    std::vector<long> settled;
    for (const StNotificationData& report : m_reports) {
        if (kindOf(report) != ReportKind::Friendship && whatCanBeDone(report) == Deed::None) {
            settled.push_back(report.notification_id);
        }
    }
    if (!settled.empty()) {
        game_cont->notification_del(settled);
    }
}

engine::Ref<engine::Node> socialWindow::reportRow(const ToldReport& told)
{
    const auto& [report, look, sender] = told;
    auto row = emptyRow(sender);
    // The place in m_reports, not on the screen: the newest of five reports is the top row but has
    // the tag 4. The subtraction works only because told refers to the element itself; with a copy
    // it would be meaningless.
    const int place = int(&report - m_reports.data());
    const TextLook left{.anchor = {0, 0.5f}, .align = engine::Align::Left};
    TextLook name = left, text = left;
    name.color = kNameInk;
    text.color = kInk;
    text.area = {340, 20};
    text.size = 14;
    addText(*row, sender.nickname + "   " + report.notification_date, {133, 46}, name);
    addText(*row, reportText(told), {126, 17}, text);
    if (report.notice_code == "gift") {
        addSprite(*row, "res/friend/icon_gift.png", {kIconX, kMiddle});
    } else if (!m_traits.event) {
        addRelation(*row, sender);
    }
    // The second picture alone decides the layout: two buttons side by side, or one in the middle.
    if (look.second.picture) {
        addRowButton(*row, look.first, kFirstButtonX, place);
        addRowButton(*row, look.second, kSecondButtonX, place);
    } else {
        addRowButton(*row, look.first, kSingleButtonX, place);
    }
    if (look.deed == Deed::Read) { // what still waits can't be ticked away
        addCheckBox(*row, place);
    }
    if (report.notification_id > mynetdata->*m_traits.seenReport) {
        addSprite(*row, "res/Bulletin_board/bulletin_icon_new.png", kNewMark).setZ(1);
    }
    return row;
}

std::string socialWindow::reportText(const ToldReport& told) const
{
    // Looks without a key, such as mission_clear, carry their message in the sender's comment.
    if (!told.look.key) {
        return told.sender.profile_comment;
    }
    const std::string text = localText(told.look.key, told.look.japanese);
    // Trades, friendships and Plain reports have no gift, and their text is used as it is.
    const StGiftData* gift = giftOf(told.report);
    if (!gift) {
        return text;
    }
    const std::string name = giftName(gift->gift_key);
    // English puts a sign between name and number, as in "name ×3". In Japanese the number follows
    // the name directly and the counter comes from the text.
    const char* times = !inEnglish() ? "" : " ×";
    // The "gift" text takes name and number as two values, %s and %d. The others have a single %s,
    // so both are joined first.
    return told.report.notice_code == "gift"
               ? formatText(text, name, gift->gift_volume)
               : formatText(text, name + times + formatNumber(gift->gift_volume));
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
    // The tick is a sprite of its own over the frame, hidden at first. Frame and tick carry the
    // same tag, the report's place in m_reports, so each can be traced to its report.
    engine::Sprite& mark = addSprite(row, "res/common/icon_check.png", {kTickX, kMiddle});
    mark.setTag(tag);
    mark.setVisible(false);
    m_checkMarks.push_back(&mark);
}
