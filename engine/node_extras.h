#pragma once

#include "engine/node.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

// One registration for input. Whoever calls it holds it; `ended` tells that nothing more may arrive.
struct Listener
{
    Node* node = nullptr;
    bool ended = false;
    AllTouchesListener all;
    TouchListener single;
    KeyListener key;
};

struct RunningAction
{
    Ref<Action> action; // null once stopped
    double elapsed = 0;
    uint64_t since = 0; // moment of the scheduler
    bool started = false;
};

struct Node::Extras
{
    static constexpr uint32_t kNone = ~0u;
    std::string name;
    Vec2 positionShare{kNoShare, kNoShare}, sizeShare{kNoShare, kNoShare};
    std::vector<std::shared_ptr<Listener>> listeners;
    std::vector<RunningAction> actions;
    uint32_t updateSlot = kNone, actionSlot = kNone; // in the scheduler's rosters
};

} // namespace engine
