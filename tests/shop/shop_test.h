#pragma once

#include "records/award_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "tests/town_player.h"

// A player who pays: whatever happens, he and the server have the same purse.
class ShopTest : public TownPlayer
{
protected:
    using Fault = standin::Fault;

    void settle() override
    {
        TownPlayer::settle();
        while (popup_flg && game.tap("Button_ok")) { // an award was earned on the way
            game.frames(12);
        }
    }
    // Error notices are answered until nothing waits any more.
    void clearNotices()
    {
        for (int i = 0; i < 10 && (!picoobj.empty() || mynetdata->dialog_count > 0); ++i) {
            settle();
            game.tap("Button_dialog_ok");
        }
        settle();
    }
    void expectAgreement()
    {
        const standin::Player player = booked();
        EXPECT_EQ(crystalAll(), player.cristal + player.free_cristal);
        EXPECT_EQ(mynetdata->coin, player.money);
        EXPECT_EQ(mynetdata->citymedal, player.citymedal);
        EXPECT_EQ(mynetdata->cityhall_point, player.cityhall_point);
        EXPECT_EQ(mynetdata->max_storage, player.max_storage);
    }
};
