#pragma once

#include "engine/scroll.h"
#include "records/purse.h"
#include "widgets/window.h"

#include <string>
#include <vector>

class ScrollBarView;
struct ShopData;

// An item that can be traded for.
struct itemShopData
{
    int item_shop_display_id = 0;
    int item_id = 0;
    std::string shop_type; // "coin", "cristal", "citymedal" or "cityhall_point"
    int item_price = 0;    // of one
    int item_purchaselimit = 0;
};

// What crystals and points buy: everything collected or stored at once, a larger storage, buildings and
// items.
class gamePremiumMenu : public gameWindow, public LiveInstance<gamePremiumMenu>
{
public:
    gamePremiumMenu();
    static engine::Ref<gamePremiumMenu> create() { return engine::make<gamePremiumMenu>(); }
    static engine::Ref<engine::Scene> createScene() { return engine::Scene::with(create()); }
    static gamePremiumMenu* sharedGamePremiumMenu() { return liveInstance(); }
    void closeNewsOf(const Price& refused); // a trade that isn't done

private:
    enum State {
        Main,
        Harvesting, // asks before everything is collected
        Storing,    // … is stored
        Extending,  // … the storage grows
        Buildings,  // catalogue
        Tickets,    // the same, with items
        TradingBuilding,
        TradingTicket,
        TradeOver, // done or refused
    };
    using Handler = void (gamePremiumMenu::*)(engine::Widget*);

    // --- premium_menu.cpp ---
    bool acceptService(bool overCatalogue = false);
    // A new dialog with one panel and the buttons that it needs.
    engine::Node* openDialog(const char* panel, const std::string& title,
                             std::initializer_list<const char*> buttons);
    void closeDialog();
    void backToCatalogue();
    void close(); // from here on it is no dialog any more, also for what its own tap goes on with
    void button_close_Action(engine::Widget*);
    void button_cancel_Action(engine::Widget*);
    void button_ok_Action(engine::Widget*);
    void button_crystalPlus_Action(engine::Widget*);

    // --- premium_services.cpp ---
    void button_allHarvest_Action(engine::Widget*);
    void button_allHarvest_run_Action(engine::Widget*);
    void button_allStorage_Action(engine::Widget*);
    void button_storeAll_Action(engine::Widget*);
    void button_extStorage_Action(engine::Widget*);
    void button_extend_Action(engine::Widget*);

    // --- trade_catalogue.cpp ---
    void wireCatalogue();
    void openCatalogue(State tab);
    void button_itemTrade_Action(engine::Widget*);
    void turnPage(int by);
    void set_itemTradeList();
    void layCells(engine::ScrollView& list, int cells);
    void addCell(engine::ScrollView& list, int place, int row);
    static void fillTicketCell(engine::Sprite& cell, const itemShopData& offer);
    static std::string itemName(int item_id);

    // --- trade_dialog.cpp ---
    static bool hasPrice(const itemShopData& offer); // in a currency that the game knows
    void set_itemDialog(int row);
    void askForBuilding(const ShopData& offer);
    void askForTicket(const itemShopData& offer);
    void showPreviewLevel(int level);
    void showLevel();
    void showTicket(const itemShopData& offer, const char* cellName);
    void setTicketCount(int count);
    void refuseTrade(Short lack);
    void tradeDone(const char* panel, const std::string& title);
    void button_decide_Action(engine::Widget*);
    void tradeBuilding(const ShopData& offer);
    void tradeTicket(const itemShopData& offer);

    State m_state = Main;
    State m_backState = Buildings; // the tab that a dialog returns to
    int m_selectIndex = 0;         // row in shopdata or item_shop_data
    int m_previewLevel = 1;
    int m_ticketCount = 1;
    int m_page = 0;
    std::vector<int> m_rows;                  // of the tab on show
    std::vector<itemShopData> item_shop_data; // in the order of the master table
    engine::Node *m_mainPanel, *m_harvestPanel, *m_tradePanel, *m_extensionPanel;
    engine::Node* m_dialogLayout = nullptr;
    engine::Node* m_dialogPanel = nullptr;
    std::int64_t m_dialogHandler = 0; // that opened it
    engine::Weak<ScrollBarView> m_scrollBar;
};
