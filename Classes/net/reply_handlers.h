/*
 * Declares the functions whose addresses reply_table.cpp puts into its two tables, one for each
 * queue. Their signatures must match GameReplyHandler or MenuReplyHandler, or the tables no longer
 * compile. A game handler runs while its request is still at the head of the queue and can ask it
 * for numbers; a menu handler finds its request gone and works with what MenuReply carries. A
 * request name may stand in both tables with different handlers, and one handler may serve several
 * names.
 */
#pragma once

#include "net/replies.h"

// Every reply handler. Each is at home with its subject; reply_table.cpp says which request it belongs to.

// ================= game queue =================

// --- start/reply_account.cpp ---
void registerReply(GameReply& reply);
void loginReply(GameReply& reply);
void loginMigrationReply(GameReply& reply);

// --- town/reply_building.cpp ---
void collectReply(GameReply& reply);
// Answers user_build_object2; a refusal of the same request goes to placementRefused in
// refused.cpp instead.
void buildReply(GameReply& reply);
void combineReply(GameReply& reply);
void exchangeObjectReply(GameReply& reply);
void cityhallUpgradeReply(GameReply& reply);
void cityhallDirectionReply(GameReply& reply);
void backgroundReply(GameReply& reply);

// --- town/reply_levelup.cpp ---
void satisfactionUpdateReply(GameReply& reply);

// --- town/reply_site.cpp ---
void siteCallReply(GameReply& reply);
void siteCountReply(GameReply& reply);
void siteStepReply(GameReply& reply);
void siteFriendStepReply(GameReply& reply);
void siteCrystalReply(GameReply& reply);

// --- town/reply_stamina.cpp ---
void userResumeReply(GameReply& reply);
void itemUseStaminaReply(GameReply& reply);

// --- missions/reply_order.cpp ---
void orderGetReply(GameReply& reply);
// Serves the ordinary clear and the forced one, order/mission/force/clear.
void orderClearReply(GameReply& reply);
void orderHelpReply(GameReply& reply);
void orderCallReply(GameReply& reply);

// --- missions/reply_raid.cpp ---
void raidStartReply(GameReply& reply);
void raidPanelOpenReply(GameReply& reply);
void raidReply(GameReply& reply);
void raidCallReply(GameReply& reply);
void raidCountReply(GameReply& reply);
void raidHelpReply(GameReply& reply);

// --- menus/reply_awards.cpp ---
void awardClearReply(GameReply& reply);

// --- menus/reply_present.cpp ---
void adminPresentListReply(GameReply& reply);
void adminPresentUnsealReply(GameReply& reply);
void presentListReply(GameReply& reply);
void presentUnsealReply(GameReply& reply);

// --- menus/reply_profile.cpp ---
void changePassReply(GameReply& reply);
void eventResultReply(GameReply& reply);
void profileNameReply(GameReply& reply);
void profileCommentReply(GameReply& reply);
void profileImageReply(GameReply& reply);
void userOptionReply(GameReply& reply);

// --- shop/reply_shop.cpp ---
void exchangeItemReply(GameReply& reply);
void exchangeCristalReply(GameReply& reply);
void cristalPrebuyReply(GameReply& reply);
void cristalBuyReply(GameReply& reply);

// --- social/reply_event.cpp ---
void eventInitReply(GameReply& reply);
void eventFactoryInfoReply(GameReply& reply);
void eventCountReply(GameReply& reply);
void eventFactoryUpgradeReply(GameReply& reply);
void eventCharacterReply(GameReply& reply);
void eventCollectReply(GameReply& reply);

// --- social/reply_friend.cpp ---
void friendOfferedReply(GameReply& reply);
void friendWithdrawnReply(GameReply& reply);
// Serves friend_del and friend_delete in the game queue. In the menu queue friend_del goes to
// friendDoneReply.
void friendRemovedReply(GameReply& reply);
void friendRefusedReply(GameReply& reply);
void friendAcceptedReply(GameReply& reply);
void friendGoodReply(GameReply& reply);

// --- social/reply_notification.cpp ---
void notificationCheckReply(GameReply& reply);

// --- game/reply_player.cpp ---
void userGetReply(GameReply& reply);

// --- game/reply_visit.cpp ---
void visitedMapReply(GameReply& reply);

// ================= menu queue =================
// "…Closed" runs when the window that asked is gone.

// Tells the window, if it is open, that its request is done.
template <class Window> void tellWindow(ServerEnd end)
{
    // Looked up when the reply arrives, since the window may have closed after the request went
    // out. With null, `end` is dropped. Window must offer a static sharedInstance() and a
    // setServerEnd() that takes a ServerEnd; this is checked where the template is used.
    if (Window* window = Window::sharedInstance()) {
        window->setServerEnd(end);
    }
}

// --- menus/reply_awards.cpp ---
void awardListReply(MenuReply& reply);

// --- menus/reply_blocked.cpp ---
void blockedListReply(MenuReply& reply);
// Serves both nglist_set and nglist_del.
void blockedChangedReply(MenuReply& reply);

// --- shop/reply_gacha.cpp ---
void gachaReply(MenuReply& reply);
// Runs in place of gachaReply, not after it, so whatever must be booked without the window has to
// be booked here too.
void gachaClosed(MenuReply& reply);

// --- social/reply_board.cpp ---
void boardListReply(MenuReply& reply);
void boardWriteReply(MenuReply& reply);
// Serves bbs_get and also bbs_baduser_report.
void boardReloadReply(MenuReply& reply);
void boardDeleteReply(MenuReply& reply);
void boardAnswerReply(MenuReply& reply);

// --- social/reply_ranking.cpp ---
void rankingListReply(MenuReply& reply);
// One handler for good_ranking and friendship_ranking; event_ranking has its own.
void termRankingReply(MenuReply& reply);
void eventRankingReply(MenuReply& reply);
void rankingRewardReply(MenuReply& reply);

// --- social/reply_reports.cpp ---
void reportListReply(MenuReply& reply);
void giftListReply(MenuReply& reply);
void tradeListReply(MenuReply& reply);
void giftUnsealReply(MenuReply& reply);
// Serves friend_detail and gift_stop. Neither has a closed handler, so nothing is booked if the
// window is gone.
void friendWindowAnswered(MenuReply& reply);
void giftSentReply(MenuReply& reply);
void tradeOfferReply(MenuReply& reply);
void tradeAnswerReply(MenuReply& reply);
void reportsDeletedReply(MenuReply& reply);

// --- social/reply_social.cpp ---
void friendListReply(MenuReply& reply);
void friendSearchIdReply(MenuReply& reply);
// Serves the searches by condition and by name; the search by id has its own handler.
void friendSearchReply(MenuReply& reply);
// The closed side of friend_offer, friend_del, friend_refuse and friend_cancel. The first three
// share friendDoneReply while the window is open, the last uses friendCancelReply.
void friendshipClosed(MenuReply& reply);
void friendDoneReply(MenuReply& reply);
void friendReplyReply(MenuReply& reply);
// Kept apart from friendshipClosed: it belongs to friend_reply alone.
void friendReplyClosed(MenuReply& reply);
void friendCancelReply(MenuReply& reply);
void eventFriendListReply(MenuReply& reply);

// --- game/reply_player.cpp ---
void storageReply(MenuReply& reply);

// --- game/reply_visit.cpp ---
void visitReply(MenuReply& reply);
