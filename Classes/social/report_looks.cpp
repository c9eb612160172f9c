// What the reports of each kind say and offer, and where else the two windows differ by a value.
#include "records/reply_kinds.h"
#include "records/session.h"
#include "social/event_window.h"
#include "social/friend_window.h"

#include <algorithm>

// Defined outside the class, for all that builds rows. Looks has its own copies with the same
// values, so a new picture or handler has to go into both.
constinit const socialWindow::RowButton socialWindow::kVisit{"res/friend/btn_visit_mini",
                                                             &socialWindow::button_visit_list_action},
    socialWindow::kCard{"res/friend/btn_detail_mini", &socialWindow::button_detail_list_action};

// Being a member of socialWindow, it may name the protected button handlers. A look is found by
// code and deed together, so one code can stand in a table several times, as trade_fail does with
// Receive and with Read.
struct socialWindow::Looks
{
    using enum Deed;

    // The tables below are constexpr and can only be built from constexpr values. The kVisit of
    // the window is merely const, which isn't enough for a class type, hence this copy and the
    // next.
    static constexpr RowButton kVisit{"res/friend/btn_visit_mini", &socialWindow::button_visit_list_action};
    static constexpr RowButton kCard{"res/friend/btn_detail_mini", &socialWindow::button_detail_list_action};
    // The visit is what the report calls for.
    static constexpr RowButton kFollow{"res/friend/btn_visit_mini",
                                       &socialWindow::button_visit_list_action_del};
    static constexpr RowButton kWrite{"res/friend/btn_reply_mini", &socialWindow::button_detail_list_action3};
    static constexpr RowButton kAnswerFriend{"res/friend/btn_consent_mini",
                                             &socialWindow::button_detail_list_action4};
    // The three stop buttons share a picture and differ in the handler, as a friend request, a
    // trade and a gift are each taken back in their own way.
    static constexpr RowButton kStopFriend{"res/friend/btn_quit_mini", &socialWindow::button_cancel};
    static constexpr RowButton kStopTrade{"res/friend/btn_quit_mini", &socialWindow::button_trade_cancel};
    static constexpr RowButton kStopGift{"res/friend/btn_quit_mini", &socialWindow::button_gift_cancel};
    static constexpr RowButton kShow{"res/friend/btn_confirmation_mini", &socialWindow::button_trade_action};
    static constexpr RowButton kReceive{"res/friend/btn_gift_mini", &socialWindow::button_recieve_gift};
    static constexpr RowButton kGiveBack{"res/friend/btn_report_gift", &socialWindow::button_gift};
    static constexpr RowButton kYes{"res/friend/btn_consent_mini", nullptr};
    static constexpr RowButton kNo{"res/friend/btn_denial_mini", nullptr};

    // Keys that several rows use. The Japanese text beside the key may still differ: raid_help and
    // order_mission_coop share kHelped but each has its own.
    static constexpr const char *kHelped = "ls03013", *kCalls = "ls03123", *kResult = "ls00191";

    // Gifts and trades, each in the window that their items belong to.
    static constexpr ReportLook kOfItems[] = {
        {"gift", Receive, "ls00192", "%s%d個を贈られました。", kReceive},
        {"gift_trade", Receive, "ls03095", "%s個と交換しました。", kReceive},
        {"trade_offer", Withdraw, "ls03061", "交換申請を出しました。", kVisit, kStopTrade},
        {"trade_request", Answer, "ls00189", "交換申請が届いています。", kShow},
        {"trade_confirm", Approve, "ls00190", "交換条件が提示されました。", kShow},
        {"trade_done", Read, kResult, "交換結果が届いています。", kShow},
        {"trade_cancel", Receive, kResult, "交換結果が届いています。", kShow},
        {"trade_fail", Receive, kResult, "交換結果が届いています。", kShow},
        {"trade_fail", Read, kResult, "交換結果が届いています。", kShow},
        {"mission_clear", Read, nullptr, nullptr, kYes, kNo},
        {"help", Read, nullptr, nullptr, kYes, kNo},
    };
    // Searched before kOfItems by the friend window. "gift" stands here with Read and there with
    // Receive: once unsealed, a gift of type 0 moves from the one look to the other and offers a
    // gift in return. The rows without a key show the sender's comment as their text.
    static constexpr ReportLook kOfFriends[] = {
        {"friend", Answer, "ls00186", "フレンド申請が届いています。", kVisit, kAnswerFriend},
        {"friend", Withdraw, "ls00187", "フレンド申請を出しました。", kVisit, kStopFriend},
        {"clean_help", Read, "ls03012", "掃除の手伝いをしてくれました。", kVisit, kWrite},
        {"raid_help", Read, kHelped, "レイドの手伝いをしてくれました。", kVisit, kWrite},
        {"order_mission_coop", Read, kHelped, "ミッションの手伝いをしてくれました。", kVisit, kWrite},
        {"unlock_help", Read, "ls01095", "敷地・エリア拡大の手伝いをしてくれました。", kVisit, kWrite},
        {"unlock_call", Read, "ls03122", "敷地拡大の協力要請が出ています。", kFollow, kCard},
        {"raid_call", Read, kCalls, "レイドミッションの協力要請が出ています。", kFollow, kCard},
        {"order_mission_call", Read, kCalls, "ミッションの協力要請が出ています。", kFollow, kCard},
        {"gift", Read, "ls00192", "%s%d個を贈られました。", kGiveBack, kWrite},
        {"gift_send", Withdraw, "ls03062", "ギフトを贈りました。", kVisit, kStopGift},
        {"event_upgrade", Read, nullptr, nullptr, kYes, kNo},
        {"event_scount", Read, nullptr, nullptr, kYes, kNo},
    };
    // Only what the event window has beyond kOfItems. Its gifts and trades find their looks there,
    // and belongsHere keeps those of other items out.
    static constexpr ReportLook kOfTheEvent[] = {
        {"event_scount", Read, "ls03014", "スカウトをしてくれました。", kVisit, kWrite},
        {"event_upgrade", Read, "ls03101", "イベント用工場をアップグレードしてくれました。", kVisit, kWrite},
    };
};

// Finds the look for a code in the state that deedOf has worked out. The state is part of the
// search: "trade_offer" has a look while it can be withdrawn, and none once the deed is None.
const socialWindow::ReportLook* socialWindow::lookOf(std::string_view code, Deed deed) const
{
    // The window's own table comes first, so a row there would win over one in kOfItems with the
    // same code and deed.
    for (const std::span<const ReportLook> looks :
         {m_traits.reports, std::span<const ReportLook>(Looks::kOfItems)}) {
        const auto found = std::ranges::find_if(
            looks, [&](const ReportLook& look) { return look.code == code && look.deed == deed; });
        if (found != looks.end()) {
            // The tables are static, so the pointer stays good and a ToldReport can hold a
            // reference to the look.
            return &*found;
        }
    }
    // toldReports leaves out a report without a look. No table has a row for Deed::None, so a
    // settled report ends here.
    return nullptr;
}

// The window keeps only a reference to its traits, so they have to outlive it, and as a static
// they do. constinit makes the compiler refuse a value that would have to be computed at start-up.
constinit const socialWindow::Traits gameFriend::kTraits{
    .reportPanel = Reports,
    .reports = Looks::kOfFriends,
    .event = false,
    .lists = REPLY_FRIEND_WINDOW,
    .deletion = REPLY_REPORT_DELETE,
    .tradeWithdrawal = REPLY_TRADE_WITHDRAW,
    .gift = REPLY_GIFT_POPUP,
    .popupTag = 2,
    .visitFrom = VISIT_FROM_FRIENDS,
    .seenReport = &MyNetData::repo_id,
    .seenReportKey = "repo_id",
};

// The seen mark has its own field and settings key, so reports shown here don't count as seen in
// the friend window. Lists and gifts share one reply kind here, while the friend window has a
// separate one for gifts.
constinit const socialWindow::Traits gameEvent::kTraits{
    .reportPanel = Reports,
    .reports = Looks::kOfTheEvent,
    .event = true,
    .lists = REPLY_EVENT_WINDOW,
    .deletion = REPLY_EVENT_REPORT_DELETE,
    .tradeWithdrawal = REPLY_EVENT_TRADE_WITHDRAW,
    .gift = REPLY_EVENT_WINDOW,
    .popupTag = 3,
    .visitFrom = VISIT_FROM_EVENTS,
    .seenReport = &MyNetData::ev_repo_id,
    .seenReportKey = "ev_repo_id",
};
