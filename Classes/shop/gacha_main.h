#pragma once

#include "engine/web_view.h"
#include "records/list_records.h"
#include "shop/gacha_prizes.h"
#include "widgets/window.h"

#include <vector>

// The gacha's first screen, in a scene of its own over the town: its page, the four draws, rates and prizes.
class gachaMain : public gameWindow, public LiveInstance<gachaMain>
{
public:
    gachaMain();
    static engine::Ref<engine::Scene> createScene() { return engine::Scene::with(engine::make<gachaMain>()); }
    static gachaMain* sharedgachaMain() { return liveInstance(); }

    void setGachaBtn(); // what the player can pay, and the counts above
    void button_close(engine::Widget* = nullptr);
    void close_scene(); // on the way to the title
    void update(float seconds) override;

private:
    void chooseGacha();
    void placeDraws();
    void webShow();
    void setPopupButton(const char* name, std::function<void()> tapped);
    void askToDraw(GachaPayment payment, int draws);
    void play(const std::vector<StGachaInfo>& prizes);
    template <class Popup> Popup* cover(const engine::Ref<Popup>& popup) { return add(popup, 1, 1); }
    bool isCovered() const;

    engine::Weak<engine::WebView> m_webView;
    int m_crystals = 0, m_tickets = 0; // shown
};
