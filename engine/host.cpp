/*
 * Hands out the platform's host or, when there is none, one that answers found = false to every
 * call, sparing callers a null check.
 */
#include "engine/host.h"

#include "engine/platform.h"

namespace engine {
namespace {

class NobodyThere : public HostActivity
{
public:
    Answer call(const std::string&, const std::string&, const std::string&,
                const std::vector<HostValue>&) override
    {
        return {};
    }
};

} // namespace

HostActivity& host()
{
    static NobodyThere nobody;
    return platform().host ? *platform().host : nobody;
}

} // namespace engine
