#pragma once

#include "shop/gacha_prizes.h"
#include "widgets/window.h"

#include <vector>

namespace engine {
class Sprite;
}
namespace ss {
class Player;
}

// The prizes, turned up one after the other; a rare one is announced first. The player may draw again: new
// prizes take the place of the old ones.
class gachaResultPopup : public gamePopup<>, public LiveInstance<gachaResultPopup>
{
public:
    explicit gachaResultPopup(std::vector<StGachaInfo> prizes);
    static gachaResultPopup* sharedInstance() { return liveInstance(); }
    void update(float seconds) override;

private:
    struct Place
    {
        ss::Player* burst;
        bool shown = false; // its card
    };

    void setLayout();
    void startCard();
    void startBurst();
    void rare_start();
    void moveFlash();
    void showCard(std::size_t place);
    bool endGachaEffect() const; // eleven cards are still being turned up
    void setGachaBtn();

    void button_detail(const StGachaInfo& prize);
    void askToDraw(GachaPayment payment);
    void drawn(const std::vector<StGachaInfo>& prizes);
    template <class Popup> Popup* cover(const engine::Ref<Popup>& popup, int z);
    void uncover();
    void close(int sound);

    std::vector<StGachaInfo> m_prizes;
    std::vector<Place> m_places;
    std::size_t m_current = 0; // place that is turned up
    int m_flashFrame = 0;      // 0 = none
    bool m_covered = false;    // by a popup, or closed
    engine::Node* m_cardLayer;
    engine::Weak<engine::Node> m_flash;
    engine::Weak<engine::Sprite> m_rays;
};
