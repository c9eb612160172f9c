/*
 * Reads ranking tables and hands them to the rankings window or the event window. The three list
 * handlers build a Rankings from the whole reply, even if no window is open, then pass it on with
 * showIn and finish with setServerEnd. rankingRewardReply reads no table: it leaves a message in
 * mynetdata and signals the event window.
 */
#include "net/reply_handlers.h"
#include "social/reply_rows.h"

#include "menus/ranking.h"
#include "records/limits.h"
#include "records/list_records.h"
#include "records/reply_kinds.h"
#include "records/session.h"
#include "social/event_window.h"

// Rankings, of the rankings window and of the event.

namespace {
std::vector<StRankingInfo> readRanking(const ReplyObject& data, const char* name)
{
    return readRows(data.table(name), "ranked players", [](const ReplyObject& row, int place) {
        StRankingInfo info;
        info.list_index = place;
        info.list_index_text = std::to_string(info.list_index);
        // 1 for places such as 1 and 3, 0 for 2 and 4, so neighbouring rows can look different.
        info.odd_row = info.list_index % 2;
        // Goes through looseNumber, as the points and medals below do, because a ranking may bring
        // "12" as well as 12.
        info.rank = looseNumber(row, "rank");
        info.profile_avatar_image = pictureVersion(row, "profile_avatar_image");
        info.user_name = row.text("user_name", kLongestName);
        info.disp_user_id = row.text("disp_user_id");
        info.ranking_point = looseNumber(row, "ranking_point");
        info.gold_count = looseNumber(row, "gold_count");
        info.silver_count = looseNumber(row, "silver_count");
        info.bronze_count = looseNumber(row, "bronze_count");
        info.profile_color = row.text("profile_color");
        info.friend_request_status = row.text("friend_request_status");
        return info;
    });
}

struct Rankings
{
    explicit Rankings(const ReplyObject& data)
        : world(readRanking(data, "RankingList")), friends(readRanking(data, "FriendRankingList")),
          own_rank(data.object("UserRank").number("rank")),
          own_points(data.object("UserRank").number("ranking_point"))
    {
        // The time is optional: while counted_at is empty, showIn leaves out setTime and the
        // window keeps what it had.
        guardedStep([&] { counted_at = data.object("RankingStatus").text("ranking_at"); });
    }
    // A template because gameRanking and gameEvent both come here; a window needs just these three
    // setters to be served.
    template <class Window> void showIn(Window& window) const
    {
        window.setRankings(world, friends);
        window.setRankPoint(own_rank, own_points);
        if (!counted_at.empty()) {
            window.setTime(counted_at);
        }
    }

    std::vector<StRankingInfo> world, friends;
    int own_rank, own_points;
    std::string counted_at;
};
} // namespace

void rankingListReply(MenuReply& reply)
{
    const Rankings rankings(reply.data());
    if (gameRanking* window = gameRanking::sharedInstance()) {
        rankings.showIn(*window);
        // Signalled last, when the lists, the player's own place and the time are already in the
        // window.
        window->setServerEnd(SERVER_END_RANKING);
    }
}

void termRankingReply(MenuReply& reply)
{
    const Rankings rankings(reply.data());
    const std::string& term = reply.data().object("RankingSetting").text("ranking_term_at");
    if (gameRanking* window = gameRanking::sharedInstance()) {
        rankings.showIn(*window);
        window->settermatTime(term);
        window->setServerEnd(SERVER_END_PLAIN);
    }
}

void eventRankingReply(MenuReply& reply)
{
    const Rankings rankings(reply.data());
    // One reply serves two windows: REPLY_RANKING means the rankings window, any other kind the
    // event window. The same data ends in a different signal for each.
    if (reply.reply_kind != REPLY_RANKING) {
        if (gameEvent* window = gameEvent::sharedInstance()) {
            rankings.showIn(*window);
            window->setServerEnd(SERVER_END_EVENT_RANKING);
        }
    } else if (gameRanking* window = gameRanking::sharedInstance()) {
        rankings.showIn(*window);
        window->setServerEnd(SERVER_END_PLAIN);
    }
}

void rankingRewardReply(MenuReply& reply)
{
    // Stored before the signal, so the window finds the message in place when it is told.
    mynetdata->message = reply.data().text("message");
    tellWindow<gameEvent>(SERVER_END_RANKING_REWARD);
}
