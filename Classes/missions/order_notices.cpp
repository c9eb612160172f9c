// Notices of orders: an event of them begins, a friend could do with help.
#include "missions/order_texts.h"
#include "missions/raids_and_orders.h"
#include "missions/request_texts.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/order_records.h"
#include "records/people_object.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/notice.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

constexpr float kTalkHeight = 50, kBuildingWidth = 116;
constexpr float kWithoutTopic = 18; // what lies below it moves up
constexpr int kProducts = 3, kAnyFactory = 28;

// Parts of the friend's order panel that showOrderHelp() turns on in place of the three product
// slots.
constexpr const char* kBeforeAndAfter[] = {"Text_coop_before", "Panel_coop_arrow", "Text_coop_after",
                                           "Panel_coop_icon"};

struct Example
{
    // The defaults are the picture used when no better example is found; a building known only by
    // its id keeps the default direction, grade and color.
    int object_id = kAnyFactory, direction = 0, grade = 1, color = 1;
};

Example exampleOf(const Build_Object& object)
{
    return {object.object_id, object.direction, object.grade, object.color};
}

using Wanted = std::vector<const FriendOrderMissionProductionData*>;

// What the friend's order is about.
Wanted wantedProducts(const FriendOrderMissionData& orders)
{
    Wanted wanted;
    for (const auto& product : orders.friend_order_mission_production_data) {
        // The data may hold products of several orders, so both the event and the order have to
        // match.
        if (product->order_mission_event_id == orders.searchCoopOrderMissionEventId() &&
            product->order_mission_id == orders.searchCoopOrderMissionId()) {
            // Only the address is kept: the list must not outlive the friend's order data it was
            // taken from.
            wanted.push_back(product.get());
        }
    }
    return wanted;
}

int productOf(const Build_Object& object)
{
    // production_type counts from 1 and the lookup from 0, so type 1 asks for entry 0. A building
    // that produces nothing gives 0.
    return object.production_type > 0
               ? searchImageBegi(object.object_id, object.grade, object.production_type - 1)
               : 0;
}

bool makes(const BuildingImageData& building, int production_id)
{
    return std::ranges::any_of(building.production_id, [=](const auto& levels) {
        // Only the first id of each product's levels is compared. An empty entry is skipped, since
        // front() must not be called on it.
        return !levels.empty() && levels.front() == production_id;
    });
}

// The factory in town that makes what is missing most, else any that could make it.
Example exampleFor(const Wanted& wanted)
{
    // First the buildings in town are tried, then the catalogue, and last the default. The first
    // pass can show the building as it stands, with its direction, grade and color; the second
    // knows only a kind of building.
    const Build_Object* best = nullptr;
    // Starting from 0 with a strict comparison leaves out products that are already full, and of
    // two that lack the same amount the earlier one wins. With 3/10 and 8/20 the gaps are 7 and
    // 12, so the factory of the second is shown.
    int most = 0;
    for (const auto* product : wanted) {
        const int missing = product->friend_production_quantity_max - product->friend_production_quantity;
        const auto maker = std::ranges::find_if(
            build_objects, [=](const auto& object) { return productOf(*object) == product->production_id; });
        // A product counts only if help with it is open and a factory in town makes it; a larger
        // gap without a factory doesn't displace a smaller one with it.
        if (product->flg_friend_coop == 1 && missing > most && maker != build_objects.end()) {
            best = maker->get();
            most = missing;
        }
    }
    if (best) {
        return exampleOf(*best);
    }
    // Gaps and the help flag no longer matter here: the first product that some building of the
    // catalogue can make decides.
    for (const auto* product : wanted) {
        const auto maker = std::ranges::find_if(buildingImageData, [=](const auto& building) {
            return makes(*building, product->production_id);
        });
        if (maker != buildingImageData.end()) {
            return {.object_id = (*maker)->object_id};
        }
    }
    return {};
}

void showExample(engine::Node& page, const Example& example)
{
    auto* picture = page.find<engine::Sprite>("Sprite_example_build");
    std::string path;
    // path is filled by the call. If it stays empty the picture of the layout is kept as it is.
    searchImageName(path, example.object_id, example.direction, example.grade, example.color);
    if (!picture || path.empty()) {
        return;
    }
    ziptoSpriteTex(picture, path, searchImageBuildType(example.object_id), example.object_id, 1);
    // The texture has to be set first, because the scale is worked out from its width: a picture
    // 232 wide gets 116 / 232 = 0.5.
    if (picture->size().width > 0) {
        picture->setScale(kBuildingWidth / picture->size().width);
    }
}

void showIcon(engine::Node& page, const std::string& name, int production_id)
{
    if (auto* icon = page.find<engine::Panel>(name)) {
        icon->setPicture(searchProductIconResName(production_id));
        icon->setVisible(true);
    }
}

std::string outOf(int part, int whole)
{
    return std::to_string(part) + "/" + std::to_string(whole);
}

void fillFriendOrder(engine::Node& page, int event_id)
{
    // Shared by the page of a friend's order and the page of the help, which both use the panel
    // Mission_order_friend.
    setOrderLabel(page, "Text_message2", "ls08515", "オーダーにある品を生産しよう");
    setOrderLabel(page, "Text_topic", "ls08516", "生産ミッションへの協力");
    setOrderLabel(page, "Text_coop_warning", "ls08523", "※協力できる生産数には上限があります。");
    setOrderTime(page, event_id);
}

} // namespace

// --- orders begin ----------------------------------------------------------------------------------

void gameMissionDialog::showOrdersBegin()
{
    // Each page here needs both its panel and the order data; if either is missing the texts of
    // the layout stay untouched.
    auto* page = part<engine::Node>("Mission_order_outbreak");
    const auto& orders = mynetdata->user_order_mission;
    if (!page || !orders) {
        return;
    }
    setOrderLabel(*page, "Text_message", "ls08507",
                  "工場で造られる生産品が必要な市民が多いのぅ、\nここは市長として腕の見せどころじゃぞぃ！");
    fillOrderGuide(*page);
    setOrderTime(*page, orders->active_order_mission_event_id);
    if (auto* talk = page->find<engine::Sprite>("Sprite_12_Copy")) {
        scaleToHeight(*talk, kTalkHeight);
    }
    showFigure(*page, kGuide);
    auto* list = part<engine::Button>("Button_shortcut");
    // The button to the order list takes the place of the cancel button, so both must exist before
    // anything is moved. Its title is emptied because the new picture is used instead; a tap ends
    // in followShortcutButton().
    if (auto* right = part<engine::Node>("Button_cancel"); list && right) {
        list->setVisible(true);
        list->setPosition(right->position());
        list->setTitle("");
        list->setPictures("res/production/btn_orderlist.png", "res/production/btn_orderlist_on.png");
    }
}

void gameMissionDialog::followShortcutButton()
{
    if (m_mode != MISSION_ORDER_OUTBREAK) {
        MissionPages::followShortcutButton();
        return;
    }
    // Closing while the mode is still MISSION_ORDER_OUTBREAK marks the outbreak as told and
    // updates the town's mission button.
    close();
    if (gameScene* town = gameScene::sharedGameScene()) {
        // Set before the town's action runs, as the window opened by it reads this value to choose
        // its first page.
        last_show_order = ORDER_PAGE_LIST;
        town->setModeGame();
        town->button_order_mission_Action(nullptr);
    }
}

// --- a friend's order ------------------------------------------------------------------------------

void gameMissionDialog::showFriendOrder()
{
    auto* page = part<engine::Node>("Mission_order_friend");
    const auto& orders = mynetdata->friend_order_mission;
    if (!page || !orders) {
        return;
    }
    setOrderLabel(*page, "Text_detail_line1", "ls08517", "「！」の付いた工場は協力が可能！");
    setOrderLabel(*page, "Text_detail_line2", "ls08518", "その分、生産品の生産個数がアップ！");
    setOrderLabel(*page, "Text_product_topic", "ls08519", "協力可能生産数：");
    fillFriendOrder(*page, orders->searchCoopOrderMissionEventId());
    const Wanted wanted = wantedProducts(*orders);
    showExample(*page, exampleFor(wanted));
    // The panel has three slots. With two products the third slot is hidden, and a fourth product
    // would not be shown.
    for (int i = 0; i < kProducts; ++i) {
        const std::string number = std::to_string(i + 1);
        // ssize gives a signed size, so the comparison with the int index needs no conversion.
        const bool used = i < std::ssize(wanted);
        showNodes({page->child("Panel_product_icon_" + number), page->child("Text_product_" + number)}, used);
        if (used) {
            const auto& product = *wanted[std::size_t(i)];
            showIcon(*page, "Panel_product_icon_" + number, product.production_id);
            setChildText(page, "Text_product_" + number,
                         outOf(product.friend_production_quantity, product.friend_production_quantity_max));
        }
    }
}

// The factory that was tapped, and what the help adds.
void gameMissionDialog::showOrderHelp()
{
    auto* page = part<engine::Node>("Mission_order_friend");
    const auto& orders = mynetdata->friend_order_mission;
    if (!page || !orders) {
        return;
    }
    setOrderLabel(*page, "Text_detail_line1", "ls08520", "生産に協力して、生産個数を増やします。");
    setOrderLabel(*page, "Text_detail_line2", "ls08521", "１オーダーにつき、1回の協力が可能です。");
    setOrderLabel(*page, "Text_product_topic", "ls08522", "協力生産数：");
    fillFriendOrder(*page, orders->searchCoopOrderMissionEventId());
    // The topic is hidden below, so the lines beneath it close the gap by moving up 18.
    moveNodes({page->child("Text_detail_line1"), page->child("Text_detail_line2"),
               page->child("Text_coop_warning")},
              0, kWithoutTopic);
    // The building is held weakly and may be gone by now; then the default example is drawn.
    const auto building = mydata->coop_building.lock();
    showExample(*page, building ? exampleOf(*building) : Example{});
    showNodes({page->child("Text_topic")}, false);
    // The same panel lists the products for a friend's order, so its slots have to be cleared away
    // here before the figures for before and after are shown.
    for (int i = 1; i <= kProducts; ++i) {
        const std::string number = std::to_string(i);
        showNodes({page->child("Panel_product_icon_" + number), page->child("Text_product_" + number)},
                  false);
    }
    for (const char* name : kBeforeAndAfter) {
        showNodes({page->child(name)}, true);
    }
    showIcon(*page, "Panel_coop_icon", mydata->coop_production_id);
    // If the tapped factory's product isn't part of the order, both figures stay 0 and the page
    // reads 0/0.
    int held = 0, most = 0;
    for (const auto* product : wantedProducts(*orders)) {
        if (product->production_id == mydata->coop_production_id) {
            held = product->friend_production_quantity;
            most = product->friend_production_quantity_max;
        }
    }
    setChildText(page, "Text_coop_before", outOf(held, most));
    // One help adds one piece, but never beyond the limit: 4/5 becomes 5/5, and 5/5 stays 5/5.
    setChildText(page, "Text_coop_after", outOf(std::min(held + 1, most), most));
}

int gameMissionDialog::helpWithOrder()
{
    gameScene* town = gameScene::sharedGameScene();
    const auto& orders = mynetdata->friend_order_mission;
    // The window closes whatever follows, so the notice and the indicator are put on the town and
    // not on this window.
    close();
    // Missing order data gives -1, which the next check turns away; the lines after it can
    // therefore use orders without asking again.
    const int order = orders ? orders->searchCoopOrderMissionId() : -1;
    if (!town || order < 0 || !visitsFriend()) {
        return SE_DECIDE;
    }
    // The friend's event may have ended while the question was on screen; then a notice appears
    // and nothing is sent.
    if (!isOrderMissionDateEnable(orders->searchCoopOrderMissionEventId())) {
        showNotice(town, Z_TALK,
                   {.kind = DIALOG_NOTICE,
                    .title = localText("ls00068", "エラー"),
                    .message = localText("ls10210", "生産ミッションは終了しました。")});
    } else {
        town->setIndicator(0);
        // The help goes to the friend whose town is shown, with the product that was remembered in
        // mydata for the page.
        game_cont->friend_order_mission_coop(shown_town.disp_user_id, std::to_string(order),
                                             std::to_string(mydata->coop_production_id));
    }
    // Each way out returns the same sound, also when no help was sent.
    return SE_DECIDE;
}
