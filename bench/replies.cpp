#include "bench.h"

#include "engine/director.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "folders.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/master_data.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "standin/desktop/scripted_http.h"
#include "standin/server/api.h"
#include "town/master_records.h"

#include <picojson.h>

#include <cstdlib>
#include <filesystem>

namespace {

constexpr std::size_t kBuildings = 5000;
constexpr int kRounds = 7;
constexpr double kMostMilliseconds = 100;

// The least application that the engine can run: one view and one scene, whose layer the benchmark
// keeps in order to put the town on it.
struct Stage : engine::Application
{
    void launch() override
    {
        engine::director().createView("replies");
        layer = engine::make<engine::Layer>();
        engine::director().run(engine::Scene::with(layer));
    }
    void toBackground() override {}
    void toForeground() override {}
    engine::Ref<engine::Layer> layer;
};

// Its update does nothing, so the frames that are timed don't include the town's own work for each
// frame.
struct QuietTown : gameScene
{
    void update(float) override {}
};

// The server's answer for a full town.
std::string townReply(standin::World& world)
{
    world.newPlayer();
    auto& buildings = world.player.cities.front().buildings;
    // The index runs along the list while it grows, so copies are copied in turn: with 300
    // buildings, number 300 is a copy of the first, and number 600 a copy of number 300. The new
    // player's city must have at least one.
    for (std::size_t i = 0; buildings.size() < kBuildings; ++i) {
        buildings.push_back(standin::Building(buildings[i]));
    }
    // Matters only if the town had more than that to begin with.
    buildings.resize(kBuildings);
    const standin::Object request;
    standin::Call call{world, world.player, request, {}};
    for (const standin::Api& api : standin::accountApis()) {
        if (api.name == std::string("user_get")) {
            api.answer(call);
        }
    }
    return R"({"result":"true","key":"","iv":"","request_id":1,"res_version":1,"mst_version":1,"server_time":)" +
           std::to_string(world.now()) + R"(,"data":)" + standin::Json(call.data).serialize() + "}";
}

} // namespace

BENCH(town_reply)
{
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "brickhaven-bench-replies";
    std::filesystem::create_directories(folder);
    auto http = std::make_shared<standin::ScriptedHttp>();
    engine::Platform platform;
    platform.writableDir = folder.string() + "/";
    platform.resourceDir = BRICKHAVEN_RESOURCES;
    platform.http = http;
    platform.headless = platform.silent = true;
    engine::start(platform);
    engine::files().setSearchPaths({platform.writableDir, BRICKHAVEN_RESOURCES});
    Stage stage;
    // Has to come before the town is made, since the stage's layer exists only after launch().
    engine::launch(stage);
    engine::frame(0, false);

    const standin::ServerOptions options{.masterDir = BRICKHAVEN_MASTER, .town = "full"};
    standin::World world(options);
    world.load();
    const std::string body = townReply(world);
    // The tables come from the same world as the answer, so the ids in it can be found. They must
    // be in place before the catalogue, goals and market are made from them.
    for (const auto& file : world.master.files()) {
        picojson::value table;
        picojson::parse(table, file.content);
        master_data.insert(table.get<picojson::object>().begin(), table.get<picojson::object>().end());
    }
    mynetdata = new MyNetData;
    game_cont = new connection(1);
    auto* town = stage.layer->add(engine::make<QuietTown>());
    town->fieldLayer =
        town->add(engine::make<engine::ColorLayer>(engine::kWhite, engine::Size{kFieldSize, kFieldSize}));
    createGameData();
    readGoals();
    readMarket();

    std::vector<double> applying, bare;
    // One round more than kRounds, as the first isn't counted for the applying. The parsing keeps
    // all eight.
    for (int round = 0; round <= kRounds; ++round) {
        // Without this the buildings of the round before would still be there, and the count below
        // would say nothing about this answer.
        town->clearGameData(false);
        game_cont->user_get();
        game_cont->game_update();
        engine::frame(0, false); // the request goes out
        http->answer(body);
        // The body is handed over before the clock starts; what is timed is its delivery and one
        // frame.
        const double time = bench::milliseconds([&] {
            http->deliver();
            engine::frame(0, false);
        });
        // An answer that was refused or only partly applied would look fast.
        if (build_objects.size() < kBuildings) {
            std::abort();
        }
        // The state and the queues go back to rest, so that the next user_get() starts as this one
        // did.
        mynetdata->game_state = CONNECT_IDLE;
        connection::clearQueues();
        http->close();   // the player's picture
        if (round > 0) { // the first one loads the pictures
            applying.push_back(time);
        }
        picojson::value parsed;
        bare.push_back(bench::milliseconds([&] { picojson::parse(parsed, body); }));
    }
    bench::limit("applying a town of 5,000 buildings", bench::median(applying), kMostMilliseconds);
    bench::compare("  the same", bench::median(applying), "parsing it", bench::median(bare), 25);

    // Everything that belongs to the engine's scene is let go of before the engine stops, the
    // stage's own reference to the layer included.
    town->clearGameData(true);
    master_data.clear();
    stage.layer = nullptr;
    engine::stop();
    std::filesystem::remove_all(folder);
}
