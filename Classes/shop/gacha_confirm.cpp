/*
 * Asks whether to draw, sends the request and stays open until the prizes are handed in. The
 * constructor fits texts and button picture to the payment and the number of draws. The popup ends
 * in one of two ways: setServerEnd passes on the prizes, button_close an empty list, so the owner
 * can tell a draw from a refusal by whether the list is empty.
 */
#include "shop/gacha_confirm.h"

#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/reply_kinds.h"
#include "records/session.h"
#include "shop/gacha_result.h"

gachaConfPopup::gachaConfPopup(GachaPayment payment, int draws) : m_payment(payment), m_draws(draws)
{
    // Any number of draws other than 1 gets the title and pictures of the eleven-draw.
    const bool once = draws == 1, tickets = payment == GACHA_TICKETS;
    m_connection->reply_kind = REPLY_GACHA;
    load("gachaConfPopup.csd");
    if (once) {
        setText("Title_text", "ls00022", "シングルガシャ");
    } else {
        setText("Title_text", "ls00023", "11連ガシャ");
    }
    if (tickets) {
        setText("Text_des", "ls00025", "チケットを消費して\nガシャを回します。\nよろしいですか？");
    } else {
        setText("Text_des", "ls00024", "クリスタルを消費して\nガシャを回します。\nよろしいですか？");
    }
    show("font", !tickets);
    show("font_gasha", tickets);
    setCloseButton("Button_dialog_close", &gachaConfPopup::button_close);
    if (engine::Button* draw = setButton("Button_gacha", &gachaConfPopup::button_gacha)) {
        const char* picture = once ? (tickets ? "res/gasya/gasya_btn_1consumption_04.png"
                                              : "res/gasya/gasya_btn_1consumption_03.png")
                                   : (tickets ? "res/gasya/gasya_btn_10consumption_03.png"
                                              : "res/gasya/gasya_btn_10consumption_04.png");
        draw->setPictures(picture, picture);
    }
}

// Judged by whether a result popup is alive, not by anything this popup keeps.
bool gachaConfPopup::check_tmp()
{
    return gachaResultPopup::sharedInstance() != nullptr;
}

// A refused draw leaves the popup as it is: the player may try again.
void gachaConfPopup::button_gacha(engine::Widget*)
{
    // The gacha id is read at the moment of the tap, whereas draws and payment were fixed when the
    // popup was built. The popup does not end here.
    m_connection->exec_gasha(mynetdata->gasha_id, m_draws, m_payment);
    playSound(SE_DECIDE);
}

void gachaConfPopup::setServerEnd(std::vector<StGachaInfo> prizes)
{
    end(std::move(prizes));
}

void gachaConfPopup::button_close(engine::Widget*)
{
    end({});
    playSound(SE_CANCEL);
}
