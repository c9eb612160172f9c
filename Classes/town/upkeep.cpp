#include "scene/game_scene.h"
#include "shell/globals.h"
#include "town/taps.h"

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
void gameScene::setAllRoadSelected(int, int) {}

void gameScene::move_object(int, int, int, int) {}
void gameScene::button_design_add_Action(engine::Widget*) {}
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
