// The event's ranking, of everybody or of the friends.
#include "menus/ranking_row.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/dialog_kinds.h"
#include "records/event_records.h"
#include "records/localized_string.h"
#include "records/reply_kinds.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "social/event_window.h"
#include "town/event_factory.h"

#include <algorithm>

namespace {

constexpr engine::Vec2 kListPlace{400, 186};
constexpr engine::Size kListSize{660, 217};
constexpr float kRowGap = 10;
constexpr engine::Color kFriendRankInk{29, 171, 185, 255};
// In a text laid out as YYYY-MM-DD hh:mm, the hour starts at index 11 and the minute at 14.
constexpr std::size_t kHourAt = 11, kMinuteAt = 14; // in a date text

// Two characters from the given place. substr throws when the start lies beyond the end, so a text
// that is too short gives an empty piece; an empty date thus leaves a bare ":" in setTime.
std::string piece(const std::string& text, std::size_t at)
{
    return at < text.size() ? text.substr(at, 2) : "";
}

} // namespace

// Sets up the buttons and the fixed texts. The times are emptied and the own place is written for
// rank 0 with 0 points, so that the layout's sample texts don't show before setTime and
// setRankPoint are called.
void gameEvent::setRankingPanel()
{
    panelButton(Ranking, "Button_world", [this] { setWhose(Everybody); });
    panelButton(Ranking, "Button_friend", [this] { setWhose(Friends); });
    panelButton(Ranking, "Button_ranking", [this] { showRules(); });
    setEmptyText(Ranking, localText("ls00321", "ランキングが見つかりませんでした。"));
    panelText(Ranking, "Text_des", "");
    panelText(Ranking, "Text_des_Copy", "");
    panelText(Ranking, "uname", ownTown().nickname + "(" + ownTown().disp_user_id + ")");
    panelText(Ranking, "point_ranking_Copy", localText("ls03083", "※下記の数値は速報値です。"));
    setRankPoint(0, 0);
}

// Whoever asks gets both lists.
void gameEvent::loadRanking()
{
    // Each load goes back to the ranking of everybody, and the buttons are marked at once, before
    // the reply.
    m_whose = Everybody;
    markWhose();
    request(REPLY_EVENT_WINDOW).event_ranking(mynetdata->event_id, 0);
}

// Loading takes two requests in a row: the end of the ranking leads to the one for the ranking's
// reward, and the list is drawn after that second end. setRankings merely stores the lists, so it
// has to be called before then. Other kinds go to the base class.
void gameEvent::setServerEnd(ServerEnd kind)
{
    if (kind == SERVER_END_EVENT_RANKING) {
        request(REPLY_EVENT_WINDOW).event_get_ranking_reward(mynetdata->event_id);
    } else if (kind == SERVER_END_RANKING_REWARD) {
        m_refused = false;
        // set_listview goes by the page now shown. If the player has turned to another page
        // meanwhile, that one is drawn and not the ranking.
        set_listview();
    } else {
        socialWindow::setServerEnd(kind);
    }
}

void gameEvent::setRankPoint(int rank, int points)
{
    panelText(Ranking, "point_ranking", ownRankingPlace(rank, points));
}

// The date gives the hour and minute at which the ranking was counted. The second line is the
// event's own end and keeps its former text when no event runs.
void gameEvent::setTime(const std::string& date)
{
    panelText(Ranking, "Text_des",
              localText("ls03096", "集計時間:") + piece(date, kHourAt) + ":" + piece(date, kMinuteAt));
    if (const EVENT_DATA* event = runningEvent()) {
        panelText(Ranking, "Text_des_Copy",
                  Replace(formatText(localText("ls03098", "%sまで"), event->event_end_at), "-", "/"));
    }
}

void gameEvent::markWhose()
{
    markChoice(panel(Ranking), {{{"Button_world", Everybody}, {"Button_friend", Friends}}}, m_whose);
}

// Tapping the list already shown does nothing, so its page is kept. A change starts again at the
// first page, as the other list may be shorter, and needs no request because both lists are
// stored.
void gameEvent::setWhose(Whose whose)
{
    if (whose != m_whose) {
        m_whose = whose;
        markWhose();
        pages().restart();
        showRanking();
    }
}

void gameEvent::showRanking()
{
    const std::vector<StRankingInfo>& rows = m_rankings[m_whose];
    const int count = int(rows.size());
    // Rounds up, so that a last page that is partly filled counts. If a page held 5 rows, 11
    // entries would give 15 / 5 = 3 pages; an empty list gives 0.
    pages().count((count + kRankingRows - 1) / kRankingRows);
    // Cleared before the rows are made, since rankingRow is handed m_pictures for the new ones.
    m_pictures.clear();
    engine::ListView& list = m_rows.begin(*m_root, {.place = kListPlace, .size = kListSize, .gap = kRowGap});
    const int first = pages().page() * kRankingRows;
    for (int place = first; place < std::min(first + kRankingRows, count); ++place) {
        const StRankingInfo& row = rows[std::size_t(place)];
        // Stays empty for the player's own row, as there is no visit to one's own town from here.
        std::function<void()> visits;
        if (row.disp_user_id != ownTown().disp_user_id) {
            // The place in the whole list is kept, not a reference to the row: setRankings may
            // replace the lists while the row is on the screen. list_action therefore checks the
            // place again.
            visits = [this, place] { list_action(place); };
        }
        list.append(
            rankingRow(row, m_whose == Everybody ? kWorldRankInk : kFriendRankInk, m_pictures, visits));
    }
    m_rows.end();
    showEmptyText(rows.empty());
}

// Visits the owner of a row. A place beyond the end of the present list is ignored, without a
// sound.
void gameEvent::list_action(int place)
{
    const std::vector<StRankingInfo>& rows = m_rankings[m_whose];
    if (place < std::ssize(rows)) {
        visit(ownerOf(rows[std::size_t(place)]));
        playSound(SE_DECIDE);
    }
}

void gameEvent::showRules()
{
    // Without a running event the dialog still opens, with an empty message.
    const EVENT_DATA* event = runningEvent();
    gameDialog::create(DIALOG_EVENT_RANKING_REWARDS, localText("ls03031", "ランキング詳細"),
                       event ? event->event_reward_message : "")
        ->showOn(gameScene::sharedGameScene(), Z_CARD);
}
