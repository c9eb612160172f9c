/*
 * Gives the town's mission, raid and order functions bodies that mostly do nothing. Actions aren't
 * counted or reported, and the two checks answer false, so no request starts through them. Only
 * update_mission has work: it runs the site effect in its scene mode and moves popup_check on from
 * 4 to 6.
 */
#include "scene/game_scene.h"
#include "scene/land.h"
#include "shell/scene_data.h"
#include "shell/session.h"

void gameScene::checkMissionAction(int, int, int) {}
void gameScene::checkSendMissionAction(bool) {}

bool gameScene::checkFreeMissionList()
{
    return false;
}

bool gameScene::checkMissionStartCondition(int)
{
    return false;
}

void gameScene::setNormalMission(int, bool) {}
void gameScene::setClearMission(int) {}
void gameScene::setOneMissionTenma(int) {}
void gameScene::setFriendRaid() {}
void gameScene::checkRaidStart() {}
void gameScene::checkOrderStart() {}
void gameScene::addOrderProgressViewQueue(int, int, int) {}
void gameScene::removeOrderProgressViewQueue(int) {}
void gameScene::update_mission_button() {}

void gameScene::update_mission()
{
    if (mydata->scene_mode == SCENE_SITE_EFFECT) {
        runSiteEffect(*this);
    }
    if (mynetdata->popup_check == 4) {
        mynetdata->popup_check = 6; // no request waits at the start
    }
}

void gameScene::update_order() {}
void gameScene::update_order_progress_view() {}

