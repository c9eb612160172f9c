/*
 * Declares the event window, whose methods are spread over four sources by page. The server's
 * answers come in through the public setters, which store or write them, and setServerEnd then
 * leads to the drawing.
 */
#pragma once

#include "social/social_window.h"

#include <array>
#include <string>
#include <vector>

// The running event: its items and its building, help, the friends who take part, reports, points, rankings.
class gameEvent : public socialWindow, public LiveInstance<gameEvent>
{
public:
    // Values of shortcut_index that name a page to open at; the constructor sets it to -1 once it
    // has followed one.
    static constexpr int kHelpPage = 0, kRewardPage = 1; // shortcut_index

    gameEvent();
    static engine::Ref<gameEvent> create(const std::string&) { return engine::make<gameEvent>(); }
    static gameEvent* sharedInstance() { return liveInstance(); }
    void close_scene() override;

    void setRankings(const std::vector<StRankingInfo>& world, const std::vector<StRankingInfo>& friends)
    {
        // The order has to match Whose: everybody at 0, friends at 1.
        m_rankings = {world, friends};
    }
    void setRankPoint(int rank, int points);
    void setTime(const std::string& date);
    void setServerEnd(ServerEnd kind) override;

    void update(float seconds) override;

private:
    // In the order of kTabs, whose index is used as the page number.
    enum Panel { Items, HowToPlay, Gifts, Reports, Points, Ranking };
    enum Whose { Everybody, Friends };
    static const Traits kTraits;

    // --- event_window.cpp ---
    void setTabColor(int number) override;
    void set_layout(int number) override;
    void set_listview() override;
    void markHelpRead();
    void loadFriends() override;
    FriendDetailMode detailMode() const override;
    std::string giftName(int itemId) const override;
    void credit(int itemId, int volume) override;
    void button_exchange(engine::Widget* sender);

    // --- event_pages.cpp ---
    void setItemPanel();
    void setItemnum();
    void showTimeLeft();
    void setHelpPanel();
    void setHelppage();

    // --- event_points.cpp ---
    void setPointPanel();

    // --- event_ranking.cpp ---
    void setRankingPanel();
    void loadRanking();
    void setWhose(Whose whose);
    void markWhose();
    void showRanking();
    void list_action(int place);
    void showRules();

    std::array<std::vector<StRankingInfo>, 2> m_rankings;
    Whose m_whose = Everybody;
    // Null until setHelpPanel has run; setTabColor uses it without a check.
    engine::Node* m_guide = nullptr; // beside the help
};
