// What the player does in a friend's town: the buttons of the visit bar.
#include "engine/platform.h"
#include "game/steps.h"
#include "menus/ranking.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/loading_screen.h"
#include "scene/touch_gate.h"
#include "social/board.h"
#include "social/friend_window.h"
#include "social/trades.h"
#include "town/land.h"

namespace {

// Serves as both the depth and the tag under which openTrade adds its popup to the main menu
// layout.
constexpr int kTradeZ = 2, kTradeTag = 2;

// button_visit_Action compares the tag of the tapped widget with these values, so changing their
// order changes what the existing buttons do. BUTTONS is one past the last tag and also stands for
// no button.
enum Button : int { // tags
    GO_HOME = 0,
    GO_TO_LAND,
    BOARD,
    REMOVE_FRIEND,
    ASK_FRIEND,
    RANKINGS,
    FRIENDS,
    GOOD,
    ABOUT_GOOD,
    TRADE,
    ACCEPT,
    REFUSE,
    BUTTONS
};

// A question about the friendship with the town's owner.
struct Question
{
    DialogKind kind;
    const char *titleKey, *title, *textKey, *text;
    // An optional second sentence, translated under its own key. While endKey is null, the
    // question ends with its text.
    const char *endKey = nullptr, *end = nullptr;
};
constexpr Question kRemove{DIALOG_FRIEND_DELETE, "ls00326", "フレンド削除", "ls00325",
                           "%sさんをフレンドから削除します。\nよろしいですか？"};
constexpr Question kWithdraw{DIALOG_FRIEND_WITHDRAW, "ls00199", "フレンド申請中止", "ls00329",
                             "%sさんへのフレンド申請を取り下げます。\nよろしいですか？"};
constexpr Question kOffer{DIALOG_FRIEND_OFFER, "ls00328", "フレンド申請", "ls00330",
                          "%sさんにフレンド申請を行います。\nよろしいですか？"};
// The text ends in a line break because ask puts the end right behind it, on a line of its own.
constexpr Question kAccept{DIALOG_FRIEND_ACCEPT,
                           "ls00204",
                           "フレンド承認",
                           "ls00207",
                           "%sさんからフレンド申請が届いています。\n",
                           "ls00208",
                           "承認しますか？"};
constexpr Question kRefuse{DIALOG_FRIEND_REFUSE,
                           "ls00212",
                           "申請拒否確認",
                           "ls00213",
                           "%sさんからのフレンド申請を拒否します。\n",
                           "ls00203",
                           "よろしいですか？"};

// The nickname of the town's owner fills the %s of the text. The end is added after the
// formatting, so a placeholder in it would stay as it is.
void ask(gameScene& town, const Question& question)
{
    std::string text =
        formatText(localText(question.textKey, question.text), mynetdata->visit_friend.nickname);
    if (question.endKey) {
        text += localText(question.endKey, question.end);
    }
    gameDialog::create(question.kind, localText(question.titleKey, question.title), text)
        ->showOn(&town, Z_WINDOW);
}

// The loading screen comes up first, and collected mission actions are sent before user_get asks
// for the player's own data.
void goHome(gameScene& town)
{
    startLoading(LOADING_HOME);
    mynetdata->visit_reply_flag = true;
    town.checkSendMissionAction(true);
    game_cont->user_get();
    mynetdata->friend_get = true;
}

void openTrade(gameScene& town)
{
    const auto popup =
        friendTradePopup::create(mynetdata->visit_friend, TRADE_PROPOSE, 0, 0, std::string(), 0);
    town.childLayer = town.mainMenuLayout->add(popup, kTradeZ, kTradeTag);
}

// Each day has its own.
bool maySayGood()
{
    // The count belongs to the day it was taken on. With poke_count 0, counted at 23:50, a
    // server_time of 00:10 gives another tm_yday and the tap is allowed; at 23:55 it is refused.
    const auto dayOf = [](int time) { return engine::localTime(time).tm_yday; };
    return mynetdata->poke_count > 0 || dayOf(mynetdata->poke_counted_at) != dayOf(mynetdata->server_time);
}

void sayGood(gameScene& town)
{
    if (maySayGood()) {
        game_cont->friend_good(0, shown_town.disp_user_id);
    } else {
        gameDialog::create(
            DIALOG_NOTICE, "Good!",
            localText("ls00332", "本日はこれ以上「Good!」をすることが出来ません。\n明日までお待ち下さい。"))
            ->showOn(&town, Z_CARD);
    }
}

} // namespace

// Handles each button of the visit bar by its tag. Questions and windows are only opened here; the
// answer to a question is dealt with under its DialogKind.
void gameScene::button_visit_Action(engine::Widget* tapped)
{
    MyNetData& net = *mynetdata;
    // A missing widget becomes BUTTONS, which the range test below turns away like an unknown tag.
    const int button = tapped ? tapped->tag() : BUTTONS;
    // Nothing happens unless the town is in play with no dialog, window or show open. A return
    // home that is under way also blocks the bar, so goHome isn't started twice.
    if (mydata->scene_mode != SCENE_PLAY || !isFreeOf(BLOCK_DIALOG | BLOCK_WINDOW | BLOCK_SHOW) ||
        net.friend_visit_flag == LOADING_HOME || button < 0 || button >= BUTTONS) {
        return;
    }
    // While requests still wait in the queue, only the way home and the note about "Good!" work.
    // Other taps are dropped without a sound.
    if (button != GO_HOME && button != ABOUT_GOOD && connection::get_picoobjSize() > 0) {
        return;
    }
    const std::string& relation = net.visit_friend.friend_request_status;
    int sound = SE_POP;
    switch (button) {
    case GO_HOME:
        goHome(*this);
        sound = SE_DECIDE;
        break;
    case GO_TO_LAND:
        askForOtherMap(*this);
        break;
    case BOARD:
        openOver(gameBoard::create(kOwn, false), Z_MAIN_MENU);
        break;
    case REMOVE_FRIEND:
        // Only an existing friend can be removed. Otherwise no question opens, though the sound is
        // still played.
        if (relation == kIsFriend) {
            ask(*this, kRemove);
        }
        sound = SE_DECIDE;
        break;
    case ASK_FRIEND:
        // With kIsAsked the player's own request is pending, so the question offers to withdraw
        // it. With kIsAsking no question opens and only the pop is heard.
        if (relation != kIsAsking) {
            ask(*this, relation == kIsAsked ? kWithdraw : kOffer);
        }
        break;
    case RANKINGS:
        openOver(gameRanking::create(kOwn), Z_MAIN_MENU);
        break;
    case FRIENDS:
        openOver(gameFriend::create(kOwn), Z_MAIN_MENU);
        break;
    case GOOD:
        sayGood(*this);
        // Returns instead of breaking, so the sound at the end isn't played; the note about
        // "Good!" does the same.
        return;
    case ABOUT_GOOD:
        gameDialog::create(DIALOG_NOTICE, localText("ls00333", "Good!について"),
                           localText("ls00334", "お気に入りの町には、「Good!」をタップしてあげましょう。\n"
                                                "「Good!」は1日10回までタップすることができます。"))
            ->showOn(this, Z_CARD);
        return;
    case TRADE:
        openTrade(*this);
        break;
    case ACCEPT:
        ask(*this, kAccept);
        sound = SE_DECIDE;
        break;
    case REFUSE:
        ask(*this, kRefuse);
        sound = SE_DECIDE;
        break;
    // The range test above lets only the listed tags through, so this isn't reached.
    default:
        break;
    }
    playSound(sound);
}
