// A building before and after an upgrade: the question, and the news that it is done.
#include "editor/upgrades.h"
#include "dialogs/kinds.h"
#include "editor/combining.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/before.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/event_records.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/town_widgets.h"
#include "town/building_texts.h"
#include "town/effect_pool.h"
#include "town/event_factory.h"
#include "town/harvest.h"

#include <algorithm>
#include <array>

namespace {

constexpr float kQuestionWidth = 144, kQuestionHeight = 115.2f, kNewsWidth = 180;
constexpr std::array<int, 5> kFactoryHours{0, 0, 240, 6, 7}; // by level, for events without their own

// ---- the two columns ----

void showColumn(gameDialog& dialog, const std::string& names, int level)
{
    // The three lines of a column share a prefix: 1 is the level, 2 the yield and 3 the time.
    // "Object_level_a_" with "2" thus names the yield after the upgrade. For a plant the yield is
    // its electricity, for others what searchImageCoinIn gives for the level and production slot.
    const int id = dialog.m_buildObjectID, slot = dialog.m_production;
    const bool plant = searchImageBuildCategoryType(id) == CATEGORY_PLANT;
    dialog.setText(names + "1", formatNumber(level));
    dialog.setText(names + "2",
                   formatNumber(plant ? searchImageElcMake(id, level) : searchImageCoinIn(id, level, slot)));
    dialog.setText(names + "3", timeText(searchImageCreatetime(id, level, slot)));
}

// Both columns describe the same building and differ only in level. The caller's incomeKey is used
// just for buildings that are neither plants nor producers, as those two have yield captions of
// their own.
void showColumns(gameDialog& dialog, int before, int after, const char* incomeKey)
{
    const int id = dialog.m_buildObjectID;
    dialog.setText("Object_name", localText("ls02167", "レベル:"));
    if (searchImageBuildCategoryType(id) == CATEGORY_PLANT) {
        dialog.setText("Object_name_Copy", localText("ls00122", "発電量"));
    } else if (searchImageBuildCategory(id) == SUBCATEGORY_PRODUCER) {
        dialog.setText("Object_name_Copy", localText("ls07084", "生産数:"));
    } else {
        dialog.setText("Object_name_Copy", localText(incomeKey, "収益:"));
    }
    dialog.setText("Object_name_Copy_Copy",
                   isProducer(id) ? localText("ls05109", "生産時間:") : localText("ls00035", "回収時間:"));
    showColumn(dialog, "Object_level_", before);
    showColumn(dialog, "Object_level_a_", after);
}

// ---- the event's factory ----

int factoryCost()
{
    // Only what is still missing is charged. With a condition of 100 and a scout_count of 30 the
    // cost is 70; with a scout_count of 120 it is 0 and not negative. When there is no next grade
    // it is 0 too.
    const M_EVENT_FACTORY_GRADE* grade = nextFactoryGrade();
    return grade ? std::max(grade->condition_crystal_volume - mynetdata->scout_count, 0) : 0;
}

// The next grade's own hours count only if that grade is for the building of this dialog.
// Otherwise the level picks from the table: level 2 gives 240, level 4 gives 7, and a level below
// 0 or above 4 gives 0.
int factoryHours(const gameDialog& dialog)
{
    const M_EVENT_FACTORY_GRADE* grade = nextFactoryGrade();
    if (grade && grade->object_id == dialog.m_buildObjectID) {
        return grade->unlock_hour_count;
    }
    const int level = dialog.m_upgrade;
    return level >= 0 && level < int(kFactoryHours.size()) ? kFactoryHours[std::size_t(level)] : 0;
}

void askForFactory(gameDialog& dialog)
{
    dialog.setTexts({{"Message", "ls00130", "クリスタルを消費して"},
                     {"Message_Copy", "ls03029", "4軒同時にアップグレードを"},
                     {"Message_Copy_Copy_0", "ls03030", "行います。"},
                     {"Message_Copy_Copy_1", "ls00203", "よろしいですか？"}});
    dialog.show("Message_Copy_Copy_1", true);
}

// The two questions share one layout. This one ends in the line about what is reset and hides
// "Message_Copy_Copy_1", the line in which askForFactory puts its question.
void askForBuilding(gameDialog& dialog)
{
    if (searchImageUpgradeType(dialog.m_buildObjectID) == CURRENCY_COIN) {
        dialog.setText("Message", localText("ls01144", "スタミナとコインを消費して"));
    } else {
        dialog.setText("Message", localText("ls01143", "スタミナとクリスタルを消費して"));
    }
    dialog.setTexts({{"Message_Copy", "ls02146", "アップグレードを行います。"},
                     {"Message_Copy_Copy_0", "ls00203", "よろしいですか？"},
                     {"Message_Copy_Copy_2", "ls03102", "回収時間と掃除の効果がリセットされます。"}});
    dialog.show("Message_Copy_Copy_1", false);
    dialog.show("Message_Copy_Copy_2", true);
}

// ---- after an upgrade ----

void openNews(gameDialog& dialog, DialogKind kind)
{
    auto news = dialog.follow(kind, localText("ls00152", "アップグレード"));
    news->set_color(dialog.m_color);
    news->set_dir(dialog.m_dir);
    news->showOn(&dialog, Z_FRONT);
}

void celebrate(gameScene& town, const Build_Object& building)
{
    town.setEffectSingle(EFFECT_UPGRADED, building.grid_x, building.grid_y, 0, 20, building.grid_w);
}

// Until the event's factory can rise its question gives the date.
void updateUpgradeEv(gameDialog& dialog)
{
    std::tm moment{};
    // The type is tested first, so an ordinary upgrade never asks about the lock. The moment is
    // read only when the factory is locked.
    const bool locked =
        dialog.m_type == DIALOG_FACTORY_UPGRADE && isFactoryLocked(factoryHours(dialog), moment);
    dialog.setUsable("Button_dialog_ok", !locked);
    if (locked) {
        const UnlockLines lines = unlockLines(moment);
        // The three lines of the date take the place of the question, the fourth line is hidden,
        // and OK was made unusable above. The return keeps askForFactory from writing over them.
        for (const auto& [name, line] : {std::pair("Message", lines.first),
                                         {"Message_Copy", lines.second},
                                         {"Message_Copy_Copy_0", lines.third}}) {
            dialog.setText(name, line);
        }
        dialog.show("Message_Copy_Copy_1", false);
        return;
    }
    if (dialog.m_type == DIALOG_UPGRADE) {
        askForBuilding(dialog);
    } else {
        askForFactory(dialog);
    }
}

} // namespace

// Used for a single building and for the event's factories. The type decides where the cost comes
// from, whether stamina is charged and, through updateUpgradeEv, which words are shown. The
// columns compare the present level with the next one.
void buildUpgradeQuestion(gameDialog& dialog)
{
    const int id = dialog.m_buildObjectID, level = dialog.m_upgrade;
    const bool factory = dialog.m_type == DIALOG_FACTORY_UPGRADE;
    if (const Build_Object* building = gameDialog::shownBuilding()) {
        // The picture needs the grade and colour of the real building, so without one the layout's
        // own picture stays while the figures are still filled in.
        dialog.setObjectPicture(id, building->grade, building->color, kQuestionWidth, 100, kQuestionHeight);
    }
    showColumns(dialog, level, level + 1, "ls00108");
    const int cost = factory ? factoryCost() : searchImageUpgradeCost(id, level);
    // The event's factory is always paid for in crystals, whatever currency the catalogue gives
    // for the building.
    if (searchImageUpgradeType(id) == CURRENCY_COIN && !factory) {
        dialog.setCoinIcon("Sprite_6");
        dialog.setText("Selling_price", formatNumber(cost));
    } else {
        // The crystal price is passed as a function instead of finished text. It captures cost by
        // value because it may be called after this method has returned.
        dialog.setText("Selling_price", [cost] { return ofCrystals(cost); });
    }
    dialog.setText(
        "Selling_price_stamina",
        formatNumber(factory ? 0 : staminaFor(searchImageUpgradeUseStamina(id, level), ACTION_UPGRADE)));
    dialog.show("Image_check", false);
    updateUpgradeEv(dialog);
}

// A rebuild goes straight to the highest grade, so the second column and the picture show that
// grade instead of the next level.
void buildRebuildQuestion(gameDialog& dialog)
{
    const int id = dialog.m_buildObjectID, top = searchImageUpgradeMax(id);
    dialog.setObjectPicture(id, top, dialog.m_color, kQuestionWidth, 100, kQuestionHeight);
    showColumns(dialog, dialog.m_upgrade, top, "ls00108");
    dialog.setTexts({{"Message1", "ls01129", "アップグレードによる"},
                     {"Message2", "ls01130", "改築が可能です。"},
                     {"Message6", "ls01136", "回収時間と掃除の効果が"},
                     {"Message7", "ls01140", "リセットされます。"}});
    const std::string question = localText("ls01133", "改築を行いますか？");
    const bool products = searchImageBuildCategoryType(id) == CATEGORY_FACTORY;
    // Factories need two extra lines about their second kind of product, which moves the question
    // from Message4 down to Message5. Lines that are not needed are emptied, so that no text of
    // the layout shows through.
    dialog.setText("Message3", products ? localText("ls01131", "改築を行うと生産タイプB") : "");
    dialog.setText("Message4", products ? localText("ls01132", "の生産が可能となります。") : question);
    dialog.setText("Message5", products ? question : "");
    dialog.setText("Message8", "");
}

void buildUpgradeNews(gameDialog& dialog)
{
    const int id = dialog.m_buildObjectID;
    // Read before set_upgrade below changes the dialog's level.
    int before = dialog.m_upgrade;
    if (dialog.m_type == DIALOG_REBUILD_DONE) {
        // The news works out its second level as m_upgrade + 1, so one less than the top is stored
        // here. With a top of 5 that is 4, and the columns run from 1 to 5. After an ordinary
        // upgrade from level 2 they show 2 and 3.
        dialog.set_upgrade(searchImageUpgradeMax(id) - 1);
        before = 1;
    } else if (const Build_Object* building = gameDialog::shownBuilding();
               building && dialog.m_type == DIALOG_FACTORY_UPGRADE_DONE) {
        dialog.set_color(building->color);
    }
    const int after = dialog.m_upgrade + 1;
    dialog.setObjectPicture(id, after, dialog.m_color, kNewsWidth);
    showColumns(dialog, before, after, "ls00034");
    dialog.setTexts({{"Message", "ls02149", "アップグレード完了！！"}, {"Message_Copy", "ls02150", ""}});
}

// Checks first, then harvests, then pays, and only then changes the building and tells the server.
// Each step can end the method, so moving one forward could harvest or charge for an upgrade that
// is refused.
int upgradeBuilding(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    Build_Object* building = gameDialog::selectedBuilding();
    if (!town || !building) {
        return SE_DECIDE;
    }
    // The town decides whether the selected building may rise. Every answer but UPGRADE_POSSIBLE
    // shows an error and leaves before anything has been harvested or paid.
    switch (town->isbuild_upgrade()) {
    case UPGRADE_POSSIBLE:
        break;
    case UPGRADE_UNPAID:
        dialog.showError("ls00149", "クリスタルが足りません。", DIALOG_CRYSTALS_SHORT);
        return SE_DECIDE;
    case UPGRADE_NO_COINS:
        dialog.showError("ls01083", "コインが足りません。");
        return SE_DECIDE;
    default:
        dialog.showError("ls00153", "これ以上アップデート出来ません。");
        return SE_DECIDE;
    }
    const int object_id = dialog.m_buildObjectID;
    // Power is tested for the grade the building would get, not for the one it has.
    if (!town->hasPowerFor(object_id, building->grade + 1, {building})) {
        return SE_DECIDE;
    }
    if (!collectAtOnce(*town, *building)) { // at the old level's price
        return SE_DECIDE;
    }
    int id = 0, grade = 0;
    // Called with true before the payment, for the grade that the cost and stamina below are
    // looked up by; its result is not used. The call with false comes after the payment, and there
    // the result decides whether the server is told.
    town->build_upgrade(&id, &grade, true);
    Price price =
        priceIn(searchImageUpgradeType(object_id) == CURRENCY_COIN ? CURRENCY_COIN : CURRENCY_CRYSTAL,
                searchImageUpgradeCost(object_id, grade));
    price.cityhall_points = -cityhallPointsOf(ACTION_UPGRADE); // shown when the news is read
    price.stamina = staminaFor(searchImageUpgradeUseStamina(object_id, grade), ACTION_UPGRADE);
    price.awards = {{AWARD_UPGRADED, 1}};
    price.actions = doneTo(object_id, ACTION_UPGRADE);
    // The building's state is recorded for the price before the upgrade below alters it.
    price.changes = {asItStands(*building)};
    if (!town->pays(price)) {
        return kNoSound;
    }
    if (!town->build_upgrade(&id, &grade, false)) {
        return SE_DECIDE;
    }
    // The request goes out after the change in the town, with the id and grade which that change
    // filled in.
    game_cont->user_build_upgrade(id, grade, price);
    openNews(dialog, DIALOG_UPGRADE_DONE);
    return SE_DECIDE;
}

// Follows the order of upgradeBuilding: power, harvest, payment, change, request. The building
// comes from rebuildable and not from the dialog's selection, and without a town or a fitting
// building nothing happens.
int rebuildBuilding(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    Build_Object* building = town ? rebuildable(*town) : nullptr; // of several that are selected
    if (!building) {
        return SE_DECIDE;
    }
    const int object_id = building->object_id;
    // The order in the condition matters: when the power is too low, collectAtOnce is not called
    // and the harvest stays where it is.
    if (!town->hasPowerFor(object_id, searchImageUpgradeMax(object_id), {building}) ||
        !collectAtOnce(*town, *building)) {
        return SE_DECIDE;
    }
    Price price{.cityhall_points = -cityhallPointsOf(ACTION_UPGRADE),
                .stamina = check_stamina_use(ACTION_REBUILD),
                .awards = {{AWARD_UPGRADED, 1}},
                .actions = doneTo(object_id, ACTION_REBUILD),
                .changes = {asItStands(*building)}};
    // A rebuild counts as an upgrade too. This entry is added to what doneTo lists for the rebuild
    // itself.
    price.actions[{ACTION_UPGRADE, 0}] = 1;
    if (!town->pays(price)) {
        return kNoSound;
    }
    int id = 0, grade = 0;
    if (!town->build_upgrade_ex(&id, &grade)) {
        // The payment has already gone through at this point, so a rebuild that fails has to
        // return it.
        giveBack(price);
        return SE_DECIDE;
    }
    game_cont->user_build_rebuild(id, grade, price);
    openNews(dialog, DIALOG_REBUILD_DONE);
    setRebuilt(object_id, dialog.m_upgrade, true);
    town->checkbuild_factory_rebuild_clear();
    if (town->widgets->Button_design_combine) {
        town->widgets->Button_design_combine->setVisible(false);
    }
    return SE_DECIDE;
}

// All the event's factories rise together for one price, which is the crystals still missing. Once
// the event is over, nothing is paid or sent.
int upgradeFactory(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    if (eventIsOver()) {
        return SE_DECIDE;
    }
    Price price{.crystals = factoryCost(), .actions = {{{ACTION_UPGRADE, 0}, 1}}};
    // Every factory that will change is recorded before the payment, since one request stands for
    // all of them.
    for (const Build_Object* part : eventFactories()) {
        price.changes.push_back(asItStands(*part));
    }
    if (!dialog.pays(price)) {
        return SE_DECIDE;
    }
    openNews(dialog, DIALOG_FACTORY_UPGRADE_DONE);
    // The upgrade is requested first and the event's factory info after it. The town is then set
    // to the new level at once: a dialog opened at level 2 sets 3.
    game_cont->event_factory_upgrade(std::to_string(mynetdata->event_id), price);
    game_cont->event_factory_info(mynetdata->event_id);
    town->setEventFactoryLevel(dialog.m_upgrade + 1);
    return SE_DECIDE;
}

// Runs when the news is closed. The effects, the points and the sound wait until here so that they
// are seen in the town and not behind the dialog.
int upgradeNewsRead(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    if (!town) {
        return SE_DECIDE;
    }
    if (dialog.m_type == DIALOG_FACTORY_UPGRADE_DONE) {
        for (const auto& object : build_objects) {
            // A number above 0 marks a factory of the event. Each of them gets the effect, but no
            // points are shown, whereas a single building gets both.
            if (object->event_factory_no > 0) {
                celebrate(*town, *object);
            }
        }
    } else if (const Build_Object* building = gameDialog::selectedBuilding()) {
        celebrate(*town, *building);
        showPoints(*town, *building, ACTION_UPGRADE);
    }
    playSound(SE_DROP);
    if (dialog.m_type == DIALOG_REBUILD_DONE) {
        town->build_save(true);
    }
    return SE_DECIDE;
}
