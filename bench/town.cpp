#include "bare_pictures.h"
#include "bench.h"

#include "engine/view.h"
#include "records/people_object.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"
#include "town/citizens.h"

#include <picojson.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <limits>
#include <memory>
#include <new>

#include <unistd.h>

namespace {

constexpr std::size_t kObjects = 5000, kUsualObjects = 2000, kCitizens = 25;
struct Zoom
{
    float zoom;
    double goal; // of the bare loop
};
constexpr Zoom kZooms[] = {{1.5f, 0.95}, {0.75f, 0.85}, {0.312f, 0.65}};
constexpr int kMostBatches = 39;
constexpr int kFirstFrames = 200; // until all pictures have been seen, and buildings take turns
constexpr int kFrames = 60, kSteadyFrames = 30;
constexpr double kFrame = 1.0 / 30;

long allocations = 0;

double frameTime(bool draw)
{
    return bench::milliseconds([&] { engine::frame(kFrame, draw); });
}

// A town of so many buildings in the server's file of the player.
void enlargeTown(const std::filesystem::path& folder, std::size_t objects)
{
    std::filesystem::remove_all(folder);
    {
        standin::Driver game({.drawnEach = 30, .dataDir = folder.string(), .town = "full"});
        standin::enterTown(game);
    }
    const std::filesystem::path file = folder / "server_town.json";
    picojson::value town;
    std::ifstream in(file);
    picojson::parse(town, in);
    picojson::value& city = town.get<picojson::object>()["cities"].get<picojson::array>().front();
    picojson::array& buildings = city.get<picojson::object>()["buildings"].get<picojson::array>();
    const std::size_t models = buildings.size();
    for (std::size_t i = 0; buildings.size() < objects; ++i) {
        picojson::value building = buildings[i % models];
        picojson::object& values = building.get<picojson::object>();
        values["instance_id"] = picojson::value(double(100000 + i));
        values["x"] = picojson::value(double(i * 7 % 110) - 50);
        values["y"] = picojson::value(double(i / 110) - 30);
        buildings.push_back(building);
    }
    std::ofstream(file) << town.serialize();
}

// From the login's hand-over to the first frame of the town, without the waiting for the server.
double loadTown(standin::Driver& game)
{
    while (!gameScene::sharedGameScene()) {
        game.frames(11);
        game.tap("Button_Login2");
    }
    const double start = bench::workOfThisThread();
    while (mydata->frame_step < 110) {
        game.frames(10);
    }
    return bench::workOfThisThread() - start;
}

void addCitizens(gameScene& town)
{
    for (int i = 0; i < 1000 && people_objects.size() < kCitizens; ++i) {
        addCitizenOnRoad(town, PEOPLE_WALKER, 2 + i % 20);
    }
}

// Takes whatever is free in the pools: on the field, and over the screen.
void startFieldEffects(gameScene& town)
{
    for (int i = 0; i < 15; ++i) {
        town.setEffectSingle(11, i, i, 0, 0, 2);
    }
}

void startScreenEffects(gameScene& town)
{
    for (int i = 0; i < 40; ++i) {
        town.setEffectSingleShine(24, i * 20, 200, 0, 0);
        town.setEffectEventPoint(i * 40, i * 20, 5, false);
    }
}

// Takes away whatever lies over the field; returns it, to be shown again.
std::vector<engine::Node*> uncoverField(gameScene& town)
{
    std::vector<engine::Node*> hidden;
    for (const auto& child : town.children()) {
        if (child.get() != town.fieldLayer && child->visible()) {
            child->setVisible(false);
            hidden.push_back(child.get());
        }
    }
    return hidden;
}

// The field alone, against the same pictures drawn with nothing around them; then the work of a frame with
// all that can be on.
void measureZoom(gameScene& town, float zoom, double goal)
{
    SDL_Renderer* renderer = engine::view().renderer();
    mydata->zoom = zoom;
    const std::vector<engine::Node*> covers = uncoverField(town);
    frameTime(true);
    std::size_t pictures = 0;
    std::vector<double> whole, unavoidable, own;
    for (int i = 0; i < kFrames; ++i) {
        startFieldEffects(town);
        engine::frame(kFrame, false);
        BarePictures bare(*town.fieldLayer);
        pictures = bare.count();
        const auto drawBare = [&] {
            unavoidable.push_back(bench::milliseconds([&] {
                bare.draw(renderer, town.fieldLayer->toStage());
                finishDrawing(renderer);
            }));
        };
        if (i % 2 == 0) { // neither always finds the other's traces in the caches
            drawBare();
        }
        whole.push_back(bench::milliseconds([&] {
            engine::frame(kFrame);
            finishDrawing(renderer);
        }));
        if (i % 2 == 1) {
            drawBare();
        }
    }
    const int batches = engine::view().batches();
    for (engine::Node* cover : covers) {
        cover->setVisible(true);
    }
    for (int i = 0; i < kFrames; ++i) {
        startFieldEffects(town);
        startScreenEffects(town);
        own.push_back(frameTime(false));
    }
    char name[64];
    std::snprintf(name, sizeof name, "town at %g, %zu pictures in sight", double(zoom), pictures);
    bench::compare(name, bench::median(whole), "bare loop", bench::median(unavoidable), goal);
    bench::limit("  batches", batches, kMostBatches, "");
    bench::limit("  of it all but drawing", bench::median(own), 5);
}

void measureModeChange(gameScene& town)
{
    std::vector<double> changes;
    for (int i = 0; i < 10; ++i) {
        changes.push_back(bench::milliseconds([&] {
            town.button_grid_Action();
            mydata->scene_mode = i % 2 ? SCENE_PLAY : SCENE_DESIGN;
            engine::frame(kFrame, false);
        }));
    }
    bench::limit("town, grid view and mode change", bench::median(changes), 33);
}

} // namespace

// Not inlined: the compiler would take each for the other's mismatch.
[[gnu::noinline]] void* operator new(std::size_t size)
{
    ++allocations;
    if (void* memory = std::malloc(size ? size : 1)) {
        return memory;
    }
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept
{
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept
{
    std::free(memory);
}

BENCH(town)
{
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "brickhaven-bench-town";
    enlargeTown(folder, kObjects);
    standin::Driver game({.drawnEach = 30, .dataDir = folder.string()});
    bench::limit("town, loading 5,000 objects", loadTown(game), 2000);
    gameScene& town = *gameScene::sharedGameScene();
    mynetdata->tutorial_num = TUTORIAL_MAX;
    standin::enterTown(game); // past the windows of the start
    addCitizens(town);
    for (int i = 0; i < kFirstFrames; ++i) {
        engine::frame(kFrame);
    }
    for (const auto& [zoom, goal] : kZooms) {
        measureZoom(town, zoom, goal);
    }

    mydata->zoom = 0.75f;
    game.frames(60);
    long fewest = std::numeric_limits<long>::max();
    for (int second = 0; second < 6; ++second) { // in some of them a citizen comes or has something to say
        allocations = 0;
        for (int i = 0; i < kSteadyFrames; ++i) {
            engine::frame(kFrame, false);
        }
        fewest = std::min(fewest, allocations);
    }
    bench::limit("town, allocations in a second", double(fewest), 0, "");
    engine::view().rehearse(); // who came meanwhile is drawn for the first time
    allocations = 0;
    for (int i = 0; i < kSteadyFrames; ++i) {
        engine::view().rehearse();
    }
    bench::limit("  and of drawing", double(allocations), 0, "");
    measureModeChange(town);
}

// What a player waits for, with the server's share.
BENCH(start)
{
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "brickhaven-bench-start";
    enlargeTown(folder, kUsualObjects);
    std::unique_ptr<standin::Driver> game;
    bench::limit("start to the title's first frame", bench::milliseconds([&] {
                     game = std::make_unique<standin::Driver>(
                         standin::DriverOptions{.dataDir = folder.string()});
                     game->until([&] { return game->find("Button_Login2") != nullptr; });
                     frameTime(true);
                 }),
                 110);
    bench::limit("login to a town of 2,000 objects", bench::milliseconds([&] {
                     standin::enterTown(*game);
                     frameTime(true);
                 }),
                 1400);
    game->frames(60);
    long pages = 0;
    std::ifstream("/proc/self/statm") >> pages >> pages; // the second is what lies in memory
    bench::limit("  its memory", double(pages * sysconf(_SC_PAGESIZE)) / 1e6, 300, "MB");
}
