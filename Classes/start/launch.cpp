/*
 * Sets up the engine when the phone starts the game, shows the first scene, and follows the app to
 * the background and back. Reminders are scheduled on the way out and cancelled on launch and on
 * return. Music and animation pause and resume along with them.
 */
#include "start/launch.h"

#include "engine/audio.h"
#include "engine/director.h"
#include "engine/files.h"
#include "engine/web_view.h"
#include "phone/bridges.h"
#include "phone/notifications.h"
#include "records/screen.h"
#include "scene/game_dialog.h"
#include "start/splash.h"
#include "widgets/profile_images.h"

namespace {

constexpr float kDesignWidth = 800;
constexpr float kDesignHeight = 480;
constexpr double kFrameSeconds = 1.0 / 30;
constexpr int kNotificationTags = 10;

// They call a player who is away.
void cancelReminders()
{
    for (int tag = 0; tag < kNotificationTags; ++tag) {
        LocalNotification::cancel(tag);
    }
}

} // namespace

std::string config_server = "https://config.brickhaven.example/app/";
std::string support_server;

void AppShell::launch()
{
    engine::Director& director = engine::director();
    if (!director.hasView()) {
        director.createView("My Game");
    }
    m_Base64_picload = true;
    director.setDesignSize(kDesignWidth, kDesignHeight);
    const engine::Size window = director.visibleSize();
    // A visible width of 960 gives a rate of 1.2, by which a place meant for the design size can
    // be scaled.
    g_windowWidhRate = window.width / kDesignWidth;
    g_windowHeightRate = window.height / kDesignHeight;
    director.setFrameInterval(kFrameSeconds);
    director.setKeepScreenOn(true);

    // Downloaded files win over the app's own.
    std::vector<std::string> paths = engine::files().searchPaths();
    paths.insert(paths.begin(), engine::files().writableDir());
    engine::files().setSearchPaths(std::move(paths));

    engine::WebView::isCovered = gameDialog::covers;
    // A fresh start doesn't pass through toForeground, so what the last run scheduled is cancelled
    // here.
    cancelReminders();

    director.run(HelloWorld::createScene());
}

void AppShell::toBackground()
{
    engine::director().stopAnimation();
    scheduleNotifications();
    engine::audio().pauseMusic();
}

void AppShell::toForeground()
{
    engine::director().startAnimation();
    cancelReminders();
    engine::audio().resumeMusic();
}
