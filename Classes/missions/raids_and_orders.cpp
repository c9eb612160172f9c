#include "scene/game_scene.h"

void gameScene::checkRaidStart() {}
void gameScene::checkOrderStart() {}
void gameScene::addOrderProgressViewQueue(int, int, int) {}
void gameScene::removeOrderProgressViewQueue(int) {}
void gameScene::update_order() {}
void gameScene::update_order_progress_view() {}
