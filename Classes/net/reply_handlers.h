#pragma once

#include "net/replies.h"

// Every reply handler, by file; reply_table.cpp says which request each belongs to.

// ================= game queue =================

// --- reply_account.cpp ---
void registerReply(GameReply& reply);
void loginReply(GameReply& reply);
void loginMigrationReply(GameReply& reply);
void changePassReply(GameReply& reply);
void userResumeReply(GameReply& reply);
void itemUseStaminaReply(GameReply& reply);
void recoverStamina(const std::string& since); // adds what has come back by now

// --- reply_player.cpp, reply_levelup.cpp, reply_notification.cpp ---
void userGetReply(GameReply& reply);
void satisfactionUpdateReply(GameReply& reply);
void notificationCheckReply(GameReply& reply);

// --- reply_building.cpp, reply_site.cpp ---
void collectReply(GameReply& reply);
void buildReply(GameReply& reply);
void combineReply(GameReply& reply);
void exchangeObjectReply(GameReply& reply);
void cityhallUpgradeReply(GameReply& reply);
void cityhallDirectionReply(GameReply& reply);
void siteCallReply(GameReply& reply);
void siteCountReply(GameReply& reply);
void siteStepReply(GameReply& reply);
void siteFriendStepReply(GameReply& reply);
void siteCrystalReply(GameReply& reply);

// --- reply_raid.cpp, reply_order.cpp ---
void raidStartReply(GameReply& reply);
void raidPanelOpenReply(GameReply& reply);
void raidReply(GameReply& reply);
void raidCallReply(GameReply& reply);
void raidCountReply(GameReply& reply);
void raidHelpReply(GameReply& reply);
void orderGetReply(GameReply& reply);
void orderClearReply(GameReply& reply);
void orderHelpReply(GameReply& reply);
void orderCallReply(GameReply& reply);
void awardClearReply(GameReply& reply);

// --- reply_event.cpp ---
void eventInitReply(GameReply& reply);
void eventFactoryInfoReply(GameReply& reply);
void eventCountReply(GameReply& reply);
void eventFactoryUpgradeReply(GameReply& reply);
void eventResultReply(GameReply& reply);
void eventCharacterReply(GameReply& reply);
void eventCollectReply(GameReply& reply);

// --- reply_present.cpp, reply_shop.cpp ---
void adminPresentListReply(GameReply& reply);
void adminPresentUnsealReply(GameReply& reply);
void presentListReply(GameReply& reply);
void presentUnsealReply(GameReply& reply);
void exchangeCristalReply(GameReply& reply);
void cristalPrebuyReply(GameReply& reply);
void cristalBuyReply(GameReply& reply);

// --- reply_friend.cpp, reply_visit.cpp ---
void profileNameReply(GameReply& reply);
void profileCommentReply(GameReply& reply);
void profileImageReply(GameReply& reply);
void friendOfferedReply(GameReply& reply);
void friendWithdrawnReply(GameReply& reply);
void friendRemovedReply(GameReply& reply);
void friendRefusedReply(GameReply& reply);
void friendAcceptedReply(GameReply& reply);
void friendGoodReply(GameReply& reply);
void visitedMapReply(GameReply& reply);

// ================= menu queue =================
// "…Closed" runs when the window that asked is gone.

// Tells the window, if it is open, that its request is done.
template <class Window> void tellWindow(ServerEnd end)
{
    if (Window* window = Window::sharedInstance()) {
        window->setServerEnd(end);
    }
}

// --- reply_visit.cpp, reply_social.cpp ---
void visitReply(MenuReply& reply);
void friendListReply(MenuReply& reply);
void friendSearchIdReply(MenuReply& reply);
void friendSearchReply(MenuReply& reply);
void friendshipClosed(MenuReply& reply);
void friendDoneReply(MenuReply& reply);
void friendReplyReply(MenuReply& reply);
void friendReplyClosed(MenuReply& reply);
void friendCancelReply(MenuReply& reply);
void eventFriendListReply(MenuReply& reply);

// --- reply_board.cpp, reply_reports.cpp ---
void boardListReply(MenuReply& reply);
void boardWriteReply(MenuReply& reply);
void boardReloadReply(MenuReply& reply);
void boardDeleteReply(MenuReply& reply);
void boardAnswerReply(MenuReply& reply);
void blockedListReply(MenuReply& reply);
void blockedChangedReply(MenuReply& reply);
void reportListReply(MenuReply& reply);
void giftListReply(MenuReply& reply);
void tradeListReply(MenuReply& reply);
void giftUnsealReply(MenuReply& reply);
void friendWindowAnswered(MenuReply& reply);
void giftSentReply(MenuReply& reply);
void tradeOfferReply(MenuReply& reply);
void tradeAnswerReply(MenuReply& reply);
void reportsDeletedReply(MenuReply& reply);

// --- reply_ranking.cpp, reply_gacha.cpp, reply_player.cpp ---
void rankingListReply(MenuReply& reply);
void termRankingReply(MenuReply& reply);
void eventRankingReply(MenuReply& reply);
void rankingRewardReply(MenuReply& reply);
void gachaReply(MenuReply& reply);
void gachaClosed(MenuReply& reply);
void awardListReply(MenuReply& reply);
void storageReply(MenuReply& reply);
