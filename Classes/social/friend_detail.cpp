/*
 * Shows the card of another player and what can be done with them: visit, gift, trade, and the
 * changes of the friendship. The constructor derives the kind of player from the friendship's
 * status, then fills in the card and shows the matching buttons. A change runs through one table
 * of requests: askFor has the player confirm and sends it, and setServerEnd takes up the answer,
 * updates the status and tells the result. m_request links the two, so it has to be set before the
 * answer can arrive.
 */
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/localized_string.h"
#include "records/player_records.h"
#include "records/session.h"
#include "records/text.h"
#include "social/friend_popups.h"
#include "social/trades.h"
#include "social/wide_use.h"
#include "widgets/layout_helpers.h"

namespace {

constexpr engine::Vec2 kPicturePlace{78, 269};
constexpr float kPictureWidth = 110;
constexpr float kExchangeShift = 88; // to the left, where the gift button is missing
constexpr float kPictureSeconds = 1;
constexpr int kPopupZ = 2;

// What the buttons are for; the row of each kind of player.
struct ButtonRow
{
    const char* name;
    // One flag for each arrangement of the card: friends, players who have sent a request, and
    // those found in another way. setButtons reads just one of the columns.
    bool friends, asking, found;
};
// The visit button exists three times in the layout, once for each arrangement, so exactly one of
// them is shown.
constexpr ButtonRow kButtons[] = {
    {"Button_visit", true, false, false},    {"Button_gift", true, false, false},
    {"Button_exchange", true, false, false}, {"Button_del", true, false, false},
    {"Button_visit_2", false, true, false},  {"Button_admit", false, true, false},
    {"Button_refuse", false, true, false},   {"Button_visit_3", false, false, true},
    {"Button_req", false, false, true},      {"Button_del_2", false, false, true},
};

// A key and the Japanese text that goes with it, handed to localText together.
struct LocalText
{
    const char *key, *japanese;
};

// The lines are joined first and the name is put in afterwards, in one go. The Japanese lines of a
// list therefore hold a single "%s" between them, wherever it stands.
std::string joined(const std::vector<LocalText>& lines, const std::string& nickname)
{
    std::string text;
    for (const LocalText& line : lines) {
        text += localText(line.key, line.japanese);
    }
    return formatText(text, nickname);
}

constexpr LocalText kIsThatOk{"ls00203", "よろしいですか？"};

} // namespace

// A change of the friendship: asked, sent, told. "%s" is the other's name.
struct FriendRequest
{
    // The button's name in the layout; setButtons binds the request to it.
    const char* button;
    // Each of these requests takes the other's disp_user_id and nothing else, which is why one
    // member pointer type fits them all.
    void (connection::*send)(const std::string&);
    bool closes;        // nothing is left to do with this player
    // Empty when no friendship or request is left, as after a removal, a withdrawal or a refusal.
    const char* status; // of the friendship from then on
    LocalText title;
    std::vector<LocalText> question;
    LocalText replyTitle;
    std::vector<LocalText> reply;
};

namespace {

const std::vector<FriendRequest>& requests()
{
    // Static, so the entries stay in place until the program ends. The button handlers and
    // m_request keep references and pointers to them.
    static const std::vector<FriendRequest> all{
        {"Button_del",
         &connection::friend_del,
         true,
         "",
         {"ls00368", "削除"},
         {{"ls00383", "%sさんを\n"},
          {"ls00384", "フレンドから削除します。\n"},
          {"ls00385", "よろしいでしょうか？"}},
         {"ls00368", "削除"},
         {{"ls00381", "%sさんをフレンドから\n"}, {"ls00382", "削除しました。"}}},
        {"Button_del_2",
         &connection::friend_cancel,
         false,
         "",
         {"ls00199", "フレンド申請中止"},
         {{"ls00202", "%sさんへのフレンド申請を取り下げます。\n"}, kIsThatOk},
         {"ls00199", "フレンド申請中止"},
         {{"ls00200", "%sさんへのフレンド申請を\n"}, {"ls00201", "取り下げました。"}}},
        {"Button_admit",
         &connection::friend_reply,
         true,
         kIsFriend,
         {"ls00204", "フレンド承認"},
         {{"ls00207", "%sさんからフレンド申請が届いています。\n"}, {"ls00208", "承認しますか？"}},
         {"ls00204", "フレンド承認"},
         {{"ls00205", "%sさんと\n"}, {"ls00206", "フレンドになりました。"}}},
        {"Button_refuse",
         &connection::friend_refuse,
         true,
         "",
         {"ls00212", "申請拒否確認"},
         {{"ls00213", "%sさんからのフレンド申請を拒否します。\n"}, kIsThatOk},
         {"ls00209", "フレンド申請拒否"},
         {{"ls00210", "%sさんからのフレンド申請を\n"}, {"ls00211", "拒否しました。"}}},
        {"Button_req",
         &connection::friend_offer,
         false,
         kIsAsked,
         {"ls00328", "フレンド申請"},
         {{"ls00392", "%sさんにフレンド申請を行います。\n"}, kIsThatOk},
         {"ls00328", "フレンド申請"},
         {{"ls00390", "%sさんに\n"}, {"ls00391", "フレンド申請を送りました。"}}},
    };
    return all;
}

// The card follows the friendship, wherever the player was found: a second request would end it.
FriendDetailMode modeFor(const StFriendData& other, FriendDetailMode mode)
{
    // The order matters: a card from the event keeps its mode even for a friend. Otherwise the
    // status decides, and the caller's mode counts if the status says neither friend nor asking.
    // Someone found by a search who has already sent a request thus gets the buttons to admit or
    // refuse.
    return mode == DETAIL_EVENT_FRIEND                ? mode
           : other.friend_request_status == kIsFriend ? DETAIL_FRIEND
           : other.friend_request_status == kIsAsking ? DETAIL_ASKING
                                                      : mode;
}

} // namespace

// m_friend is a copy. setServerEnd changes its status later, which leaves the record the caller
// passed in as it was.
friendDetailPopup::friendDetailPopup(const StFriendData& other, FriendDetailMode mode, int fromEvent)
    : m_friend(other), m_mode(modeFor(other, mode)), m_fromEvent(fromEvent)
{
    m_connection->reply_kind = REPLY_FRIEND_DETAIL;
    load("friendDetailPopup.csd");
    m_panel = part<engine::Node>("Panel_main");
    setCloseButton("Button_close", &friendDetailPopup::button_close);
    // Without the main panel the popup has only its close button. showCard, setButtons and the
    // helpers they call use m_panel unchecked, so they may run only behind this test.
    if (m_panel) {
        showCard();
        setButtons();
    }
    fadeIn();
}

// --- the card --------------------------------------------------------------------------------------

void friendDetailPopup::showCard()
{
    // Just one of the two titles is set.
    m_friend.friend_request_status == kIsFriend ? setText("Title_text", "ls02151", "フレンド詳細")
                                                : setText("Title_text", "ls03127", "詳細");
    auto* facts = m_panel->find<engine::Panel>("Panel_prof");
    if (facts) {
        facts->setPicture(m_friend.profile_color == "red" ? "res/profile/prf_bg_pink.png"
                                                          : "res/profile/prf_bg.png");
    }
    setChildText(facts, "xxchild_Text_nickname", m_friend.nickname);
    setChildText(facts, "xxchild_Text_inviteID", m_friend.disp_user_id);
    setChildText(facts, "xxchild_Text_population",
                 formatNumber(m_friend.population) + localText("ls00280", "人"));
    // Written as the number of friends, a slash and the limit that goes with the city's level.
    setChildText(facts, "xxchild_Text_friend",
                 formatNumber(m_friend.friend_count) + localText("ls00379", "／") +
                     formatNumber(friendLimit(m_friend.city_lv)));
    // The long comment is preferred; the short one fills in when it is empty.
    setChildText(m_panel, "xxchild_Text_message",
                 m_friend.profile_comment_long.empty() ? m_friend.profile_comment
                                                       : m_friend.profile_comment_long);
    setChildText(m_panel, "xxchild_Text_award", formatNumber(m_friend.award_rate));

    engine::Node* events = m_panel->child("Panel_event");
    setChildText(events, "Text_8", localText("ls00380", "イベントアーカイブス："));
    setChildText(events, "Text_bronze", formatNumber(m_friend.event_bronze_count));
    setChildText(events, "Text_silver", formatNumber(m_friend.event_silver_count));
    setChildText(events, "Text_gold", formatNumber(m_friend.event_gold_count));

    m_picture.add(*m_panel, m_friend.disp_user_id, m_friend.profile_image, kPicturePlace, kPictureWidth);
    // From here on the picture is checked once a second by a timer named "picture".
    every(kPictureSeconds, "picture", [this](float) { m_picture.check(); });
}

// --- what can be done ------------------------------------------------------------------------------

void friendDetailPopup::setButtons()
{
    // Ties an action to a button and plays the sound after it. A button that the layout lacks is
    // skipped.
    const auto bind = [this](const char* name, std::function<void()> tapped) {
        if (auto* button = m_panel->find<engine::Button>(name)) {
            wire(*button, [this, tapped = std::move(tapped)](engine::Widget*) {
                tapped();
                playSound(SE_DECIDE);
            });
        }
    };
    for (const char* name : {"Button_visit", "Button_visit_2", "Button_visit_3"}) {
        bind(name, [this] { visit(); });
    }
    bind("Button_gift", [this] { openGift(); });
    bind("Button_exchange", [this] { openTrade(); });
    // The reference points into the static list of requests, so the handler may keep it for as
    // long as the button exists.
    for (const FriendRequest& request : requests()) {
        bind(request.button, [this, &request] { askFor(request); });
    }

    // Two tests choose among three columns. DETAIL_STRANGER is treated like DETAIL_ASKING, and any
    // mode not named here falls into the column for found players.
    const bool friends = m_mode == DETAIL_FRIEND || m_mode == DETAIL_EVENT_FRIEND;
    const bool asking = m_mode == DETAIL_STRANGER || m_mode == DETAIL_ASKING;
    for (const ButtonRow& row : kButtons) {
        showButton(row.name, friends ? row.friends : asking ? row.asking : row.found);
    }
    // Comes after the table, which shows the gift button to all friends. The shift is relative to
    // the present place, so running setButtons twice would move the trade button by 176 instead of
    // 88.
    if (m_mode == DETAIL_EVENT_FRIEND) {
        showButton("Button_gift", false);
        if (engine::Node* exchange = m_panel->child("Button_exchange")) {
            exchange->setPosition(exchange->x() - kExchangeShift, exchange->y());
        }
    }
    // The table shows both the button to send a request and the one to withdraw it; this leaves
    // one of them.
    if (!friends && !asking) {
        showRequestButtons();
    }
}

// Hides and disables together, so that a hidden button can't be pressed either. A name not in the
// layout is ignored.
void friendDetailPopup::showButton(const char* name, bool shown)
{
    if (auto* button = m_panel->find<engine::Button>(name)) {
        button->setVisible(shown);
        button->setEnabled(shown);
    }
}

// A request can be sent, or withdrawn.
void friendDetailPopup::showRequestButtons()
{
    // kIsAsked is the status that the "Button_req" entry sets, so after a request is sent the
    // button to withdraw it takes its place.
    const bool pending = m_friend.friend_request_status == kIsAsked;
    showButton("Button_del_2", pending);
    showButton("Button_req", !pending);
}

void friendDetailPopup::visit()
{
    visitTown(m_friend, m_fromEvent != 0 ? VISIT_FROM_EVENTS : VISIT_FROM_FRIENDS);
}

void friendDetailPopup::openGift()
{
    add(friendGiftPopup::create(m_friend, m_mode), kPopupZ);
}

void friendDetailPopup::openTrade()
{
    // Any mode but DETAIL_FRIEND leads to the event's trade. The button is shown for two modes,
    // and the other one is DETAIL_EVENT_FRIEND.
    const int step = m_mode == DETAIL_FRIEND ? TRADE_PROPOSE : TRADE_PROPOSE + kEventTrade;
    add(friendTradePopup::create(m_friend, step, 0, 0, "", 0), kPopupZ);
}

// Nothing is sent until the player confirms, and declining leaves the card as it was.
void friendDetailPopup::askFor(const FriendRequest& request)
{
    askPlayer(*this, localText(request.title.key, request.title.japanese),
              joined(request.question, m_friend.nickname), [this, &request] {
                  // Set before the request goes out, because setServerEnd ignores an answer
                  // without it. m_changed is set here as well, so it tells that a change was sent
                  // and not that the server accepted it.
                  m_request = &request;
                  m_changed = true;
                  m_connection->cancel_source = CANCEL_FRIEND_DETAIL;
                  (m_connection.get()->*request.send)(m_friend.disp_user_id);
                  awaitReply();
              });
}

void friendDetailPopup::setServerEnd(ServerEnd kind)
{
    // Taken and cleared in one step, so that a second end can't apply the same change again. After
    // any end other than SERVER_END_SENT the request is forgotten too, and the status and buttons
    // stay as they are.
    const FriendRequest* request = std::exchange(m_request, nullptr);
    if (kind != SERVER_END_SENT || !request) {
        return;
    }
    // Has to come before showRequestButtons, which reads it. After "Button_req" the status is
    // kIsAsked and the button to withdraw appears; after "Button_del_2" it is empty and the one to
    // send is back.
    m_friend.friend_request_status = request->status;
    if (!request->closes) {
        showRequestButtons();
    }
    // The result is told first, and a card with nothing left to do closes from the message's
    // callback. The flag is copied into it, so the callback needs neither the request nor
    // m_request, which is null by now.
    tellPlayer(*this, localText(request->replyTitle.key, request->replyTitle.japanese),
               joined(request->reply, m_friend.nickname), [this, closes = request->closes] {
                   if (closes) {
                       close_scene();
                   }
               });
}

void friendDetailPopup::button_close(engine::Widget*)
{
    close_scene();
    playSound(SE_CANCEL);
}
