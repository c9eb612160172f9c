/*
 * Starts the engine with its sound on, but on SDL's dummy driver, and checks that playing ends
 * with the engine and that WAV files with a broken header stay silent. Each test brings the engine
 * up with start() and down with engine::stop().
 */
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
    // SDL looks for the driver's name when audio is opened, so it must be set before the engine
    // starts.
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
    // No format, no channels or as good as none, no rate.
    for (const auto& [at, number] : {std::pair{0, 0}, {22, 0}, {22, 256}, {24, 0}}) {
        // Each round damages a fresh copy. 256 is written as the bytes 0 and 1, low byte first, so
        // the low byte alone reads as zero.
        std::string sound = whole;
        sound[at] = char(number % 256);
        sound[at + 1] = char(number / 256);
        ASSERT_TRUE(engine::files().write("damaged.wav", sound));
        engine::audio().playMusic("damaged.wav");
        EXPECT_FALSE(Mix_PlayingMusic()) << number << " at " << at;
    }
    engine::files().setSearchPaths({});
    engine::stop();
}

} // namespace
