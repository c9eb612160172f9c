#include "town/harvest.h"

#include "engine/platform.h"
#include "engine/sprite.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/before.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/effect_records.h"
#include "records/event_records.h"
#include "records/grid.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/order_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/server_time.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/camera.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"
#include "town/effect_pool.h"
#include "town/objects.h"

#include <algorithm>
#include <limits>

// Collecting and cleaning: what a finger does that meets a status icon.

namespace {

constexpr float kDrift = 10;       // that the camera may move in a stroke
constexpr int kCleaningBonus = 10; // percent each
constexpr int kMostCleanings = 10;
constexpr int kFriendsInterval = 2'592'000; // frames until a friend's building wants help again
constexpr int kLastBuildingSubcategory = 9;

constexpr int kHeartLife = 19;
constexpr engine::Color kCyan{0, 255, 255};

Yield takeYield(gameScene& town, const Build_Object& object, int slot)
{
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
    const int slot = factory.production_type - 1;
    Delivery delivery{.product = searchImageBegi(factory.object_id, factory.grade, slot)};
    UserOrderMissionData* orders = mynetdata->user_order_mission.get();
    if (orders && orders->isOrderMissionEventEnable() && mydata->order_start_state == ORDER_START_IDLE) {
        delivery.volume = searchImageProductionVolume(factory.object_id, factory.grade, slot);
        delivery.helpers = orders->sumCoopProduct(delivery.product, true);
        delivery.wanted = orders->isNowOrderProduct(delivery.product);
        if (delivery.wanted) {
            delivery.before = orders->getNowOrderProductVolume(delivery.product);
            orders->addNowOrderProductVolume(delivery.product, delivery.volume + delivery.helpers);
        }
    }
    return delivery;
}

void addPoints(gameScene& town, const Build_Object& object, int action)
{
    const engine::Vec2 place = screenPointOf({object.grid_x, object.grid_y});
    town.setEffectCentralPoint(object.grid_x, object.grid_y, int(place.x), int(place.y), action);
}

bool collectCoins(gameScene& town, Build_Object& object, const Tap& tap)
{
    Price price{.stamina = check_stamina_use(ACTION_COLLECT)};
    if (!town.pays(price)) {
        return false;
    }
    mynetdata->itemselectmove_select = true;
    price += takeCoins(town, object, tap);
    mynetdata->collect_list.price += price;
    return true;
}

// Another building of the friend that may want help next.
int nextToClean(const Build_Object& cleaned)
{
    for (std::size_t draws = 10 * build_objects.size(); draws > 0; --draws) {
        const Build_Object& object = *build_objects[std::size_t(engine::random31()) % build_objects.size()];
        const int subcategory = searchImageBuildCategory(object.object_id);
        if (subcategory >= 0 && subcategory <= kLastBuildingSubcategory && object.icon_state != ICON_DIRTY) {
            return object.instance_id;
        }
    }
    return cleaned.instance_id;
}

void cleanForFriend(Build_Object& object, const Tap& tap, Price price)
{
    const MyNetData& net = *mynetdata;
    const Price thanks{
        .stamina = -std::clamp(net.max_stamina - net.stamina, 0, std::max(net.stamina_recovery_help, 0))};
    take(thanks);
    price += thanks;
    startEffect(effect_Objects2, EFFECT_HEART, tap.fieldX, tap.fieldY, kHeartLife);
    if (effect_Object* text =
            startEffect(effect_Objects_stamina_recover, EFFECT_TEXT, tap.fieldX, tap.fieldY)) {
        setEffectTexts(*text, {"+" + formatNumber(mynetdata->stamina_recovery_help)}, {}, 1);
    }
    playSound(SE_CLEANING);
    object.dirt_interval = kFriendsInterval;
    game_cont->clean_help(shown_town.map_id, 0, object.clean_help_index, nextToClean(object),
                          gameScene::add_time(kFriendsInterval), shown_town.disp_user_id, "item", 0, 0,
                          price);
    playSound(SE_RISE);
}

void cleanOwn(gameScene& town, Build_Object& object, const Price& price)
{
    playSound(SE_CLEANING);
    game_cont->clean(object.instance_id, price);
    addPoints(town, object, ACTION_CLEAN);
}

bool clean(gameScene& town, Build_Object& object, const Tap& tap)
{
    const bool visit = town.isVisit();
    const Price price = visit ? Price{.stamina = check_stamina_use(ACTION_CLEAN_FRIEND),
                                      .awards = {{AWARD_HELPED, 1}},
                                      .actions = {{{ACTION_CLEAN_FRIEND, 0}, 1}}}
                              : Price{.cityhall_points = -cityhallPointsOf(ACTION_CLEAN),
                                      .stamina = check_stamina_use(ACTION_CLEAN),
                                      .awards = {{AWARD_CLEANED, 1}},
                                      .actions = doneTo(object.object_id, ACTION_CLEAN),
                                      .changes = {asItStands(object)}};
    if (!town.pays(price)) {
        return false;
    }
    mynetdata->itemselectmove_select = true;
    object.icon_sprite->setVisible(false);
    object.icon_state = ICON_NONE;
    object.dirt_frames = 0;
    object.clean_count = std::min(object.clean_count + 1, kMostCleanings);
    object.dirt_interval = kDirtInterval;
    startEffect(effect_Objects, EFFECT_CLEANED, tap.fieldX, tap.fieldY);
    if (visit) {
        cleanForFriend(object, tap, price);
    } else {
        cleanOwn(town, object, price);
    }
    return true;
}

bool collectProduct(gameScene& town, Build_Object& object, const Tap& tap)
{
    Price price{.stamina = check_stamina_use(ACTION_COLLECT)};
    if (!town.pays(price)) {
        return false;
    }
    mynetdata->productselectmove_select = true;
    price += takeProducts(town, object, tap);
    mynetdata->production_collect_list.price += price;
    return true;
}

// The event factory of this level may give an item on top.
const M_EVENT_FACTORY_GRADE* wonEventDrop()
{
    for (const auto& row : mevent_factory_grade) {
        if (row->event_id == mynetdata->event_id && row->object_lv == mynetdata->factory_level) {
            const bool won =
                engine::random31() % 10000 < row->drop_rate && searchItemVolume(row->drop_key) < kMostItems;
            return won ? row.get() : nullptr;
        }
    }
    return nullptr;
}

bool collectEventProduct(gameScene& town, Build_Object& object, const Tap& tap)
{
    Price price{.cityhall_points = -cityhallPointsOf(ACTION_COLLECT_EVENT),
                .stamina = check_stamina_use(ACTION_COLLECT_EVENT),
                .changes = {asItStands(object)}};
    if (!town.pays(price)) {
        return false;
    }
    mynetdata->itemselectmove_select = true;
    clearIcon(object);
    object.clean_count = 0;
    startEffect(effect_Objects, EFFECT_CLEANED, tap.fieldX, tap.fieldY);
    playSound(SE_DROP);

    const MyNetData& net = *mynetdata;
    const int slot = object.event_factory_no - 1;
    const int volume =
        slot >= 0 && slot < int(net.factory_info_b.size()) ? net.factory_info_b[std::size_t(slot)] : 0;
    int points = volume * net.event_point_collect;
    if (const int rate = eventRate("sp_event_point_rate"); rate > 100) {
        town.setEffectSingle(EFFECT_SOLD, object.grid_x, object.grid_y, 0, 0, object.grid_w);
        points = int(std::int64_t{points} * rate / 100);
    }
    if (effect_Object* text =
            startEffect(effect_Objects_c, EFFECT_EVENT_PRODUCT, object.screen_x, object.screen_y)) {
        text->image_id = eventProductOf(object);
        text->updateAnimetion();
        setEffectTexts(*text, {"+" + std::to_string(volume)}, {"POINT+" + std::to_string(points), kCyan},
                       1.5f);
    }
    town.setEffectSingleShine(EFFECT_EVENT_FLIGHT, tap.x, tap.y, 0, 0);
    int item = 0, count = 0;
    if (const M_EVENT_FACTORY_GRADE* drop = wonEventDrop()) {
        item = drop->drop_key;
        count = drop->drop_volume;
        price +=
            addDrop(town, item, object.grid_x, object.grid_y, dropDepth(object.grid_x, object.grid_y), count);
    }
    game_cont->event_collect(net.event_id, object.event_factory_no, points, volume, item, count, price);
    addPoints(town, object, ACTION_COLLECT_EVENT);
    playSound(SE_COLLECT);
    return true;
}

// A product that the friend would like to get. False leaves the tap to what lies behind.
bool offerHelp(gameScene& town, Build_Object& object, const Tap&)
{
    const MyNetData& net = *mynetdata;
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
        if (row != wanted.end() &&
            (*row)->friend_production_quantity >= (*row)->friend_production_quantity_max) {
            gameDialog::create(DIALOG_NOTICE, localText("ls08528", "ミッション協力不可能"),
                               localText("ls08527", "すでにフレンドが協力できる\n制限数に達しています。"))
                ->showOn(&town, Z_WINDOW);
            return true;
        }
    }
    mydata->coop_production_id = product;
    mydata->coop_building = object.weak_from_this();
    town.openOrderHelp();
    return true;
}

using IconAction = bool (*)(gameScene&, Build_Object&, const Tap&);
IconAction actionOf(int state)
{
    switch (state) {
    case ICON_COIN:
        return collectCoins;
    case ICON_DIRTY:
        return clean;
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
    const float left = icon.x() - icon.size().width * icon.anchor().x;
    const float bottom = icon.y() - icon.size().height * icon.anchor().y;
    const engine::Vec2 point = fieldPoint + kFieldOffset;
    return left < point.x && point.x < left + icon.size().width && bottom < point.y &&
           point.y < bottom + icon.size().height;
}

bool gameScene::select_itemObject(int x, int y)
{
    if (mydata->scene_mode != SCENE_PLAY || !cameraRests(kDrift)) {
        return false;
    }
    const engine::Vec2 screen{float(x), float(y)};
    const Cell cell = cellAt(screen);
    mydata->touch_grid_x = cell.x;
    mydata->touch_grid_y = cell.y;
    const engine::Vec2 point = fieldPointAt(screen);
    for (int i = 0; i < int(build_objects.size()); ++i) {
        bool handled = false;
        if (isOnIcon(*build_objects[std::size_t(i)], point) && _select_itemObject(i, x, y, handled)) {
            return handled;
        }
    }
    return false;
}

bool gameScene::_select_itemObject(int index, int x, int y, bool& handled)
{
    Build_Object* object = objectAt(index);
    const int state = object ? object->icon_state : ICON_NONE;
    if (state == ICON_NONE || state == ICON_BROKEN) {
        return false;
    }
    if (const IconAction act = actionOf(state)) {
        const engine::Vec2 cell = fieldPointOf({mydata->touch_grid_x, mydata->touch_grid_y});
        if (!act(*this, *object, {x, y, int(cell.x), int(cell.y)})) {
            return state != ICON_ORDER; // stamina was short
        }
        icon_tapped = icon_tapped || state != ICON_ORDER;
        handled = true;
    }
    checkRaidStart();
    checkOrderStart();
    return true;
}

void endStroke(gameScene& town)
{
    mynetdata->itemselectmove_select = false;
    mynetdata->productselectmove_select = false;
    town.icon_tapped = false;
    if (game_cont) {
        game_cont->send_collected();
    }
}

bool isReady(const Build_Object& object)
{
    return object.icon_state == ICON_COIN || object.icon_state == ICON_PRODUCT ||
           object.icon_state == ICON_EVENT_PRODUCT;
}

bool collectAtOnce(gameScene& town, const Build_Object& object)
{
    if (!isReady(object)) {
        return true;
    }
    const Cell cell{object.grid_x, object.grid_y};
    const engine::Vec2 place = screenPointOf(cell);
    mydata->touch_grid_x = cell.x;
    mydata->touch_grid_y = cell.y;
    bool collected = false;
    town._select_itemObject(placeOf(&object), int(place.x), int(place.y), collected);
    endStroke(town);
    return collected;
}

void clearIcon(Build_Object& object)
{
    if (object.icon_sprite) {
        object.icon_sprite->setVisible(false);
    }
    object.icon_state = ICON_NONE;
    object.work_frames = 0;
}

Yield yieldOf(gameScene& town, const Build_Object& object, int slot)
{
    constexpr std::int64_t most = std::numeric_limits<int>::max();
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
    Price price{.awards = {{AWARD_COINS, 1}},
                .actions = doneTo(object.object_id, ACTION_COLLECT),
                .changes = {asItStands(object)}};
    clearIcon(object);
    const Yield yield = takeYield(town, object, 0);
    price.coins = -yield.coins;
    object.clean_count = 0;
    town.setEffect(yield.rate > 0 ? EFFECT_BONUS_COINS : EFFECT_COINS, tap.fieldX, tap.fieldY, 0, 0, tap.x,
                   tap.y, yield.coins, yield.rate);
    if (tutorialDone() && searchImageLotBreak(object.object_id, object.grade, object.break_count)) {
        object.setTexture_coinIcon(ICON_BROKEN, mydata->scene_mode == SCENE_PLAY);
    }
    return price += town.setDropitem(placeOf(&object), yield.coins, yield.rate, batch);
}

Price takeProducts(gameScene& town, Build_Object& factory, const Tap& tap,
                   std::vector<picojson::value>* batch)
{
    Price price{.awards = {{AWARD_PRODUCTS, 1}}, .changes = {asItStands(factory)}};
    clearIcon(factory);
    const int slot = factory.production_type - 1;
    const Delivery delivery = deliver(factory);
    const Yield yield = takeYield(town, factory, slot);
    price.coins = -yield.coins;
    price.actions = {{{ACTION_PRODUCE, delivery.product}, 1}};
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
    const std::string tended = dirtDate(factory), ready = readyDate(factory, slot);
    if (batch) {
        game_cont->all_productcollectArray(batch, factory.instance_id, yield.coins, "item", 0, 0, tended,
                                           tended, ready, factory.production_type, delivery.product,
                                           delivery.volume, delivery.helpers);
    } else {
        game_cont->production_collect(factory.instance_id, yield.coins, "item", 0, 0, tended, tended, ready,
                                      factory.production_type, 0, delivery.product, delivery.volume,
                                      delivery.helpers);
    }
    return price;
}

void endCleaning(Build_Object& object)
{
    const std::size_t effect = std::size_t(object.effect_index);
    if (object.clean_count > 0 && object.effect_index >= 0 && effect < effect_Objects.size()) {
        effect_Objects[effect]->life = 0;
    }
    object.clean_count = 0;
}

std::string dirtDate(const Build_Object& object)
{
    return gameScene::add_time(object.dirt_interval);
}

std::string readyDate(const Build_Object& object, int slot)
{
    return gameScene::add_time(searchImageCreatetime(object.object_id, object.grade, slot));
}
