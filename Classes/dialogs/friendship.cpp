// Questions about the friendship with the owner of the town on show.
#include "dialogs/kinds.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/dialog_kinds.h"
#include "records/request_queues.h"
#include "records/town.h"

// Pairs each kind of question with the request that answers it, so another question needs only a
// row in the table. A type outside the table, or a missing connection, sends nothing.
int changeFriendship(gameDialog& dialog)
{
    struct Request
    {
        DialogKind kind;
        // The requests share one signature, the id of the town's owner as their argument, which
        // lets a single pointer type serve them all.
        void (connection::*send)(const std::string& disp_user_id);
    };
    static constexpr Request kRequests[] = {
        {DIALOG_FRIEND_OFFER, &connection::game_friend_offer},
        {DIALOG_FRIEND_WITHDRAW, &connection::game_friend_cancel},
        {DIALOG_FRIEND_REFUSE, &connection::game_friend_refuse},
        {DIALOG_FRIEND_ACCEPT, &connection::game_friend_reply},
        {DIALOG_FRIEND_DELETE, &connection::game_friend_del},
    };
    for (const Request& request : kRequests) {
        if (request.kind == dialog.m_type && game_cont) {
            (game_cont->*request.send)(shown_town.disp_user_id);
        }
    }
    return SE_DECIDE;
}
