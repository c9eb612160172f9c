/*
 * Takes down what the game holds, to different depths. takeOffField() removes nodes from the
 * screen and leaves the records alone. forgetTown() empties the field and the records but keeps
 * scene and session. clearGameData(true) ends these as well, while clearGameData(false) clears the
 * field and sets the events back to waiting.
 */
#include "engine/animation.h"
#include "engine/director.h"
#include "game/steps.h"
#include "net/connection.h"
#include "records/award_records.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/combine_records.h"
#include "records/effect_records.h"
#include "records/event_records.h"
#include "records/mission_records.h"
#include "records/people_object.h"
#include "records/player_records.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/loading_screen.h"
#include "scene/town_widgets.h"
#include "town/town_changes.h"

void takeOffField(const Town& town)
{
    for (const auto& object : town.objects) {
        leaveField(*object);
    }
    for (const auto& citizen : town.people) {
        if (citizen->node) {
            citizen->node->removeFromParent();
        }
    }
}

namespace {

template <class... Lists> void clearLists(Lists&... lists)
{
    (deleteVector(&lists), ...);
}

void clearObjects(SharedList<Build_Object>& objects)
{
    for (const auto& object : objects) {
        leaveField(*object);
    }
    deleteVector(&objects);
}

// What stands on the field, and what the player keeps beside it.
void clearTown()
{
    // Must precede the reset, after which the objects and citizens could no longer be reached to
    // remove their nodes.
    takeOffField(shown_town);
    shown_town = {};
    clearObjects(view_grid_objects);
    clearObjects(building_objects);
    clearObjects(building_objects_sub);
    clearLists(strage_objects, tmpstock_objects);
    // The raids stay in the list when just the field is cleared, so each has to let go of its
    // character there.
    for (const auto& raid : master_raid) {
        raid->field_character_id = -1;
    }
}

void clearRecords()
{
    clearLists(effect_Objects, effect_Objects_s, effect_Objects_c, effect_Objects_croud, effect_Objects2,
               effect_Objects_stamina_recover, item_effect_objects);
    clearLists(master_mission, master_raid, master_friend, master_ng_word, master_combine_data,
               master_award.awards, master_award.conditions, master_award.condition_names,
               master_award.rewards, shopdata, recommend_shop_list, action_data, storage_lv);
    clearLists(event_data, mevent_character, mevent_color_probability, mevent_factory_grade, mevent_manual,
               mevent_object_grade, mevent_production, mevent_ranking_bonus, mevent_layout, mevent_reward,
               event_products);
    buildingImageDataMap.clear();
    clearLists(buildingImageData, productionImagedata);
    // A town put aside during a visit is dropped too.
    kept_town.reset();
    shown_town = {};
    clearLists(lvup_object_list, present_list, build_counts);
    all_harvest = {};
    unlock_product_id.clear();
    unlock_build_id.clear();
    lvup_mission_list.clear();
}

void endSession()
{
    if (game_cont) {
        connection::json_clear();
        connection::clearQueues();
        // The pointer is null before the destructor runs, so code that tests it meanwhile does not
        // find a half-destroyed object, and a second call does nothing.
        delete std::exchange(game_cont, nullptr);
    }
    if (mynetdata) {
        mynetdata->clear();
        delete std::exchange(mynetdata, nullptr);
    }
}

// Nothing but the scene itself remains.
void leaveScene(gameScene& town)
{
    town.removeOrderProgressViewQueue(-1);
    if (town.fieldLayer) {
        town.fieldLayer->removeAllChildren();
    }
    town.removeAllChildren();
    // These pointers lead to nodes just removed, which may be freed by now; null keeps later code
    // from using them.
    town.fieldLayer = nullptr;
    town.mainMenuLayout = town.main_Build_UI = nullptr;
    town.tutorialArrow = town.event_banner = nullptr;
    town.scrollBar = nullptr;
    *town.widgets = {};
    // Textures and animation data go last, when the nodes that drew with them are off the scene.
    engine::textures().dropAll();
    ss::ResourceManager::getInstance()->removeAllData();
}

} // namespace

void forgetTown()
{
    clearTown();
    clearRecords();
}

void gameScene::clearGameData(bool full)
{
    clearTown();
    if (full) {
        endLive();
        leaveScene(*this);
        clearRecords();
        // Afterwards game_cont and mynetdata are null, so whatever still needs them has to run
        // before this.
        endSession();
    } else {
        for (const auto& event : event_data) {
            event->event_state = EVENT_WAITING; // each is looked at anew for the next town
        }
    }
    engine::director().dropUnusedPictures();
}
