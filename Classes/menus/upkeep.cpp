#include "menus/news.h"
#include "scene/game_scene.h"
#include "shell/session.h"

void gameScene::update_award() {}

// Passes for a window that was closed again: at the start the requests come next.
engine::Ref<gameNotification> gameNotification::create()
{
    if (mynetdata->popup_check == 3) {
        mynetdata->popup_check = 4;
    }
    return {};
}
