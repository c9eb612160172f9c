#include "engine/audio.h"
#include "engine/loop.h"
#include "folders.h"

#include <gtest/gtest.h>

#include <SDL.h>
#include <SDL_mixer.h>

#include <cstdlib>

// Of all that plays, the device's thread still reads the memory.
TEST(Audio, EndsWithTheGame)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    engine::Platform platform;
    platform.resourceDir = BRICKHAVEN_RESOURCES;
    platform.headless = true;
    engine::start(std::move(platform));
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
