/*
 * Turns a touch on a status icon into a yield. A touch goes from select_itemObject through tapIcon
 * to the action for the icon's state, which checks the stamina, empties the building and shows the
 * effects. What it cost and brought is added up as a Price in the lists of mynetdata, and
 * endStroke has it sent. takeCoins and takeProducts check no stamina themselves and can add their
 * records to a batch instead.
 */
#include "town/harvest.h"

#include "engine/sprite.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/before.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/grid.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/order_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/camera.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"
#include "town/effect_pool.h"
#include "town/event_factory.h"
#include "town/objects.h"

#include <algorithm>
#include <limits>

// Collecting. A finger that meets a status icon takes what the building has ready: the icon goes, coins fly,
// and a record of it waits for the end of the stroke. Until then the finger takes along whatever else it
// passes.

namespace {

constexpr float kDrift = 10;       // that the camera may move in a stroke
constexpr int kCleaningBonus = 10; // percent each

Yield takeYield(gameScene& town, const Build_Object& object, int slot)
{
    // The sum is made in 64 bits and held at the largest int, so many large yields can't overflow
    // coin_pending.
    constexpr std::int64_t most = std::numeric_limits<int>::max();
    const Yield yield = yieldOf(town, object, slot);
    mynetdata->coin_pending = int(std::min(mynetdata->coin_pending + std::int64_t{yield.coins}, most));
    return yield;
}

// A product, and what it counts for the player's order.
struct Delivery
{
    int product = 0;
    int volume = 0, helpers = 0; // 0 without an order event
    bool wanted = false;         // by the order under way
    int before = 0;              // delivered so far
};

Delivery deliver(const Build_Object& factory)
{
    // production_type counts from 1, slots from 0.
    const int slot = factory.production_type - 1;
    Delivery delivery{.product = searchImageBegi(factory.object_id, factory.grade, slot)};
    UserOrderMissionData* orders = mynetdata->user_order_mission.get();
    // Without a running order event only the product is filled in, and the zeros tell the server
    // that nothing was delivered.
    if (orders && orders->isOrderMissionEventEnable() && mydata->order_start_state == ORDER_START_IDLE) {
        delivery.volume = searchImageProductionVolume(factory.object_id, factory.grade, slot);
        delivery.helpers = orders->sumCoopProduct(delivery.product, true);
        delivery.wanted = orders->isNowOrderProduct(delivery.product);
        if (delivery.wanted) {
            // Read before the new volume is added, since takeProducts works out the progress from
            // it: 5 before, 2 made and 1 from helpers show 8.
            delivery.before = orders->getNowOrderProductVolume(delivery.product);
            orders->addNowOrderProductVolume(delivery.product, delivery.volume + delivery.helpers);
        }
    }
    return delivery;
}

bool collectCoins(gameScene& town, Build_Object& object, const Tap& tap)
{
    Price price{.stamina = check_stamina_use(ACTION_COLLECT)};
    // Asked before anything changes, so that a building keeps its icon and its yield when the
    // stamina is short.
    if (!town.pays(price)) {
        return false;
    }
    price += takeCoins(town, object, tap);
    mynetdata->collect_list.price += price;
    return true;
}

bool collectProduct(gameScene& town, Build_Object& object, const Tap& tap)
{
    Price price{.stamina = check_stamina_use(ACTION_COLLECT)};
    if (!town.pays(price)) {
        return false;
    }
    price += takeProducts(town, object, tap);
    // Products have a list of their own, apart from the coins of ordinary buildings.
    mynetdata->production_collect_list.price += price;
    return true;
}

// A product that the friend would like to get. False leaves the tap to what lies behind.
bool offerHelp(gameScene& town, Build_Object& object, const Tap&)
{
    const MyNetData& net = *mynetdata;
    // Help is offered only on a visit and with nothing else open.
    if (!town.isVisit() || isDialogOpen() || mydata->mission_window_level > 0 ||
        mydata->mission_clear_on > 0) {
        return false;
    }
    const int product = searchImageBegi(object.object_id, object.grade, object.production_type - 1);
    if (net.friend_order_mission) {
        const auto& wanted = net.friend_order_mission->friend_order_mission_production_data;
        const auto row = std::find_if(wanted.begin(), wanted.end(), [&](const auto& entry) {
            return entry->flg_friend_coop == 1 && entry->production_id == product;
        });
        // The limit is reached, so a notice takes the place of the help window. The tap still
        // counts as used.
        if (row != wanted.end() &&
            (*row)->friend_production_quantity >= (*row)->friend_production_quantity_max) {
            gameDialog::create(DIALOG_NOTICE, localText("ls08528", "ミッション協力不可能"),
                               localText("ls08527", "すでにフレンドが協力できる\n制限数に達しています。"))
                ->showOn(&town, Z_WINDOW);
            return true;
        }
    }
    mydata->coop_production_id = product;
    // Held weakly, so the open window doesn't keep a building alive that has been removed.
    mydata->coop_building = object.weak_from_this();
    town.openOrderHelp();
    return true;
}

using IconAction = bool (*)(gameScene&, Build_Object&, const Tap&);
// Null means that the state has nothing to tap; the callers test for it.
IconAction actionOf(int state)
{
    switch (state) {
    case ICON_COIN:
        return collectCoins;
    case ICON_DIRTY:
        return cleanBuilding;
    case ICON_PRODUCT:
        return collectProduct;
    case ICON_EVENT_PRODUCT:
        return collectEventProduct;
    case ICON_ORDER:
        return offerHelp;
    default:
        return nullptr;
    }
}

} // namespace

bool isOnIcon(const Build_Object& object, engine::Vec2 fieldPoint)
{
    if (!object.icon_sprite || !object.icon_sprite->visible()) {
        return false;
    }
    const engine::Sprite& icon = *object.icon_sprite;
    // Works out the icon's rectangle from its anchor: at x 200, 80 wide and anchored in the
    // middle, it reaches from 160 to 240, edges not included.
    const float left = icon.x() - icon.size().width * icon.anchor().x;
    const float bottom = icon.y() - icon.size().height * icon.anchor().y;
    // Sprites on the field are placed with kFieldOffset added, so the point needs it too.
    const engine::Vec2 point = fieldPoint + kFieldOffset;
    return left < point.x && point.x < left + icon.size().width && bottom < point.y &&
           point.y < bottom + icon.size().height;
}

bool gameScene::select_itemObject(int x, int y)
{
    if (mydata->scene_mode != SCENE_PLAY || !isFreeOf(BLOCK_GESTURE) || !cameraRests(kDrift)) {
        return false;
    }
    const engine::Vec2 point = fieldPointAt({float(x), float(y)});
    // The first icon in list order that accepts the touch ends the search, even where icons
    // overlap.
    for (int i = 0; i < std::ssize(build_objects); ++i) {
        bool handled = false;
        if (isOnIcon(*build_objects[std::size_t(i)], point) && _select_itemObject(i, x, y, handled)) {
            return handled;
        }
    }
    return false;
}

// False leaves the tap to what lies behind. Where only the stamina was short, nothing behind is meant either.
bool gameScene::_select_itemObject(int index, int x, int y, bool& handled)
{
    Build_Object* object = objectAt(index);
    if (!object || !actionOf(object->icon_state)) {
        return false;
    }
    // Remembered before the tap, which may change the icon's state.
    const bool order = object->icon_state == ICON_ORDER;
    handled = tapIcon(*this, *object, tapAt(x, y));
    // Coins without enough stamina give true with handled false: the search stops, and
    // select_itemObject returns false. A refused order gives false, and the search goes on.
    return handled || !order;
}

bool tapIcon(gameScene& town, Build_Object& object, const Tap& tap)
{
    // Kept because a successful action usually clears icon_state.
    const IconState icon = object.icon_state;
    const IconAction act = actionOf(icon);
    if (!act || !act(town, object, tap)) {
        return false;
    }
    if (icon != ICON_ORDER) {
        // Marks that this stroke is collecting; endStroke takes the mark back.
        mynetdata->itemselectmove_select = true;
    }
    town.checkRaidStart();
    town.checkOrderStart();
    return true;
}

Tap tapAt(int x, int y)
{
    // The field point is that of the cell under the finger, not of the finger itself, so effects
    // start from the cell.
    const engine::Vec2 cell = fieldPointOf(cellAt({float(x), float(y)}));
    return {x, y, int(cell.x), int(cell.y)};
}

// Makes a tap without a finger, at the building's own place, for collectAtOnce.
Tap tapOn(const Build_Object& object)
{
    const engine::Vec2 place = screenPointOf({object.grid_x, object.grid_y});
    return {int(place.x), int(place.y), object.screen_x, object.screen_y};
}

// Ends the collecting and sends what it gathered. Without a connection object only the mark is
// cleared.
void endStroke()
{
    mynetdata->itemselectmove_select = false;
    if (game_cont) {
        game_cont->send_collected();
    }
}

bool isReady(const Build_Object& object)
{
    return object.icon_state == ICON_COIN || object.icon_state == ICON_PRODUCT ||
           object.icon_state == ICON_EVENT_PRODUCT;
}

bool collectAtOnce(gameScene& town, Build_Object& object)
{
    // Nothing to collect counts as success; false means that a ready building couldn't be emptied.
    if (!isReady(object)) {
        return true;
    }
    const bool collected = tapIcon(town, object, tapOn(object));
    endStroke();
    return collected;
}

void clearIcon(Build_Object& object)
{
    if (object.icon_sprite) {
        object.icon_sprite->setVisible(false);
    }
    object.icon_state = ICON_NONE;
    // Work begins again from nothing, so this must not be called for a building whose yield is
    // still wanted.
    object.work_frames = 0;
}

Yield yieldOf(gameScene& town, const Build_Object& object, int slot)
{
    constexpr std::int64_t most = std::numeric_limits<int>::max();
    // The bonuses apply one after the other. With 200 coins, bonus_collect 20 and clean_count 3,
    // the rate is 50 and gives 300; a further 10 percent from the roads gives 330. The returned
    // rate leaves out the share of the roads.
    const int rate = mynetdata->bonus_collect + kCleaningBonus * object.clean_count;
    std::int64_t coins = searchImageCoinIn(object.object_id, object.grade, slot);
    coins += coins * rate / 100;
    coins += coins *
             town.text_road_build_up_set(0, 0, object.grid_x, object.grid_y, object.grid_w, false,
                                         object.object_id) /
             100;
    return {int(std::clamp<std::int64_t>(coins, 0, most)), rate};
}

Price takeCoins(gameScene& town, Build_Object& object, const Tap& tap, std::vector<picojson::value>* batch)
{
    // asItStands must be taken here, before the icon, the work and the cleanings are reset.
    Price price{.awards = {{AWARD_COINS, 1}},
                .actions = doneTo(object.object_id, ACTION_COLLECT),
                .changes = {asItStands(object)}};
    clearIcon(object);
    const Yield yield = takeYield(town, object, 0);
    // A price counts what is paid, so coins received are negative.
    price.coins = -yield.coins;
    // Only after takeYield, whose rate includes the cleanings.
    object.clean_count = 0;
    town.setEffect(yield.rate > 0 ? EFFECT_BONUS_COINS : EFFECT_COINS, tap.fieldX, tap.fieldY, 0, 0, tap.x,
                   tap.y, yield.coins, yield.rate);
    // Comes after clearIcon, which would wipe out the broken icon again. Nothing breaks before the
    // tutorial is done.
    if (tutorialDone() && searchImageLotBreak(object.object_id, object.grade, object.break_count)) {
        object.setTexture_coinIcon(ICON_BROKEN, mydata->scene_mode == SCENE_PLAY);
    }
    // The server hears of the coins together with what drops.
    return price += town.setDropitem(placeOf(&object), yield.coins, yield.rate, batch);
}

Price takeProducts(gameScene& town, Build_Object& factory, const Tap& tap,
                   std::vector<picojson::value>* batch)
{
    Price price{.awards = {{AWARD_PRODUCTS, 1}}, .changes = {asItStands(factory)}};
    clearIcon(factory);
    const int slot = factory.production_type - 1;
    // Adds to the order under way at once, in a batch as well; only the display below is left out
    // there.
    const Delivery delivery = deliver(factory);
    const Yield yield = takeYield(town, factory, slot);
    price.coins = -yield.coins;
    price.actions = {{{ACTION_PRODUCE, delivery.product}, 1}};
    // Has to follow takeYield, whose rate is worked out from clean_count.
    endCleaning(factory);
    town.setEffect(EFFECT_PRODUCT_COINS, tap.fieldX, tap.fieldY, 0, 0, tap.x, tap.y, yield.coins, yield.rate);
    if (delivery.wanted && !batch) {
        town.setEffectProduct(tap.fieldX, tap.fieldY, delivery.product, delivery.volume, delivery.helpers,
                              true);
        town.addOrderProgressViewQueue(mynetdata->user_order_mission->active_order_mission_id,
                                       delivery.product,
                                       delivery.before + delivery.volume + delivery.helpers);
    }
    playSound(yield.rate != 0 ? SE_COLLECT2 : SE_COLLECT);
    // Both dates count from now, the second for the same slot, so the factory goes on with the
    // product it has just delivered.
    const std::string tended = dirtDate(factory), ready = readyDate(factory, slot);
    // A batch gathers the records of several factories for its caller; otherwise each one goes to
    // the connection by itself.
    if (batch) {
        game_cont->all_productcollectArray(batch, factory.instance_id, yield.coins, "item", 0, 0, tended,
                                           tended, ready, factory.production_type, delivery.product,
                                           delivery.volume, delivery.helpers);
    } else {
        game_cont->production_collect(factory.instance_id, yield.coins, "item", 0, 0, tended, tended, ready,
                                      factory.production_type, delivery.product, delivery.volume,
                                      delivery.helpers);
    }
    return price;
}

std::string dirtDate(const Build_Object& object)
{
    return gameScene::add_time(object.dirt_interval);
}

// Uses the grade the building has at the time of the call, so a rise in level has to be entered
// before asking.
std::string readyDate(const Build_Object& object, int slot)
{
    return gameScene::add_time(searchImageCreatetime(object.object_id, object.grade, slot));
}
