/*
 * Finds the handler for a reply by the name of its request, in one table for the game queue and
 * another for the menu queue. The queue that asked decides which table counts: friend_get,
 * user_get and notification_get stand in both and lead to different functions. An unknown name is
 * no error; the lookups then return null or an empty pair, and the caller has to check before it
 * calls. rowLeftOut, which readEach uses to report a broken row, is defined here as well.
 */
#include "net/replies.h"

#include "engine/platform.h"
#include "net/master_download.h"
#include "net/reply_handlers.h"

#include <map>

// Which reply is handled by whom. Handlers are grouped in files by feature.

namespace {
// The key is the request name letter for letter, slashes included. A misspelled one raises
// nothing: its reply is merely read as an envelope and the request leaves the queue without its
// handler. A name may stand here once, as the map keeps one entry per key. Several names may share
// a handler, as collect and production_collect do.
const std::map<std::string, GameReplyHandler, std::less<>> kGameReplies{
    {"get_master", masterListReply},

    // account
    {"register", registerReply},
    {"login", loginReply},
    {"login_migration", loginMigrationReply},
    {"change_pass", changePassReply},
    {"user_resume", userResumeReply},
    {"item_use_stamina", itemUseStaminaReply},

    // town
    {"user_get", userGetReply},
    {"friend_get", visitedMapReply},
    {"satisfaction_update", satisfactionUpdateReply},
    {"notification_get", notificationCheckReply},
    {"collect", collectReply},
    {"production_collect", collectReply},
    {"user_build_object2", buildReply},
    {"user_build_combine", combineReply},
    {"exchange_object", exchangeObjectReply},
    {"cityhall_upgrade", cityhallUpgradeReply},
    {"cityhall_direction", cityhallDirectionReply},
    {"bg_change", backgroundReply},

    // sites
    {"unlock_site_step", siteStepReply},
    {"unlock_site_step_friend", siteFriendStepReply},
    {"unlock_site_step_crystal", siteCrystalReply},
    {"unlock_site_step_call", siteCallReply},
    {"unlock_site_step_count", siteCountReply},

    // raids, orders, awards
    {"raid_start", raidStartReply},
    {"raid_panel_open", raidPanelOpenReply},
    {"raid", raidReply},
    {"raid_call", raidCallReply},
    {"raid_count", raidCountReply},
    {"raid_help", raidHelpReply},
    {"order/mission/get", orderGetReply},
    {"order/mission/clear", orderClearReply},
    {"order/mission/force/clear", orderClearReply},
    {"order/mission/call", orderCallReply},
    {"friend/order/mission/coop", orderHelpReply},
    {"award_clear", awardClearReply},

    // events
    {"event_init", eventInitReply},
    {"event_factory_info", eventFactoryInfoReply},
    {"event_count", eventCountReply},
    {"event_factory_upgrade", eventFactoryUpgradeReply},
    {"event_result", eventResultReply},
    {"event_character", eventCharacterReply},
    {"event_collect", eventCollectReply},

    // presents and crystals
    {"admin_present_list", adminPresentListReply},
    {"admin_present_unseal", adminPresentUnsealReply},
    {"present_list", presentListReply},
    {"present_unseal", presentUnsealReply},
    {"exchange_item", exchangeItemReply},
    {"exchange_cristal", exchangeCristalReply},
    {"cristal_prebuy", cristalPrebuyReply},
    {"cristal_buy", cristalBuyReply},

    // profile and friends
    {"profile_name", profileNameReply},
    {"profile_comment", profileCommentReply},
    {"profile_image", profileImageReply},
    {"user_option", userOptionReply},
    {"friend_offer", friendOfferedReply},
    {"friend_cancel", friendWithdrawnReply},
    {"friend_del", friendRemovedReply},
    {"friend_delete", friendRemovedReply},
    {"friend_refuse", friendRefusedReply},
    {"friend_reply", friendAcceptedReply},
    {"friend_good", friendGoodReply},
};

// The first function runs while the window that asked is open, the second when it is gone. Where
// the second is left out it is null and nothing is booked, which suits lists that are merely
// shown. friend_get names visitReply twice, so it is handled alike in both cases. user_get fills
// the award list for an open window and otherwise goes to storageReply. A new request that changes
// what the player owns needs the second function too.
const std::map<std::string, MenuReplyHandlers, std::less<>> kMenuReplies{
    {"friend_get", {visitReply, visitReply}},

    // friends
    {"friend_list", {friendListReply}},
    {"friend_detail", {friendWindowAnswered}},
    {"friend_search_id", {friendSearchIdReply}},
    {"friend_search_condition", {friendSearchReply}},
    {"friend_search_name", {friendSearchReply}},
    {"friend_offer", {friendDoneReply, friendshipClosed}},
    {"friend_del", {friendDoneReply, friendshipClosed}},
    {"friend_refuse", {friendDoneReply, friendshipClosed}},
    {"friend_reply", {friendReplyReply, friendReplyClosed}},
    {"friend_cancel", {friendCancelReply, friendshipClosed}},

    // message board, blocked players
    {"bbs_getlist", {boardListReply}},
    {"bbs_getlistother", {boardListReply}},
    {"bbs_get", {boardReloadReply}},
    {"bbs_baduser_report", {boardReloadReply}},
    {"bbs_write", {boardWriteReply}},
    {"bbs_rply", {boardAnswerReply}},
    {"bbs_del", {boardDeleteReply}},
    {"nglist", {blockedListReply}},
    {"nglist_set", {blockedChangedReply}},
    {"nglist_del", {blockedChangedReply}},

    // reports, gifts, trades
    {"notification_get", {reportListReply}},
    {"notification_delete", {reportsDeletedReply}},
    {"gift_list", {giftListReply}},
    {"gift_unseal", {giftUnsealReply}},
    {"gift_stop", {friendWindowAnswered}},
    {"item_gift", {giftSentReply}},
    {"trade_list", {tradeListReply}},
    {"item_exchange_offer", {tradeOfferReply}},
    {"item_exchange_reply", {tradeAnswerReply}},

    // rankings, events
    {"ranking_list", {rankingListReply}},
    {"good_ranking", {termRankingReply}},
    {"friendship_ranking", {termRankingReply}},
    {"event_ranking", {eventRankingReply}},
    {"event_friend_list", {eventFriendListReply}},
    {"event_get_ranking_reward", {rankingRewardReply}},

    // gacha and awards
    {"exec_gasha", {gachaReply, gachaClosed}},
    {"user_get", {awardListReply, storageReply}},
};
} // namespace

// Called after the error of a row was caught; the loop in readEach then goes on with the next row.
void rowLeftOut(const char* what)
{
    // `what` is a plural noun that fits the sentence, such as "panel boards" or "orders". The
    // message doesn't tell which row it was or what was wrong with it.
    engine::debugLog("one of the %s can't be read", what);
}

// Null also comes back for a name that stands in the menu table alone: friend_list has no handler
// here.
GameReplyHandler gameReplyHandler(const std::string& api)
{
    const auto row = kGameReplies.find(api);
    return row == kGameReplies.end() ? nullptr : row->second;
}

// The pair is returned by value. For friend_list apply is set and closed is null; for friend_offer
// both are set; for an unknown name both are null, since they start that way in MenuReplyHandlers.
MenuReplyHandlers menuReplyHandlers(const std::string& api)
{
    const auto row = kMenuReplies.find(api);
    return row == kMenuReplies.end() ? MenuReplyHandlers{} : row->second;
}
