/*
 * Takes the server's replies about the message board and passes them to whichever board window is
 * open. A list reply is turned into StBoardInfo records, which the board gets one by one before it
 * is told that the list has ended. The other replies carry no records and just signal that the
 * request is done. A window that has been closed meanwhile gets nothing.
 */
#include "net/reply_handlers.h"
#include "social/reply_rows.h"

#include "engine/settings.h"
#include "records/limits.h"
#include "records/list_records.h"
#include "records/reply_kinds.h"
#include "social/board.h"
#include "social/board_popups.h"

#include <algorithm>

// The message board.

namespace {
StBoardInfo readPost(const ReplyObject& row, int index)
{
    StBoardInfo post;
    // The place in this reply, not a number from the server.
    post.list_index = index;
    post.bbs_id = row.number("bbs_id");
    post.disp_user_id = row.text("disp_user_id");
    post.user_name = row.text("user_name", kLongestName);
    post.city_lv = row.number("city_lv");
    post.profile_image = pictureVersion(row, "profile_image");
    post.friend_num = row.number("friend_num");
    post.message = row.text("message", kLongestMessage);
    post.population = row.number("population");
    post.profile_avatar_id = row.number("profile_avatar_id");
    post.write_datetime = row.text("write_datetime");
    post.profile_color = row.text("profile_color");
    post.friend_status = row.text("friend_status");
    post.friend_only = row.number("friend_only");
    return post;
}

} // namespace

void boardListReply(MenuReply& reply)
{
    const std::vector<StBoardInfo> posts = readRows(reply.data().table("BbsData"), "posts", readPost);
    // Starting from the stored number means it can never go back: with 120 stored, posts 118 and
    // 119 leave it at 120.
    double newest = engine::settings().getDouble("bbs_id");
    for (const StBoardInfo& post : posts) {
        newest = std::max<double>(newest, post.bbs_id);
    }
    if (reply.api == "bbs_getlist") { // posts count over all boards, but only the own one has new ones
        engine::settings().setDouble("bbs_id", newest);
        engine::settings().flush();
    }
    if (gameBoard* board = gameBoard::sharedInstance()) {
        for (const StBoardInfo& post : posts) {
            board->setBoardList(post);
        }
        // Told after the last post, and also when the reply held none, so that the wait ends
        // either way.
        board->setServerEnd(SERVER_END_LIST);
    }
}

void boardWriteReply(MenuReply&)
{
    if (boardWritePopup* popup = boardWritePopup::sharedInstance()) {
        popup->setServerEnd();
    }
}

void boardReloadReply(MenuReply&)
{
    tellWindow<gameBoard>(SERVER_END_RELOAD);
}

void boardDeleteReply(MenuReply&)
{
    tellWindow<boardDetailPopup>(SERVER_END_DELETED);
}

void boardAnswerReply(MenuReply& reply)
{
    // A reply of this kind belongs to the writing popup and ends like a newly written post; any
    // other goes to the detail popup.
    if (reply.reply_kind == REPLY_BOARD) {
        boardWriteReply(reply);
    } else if (boardDetailPopup* popup = boardDetailPopup::sharedInstance()) {
        popup->setServerEnd2();
    }
}
