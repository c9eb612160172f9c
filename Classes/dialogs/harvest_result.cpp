// What collecting everything has brought.
#include "dialogs/kinds.h"
#include "engine/scroll.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/order_records.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "widgets/layout_helpers.h"
#include "widgets/scroll_bar.h"

namespace {

constexpr int kFontSize = 14;
constexpr engine::Color kTextColor{114, 90, 64};

} // namespace

void buildHarvestResult(gameDialog& dialog)
{
    // The caller hands over the coins in m_message and the list of items in m_extra, both as
    // finished text.
    dialog.setText("Text_coin", dialog.m_message);
    dialog.setTexts({{"Text_8", "ls02034", "獲得コイン"}, {"Text_8_Copy", "ls02035", "獲得アイテム"}});
    auto* list = dialog.part<engine::ScrollView>("ScrollView_1");
    if (!list) {
        return;
    }
    auto items = createLabel(dialog.m_extra, kFontSize);
    items->setTextColor(kTextColor);
    // The label hangs from its top left corner at the full inner height, so the inner size must be
    // set before the position; the text then starts at the top however long it is.
    items->setAnchor(0, 1);
    list->setInnerSize({list->size().width, items->size().height});
    items->setPosition(0, list->innerSize().height);
    list->add(items);
    list->jumpToTop();

    engine::Node* bar = dialog.part<engine::Node>("Panel_bar");
    setScrollBar(bar, list, true);
    list->onScroll([bar](engine::ScrollView& view, engine::ScrollEvent) { setScrollBar(bar, &view, false); });
}

// Products count for the orders.
int harvestResultRead(gameDialog&)
{
    const UserOrderMissionData* orders = mynetdata->user_order_mission.get();
    // Without orders, or while their event is off, nothing is requested.
    if (orders && orders->isOrderMissionEventEnable()) {
        game_cont->order_mission_get();
    }
    return SE_DECIDE;
}
