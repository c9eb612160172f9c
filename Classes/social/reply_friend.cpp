/*
 * Handles the replies to friendship actions and to "Good!". Each friendship reply hands a fixed
 * FriendDone to tell, which stores the new status, refreshes the relation if a visit is on and
 * shows a notice with the owner's name. Accepting also raises the friend count through friendMade.
 * The "Good!" reply stores how many are left and words its notice by that number.
 */
#include "net/reply_handlers.h"
#include "social/reply_rows.h"

#include "records/actions.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/notice.h"

// What the player does from the visit bar.

namespace {

struct FriendDone
{
    struct Text
    {
        const char *key, *japanese;
    };
    Text title;
    Text message;       // with the owner's name
    Text rest;          // follows it
    const char* status; // of the friendship from now on
};

// The null key makes textOf return the plain text, so a notice without a second part gets nothing
// added.
constexpr FriendDone::Text kNothing{nullptr, ""};
constexpr FriendDone::Text kRequestTitle{"ls00328", "フレンド申請"};
constexpr FriendDone::Text kRemoveTitle{"ls00326", "フレンド削除"};

constexpr FriendDone kOffered{
    kRequestTitle, {"ls00390", "%sさんに\n"}, {"ls00391", "フレンド申請を送りました。"}, kIsAsked};
constexpr FriendDone kWithdrawn{{"ls00199", "フレンド申請中止"},
                                {"ls00447", "%sさんへの\n"},
                                {"ls00448", "フレンド申請を取り下げました。"},
                                ""};
constexpr FriendDone kRemoved{
    kRemoveTitle, {"ls00450", "%sさんを\nフレンドから削除しました。"}, kNothing, ""};
constexpr FriendDone kRefused{
    kRequestTitle, {"ls00452", "%sさんからの\nフレンド申請を拒否しました。"}, kNothing, ""};
constexpr FriendDone kAccepted{
    kRequestTitle, {"ls00453", "%sさんからの\nフレンド申請を承諾しました。"}, kNothing, kIsFriend};

std::string textOf(const FriendDone::Text& text)
{
    return text.key ? localText(text.key, text.japanese) : text.japanese;
}

void tell(const FriendDone& done)
{
    // The status is stored before showRelation is called. An empty one stands for no relation, as
    // after a refusal or a removal.
    mynetdata->visit_friend.friend_request_status = done.status;
    gameScene* town = gameScene::sharedGameScene();
    if (town && town->isVisit()) {
        town->showRelation();
    }
    showNotice(town, Z_CARD,
               {.kind = DIALOG_NOTICE,
                .title = textOf(done.title),
                .message = formatText(textOf(done.message), shown_town.nickname) + textOf(done.rest)});
}
} // namespace

void friendOfferedReply(GameReply&)
{
    tell(kOffered);
}

void friendWithdrawnReply(GameReply&)
{
    tell(kWithdrawn);
}

void friendRemovedReply(GameReply&)
{
    tell(kRemoved);
}

void friendRefusedReply(GameReply&)
{
    tell(kRefused);
}

// Needs no reply, so it can be called wherever a friendship comes about. The count rises even when
// no town is there to take the mission action.
void friendMade()
{
    ++ownTown().friend_count;
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->checkMissionAction(ACTION_FRIENDSHIP, 0, 1);
    }
}

void friendAcceptedReply(GameReply&)
{
    tell(kAccepted);
    friendMade();
}

void friendGoodReply(GameReply& reply)
{
    const int left = reply.data().number("good_quantity");
    // Stored before the early return below, so the number is right even when no notice is shown.
    mynetdata->poke_count = left;
    mynetdata->poke_counted_at = mynetdata->server_time;
    if (mynetdata->friend_visit_flag != LOADING_VISIT) { // he is on his way home
        return;
    }
    const std::string message =
        left > 0 ? formatText(localText("ls00454", "「Good!」をしました。\n今日はあと%s"), left) +
                       localText("ls00455", "回\n「Good!」をタップできます。")
                 : localText("ls03034", "「Good!」をしました。\n") +
                       localText("ls00332",
                                 "本日はこれ以上「Good!」をすることが出来ません。\n明日までお待ち下さい。");
    showNotice(gameScene::sharedGameScene(), Z_CARD,
               {.kind = DIALOG_NOTICE, .title = "Good!", .message = message});
}
