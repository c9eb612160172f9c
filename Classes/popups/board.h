#pragma once

#include "records/list_records.h"
#include "widgets/window.h"

#include <string>
#include <vector>

// The message board, of the player or of the town on show.
class gameBoard : public gameWindow, public LiveInstance<gameBoard>
{
public:
    static engine::Ref<gameBoard> create(const std::string&, bool) { return {}; }
    static gameBoard* sharedInstance() { return liveInstance(); }
    void close_scene() {}
    void setBoardList(const StBoardInfo&) {}
    void setFriendList(const StFriendData&) {}
    void setReportList(const StFriendData&) {}
    void setServerEnd(int) {} // ServerEnd
};
