#include "engine/audio.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "folders.h"

#include <gtest/gtest.h>

#include <SDL.h>
#include <SDL_mixer.h>

#include <cstdlib>

namespace {

void start()
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    engine::Platform platform;
    platform.writableDir = testing::TempDir();
    platform.resourceDir = BRICKHAVEN_RESOURCES;
    platform.headless = true;
    engine::start(std::move(platform));
}

// Of all that plays, the device's thread still reads the memory.
TEST(Audio, EndsWithTheGame)
{
    start();
    engine::audio().playMusic("Sound/bgm_main.mp3");
    engine::audio().playEffect("Sound/se_pop.mp3", true);
    engine::audio().playEffect("Sound/se_pop.mp3", true, 1.3f);
    ASSERT_TRUE(SDL_WasInit(SDL_INIT_AUDIO));
    SDL_Delay(100);
    engine::audio().pauseMusic();
    EXPECT_TRUE(Mix_PausedMusic());
    engine::stop();
    EXPECT_FALSE(SDL_WasInit(SDL_INIT_AUDIO));
}

TEST(Audio, ADamagedSoundIsSilent)
{
    start();
    const std::string whole = engine::files().read("Sound/se_pop.mp3").value_or(""); // a WAV
    engine::files().setSearchPaths({testing::TempDir()});
    for (const size_t damaged : {0, 22, 24}) { // no format, no channel, no rate
        std::string sound = whole;
        sound.replace(damaged, 2, "\0\0", 2);
        ASSERT_TRUE(engine::files().write("damaged.wav", sound));
        engine::audio().playMusic("damaged.wav");
        EXPECT_FALSE(Mix_PlayingMusic()) << damaged;
    }
    engine::files().setSearchPaths({});
    engine::stop();
}

} // namespace
