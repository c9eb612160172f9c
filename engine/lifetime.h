#pragma once

#include "engine/object.h"

namespace engine {

// Stands around every call of a handler. What is removed meanwhile is let go when the outermost handler has
// returned, so a handler may remove its own node, the owner of that, or the whole scene.
class HandlerScope
{
public:
    HandlerScope() { ++s_depth; }
    ~HandlerScope()
    {
        if (--s_depth == 0 && s_anyKept) {
            letGo();
        }
    }
    HandlerScope(const HandlerScope&) = delete;
    HandlerScope& operator=(const HandlerScope&) = delete;

    static void keep(Ref<Object> removed);

private:
    static void letGo();
    static int s_depth;
    static bool s_anyKept;
};

} // namespace engine
