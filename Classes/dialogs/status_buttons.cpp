// What the buttons of a building's status lead to. Most of them close it and ask in a dialog of their own.
#include "dialogs/buttons.h"
#include "editor/combining.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/mission_records.h"
#include "records/player_state.h"
#include "records/scene_data.h"
#include "records/text.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "town/building_texts.h"
#include "town/event_factory.h"

#include <algorithm>

namespace {

// Answers the buttons on the status of a building or factory, and the sell and exchange buttons on
// a stored object's card. The handlers first check that the scene, the tutorial and the kind of
// dialog allow the action, then either refuse with a notice or pass on to the next dialog. For a
// building in town, storing, selling, exchanging and recolouring are handed to the scene's own
// design actions. For a stored object, selling and exchanging lead to a question that carries its
// code, the price of one and the number in the list.
constexpr int kFramesPerHour = 108000;

void refuse(engine::Node* parent, int z, const std::string& title, const std::string& message)
{
    showNotice(parent, z, {.kind = DIALOG_NOTICE, .title = title, .message = message});
}

// ---- upgrade ----

void askToUpgrade(gameDialog& status, gameScene& town, const Build_Object& building)
{
    const bool rebuild = needsRebuild(building);
    // A rebuild depends on neighbouring buildings, so it can be refused here even though the
    // upgrade button was usable; the notice says which ones are missing.
    if (rebuild && !canRebuild(town, building)) {
        refuse(&status, Z_FRONT, localText("ls00068", "エラー"), missingNeighbours(building.object_id));
        return;
    }
    auto dialog = rebuild ? status.follow(DIALOG_REBUILD, localText("ls01126", "改築確認"))
                          : status.follow(DIALOG_UPGRADE, localText("ls00152", "アップグレード"));
    // Colour and direction are handed on before the dialog is shown, so that it can present the
    // building as it stands in town.
    dialog->set_color(building.color);
    dialog->set_dir(building.direction);
    dialog->showOn(&status, Z_FRONT);
    town.setOneMissionTenma(rebuild ? GUIDE_REBUILD : GUIDE_UPGRADE);
}

// ---- stored objects ----

// Back to the storage list with a notice of why the object can't go.
void refuseStored(gameDialog& card, gameScene& town, const char* key, const char* japanese)
{
    card.close();
    refuse(&town, Z_QUESTION, localText("ls00068", "エラー"), localText(key, japanese));
    // Drops the choice in the list, so the refused object isn't still selected when the list comes
    // back.
    mydata->list_index = -1;
    mydata->scene_mode = SCENE_STORAGE_LIST;
}

int countInList(int code)
{
    const int tab = mydata->list_tab;
    // With no valid tab open there is no column to count in, and the index below would be out of
    // range.
    if (tab < 0 || tab >= kListTabs) {
        return 0;
    }
    int count = 0;
    for (const auto& row : build_list_objects) {
        // Each tab is a column, and its first entry of 0 or less ends it. Looking for 5 in a
        // column of 5, 7, 5, 0, 5 gives 2, as the last one lies behind the end.
        if (row[std::size_t(tab)] <= 0) {
            break;
        }
        count += row[std::size_t(tab)] == code;
    }
    return count;
}

void askAboutStored(gameDialog& card, gameScene& town, DialogKind kind, const std::string& title, int price)
{
    // The code stands for object, colour and grade together. It is passed on whole, so the sale
    // concerns just this variant, and only objects with the same code count towards the limit.
    const int code = card.m_buildObjectID;
    auto dialog =
        gameDialog::create(kind, title, searchImageBuildName(storedKind(code).id), formatNumber(price));
    dialog->buildObjectID(code);
    // This is the price of a single object; buildStorageSale multiplies it by the chosen count.
    dialog->sellPrice(price);
    dialog->sellCountMax(countInList(code));
    card.close();
    dialog->showOn(&town, Z_QUESTION);
}

// A stored grade of 0 counts as 1, as it does on the card, so the question names the same price
// that the card showed.
int gradeOf(int code)
{
    return std::max(storedKind(code).grade, 1);
}

} // namespace

void button_storage_Action(gameDialog& dialog, engine::Widget*)
{
    if (dialog.m_scene && tutorialDone() && dialog.m_type == DIALOG_BUILDING) {
        dialog.close();
        dialog.m_scene->button_design_strage_Action();
    }
}

void button_sell_Action(gameDialog& dialog, engine::Widget*)
{
    if (!dialog.m_scene || !tutorialDone()) {
        return;
    }
    // The same button sits on two dialogs. A building in town goes on to the scene's sell action,
    // while a stored object is asked about here.
    if (dialog.m_type == DIALOG_BUILDING) {
        dialog.close();
        dialog.m_scene->button_design_sell_Action();
    } else if (dialog.m_type == DIALOG_STORED_OBJECT) {
        const int id = storedKind(dialog.m_buildObjectID).id;
        if (searchImageBuildCategory(id) == SUBCATEGORY_CUSTOM_ZONE) {
            refuseStored(dialog, *dialog.m_scene, "ls01073", "カスタムパーツは売却できません。");
        } else {
            askAboutStored(dialog, *dialog.m_scene, DIALOG_STORAGE_SELL, localText("ls00097", "売却"),
                           searchImageCoinSell(id, gradeOf(dialog.m_buildObjectID)));
        }
    }
}

void button_exchange_Action(gameDialog& dialog, engine::Widget*)
{
    if (!dialog.m_scene || !tutorialDone()) {
        return;
    }
    if (dialog.m_type == DIALOG_BUILDING) {
        dialog.close();
        dialog.m_scene->button_design_coin_Action();
    } else if (dialog.m_type == DIALOG_STORED_OBJECT) {
        const int id = storedKind(dialog.m_buildObjectID).id;
        if (searchImageBuildCategory(id) == SUBCATEGORY_CUSTOM_ZONE) {
            // Custom parts are refused before the recycling check so that they get their own
            // reason instead of the one about shop buildings.
            refuseStored(dialog, *dialog.m_scene, "ls01074", "カスタムパーツはポイント交換できません。");
        } else if (!canRecycle(id)) {
            refuseStored(dialog, *dialog.m_scene, "ls00099",
                         "ショップでコインで買える建物は、ポイントに変換できません。");
        } else {
            askAboutStored(dialog, *dialog.m_scene, DIALOG_STORAGE_EXCHANGE,
                           localText("ls00166", "ポイント変換"),
                           searchImagePointsSell(id, gradeOf(dialog.m_buildObjectID)));
        }
    }
}

// A crystal for every hour that has begun; the dialog opens with as many as it takes.
void button_speedup_Action(gameDialog& dialog, engine::Widget*)
{
    const Build_Object* building = gameDialog::selectedBuilding();
    const bool factory = dialog.m_type == DIALOG_FACTORY;
    if (!dialog.m_scene || !tutorialDone() || !building || (!factory && dialog.m_type != DIALOG_BUILDING)) {
        return;
    }
    // Both figures are in frames: the full production time at this grade, less what has already
    // been worked.
    const int left = searchImageCreatetime(building->object_id, building->grade, slotOf(*building)) -
                     building->work_frames;
    // Production is finished, so there is nothing to shorten and the status stays open.
    if (left <= 0) {
        return;
    }
    const std::string title = localText("ls00170", "時間短縮");
    dialog.close();
    if (factory && eventItemsLeft()) {
        refuse(dialog.m_scene, Z_QUESTION, title,
               localText("ls03200", "時間短縮できません。\nイベントアイテムを全て回収して下さい。"));
        return;
    }
    auto next = dialog.follow(factory ? DIALOG_FACTORY_SPEEDUP : DIALOG_SPEEDUP, title);
    // The division drops the begun hour and the 1 brings it back: 250000 frames left give 2 + 1 =
    // 3 crystals.
    next->m_count = left / kFramesPerHour + 1;
    // The opening count is also the maximum, so the player can choose fewer crystals but not more
    // than the remaining time takes.
    next->sellCountMax(next->m_count);
    next->showOn(dialog.m_scene, Z_QUESTION);
}

void button_production_Action(gameDialog& dialog, engine::Widget* sender)
{
    // The button's tag says what is wanted: 0 for a repair, 1 or 2 for a kind of production. A
    // call without a sender counts as a repair.
    const int type = sender ? sender->tag() : 0;
    const bool factory = dialog.m_type == DIALOG_FACTORY;
    // During the tutorial only the repair is barred; choosing a production has to work, since a
    // lesson waits for it further down.
    if (type < 0 || type > 2 || (type == 0 && !tutorialDone())) {
        return;
    }
    // Building and object id are fetched before the dialog closes, and the checks below use these
    // copies.
    const Build_Object* building = gameDialog::shownBuilding();
    const int id = dialog.m_buildObjectID;
    dialog.close();
    if (type == 0) {
        dialog.follow(DIALOG_REPAIR, localText("ls00158", "修理"))->showOn(&dialog, Z_FRONT);
        return;
    }
    const std::string title = localText("ls00171", "生産タイプ変更");
    if (factory && eventItemsLeft()) {
        refuse(&dialog, Z_FRONT, title,
               localText("ls03043", "生産タイプを変更できません。\nイベントアイテムを全て回収して下さい。"));
    } else if (!factory && building && !searchImageProductUnlock(id, building->grade, type - 1) &&
               searchFactoryUnlock(id)) {
        refuse(&dialog, Z_FRONT, title, localText("ls01123", "この生産はまだアンロックされていません。"));
    } else {
        auto next = dialog.follow(factory ? DIALOG_FACTORY_PRODUCTION : DIALOG_PRODUCTION, title);
        next->set_production(type);
        next->showOn(&dialog, Z_FRONT);
        if (dialog.m_scene) {
            // Tells the tutorial that the product card is open, with true only if the current
            // lesson is waiting for it.
            dialog.m_scene->tutorial_check(lesson().waits == FOR_PRODUCT_CARD);
        }
    }
}

void button_upgrade_Action(gameDialog& dialog, engine::Widget*)
{
    if (!dialog.m_scene || !tutorialDone()) {
        return;
    }
    const std::string title = localText("ls00152", "アップグレード");
    const bool factory = dialog.m_type == DIALOG_FACTORY;
    // The general unlock for upgrades applies to buildings only; factories go on without it.
    if (!factory && !UnlockCheck(ACTION_UPGRADE)) {
        dialog.close();
        refuse(&dialog, Z_FRONT, title, lockedText(ACTION_UPGRADE));
        return;
    }
    const Build_Object* building = gameDialog::selectedBuilding();
    // At the highest grade the press does nothing, and because this comes before close() the
    // status stays open.
    if (building && dialog.m_upgrade >= searchImageUpgradeMax(building->object_id)) {
        return;
    }
    dialog.close();
    if (!building) {
        return;
    }
    if (!factory) {
        askToUpgrade(dialog, *dialog.m_scene, *building);
    } else if (eventItemsLeft()) {
        refuse(&dialog, Z_FRONT, title,
               localText("ls03042", "アップグレードできません。\nイベントアイテムを全て回収して下さい。"));
    } else {
        dialog.follow(DIALOG_FACTORY_UPGRADE, title)->showOn(&dialog, Z_FRONT);
    }
}

void button_color_show_Action(gameDialog& dialog, engine::Widget*)
{
    if (!dialog.m_scene || !tutorialDone()) {
        return;
    }
    dialog.close();
    dialog.m_scene->button_design_color_Action();
}
