#pragma once

#include "engine/node.h"
#include "shell/list_records.h"
#include "shell/live_instance.h"

#include <string>

// The rankings.
class gameRanking : public engine::Layer, public LiveInstance<gameRanking>
{
public:
    static engine::Ref<gameRanking> create(const std::string&) { return {}; }
    static gameRanking* sharedInstance() { return liveInstance(); }
    void close_scene() {}

    // Lists from the server, row by row; setServerEnd tells when they are complete.
    void setRankingList(const StRankingInfo&) {}
    void setRankingListFriend(const StRankingInfo&) {}
    void setNgListview(const StNgInfo&) {} // blocked players
    void setRankPoint(int, int) {}         // the player's rank and points
    void setTime(const std::string&) {}
    void settermatTime(const std::string&) {}
    void setServerEnd(int) {} // ServerEnd
};
