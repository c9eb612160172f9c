/*
 * Supplies gameScene's handlers for a group of menu buttons and its area steps. All but
 * button_news_Action have empty bodies, so calling them changes nothing; that one moves the start
 * sequence on through mynetdata->popup_check.
 */
#include "scene/game_scene.h"
#include "shell/session.h"

void gameScene::button_premium_Action(engine::Widget*) {}
void gameScene::button_gasha_Action(engine::Widget*) {}

// Passes for a window that was closed again: at the start the requests come next.
void gameScene::button_news_Action(engine::Widget*)
{
    // Steps on only from 3, so a tap at another stage can't move the start sequence, and a second
    // tap finds 4 and changes nothing.
    if (mynetdata->popup_check == 3) {
        mynetdata->popup_check = 4;
    }
}

void gameScene::button_ScreenShot_Action(engine::Widget*) {}
void gameScene::button_mission_Action(engine::Widget*) {}
void gameScene::button_order_mission_Action(engine::Widget*) {}
void gameScene::button_option_Action(engine::Widget*) {}
void gameScene::button_raid_mission_Action(engine::Widget*) {}
void gameScene::button_message_Action(engine::Widget*) {}
void gameScene::button_friend_Action(engine::Widget*) {}
void gameScene::button_ranking_Action(engine::Widget*) {}
void gameScene::button_event_Action(engine::Widget*) {}
void gameScene::button_profile_Action(engine::Widget*) {}
void gameScene::button_clystal_Action(engine::Widget*) {}
void gameScene::button_clystal_Action_build(engine::Widget*) {}

void gameScene::button_visit_Action(engine::Widget*) {}
void gameScene::select_cityhall() {}
void gameScene::button_land_Action(engine::Widget*) {}
void gameScene::checkAreaBuildIn() {}
void gameScene::setAreaBuild(int) {}
void gameScene::checkNextAreaSite() {}
void gameScene::checkAreaBuild() {}
