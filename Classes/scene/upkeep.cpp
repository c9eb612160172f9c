#include "scene/game_scene.h"
#include "shell/session.h"

void gameScene::button_premium_Action(engine::Widget*) {}
void gameScene::button_gasha_Action(engine::Widget*) {}

// Passes for a window that was closed again: at the start the requests come next.
void gameScene::button_news_Action(engine::Widget*)
{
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
void gameScene::button_strage_Action(engine::Widget*) {}
void gameScene::central_strage_action() {}
void gameScene::set_stragewindow() {}
void gameScene::select_storageConfirm(int, int, int) {}
void gameScene::storage_sell(int, int, int) {}
void gameScene::storage_point(int, int, int) {}
void gameScene::button_present_Action(engine::Widget*) {}
void gameScene::button_all_receive_Action(engine::Widget*) {}
void gameScene::set_presentBox() {}
void gameScene::select_tmpDragObject(int, int) {}
void gameScene::tmp_drag_after(int, int) {}
void gameScene::set_tmpstockwindow() {}
void gameScene::select_tmpstockObject(int, int, int) {}
void gameScene::tutorial_check(bool) {}
void gameScene::tutorial_message_show(const std::string&, const std::string&, const std::string&) {}
void gameScene::tutorial_arraw(bool, int, int, int) {}
void gameScene::view_update_tutorial() {}
