#pragma once

#include "engine/node.h"
#include "shell/list_records.h"
#include "shell/live_instance.h"

// The options.
class gameOption : public engine::Layer, public LiveInstance<gameOption>
{
public:
    static engine::Ref<gameOption> create() { return {}; }
    static gameOption* sharedGameOption() { return liveInstance(); }
    void setNgListview(const StNgInfo&) {} // blocked players, one by one
    static void saveOption() {}            // also without the window
    void setOptionList() {}                // shows the options as they are
    void setServerEnd(int) {}              // ServerEnd
};
