#pragma once

#include <string>
#include <variant>
#include <vector>

namespace engine {

// A value that crosses to the phone's side or back; monostate = nothing, or the method is missing.
using HostValue = std::variant<std::monostate, bool, int, std::string>;

// Static calls into the app around the library.
class HostActivity
{
public:
    virtual ~HostActivity() = default;
    struct Answer
    {
        bool found = false; // false: class or method is missing
        HostValue value;
    };
    virtual Answer call(const std::string& className, const std::string& method, const std::string& signature,
                        const std::vector<HostValue>& arguments) = 0;
};

// The phone's side, or one that misses every method.
HostActivity& host();

} // namespace engine
