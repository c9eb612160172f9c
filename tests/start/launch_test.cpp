/*
 * Launches the game on the desktop and follows it from the logo to the title, then to the
 * background and back. Driver runs exactly the frames a test asks for, so opacity and scene
 * changes can be checked frame by frame, and screen() looks up what the running scene shows. The
 * music test starts and stops the engine by hand instead.
 */
#include "engine/audio.h"
#include "engine/files.h"
#include "engine/sprite.h"
#include "folders.h"
#include "records/screen.h"
#include "standin/desktop/driver.h"
#include "start/launch.h"
#include "start/login.h"
#include "start/splash.h"

#include <gtest/gtest.h>

#include <SDL_mixer.h>

#include <cstdlib>

namespace {

using standin::Driver;

template <class T> T* screen()
{
    engine::Scene* scene = engine::director().runningScene();
    return scene && !scene->children().empty() ? dynamic_cast<T*>(scene->children().front().get()) : nullptr;
}

TEST(Splash, FadesTheLogoInAndLeadsToTheTitle)
{
    Driver game;
    engine::Node* logo = screen<HelloWorld>()->children().back();
    EXPECT_EQ(logo->position(), (engine::Vec2{400, 240}));
    EXPECT_GT(logo->size().width, 1);

    // The fade ends in a jump, from 237 at frame 29 to 255 at frame 30. Even thirtieths of 255
    // would give 102 at frame 12, not 98.
    const std::pair<int, int> steps[] = {{0, 0},    {1, 8},    {12, 98}, {29, 237},
                                         {30, 255}, {32, 255}, {89, 255}};
    int frame = 0;
    for (auto [at, opacity] : steps) {
        game.frames(at - frame);
        frame = at;
        EXPECT_EQ(logo->opacity(), opacity) << "frame " << at;
    }
    EXPECT_TRUE(screen<HelloWorld>());
    game.frames(1 + 31);
    EXPECT_TRUE(screen<gameLogin>());
}

TEST(Launch, FitsTheDesignToTheScreen)
{
    struct Screen
    {
        int width, height;
        float heightRate;
    };
    // The width sets the scale and the height takes what is left: 1600x900 halves to 800x450, and
    // 450 / 480 gives 0.9375.
    for (Screen screen : {Screen{800, 480, 1}, {1600, 900, 0.9375f}, {800, 600, 1.25f}}) {
        Driver game({.width = screen.width, .height = screen.height});
        EXPECT_EQ(g_windowWidhRate, 1);
        EXPECT_EQ(g_windowHeightRate, screen.heightRate);
        EXPECT_EQ(engine::director().visibleSize().height, 480 * screen.heightRate);
    }
}

TEST(Launch, DownloadedFilesWin)
{
    Driver game;
    constexpr const char* kName = "ja.lproj/Localizable.strings";
    ASSERT_TRUE(engine::files().exists(kName));
    EXPECT_NE(*engine::files().read(kName), "new");
    // A download lies flat in the writable folder, with the slash of its name turned into an
    // underscore.
    engine::files().write("ja.lproj_Localizable.strings", "new");
    EXPECT_EQ(*engine::files().read(kName), "new");
}

TEST(Launch, TheWayToTheBackgroundAndBack)
{
    Driver game;
    game.frames(10);
    EXPECT_TRUE(game.background());
    EXPECT_FALSE(game.frames(1));
    game.wait(3600);
    EXPECT_TRUE(game.foreground());

    std::string cancelled;
    for (const auto& call : game.phone().calls("cancelLocalNotification")) {
        cancelled += std::to_string(std::get<int>(call.arguments[0]));
    }
    EXPECT_EQ(cancelled, "01234567890123456789"); // at the start, and now

    // The hour away counts for nothing on the screen.
    game.frames(2);
    // 10 frames before and 2 after make frame 12 of the fade, which has opacity 98; the frame
    // refused in the background isn't counted.
    EXPECT_EQ(screen<HelloWorld>()->children().back()->opacity(), 98);
}

TEST(Launch, MusicPausesInTheBackground)
{
    // SDL reads this when it opens the audio, so it has to be set before the engine starts.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    engine::Platform platform;
    platform.resourceDir = BRICKHAVEN_RESOURCES "/";
    platform.writableDir = testing::TempDir();
    platform.host = std::make_shared<standin::Activity>();
    platform.headless = true;
    engine::start(std::move(platform));
    AppShell app;
    engine::launch(app);
    engine::audio().playMusic("Sound/bgm_main.mp3");
    app.toBackground();
    EXPECT_TRUE(Mix_PausedMusic());
    app.toForeground();
    EXPECT_FALSE(Mix_PausedMusic());
    engine::stop();
}

} // namespace
