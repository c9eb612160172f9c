#pragma once

#include "records/list_records.h"
#include "widgets/rows.h"
#include "widgets/window.h"

#include <string>
#include <vector>

// The conditions of a search for players: level "near" or "*", language "*", "jp" or "en". pop_end gets both
// also when the player cancels; ok tells whether to search.
class friendSearchDetail : public gamePopup<std::string, std::string, bool>
{
public:
    friendSearchDetail(const std::string& level, const std::string& language);
    static engine::Ref<friendSearchDetail> create(const std::string& level, const std::string& language)
    {
        return engine::make<friendSearchDetail>(level, language);
    }

private:
    struct Choice;

    void setChoice(const char* button, const char* shown, std::string& value,
                   const std::vector<Choice>& choices);
    void close_scene(bool ok) { finish(m_level, m_language, ok); }

    std::string m_level, m_language;
};

enum FriendSearch : int {
    SEARCH_ID = 0,
    SEARCH_NAME = 1,
    SEARCH_LEVEL = 2,
    SEARCH_CONDITIONS = 4,
};

// The players that a search has found, in a popup of their own. Nothing opens it at the moment.
class friendResultPopup : public gameWindow, public LiveInstance<friendResultPopup>
{
public:
    friendResultPopup(FriendSearch searchType, const std::string& key, const std::string& level,
                      const std::string& language);
    static friendResultPopup* sharedInstance() { return liveInstance(); }
    void close_scene();

    void setSearchList(const StFriendData& other) { m_results.push_back(other); }
    void setServerEnd(ServerEnd kind);

    void update(float seconds) override;

private:
    void getServer();
    void set_listview();
    engine::Ref<engine::Node> row(const StFriendData& other);
    void list_offer(const StFriendData& other);
    void list_action(const StFriendData& other);

    FriendSearch m_searchType;
    std::string m_searchKey, m_level, m_language;
    std::vector<StFriendData> m_results;
    RowList m_rows;
    ProfilePictures m_pictures;
};
