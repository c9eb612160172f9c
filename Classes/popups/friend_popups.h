#pragma once

#include "records/list_records.h"
#include "widgets/window.h"

#include <string>

// Who is shown, which decides what can be done with him.
enum FriendDetailMode : int {
    DETAIL_FRIEND = 0,
    DETAIL_FOUND = 1,    // by a search
    DETAIL_STRANGER = 2, // of a report
    DETAIL_EVENT_FRIEND = 3,
    DETAIL_ASKING = 4, // for friendship
};

// The card of another player. pop_end tells whether something about the friendship was sent.
class friendDetailPopup : public gamePopup<bool>, public LiveInstance<friendDetailPopup>
{
public:
    friendDetailPopup(const StFriendData& other, int mode, int fromEvent);
    static engine::Ref<friendDetailPopup> create(const auto&... arguments)
    {
        return engine::make<friendDetailPopup>(arguments...);
    }
    static friendDetailPopup* sharedInstance() { return liveInstance(); }
    void setServerEnd(int kind); // ServerEnd
};

// Fragments for a friend. pop_end tells whether some were sent.
class friendGiftPopup : public gamePopup<bool>, public LiveInstance<friendGiftPopup>
{
public:
    friendGiftPopup(const StFriendData& other, int mode);
    static engine::Ref<friendGiftPopup> create(const auto&... arguments)
    {
        return engine::make<friendGiftPopup>(arguments...);
    }
    static friendGiftPopup* sharedInstance() { return liveInstance(); }
    void setServerEnd(int kind); // ServerEnd
};
