/*
 * Rolls one building back to the state saved in a BuildingBefore. The object first returns to the
 * list it belongs to, storage or field, and only then gets its saved data, because the redrawing
 * at the end reads position, direction and icon from that data. A record without an object changes
 * nothing.
 */
#include "town/put_back.h"

#include "engine/sprite.h"
#include "records/before.h"
#include "scene/game_scene.h"
#include "town/objects.h"

namespace {

// Another record may stand for it by now: what leaves the storage is made anew.
void removeStandIns(gameScene& town, const BuildingBefore& before)
{
    const auto standsIn = [&](const std::shared_ptr<Build_Object>& other) {
        // A negative id matches nobody here; such a building is recognised by its pointer alone.
        return other == before.object ||
               (other->instance_id >= 0 && other->instance_id == before.data.instance_id);
    };
    // Backwards, so that an entry leaving the list shifts only those already looked at.
    for (std::size_t i = build_objects.size(); i-- > 0;) {
        if (standsIn(build_objects[i])) {
            town.takeObjectOut(*build_objects[i]);
        }
    }
    std::erase_if(strage_objects, standsIn);
    std::erase_if(tmpstock_objects, standsIn);
}

void showAgain(gameScene& town, Build_Object& object)
{
    moveObject(object, {object.grid_x, object.grid_y});
    turnObject(object, object.direction);
    refreshPicture(town, object);
    object.sprite->setOpacity(255);
    object.sprite->setColor(engine::kWhite);
    object.setTexture_coinIcon(object.icon_state, object.icon_state != ICON_NONE);
}

} // namespace

void putBack(gameScene& town, const BuildingBefore& before)
{
    if (!before.object) {
        return;
    }
    if (before.stored || placeOf(before.object.get()) < 0) {
        removeStandIns(town, before);
        SharedList<Build_Object>& home = before.stored ? strage_objects : build_objects;
        home.push_back(before.object);
        if (!before.stored) {
            addToField(*town.fieldLayer, *before.object);
        }
    }
    Build_Object& object = *before.object;
    // The assignment below overwrites the whole base part, the id included, so the current id is
    // carried across it.
    const int id = object.instance_id; // the server may have given it since
    static_cast<Build_Object_Dummy&>(object) = before.data;
    object.instance_id = id;
    object.moved = false;
    object.dock_mark = object.rebuild_mark = 0; // of a selection that is gone
    if (!before.stored) {
        showAgain(town, object);
    }
}
