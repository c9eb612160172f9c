#pragma once

#include "missions/raid_window.h"
#include "widgets/rows.h"

struct MASTER_ORDER_MISSION;

// The mission window: raids with their panel boards, production orders, a request of the list.
class gameMissionDialog : public RaidWindow, public LiveInstance<gameMissionDialog>
{
public:
    static engine::Ref<gameMissionDialog> create(MissionMode mode)
    {
        return engine::make<gameMissionDialog>(mode);
    }
    static gameMissionDialog* sharedGameMissionDialog() { return liveInstance(); }
    explicit gameMissionDialog(MissionMode mode);
    void close() override;

    void setRaidPanelForceOpen(int board);
    void showOrderList(bool again); // also when it is shown already: builds it anew
    void showOrderReward(bool again);

    static inline OrderPage last_show_order = ORDER_PAGE_EVENT; // that the next window opens on

protected:
    const MissionPage* pageOf(MissionMode mode) const override;
    void followShortcutButton() override;

private:
    static const MissionPage kPages[];
    static const MissionTab kRaidTabs[];
    static const MissionLook kLook;

    void openRaidWindow();
    void showRewards(); // what there is to win: a page of the server

    // --- order_window.cpp ---
    void openOrderWindow();
    void showOrderPage(OrderPage page);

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
};
