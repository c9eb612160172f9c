#pragma once

#include "engine/node.h"
#include "records/list_records.h"
#include "records/live_instance.h"

#include <vector>

// Asks before a draw, then waits for its result.
class gachaConfPopup : public engine::Layer, public LiveInstance<gachaConfPopup>
{
public:
    static gachaConfPopup* sharedInstance() { return liveInstance(); }
    std::vector<StGachaInfo> m_results; // the prizes drawn
};
