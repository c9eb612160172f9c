// Buildings and the city hall rise: by one level, or by a rebuild right to the top.
#include "editor/upgrades.h"

#include "editor/combining.h"
#include "editor/edit.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/player_state.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "town/harvest.h"
#include "town/objects.h"

namespace {

// Collecting and cleaning begin anew.
void raise(gameScene& town, Build_Object& object, int grade)
{
    // The grade is set before the picture is refreshed, which is drawn from the object.
    object.grade = grade;
    refreshPicture(town, object);
    object.work_frames = 0;
    endCleaning(object);
    // The effect is only made invisible, not removed, so the sprite stays with the object for
    // later use.
    if (object.effect_sprite) {
        object.effect_sprite->setOpacity(0);
    }
}

} // namespace

// The price is tested before the level, so a building at the top that the player couldn't pay for
// reports the missing money. Without a selection the answer is UPGRADE_POSSIBLE, and build_upgrade
// is what then refuses.
int gameScene::isbuild_upgrade()
{
    const Build_Object* object = selectedObject();
    if (!object) {
        return UPGRADE_POSSIBLE;
    }
    const int id = object->object_id, cost = searchImageUpgradeCost(id, object->grade);
    if (searchImageUpgradeType(id) == CURRENCY_COIN) {
        if (mynetdata->coin < cost) {
            return UPGRADE_NO_COINS;
        }
    } else if (crystalAll() < cost) {
        return UPGRADE_UNPAID;
    }
    return object->grade >= searchImageUpgradeMax(id) ? UPGRADE_AT_TOP : UPGRADE_POSSIBLE;
}

// With peek, id and grade are filled with the present state but the result is false, as nothing
// rose. Without a selection the result is false too and both stay unwritten.
bool gameScene::build_upgrade(int* id, int* grade, bool peek)
{
    Build_Object* object = selectedObject();
    if (!object) {
        return false;
    }
    if (!peek) {
        raise(*this, *object, object->grade + 1);
    }
    *id = object->instance_id;
    *grade = object->grade;
    return !peek;
}

// Goes from any grade straight to the maximum: grade 2 with a maximum of 5 becomes 5 in one step.
bool gameScene::build_upgrade_ex(int* id, int* grade)
{
    Build_Object* object = rebuildable(*this);
    if (!object) {
        return false;
    }
    raise(*this, *object, searchImageUpgradeMax(object->object_id));
    *id = object->instance_id;
    *grade = object->grade;
    return true;
}

int gameScene::isbuild_central_upgrade(int index)
{
    const Build_Object* hall = objectAt(index);
    if (hall && mynetdata->cityhall_point <
                    searchImageCityhallExp(shown_town.cityHallInUse().cityhall_id, hall->grade)) {
        return UPGRADE_UNPAID;
    }
    // A missing hall is reported as being at the top, so no rise is offered for it.
    return !hall || hall->grade >= searchImageUpgradeMax(hall->object_id) ? UPGRADE_AT_TOP : UPGRADE_POSSIBLE;
}

void gameScene::build_central_upgrade(int* id, int* grade, int index)
{
    if (Build_Object* hall = objectAt(index)) {
        ++hall->grade;
        // Unlike raise, this leaves work frames and cleaning alone. The id handed back is the
        // player's city hall id, not that of the placed object, and the new level is also entered
        // in the town's own record.
        refreshPicture(*this, *hall);
        *id = shown_town.user_city_hall_id;
        *grade = hall->grade;
        shown_town.setCityHallLevel(*id, *grade);
    }
}
