#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

// Part of every test program: its files lie in a folder of its own, which stays only when a test has failed.
// In memory, where there is room: a game stores a hundred files on its way into the town and waits for each
// to be safe, which on a disk takes longer than all the rest.

namespace {

bool hasRoom(const char* folder)
{
    constexpr std::uintmax_t kEnough = 1 << 30; // bytes, for all programs that run at the same time
    std::error_code missing;
    const std::filesystem::space_info space = std::filesystem::space(folder, missing);
    return !missing && space.available >= kEnough;
}

class TemporaryFiles : public testing::Environment
{
    void SetUp() override
    {
        constexpr const char* kMemory = "/dev/shm";
        const std::filesystem::path parent =
            hasRoom(kMemory) ? kMemory : std::filesystem::temp_directory_path();
        m_folder = parent / "brickhaven-test-XXXXXX";
        ASSERT_TRUE(mkdtemp(m_folder.data()));
        setenv("TMPDIR", m_folder.c_str(), 1);
        setenv("TEST_TMPDIR", (m_folder + "/").c_str(), 1); // the test library's own
    }
    void TearDown() override
    {
        if (!testing::UnitTest::GetInstance()->Failed()) {
            std::filesystem::remove_all(m_folder);
        }
    }

    std::string m_folder;
};

[[maybe_unused]] testing::Environment* const environment =
    testing::AddGlobalTestEnvironment(new TemporaryFiles);

} // namespace
