/*
 * Gives gameScene's handlers for taps on citizens and for their talk bodies that do nothing;
 * select_peopleObject returns false whatever it is passed.
 */
#include "scene/game_scene.h"
#include "shell/globals.h"
#include "town/taps.h"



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
