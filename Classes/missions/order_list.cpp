// The list of orders: those done, the one that runs, those still locked.
#include "missions/raids_and_orders.h"
#include "missions/request_texts.h"
#include "net/connection.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/order_records.h"
#include "records/player_records.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

constexpr RowList::Frame kFrame{.place = {400, 195}, .size = {660, 288}, .gap = 10, .z = 160};
constexpr engine::Size kRow{650, 108};
constexpr engine::Vec2 kMiddle{325, 54}, kName{10, 76}, kCallButton{418, 83};
constexpr float kCallScale = 0.8f;
constexpr engine::Vec2 kProductIcon{48, 34}, kProductCount{93, 24};
constexpr float kProductsApart = 175, kProductWidth = 50;
constexpr engine::Vec2 kReward{540, 40}, kStar{566, 40}, kAmount{570, 30}, kStamp{577, 54};
constexpr float kRewardWidth = 50, kHallRewardWidth = 38, kStarWidth = 60;
constexpr engine::Vec2 kLeftMiddle{0, 0.5f};
constexpr engine::Color kRed{255, 60, 26, 255}, kBrown{114, 90, 64, 255}, kPink{255, 109, 136, 255};
constexpr int kMostPieces = 999, kMostCoins = 999'999'999;

enum class State { Done, Running, Locked };

// Null as long as there is no order data; callers that may run before it arrives have to check.
const UserOrderMissionData* ownOrders()
{
    return mynetdata->user_order_mission.get();
}

const OrderMissionData* progressOf(int order_id)
{
    // The result points into the order data and is valid only while that data stays as it is. Null
    // means that there is no data or no entry for this order.
    if (const UserOrderMissionData* orders = ownOrders()) {
        for (const auto& order : orders->order_mission_data) {
            if (order->order_mission_id == order_id) {
                return order.get();
            }
        }
    }
    return nullptr;
}

State stateOf(int order_id)
{
    const OrderMissionData* progress = progressOf(order_id);
    if (!progress) {
        return State::Locked;
    }
    // The clear flag is looked at first, so an order that is done counts as Done even while it is
    // still the active one. An order that has an entry but is neither done nor active is Locked,
    // like one without an entry.
    return progress->flg_clear == 1                           ? State::Done
           : ownOrders()->active_order_mission_id == order_id ? State::Running
                                                              : State::Locked;
}

void fitWidth(engine::Node& node, float width)
{
    // A picture without a width is left unscaled, which avoids a division by zero. Height follows
    // in proportion: a picture 100 wide that should be 50 gets scale 0.5.
    if (node.size().width > 0) {
        node.setScale(width / node.size().width);
    }
}

void addProducts(engine::Node& row, const MASTER_ORDER_MISSION& order, bool done)
{
    // Needs an order that has progress data, as the pointer is used in the loop without a check.
    // orderRow() calls this only for orders that aren't locked, and stateOf() gives those only
    // when an entry exists.
    const OrderMissionData* progress = progressOf(order.order_mission_id);
    float shift = 0;
    for (const picojson::value& product : order.getProduction()) {
        const int id = columnInt(product, "production_id");
        // Both figures stay within three digits: 1200 wanted becomes 999, and the delivered amount
        // is then limited to that 999.
        const int wanted = std::min(columnInt(product, "production_quantity"), kMostPieces);
        // An order that is done shows its full amount whatever the pieces say; the loop below
        // changes the figure only for one that runs. A product without a matching piece stays at
        // 0.
        int delivered = done ? wanted : 0;
        for (const auto& piece : progress->production_data) {
            if (!done && piece->production_id == id) {
                delivered = std::min(piece->production_quantity, wanted);
            }
        }
        fitWidth(addSprite(row, searchProductIconResName(id), kProductIcon + engine::Vec2{shift, 0}),
                 kProductWidth);
        addText(row, std::to_string(delivered) + "/" + std::to_string(wanted),
                kProductCount + engine::Vec2{shift, 0}, {.size = 18, .color = kBrown, .anchor = kLeftMiddle});
        // Each product moves icon and count together, so the icons stand at x 48, 223 and 398.
        shift += kProductsApart;
    }
}

void addReward(engine::Node& row, const MASTER_ORDER_MISSION& order, bool done)
{
    // The star replaces the reward, so an order that is done needs no lookup.
    if (done) {
        fitWidth(addSprite(row, "res/award/star_icon_02.png", kStar), kStarWidth);
        return;
    }
    const M_REWARD* reward = searchReward(order.clear_reward_id);
    // With no reward found under this id the row simply has no picture at its right end.
    if (!reward) {
        return;
    }
    // The sprite starts without a picture; showGoods() has to supply it before fitWidth() can
    // measure it.
    engine::Sprite& icon = addSprite(row, "", kReward);
    showGoods(icon, goodsOf(*reward));
    // A hall gets a narrower picture and no amount, since it is a single building and not a
    // quantity.
    const bool hall = reward->type == "central_object";
    fitWidth(icon, hall ? kHallRewardWidth : kRewardWidth);
    if (!hall) {
        addText(row, formatNumber(reward->volume, reward->type == "coin" ? kMostCoins : kMostPieces), kAmount,
                {.size = 18, .color = kPink, .anchor = kLeftMiddle});
    }
}

} // namespace

void gameMissionDialog::listOrders()
{
    engine::ListView& list = m_orders.begin(*m_root, kFrame);
    int done = 0;
    for (const auto& order : master_order_mission) {
        // Orders that aren't listed get no row, and so they don't count as done for the jump below
        // either.
        if (ownOrders() && ownOrders()->listed(order->order_mission_id)) {
            list.append(orderRow(*order));
            done += stateOf(order->order_mission_id) == State::Done ? 1 : 0;
        }
    }
    m_orders.end();
    // The rows that are done are taken to come first. With 3 done among 5 rows the jump goes to
    // 100 * 3 / 4 = 75 percent. A single row is left out because the divisor would be 0.
    if (done > 0 && list.itemCount() > 1) { // the one that runs can be seen
        m_orders.jumpToPercent(100 * float(done) / float(list.itemCount() - 1));
    }
}

engine::Ref<engine::Node> gameMissionDialog::orderRow(const MASTER_ORDER_MISSION& order)
{
    const int id = order.order_mission_id;
    const State state = stateOf(id);
    auto row = engine::make<engine::Node>();
    row->setSize(kRow);
    // The background is itself a button, so a tap on any free part of the row chooses the order.
    // The call button and the pictures are added after it.
    auto* background = row->add(engine::make<engine::Button>("res/production/production_bg.png"), 0,
                                "Button_order_" + std::to_string(id));
    background->setPosition(kMiddle);
    background->onClick([this, id](engine::Widget&) { chooseOrder(id); });
    // A locked order may have no progress data, which addProducts() and the check of flg_call both
    // need. Its row shows just the reward beneath the lock.
    if (state != State::Locked) {
        addText(*row, order.order_mission_name, kName, {.size = 22, .color = kRed, .anchor = kLeftMiddle});
        addProducts(*row, order, state == State::Done);
        // Calling is possible once for the running order: after flg_call is 1, or when the order
        // is done, a darkened picture stands in place of the button.
        addCallButton(*row, state == State::Running && progressOf(id)->flg_call != 1);
    }
    addReward(*row, order, state == State::Done);
    // Lock and stamp are added last so that they come over the rest of the row.
    if (state == State::Locked) {
        addSprite(*row, "res/production/production_bg_lock.png", kMiddle);
    } else if (state == State::Done) {
        scaleToHeight(addSprite(*row, "res/mission/icon_stamp.png", kStamp), kRow.height);
    }
    return row;
}

void gameMissionDialog::addCallButton(engine::Node& row, bool possible)
{
    if (!possible) {
        addSprite(row, "res/mission/btn_with_black.png", kCallButton).setScale(kCallScale);
        return;
    }
    auto* call = row.add(
        engine::make<engine::Button>("res/mission/btn_please_join.png", "res/mission/btn_please_join_on.png"),
        0, "Button_order_call");
    call->setPosition(kCallButton);
    call->setSize(
        {call->size().width * kCallScale, call->size().height * kCallScale}); // presses end at scale 1
    wire(*call, [this](engine::Widget*) { callForOrder(); });
}

// The one that runs can be cleared for crystals.
void gameMissionDialog::chooseOrder(int order_id)
{
    const State state = stateOf(order_id);
    // An order without progress data counts as Locked in stateOf(), but a tap on it does nothing;
    // the notice about the lock is for those that have an entry.
    if (state == State::Done || !progressOf(order_id) || !isOpen()) {
        return;
    }
    if (state == State::Locked) {
        gameDialog::create(DIALOG_NOTICE, localText("ls08524", "生産ミッション"),
                           localText("ls08526", "ロックされています。\n直前のオーダーをクリアしてください。"))
            ->showOn(this, Z_FRONT);
        return;
    }
    // Past this point the order is the running one, because Done and Locked have returned above.
    if (!ownOrders()->isForSale(order_id)) { // the server is about to say that it is filled
        return;
    }
    auto question = gameDialog::create(
        DIALOG_ORDER_CRYSTALS, localText("ls08535", "オーダーのクリア"),
        formatText(localText("ls08525", "クリスタルを%d個消費して\nこのオーダーをクリアします。\n"
                                        "よろしいですか？"),
                   ownOrders()->clearPrice()));
    // The dialog carries the id of the order along with the question, so it has to be set before
    // the dialog is shown.
    question->m_values = {order_id};
    question->showOn(this, Z_FRONT);
}

void gameMissionDialog::callForOrder()
{
    gameScene* town = gameScene::sharedGameScene();
    if (!town || !isOpen()) {
        return;
    }
    // The event can end while the list stands open, so its dates are checked again at the tap and
    // not just when the row was built.
    if (!isOrderMissionDateEnable(ownOrders()->active_order_mission_event_id)) {
        gameDialog::create(DIALOG_NOTICE, localText("ls00068", "エラー"),
                           localText("ls10210", "生産ミッションは終了しました。"))
            ->showOn(this, Z_FRONT);
    } else if (hasFriends()) {
        // The indicator goes up before the request is sent. When hasFriends() is false nothing is
        // sent, yet the sound at the end is played all the same.
        town->setIndicator(0);
        game_cont->order_mission_call(std::to_string(ownOrders()->active_order_mission_id));
    }
    playSound(SE_DECIDE);
}
