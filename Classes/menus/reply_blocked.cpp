/*
 * Fills the windows that list blocked players from the server's reply, and refreshes things after
 * a block has changed. Both windows take rows through setNgListview and then a closing
 * setServerEnd, so one template serves them; the kind of reply decides which window is filled and
 * from which lists.
 */
#include "net/reply_handlers.h"

#include "menus/options.h"
#include "menus/ranking.h"
#include "net/connection.h"
#include "records/limits.h"
#include "records/list_records.h"
#include "records/reply_kinds.h"

// The players whom this one has blocked. The rankings ask for them, too.

namespace {
std::vector<StNgInfo> readBlocked(const ReplyObject& lists, std::initializer_list<const char*> names)
{
    std::vector<StNgInfo> players;
    for (const char* name : names) {
        readEach(lists.objects(name), "blocked players", [&](const ReplyObject& row) {
            // The index is the size before the push, so numbering runs on from list to list: after
            // two rows of ToList, the first of FromList gets 2.
            players.push_back({.list_index = static_cast<int>(players.size()),
                               .disp_user_id = row.text("disp_user_id"),
                               .user_name = row.text("user_name", kLongestName),
                               .city_lv = row.number("city_lv")});
        });
    }
    return players;
}

template <class Window> void showBlocked(Window* window, const std::vector<StNgInfo>& players, ServerEnd end)
{
    // The window may be gone by the time the reply comes; the rows are then dropped.
    if (window) {
        for (const StNgInfo& player : players) {
            window->setNgListview(player);
        }
        // This comes after the last row, and also when there were no rows, so the window learns
        // that an empty list is complete.
        window->setServerEnd(end);
    }
}
} // namespace

void blockedListReply(MenuReply& reply)
{
    const ReplyObject lists = reply.data().object("NgList");
    if (reply.reply_kind == REPLY_RANKING) {
        showBlocked(gameRanking::sharedInstance(), readBlocked(lists, {"ToList", "FromList"}),
                    SERVER_END_PLAIN);
    } else {
        showBlocked(gameOption::sharedGameOption(), readBlocked(lists, {"ToList"}), SERVER_END_LIST);
    }
}

void blockedChangedReply(MenuReply& reply)
{
    if (gameOption* window = gameOption::sharedGameOption()) {
        window->setServerEnd(SERVER_END_RELOAD);
    }
    reply.from->friend_list(); // without those who are blocked now: the reply counts them
}
