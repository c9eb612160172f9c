#include "engine/lifetime.h"

#include <vector>

namespace engine {
namespace {

std::vector<Ref<Object>>& kept()
{
    static auto& objects = *new std::vector<Ref<Object>>; // outlives every static node
    return objects;
}

} // namespace

std::int64_t HandlerScope::s_number = 0;
int HandlerScope::s_depth = 0;
bool HandlerScope::s_anyKept = false;

void HandlerScope::keep(Ref<Object> removed)
{
    if (s_depth > 0) {
        kept().push_back(std::move(removed));
        s_anyKept = true;
    }
}

// Destructors may remove further objects; those go at once.
void HandlerScope::letGo()
{
    s_anyKept = false;
    std::vector<Ref<Object>> objects = std::move(kept());
    kept().clear();
    objects.clear();
    if (kept().empty()) {
        kept() = std::move(objects); // its room serves again
    }
}

} // namespace engine
