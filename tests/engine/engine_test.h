/*
 * Gives a test a running engine without display or sound. SetUp() makes a folder, starts the
 * engine on it and launches the fixture as the application, whose launch() puts an empty layer on
 * the stage; TearDown() ends the engine and removes the folder. Time passes in steps of a
 * thirtieth of a second through frames(), which touch() and so tap() call too.
 */
#pragma once

#include "engine/director.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "folders.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <string>

// Runs the engine without a display, with an empty writable folder and one layer on the stage.
class EngineTest : public testing::Test, protected engine::Application
{
protected:
    void SetUp() override
    {
        std::string name = (std::filesystem::temp_directory_path() / "engine-test-XXXXXX").string();
        m_folder = mkdtemp(name.data()) ? name : std::string();
        engine::start(platform());
        // The test's own folder comes first, so what file() writes hides a resource of the same
        // name.
        engine::files().setSearchPaths({m_folder, BRICKHAVEN_RESOURCES});
        engine::launch(*this);
        frames(1);
    }
    void TearDown() override
    {
        // The layer is let go while the engine still runs.
        m_layer = nullptr;
        engine::stop();
        std::filesystem::remove_all(m_folder);
    }
    void launch() override
    {
        engine::director().createView("test");
        engine::director().setDesignSize(800, 480);
        m_layer = engine::make<engine::Layer>();
        engine::director().run(engine::Scene::with(m_layer));
    }
    void toBackground() override {}
    void toForeground() override {}
    // Asked for during SetUp(), so an override can't depend on what the test's body prepares.
    virtual std::shared_ptr<engine::HttpTransport> transport() { return nullptr; }
    virtual engine::Platform platform()
    {
        engine::Platform platform;
        platform.writableDir = m_folder;
        platform.resourceDir = BRICKHAVEN_RESOURCES;
        platform.http = transport();
        platform.headless = platform.silent = true;
        return platform;
    }

    static void frames(int count, bool draw = false)
    {
        for (int i = 0; i < count; ++i) {
            engine::frame(1.0 / 30, draw);
        }
    }
    static void touch(engine::TouchPhase phase, float x, float y)
    {
        // Posted touches wait for the next frame, hence one frame for each; a tap takes two.
        engine::postTouches(phase, {{0, x, y}});
        frames(1);
    }
    static void tap(float x, float y)
    {
        touch(engine::TouchPhase::Began, x, y);
        touch(engine::TouchPhase::Ended, x, y);
    }
    static void file(const std::string& name, const std::string& bytes)
    {
        ASSERT_TRUE(engine::files().write(name, bytes));
    }

    engine::Ref<engine::Layer> m_layer;
    std::string m_folder;
};
