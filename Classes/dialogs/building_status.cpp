// What a building of the town is worth, and what can be done with it.
#include "dialogs/buttons.h"
#include "dialogs/kinds.h"
#include "editor/combining.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/localized_string.h"
#include "records/order_records.h"
#include "records/player_state.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "town/building_panel.h"
#include "town/building_texts.h"
#include "town/harvest.h"
#include "widgets/pictures.h"

#include <array>

namespace {

// Measured from the position of the building's picture, not from the dialog.
constexpr engine::Vec2 kProductPlace{90, 40};
constexpr float kRaised = 40; // the picture stands lower when there are no products to choose
constexpr engine::Color kMore{255, 99, 0}, kLess{222, 64, 150};

// Runs parallel to kValues: the caption at an index belongs to the value at the same index. In
// order they are level, power, size, income, colour, time, sale price and points.
constexpr std::array<const char*, 8> kTitles{"Message_1",        "Message_1_Copy",   "Message_1_Copy_0",
                                             "Message_1_Copy_1", "Message_1_Copy_2", "Message_1_Copy_3",
                                             "Message_1_Copy_4", "Message_1_Copy_5"};
constexpr std::array<const char*, 8> kValues{
    "Message_text_1",        "Message_text_1_Copy",   "Message_text_1_Copy_0", "Message_text_1_Copy_1",
    "Message_text_1_Copy_2", "Message_text_1_Copy_3", "Message_text_1_Copy_4", "Message_text_1_Copy_5"};

// Gathered once in buildBuildingStatus and passed to each step, so that all of them work with the
// same level and slot. It refers to the dialog and the building and lives only during the build,
// so button handlers must not keep it.
struct Status
{
    gameDialog& dialog;
    Build_Object& building;
    int id, level, slot;
    int category, subcategory;

    // Such objects show a dash for level and power and get the short row of buttons from
    // arrangeRoad.
    bool isRoadlike() const { return subcategory == SUBCATEGORY_ITEM || isDecor(id); }
    bool isPlant() const { return category == CATEGORY_PLANT; }
    // Time and product depend on the slot, so they change with the product that is chosen.
    int timeNeeded() const { return searchImageCreatetime(id, level, slot); }
    int product() const { return searchImageBegi(id, level, slot); }
};

// ---- the figures ----

void showTitles(const Status& status)
{
    const bool custom = status.subcategory == SUBCATEGORY_CUSTOM_ZONE;
    // Judged by the output and not by the category. showFigures picks its number by the same test,
    // so caption and figure agree.
    const bool power = searchImageElcMake(status.id, status.level) > 0;
    // The order has to follow kTitles, as the loop below pairs them by index.
    const std::array<std::string, 8> titles{
        custom ? localText("ls00107", "サイズ:") : localText("ls00105", "建築レベル:"),
        power ? localText("ls00102", "発電量:") : localText("ls00106", "消費電力:"),
        localText("ls00107", "サイズ:"),
        status.subcategory == SUBCATEGORY_PRODUCER ? localText("ls07084", "生産数:")
                                                   : localText("ls00108", "収益:"),
        localText("ls00474", "カラー:"),
        isProducer(status.id) ? localText("ls01005", "生産時間:") : localText("ls00103", "回収時間:"),
        localText("ls00109", "売却額:"),
        localText("ls00110", "ポイント変換額:")};
    for (std::size_t i = 0; i < titles.size(); ++i) {
        status.dialog.setText(kTitles[i], titles[i]);
    }
}

void showIncome(const Status& status)
{
    const Build_Object& building = status.building;
    // Without the town there is no yield to work out, and the layout's text stays.
    gameScene* town = status.dialog.m_scene;
    if (!town) {
        return;
    }
    const int influence = town->text_road_build_up_set(0, 0, building.grid_x, building.grid_y,
                                                       building.grid_w, false, status.id);
    engine::Text* income =
        status.dialog.setText(kValues[3], incomeText(yieldOf(*town, building, status.slot).coins));
    // A clean_count above zero wins over a negative influence, so the less colour appears only
    // when the influence is below zero and there was no cleaning. If both are zero the layout's
    // colour stays.
    if (income && (influence > 0 || building.clean_count > 0)) {
        income->setTextColor(kMore);
    } else if (income && influence < 0) {
        income->setTextColor(kLess);
    }
}

void showFigures(const Status& status)
{
    const int id = status.id, level = status.level;
    const int made = searchImageElcMake(id, level);
    gameDialog& dialog = status.dialog;
    dialog.setText(kValues[0], status.isRoadlike() ? "-" : levelText(level, id));
    // Shows the power made if there is any, otherwise the power used.
    dialog.setText(kValues[1],
                   status.isRoadlike() ? "-" : formatNumber(made > 0 ? made : searchImageElcUse(id, level)));
    dialog.setText(kValues[2], sizeText(id));
    showIncome(status);
    dialog.setText(kValues[4], formatNumber(status.building.color));
    // What is left, not the whole time: 3600 needed with 600 already worked shows the time for
    // 3000.
    dialog.setText(kValues[5], timeText(status.timeNeeded() - status.building.work_frames));
    dialog.setText(kValues[6], incomeText(searchImageCoinSell(id, level)));
    dialog.setText(kValues[7], !canRecycle(status.id) ? "-" : incomeText(searchImagePointsSell(id, level)));
}

// An ornament of the city hall has a rate of its own instead.
void showCustomPart(const Status& status)
{
    // The lookup fills both strings through references, so they can be read only after this call.
    std::string type, name;
    const int rate = searchImageCastumRate(status.id, type, name);
    // Replaces what showTitles and showFigures wrote into the first two rows, so this has to run
    // after them. A rate of 15 reads "15%", and the type "none" gives a dash.
    status.dialog.setText(kValues[0], sizeText(status.id));
    status.dialog.setText(kTitles[1], name + ":");
    status.dialog.setText(kValues[1], type == "none" ? "-" : std::to_string(rate) + "%");
    status.dialog.setText("text_custam", localText("ls01009", "市庁舎専用の装飾品です。"));
}

// What the order under way wants is counted.
void showOrderedVolume(const Status& status)
{
    const UserOrderMissionData* orders = mynetdata->user_order_mission.get();
    // The order data may be absent, so that is tested before the questions put to it. The line
    // appears only for a factory whose current product is wanted by an order of an event that is
    // running.
    if (status.category != CATEGORY_FACTORY || !orders || !orders->isOrderMissionEventEnable() ||
        !orders->isNowOrderProduct(status.product())) {
        return;
    }
    if (const int volume = searchImageProductionVolume(status.id, status.level, status.slot); volume > 0) {
        status.dialog.setText("Text_product_volume",
                              localText("ls08532", "生産個数：") + std::to_string(volume));
        status.dialog.show("Text_product_volume", true);
    }
}

void showPicture(const Status& status)
{
    engine::Sprite* picture = status.dialog.setObjectPicture(status.id, status.level, status.building.color,
                                                             144, searchDetailRate(status.id, status.level));
    if (!picture) {
        return;
    }
    // The offset has to be applied before the product is placed, because the product takes its
    // position from the picture.
    picture->setPosition(picture->position() + searchOffset(status.id, status.level));
    if (status.category == CATEGORY_FACTORY) {
        // The number of the product is part of the file name: product 7 loads
        // "status_plantget_a_7.png".
        auto product = engine::make<engine::Sprite>("res/product/status_plantget_a_" +
                                                    std::to_string(status.product()) + ".png");
        product->setPosition(picture->position() + kProductPlace);
        status.dialog.m_root->add(product);
    }
    // Only producers get product buttons in showProducts; for all others the picture moves down by
    // 40.
    if (!isProducer(status.id)) {
        picture->setPosition(picture->x(), picture->y() - kRaised);
    }
}

// ---- the row of buttons ----

void moveTo(const gameDialog& dialog, const char* name, float x)
{
    // Only the horizontal place changes; the height stays as the layout has it.
    if (auto* button = dialog.part<engine::Button>(name)) {
        button->setPosition(x, button->y());
    }
}

void hide(gameDialog& dialog, std::initializer_list<const char*> names)
{
    for (const char* name : names) {
        dialog.show(name, false);
    }
}

void wireButtons(const Status& status)
{
    gameDialog& dialog = status.dialog;
    // Connects a button and returns its x from the layout. The arranging functions use these
    // numbers as the places of the row, so all of them must be read before any button moves. A
    // missing button gives 0.
    const auto wire = [&dialog](const char* name, gameDialog::KindHandler handler, int tag = 0) {
        const engine::Button* button = dialog.setButton(name, handler, tag);
        return button ? button->x() : 0;
    };
    dialog.m_upgradeX = wire("Button_upgrade", button_upgrade_Action);
    dialog.m_storageX = wire("Button_storage", button_storage_Action);
    dialog.m_sellX = wire("Button_sell", button_sell_Action);
    dialog.m_exchangeX = wire("Button_exchange", button_exchange_Action);
    dialog.m_speedupX = wire("Button_speedup", button_speedup_Action);
    dialog.m_repairX = wire("Button_repair", button_production_Action);
    // The same handler serves repair and both products and tells them apart by tag: 0, 1 and 2.
    wire("Button_product_a", button_production_Action, 1);
    wire("Button_product_b", button_production_Action, 2);
    // All of these start hidden, and arrangeButtons brings back what fits the state. The place of
    // the hidden repair button is still used for others.
    hide(dialog,
         {"Button_dialog_ok", "Button_repair", "Button_product_a", "Button_product_b", "Panel_product"});
    // Custom zones keep their colour button hidden, so m_colorX is not set for them.
    if (status.subcategory != SUBCATEGORY_CUSTOM_ZONE) {
        dialog.m_colorX = wire("Button_color", button_color_show_Action);
    }
}

// Changes only the look. Unlike setUsable(false) in showProducts, it does not ask for the button
// to be switched off.
void dim(const gameDialog& dialog, const char* name)
{
    if (auto* button = dialog.part<engine::Button>(name)) {
        button->setBright(false);
    }
}

// Five buttons share the places of six.
void closeExchangeGap(gameDialog& dialog)
{
    dialog.show("Button_exchange", false);
    // The outer two move in by 50 and the rest spread between them. With upgrade at 100, repair at
    // 350 and speed-up at 600, the row becomes 150, 250, 350, 450 and 550. The members themselves
    // change, so this may run only once after wireButtons.
    dialog.m_upgradeX += 50;
    dialog.m_speedupX -= 50;
    moveTo(dialog, "Button_upgrade", dialog.m_upgradeX);
    moveTo(dialog, "Button_speedup", dialog.m_speedupX);
    moveTo(dialog, "Button_color", (dialog.m_upgradeX + dialog.m_repairX) / 2);
    moveTo(dialog, "Button_storage", dialog.m_repairX);
    moveTo(dialog, "Button_sell", (dialog.m_speedupX + dialog.m_repairX) / 2);
}

void arrangeRoad(const Status& status)
{
    gameDialog& dialog = status.dialog;
    hide(dialog, {"Button_speedup", "Button_upgrade", "Button_color"});
    // Without exchange, storage and sale keep their places. With it three buttons remain, and the
    // first two move to the places of colour and repair.
    if (!canRecycle(status.id)) {
        dialog.show("Button_exchange", false);
    } else {
        moveTo(dialog, "Button_storage", dialog.m_colorX);
        moveTo(dialog, "Button_sell", dialog.m_repairX);
    }
}

void showProducts(const Status& status)
{
    gameDialog& dialog = status.dialog;
    for (const char* name : {"Button_product_a", "Button_product_b", "Panel_product"}) {
        dialog.show(name, true);
    }
    // There are just two slots, 0 and 1, so this turns one into the other.
    const int other = 1 - status.slot;
    const char* const names[] = {"Button_product_a", "Button_product_b"};
    // The product being made cannot be chosen again; the other one can.
    dialog.setUsable(names[status.slot], false);
    dialog.setUsable(names[other], true);
    // Applies when the other product is still locked at this level but the factory has one to
    // unlock. The picture follows the letter of the button, a for slot 0 and b for slot 1.
    if (!searchImageProductUnlock(status.id, status.level, other) && searchFactoryUnlock(status.id)) {
        dim(dialog, names[other]);
        if (auto* locked = dialog.part<engine::Button>(names[other])) {
            locked->setDisabledPicture(other == 0 ? "res/mainmenu/btn_a_off_off.png"
                                                  : "res/mainmenu/btn_b_off_off.png");
        }
    }
}

// The next level waits for a rebuild, and that one for other buildings around.
bool waitsForRebuild(const Status& status)
{
    // True only if a rebuild is due and cannot be done yet. Without the town the question stays
    // open and the answer is no.
    return status.dialog.m_scene && needsRebuild(status.building) &&
           !canRebuild(*status.dialog.m_scene, status.building);
}

// A plant has nothing to speed up.
void arrangePlant(const Status& status)
{
    gameDialog& dialog = status.dialog;
    dialog.show("Button_speedup", false);
    // Without exchange four buttons take the places of colour, storage, sale and exchange. These
    // are places closeExchangeGap leaves unchanged, so it does no harm that it usually ran before.
    if (!canRecycle(status.id)) {
        moveTo(dialog, "Button_upgrade", dialog.m_colorX);
        moveTo(dialog, "Button_color", dialog.m_storageX);
        moveTo(dialog, "Button_storage", dialog.m_sellX);
        moveTo(dialog, "Button_sell", dialog.m_exchangeX);
    } else {
        // Here closeExchangeGap did not run, so the places are still the layout's. Five buttons
        // fill the row from upgrade to speed-up, with exchange at the end.
        moveTo(dialog, "Button_color", (dialog.m_upgradeX + dialog.m_repairX) / 2);
        moveTo(dialog, "Button_storage", dialog.m_repairX);
        moveTo(dialog, "Button_sell", (dialog.m_speedupX + dialog.m_repairX) / 2);
        moveTo(dialog, "Button_exchange", dialog.m_speedupX);
    }
}

void arrangeButtons(const Status& status)
{
    gameDialog& dialog = status.dialog;
    if (!UnlockCheck(ACTION_UPGRADE)) {
        dim(dialog, "Button_upgrade");
    }
    if (!UnlockCheck(ACTION_COLOR)) {
        dim(dialog, "Button_color");
    }
    if (!canRecycle(status.id)) {
        dim(dialog, "Button_exchange");
    }
    // The first match decides: a broken building offers repair before its kind matters, then come
    // roads and decorations, custom zones, and the rest.
    if (status.building.icon_state == ICON_BROKEN) {
        dialog.show("Button_repair", true);
        hide(dialog, {"Button_upgrade", "Button_storage", "Button_sell", "Button_speedup"});
    } else if (status.isRoadlike()) {
        arrangeRoad(status);
    } else if (status.subcategory == SUBCATEGORY_CUSTOM_ZONE) {
        hide(dialog, {"Button_speedup", "Button_upgrade", "Button_sell", "Button_exchange", "Button_color"});
        moveTo(dialog, "Button_storage", dialog.m_repairX);
    } else {
        if (isProducer(status.id)) {
            showProducts(status);
        }
        // Usable only while work remains; a finished building has nothing to shorten.
        dialog.setUsable("Button_speedup", status.timeNeeded() > status.building.work_frames);
        if (!canRecycle(status.id)) {
            closeExchangeGap(dialog);
        }
        if (waitsForRebuild(status)) {
            dim(dialog, "Button_upgrade");
        }
    }
    // Tested after the branches, so the highest level switches the upgrade off whatever they did
    // with the button.
    if (status.level >= searchImageUpgradeMax(status.id)) {
        dialog.setUsable("Button_upgrade", false);
    }
    // Comes last so that a plant's places replace those set above.
    if (status.isPlant()) {
        arrangePlant(status);
    }
}

} // namespace

void buildBuildingStatus(gameDialog& dialog)
{
    const int id = dialog.m_buildObjectID;
    const bool custom = searchImageBuildCategory(id) == SUBCATEGORY_CUSTOM_ZONE;
    // The layout has to be loaded first, as each later step looks up its parts by name.
    dialog.load(custom ? "dialogBuildStatusCustam.csd" : "dialogBuildStatus.csd");
    if (!custom) {
        dialog.show("Message_0", false);
    }
    Build_Object* building = gameDialog::shownBuilding();
    // With no building to show, the dialog keeps the bare layout and its buttons are not connected
    // here.
    if (!building) {
        return;
    }
    const int category = searchImageBuildCategoryType(id);
    // A factory without a product starts with the first one. This changes the building itself and
    // must come before slotOf reads it.
    if (category == CATEGORY_FACTORY && building->production_type == 0) {
        building->production_type = 1;
    }
    const Status status{.dialog = dialog,
                        .building = *building,
                        .id = id,
                        .level = building->grade,
                        .slot = slotOf(*building),
                        .category = category,
                        .subcategory = searchImageBuildCategory(id)};
    dialog.set_upgrade(status.level);
    dialog.set_production(status.slot);
    showTitles(status);
    showFigures(status);
    // The order counts from here on: the custom part overwrites rows filled just before, and
    // wireButtons records the places that arrangeButtons needs.
    if (custom) {
        showCustomPart(status);
    }
    showOrderedVolume(status);
    showPicture(status);
    showBonusNotice(dialog.m_root, id);
    wireButtons(status);
    arrangeButtons(status);
}
