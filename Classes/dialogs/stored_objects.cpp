// The storage: a stored object's card, storing, and giving stored objects up for coins or points.
#include "dialogs/buttons.h"
#include "dialogs/kinds.h"
#include "editor/edit.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/scene_data.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"
#include "town/building_panel.h"

#include <algorithm>

namespace {

// Covers a stored object's card, the question before storing, and the sale or exchange of stored
// objects. The dialog's m_buildObjectID holds a code that storedKind splits into object id, colour
// and grade; storedIn does this for what is shown, while the answers pass the code on whole. From
// the card the way leads to the map through takeOut, or to a question that buildStorageSale fills
// for coins and points alike. The answer then hands code, count and single price to the scene,
// which does the rest.
constexpr float kPictureWidth = 144;

// What the dialog is about, as it will stand in the town.
StoredKind storedIn(const gameDialog& dialog)
{
    const auto [id, color, grade] = storedKind(dialog.m_buildObjectID);
    // A colour or grade of 0 becomes 1, the lowest that the pictures and prices here are asked
    // for.
    return {id, std::max(color, 1), std::max(grade, 1)};
}

// Zero and negative figures both read as a dash, so a lookup without a result doesn't look like a
// real 0.
std::string orDash(int value)
{
    return value > 0 ? formatNumber(value) : "-";
}

std::string footprint(int id)
{
    const engine::Size size = searchImageGridSize(id);
    // Width comes first, then height, so a building of 2 by 3 reads 2×3.
    return formatNumber(int(size.width)) + localText("ls00072", "×") + formatNumber(int(size.height));
}

void showTitles(gameDialog& dialog, int category, int subcategory)
{
    // The common labels come first because the cases below overwrite some of them; the other way
    // round, the special wording would be lost.
    dialog.setTexts({{"Text_4_Copy_1", "ls00029", "カテゴリ:"},
                     {"Text_4", "ls07075", "建築レベル:"},
                     {"Text_4_Copy_0", "ls07077", "消費電力:"},
                     {"Text_4_Copy_0_Copy", "ls07078", "サイズ:"},
                     {"Text_4_Copy_0_Copy_Copy", "ls07079", "収益:"},
                     {"Text_4_Copy_0_Copy_Copy_Copy", "ls07080", "カラー:"},
                     {"Text_4_Copy_0_Copy_Copy_Copy_Copy", "ls07081", "回収時間:"},
                     {"Text_4_Copy_0_Copy_Copy_Copy_Copy_Copy", "ls07082", "売却額:"},
                     {"Text_4_Copy", "ls00083", "ポイント変換額:"}});
    if (category == CATEGORY_PLANT) {
        dialog.setTexts({{"Text_4_Copy_0", "ls00102", "発電量:"}});
    }
    if (subcategory == SUBCATEGORY_PRODUCER) {
        dialog.setTexts({{"Text_4_Copy_0_Copy_Copy", "ls07084", "生産数:"}});
    }
    if (subcategory == SUBCATEGORY_PRODUCER || category == CATEGORY_FACTORY) {
        dialog.setTexts({{"Text_4_Copy_0_Copy_Copy_Copy_Copy", "ls01005", "生産時間:"}});
    }
}

void showFigures(gameDialog& dialog, const StoredKind& stored, int category)
{
    const auto [id, color, level] = stored;
    const int highest = searchImageUpgradeMax(id), frames = searchImageCreatetime(id, level, 0);
    // An object that can't be upgraded has no level worth showing and gets a dash; otherwise it
    // reads like 2 / 5.
    dialog.setText("Text_lv", highest > 1 ? formatNumber(level) + " / " + formatNumber(highest) : "-");
    // For a plant this is the power it makes and not what it uses, in step with the label that
    // showTitles changes.
    dialog.setText("Text_elec", orDash(category == CATEGORY_PLANT ? searchImageElcMake(id, level)
                                                                  : searchImageElcUse(id, level)));
    dialog.setText("Text_size", footprint(id));
    dialog.setText("Text_coin_in", orDash(searchImageCoinIn(id, level, 0)));
    dialog.setText("Text_color", formatNumber(color));
    dialog.setText("Text_time", frames > 0 ? getStringTime(frames) : "--:--:--");
    dialog.setText("Text_coin_sell", orDash(searchImageCoinSell(id, level)));
    // Goes by canRecycle first, so an object that can't be exchanged shows a dash even if the
    // catalogue has points for it.
    dialog.setText("Text_point_sell", orDash(canRecycle(id) ? searchImagePointsSell(id, level) : 0));
}

void showCategory(gameDialog& dialog, int id)
{
    dialog.setText("Text_Category", searchImageBuildCategoryName(id));
}

// Ornaments of the city hall: their size and rate, and no way to get rid of them.
void showCustomPart(gameDialog& dialog, int id)
{
    std::string kind, detail;
    // The lookup fills both strings: detail becomes the label of the rate, and the kind "none"
    // means there is no rate to show.
    const int rate = searchImageCastumRate(id, kind, detail);
    dialog.setTexts(
        {{"Text_4", "ls00107", "サイズ:"}, {"Text_elec_Copy", "ls01009", "市庁舎専用の装飾品です。"}});
    // The custom layout reuses the label and field of the level for the size.
    dialog.setText("Text_lv", footprint(id));
    // The colon is added here because detail comes without one; its width follows the chosen
    // language.
    dialog.setText("Text_4_Copy_0", detail + (LocalizedString::getSelectLungType() == 1 ? ":" : "："));
    dialog.setText("Text_elec", kind == "none" ? "-" : std::to_string(rate) + "%");
}

// Buttons that can't be used leave their place to the next one.
void takePlace(engine::Button* gone, engine::Button* next)
{
    if (gone) {
        gone->setVisible(false);
    }
    if (gone && next) {
        // Takes over only the horizontal position; the next button keeps its own height. Without a
        // next button, the unused one is just hidden.
        next->setPosition(gone->x(), next->y());
    }
}

// On to the map.
void takeOut(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    // Everything needed from the dialog is read before it closes.
    const StoredKind stored = storedIn(dialog);
    const int x = dialog.m_buildObjectX, y = dialog.m_buildObjectY;
    dialog.close();
    mydata->scene_mode = SCENE_STORAGE_LIST;
    // With too little power the object stays in storage: the choice is dropped and the storage
    // list remains the scene's mode. Otherwise the scene takes the object from its place in the
    // list.
    if (town && !town->hasPowerFor(stored.id, stored.grade)) {
        mydata->list_index = -1;
    } else if (town) {
        town->select_strageObject(x, y);
    }
    ignoreGesture(false);
    playSound(SE_DECIDE);
}

} // namespace

void buildStoredObject(gameDialog& dialog)
{
    const StoredKind stored = storedIn(dialog);
    const int id = stored.id;
    const int category = searchImageBuildCategoryType(id), subcategory = searchImageBuildCategory(id);
    const bool customPart = subcategory == SUBCATEGORY_CUSTOM_ZONE;
    // The layout has to be loaded before anything else, since all the calls below look for its
    // parts. Custom parts have a layout of their own.
    dialog.load(customPart ? "dialogStorageOutCustom.csd" : "dialogStorageOut.csd");
    if (engine::Sprite* picture = dialog.setObjectPicture(id, stored.grade, stored.color, kPictureWidth,
                                                          searchDetailRate(id, stored.grade))) {
        // The offset is added to the place that the layout gives the picture, so it is applied
        // once, right after the picture is set.
        picture->setPosition(picture->position() + searchOffset(id, 1));
    }

    // The button functions hold the dialog by reference, so it must live as long as its buttons
    // can be pressed.
    auto* build = dialog.setButton("Button_build", [&dialog](engine::Widget*) { takeOut(dialog); });
    auto* sell = dialog.setButton("Button_sell",
                                  [&dialog](engine::Widget* sender) { button_sell_Action(dialog, sender); });
    auto* exchange = dialog.setButton(
        "Button_exchange", [&dialog](engine::Widget* sender) { button_exchange_Action(dialog, sender); });
    if (customPart) {
        showCustomPart(dialog, id);
        // Custom parts can be neither exchanged nor sold, so both buttons go and the build button
        // moves to where sell was. Returning here also skips figures and prices that this layout
        // doesn't show.
        takePlace(exchange, nullptr);
        takePlace(sell, build);
        return;
    }
    showCategory(dialog, id);
    showTitles(dialog, category, subcategory);
    showFigures(dialog, stored, category);
    if (dialog.m_root) {
        showBonusNotice(dialog.m_root, id);
    }
    if (sell) {
        // An object worth no coins keeps its sell button, but dimmed.
        sell->setBright(searchImageCoinSell(id, stored.grade) > 0);
    }
    // Without points to gain, the exchange button goes and sell moves into its place.
    if (searchImagePointsSell(id, stored.grade) <= 0) {
        takePlace(exchange, sell);
    }
}

void buildStoreQuestion(gameDialog& dialog)
{
    dialog.setText("Object_name", dialog.m_message);
    // The building may no longer be there; the question then appears without a new picture.
    if (const Build_Object* object = gameDialog::shownBuilding()) {
        dialog.setObjectPicture(dialog.m_buildObjectID, object->grade, object->color);
    }
    dialog.setTexts({{"Message_Copy2", "ls01117", "これらの建物を"},
                     {"Message", "ls02134", "倉庫に格納します。"},
                     {"Message_Copy", "ls02138", "よろしいですか？"}});
    // The line speaks of several buildings, so it shows only when more than one is selected.
    dialog.show("Message_Copy2", selection().size() > 1);
}

int storeSelected(gameDialog&)
{
    gameScene* town = gameScene::sharedGameScene();
    if (!town) {
        return SE_DECIDE;
    }
    int counts[4] = {};
    // The scene fills in the four counts of what is selected, and the limits are checked for all
    // of them before anything is moved. If it doesn't fit, nothing is stored and a notice says so.
    town->check_storage_count(counts);
    if (checkStorageEnable(counts[0], counts[1], counts[2], counts[3])) {
        town->dasign_storage_action();
        town->checkbuild_docking_clear();
    } else {
        gameDialog::create(DIALOG_NOTICE, localText("ls04008", "格納エラー"),
                           localText("ls04009", "格納制限数を超えています。\n格納を行えません。"))
            ->showOn(town, Z_TALK);
    }
    return SE_DECIDE;
}

void buildStorageSale(gameDialog& dialog)
{
    const StoredKind stored = storedIn(dialog);
    dialog.setText("Object_name", dialog.m_message);
    // Starts with the price text handed over by askAboutStored; the arrows below replace it with
    // each change of count.
    dialog.setText("Selling_price", dialog.m_extra);
    dialog.setObjectPicture(stored.id, stored.grade, stored.color);
    dialog.setCountArrows([](gameDialog& changed) {
        // Worked out from the single price each time, so 3 objects at 250 show 750. The product is
        // formed in 64 bits because a large count at a high price can exceed 32: 50000 times 50000
        // is already 2.5 billion.
        changed.setText("Selling_price", formatNumber(std::int64_t{changed.m_count} * changed.m_sellPrice));
    });
    dialog.setCheckBox();
    if (dialog.m_type == DIALOG_STORAGE_SELL) {
        dialog.setTexts({{"Message", "ls02120", "売却します。"},
                         {"Message_Copy", "ls02138", "よろしいですか？"},
                         {"Message_Copy_0", "ls02121", "売却します"}});
    } else {
        dialog.setTexts({{"Selling_price_Copy", "ls02137", "リサイクルポイントに変換しま"},
                         {"Selling_price_Copy_Copy", "ls02138_2", "す。よろしいですか？"},
                         {"Selling_price_Copy_Copy_Copy", "ls02091", "変換します"}});
    }
}

int sellStored(gameDialog& dialog)
{
    // A press on OK does nothing while the button isn't bright, though the sound still plays.
    if (gameScene* town = gameScene::sharedGameScene(); town && dialog.m_okBright) {
        // The scene receives the price of one object next to the count, not the total shown in the
        // dialog.
        town->storage_sell(dialog.m_buildObjectID, dialog.m_count, dialog.m_sellPrice);
    }
    return SE_DECIDE;
}

int exchangeStored(gameDialog& dialog)
{
    if (gameScene* town = gameScene::sharedGameScene(); town && dialog.m_okBright) {
        // Here m_sellPrice holds points, because button_exchange_Action filled it from the points
        // lookup and not from the coin price.
        town->storage_point(dialog.m_buildObjectID, dialog.m_count, dialog.m_sellPrice);
    }
    return SE_DECIDE;
}
