#include "dialogs/game_dialog.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"

#include <algorithm>

namespace {

constexpr int kFactoryLesson = 21;

// A raid without somebody walking in the town sits on the city hall.
bool raidSitsOnIt()
{
    const MyNetData& net = *mynetdata;
    if (net.raid_map != net.map_id || net.active_raid_id <= 0) {
        return false;
    }
    const auto raid = std::find_if(master_raid.begin(), master_raid.end(),
                                   [&](const auto& row) { return row->raid_id == net.active_raid_id; });
    return raid == master_raid.end() || (*raid)->raid_generator_id <= 0;
}

} // namespace

void gameScene::select_cityhall()
{
    if (mynetdata->tutorial_num == kFactoryLesson) {
        return;
    }
    const auto hall = std::find_if(build_objects.begin(), build_objects.end(), [](const auto& object) {
        return searchImageBuildCategory(object->object_id) == SUBCATEGORY_CITYHALL;
    });
    if (hall == build_objects.end()) {
        return;
    }
    if (raidSitsOnIt()) {
        setIndicator(0);
        mynetdata->raid_view_kind = RAID_VIEW_OWN;
        game_cont->raid_count("");
        return;
    }
    for (const auto& object : build_objects) {
        object->moved = object == *hall;
    }
    mydata->list_mode = mydata->sale_return_mode = mydata->scene_mode;
    auto dialog = gameDialog::create(DIALOG_CITYHALL, searchImageBuildName((*hall)->object_id), "");
    dialog->buildObjectID(mynetdata->cityhall_id);
    dialog->set_upgrade((*hall)->grade);
    dialog->showOn(this, Z_CARD);
}
