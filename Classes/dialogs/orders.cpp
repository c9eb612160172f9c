// An order is done: its products, its reward, and the end of all orders.
#include "dialogs/kinds.h"
#include "engine/actions.h"
#include "missions/raids_and_orders.h"
#include "missions/request_texts.h"
#include "missions/rewards.h"
#include "net/connection.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/order_records.h"
#include "records/people_object.h"
#include "records/player_records.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "widgets/celebration.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace {

constexpr int kProducts = 3;
constexpr float kProductWidth = 55;

constexpr float kStampScale = 0.5f, kFadeSeconds = 0.3f;

constexpr float kMoneyHeight = 70; // of a reward's picture
constexpr std::pair<const char*, float> kRewardHeights[] = {{"item", 80}, {"object", 100}, {"coin", 60}};

// A place that was never filled reads as 0, so a dialog made with too few values doesn't read past
// the end.
int valueOf(const gameDialog& dialog, std::size_t place)
{
    return place < dialog.m_values.size() ? dialog.m_values[place] : 0;
}

// Finds the order by the id in m_values[0]. An unknown id falls back to the first order of the
// table, and null comes back only when the table is empty, so callers still have to check.
const MASTER_ORDER_MISSION* orderOf(const gameDialog& dialog)
{
    const auto order = std::ranges::find_if(
        master_order_mission, [&](const auto& each) { return each->order_mission_id == valueOf(dialog, 0); });
    return order != master_order_mission.end() ? order->get()
           : master_order_mission.empty()      ? nullptr
                                               : master_order_mission.front().get();
}

// Counts as not done while the player's order records are missing.
bool allDone()
{
    const auto& orders = mynetdata->user_order_mission;
    return orders && orders->isClearAllOrder();
}

// The three pages share one layout, so the two others have to be hidden each time. The comparison
// goes through std::string because two const char* would compare addresses, not text.
void showPage(gameDialog& dialog, const char* shown)
{
    dialog.setText("Text_title", dialog.m_title);
    for (const char* page : {"Mission_request", "Mission_reward", "Order_clear"}) {
        dialog.show(page, page == std::string(shown));
    }
}

// Shows either the single button or the pair. The single one gets the OK action, so both forms
// lead to the same deed.
void showButtons(gameDialog& dialog, bool one)
{
    dialog.show("Button_decide", one);
    dialog.show("Button_ok", !one);
    dialog.show("Button_cancel", !one);
    dialog.setButton("Button_decide", &gameDialog::button_dialog_ok_Action);
}

// Fills up to three places and hides those that the order doesn't use: with two products the third
// icon and its text disappear.
void showProducts(engine::Node& page, const MASTER_ORDER_MISSION& order)
{
    const auto products = order.getProduction();
    for (int i = 0; i < kProducts; ++i) {
        const std::string number = std::to_string(i + 1);
        auto* icon = page.find<engine::Sprite>("Sprite_product_icon_" + number);
        const bool used = i < std::ssize(products);
        showNodes({icon, page.child("Text_product_" + number)}, used);
        if (!used || !icon) {
            continue;
        }
        const picojson::value& product = products[std::size_t(i)];
        const std::string count = std::to_string(columnInt(product, "production_quantity"));
        // The order is complete, so the quantity stands on both sides: 5 wanted gives "5/5".
        setChildText(&page, "Text_product_" + number, count + "/" + count);
        icon->setTexture(searchProductIconResName(columnInt(product, "production_id")));
        // A texture without a width would mean a division by zero. One that is 110 wide is scaled
        // by 55 / 110 = 0.5.
        if (icon->size().width > 0) {
            icon->setScale(kProductWidth / icon->size().width);
        }
    }
}

std::string showReward(engine::Sprite& picture, const M_REWARD& reward)
{
    // The leading :: reaches the global function, which this one's name would otherwise hide. It
    // sets the picture and returns the name.
    const std::string name = ::showReward(picture, goodsOf(reward));
    // The height depends on the type of the reward: "coin" gives 60, and a type that isn't in the
    // table gives 70.
    const auto* row = std::ranges::find(kRewardHeights, reward.type, &std::pair<const char*, float>::first);
    scaleToHeight(picture, row == std::end(kRewardHeights) ? kMoneyHeight : row->second);
    return name;
}

void backToList()
{
    // The mission window may have been closed meanwhile; then there is no list to show.
    if (gameMissionDialog* window = gameMissionDialog::sharedGameMissionDialog()) {
        window->showOrderList(true);
    }
}

} // namespace

void buildOrderCleared(gameDialog& dialog)
{
    showPage(dialog, "Order_clear");
    showButtons(dialog, true);
    auto* page = dialog.part<engine::Node>("Order_clear");
    const MASTER_ORDER_MISSION* order = orderOf(dialog);
    if (!page) {
        return;
    }
    showFigure(*page, kGuide);
    showNodes({page->child("Sprite_12")}, false);
    setChildText(
        page, "Text_message",
        localText("ls08538", "オーダーの生産品は全てそろったのぉ～\nこの調子でどんどん生産していくのじゃ！"));
    // Without an order, title, message and confetti still appear, just without the name and the
    // products.
    if (order) {
        setChildText(page, "Text_order_name",
                     order->order_mission_name + localText("ls08539", "をクリアしました！"));
        showProducts(*page, *order);
    }
    dialog.confetti();
}

// Then the reward follows.
int stampOrder(gameDialog& dialog)
{
    auto* button = dialog.part<engine::Button>("Button_decide");
    auto* page = dialog.part<engine::Node>("Order_clear");
    auto* stamp = page ? page->find<engine::Sprite>("Sprite_stamp") : nullptr;
    // The button's enabled state also serves as a lock: it is switched off below, so a second
    // press while the stamp falls ends here and can't open the reward twice.
    if (!button || !stamp || !button->enabled()) {
        return kNoSound;
    }
    button->setEnabled(false);
    button->setBright(false);
    // The steps run one after another: the stamp falls, fades out, and then the call closes this
    // dialog and opens the next. The function itself returns at once, so its sound plays at the
    // start of the fall.
    stamp->run(engine::sequence(
        {stampFall(*stamp, 2, kStampScale, 2), engine::fadeOut(kFadeSeconds), engine::call([&dialog] {
             dialog.close();
             auto reward =
                 gameDialog::create(DIALOG_ORDER_REWARD, localText("ls08529", "オーダー達成！"), "");
             // The reward's id moves from place 1 to place 0: {12, 34} here becomes {34} there,
             // where buildOrderReward reads it.
             reward->m_values = {valueOf(dialog, 1)};
             reward->showOn(&dialog, Z_FRONT);
         })}));
    return SE_DECIDE;
}

void buildOrderReward(gameDialog& dialog)
{
    showPage(dialog, "Mission_reward");
    // After the last order a single button is left, since orderRewardSeen then goes on to the
    // closing dialog; before that the pair is shown.
    showButtons(dialog, allDone());
    auto* page = dialog.part<engine::Node>("Mission_reward");
    auto* picture = page ? page->find<engine::Sprite>("Sprite_get") : nullptr;
    if (!picture) {
        return;
    }
    const M_REWARD* reward = searchReward(valueOf(dialog, 0));
    // The id may match no reward; the picture is hidden then, so that the layout's own image
    // doesn't show.
    picture->setVisible(reward != nullptr);
    hideSparkles(page);
    setChildText(page, "Text_header", localText("ls08503", "オーダー達成おめでとうございます！"));
    setChildText(page, "Text_body",
                 (reward ? showReward(*picture, *reward) : "") + localText("ls00235", "を受け取りました。"));
    setChildText(page, "Text_footer",
                 localText("ls01075", "受け取ったアイテムは、プレゼントBOXへ格納されました。"));
}

int orderRewardSeen(gameDialog& dialog)
{
    if (!allDone()) {
        backToList();
        return SE_DECIDE;
    }
    // The list is not reopened yet; ordersCompleteSeen does that when this last dialog is
    // confirmed.
    gameDialog::create(DIALOG_ORDERS_COMPLETE, localText("ls08536", "全オーダー達成！"),
                       localText("ls08537", "全ての生産ミッションを\n達成しました。"))
        ->showOn(&dialog, Z_FRONT);
    return SE_DECIDE;
}

int ordersCompleteSeen(gameDialog&)
{
    backToList();
    return SE_DECIDE;
}

// --- for crystals ----------------------------------------------------------------------------------

int clearOrderForCrystals(gameDialog& dialog)
{
    const auto& orders = mynetdata->user_order_mission;
    // The event may have ended while the question was open, so the date is checked before anything
    // is paid. Missing records skip this check and are caught by the next one.
    if (orders && !isOrderMissionDateEnable(orders->active_order_mission_event_id)) {
        dialog.showError("ls10210", "生産ミッションは終了しました。");
        return SE_DECIDE;
    }
    if (!dialog.m_scene || !orders || !orders->isForSale(valueOf(dialog, 0))) { // cleared under the question
        return SE_DECIDE;
    }
    // The price comes from the current records, not from the dialog, so it is the one valid at the
    // moment of the press.
    const Price price{.crystals = orders->clearPrice()};
    if (!dialog.pays(price)) {
        return SE_DECIDE;
    }
    dialog.m_scene->setIndicator(0);
    // Reached only after pays() has agreed. The request names the active order, while m_values[0]
    // served for the check above.
    game_cont->order_mission_force_clear(std::to_string(orders->active_order_mission_id), price);
    return SE_DECIDE;
}
