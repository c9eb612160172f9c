#include "standin/desktop/driver.h"

#include <gtest/gtest.h>

// Part of every test program: what the driver refuses tells why, and what the client did against the server's
// protocol fails the test that did it.

standin::Answer::operator testing::AssertionResult() const
{
    return ok ? testing::AssertionSuccess() : testing::AssertionFailure() << text;
}

namespace {

class Complaints : public testing::Environment
{
    void SetUp() override
    {
        standin::GameServer::complain = [](const std::string& violation) {
            ADD_FAILURE() << "the server complains: " << violation;
        };
    }
};

[[maybe_unused]] testing::Environment* const environment = testing::AddGlobalTestEnvironment(new Complaints);

} // namespace
