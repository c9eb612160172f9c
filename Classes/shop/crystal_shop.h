#pragma once

#include "engine/scroll.h"
#include "widgets/window.h"

#include <array>

class ScrollBarView;

// The crystal shop: packs bought through the phone's store, and crystals made of their pieces. Closed, it has
// no children left; pop_end is told only when the player closes it, not after a purchase.
class gameClystalShop : public gamePopup<>, public LiveInstance<gameClystalShop>
{
public:
    gameClystalShop();
    static engine::Ref<gameClystalShop> create() { return engine::make<gameClystalShop>(); }
    static engine::Ref<engine::Scene> createScene() { return engine::Scene::with(create()); }
    static gameClystalShop* sharedGameClystalShop() { return liveInstance(); }

    void showConversionAgain(); // pieces were converted: the panel opens anew with what is left
    void update(float seconds) override;

private:
    enum Page { Top, Packs, Confirming, Conversion, Converting, Info };
    static constexpr int kPacks = 6;

    // --- crystal_shop.cpp ---
    void showPage(Page page);
    void clystalUserInfo(); // what the player owns
    void button_close_Action(engine::Widget*);
    void button_clystal_buy_Action(engine::Widget*);
    void button_purchase_info_Action(engine::Widget*);
    void button_crystalInfo_close_Action(engine::Widget*);
    void goBack();
    void leave(); // an empty layer stays and sends what is still queued

    // --- crystal_packs.cpp ---
    void fillPacks();
    void clystalBuyConfirm(int pack);
    void showNotes(engine::ScrollView& view);
    void crystalBuyProcessing();
    void button_buyconfirm_ok_Action(engine::Widget*);
    void button_buyconfirm_cancel_Action(engine::Widget*);

    // --- crystal_pieces.cpp ---
    void wireConversion();
    static int crystalConvertAble();
    void openConversion();
    void setConvertCount(int count);
    void button_clystal_convert_Action(engine::Widget*);
    void button_left_Action(engine::Widget*);
    void button_right_Action(engine::Widget*);
    void button_clystal_generate_Action(engine::Widget*);
    void button_convert_ok_Action(engine::Widget*);
    void button_convert_cancel_Action(engine::Widget*);

    Page m_state = Top;
    int m_selectedPack = 0; // its "product_index"
    int m_productGroup = 0; // of the sale that runs now; 0 = none
    int m_convertCount = 0, m_convertMax = 0;
    engine::Node *m_infoLayout, *m_convertLayout;
    engine::Node *m_piecesPanel, *m_generatePanel, *m_arrowPanel, *m_confirmPanel;
    std::array<engine::Button*, 3> m_topButtons; // buy, convert, info
    std::array<engine::Button*, kPacks> m_packButtons;
    engine::Button* m_convertButton;
    engine::Weak<ScrollBarView> m_scrollBar; // of the purchase notes
};
