#pragma once

#include "records/list_records.h"
#include "widgets/rows.h"
#include "widgets/window.h"

#include <string>
#include <vector>

// The message board, of the player or of the town on show.
class gameBoard : public gameWindow, public LiveInstance<gameBoard>
{
public:
    explicit gameBoard(bool openWrite);
    static engine::Ref<gameBoard> create(const std::string&, bool openWrite)
    {
        return engine::make<gameBoard>(openWrite);
    }
    static gameBoard* sharedInstance() { return liveInstance(); }
    void close_scene();

    // Lists from the server, row by row; setServerEnd tells when they are complete.
    void setBoardList(const StBoardInfo& post) { m_posts.push_back(post); }
    void setFriendLists(std::vector<StFriendData> friends, const std::vector<StFriendData>& requests)
    {
        m_players = std::move(friends);
        m_players.insert(m_players.end(), requests.begin(), requests.end());
    }
    void setServerEnd(ServerEnd kind);

    void update(float seconds) override;

private:
    void askForTerms();
    void open();
    void getPosts();
    void showFailure();
    void turnPage(int by);
    void set_listview();
    engine::Ref<engine::Node> row(const StBoardInfo& post);
    bool isNew(const StBoardInfo& post) const;
    const char* friendshipMark(const StBoardInfo& post) const;
    StFriendData get_friendinfo(const std::string& disp_user_id) const;
    void forbidWriting();
    void detail_action(const StBoardInfo& post);
    void openWrite();
    void reload(bool changed);
    void button_board_write(engine::Widget*);
    void button_close_Action(engine::Widget*);

    std::vector<StBoardInfo> m_posts;
    std::vector<StFriendData> m_players; // friends, then those with a request
    int m_page = 0;
    int m_lastSeenId; // later posts are new
    bool m_openWrite;
    bool m_ready = false; // the posts are shown, or could not be had
    RowList m_rows;
    ProfilePictures m_pictures;
};
