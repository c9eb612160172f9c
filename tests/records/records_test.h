/*
 * Gives the record tests a fresh session and a clock they control. SetUp creates a MyNetData and
 * points the global mynetdata at it; TearDown empties the global lists and tables below, so that
 * their rows don't reach the next test in the same process. A test that fills a further global
 * list has to see to its clearing, too.
 */
#pragma once

#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/order_records.h"
#include "records/player_records.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "tests/engine/engine_test.h"

#include <memory>
#include <string>

// A session without a game: empty lists and tables, and a clock that only the test moves.
class RecordsTest : public EngineTest
{
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        m_session = std::make_unique<MyNetData>();
        mynetdata = m_session.get();
    }
    void TearDown() override
    {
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
        // Reset before the session is destroyed, so that the global doesn't point at freed memory.
        mynetdata = nullptr;
        m_session.reset();
        EngineTest::TearDown();
    }
    engine::Platform platform() override
    {
        engine::Platform platform = EngineTest::platform();
        // Reads the member at each call, so a test moves time by changing m_millis.
        platform.nowMillis = [this] { return m_millis; };
        platform.random = [this] { return m_random; };
        return platform;
    }

    // Rows as JSON: table("master_item", R"([{"item_id": 1}])").
    static void table(const std::string& name, const std::string& rows)
    {
        // parse returns its error text, empty on success. A failed ASSERT_EQ leaves just table(),
        // not the test that called it.
        ASSERT_EQ("", picojson::parse(master_data[name], rows));
    }

    std::int64_t m_millis = 1480561200000; // 2016-12-01 12:00:00 in Japan
    std::int64_t m_random = 0;
    std::unique_ptr<MyNetData> m_session;
};
