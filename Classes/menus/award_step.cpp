#include "records/session.h"
#include "scene/game_scene.h"

void gameScene::update_award() {}
