#pragma once

#include "records/list_records.h"
#include "widgets/window.h"

#include <string>

// A message for a board. pop_end tells whether one was sent.
class boardWritePopup : public gamePopup<bool>, public LiveInstance<boardWritePopup>
{
public:
    boardWritePopup();
    static engine::Ref<boardWritePopup> create(const std::string&) { return engine::make<boardWritePopup>(); }
    static boardWritePopup* sharedInstance() { return liveInstance(); }

    bool m_isReply = false; // for the board of mynetdata->visit_friend, though nobody is visited

    void setServerEnd(); // the message is on the board
};

// One post, with what can be done about it. pop_end tells whether the board has changed.
class boardDetailPopup : public gamePopup<bool>, public LiveInstance<boardDetailPopup>
{
public:
    boardDetailPopup(const StBoardInfo& post, const StFriendData& poster);
    static engine::Ref<boardDetailPopup> create(const StBoardInfo& post, const StFriendData& poster)
    {
        return engine::make<boardDetailPopup>(post, poster);
    }
    static boardDetailPopup* sharedInstance() { return liveInstance(); }

    void setServerEnd(int kind); // ServerEnd
    void setServerEnd2();        // the answer was sent
};
