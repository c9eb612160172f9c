#include "net_test.h"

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
    stand(5);
    stand(kIdBuilt);
    stand(kIdBuilt);
    stand(kIdBuilt);
    game_cont->user_build_object(0, 1, 0, 1, 0, {{1, 1, 0}, {2, 2, 0}}, true, 1, 3);
    turn();
    answer(error(205));
    EXPECT_EQ(build_objects.size(), 2u) << "the third belongs to the next request";
    EXPECT_EQ(mynetdata->coin, 60);
    shopdata.clear();
    buildingImageDataMap.clear();
    buildingImageData.clear();
}

} // namespace
