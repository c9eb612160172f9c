#pragma once

#include "missions/mission_pages.h"
#include "widgets/rows.h"

struct MASTER_ORDER_MISSION;
struct UserPanelData;

// The mission window: raids with their panel boards, production orders, a request of the list.
class gameMissionDialog : public MissionPages, public LiveInstance<gameMissionDialog>
{
public:
    static engine::Ref<gameMissionDialog> create(int mode) { return engine::make<gameMissionDialog>(mode); }
    static gameMissionDialog* sharedGameMissionDialog() { return liveInstance(); }
    explicit gameMissionDialog(int mode);
    void close() override;

    void setRaidClearPanel(int raid); // opens the panels of that raid, -1: one for crystals
    void setRaidPanelForceOpen(int board);
    void showOrderList(bool again); // also when it is shown already: builds it anew
    void showOrderReward(bool again);
    void showNoRaid(); // it has run out while its page was open

    static inline int last_show_order = ORDER_PAGE_EVENT; // OrderPage that the next window opens on

protected:
    const MissionPage* pageOf(int mode) const override;
    void resultShown() override;
    void followShortcutButton() override;
    void showRunningRaid(const MASTER_RAID& raid) override;
    bool obeysBackKey() const override { return MissionPages::obeysBackKey() && !m_panelsOpening; }

private:
    static const MissionPage kPages[];
    static constexpr const char* kRaidLayout = "missionRaid.csd";

    // --- raid_window.cpp ---
    enum Tab { RaidTab, FirstBoard, SecondBoard, RewardTab };
    void openRaidWindow();
    void showTab(Tab tab);
    void showEmpty(const char* key, const char* japanese); // why there is nothing to see
    void showRaid();
    void showRewards();
    void showRewardNotice();
    void showServerPage(const char* panel, const char* page);
    static engine::Node* addWebPage(engine::Node& parent, const engine::Node& place, const char* page);
    void removeWebPage();
    engine::Weak<engine::Node> m_webPage; // of the server, or the notice that shows it

    // --- panel_board.cpp ---
    void wirePanels();
    void showBoard(int place = 0); // 1 or 2; 0 is the board in play
    void drawPanels(engine::Node& page, const UserPanelData* board);
    void choosePanel(int panel);
    void openPanels(int count);
    void openNextPanel();
    void setPanelsOpening(bool opening);

    // --- panel_rewards.cpp ---
    void showNextReward();
    void showPanelReward();
    void showBoardReward();
    int rewardSeen();
    int boardRewardSeen();
    engine::Node* layOutReward(); // what both pages of rewards share
    void backToBoard();

    // --- order_window.cpp ---
    void openOrderWindow();
    void showOrderPage(int page); // OrderPage

    // --- order_list.cpp ---
    void listOrders();
    engine::Ref<engine::Node> orderRow(const MASTER_ORDER_MISSION& order);
    void addCallButton(engine::Node& row, bool possible);
    void chooseOrder(int order_id);
    void callForOrder();

    // --- order_notices.cpp ---
    void showOrdersBegin();
    void showFriendOrder();
    void showOrderHelp();
    int helpWithOrder();

    int m_orderPage = 0;
    RowList m_orders;

    bool m_panelsOpening = false;
    int m_panelsLeft = 0;    // to open, then rewards to show
    int m_panelsOpened = 0;  // in this run
    int m_panelsCarried = 0; // didn't fit on the board
    int m_rewardIndex = 0;   // panel whose reward comes next
};
