#include "dialogs/game_dialog.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/lessons.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"
#include "town/edit.h"
#include "town/objects.h"
#include "town/raid_characters.h"

void gameScene::select_cityhall()
{
    if (lesson().waits == FOR_PRODUCT_CARD) {
        return;
    }
    Build_Object* hall = cityHall();
    if (!hall) {
        return;
    }
    // A raid without somebody walking in the town sits on it.
    if (const MASTER_RAID* raid = raidInTown(*this); raid && raid->raid_generator_id <= 0) {
        askForRaid(*this);
        return;
    }
    selectOnly(*hall);
    auto dialog = gameDialog::create(DIALOG_CITYHALL, searchImageBuildName(hall->object_id), "");
    dialog->buildObjectID(shown_town.cityHallInUse().cityhall_id);
    dialog->set_upgrade(hall->grade);
    dialog->showOn(this, Z_CARD);
}
