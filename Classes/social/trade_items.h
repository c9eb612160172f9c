#pragma once

#include <array>
#include <string>

struct EVENT_PRODUCTS;

// What friends give and trade: the five fragments, or the products of the running event.
struct TradeItem
{
    int id = 0; // 0 = the event has no such product
    std::string name, picture;
    int held = 0; // -1 = never had any
};

std::array<TradeItem, 5> tradeItems(bool event); // in the order of every list
TradeItem tradeItem(int id, bool event);
EVENT_PRODUCTS* heldEventProduct(int id); // null for one that the player never had
