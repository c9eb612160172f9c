/*
 * Runs the event's window of six pages. The constructor sets up the panels and their fixed texts,
 * then picks the page to open at. When a page is turned to, set_layout does what it needs, often a
 * request to the server, and set_listview draws the shown page from the data at hand. The id of
 * the event whose help was last seen, kept in mynetdata and in the settings, works together with
 * the badge on the game scene to choose between help and reports at the next opening.
 */
#include "social/event_window.h"

#include "engine/settings.h"
#include "net/connection.h"
#include "records/event_records.h"
#include "records/localized_string.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "social/friend_popups.h"
#include "social/trade_items.h"
#include "social/trades.h"

#include <algorithm>
#include <limits>

namespace {

constexpr const char* kHelpRead = "event_help_kakunin";
// In effect no limit on the number of pages of friends.
constexpr int kMostPages = std::numeric_limits<int>::max();
constexpr float kFriendshipX = 429;
constexpr int kFactory = 1;

// One page: its tab button, its panel, and the tab's picture without the "_on.png" or "_off.png"
// that setTabColor appends. A paged one also gets the "page_num" text.
struct Tab
{
    const char *button, *panel, *picture;
    bool paged;
};
// The index is the page number, so the order has to be that of the Panel enum. A row moved here
// alone would open the wrong page.
constexpr Tab kTabs[] = {
    {"Tab_item", "item_bg", "res/event/tab_item", false},
    {"Tab_howtoplay", "howtoplay_bg", "res/event/tab_howtoplay", true},
    {"Tab_gift", "gift_bg", "res/event/tab_gift", true},
    {"Tab_report", "report_bg", "res/event/tab_report", true},
    {"Tab_performancereport", "performancereport_bg", "res/event/tab_performancereport", false},
    {"Tab_ranking", "ranking_bg", "res/event/tab_ranking", true},
};

// The id of the event is compared, not a flag, so a new event makes its help unread again without
// any reset.
bool helpWasRead()
{
    return mynetdata->event_help_kakunin == mynetdata->event_id;
}

void hideBadge()
{
    gameScene::sharedGameScene()->event_count_change(0);
}

} // namespace

gameEvent::gameEvent() : socialWindow(kTraits)
{
    load("dialogEvent.csd");
    setText("Title_text", "ls00090", "イベント");
    for (int number = 0; number < std::ssize(kTabs); ++number) {
        addPanel(kTabs[number].panel, kTabs[number].paged ? "page_num" : nullptr);
        setTab(kTabs[number].button, number);
    }
    // The panels have to be added before these calls, which look up parts by page number.
    // setHelpPanel also makes the guide that setTabColor needs, so it belongs before openAt.
    setItemPanel();
    setHelpPanel();
    panelText(Gifts, "upper_text",
              localText("ls03075", "イベントに参加しているフレンドにのみ交換することができます。"));
    // Two reasons for an empty list: the player has no friends at all, or none of them takes part.
    setEmptyText(Gifts, ownTown().friend_count == 0
                            ? localText("ls00004",
                                        "ゲームでのフレンドがまだいません。\n『フレンド検索』で新しい友だちを"
                                        "探すか、\n『フレンド招待』であなたのフレンドをゲームに招待\n"
                                        "してあげましょう。")
                            : localText("ls03121", "イベントに参加しているフレンドがまだいません。\n"
                                                   "『フレンド検索』で新しい友だちを探しましょう。"));
    setReportPanel();
    setPointPanel();
    setRankingPanel();

    // A page asked for by a shortcut goes first, and the request is reset to -1 so that the next
    // opening doesn't follow it again. After that a badge leads to the reports, or to the help
    // while that is unread for this event. Otherwise the items are shown.
    int first = Items;
    const int asked = mynetdata->shortcut_index;
    if (asked == kHelpPage || asked == kRewardPage) {
        first = asked == kHelpPage ? HowToPlay : Points;
        mynetdata->shortcut_index = -1;
    } else if (gameScene::sharedGameScene()->get_event_count_change()) {
        first = helpWasRead() ? Reports : HowToPlay;
    }
    openAt(first);
    awaitReply(); // the time runs from the start
}

void gameEvent::close_scene()
{
    endLive();
    socialWindow::close_scene();
}

// --- panels ----------------------------------------------------------------------------------------

void gameEvent::setTabColor(int number)
{
    for (int other = 0; other < std::ssize(kTabs); ++other) {
        const std::string on = std::string(kTabs[other].picture) + "_on.png",
                          off = std::string(kTabs[other].picture) + "_off.png";
        if (auto* button = part<engine::Button>(kTabs[other].button)) {
            const bool shown = other == number;
            // The second picture is the one for a held button. The open points tab is on and turns
            // off while held; other open tabs stay on, and closed ones are off and turn on.
            const bool letsGo = shown && other == Points; // while it is held
            button->setPictures(shown ? on : off, letsGo ? off : on);
        }
    }
    // The guide hangs on m_root and not on the help panel, so it has to be hidden by hand on the
    // other pages.
    m_guide->setVisible(number == HowToPlay);
}

void gameEvent::set_layout(int number)
{
    // Comes first because set_listview, called below for the help, goes by m_panel and not by this
    // number.
    showPanel(number);
    switch (number) {
    case Items:
        setItemnum();
        awaitReply();
        break;
    case HowToPlay:
        markHelpRead();
        set_listview();
        break;
    case Gifts:
        loadFriends();
        break;
    case Reports:
        // With the help unread the badge stays, so the next opening still leads to the help. The
        // constructor makes the same choice.
        if (helpWasRead()) {
            hideBadge();
        }
        loadReports();
        break;
    case Ranking:
        loadRanking();
        break;
    default:
        break;
    }
}

// Draws the page from what is already loaded, without a request. Items and points have nothing to
// do here: the first is written by setItemnum and showTimeLeft, the second once by setPointPanel.
void gameEvent::set_listview()
{
    switch (m_panel) {
    case HowToPlay:
        setHelppage();
        break;
    case Gifts:
        showPlayers(m_friends, kMostPages, [this](const StFriendData& player) {
            static constexpr RowButton kExchange{"res/event/btn_gift_mini",
                                                 static_cast<Handler>(&gameEvent::button_exchange)};
            // The balloon that calls for help appears if either count is above 0.
            const bool calls = player.raid_mission > 0 || player.unlock_called > 0;
            return playerRow(player, {.help = calls ? "res/friend/balloon_help.png" : nullptr,
                                      .friendshipX = kFriendshipX,
                                      .first = kExchange,
                                      .second = kCard});
        });
        break;
    case Reports:
        showReports();
        break;
    case Ranking:
        showRanking();
        break;
    default:
        break;
    }
}

// The badge leads to the reports the next time the game is started.
void gameEvent::markHelpRead()
{
    // Has to be asked before the id is stored below; afterwards the help would count as read and
    // the badge would stay.
    if (!helpWasRead()) {
        hideBadge();
    }
    mynetdata->event_help_kakunin = mynetdata->event_id;
    // Stored on the device as well, and flushed at once so that it doesn't wait for a later write.
    engine::settings().setInt(kHelpRead, mynetdata->event_id);
    engine::settings().flush();
}

// On the items page the base class gets no update while a reply is outstanding; the remaining time
// is written instead. Once menu_state reports an end or an error, the base class has its turn
// there too.
void gameEvent::update(float seconds)
{
    const bool ended = mynetdata->menu_state == CONNECT_END || mynetdata->menu_state == CONNECT_ERROR;
    if (m_panel == Items && !ended) {
        showTimeLeft();
    } else {
        socialWindow::update(seconds);
    }
}

// --- friends who take part -------------------------------------------------------------------------

void gameEvent::loadFriends()
{
    request(REPLY_EVENT_WINDOW).event_friend_list(mynetdata->event_id);
}

// Cards opened for these friends keep this mode whatever the friendship's status; it hides the
// gift button and makes trades event trades.
FriendDetailMode gameEvent::detailMode() const
{
    return DETAIL_EVENT_FRIEND;
}

void gameEvent::button_exchange(engine::Widget* sender)
{
    // rowOf may find no player for the button, and nothing opens then.
    if (const StFriendData* player = rowOf(m_friends, sender)) {
        open(friendTradePopup::create(*player, TRADE_PROPOSE + kEventTrade, 0, 0, "", 0), [](bool) {});
    }
}

// --- reports ---------------------------------------------------------------------------------------

std::string gameEvent::giftName(int itemId) const
{
    return tradeItem(itemId, true).name;
}

// Whether the event's building rises by it, the server knows.
void gameEvent::credit(int itemId, int volume)
{
    // Adds to the count held here, or makes a new row if the player had none of this product. With
    // 3 held and a volume of 2 the row becomes 5. The items page isn't redrawn here; that happens
    // when it is turned to.
    const auto held =
        std::ranges::find_if(event_products, [&](const auto& row) { return row->id == itemId; });
    if (held != event_products.end()) {
        (*held)->volume += volume;
    } else {
        event_products.push_back(std::make_unique<EVENT_PRODUCTS>(EVENT_PRODUCTS{itemId, volume}));
    }
    game_cont->event_collect(mynetdata->event_id, kFactory, 0, 0, 0, 0, {});
}
