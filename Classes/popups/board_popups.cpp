/*
 * Either popup loads its layout, gives one button a close that answers false through finish, and
 * fades in. A tap that acceptTap turns down leaves the popup open.
 */
#include "popups/board_popups.h"

boardWritePopup::boardWritePopup()
{
    load("dialogBoard_permission.csd");
    setButton("Button_dialog_cancel", [this](engine::Widget*) {
        if (acceptTap())
            finish(false);
    });
    fadeIn();
}
void boardWritePopup::setServerEnd() {}
boardDetailPopup::boardDetailPopup(const StBoardInfo&, const StFriendData&)
{
    load("boardDetailPopup.csd");
    setButton("Button_dialog_close", [this](engine::Widget*) {
        if (acceptTap())
            finish(false);
    });
    fadeIn();
}
void boardDetailPopup::setServerEnd(int) {}
void boardDetailPopup::setServerEnd2() {}
