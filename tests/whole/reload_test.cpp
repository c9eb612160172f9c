#include "engine/view.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <gtest/gtest.h>
#include <malloc.h>

// There in builds that check the memory.
extern "C" std::size_t __sanitizer_get_current_allocated_bytes() __attribute__((weak));

namespace {

std::size_t bytesInUse()
{
    if (__sanitizer_get_current_allocated_bytes) {
        return __sanitizer_get_current_allocated_bytes();
    }
    const struct mallinfo2 heap = mallinfo2();
    return heap.uordblks + heap.hblkhd;
}

// New master data send the player to the title and in again, the whole way. Graphics drivers keep deleted
// pictures for many rounds, so SDL keeps them itself here; it only gets them, for its own drawing reads
// beyond large ones. What a thread still holds for a moment comes on top in some rounds: the least of each
// half is what stays.
TEST(Reload, TheTownTakesNoMoreMemoryEachTime)
{
    constexpr int kReloads = 20;
    constexpr int kStay = 150; // frames
    constexpr std::size_t kSlack = 400'000;
    setenv("SDL_RENDER_DRIVER", "software", 1);
    standin::Driver game({.date = "2016-11-01 12:00:00"});
    std::size_t objects = 0, early = SIZE_MAX, late = SIZE_MAX;
    for (int i = 0; i < kReloads; ++i) {
        ASSERT_TRUE(standin::enterTown(game)) << i;
        game.frames(kStay);
        engine::view().rehearse();
        EXPECT_TRUE(objects == 0 || build_objects.size() == objects) << i;
        objects = build_objects.size();

        game.until([] { return connection::get_picoobjSize() == 0; }); // replies bring the server's version
        ++mynetdata->mst_version;
        game.frames(2);
        ASSERT_TRUE(game.tap("Button_dialog_ok")) << i;
        ASSERT_TRUE(game.until([] { return !gameScene::sharedGameScene(); })) << i;
        game.server()->clearReceived();
        std::size_t& least = i < kReloads / 2 ? early : late;
        least = std::min(least, bytesInUse());
    }
    unsetenv("SDL_RENDER_DRIVER");
    EXPECT_LT(late, early + kSlack);
}

} // namespace
