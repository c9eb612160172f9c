#include "net/connection.h"

#include "net/requests.h"
#include "net/town_changes.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/combine_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"
#include "town/before.h"
#include "town/edit.h"

#include <algorithm>

// Building, moving and combining.

namespace {
constexpr int kCombineEffect = 12;
constexpr int kCombineFrames = 30;

// The object at whose place the search for room begins.
const Build_Object_Dummy* combineReference()
{
    if (const Build_Object* object = objectInHand()) {
        return object;
    }
    const int chain = mynetdata->docking_value;
    const bool found = chain >= 0 && chain < static_cast<int>(combine_data.size());
    return found && !combine_data[chain].objects.empty() ? &combine_data[chain].objects.front() : nullptr;
}

// Takes the object that is being placed out of the storage. 0 = it is not there any more.
int takeStoredMaterial(Price& price)
{
    const int code = mydata->placing_code; // id, colour and grade as its digits
    const auto stored =
        std::find_if(strage_objects.begin(), strage_objects.end(), [code](const auto& object) {
            return object->object_id == code / 100 && object->color == code / 10 % 10 &&
                   object->grade == code % 10;
        });
    if (stored == strage_objects.end()) {
        return 0;
    }
    const int id = (*stored)->instance_id;
    price.changes.push_back(asItStands(**stored));
    strage_objects.erase(stored);
    return id;
}
} // namespace

void connection::user_build_object(int map_id, int guard, int, int design_id, int direction,
                                   const std::vector<BuildLocation>& locations, bool energy, int shop_type,
                                   int shop_display_id, const Price& price, bool in_front)
{
    if (guard < 0) {
        return;
    }
    picojson::array places;
    for (const BuildLocation& place : locations) {
        places.push_back(record({{"x", place.x}, {"y", place.y}, {"object_direction", place.direction}}));
    }
    const Members request = {{"map_id", map_id},
                             {"object_shop_display_id", shop_display_id},
                             {"object_design_id", design_id},
                             {"object_direction", direction},
                             {"locations", picojson::value(std::move(places))},
                             {"flg_energy", energy},
                             {"shop_type", shop_type}};
    const auto queue = in_front ? queueGameRequestInFront : queueGameRequest;
    queue("user_build_object2", request, price);
}

void connection::user_build_design2(int map_id, const std::vector<const Build_Object*>& objects,
                                    bool no_award)
{
    if (objects.empty()) {
        return;
    }
    picojson::array moved;
    Price price;
    for (const Build_Object* object : objects) {
        price.changes.push_back(asItStood(*object));
        moved.push_back(record({{"user_object_id", object->instance_id},
                                {"object_direction", object->direction},
                                {"object_x", object->grid_x},
                                {"object_y", object->grid_y},
                                {"flg_energy", object->build_type != BUILD_ROAD}}));
    }
    if (!no_award) {
        price.awards = {{AWARD_MOVED, int(objects.size())}};
    }
    queueGameRequest("user_build_design2",
                     {{"map_id", map_id}, {"layout_object_data", picojson::value(std::move(moved))}}, price);
}

void connection::user_build_combine(Price price)
{
    MyNetData& net = *mynetdata;
    gameScene* town = gameScene::sharedGameScene();
    const Build_Object_Dummy* reference = combineReference();
    const int recipe = net.combine_value;
    if (!town || !reference || recipe < 0 || recipe >= static_cast<int>(master_combine_data.size())) {
        return;
    }
    int x = reference->grid_x;
    int y = reference->grid_y;
    const int result = master_combine_data[recipe]->result_object_id;
    const int width = static_cast<int>(searchImageGridSize(result).width);

    town->removeBuildObjects();
    net.combine_flag = true; // the materials are not in the way
    const bool found = town->build_Combine_check(result, width, x, y);
    net.combine_flag = false;
    if (!found) {
        giveBack(price);
        mydata->no_free_cell = true;
        town->check_build_cancel();
        return;
    }

    const bool bought = mydata->scene_mode == SCENE_BUILD_PLACE;
    const int hand = bought ? building_objects.back()->object_id : 0;
    std::vector<int> materials;
    std::vector<std::size_t> used;
    for (std::size_t i = 0; i < build_objects.size(); ++i) {
        if (build_objects[i]->dock_mark > 0) {
            materials.push_back(build_objects[i]->instance_id);
            price.changes.push_back(asItStands(*build_objects[i]));
            used.push_back(i);
        }
    }
    town->checkbuild_docking_clear();
    combine_data.clear();
    for (auto i = used.rbegin(); i != used.rend(); ++i) {
        const Build_Object& object = *build_objects[*i];
        town->setEffectSingle(kCombineEffect, object.grid_x, object.grid_y, 0, 0, object.grid_w);
        town->takeObjectOut(*i);
    }
    for (std::size_t i = building_objects.size(); i-- > 0;) {
        leaveField(*building_objects[i]);
    }
    building_objects.clear();
    if (mydata->scene_mode == SCENE_STORAGE_PLACE) {
        if (const int stored = takeStoredMaterial(price)) {
            materials.push_back(stored);
        }
    }

    queueGameRequest("user_build_combine",
                     {{"object_combine_id", master_combine_data[recipe]->object_combine_id},
                      {"map_id", shown_town.map_id},
                      {"object_direction", 0},
                      {"object_x", x},
                      {"object_y", y},
                      {"user_object_ids", numbers(materials)},
                      bought ? Member("object_shop_display_id", searchShopDisplayID(hand)) : kAbsent},
                     price);
    net.combine_a = x;
    net.combine_b = y;
    net.combine_c = width;
    net.combine_d = result;
    net.combine_timer = kCombineFrames;
    town->build_view_adjust(x, y);
}
