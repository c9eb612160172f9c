#pragma once

#include "engine/node.h"
#include "shell/live_instance.h"

// The list of requests.
class gameMissionList : public engine::Layer, public LiveInstance<gameMissionList>
{
public:
    static engine::Ref<gameMissionList> create() { return {}; }
};
