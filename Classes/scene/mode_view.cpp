/*
 * Decides, frame by frame, what of the town is visible, blinks or moves in the current scene mode.
 * showMode handles buttons, icons, blinking and tiles, then moves the effects and, except in the
 * modes that place or hold something, passes on to showCitizens. That function does its showing
 * and hiding once per mode change, which it tracks in mynetdata. animateBuildings is a separate
 * pass for building pictures and sparkles. Blinking and animation both take their timing from
 * mydata->frame_step.
 */
#include "engine/animation.h"
#include "engine/text.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/effect_records.h"
#include "records/event_records.h"
#include "records/people_object.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "scene/steps.h"

#include <algorithm>
#include <array>
#include <cmath>

// What each scene mode shows of the town.

namespace {

void blink(Build_Object& object)
{
    // The opacity swings between 28 and 228, starting at 228 for step 0. A full swing takes 2π *
    // 5, or about 31 steps.
    object.sprite->setOpacity(int(std::cos(mydata->frame_step / 5.0) * 100.0 + 128.0));
}

void blinkSelected()
{
    for (const auto& object : build_objects) {
        if (object->moved) {
            blink(*object);
        }
    }
}

// The object being placed is the last one in building_objects. The list may be empty, and back()
// must not be called then.
void blinkPending()
{
    if (!building_objects.empty()) {
        blink(*building_objects.back());
    }
}

// Balloons are children found by name; a carrier may have none, or only some of them.
void showBalloons(const engine::Node* carrier, bool visible)
{
    if (!carrier || carrier->children().empty()) {
        return;
    }
    for (const char* name : {"help", "raid_help", "raid_scout"}) {
        if (engine::Node* balloon = carrier->child(name)) {
            balloon->setVisible(visible);
        }
    }
}

void hideTexts(const OwnedList<effect_Object>& pool)
{
    for (const auto& effect : pool) {
        effect->sprite->setVisible(false);
        for (const auto& label : effect->labels) {
            label->setVisible(false);
        }
    }
}

void hideSprites(const OwnedList<effect_Object>& pool)
{
    for (const auto& effect : pool) {
        effect->sprite->setVisible(false);
    }
}

// Objects whose state is ICON_NONE are passed over, so their icon sprite keeps whatever visibility
// it had.
void showStatusIcons(bool visible)
{
    for (const auto& object : build_objects) {
        if (object->icon_state != ICON_NONE && object->icon_sprite) {
            object->icon_sprite->setVisible(visible);
        }
    }
}

// Objects that sparkle for the running event.
class EventObjects
{
public:
    // Collects the ids once, so that has() need not go through the event table for each building.
    // Before the town has settled the list stays empty and nothing is highlighted. Rows beyond the
    // 20 that fit are ignored.
    EventObjects()
    {
        if (!mydata->townHasSettled()) {
            return;
        }
        for (const EVENT_DATA& row : master_event_sp_object) {
            if (row.event_id == mynetdata->event_id && m_count < m_ids.size()) {
                m_ids[m_count++] = row.sp_object_id;
            }
        }
    }
    bool has(int object_id) const
    {
        // Searches only the filled part; the unused entries are 0 and would otherwise match an
        // object id of 0.
        return std::find(m_ids.begin(), m_ids.begin() + m_count, object_id) != m_ids.begin() + m_count;
    }

private:
    std::array<int, 20> m_ids{};
    std::size_t m_count = 0;
};

// The highlight has a say only while dock_mark is 0. The factory effect comes on top of either of
// the other two.
void sparkle(Build_Object& object, bool highlight)
{
    if (object.dock_mark == 0) {
        object.updateEffect(true, highlight);
    } else {
        object.updateCombineEffect(true);
    }
    if (object.rebuild_mark > 0) {
        object.updateFactoryEffect(true);
    }
}

void animatePicture(Build_Object& object)
{
    if (object.anim_pattern == 0) {
        return;
    }
    // With the grid showing, the picture is set with fixed values and so stands still.
    if (mydata->grid_visible) {
        Build_Object::_setTextureAnime(object.sprite, 0, 0);
    } else {
        // Here frames is how many steps one picture lasts: with 10, steps 20 to 29 all pass 2. The
        // max keeps a count of 0 from dividing by zero.
        const int frames = searchImageAnmFrame(object.object_id, object.grade);
        object.setTextureAnime(mydata->frame_step / std::max(frames, 1));
    }
}

void showTiles(gameScene& town)
{
    // Code that changes grid_visible or a tile's moved mark has to clear overlay_synced, or the
    // tiles keep their old visibility.
    if (town.overlay_synced) {
        return;
    }
    for (const auto& tile : view_grid_objects) {
        tile->sprite->setVisible(mydata->grid_visible && tile->moved);
    }
    town.overlay_synced = true;
}

void showCitizens(gameScene& town)
{
    const SceneMode mode = mydata->scene_mode;
    // Only modes that reach this function are remembered. Going from play to a mode that showMode
    // keeps away from here and straight back is not seen as a change, unless mode_entry_done is
    // cleared elsewhere.
    if (mynetdata->last_mode != mode) {
        mynetdata->last_mode = mode;
        mynetdata->mode_entry_done = false;
    }
    const bool play = mode == SCENE_PLAY;
    // Stands before the return below because citizens walk on every frame of play, not just the
    // first.
    if (play) {
        town.moveCharacter();
    }
    if (mynetdata->mode_entry_done) {
        return;
    }
    mynetdata->mode_entry_done = true;
    showCitizensAndBalloons(play);
    if (!play) {
        // Design mode keeps the effect sprites; the point texts go in every mode but play.
        if (mode != SCENE_DESIGN) {
            hideSprites(effect_Objects);
            hideSprites(effect_Objects2);
        }
        hidePointTexts();
    }
}

} // namespace

void showMode(gameScene& town)
{
    const SceneMode mode = mydata->scene_mode;
    showButtons(town);
    showStatusIcons(mode == SCENE_PLAY);
    bool citizens = true; // this mode deals with them
    switch (mode) {
    case SCENE_DESIGN_SELECTED:
        blinkSelected();
        citizens = false;
        break;
    case SCENE_STORAGE_PLACE:
    case SCENE_STOCK_PLACE:
        blinkPending();
        citizens = false;
        break;
    case SCENE_BUILD_PLACE:
        if (mydata->place_kind == PLACE_OBJECT) {
            blinkPending();
        }
        citizens = false;
        break;
    case SCENE_STORAGE_ROAD:
    case SCENE_SITE_EFFECT:
        citizens = false;
        break;
    // Design mode blinks its selection and then shares the tiles with the remaining modes.
    case SCENE_DESIGN:
        blinkSelected();
        [[fallthrough]];
    default:
        showTiles(town);
        break;
    }
    town.moveEffect();
    if (citizens) {
        showCitizens(town);
    }
}

void showCitizensAndBalloons(bool visible)
{
    for (const auto& citizen : people_objects) {
        if (citizen->player) {
            citizen->player->setVisible(visible);
        }
        showBalloons(citizen->node, visible);
    }
    for (const auto& object : build_objects) {
        showBalloons(object->sprite, visible);
    }
}

void hidePointTexts()
{
    hideTexts(effect_Objects_c);
    hideTexts(effect_Objects_stamina_recover);
}

// Each building has its turn every other frame; what is in hand has it always.
void animateBuildings()
{
    const bool grid = mydata->grid_visible;
    const EventObjects eventObjects;
    // Even steps take indices 0, 2, 4 and odd steps 1, 3, 5. Pictures are chosen from frame_step
    // itself, so the skipped turns do not slow the animation down.
    for (std::size_t i = std::size_t(mydata->frame_step % 2); i < build_objects.size(); i += 2) {
        Build_Object& object = *build_objects[i];
        if (mydata->scene_mode == SCENE_PLAY) {
            animatePicture(object);
        }
        if (grid) {
            object.updateEffect(false, false);
            object.updateCombineEffect(false);
            object.updateFactoryEffect(false);
        } else {
            sparkle(object, eventObjects.has(object.object_id));
        }
    }
    for (const auto& object : building_objects) {
        if (grid) {
            object->updateCombineEffect(false);
            object->updateFactoryEffect(false);
        } else {
            sparkle(*object, false);
        }
    }
}
