#pragma once

#include "records/list_records.h"
#include "records/text.h"
#include "widgets/pager.h"
#include "widgets/rows.h"
#include "widgets/window.h"

#include <array>
#include <string>
#include <vector>

// The rankings: all towns, a past event, Good! and friendship, each of everybody or of the friends only.
class gameRanking : public gameWindow, public LiveInstance<gameRanking>
{
public:
    gameRanking();
    static engine::Ref<gameRanking> create(const std::string&) { return engine::make<gameRanking>(); }
    static gameRanking* sharedInstance() { return liveInstance(); }
    void close_scene();

    // Lists from the server; setServerEnd tells when they are complete.
    void setRankings(const std::vector<StRankingInfo>& world, const std::vector<StRankingInfo>& friends)
    {
        m_lists = {world, friends};
    }
    void setNgListview(const StNgInfo& blocked) { m_blocked.push_back(blocked); }
    void setRankPoint(int rank, int points);
    void setTime(const std::string& date);
    void settermatTime(const std::string& date);
    void setServerEnd(ServerEnd kind);

    void update(float seconds) override;

private:
    enum Tab { World = 0, Event = 3, Good = 4, Friendship = 5 };
    enum Whose { Everybody, Friends };

    // --- ranking.cpp ---
    void setTab(Tab tab);
    void set_layout(Tab tab);
    void setWhose(Whose whose);
    void markWhose();
    void showHelp(const char* titleKey, const char* title, const char* textKey, const char* text);
    void button_close_action(engine::Widget*);
    engine::Button* listButton(const char* name, std::function<void()> tapped);
    engine::Text* listText(const char* name, const std::string& text);
    void showInList(const char* name, bool shown);

    // --- ranking_rows.cpp ---
    void set_listview();
    bool canVisit(const std::string& disp_user_id) const;
    void visit(const StFriendData& owner);
    void setEventChoice();
    void openChoice(bool open);

    Tab m_tab = World;
    Whose m_whose = Everybody;
    std::array<std::vector<StRankingInfo>, 2> m_lists;
    std::vector<StNgInfo> m_blocked;
    int m_event;
    bool m_ready = false;   // a list is shown, or could not be had
    bool m_refused = false; // it could not: the tab asks again
    engine::Node* m_panel = nullptr;
    Pager m_pager;
    RowList m_rows;
    engine::Weak<engine::Node> m_choice;
    ProfilePictures m_pictures;
};
