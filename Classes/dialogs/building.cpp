// What a building offers before it is built, and the last question when it costs crystals.
#include "dialogs/kinds.h"
#include "editor/placing.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/scene_data.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"
#include "town/building_panel.h"
#include "town/building_texts.h"
#include "widgets/button_anm.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

namespace {

// The range the arrows can leaf through. The level is only a preview and changes nothing in the
// town.
constexpr int kLowestLevel = 1, kHighestLevel = 5;
constexpr float kPictureWidth = 144, kRoadSize = 60;

// Null when the layout has no such panel. buildBuildQuestion stops in that case before it binds
// the arrows, so turnLevel can rely on the panel.
engine::Node* panelOf(const gameDialog& dialog)
{
    return dialog.part<engine::Node>("Panel_build");
}

void setTitle(engine::Node* panel, const char* name, const char* key, const char* japanese)
{
    setChildText(panel, name, localText(key, japanese));
}

void showLevel(const gameDialog& dialog)
{
    showLevelFigures(panelOf(dialog), dialog.m_buildObjectID, dialog.m_level);
}

void showPicture(const gameDialog& dialog, engine::Sprite& sprite)
{
    const int id = dialog.m_buildObjectID, level = dialog.m_level;
    setObjectPicture(sprite, id, level, 1, {kPictureWidth, 0}, searchDetailRate(id, level));
}

void showPrice(engine::Node* panel, int id)
{
    setChildText(panel, "Text_value", formatNumber(searchImageBuildCost(id)));
    if (auto* icon = panel->find<engine::Sprite>("Sprite_coin")) {
        const int currency = searchImageShopType(id);
        if (currency == CURRENCY_COIN || currency == CURRENCY_CRYSTAL) {
            // Measured before the texture changes, because the new picture brings its own size.
            // The scale then fits it to the old width: a place 30 wide and a picture 60 wide give
            // 0.5. A width of zero is left alone to avoid the division.
            const engine::Size box = icon->size();
            icon->setTexture(currency == CURRENCY_COIN ? "res/mainmenu/bldlist_coin.png"
                                                       : "res/mainmenu/big_crystal.png");
            if (icon->size().width > 0) {
                icon->setScale(box.width / icon->size().width);
            }
        }
    }
}

// Three captions depend on the building: a plant shows power made instead of power used, and a
// producer shows amount and production time instead of income and collecting time.
void showTitles(engine::Node* panel, int id)
{
    setTitle(panel, "Text_value_title", "ls02051", "価格:");
    setTitle(panel, "Text_stamina_title", "ls00029", "カテゴリ:");
    if (inEnglish()) {
        setTitle(panel, "Text_stamina_title_true", "ls03113", "Stamina:");
    } else {
        setTitle(panel, "Text_stamina_title_true", "ls01114", "スタミナ消費量:");
    }
    if (searchImageBuildCategoryType(id) == CATEGORY_PLANT) {
        setTitle(panel, "Text_elec_title", "ls00102", "発電量:");
    } else {
        setTitle(panel, "Text_elec_title", "ls07077", "消費電力:");
    }
    setTitle(panel, "Text_42_Copy_Copy_Copy_Copy", "ls07078", "サイズ:");
    if (isProducer(id)) {
        setTitle(panel, "Text_42_Copy_Copy_Copy_Copy_Copy", "ls07084", "生産数:");
        setTitle(panel, "Text_time_title", "ls01005", "生産時間:");
    } else {
        setTitle(panel, "Text_42_Copy_Copy_Copy_Copy_Copy", "ls07079", "収益:");
        setTitle(panel, "Text_time_title", "ls07081", "回収時間:");
    }
}

// ---- arrows ----

void showArrows(const gameDialog& dialog)
{
    // Decorations have no levels to leaf through, and during the tutorial the level stays fixed.
    // Otherwise the left arrow disappears at level 1 and the right one at level 5.
    const bool grows = !isDecor(dialog.m_buildObjectID) && tutorialDone();
    if (dialog.m_buttonLeft) {
        dialog.m_buttonLeft->setVisible(grows && dialog.m_level > kLowestLevel);
    }
    if (dialog.m_buttonRight) {
        dialog.m_buttonRight->setVisible(grows && dialog.m_level < kHighestLevel);
    }
}

// The way is -1 or 1. The bounds are tested again here, so a click that would leave 1 to 5 does
// nothing, not even a sound.
void turnLevel(gameDialog& dialog, int way)
{
    const int level = dialog.m_level + way;
    if (!tutorialDone() || level < kLowestLevel || level > kHighestLevel) {
        return;
    }
    dialog.m_level = level;
    showArrows(dialog);
    showLevel(dialog);
    if (isProducer(dialog.m_buildObjectID)) {
        setTitle(panelOf(dialog), "Text_time_title", "ls00103", "回収時間:");
    }
    auto* sprite = panelOf(dialog)->find<engine::Sprite>("Sprite_item");
    // So 3 to 4 keeps the picture, 4 to 5 loads the last one, and 5 to 4 has to load the earlier
    // one again.
    if (sprite && (way < 0 || level == kHighestLevel)) { // on the way up only the last one looks different
        showPicture(dialog, *sprite);
    }
    playSound(SE_DECIDE);
}

} // namespace

void buildBuildQuestion(gameDialog& dialog)
{
    engine::Node* panel = panelOf(dialog);
    if (!panel) {
        return;
    }
    const int id = dialog.m_buildObjectID;
    if (auto* sprite = panel->find<engine::Sprite>("Sprite_item")) {
        showPicture(dialog, *sprite);
        // The offset is added to the layout's position, so this must happen only once for each
        // dialog.
        sprite->setPosition(sprite->position() + searchOffset(id, dialog.m_level));
        drawRoadThumbnail(sprite, id, kRoadSize);
    }
    showTitles(panel, id);
    showPrice(panel, id);
    setChildText(panel, "Text_stamina", searchImageBuildCategoryName(id));
    // Width comes first: a building of 2 by 3 cells reads "2×3".
    const engine::Size size = searchImageGridSize(id);
    setChildText(panel, "Text_size",
                 formatNumber(int(size.width)) + localText("ls00072", "×") + formatNumber(int(size.height)));
    setChildText(panel, "Text_stamina_true", formatNumber(searchImageBuildUseStamina(id)));
    showLevel(dialog);
    if (tutorialDone()) {
        showBonusNotice(panel, id);
    } else { // the lesson wants a yes
        dialog.show("Button_dialog_cancel", false);
    }

    // The click handler copies the way, because it runs long after this helper has returned. A
    // missing button gives null, which showArrows allows for.
    const auto bind = [&](const char* name, int way) {
        auto* button = panel->find<engine::Button>(name);
        if (button) {
            button->onClick([&dialog, way](engine::Widget&) { turnLevel(dialog, way); });
            button->onTouch(ButtonAnm::normal_anm);
        }
        return button;
    };
    dialog.m_buttonLeft = bind("Button_left", -1);
    dialog.m_buttonRight = bind("Button_right", 1);
    // Needs both members set above, and hides the left arrow when the dialog opens at level 1.
    showArrows(dialog);
}

// On to the map, or back to the list. Nothing is paid yet.
int startBuilding(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    // The row of the list the card came from. Without a valid one, or without the town, the answer
    // has no effect beyond its sound.
    const int row = mydata->list_index;
    if (!town || row < 0 || row >= kListRows) {
        return SE_DECIDE;
    }
    const int id = dialog.m_buildObjectID;
    town->tutorial_check(lesson().waits == FOR_CARD_OK);
    // Power is checked for level 1, whatever level the arrows were left at. If power or money
    // falls short, the player returns to the list instead of the map.
    if (town->hasPowerFor(id, 1) &&
        town->affords(priceIn(searchImageShopType(id), searchImageBuildCost(id)))) {
        town->select_buildObject(dialog.m_buildObjectX, dialog.m_buildObjectY);
    } else {
        backToBuildList(dialog);
    }
    ignoreGesture(false);
    return SE_DECIDE;
}

void buildCrystalQuestion(gameDialog& dialog)
{
    dialog.setText("Message_text", dialog.m_message);
    // The building in question is the last of the list. With an empty list the price shows as 0.
    const int price = building_objects.empty() ? 0 : searchImageBuildCost(building_objects.back()->object_id);
    // The text is handed over as a function, so the price is copied into it and does not depend on
    // this call still running.
    dialog.setText("text_Crystal", [price] { return ofCrystals(price); });
}

int buildForCrystals(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    if (!town || building_objects.empty()) {
        return SE_DECIDE;
    }
    // Has to be the same last entry that buildCrystalQuestion priced, so nothing may be added to
    // the list between question and answer.
    const int id = building_objects.back()->object_id;
    const Price price = buildingPrice(id);
    // Only a successful payment completes the building, and then buildComp supplies the answer's
    // result. The cast gives both branches the same type.
    return dialog.pays(price) ? town->buildComp(price) : int(SE_DECIDE);
}
