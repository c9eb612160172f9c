#pragma once

#include "engine/object.h"

#include <cstdint>

namespace engine {

// Stands around every call of a handler. What is removed meanwhile is let go when the outermost handler has
// returned, so a handler may remove its own node, the owner of that, or the whole scene.
class HandlerScope
{
public:
    HandlerScope() { s_number += s_depth++ == 0; }
    ~HandlerScope()
    {
        if (--s_depth == 0 && s_anyKept) {
            letGo();
        }
    }
    HandlerScope(const HandlerScope&) = delete;
    HandlerScope& operator=(const HandlerScope&) = delete;

    static void keep(Ref<Object> removed);
    // Of the outermost handler: what is done under the same number was done by the same touch, answer or
    // timer.
    static std::int64_t number() { return s_number; }

private:
    static void letGo();
    static std::int64_t s_number;
    static int s_depth;
    static bool s_anyKept;
};

} // namespace engine
