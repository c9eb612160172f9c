#pragma once

#include "engine/node.h"
#include "records/list_records.h"
#include "records/live_instance.h"

#include <string>
#include <vector>

// Friends, search, reports, gifts and trades.
class gameFriend : public engine::Layer, public LiveInstance<gameFriend>
{
public:
    static engine::Ref<gameFriend> create(const std::string&) { return {}; }
    static gameFriend* sharedInstance() { return liveInstance(); }
    void close_scene() {}

    // Lists from the server, row by row or whole; setServerEnd tells when they are complete.
    void setFriendList(const StFriendData&) {}
    void setReportList(const StFriendData&) {} // who asks to become a friend
    void setSearchList(const StFriendData&) {}
    void setNotificationList(const std::vector<StNotificationData>&) {}
    void setGiftList(const std::vector<StGiftData>&) {}
    void setGiftToList(const std::vector<StGiftData>&) {}
    void setTradeList(const std::vector<StTradeData>&) {}
    void setServerEnd(int) {} // ServerEnd
};
