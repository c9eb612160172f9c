/*
 * Looks up the name, picture and held amount of what can be traded. Ordinary items come from the
 * searchItem functions, event products from the rows of mevent_production and the player's
 * event_products.
 */
#include "popups/trade_items.h"

#include "records/event_records.h"
#include "records/list_records.h"
#include "records/player_state.h"
#include "records/session.h"
#include "records/text.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

int heldProducts(int id)
{
    const auto found = std::ranges::find_if(event_products, [&](const auto& own) { return own->id == id; });
    return found == event_products.end() ? 0 : (*found)->volume;
}

} // namespace

std::string eventProductPicture(int id)
{
    // An id without a row gives an empty string, which setPicture of wideUsePopup takes as leaving
    // its picture alone; id 7 with a row gives "res/event/event_production_7.png".
    const bool known = std::ranges::any_of(
        mevent_production, [&](const auto& row) { return stoiEX(row->event_production_id) == id; });
    return known ? "res/event/event_production_" + std::to_string(id) + ".png" : "";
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
        }
    }
    // For an id without a row the name and the picture stay empty, but the held amount is still
    // looked up.
    item.picture = eventProductPicture(id);
    item.held = heldProducts(id);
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
        // Rows of other events are passed over. With three matching rows, slots 3 and 4 keep a
        // default TradeItem; a sixth match is dropped.
        if (stoiEX(row->event_id) == mynetdata->event_id && count < items.size()) {
            items[count++] = tradeItem(stoiEX(row->event_production_id), true);
        }
    }
    return items;
}
