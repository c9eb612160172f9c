#include "dialogs/game_dialog.h"
#include "engine/director.h"
#include "engine/widgets.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/effect_records.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"
#include "town/before.h"
#include "town/harvest.h"

#include <algorithm>

// Everything that is ready, at once, and what it has brought.

namespace {

struct Item
{
    int id;
    const char *key, *label;
};
constexpr Item kItems[] = {
    {1, "ls00267", "クリスタルの欠片・赤　　　×"},   {2, "ls00268", "クリスタルの欠片・青　　　×"},
    {4, "ls00269", "クリスタルの欠片・黄　　　×"},   {3, "ls00270", "クリスタルの欠片・緑　　　×"},
    {5, "ls00271", "クリスタルの欠片・紫　　　×"},   {101, "ls00272", "ガシャチケット　　　　　　×"},
    {102, "ls00273", "スカウトチケット　　　　　×"}, {103, "ls04013", "スカウトチケットB　　　　　×"},
    {104, "ls00274", "スタミナ回復薬　　　　　　×"}, {105, "ls01019", "ハーフ回復薬 　　　　　×"},
};
using Held = std::array<int, std::size(kItems)>;

constexpr const char* kShield = "non_touch";
constexpr int kWaitFrames = 60, kStillFrames = 10;
constexpr int kProductCoins = 0, kManyCoins = 18, kCoins = 28; // effects

Held heldItems()
{
    Held held;
    for (std::size_t i = 0; i < held.size(); ++i) {
        held[i] = searchItemVolume(kItems[i].id);
    }
    return held;
}

void shieldTown(gameScene& town)
{
    const engine::Size screen = engine::director().visibleSize();
    auto shield = engine::make<engine::Panel>();
    shield->setTouchable(true);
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

void showCoins(gameScene& town, const Build_Object& object, int effect, const Yield& yield)
{
    const engine::Vec2 place = screenPointOf({object.grid_x, object.grid_y});
    town.setEffect(effect, object.screen_x, object.screen_y, 0, 0, int(place.x), int(place.y), yield.coins,
                   yield.rate);
}

// Products of the event are left to the finger.
bool isCollected(const std::shared_ptr<Build_Object>& object)
{
    return object->icon_state == ICON_COIN || object->icon_state == ICON_PRODUCT;
}

Price collectCoins(gameScene& town, int index, std::vector<picojson::value>& batch)
{
    Build_Object& object = *build_objects[std::size_t(index)];
    Price price{.awards = {{AWARD_COINS, 1}},
                .actions = doneTo(object.object_id, ACTION_COLLECT),
                .changes = {asItStands(object)}};
    clearIcon(object);
    const Yield yield = takeYield(town, object, 0);
    price.coins = -yield.coins;
    object.clean_count = 0;
    showCoins(town, object, yield.rate > 0 ? kManyCoins : kCoins, yield);
    if (searchImageLotBreak(object.object_id, object.grade, object.break_count)) {
        object.setTexture_coinIcon(ICON_BROKEN, mydata->scene_mode == SCENE_PLAY);
    }
    price += town.setDropitem(index, yield.coins, yield.rate, &batch);
    return price;
}

Price collectProduct(gameScene& town, Build_Object& object, std::vector<picojson::value>& batch)
{
    Price price{.awards = {{AWARD_PRODUCTS, 1}}, .changes = {asItStands(object)}};
    clearIcon(object);
    const int slot = object.production_type - 1;
    const Delivery delivery = deliver(object);
    const Yield yield = takeYield(town, object, slot);
    price.coins = -yield.coins;
    price.actions = {{{ACTION_PRODUCE, delivery.product}, 1}};
    endCleaning(object);
    const std::string tended = dirtDate(object);
    game_cont->all_productcollectArray(&batch, object.instance_id, yield.coins, "item", 0, 0, tended, tended,
                                       readyDate(object, slot), object.production_type, delivery.product,
                                       delivery.volume, delivery.helpers);
    showCoins(town, object, kProductCoins, yield);
    playSound(yield.rate != 0 ? SE_COLLECT2 : SE_COLLECT);
    return price;
}

std::string gainedItems(const AllHarvest& harvest)
{
    std::string text;
    for (std::size_t i = 0; i < std::size(kItems); ++i) {
        const int gained = harvest.items_after[i] - harvest.items_before[i];
        if (gained > 0) {
            std::string label = localText(kItems[i].key, kItems[i].label);
            if (!label.ends_with("×")) { // some are plain names
                label += " ×";
            }
            text += label + formatNumber(gained) + "\n";
        }
    }
    return text;
}

} // namespace

// Paid only when there is something.
bool gameScene::get_all_item(Price price)
{
    if (std::ranges::none_of(build_objects, isCollected)) {
        return false;
    }
    take(price);
    all_harvest.coins_before = mynetdata->coin;
    all_harvest.items_before = heldItems();
    shieldTown(*this);

    std::vector<picojson::value> batch;
    for (int i = 0; i < int(build_objects.size()); ++i) {
        Build_Object& object = *build_objects[std::size_t(i)];
        if (object.icon_state == ICON_COIN) {
            price += collectCoins(*this, i, batch);
        } else if (object.icon_state == ICON_PRODUCT) {
            price += collectProduct(*this, object, batch);
        }
    }
    game_cont->all_collect(&batch, price);
    return true;
}

// Tells the result once coins and drops have come to rest.
void gameScene::setAllHarvestResult()
{
    AllHarvest& harvest = all_harvest;
    if (!harvest.active || ++harvest.wait <= kWaitFrames + 1) {
        return;
    }
    const std::int64_t coins = mynetdata->coin + mynetdata->coin_pending;
    const Held held = heldItems();
    if (mynetdata->coin_pending > 0 || coins != harvest.coins_after || held != harvest.items_after) {
        harvest.coins_after = coins;
        harvest.items_after = held;
        harvest.settle = 0;
    }
    if (++harvest.settle <= kStillFrames) {
        return;
    }
    removeShield(*this);
    gameDialog::create(DIALOG_HARVEST_RESULT, localText("ls00275", "一括回収リザルト"),
                       formatNumber(harvest.coins_after - harvest.coins_before), gainedItems(harvest))
        ->showOn(this, Z_WINDOW);
    harvest.active = false;
    harvest.settle = harvest.wait = 0;
}
