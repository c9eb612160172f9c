#pragma once

#include "engine/node.h"

// The month's login bonus, on the day given (1 to 25).
class gameLoginBonus : public engine::Layer
{
public:
    static engine::Ref<gameLoginBonus> create(int day);
};
