/*
 * Holds a table of named steps that bring the running game into a certain state, and runs one by
 * its name. Some steps put a popup straight onto the town's scene, others tap, scroll or let
 * frames pass. The popups need the scene of the town to exist. A step doesn't wait for its result
 * to settle, apart from the taps on a factory, so waiting is up to the caller.
 */
#include "steps.h"

#include "engine/scroll.h"
#include "menus/awards.h"
#include "menus/login_bonus.h"
#include "missions/older_window.h"
#include "records/award_records.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/mission_modes.h"
#include "records/player_state.h"
#include "records/purse.h"
#include "records/session.h"
#include "scene/camera.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "standin/desktop/driver.h"

#include <algorithm>

namespace {

constexpr int kPopupZ = 500, kToday = 12;

// The one in front.
engine::ScrollView* listIn(engine::Node& node)
{
    // Searches the last child first and goes down into each before it tests the node itself, so a
    // list within a list is found before the outer one. Invisible children are skipped with all
    // that they hold. Null if there is no list.
    const std::vector<engine::Ref<engine::Node>> children(node.children());
    for (auto child = children.rbegin(); child != children.rend(); ++child) {
        if (engine::ScrollView* found = (*child)->visible() ? listIn(**child) : nullptr) {
            return found;
        }
    }
    return dynamic_cast<engine::ScrollView*>(&node);
}

engine::ScrollView* frontList()
{
    return listIn(*engine::director().runningScene());
}

// The table must hold at least one award, as the result of the search is used without a test. Of
// equally long names the first is taken.
StAwardInfo longestAward()
{
    const auto& awards = master_award.awards;
    const auto longest =
        std::ranges::max_element(awards, {}, [](const auto& award) { return award->award_name.size(); });
    return {.award_name = (*longest)->award_name, .award_id = (*longest)->award_id};
}

// The first tap takes what it has made, and somebody may walk by.
void tapFactory(standin::Driver& game)
{
    // Any factory but the one that mynetdata names; without one the step does nothing.
    const auto factory = std::ranges::find_if(build_objects, [](const auto& object) {
        return searchImageBuildCategoryType(object->object_id) == CATEGORY_FACTORY &&
               object->object_id != mynetdata->factory_object_id;
    });
    if (factory == build_objects.end()) {
        return;
    }
    gameScene::sharedGameScene()->build_view_adjust((*factory)->grid_x, (*factory)->grid_y);
    // Stops as soon as a dialog is in front and gives up after six taps.
    for (int tap = 0; tap < 6 && !gameDialog::inFront(); ++tap) {
        game.frames(60);
        // Worked out anew for each tap, after the frames have run, so that it fits the view as it
        // is then.
        const engine::Vec2 middle =
            screenPointOf({(*factory)->grid_x, (*factory)->grid_y}) + engine::Vec2{0, 25};
        game.tap(middle.x, middle.y);
        game.settle();
    }
}

// Passes its arguments on to the popup as they are and adds it at a height of 500.
template <class Popup, class... Args> void show(Args&&... args)
{
    gameScene::sharedGameScene()->add(engine::make<Popup>(std::forward<Args>(args)...), kPopupZ);
}

// A plain function pointer is enough, because none of the lambdas below captures anything.
struct Step
{
    const char* name;
    void (*take)(standin::Driver& game);
};
// Names have to be unique, since the search takes the first match.
const Step kSteps[] = {
    {"award", [](standin::Driver&) { show<awardCompPopup>(longestAward()); }},
    {"award_given", [](standin::Driver&) { show<awardCustomMaterialPopup>(longestAward()); }},
    {"bonus", [](standin::Driver&) { show<gameLoginBonus>(kToday); }},
    {"bonus_today", [](standin::Driver&) { show<loginDetailPopup>(kToday); }},
    {"cards_turn", [](standin::Driver& game) { game.frames(500); }},
    {"factory", tapFactory},
    {"older_window", [](standin::Driver&) { show<gameMission>(MISSION_LIST); }},
    {"poor", [](standin::Driver&) { take({.crystals = crystalAll()}); }},
    {"down",
     [](standin::Driver&) {
         // Without a list in front this does nothing, and the step still counts as taken.
         if (engine::ScrollView* list = frontList()) {
             list->jumpToBottom();
         }
     }},
    {"first_card",
     [](standin::Driver& game) {
         const engine::ScrollView* list = frontList();
         if (list && !list->inner().children().empty()) {
             const engine::Node& card = *list->inner().children().front();
             // The middle in the card's own coordinates, turned into a point of the stage, where
             // the tap goes.
             const engine::Vec2 middle = card.toStage({card.size().width / 2, card.size().height / 2});
             game.tap(middle.x, middle.y);
         }
     }},
};

} // namespace

bool takeStep(standin::Driver& game, const std::string& name)
{
    // Compares the characters, not the pointers, since one side is a std::string.
    const auto step = std::ranges::find(kSteps, name, &Step::name);
    if (step == std::end(kSteps)) {
        return false;
    }
    step->take(game);
    return true;
}
