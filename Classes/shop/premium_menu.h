#pragma once

#include "engine/node.h"
#include "records/live_instance.h"

// What crystals, points and medals buy.
class gamePremiumMenu : public engine::Layer, public LiveInstance<gamePremiumMenu>
{
public:
    static engine::Ref<gamePremiumMenu> create() { return {}; }
};
