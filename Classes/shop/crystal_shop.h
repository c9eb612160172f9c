#pragma once

#include "engine/node.h"
#include "records/live_instance.h"

class gameClystalShop : public engine::Layer, public LiveInstance<gameClystalShop>
{
public:
    static engine::Ref<gameClystalShop> create() { return {}; }
    static gameClystalShop* sharedGameClystalShop() { return liveInstance(); }
    void showConversionAgain() {} // pieces were converted: the panel opens anew with what is left
};
