#pragma once

#include "engine/host.h"
#include "standin/activity/store.h"

#include <map>
#include <string>
#include <vector>

namespace standin {

// The phone's side of the game's calls: answers what was set and records what it was asked.
class Activity : public engine::HostActivity
{
public:
    struct Call
    {
        std::string className, method, signature;
        std::vector<engine::HostValue> arguments;
        std::string text() const; // "AppActivity.tweet(\"Hello\")"
    };

    Activity();
    Store store;

    void answer(const std::string& method, engine::HostValue value);
    void setMissing(const std::string& method, bool missing = true);
    bool knows(const std::string& method) const;

    // All calls, or those of one method, in order.
    std::vector<Call> calls(const std::string& method = {}) const;
    void clearCalls();

    Answer call(const std::string& className, const std::string& method, const std::string& signature,
                const std::vector<engine::HostValue>& arguments) override;

private:
    struct Method
    {
        std::string className, signature;
        engine::HostValue value;
        bool missing = false;
    };
    std::map<std::string, Method> m_methods;
    std::vector<Call> m_calls;
};

} // namespace standin
