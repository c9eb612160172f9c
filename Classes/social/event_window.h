#pragma once

#include "engine/node.h"
#include "records/list_records.h"
#include "records/live_instance.h"
#include "records/text.h"

#include <string>
#include <vector>

// The running event: its state, friends, reports and rankings.
class gameEvent : public engine::Layer, public LiveInstance<gameEvent>
{
public:
    static engine::Ref<gameEvent> create(const std::string&) { return {}; }
    static gameEvent* sharedInstance() { return liveInstance(); }
    void close_scene() {}

    // Lists from the server, row by row or whole; setServerEnd tells when they are complete.
    void setFriendList(const StFriendData&) {}
    void setNotificationList(const std::vector<StNotificationData>&) {}
    void setGiftList(const std::vector<StGiftData>&) {}
    void setGiftToList(const std::vector<StGiftData>&) {}
    void setTradeList(const std::vector<StTradeData>&) {}
    void setRankingList(const StRankingInfo&) {}
    void setRankingListFriend(const StRankingInfo&) {}
    void setRankPoint(int, int) {} // the player's rank and points
    void setTime(const std::string&) {}
    void setServerEnd(int) {} // ServerEnd
};
