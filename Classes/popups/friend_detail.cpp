/*
 * The card and the gift popup are built alike: load the layout, give Button_close an answer of
 * false, then fade in. The close waits for acceptTap to agree.
 */
#include "popups/friend_popups.h"

friendDetailPopup::friendDetailPopup(const StFriendData&, int, int)
{
    load("friendDetailPopup.csd");
    setButton("Button_close", [this](engine::Widget*) {
        if (acceptTap())
            finish(false);
    });
    fadeIn();
}
void friendDetailPopup::setServerEnd(int) {}
friendGiftPopup::friendGiftPopup(const StFriendData&, int)
{
    load("friendGiftPopup.csd");
    setButton("Button_close", [this](engine::Widget*) {
        if (acceptTap())
            finish(false);
    });
    fadeIn();
}
void friendGiftPopup::setServerEnd(int) {}
