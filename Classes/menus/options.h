#pragma once

#include "engine/node.h"
#include "shell/list_records.h"
#include "shell/live_instance.h"

#include <vector>

// The options.
class gameOption : public engine::Layer, public LiveInstance<gameOption>
{
public:
    static gameOption* sharedGameOption() { return liveInstance(); }
    void setNgListview(std::vector<StNgInfo>) {} // blocked players
    void setOptionList() {}                      // shows the options as they are
    void setServerEnd(int) {}                    // ServerEnd
};
