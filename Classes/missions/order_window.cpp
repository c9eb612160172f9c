// The order window: how orders work, the list of them, and what there is to win.
#include "missions/order_texts.h"
#include "missions/raids_and_orders.h"
#include "records/localized_string.h"
#include "records/order_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "widgets/layout_helpers.h"

#include <algorithm>

namespace {

// Ties a page to the button that opens it, the panel that holds it and the title above it. Both
// the wiring of the buttons and the switching of pages walk through this one table.
struct TabPage
{
    OrderPage page;
    const char *button, *panel, *titleKey, *title;
};
constexpr TabPage kTabs[] = {
    {ORDER_PAGE_EVENT, "Tab_order_mission", "Panel_order_detail", "ls08524", "生産ミッション"},
    {ORDER_PAGE_LIST, "Tab_order_list", "Panel_order_list", "ls08524", "生産ミッション"},
    {ORDER_PAGE_REWARD, "Tab_order_reward", "Panel_order_empty", "ls08504", "生産ミッション発生中！"},
};

} // namespace

void gameMissionDialog::openOrderWindow()
{
    for (const TabPage& tab : kTabs) {
        // The page is captured by value, since the loop variable is gone when the button is
        // tapped. A tap on the page already shown does nothing, so a list or web page isn't loaded
        // again.
        setButton(tab.button, [this, page = tab.page](engine::Widget*) {
            if (page != m_orderPage && isOpen()) {
                showOrderPage(page);
            }
        });
    }
    // showOrderPage writes last_show_order at each change, so the window opens on the page that
    // was shown last.
    showOrderPage(last_show_order);
}

void gameMissionDialog::showOrderPage(OrderPage page)
{
    m_orderPage = last_show_order = page;
    // The list and the web page are made anew for each visit, so what the previous page left is
    // removed before the new one is filled.
    m_orders.remove();
    removeWebPage();
    for (const TabPage& tab : kTabs) {
        show(tab.panel, tab.page == page);
        if (auto* button = part<engine::Button>(tab.button)) {
            button->setBright(tab.page != page);
        }
        if (tab.page == page) {
            setText("Title_text", tab.titleKey, tab.title);
        }
    }
    // Raises the level to 1 if it is lower and leaves a higher one as it is.
    mydata->mission_window_level = std::max(mydata->mission_window_level, 1);
    if (page == ORDER_PAGE_LIST) {
        listOrders();
    } else if (page == ORDER_PAGE_REWARD) {
        showServerPage("Panel_order_empty", "WV_ORDER_MISSION_URL");
    } else if (engine::Node* guide = part<engine::Node>("Panel_order_detail")) {
        setChildText(guide, "Text_message", localText("ls08515", "オーダーにある品を生産しよう"));
        fillOrderGuide(*guide);
        const auto& orders = mynetdata->user_order_mission;
        // A player without order data gets event id 0 here.
        setOrderTime(*guide, orders ? orders->active_order_mission_event_id : 0);
    }
}

// Does nothing unless the window is in order mode. With again set, the list is rebuilt even if it
// is already the page shown; otherwise it is only switched to from another page.
void gameMissionDialog::showOrderList(bool again)
{
    if (m_mode == MISSION_ORDER && (again || m_orderPage != ORDER_PAGE_LIST)) {
        showOrderPage(ORDER_PAGE_LIST);
    }
}

void gameMissionDialog::showOrderReward(bool again)
{
    if (m_mode == MISSION_ORDER && (again || m_orderPage != ORDER_PAGE_REWARD)) {
        showOrderPage(ORDER_PAGE_REWARD);
    }
}
