/*
 * Takes one town through seven deeds, each with four courses of events, and compares game and
 * server after every one of the 28 runs. ripe() prepares and selects a building, the deed acts on
 * it through the scene or a dialog, rest() closes what is left open, and differences() has the
 * last word. The answer to collecting is delayed in each run. Changes stay in the town from run to
 * run, so a building is looked for anew each time.
 */
#include "editor/combining.h"
#include "editor/edit.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/request_queues.h"
#include "scene/game_dialog.h"
#include "tests/town_player.h"
#include "tests/whole/play/town_compare.h"
#include "town/harvest.h"

// A building changes or goes while it has something ready. That is paid first, and game and server agree
// afterwards, whatever of it all is refused or gets lost.

namespace {

using standin::Fault;

gameScene& shown()
{
    return *gameScene::sharedGameScene();
}

// Calls the dialog's ok action directly instead of tapping it, so the building's id, grade and
// production have to be filled in beforehand.
void confirm(const Build_Object& building, DialogKind kind)
{
    auto dialog = gameDialog::create(kind, "", "");
    dialog->buildObjectID(building.object_id);
    dialog->set_upgrade(building.grade);
    dialog->set_production(building.production_type);
    dialog->showOn(&shown(), 103);
    dialog->button_dialog_ok_Action();
}

// The icon decides which collecting request has to be sent, and api names the request of the deed
// itself. Deeds that ignore their argument act on the building that ripe() has selected.
struct Deed
{
    const char* api;
    IconState ready;
    void (*act)(Build_Object&);
};

constexpr Deed kDeeds[] = {
    {"user_build_upgrade", ICON_COIN, [](Build_Object& building) { confirm(building, DIALOG_UPGRADE); }},
    {"user_build_upgrade", ICON_PRODUCT, [](Build_Object& building) { confirm(building, DIALOG_UPGRADE); }},
    {"production_exchange", ICON_PRODUCT,
     [](Build_Object& building) { confirm(building, DIALOG_PRODUCTION); }},
    {"user_build_sell", ICON_COIN, [](Build_Object&) { shown().build_sell(); }},
    {"user_build_rpoint", ICON_PRODUCT, [](Build_Object&) { shown().build_sell_point(); }},
    {"storage_in", ICON_COIN, [](Build_Object&) { shown().dasign_storage_action(); }},
    {"user_build_combine", ICON_COIN,
     [](Build_Object& building) {
         // The state of a combination in progress is built by hand: the mark, the mode and the
         // lead have to be there before combineBuildings() runs, and ok comes last.
         building.dock_mark = 1;
         mydata->scene_mode = SCENE_DESIGN_SELECTED;
         mydata->lead = building.weak_from_this();
         mynetdata->combine_value = 0;
         EXPECT_TRUE(combineBuildings(shown()));
         shown().button_ok_Action();
     }},
};

class Ready : public TownPlayer
{
protected:
    Ready() : TownPlayer({.date = kQuietDay, .town = "full"}) {}

    // Picks a building with a positive id and a grade still below its maximum, so that an upgrade
    // is possible. Products need a factory, coins a building of category 0.
    static Build_Object& ripe(IconState icon)
    {
        const int category = icon == ICON_PRODUCT ? CATEGORY_FACTORY : 0;
        const auto found = std::ranges::find_if(build_objects, [&](const auto& object) {
            return object->instance_id > 0 && object->grade < searchImageUpgradeMax(object->object_id) &&
                   searchImageBuildCategoryType(object->object_id) == category;
        });
        EXPECT_NE(found, build_objects.end());
        Build_Object& building = **found;
        clearIcon(building);
        building.setTexture_coinIcon(icon, true);
        selectOnly(building);
        building.saved_grid_x = building.grid_x;
        building.saved_grid_y = building.grid_y;
        building.saved_direction = building.direction;
        return building;
    }
    // Reads whatever is told, and ends what is being edited.
    void rest()
    {
        settle();
        // Twenty rounds at most; if something is still open then, the two checks below report it
        // instead of the loop running on.
        for (int i = 0; i < 20 && (mynetdata->dialog_count > 0 || mydata->scene_mode != SCENE_PLAY); ++i) {
            if (!game.tap("Button_dialog_ok") && !game.tap("Button_ok")) {
                game.key("back");
            }
            settle();
        }
        EXPECT_EQ(mynetdata->dialog_count, 0);
        EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
    }
};

TEST_F(Ready, IsPaidBeforeTheBuildingChanges)
{
    for (const Deed& deed : kDeeds) {
        const std::string collecting = deed.ready == ICON_COIN ? "collect" : "production_collect";
        const struct
        {
            const char* name;
            std::string api; // that has the fault
            Fault fault;
        } lines[] = {{"fine", "", {}},
                     {"collecting refused", collecting, {Fault::ErrorCode, 205}},
                     {"deed refused", deed.api, {Fault::ErrorCode, 205}},
                     {"answer lost", collecting, {Fault::LoseReply}}};
        for (const auto& line : lines) {
            SCOPED_TRACE(std::string(deed.api) + ", " + line.name);
            // Old requests are cleared and faults set before the deed, so that the counts below
            // belong to this run alone and the fault meets its first request.
            game.server()->clearReceived();
            if (!line.api.empty()) {
                game.server()->failNext(line.api, line.fault);
            }
            game.delayAnswer(collecting, 3);
            deed.act(ripe(deed.ready));
            rest();
            EXPECT_GE(sent(collecting), 1);
            // The comparison yields 1 or 0: the deed is sent exactly once, but not at all when
            // collecting was refused.
            EXPECT_EQ(sent(deed.api), line.name != std::string("collecting refused"));
            EXPECT_EQ(differences(game), "");
        }
    }
}

} // namespace
