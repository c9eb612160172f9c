/*
 * Measures the engine on a town of about 20,000 sprites. Field builds the layer in launch() and
 * moves the camera in look(); for each zoom the benchmark times whole frames, the bare loop over
 * the same pictures and the engine's share, and reports medians. Look-ups and removals by tag
 * follow on the same layer, the removals last because they empty it.
 */
#include "bare_pictures.h"
#include "bench.h"

#include "engine/director.h"
#include "engine/loop.h"
#include "engine/sprite.h"
#include "engine/view.h"
#include "records/build_object.h"

#include <SDL.h>

#include <cmath>
#include <filesystem>

using namespace engine;

namespace {

// This makes 5476 tiles. The 5000 objects fill them row by row and end in row 67, column 41.
constexpr int kColumns = 74, kRows = 74; // grid tiles
constexpr int kObjects = 5000;
constexpr int kLooks = 40; // different buildings
constexpr float kTileWidth = 64, kTileHeight = 32;
constexpr float kZooms[] = {1.0f, 0.5f, 0.312f};
constexpr int kFrames = 60;

Ref<Texture> diamond(int width, int height, uint32_t color)
{
    std::vector<uint32_t> pixels(size_t(width * height));
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // The distances from the middle in both directions, each as a share of half the size,
            // added up. In a 64 by 32 picture the pixel (32, 16) gets 0 and (0, 16) gets 1, which
            // is already outside.
            const float far =
                std::abs(2.0f * float(x) / float(width) - 1) + std::abs(2.0f * float(y) / float(height) - 1);
            pixels[size_t(y * width + x)] = far < 1 ? 0xFF000000 | color : 0;
        }
    }
    return Texture::fromPixels(width, height, pixels.data());
}

Vec2 cellPlace(int column, int row)
{
    // A column leads half a tile right and up, a row half a tile left and up: cell (1, 0) lies at
    // (2432, 16). The shift of 2400 keeps x positive, as the leftmost cell (0, 73) comes to 64.
    return {float(column - row) * kTileWidth / 2 + 2400, float(column + row) * kTileHeight / 2};
}

// A full town: tiles, and three nodes with one tag for each object.
struct Field : Application
{
    void launch() override
    {
        director().createView("field");
        // Has to exist before the first put(), which adds to it.
        layer = make<Layer>();
        director().run(Scene::with(layer));
        const Ref<Texture> tile = diamond(int(kTileWidth), int(kTileHeight), 0x40A060);
        const Ref<Texture> icon = diamond(16, 16, 0x3030F0), shadow = diamond(48, 24, 0x202020);
        std::vector<Ref<Texture>> looks;
        for (int i = 0; i < kLooks; ++i) {
            looks.push_back(diamond(48, 60 + i % 8, uint32_t(0x808080 + i * 0x030501)));
        }
        for (int row = 0; row < kRows; ++row) {
            for (int column = 0; column < kColumns; ++column) {
                put(tile, cellPlace(column, row), 0, kNoTag);
            }
        }
        for (int i = 0; i < kObjects; ++i) {
            // z falls by 2 for each step up the screen, from 10000 at cell (0, 0) to 9722 at
            // column 73 of row 66. Buildings thus stay between the shadows at 1 and the icons at
            // 15000.
            const int column = i % kColumns, row = i / kColumns, z = 10000 - 2 * (column + row);
            const Vec2 place = cellPlace(column, row);
            // 7 and 40 have no common factor, so all looks are used and neighbours differ: 0, 7,
            // 14, 21, 28, 35, 2 and so on. This keeps runs of one texture short.
            put(looks[size_t(i * 7 % kLooks)], place + Vec2{0, 20}, z, 100 + i);
            put(shadow, place, 1, 100 + i);
            put(icon, place + Vec2{0, 50}, 15000, 100 + i);
        }
    }
    void toBackground() override {}
    void toForeground() override {}

    void put(const Ref<Texture>& texture, Vec2 place, int z, int tag)
    {
        auto sprite = make<Sprite>(texture);
        sprite->setPosition(place);
        layer->add(sprite, z, tag);
    }

    // The camera moves and breathes: anchor and scale change every frame.
    void look(float zoom, int step) const
    {
        const Size size = layer->size();
        // The anchor is a share of the layer's size, so dividing by it puts a chosen point of the
        // field at the middle of the view. Step 0 looks at (2400, 1180), step 10 at (2430, 1200)
        // with the zoom times 1.003.
        layer->setAnchor((2400 + 3 * float(step % 20)) / size.width,
                         (1180 + 2 * float(step % 15)) / size.height);
        layer->setScale(zoom * (1 + 0.001f * float(step % 7)));
        layer->setPlacedByAnchor(true);
        layer->setPosition(size.width / 2, size.height / 2);
    }

    Ref<Layer> layer;
};

} // namespace

BENCH(field)
{
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "brickhaven-bench";
    std::filesystem::create_directories(folder);
    Platform platform;
    platform.writableDir = folder.string() + "/";
    platform.headless = platform.silent = true;
    start(platform);
    Field field;
    launch(field);
    SDL_Renderer* renderer = view().renderer();

    for (float zoom : kZooms) {
        // BarePictures reads the layer's transform, so the camera has to stand at this zoom before
        // it is made.
        field.look(zoom, 0);
        frame(1.0 / 30);
        BarePictures bare(*field.layer);
        std::vector<double> whole, unavoidable, own;
        const auto drawBare = [&] {
            unavoidable.push_back(bench::milliseconds([&] {
                bare.draw(renderer, field.layer->toStage());
                finishDrawing(renderer);
            }));
        };
        for (int step = 0; step < kFrames; ++step) {
            if (step % 2 == 0) { // neither always finds the other's traces in the caches
                drawBare();
            }
            whole.push_back(bench::milliseconds([&] {
                field.look(zoom, step);
                frame(1.0 / 30);
                // Counted in, as in the bare loop, so that both figures contain the finished
                // drawing.
                finishDrawing(renderer);
            }));
            if (step % 2 == 1) {
                drawBare();
            }
            own.push_back(bench::milliseconds([&] {
                // Leaves the camera where the next step wants it. An even step draws the bare loop
                // before its own look(), and so still sees the same view as the whole frame.
                field.look(zoom, step + 1);
                frame(1.0 / 30, false);
                view().rehearse();
            }));
            // Outside the timing, so that drawing left over isn't charged to the next measurement.
            finishDrawing(renderer);
        }
        char name[64];
        std::snprintf(name, sizeof name, "field at %g, %zu pictures in sight", double(zoom), bare.count());
        // At a goal of 1.2 a bare loop of 5 ms allows the engine 6 ms.
        bench::compare(name, bench::median(whole), "bare loop", bench::median(unavoidable), 1.2);
        std::snprintf(name, sizeof name, "  of it the engine's own work");
        bench::limit(name, bench::median(own), 1);
    }

    const auto lookUps = [](Node& parent) {
        return bench::milliseconds([&] {
            for (int i = 0; i < 100000; ++i) {
                // Tags 100 to 109 exist in both parents. A miss aborts the process, which main()
                // reports as broken off.
                if (!parent.child(100 + i % 10)) {
                    std::abort();
                }
            }
        });
    };
    auto few = make<Node>();
    for (int i = 0; i < 30; ++i) {
        few->add(make<Node>(), 0, 100 + i);
    }
    // A first pass whose time is thrown away, so that work done only on the first look-up stays
    // out of the figure.
    lookUps(*field.layer);
    const double small = lookUps(*few);
    bench::compare("100,000 look-ups by tag, 20,000 children", lookUps(*field.layer), "30 children", small,
                   1.5);
    bench::limit("emptying the field by tag", bench::milliseconds([&] {
                     for (int i = 0; i < kObjects; ++i) {
                         // Three nodes share each tag, so removal goes on until none is found.
                         // Only the tiles are left afterwards.
                         while (field.layer->removeChild(100 + i)) {
                         }
                     }
                 }),
                 1000);
    bench::limit("emptying the rest at once", bench::milliseconds([&] { field.layer->removeAllChildren(); }),
                 1000);
    // The field lives to the end of this function and would otherwise hold the layer beyond
    // stop().
    field.layer = nullptr;
    stop();
    std::filesystem::remove_all(folder);
}
