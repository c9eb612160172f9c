#pragma once

#include "missions/window_pages.h"

struct UserPanelData;

// Base of the windows with tabs: the raid that runs, the panel boards, and what they give.
class RaidWindow : public MissionPages
{
public:
    static RaidWindow* withTabsOpen(); // null: none is there

    void setRaidClearPanel(int raid); // opens the panels of that raid, -1: one for crystals
    void showNoRaid();                // it has run out while its page was open

protected:
    static constexpr int kOpenRaids = 1; // shortcut_index
    enum Tab { RequestTab, RaidTab, FirstBoard, SecondBoard, RewardTab };
    explicit RaidWindow(const MissionLook& look) : MissionPages(look) {}

    const MissionPage* pageOf(MissionMode mode) const override;
    void resultShown() override;
    void showRunningRaid(const MASTER_RAID& raid) override;
    bool obeysBackKey() const override { return MissionPages::obeysBackKey() && !m_panelsOpening; }

    void wireTabs();
    bool hasTab(Tab tab) const;
    virtual void showTab(Tab tab); // empty, to be filled
    void showRaid();
    void showEmpty(const char* key, const char* japanese); // why there is nothing to see
    void showTabsBehind();                                 // seen around a smaller page
    void backToTabs();                                     // the page over them goes

    void showServerPage(const char* panel, const char* page); // in the place of that panel
    void showWebNotice(const char* page, const std::string& title);
    void removeWebPage();

    // --- panel_board.cpp ---
    void showBoard(int place = 0); // 1 or 2; 0 is the board in play

    bool m_panelsOpening = false;

private:
    static const MissionPage kPages[];

    static engine::Node* addWebPage(engine::Node& parent, const engine::Node& place, const char* page);

    // --- panel_board.cpp ---
    void wirePanels();
    engine::Node* cardOf(const engine::Node& page, int panel) const;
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

    engine::Weak<engine::Node> m_webPage; // of the server, or the notice that shows it
    DialogCount m_webNotice;
    int m_panelsLeft = 0;    // to open, then rewards to show
    int m_panelsOpened = 0;  // in this run
    int m_panelsCarried = 0; // didn't fit on the board
    int m_rewardIndex = 0;   // panel whose reward comes next
};
