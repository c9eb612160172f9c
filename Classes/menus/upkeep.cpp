#include "menus/login_bonus.h"
#include "scene/game_scene.h"
#include "shell/session.h"

void gameScene::update_award() {}

// Passes at once for a window that was closed again: the news come next.
engine::Ref<gameLoginBonus> gameLoginBonus::create(int)
{
    mynetdata->popup_check = 2;
    return engine::make<gameLoginBonus>();
}
