#include "menus/login_bonus.h"
#include "menus/news.h"
#include "scene/game_scene.h"
#include "shell/session.h"

void gameScene::update_award() {}

// Passes at once for a window that was closed again: the news come next.
engine::Ref<gameLoginBonus> gameLoginBonus::create(int)
{
    mynetdata->popup_check = 2;
    return engine::make<gameLoginBonus>();
}

// Passes for a window that was closed again: at the start the requests come next.
engine::Ref<gameNotification> gameNotification::create()
{
    if (mynetdata->popup_check == 3) {
        mynetdata->popup_check = 4;
    }
    return {};
}
