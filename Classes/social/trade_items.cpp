/*
 * Looks up the name, picture and held number of tradable items, for the fragments and the event
 * products alike, so that the popups need not care which kind they show.
 */
#include "social/trade_items.h"

#include "records/event_records.h"
#include "records/list_records.h"
#include "records/player_state.h"
#include "records/session.h"
#include "records/text.h"
#include "widgets/pictures.h"

#include <algorithm>

// The pointer refers to the record itself, so callers change the player's stock through it. It
// stays valid while event_products grows, but not once the record is removed.
EVENT_PRODUCTS* heldEventProduct(int id)
{
    const auto found = std::ranges::find_if(event_products, [&](const auto& own) { return own->id == id; });
    return found == event_products.end() ? nullptr : found->get();
}

TradeItem tradeItem(int id, bool event)
{
    TradeItem item{.id = id};
    if (!event) {
        searchItemNameStr(item.name, id);
        searchItemName(item.picture, id);
        item.held = searchItemVolume(id);
        return item;
    }
    for (const auto& row : mevent_production) {
        if (stoiEX(row->event_production_id) == id) {
            item.name = row->event_production_name;
            item.picture = "res/event/event_production_" + std::to_string(id) + ".png";
        }
    }
    const EVENT_PRODUCTS* held = heldEventProduct(id);
    // No record counts as 0 here.
    item.held = held ? held->volume : 0;
    return item;
}

std::array<TradeItem, 5> tradeItems(bool event)
{
    std::array<TradeItem, 5> items;
    std::size_t count = 0;
    if (!event) {
        for (const int id : kItemIdOfSlot) {
            items[count++] = tradeItem(id, false);
        }
        return items;
    }
    for (const auto& row : mevent_production) {
        // Products beyond the fifth are left out, and with fewer the remaining entries keep id 0.
        if (stoiEX(row->event_id) == mynetdata->event_id && count < items.size()) {
            items[count++] = tradeItem(stoiEX(row->event_production_id), true);
        }
    }
    return items;
}
