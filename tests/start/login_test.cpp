/*
 * Plays the way from the title to the town: configuration, terms, registration, download and
 * login, with the obstacles on it. The Start tests run against a game server and keep one data
 * folder across several launches, so that a second launch() acts as the same player coming back.
 * The tests after them use Scripted, where the test itself gives each HTTP answer and can move the
 * clock. Both read the outcome from dialogs, stored settings and the game's global records.
 */
#include "engine/files.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/platform.h"
#include "engine/settings.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/people_object.h"
#include "records/request_queues.h"
#include "records/server_time.h"
#include "records/session.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"
#include "start/download.h"
#include "start/launch.h"
#include "start/login.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include <unistd.h>

namespace {

using standin::Driver;
using standin::Fault;
using standin::GameServer;

// The splash test finds the title after 89 + 1 + 31 = 121 frames, so this leaves four to spare.
constexpr int kTitleFrames = 125; // from the launch

// A player's phone: its files outlive the game.
class Start : public testing::Test
{
protected:
    // The process id keeps test programs that run at the same time out of each other's folder.
    // Whatever an earlier test left under the same name is deleted first, so each test begins as a
    // new player.
    Start() : m_folder(std::filesystem::temp_directory_path() / ("start_" + std::to_string(getpid())))
    {
        std::filesystem::remove_all(m_folder);
        std::filesystem::create_directories(m_folder);
    }
    ~Start() override
    {
        // The game has its files in this folder and must end before they are deleted.
        game.reset();
        std::filesystem::remove_all(m_folder);
    }

    void launch(const std::string& lang = "ja")
    {
        // Without this, make_unique would build the new game while the old one still runs, as the
        // assignment destroys the old one last. The folder stays, so settings and packs carry
        // over.
        game.reset();
        game = std::make_unique<Driver>(
            standin::DriverOptions{.lang = lang, .dataDir = m_folder.string() + "/"});
        game->frames(kTitleFrames);
    }
    void tap(const char* name) { EXPECT_TRUE(game->tap(name)) << name; }
    void startLogin()
    {
        // People who walk by take the tap.
        EXPECT_TRUE(game->until([this] {
            // Each try lets 11 more frames pass, so that a walker who covered the button has moved
            // on by the next one.
            game->frames(11);
            return bool(game->tap("Button_Login2"));
        }));
    }
    void tapLogin()
    {
        startLogin();
        // Lets the answer arrive, so that the dialog it opens can be read at once. Tests that want
        // to watch the steps in between call startLogin() instead.
        game->settle();
    }
    void agree()
    {
        // The order matters: the OK button doesn't react until the box is ticked.
        tap("Button_check");
        tap("Button_dialog_ok");
    }
    void toDownload()
    {
        tapLogin();
        agree();
        EXPECT_TRUE(game->until([] { return gameDownload::sharedDownloadScene() != nullptr; }));
    }
    bool townOpens()
    {
        return bool(game->until([] { return gameScene::sharedGameScene() != nullptr; }));
    }
    // The names come in the order of arrival. The list begins anew with each launch(), and the
    // configuration request isn't in it.
    std::vector<std::string> requests()
    {
        std::vector<std::string> names;
        for (const auto& request : game->server()->received()) {
            names.push_back(request.api);
        }
        return names;
    }

    std::filesystem::path m_folder;
    std::unique_ptr<Driver> game;
};

TEST_F(Start, NewPlayerReachesTheTownAndReturnsInOneTap)
{
    launch();
    EXPECT_EQ(game->text("version").text, "Ver.1.3.1");
    tapLogin();
    EXPECT_EQ(game->text("Title_text").text, "利用規約");
    EXPECT_FALSE(game->tap("Button_dialog_ok")) << "not before the box is ticked";
    agree();
    EXPECT_TRUE(townOpens());
    game->settle();
    const std::vector<std::string> first = requests();
    const std::vector<std::string> expected{"get_request_data", "register", "get_request_data", "login"};
    // std::equal reads as many names from the second list as the first one has, so a shorter list
    // must stop the test here. Requests of the town may follow the four.
    ASSERT_GE(first.size(), expected.size());
    EXPECT_TRUE(std::equal(expected.begin(), expected.end(), first.begin()));
    EXPECT_TRUE(game->server()->violations().empty()) << game->server()->violations().front();
    EXPECT_EQ(engine::settings().getInt("res_ver"), mynetdata->res_version);

    ASSERT_TRUE(standin::enterTown(*game));
    const std::size_t buildings = build_objects.size();
    launch(); // in the same process, which has forgotten nothing
    // The buildings are kept in a global list that outlives the Driver. If the launch didn't empty
    // it, the town would add its buildings to the old ones and the count at the end would be too
    // high.
    EXPECT_TRUE(build_objects.empty());
    startLogin();
    EXPECT_TRUE(game->until([] { return !cont; }));
    game->frames(20);
    // The installed version and the language are still the same, so nothing is fetched.
    EXPECT_FALSE(gameDownload::sharedDownloadScene());
    EXPECT_TRUE(gameScene::sharedGameScene());
    EXPECT_EQ(requests().at(1), "login");
    ASSERT_TRUE(standin::enterTown(*game));
    EXPECT_EQ(build_objects.size(), buildings);
}

TEST_F(Start, AnotherLanguageFetchesItsPacks)
{
    launch();
    toDownload();
    ASSERT_TRUE(townOpens());
    game->settle();
    // The packs for "ja" are installed by now, so it is the change of language that leads to the
    // download.
    launch("en");
    startLogin();
    EXPECT_TRUE(game->until([] { return gameDownload::sharedDownloadScene() != nullptr; }));
    EXPECT_TRUE(townOpens());
    EXPECT_EQ(engine::settings().getInt("last_language"), 1);
}

// Whatever stops the player tells so, and the next try succeeds.
TEST_F(Start, EachObstacleHasItsNoticeAndAWayOn)
{
    struct Obstacle
    {
        const char* name;
        std::function<void()> raise, remove;
        const char* title;
    };
    launch();
    // The reference holds as long as nothing launches again, since a launch replaces the game
    // together with its server.
    GameServer& server = *game->server();
    const Obstacle obstacles[] = {
        {"server off", [&] { server.stop(); }, [&] { server.start(); }, "通信エラー"},
        {"maintenance", [&] { server.setService(GameServer::Service::Maintenance); },
         [&] { server.setService(GameServer::Service::Open); }, "メンテナンス"},
        {"too old", [&] { server.setService(GameServer::Service::TooOld); },
         [&] { server.setService(GameServer::Service::Open); }, "アプリバージョンの確認"},
        {"full disk", [&] { game->phone().answer("ongetDiskSpace", 11); },
         [&] { game->phone().answer("ongetDiskSpace", 1000); }, "容量不足エラー"},
    };
    for (const Obstacle& obstacle : obstacles) {
        obstacle.raise();
        tapLogin();
        EXPECT_EQ(game->text("Title_text").text, obstacle.title) << obstacle.name;
        // One obstacle gives one notice, and its OK button leaves none behind, so the title can be
        // tapped again in the next round.
        EXPECT_EQ(mynetdata->dialog_count, 1) << obstacle.name;
        tap("Button_dialog_ok");
        EXPECT_EQ(mynetdata->dialog_count, 0) << obstacle.name;
        obstacle.remove();
    }
    // The phone collects its calls over all four rounds, and of the four OK buttons just the one
    // for the old version opens a page.
    EXPECT_EQ(game->phone().calls("onOpenURL").size(), 1u) << "the way to the new version";

    // A late configuration is no obstacle: the login waits for it and goes on.
    game->delayAnswer("config", 20);
    tapLogin();
    agree();
    EXPECT_TRUE(townOpens());
}

TEST_F(Start, SupportOpensItsPage)
{
    launch("en");
    tap("Button_Support");
    tap("Button_dialog_ok");
    const auto calls = game->phone().calls("onOpenURL");
    ASSERT_EQ(calls.size(), 1u);
    // The address is really fetched, so a well-formed link to the wrong page fails too. The answer
    // comes in during settle(), until when page has to stay alive.
    engine::HttpRequest request;
    request.url = std::get<std::string>(calls[0].arguments[0]);
    std::string page;
    engine::http().send(request, [&](const engine::HttpResponse& response) { page = response.body; });
    game->settle();
    EXPECT_NE(page.find("<title>Support</title>"), std::string::npos) << request.url;
}

TEST_F(Start, AFailedLoginCanBeRepeated)
{
    launch();
    tapLogin();
    // The first try and its two silent repeats use up the three faults, and the third loss brings
    // the notice. The OK button then sends a fourth request, which gets through. The faults are
    // set before agree(), as that is what sends the registration.
    for (int i = 0; i < 3; ++i) { // two are repeated in silence
        game->server()->failNext("register", {Fault::LoseRequest});
    }
    agree();
    game->settle();
    EXPECT_EQ(game->text("Title_text").text, "通信エラー");
    tap("Button_dialog_ok");
    EXPECT_TRUE(townOpens());
}

TEST_F(Start, LostSettingsAreToldBeforeAnybodyIsRegistered)
{
    // Written before the launch, because that is when the settings are read.
    std::ofstream(m_folder / "settings.dat") << "damaged";
    launch();
    tapLogin();
    EXPECT_EQ(game->text("Title_text").text, "確認");
    // Declining changes nothing: the next tap asks the same question again, and the terms come
    // after it is accepted.
    tap("Button_dialog_cancel");
    game->frames(10);
    tapLogin();
    tap("Button_dialog_ok");
    game->frames(10);
    EXPECT_EQ(game->text("Title_text").text, "利用規約");
    EXPECT_TRUE(requests().empty());
    agree();
    EXPECT_TRUE(townOpens());
    EXPECT_FALSE(engine::settings().has(engine::Settings::kLost));
}

// A dead address or a session that doesn't open: the next tap begins with the configuration.
TEST_F(Start, ALoginThatFindsNobodyBeginsAnew)
{
    launch();
    tapLogin();
    agree();
    ASSERT_TRUE(townOpens());
    launch();
    mynetdata->aes_key = "c3AlqTCxfHJwVQO2ULeim6B="; // of a login that was broken off
    // One empty answer is enough for the notice here, while a lost registration is first repeated.
    game->server()->failNext("get_request_data", {Fault::EmptyBody});
    tapLogin();
    EXPECT_EQ(game->text("Title_text").text, "通信エラー");
    tap("Button_dialog_ok");
    startLogin();
    EXPECT_TRUE(townOpens());
}

// Each time the version starts over, and nothing of the damaged one counts as installed.
TEST_F(Start, FailedPacksAreFetchedAgain)
{
    const std::filesystem::path archive = m_folder / "load.zip";
    struct Failure
    {
        const char* name;
        // Entry n meets the nth "resource" request. An empty list leaves all of them alone.
        std::vector<Fault> faults; // of one request after the other
        bool diskFull = false;
    };
    // The first request asks for the number of parts, and those after it fetch the parts. A delay
    // of 0 lets the first one pass unharmed, so that the fault behind it hits part one.
    const Failure failures[] = {
        {"no answer", {{Fault::LoseRequest}}},
        {"no number of parts", {{Fault::Garbage}}},
        {"a part is lost", {{Fault::Delay, 0}, {Fault::LoseRequest}}},
        {"half a part", {{Fault::Delay, 0}, {Fault::CutBody}}},
        {"no room for the archive", {}, true},
    };
    launch();
    toDownload();
    ASSERT_TRUE(townOpens());
    game->settle();
    for (const Failure& failure : failures) {
        // An older version than the server's makes the next launch download again. It must be
        // flushed, since the launch reads the settings from the file.
        engine::settings().setInt("res_ver", 170);
        engine::settings().flush();
        launch();
        // The faults are set after the launch, because each launch brings a new server.
        for (const Fault& fault : failure.faults) {
            game->server()->failNext("resource", fault);
        }
        std::filesystem::remove_all(archive);
        if (failure.diskFull) {
            // A folder that isn't empty stands where the archive should go, so the file can't be
            // created, as if there were no room.
            std::filesystem::create_directories(archive / "x");
        }
        startLogin();
        ASSERT_TRUE(game->until([] { return gameDownload::sharedDownloadScene() != nullptr; }));
        ASSERT_TRUE(game->until([] { return mynetdata->dialog_count == 1; })) << failure.name;
        // The version must not rise before the packs are unpacked, or the next login would skip
        // what is missing.
        EXPECT_EQ(engine::settings().getInt("res_ver"), 170) << failure.name;
        if (failure.diskFull) {
            // Cleared before the OK button, which begins the next try.
            std::filesystem::remove_all(archive);
        }
        tap("Button_dialog_ok");
        EXPECT_TRUE(townOpens()) << failure.name;
        EXPECT_EQ(engine::settings().getInt("res_ver"), mynetdata->res_version) << failure.name;
    }
}

TEST_F(Start, AKillBetweenTwoPartsLosesNothing)
{
    launch();
    toDownload();
    // The archive is on the disk while the display still says 0 of 2, so the launch below breaks
    // off in the middle of the download.
    ASSERT_TRUE(game->until([&] { return std::filesystem::exists(m_folder / "load.zip"); }));
    std::ostringstream shown;
    game->tree(shown);
    EXPECT_NE(shown.str().find("現在 0 / 2"), std::string::npos);
    EXPECT_FALSE(gameScene::sharedGameScene());
    launch();
    startLogin();
    ASSERT_TRUE(game->until([] { return gameDownload::sharedDownloadScene() != nullptr; }));
    EXPECT_TRUE(townOpens());
    EXPECT_EQ(engine::settings().getInt("res_ver"), mynetdata->res_version);
}

// --- without a server ------------------------------------------------------------------------------

struct Scripted
{
    Scripted() { game.frames(kTitleFrames); }
    void setDate(const char* date)
    {
        // The clock moves by waiting out the difference in seconds, so a test has to name its
        // dates in ascending order.
        game.wait(double(ServerTime::change_timestr(date)) - double(engine::nowMillis()) / 1000);
    }
    // Must be declared before the game, whose initializer uses it: members are initialized in the
    // order of their declaration.
    std::shared_ptr<standin::ScriptedHttp> net = std::make_shared<standin::ScriptedHttp>();
    Driver game{{.http = net}};
};

TEST(Configuration, AnswerDecidesWhatFollows)
{
    struct Case
    {
        const char* answer;
        const char* button;
        int dialog; // kind that opens, -1 none
        // Null means that the game address isn't compared.
        const char *game, *resources;
        const char* before = "http://old/";
    };
    const Case cases[] = {
        {"0,http://g/,http://r/", "Button_Login2", DIALOG_TERMS, "http://g/", "http://r/"},
        {"0,http://g/,http://r/\n", "Button_Data", DIALOG_TRANSFER_LOGIN, "http://g/", "http://r/"},
        {"0,http://g/", "Button_Login2", DIALOG_TERMS, "http://g/", "http://oldres/"},
        {"5,a,b", "Button_Login2", DIALOG_NOTICE, nullptr, ""},
        {"", "Button_Login2", DIALOG_NOTICE, nullptr, ""},
        {"<html>Welcome, http://a, http://b", "Button_Login2", DIALOG_NOTICE, nullptr, ""},
        {"20000,a,http://r/", "Button_Login2", DIALOG_MAINTENANCE, nullptr, "http://r/"},
        {"20001", "Button_Login2", DIALOG_MAINTENANCE, nullptr, ""},
        {"-1,a,market://x", "Button_Login2", DIALOG_APP_TOO_OLD, "http://old/", "http://oldres/"},
        {"-7,a,b", "Button_Login2", DIALOG_TERMS, "http://old/", "http://oldres/"},
        {"-7,a,b", "Button_Login2", DIALOG_NOTICE, nullptr, "", ""},
    };
    for (const Case& c : cases) {
        Scripted phone;
        engine::settings().setString("server_url", c.before);
        engine::settings().setString("server_url_res", "http://oldres/");
        phone.game.tap(c.button);
        ASSERT_EQ(phone.net->requests().size(), 1u);
        // The version 1.3.1 is sent as one number, 1 * 10000 + 3 * 100 + 1 = 10301.
        EXPECT_EQ(phone.net->requests()[0].url, config_server + "config?version=10301&os=Android");
        phone.net->answer(standin::ScriptedHttp::text(c.answer));
        phone.game.frames(4);
        int opened = -1;
        for (const auto& child : gameLogin::sharedLoginScene()->children()) {
            // The title has other children too, so the cast picks out the dialogs.
            if (auto* dialog = dynamic_cast<gameDialog*>(child.get())) {
                opened = dialog->m_type;
            }
        }
        EXPECT_EQ(opened, c.dialog) << c.answer;
        if (c.game) {
            EXPECT_EQ(mynetdata->server_url, c.game) << c.answer;
        }
        EXPECT_EQ(mynetdata->server_url_res, c.resources) << c.answer;
    }
}

TEST(Title, TheServiceEndsOnItsDay)
{
    Scripted phone;
    struct Day
    {
        const char* date; // Japanese time
        bool closed, supportClosed;
    };
    // The last second still counts as open: 15:00:00 passes and 15:00:01 is closed. Support goes
    // on for 21 days after the login has ended.
    for (Day day : {Day{"2017-01-10 15:00:00", false, false},
                    {"2017-01-10 15:00:01", true, false},
                    {"2017-01-31 15:00:01", true, true}}) {
        phone.setDate(day.date);
        gameLogin* title = gameLogin::sharedLoginScene();
        EXPECT_EQ(title->isClosedServiceWithCreateDialog(false), day.closed) << day.date;
        EXPECT_EQ(title->isClosedServiceWithCreateDialog(true), day.supportClosed) << day.date;
    }
}

TEST(Title, PeopleWalkByAndReact)
{
    Scripted phone;
    phone.game.frames(600);
    EXPECT_EQ(people_objects_login.size(), 5u);
    phone.game.frames(3600);
    // At the pace of the first 600 frames there would be 35 by now, so the crowd doesn't keep
    // growing like that.
    EXPECT_EQ(people_objects_login.size(), 10u);
    const engine::Node* words = phone.game.find("Button_Login");
    for (int i = 0; i < 40; ++i) { // whoever walks below
        phone.game.frames(10);
        // Probes from x = 300 to 495 at the height of the words, ten frames apart, so that walkers
        // pass between the probes.
        const engine::Widget* target = engine::touchTarget({300.0f + 5 * float(i), words->y()});
        ASSERT_TRUE(target && target->name() == "Button_Login2");
    }

    // Well inside the screen, so that the tap reaches the walker and he is still there 150 frames
    // later.
    auto seen = [](const auto& walker) { return walker->screen_x > 100 && walker->screen_x < 700; };
    auto walker = std::find_if(people_objects_login.begin(), people_objects_login.end(), seen);
    ASSERT_NE(walker, people_objects_login.end());
    int x = (*walker)->screen_x;
    phone.game.tap(float(x), float((*walker)->screen_y));
    // Walkers can overlap, so whoever stands in front may be the one who takes the tap.
    EXPECT_TRUE(std::any_of(people_objects_login.begin(), people_objects_login.end(),
                            [](const auto& one) { return one->state == PEOPLE_REACT; }));
    EXPECT_TRUE(phone.net->requests().empty()) << "the tap starts no login";
    phone.game.frames(150);
    EXPECT_EQ((*walker)->state, PEOPLE_WALK);
}

} // namespace
