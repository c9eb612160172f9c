// Another colour for a building.
#include "dialogs/buttons.h"
#include "dialogs/kinds.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/before.h"
#include "records/catalogue_lookups.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "town/building_texts.h"
#include "town/effect_pool.h"
#include "widgets/pictures.h"

namespace {

constexpr float kPictureWidth = 144, kPictureHeight = 115.2f;

// The dialog's general fields are reused here: the place for x holds the level, the place for y
// the current colour.
int levelOf(const gameDialog& dialog)
{
    return dialog.m_buildObjectX;
}

int currentColor(const gameDialog& dialog)
{
    return dialog.m_buildObjectY;
}

// m_sellPrice holds a colour number here, not a price. It is returned by reference so that the
// arrows can change it in place.
int& chosenColor(gameDialog& dialog)
{
    return dialog.m_sellPrice;
}

// Redraws all that depends on the chosen colour, so it has to run after each change of it.
void showChoice(gameDialog& dialog)
{
    const int id = dialog.m_buildObjectID, color = chosenColor(dialog);
    dialog.setText("Text_after_name", localText("ls00104", "カラー") + std::to_string(color));
    if (auto* picture = dialog.part<engine::Sprite>("Build_object_after")) {
        setObjectPicture(*picture, id, levelOf(dialog), color, {kPictureWidth, kPictureHeight});
    }
    // Painting in the same colour would cost something and change nothing, so OK stays locked
    // until another colour is chosen.
    dialog.setUsable("Button_dialog_ok", color != currentColor(dialog));
}

} // namespace

void buildPaint(gameDialog& dialog)
{
    const int id = dialog.m_buildObjectID, price = searchImageColorCost(id, levelOf(dialog));
    dialog.setText("Object_name", searchImageBuildName(id));
    dialog.setTexts(
        {{"Message1", "ls01080", "カラー変更を行います。"}, {"Message2", "ls01081", "よろしいですか？"}});
    if (searchImageUpgradeType(id) == CURRENCY_COIN) {
        dialog.setText("Message", localText("ls01082", "コインを消費して"));
        dialog.setText("Selling_price", formatNumber(price));
        dialog.setCoinIcon("bldlist_coin");
    } else {
        dialog.setText("Message", localText("ls01079", "クリスタルを消費して"));
        // The price is copied into the lambda, so it stays valid however late the text is made.
        dialog.setText("Selling_price", [price] { return ofCrystals(price); });
    }
    dialog.setText("Text_before_name", localText("ls00104", "カラー") + std::to_string(currentColor(dialog)));
    showChoice(dialog);
    // The last argument tells the arrows apart: button_color_Action goes back on 0 and forward
    // otherwise.
    dialog.setButton("Button_left", button_color_Action, 0);
    dialog.setButton("Button_right", button_color_Action, 1);
    dialog.show("Button_left", hasColors(id));
    dialog.show("Button_right", hasColors(id));
}

void button_color_Action(gameDialog& dialog, engine::Widget* sender)
{
    int& color = chosenColor(dialog);
    color += sender && sender->tag() == 0 ? -1 : 1;
    // Colours run from 1 to kBuildingColors in a ring: one step back from 1 gives 0 and becomes
    // the last, one step past the last becomes 1.
    color = color < 1 ? kBuildingColors : color > kBuildingColors ? 1 : color;
    showChoice(dialog);
    playSound(SE_DECIDE);
}

int paintBuilding(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    const int id = dialog.m_buildObjectID, cost = searchImageColorCost(id, levelOf(dialog));
    // Whatever isn't paid in coins is paid in crystals, the same split that buildPaint shows.
    const int currency = searchImageUpgradeType(id) == CURRENCY_COIN ? CURRENCY_COIN : CURRENCY_CRYSTAL;
    Price price = priceIn(currency, cost);
    price.stamina = check_stamina_use(ACTION_COLOR);
    // A price counts what is taken, so the minus sign turns the points into a gain.
    price.cityhall_points = -cityhallPointsOf(ACTION_COLOR);
    price.awards = {{AWARD_PAINTED, 1}};
    price.actions = doneTo(id, ACTION_COLOR);
    const Build_Object* building = gameDialog::selectedBuilding();
    if (!town || !building || chosenColor(dialog) == currentColor(dialog)) {
        return SE_DECIDE;
    }
    // Recorded before changeBuildColor touches the building, so that the price carries its old
    // state.
    price.changes = {asItStands(*building)};
    // Stamina is tested on its own first; if it is short, pays() is never reached.
    if (!town->affords({.stamina = price.stamina}) || !dialog.pays(price)) {
        return SE_DECIDE;
    }
    town->changeBuildColor(chosenColor(dialog), price);
    playSound(SE_EFFECT);
    town->build_save(true);
    // Comes last because the building was found through the selection.
    deselectBuildings(dialog);
    return SE_DECIDE;
}
