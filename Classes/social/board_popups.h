#pragma once

#include "records/list_records.h"
#include "widgets/rows.h"
#include "widgets/window.h"

#include <string>

// What may be written: from the master tables, else a short text of the game's own.
std::string boardRules();

// What both popups with a line to write on share.
class boardLinePopup : public gamePopup<bool>
{
protected:
    void button_input(engine::Widget*);
    void button_rule(engine::Widget*);

    std::string m_text; // so far
};

// A message for a board. pop_end tells whether one was sent.
class boardWritePopup : public boardLinePopup, public LiveInstance<boardWritePopup>
{
public:
    boardWritePopup();
    static engine::Ref<boardWritePopup> create(const std::string&) { return engine::make<boardWritePopup>(); }
    static boardWritePopup* sharedInstance() { return liveInstance(); }

    bool m_isReply = false; // for the board of m_receiver, though nobody is visited
    std::string m_receiver; // disp_user_id

    void setServerEnd(); // the message is on the board

private:
    void button_ok(engine::Widget*);
    void button_cancel(engine::Widget*);

    bool m_sent = false;
};

enum BoardQuestion : int {
    BOARD_REPLY = 9,
    BOARD_DELETE = 10,
    BOARD_REPORT = 11, // on a web page
};

// One post, with what can be done about it. pop_end tells whether the board has changed.
class boardDetailPopup : public boardLinePopup, public LiveInstance<boardDetailPopup>
{
public:
    boardDetailPopup(const StBoardInfo& post, const StFriendData& poster);
    static engine::Ref<boardDetailPopup> create(const StBoardInfo& post, const StFriendData& poster)
    {
        return engine::make<boardDetailPopup>(post, poster);
    }
    static boardDetailPopup* sharedInstance() { return liveInstance(); }

    void setServerEnd(ServerEnd kind);
    void setServerEnd2(); // the answer was sent

private:
    void showPost();
    void setButtons();
    void showHint(bool empty); // under the line to write on
    void ask(BoardQuestion question, const std::string& text, std::function<void()> onOk);
    void dim(const char* name);
    void button_close(engine::Widget*);
    void button_visit(engine::Widget*);
    void button_res(engine::Widget*);
    void button_del(engine::Widget*);
    void button_report(engine::Widget*);

    StBoardInfo m_post;
    StFriendData m_poster; // all but empty for strangers
    bool m_changed = false;
    ProfilePictures m_picture;
};

// Asks before something is done about a post.
class boardConfPopup : public gamePopup<bool>
{
public:
    boardConfPopup(const StBoardInfo& post, BoardQuestion mode, const std::string& text);
    static engine::Ref<boardConfPopup> create(const StBoardInfo& post, BoardQuestion mode,
                                              const std::string& text)
    {
        return engine::make<boardConfPopup>(post, mode, text);
    }
};
