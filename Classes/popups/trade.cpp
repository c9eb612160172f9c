/*
 * Both trade popups load a layout, let Button_close answer false once acceptTap agrees, and fade
 * in last. friendTrade2Popup and friendTrade3Popup inherit this constructor from friendTrade, and
 * so its layout.
 */
#include "popups/trades.h"

friendTradePopup::friendTradePopup(const StFriendData&, int, int, int, const std::string&, int)
{
    load("friendTradeSelectPopup.csd");
    setButton("Button_close", [this](engine::Widget*) {
        if (acceptTap())
            finish(false);
    });
    fadeIn();
}
friendTrade::friendTrade(const StFriendData&, int, int, int, const std::string&, int, int, int)
{
    load("friendTradePopup.csd");
    setButton("Button_close", [this](engine::Widget*) {
        if (acceptTap())
            finish(false);
    });
    fadeIn();
}
void friendTrade::setServerEnd(int) {}
