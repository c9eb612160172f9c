// A new event of orders is noticed, and begins with a cart that comes to the city hall.
#include "engine/settings.h"
#include "missions/city_show.h"
#include "net/connection.h"
#include "records/master_data.h"
#include "records/mission_modes.h"
#include "records/order_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"

#include <algorithm>

namespace {

constexpr const char* kRequest = "order/mission/get";

} // namespace

// After each tap that the town has answered.
void gameScene::checkOrderStart()
{
    if (!mayBegin(*this) || isQueued(kRequest)) {
        return;
    }
    const auto& events = getMasterOrderMissionEvent();
    const auto running = std::ranges::find_if(events, [](const picojson::value& row) {
        return check_difftime(columnText(row, "start_at"), columnText(row, "end_at")) >= 0;
    });
    if (running == events.end()) {
        return;
    }
    const bool named = running->contains("order_mission_event_id"); // else the server is asked each time
    const int id = columnInt(*running, "order_mission_event_id");
    if (!named || (isOrderMissionUnlockedLevel(id, mynetdata->city_lv) &&
                   engine::settings().getInt("order_event_last_id", -1) != id)) {
        game_cont->order_mission_get();
        mydata->order_start_state = ORDER_START_ASKED;
    }
}

void gameScene::update_order()
{
    playShow(*this, {.page = MISSION_ORDER_OUTBREAK,
                     .actor = "city_rm_product_1",
                     .animation = "city_rm_def_in",
                     .banner = "raid_m_start_00"});
}
