/*
 * Gives tests a real scene with a small catalogue of five objects. SetUp() puts the shared state
 * in order, then creates the connection and the scene. The helpers put objects, turn field points
 * into screen points, tap icons and count requests. Much of this state is global, so TearDown()
 * takes back what a test leaves there.
 */
#pragma once

#include "engine/sprite.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/effect_records.h"
#include "records/people_object.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "tests/records/records_test.h"

// A town without menus and loading, in play, after the tutorial. Its catalogue is made by the test.
class TownTest : public RecordsTest
{
protected:
    enum Id { ROAD = 1, HOUSE = 10, FACTORY = 20, PLANT = 30, TREE = 40 };

    void SetUp() override
    {
        RecordsTest::SetUp();
        mydata->reset();
        mydata->frame_step = 120;
        mynetdata->tutorial_num = TUTORIAL_MAX;
        mynetdata->popup_check = START_MODE_MAX;
        shown_town.energy_supply = 100;
        shown_town.town_is_whole = true;
        game_cont = new connection(1);
        m_town = engine::make<gameScene>();
        // Nothing is loaded here, so the layer that takes the objects' nodes is made by hand
        // before the first object is put.
        m_town->fieldLayer = m_town->add(
            engine::make<engine::ColorLayer>(engine::kWhite, engine::Size{kFieldSize, kFieldSize}));
        m_layer->add(m_town);

        entry(ROAD, BUILD_ROAD, 1, 11, 5);
        BuildingImageData& house = entry(HOUSE, BUILD_BUILDING, 2, 0, 0);
        house.object_collection_coin = {100};
        // In frames: 300 are ten seconds. The factory's production_time is in seconds.
        house.collection_time = {300};
        house.object_satisfaction_pt = {10};
        house.object_consume_energy = {3};
        BuildingImageData& factory = entry(FACTORY, BUILD_BUILDING, 2, 30, 2);
        // Two products, chosen by a production_type of 1 or 2. The second has id 8, brings 60 and
        // takes 20 seconds.
        factory.production_id = {{{7}, {8}}};
        factory.production_volume = {{{50}, {60}}};
        factory.production_time = {{{10}, {20}}};
        factory.production_quantity = {{{2}, {3}}};
        entry(PLANT, BUILD_BUILDING, 2, 9, 1).object_supply_energy = {40};
        entry(TREE, BUILD_OTHER, 1, 8, 4);
    }
    void TearDown() override
    {
        m_town = nullptr;
        connection::clearQueues();
        // The global is null before the connection is deleted, so nobody can reach a dead one
        // through it.
        delete std::exchange(game_cont, nullptr);
        item_effect_objects.clear();
        people_objects.clear();
        RecordsTest::TearDown();
    }

    static BuildingImageData& entry(int id, int type, int size, int subcategory, int category)
    {
        // The list owns the entry through a pointer, so the plain pointer in the map stays good
        // when the list grows.
        auto& object = *buildingImageData.emplace_back(std::make_unique<BuildingImageData>(id, 1));
        object.build_type = type;
        object.object_w = object.object_h = size;
        object.subcategory = subcategory;
        object.category = category;
        object.image_dir = "res/build/";
        object.image_name = "build_" + std::to_string(id);
        buildingImageDataMap[id] = &object;
        return object;
    }
    // Objects share the id 500 unless the test gives another. The reference lasts only as long as
    // a list holds the object, so not beyond build_objects.clear().
    Build_Object& put(int object_id, int x, int y, int instance_id = 500)
    {
        return m_town->set_buildObject_init(instance_id, object_id, x, y, 0, 1, 1);
    }
    // Where a point of the field is on the screen.
    static engine::Vec2 onScreen(engine::Vec2 fieldPosition)
    {
        // The zoom works around (400, 240): the point is first taken relative to the camera, then
        // scaled, then moved there.
        return (fieldPosition - kFieldOffset + engine::Vec2{mydata->camera_x, mydata->camera_y}) *
                   mydata->zoom +
               engine::Vec2{400, 240};
    }
    // What the finger does on a status icon.
    void tapIcon(Build_Object& object)
    {
        const engine::Vec2 point = onScreen(object.icon_sprite->position());
        // Start and present place are the same, so the finger has not dragged the map.
        mydata->camera_start_x = mydata->camera_x;
        mydata->camera_start_y = mydata->camera_y;
        m_town->select_itemObject(int(point.x), int(point.y));
    }
    static int queued(const std::string& api)
    {
        // Compares the api member of each waiting request; the count is 0 again after
        // clearQueues().
        return int(std::ranges::count(picoobj, api, &QueuedRequest::api));
    }

    engine::Ref<gameScene> m_town;
};
