/*
 * Both handlers pass their reply to visit(), where visit_begins tells the first reply of a visit
 * from a later change of map. visit() empties shown_town and the field, then fills them from
 * FriendStatusData in a fixed order, because later steps read what earlier ones stored: buildings
 * before cleaning help, map and raid map before the raid, raid time and order missions before the
 * offer to help. While visit_reply_flag is set, the map_id already in shown_town outlives the
 * clearing.
 */
#include "net/connection.h"
#include "net/reply_handlers.h"
#include "town/reply_town.h"

#include "engine/platform.h"
#include "engine/sprite.h"
#include "game/steps.h"
#include "menus/ranking.h"
#include "missions/raids_and_orders.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/event_records.h"
#include "records/limits.h"
#include "records/master_data.h"
#include "records/mission_modes.h"
#include "records/order_records.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/server_time.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/town_widgets.h"
#include "social/board.h"
#include "social/event_window.h"
#include "social/friend_window.h"
#include "widgets/heights.h"

#include <algorithm>

// "friend_get": another player's town takes the place of the one on show. A visit begins in a window, through
// the menu queue; the visitor's change of the map goes through the game queue.

namespace {
// --- the town that is left ---

void keepOwnRaid(bool visit_begins)
{
    const auto running = std::find_if(master_raid.begin(), master_raid.end(), [](const auto& raid) {
        return raid->raid_id == mynetdata->active_raid_id;
    });
    // The record is copied by value, because clearing the field sets field_character_id to -1 in
    // every raid of the list. Without a match my_master_raid keeps what it held.
    if (running != master_raid.end()) {
        my_master_raid = **running;
    }
    // Reached only when the town being left is not itself a visit, so going from one visited town
    // straight to another lets the count run on.
    if (visit_begins) {
        mydata->friend_worker_count = 0;
    }
}

void leaveShownTown(gameScene& town, bool visit_begins)
{
    if (!town.isVisit()) {
        keepOwnRaid(visit_begins);
    }
    if (visit_begins) {
        mydata->friend_worker_sent = false;
        if (town.widgets->electricityWarning) {
            town.widgets->electricityWarning->setOpacity(0);
        }
    }
    // At the start of a visit the flag has just been cleared, so there is a chance; after a change
    // of map there is one only while friend_worker_sent is still false.
    mydata->friend_worker_chance = !mydata->friend_worker_sent;
    // clearGameData() resets shown_town as a whole, so a chosen map waits in a local and is put
    // back afterwards. Without the flag it is 0 until readOwner() takes the map from the reply.
    const int chosen_map = mynetdata->visit_reply_flag ? shown_town.map_id : 0;
    takeOffField(shown_town);
    keepOwnTown();
    town.clearGameData(false);
    shown_town.map_id = chosen_map;
    mynetdata->friend_get = true;
}

// --- the owner of the visited town ---

void readOwner(gameScene& town, const ReplyObject& status, bool visit_begins)
{
    TownWidgets& widgets = *town.widgets;
    MyNetData& net = *mynetdata;
    const int map = status.number("map_id");
    // With the flag set the chosen map stands, even if the reply names another.
    if (!net.visit_reply_flag) {
        shown_town.map_id = map;
    }
    shown_town.raid_map = status.number("raid_mission") > 0 ? status.number("raid_map") : -1;
    shown_town.nickname = net.visit_friend.nickname = status.text("nickname", kLongestName);
    shown_town.disp_user_id = net.visit_friend.disp_user_id = status.text("disp_user_id");
    shown_town.profile_comment = status.text("profile_comment_long", kLongestProfile);
    if (widgets.xxchild_Text_userLevel) {
        // In spite of its name this label shows the nickname.
        widgets.xxchild_Text_userLevel->setText(shown_town.nickname);
    }
    if (widgets.visit_maeesage) {
        widgets.visit_maeesage->setText(shown_town.profile_comment);
    }
    shown_town.friend_count = status.number("friend_count");
    shown_town.board_for_friends = status.number("flg_bbs_write_friend_only") == 1;
    shown_town.population = status.number("user_population");
    shown_town.city_lv = status.number("user_city_lv");
    shown_town.raid_end_date = status.text("raid_end_date");
    shown_town.unlock_called = status.real("unlock_called") != 0;
    shown_town.award_rate = status.number("award_rate");
    shown_town.flg_cooperated = status.number("flg_cooperated");
    readFrameColor(status);
    if (visit_begins) {
        net.raid_help_count = status.number("raid_help_count");
        net.raid_help_point = status.number("raid_help_point");
        net.visit_friend.friend_request_status = status.text("friend_request_status");
    }
}

// --- his town ---

// Friends may clean what has been dirty for long.
void readCleanHelp(const ReplyObject& status)
{
    readEach(status.objects("CleanHelpData"), "buildings to clean", [](const ReplyObject& row) {
        const int id = row.number("user_object_id");
        if (id <= 0) { // nothing else of it has to be there
            return;
        }
        const int help_at = row.number("claen_help_at");
        const int index = row.number("clean_help_index");
        // The buildings have to be in build_objects already; a row whose id is not found there
        // changes nothing.
        const auto object = std::find_if(build_objects.begin(), build_objects.end(),
                                         [id](const auto& other) { return other->instance_id == id; });
        // The interval is the time left until help_at, but at least 1: with 1000 against a clock
        // of 940 it is 60, with a clock of 1100 it is 1 instead of -100.
        if (object != build_objects.end()) {
            (*object)->dirt_frames = 1;
            (*object)->dirt_interval = std::max(toInt(help_at - static_cast<double>(engine::now())), 1);
            (*object)->clean_help_index = index;
        }
    });
}

void placeTown(gameScene& town, const ReplyObject& status)
{
    // Without a city the buildings and city halls are left out, but the owner is still shown and
    // the roads are still drawn.
    const std::optional<ReplyObject> city = readCities(status);
    if (city) {
        placeBuildings(town, *city, [](Build_Object& object, const ReplyObject& row) {
            object.production_type = row.number("production_type", object.production_type);
        });
    }
    if (visitsFriend()) {
        readCleanHelp(status);
    }
    if (city) {
        guardedStep([&] {
            readCityHalls(status, *city);
            placeCityHall(town);
        });
    }
    showOwner(town, status);
    town.setAllRoadGraphics();
}

void closeOrigin()
{
    const auto close = [](auto* window) {
        if (window) {
            window->close_scene();
        }
    };
    switch (mynetdata->visit_from) {
    case VISIT_FROM_FRIENDS:
        close(gameFriend::sharedInstance());
        break;
    case VISIT_FROM_RANKINGS:
        close(gameRanking::sharedInstance());
        break;
    case VISIT_FROM_BOARD:
        close(gameBoard::sharedInstance());
        break;
    default:
        close(gameEvent::sharedInstance());
        break;
    }
}

// --- what he needs help with ---

void readRaid(gameScene& town, const ReplyObject& status)
{
    // Zero for a town that is not a friend's, whatever the reply says. The number is kept even if
    // the raid is on another map: with raid_map 3 and map_id 1 it stays set, but setFriendRaid()
    // is not called.
    shown_town.raid_mission = visitsFriend() ? status.number("raid_mission") : 0;
    if (shown_town.raid_mission > 0 && shown_town.raid_map == shown_town.map_id) {
        town.setFriendRaid();
        shown_town.raid_time = 1;
    }
}

void readEvent(const ReplyObject& status, bool visit_begins)
{
    MyNetData& net = *mynetdata;
    const std::vector<ReplyObject> factories = status.object("event_factory").objects("EventFactoryData");
    // The first event whose check_difftime() is not negative counts for the whole visit, or 0 if
    // there is none; a change of map keeps the id.
    if (visit_begins) {
        const auto running = std::ranges::find_if(event_data, [](const auto& event) {
            return gameScene::check_difftime(event->event_start_time, event->event_end_time) >= 0;
        });
        net.event_id = running == event_data.end() ? 0 : (*running)->event_id;
    }
    // One row of any event is enough here, while the level comes just from a row of net.event_id.
    // Without one event_level stays as the clearing left it.
    shown_town.in_event = !factories.empty();
    for (const ReplyObject& factory : factories) {
        if (factory.number("event_id") == net.event_id) {
            shown_town.event_level = factory.number("lv");
            break;
        }
    }
}

void offerOrderHelp(gameScene& town)
{
    const FriendOrderMissionData* orders = mynetdata->friend_order_mission.get();
    // raid_time and the order missions must have been read from this reply first. orders is tested
    // before it is used, as it may be null.
    if (shown_town.raid_time <= 0 && visitsFriend() && orders &&
        isOrderMissionDateEnable(orders->searchCoopOrderMissionEventId())) {
        town.add(gameMissionDialog::create(MISSION_ORDER_FRIEND), Z_TALK);
    }
}

void visit(const ReplyObject& reply, bool visit_begins)
{
    gameScene* town = gameScene::sharedGameScene();
    // Without a scene nothing is touched, and visit_reply_flag stays as it was.
    if (!town) {
        return;
    }
    const ReplyObject status = reply.object("data").object("FriendStatusData");
    leaveShownTown(*town, visit_begins);
    readOwner(*town, status, visit_begins);
    placeTown(*town, status);
    if (visit_begins) {
        closeOrigin();
    }
    readOpenSites(status);
    guardedStep([&] {
        // readOwner() has already stored unlock_called; steps that arrive with a change of map
        // overrule it.
        if (!visit_begins && status.has("site_unlock_step")) {
            shown_town.unlock_called = false;
        }
        readSiteSteps(status, !visit_begins);
    });
    buildSiteConditions();
    readRaid(*town, status);
    readEvent(status, visit_begins);
    readDate(status.text("next_raid_step_at"), shown_town.raid_time);
    connection::parseFriendOrderMissionData(reply);
    if (visit_begins) {
        offerOrderHelp(*town);
    }
    mynetdata->visit_reply_flag = false; // only now: a reply that broke off comes again for the same map
}
} // namespace

void visitedMapReply(GameReply& reply)
{
    visit(reply.reply, false);
}

void visitReply(MenuReply& reply)
{
    visit(reply.reply, true);
    // A change of map goes through visitedMapReply() and so does not count as another visit.
    game_cont->award_add(AWARD_VISITED, 1);
}
