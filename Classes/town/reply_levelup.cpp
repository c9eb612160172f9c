/*
 * Takes in the city's level and population from the server and, when the level has risen, queues
 * the news for the player. The new level is stored first, because reachLevel reads it from the
 * session to pick the features and objects it unlocks. News collects in lvup_object_list: the
 * population message with its present, then the features, then the objects. Afterwards the town
 * refreshes its lists.
 */
#include "net/connection.h"
#include "net/reply_handlers.h"
#include "town/reply_town.h"

#include "engine/settings.h"
#include "records/event_records.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"

#include <unordered_map>

// "satisfaction_update": the city grows with its people's satisfaction. A new level brings a present,
// features and objects; the town announces them one by one.

namespace {
// The first action to be announced is therefore 2001.
constexpr int kLastUnannouncedAction = 2000;

// The text starts with a line break, as it is appended to the population message. An unknown
// reward type gives an empty text, and the message then ends without a present.
std::string presentOf(const picojson::value& level)
{
    const std::string& type = columnText(level, "reward_type");
    const std::string volume = formatNumber(columnInt(level, "reward_volume"));
    const std::string start = localText("ls00441", "\n突破記念として\n");
    if (type == "item") {
        std::string name;
        searchItemNameStr(name, columnInt(level, "reward_key"));
        return start + formatText(localText("ls00442", "%sを"), name) +
               formatText(localText("ls00443", "%s個プレゼント!"), volume);
    }
    if (type == "coin") {
        return start + volume + localText("ls00444", "コインをプレゼント!");
    }
    if (type == "cristal" || type == "central_o") {
        return start + volume + localText("ls00445", "クリスタルをプレゼント!");
    }
    if (type == "citymedal") {
        return start + volume + localText("ls00446", "リサイクルポイントをプレゼント!");
    }
    return "";
}

void announce(SHOP_LV news)
{
    lvup_object_list.push_back(std::make_unique<SHOP_LV>(std::move(news)));
}

void announceObjects(int level)
{
    std::unordered_map<int, const ShopData*> on_sale;
    for (const auto& shop : shopdata) {
        if (shop->object_purchaselimit == level) {
            // Several shop entries may sell the same object; the first is kept, so it isn't
            // announced once per entry.
            on_sale.try_emplace(shop->object_id, shop.get());
        }
    }
    // The news follows the order of the object table, not that of the shop. An object for sale
    // without a row in it isn't announced.
    for (const picojson::value& row : masterRows("master_object")) {
        const int object = columnInt(row, "object_id");
        if (on_sale.contains(object)) {
            announce({.object_id = object, .name = columnLocalText(row, "object_name")});
        }
    }
}

// Expects net.city_lv to be the new level already; level is that level's row.
void reachLevel(connection& from, const picojson::value& level)
{
    MyNetData& net = *mynetdata;
    announce({.name = localText("ls00276", "あなたの町は人口『") +
                      formatNumber(columnInt(level, "population")) +
                      localText("ls00277", "人』を\n突破しました！") + presentOf(level),
              .entry_kind = LEVELUP_POPULATION});
    for (const auto& action : action_data) {
        if (action->action_id > kLastUnannouncedAction && action->unlock_level == net.city_lv) {
            announce({.entry_kind = LEVELUP_ACTION, .entry_value = action->action_id});
        }
    }
    // The old limit stays if the row has no value.
    net.max_stamina = columnInt(level, "max_stamina", net.max_stamina);
    announceObjects(net.city_lv);
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->checkAreaBuildIn(); // sites that can be begun now
    }
    from.notification_get_check();
    // Only a start that is still waiting moves on to the bonus; any other stage is left alone.
    if (net.popup_check == START_WAITING) {
        net.popup_check = START_BONUS;
    }
    from.user_resume();
}
} // namespace

void satisfactionUpdateReply(GameReply& reply)
{
    MyNetData& net = *mynetdata;
    const ReplyObject data = reply.data();
    const int level = data.number("city_lv");
    const int population = data.number("population");
    const std::string& last_levelup_at = data.text("last_levelup_at");

    // Must be worked out before the next line overwrites the old level.
    bool risen = level > net.city_lv;
    net.city_lv = level;
    ownTown().population = population;
    // On a visit shown_town is somebody else's, so only the own record takes the number.
    if (!gameScene::isVisiting()) {
        shown_town.population = population;
    }
    net.satisfaction_dirty = false;
    readDate(last_levelup_at, net.last_levelup_time);
    if (risen) {
        readSatisfactionCaps();
        // -1 stands for a total that is no longer valid.
        net.satisfaction_total = -1; // under the new limits the same houses may hold more people
    }
    engine::settings().setInt("population", population);
    engine::settings().flush();
    // An account taken over from another device arrives with its level.
    if (net.login_bonus_received && tutorialDone()) {
        // Level and population are kept, but the rise is not announced. The flag is used up by
        // this, so the next rise is treated as usual.
        net.login_bonus_received = false;
        risen = false;
    }
    // Reaching level 1 brings no news either.
    if (!risen || level <= 1) {
        return;
    }

    // Replaces the date read from the reply above with the current server time.
    net.last_levelup_time = net.server_time;
    engine::settings().setInt("citizen_advice_set", 0);
    engine::settings().flush();
    for (const auto& event : event_data) {
        if (event->event_state == EVENT_ASKED) {
            event->event_state = EVENT_WAITING; // asked for under the old level
        }
    }
    // Without a row for the level there is no news or present, but the recommendations and lists
    // below are still renewed.
    if (const picojson::value* row = findMasterRow("master_city_lv", "city_lv", level)) {
        reachLevel(reply.from, *row);
    }
    guardedStep([&] { recommendObjects(data.numbers("display_list")); });
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->refreshList();
        if (town->checkFreeMissionList()) {
            town->mission_count_change(1);
        }
    }
}
