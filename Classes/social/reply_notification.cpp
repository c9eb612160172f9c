/*
 * Turns one poll's reports into badge changes on the town. notificationCheckReply reads the rows
 * into a list first and then, if a town exists, adds to the message, friend, event and present
 * counts. A friend, event or present report is new when its id lies above the mark kept in
 * mynetdata or mydata. readNotification and countFriendship also serve the report list of the
 * windows.
 */
#include "net/reply_handlers.h"
#include "social/reply_rows.h"

#include "engine/settings.h"
#include "records/actions.h"
#include "records/lessons.h"
#include "records/limits.h"
#include "records/list_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"

#include <algorithm>

// "notification_get" of the game queue: what has happened meanwhile, for the badges only.

namespace {
constexpr int kEventPlace = 1;

// Shown among the reports of the friend window.
constexpr std::string_view kFriendReports[] = {
    "friend",     "mission_clear", "event_upgrade", "event_scount",       "help",
    "gift_send",  "trade_offer",   "clean_help",    "raid_help",          "unlock_call",
    "raid_call",  "trade_request", "trade_confirm", "trade_done",         "trade_cancel",
    "trade_fail", "gift",          "gift_trade",    "order_mission_coop", "order_mission_call",
};

bool isFriendReport(const StNotificationData& report)
{
    // "friend" passes at once, whatever its place and even without a sender. Other codes need a
    // sender and a place other than 1, so a "gift" of place 1 is left to isEventReport.
    return report.notice_code == "friend" ||
           (report.notice_place != kEventPlace && !report.disp_user_id.empty() &&
            std::ranges::find(kFriendReports, report.notice_code) != std::end(kFriendReports));
}

bool isEventReport(const StNotificationData& report)
{
    return report.notice_place == kEventPlace;
}
} // namespace

StNotificationData readNotification(const ReplyObject& row, int index)
{
    StNotificationData report;
    report.list_index = index;
    report.notification_id = row.number("noification_id");
    report.notice_code = row.text("notice_code");
    report.disp_user_id = row.text("disp_user_id");
    report.user_name = row.text("user_name", kLongestName);
    report.external_id = row.number("external_id");
    report.notification_at = row.number("notification_at");
    report.notification_date = row.text("notification_date");
    guardedStep([&] { report.notice_place = row.number("notice_place"); });
    return report;
}

void countFriendship(const StNotificationData& report)
{
    MyNetData& net = *mynetdata;
    if (report.notice_code == "friend_accept" && report.notification_id != net.friend_accept) {
        if (gameScene* town = gameScene::sharedGameScene()) {
            town->checkMissionAction(ACTION_FRIENDSHIP, 0, 1);
        }
        // Stored with or without a town, so the report is marked as met even if no mission could
        // count it.
        net.friend_accept = report.notification_id;
    }
}

void notificationCheckReply(GameReply& reply)
{
    // A broken row must not count the others twice when the request comes again.
    std::vector<StNotificationData> reports;
    // The index is 0 for each row because nothing is listed from them here.
    readEach(reply.data().table("NotificationData"), "notifications",
             [&](const ReplyObject& row) { reports.push_back(readNotification(row, 0)); });
    const MyNetData& net = *mynetdata;
    engine::Settings& settings = engine::settings();
    gameScene* town = gameScene::sharedGameScene();
    // Leaving here keeps last_notification_id from moving past reports that no badge has shown.
    if (!town) {
        return;
    }
    // Flags and not counters: new friend reports 11, 12 and 13 against a repo_id of 10 still add 1
    // in the end, while "bbs" and "present" rows add one each.
    bool friend_news = false, event_news = false;
    for (const StNotificationData& report : reports) {
        if (report.notice_code == "bbs") {
            town->message_count_change(1);
        }
        friend_news = friend_news || (isFriendReport(report) && net.repo_id < report.notification_id);
        event_news = event_news || (isEventReport(report) && net.ev_repo_id < report.notification_id);
        countFriendship(report);
        // Compared by external_id and not by notification_id: with 40 as last_present_id, 41
        // counts and 40 doesn't.
        if (report.notice_code == "present" && report.external_id > mydata->last_present_id &&
            tutorialDone()) {
            town->present_count_change(1);
        }
    }
    // The last row's id is taken, not the highest, so the rows are expected in ascending order. An
    // empty reply or an id of 0 leaves the stored one.
    if (!reports.empty() && reports.back().notification_id > 0) {
        settings.setInt("last_notification_id", reports.back().notification_id);
    }
    if (friend_news) {
        town->friend_count_change(1);
    }
    if (event_news) {
        town->event_count_change(1);
    }
    settings.flush();
}
