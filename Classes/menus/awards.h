#pragma once

#include "engine/node.h"
#include "records/list_records.h"
#include "records/live_instance.h"

#include <string>

// The player's awards.
class awardMain : public engine::Layer, public LiveInstance<awardMain>
{
public:
    static engine::Ref<awardMain> create(const std::string&) { return {}; }
    void set_layout() {}
    static awardMain* sharedInstance() { return liveInstance(); }
    void setAward(const StAwardInfo&) {}
    void setServerEnd() {} // all awards are there
};
