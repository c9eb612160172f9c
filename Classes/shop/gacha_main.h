#pragma once

#include "engine/widgets.h"
#include "records/live_instance.h"

// The gacha screen.
class gachaMain : public engine::Layer, public LiveInstance<gachaMain>
{
public:
    static engine::Ref<engine::Scene> createScene() { return {}; }
    static gachaMain* sharedgachaMain() { return liveInstance(); }
    void button_close(engine::Widget*) {}
};
