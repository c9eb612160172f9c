/*
 * Answers queued requests with errors and late replies and checks what the client takes back.
 * Requests go into the queue through game_cont, turn() lets them out, and an error or a reply is
 * fed in as the answer. What a refused request has placed or paid must be undone exactly once,
 * while whatever belongs to requests still waiting has to stay as it is.
 */
#include "net_test.h"
#include "records/actions.h"
#include "records/award_records.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/shop_records.h"

namespace {

TEST_F(NetTest, ARefusedPlacementLeavesTheTownAndIsPaidBack)
{
    buildingImageData.push_back(std::make_unique<BuildingImageData>(11, 1));
    buildingImageDataMap[11] = buildingImageData.back().get();
    buildingImageData.back()->build_cost = 30;
    shopdata.push_back(std::make_unique<ShopData>());
    shopdata.back()->object_id = 11;
    shopdata.back()->shop_type = "coin";
    const auto stand = [](int id) {
        build_objects.push_back(
            std::make_shared<Build_Object>(id, 11, 0, 0, 0, 0, 1, 1, kGhostTag, BUILD_BUILDING, 0, 1, 1));
    };
    // One building has its id and three still wait for theirs. The request below names two places,
    // so the refusal may remove only the first two of the waiting ones.
    stand(5);
    stand(kIdBuilt);
    stand(kIdBuilt);
    stand(kIdBuilt);
    game_cont->user_build_object(0, 1, 0, 1, 0, {{1, 1, 0}, {2, 2, 0}}, true, 1, 3, {.coins = 60});
    turn();
    answer(error(205));
    EXPECT_EQ(build_objects.size(), 2u) << "the third belongs to the next request";
    // No price was taken beforehand, so the 60 coins paid back are the whole balance.
    EXPECT_EQ(mynetdata->coin, 60);
    shopdata.clear();
    // The map points at objects that buildingImageData owns, so it is emptied first.
    buildingImageDataMap.clear();
    buildingImageData.clear();
}

TEST_F(NetTest, ARefusalTurnsThePriceRound)
{
    item_objects.clear(); // another test leaves some
    item_objects.push_back(std::make_unique<Item_Object>());
    item_objects.back()->item_id = 105;
    mynetdata->coin = 1000;
    mynetdata->cristal = 10;
    mynetdata->free_cristal = 2;
    mynetdata->citymedal = 50;
    mynetdata->stamina = 20;
    master_award.awards.clear();
    master_award.awards.push_back(std::make_unique<StMasterAward>());
    master_award.awards.back()->award_id = AWARD_CLEANED;
    // Negative amounts are gains: taking this price hands out two of item 105, and the refusal has
    // to collect them again while it returns the coins, crystals and stamina.
    const Price price{.coins = 60,
                      .crystals = 3,
                      .recycle_points = -7,
                      .stamina = 5,
                      .items = {{105, -2}},
                      .awards = {{AWARD_CLEANED, 1}}};
    ASSERT_EQ(shortOf(price), Short::Nothing);
    take(price);
    EXPECT_EQ(mynetdata->coin, 940);
    EXPECT_EQ(searchItemVolume(105), 2);
    game_cont->clean(1, price);
    turn();
    answer(error(205));
    EXPECT_EQ(master_award.awards.back()->award_step, 0);
    EXPECT_EQ(queued(), "");
    EXPECT_EQ(mynetdata->coin, 1000);
    EXPECT_EQ(crystalAll(), 12);
    EXPECT_EQ(mynetdata->citymedal, 50);
    EXPECT_EQ(mynetdata->stamina, 20);
    EXPECT_EQ(searchItemVolume(105), 0);
    item_objects.clear();
    master_award.awards.clear();
}

TEST_F(NetTest, TheServersStaminaLeavesOutWhatStillWaits)
{
    const std::string stamina =
        R"("user_stamina":{"user_stamina":20,"recovery_stamina_second":60,"recovery_stamina_second_next":60},)";
    mynetdata->stamina = 20;
    game_cont->clean(2, {});
    take({.stamina = 5});
    game_cont->clean(1, {.stamina = 5});
    turn();
    // The server says 20, but the second cleaning still waits with its 5, so 15 remain. Its
    // refusal brings these back to make 20; paid back twice they would make 25.
    answer(reply("{}", stamina));
    EXPECT_EQ(mynetdata->stamina, 15);
    turn();
    answer(error(205));
    EXPECT_EQ(mynetdata->stamina, 20) << "not twice";
}

TEST_F(NetTest, WhatManyRequestsMeetIsToldOnce)
{
    for (const int code : {20000, 205}) {
        for (int building = 1; building <= 5; ++building) {
            game_cont->user_build_repair(building, {});
        }
        // Every POST is refused, so all five repairs fail with the same code and still share one
        // dialog.
        m_http->respond = [&](const engine::HttpRequest& request) {
            return request.method == engine::HttpRequest::Post ? m_http->json(error(code))
                                                               : engine::HttpResponse{};
        };
        turn(20);
        EXPECT_EQ(queued(), "");
        EXPECT_EQ(dialogs(*m_town).size(), 1u) << code;
    }
}

TEST_F(NetTest, ARefusedWordIsNotSentAgain)
{
    game_cont->profile_comment("?");
    turn();
    // After this code OK drops the comment from the queue; after code 1 below it stays there.
    answer(error(10002));
    const auto shown = dialogs(*m_town);
    ASSERT_EQ(shown.size(), 1u);
    shown[0]->button_dialog_ok_Action();
    EXPECT_EQ(queued(), "");

    game_cont->profile_comment("!");
    turn();
    answer(error(1));
    dialogs(*m_town).at(0)->button_dialog_ok_Action();
    EXPECT_EQ(queued(), "profile_comment") << "another error leaves it";
}

} // namespace
