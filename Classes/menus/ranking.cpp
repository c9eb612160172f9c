/*
 * Runs the rankings dialog and the exchange with the server that fills it. A tab goes through
 * set_layout, which empties the old list, sends that tab's request and waits; setServerEnd then
 * either asks who is blocked or has set_listview draw the rows. Taps do nothing until m_ready is
 * set, which happens at the end of the first set_listview, even when the list is empty or the
 * request failed. Turning a page or switching between everybody and friends only redraws lists
 * already held.
 */
#include "menus/ranking.h"

#include "menus/ranking_row.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/reply_kinds.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "widgets/layout_helpers.h"

namespace {

constexpr float kFadeSeconds = 0.3f;
constexpr float kArrowReach = 2;
constexpr int kDateLength = 10;

constexpr Choice kTabs[] = {{"Tab_easy", 0},  {"Tab_normal", 1}, {"Tab_hard", 2},
                            {"Tab_event", 3}, {"Tab_good", 4},   {"Tab_friend", 5}};

} // namespace

gameRanking::gameRanking() : m_event(mynetdata->last_ended_event_id)
{
    m_connection->reply_kind = REPLY_RANKING;
    load("dialogRanking.csd");
    m_panel = part<engine::Node>("Panel_list");
    setText("Title_text", "ls00088", "ランキング");
    setCloseButton("Button_dialog_close", &gameRanking::button_close_action);
    for (const auto& [name, tab] : kTabs) {
        // The names of these two stay in kTabs, so markChoice still goes over their buttons
        // although a tap on them is not wired here.
        if (tab != 1 && tab != 2) { // these two have no ranking
            setButton(name, [this, tab = Tab(tab)](engine::Widget*) { setTab(tab); });
        }
    }
    listButton("Button_world", [this] { setWhose(Everybody); });
    listButton("Button_friend", [this] { setWhose(Friends); });
    // Acts as a toggle: an open list closes and a closed one opens. While no list has been built,
    // openChoice does nothing.
    listButton("Button_category", [this] { openChoice(!m_choice || !m_choice->visible()); });
    listButton("Button_frienddetails", [this] {
        showHelp(
            "ls03035", "フレンドランキングについて", "ls03053",
            "フレンドポイントとはフレンドへの「手伝い」\n「ギフト」「交換」「レイドミッション協力」などを\n"
            "ポイント化したものです。\nフレンドポイントは毎月リセットされます。");
    });
    listButton("Button_gooddetails", [this] {
        showHelp("ls03037", "Good!ランキングについて", "ls03052",
                 "訪問した際にGood!ボタンをタップすることで\nその街にGood!ポイントが加算されます。\n"
                 "Good!ボタンは1日10回までタップできます。\nGood!ポイントは毎月リセットされます。");
    });

    m_pager.bind(m_panel, "Text_num", kArrowReach, [this](int by) {
        // The page has to turn before the redraw, because set_listview picks its rows from the
        // pager's current page.
        if (m_ready) {
            m_pager.turn(by);
            set_listview();
            playSound(SE_DECIDE);
        }
    });

    listText("Text_des", "");
    listText("Text_des_Copy", "");
    listText("uname", ownTown().nickname + "(" + ownTown().disp_user_id + ")");
    listText("point_ranking_Copy", localText("ls03083", "※下記の数値は速報値です。"));
    setRankPoint(0, 0);
    showInList("Text_alert", false);
    fadeIn();
    // The first request waits as long as the fade constant, 0.3 seconds. m_ready is still false
    // then, so no tap can start another tab before it.
    once(kFadeSeconds, "first list", [this] { set_layout(World); });
    every(1, "pictures", [this](float) { m_pictures.check(); });
}

// --- the parts of the list's panel -----------------------------------------------------------------

engine::Button* gameRanking::listButton(const char* name, std::function<void()> tapped)
{
    // Gives null when the panel or the button is not in the layout; nothing is wired then, and the
    // constructor goes on without it.
    auto* button = m_panel ? m_panel->find<engine::Button>(name) : nullptr;
    if (button) {
        // The check of m_ready and the sound sit here once, so the actions passed in need neither.
        // The sound follows the action.
        wire(*button, [this, tapped = std::move(tapped)](engine::Widget*) {
            if (m_ready) {
                tapped();
                playSound(SE_DECIDE);
            }
        });
    }
    return button;
}

engine::Text* gameRanking::listText(const char* name, const std::string& text)
{
    return m_panel ? setChildText(m_panel, name, text) : nullptr;
}

void gameRanking::showInList(const char* name, bool shown)
{
    if (engine::Node* node = m_panel ? m_panel->child(name) : nullptr) {
        node->setVisible(shown);
    }
}

// --- what is shown ---------------------------------------------------------------------------------

void gameRanking::setTab(Tab tab)
{
    // The tab already shown is not asked for again, unless its last request failed: then tapping
    // it is the way to retry.
    if ((tab == m_tab && !m_refused) || !m_ready) {
        return;
    }
    // Entering by the tab goes back to the newest ended event. The buttons in the choice of events
    // call set_layout directly, so the event they put in m_event survives.
    if (tab == Event) {
        m_event = mynetdata->last_ended_event_id;
    }
    set_layout(tab);
    playSound(SE_DECIDE);
}

void gameRanking::set_layout(Tab tab)
{
    // m_tab must be set before the reply comes, since setTime and set_listview go by it. Clearing
    // m_refused keeps an earlier failure from showing as the message of the new list.
    m_tab = tab;
    m_refused = false;
    markChoice(m_root, kTabs, tab);
    m_lists = {};
    m_rows.remove(); // they are the tab's before
    m_pictures.clear();
    setRankPoint(0, 0);
    m_whose = Everybody;
    m_pager.restart();
    // These depend on the tab or on the result, so all are hidden here and set_listview shows
    // again those that apply.
    for (const char* name :
         {"Text_alert", "Button_category", "Text_category", "Button_frienddetails", "Button_gooddetails"}) {
        showInList(name, false);
    }
    openChoice(false);
    markWhose();
    listText("Text_des", "");
    listText("Text_des_Copy", "");
    switch (tab) {
    case Event:
        m_connection->event_ranking(m_event, 0);
        break;
    case Good:
        m_connection->good_ranking(0);
        break;
    case Friendship:
        m_connection->friend_ranking(0);
        break;
    // World is the one tab that gets here, as the other three values of Tab have their own case.
    default:
        m_connection->ranking_list(0);
        break;
    }
    awaitReply();
}

void gameRanking::markWhose()
{
    markChoice(m_panel, {{{"Button_world", Everybody}, {"Button_friend", Friends}}}, m_whose);
}

void gameRanking::setWhose(Whose whose)
{
    // Both lists are held in m_lists, so no request is needed. The pager starts over because the
    // other list may have fewer pages.
    if (whose != m_whose) {
        m_whose = whose;
        m_pager.restart();
        markWhose();
        set_listview();
    }
}

void gameRanking::showHelp(const char* titleKey, const char* title, const char* textKey, const char* text)
{
    gameDialog::create(DIALOG_NOTICE, localText(titleKey, title), localText(textKey, text))
        ->showOn(gameScene::sharedGameScene(), Z_CARD);
}

// --- replies ---------------------------------------------------------------------------------------

void gameRanking::setRankPoint(int rank, int points)
{
    listText("point_ranking", ownRankingPlace(rank, points));
}

void gameRanking::setTime(const std::string& date)
{
    // For an event the first ten characters are kept, so a text of 19 loses its last nine; a
    // shorter or empty one stays whole.
    listText("Text_des",
             localText("ls03096", "集計時間:") + (m_tab == Event ? date.substr(0, kDateLength) : date));
}

void gameRanking::settermatTime(const std::string& date)
{
    listText("Text_des_Copy",
             localText("ls03097", "集計期間:") + formatText(localText("ls03098", "%sまで"), date));
}

void gameRanking::setServerEnd(ServerEnd kind)
{
    if (kind == SERVER_END_PLAIN) {
        set_listview();
    } else if (kind == SERVER_END_RANKING) { // who is blocked comes after the ranking of all towns
        // setNgListview appends, so without this the towns of the earlier reply would pile up. The
        // rows are not drawn yet: canVisit needs the new list to decide which towns get a working
        // button.
        m_blocked.clear();
        m_connection->reply_kind = REPLY_RANKING;
        m_connection->get_nglist();
        awaitReply();
    }
}

void gameRanking::update(float seconds)
{
    // A failed request brings no end of list, so the error is picked up here. Drawing the empty
    // list shows the failure text and sets m_ready, which lets the player choose a tab again.
    if (mynetdata->menu_state == CONNECT_ERROR) {
        m_refused = true;
        set_listview();
    }
    gameWindow::update(seconds);
}

// --- closing ---------------------------------------------------------------------------------------

void gameRanking::button_close_action(engine::Widget*)
{
    if (m_ready) {
        close_scene();
        playSound(SE_CANCEL);
    }
}

void gameRanking::close_scene()
{
    // The window lives on until the fade is over, so its updates, listening and picture timer are
    // stopped first; the node is removed only in the callback.
    unscheduleUpdate();
    stopListening();
    stopTimer("pictures");
    endLive();
    fadeOut([this] { removeFromParent(); });
}
