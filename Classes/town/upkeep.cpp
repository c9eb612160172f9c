#include "scene/game_scene.h"
#include "shell/globals.h"
#include "town/taps.h"

bool gameScene::check_combine_all(int)
{
    return false;
}

void gameScene::checkbuild_docking_clear() {}
void gameScene::checkbuild_factory_rebuild_clear() {}

bool gameScene::check_production_combine_search(int)
{
    return false;
}

bool gameScene::check_combine()
{
    return false;
}

bool gameScene::build_Combine_check(int, int, int&, int&)
{
    return false;
}

void gameScene::button_build_Action(engine::Widget*) {}
void gameScene::set_buildwindow() {}
void gameScene::set_listSize(int) {}
void gameScene::button_list_left_Action(engine::Widget*) {}
void gameScene::button_list_right_Action(engine::Widget*) {}
void gameScene::button_arrow_left_Action(engine::Widget*) {}
void gameScene::button_arrow_right_Action(engine::Widget*) {}
void gameScene::setThumbnailScale(engine::Node*, int, float, float, int) {}
void gameScene::select_buildConfirm(int, int, int) {}

bool gameScene::set_buildObject(int, int)
{
    return false;
}

void gameScene::move_building_object(int, int, int, int) {}
void gameScene::move_flag(int, int, int, int, int) {}
void gameScene::set_flag_build_drag_object(int) {}
void gameScene::setButtonPos_All(int, int) {}
void gameScene::build_view_adjust(int, int) {}

bool gameScene::checkPanelTouch(int, int)
{
    return false;
}

bool gameScene::select_buildElc(int)
{
    return false;
}

void gameScene::build_save(bool) {}

int gameScene::buildComp()
{
    return 0;
}

void gameScene::build_finish() {}
void gameScene::setModeGame()
{
    mydata->scene_mode = SCENE_PLAY;
}
void gameScene::check_build_cancel() {}
void gameScene::button_build_cancel_Action(engine::Widget*) {}

int gameScene::isbuild_upgrade()
{
    return 0;
}

bool gameScene::build_upgrade(int*, int*, bool)
{
    return false;
}

bool gameScene::build_upgrade_ex(int*, int*)
{
    return false;
}

int gameScene::isbuild_central_upgrade(int)
{
    return 0;
}

void gameScene::build_central_upgrade(int*, int*, int) {}
void gameScene::build_sell() {}
void gameScene::build_sell_point() {}
void gameScene::select_buildObject(int, int) {}
void gameScene::changeBgAction(int) {}
void gameScene::button_design_Action(engine::Widget*) {}
void gameScene::set_dasignwindow() {}
void gameScene::setAllRoadSelected(int, int) {}

bool gameScene::isBuildObject(int, int, int)
{
    return false;
}

void gameScene::move_object(int, int, int, int) {}
void gameScene::button_design_rotate_Action(engine::Widget*) {}
void gameScene::button_design_add_Action(engine::Widget*) {}
void gameScene::button_design_delete_Action(engine::Widget*) {}
void gameScene::button_design_end_Action(engine::Widget*) {}
void gameScene::select_strageObject(int, int) {}
void gameScene::move_strageObject(int, int, int, int) {}
void gameScene::move_tmpstockObject(int, int, int, int) {}
void gameScene::move_tmpObject(int, int, int, int) {}
void gameScene::button_design_sell_Action(engine::Widget*) {}
void gameScene::button_design_coin_Action(engine::Widget*) {}
void gameScene::button_design_strage_Action(engine::Widget*) {}
void gameScene::button_design_color_Action(engine::Widget*) {}
void gameScene::button_design_color1_Action(engine::Widget*) {}
void gameScene::button_design_color2_Action(engine::Widget*) {}
void gameScene::button_design_color3_Action(engine::Widget*) {}
void gameScene::button_design_color4_Action(engine::Widget*) {}
void gameScene::check_storage_count(int*) {}
void gameScene::dasign_storage_action() {}
void gameScene::dasign_storage_action_use_crystal() {}
void gameScene::changeBuildColor(int) {}

bool gameScene::select_peopleObject(int, int)
{
    return false;
}

void gameScene::set_Chara_Balloon(int, int, int, const std::string&) {}
void gameScene::setCharaTalkEvent0(int) {}
void gameScene::setCharaTalkEvent1(int, int, int) {}
void gameScene::setCharaTalkEvent2(int, int) {}
void gameScene::setCharaTalkEvent3(int, int, int) {}
void gameScene::setCharaTalkEvent4(int) {}
void gameScene::setCharaTalkEvent5(int) {}
void gameScene::eventcharaTap(int) {}

void tapSelection(gameScene&, int, int) {}
