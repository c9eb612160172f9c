/*
 * Opens the city hall, unless a lesson waits for a product card or the town has no hall. A raid
 * without a generator comes first and is asked about instead of selecting the hall.
 */
#include "editor/edit.h"
#include "editor/taps.h"
#include "records/build_object.h"
#include "records/lessons.h"
#include "records/raid_records.h"
#include "scene/game_scene.h"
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
    showCityHall(*this, *hall);
}
