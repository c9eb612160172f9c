/*
 * Declares the friend window, which fills in the steps that socialWindow leaves to it and adds the
 * search and the invitations. The typed texts and conditions live as members, so they last as long
 * as the window and a search can be repeated.
 */
#pragma once

#include "social/social_window.h"

#include <string>
#include <vector>

// The player's friends, the search for new ones, invitations, and reports of gifts, trades and calls for
// help.
class gameFriend : public socialWindow, public LiveInstance<gameFriend>
{
public:
    gameFriend();
    static engine::Ref<gameFriend> create(const std::string&) { return engine::make<gameFriend>(); }
    static gameFriend* sharedInstance() { return liveInstance(); }
    void close_scene() override;

    void setSearchList(const std::vector<StFriendData>& found);

private:
    // The values serve as panel and tab numbers and as index of the titles, so their order
    // matters. Found has no tab of its own.
    enum Panel { List, Search, Found, Invite, Reports };
    enum SearchKind { ById, ByName, Anybody, ByConditions };
    static const Traits kTraits;

    // --- friend_window.cpp ---
    void setTabColor(int number) override;
    void set_layout(int number) override;
    void set_listview() override;
    void loadFriends() override;
    engine::Ref<engine::Node> friendRow(const StFriendData& player);
    const std::vector<StFriendData>& players() const override;
    FriendDetailMode detailMode() const override;
    void detailClosed(const StFriendData& player) override;
    std::string giftName(int itemId) const override;
    void credit(int itemId, int volume) override;

    // --- friend_search.cpp ---
    struct Input
    {
        const char *button, *label, *key, *japanese;
        // A pointer to member, so that one static table serves whichever window is open.
        std::string gameFriend::*text;
    };
    static const Input kInputs[2];
    void setSearchPanel();
    void showInput(const Input& input);
    void enterText(const Input& input);
    void chooseConditions();
    void search(SearchKind kind);
    void setInvitePanel();
    void button_mail();
    void button_twitter();
    void button_line();
    void button_html();

    // Replaced as a whole by each search result.
    std::vector<StFriendData> m_found;
    std::string m_id, m_nickname;                   // typed into the search panel
    std::string m_level = "near", m_language = "*"; // conditions of the detailed search
    // Lets the result panel search again.
    SearchKind m_lastSearch = ById;
};
