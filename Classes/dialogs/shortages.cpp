// Stamina and crystals: what is missing, and the ways out.
#include "dialogs/buttons.h"
#include "dialogs/kinds.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/items.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "shop/crystal_shop.h"

#include <algorithm>

namespace {

// Tells the player that stamina or crystals have run out and leads to a remedy: crystals, a drink
// from the storage, or the crystal shop. recoverForCrystals and drink both ask isRested first, so
// nothing is spent on full stamina. The restored notice is shared by several ways, and
// backToDrinks uses scene_mode and the notice's object id to decide whether the storage opens
// again.
constexpr int kRecoveryCrystals = 10;
constexpr int kFromShortage = 1; // object id of a notice that isn't the storage's

std::string staminaText()
{
    return formatNumber(mynetdata->stamina) + " / " + formatNumber(mynetdata->max_stamina);
}

// An action that stopped half-way tells so.
std::string shortageText()
{
    // stamina_action must still name the action that ran short when the dialog is built. Anything
    // not listed gets the plain message.
    switch (mynetdata->stamina_action) {
    case ACTION_BUILD:
    case ACTION_PLACE_STORED:
        return localText("ls01610", "スタミナ分だけ建設しました。");
    case ACTION_SELL:
        return localText("ls01611", "スタミナ分だけ売却しました。");
    case ACTION_EXCHANGE:
        return localText("ls01612", "スタミナ分だけ変換しました。");
    case ACTION_STORE:
        return localText("ls01613", "スタミナ分だけ格納しました。");
    default:
        return localText("ls02080", "スタミナが足りません。");
    }
}

// They lie in the storage, which a friend's town doesn't open.
bool hasDrinks()
{
    // On a visit the drinks aren't even counted, so the buttons that depend on this stay unusable
    // there.
    return !gameScene::isVisiting() && std::ranges::any_of(drinks(), [](const Drink& drink) {
        return searchItemVolume(drink.item_id) > 0;
    });
}

const Drink& drinkOf(const gameDialog& dialog)
{
    // Each drink has its own question, so the dialog's kind finds it; an unknown kind falls back
    // to the first. The list must not be empty, and the result refers into it.
    const auto drink = std::ranges::find(drinks(), dialog.m_type, &Drink::question);
    return drink == drinks().end() ? drinks().front() : *drink;
}

// Tells the player that there is nothing to restore.
bool isRested(gameDialog& dialog)
{
    // Stamina above the maximum counts as rested too. The notice is shown here, so callers just
    // return.
    const bool rested = mynetdata->stamina >= mynetdata->max_stamina;
    if (rested) {
        showNotice(&dialog, Z_FRONT,
                   {.kind = DIALOG_NOTICE,
                    .title = localText("ls04028", "回復エラー"),
                    .message = localText("ls04029", "スタミナが全快です。")});
    }
    return rested;
}

} // namespace

// ---- stamina ----

void buildStaminaShort(gameDialog& dialog)
{
    dialog.setText("Message_text", dialog.m_message);
    dialog.setText("Message_text_Copy", shortageText());
    dialog.setTexts({{"Message_text_Copy_Copy", "ls02081", "クリスタル、もしくはスタミナ回復薬を使って"},
                     {"Message_text_Copy_Copy_Copy", "ls02082", "スタミナを全回復させることができます！"}});
    dialog.setButton("Button_cristal", &gameDialog::button_dialog_ok_Action);
    dialog.setButton("Button_stamina", button_recovery_Action);
    // Needs the full price: 9 crystals leave the button unusable, 10 are enough.
    dialog.setUsable("Button_cristal", crystalAll() >= kRecoveryCrystals);
    dialog.setUsable("Button_stamina", hasDrinks());
}

int recoverForCrystals(gameDialog& dialog)
{
    // A negative cost stands for the stamina given back: 30 of 100 makes -70. The limit of 0 keeps
    // stamina above the maximum from turning into a real cost.
    const Price price{.crystals = kRecoveryCrystals,
                      .stamina = std::min(mynetdata->stamina - mynetdata->max_stamina, 0)};
    // isRested has to come first: when it is true, pays is never called.
    if (isRested(dialog) || !dialog.pays(price)) {
        return SE_DECIDE;
    }
    game_cont->stamina_recovery(price);
    auto restored = gameDialog::create(DIALOG_STAMINA_RESTORED, localText("ls00157", "回復確認"), "");
    // This id isn't 0, so backToDrinks leaves the storage shut unless the scene is in
    // SCENE_STORAGE_CONFIRM.
    restored->buildObjectID(kFromShortage);
    restored->showOn(&dialog, Z_FRONT);
    return SE_DECIDE;
}

void buildStaminaError(gameDialog& dialog)
{
    dialog.setButton("Button_recovery", button_recovery_Action);
    dialog.setUsable("Button_recovery", hasDrinks());
}

void buildStaminaRestored(gameDialog& dialog)
{
    // The function is handed over, not its result, so the text is made from the stamina at the
    // time of the call.
    dialog.setText("Text_norma_Copy_Copy", staminaText);
    dialog.setText("Text_norma_Copy_0_Copy", localText("ls07012", "スタミナが回復しました。"));
}

int backToDrinks(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    // A confirmation within the storage goes back to its list with nothing chosen. In other modes
    // only a notice with id 0 opens the storage again.
    if (mydata->scene_mode == SCENE_STORAGE_CONFIRM) {
        mydata->list_index = -1;
        mydata->scene_mode = SCENE_STORAGE_LIST;
    } else if (dialog.m_buildObjectID != 0) {
        return SE_DECIDE;
    }
    if (town) {
        town->set_stragewindow();
    }
    return SE_DECIDE;
}

void buildDrink(gameDialog& dialog)
{
    const Drink& drink = drinkOf(dialog);
    const Item item = itemOf(drink.item_id);
    dialog.setText("Selling_price", staminaText);
    dialog.setText("Object_name", nameOf(item));
    dialog.setTexts({{"Message1", "ls01029", "スタミナ回復薬を使用して、"},
                     {"Message2", drink.key, drink.japanese},
                     {"Message3", "ls01031", "します。よろしいですか？"}});
    if (auto* picture = dialog.part<engine::Sprite>("Build_object")) {
        picture->setTexture(item.picture);
    }
}

int drink(gameDialog& dialog)
{
    if (isRested(dialog)) {
        return SE_DECIDE;
    }
    // Stamina isn't raised here; the request carries the drink's recovery value, not its item id.
    game_cont->item_use_stamina(drinkOf(dialog).recovery);
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->setIndicator(0);
    }
    return SE_DECIDE;
}

void button_recovery_Action(gameDialog& dialog, engine::Widget*)
{
    // The dialog isn't touched after close(). list_lock is set before the storage is opened, so it
    // already holds when the window is built.
    dialog.close();
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->setModeGame();
        mydata->list_lock = true;
        town->button_strage_Action();
    }
}

// ---- crystals ----

void buildCrystalsShort(gameDialog& dialog)
{
    dialog.setText("Text_4", dialog.m_message);
    dialog.setText("Text_5", localText("ls02171", "ショップでクリスタルを\n購入しましょう！"));
    dialog.setButton("Button_crystal", button_buy_cristal_Action);
    dialog.setButton("Button_crystal_cancel", &gameDialog::button_dialog_cancel_Action);
}

void button_buy_cristal_Action(gameDialog& dialog, engine::Widget*)
{
    dialog.close();
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->add(gameClystalShop::create(), gameDialog::heightOver(*town, Z_WINDOW));
    }
    // This handler returns nothing, so it plays the sound itself, even when there is no town to
    // open the shop over.
    playSound(SE_DECIDE);
}
