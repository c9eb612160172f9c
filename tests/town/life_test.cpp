/*
 * Plays the passing of time in a small town: buildings work, get dirty, earn and are harvested. A
 * test puts objects into the shared lists, sets frame_step, the counters and the number a lot will
 * draw, and then calls check_building_data() or taps an icon. What comes of it is read in three
 * places: the object's counters and icon, the player's figures in mynetdata, and the queue of
 * requests to the server. An answer of the server is played by hand, by setting a flag or refusing
 * the head of the queue.
 */
#include "engine/text.h"
#include "net/game.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/city_records.h"
#include "records/effect_records.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "town_test.h"

namespace {

// A building has its turn only at certain frames and is then credited with 30 frames in one go.
// The call at 150 therefore moves the counters by 30, and the one at 151 by nothing.
TEST_F(TownTest, BuildingsWorkWhilePowerSuffices)
{
    struct Case
    {
        const char* name;
        int power, boost, tutorial, work, dirt, boostLeft;
    };
    // A house needs 3, so with a power of 2 work stops, while dirt gathers and the boost still
    // runs down from 40 to 10. A boost doubles the whole turn even if only 10 of its frames are
    // left: work gets 60 and the boost ends at 0, not below. In the tutorial all three counters
    // stand still.
    for (const Case& c :
         {Case{"works", 100, 0, TUTORIAL_MAX, 30, 30, 0}, Case{"no power", 2, 40, TUTORIAL_MAX, 0, 30, 10},
          Case{"boosted", 100, 10, TUTORIAL_MAX, 60, 30, 0}, Case{"tutorial", 100, 40, 5, 0, 0, 40}}) {
        build_objects.clear();
        shown_town.energy_supply = c.power;
        mynetdata->tutorial_num = c.tutorial;
        Build_Object& house = put(HOUSE, 0, 0);
        house.boost_frames = c.boost;
        mydata->frame_step = 150; // its turn
        m_town->check_building_data();
        mydata->frame_step = 151; // not its turn
        m_town->check_building_data();
        EXPECT_EQ(house.work_frames, c.work) << c.name;
        EXPECT_EQ(house.dirt_frames, c.dirt) << c.name;
        EXPECT_EQ(house.boost_frames, c.boostLeft) << c.name;
    }
}

TEST_F(TownTest, WhatIsNearlyReadyIsReadyWhenTheTownShows)
{
    put(PLANT, 8, 0);
    const Build_Object& house = put(HOUSE, 0, 0); // takes ten seconds
    // The house starts from zero, so its ten seconds must be credited before the loop ends. It
    // ends at the first frame at which the town is awake, without a check in that frame.
    for (mydata->frame_step = 110; !mydata->townIsAwake(); ++mydata->frame_step) {
        m_town->check_building_data();
    }
    EXPECT_EQ(house.icon_state, ICON_COIN);
}

TEST_F(TownTest, WhatIsDoneRaisesItsIcon)
{
    Build_Object& house = put(HOUSE, 0, 0);
    Build_Object& factory = put(FACTORY, 4, 0);
    Build_Object& plant = put(PLANT, 8, 0);
    // One frame short of the 300 that the house needs, so the next credit of work decides.
    for (Build_Object* object : {&house, &factory, &plant}) {
        object->work_frames = object->dirt_frames = 299;
    }
    // Products count from 1. The second takes 20 seconds, 600 frames at 30 a second, so at 299 the
    // factory is not even half way.
    factory.production_type = 2; // takes twice as long
    mydata->frame_step = 119;
    m_town->check_building_data();
    EXPECT_EQ(house.icon_state, ICON_COIN);
    EXPECT_TRUE(house.icon_sprite->visible());
    EXPECT_EQ(house.dirt_frames, 0);
    EXPECT_EQ(factory.icon_state, ICON_NONE);
    // A plant has nothing to collect, so full counters raise no icon on it.
    EXPECT_EQ(plant.icon_state, ICON_NONE);

    factory.work_frames = 600;
    m_town->check_building_data();
    EXPECT_EQ(factory.icon_state, ICON_PRODUCT);
    // The production_id of the second product; the first would show 7.
    EXPECT_EQ(factory.product_icon, 8);
}

TEST_F(TownTest, DirtComesByLot)
{
    buildingImageDataMap[HOUSE]->object_clean_probability = {5000};
    // The 30 frames of one turn fill the interval, and the lot is drawn. With a chance of 5000 a
    // draw of 4999 makes dirt and 5000 does not. An interval of 0 turns dirt off, and after ten
    // cleanings no more comes, even at a draw of 0, the luckiest there is.
    for (const auto& [drawn, interval, cleaned, state] : {std::array{4999, 30, 0, int(ICON_DIRTY)},
                                                          {5000, 30, 0, int(ICON_NONE)},
                                                          {0, 0, 0, int(ICON_NONE)},
                                                          {0, 30, 10, int(ICON_NONE)}}) {
        build_objects.clear();
        // The count at the end of the pass is meant for this case alone.
        connection::clearQueues();
        m_random = drawn;
        Build_Object& house = put(HOUSE, 0, 0);
        house.dirt_interval = interval;
        house.clean_count = cleaned;
        mydata->frame_step = 150; // its turn
        m_town->check_building_data();
        EXPECT_EQ(house.icon_state, state) << drawn << " " << interval << " " << cleaned;
        // The comparison gives 1 or 0: one request if dirt has come, none if not.
        EXPECT_EQ(queued("user_build_setclean"), state == ICON_DIRTY);
    }
}

TEST_F(TownTest, SatisfactionIsCappedAndReportedOnce)
{
    // Category and subcategory count from 1 in this table, but from 0 in the limits and in the
    // house's own entry, so this row belongs to the limits at [0][0].
    table("master_satisfaction_subcategory", R"([{"category_id": 1, "subcategory_id": 1}])");
    array_subb = masterRows("master_satisfaction_subcategory");
    category_limit = {};
    subcategory_limit = {};
    subcategory_level = subcategory_level_overflow = {};
    // Three houses give 30. The subcategory lets 25 of them through and the category 22; the 8 cut
    // off count as overflow, and 22 + 8 is the total of 30 expected below.
    subcategory_limit[0][0] = 25;
    category_limit[0][0] = 22;
    for (int i = 0; i < 3; ++i) {
        put(HOUSE, 4 * i, 0);
    }
    mydata->frame_step = 180;
    // Empties one table for a single check and puts it back. The calls have to come before the
    // first report, since they expect a queue without any.
    const auto expectNoneWithout = [this](auto& table) {
        const auto whole = std::exchange(table, {});
        m_town->check_building_data();
        EXPECT_EQ(queued("satisfaction_update"), 0) << "it would tell of nobody";
        table = whole;
    };
    expectNoneWithout(category_limit);
    expectNoneWithout(subcategory_limit);
    expectNoneWithout(array_subb);
    m_town->check_building_data();
    EXPECT_EQ(mynetdata->satisfaction_total, 30) << "what the caps cut off counts as overflow";
    // The sum is the same as in the report already queued, so this check adds nothing.
    m_town->check_building_data();
    EXPECT_EQ(queued("satisfaction_update"), 1);

    put(HOUSE, 0, 8);
    m_town->check_building_data();
    EXPECT_EQ(queued("satisfaction_update"), 1) << "the first is not answered yet";
    // Plays the server's answer. As long as the flag is set a change waits, but it is not lost:
    // the next check after the answer reports the fourth house.
    mynetdata->satisfaction_dirty = false;
    m_town->check_building_data();
    EXPECT_EQ(queued("satisfaction_update"), 2);
    connection::clearQueues();
    game_cont->satisfaction_update(0, "", "", 0);
    // Nothing in town changes between the refusal and the next check, so the refusal alone must be
    // enough to have the sum reported again.
    refuseGameHead();
    m_town->check_building_data();
    EXPECT_EQ(queued("satisfaction_update"), 1) << "a refused one is sent again";
    connection::clearQueues();
    // Now another request stands at the head. Its refusal also takes the report behind it out of
    // the queue, because that one was counted from a state the server did not accept. The next
    // check counts and sends anew.
    game_cont->clean(1, {});
    put(HOUSE, 0, 12);
    m_town->check_building_data();
    EXPECT_EQ(queued("satisfaction_update"), 1);
    refuseGameHead();
    EXPECT_EQ(queued("satisfaction_update"), 0) << "counts what was refused";
    m_town->check_building_data();
    EXPECT_EQ(queued("satisfaction_update"), 1);
}

TEST_F(TownTest, CoinsAreCollectedOnceAndCleaningPays)
{
    mynetdata->bonus_collect = 10;
    Build_Object& house = put(HOUSE, 0, 0);
    // One harvest after a number of cleanings; the result is the coins of this harvest alone. The
    // second tap on the coin must find nothing, or the sum would be doubled.
    const auto collect = [&](int cleanings) {
        mynetdata->coin_pending = 0;
        mynetdata->collect_list = {};
        for (int i = 0; i < cleanings; ++i) {
            house.setTexture_coinIcon(ICON_DIRTY, true);
            tapIcon(house);
        }
        house.work_frames = 300;
        house.setTexture_coinIcon(ICON_COIN, true);
        tapIcon(house);
        tapIcon(house);
        return mynetdata->coin_pending;
    };
    // A house brings 100. The bonus of 10 and another 10 for each cleaning are added, not
    // multiplied: 100 + 10 + 2 × 10 = 130. Twelve cleanings count as ten, 100 + 10 + 100 = 210.
    // The run with 2 comes after the one with 12 and so shows that a harvest sets the count back.
    EXPECT_EQ(collect(0), 110);
    EXPECT_EQ(collect(12), 210) << "ten count";
    EXPECT_EQ(collect(2), 130);
    EXPECT_EQ(house.icon_state, ICON_NONE);
    EXPECT_EQ(house.work_frames, 0);
    EXPECT_EQ(mynetdata->collect_list.records.size(), 1u) << "waits for the end of the stroke";
    EXPECT_TRUE(isSwiping());
}

TEST_F(TownTest, WhatBreaksAfterCollectingIsToldToTheServer)
{
    for (const int odds : {0, 10'000}) {
        // Both chances get the same value, which leaves nothing in between: at 0 the house stays
        // whole, at 10'000 it breaks whatever is drawn.
        buildingImageDataMap[HOUSE]->object_break_probability =
            buildingImageDataMap[HOUSE]->object_break_max_probability = {odds};
        Build_Object& house = put(HOUSE, 0, 0);
        house.setTexture_coinIcon(ICON_COIN, true);
        tapIcon(house);
        EXPECT_EQ(house.icon_state, odds ? ICON_BROKEN : ICON_NONE);
        // The damage travels as text in the record of the harvest itself, not in a request of its
        // own.
        EXPECT_EQ(mynetdata->collect_list.records.back().get("flg_repair").to_str(), odds ? "1" : "0");
        build_objects.clear();
    }
}

TEST_F(TownTest, WithoutStaminaNothingIsCollected)
{
    // The harvest is charged as action 21, at 5 stamina. With 4 the tap changes nothing, and the
    // icon stays so that the coins can still be had. Exactly 5 is enough and leaves 0.
    action_data.push_back(std::make_unique<ACTION_DATA>());
    action_data.back()->action_id = 21;
    action_data.back()->consume_stamina = 5;
    mynetdata->stamina = 4;
    Build_Object& house = put(HOUSE, 0, 0);
    house.setTexture_coinIcon(ICON_COIN, true);
    tapIcon(house);
    EXPECT_EQ(house.icon_state, ICON_COIN);
    EXPECT_EQ(mynetdata->coin_pending, 0);
    EXPECT_EQ(mynetdata->stamina, 4);
    mynetdata->stamina = 5;
    tapIcon(house);
    EXPECT_EQ(mynetdata->coin_pending, 100);
    EXPECT_EQ(mynetdata->stamina, 0);
}

TEST_F(TownTest, DropsAreGivenAndPickedUp)
{
    // The three kinds lie end to end on the scale of the draw: item from 0 to 99, color from 100
    // to 199, cristal from 200 to 299, and beyond that nothing. The rows carry object 0, yet the
    // house, object 10, draws from them.
    table("master_drop_object", R"([{"object_id": 0, "drop_type": "item", "drop_probability": 100},
                                    {"object_id": 0, "drop_type": "color", "drop_probability": 100},
                                    {"object_id": 0, "drop_type": "cristal", "drop_probability": 100}])");
    // Which item it is depends on the same fixed number: 10 lies within the first 50 and gives
    // 101, 60 lies beyond and gives 104.
    table("master_drop_object_item", R"([{"object_id": 0, "item_id": 101, "drop_item_probability": 50},
                                         {"object_id": 0, "item_id": 104, "drop_item_probability": 50}])");
    for (const int item : {1, 101, 104}) {
        item_objects.push_back(std::make_unique<Item_Object>());
        item_objects.back()->item_id = item;
    }
    struct Case
    {
        int drawn, type, bonus = 0;
    };
    // The type is the item expected, with 0 for a crystal and -1 for no drop. A bonus of 100 gives
    // each kind twice the room, so 300, a miss before, now falls between 200 and 399 and brings
    // color, item 1.
    for (const Case& c :
         {Case{10, 101}, Case{60, 104}, Case{150, 1}, Case{250, 0}, Case{300, -1}, Case{300, 1, 100}}) {
        mynetdata->bonus_drop = c.bonus;
        build_objects.clear();
        Build_Object& house = put(HOUSE, 0, 0);
        m_random = c.drawn;
        house.setTexture_coinIcon(ICON_COIN, true);
        // Read before the tap, so the gain is seen whether it is booked at once or at the end of
        // the effect.
        const int crystals = mynetdata->free_cristal, held = c.type > 0 ? searchItemVolume(c.type) : 0;
        tapIcon(house);
        ASSERT_EQ(item_effect_objects.size(), c.type >= 0) << c.drawn;
        if (c.type >= 0) {
            EXPECT_EQ(item_effect_objects[0]->type, c.type);
            // The drop is an effect that takes a number of frames; 80 calls must be enough to end
            // it.
            for (int i = 0; i < 80; ++i) {
                m_town->check_building_data();
            }
            EXPECT_TRUE(item_effect_objects.empty());
            EXPECT_EQ(mynetdata->free_cristal - crystals, c.type == 0);
            // A crystal is no item, so for type 0 this compares 1 with 1 and passes.
            EXPECT_EQ(c.type ? searchItemVolume(c.type) - held : 1, 1);
        }
    }
}

TEST_F(TownTest, CollectAllTakesEverythingInOneRequest)
{
    for (int i = 0; i < 5; ++i) {
        put(i % 2 ? FACTORY : HOUSE, 4 * i, 0).setTexture_coinIcon(i % 2 ? ICON_PRODUCT : ICON_COIN, true);
    }
    for (const auto& object : build_objects) {
        object->production_type = 1;
    }
    // The first factory makes its second product, which brings 60 where the first brings 50. With
    // three houses that makes 410.
    build_objects[1]->production_type = 2;
    // A broken building has nothing to give and must appear neither in the sum nor among the
    // awards.
    put(HOUSE, 0, 8).setTexture_coinIcon(ICON_BROKEN, true);
    EXPECT_TRUE(m_town->get_all_item({}));
    EXPECT_EQ(mynetdata->coin_pending, 3 * 100 + 60 + 50);
    ASSERT_EQ(queued("all_collect"), 1);
    EXPECT_EQ(picoobj[0].price.awards, (std::map<int, int>{{AWARD_COINS, 3}, {AWARD_PRODUCTS, 2}}));
    // The list follows build_objects, so places 1 and 3 are the factories. The endings 20 and 10
    // are the production times of their products in seconds.
    const auto& collected = picoobj[0].members.at("collect_data").get<picojson::array>();
    EXPECT_TRUE(collected[1].get("production_at").to_str().ends_with("20")) << "its second product";
    EXPECT_TRUE(collected[3].get("production_at").to_str().ends_with("10"));
    const int crystals = crystalAll();
    // All icons that could be harvested are gone by now. A call that finds nothing ready says so
    // and must cost no crystals.
    EXPECT_FALSE(m_town->get_all_item({}));
    EXPECT_EQ(crystalAll(), crystals) << "nothing was ready";
}

TEST_F(TownTest, SpecialBuildingsRaiseThePointsOfAnEvent)
{
    table("master_event_sp_object", R"([{"event_id": 6, "sp_object_id": 10, "sp_event_point_rate": 50}])");
    mynetdata->event_id = 6;
    mynetdata->event_point_collect = 2;
    // Event factories count from 1, so number 1 takes the first entry, 10 points. Times
    // event_point_collect that is 20, and the special building adds 50 percent, which makes 30.
    mynetdata->factory_info_b = {10};
    Build_Object& factory = put(FACTORY, 0, 0);
    factory.event_factory_no = 1;
    for (const char* points : {"20", "30"}) {
        factory.setTexture_coinIcon(ICON_EVENT_PRODUCT, true);
        tapIcon(factory);
        ASSERT_EQ(queued("event_collect"), 1);
        EXPECT_EQ(picoobj[0].members.at("event_point").to_str(), points);
        connection::clearQueues();
        // The house is object 10, the special one of the table. Put at the end of the first pass,
        // it counts only in the second.
        put(HOUSE, 8, 0);
    }
}

TEST_F(TownTest, StaminaComesBackPointByPoint)
{
    mynetdata->stamina = 78;
    mynetdata->recovery_stamina_second = 60;
    mynetdata->stamina_recovered_at = mynetdata->server_time = 1000;
    engine::Text* time = m_town->widgets->Text_Stamina_time = m_town->add(engine::make<engine::Text>(""));
    for (int second = 1; second <= 300; ++second) {
        ++mynetdata->server_time;
        m_town->update_stamina();
        // A point takes 60 seconds: 79 at second 60, 80 at second 120. The other 180 seconds must
        // not lift it above 80.
        EXPECT_EQ(mynetdata->stamina, std::min(78 + second / 60, 80));
        // Fifty of the sixty seconds are over, so the clock has to show ten.
        if (second == 50) {
            m_town->check_building_data();
            EXPECT_EQ(time->text(), "00:00:10");
        }
    }
}

TEST_F(TownTest, WorkersComeToSitesThatCanBeWorkedOn)
{
    // Site 4 rests on site 3 of the same area and needs city level 5. Each condition is broken
    // alone while the others hold: the base still closed, the level at 4, the site already open.
    auto site = std::make_shared<MASTER_MISSION>();
    site->mission_id = 2;
    site->mission_city_lv = 5;
    site->step_count = 0;
    site->map_id = 0;
    site->area_id = 1;
    site->site_id = 4;
    site->base_area_id = 1;
    site->base_site_id = 3;
    master_site_mission = {site};
    // The tree stands in town for the mission, tied to it by the number 2.
    put(TREE, 0, 0, kIdClientMade).site_mission_id = 2;
    mynetdata->city_lv = 5;
    const auto open = [](int number) {
        area_check.push_back(std::make_shared<AREA_DATA>(AREA_DATA{0, 1, number}));
    };
    open(1);
    open(2);
    EXPECT_FALSE(m_town->AreaUnlockCheck()) << "the third site of the base is closed";
    open(3);
    EXPECT_TRUE(m_town->AreaUnlockCheck());
    mynetdata->city_lv = 4;
    EXPECT_FALSE(m_town->AreaUnlockCheck());
    mynetdata->city_lv = 5;
    site->status = SITE_OPEN;
    EXPECT_FALSE(m_town->AreaUnlockCheck());
    // The list is shared between tests, so the site must not outlive this one.
    master_site_mission.clear();
}

} // namespace
