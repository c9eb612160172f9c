/*
 * Takes the coins and products of the town in one go and later tells what they brought.
 * get_all_item notes coins and items in all_harvest, covers the town with a shield and sends one
 * batch. setAllHarvestResult, called again and again, waits until the figures stand still and
 * shows the difference to the noted ones. endAllHarvest then lifts the shield and resets the
 * shared record, which makes further calls return at once.
 */
#include "engine/director.h"
#include "engine/lifetime.h"
#include "engine/widget.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/effect_records.h"
#include "records/items.h"
#include "records/localized_string.h"
#include "records/player_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "town/harvest.h"

#include <picojson.h>

#include <algorithm>
#include <map>
#include <utility>

// Everything that is ready, at once, and what it has brought.

namespace {

// In this order, before all others.
constexpr struct
{
    int id;
    const char *key, *label;
} kLabels[] = {
    {ITEM_RED_PIECE, "ls00267", "クリスタルの欠片・赤　　　×"},
    {ITEM_BLUE_PIECE, "ls00268", "クリスタルの欠片・青　　　×"},
    {ITEM_YELLOW_PIECE, "ls00269", "クリスタルの欠片・黄　　　×"},
    {ITEM_GREEN_PIECE, "ls00270", "クリスタルの欠片・緑　　　×"},
    {ITEM_PURPLE_PIECE, "ls00271", "クリスタルの欠片・紫　　　×"},
    {ITEM_GACHA_TICKET, "ls00272", "ガシャチケット　　　　　　×"},
    {ITEM_SCOUT_TICKET, "ls00273", "スカウトチケット　　　　　×"},
    {ITEM_SCOUT_TICKET_B, "ls04013", "スカウトチケットB　　　　　×"},
    {ITEM_DRINK, "ls00274", "スタミナ回復薬　　　　　　×"},
    {ITEM_HALF_DRINK, "ls10214", "ハーフ回復薬　　　　　　　×"},
};

constexpr const char* kShield = "non_touch";
constexpr int kWaitFrames = 60, kStillFrames = 10;

std::map<int, int> heldItems()
{
    std::map<int, int> held;
    for (const auto& item : item_objects) {
        held[item->item_id] = item->volume;
    }
    return held;
}

void shieldTown(gameScene& town)
{
    const engine::Size screen = engine::director().visibleSize();
    auto shield = engine::make<engine::Panel>();
    shield->setTouchable(true);
    // Unseen but touchable and as large as the screen, it takes the taps that would otherwise
    // reach the town while the result is pending.
    shield->setOpacity(0);
    shield->setSize(screen);
    shield->setAnchor(0.5f, 0.5f);
    shield->setPosition(screen.width / 2, screen.height / 2);
    town.add(shield, Z_SHOW, kShield);
}

void removeShield(const gameScene& town)
{
    if (engine::Node* shield = town.child(kShield)) {
        shield->removeFromParent();
    }
}

// Products of the event are left to the finger.
bool isCollected(const std::shared_ptr<Build_Object>& object)
{
    return object->icon_state == ICON_COIN || object->icon_state == ICON_PRODUCT;
}

std::string gainedItems(const AllHarvest& harvest)
{
    std::map<int, int> gained = harvest.items_after;
    for (const auto& [id, volume] : harvest.items_before) {
        // An item held before but gone now starts from 0 and turns negative. 3 before and 5 after
        // give 2; 3 before and none after give -3, which tell passes over.
        gained[id] -= volume;
    }
    std::string text;
    const auto tell = [&](std::string label, int volume) {
        if (volume > 0) {
            label += label.ends_with("×") ? "" : " ×"; // some are plain names
            text += label + formatNumber(volume) + "\n";
        }
    };
    for (const auto& item : kLabels) {
        // Takes the volume out and leaves 0, so the loop below, which goes through the remaining
        // items by id, doesn't tell it a second time.
        tell(localText(item.key, item.label), std::exchange(gained[item.id], 0));
    }
    for (const auto& [id, volume] : gained) {
        tell(nameOf(itemOf(id)), volume);
    }
    return text;
}

} // namespace

// The crystal is taken only when there is something; the server hears of the stamina in any case.
bool gameScene::get_all_item(Price price)
{
    // Must be asked before the loop below, because collecting may change the icons it looks at.
    const bool ready = std::ranges::any_of(build_objects, isCollected);
    if (ready) {
        const Price service{.crystals = 1};
        take(service);
        price += service;
        // Coins and items are noted before anything is collected; noted later, they would already
        // hold part of the gain.
        all_harvest.coins_before = mynetdata->coin;
        all_harvest.items_before = heldItems();
        all_harvest.handler = engine::HandlerScope::number();
        all_harvest.active = true;
        shieldTown(*this);
    }

    std::vector<picojson::value> batch;
    for (const auto& object : build_objects) {
        // Each building adds its own entry to the batch and its share to the price, so a single
        // request covers them all.
        if (object->icon_state == ICON_COIN) {
            price += takeCoins(*this, *object, tapOn(*object), &batch);
        } else if (object->icon_state == ICON_PRODUCT) {
            price += takeProducts(*this, *object, tapOn(*object), &batch);
        }
    }
    game_cont->all_collect(&batch, price);
    return ready;
}

// Tells the result once coins and drops have come to rest.
void gameScene::setAllHarvestResult()
{
    AllHarvest& harvest = all_harvest;
    // The first 61 calls only count, which gives coins and drops time to start moving.
    if (!harvest.active || ++harvest.wait <= kWaitFrames + 1) {
        return;
    }
    // Pending coins are included, so the sum stays the same while they run over into the balance.
    const std::int64_t coins = mynetdata->coin + mynetdata->coin_pending;
    const std::map<int, int> held = heldItems();
    const bool running = mynetdata->coin_pending > 0 && !isVisit(); // they run up at home only
    // Any change, or coins still running at home, starts the quiet time over.
    if (running || coins != harvest.coins_after || held != harvest.items_after) {
        harvest.coins_after = coins;
        harvest.items_after = held;
        harvest.settle = 0;
    }
    // The call that saw the last change already counts as 1, so the dialog opens on the tenth
    // quiet call after it.
    if (++harvest.settle <= kStillFrames) {
        return;
    }
    auto result =
        gameDialog::create(DIALOG_HARVEST_RESULT, localText("ls00275", "一括回収リザルト"),
                           formatNumber(harvest.coins_after - harvest.coins_before), gainedItems(harvest));
    result->m_handler = harvest.handler;
    result->showOn(this, Z_WINDOW);
    // Has to come last: harvest refers to all_harvest, which is emptied here, and the dialog needs
    // its figures and handler first.
    endAllHarvest();
}

void gameScene::endAllHarvest()
{
    removeShield(*this);
    all_harvest = {};
}
