/*
 * Handles the server's replies about production orders and keeps the local records in step with
 * them. Fetching the orders either marks a new event as ready to be announced or, when the active
 * order is complete, asks to clear it, which leads on to the clear reply and its dialog. Help
 * given to a friend is counted locally, while a call for help rebuilds the open list. Parsing
 * overwrites the player's order record, so what is needed of the old one has to be read first.
 */
#include "net/connection.h"
#include "net/reply_handlers.h"

#include "engine/settings.h"
#include "engine/sprite.h"
#include "missions/raids_and_orders.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/order_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/notice.h"

#include <algorithm>

// Production orders: what was delivered, by the player and by friends.

namespace {

// Works on the whole town, not just on the object that was helped. Ghosts and the object with id
// 1000 are put back on their grid place too, but keep their icon.
void removeHelpIcons()
{
    constexpr int kWithoutIcon = 1000; // object id
    for (const auto& object : build_objects) {
        if (object->icon_state != ICON_ORDER) {
            continue;
        }
        object->setPosition(object->grid_x, object->grid_y);
        if (object->object_id != kWithoutIcon && object->node_tag != kGhostTag) {
            object->icon_state = ICON_NONE;
            if (object->icon_sprite) {
                // Full opacity is restored although the sprite is hidden, so that it isn't faded
                // when it is shown again.
                object->icon_sprite->setOpacity(255);
                object->icon_sprite->setVisible(false);
            }
        }
    }
}

// A product must match in event, order and production id to count. If a friend's product stands at
// 3, it goes to 4 here without the orders being fetched again, so coop_production_id must still
// name the product that was helped.
void countHelp(FriendOrderMissionData& orders)
{
    const int event = orders.searchCoopOrderMissionEventId();
    const int order = orders.searchCoopOrderMissionId();
    orders.flg_friend_coop = 0;
    orders.flg_friend_coop_exec = 1;
    for (const auto& product : orders.friend_order_mission_production_data) {
        if (product->order_mission_event_id == event && product->order_mission_id == order &&
            product->production_id == mydata->coop_production_id) {
            product->flg_friend_coop = 0;
            ++product->friend_production_quantity;
        }
    }
}

// Products that are still on their way count already, and the orders are asked for again after them.
bool isOutdated()
{
    // With no record yet, or no event enabled, nothing is held back and the reply gets parsed.
    const auto& orders = mynetdata->user_order_mission;
    return orders && orders->isOrderMissionEventEnable() &&
           (!mynetdata->production_collect_list.records.empty() || isQueued("production_collect") ||
            isQueued("all_collect"));
}

} // namespace

void orderGetReply(GameReply& reply)
{
    // READY survives, as that event still has to be announced. The reset comes before the outdated
    // check, so it happens even when the reply is then dropped.
    if (mydata->order_start_state != ORDER_START_READY) {
        mydata->order_start_state = ORDER_START_IDLE; // asked and answered: deliveries count again
    }
    if (isOutdated()) {
        return;
    }
    connection::parseUserOrderMissionData(reply.reply);
    const UserOrderMissionData* orders = mynetdata->user_order_mission.get();
    if (!orders) {
        return;
    }
    if (!orders->isOrderMissionEventEnable()) {
        // The dates allow the event though it isn't enabled yet: its id is saved at once and READY
        // asks for the announcement.
        if (isOrderMissionDateEnable(orders->active_order_mission_event_id)) {
            engine::settings().setInt("order_event_last_id", orders->active_order_mission_event_id);
            engine::settings().flush();
            mydata->order_start_state = ORDER_START_READY;
        }
        return;
    }
    const auto active = std::find_if(
        orders->order_mission_data.begin(), orders->order_mission_data.end(),
        [&](const auto& order) { return order->order_mission_id == orders->active_order_mission_id; });
    // An active id without a matching order ends here quietly. The clear request goes out even
    // when there is no town.
    if (active != orders->order_mission_data.end() && (*active)->isNeedClearConnect()) {
        if (gameScene* town = gameScene::sharedGameScene()) {
            town->setIndicator(0);
        }
        reply.from.order_mission_clear(std::to_string((*active)->order_mission_id));
    }
}

void orderClearReply(GameReply& reply)
{
    // The reply already names the next one.
    const UserOrderMissionData* orders = mynetdata->user_order_mission.get();
    // Stays 0 without a record. A master row that isn't found makes the reward id 0 in the
    // dialog's second value.
    const int cleared = orders ? orders->active_order_mission_id : 0;
    const picojson::value* row = findMasterRow("master_order_mission", "order_mission_id", cleared);
    connection::parseUserOrderMissionData(reply.reply);
    reply.from.award_add(AWARD_REWARDS, 1);

    auto dialog = gameDialog::create(DIALOG_ORDER_MISSION_CLEAR, localText("ls08529", "オーダー達成！"), "");
    dialog->m_values = {cleared, row ? columnInt(*row, "clear_reward_id") : 0};
    dialog->showOn(gameScene::sharedGameScene(), Z_TALK);
}

void orderHelpReply(GameReply& reply)
{
    // Only the counting needs the friend's record; the notice, the icons and the notification
    // check go on without it.
    if (FriendOrderMissionData* orders = mynetdata->friend_order_mission.get()) {
        countHelp(*orders);
    }
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->checkMissionAction(ACTION_HELP, 0, 1);
        showNotice(town, Z_TALK,
                   {.kind = DIALOG_NOTICE,
                    .title = localText("ls08530", "協力完了"),
                    .message = localText(
                        "ls08531", "協力を行いました。\n協力の報酬はプレゼントBOXへ\n格納されました。")});
    }
    removeHelpIcons();
    reply.from.notification_get_check();
}

void orderCallReply(GameReply& reply)
{
    // Parsed before the list is built anew, so that its rows show the call just made.
    connection::parseUserOrderMissionData(reply.reply);
    showNotice(gameScene::sharedGameScene(), Z_TALK,
               {.kind = DIALOG_NOTICE,
                .title = localText("ls00229", "協力要請完了"),
                .message = localText("ls07018", "フレンドに協力を要請しました。")});
    if (gameMissionDialog* window = gameMissionDialog::sharedGameMissionDialog()) {
        window->showOrderList(true);
    }
}
