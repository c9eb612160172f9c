// The ways out when stamina or crystals don't suffice.
#include "dialogs/game_dialog.h"
#include "scene/game_scene.h"
#include "shell/game_sound.h"
#include "shell/globals.h"
#include "shop/crystal_shop.h"

namespace {

constexpr int kPotionTab = 5;
constexpr int kShopZ = 110;

} // namespace

void gameDialog::button_recovery_Action(engine::Widget*)
{
    close();
    mydata->scene_mode = SCENE_PLAY;
    mydata->list_tab = kPotionTab;
    mydata->list_lock = true;
    mydata->list_index = -1;
    for (const auto& object : build_objects) {
        object->moved = false;
    }
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->button_strage_Action();
    }
}

void gameDialog::button_buy_cristal_Action(engine::Widget*)
{
    close();
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->add(gameClystalShop::create(), kShopZ);
    }
    gameSound::getInstance()->playSe(SE_DECIDE);
}
