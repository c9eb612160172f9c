#pragma once

#include "engine/director.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/platform.h"
#include "folders.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/order_records.h"
#include "records/player_records.h"
#include "records/session.h"
#include "records/shop_records.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <string>

// A session without a game: empty lists and tables, a clock that only the test moves, and one layer on the
// stage.
class RecordsTest : public testing::Test, protected engine::Application
{
protected:
    void SetUp() override
    {
        std::string name = (std::filesystem::temp_directory_path() / "records-test-XXXXXX").string();
        m_folder = mkdtemp(name.data()) ? name : std::string();
        engine::Platform platform;
        platform.nowMillis = [this] { return m_millis; };
        platform.random = [this] { return m_random; };
        platform.writableDir = m_folder;
        platform.resourceDir = BRICKHAVEN_RESOURCES;
        platform.http = transport();
        platform.headless = platform.silent = true;
        engine::start(std::move(platform));
        auto folders = engine::files().searchPaths();
        folders.insert(folders.begin(), engine::files().writableDir());
        engine::files().setSearchPaths(folders);
        engine::launch(*this);
        m_session = std::make_unique<MyNetData>();
        mynetdata = m_session.get();
    }
    void TearDown() override
    {
        m_layer = nullptr;
        for (auto* list : {&build_objects, &building_objects, &building_objects_sub, &strage_objects}) {
            list->clear();
        }
        area_check.clear();
        view_grid_obj.fill({});
        master_data.clear();
        action_data.clear();
        item_objects.clear();
        build_counts.clear();
        shopdata.clear();
        master_reward.clear();
        master_order_mission.clear();
        buildingImageData.clear();
        buildingImageDataMap.clear();
        mynetdata = nullptr;
        m_session.reset();
        engine::stop();
        std::filesystem::remove_all(m_folder);
    }
    void launch() override
    {
        engine::director().createView("test");
        engine::director().setDesignSize(800, 480, engine::Resolution::FixedWidth);
        m_layer = engine::make<engine::Layer>();
        engine::director().run(engine::Scene::with(m_layer));
    }
    void toBackground() override {}
    void toForeground() override {}
    virtual std::shared_ptr<engine::HttpTransport> transport() { return nullptr; }

    void frames(int count)
    {
        for (int i = 0; i < count; ++i) {
            engine::frame(1.0 / 30, false);
        }
    }

    // Rows as JSON: table("master_item", R"([{"item_id": 1}])").
    static void table(const std::string& name, const std::string& rows)
    {
        ASSERT_EQ("", picojson::parse(master_data[name], rows));
    }

    std::int64_t m_millis = 1480561200000; // 2016-12-01 12:00:00 in Japan
    std::int64_t m_random = 0;
    engine::Ref<engine::Layer> m_layer;
    std::unique_ptr<MyNetData> m_session;
    std::string m_folder;
};
