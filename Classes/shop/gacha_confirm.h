#pragma once

#include "shop/gacha_prizes.h"
#include "widgets/window.h"

#include <vector>

// Asks before a draw and waits for its result. Its owner is told the prizes, none when nothing was drawn.
class gachaConfPopup : public gamePopup<std::vector<StGachaInfo>>, public LiveInstance<gachaConfPopup>
{
public:
    gachaConfPopup(GachaPayment payment, int draws);
    static gachaConfPopup* sharedInstance() { return liveInstance(); }
    static bool check_tmp(); // a result is on show
    void setServerEnd(std::vector<StGachaInfo> prizes);

private:
    void button_gacha(engine::Widget*);
    void button_close(engine::Widget*);

    GachaPayment m_payment;
    int m_draws;
};
