#pragma once

#include "engine/node.h"
#include "records/list_records.h"
#include "records/live_instance.h"

#include <string>

// The message board, of the player or of the town on show.
class gameBoard : public engine::Layer, public LiveInstance<gameBoard>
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

// One post with its answers.
class boardDetailPopup : public engine::Layer, public LiveInstance<boardDetailPopup>
{
public:
    static boardDetailPopup* sharedInstance() { return liveInstance(); }
    void setServerEnd(int) {} // ServerEnd
    void setServerEnd2() {}   // the answer was sent
};

class boardWritePopup : public engine::Layer, public LiveInstance<boardWritePopup>
{
public:
    static boardWritePopup* sharedInstance() { return liveInstance(); }
    void setServerEnd() {}
};
