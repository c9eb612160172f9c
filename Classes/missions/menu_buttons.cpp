// Which of the raid and order buttons the menu shows.
#include "records/lessons.h"
#include "records/master_data.h"
#include "records/order_records.h"
#include "records/raid_records.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "scene/town_widgets.h"
#include "town/raids.h"

#include <algorithm>
#include <cmath>

namespace {

const std::string kLottery = "master_raid_lottery";

// Some raid of the schedule's current group is for this city.
bool raidsAreOn()
{
    const picojson::value* period = raidPeriod();
    if (!period) {
        return false;
    }
    const int group = columnInt(*period, "raid_group_id");
    const auto& lottery = masterRows(kLottery);
    return std::any_of(lottery.begin(), lottery.end(), [=](const picojson::value& row) {
        return columnInt(row, "raid_group_id") == group &&
               std::any_of(master_raid.begin(), master_raid.end(), [&](const auto& raid) {
                   return raid->raid_id == columnInt(row, "raid_id") &&
                          raid->unlock_level <= mynetdata->city_lv &&
                          mynetdata->city_lv <= raid->unlock_level_limit;
               });
    });
}

// Stands at that place in the row and returns where the next one goes.
float place(engine::Node* button, float x, bool shown)
{
    if (!button) {
        return x;
    }
    button->setVisible(shown);
    button->setPosition(x, std::trunc(button->y()));
    return shown ? std::trunc(x + button->size().width) : x;
}

} // namespace

void gameScene::update_mission_button()
{
    const bool own = tutorialDone() && !isVisit();
    const auto& orders = mynetdata->user_order_mission;
    float x = 0;
    if (widgets->Button_Event) {
        x = std::trunc(widgets->Button_Event->x()) +
            (widgets->Button_Event->visible() ? std::trunc(widgets->Button_Event->size().width) : 0);
    }
    x = place(widgets->Button_Raid, x, own && raidsAreOn());
    place(widgets->Button_Order, x, own && orders && orders->isOrderMissionEventEnable());
}
